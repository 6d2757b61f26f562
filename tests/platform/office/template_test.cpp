#include "platform/office/package.h"
#include "platform/office/reader.h"
#include "platform/office/template.h"
#include "support/libreoffice.h"

#include <gtest/gtest.h>
#include <QTemporaryDir>
#include <xlsxwriter.h>

using namespace office;

TEST(Template, KeepsFormulasAndCharts)
{
    const QTemporaryDir folder;
    const QString source = folder.filePath("서식.xlsx");
    lxw_workbook* book = workbook_new(QFile::encodeName(source));
    lxw_worksheet* sheet = workbook_add_worksheet(book, "보고서");
    lxw_format* money = workbook_add_format(book);
    format_set_num_format(money, "#,##0\"원\"");
    worksheet_write_string(sheet, 0, 0, "매장", nullptr);
    worksheet_write_number(sheet, 2, 2, 1, money);
    worksheet_write_formula_num(sheet, 3, 2, "=C3*2", money, 2);
    lxw_chart* chart = workbook_add_chart(book, LXW_CHART_COLUMN);
    chart_add_series(chart, nullptr, "=보고서!$C$3:$C$4");
    worksheet_insert_chart(sheet, 5, 0, chart);
    lxw_conditional_format bars{}; // newer programs store theirs with a prefix
    bars.type = LXW_CONDITIONAL_DATA_BAR;
    bars.data_bar_2010 = LXW_TRUE;
    worksheet_conditional_format_range(sheet, 2, 2, 3, 2, &bars);
    ASSERT_EQ(workbook_close(book), LXW_NO_ERROR);

    const QString path = fillTemplate(source, folder.filePath("보고서.xlsx"),
                                      {{"B1", "강남점"},
                                       {"C3", db::Decimal(1500)},
                                       {"AB3", "12.50%"},
                                       {"A7", "=<1>"},
                                       {"B7", QDate(2024, 3, 1)}});
    QStringList shown = test::shownCells(path);
    shown.removeAll("");
    EXPECT_EQ(shown.join(u'\n').toStdString(),
              "매장\n강남점\n1,500원 sdval=1500\n12.50%\n3,000원 sdval=3000\n=<1>\n2024-03-01");

    Package before(source), after(path);
    EXPECT_EQ(before.parts(), after.parts());
    EXPECT_EQ(before.open("xl/charts/chart1.xml")->readAll(), after.open("xl/charts/chart1.xml")->readAll());
    EXPECT_TRUE(after.open("xl/worksheets/sheet1.xml")->readAll().contains("<x14:dataBar"));
}
