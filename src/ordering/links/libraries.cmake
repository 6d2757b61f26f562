find_package(Qt6 REQUIRED COMPONENTS Sql WebEngineWidgets)
target_link_libraries(odu_ordering_links PUBLIC odu_jobs Qt6::Sql)

# The browser of the payment pages is a program of its own, so that the main one never loads it.
add_executable(darevodu-page ordering/links/page/main.cpp)
target_link_libraries(darevodu-page PRIVATE Qt6::WebEngineWidgets)
add_dependencies(room_ordering_links darevodu-page)
