#include "finance/income_statement.h"
#include "finance/screens.h"

using namespace finance;

void ShowIncomeStatementForm()
{
    if (!maySeeProfits()) return;
    Report report = incomeReport("TfmIncomeStatement", "손익계산서 조회", true);
    List& list = report.lists.first();
    list.excel = "손익계산서 조회(%year%년 %mm%월 - %year_2%년 %mm_2%월)";
    list.sheet = "%year%-%mm% / %year_2%-%mm_2%";
    list.charts = {{.name = "Chart1",
                    .label = "section",
                    .series = {{"amt", "조회기간"}, {"amt_2", "대비기간"}},
                    .place = "bar"}};
    report.commands = {{Tool::Excel, exportWhenFilled("amt")}};
    showReport(std::move(report));
}
