#include "ordering/orders/U_BaljuJeonpyoAdd.h"

#include "common/dm.h"
#include "common/options.h"
#include "platform/ui/message.h"
#include "platform/ui/window_size.h"
#include "screen/reports/report_windows.h"

using grid::Column, grid::Day, grid::Moment, grid::Money, grid::Sum;

static Filter* shipDay(FilterBar& bar)
{
    auto* day = new DayFilter(bar, "ChulgoDate", "출고일자", false);
    day->setDay(QDate::currentDate().addDays(1));
    return day;
}

// Merges what is listed; false when nothing was.
static bool merge(ReportScreen& screen)
{
    if (screen.grid().lineCount() == 0) {
        ShowMsg("적용할 데이터가 없습니다.");
        return false;
    }
    if (!agrees("발주전표 작업을 하시겠습니까?")) return false;
    bool isMerged = false;
    try {
        db::Transaction transaction(tenant());
        isMerged = tenant()
                       .query("call sp_balju_group_add(:franchise, :day, :user)",
                              {{"day", screen.grid().model().row(0).text("chulgo_date")}})
                       .first()
                       .integer("merges") > 0;
        transaction.commit();
    } catch (const db::Error& error) {
        ShowFailure("작업에 실패하였습니다.", error);
        return false;
    }
    screen.refresh();
    ShowMsg(isMerged ? "적용작업이 완료되었습니다." : "적용할 데이터가 없습니다.");
    return isMerged;
}

static Report candidates(bool& isMerged)
{
    return {
        .name = "TabWork",
        .title = "전표 작업",
        .filters = {shipDay},
        .lists = {{
            .name = "GridDB",
            .columns = {Column("SEQ", "번호", grid::Centre).width(44),
                        Column("BALJU_IDX", "발주전표").width(100),
                        {"STORE_NM", "매장명"},
                        Column("CENTER_NAME", "센터명").width(110),
                        {"BALJU_DATE", "발주날짜", Moment},
                        {"CHULGO_DATE", "출고날짜", Day},
                        Column("CNT", "자재건수", Money).width(64),
                        {"MONEY_SUM", "공급가", Money, Sum},
                        {"TAX_SUM", "부가세", Money, Sum},
                        {"TOTAL_SUM", "합계금액", Money, Sum}},
            .statement = R"(
                select row_number() over (order by store_nm, balju_idx) as seq, balju_idx, store_nm, center_name,
                       balju_date, chulgo_date,
                       (select nullif(count(*), 0) from erp_store_balju_list l where l.balju_idx = o.balju_idx) as cnt,
                       money_sum, tax_sum, total_sum
                from mergeable_order o
                where franchise_idx = :franchise and chulgo_date = :day::date
                  and store_idx in (select store_idx from store_scope(:user, always_limited => true))
                order by seq)",
            .key = {"balju_idx"},
        }},
        .actions = {{"BtnApply", "적용 시작", [&](ReportScreen& screen) { isMerged |= merge(screen); }}},
    };
}

static void exportMerged(ReportScreen& screen)
{
    if (screen.grid(1).lineCount() > 0) screen.exportList(1);
}

static Report history()
{
    return {
        .name = "TabHistory",
        .title = "이력 조회",
        .filters = {},
        .lists = {{
                      .name = "GridWork",
                      .columns = {{"WORK_DATE", "작업일자", Moment},
                                  {"CHULGO_DATE", "출고일자", Day},
                                  Column("CNT", "전표 수량", Money).width(70),
                                  Column("GROUP_TEMP_IDX", "작업번호").width(110)},
                      .statement = R"(
                          select h.group_temp_idx, h.work_date, h.chulgo_date, count(*) as cnt
                          from erp_store_balju_add_his h
                          join store_scope(:user, always_limited => true) s on s.store_idx = h.store_idx
                          group by h.group_temp_idx, h.work_date, h.chulgo_date
                          order by h.group_temp_idx desc)",
                      .key = {"group_temp_idx"},
                  },
                  {
                      .name = "GridList",
                      .title = "전표 리스트",
                      .filled = List::ByClick,
                      .columns = {{"STORE_NM", "매장명"},
                                  Column("BALJU_IDX", "전표번호").width(100),
                                  {"BALJU_DATE", "발주일자", Moment},
                                  {"CHULGO_DATE", "출고일자", Day},
                                  {"REG_DATE", "등록일자", Moment},
                                  {"UPD_DATE", "수정일자", Moment},
                                  Column("JAJE_NAME", "자재명").width(150),
                                  {"UNIT_QTY", "수량", GetQtyDisplayFormat()},
                                  {"MONEY_SUM", "공급가", Money, Sum},
                                  {"TAX_SUM", "부가세", Money, Sum},
                                  {"TOTAL_SUM", "합계금액", Money, Sum}},
                      .statement = R"(
                          select s.store_nm, h.balju_idx, h.balju_date, h.chulgo_date, h.reg_date, h.upd_date,
                                 m.jaje_name, l.unit_qty, l.money_sum, l.tax_sum, l.total_sum
                          from erp_store_balju_add_his h
                          join store_scope(:user, always_limited => true) s on s.store_idx = h.store_idx
                          join erp_store_balju_list_add_his l
                              on l.group_temp_idx = h.group_temp_idx and l.balju_idx = h.balju_idx
                          left join ecm_jaje_master m on m.franchise_idx = :franchise and m.jaje_code = l.jaje_code
                          where h.group_temp_idx = :group_temp_idx
                          order by s.store_nm, h.balju_idx, m.jaje_name)",
                      .band = 1,
                      .excel = "전표합치기_(%group_temp_idx%)",
                      .sheet = "목록",
                      .excelToReport = true,
                      .actions = {searchList("BtnOpenList", 1), {"BtnExcel", "엑셀 출력", exportMerged}},
                  }},
    };
}

bool ShowOrderSlipAdd(QWidget* owner)
{
    bool isMerged = false;
    ReportDialog dialog(Reports{"TfmBaljuJeonpyoAdd", "발주전표 합치기", {candidates(isMerged), history()}},
                        owner);
    ui::sizeWindow(dialog, {1180, 660});
    dialog.exec();
    return isMerged;
}
