#include "common/lookups.h"
#include "common/options.h"
#include "ordering/orders/entry/U_StoreBaljuRegister.h"
#include "support/chain.h"
#include "windows.h"

#include <QComboBox>
#include <QRegularExpression>
#include <QTemporaryDir>
#include <QTextEdit>

using Stores = Company;

TEST_F(Stores, HeadOfficeEditsTheRecordAndItsAccount)
{
    tenant().script(R"(
        insert into edm_store_erp2 (store_idx, contract_date, transfer_date) values ('I24010200001', '2021-03-04', '2022-05-06');
        insert into ecm_baesongcourse (franchise_idx, baesongcourse_code, baesongcourse_name) values ('FX', '001', '가까운 코스');
        insert into ecm_zone (franchise_idx, zone_type, zone_name, zone_use_yn) values ('F11062000001', '1', '옛 지역', 'N');
        insert into ecm_baesongcourse (franchise_idx, baesongcourse_code, baesongcourse_day, baesongcourse_name, baesongcourse_use_yn)
        values ('F11062000001', '009', '01', '옛 코스', 'N'))");
    const test::Neighbour neighbour(login.database);
    test::nameColumns("directory.ecm_store_info",
                      "store_cd ceo_nm biz_type biz_kind email_addr home_page addr addr_detail",
                      "store_idx = 'I24010200001'");
    test::nameColumns("directory.edm_store_erp", "bonsa_cd pyungsoo seats note imdaeryo",
                      "erp_store_idx = 'I24010200001'");
    test::asMaker("update directory.ecm_store_info set tel_no = '02-1-2', tel_no2 = '031-3-4', tel_no3 = "
                  "'032-5-6', cp_no = '010-7-8', "
                  "zip_no = '04524', corp_no = '1234567890123', shop_open_date = '2020-01-02', "
                  "shop_close_date = '2030-03-04' "
                  "where store_idx = 'I24010200001'");
    test::asMaker(
        "update directory.edm_store_erp set baesongcar_cd = '004' where erp_store_idx = 'I24010200003'");
    open(ShowStoreInfoManagerForm);
    EXPECT_EQ(column("STORE_NM"), "강남역점|강남점|분당점|수원시청점");
    EXPECT_TRUE(screen->tools().testFlag(Tool::Excel));
    EXPECT_EQ(
        test::captioned(*screen, first, 1),
        "매장코드 store_cd|매장명 강남점|매장 코드(index) I24010200001|본사관리코드 bonsa_cd|대표자 "
        "ceo_nm|사업자번호 9998800101|전화번호 02-1-2|휴대번호 010-7-8|FAX 032-5-6|이메일 "
        "email_addr|관할센터 용인물류센터|배송코스 매일배송|배송차량 1호차|업태 biz_type|업종 "
        "biz_kind|개/폐점 개점|주문여부 가능|상권 오피스가|지역 서울|주소 addr addr_detail|법인/주민번호 "
        "1234567890123|오픈일자 2020-01-02|담당자 강태호|담당자연락처 02-0256-5451");
    EXPECT_EQ(column("BAESONGCOURSE_NAME"), "매일배송|매일배송|월수금배송|월수금배송");
    const std::tuple<const char*, QString, QString> filters[]{
        {"OptionBaesongCourse", "월수금배송", "분당점|수원시청점"},
        {"OptionCenter", "김포물류센터", ""},
        {"OptionSangGun", "주택가", "분당점"},
        {"OptionZone", "서울", "강남역점|강남점"},
        {"OptionStoreUse", "폐점", "일산점"}};
    for (const auto& [box, choice, stores] : filters) {
        const QString before = test::find<QComboBox>(*screen, box)->currentText();
        test::choose(*screen, box, choice);
        EXPECT_EQ(column("STORE_NM"), stores) << box;
        test::choose(*screen, box, before);
    }
    test::type(*screen, "EditBonsaCD", "bonsa_cd\n");
    EXPECT_EQ(column("STORE_NM"), "강남점");
    test::type(*screen, "EditBonsaCD", "\n");
    lineOf("STORE_NM", "강남점");
    EXPECT_EQ(test::find<QTextEdit>(*screen, "StoreDetail")->toPlainText().simplified(),
              "개/폐업 개점 주문여부 가능 관할센터 용인물류센터 주소 addr addr_detail 휴대번호 010-7-8 "
              "연동코드 2401020001 배송코스 매일배송");
    const char* accounts = "select string_agg(store_idx || bankbook_code, ' ' order by store_idx) "
                           "from edm_store_erp_extend where store_idx <> 'I24010200001'";
    const QString others = ask(accounts);
    lineOf("STORE_NM", "강남점");
    inEditor(Tool::Save, [&](QWidget& editor) {
        test::picture(editor, "store-detail");
        EXPECT_EQ(
            test::captioned(editor),
            "매장코드 store_cd|브랜드코드 누리봄밥상/2|매장명칭 강남점|대표자 ceo_nm|사업자등록번호 "
            "999-88-00101|주민/법인번호 123456-7890123|업태 biz_type|업종 biz_kind|매장번호 "
            "02-1-2|핸드폰번호 010-7-8|자택번호 031-3-4|팩스 032-5-6|E-MAIL email_addr|홈페이지 "
            "home_page|우편번호 04524|주소 addr|번지 addr_detail|지역 서울/4|상권 오피스가/5|담당자 "
            "강태호/8|오픈구분 개점/2|오픈일자 2020-01-02|폐점일자 2030-03-04|운영구분 직영/2|최초계약일자  "
            "|양도양수일자  |배송코스 매일배송/4|배송차량 1호차/5|관할센터 용인물류센터/3|본사관리코드 "
            "bonsa_cd|출고단가타입 출고단가1/8|주문여부 가능/2|여신한도 20,000,000| 사용안함/2|임대료 "
            "imdaeryo|평수 pyungsoo|좌석수 seats|비고 note|계좌설정 선택하세요/3");
        EXPECT_TRUE(test::find(editor, "BtnZipSearch")->isEnabled());
        const std::pair<const char*, QString> offered[]{
            {"super_employee_idx", "강태호|김하늘|박서연|신예준|이도윤|정유진|최민준"},
            {"erp_zone_idx", "경기|서울|인천"},
            {"erp_baesongcourse_idx", "매일배송|월수금배송|화요 특별배송"},
            {"baesongcar_cd", "1호차|2호차|3호차|4호차"},
            {"bankbook_code", "누리은행(000-1-000001)|온들은행(000-1-000002)"}};
        for (const auto& [field, texts] : offered) {
            QStringList choices;
            for (const Choice& choice : formOf(editor).choices(field))
                choices += choice.text;
            EXPECT_EQ(choices.mid(1).join('|'), texts);
        }
        test::type(editor, "biz_no2", "77");
        test::inDialog([&] { test::click(editor, "BtnBankSearch"); },
                       [](QWidget& picker) {
                           for (const auto& [box, text] :
                                {std::pair("OptionBankName", "누리"), {"OptionAccount", "0001"}}) {
                               test::type(picker, box, QString(text) + '\n');
                               EXPECT_EQ(test::column(picker, first, "BANK_NAME"), QStringList("누리은행"));
                               test::type(picker, box, "");
                           }
                           test::choose(picker, "OptionSort", "비고");
                           test::type(picker, "OptionNote", "\n");
                           EXPECT_EQ(test::column(picker, first, "BANK_NOTE").join('|'), "로열티|물품대금");
                           test::choose(picker, "OptionUseYn", "미사용");
                           test::type(picker, "OptionNote", "\n");
                           EXPECT_EQ(test::column(picker, first, "BANK_NAME"), QStringList());
                           test::choose(picker, "OptionUseYn", "사용");
                           test::type(picker, "OptionNote", "로열\n");
                           test::click(picker, "BtnOK");
                       });
        expectRequired(editor, "BtnOK",
                       {{"erp_zone_idx", "지역을 선택해주십시오."},
                        {"erp_sanggun_idx", "상권을 선택해주십시오."},
                        {"super_employee_idx", "담당자를 선택해주십시오."},
                        {"erp_baesongcourse_idx", "배송코스를 선택해주십시오."},
                        {"baesongcar_cd", "배송차량를 선택해주십시오."},
                        {"erp_controlcenter_idx", "관할센터를 선택해주십시오."}});
        formOf(editor).setValue("shop_close_date", "2031-05-06");
        EXPECT_EQ(press("BtnOK", &editor), "");
    });
    EXPECT_EQ(test::gridOf(*screen).currentRow()->text("biz_no"), "9997700101");
    EXPECT_EQ(ask("select concat_ws(' ', bankbook_code, shop_close_date) from edm_store_erp_extend "
                  "join directory.ecm_store_info using (store_idx) where store_idx = 'I24010200001'"),
              "002 2031-05-06");
    EXPECT_EQ(ask(accounts), others);
    test::choose(*screen, "OptionStoreUse", "전체");
    lineOf("STORE_NM", "강남점");
    expectStored(Tool::Save);
    EXPECT_EQ(ask("select store_cd || ' ' || brand_idx from directory.ecm_store_info "
                  "where store_idx = 'I24010200001'"),
              "store_cd B24010200001")
        << "only the maker changes them";
}

TEST_F(Stores, PricesCreditAndPermissionRuleTheNextOrder)
{
    test::asMaker(R"(
        update ecm_baesongcourse set baesongcourse_time = -- orders are taken now
            concat('0', to_char(sysdate(), 'D'), '000', to_char(sysdate() + interval '2 days', 'D'), '00');
        update ecm_jaje_master set release_price2 = 98765000 where jaje_name = '무')");
    const auto set = [&](const Act& act) {
        become("HEAD");
        open(ShowStoreInfoManagerForm);
        lineOf("STORE_NM", "강남점");
        inEditor(Tool::Save, [&](QWidget& editor) {
            act(editor);
            EXPECT_EQ(press("BtnOK", &editor), "");
        });
    };
    const auto order = [&](const QString& refusal) {
        become("STORE1");
        test::inDialog([] { ShowStoreBaljuRegisterDialog(nullptr, {.isNew = true}); },
                       [&](QWidget& entry) {
                           test::inDialog([&] { test::click(entry, "BtnInsert"); },
                                          [](QWidget& picker) {
                                              test::typeCell(
                                                  picker, first,
                                                  test::gridOf(picker).model().find({{"jaje_name", "무"}}),
                                                  "unit_qty", "1");
                                              test::click(picker, "BtnSave");
                                              test::click(picker, "BtnClose");
                                          });
                           EXPECT_EQ(test::cell(entry, first, 0, "grelease_price"), "98,765,000");
                           EXPECT_EQ(press("BtnOK", &entry).section('\n', 0, 0), refusal);
                           test::click(entry, "BtnCancel");
                       });
    };
    set([](QWidget& editor) {
        test::choose(editor, "chulgodanga_type", "출고단가2");
        test::type(editor, "yeosinhando", "1,000");
        test::choose(editor, "yeosin_enabled", "사용");
    });
    order("여신한도를 초과하였습니다.");
    set([](QWidget& editor) { test::choose(editor, "erp_order_enable_yn", "불가"); });
    order("현재 주문불가 상태입니다.");
}

TEST_F(Stores, OneChainKeepsContractDatesAndAnotherNamesItsPrices)
{
    test::giveFranchiseKey(login.database, "F12022400001");
    tenant().exec(
        "insert into edm_store_erp2 (store_idx, contract_date) values ('I24010200003', '1999-01-02')");
    open(ShowStoreInfoManagerForm);
    lineOf("STORE_NM", "강남점");
    inEditor(Tool::Save, [&](QWidget& editor) {
        formOf(editor).setValue("contract_date", "2021-03-04");
        EXPECT_EQ(press("BtnOK", &editor), "");
    });
    tenant().exec("update edm_store_erp2 set transfer_date = '2022-05-06', store_area_size = '77'");
    command(Tool::Refresh);
    EXPECT_EQ(test::captioned(*screen, first, lineOf("STORE_NM", "강남점")).section('|', -4, -3),
              "최조계약일자 2021-03-04|양도양수일자 2022-05-06");
    inEditor(Tool::Save, [&](QWidget& editor) {
        EXPECT_EQ(formOf(editor).value("contract_date") + formOf(editor).value("transfer_date") +
                      formOf(editor).value("store_area_size"),
                  "2021-03-042022-05-0677");
        for (const char* day : {"contract_date", "transfer_date"})
            test::type(editor, day, "");
        EXPECT_EQ(press("BtnOK", &editor), "");
    });
    EXPECT_EQ(ask("select concat(contract_date, transfer_date, store_area_size) from edm_store_erp2 "
                  "where store_idx = 'I24010200001'"),
              "77");

    test::giveFranchiseKey(login.database, "F17061500001");
    tenant().exec("update ecm_controlcenter set center_use_yn = 'N' where center_code = '001'");
    open(ShowStoreInfoManagerForm);
    inEditor(Tool::Save, [](QWidget& editor) {
        QStringList prices;
        for (const Choice& price : formOf(editor).choices("chulgodanga_type"))
            prices += price.code + ' ' + price.text;
        EXPECT_EQ(prices.join('|'),
                  "1 출고(가맹)|2 출고(직영)|3 출고단가3|4 출고단가4|5 출고단가5|6 출고(증정)|7 "
                  "출고(가맹할인)|8 출고(직영할인)");
        EXPECT_TRUE(formOf(editor).chosen("erp_controlcenter_idx")) << "no longer in use, but offered";
    });
    test::giveFranchiseKey(login.database, "F18112000001");
    test::asMaker("update directory.edm_store_erp set baesongcar_cd = 'sold'");
    open(ShowStoreInfoManagerForm);
    inEditor(Tool::Save, [&](QWidget& editor) {
        EXPECT_EQ(press("BtnOK", &editor), "배송차량를 선택해주십시오.");
        test::choose(editor, "baesongcar_cd", "1호차");
        EXPECT_EQ(press("BtnOK", &editor), "관할센터를 선택해주십시오.");
        EXPECT_EQ(formOf(editor).choices("erp_controlcenter_idx").last().text, "김포물류센터");
        test::choose(editor, "erp_controlcenter_idx", "김포물류센터");
        EXPECT_EQ(press("BtnOK", &editor), "");
    });
}

TEST_F(Stores, AStoreAndHeadOfficeKeepEachOthersChanges)
{
    const char* both = R"(
        select concat_ws(' ', tel_no, erp_baesongcourse_idx, reg_gubun, us_code, shop_close_date, yeosin_enabled, bankbook_code)
        from directory.ecm_store_info join directory.erp_user on us_idx = reg_employee join directory.edm_store_erp on erp_store_idx = store_idx
        left join edm_store_erp_extend using (store_idx) where store_nm = '강남점')";
    test::asMaker(
        "update directory.ecm_store_info set shop_close_date = '2030-01-01' where store_nm = '강남점'; "
        "update directory.edm_store_erp set yeosin_enabled = null");
    open(ShowStoreInfoManagerForm);
    lineOf("STORE_NM", "강남점");
    inEditor(Tool::Save, [&](QWidget& editor) {
        test::choose(editor, "erp_baesongcourse_idx", "월수금배송");
        for (const char* day : {"shop_open_date", "shop_close_date"})
            test::type(editor, day, "");
        test::asMaker(
            "update directory.ecm_store_info set tel_no = '02-1-2' where store_nm = '강남점'; "
            "insert into edm_store_erp_extend (store_idx, bankbook_code) values ('I24010200001', '002')");
        test::click(editor, "BtnOK");
    });
    EXPECT_EQ(ask(both), "02-1-2 002 F HEAD -- 002");

    // What head office has left unfinished doesn't stop the store.
    test::asMaker("update directory.ecm_store_info set super_employee_idx = null; "
                  "update directory.edm_store_erp set erp_zone_idx = null, erp_sanggun_idx = null, "
                  "erp_controlcenter_idx = null, baesongcar_cd = null, yeosin_enabled = null");
    become("STORE1");
    open(ShowStoreInfoManagerForm);
    EXPECT_EQ(column("STORE_NM"), "강남점");
    inEditor(Tool::Save, [&](QWidget& editor) {
        EXPECT_FALSE(test::find(editor, "chulgodanga_type")->isEnabled());
        EXPECT_TRUE(test::find<QLineEdit>(editor, "biz_no1")->isReadOnly());
        test::type(editor, "tel_no3", "9");
        // Whatever the form holds of them, head office's settings aren't the store's to write.
        formOf(editor).setValue("yeosin_enabled", "Y");
        formOf(editor).setValue("bankbook_code", "001");
        test::asMaker("update directory.edm_store_erp set erp_baesongcourse_idx = '003'");
        EXPECT_EQ(press("BtnOK", &editor), "");
    });
    EXPECT_EQ(ask(both), "02-1-9 003 S STORE1 -- 002");
    EXPECT_EQ(ask("select count(yeosin_enabled) from directory.edm_store_erp"), "0");
}

TEST_F(Stores, AMasterEditsTheStoreOfAMemberInItsOwnSchema)
{
    test::giveMemberOwnSchema(login.database);
    become("GROUP");
    open(ShowStoreInfoManagerForm);
    test::choose(*screen, "OptionFranchise", "아름드리푸드");
    EXPECT_EQ(column("STORE_NM"), "대구동성로점|부산서면점");
    inEditor(Tool::Save, [&](QWidget& editor) {
        test::type(editor, "store_nm", "대구 '%\\점");
        formOf(editor).setValue("bankbook_code", "002");
        EXPECT_EQ(press("BtnOK", &editor), "");
    });
    test::type(*screen, "OptionStore", "'%\\\n");
    EXPECT_EQ(column("STORE_NM"), "대구 '%\\점");
    EXPECT_EQ(login.database.owner()->value(
                  "select bankbook_code from member.edm_store_erp_extend where store_idx = 'I24010200011'"),
              "002");
    inEditor(Tool::Save, [](QWidget& editor) { EXPECT_EQ(formOf(editor).value("bankbook_code"), "002"); });

    become("MEMBER1");
    open(ShowStoreInfoManagerForm);
    inEditor(Tool::Save, [](QWidget& editor) { EXPECT_FALSE(test::find(editor, "BtnOK")->isEnabled()); });
    become("STORE9"); // of that member
    open(ShowStoreInfoManagerForm);
    inEditor(Tool::Save, [](QWidget& editor) { EXPECT_TRUE(test::find(editor, "BtnOK")->isEnabled()); });
}

TEST_F(Stores, VirtualAccountsAreThoseOfAKnownIssuerAndBank)
{
    test::asMaker(R"(
        delete from erp_vbank; delete from edm_vbank;
        insert into edm_vbank (franchise_idx, franchise_or_brand, brand_idx, vbank_use_yn)
        values ('F11062000001', 'F', 'F11062000001', 'Y'), ('F11062000001', 'B', 'B24010200001', 'N'),
               ('F24010200002', 'F', 'F24010200002', 'Y'), ('F11062000001', 'C', '001', 'Y');
        insert into ecm_controlcenter (franchise_idx, center_code, center_name) values ('FX', '001', '남의 센터');
        insert into erp_vbank (vbank_idx, vb_virtual_account, vb_account_holder, franchise_idx, store_idx, vb_etc1, vb_bank_code, vb_use_yn)
        select n, n, 'holder', directory.franchise_of_store(store), store, issuer, bank, used
        from (values ('1', 'I24010200001', null, '04', 'N'), ('2', 'I24010200001', 'B24010200001', '04', 'Y'),
                     ('3', 'I24010200001', null, '04', 'Y'), ('4', 'I24010200001', '001', '04', 'Y'),
                     ('5', 'I24010200001', null, '999', 'Y'), ('6', 'I24010200009', null, '04', 'Y')) a (n, store, issuer, bank, used))");
    open(ShowStoreInfoManagerForm);
    test::clickCell(*screen, first, lineOf("STORE_NM", "강남점"), "STORE_NM");
    EXPECT_EQ(column("VB_VIRTUAL_ACCOUNT", second), "3|2|4|1");
    EXPECT_EQ(test::captioned(*screen, second, 2).section('|', 4),
              "구분 센터|발급자 용인물류센터|서비스 사용");
    EXPECT_EQ(test::captioned(*screen, second, 0).section('|', 2),
              "예금주 holder|계좌번호 3|구분 본사|발급자 본사|서비스 사용");
    EXPECT_EQ(test::captioned(*screen, second, 1).section('|', 4),
              "구분 브랜드|발급자 누리봄밥상|서비스 중지");
    become("GROUP");
    open(ShowStoreInfoManagerForm);
    test::clickCell(*screen, first, lineOf("STORE_NM", "대전둔산점"), "STORE_NM");
    EXPECT_EQ(column("VB_VIRTUAL_ACCOUNT", second), "6");
}

TEST_F(Stores, LimitedUsersMeetOnlyTheirOwn)
{
    const struct {
        void (*show)();
        const char *grid = first, *field = "STORE_NM";
    } windows[]{{ShowStoreInfoManagerForm},
                {ShowStoreUserListForm},
                {ShowStorePIMasterManagerForm},
                {ShowStoreSupervisorForm},
                {ShowStoreLoanForm},
                {ShowStoreBaljuControlForm},
                {ShowErpStoreExtForm},
                {ShowStoreErpEasySetupForm, second},
                {ShowGoodsScheduleForm, second},
                {ShowStoreGroupManagerForm, second, "MEMBER_NM"}};
    become("HEADSTORE");
    for (const auto& window : windows) {
        open(window.show);
        EXPECT_EQ(test::gridOf(*screen).lineCount() > 0, window.show != ShowStoreBaljuControlForm);
        command(Tool::Refresh);
        if (window.show == ShowStoreGroupManagerForm) lineOf("GROUP_NAME", "서울 매장");
        SCOPED_TRACE(screen->objectName().toStdString());
        const QStringList stores = test::column(*screen, window.grid, window.field);
        EXPECT_FALSE(stores.isEmpty());
        for (const QString& store : stores)
            EXPECT_TRUE(QStringList({"강남역점", "분당점", "홍대점"}).contains(store)) << store.toStdString();
    }
}

TEST_F(Stores, NoStoreMovesIntoARegionThatIsGone)
{
    tenant().exec(
        "insert into ecm_zone (franchise_idx, zone_type, zone_name) values ('F11062000001', '1', '제주')");
    open(ShowStoreInfoManagerForm);
    inEditor(Tool::Save, [&](QWidget& editor) {
        test::choose(editor, "erp_zone_idx", "제주");
        tenant().exec("delete from ecm_zone where zone_name = '제주'");
        EXPECT_EQ(press("BtnOK", &editor), "지역을 선택해주십시오.");
        tenant().exec("insert into ecm_zone (franchise_idx, zone_type, zone_name) values ('F11062000001', "
                      "'1', '강원')");
        EXPECT_EQ(press("BtnOK", &editor), "지역을 선택해주십시오.");
    });
}

TEST_F(Stores, RegionsInUseStay)
{
    tenant().exec("insert into ecm_zone (franchise_idx, zone_type, zone_code, zone_name) values ('FX', '1', "
                  "'004', '남의 것')");
    const test::Neighbour neighbour(login.database);
    open(ShowControlCenterForm);
    command(Tool::Refresh);
    EXPECT_EQ(test::captioned(*screen, first, 0), "지역코드 001|지역명칭 서울|매장개수 4");
    EXPECT_EQ(test::captioned(*screen, second, 0), "상권코드 001|상권명칭 오피스가|매장개수 2");
    test::type(*screen, "EditName", "Jeju");
    EXPECT_EQ(press("BtnSave"), "데이터 저장에 성공하였습니다.");
    EXPECT_EQ(test::gridOf(*screen).currentRow()->text("zone_name"), "Jeju");
    test::type(*screen, "EditName1", "JEJU");
    EXPECT_EQ(press("BtnSave1"), "사용중인 명칭이 있습니다.");
    messages.answers = {0};
    EXPECT_FALSE(screen->close()) << "a typed name is work";
    said();
    EXPECT_EQ(press("BtnSave"), "지역을 입력하세요.");
    lineOf("ZONE_NAME", "대학가", second);
    EXPECT_EQ(press("BtnDelete1"), "상권을 사용하는 매장이 있으므로 삭제할 수 없습니다.");

    lineOf("ZONE_NAME", "Jeju");
    test::asMaker(
        "update directory.edm_store_erp set erp_zone_idx = '004' "
        "where erp_store_idx in ('I24010200001', 'I24010200009')"); // one of them another franchise's
    EXPECT_TRUE(press("BtnDelete").startsWith("데이터 삭제에 실패하였습니다."));
    EXPECT_EQ(test::cell(*screen, first, lineOf("ZONE_NAME", "Jeju"), "CNT"), "1");
    test::asMaker("update directory.edm_store_erp set erp_zone_idx = '001'");
    command(Tool::Refresh);
    EXPECT_EQ(press("BtnDelete"), "데이터 삭제에 성공하였습니다.");
    EXPECT_EQ(column("ZONE_NAME"), "서울|경기|인천");
    test::type(*screen, "EditName1", "공단");
    EXPECT_EQ(press("BtnSave1"), "데이터 저장에 성공하였습니다.");
    EXPECT_EQ(column("ZONE_NAME", second), "오피스가|대학가|주택가|역세권|공단");

    // A group has the regions of its master, and keeps them.
    for (const auto& [user, mayAdd] : {std::pair("GROUP", true), {"MEMBER1", false}}) {
        become(user);
        open(ShowControlCenterForm);
        command(Tool::Refresh);
        EXPECT_EQ(test::find(*screen, "BtnSave")->isEnabled(), mayAdd) << user;
        EXPECT_FALSE(test::find(*screen, "BtnDelete")->isEnabled()) << user;
    }
}

TEST_F(Stores, WindowsOfACourseMustNotOverlap)
{
    tenant().exec("insert into ecm_baesongcourse (franchise_idx, baesongcourse_code, baesongcourse_name) "
                  "values ('FX', '009', '새 코스')");
    open(ShowShopDeliveryCourceForm);
    EXPECT_FALSE(screen->findChild<QWidget*>(second)) << "for maintenance alone";
    const auto enter = [&](const QStringList& days) { // "<weekday><window>"
        test::click(*screen, "BtnNew");
        test::type(*screen, "baesongcourse_name", "새 코스");
        for (const QString& day : days) {
            const QByteArray suffix = '_' + day.left(2).toLatin1();
            formOf(*screen).setValue("delivers" + suffix, "Y");
            int place = 0;
            for (const char* part : {"start_day", "start_hour", "end_day", "end_hour"})
                formOf(*screen).setValue(part + suffix, day.mid(place += 2, 2));
        }
        return press("BtnSave");
    };
    const std::pair<QStringList, QString> cases[]{
        {{}, "배송일은 최소 하나는 선택되어 있어야 합니다."},
        {{"0203100310"}, "월요일 설정시간이 동일합니다. 확인해주십시오."},
        {{"0107220110", "0201090112", "0307230100"},
         "월요일 중첩된 시간이 존재합니다1.|화요일 중첩된 시간이 존재합니다2."},
        {{"0101050110", "0207000106"}, "월요일 중첩된 시간이 존재합니다3."},
        {{"0107220100", "0201000112"}, "데이터 저장에 성공하였습니다."},
        {{"0301000112"}, "동일한 배송코스명이 있습니다."},
    };
    for (const auto& [days, message] : cases)
        EXPECT_EQ(enter(days), message);
    test::type(*screen, "EdName", "새 코\n");
    EXPECT_EQ(column("WINDOW_TEXT"),
              "토요일 오후 10시 ~ 일요일 오전 12시 |일요일 오전 12시  ~ 일요일 오후 12시 ");
    EXPECT_EQ(column("BAESONGCOURSE_CODE"), "004|");
}

TEST_F(Stores, ACourseSavedByTwoIsOneSetOfDays)
{
    tenant().exec("insert into ecm_baesongcourse (franchise_idx, baesongcourse_code, baesongcourse_day, "
                  "baesongcourse_use_yn) values ('F11062000001', '009', '01', 'N')");
    tenant().exec("insert into ecm_baesongcourse (franchise_idx, baesongcourse_code, baesongcourse_day, "
                  "baesongcourse_time) values ('FX', '002', '05', '01000200')");
    const test::Neighbour neighbour(login.database);
    open(ShowShopDeliveryCourceForm);
    command(Tool::Refresh);
    EXPECT_EQ(column("BAESONGCOURSE_CODE"), "001|||||||002|||003");
    EXPECT_EQ(test::captioned(*screen, first, 0), "순번 1|배송CODE 001|배송코스명 매일배송|배송요일 "
                                                  "일요일|주문시간 금요일 오후 3시 ~ 토요일 오후 3시");
    test::clickCell(*screen, first, lineOf("BAESONGCOURSE_CODE", "002"), "BAESONGCOURSE_CODE");
    test::picture(*screen, "course");
    test::click(*screen, "delivers_04");
    const test::Rival rival(login.database, R"(
        select lock_owner('F11062000001');
        delete from ecm_baesongcourse where franchise_idx = 'F11062000001' and baesongcourse_code = '002';
        insert into ecm_baesongcourse (franchise_idx, baesongcourse_code, baesongcourse_day, baesongcourse_time)
        values ('F11062000001', '002', '07', '01000200'))");
    EXPECT_EQ(press("BtnSave"), "데이터 수정에 성공하였습니다.");
    const char* days =
        "select string_agg(baesongcourse_day || baesongcourse_time, ' ' order by baesongcourse_day) "
        "from ecm_baesongcourse where franchise_idx = 'F11062000001' and baesongcourse_code = '002'";
    EXPECT_EQ(ask(days), "0205150115 0603150515");

    test::clickCell(*screen, first, lineOf("BAESONGCOURSE_CODE", "002"), "BAESONGCOURSE_CODE");
    test::type(*screen, "baesongcourse_name", "월금");
    test::asMaker("update ecm_baesongcourse set baesongcourse_time = '05160116' "
                  "where franchise_idx = 'F11062000001' and baesongcourse_day = '02'");
    EXPECT_EQ(press("BtnSave"), "데이터 수정에 성공하였습니다.");
    EXPECT_EQ(ask(days), "0205160116 0603150515");
    EXPECT_EQ(ask("select count(*) from ecm_baesongcourse where franchise_idx = 'F11062000001' and "
                  "baesongcourse_code <> '002'"),
              "9");
}

TEST_F(Stores, WhatAMemberMadeOfACourseOutlastsTheMastersSave)
{
    const auto save = [&](const char* user, const std::function<void()>& change) {
        become(user);
        open(ShowShopDeliveryCourceForm);
        command(Tool::Refresh);
        test::clickCell(*screen, first, 0, "BAESONGCOURSE_CODE");
        change();
        EXPECT_EQ(press("BtnSave"), "데이터 수정에 성공하였습니다.");
    };
    const auto addDay = [&](const QByteArray& day, const QString& hour) {
        test::click(*screen, "delivers_" + day);
        for (const auto& [part, value] : {std::pair("start_day_", QString("05")),
                                          {"end_day_", "05"},
                                          {"start_hour_", hour},
                                          {"end_hour_", "1" + hour.right(1)}})
            formOf(*screen).setValue(part + day, value);
    };
    const char* course = R"(
        select string_agg(concat_ws(' ', baesongcourse_name, baesongcourse_day, baesongcourse_time), '|' order by baesongcourse_day)
        from ecm_baesongcourse where franchise_idx = 'F24010200002')";
    save("MEMBER1", [&] {
        test::type(*screen, "baesongcourse_name", "우리");
        formOf(*screen).setValue("end_hour_02", "09");
        test::click(*screen, "delivers_06");
        addDay("07", "01");
    });
    save("GROUP", [&] {
        test::click(*screen, "delivers_04");
        formOf(*screen).setValue("end_day_06", "04");
        addDay("01", "02");
    });
    EXPECT_EQ(ask(course), "우리 01 05020512|우리 02 05150109|우리 07 05010511");
    save("GROUP", [&] { test::type(*screen, "baesongcourse_name", "모두"); });
    EXPECT_EQ(ask(course), "모두 01 05020512|모두 02 05150109|모두 07 05010511");
}

TEST_F(Stores, CoursesOfOneChainBelongToCenters)
{
    test::giveFranchiseKey(login.database, "F18031900001");
    open(ShowShopDeliveryCourceForm);
    test::choose(*screen, "OptionCenter", "김포물류센터");
    EXPECT_EQ(column("BAESONGCOURSE_CODE"), "");
    test::click(*screen, "BtnNew");
    test::type(*screen, "baesongcourse_name", "매일배송");
    test::click(*screen, "delivers_02");
    test::choose(*screen, "end_day_02", "월요일");
    EXPECT_EQ(press("BtnSave"), "데이터 저장에 성공하였습니다.");
    EXPECT_EQ(column("BAESONGCOURSE_CODE"), "004");

    tenant().exec("insert into ecm_baesongcourse (franchise_idx, baesongcourse_code, baesongcourse_name, "
                  "center_code, baesongcourse_day) values (:franchise, '004', '용인의 것', '001', '03'), "
                  "(:franchise, '004', '용인의 것', '001', '07')");
    test::clickCell(*screen, first, 0, "BAESONGCOURSE_CODE");
    test::type(*screen, "baesongcourse_name", "매주배송");
    test::click(*screen, "delivers_03");
    test::choose(*screen, "start_day_03", "화요일");
    test::choose(*screen, "end_day_03", "수요일");
    EXPECT_EQ(press("BtnSave"), "데이터 수정에 성공하였습니다.");
    const char* days =
        "select string_agg(concat_ws(' ', center_code, baesongcourse_name, baesongcourse_day), '|' order by "
        "center_code, baesongcourse_day) from ecm_baesongcourse where baesongcourse_code = '004'";
    EXPECT_EQ(ask(days), "001 용인의 것 03|001 용인의 것 07|002 매주배송 02|002 매주배송 03");
    test::clickCell(*screen, first, 0, "BAESONGCOURSE_CODE");
    test::click(*screen, "delivers_02");
    EXPECT_EQ(press("BtnSave"), "데이터 수정에 성공하였습니다.");
    EXPECT_EQ(ask(days), "001 용인의 것 03|001 용인의 것 07|002 매주배송 03");

    test::clickCell(*screen, first, 0, "BAESONGCOURSE_CODE");
    test::choose(*screen, "OptionCenter", "본사");
    EXPECT_FALSE(column("BAESONGCOURSE_CODE").contains("004"));
    test::click(*screen, "BtnNew");
    test::type(*screen, "baesongcourse_name", "새 코스");
    test::choose(*screen, "OptionCenter", "용인물류센터");
    EXPECT_EQ(press("BtnSave"), "신규등록 버튼을 클릭하세요.") << "it would be saved to another centre";

    open(ShowStoreInfoManagerForm);
    inEditor(Tool::Save, [](QWidget& editor) {
        EXPECT_EQ(formOf(editor).choices("erp_baesongcourse_idx").size(), 4)
            << "without those of the centres";
    });
}

TEST_F(Stores, MaintenanceMarksTheCoursesOfACenter)
{
    const QTemporaryDir folder;
    TIniInfo& settings = TDM::instance().IniInfo;
    const QString path = std::exchange(settings.FilePath, folder.path() + '/');
    settings.WriteString("OPTION", "MODE", "debug");
    test::giveFranchiseKey(login.database, "F18031900001");
    tenant().exec("update ecm_baesongcourse set center_code = '002' where baesongcourse_code = '002'");
    open(ShowShopDeliveryCourceForm);
    test::choose(*screen, "OptionCenter", "김포물류센터");
    press("BtnDayFlags");
    for (const char* mark : {"선택", "", "선택"}) {
        test::doubleClick(*screen, second, 0, "BAESONGCOURSE_NAME");
        test::doubleClick(*screen, second, 0, "USE_YN");
        EXPECT_EQ(column("BAESONGCOURSE_CODE", second) + column("USE_YN", second), QString("002") + mark);
    }
    test::choose(*screen, "OptionCenter", "본사");
    press("BtnDayFlags");
    EXPECT_EQ(column("USE_YN", second), "|선택|") << "a course each";
    settings.FilePath = path;
}

TEST_F(Stores, MarksTurnInTheirColumnOnly)
{
    const std::tuple<void (*)(), const char*, QString, QString> windows[]{
        {ShowStoreLoanForm, "STORE_LOAN_USE", "제한",
         "브랜드명 누리봄밥상|매장명 강남점|대표자 장서빈|개/폐점 개점|등록일 |수정일 |제한여부 제한"},
        {ShowStoreBaljuControlForm, "IPGO_CHECK", "제한", "매장명 강남점|미입고 제한 제한"}};
    for (const auto& [show, field, mark, shown] : windows) {
        open(show);
        command(Tool::Refresh);
        const QStringList stores = test::column(*screen, first, "STORE_NM");
        EXPECT_TRUE(std::ranges::is_sorted(stores)) << stores.join(' ').toStdString();
        const int line = lineOf("STORE_NM", "강남점");
        test::doubleClick(*screen, first, line, "STORE_NM");
        for (const QString& now : {mark, QString(), mark}) {
            test::doubleClick(*screen, first, line, field);
            EXPECT_EQ(test::cell(*screen, first, line, field), now);
        }
        EXPECT_EQ(test::cell(*screen, first, lineOf("STORE_NM", "분당점"), field), "") << "never marked";
        EXPECT_EQ(test::captioned(*screen, first, line).remove(QRegularExpression("20[0-9: -]{17}")), shown);
    }
    EXPECT_EQ(said(), "");
}

TEST_F(Stores, TheGoodsLockReachesTheTillsOrIsNotSet)
{
    const char* tills = "select string_agg(note || send_yn, ' ') from ss_etc_option "
                        "where title = 'PIMASTERLOCK' and store_idx = 'I24010200001'";
    tenant().exec("delete from ss_etc_option where title = 'PIMASTERLOCK'");
    open(ShowStorePIMasterManagerForm);
    const int line = lineOf("STORE_NM", "강남점");
    test::doubleClick(*screen, first, line, "STORE_NM");
    test::doubleClick(*screen, first, line, "OPTION00"); // which it has
    EXPECT_EQ(ask(tills) + test::cell(*screen, first, line, "OPTION00"), "선택");
    for (const char* option : {"OPTION02", "OPTION01"}) {
        test::doubleClick(*screen, first, line, option);
        EXPECT_EQ(ask(tills) + test::cell(*screen, first, line, option), QString(option).right(1) + "N선택");
    }

    test::asMaker("alter table ss_etc_option add check (note <> '2') not valid");
    test::doubleClick(*screen, first, line, "OPTION02");
    EXPECT_EQ(said(), "작업에 실패하였습니다.");
    test::choose(*screen, "OptionValue", "금액변경불가");
    EXPECT_EQ(column("STORE_NM"), "강남점");
    EXPECT_EQ(test::captioned(*screen, first, 0), "브랜드명 누리봄밥상|매장명 강남점|개/폐점 개점|ERP 사용 "
                                                  "사용|선택사항 금액변경불가|2. 금액변경불가 선택");
}

TEST_F(Stores, AreFoundByTheirCenterAndTheirUseOfTheProgram)
{
    test::asMaker("update directory.edm_store_erp set erp_use = 'N' where erp_store_idx = 'I24010200001'; "
                  "update directory.edm_store_erp set erp_controlcenter_idx = '002' where erp_store_idx = "
                  "'I24010200003'");
    for (const auto show : {ShowStorePIMasterManagerForm, ShowStoreSupervisorForm}) {
        open(show);
        EXPECT_FALSE(column("STORE_NM").contains("강남점"));
        test::choose(*screen, "OptionERP", "미사용");
        EXPECT_EQ(column("STORE_NM"), "강남점");
        test::choose(*screen, "OptionERP", "전체");
        EXPECT_EQ(column("STORE_NM"), "강남역점|강남점|분당점|수원시청점");
        test::choose(*screen, "OptionERP", "사용");
        test::choose(*screen, "OptionCenter", "김포물류센터");
        EXPECT_EQ(column("STORE_NM"), "분당점");
    }
}

TEST_F(Stores, OneMainSupervisorWhoeverChoosesAtOnce)
{
    const char* state = R"(
        select concat((select string_agg(us_name, ',') from erp_store_supervisor join directory.erp_user on us_idx = user_idx
                       where store_idx = 'I24010200001' and is_supervisor = 1), '/',
                      (select string_agg(note, '/' order by title) from ss_etc_option
                       where store_idx = 'I24010200001' and title in ('FRANEMPNM', 'FRANTELNO'))))";
    test::asMaker(
        "update directory.erp_user set us_cellphone = '010-7', us_telno = '02' where us_name = '최민준'");
    open(ShowStoreSupervisorForm);
    EXPECT_TRUE(screen->tools().testFlag(Tool::Excel));
    const int store = lineOf("STORE_NM", "강남점"), user = lineOf("US_NAME", "최민준", second);
    EXPECT_EQ(column("US_NAME", second), "강태호|김하늘|박서연|신예준|이도윤|정유진|조은우|최민준");
    const char* elsewhere =
        "select string_agg(concat(store_idx, user_idx, select_yn, is_supervisor), ' ' order by ss_idx) "
        "from erp_store_supervisor where store_idx <> 'I24010200001'";
    const QString before = ask(elsewhere);
    {
        const test::Rival rival(login.database, R"(
            select lock_owner('F11062000001');
            update erp_store_supervisor set is_supervisor = 1 - is_supervisor where store_idx = 'I24010200001')");
        test::doubleClick(*screen, second, user, "IS_SUPERVISOR");
    }
    EXPECT_EQ(ask(state), "최민준/최민준/010-7");
    EXPECT_EQ(test::cell(*screen, first, store, "SUPERVISOR_NAME"),
              ""); // until the user looks after the store
    test::doubleClick(*screen, second, user, "SELECT_YN");
    EXPECT_EQ(test::captioned(*screen, first, store),
              "브랜드명 누리봄밥상|매장명 강남점|슈퍼바이져 최민준|개/폐점 개점|ERP 사용 사용");
    test::doubleClick(*screen, second, user, "IS_SUPERVISOR");
    test::doubleClick(*screen, second, user, "US_NAME"); // no mark
    EXPECT_EQ(ask(state) + said(), "/");
    test::doubleClick(*screen, second, user, "VIRTUALBANK_SMS");
    EXPECT_EQ(test::captioned(*screen, second, user),
              "사용자명 최민준|근무상태 근무|매장선택 선택|가상계좌 SMS 선택");
    EXPECT_EQ(ask(elsewhere), before);
}

TEST_F(Stores, SettingsGoToTheTickedStoresOrTheCurrentOne)
{
    tenant().script(R"(
        insert into ecm_baesongcourse (franchise_idx, baesongcourse_code, baesongcourse_name) values ('FX', '001', '가까운 코스');
        update erp_config_setup set data_01 = 'GRID_TYPE' where option_name = 'BALJU_FORM_TYPE_STORE')");
    open(ShowStoreErpEasySetupForm);
    EXPECT_EQ(column("BAESONGCOURSE_CODE"), "001|002|003");
    EXPECT_EQ(test::captioned(*screen, second, 0),
              "브랜드명 누리봄밥상|매장명 강남역점|대표자 박수희|개/폐점 개점|배송코스 매일배송");
    lineOf("BAESONGCOURSE_CODE", "003");
    test::choose(*screen, "OptionStoreUse", "폐점"); // looking for stores keeps the course
    EXPECT_EQ(column("STORE_NM", second), "일산점");
    test::choose(*screen, "OptionStoreUse", "개점");
    grid::Model& stores = test::gridOf(*screen, second).model();
    for (const int line : {0, 2})
        stores.setData(stores.index(line, 0), Qt::Checked, Qt::CheckStateRole);
    messages.answers = {0};
    press("BtnApply");
    EXPECT_FALSE(column("BAESONGCOURSE_NAME", second).contains("화요 특별배송"));
    EXPECT_EQ(press("BtnApply"),
              "선택하신 매장을 화요 특별배송 으로 적용하시겠습니까?|2 건이 적용되었습니다.");
    EXPECT_TRUE(test::gridOf(*screen, second).hasFocus()); // Enter changes no other store
    EXPECT_TRUE(press("BtnApply").endsWith("|1 건이 적용되었습니다.")) << "the ticks served once";
    EXPECT_EQ(column("BAESONGCOURSE_NAME", second), "화요 특별배송|매일배송|화요 특별배송|월수금배송");
    test::choose(*screen, "OptionBaesongCourse", "월수금배송");
    EXPECT_EQ(column("STORE_NM", second), "수원시청점");

    test::asMaker("update directory.ecm_store_info set delete_yn = 'Y' where store_nm = '분당점'");
    open(ShowErpStoreExtForm);
    EXPECT_FALSE(column("STORE_NM").contains("분당점"));
    EXPECT_EQ(test::captioned(*screen, first, 0),
              "매장코드 I24010200002|브랜드명 누리봄밥상|매장명 강남역점|발주타입 목록방식|설정 기본");
    lineOf("STORE_NM", "강남역점");
    messages.answers = {0};
    test::click(*screen, "BtnGridType");
    EXPECT_EQ(column("BFTS_DEFAULT").count("지정"), 0);
    test::click(*screen, "BtnGridType");
    EXPECT_EQ(column("BFTS_DEFAULT").count("지정"), 1);
    grid::Model& marked = test::gridOf(*screen).model();
    marked.setData(marked.index(1, 0), Qt::Checked, Qt::CheckStateRole);
    test::click(*screen, "BtnGridType");
    test::click(*screen, "BtnDefault"); // the current one again
    EXPECT_TRUE(column("BFTS_DEFAULT").startsWith("기본|지정|기본"));

    become("STORE1");
    open(ShowErpStoreExtForm);
    EXPECT_EQ(press("BtnDefault"), "선택하신 매장은 1건 입니다.\n기본방식으로 설정하시겠습니까?");
    test::click(*screen, "BtnGridType");
    EXPECT_EQ(column("FORM_TYPE") + column("BFTS_DEFAULT"), "목록방식지정");
    EXPECT_EQ(GetBaljuFormType(), BaljuForm::Grid);
    test::click(*screen, "BtnPosType");
    EXPECT_EQ(column("FORM_TYPE") + column("BFTS_DEFAULT"), "포스방식지정");
    test::click(*screen, "BtnDefault");
    EXPECT_EQ(column("FORM_TYPE") + column("BFTS_DEFAULT"), "목록방식기본");
    test::click(*screen, "BtnGridType");
    EXPECT_EQ(column("FORM_TYPE") + column("BFTS_DEFAULT"), "목록방식지정");
    test::click(*screen, "BtnDefault");
    tenant().exec("update erp_config_setup set data_01 = null where option_name = 'BALJU_FORM_TYPE_STORE'");
    command(Tool::Refresh);
    EXPECT_EQ(column("FORM_TYPE") + column("BFTS_DEFAULT"), "포스방식기본")
        << "the franchise has chosen none";
}
