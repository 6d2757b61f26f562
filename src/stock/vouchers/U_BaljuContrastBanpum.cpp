#include "stock/vouchers/screens.h"

#include "common/choices.h"
#include "common/login.h"
#include "platform/ui/button.h"
#include "stock/vouchers/words.h"
#include "subjects/filters.h"
#include "subjects/partner_pickers.h"

using namespace stock::vouchers;
using grid::Column, grid::Money, grid::Sum;

static Choices centers(const FilterBar&)
{
    return choicesOf(
        R"(
        select center_code, center_name from ecm_controlcenter
        where franchise_idx = :franchise and coalesce(center_code = :center, center_use_yn = 'Y') order by center_name)",
        {{"center", IsCenterLogin() ? GetCenterCode() : QString()}}, "전체");
}

// A choice that begins anew with each basis, and can be searched.
static MakeFilter partner(const QByteArray& name, ChoiceFilter::Options options, const char* button,
                          bool (*select)(const QString&, QString&, QString&))
{
    options.after = "basis";
    return [=](FilterBar& bar) {
        auto* choice = new ChoiceFilter(bar, name, options);
        choice->addButton(ui::makeButton(button, "검색", [=] {
            QString code = choice->code(), text;
            if (select(GetFranchiseIdx(), code, text) && choice->offered().contains(code))
                choice->choose(code);
        }));
        return choice;
    };
}

// What was ordered of each material beside what went back, in weight units.
void ShowBaljuContrastBanpumForm()
{
    const List list{
        .name = "AdvStringGrid8",
        .columns = {{"no", "NO", grid::Centre.wide(44)},
                    Column("jaje_name", "상품").width(190),
                    {"weight_unit", "매입단위", grid::Centre.wide(66)},
                    {"jaje_qty", "매입|수량", Money, Sum},
                    {"price", "매입|원가", Money.places(0, 2)},
                    {"money_sum", "매입|금액", Money, Sum},
                    {"tax_sum", "매입|부가세", Money, Sum},
                    {"total_sum", "매입|합계", Money, Sum},
                    {"banpum_jaje_qty", "반품|수량", Money, Sum},
                    {"banpum_price", "반품|원가", Money.places(0, 2)},
                    {"banpum_money_sum", "반품|금액", Money, Sum},
                    {"banpum_tax_sum", "반품|부가세", Money, Sum},
                    {"banpum_total_sum", "반품|합계", Money, Sum},
                    {"jaje_qty_gap", "소계|수량", Money, Sum},
                    {"total_sum_gap", "소계|소계", Money, Sum}},
        .statement = R"(
            select group_code, group_name, row_number() over (partition by group_code order by jaje_code) as no, jaje_name,
                   weight_unit, sum(jaje_qty * bought) as jaje_qty,
                   coalesce(min(weight_price) filter (where bought = 1), 0) * :purchase_prices as price,
                   sum(money_sum * bought) * :purchase_prices as money_sum, sum(tax_sum * bought) * :purchase_prices as tax_sum,
                   sum(total_sum * bought) * :purchase_prices as total_sum, sum(jaje_qty * returned) as banpum_jaje_qty,
                   coalesce(min(weight_price) filter (where returned = 1), 0) * :purchase_prices as banpum_price,
                   sum(money_sum * returned) * :purchase_prices as banpum_money_sum,
                   sum(tax_sum * returned) * :purchase_prices as banpum_tax_sum,
                   sum(total_sum * returned) * :purchase_prices as banpum_total_sum,
                   sum(jaje_qty * (bought - returned)) as jaje_qty_gap,
                   sum(total_sum * (bought - returned)) * :purchase_prices as total_sum_gap
            from purchase_voucher_line,
            lateral (select (form_types = '1')::integer, (form_types = '4' and voucher_type = '4')::integer,
                            case :basis when 'center' then center_code else purchase_code end,
                            case :basis when 'center' then center_name else purchase_name end)
                counts (bought, returned, group_code, group_name)
            where franchise_idx = :franchise and jeonpyo_state in ('A', 'B') and bought + returned > 0
              and balju_date between :from::date and :to::date and (purchase_code = :supplier or :supplier is null)
              and (center_code = :center or :center is null) and (center_code = :own_center or :own_center is null)
              and (jaje_l1_cd = :class_1 or :class_1 is null) and (jaje_l2_cd = :class_2 or :class_2 is null)
              and (jaje_name like '%' || :name::text || '%' escape '' or :name is null)
            group by group_code, group_name, jaje_code, jaje_name, weight_unit
            order by group_code, jaje_code)",
        .breaks = {{"group_code", "[ %group_name% ] 전체합계"}},
        .totalLabel = "총 합 계",
    };
    showReport({
        .name = "TfmBaljuContrastBanpum",
        .title = "자재기준 반품현황",
        .filters =
            {filter::choice("basis", "OptionPurCen", "그룹기준",
                            {{"supplier", "거래처"}, {"center", "물류센터"}}),
             partner("supplier",
                     {"ComboPurchase", "거래처", [](const FilterBar&) { return suppliersInUse(true); }},
                     "BtnPurchaseSelect", SelectPurchaseCompany),
             partner("center", {"ComboCenter", "물류센터", centers}, "BtnCenterSelect", SelectControlCenter),
             filter::period(), twoClasses(), filter::text("name", "editJajeName", "자재명")},
        .lists = {statusList("자재기준반품현황", list)},
        .actions = {resetFilters()},
    });
}
