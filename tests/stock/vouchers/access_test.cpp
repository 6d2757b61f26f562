#include "purchases.h"

#include <QComboBox>
#include <QRegularExpression>

using test::cell, test::click, test::column;

namespace {

// 용인물류센터, which isn't shown what purchases cost, has P1 and R1; P2 and R2 are another centre's.
class CentrePurchases : public Purchases {
  protected:
    CentrePurchases()
    {
        taxPork();
        for (const auto& [number, center] : {std::pair("1", "001"), {"2", "002"}}) {
            add(QString("P") + number, "1", 1, center);
            add(QString("R") + number, "4", 1, center);
        }
        move("A");
        CenterPurchaseShowMoneyOption.set(1);
        become("CENTER1");
    }
    static bool showsMoney(const QWidget& window, const char* list = "DBAdvGrid1")
    {
        static const QRegularExpression money("price|money|tax_sum|total_sum"), digit("[1-9]");
        const grid::Columns& columns = test::gridOf(window, list).model().columns();
        return std::ranges::any_of(columns, [&](const grid::Column& column) {
            return QString(column.field).contains(money) &&
                   cell(window, list, 0, column.field).contains(digit);
        });
    }
    static constexpr auto report = "AdvStringGrid8";
};

using CentrePurchaseLists = CentrePurchases;

} // namespace

TEST_F(PurchaseLists, AreNotForStores)
{
    become("STORE1");
    for (const auto show : {ShowPurchaseOrderForm, ShowPurchaseIpgoForm, ShowPurchaseMiIpgoForm,
                            ShowPurchaseBanpumForm, ShowPurchaseDisuseForm}) {
        show();
        EXPECT_EQ(said(), "권한이 없습니다.");
    }
}

TEST_F(CentrePurchaseLists, HoldItsOwnWithoutMoney)
{
    for (const auto show : {ShowPurchaseOrderForm, ShowPurchaseIpgoForm, ShowPurchaseMiIpgoForm}) {
        if (show == ShowPurchaseMiIpgoForm) receiveShort();
        open(show);
        EXPECT_EQ(listed(*screen), QStringList{"P1"});
        for (const List& list : screen->report().lists)
            EXPECT_FALSE(showsMoney(*screen, list.name)) << screen->objectName().toStdString();
    }
}

TEST_F(CentrePurchaseLists, ArePrintedAndExportedWithoutMoney)
{
    open(ShowPurchaseOrderForm);
    const QString page = paper()[0].join('|');
    EXPECT_TRUE(page.contains("|돼지 앞다리살|1kg*10|박스|0|10.0|0|0|0|")) << page.toStdString();
    command(Tool::Excel);
    EXPECT_EQ(workbook("Report/" + today + "발주").first().rows[1].mid(5), QStringList({"0", "0", "0", "0"}));
}

TEST_F(CentrePurchaseLists, OfReportsHoldItsOwnWithoutMoney)
{
    for (const auto show : {ShowBaljuContrastPurchaseForm, ShowBaljuContrastBanpumForm,
                            ShowIpgoScheduleListForm, ShowBaljuBonsaBanpumListForm}) {
        open(show).search();
        EXPECT_EQ(column(*screen, report, "jaje_qty"), QStringList({"100", "100"})) << "and its subtotal";
        EXPECT_FALSE(showsMoney(*screen, report)) << screen->objectName().toStdString();
        const auto* centres = screen->findChild<QComboBox*>("ComboCenter");
        EXPECT_TRUE(!centres || centres->findText("김포물류센터") < 0);
    }
    receiveShort();
    open(ShowBaljuContrastPurchaseForm).search();
    EXPECT_EQ(cell(*screen, report, 0, "ipgo_jaje_qty"), "80");
    EXPECT_FALSE(showsMoney(*screen, report)) << "nor of what has come";
    open(ShowJajePurchaseIpgoTotalForm);
    test::choose(*screen, "OptionBrand", "누리봄밥상");
    screen->search();
    ASSERT_EQ(column(*screen, report, "box_qty"), QStringList({"8", "8"}));
    EXPECT_FALSE(showsMoney(*screen, report));
}

TEST_F(CentrePurchases, ArePickedAmongItsOwnMaterialsWithoutPrices)
{
    test::asMaker("delete from ecm_purchasecompany where purchase_code <> '002';"
                  "update ecm_jaje_master set center_code = '002' where jaje_name = '돼지 목살'");
    open(ShowPurchaseOrderForm);
    const auto inNew = [this](const std::function<void(QWidget&)>& act) {
        test::inDialog([this] { click(*screen, "BtnNew"); }, act);
    };
    inNew([&](QWidget& dialog) {
        EXPECT_EQ(test::find<QLineEdit>(dialog, "EditCenter")->text(), "용인물류센터");
        EXPECT_FALSE(test::find(dialog, "BtnFindCenter")->isEnabled());
        click(dialog, "BtnFindPurchase");
        inPicker(dialog, [&](QWidget& picker) {
            const QStringList offered = column(picker, "DBAdvGrid1", "jaje_name");
            EXPECT_TRUE(offered.contains(pork));
            EXPECT_FALSE(offered.contains(neck)) << "another centre's";
            EXPECT_FALSE(isTyped(test::gridOf(picker), "release_price"));
            test::type(picker, "OptionBarcode", "8800888801018\n");
            EXPECT_EQ(column(picker, "DBAdvGrid1", "jaje_name"), QStringList{pork});
            enter(test::gridOf(picker), 0, "unit_qty", "3");
            EXPECT_FALSE(showsMoney(picker));
            click(picker, "BtnSave");
        });
        EXPECT_EQ(cell(dialog, "DBAdvGrid1", 0, "unit_qty"), "3.0");
        EXPECT_FALSE(showsMoney(dialog) || isTyped(test::gridOf(dialog), "release_price"));
    });
}

TEST_F(CentrePurchases, TakeATypedMaterialOfAnotherCentre)
{
    move("Y");
    enter(open(ShowPurchaseBanpumForm).grid(1), 0, "jaje_name", "떡볶이소스");
    EXPECT_TRUE(cell(*screen, "DBAdvGrid2", 0, "jaje_name").contains("떡볶이소스"));
    EXPECT_FALSE(isPicked(*screen, "DBAdvGrid2", "release_price")) << "hidden";
}
