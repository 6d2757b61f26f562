#include "fixture.h"
#include "pos/goods/dialogs.h"
#include "pos/goods/words.h"

#include <QAbstractButton>
#include <QClipboard>
#include <QColorDialog>
#include <QTest>

class Dishes : public GoodsRoom {
  protected:
    using Act = std::function<void(QWidget& dialog)>;
    // 청국장, which the brand sells at 9,500.
    static void edit(const Act& act)
    {
        inNextDialog(act);
        ShowGoodsDetailDialog(brand1, "000002");
    }
    static void set(const QByteArray& values) { tenant().exec("update pi_master set " + values + ofDish); }
    static QString stored(const QByteArray& columns)
    {
        return ask("select " + columns + " from pi_master" + ofDish);
    }
    // In three languages, and so for a store.
    static void nameAbroad()
    {
        tenant().exec("insert into pi_master_alt_lang (store_idx, prod_cd, alt_lang_type, alt_string) "
                      "select owner, '000002', '00' || n, 'name+' || n from generate_series(1, 3) n, "
                      "unnest('{B24010200001, I24010200001}'::text[]) owner");
    }
    // New ones of a store, among its 장찌개.
    void add(const Act& act)
    {
        become("STORE1");
        inNextDialog(act);
        ShowGoodsDetailDialog(store1, {}, {"0001", "0001", "0001"});
    }
    static inline const QByteArray ofDish = " where store_idx = 'B24010200001' and prod_cd = '000002'";
};

TEST_F(Dishes, AskBeforeANewPriceGoesAlongWithAWaitingSchedule)
{
    edit([&](QWidget& dialog) {
        type(dialog, "EditSALTOTAMT", "8000");
        messages.answers = {2};
        EXPECT_TRUE(press("BtnSave", &dialog).startsWith("적용 대기중인 예약에 있는 상품입니다."));
        EXPECT_EQ(stored("sal_tot_amt"), "9500");
        tenant().exec("update erp_schedule_type1_goods set prod_cd = 'none'");
        tenant().exec("update erp_schedule_type3_sltitem set prod_cd = '000002'");
        messages.answers = {2};
        EXPECT_TRUE(press("BtnSave", &dialog).startsWith("적용 대기중인 예약에 있는 상품입니다."))
            << "a menu to choose from";
        tenant().exec("update erp_schedule set schedule_state = 'DONE'");
        EXPECT_EQ(press("BtnSave", &dialog), "수정이 성공하였습니다.");
    });
}

TEST_F(Dishes, ShowEachDetailUnderItsCaption)
{
    tenant().exec(R"(
        update pi_master set prod_en_nm = 'en', prt_cmd = 'command', sn = 'serial', prt_seq = 11, pur_tot_amt = 2200, pur_amt = 2000,
               pur_vat = 200, add_amt = 12, dep_amt = 13, mk_price_sw = 'Y', point_add_sw = 'N', dccode_use = 'Y', svc_gb = '1',
               svc_amt = 0.15, d_time = '01:02:03', prod_gb = '01', spec = 'spec', unit_spec = '02', wt = 14, unit_wt = '03',
               wt_unit_price = 15, inv_yn = 'Y', sf_inv_qty = 16, unit_sf_inv_qty = '04', in_qty = 17, unit_in_qty = '05',
               min_qty = 18, unit_min_qty = '06', calory = 19, mfr_cd = 'maker', org_cd = 'origin', color = 'colour',
               pi_size = 'size', pur_cd = '000011', mgr_cd = 'manager', bcd_no = 'bars', plu_cd = 'plu', base_time = 20,
               past_time = 21, past_money = 22, guestgubun_yn = 'Y', maxlimit = 23, minlimit = 24, usecircle = 25,
               material_yn = 'N', multiprint_use = 'Y', reg_dt = '2015-01-02', upd_dt = '2015-03-04'
        where store_idx = 'B24010200001' and prod_cd = '000002')");
    nameAbroad();
    Screen& screen = open("HEAD", ShowGoodsRegisterForm);
    choose(screen, "OptionBrand", "누리봄밥상");
    const QString shown = captioned(screen, "GridGoods", goTo(screen, "GridGoods", "prod_nm", "청국장"));
    EXPECT_EQ(
        shown,
        "상품명 청국장|사용여부 사용|판매가 9,500|공급가 8,636|VAT 864|매입가 2,200.00|공급가 2,000.00|VAT "
        "200.00|추가금액 12|시세상품 Y|포인트적립 N|할인코드적용 Y|원산지 origin|생산지 maker|거래처 "
        "000011|바코드 bars|규격 spec|칼로리 19|S/N serial|입수 17|최소발주수량 18|적정재고 16|보증금 "
        "13|색상 colour|사이즈 size|중량 14|중량단가 15|인쇄명칭 command|인쇄순번 11|재고 Y|등록일 "
        "2015-01-02 00:00:00|최종수정일 2015-03-04 00:00:00|D-TIME 01:02:03|상품구분 선택상품|과/면세 "
        "부가세포함|봉사료구분 율|봉사료 15%|부가세율 0%|영문명칭 en");
    edit([&](QWidget& dialog) {
        EXPECT_LE(dialog.width(), 1024);
        EXPECT_EQ(
            captioned(dialog),
            "대분류 식사/4|중분류 찌개/4|소분류 장찌개/3|코드 000002|*상품명 청국장|바코드 bars|영문명칭 "
            "en|인쇄명령 command|S/N serial|영어 name 1|일본어 name 2|중국어 name 3|과/면세 "
            "부가세포함/3|부가세율 0| 0|인쇄순번 11|판매가 "
            "9,500|공급가 8,636|VAT 864|매입가 2,200|공급가 2,000|VAT 200|추가금액 12|보증금 13|시세상품 "
            "Y/2|봉사료구분 %/3|봉사료 15| 0.15|D-Time 01:02:03|포인트적립 N/2|할인코드적용 Y/2|상품구분 "
            "선택상품/4|규격 spec| 박스/11|중량 14| 봉/11|중량단가 15|재고YN Y/2|적정재고 16| 병/11|입수 17| "
            "캔/11|최소발주수량 18| 팩/11|칼로리 19|생산지 maker|원산지 origin|색상 colour|사이즈 "
            "size|거래처 누리봄밥상 주류도매| 000011|관리코드 manager|등록일 2015-01-02|최종수정일 "
            "2015-03-04|기본시간 20|경과시간 21|초가금액 22|객수구분 Y/2|상한값 23|하한값 24|이용권갯수 "
            "25|자재등록 N/2|주방제어 Y/2|주방제어설정 선택/1|PLU키보드 plu|키색상 02|글자색상 0| 0");
        picture(dialog, "goods");
        inNextDialog([&](QWidget& history) {
            EXPECT_EQ(captioned(history, "GridHistory", 0).section('|', 1),
                      QString(shown).remove("할인코드적용 Y|"));
            picture(history, "history");
            closeWith("BtnGoodsRegisterClose", history);
        });
        click(dialog, "RkImgButton2");
        closeWith("BtnGoogsDetailRegisterClose", dialog);
    });
}

TEST_F(Dishes, ChangeTheirPriceInTheSetOfHeadOfficeOnly)
{
    tenant().exec("update erp_schedule set schedule_state = 'DONE'"); // nothing to ask about
    Screen& screen = open("HEAD", ShowGoodsRegisterForm);
    choose(screen, "OptionBrand", "누리봄밥상");
    goTo(screen, "GridGoods", "prod_nm", "청국장");
    inNextDialog([&](QWidget& dialog) {
        type(dialog, "EditSALTOTAMT", "10000");
        EXPECT_EQ(press("BtnSave", &dialog), "수정이 성공하였습니다.");
    });
    screen.command(Tool::Save);
    EXPECT_EQ(
        ask(
            R"(select sal_tot_amt, sal_amt, sal_vat, send_yn, upd_dt > localtimestamp - interval '1 day' from pi_master
                        where prod_cd = '000002' and store_idx in ('B24010200001', 'I24010200001') order by store_idx)"),
        "10000,9091,909,N,t|9500,8636,864,Y,f");
}

TEST_F(Dishes, KeepEachFormerStateInTheirHistory)
{
    const QByteArray states = "select count(*) from pi_master_history" + ofDish;
    const int before = ask(states).toInt();
    edit([&](QWidget& dialog) {
        type(dialog, "EditSALTOTAMT", "10000");
        inNextDialog(
            [&](QWidget& history) { EXPECT_EQ(gridOf(history, "GridHistory").lineCount(), before); });
        click(dialog, "RkImgButton2");
        click(dialog, "BtnSave");
    });
    EXPECT_EQ(ask(states).toInt(), before + 1);
}

TEST_F(Dishes, ChangeOneForeignNameAlone)
{
    nameAbroad();
    edit([](QWidget& dialog) {
        type(dialog, "EditChinaAltLangProdNm", "清麴醬 5%+'");
        click(dialog, "BtnSave");
    });
    EXPECT_EQ(ask("select alt_string, encode, use_yn, send_yn from pi_master_alt_lang "
                  "where prod_cd = '000002' order by store_idx, alt_lang_type"),
              "name+1,,,|name+2,,,|%E6%B8%85%E9%BA%B4%E9%86%AC+5%25%2B',Y,Y,N|Cheese+Tteokbokki,Y,Y,Y|"
              "name+1,,,|name+2,,,|name+3,,,");
    edit([](QWidget& dialog) { EXPECT_EQ(textOf(dialog, "EditChinaAltLangProdNm"), "清麴醬 5%+'"); });
}

TEST_F(Dishes, TakeTheColoursThatWereChosen)
{
    edit([](QWidget& dialog) {
        inNextDialog(
            [](QWidget& colours) { EXPECT_TRUE(find<QAbstractButton>(colours, "Color2")->isChecked()); });
        click(dialog, "BtnBgColor");
        type(dialog, "EditSN", "A1");
        click(dialog, "BtnSave");
    });
    const QByteArray colours = "bg_color_cd, menu_color_cd, amt_color_cd";
    EXPECT_EQ(stored("bg_color_cd"), "02") << "none was chosen";
    edit([](QWidget& dialog) {
        inNextDialog([](QWidget& picker) {
            click(picker, "Color7");
            click(picker, "BtnSave");
        });
        click(dialog, "BtnBgColor");
        inNextDialog([](QWidget& picker) {
            static_cast<QColorDialog&>(picker).setCurrentColor({1, 2, 3});
            static_cast<QColorDialog&>(picker).accept();
        });
        click(dialog, "BtnMenuColor");
        click(dialog, "BtnSave");
    });
    EXPECT_EQ(stored(colours), "07,197121,197121");
    edit([](QWidget& dialog) {
        for (const char* usual : {"bsSkinButton2", "bsSkinButton3"})
            click(dialog, usual);
        click(dialog, "BtnSave");
    });
    EXPECT_EQ(stored(colours), "00,0,0");
}

TEST_F(Dishes, BeginWithTheUsualSettings)
{
    add([](QWidget& dialog) {
        EXPECT_EQ(captioned(dialog).remove(QDate::currentDate().toString(Qt::ISODate)),
                  "대분류 식사/4|중분류 찌개/4|소분류 장찌개/3|코드 자동생성|과/면세 부가세포함/3|부가세율 "
                  "0| 0|인쇄순번 0|판매가 0|공급가 0|VAT 0|매입가 0|공급가 0|VAT 0|추가금액 0|보증금 "
                  "0|시세상품 N/2|봉사료구분 없음/3|봉사료 0| 0|D-Time 00:00:00|포인트적립 Y/2|할인코드적용 "
                  "Y/2|상품구분 일반상품/4| 개/11|중량 0| 개/11|중량단가 0|재고YN N/2|적정재고 0| 개/11|입수 "
                  "0| 개/11|최소발주수량 0| 개/11|칼로리 0|등록일 |기본시간 0|경과시간 0|초가금액 0|객수구분 "
                  "N/2|상한값 0|하한값 0|이용권갯수 0|자재등록 Y/2|주방제어 N/2|주방제어설정 선택/3|키색상 "
                  "00|글자색상 0| 0");
    });
}

TEST_F(Dishes, OfAStoreGetACodeOfTheStoresAndTheLastPlace)
{
    Screen& screen = open("STORE1", ShowGoodsRegisterForm);
    inNextDialog([](QWidget& dialog) {
        type(dialog, "EditProdNM", "Cola");
        click(dialog, "BtnSave");
    });
    screen.command(Tool::New);
    EXPECT_EQ(ask(R"(select left(prod_cd, 1), prod_l1_cd, prod_l3_cd, aowner, unit_spec, upd_dt,
                            seq = (select count(*) from pi_master where store_idx = :own_store)
                     from pi_master where store_idx = :own_store and prod_nm = 'Cola')"),
              "9,0001,0001,N,01,,t");
    EXPECT_TRUE(column(screen, "GridGoods", "PROD_NM").contains("Cola"));
}

TEST_F(Dishes, ShareNoNameInOneClass)
{
    tenant().exec(R"(
        insert into pi_master (store_idx, prod_nm, prod_l1_cd, prod_l2_cd, prod_l3_cd)
        values ('I24010200001', 'cola', '0001', '0001', '0002'), ('I24010200001', 'cola', '0002', null, null),
               ('I24010200001', 'cola', '0001', '0002', null), ('I24010200002', 'cola', '0001', '0001', '0001'))");
    add([&](QWidget& dialog) {
        type(dialog, "EditProdNM", "Cola");
        EXPECT_EQ(press("BtnSave", &dialog), "등록이 성공하였습니다.");
        for (const char* name : {"cola", "청국장", "계란찜"}) { // the last one in no middle class
            type(dialog, "EditProdNM", name);
            EXPECT_EQ(press("BtnSave", &dialog), "자료가 이미 존재합니다.") << name;
        }
    });
}

TEST_F(Dishes, ShareNoBarcodeInOneStore)
{
    tenant().exec("insert into pi_master (store_idx, bcd_no) values ('I24010200002', '1717')"); // elsewhere
    add([&](QWidget& dialog) {
        type(dialog, "EditProdNM", "Cola");
        type(dialog, "EditBCD_NO", "1717");
        EXPECT_EQ(press("BtnSave", &dialog), "등록이 성공하였습니다.");
        type(dialog, "EditProdNM", "Soda");
        type(dialog, "EditBCD_NO", "1718");
        const Rival rival(login.database, R"(select lock_owner('I24010200001');
            insert into pi_master (store_idx, prod_nm, bcd_no) values ('I24010200001', 'Faster', '1718'))");
        EXPECT_EQ(press("BtnSave", &dialog), "바코드가 중복되었습니다.");
    });
}

TEST_F(Dishes, AreNotSavedByTheEnterOfAScanner)
{
    add([&](QWidget& dialog) {
        type(dialog, "EditProdNM", "Cola");
        type(dialog, "EditBCD_NO", " 1717 \n");
        EXPECT_EQ(dialog.focusWidget(), find(dialog, "EditProdENNM"));
        EXPECT_EQ(said(), "");
        click(dialog, "BtnSave");
    });
    EXPECT_EQ(ask("select bcd_no from pi_master where store_idx = :own_store and prod_nm = 'Cola'"), "1717");
}

TEST_F(Dishes, TakeAPastedNameAsFarAsItFits)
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

TEST_F(Dishes, AddTheirTaxToTheSupplyPrice)
{
    edit([](QWidget& dialog) {
        choose(dialog, "EditTAXSW", "부가세별도");
        EXPECT_EQ(textOf(dialog, "EditVATRATE"), "10");
        type(dialog, "EditSALAMT", "1005");
        type(dialog, "EditPURAMT", "1234.56");
        click(dialog, "BtnSave");
    });
    EXPECT_EQ(stored("sal_tot_amt, sal_vat, pur_tot_amt, pur_vat, vat_rate"), "1106,101,1358.02,123.46,0.1");
}

TEST_F(Dishes, AddAPercentageOrAnAmountForService)
{
    const auto save = [&](const QString& kind, const QString& typed) {
        edit([&](QWidget& dialog) {
            choose(dialog, "EditSVC_GB", kind);
            EXPECT_EQ(textOf(dialog, "EditSVCAMT"), kind == "%" ? "10" : "0") << "is offered";
            if (!typed.isEmpty()) type(dialog, "EditSVCAMT", typed);
            click(dialog, "BtnSave");
        });
        return stored("svc_amt");
    };
    EXPECT_EQ(save("금액", "300"), "300");
    EXPECT_EQ(save("%", ""), "0.1");
    EXPECT_EQ(save("금액", "300"), "300");
    EXPECT_EQ(save("%", "12"), "0.12");
}

TEST_F(Dishes, OfHeadOfficeAloneFallUnderAPriceLock)
{
    QStringList closed; // of goods of head office, of its own, and without the lock
    for (const auto& [user, code] :
         {std::pair("STORE6", "000001"), {"STORE6", "900001"}, {"STORE1", "000001"}}) {
        become(user);
        inNextDialog([&](QWidget& dialog) {
            QStringList boxes;
            for (const auto* box : dialog.findChildren<QWidget*>(QRegularExpression("^(Edit|Combo)")))
                if (const auto* edit = qobject_cast<const QLineEdit*>(box);
                    edit ? edit->isReadOnly() : !box->isEnabled())
                    boxes += box->objectName();
            closed += boxes.join(' ');
        });
        ShowGoodsDetailDialog(GetStoreIdx(), code);
    }
    EXPECT_EQ(
        closed,
        QStringList(
            {"EditLargeGroupName EditMiddleGroupName EditSmallGroupName EditProdCD EditProdNM EditTAXSW "
             "EditVATRATE EditSALTOTAMT EditSALAMT EditSALVAT EditAddAmt EditDepAmt EditMKPriceSw EditSVC_GB "
             "EditSVCAMT EditPURCD EditRegDT EditUpdDT EditBaseTime EditPastTime EditPastMoney EditMaxLimit "
             "EditMinLimit EditUseCircle EditBgColorCD EditMenuColorCD",
             "EditProdCD EditVATRATE EditPURCD EditRegDT EditUpdDT EditBgColorCD EditMenuColorCD",
             "EditProdCD EditProdNM EditVATRATE EditSALAMT EditSALVAT EditPURAMT EditPURVAT EditPURCD "
             "EditRegDT EditUpdDT EditBgColorCD EditMenuColorCD"}));
}

TEST_F(Dishes, OfAStoreCanBeMadeFreeOfTaxUnderAPriceLock)
{
    become("STORE6");
    tenant().exec("update pi_master set prod_nm = 'noodles', vat_rate = 0.1 "
                  "where prod_cd = '900001' and store_idx = :own_store");
    inNextDialog([](QWidget& dialog) {
        EXPECT_EQ(textOf(dialog, "EditVATRATE"), "10");
        type(dialog, "EditProdNM", "Noodles"); // the same but for the letters
        type(dialog, "EditSALTOTAMT", "1100");
        choose(dialog, "EditTAXSW",
               ask("select pimaster_tax_sw_name from directory.system_option_list "
                   "where pimaster_tax_sw_cd = '3'"));
        click(dialog, "BtnSave");
    });
    ShowGoodsDetailDialog(GetStoreIdx(), "900001");
    EXPECT_EQ(ask("select prod_nm, sal_amt, sal_vat, vat_rate from pi_master "
                  "where prod_cd = '900001' and send_yn = 'N'"),
              "Noodles,1100,0,0");
}

TEST_F(Dishes, KeepTheirPriceWhenSomethingElseIsChanged)
{
    set("tax_sw = '1', sal_tot_amt = 6000, sal_amt = 5455, sal_vat = 545, unit_wt = '99'");
    edit([](QWidget& dialog) {
        type(dialog, "EditSN", "A1");
        click(dialog, "BtnSave");
    });
    EXPECT_EQ(stored("sn, sal_tot_amt, sal_vat, unit_wt"), "A1,6000,545,99");
}

TEST_F(Dishes, ShowTheUsualSettingsWhereNoneAreStored)
{
    set("dccode_use = ' ', maxlimit = null, minlimit = null, usecircle = null");
    edit([](QWidget& dialog) {
        EXPECT_TRUE(captioned(dialog).contains("할인코드적용 Y/2|"));
        EXPECT_TRUE(captioned(dialog).contains("상한값 0|하한값 0|이용권갯수 0|"));
    });
}

TEST_F(Dishes, KeepTheSalePriceOfAColleagueWhenTheOtherOneIsChanged)
{
    set("tax_sw = '2', vat_rate = 0.1"); // as an import may
    edit([&](QWidget& dialog) {
        set("sal_tot_amt = 11000, sal_amt = 10000, sal_vat = 1000");
        type(dialog, "EditPURTOTAMT", "3301");
        click(dialog, "BtnSave");
    });
    EXPECT_EQ(stored("pur_tot_amt, pur_vat, sal_tot_amt, sal_vat"), "3301,300.09,11000,1000");
}

TEST_F(Dishes, HaveAmountsThatAddUpWhateverAColleagueSaved)
{
    const QByteArray amounts = "tax_sw, sal_tot_amt, sal_amt, sal_vat, pur_amt, pur_vat";
    set("pur_tot_amt = 2200, pur_amt = 2000, pur_vat = 200");
    edit([&](QWidget& dialog) {
        set("sal_tot_amt = 11000, sal_amt = 10000, sal_vat = 1000");
        choose(dialog, "EditTAXSW", "면세");
        click(dialog, "BtnSave");
    });
    EXPECT_EQ(stored(amounts), "3,9500,9500,0,2200,0");

    set("tax_sw = '0'"); // as an import may
    edit([&](QWidget& dialog) {
        EXPECT_EQ(textOf(dialog, "EditSALVAT"), "0");
        set("tax_sw = '3'");
        type(dialog, "EditSALTOTAMT", "22000");
        type(dialog, "EditPURTOTAMT", "");
        click(dialog, "BtnSave");
    });
    EXPECT_EQ(stored(amounts), "0,22000,20000,2000,0,0");
}

TEST_F(Dishes, CostNothingWhereAnAmountIsEmptied)
{
    set("add_amt = 12, pur_tot_amt = 2200");
    edit([](QWidget& dialog) {
        for (const char* amount : {"EditAddAmt", "EditPURTOTAMT"})
            type(dialog, amount, "");
        click(dialog, "BtnSave");
    });
    EXPECT_EQ(stored("add_amt, pur_tot_amt"), "0,0");
}

TEST_F(Dishes, AreNotSavedIntoAClassThatIsGone)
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

TEST_F(Dishes, DoNotJoinANamesakeInAnotherClass)
{
    tenant().exec("insert into pi_master (store_idx, prod_nm, prod_l1_cd, prod_l2_cd, prod_l3_cd) "
                  "values ('B24010200001', '청국장', '0001', '0001', '0002')");
    edit([&](QWidget& dialog) {
        choose(dialog, "EditSmallGroupName", "김치찌개");
        EXPECT_EQ(press("BtnSave", &dialog), "자료가 이미 존재합니다.");
    });
}

TEST_F(Dishes, GoIntoTheClassesThatWereShown)
{
    const QString other = insertClass(brand1, {"0001"}, Middle, "다른");
    edit([&](QWidget& dialog) {
        choose(dialog, "EditMiddleGroupName", "다른");
        tenant().exec("call move_goods_class('B24010200001', 2, '0001', '0001', '0002')"); // by a colleague
        EXPECT_EQ(press("BtnSave", &dialog), "수정이 성공하였습니다.");
    });
    EXPECT_EQ(stored("prod_l1_cd, prod_l2_cd"), "0001," + other);
}

TEST_F(Dishes, NameAVendorThatIsPickedOrNone)
{
    const QByteArray vendor =
        "select pur_cd from pi_master where store_idx = :own_store and prod_cd = '000012'";
    become("STORE1");
    inNextDialog([](QWidget& dialog) {
        for (const bool byMouse : {false, true}) {
            click(dialog, "bsSkinButton1"); // none
            inNextDialog([=](QWidget& vendors) {
                byMouse ? doubleClick(vendors, "GridVendor", 0) : click(vendors, "BtnOK");
            });
            click(dialog, "EditPURCDButton");
            EXPECT_EQ(textOf(dialog, "EditPURCD"), "강남점 앞 청과");
        }
        click(dialog, "BtnSave");
    });
    ShowGoodsDetailDialog(store1, "000012");
    EXPECT_EQ(ask(vendor), "001701");
    inNextDialog([](QWidget& dialog) {
        click(dialog, "bsSkinButton1");
        click(dialog, "BtnSave");
    });
    ShowGoodsDetailDialog(store1, "000012");
    EXPECT_EQ(ask(vendor), "");
}

TEST_F(Dishes, ShowNoVendorOfAnotherFranchise)
{
    for (const auto& [code, isOwn] : {std::pair("000011", true), {"001701", true}, {"000041", false}}) {
        tenant().exec("update pi_master set pur_cd = :code where prod_cd = '000002' and store_idx = :brand",
                      {{"code", code}, {"brand", brand1}});
        inNextDialog(
            [isOwn = isOwn](QWidget& dialog) { EXPECT_NE(textOf(dialog, "EditPURCD").isEmpty(), isOwn); });
        ShowGoodsDetailDialog(brand1, "000002");
    }
}
