#include "subjects/goods_pickers.h"

#include "common/choices.h"
#include "platform/ui/date_edit.h"
#include "screen/dialogs/picker.h"
#include "screen/filters/cascade_filter.h"
#include "subjects/filters.h"

#include <QCheckBox>

namespace {

// One day, which counts only while its box is ticked.
class OptionalDayFilter : public Filter {
  public:
    explicit OptionalDayFilter(FilterBar& bar) : Filter(bar, "day", "입력일자")
    {
        place(day_, "OptionStartDate", 0);
        place(use_, "Date_Check", 0);
    }
    std::optional<db::Value> value(const QByteArray& parameter) const override
    {
        if (parameter != name()) return {};
        return use_->isChecked() ? db::Value(day_->date()) : db::Value();
    }
    QString text() const override { return use_->isChecked() ? day_->text() : QString(); }

  private:
    ui::DateEdit* day_ = new ui::DateEdit;
    QCheckBox* use_ = new QCheckBox("적용");
};

Picker goodsSelect(const QString& owner)
{
    return {
        .name = "TfmGoodsSelect",
        .title = "상품 선택",
        .filters = {filter::ownerClasses({}, owner), filter::text("search", "OptionGoods", "상품"),
                    [](FilterBar& bar) { return new OptionalDayFilter(bar); },
                    filter::choice("use", "OptionUse", "사용여부",
                                   {{"", "전체"}, {"Y", "사용"}, {"N", "중지"}})},
        .columns = {{"PROD_CD", "상품코드", grid::Centre},
                    {"MGR_CD", "관리코드", grid::Centre},
                    {"PROD_NM", "상품 명칭"},
                    {"SAL_TOT_AMT", "판매금액", grid::Money},
                    {"USE_YN_TXT", "사용여부", grid::Centre},
                    {"CHECK_VALUE_TEXT", "선택", grid::Centre}},
        .statement = R"(
            select prod_cd, p.mgr_cd, p.prod_nm, p.sal_tot_amt, case p.use_yn when 'Y' then '사용' else '중지' end as use_yn_txt,
                   case t.check_value when 1 then '선택' end as check_value_text
            from :items t join pi_master p using (prod_cd)
            where t.temp_idx = :list and p.store_idx = :owner and p.virtual = 'N' and has_text(p.prod_nm, :search)
              and (p.prod_l1_cd = :class_1 or :class_1 is null)
              and (p.prod_l2_cd = :class_2 or p.prod_l2_cd is null or :class_2 is null)
              and (p.prod_l3_cd = :class_3 or p.prod_l3_cd is null or :class_3 is null)
              and (p.use_yn = :use or :use is null) and (p.prod_gb = any(:kinds) or :kinds is null)
              and (:day::date in (p.reg_dt::date, p.upd_dt::date) or :day is null)
            order by p.prod_nm)",
        .key = {"prod_cd"},
        .emptiesSearch = true,
        .ticks = "erp_goods_list_temp",
        .ticksAll = true,
        .mayBeEmpty = true,
        .accept = {"BtnOK", "확인"},
        .cancel = {},
    };
}

Picker menuItemSelect(const QString& brand)
{
    Picker picker = goodsSelect(brand);
    picker.name = "TfmPiSltItemSelect";
    picker.title = "선택메뉴 선택";
    picker.filters = {filter::ownerClasses({}, brand), filter::text("search", "OptionGoods", "상품검색"),
                      [](FilterBar& bar) { return new OptionalDayFilter(bar); }};
    picker.columns = {grid::Column("PROD_NM", "상품 명칭").width(300),
                      {"CHECK_VALUE_TEXT", "선택", grid::Centre}};
    picker.ticks = "erp_pisltitem_list_temp";
    picker.tickAll.caption = "전체 선택";
    picker.untickAll.caption = "전체 취소";
    return picker;
}

MakeFilter discounts(const QString& owner)
{
    const auto choices = [owner](int level, const QString& above) {
        if (level == 1)
            return choicesOf(
                "select dcgrp_cd, dcgrp_nm from dc_groupcode where store_idx = :owner order by dcgrp_cd",
                {{"owner", owner}});
        return choicesOf(
            "select dc_cd, dc_nm from dc_code where store_idx = :owner and dcgrp_cd = :above order by dc_nm",
            {{"owner", owner}, {"above", above}});
    };
    return [choices](FilterBar& bar) {
        return new CascadeFilter(
            bar, "discount",
            {.levels = {{"group", "OptionGroupCd", "구분"}, {"code", "OptionDcCode", "할인코드"}},
             .choices = choices,
             .first = "선택하세요"});
    };
}

Picker dcCodeSelect(const QString& owner)
{
    return {
        .name = "TfmDcCodeSelect",
        .title = "할인코드 선택",
        .filters = {discounts(owner), filter::text("search", "OptionDcNm", "할인코드검색")},
        .columns = {{"DCGRP_NM", "구분코드 명칭"},
                    {"DC_NM", "할인명칭"},
                    {"CHECK_VALUE_TEXT", "선택", grid::Centre}},
        .statement = R"(
            select dcgrp_cd, dc_cd, g.dcgrp_nm, c.dc_nm, case t.check_value when 1 then '선택' end as check_value_text
            from erp_dccode_list_temp t
            join dc_groupcode g using (dcgrp_cd) join dc_code c using (store_idx, dcgrp_cd, dc_cd)
            where t.temp_idx = :list and g.store_idx = :owner and has_text(c.dc_nm, :search)
              and (dcgrp_cd = :group or :group is null) and (dc_cd = :code or :code is null)
            order by dcgrp_cd, c.dc_nm)",
        .key = {"dcgrp_cd", "dc_cd"},
        .emptiesSearch = true,
        .ticks = "erp_dccode_list_temp",
        .ticksAll = true,
        .grid = "GridEIEmployee",
        .accept = {"BtnOK", "확인"},
        .cancel = {"BtnCancel", "취소"},
    };
}

const Picker jajeSelect{
    .name = "TfmJajeSelect",
    .title = "자재 선택",
    .filters = {filter::brand(filter::BrandFirst::All, {.label = "브랜드"}), filter::ownCenter(),
                filter::materialClasses(), filter::text("search", "OptionJajeNM", "자재명"),
                filter::text("barcode", "OptionBarcode", "바코드")},
    .columns =
        {grid::Column("JAJE_CODE", "자재코드", grid::Centre).width(60),
         grid::Column("JAJE_L1_NM", "대분류").width(70),
         grid::Column("JAJE_L2_NM", "중분류").width(70),
         grid::Column("JAJE_L3_NM", "소분류").width(70),
         {"JAJE_NAME", "자재명"},
         grid::Column("NEW_CODE", "관리코드").width(60),
         grid::Column("STANDARD_TYPE", "규격").width(70),
         grid::Column("RELEASE_UNIT", "출고단위", grid::Centre).width(60),
         grid::Column("RELEASE_WEIGHT", "출고중량", grid::Quantity).width(60),
         grid::Column("WEIGHT_UNIT", "중량단위", grid::Centre).width(60),
         grid::Column("BARCODE_NO", "바코드").width(100),
         grid::Column("JAJE_USE_YN", "사용여부", grid::Centre).width(60).named({{"0", "사용"}}, "중지"),
         grid::Column("CENTER_NAME", "센터").width(90)},
    .statement = R"(
        select jaje_code, jaje_l1_nm, jaje_l2_nm, jaje_l3_nm, jaje_name, new_code, standard_type, release_unit,
               release_weight, weight_unit, barcode_no, jaje_use_yn, center_name
        from ecm_jaje_master m
        join (select distinct franchise_idx, jaje_l1_cd, jaje_l1_nm from ecm_jaje_pi_1
              where brand_idx = :brand or :brand is null) large using (franchise_idx, jaje_l1_cd)
        left join ecm_jaje_pi_2 using (franchise_idx, jaje_l1_cd, jaje_l2_cd)
        left join ecm_jaje_pi_3 using (franchise_idx, jaje_l2_cd, jaje_l3_cd)
        left join ecm_controlcenter using (franchise_idx, center_code)
        where franchise_idx = :franchise and has_text(jaje_name, :search)
          and (barcode_no = :barcode or :barcode is null) and (center_code = :center or :center is null)
          and (m.jaje_l1_cd = :class_1 or :class_1 is null) and (m.jaje_l2_cd = :class_2 or :class_2 is null)
          and (m.jaje_l3_cd = :class_3 or :class_3 is null)
        order by jaje_l1_nm, jaje_l2_nm, jaje_l3_nm, jaje_name)",
    .key = {"jaje_code"},
    .filled = Picker::AtFirstAndBySearch,
    .search = {"BtnSearch", "검색"},
    .cancel = {"BtnCancel", "취소"},
};

const Picker selectJajeMasterShow{
    .name = "TfmSelectJajeMasterShow",
    .title = "상품 선택",
    .filters = {filter::materialClasses({.inUseOnly = true, .firstLarge = "선택하세요"}),
                filter::text("search", "OptionJajeNM", "자재명"),
                filter::text("barcode", "OptionBarcode", "바코드")},
    .columns = {{"JAJE_CODE", "상품코드", grid::Centre},
                grid::Column("JAJE_NAME", "자재명").width(240),
                {"BARCODE_NO", "바코드"},
                {"NEW_CODE", "관리코드"}},
    .statement = R"(
        select jaje_code, jaje_name, barcode_no, new_code from ecm_jaje_master
        where franchise_idx = :franchise and has_text(jaje_name, :search) and (barcode_no = :barcode or :barcode is null)
          and (jaje_l1_cd = :class_1 or :class_1 is null) and (jaje_l2_cd = :class_2 or :class_2 is null)
          and (jaje_l3_cd = :class_3 or :class_3 is null)
        order by jaje_name)",
    .key = {"jaje_code"},
    .filled = Picker::BySearch,
    .search = {"BtnSearch", "검색"},
    .cancel = {"BtnCancel", "닫기"},
};

bool pickMaterial(const Picker& picker, QWidget* owner, QString& code, QString& name)
{
    PickerDialog dialog(picker, {}, {}, code, owner);
    if (dialog.exec() != QDialog::Accepted) return false;
    code = dialog.chosen()->text("jaje_code");
    name = dialog.chosen()->text("jaje_name");
    return true;
}

} // namespace

bool ShowGoodsMultiSelect(const QString& list, const QString& owner)
{
    const Picker picker = goodsSelect(owner);
    return tickRows(picker, list,
                    {{"owner", owner}, {"items", db::Name(picker.ticks)}, {"kinds", db::Value()}});
}

bool ShowDcCodeMultiSelect(const QString& list, const QString& owner)
{
    return tickRows(dcCodeSelect(owner), list, {{"owner", owner}});
}

bool ShowMenuItemMultiSelect(const QString& list, const QString& brand)
{
    const Picker picker = menuItemSelect(brand);
    return tickRows(picker, list,
                    {{"owner", brand},
                     {"items", db::Name(picker.ticks)},
                     {"kinds", QStringList{"01", "09"}},
                     {"use", db::Value()}});
}

bool ShowMaterialSelect(QString& code, QString& name)
{
    return pickMaterial(jajeSelect, nullptr, code, name);
}

bool ShowGoodsMasterPicker(QWidget* owner, QString& code, QString& name)
{
    return pickMaterial(selectJajeMasterShow, owner, code, name);
}

std::optional<db::Row> ShowGoodsSearch(const QString& owner, const QString& name, const QString& current)
{
    const Picker picker{
        .name = "TfmGoodsSearch",
        .title = "상품검색",
        .filters = {filter::text("search", "OptionGoods", "상품명")},
        .columns = {grid::Column("prod_nm", "상품명").width(180),
                    {"prod_l1_nm", "대분류", grid::Centre},
                    {"prod_l2_nm", "중분류", grid::Centre},
                    {"prod_l3_nm", "소분류", grid::Centre},
                    {"use_text", "사용여부", grid::Centre},
                    {"kind", "상품구분", grid::Centre},
                    {"tax", "과세구분", grid::Centre},
                    {"service", "봉사료", grid::Centre}},
        .statement = R"(
            select prod_cd, prod_nm, g.prod_l1_cd, g.prod_l2_cd, g.prod_l3_cd, prod_l1_nm, prod_l2_nm, prod_l3_nm,
                   case g.use_yn when 'Y' then '사용' else '중지' end as use_text,
                   (select min(pimaster_prodgb_name) from directory.system_option_list where pimaster_prodgb_cd = prod_gb) as kind,
                   (select min(pimaster_tax_sw_name) from directory.system_option_list where pimaster_tax_sw_cd = tax_sw) as tax,
                   case svc_gb when '1' then trim_scale(svc_amt * 100) || '%' when '2' then round(svc_amt) || '원'
                               else '없음' end as service
            from pi_master g
            left join pi_1 a on a.store_idx = g.store_idx and a.prod_l1_cd = g.prod_l1_cd
            left join pi_2 b on b.store_idx = g.store_idx and b.prod_l2_cd = g.prod_l2_cd
            left join pi_3 c on c.store_idx = g.store_idx and c.prod_l3_cd = g.prod_l3_cd
            where g.store_idx = :owner and g.virtual = 'N' and has_text(prod_nm, :search)
            order by prod_nm)",
        .key = {"prod_cd"},
        .cancel = {"BtnClose", "닫기"},
    };
    return pickRow(picker, name, {{"owner", owner}}, current);
}
