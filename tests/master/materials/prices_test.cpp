#include "fixture.h"
#include "screen/dialogs/import.h"
#include "support/chain.h"

#include <QComboBox>

using MaterialPrices = Materials;

namespace {

// Each price of a material has a figure of its own.
class PriceRates : public Materials {
  protected:
    PriceRates()
    {
        tenant().exec(R"(
        update ecm_jaje_master set buy_price2 = 2, release_price3 = 13, release_price4 = 14, release_price5 = 15,
                                   release_price6 = 16, release_price7 = 17, release_price8 = 18)");
        neighbour_.emplace();
        open(ShowJajeCostMngForm);
    }
    QString trace() const { return test::cell(*screen, first, lineOf(pork), "MNSG_CODE_USE_TXT"); }

  private:
    std::optional<test::Neighbour> neighbour_;
};

} // namespace

TEST_F(PriceRates, AreAppliedToTheTickedPricesOfTheTickedMaterials)
{
    EXPECT_EQ(test::captioned(*screen, first, lineOf(pork)),
              "자재코드 10001|대분류 육류|자재명 돼지 앞다리살|규격 1kg*10|구매단위 박스|구매단가 "
              "62,000|박스수량 1|출고단위 박스|출고중량 10|중량단위 kg|출고단가1 74,000|출고단가2 "
              "76,200|출고단가3 13|출고단가4 14|출고단가5 15|출고단가6 16|출고단가7 "
              "17|출고단가8 18|이력번호관리 설정");
    for (const QByteArray n : {"1", "3", "4", "5", "6"}) {
        test::click(*screen, "OptionCheck" + n);
        test::type(*screen, "OptionRate" + n, "10" + n);
    }
    tick(first, "무");
    press("BtnAllApply");
    EXPECT_EQ(stored("무", "buy_price1, release_price1, release_price2, release_price3, release_price4, "
                           "release_price5, release_price6, release_price7"),
              "12500 12625 16000 12875 13000 13125 13250 17");
    EXPECT_EQ(stored(pork, "release_price1, release_price2, release_price3"), "74000 76200 13")
        << "not ticked";
    close();
    EXPECT_EQ(said(), "") << "nothing is left to apply";
}

TEST_F(PriceRates, LeaveThePricesOfWhatHasNoPurchasePrice)
{
    const QString royalty = "월 로열티", before = stored(royalty, "buy_price1, release_price1");
    test::click(*screen, "OptionCheck1");
    tick(first, royalty);
    EXPECT_TRUE(press("BtnAllApply").contains("구매단가가 없는 자재 1건은 변경되지 않습니다."));
    EXPECT_EQ(stored(royalty, "buy_price1, release_price1"), before);
}

TEST_F(PriceRates, OfWhatAnotherBrandBuysTooAreAppliedAfterAWord)
{
    test::choose(*screen, "OptionBrand", "달보드레분식");
    screen->search();
    test::click(*screen, "OptionCheck1");
    tick(first, "콜라 캔");
    for (const char* price : {"1", "2"}) { // which all stores pay
        test::asMaker(QByteArray("update directory.edm_store_erp set chulgodanga_type = ") + price);
        messages.answers = {2};
        EXPECT_EQ(press("BtnAllApply").contains("자재 1건은 다른 브랜드"), *price == '1');
    }
}

TEST_F(PriceRates, OfAGroupSayNothingOfItsMembersWhoKeepTheirs)
{
    become("GROUP");
    open(ShowJajeCostMngForm);
    test::choose(*screen, "OptionBrand", "해든솔한상");
    screen->search();
    test::click(*screen, "OptionCheck1");
    tick(first, pork);
    messages.answers = {2};
    EXPECT_EQ(press("BtnAllApply"), "선택하신 자재를 적용하시겠습니까?");
}

TEST_F(PriceRates, OneChangesOnlyItsOwnPrice)
{
    const char* others = "release_price1, release_price3, release_price4, release_price5, release_price6";
    const QString before = stored(pork, others);
    EXPECT_EQ(press("BtnAllApply"), "적용 항목을 선택해주십시오.");
    test::click(*screen, "OptionCheck2");
    tick(first, pork);
    test::type(*screen, "OptionRate2", "");
    EXPECT_EQ(press("BtnAllApply"), "적용 비율을 확인해주십시오.");
    test::type(*screen, "OptionRate2", "120");
    test::picture(*screen, "material-prices");
    EXPECT_EQ(press("BtnAllApply"), "선택하신 자재를 적용하시겠습니까?|1 건이 적용되었습니다.");
    EXPECT_EQ(stored(pork, others), before);
    EXPECT_EQ(offered("강남역점", pork), "74400");
    EXPECT_EQ(offered("강남점", pork), "74000");
}

TEST_F(PriceRates, TheEditorWritesTheTickedPricesAlone)
{
    test::inNextDialog([this](QWidget& dialog) {
        test::click(dialog, "OptionApply1");
        test::type(dialog, "NewEditReleasePrice1", "");
        EXPECT_EQ(press("BtnOK", &dialog), "출고단가를 확인해주십시오.");
        test::click(dialog, "OptionApply3");
        test::type(dialog, "OptionRate3", "112.5");
        test::type(dialog, "NewEditBuyPrice1", "999");
        EXPECT_TRUE(test::find<QLineEdit>(dialog, "NewEditReleasePrice2")->isReadOnly());
        test::click(dialog, "OptionApply1");
        test::picture(dialog, "material-price");
        test::click(dialog, "BtnOK");
    });
    test::doubleClick(*screen, first, lineOf(pork), "BUY_PRICE1");
    EXPECT_EQ(stored(pork, "buy_price1, release_price1, release_price2, release_price3"),
              "999 74000 76200 1123.875");
}

TEST_F(PriceRates, TraceMarksTurnForOneOrForAllTicked)
{
    for (const char* mark : {"", "설정"}) {
        test::doubleClick(*screen, first, lineOf(pork), "MNSG_CODE_USE_TXT");
        EXPECT_EQ(trace(), mark);
    }
    for (const auto& [button, mark] : {std::pair("BtnTraceOff", ""), {"BtnTraceOn", "설정"}}) {
        tick(first, pork);
        press(button);
        EXPECT_EQ(trace(), mark);
    }
    tenant().exec("update ecm_jaje_master_ext set mng_code_use = 'N' where jaje_code = '10001' and "
                  "franchise_idx = 'F11062000001'");
    tick(first, pork);
    press("BtnTraceOn");
    EXPECT_EQ(trace(), "설정");
}

TEST_F(MaterialPrices, ACenterSeesItsOwnMaterials)
{
    become("CENTER1");
    for (const auto show : {ShowJajeCostMngForm, ShowJajeDangaChangeForm, ShowFranchiseMaterialAddForm}) {
        open(show);
        const QStringList names = test::column(*screen, first, "JAJE_NAME");
        EXPECT_TRUE(names.contains(pork));
        EXPECT_FALSE(names.contains("콜라 캔"));
    }
    for (const char* centres : {"ComboCenter", "CbCenter"})
        EXPECT_EQ(test::find<QComboBox>(*screen, centres)->count(), 1) << centres;
    tenant().exec("update elg_ecm_jaje_master set center_code = '002' where jaje_name = '돼지 목살'");
    test::clickCell(*screen, first, 0, "JAJE_NAME");
    test::inNextDialog([](QWidget& dialog) {
        test::click(dialog, "OptionAll");
        test::click(dialog, "BtnOpen");
        EXPECT_EQ(test::column(dialog, first, "JAJE_NAME"), (QStringList{"깐마늘", "신동진쌀"}));
    });
    EXPECT_EQ(press("BtnJajeHistoryView"), "");

    open(ShowJajeDangaChangeForm);
    const QString sheet = workbook({{"번호", "바코드", "관리코드", "자재코드", "구매단가"},
                                    {"1", "", "", "10001", "5"},
                                    {"2", "", "", "10024", "5"}});
    test::inNextDialog([&](QWidget& dialog) {
        dialog.findChild<ImportPanel*>()->read(sheet);
        EXPECT_EQ(test::column(dialog, "GridExcel", "status"), (QStringList{"정상", "검색실패"}));
    });
    EXPECT_EQ(press("BtnExcelIn"), "");
}
