#include "ordering/links/accounting_pickers.h"

#include "common/dm.h"
#include "platform/ui/desktop.h"
#include "platform/ui/window_size.h"
#include "screen/dialogs/picker.h"
#include "screen/reports/report_windows.h"

namespace ordering::links {

using grid::Column, grid::Centre, grid::Text;

bool pickCompany(AccountingConnection& connection, QString& company, QString& division)
{
    const Picker picker{
        .name = "TfmDuzonServer",
        .title = "더존 서버",
        .columns = {{"co_cd", "회사코드", Centre},
                    {"co_nm", "회사명", Text.wide(160)},
                    {"div_cd", "사업자코드", Centre},
                    {"div_nm", "사업자명", Text.wide(160)},
                    {"fr_dt", "시작날짜", Centre},
                    {"to_dt", "완료날짜", Centre}},
        .statement = R"(
            select * from jsonb_to_recordset(:rows::jsonb) r (co_cd text, co_nm text, div_cd text, div_nm text, fr_dt text, to_dt text))",
        .key = {"co_cd", "div_cd"},
    };
    const db::Rows rows = connection.query("SELECT CD.CO_CD,CD.CO_NM,DD.DIV_CD,DD.DIV_NM,CD.FR_DT,CD.TO_DT "
                                           "FROM ZA_COMPANY_RIDUVI CD,ZA_DIV_RIDUVI DD "
                                           "WHERE CD.CO_CD=DD.CO_CD ORDER BY CD.CO_CD,DD.DIV_CD");
    const auto chosen = pickRow(picker, {}, {{"rows", asJson(rows)}});
    if (!chosen) return false;
    company = chosen->text("co_cd");
    division = chosen->text("div_cd");
    return true;
}

bool pickAccounts(AccountingConnection& connection, const QString& company, QString& purchases,
                  QString& sales)
{
    const auto accounts = [&](const QString& condition) {
        return asJson(connection.query("SELECT ACCT_CD,ACCT_NM FROM ZA_ACCT_RIDUVI WHERE CO_CD=? AND " +
                                           condition + " ORDER BY ACCT_CD",
                                       {company}));
    };
    const auto choose = [](ReportScreen& screen) {
        if (screen.grid(0).currentRow() && screen.grid(1).currentRow()) acceptDialog(screen);
    };
    const auto list = [&](const char* name, const QString& title, const char* statement) {
        return List{
            .name = name,
            .title = title,
            .columns = {{"acct_cd", "계정코드", Centre}, {"acct_nm", "계정명칭", Text.wide(180)}},
            .statement = statement,
            .key = {"acct_cd"},
            .onRow = [choose](ReportScreen& screen, const db::Row&, const QByteArray&) { choose(screen); }};
    };
    const Report report{
        .name = "TfmDuzonAcct",
        .title = "더존 서버",
        .lists = {list("DBAdvGrid1", "매입계정",
                       "select * from jsonb_to_recordset(:purchases::jsonb) r (acct_cd text, acct_nm text)"),
                  list("DBAdvGrid2", "매출계정",
                       "select * from jsonb_to_recordset(:sales::jsonb) r (acct_cd text, acct_nm text)")},
        .actions = {{"BtnOK", "선택", choose}, {"BtnClose", "취소", rejectDialog}},
        .given = {{"purchases",
                   accounts("GROUP_CD='1110' AND DRCR_FG='1' AND ACCT_CD BETWEEN '10100' AND '10599'")},
                  {"sales", accounts("GROUP_CD='4110' AND DRCR_FG='2'")}},
        .searchButton = nullptr,
        .fillsAtOnce = true,
    };
    ReportDialog dialog(
        Reports{.name = report.name, .title = report.title, .tabs = {report}, .closeButton = nullptr},
        ui::windowInUse());
    ui::sizeWindow(dialog, {680, 440});
    grid::Grid &left = dialog.report().grid(0), &right = dialog.report().grid(1);
    left.goTo({{"acct_cd", purchases}});
    right.goTo({{"acct_cd", sales}});
    if (dialog.exec() != QDialog::Accepted) return false;
    purchases = left.currentRow()->text("acct_cd");
    sales = right.currentRow()->text("acct_cd");
    return true;
}

bool pickDivision(const DouzoneSettings& settings, QString& division)
{
    const Picker picker{
        .name = "TfmDznICubuPaymentStoreList",
        .title = "더존 iCUBU 출금 매장 검색",
        .filters = {filter::text("search", "OptionDivNm", "사업자명", {.width = 160})},
        .columns = {{"div_cd", "사업장코드", Centre},
                    {"div_nm", "사업장명", Text.wide(200)},
                    {"reg_nb", "사업자번호", Centre.wide(110)},
                    {"ceo_nm", "대표자명"}},
        .statement = R"(
            select div_cd, div_nm, substr(reg_nb, 1, 3) || '-' || substr(reg_nb, 4, 2) || '-' || substr(reg_nb, 6, 5) as reg_nb, ceo_nm
            from jsonb_to_recordset(:rows::jsonb) r (div_cd text, div_nm text, reg_nb text, ceo_nm text)
            where strpos(upper(div_nm), upper(:search)) > 0 or :search is null
            order by div_nm)",
        .key = {"div_cd"},
    };
    db::Rows rows;
    try {
        if (const auto connection = ConnectDouzonePayment(settings.server))
            rows = connection->query("SELECT DIV_CD,DIV_NM,REG_NB,CEO_NM FROM ZA_DIV_RIDUVI WHERE CO_CD=?",
                                     {settings.company});
    } catch (const AccountingError& error) {
        ShowFailure("%1", error);
    }
    const auto chosen = pickRow(picker, {}, {{"rows", asJson(rows)}}, division);
    if (chosen) division = chosen->text("div_cd");
    return chosen.has_value();
}

} // namespace ordering::links
