#include "common/dm.h"
#include "platform/folders.h"
#include "screen/dialogs/import.h"
#include "support/screen.h"
#include "support/workbook.h"

#include <gtest/gtest.h>
#include <QTemporaryDir>

class Imports : public testing::Test {
  protected:
    Imports() { tenant().exec("create temporary table stock (shop text, name text, qty numeric)"); }
    QString write(const QList<QStringList>& lines) const
    {
        const QStringList head{lines.isEmpty() ? "other" : "가게", "강남"};
        return test::writeWorkbook(folder.filePath("stock.xlsx"), QList<QStringList>{head} + lines);
    }
    static QString stored()
    {
        return ask("select string_agg(concat_ws(' ', shop, name, qty), ', ' order by name) from stock");
    }

    Import stock{
        .name = "TfmStockIn",
        .title = "Stock",
        .head = {{"가게", "shop", "가게 입력"}},
        .fields = {{.name = "name", .caption = "Name", .codes = "select name from stock"}, {"qty", "Qty"}},
        .firstRow = 3,
        .check = R"(select line, name, sheet_number(qty) as qty,
                           case when sheet_number(qty) is null then 'no number'
                                when name in (select name from stock) then 'known' end as faults from :sheet s)",
        .columns = {{"status", "Status"}, {"name", "Name"}, {"qty", "Qty"}},
        .onRow = [](ImportPanel& panel, const db::Row& row) { panel.amend(row, "qty", "9"); },
        .save = "insert into stock select :shop, name, qty from :good g returning :file::text",
        .form = {"form", "form"},
        .texts = {.found = "%1 faults"},
    };
    const test::Login login{"HEAD"};
    test::Messages messages;
    QTemporaryDir folder;
};

TEST_F(Imports, SaveTheRowsThatWereSeenToBeGood)
{
    test::whenDialogOpens([&](QWidget& dialog) {
        test::find<ImportPanel>(dialog, "PanelExcel")
            ->read(
                write({{"Name", "Qty"}, {" a\"'\\ :good ", "1,250"}, {"b", "1e3"}, {"c", ""}, {"d", "2"}}));
        EXPECT_EQ(test::column(dialog, "GridExcel", "status"),
                  QStringList({"정상", "no number", "no number", "정상"}));
        test::doubleClick(dialog, "GridExcel", 1, "name");
        tenant().exec("insert into stock values ('rival', 'd')");
        test::click(dialog, "BtnInsert");
        EXPECT_EQ(test::column(dialog, "GridExcel", "status"),
                  QStringList({"정상", "정상", "no number", "known"}));
        EXPECT_EQ(stored(), "rival d");
        test::picture(dialog, "import");
        test::click(dialog, "BtnInsert");
        test::click(dialog, "BtnClose");
    });
    EXPECT_EQ(showImport(stock), "stock.xlsx");
    EXPECT_EQ(stored(), "강남 a\"'\\ :good 1250, 강남 b 9, rival d");
    EXPECT_EQ(messages.texts, QStringList({"2 faults", stock.texts.despiteFaults, "저장에 실패하였습니다.",
                                           stock.texts.despiteFaults, "저장에 성공하였습니다."}));
}

TEST_F(Imports, RefuseOtherSheetsAndThoseWithoutAGoodRow)
{
    ImportPanel panel(stock);
    panel.read(write({}));
    EXPECT_EQ(messages.last(), "엑셀IN 형식이 아닙니다.");
    panel.read(write({{"Name", "Qty"}, {"b", "x"}}));
    EXPECT_FALSE(test::find(panel, "BtnInsert")->isEnabled());
}

TEST_F(Imports, TakeSheetsThatASpreadsheetHasTouchedOrRefuseThem)
{
    tenant().exec("insert into stock values ('', '0012'), ('', '0034'), ('', '34'), ('', '000')");
    ImportPanel panel(stock);
    const auto names = [&] { return test::column(panel, "GridExcel", "name").join(' '); };
    const std::pair<QList<QStringList>, QString> sheets[] = {
        {{{"Qty"}, {"1"}}, ""},
        {{{"Name", "", "Qty"}, {"a", "", "1"}}, ""},
        {{{"Name"}, {"Name", "", "Qty"}, {"a", "", "1"}}, ""}, // below a title
        {{{"품명", "수량", "비고"}, {"a", "1", "Qty"}}, "a"},  // somebody's own
        {{{"Name", "Qty"}, {"12", "1"}, {"34", "1"}, {"", "1"}, {"b", "1"}}, "0012 34  b"},
    };
    for (const auto& [lines, taken] : sheets) {
        panel.read(write(lines));
        EXPECT_EQ(names(), taken) << lines.first().join(',').toStdString();
    }
    test::click(panel, "BtnResultSave");
    panel.read(workFolder("Report") + "/stock_결과물.xlsx");
    EXPECT_EQ(names(), "0012 34  b");
    EXPECT_EQ(panel.valueOf("shop"), "강남");
}
