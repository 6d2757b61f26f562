add_library(bank_stand_in MODULE ordering/links/bank/stand_in.cpp)
set_target_properties(bank_stand_in PROPERTIES AUTOMOC OFF)
add_dependencies(test_ordering_links bank_stand_in darevodu-page)
target_compile_definitions(test_ordering_links PRIVATE BANK_STAND_IN="$<TARGET_FILE:bank_stand_in>"
                           PAGE_PROGRAM="$<TARGET_FILE:darevodu-page>")
