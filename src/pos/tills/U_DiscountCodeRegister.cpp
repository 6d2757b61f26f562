// One discount code: a coupon, or a grade of members with what they get.
#include "pos/tills/member_grade.h"
#include "pos/tills/screens.h"
#include "pos/tills/words.h"

#include "common/dm.h"

namespace pos::tills {

static Field amount(const char* column, const QString& label, const QString& unit)
{
    return Field(column, label, Field::Number).upTo(7).initially("0").unit(unit);
}

QList<Field> benefitFields()
{
    return {
        Field("use_sw", "선택", {Field::Radio, {{"1", "무료포인트"}, {"2", "할인"}, {"3", "포인트사용시점"}}})
            .initially("0"),
        amount("use_p1", "무료포인트", "포인트"), amount("use_p2", "할인", "%").upTo(3).beside(),
        amount("use_p3", "포인트사용시점", "포인트").beside()};
}

QList<Field> rateFields(const QString& last, const QString& lastUnit)
{
    const auto rate = [](const char* column, const QString& label, const QString& unit = "% 적립") {
        return amount(column, label, unit).upTo(3).decimals(1);
    };
    return {rate("add_p1", "현금"),
            rate("add_p2", "카드").beside(),
            rate("add_p3", "외상").beside(),
            rate("add_p4", "현금영수증"),
            rate("add_p5", "임의포인트").beside(),
            rate("add_p6", last, lastUnit).beside()};
}

static bool hasNoRates(const Form& form)
{
    return form.value("use_sw") == "1" || form.value("use_sw") == "2";
}

static QString ratesNote(const Form& form)
{
    return hasNoRates(form) ? "<font color='red'>다음 조건을 적용하지 않습니다.</font>"
                            : "<font color='blue'>다음 조건을 적용합니다.</font>";
}

static QString writeCode(const Form& form)
{
    db::Params row{{"dc_nm", form.value("dc_nm")}, {"use_yn", form.value("use_yn")}};
    for (const Field& field : benefitFields())
        row += {field.column, form.number("use_sw").isZero() ? db::Decimal() : form.number(field.column)};
    for (const Field& field : rateFields({}, {}))
        row += {field.column, form.number(field.column)};
    if (!form.isNew()) {
        row.removeIf(
            [changed = form.values()](const db::Param& value) { return !valueIn(changed, value.name); });
        form.rows().update(form.code(), row);
        return form.code();
    }
    const char* place =
        "select coalesce(max(dc_seq), 0) + 1 from dc_code where store_idx = :owner and dcgrp_cd = :dcgrp_cd";
    return form.rows().insert(row + db::Params{{"dc_seq", tenant().value(place, form.parameters(place))}});
}

QString OpenDiscountCodeDialog(const QString& owner, const QString& group, bool isOfGrades,
                               const QString& code)
{
    Stored codes = tillRows("dc_code", "dc_cd", {"dcgrp_cd"}, discountCodes());
    codes.stamps += stamp::time("upd_dt").whenChanged();
    codes.write = writeCode;

    QList<Field> benefits = benefitFields(), rates = rateFields("할인", "% 사용");
    for (Field& field : benefits)
        field.closedWhen([isOfGrades](const Form&) { return !isOfGrades; });
    for (Field& field : rates)
        field.closedWhen(hasNoRates);
    benefits.first().group("고객설정").initially(isOfGrades ? "1" : "0");
    rates.first().group("적립").noted(ratesNote);
    Check gradeStays = noRowIn("use_yn", gradeIsHeld, holdersOfStopped);
    gradeStays.fields = {"use_yn"};
    const Check stopIsMeant = asking(noRowIn("use_yn", codeIsUsed, usersOfStopped), {"use_yn"});
    const auto begin = [&](FormDialog& dialog) {
        if (!isOfGrades)
            for (const Field& field : benefits)
                dialog.form().setValue(field.column, "0");
    };
    return editTillRow(
        {.name = "TfmDiscountCodeRegister",
         .title = "코드설정",
         .stored = codes,
         .fields = QList<Field>{Field("dc_nm", "명칭", 40),
                                Field("use_yn", "사용여부", Choices{{"Y", "사용"}, {"N", "중지"}})} +
                   benefits + rates,
         .checks = {required("dc_nm", "명칭을 확인해주십시오."), unique("dc_nm", "명칭이 중복되었습니다.", R"(
             select from dc_code
             where store_idx = :owner and upper(trim(dc_nm)) = upper(:dc_nm) and dc_cd is distinct from :dc_cd)"),
                    gradeStays, stopIsMeant},
         .texts = {"등록 작업이 성공하였습니다.", "등록 작업이 실패하였습니다.",
                   "수정 작업이 성공하였습니다.", "수정 작업이 실패하였습니다."},
         .onOpen = begin},
        code, {{"owner", owner}, {"dcgrp_cd", group}});
}

} // namespace pos::tills
