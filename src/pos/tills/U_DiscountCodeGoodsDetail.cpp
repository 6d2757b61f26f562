// When a discount code holds, for which goods, and what it takes off. Rates are typed in percent and stored
// as fractions.
#include "pos/tills/screens.h"
#include "pos/tills/words.h"

#include "common/lookups.h"
#include "platform/ui/html_label.h"
#include "subjects/goods_pickers.h"

#include <QLabel>
#include <QLineEdit>

namespace pos::tills {

namespace {

constexpr auto storedRow = R"(
    select m.dcmst_cd, dcgrp_cd, dc_cd, st_ymd, end_ymd, st_time::time as st_clock, end_time::time as end_clock, dc_gb, rep_gb,
           round(dc_amt * case dc_gb when '2' then 100 else 1 end) as dc_value,
           round(rep_rate * case rep_gb when '2' then 100 else 1 end) as rep_value,
           num_chk, tot_use_num, day_num, onetime_yn, coalesce(inverse_yn, 'N') as inverse_yn, notetext,
           prodl1cd, prodl2cd, prodl3cd, prodcd, coalesce(g.prod_nm, prodcd) as prod_nm
    from dc_master m left join pi_master g on g.store_idx = m.store_idx and g.prod_cd = m.prodcd
    where m.store_idx = :owner and dcmst_cd = :dcmst_cd)";

// All rows of a code give the same discount.
constexpr auto copyDiscount = R"(
    update dc_master other set dc_gb = saved.dc_gb, dc_amt = saved.dc_amt, day_num = saved.day_num, send_yn = 'N'
    from dc_master saved
    where saved.store_idx = :owner and saved.dcmst_cd = :dcmst_cd and other.store_idx = :owner and other.dc_cd = saved.dc_cd
      and (other.dc_gb, other.dc_amt, other.day_num) is distinct from (saved.dc_gb, saved.dc_amt, saved.day_num))";

void showUnits(Form& form)
{
    form.setUnit("dc_value", form.value("dc_gb") == "2" ? "%" : "원");
    form.setUnit("rep_value", form.value("rep_gb") == "2" ? "%" : "원");
}

void dropGoods(Form& form)
{
    form.setValue("prodcd", {});
    form.setValue("prod_nm", {});
}

QList<Field> goodsFields(const QString& owner, const Field::Reaction& searchGoods)
{
    const Choices kinds{{"1", "금액"}, {"2", "율"}}, yesNo{{"Y", "Y"}, {"N", "N"}};
    const auto number = [](const char* column, const QString& label) {
        return Field(column, label, Field::Number).upTo(9).initially("0");
    };
    const auto classes = [owner](int level, const char* above = nullptr) {
        return [=](const Form& form) {
            return realClasses(owner, level, above ? form.value(above) : QString(), {.first = "선택하세요"});
        };
    };
    return {Field("st_ymd", "시작일자", Field::Date).together("start").group("기간"),
            Field("end_ymd", "종료일자", Field::Date).together("end").beside(),
            Field("st_clock", "시작시간", Field::Time).storedAs("HH:mm:ss").together("start").apart(),
            Field("end_clock", "종료시간", Field::Time)
                .storedAs("HH:mm:ss")
                .initially("23:59:59") // else the last day would be lost
                .together("end")
                .apart()
                .beside(),
            Field("dc_gb", "할인구분", kinds).together("discount").onChange(showUnits).group("할인"),
            number("dc_value", "할인 율/액").together("discount").apart().unit("원").beside(),
            Field("num_chk", "쿠폰번호 체크유무", yesNo),
            number("tot_use_num", "쿠폰사용개수").beside(),
            Field("rep_gb", "상품권 환급구분", kinds).together("refund").onChange(showUnits),
            number("rep_value", "환급 율/액").together("refund").apart().unit("원").beside(),
            Field("onetime_yn", "1회성소모", yesNo).initially("N"),
            number("day_num", "적용상품개수").beside(),
            Field("inverse_yn", "제외상품", yesNo).initially("N").group("적용 상품"),
            Field("prodl1cd", "대그룹").offering(classes(1)).together("goods").onChange(dropGoods),
            Field("prodl2cd", "중그룹")
                .after("prodl1cd", classes(2, "prodl1cd"))
                .together("goods")
                .onChange(dropGoods),
            Field("prodl3cd", "소그룹")
                .after("prodl2cd", classes(3, "prodl2cd"))
                .together("goods")
                .onChange(dropGoods),
            Field("prod_nm", "상품", 40)
                .apart()
                .onChange([](Form& form) { form.setValue("prodcd", {}); })
                .onEnter(searchGoods)
                .button("BtnGoods", "조회", searchGoods),
            Field("prodcd", "").together("goods").unseen(),
            Field("notetext", "내용", 80)};
}

// One Enter too many must not take the discount from all rows of a code. A grade with a percentage of its own
// needs none.
Check discountIsTyped(bool hasOwnRate)
{
    const auto holds = [hasOwnRate](const Form& form) {
        return form.number("dc_value") != 0 || (hasOwnRate && form.hasChanges()) ||
               (!form.isNew() && !form.hasChanged("dc_value"));
    };
    return {"dc_value", holds, "할인 율/액을 확인하세요."};
}

// With last year's or last month's end the tills would never give it.
bool endsAfterItsStart(const Form& form)
{
    const auto moment = [&](const char* day, const char* clock) {
        return form.value(day) + form.value(clock);
    };
    return moment("st_ymd", "st_clock") <= moment("end_ymd", "end_clock") &&
           (!form.isNew() || form.value("end_ymd") >= QDate::currentDate().toString(Qt::ISODate));
}

// Last year's event comes back with new days, but it may have been stopped since.
Check codeIsInUse()
{
    return asking(
        noRowIn("end_ymd",
                "중지된 할인코드입니다.\r'사용'으로 바꿀 때까지 할인이 적용되지 않습니다.\r저장하시겠습니까?",
                R"(
        select from dc_code
        where store_idx = :owner and dcgrp_cd = :dcgrp_cd and dc_cd = :dc_cd and use_yn = 'N' and :end_ymd::date >= current_date)"),
        {"st_ymd", "end_ymd"});
}

// `copyDiscount` takes it to all goods of the code. Whoever enters a second dish means that one alone.
Check discountOfOthersMayChange()
{
    return asking(noRowIn("dc_value",
                          "같은 할인코드의 다른 상품도 할인 율/액과 적용상품개수가 지금 입력한 값으로 "
                          "바뀝니다.\r저장하시겠습니까?",
                          R"(
        select from dc_master
        where store_idx = :owner and dc_cd = :dc_cd and dcmst_cd is distinct from :dcmst_cd and use_yn is distinct from 'N'
          and (dc_gb, dc_amt, coalesce(day_num, 0)) is distinct from
              (:dc_gb, round(:dc_value::numeric / case :dc_gb when '2' then 100 else 1 end, 2), coalesce(:day_num::integer, 0)))"),
                  {"dc_gb", "dc_value", "day_num"});
}

// A schedule takes what the brand has at its time, as with prices of goods. Further goods are meant for it.
Check discountMayBeScheduled()
{
    return asking(
        noRowIn("dc_value",
                "적용 대기중인 예약에 있는 할인코드입니다.\r예약된 매장에도 지금 입력한 할인이 적용됩니다.\r"
                "저장하시겠습니까?",
                R"(
        select from erp_schedule join erp_schedule_type2_dccode using (schedule_idx)
        where brand_idx = :owner and schedule_state = 'READY' and dcgrp_cd = :dcgrp_cd and dc_cd = :dc_cd
          and :dcmst_cd::text is not null)"),
        {"st_ymd", "end_ymd", "st_clock", "end_clock", "dc_gb", "dc_value"});
}

QList<Check> goodsChecks(bool hasOwnRate)
{
    return {{"end_ymd", endsAfterItsStart, "종료일자를 확인하세요.", Check::Nothing, false,
             QByteArrayList{"st_ymd", "end_ymd", "st_clock", "end_clock"}},
            noRowIn("inverse_yn", "제외상품을 확인하세요.", R"(
                select from dc_master
                where store_idx = :owner and dcgrp_cd = :dcgrp_cd and dc_cd = :dc_cd and dcmst_cd is distinct from :dcmst_cd
                  and inverse_yn <> :inverse_yn)"),
            found("prod_nm", "상품과 분류가 일치하지 않습니다.", R"(
                select where :prod_nm::text is null or exists (
                    select from pi_master
                    where store_idx = :owner and prod_cd = :prodcd
                      and (prod_l1_cd, prod_l2_cd, prod_l3_cd) is not distinct from (:prodl1cd, :prodl2cd, :prodl3cd)))"),
            unique("prod_nm", "이미 등록된 데이터가 존재합니다.", R"(
                select from dc_master
                where store_idx = :owner and dcgrp_cd = :dcgrp_cd and dc_cd = :dc_cd and dcmst_cd is distinct from :dcmst_cd
                  and (prodl1cd, prodl2cd, prodl3cd, prodcd) is not distinct from (:prodl1cd, :prodl2cd, :prodl3cd, :prodcd))"),
            found("", "할인 구분자 키값을 가져오지 못했습니다.",
                  "select from dc_code where store_idx = :owner and dc_cd = :dc_cd"),
            whenNew(noRowIn("prod_nm", "할인쿠폰을 등록 할 수 없습니다.", R"(
                select from dc_master where store_idx = :owner and dc_cd = :dc_cd and prodcd is not null and :prodcd::text is null)")),
            discountIsTyped(hasOwnRate),
            codeIsInUse(),
            discountOfOthersMayChange(),
            discountMayBeScheduled()};
}

QString writeRow(const Form& form)
{
    const auto stored = [&](const char* value, const char* kind) {
        return db::Decimal::divide(form.number(value), form.value(kind) == "2" ? 100 : 1, 2);
    };
    const auto moment = [&](const char* day, const char* clock) {
        return form.value(day).isEmpty() ? QString() : QString(form.value(day) + ' ' + form.value(clock));
    };
    db::Params row = form.values();
    const auto addWith = [&](const char* other, const char* column, const db::Value& value) {
        if (valueIn(row, other)) row += {column, value};
    };
    addWith("st_ymd", "st_time", moment("st_ymd", "st_clock"));
    addWith("end_ymd", "end_time", moment("end_ymd", "end_clock"));
    addWith("dc_gb", "dc_amt", stored("dc_value", "dc_gb"));
    addWith("rep_gb", "rep_rate", stored("rep_value", "rep_gb"));
    if (form.isNew()) return form.rows().insert(row);
    form.rows().update(form.code(), row);
    return form.code();
}

} // namespace

QString OpenDiscountGoodsDialog(const QString& owner, const QString& group, const QString& code,
                                const QString& row)
{
    Stored rows = tillRows("dc_master", "dcmst_cd", {"dcgrp_cd", "dc_cd"}, discountCodes());
    rows.stamps += {stamp::value("use_yn", "Y").whenNew(), stamp::time("upd_dt", "yyyy-MM-dd")};
    rows.write = writeRow;
    rows.alsoSave = [](const Form& form) { form.exec(copyDiscount); };

    const bool hasOwnRate =
        LookupFieldValue("select use_sw from dc_code where store_idx = :owner and dc_cd = :dc_cd",
                         {{"owner", owner}, {"dc_cd", code}}) == "2";

    const auto searchGoods = [owner](Form& form) {
        const QString chosen = form.value("prodcd");
        const auto goods =
            ShowGoodsSearch(owner, chosen.isEmpty() ? form.value("prod_nm") : QString(), chosen);
        if (!goods) return;
        for (const auto& [field, column] : {std::pair("prodl1cd", "prod_l1_cd"),
                                            {"prodl2cd", "prod_l2_cd"},
                                            {"prodl3cd", "prod_l3_cd"},
                                            {"prodcd", "prod_cd"},
                                            {"prod_nm", "prod_nm"}})
            form.setValue(field, goods->text(column));
    };
    const auto begin = [&](FormDialog& dialog) {
        Form& form = dialog.form();
        showUnits(form);
        QObject::connect(&form, &Form::shown, &form, [&form] { showUnits(form); });
        form.control<QLineEdit>("prod_nm")->setPlaceholderText("선택하세요");
        if (hasOwnRate) dialog.add(ui::htmlLabel("<font color='red'>※ 미적용</font>"));
    };
    return editTillRow({.name = "TfmDiscountCodeGoodsDetail",
                        .title = "코드설정",
                        .stored = rows,
                        .fields = goodsFields(owner, searchGoods),
                        .checks = goodsChecks(hasOwnRate),
                        .statement = storedRow,
                        .texts = {"등록 작업에 성공하였습니다.", "등록 작업에 실패하였습니다.",
                                  "수정 작업에 성공하였습니다.", "수정 작업에 실패하였습니다."},
                        .staysOpen = true,
                        .onOpen = begin},
                       row, {{"owner", owner}, {"dcgrp_cd", group}, {"dc_cd", code}},
                       "수정할 데이터가 존재하지 않습니다.");
}

} // namespace pos::tills
