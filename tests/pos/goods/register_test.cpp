#include "fixture.h"
#include "platform/office/reader.h"
#include "platform/office/workbook.h"
#include "pos/goods/dialogs.h"
#include "pos/goods/words.h"
#include "support/libreoffice.h"

#include <QAbstractButton>
#include <QClipboard>
#include <QColorDialog>
#include <QPlainTextEdit>
#include <QTest>

using Goods = GoodsRoom;

TEST_F(Goods, HeadOfficeChangesAPriceInItsOwnSetOnly)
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
    tenant().exec("insert into pi_master_alt_lang (store_idx, prod_cd, alt_lang_type, alt_string) "
                  "select owner, '000002', '00' || n, 'name+' || n from generate_series(1, 3) n, "
                  "unnest('{B24010200001, I24010200001}'::text[]) owner");
    Screen& screen = open("HEAD", ShowGoodsRegisterForm);
    choose(screen, "OptionBrand", "누리봄밥상");
    const QByteArray states =
        "select count(*) from pi_master_history where store_idx = 'B24010200001' and prod_cd = '000002'";
    const int before = ask(states).toInt();
    const int line = goTo(screen, "GridGoods", "prod_nm", "청국장");
    const QString shown = captioned(screen, "GridGoods", line);
    EXPECT_EQ(
        shown,
        "상품명 청국장|사용여부 사용|판매가 9,500|공급가 8,636|VAT 864|매입가 2,200.00|공급가 2,000.00|VAT "
        "200.00|추가금액 12|시세상품 Y|포인트적립 N|할인코드적용 Y|원산지 origin|생산지 maker|거래처 "
        "000011|바코드 bars|규격 spec|칼로리 19|S/N serial|입수 17|최소발주수량 18|적정재고 16|보증금 "
        "13|색상 colour|사이즈 size|중량 14|중량단가 15|인쇄명칭 command|인쇄순번 11|재고 Y|등록일 "
        "2015-01-02 00:00:00|최종수정일 2015-03-04 00:00:00|D-TIME 01:02:03|상품구분 선택상품|과/면세 "
        "부가세포함|봉사료구분 율|봉사료 15%|부가세율 0%|영문명칭 en");
    inNextDialog([&](QWidget& dialog) {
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
        type(dialog, "EditSALTOTAMT", "10000");
        type(dialog, "EditChinaAltLangProdNm", "清麴醬 5%+'");
        picture(dialog, "goods");
        inNextDialog(
            [](QWidget& colours) { EXPECT_TRUE(find<QAbstractButton>(colours, "Color2")->isChecked()); });
        click(dialog, "BtnBgColor");
        inNextDialog([&](QWidget& history) {
            EXPECT_EQ(gridOf(history, "GridHistory").lineCount(), before);
            EXPECT_EQ(captioned(history, "GridHistory", 0).section('|', 1),
                      QString(shown).remove("할인코드적용 Y|"));
            picture(history, "history");
            closeWith("BtnGoodsRegisterClose", history);
        });
        click(dialog, "RkImgButton2");
        click(dialog, "BtnSave");
    });
    screen.command(Tool::Save);
    EXPECT_EQ(messages.texts, QStringList{"수정이 성공하였습니다."});
    EXPECT_EQ(
        ask(
            R"(select sal_tot_amt, sal_amt, sal_vat, bg_color_cd, send_yn, upd_dt > localtimestamp - interval '1 day' from pi_master
                        where prod_cd = '000002' and store_idx in ('B24010200001', 'I24010200001') order by store_idx)"),
        "10000,9091,909,02,N,t|9500,8636,864,02,Y,f");
    EXPECT_EQ(ask(states).toInt(), before + 1);
    EXPECT_EQ(ask("select alt_string, encode, use_yn, send_yn from pi_master_alt_lang "
                  "where prod_cd = '000002' order by store_idx, alt_lang_type"),
              "name+1,,,|name+2,,,|%E6%B8%85%E9%BA%B4%E9%86%AC+5%25%2B',Y,Y,N|Cheese+Tteokbokki,Y,Y,Y|"
              "name+1,,,|name+2,,,|name+3,,,");
    inNextDialog([&](QWidget& dialog) {
        EXPECT_EQ(textOf(dialog, "EditChinaAltLangProdNm"), "清麴醬 5%+'");
        closeWith("BtnGoogsDetailRegisterClose", dialog);
    });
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
    inNextDialog([&](QWidget& dialog) {
        for (const char* name : {"청국장", "계란찜"}) { // the second in no middle class
            type(dialog, "EditProdNM", name);
            EXPECT_EQ(press("BtnSave", &dialog), "자료가 이미 존재합니다.") << name;
        }
    });
    said();
    screen.command(Tool::Save);
    EXPECT_EQ(saved(Tool::Save, "EditSmallGroupName", "김치찌개"), ""); // now in another class
}

TEST_F(Goods, NewOnesAreCheckedAndPricedByTheirTax)
{
    tenant().exec(R"(insert into pi_master (store_idx, prod_nm, bcd_no, prod_l1_cd, prod_l2_cd, prod_l3_cd)
                     values ('I24010200001', 'cola', null, '0001', '0001', '0002'), ('I24010200001', 'cola', null, '0002', null, null), ('I24010200001', 'cola', null, '0001', '0002', null),
                            ('I24010200002', 'cola', '1717', '0001', '0001', '0001'))"); // elsewhere
    Screen& screen = open("STORE1", ShowGoodsRegisterForm);
    inNextDialog([&](QWidget& dialog) {
        EXPECT_EQ(captioned(dialog).remove(QDate::currentDate().toString(Qt::ISODate)),
                  "대분류 식사/4|중분류 찌개/4|소분류 장찌개/3|코드 자동생성|과/면세 부가세포함/3|부가세율 "
                  "0| 0|인쇄순번 0|판매가 0|공급가 0|VAT 0|매입가 0|공급가 0|VAT 0|추가금액 0|보증금 "
                  "0|시세상품 N/2|봉사료구분 없음/3|봉사료 0| 0|D-Time 00:00:00|포인트적립 Y/2|할인코드적용 "
                  "Y/2|상품구분 일반상품/4| 개/11|중량 0| 개/11|중량단가 0|재고YN N/2|적정재고 0| 개/11|입수 "
                  "0| 개/11|최소발주수량 0| 개/11|칼로리 0|등록일 |기본시간 0|경과시간 0|초가금액 0|객수구분 "
                  "N/2|상한값 0|하한값 0|이용권갯수 0|자재등록 Y/2|주방제어 N/2|주방제어설정 선택/3|키색상 "
                  "00|글자색상 0| 0");
        type(dialog, "EditProdNM", "Cola");
        type(dialog, "EditBCD_NO", " 1717 \n"); // as a scanner does
        EXPECT_EQ(dialog.focusWidget(), find(dialog, "EditProdENNM"));
        choose(dialog, "EditTAXSW", "부가세별도");
        type(dialog, "EditSALAMT", "1005");
        EXPECT_EQ(textOf(dialog, "EditVATRATE"), "10");
        type(dialog, "EditPURAMT", "1234.56");
        choose(dialog, "EditSVC_GB", "%");
        EXPECT_EQ(textOf(dialog, "EditSVCAMT"), "10");
        type(dialog, "EditSVCAMT", "12");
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
        for (const bool byMouse : {false, true}) {
            click(dialog, "bsSkinButton1"); // none
            inNextDialog([=](QWidget& vendors) {
                byMouse ? doubleClick(vendors, "GridVendor", 0) : click(vendors, "BtnOK");
            });
            click(dialog, "EditPURCDButton");
            EXPECT_EQ(textOf(dialog, "EditPURCD"), "강남점 앞 청과");
        }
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
        ask(
            R"(select left(prod_cd, 1), prod_l1_cd, prod_l3_cd, sal_tot_amt, sal_vat, pur_tot_amt, pur_vat, vat_rate,
                               svc_amt, pur_cd, aowner, unit_spec, bg_color_cd, menu_color_cd, amt_color_cd, upd_dt,
                               seq + 1 = (select count(*) from pi_master where store_idx = 'I24010200001')
                        from pi_master where store_idx = 'I24010200001' and bcd_no = '1717')"),
        "9,0001,0001,1106,101,1358.02,123.46,0.1,0.12,001701,N,01,07,197121,197121,,t");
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

TEST_F(Goods, AnOwnDishBecomesFreeOfTaxUnderAPriceLock)
{
    become("STORE6");
    tenant().exec("update pi_master set pur_cd = '001706', menu_color_cd = '255', amt_color_cd = '255', "
                  "prod_nm = 'noodles', vat_rate = 0.1 where "
                  "prod_cd = '900001' and store_idx = :store",
                  {{"store", GetStoreIdx()}});
    inNextDialog([](QWidget& dialog) {
        for (const char* button : {"bsSkinButton1", "bsSkinButton2", "bsSkinButton3"})
            click(dialog, button);
        EXPECT_EQ(find<QComboBox>(dialog, "EditMultiPrtCom")->count(), 3); // printers in the kitchen, or none
        EXPECT_EQ(textOf(dialog, "EditVATRATE"), "10");
        type(dialog, "EditProdNM", "Noodles");
        choose(dialog, "EditSVC_GB", "금액");
        type(dialog, "EditSVCAMT", "300");
        type(dialog, "EditSALTOTAMT", "1100");
        choose(dialog, "EditTAXSW",
               ask("select pimaster_tax_sw_name from directory.system_option_list "
                   "where pimaster_tax_sw_cd = '3'"));
        click(dialog, "BtnSave");
    });
    ShowGoodsDetailDialog(GetStoreIdx(), "900001");
    EXPECT_EQ(ask("select prod_nm, sal_amt, sal_vat, vat_rate, svc_amt, pur_cd, bg_color_cd, "
                  "menu_color_cd, amt_color_cd "
                  "from pi_master where prod_cd = '900001' and send_yn = 'N'"),
              "Noodles,1100,0,0,300,,00,0,0");
    inNextDialog([](QWidget& dialog) {
        choose(dialog, "EditSVC_GB", "%"); // which offers 10
        click(dialog, "BtnSave");
    });
    ShowGoodsDetailDialog(GetStoreIdx(), "900001");
    EXPECT_EQ(ask("select svc_amt from pi_master where prod_cd = '900001' and send_yn = 'N'"), "0.1");
}

TEST_F(Goods, KeepTheirPriceWhenSomethingElseIsChanged)
{
    const QByteArray row = " where store_idx = 'B24010200001' and prod_cd = '000002'";
    tenant().exec("update pi_master set tax_sw = '1', sal_tot_amt = 6000, sal_amt = 5455, sal_vat = 545, "
                  "unit_wt = '99', dccode_use = ' ', maxlimit = null, minlimit = null, usecircle = null" +
                  row);
    inNextDialog([](QWidget& dialog) {
        EXPECT_TRUE(captioned(dialog).contains("할인코드적용 Y/2|"));
        EXPECT_TRUE(captioned(dialog).contains("상한값 0|하한값 0|이용권갯수 0|"));
        type(dialog, "EditSN", "A1");
        click(dialog, "BtnSave");
    });
    ShowGoodsDetailDialog(brand1, "000002");
    EXPECT_EQ(ask("select sn, sal_tot_amt, sal_vat, unit_wt from pi_master" + row), "A1,6000,545,99");

    tenant().exec("update pi_master set tax_sw = '2', vat_rate = 0.1" + row); // as an import may
    inNextDialog([&](QWidget& dialog) {
        tenant().exec("update pi_master set sal_tot_amt = 11000, sal_amt = 10000, sal_vat = 1000" + row);
        type(dialog, "EditPURTOTAMT", "3301");
        click(dialog, "BtnSave");
    });
    ShowGoodsDetailDialog(brand1, "000002");
    EXPECT_EQ(ask("select pur_tot_amt, pur_vat, sal_tot_amt, sal_vat from pi_master" + row),
              "3301,300.09,11000,1000");
}

TEST_F(Goods, TheirAmountsAddUpWhateverAColleagueSaved)
{
    const QByteArray row = " where store_idx = 'B24010200001' and prod_cd = '000002'",
                     amounts =
                         "select tax_sw, sal_tot_amt, sal_amt, sal_vat, pur_amt, pur_vat from pi_master" +
                         row;
    tenant().exec("update pi_master set pur_tot_amt = 2200, pur_amt = 2000, pur_vat = 200" + row);
    inNextDialog([&](QWidget& dialog) {
        tenant().exec("update pi_master set sal_tot_amt = 11000, sal_amt = 10000, sal_vat = 1000" + row);
        choose(dialog, "EditTAXSW", "면세");
        click(dialog, "BtnSave");
    });
    ShowGoodsDetailDialog(brand1, "000002");
    EXPECT_EQ(ask(amounts), "3,9500,9500,0,2200,0");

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
    EXPECT_EQ(ask(amounts), "0,22000,20000,2000,0,0");
    EXPECT_EQ(ask("select add_amt, pur_tot_amt from pi_master" + row), "0,0");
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
    EXPECT_THROW(insertClass(brand1, {"0001", "9999"}, Small, "늦은"), db::Error);
}

TEST_F(Goods, GoIntoTheClassesThatWereShown)
{
    const QString other = insertClass(brand1, {"0001"}, Middle, "다른");
    tenant().exec("insert into pi_master (store_idx, prod_nm, prod_l1_cd, prod_l2_cd, prod_l3_cd) "
                  "values (:brand, '청국장', '0001', '0001', '0002')",
                  {{"brand", brand1}});
    inNextDialog([&](QWidget& dialog) {
        choose(dialog, "EditSmallGroupName", "김치찌개");
        EXPECT_EQ(press("BtnSave", &dialog), "자료가 이미 존재합니다.");
        choose(dialog, "EditMiddleGroupName", "다른");
        tenant().exec("call move_goods_class('B24010200001', 2, '0001', '0001', '0002')");
        EXPECT_EQ(press("BtnSave", &dialog), "수정이 성공하였습니다.");
    });
    ShowGoodsDetailDialog(brand1, "000002");
    EXPECT_EQ(ask("select prod_l1_cd, prod_l2_cd from pi_master where store_idx = 'B24010200001' and "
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
        ask(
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

TEST_F(Goods, OfStoresAreOpenToThoseWhoLookAfterThem)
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

TEST_F(Goods, TheSearchLeadsToTheirClasses)
{
    tenant().exec(
        "insert into pi_2 (store_idx, prod_l1_cd, prod_l2_nm, virtual) values (:store, '0001', '공란', 'Y')",
        {{"store", store1}});
    tenant().script(R"(
        insert into pi_master (store_idx, prod_nm, prod_l1_cd) values ('I24010200001', '모둠', '0003'), ('I24010200001', '모둠', '0002'),
                                                                      ('I24010200001', '해물파전 대', '0002');
        insert into pi_master (store_idx, prod_nm, prod_l1_cd, virtual) values ('I24010200001', '모둠', '0001', 'Y');
        update pi_master set pur_cd = '001701', bcd_no = prod_cd where store_idx = 'I24010200001' and (prod_nm = '떡갈비' or prod_nm = '모둠' and prod_l1_cd = '0002');
        -- Of another franchise
        update pi_master set pur_cd = '000041' where prod_nm = '모둠' and prod_l1_cd = '0003')");
    Screen& screen = open("STORE1", ShowGoodsRegisterForm);
    EXPECT_EQ(column(screen, "GridMiddleGroup", "NAME"), QStringList({"찌개", "정식", "면류"}));
    EXPECT_EQ(captioned(screen, "GridMiddleGroup", 0), "코드 0001|명칭 찌개|사용여부 사용");
    goTo(screen, "GridMiddleGroup", "name", "면류");
    EXPECT_EQ(column(screen, "GridGoods", "PROD_NM"), QStringList({"계란찜", "물냉면"}));
    choose(screen, "SelectUseYN", "전체");
    EXPECT_TRUE(press("bsSkinButton2").startsWith("대/중/소분류 항목이 선택되지 않았습니다."));
    click(screen, "bsSkinButton3");
    EXPECT_EQ(column(screen, "GridGoods", "PROD_NM"), QStringList({"계란찜", "물냉면", "비빔냉면"}));
    goTo(screen, "GridMiddleGroup", "name", "찌개");
    choose(screen, "SelectUseYN", "Y");
    for (const char* found : {"계란찜", "비빔냉면"}) { // in use at first, then any
        type(screen, "SelectProdNM", "비빔냉면\n");
        EXPECT_EQ(gridOf(screen, "GridGoods").currentRow()->text("prod_nm"), found);
    }
    goTo(screen, "GridMiddleGroup", "name", "찌개");
    choose(screen, "SelectUseYN", "N");
    type(screen, "SelectProdNM", "\n"); // the only one
    EXPECT_EQ(gridOf(screen, "GridMiddleGroup").currentRow()->text("name"), "면류");
    inNextDialog(
        [](QWidget& labels) { EXPECT_TRUE(column(labels, "DBAdvGrid1", "PROD_NM").contains("사이다")); });
    click(screen, "BtnBarcodePrint");
    const QString barcode =
        ask("select bcd_no from pi_master where store_idx = 'I24010200001' and prod_nm = '사이다'");
    type(screen, "SelectBCD_CD", barcode + '\n');
    EXPECT_EQ(gridOf(screen, "GridGoods").currentRow()->text("prod_nm"), "사이다");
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
    type(screen, "SelectProdNM", "해물파전\n");
    EXPECT_EQ(gridOf(screen, "GridGoods").currentRow()->text("prod_nm"), "해물파전");
    inNextDialog([](QWidget& picker) {
        goTo(picker, "bsSkinDBGrid1", "prod_nm", "육회비빔밥");
        click(picker, "BtnOK");
    });
    type(screen, "SelectProdNM", "비빔\n");
    EXPECT_EQ(gridOf(screen, "GridSmallGroup").currentRow()->text("name"), "비빔밥");
    screen.command(Tool::Refresh); // the cursor stays
    for (const auto& [button, use] : {std::pair("bsSkinButton2", "N,N"), {"bsSkinButton1", "Y,N"}}) {
        click(screen, button);
        EXPECT_EQ(ask("select use_yn, send_yn from pi_master where store_idx = 'I24010200001' and prod_nm = "
                      "'육회비빔밥'"),
                  use);
    }

    loseConnection();
    screen.command(Tool::Refresh);
    EXPECT_EQ(messages.last(), "서버가 연결되지 않았습니다.");
    EXPECT_EQ(gridOf(screen, "GridLargeGroup").lineCount() + gridOf(screen, "GridGoods").lineCount(), 0);
}

TEST_F(Goods, ClassesAreAddedOrderedAndDeletedWhenEmpty)
{
    tenant().exec(
        "insert into pi_3 (store_idx, prod_l2_cd, prod_l3_nm) values ('I24010200002', '0001', 'TEA')");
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
        for (const char* arrow : {"BtnSmallGroupUp", "BtnSmallGroupUp", "BtnSmallGroupDown",
                                  "BtnMiddleGroupDown", "BtnLargeGroupDown"})
            click(dialog, arrow);
        picture(dialog, "classes");
        inNextDialog([](QWidget& move) {
            EXPECT_EQ(gridOf(move, "RightGridLargeGroup").lineCount(), 4);
            closeWith("BtnClose", move);
        });
        click(dialog, "BtnGroupMove");
        closeWith("BtnGoodsRegisterClose", dialog);
    });
    EXPECT_EQ(press("BtnLargeGroupDelete"), "중분류 또는 상품마스터에 자료가 \n존재하여 삭제할 수 없습니다.");
    click(screen, "BtnSmallGroupInsert");
    EXPECT_EQ(column(screen, "GridLargeGroup", "NAME"),
              QStringList({"일품요리", "식사", "주류·음료", "포장상품"}));
    EXPECT_EQ(column(screen, "GridMiddleGroup", "NAME"), QStringList({"정식", "찌개", "면류"}));
    EXPECT_EQ(column(screen, "GridSmallGroup", "NAME"), QStringList({"장찌개", "Tea", "김치찌개"}));
    tenant().script(
        "insert into pi_3 (store_idx, prod_l2_cd, prod_l3_cd, prod_l3_nm, use_yn) "
        "select 'I24010200003', prod_l2_cd, prod_l3_cd, 'neighbour', 'Y' from pi_3 where prod_l3_nm = 'Tea';"
        "insert into pi_master (store_idx, prod_l2_cd, prod_l3_cd) "
        "select store_idx, prod_l2_cd, prod_l3_cd from pi_3 where prod_l3_nm = 'neighbour';"
        "insert into pi_3 (store_idx, prod_l2_cd, prod_l3_cd, prod_l3_nm, seq) "
        "select store_idx, '0002', prod_l3_cd, prod_l3_nm, 99 from pi_3 where prod_l3_nm = 'Tea';"
        "update pi_3 set send_yn = 'Y';"
        "insert into pi_3_alt_lang (store_idx, prod_l2_cd, prod_l3_cd, alt_lang_type, alt_string) "
        "select store_idx, prod_l2_cd, prod_l3_cd, '001', 'twin' from pi_3 where seq = 99 and prod_l3_nm = "
        "'Tea'");
    inNextDialog([&](QWidget& dialog) {
        for (const QString name : {"김치찌개", "Tea"}) {
            goTo(dialog, "GridSmallGroup", "name", name);
            EXPECT_EQ(textOf(dialog, "EditSmallGroup"), name);
        }
        EXPECT_EQ(textOf(dialog, "EditEngAltLangProdL3Nm"), "Café");
        type(dialog, "EditSmallGroup", "김치찌개");
        click(dialog, "BtnSmallGroupSave");
        EXPECT_EQ(messages.last(), "[김치찌개] 자료가 중복되었습니다");
        type(dialog, "EditSmallGroup", "tea");
        type(dialog, "EditEngAltLangProdL3Nm", "Tee");
        type(dialog, "EditMiddleGroup", "국·찌개");
        click(dialog, "BtnMiddleGroupSave"); // reads the other lists, too
        click(dialog, "BtnSmallGroupSave");
        EXPECT_EQ(messages.last(), "[tea] 수정되었습니다");
    });
    click(screen, "BtnSmallGroupEdit");
    EXPECT_EQ(column(screen, "GridSmallGroup", "NAME"), QStringList({"장찌개", "tea", "김치찌개"}));
    const QByteArray teas = "select prod_l2_cd, prod_l3_nm, use_yn, send_yn from pi_3 where store_idx = "
                            "'I24010200001' and upper(prod_l3_nm) = 'TEA' order by 1";
    EXPECT_EQ(ask(teas), "0001,tea,Y,N|0002,Tea,Y,Y");
    EXPECT_EQ(
        ask("select alt_string from pi_3_alt_lang where store_idx = 'I24010200001' and alt_lang_type = '001' "
            "order by prod_l2_cd"),
        "Tee|twin");
    tenant().exec("update pi_3 set send_yn = 'Y'");
    gridOf(screen, "GridSmallGroup").setFocus();
    click(screen, "bsSkinButton2");
    EXPECT_EQ(ask(teas), "0001,tea,N,N|0002,Tea,Y,Y");
    EXPECT_EQ(column(screen, "GridSmallGroup", "YN_TXT"), QStringList({"사용", "중지", "사용"}));
    messages.answers = {2};
    for (int turn = 0; turn < 2; ++turn) // the first time it is kept
        click(screen, "BtnSmallGroupDelete");
    EXPECT_EQ(gridOf(screen, "GridSmallGroup").currentRow()->text("name"), "김치찌개");
    EXPECT_TRUE(gridOf(screen, "GridSmallGroup").hasFocus()); // Enter deletes no other one
    EXPECT_EQ(ask("select prod_l3_nm, seq, use_yn, send_yn from pi_3 where store_idx = 'I24010200001' and "
                  "(seq = 99 or prod_l2_cd = '0001') order by 2"),
              "장찌개,1,Y,Y|김치찌개,2,Y,N|Tea,99,Y,Y");
    EXPECT_EQ(ask("select use_yn, send_yn from pi_3 where prod_l3_nm = 'neighbour'"), "Y,Y");
    EXPECT_EQ(ask("select alt_string from pi_3_alt_lang where alt_string in ('Caf%C3%A9', 'twin')"), "twin");

    for (const auto& [button, level, name] : {std::tuple("BtnLargeGroupInsert", "Large", "빈"),
                                              {"bsSkinButton4", "Middle", "정식"}, // as elsewhere
                                              {"BtnSmallGroupInsert", "Small", "정식"}}) {
        inNextDialog([level = QByteArray(level), name = name](QWidget& dialog) {
            type(dialog, "Edit" + level + "Group", name);
            click(dialog, "Btn" + level + "GroupSave");
        });
        click(screen, button);
    }
    ClassPath path;
    for (const Level level : levels) {
        const grid::Grid& list = gridOf(screen, ("Grid" + levelObjects[level] + "Group").toLatin1());
        EXPECT_EQ(list.currentRow()->text("name"), level == Large ? "빈" : "정식");
        path[level] = list.currentRow()->text("code");
    }
    query(R"(with middle as (insert into pi_2 (store_idx, prod_l1_cd) values ('I24010200003', :class_1))
             insert into pi_3 (store_idx, prod_l2_cd) values ('I24010200003', :class_2))",
          classValues(store1, path));
    const auto remove = [&](Level level) {
        return query("call pi_delete(:owner, :level, :class_1, :class_2, :class_3, null, null, null, null)",
                     classValues(store1, path, level))
            .text(0, 0);
    };
    for (const Level level : levels) // from below
        EXPECT_EQ(remove(level), level == Small ? "1" : "-1");
    for (const Level level : {Middle, Large}) {
        tenant().exec("insert into pi_master (store_idx, prod_cd, prod_l1_cd, prod_l2_cd) values (:store, "
                      "'x', :large, :middle)",
                      {{"store", store1},
                       {"large", path[Large]},
                       {"middle", level == Middle ? path[Middle] : QString()}});
        EXPECT_EQ(remove(level), "-1");
        tenant().exec("delete from pi_master where prod_cd = 'x'");
        if (level == Middle) remove(level);
    }
    screen.command(Tool::Refresh);
    inNextDialog([](QWidget& dialog) { click(dialog, "BtnLargeGroupDelete"); });
    click(screen, "BtnLargeGroupEdit");
    EXPECT_EQ(gridOf(screen, "GridLargeGroup").currentRow()->text("name"), "포장상품");
}

TEST_F(Goods, OnlyThoseOfAMovedClassGoAlong)
{
    tenant().script(R"(
        insert into pi_2_alt_lang (store_idx, prod_l1_cd, prod_l2_cd, alt_lang_type, alt_string)
        select store_idx, prod_l1_cd, prod_l2_cd, '001', prod_l2_nm from pi_2 where store_idx = 'B24010200001';
        insert into dc_master (store_idx, dcmst_cd, prodl1cd, prodl2cd)
        select store_idx, 'c' || prod_l2_cd, prod_l1_cd, prod_l2_cd from pi_2 where store_idx = 'B24010200001';
        update pi_2 set send_yn = 'Y')");
    inNextDialog([](QWidget& dialog) {
        goTo(dialog, "RightGridLargeGroup", "code", "0002");
        gridOf(dialog, "LeftGridMiddleGroup").setFocus();
        click(dialog, "BtnFromLeftToRight");
        EXPECT_EQ(column(dialog, "RightGridMiddleGroup", "NAME").last(), "찌개");
        goTo(dialog, "RightGridMiddleGroup", "name", "볶음");
        gridOf(dialog, "RightGridMiddleGroup").setFocus();
        click(dialog, "BtnFromRightToLeft");
        EXPECT_EQ(column(dialog, "LeftGridMiddleGroup", "NAME"), QStringList({"정식", "면류", "볶음"}));
        picture(dialog, "move");
    });
    ShowClassMove(nullptr, brand1, {});
    EXPECT_EQ(ask("select prod_l1_cd from pi_master where store_idx = 'B24010200001' and prod_nm in "
                  "('청국장', '계란찜') order by prod_nm"),
              "0001|0002");
    EXPECT_EQ(ask(R"(select m.prod_l1_cd, m.seq, m.send_yn, prod_l2_nm, l.prod_l1_cd, l.send_yn, prodl1cd
                        from pi_2 m join pi_2_alt_lang l using (store_idx, prod_l2_cd)
                        join dc_master d on d.store_idx = m.store_idx and dcmst_cd = 'c' || prod_l2_cd
                        where m.store_idx = 'B24010200001' and m.prod_l1_cd < '0003' order by 1, 2)"),
              "0001,1,N,정식,0001,,0001|0001,2,N,면류,0001,,0001|0001,3,N,볶음,0001,N,0001|"
              "0002,4,Y,구이,0002,,0002|0002,5,N,전,0002,,0002|0002,6,N,찌개,0002,N,0002");
}

TEST_F(Goods, AMovedSmallClassLeavesItsNamesakeAlone)
{
    tenant().script(R"(
        insert into pi_2 (store_idx, prod_l1_cd, prod_l2_cd, prod_l2_nm)
        values ('B24010200001', '0001', '0801', 'from'), ('B24010200001', '0001', '0802', 'other'), ('B24010200001', '0002', '0803', 'to');
        insert into pi_3 (store_idx, prod_l2_cd, prod_l3_cd, prod_l3_nm)
        values ('B24010200001', '0801', '0801', 'goes'), ('B24010200001', '0802', '0801', 'stays');
        insert into pi_3_alt_lang (store_idx, prod_l2_cd, prod_l3_cd, alt_lang_type, alt_string, send_yn)
        select o.*, prod_l2_cd, prod_l3_cd, '001', prod_l3_nm, 'Y'
        from pi_3, (values ('B24010200001'), ('I24010200002')) o where prod_l3_cd = '0801';
        insert into pi_master (store_idx, prod_l1_cd, prod_l2_cd, prod_l3_cd, prod_nm, send_yn)
        select store_idx, '0001', prod_l2_cd, prod_l3_cd, prod_l3_nm, 'Y' from pi_3 where prod_l3_cd = '0801'
        union all select 'B24010200001', '0001', '0801', '0804', 'sibling', 'Y';
        insert into dc_master (store_idx, dcmst_cd, prodl1cd, prodl2cd, prodl3cd, prodcd)
        select store_idx, 'g' || prod_nm, prod_l1_cd, prod_l2_cd, prod_l3_cd, prod_cd from pi_master where prod_l3_cd = '0801'
        union all select store_idx, 'c' || prod_l3_nm, '0001', prod_l2_cd, prod_l3_cd, null from pi_3 where prod_l3_cd = '0801'
        union all select 'B24010200001', 'sibling', '0001', '0801', '0804', null;
        update dc_master set send_yn = 'Y';
        insert into pi_master (store_idx, prod_cd, prod_l1_cd, prod_l2_cd, prod_l3_cd, prod_nm, send_yn)
        select 'I24010200002', prod_cd, prod_l1_cd, prod_l2_cd, prod_l3_cd, prod_nm, 'Y' from pi_master where prod_l2_cd > '0800';
        insert into dc_master (store_idx, dcmst_cd, prodl1cd, prodl2cd, prodl3cd, prodcd, send_yn)
        select 'I24010200002', dcmst_cd, prodl1cd, prodl2cd, prodl3cd, prodcd, 'Y' from dc_master where prodl2cd > '0800')");
    inNextDialog([](QWidget& dialog) {
        goTo(dialog, "RightGridLargeGroup", "code", "0002");
        goTo(dialog, "RightGridMiddleGroup", "code", "0803");
        gridOf(dialog, "LeftGridSmallGroup").setFocus();
        click(dialog, "BtnFromLeftToRight");
    });
    ShowClassMove(nullptr, brand1, {"0001", "0801"});
    for (const char* gone : {"'0801', '0802', '0999'", "'0999', '0802', '0803'"}) // the parent, the class
        EXPECT_THROW(tenant().exec("call move_goods_class('B24010200001', 3, " + QByteArray(gone) + ")"),
                     db::Error);
    EXPECT_EQ(
        ask("select prod_nm, prod_l1_cd, prod_l2_cd, send_yn from pi_master where store_idx = 'B24010200001' "
            "and prod_l2_cd > '0800' order by 1"),
        "goes,0002,0803,N|sibling,0001,0801,Y|stays,0001,0802,Y");
    EXPECT_EQ(ask("select alt_string, prod_l2_cd, send_yn from pi_3_alt_lang where prod_l3_cd = '0801' "
                  "order by store_idx, 1"),
              "goes,0803,N|stays,0802,Y|goes,0801,Y|stays,0802,Y");
    EXPECT_EQ(
        ask("select dcmst_cd, prodl1cd, prodl2cd, send_yn from dc_master where store_idx = 'B24010200001' "
            "and prodl2cd > '0800' "
            "order by 1"),
        "cgoes,0002,0803,N|cstays,0001,0802,Y|ggoes,0002,0803,N|gstays,0001,0802,Y|sibling,0001,0801,Y");
    EXPECT_EQ(ask("select seq, send_yn from pi_3 where prod_l3_nm = 'goes'"), "1,N");
    tenant().exec("update pi_master set prod_l1_cd = '0002', prod_l2_cd = '0803', prod_l3_cd = '0804' "
                  "where prod_nm = 'stays' and store_idx = 'B24010200001'");
    EXPECT_EQ(ask("select prodl1cd, prodl2cd, prodl3cd, send_yn from dc_master where dcmst_cd = 'gstays' "
                  "order by store_idx"),
              "0002,0803,0804,N|0001,0802,0801,Y");
    EXPECT_EQ(ask("select send_yn from pi_master where store_idx = 'I24010200002' and prod_l2_cd > '0800' "
                  "union select send_yn from dc_master where store_idx = 'I24010200002'"),
              "Y");

    tenant().script(R"(
        insert into dc_master (store_idx, dcmst_cd, prodl1cd, prodl2cd, prodl3cd, send_yn) values
            ('I24010200001', 'follows', '0001', '0801', '0801', 'Y'), ('I24010200001', 'waits', '0001', '0802', '0801', 'Y'),
            ('I24010200001', 'middle', '0001', '0803', null, 'Y'), ('I24010200002', 'waits', '0001', '0803', null, 'Y');
        insert into dc_master (store_idx, dcmst_cd, prodl1cd, prodl2cd, prodcd, send_yn)
        values ('I24010200001', 'with its goods', '0001', '0803', '0999', 'Y');
        insert into pi_2 (store_idx, prod_l1_cd, prod_l2_cd) values ('I24010200001', '0002', '0803');
        insert into pi_3 (store_idx, prod_l2_cd, prod_l3_cd) values ('I24010200001', '0803', '0801'))");
    EXPECT_EQ(ask("select prodl1cd, prodl2cd, send_yn from dc_master where dcmst_cd in ('follows', 'middle', "
                  "'waits', 'with its goods') order by dcmst_cd, store_idx"),
              "0002,0803,N|0002,0803,N|0001,0802,Y|0001,0803,Y|0001,0803,Y");
    tenant().script(R"(
        insert into dc_master (store_idx, dcmst_cd, prodl1cd, prodcd, send_yn)
        values ('I24010200001', 'goods', '0001', '0901', 'Y'), ('I24010200002', 'goods', '0001', '0901', 'Y');
        insert into dc_master (store_idx, dcmst_cd, prodl1cd, prodl2cd, prodl3cd, prodcd, send_yn)
        values ('I24010200001', 'in place', '0002', '0803', '0801', '0901', 'Y');
        insert into pi_master (store_idx, prod_cd, prod_l1_cd, prod_l2_cd, prod_l3_cd)
        values ('I24010200001', '0901', '0002', '0803', '0801'))");
    EXPECT_EQ(ask("select prodl1cd, prodl2cd, prodl3cd, send_yn from dc_master where dcmst_cd in "
                  "('goods', 'in place') order by store_idx, dcmst_cd"),
              "0002,0803,0801,N|0002,0803,0801,Y|0001,,,Y");
}

TEST_F(Goods, TheCodeOfADeletedVendorIsNotGivenAgain)
{
    become("STORE1");
    tenant().exec(R"(
        update cm_vendor set ceo_nm = 'owner', tel_no = '02-11-12', cp_no = '010-21-22', fax_no = '031-31-32', emp_no = '0003',
               io_gb = '3', biz_div_nm = 'trade', biz_kind_nm = 'kind', email_addr = 'mail', zip_no = '04524', addr = 'street',
               reg_dt = '2015-01-02', pay_ymd = 14, biz_no = '123-45-67890', acct_owner = 'holder', trs_bank_nm = 'bank',
               acct_no = 'account', reg_no = '111111-2222222', use_yn = 'N', biz_gb = '2', cms_cd = 'cms', biigo = 'note'
        where store_idx = 'I24010200001')");
    inNextDialog([&](QWidget& list) {
        EXPECT_EQ(column(list, "GridVendor", "VENDOR_NM"), QStringList{"강남점 앞 청과"});
        EXPECT_EQ(captioned(list, "GridVendor", 0),
                  "거래처코드 001701|거래처명 강남점 앞 청과|대표자명 owner|전화 02-11-12|담당자 신현진|메일 "
                  "mail|업태 trade|종목 kind");
        EXPECT_EQ(captioned(list),
                  "거래처코드 001701|거래처명 강남점 앞 청과|대표자 owner|전화 02-11-12|담당자 신현진|휴대폰 "
                  "010-21-22|구분(매입/출) 매입출/3|FAX 031-31-32|업태 trade|업종 kind|메일 mail|주소 "
                  "street|등록일 2015-01-02|결제일 14|사업자번호 123-45-67890|예금주 holder|은행 bank|계좌 "
                  "account|주민(법인)No 111111-2222222|사용여부 N/2|개인/법인 법인/2|CMS코드 cms|비고 note");
        inNextDialog([&](QWidget& dialog) {
            EXPECT_EQ(
                captioned(dialog),
                "거래처코드 001701|*거래처명 강남점 앞 청과|대표자 owner|전화 02-11-12|담당자 신현진|휴대폰 "
                "010-21-22|구분(매입/출) 매입출/3|FAX 031-31-32|업태 trade|업종 kind|메일 mail|주소 04524| "
                "street|등록일 2015-01-02|결제일 14|사업자번호 123-45-67890|예금주 holder|은행 bank|계좌 "
                "account|주민(법인)No 111111-2222222|사용여부 N/2|개인/법인 법인/2|CMS코드 cms|비고 note");
            type(dialog, "pay_ymd", "32");
            EXPECT_EQ(press("BtnSave", &dialog), "결제일을 확인해주십시오.");
        });
        click(list, "BtnUpdate");
        const auto* shown = find<QLineEdit>(list, "vendor_nm");
        EXPECT_TRUE(shown->isReadOnly() || !shown->isEnabled());
        click(list, "BtnInit");
        EXPECT_EQ(textOf(list, "vendor_nm") + textOf(list, "pay_ymd"), "");
        QStringList codes;
        for (int turn = 0; turn < 2; ++turn) {
            inNextDialog([](QWidget& dialog) {
                type(dialog, "vendor_nm", "김'상회");
                type(dialog, "biz_no3", "67890");
                type(dialog, "biz_no2", "9");
                for (const char* key : {"KeyCommand1", "Key1", "Key3", "KeyCommand2", "Key2"})
                    click(dialog, key);
                picture(dialog, "vendor");
                click(dialog, "BtnSave");
            });
            click(list, "BtnInsert");
            EXPECT_EQ(ask("select tel_no, biz_no, send_yn, upd_dt = reg_dt, upd_empno = reg_empno, "
                          "store_idx from cm_vendor where vendor_nm = '김''상회'"),
                      "--,-12-67890,N,t,t," + store1);
            codes += textOf(list, "vendor_cd");
            picture(list, "vendors");
            inNextDialog([&](QWidget& dialog) {
                type(dialog, "vendor_nm", "강남점 앞 청과");
                click(dialog, "BtnSave");
                EXPECT_EQ(messages.last(), "거래처명이 이미 존재합니다.");
                type(dialog, "vendor_nm", "이상회");
                type(dialog, "pay_ymd", "");
                click(dialog, "BtnSave");
                EXPECT_EQ(messages.last(), "결제일을 확인해주십시오.");
            });
            click(list, "BtnUpdate");
            messages.answers = {2};
            for (int press = 0; press < 2; ++press) // the first time it is kept
                click(list, "BtnDelete");
        }
        EXPECT_LT(codes[0], codes[1]);
        EXPECT_EQ(column(list, "GridVendor", "VENDOR_NM"), QStringList{"강남점 앞 청과"});
        closeWith("BtnClose", list);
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
    QMap<int, QString> full{{0, "수입"},   {2, "찌개"},    {6, "888"}, {7, "좋은"},  {9, "1"},
                            {13, "5,500"}, {16, "12,000"}, {18, "2"},  {26, "0017"}, {44, "Y"}};
    for (const int flag : {10, 20, 22, 46, 57, 58, 59})
        full[flag] = QChar('A' + flag % 26);
    for (int column = 8; column < 61; ++column)
        if (!full.contains(column)) full[column] = QString::number(column);
    tenant().exec("insert into pi_master (store_idx, prod_cd) values ('I24010200001', '000889')");
    add({{0, "식사"}, {6, "889"}, {7, "남의"}, {26, "0020"}}); // a code that a store uses
    add(full);
    add({{0, "수입"}, {7, "겹친"}, {26, "0017"}});
    add({{0, "수입"}, {7, "줄어든"}, {26, "17"}});
    add({{0, "수입"},
         {6, "900123"},
         {7, "매장"},
         {13, "1100"},
         {16, "1100"},
         {18, "3"},
         {26, "0018"}}); // a code of the stores
    add({{7, "무소속"}});
    add({{0, "수입"}, {26, "0019"}});
    add({{0, "수입"}, {7, "깨진"}, {16, "1500.5"}});
    add({{0, "수입"}, {6, "1"}, {7, "있는"}}); // 000001, as a spreadsheet leaves it
    add({{0, "수입"}, {7, QString(21, u'긴')}});
    add({{0, "수입"}, {7, "표시"}, {44, "사용"}});
    add({{0, "수입"}, {7, "쉼표"}, {19, "0,1"}});
    add({{0, QString(41, u'x')}, {7, "분류"}});
    const QString file = convert(office::writeWorkbook(folder.filePath("goods.xlsx"), {sheet}), "xls");
    for (office::Row& row : sheet.rows)
        row.cells.resize(60);
    const QString other = office::writeWorkbook(folder.filePath("other.xlsx"), {sheet});
    Screen& screen = open("HEAD", ShowGoodsRegisterForm);
    choose(screen, "OptionBrand", "누리봄밥상");
    inNextDialog([&](QWidget& dialog) {
        chooseFile(other);
        click(dialog, "BtnOpen");
        click(dialog, "BtnSave");
        EXPECT_EQ(said(), "엑셀IN 형식이 아닙니다.");
        chooseFile(file);
        click(dialog, "BtnOpen");
        EXPECT_TRUE(captioned(dialog, "AdvStringGrid1", 0).startsWith("PROD_L1_NM 대분류 식사"));
        click(dialog, "BtnSave");
        picture(dialog, "import");
        EXPECT_EQ(find<QPlainTextEdit>(dialog, "Memo1")->toPlainText(),
                  "-----상품명 리스트-----\n상품명->남의\n상품명->좋은\n상품명->매장");
        for (const char* line : {"바코드중복 상품명->겹친", "바코드중복 상품명->줄어든",
                                 "상품등록에러-> 깨진", "상품등록에러-> 있는"})
            EXPECT_TRUE(find<QPlainTextEdit>(dialog, "Memo2")->toPlainText().contains(line)) << line;
        click(dialog, "BtnSave");
        closeWith("BtnClose", dialog);
    });
    click(screen, "BtnExcelIn");
    EXPECT_EQ(column(screen, "GridLargeGroup", "NAME").last(), "수입");
    EXPECT_EQ(ask("select count(*) from pi_master where prod_cd = '000889'"), "1");
    EXPECT_EQ(messages.texts, QStringList({"상품 전송이 완료되었습니다.", "전송된 상품이 없습니다."}));
    EXPECT_EQ(
        ask(
            R"(select prod_nm, prod_l2_nm, prod_cd, prod_en_nm, prod_gb, mk_price_sw, pur_tot_amt, pur_amt, pur_vat, sal_tot_amt, sal_amt,
                      sal_vat, add_amt, tax_sw, vat_rate, svc_gb, svc_amt, point_add_sw, org_cd, mfr_cd, pur_cd, bcd_no, spec, bg_color_cd,
                      amt_color_cd, menu_color_cd, calory, sn, in_qty, min_qty, sf_inv_qty, dep_amt, color, pi_size, mgr_cd, wt,
                      wt_unit_price, prt_cmd, prt_seq, pi_master.use_yn, rel_cd, inv_yn, d_time, unit_spec, unit_wt, unit_sf_inv_qty,
                      unit_in_qty, unit_min_qty, base_time, past_time, past_money, guestgubun_yn, aowner, multiprint_use, multiprint_com,
                      pi_master.seq - (select max(place) from (select count(*) as place from pi_master where store_idx = 'B24010200001') n)
               from pi_master join pi_1 using (store_idx, prod_l1_cd) left join pi_2 using (store_idx, prod_l1_cd, prod_l2_cd)
               where prod_l1_nm = '수입' order by prod_cd)"),
        "좋은,찌개,000888,8,01,K,5500,5000,500,12000,10909,1091,17,2,19,U,21,W,23,24,000025,0017,27,28,29,30,"
        "31,32,33,34,35,36,37,38,39,40,41,42,43,Y,000045,U,47,48,49,50,51,52,54,55,56,F,G,H,60,-1|"
        "매장,,001703,,00,N,1100,1000,100,1100,1100,0,0,3,0.1,0,0,Y,,,,0018,,00,0,0,0,,0,0,0,0,,,,0,0,,0,Y,,"
        "N,00:00:00,01,"
        "01,01,01,01,0,0,0,N,Y,N,,0");
    inNextDialog([](QWidget& dialog) {
        click(dialog, "BtnOpen");
        EXPECT_EQ(QString::number(gridOf(dialog).lineCount()),
                  ask("select count(*) from pi_master where store_idx = 'B24010200001'"));
        EXPECT_EQ(captioned(dialog, "DBAdvGrid1", goTo(dialog, "DBAdvGrid1", "bcd_no", "0017")),
                  "대분류 수입|중분류 찌개|상품코드 000888|상품명 좋은|판매가 12,000|매입가 5,500|바코드 "
                  "0017|사용여부 사용|가상 구분 정상");
        EXPECT_EQ(cell(dialog, "DBAdvGrid1", goTo(dialog, "DBAdvGrid1", "prod_nm", "비빔냉면"), "USE_TXT"),
                  "미사용");
        picture(dialog, "export");
        click(dialog, "BtnExcel");
    });
    click(screen, "BtnExcelOut");
    const QString written = messages.last().remove("에 저장되었습니다.");
    EXPECT_TRUE(written.contains("상품마스터(누리봄밥상)")) << qPrintable(written);
    EXPECT_TRUE(std::ranges::any_of(office::readWorkbook(written).first().rows,
                                    [](const QStringList& row) { return row.contains("0017"); }));
    QFile::remove(written);
}
