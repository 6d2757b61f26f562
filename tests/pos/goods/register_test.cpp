#include "fixture.h"
#include "platform/office/reader.h"
#include "platform/office/workbook.h"
#include "pos/goods/dialogs.h"
#include "pos/goods/words.h"
#include "support/libreoffice.h"

#include <QAbstractButton>
#include <QClipboard>
#include <QPlainTextEdit>
#include <QTest>

using Goods = GoodsRoom;

TEST_F(Goods, HeadOfficeChangesAPriceInItsOwnSetOnly)
{
    Screen& screen = open("HEAD", ShowGoodsRegisterForm);
    choose(screen, "OptionBrand", "누리봄밥상");
    const QByteArray states =
        "select count(*) from pi_master_history where store_idx = 'B24010200001' and prod_cd = '000002'";
    const int before = stored(states).toInt();
    goTo(screen, "GridGoods", "prod_nm", "청국장");
    inNextDialog([&](QWidget& dialog) {
        EXPECT_LE(dialog.width(), 1024);
        type(dialog, "EditSALTOTAMT", "10000");
        type(dialog, "EditChinaAltLangProdNm", "清麴醬 5%+'");
        picture(dialog, "goods");
        inNextDialog([&](QWidget& history) {
            EXPECT_EQ(gridOf(history, "GridHistory").lineCount(), before);
            picture(history, "history");
        });
        click(dialog, "RkImgButton2");
        click(dialog, "BtnSave");
    });
    screen.command(Tool::Save);
    EXPECT_EQ(messages.texts, QStringList{"수정이 성공하였습니다."});
    EXPECT_EQ(stored(R"(select sal_tot_amt, sal_amt, sal_vat, send_yn from pi_master
                        where prod_cd = '000002' and store_idx in ('B24010200001', 'I24010200001') order by store_idx)"),
              "10000,9091,909,N 9500,8636,864,Y");
    EXPECT_EQ(stored(states).toInt(), before + 1);
    EXPECT_EQ(
        stored(
            "select alt_string from pi_master_alt_lang where prod_cd = '000002' and alt_lang_type = '003'"),
        "%E6%B8%85%E9%BA%B4%E9%86%AC+5%25%2B'");
    inNextDialog(
        [&](QWidget& dialog) { EXPECT_EQ(textOf(dialog, "EditChinaAltLangProdNm"), "清麴醬 5%+'"); });
    screen.command(Tool::Save);
}

TEST_F(Goods, OnlyWhatWasSavedIsCurrentThen)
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
    EXPECT_EQ(saved(Tool::Save, "EditSmallGroupName", "김치찌개"), ""); // now in another class
}

TEST_F(Goods, NewOnesAreCheckedAndPricedByTheirTax)
{
    Screen& screen = open("STORE1", ShowGoodsRegisterForm);
    inNextDialog([&](QWidget& dialog) {
        type(dialog, "EditProdNM", "Cola");
        type(dialog, "EditBCD_NO", " 1717 \n"); // as a scanner does
        choose(dialog, "EditTAXSW", "부가세별도");
        type(dialog, "EditSALAMT", "1005");
        type(dialog, "EditPURAMT", "1234.56");
        choose(dialog, "EditSVC_GB", "%");
        inNextDialog([](QWidget& vendors) { click(vendors, "BtnOK"); });
        click(dialog, "EditPURCDButton");
        click(dialog, "BtnSave");

        type(dialog, "EditProdNM", "cola");
        click(dialog, "BtnSave");
        EXPECT_EQ(messages.last(), "자료가 이미 존재합니다.");
        type(dialog, "EditProdNM", "Soda");
        type(dialog, "EditBCD_NO", "1718");
        const Rival rival(login.database, R"(select lock_owner('I24010200001');
            insert into pi_master (store_idx, prod_nm, bcd_no) values ('I24010200001', 'Faster', '1718'))");
        click(dialog, "BtnSave");
        EXPECT_EQ(messages.last(), "바코드가 중복되었습니다.");
    });
    screen.command(Tool::New);
    EXPECT_EQ(
        stored(
            R"(select left(prod_cd, 1), prod_l1_cd, prod_l3_cd, sal_tot_amt, sal_vat, pur_tot_amt, pur_vat, vat_rate,
                               svc_amt = 0.1, pur_cd, aowner, unit_spec from pi_master where bcd_no = '1717')"),
        "9,0001,0001,1106,101,1358.02,123.46,0.1,t,001701,N,01");
    EXPECT_TRUE(column(screen, "GridGoods", "PROD_NM").contains("Cola"));
}

TEST_F(Goods, APastedNameIsTakenAsFarAsItFits)
{
    const QList<Field> fields{Field("name", "", 10)};
    Form form(fields);
    pos::goods::limitToBytes(form, fields);
    form.load(db::Rows::of({"name"}, {{"가나다라마바"}}).first());
    EXPECT_EQ(form.value("name"), "가나다라마바");
    form.show();
    QGuiApplication::clipboard()->setText("일이삼사오육");
    type(form, "name", "");
    QTest::keyClick(form.control("name"), Qt::Key_V, Qt::ControlModifier);
    EXPECT_EQ(form.value("name"), "일이삼사오");
}

TEST_F(Goods, APriceLockSparesTheStoresOwnDishes)
{
    become("STORE6");
    for (const auto& [code, isLocked] : {std::pair("000001", true), {"900001", false}}) {
        inNextDialog([isLocked = isLocked](QWidget& dialog) {
            EXPECT_EQ(find<QLineEdit>(dialog, "EditSALTOTAMT")->isReadOnly(), isLocked);
            EXPECT_EQ(find<QLineEdit>(dialog, "EditProdNM")->isReadOnly(), isLocked);
            EXPECT_FALSE(find<QLineEdit>(dialog, "EditPURTOTAMT")->isReadOnly());
            for (const char* box : {"EditTAXSW", "EditSVC_GB", "EditLargeGroupName", "EditMKPriceSw"})
                EXPECT_NE(find(dialog, box)->isEnabled(), isLocked) << box;
        });
        ShowGoodsDetailDialog(GetStoreIdx(), code);
    }
}

TEST_F(Goods, AnOwnDishBecomesFreeOfTaxUnderAPriceLock)
{
    become("STORE6");
    inNextDialog([](QWidget& dialog) {
        type(dialog, "EditSALTOTAMT", "1100");
        choose(dialog, "EditTAXSW",
               stored("select pimaster_tax_sw_name from directory.system_option_list "
                      "where pimaster_tax_sw_cd = '3'"));
        click(dialog, "BtnSave");
    });
    ShowGoodsDetailDialog(GetStoreIdx(), "900001");
    EXPECT_EQ(
        stored("select sal_amt, sal_vat, vat_rate from pi_master where prod_cd = '900001' and send_yn = 'N'"),
        "1100,0,0");
}

TEST_F(Goods, KeepTheirPriceWhenSomethingElseIsChanged)
{
    const QByteArray row = " where store_idx = 'B24010200001' and prod_cd = '000002'";
    tenant().exec("update pi_master set tax_sw = '1', sal_tot_amt = 6000, sal_amt = 5455, sal_vat = 545, "
                  "unit_wt = '99'" +
                  row);
    inNextDialog([](QWidget& dialog) {
        type(dialog, "EditSN", "A1");
        click(dialog, "BtnSave");
    });
    ShowGoodsDetailDialog(brand1, "000002");
    EXPECT_EQ(stored("select sn, sal_tot_amt, sal_vat, unit_wt from pi_master" + row), "A1,6000,545,99");

    tenant().exec("update pi_master set tax_sw = '2', vat_rate = 0.1" + row); // as an import may
    inNextDialog([&](QWidget& dialog) {
        tenant().exec("update pi_master set sal_tot_amt = 11000, sal_amt = 10000, sal_vat = 1000" + row);
        type(dialog, "EditPURTOTAMT", "3300");
        click(dialog, "BtnSave");
    });
    ShowGoodsDetailDialog(brand1, "000002");
    EXPECT_EQ(stored("select pur_tot_amt, pur_vat, sal_tot_amt, sal_vat from pi_master" + row),
              "3300,300,11000,1000");
}

TEST_F(Goods, TheirAmountsAddUpWhateverAColleagueSaved)
{
    const QByteArray row = " where store_idx = 'B24010200001' and prod_cd = '000002'",
                     amounts = "select tax_sw, sal_tot_amt, sal_amt, sal_vat from pi_master" + row;
    inNextDialog([&](QWidget& dialog) {
        tenant().exec("update pi_master set sal_tot_amt = 11000, sal_amt = 10000, sal_vat = 1000" + row);
        choose(dialog, "EditTAXSW", "면세");
        click(dialog, "BtnSave");
    });
    ShowGoodsDetailDialog(brand1, "000002");
    EXPECT_EQ(stored(amounts), "3,9500,9500,0");

    tenant().exec("update pi_master set tax_sw = '0'" + row); // as an import may
    inNextDialog([&](QWidget& dialog) {
        EXPECT_EQ(textOf(dialog, "EditSALVAT"), "0");
        tenant().exec("update pi_master set tax_sw = '3'" + row);
        type(dialog, "EditSALTOTAMT", "22000");
        type(dialog, "EditAddAmt", "");
        type(dialog, "EditPURTOTAMT", "");
        click(dialog, "BtnSave");
    });
    ShowGoodsDetailDialog(brand1, "000002");
    EXPECT_EQ(stored(amounts), "0,22000,20000,2000");
    EXPECT_EQ(stored("select add_amt = 0 and pur_tot_amt = 0 and pur_vat = 0 from pi_master" + row), "t");
}

TEST_F(Goods, AreNotSavedIntoAClassThatIsGone)
{
    const QString gone = insertClass(brand1, {"0001"}, Middle, "잠깐");
    inNextDialog([&](QWidget& dialog) {
        type(dialog, "EditProdNM", "늦은");
        const Rival rival(login.database,
                          "select lock_owner('B24010200001'); update pi_2 set prod_l1_cd = '0002' "
                          "where prod_l2_nm = '잠깐'");
        EXPECT_EQ(press("BtnSave", &dialog), "중분류가 존재하지 않습니다.");
    });
    EXPECT_EQ(ShowGoodsDetailDialog(brand1, {}, {"0001", gone}), "");
}

TEST_F(Goods, GoIntoTheClassesThatWereShown)
{
    const QString other = insertClass(brand1, {"0001"}, Middle, "다른");
    inNextDialog([&](QWidget& dialog) {
        choose(dialog, "EditMiddleGroupName", "다른");
        tenant().exec("call move_goods_class('B24010200001', 2, '0001', '0001', '0002')");
        EXPECT_EQ(press("BtnSave", &dialog), "수정이 성공하였습니다.");
    });
    ShowGoodsDetailDialog(brand1, "000002");
    EXPECT_EQ(stored("select prod_l1_cd, prod_l2_cd from pi_master where store_idx = 'B24010200001' and "
                     "prod_cd = '000002'"),
              "0001," + other);
}

TEST_F(Goods, HandedDownTheyKeepTheirClassesBesideThoseOfTheStore)
{
    const auto addClasses = [](const QString& owner, const QString& name) {
        ClassPath path;
        for (const Level level : levels)
            path[level] = insertClass(owner, path, level, name);
        return classValues(owner, path);
    };
    addClasses(store1, "점주");
    // Before stores had a range of their own, they took the codes that their brand would give next.
    addClasses(brand1, "예전");
    for (const QByteArray table : {"pi_1", "pi_2", "pi_3"})
        tenant().exec("update " + table + " set store_idx = 'I24010200001' where prod_l" + table.back() +
                      "_nm = '예전'");
    query(R"(insert into pi_master (store_idx, prod_cd, prod_nm, prod_l1_cd, prod_l2_cd, prod_l3_cd)
             values (:owner, '000777', '팥빙수', :class_1, :class_2, :class_3))",
          addClasses(brand1, "본사"));
    tenant().exec("call hand_down_goods('B24010200001', '{I24010200001}', '{000777}', true)");
    EXPECT_EQ(
        stored(
            R"(select prod_l1_nm, prod_l2_nm, prod_l3_nm from pi_master join pi_1 using (store_idx, prod_l1_cd)
                        join pi_2 using (store_idx, prod_l2_cd) join pi_3 using (store_idx, prod_l3_cd)
                        where store_idx = 'I24010200001' and prod_cd = '000777')"),
        "본사,본사,본사");
}

TEST_F(Goods, ShowNoVendorOfAnotherFranchise)
{
    for (const auto& [code, isOwn] : {std::pair("000011", true), {"001701", true}, {"000041", false}}) {
        tenant().exec("update pi_master set pur_cd = :code where prod_cd = '000002' and store_idx = :brand",
                      {{"code", code}, {"brand", brand1}});
        inNextDialog(
            [isOwn = isOwn](QWidget& dialog) { EXPECT_NE(textOf(dialog, "EditPURCD").isEmpty(), isOwn); });
        ShowGoodsDetailDialog(brand1, "000002");
    }
}

TEST_F(Goods, ARegistrationLockLeavesOnlyLooking)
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

TEST_F(Goods, AStoreThatKeepsThemAtItsTillChangesNothingHere)
{
    const std::pair<void (*)(), QList<const char*>> screens[] = {
        {ShowGoodsRegisterForm,
         {"BtnLargeGroupInsert", "BtnSmallGroupDelete", "bsSkinButton2", "BtnExcelIn"}},
        {ShowSetGoodsRegisterForm, {"BtnInsert", "BtnItemAppend", "BtnItemRemove", "RkImgButton1"}},
        {ShowGoodsKeySetupForm, {"BtnMove"}},
        {ShowSeatKeySetupForm, {"BtnInsert", "BtnSave"}}};
    for (const auto& [show, buttons] : screens)
        for (const char* button : buttons) {
            messages.texts.clear();
            click(open("STORE4", show), button);
            EXPECT_TRUE(messages.last().contains("사용이 제한")) << button;
        }
}

TEST_F(Goods, OfStoresAreOpenToThoseWhoLookAfterThem)
{
    Screen& screen = open("HEADSTORE", ShowGoodsRegisterForm);
    choose(screen, "OptionBrand", "누리봄밥상");
    click(screen, "OptionFranCheck");
    EXPECT_EQ(gridOf(screen, "GridLargeGroup").lineCount(), 0);
    screen.command(Tool::New);
    EXPECT_EQ(messages.last(), "본사선택 체크를 선택하십시오.");
    type(screen, "OptionStore", "강남\n"); // of two such stores one is the user's
    EXPECT_EQ(textOf(screen, "OptionStore"), "강남역점");
    EXPECT_TRUE(column(screen, "GridGoods", "PROD_NM").contains("점주특선 잔치국수"));
}

TEST_F(Goods, TheSearchLeadsToTheirClasses)
{
    tenant().exec(
        "insert into pi_2 (store_idx, prod_l1_cd, prod_l2_nm, virtual) values (:store, '0001', '공란', 'Y')",
        {{"store", store1}});
    Screen& screen = open("STORE1", ShowGoodsRegisterForm);
    EXPECT_EQ(column(screen, "GridMiddleGroup", "NAME"), QStringList({"찌개", "정식", "면류"}));
    goTo(screen, "GridMiddleGroup", "name", "면류");
    EXPECT_EQ(column(screen, "GridGoods", "PROD_NM"), QStringList({"계란찜", "물냉면"}));
    choose(screen, "SelectUseYN", "전체");
    click(screen, "bsSkinButton3");
    EXPECT_EQ(column(screen, "GridGoods", "PROD_NM"), QStringList({"계란찜", "물냉면", "비빔냉면"}));
    const QString barcode =
        stored("select bcd_no from pi_master where store_idx = 'I24010200001' and prod_nm = '사이다'");
    type(screen, "SelectBCD_CD", barcode + '\n');
    EXPECT_EQ(gridOf(screen, "GridGoods").currentRow()->text("prod_nm"), "사이다");
    type(screen, "SelectProdNM", "해물파전\n");
    EXPECT_EQ(gridOf(screen, "GridGoods").currentRow()->text("prod_nm"), "해물파전");
    inNextDialog([](QWidget& picker) {
        goTo(picker, "bsSkinDBGrid1", "prod_nm", "육회비빔밥");
        click(picker, "BtnOK");
    });
    type(screen, "SelectProdNM", "비빔\n");
    EXPECT_EQ(gridOf(screen, "GridSmallGroup").currentRow()->text("name"), "비빔밥");
    screen.command(Tool::Refresh); // the cursor stays
    click(screen, "bsSkinButton2");
    EXPECT_EQ(stored("select use_yn, send_yn from pi_master where store_idx = 'I24010200001' and prod_nm = "
                     "'육회비빔밥'"),
              "N,N");

    loseConnection();
    screen.command(Tool::Refresh);
    EXPECT_EQ(messages.last(), "서버가 연결되지 않았습니다.");
    EXPECT_EQ(gridOf(screen, "GridLargeGroup").lineCount() + gridOf(screen, "GridGoods").lineCount(), 0);
}

TEST_F(Goods, ClassesAreAddedOrderedAndDeletedWhenEmpty)
{
    Screen& screen = open("STORE1", ShowGoodsRegisterForm);
    inNextDialog([&](QWidget& dialog) {
        EXPECT_EQ(press("BtnSmallGroupSave", &dialog), "소분류 명칭을 입력해 주십시오.");
        for (const char* name : {"Tea", "TEA"}) {
            type(dialog, "EditSmallGroup", name);
            type(dialog, "EditEngAltLangProdL3Nm", "Café");
            click(dialog, "BtnSmallGroupSave");
        }
        EXPECT_EQ(messages.texts,
                  QStringList({"소분류 [Tea] 신규 등록되었습니다", "소불류 [TEA] 자료가 중복되었습니다"}));
        for (const char* arrow : {"BtnSmallGroupUp", "BtnSmallGroupUp", "BtnSmallGroupDown"})
            click(dialog, arrow);
        picture(dialog, "classes");
    });
    EXPECT_EQ(press("BtnLargeGroupDelete"), "중분류 또는 상품마스터에 자료가 \n존재하여 삭제할 수 없습니다.");
    click(screen, "BtnSmallGroupInsert");
    EXPECT_EQ(column(screen, "GridSmallGroup", "NAME"), QStringList({"장찌개", "Tea", "김치찌개"}));
    tenant().script("insert into pi_3 (store_idx, prod_l2_cd, prod_l3_cd, prod_l3_nm, seq) "
                    "select store_idx, '0002', prod_l3_cd, 'twin', 9 from pi_3 where prod_l3_nm = 'Tea'");
    inNextDialog([&](QWidget& dialog) {
        EXPECT_EQ(textOf(dialog, "EditEngAltLangProdL3Nm"), "Café");
        type(dialog, "EditSmallGroup", "tea");
        type(dialog, "EditMiddleGroup", "국·찌개");
        click(dialog, "BtnMiddleGroupSave"); // reads the other lists, too
        click(dialog, "BtnSmallGroupSave");
        EXPECT_EQ(messages.last(), "[tea] 수정되었습니다");
    });
    click(screen, "BtnSmallGroupEdit");
    gridOf(screen, "GridSmallGroup").setFocus();
    click(screen, "bsSkinButton2");
    EXPECT_EQ(column(screen, "GridSmallGroup", "YN_TXT"), QStringList({"사용", "중지", "사용"}));
    click(screen, "BtnSmallGroupDelete");
    EXPECT_EQ(gridOf(screen, "GridSmallGroup").currentRow()->text("name"), "김치찌개");
    EXPECT_TRUE(gridOf(screen, "GridSmallGroup").hasFocus()); // Enter deletes no other one
    EXPECT_EQ(stored("select prod_l3_nm, seq, use_yn from pi_3 where store_idx = 'I24010200001' and "
                     "(prod_l3_nm = 'twin' or prod_l2_cd = '0001') order by 2"),
              "장찌개,1,Y 김치찌개,2,Y twin,9,Y");
    EXPECT_EQ(stored("call pi_delete('I24010200001', 3, null, '0001', '0002', null, null, null, null)"),
              "-1,,,");
}

TEST_F(Goods, OnlyThoseOfAMovedClassGoAlong)
{
    inNextDialog([](QWidget& dialog) {
        goTo(dialog, "RightGridLargeGroup", "code", "0002");
        gridOf(dialog, "LeftGridMiddleGroup").setFocus();
        click(dialog, "BtnFromLeftToRight");
        EXPECT_EQ(column(dialog, "RightGridMiddleGroup", "NAME").last(), "찌개");
        picture(dialog, "move");
    });
    ShowClassMove(nullptr, brand1, {});
    EXPECT_EQ(stored("select prod_l1_cd from pi_master where store_idx = 'B24010200001' and prod_nm in "
                     "('청국장', '계란찜') order by prod_nm"),
              "0001 0002");
}

TEST_F(Goods, AMovedSmallClassLeavesItsNamesakeAlone)
{
    tenant().script(R"(
        insert into pi_2 (store_idx, prod_l1_cd, prod_l2_cd, prod_l2_nm)
        values ('B24010200001', '0001', '0801', 'from'), ('B24010200001', '0001', '0802', 'other'), ('B24010200001', '0002', '0803', 'to');
        insert into pi_3 (store_idx, prod_l2_cd, prod_l3_cd, prod_l3_nm)
        values ('B24010200001', '0801', '0801', 'goes'), ('B24010200001', '0802', '0801', 'stays');
        insert into pi_master (store_idx, prod_l1_cd, prod_l2_cd, prod_l3_cd, prod_nm)
        select store_idx, '0001', prod_l2_cd, prod_l3_cd, prod_l3_nm from pi_3 where prod_l3_cd = '0801';
        insert into dc_master (store_idx, dcmst_cd, prodl1cd, prodl2cd, prodl3cd, prodcd)
        select store_idx, 'g' || prod_nm, prod_l1_cd, prod_l2_cd, prod_l3_cd, prod_cd from pi_master where prod_l3_cd = '0801'
        union all select store_idx, 'c' || prod_l3_nm, '0001', prod_l2_cd, prod_l3_cd, null from pi_3 where prod_l3_cd = '0801')");
    inNextDialog([](QWidget& dialog) {
        goTo(dialog, "RightGridLargeGroup", "code", "0002");
        goTo(dialog, "RightGridMiddleGroup", "code", "0803");
        gridOf(dialog, "LeftGridSmallGroup").setFocus();
        click(dialog, "BtnFromLeftToRight");
    });
    ShowClassMove(nullptr, brand1, {"0001", "0801"});
    EXPECT_EQ(
        stored("select prod_nm, prod_l1_cd, prod_l2_cd from pi_master where prod_l3_cd = '0801' order by 1"),
        "goes,0002,0803 stays,0001,0802");
    EXPECT_EQ(stored("select dcmst_cd, prodl1cd, prodl2cd from dc_master where prodl3cd = '0801' order by 1"),
              "cgoes,0002,0803 cstays,0001,0802 ggoes,0002,0803 gstays,0001,0802");
    tenant().exec("update pi_master set prod_l1_cd = '0002', prod_l2_cd = '0803' where prod_nm = 'stays'");
    EXPECT_EQ(stored("select prodl1cd, prodl2cd from dc_master where dcmst_cd = 'gstays'"), "0002,0803");

    tenant().script(R"(
        insert into dc_master (store_idx, dcmst_cd, prodl1cd, prodl2cd, prodl3cd, send_yn) values
            ('I24010200001', 'follows', '0001', '0801', '0801', 'Y'), ('I24010200001', 'waits', '0001', '0802', '0801', 'Y');
        insert into pi_2 (store_idx, prod_l1_cd, prod_l2_cd) values ('I24010200001', '0002', '0803');
        insert into pi_3 (store_idx, prod_l2_cd, prod_l3_cd) values ('I24010200001', '0803', '0801'))");
    EXPECT_EQ(stored("select prodl1cd, prodl2cd, send_yn from dc_master where dcmst_cd in ('follows', "
                     "'waits') order by dcmst_cd"),
              "0002,0803,N 0001,0802,Y");
    tenant().script(R"(
        insert into dc_master (store_idx, dcmst_cd, prodl1cd, prodcd, send_yn)
        values ('I24010200001', 'goods', '0001', '0901', 'Y'), ('I24010200002', 'goods', '0001', '0901', 'Y');
        insert into pi_master (store_idx, prod_cd, prod_l1_cd) values ('I24010200001', '0901', '0002'))");
    EXPECT_EQ(stored("select prodl1cd, send_yn from dc_master where dcmst_cd = 'goods' order by store_idx"),
              "0002,N 0001,Y");
}

TEST_F(Goods, TheCodeOfADeletedVendorIsNotGivenAgain)
{
    become("STORE1");
    inNextDialog([&](QWidget& list) {
        EXPECT_EQ(column(list, "GridVendor", "VENDOR_NM"), QStringList{"강남점 앞 청과"});
        QStringList codes;
        for (int turn = 0; turn < 2; ++turn) {
            inNextDialog([](QWidget& dialog) {
                type(dialog, "vendor_nm", "김'상회");
                type(dialog, "biz_no2", "9");
                for (const char* key : {"KeyCommand1", "Key1", "Key3", "KeyCommand2", "Key2"})
                    click(dialog, key);
                picture(dialog, "vendor");
                click(dialog, "BtnSave");
            });
            click(list, "BtnInsert");
            EXPECT_EQ(stored("select tel_no, biz_no, store_idx from cm_vendor where vendor_nm = '김''상회'"),
                      "--,-12-," + store1);
            codes += textOf(list, "vendor_cd");
            picture(list, "vendors");
            inNextDialog([&](QWidget& dialog) {
                type(dialog, "pay_ymd", "");
                click(dialog, "BtnSave");
                EXPECT_EQ(messages.last(), "결제일을 확인해주십시오.");
            });
            click(list, "BtnUpdate");
            click(list, "BtnDelete");
        }
        EXPECT_LT(codes[0], codes[1]);
        EXPECT_EQ(column(list, "GridVendor", "VENDOR_NM"), QStringList{"강남점 앞 청과"});
    });
    ShowClientCodePicker(nullptr, store1, false);
}

TEST_F(Goods, AnImportBringsInTheGoodRowsOnly)
{
    office::Sheet sheet{.name = "상품", .header = {office::Row{{{QString("상품")}}}}};
    const auto add = [&](const QMap<int, QString>& cells) {
        office::Row row{QList<office::Cell>(61)};
        for (const auto& [column, text] : cells.asKeyValueRange())
            row.cells[column].content = text;
        sheet.rows += row;
    };
    add({{0, "PROD_L1_NM"}, {60, "MULTIPRINT_COM"}});
    add({{0, "대분류"}});
    add({{0, "수입"},
         {2, "찌개"},
         {7, "좋은"},
         {9, "1"},
         {13, "5,500"},
         {16, "12,000"},
         {23, "제주"},
         {24, "공장"},
         {25, "11"},
         {26, "0017"}});
    add({{0, "수입"}, {7, "겹친"}, {26, "0017"}});
    add({{0, "수입"}, {6, "900123"}, {7, "매장"}, {26, "0018"}}); // a code of the stores
    add({{0, "수입"}, {7, "깨진"}, {16, "1500.5"}});
    add({{0, "수입"}, {6, "000001"}, {7, "있는"}});
    add({{0, "수입"}, {7, QString(21, u'긴')}});
    add({{0, "수입"}, {7, "표시"}, {44, "사용"}});
    add({{0, "수입"}, {7, "쉼표"}, {19, "0,1"}});
    add({{0, QString(41, u'x')}, {7, "분류"}});
    const QString file = convert(office::writeWorkbook(folder.filePath("goods.xlsx"), {sheet}), "xls");
    Screen& screen = open("HEAD", ShowGoodsRegisterForm);
    choose(screen, "OptionBrand", "누리봄밥상");
    inNextDialog([&](QWidget& dialog) {
        chooseFile(file);
        click(dialog, "BtnOpen");
        click(dialog, "BtnSave");
        picture(dialog, "import");
        EXPECT_EQ(find<QPlainTextEdit>(dialog, "Memo1")->toPlainText(),
                  "-----상품명 리스트-----\n상품명->좋은\n상품명->매장");
        for (const char* line : {"바코드중복 상품명->겹친", "상품등록에러-> 깨진", "상품등록에러-> 있는"})
            EXPECT_TRUE(find<QPlainTextEdit>(dialog, "Memo2")->toPlainText().contains(line)) << line;
        click(dialog, "BtnSave");
    });
    click(screen, "BtnExcelIn");
    EXPECT_EQ(column(screen, "GridLargeGroup", "NAME").last(), "수입");
    EXPECT_EQ(messages.texts, QStringList({"상품 전송이 완료되었습니다.", "전송된 상품이 없습니다."}));
    EXPECT_EQ(
        stored(
            R"(select prod_nm, prod_l2_nm, prod_cd, prod_gb, sal_amt, sal_vat, pur_amt, unit_spec, org_cd, mfr_cd, pur_cd
                        from pi_master join pi_1 using (store_idx, prod_l1_cd) left join pi_2 using (store_idx, prod_l1_cd, prod_l2_cd)
                        where prod_l1_nm = '수입' order by prod_cd)"),
        "좋은,찌개,001702,01,10909,1091,5000,01,제주,공장,000011 매장,,001703,00,0,0,0,01,,,");
    inNextDialog([](QWidget& dialog) {
        click(dialog, "BtnOpen");
        EXPECT_EQ(cell(dialog, "DBAdvGrid1", goTo(dialog, "DBAdvGrid1", "bcd_no", "0017"), "PROD_L2_NM"),
                  "찌개");
        picture(dialog, "export");
        click(dialog, "BtnExcel");
    });
    click(screen, "BtnExcelOut");
    const QString written = messages.last().remove("에 저장되었습니다.");
    EXPECT_TRUE(std::ranges::any_of(office::readWorkbook(written).first().rows,
                                    [](const QStringList& row) { return row.contains("0017"); }));
    QFile::remove(written);
}
