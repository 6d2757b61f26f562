#include "screen/goods_pickers.h"

#include "common/choices.h"
#include "platform/ui/date_edit.h"
#include "screen/cascade_filter.h"
#include "screen/picker.h"
#include "screen/subjects.h"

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
            from erp_goods_list_temp t join pi_master p using (prod_cd)
            where t.temp_idx = :list and p.store_idx = :owner and p.virtual = 'N' and has_text(p.prod_nm, :search)
              and (p.prod_l1_cd = :class_1 or :class_1 is null)
              and (p.prod_l2_cd = :class_2 or p.prod_l2_cd is null or :class_2 is null)
              and (p.prod_l3_cd = :class_3 or p.prod_l3_cd is null or :class_3 is null)
              and (p.use_yn = :use or :use is null)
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

} // namespace

bool ShowGoodsMultiSelect(const QString& list, const QString& owner)
{
    return tickRows(goodsSelect(owner), list, {{"owner", owner}});
}

bool ShowDcCodeMultiSelect(const QString& list, const QString& owner)
{
    return tickRows(dcCodeSelect(owner), list, {{"owner", owner}});
}
