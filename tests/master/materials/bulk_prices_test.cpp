#include "fixture.h"
#include "screen/dialogs/import.h"
#include "support/chain.h"

namespace {

// Prices of many materials, typed or read from a sheet, are applied at once. A colleague is at it too.
class BulkPrices : public Materials {
  protected:
    BulkPrices()
    {
        tenant().script(R"(
        insert into erp_jajemasterdanga_tmp (group_idx, jaje_code, buy_price1_old, buy_price1_new, is_change, jaje_use_yn)
        values ('other', '10001', 1, 2, 'Y', '0'), ('other', '10010', 1, 2, 'Y', '0'); -- a colleague
        update ecm_jaje_master set buy_price2 = 2, release_price3 = 3, upd_dt = 'then' where franchise_idx = 'F11062000001';
        update ecm_jaje_master set barcode_no = 'TWICE' where franchise_idx = 'F11062000001' and jaje_code in ('10005', '10006');
        update ecm_jaje_master set barcode_no = '0077', new_code = '0088' where franchise_idx = 'F11062000001' and jaje_name = '무')");
        neighbour_.emplace();
        open(ShowJajeDangaChangeForm);
    }
    ~BulkPrices() override
    {
        EXPECT_EQ(ask("select buy_price1_new, release_price1_new from erp_jajemasterdanga_tmp where "
                      "group_idx = 'other'"),
                  "2,|2,")
            << "what a colleague is typing";
    }
    void type(const QString& material, const char* price, const QString& text)
    {
        test::typeCell(*screen, first, lineOf(material), price, text);
    }
    QString shown(const QString& material, const char* field) const
    {
        return test::cell(*screen, first, lineOf(material), field);
    }
    static constexpr auto prices = "buy_price1, release_price1, release_price2";

  private:
    std::optional<test::Neighbour> neighbour_;
};

} // namespace

TEST_F(BulkPrices, EachMaterialIsListedOnce)
{
    EXPECT_EQ(test::column(*screen, first, "JAJE_CODE").removeDuplicates(), 0);
    EXPECT_EQ(test::captioned(*screen, first, lineOf(pork)),
              "자재명 돼지 앞다리살|자재코드 10001|바코드 8800888801018|관리코드 M10001|부가세타입 "
              "비과세|구매단위 박스|구매단가 62,000.0|구매단가 62,000.0|출고단위 박스|가맹단가 "
              "74,000.0|가맹단가 74,000.0|직영단가 76,200.0|직영단가 76,200.0");
}

TEST_F(BulkPrices, TypedOnesStayUntilTheyAreGivenUp)
{
    type(pork, "BUY_PRICE1_NEW", "1,200");
    EXPECT_EQ(shown(pork, "IS_CHANGE"), "수정");
    test::choose(*screen, "OptionBrand", "달보드레분식");
    EXPECT_EQ(shown(pork, "IS_CHANGE"), "수정");
    test::picture(*screen, "material-bulk");
    messages.answers = {2};
    EXPECT_FALSE(screen->close());
    EXPECT_TRUE(said().startsWith("변경된 사항을 저장하지 않았습니다."));
    messages.answers = {2};
    EXPECT_EQ(command(Tool::New), "초기화 하시겠습니까?");
    EXPECT_EQ(shown(pork, "IS_CHANGE"), "수정");
    command(Tool::New);
    EXPECT_EQ(shown(pork, "BUY_PRICE1_NEW"), "62,000.0");
}

TEST_F(BulkPrices, OnlyWhatWasChangedIsWritten)
{
    EXPECT_EQ(press("BtnAllApply"), "등록된 데이터가 없습니다.");
    type(pork, "BUY_PRICE1_NEW", "1,200");
    tenant().exec("update ecm_jaje_master set release_price1 = 75000 where franchise_idx = 'F11062000001' "
                  "and jaje_code = '10001'");
    EXPECT_EQ(press("BtnAllApply"),
              "수정된 데이터는 총 1 건 입니다.\n적용하시겠습니까?|등록 작업이 성공하였습니다.");
    EXPECT_EQ(stored(pork, prices), "1200 75000 76200");
    EXPECT_EQ(stored("차돌박이", "upd_dt"), "then");
}

TEST_F(BulkPrices, ASheetNamesMaterialsByAnyOfTheirCodesAndItsLastPriceHolds)
{
    const QString sheet =
        workbook({{"번호", "바코드", "관리코드", "자재코드", "구매단가", "가맹단가", "직영단가"},
                  {"1", "77", "M10002", "10003", "13000", "16,000", "16,500"},
                  {"2", "0", "88", "", "13500", "", "17000"},
                  {"3", "", "", "10002", "5", "1o"},
                  {"4", "", "", "9"},
                  {"5", "", "", "10002", "-1", "-1", "-1"},
                  {"6", "TWICE", "", "10006", "0", "0", "0"}});
    test::inNextDialog([&](QWidget& dialog) {
        dialog.findChild<ImportPanel*>()->read(sheet);
        EXPECT_EQ(test::column(dialog, "GridExcel", "status"),
                  (QStringList{"정상", "정상", "가맹단가오타", "검색실패,단가미기입",
                               "구매단가오타,가맹단가오타,직영단가오타", "정상"}));
        EXPECT_EQ(test::column(dialog, "GridExcel", "jaje_code").join('|'), "10010|10010|10002||10002|10006");
        test::picture(dialog, "material-import");
        test::click(dialog, "BtnInsert");
    });
    EXPECT_EQ(press("BtnExcelIn"), "오류가 존재합니다. 저장하시겠습니까?|저장에 성공하였습니다.");
    EXPECT_EQ(shown("무", "RELEASE_PRICE1_NEW"), "16,000.0");
    EXPECT_EQ(stored("무", prices), "12500 15500 16000");
    EXPECT_EQ(press("BtnAllApply"),
              "수정된 데이터는 총 2 건 입니다.\n적용하시겠습니까?|등록 작업이 성공하였습니다.");
    EXPECT_EQ(stored("무", prices), "13500 16000 17000");
}
