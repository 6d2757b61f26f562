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
// Finds coupons that customers still have, at a store also those of its brand, automatic messages that send
// more of them, and members of a brand's stores whose grade is the code.
inline constexpr auto usersOfStopped = R"(
    select 1 from ms_coupon
    where :use_yn = 'N' and :dcgrp_cd = '0002' and coupon_dc_cd = :dc_cd and coupon_use_yn = 'N'
      and coupon_pub_idx in (:owner, (select brand_idx from directory.ecm_store_info where store_idx = :owner))
      and expiry_end_dt >= sysdate_text()
    union all
    select 1 from directory.msg_auto_option_detail
    where :use_yn = 'N' and :dcgrp_cd = '0002' and :owner in (ma_brand_idx, ma_store_idx) and ma_coupon_dccode = :dc_cd
      and ma_use_yn = 'Y' and ma_coupon_yn = 'Y'
    union all
    select 1 from ms_master join directory.ecm_store_info using (store_idx)
    where :use_yn = 'N' and :dcgrp_cd = '0003' and brand_idx = :owner and cust_grade = :dc_cd
    limit 1)";
inline const QString codeIsUsed = "고객의 쿠폰이나 회원등급, 자동발송 문자에서 사용 중인 할인코드입니다.\r"
                                  "중지하시겠습니까?";
inline const QString gradeIsHeld = "등급을 사용하고 있는 회원이 있습니다.\r\n중지할 수 없습니다.";

} // namespace pos::tills
