#include "stock/vouchers/screens.h"

#include "stock/vouchers/U_PurchaseOrderDetail.h"
#include "stock/vouchers/words.h"
#include "subjects/filters.h"

using namespace stock::vouchers;
using grid::Column, grid::Money, grid::Sum;

// Confirmed returns to suppliers, or disposals, by the day of their confirmation.
static Report confirmed(const char* className, PurchaseForm form)
{
    const List list{
        .name = "AdvStringGrid8",
        .columns = {{"balju_date", "일자", grid::Day.wide(100)},
                    Column("purchase_name", "업체").width(200).oncePerGroup(),
                    Column("jaje_name", "제품명").width(200),
                    {"jaje_qty", nameOf(form) + "수량", Money.wide(80), Sum},
                    {"total_sum", "금액", Money.wide(90), Sum},
                    Column("note", "비고").width(324)},
        .statement = R"(
            select balju_date, purchase_code, purchase_name, jaje_name, sum(jaje_qty) as jaje_qty,
                   sum(total_sum) * :purchase_prices as total_sum, min(note) as note
            from purchase_voucher_line
            where franchise_idx = :franchise and voucher_type = :form and form_types = :form and jeonpyo_state in ('A', 'B')
              and balju_date between :from::date and :to::date
              and (purchase_code = :supplier or :supplier is null) and (center_code = :own_center or :own_center is null)
              and (jaje_l1_cd = :class_1 or :class_1 is null) and (jaje_l2_cd = :class_2 or :class_2 is null)
              and (jaje_name like '%' || :name::text || '%' escape '' or :name is null)
            group by purchase_code, purchase_name, balju_date, jaje_code, jaje_name
            order by purchase_code, balju_date, jaje_name)",
        .breaks = {{"purchase_code"}},
        .totalLabel = "총 합 계",
    };
    return {
        .name = className,
        .title = nameOf(form) + "현황",
        .filters = {filter::period(), supplierChoice("거래선"), twoClasses(),
                    filter::text("name", "editJajeName", "자재명")},
        .lists = {statusList(nameOf(form) + "현황", list)},
        .actions = {resetFilters()},
        .given = {{"form", codeOf(form)}},
    };
}

void ShowBaljuBonsaBanpumListForm()
{
    showReport(confirmed("TfmBaljuBonsaBanpumList", PurchaseForm::Return));
}

void ShowBaljuBonsaDisuseListForm()
{
    showReport(confirmed("TfmBaljuBonsaDisuseList", PurchaseForm::Disposal));
}
