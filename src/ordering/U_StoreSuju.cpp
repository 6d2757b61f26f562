#include "ordering/screens.h"

#include "common/choices.h"
#include "common/login.h"
#include "common/order_kinds.h"
#include "common/switches.h"
#include "ordering/store_orders.h"
#include "ordering/store_workbook.h"
#include "platform/ui/message.h"
#include "screen/subjects.h"

using grid::Column, grid::Day, grid::Moment, grid::Money, grid::Sum;

// Head office ships the orders that it has confirmed.
static Report storeSuju()
{
    const Choices states{{"A", "수주확정"}, {"B", "출고완료"}, {"C", "입고완료"}};
    const auto courses = [](const FilterBar&) {
        return choicesOf(R"(select distinct baesongcourse_code, baesongcourse_name from ecm_baesongcourse
            where franchise_idx = :franchise and baesongcourse_use_yn = 'Y' order by baesongcourse_name)",
                         {{"franchise", GetFranchiseIdx()}}, "선택하세요");
    };
    const auto move = [](const char* name, const QString& caption, const char* from, const char* to,
                         const QString& done) {
        return changeState({name, caption, "erp_store_balju", from, to, done});
    };
    return {
        .name = "TfmStoreSuju",
        .title = "출고 관리",
        .filters = ordering::voucherOwners() +
                   QList<MakeFilter>{filter::choice("course", {.object = "OptionbaesongCourse",
                                                               .label = "배송코스",
                                                               .choices = courses}),
                                     ordering::orderStates(states), ordering::orderKinds(),
                                     filter::period({.label = "발주 일자",
                                                     .fromObject = "BaljuStartDate",
                                                     .toObject = "BaljuEndDate",
                                                     .from = "ordered_from",
                                                     .to = "ordered_to",
                                                     .useObject = "OptionBaljuDate",
                                                     .isUsed = false,
                                                     .option = "BALJU_BALJUDATE2_FRAN_STORE",
                                                     .setupObject = "BtnBaljuDateSetup"}),
                                     filter::period({.label = "출고 일자",
                                                     .fromObject = "ChulgoStartDate",
                                                     .toObject = "ChulgoEndDate",
                                                     .from = "shipped_from",
                                                     .to = "shipped_to",
                                                     .lastDay = 7,
                                                     .useObject = "OptionChulgoDate",
                                                     .option = "BALJU_CHULGODATE2_FRAN_STORE",
                                                     .setupObject = "BtnChulgoDateSetup"})},
        .lists =
            {{
                 .name = "GridStoreBalju",
                 .columns = {Column::tick(),
                             Column("BALJU_IDX", "전표번호").width(92),
                             {"BALJU_DATE", "발주일자", Moment},
                             {"STORE_NM", "매장명"},
                             Column("CENTER_NAME", "관할센터").width(90),
                             Column("BAESONGCAR_NAME", "배송차량").width(90),
                             Column("BAESONGCOURSE_NAME", "배송코스").width(90),
                             {"CHULGO_DATE", "출고일자", Day},
                             Column("JEONPYO_STATE", "전표상태", grid::Centre).named(stateLabels(states)),
                             Column("JEONPYO_KIND", "전표종류", grid::Centre)
                                 .named(codesOf(orderKindChoices()), "미지정"),
                             {"MONEY_SUM", "수주금액", Money, Sum},
                             {"TAX_SUM", "수주세액", Money, Sum},
                             {"TOTAL_SUM", "수주합계", Money, Sum},
                             Column("NOTE", "설명").width(150),
                             Column("C_USER_NAME", "등록자").width(70),
                             {"REG_DATE", "등록일", Moment},
                             Column("U_USER_NAME", "수정자").width(70),
                             {"UPD_DATE", "수정일", Moment}},
                 .statement = R"(
                          select home, reader, franchise_idx, balju_idx, jeonpyo_code, balju_date, store_nm,
                                 center_name, baesongcar_name, baesongcourse_name, chulgo_date, jeonpyo_state,
                                 jeonpyo_kind, money_sum * :amounts as money_sum, tax_sum * :amounts as tax_sum,
                                 total_sum * :amounts as total_sum, note, c_user_name, reg_date, u_user_name, upd_date
                          from store_order_list
                          where reader = :franchise and store_idx = any(:stores) and jeonpyo_kind <> 'N'
                            and (center_code = :own_center or :own_center is null)
                            and (center_code = any(:centers) or :centers::text[] = '{}')
                            and (course = :course or :course is null)
                            and jeonpyo_state = any(:states)
                            and (jeonpyo_kind = any(:kinds) or :kinds::text[] = '{}')
                            and (balju_date >= :ordered_from::date or :ordered_from is null)
                            and (balju_date < :ordered_to::date + 1 or :ordered_to is null)
                            and (chulgo_date >= :shipped_from::date or :shipped_from is null)
                            and (chulgo_date <= :shipped_to::date or :shipped_to is null))",
                 .key = {"home", "jeonpyo_code"},
                 .order = List::Order{"BALJU_IDX", Qt::DescendingOrder},
             },
             ordering::orderLines()},
        .actions = {move("BtnCommand2", "출고확정", "A", "B", "%1 건이 확정되었습니다."),
                    move("BtnCommand3", "출고취소", "B", "A", "%1 건이 취소되었습니다."),
                    move("BtnCommand4", "출고-수주 취소", "B", "Y",
                         "출고-수주 취소작업이 %1 건이 되었습니다."),
                    ordering::printStatements(StatementKind::Order)},
        .commands = {{Tool::Excel, exportStoreWorkbook}},
        .given = ordering::shownMoney(),
        .search = "검색",
        .fillsAtOnce = true,
        .searchedBy = {"member", "brand", "course", "centers"},
    };
}

void ShowStoreSujuForm()
{
    if (GetLoginType() != ltFranChise) {
        ShowMsg("권한이 없습니다.");
        return;
    }
    showReport(storeSuju());
}
