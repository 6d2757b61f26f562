#pragma once
#include "screen/forms/field.h"

namespace pos::tills {

// What a discount code gives as a member grade: one kind of benefit with its value.
QList<Field> benefitFields();
// The rates of points by kind of payment; `last` is the sixth, which the windows name differently.
QList<Field> rateFields(const QString& last, const QString& lastUnit);

// Finds a member whose grade is the code that is being stopped.
inline constexpr auto holdersOfStopped = R"(
    select from ms_master
    where :use_yn = 'N' and :dcgrp_cd = '0003' and store_idx = :owner and cust_grade = :dc_cd limit 1)";
inline const QString gradeIsHeld = "등급을 사용하고 있는 회원이 있습니다.\r\n중지할 수 없습니다.";

} // namespace pos::tills
