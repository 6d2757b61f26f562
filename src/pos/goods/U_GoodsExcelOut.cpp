#include "pos/goods/dialogs.h"
#include "screen/reports/report_windows.h"
#include "subjects/filters.h"

namespace pos::goods {

void ShowGoodsExport(QWidget* parent, const QString& owner, const QString& ownerName, bool isBrand)
{
    const auto write = [&](ReportScreen& screen) {
        if (screen.grid().lineCount() == 0) return;
        const QString today = QDate::currentDate().toString(Qt::ISODate);
        ExportGridToExcel("상품마스터(" + ownerName + ")" + today + ".xls", ownerName + "_" + today,
                          screen.grid(), {.opens = screen.valueOf("opens") == "t"});
    };
    const Report goods{
        .name = "TfmGoodsExcelOut",
        .title = "상품 엑셀 OUT",
        .filters = {filter::disabled(filter::text("owner_name", "EditStoreIdx", isBrand ? "브랜드" : "매장",
                                                  {.width = 160})),
                    filter::flag("opens", "ViewCheck", "출력 후 엑셀 열기")},
        .lists = {{
            .name = "DBAdvGrid1",
            .title = "상품목록",
            .columns = {{"PROD_L1_NM", "대분류", grid::Text.wide(90)},
                        {"PROD_L2_NM", "중분류", grid::Text.wide(90)},
                        {"PROD_L3_NM", "소분류", grid::Text.wide(90)},
                        {"PROD_CD", "상품코드", grid::Centre},
                        {"PROD_NM", "상품명", grid::Text.wide(170)},
                        {"SAL_TOT_AMT", "판매가", grid::Money},
                        {"PUR_TOT_AMT", "매입가", grid::Money},
                        {"BCD_NO", "바코드"},
                        {"USE_TXT", "사용여부", grid::Centre.wide(70)},
                        {"VIRTUAL_TXT", "가상 구분", grid::Centre.wide(70)}},
            .statement = R"(
                select prod_l1_nm, prod_l2_nm, prod_l3_nm, prod_cd, prod_nm, sal_tot_amt, pur_tot_amt, bcd_no,
                       case g.use_yn when 'Y' then '사용' else '미사용' end as use_txt,
                       case g.virtual when 'Y' then '가상' else '정상' end as virtual_txt
                from pi_master g
                join pi_1 l using (store_idx, prod_l1_cd)
                left join pi_2 m using (store_idx, prod_l1_cd, prod_l2_cd)
                left join pi_3 s using (store_idx, prod_l2_cd, prod_l3_cd)
                where store_idx = :owner order by l.seq, m.seq, s.seq, g.seq)",
        }},
        .actions = {{"BtnExcel", "엑셀 출력", write}},
        .commands = {{Tool::Excel, write}},
        .given = {{"owner", owner}},
        .search = "검색",
    };
    ReportDialog dialog(goods, parent);
    dialog.report().filters().find<TextFilter>()->setText(ownerName);
    dialog.exec();
}

} // namespace pos::goods
