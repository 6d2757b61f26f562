#include "fixture.h"
#include "pos/goods/dialogs.h"

using Goods = GoodsRoom;

class GoodsList : public SharedGoods {
  protected:
    // STORE1 also has a blank middle class, and 모둠 in several classes.
    GoodsList()
    {
        tenant().script(R"(
                insert into pi_2 (store_idx, prod_l1_cd, prod_l2_nm, virtual) values ('I24010200001', '0001', '공란', 'Y');
                insert into pi_master (store_idx, prod_nm, prod_l1_cd)
                values ('I24010200001', '해물파전 대', '0002'), ('I24010200001', '모둠', '0003'), ('I24010200001', '모둠', '0002');
                insert into pi_master (store_idx, prod_nm, prod_l1_cd, virtual) values ('I24010200001', '모둠', '0001', 'Y');
                update pi_master set pur_cd = '001701', bcd_no = prod_cd where store_idx = 'I24010200001' and (prod_nm = '떡갈비' or prod_nm = '모둠' and prod_l1_cd = '0002');
                -- Of another franchise
                update pi_master set pur_cd = '000041' where prod_nm = '모둠' and prod_l1_cd = '0003')");
    }
};

TEST_F(Goods, AreCurrentAfterTheyWereSavedUnlessTheyLieElsewhereNow)
{
    Screen& screen = open("HEAD", ShowGoodsRegisterForm);
    choose(screen, "OptionBrand", "누리봄밥상");
    const auto saved = [&](Tool tool, const char* box, const QString& text) {
        inNextDialog([&](QWidget& dialog) {
            tool == Tool::New ? type(dialog, box, text) : choose(dialog, box, text);
            click(dialog, "BtnSave");
        });
        screen.command(tool);
        const auto row = gridOf(screen, "GridGoods").currentRow();
        return row ? row->text("prod_nm") : QString();
    };
    EXPECT_EQ(saved(Tool::New, "EditProdNM", "가지탕"), "가지탕");
    EXPECT_EQ(saved(Tool::Save, "EditSmallGroupName", "김치찌개"), "") << "now in another class";
}

TEST_F(GoodsList, ARegistrationLockLeavesOnlyLooking)
{
    become("STORE6");
    tenant().exec("update ss_etc_option set note = '2' where title = 'PIMASTERLOCK'");
    Screen& goods = open("STORE6", ShowGoodsRegisterForm);
    EXPECT_FALSE(goods.findChild<QWidget*>("BtnLargeGroupInsert"));
    EXPECT_TRUE(find(goods, "bsSkinButton2")->isHidden());
    EXPECT_FALSE(find(goods, "BtnExcelIn")->isEnabled());
    Screen& sets = open("STORE6", ShowSetGoodsRegisterForm);
    EXPECT_TRUE(find(sets, "BtnItemAppend")->isHidden());
    doubleClick(sets, "GridPIMaster", goTo(sets, "GridPIMaster", "prod_nm", "계란찜"));
    EXPECT_FALSE(column(sets, "GridPISetItem", "PROD_NM").contains("계란찜"));
    EXPECT_TRUE(messages.texts.isEmpty());
}

TEST_F(GoodsList, AStoreThatKeepsThemAtItsTillChangesNothingHere)
{
    become("STORE4");
    const struct {
        void (*show)();
        QList<const char*> buttons;
        QList<Tool> tools = {};
    } windows[] = {
        {ShowGoodsRegisterForm,
         {"BtnLargeGroupInsert", "bsSkinButton4", "BtnSmallGroupInsert", "BtnLargeGroupEdit",
          "BtnMiddleGroupEdit", "BtnSmallGroupEdit", "BtnLargeGroupDelete", "BtnMiddleGroupDelete",
          "BtnSmallGroupDelete", "bsSkinButton1", "bsSkinButton2", "BtnExcelIn"},
         {Tool::New, Tool::Save}},
        {ShowSetGoodsRegisterForm,
         {"BtnInsert", "BtnUpdate", "BtnDelete", "BtnItemAppend", "BtnItemRemove", "BtnLargeGroupUp",
          "BtnLargeGroupDown", "RkImgButton1", "RkImgButton2", "RkImgButton3", "RkImgButton4"}},
        {ShowGoodsKeySetupForm, {"BtnMove", "BtnColorChange", "BtnInsertBlank", "BtnDeleteBlank"}},
        {ShowSeatKeySetupForm,
         {"BtnInsert", "BtnCopy", "BtnDelete", "BtnEdit", "BtnClipArt", "BtnSave", "CommandLeftLayer",
          "CommandSizeVHLayer"}}};
    const QString refused = "볼나ERP에서는 사용이 제한되었습니다.\n볼나POS에서 사용해주십시오.";
    const auto press = [&](const QWidget& window, const QList<const char*>& buttons) {
        for (const char* button : buttons) {
            messages.texts.clear();
            click(window, button);
            EXPECT_EQ(messages.texts, QStringList{refused}) << button;
        }
    };
    for (const auto& [show, buttons, tools] : windows) {
        said();
        Screen& screen = open("STORE4", show);
        EXPECT_EQ(said(), ""); // not before it is asked for
        press(screen, buttons);
        for (const Tool tool : tools) {
            messages.texts.clear();
            EXPECT_TRUE(screen.tools() & tool);
            screen.command(tool);
            EXPECT_EQ(messages.texts, QStringList{refused});
        }
    }
    inNextDialog([&](QWidget& vendors) { press(vendors, {"BtnInsert", "BtnUpdate", "BtnDelete"}); });
    ShowClientCodePicker(nullptr, GetStoreIdx(), false);
}

TEST_F(GoodsList, OfStoresAreOpenToThoseWhoLookAfterThem)
{
    Screen& screen = open("HEADSTORE", ShowGoodsRegisterForm);
    choose(screen, "OptionBrand", "누리봄밥상");
    click(screen, "OptionFranCheck");
    EXPECT_EQ(gridOf(screen, "GridLargeGroup").lineCount(), 0);
    screen.command(Tool::New);
    EXPECT_EQ(said(), "본사선택 체크를 선택하십시오.");
    EXPECT_EQ(press("BtnExcelOut"), "본사선택 체크를 선택하십시오.");
    type(screen, "OptionStore", "강남\n"); // of two such stores one is the user's
    EXPECT_EQ(textOf(screen, "OptionStore"), "강남역점");
    EXPECT_TRUE(column(screen, "GridGoods", "PROD_NM").contains("점주특선 잔치국수"));
    said();
    inNextDialog([](QWidget&) {});
    screen.command(Tool::New);
    EXPECT_EQ(said(), "알림 : \n강남역점의 정보를 선택하셨습니다.");
}

TEST_F(GoodsList, OfNoMiddleClassLieInEach)
{
    Screen& screen = open("STORE1", ShowGoodsRegisterForm);
    EXPECT_EQ(column(screen, "GridMiddleGroup", "NAME"), QStringList({"찌개", "정식", "면류"}));
    EXPECT_EQ(captioned(screen, "GridMiddleGroup", 0), "코드 0001|명칭 찌개|사용여부 사용");
    goTo(screen, "GridMiddleGroup", "name", "면류");
    EXPECT_EQ(column(screen, "GridGoods", "PROD_NM"), QStringList({"계란찜", "물냉면"}));
}

TEST_F(GoodsList, OutOfUseAreShownWhenAskedFor)
{
    Screen& screen = open("STORE1", ShowGoodsRegisterForm);
    goTo(screen, "GridMiddleGroup", "name", "면류");
    choose(screen, "SelectUseYN", "전체");
    click(screen, "bsSkinButton3");
    EXPECT_EQ(column(screen, "GridGoods", "PROD_NM"), QStringList({"계란찜", "물냉면", "비빔냉면"}));
}

TEST_F(Goods, AreStoppedAndUsedAgainWhereTheCursorStands)
{
    Screen& screen = open("STORE1", ShowGoodsRegisterForm);
    choose(screen, "SelectUseYN", "전체");
    EXPECT_TRUE(press("bsSkinButton2").startsWith("대/중/소분류 항목이 선택되지 않았습니다."));
    type(screen, "SelectProdNM", "육회비빔밥\n");
    screen.command(Tool::Refresh); // the cursor stays
    for (const auto& [button, use] : {std::pair("bsSkinButton2", "N,N"), {"bsSkinButton1", "Y,N"}}) {
        click(screen, button);
        EXPECT_EQ(ask("select use_yn, send_yn from pi_master where store_idx = 'I24010200001' and prod_nm = "
                      "'육회비빔밥'"),
                  use);
    }
}

TEST_F(GoodsList, AreFoundInTheirClass)
{
    Screen& screen = open("STORE1", ShowGoodsRegisterForm);
    const QString barcode =
        ask("select bcd_no from pi_master where store_idx = :own_store and prod_nm = '사이다'");
    for (const auto& [box, text, found] : {std::tuple("SelectProdNM", QString("육회비빔밥"), "육회비빔밥"),
                                           {"SelectBCD_CD", barcode, "사이다"},
                                           {"SelectProdNM", "해물파전", "해물파전"}}) { // not the large one
        type(screen, box, text + '\n');
        EXPECT_EQ(gridOf(screen, "GridGoods").currentRow()->text("prod_nm"), found);
    }
}

TEST_F(GoodsList, OutOfUseAreFoundByTheSecondSearch)
{
    Screen& screen = open("STORE1", ShowGoodsRegisterForm);
    for (const char* found : {"계란찜", "비빔냉면"}) { // in use at first, then any
        type(screen, "SelectProdNM", "비빔냉면\n");
        EXPECT_EQ(gridOf(screen, "GridGoods").currentRow()->text("prod_nm"), found);
    }
    goTo(screen, "GridMiddleGroup", "name", "찌개");
    choose(screen, "SelectUseYN", "N");
    type(screen, "SelectProdNM", "\n"); // the only one
    EXPECT_EQ(gridOf(screen, "GridMiddleGroup").currentRow()->text("name"), "면류");
}

TEST_F(GoodsList, AreOfferedToPickFromWhereSeveralAreFound)
{
    Screen& screen = open("STORE1", ShowGoodsRegisterForm);
    inNextDialog([](QWidget& picker) {
        EXPECT_EQ(column(picker, "bsSkinDBGrid1", "PROD_NM"), QStringList({"떡갈비", "모둠"}));
        EXPECT_EQ(captioned(picker, "bsSkinDBGrid1", 0),
                  "상품명칭 떡갈비|대분류 일품요리|중분류 구이|소분류 "
                  "고기구이|바코드 000012|사용여부 사용|거래처명 강남점 앞 청과");
    });
    type(screen, "SelectVendorNM", "청과\n");
    inNextDialog([](QWidget& picker) {
        EXPECT_EQ(column(picker, "bsSkinDBGrid1", "VENDOR_NM"), QStringList({"강남점 앞 청과", ""}));
    });
    type(screen, "SelectProdNM", "모둠\n");
    inNextDialog([](QWidget& picker) {
        goTo(picker, "bsSkinDBGrid1", "prod_nm", "육회비빔밥");
        click(picker, "BtnOK");
    });
    type(screen, "SelectProdNM", "비빔\n");
    EXPECT_EQ(gridOf(screen, "GridSmallGroup").currentRow()->text("name"), "비빔밥");
}

TEST_F(GoodsList, AreNotShownWithoutAServer)
{
    Screen& screen = open("STORE1", ShowGoodsRegisterForm);
    loseConnection();
    screen.command(Tool::Refresh);
    EXPECT_EQ(messages.last(), "서버가 연결되지 않았습니다.");
    EXPECT_EQ(gridOf(screen, "GridLargeGroup").lineCount() + gridOf(screen, "GridGoods").lineCount(), 0);
}
