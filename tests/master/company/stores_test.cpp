#include "common/lookups.h"
#include "ordering/orders/entry/U_StoreBaljuRegister.h"
#include "support/chain.h"
#include "windows.h"

#include <QComboBox>
#include <QTextEdit>

using Stores = Company;

namespace {

// The list stands on 강남점, whose text fields hold their own names. Beside its choices there are others: of
// another franchise, and out of use.
class StoreRecords : public Company {
  protected:
    StoreRecords()
    {
        tenant().script(R"(
        insert into edm_store_erp2 (store_idx, contract_date, transfer_date) values ('I24010200001', '2021-03-04', '2022-05-06');
        insert into ecm_baesongcourse (franchise_idx, baesongcourse_code, baesongcourse_name) values ('FX', '001', '가까운 코스');
        insert into ecm_zone (franchise_idx, zone_type, zone_name, zone_use_yn) values ('F11062000001', '1', '옛 지역', 'N');
        insert into ecm_baesongcourse (franchise_idx, baesongcourse_code, baesongcourse_day, baesongcourse_name, baesongcourse_use_yn)
        values ('F11062000001', '009', '01', '옛 코스', 'N'))");
        neighbour_.emplace();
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
        goTo("강남점");
    }

  private:
    std::optional<test::Neighbour> neighbour_;
};

// What head office and the store itself write of 강남점, and who was the last.
QString bothSides()
{
    return ask(R"(
        select concat_ws(' ', tel_no, erp_baesongcourse_idx, reg_gubun, us_code, shop_close_date, yeosin_enabled, bankbook_code)
        from directory.ecm_store_info join directory.erp_user on us_idx = reg_employee join directory.edm_store_erp on erp_store_idx = store_idx
        left join edm_store_erp_extend using (store_idx) where store_nm = '강남점')");
}

} // namespace

TEST_F(StoreRecords, ReadTheSameInTheListBesideItAndInTheEditor)
{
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
    EXPECT_EQ(test::find<QTextEdit>(*screen, "StoreDetail")->toPlainText().simplified(),
              "개/폐업 개점 주문여부 가능 관할센터 용인물류센터 주소 addr addr_detail 휴대번호 010-7-8 "
              "연동코드 2401020001 배송코스 매일배송");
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
    });
}

TEST_F(StoreRecords, AreFoundByCourseCenterAreaUseAndCode)
{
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
}

TEST_F(StoreRecords, AreOfferedWhatIsInUse)
{
    inEditor(Tool::Save, [](QWidget& editor) {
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
    });
}

TEST_F(StoreRecords, NeedTheirRegionSupervisorAndDelivery)
{
    inEditor(Tool::Save, [&](QWidget& editor) {
        expectRequired(editor, "BtnOK",
                       {{"erp_zone_idx", "지역을 선택해주십시오."},
                        {"erp_sanggun_idx", "상권을 선택해주십시오."},
                        {"super_employee_idx", "담당자를 선택해주십시오."},
                        {"erp_baesongcourse_idx", "배송코스를 선택해주십시오."},
                        {"baesongcar_cd", "배송차량를 선택해주십시오."},
                        {"erp_controlcenter_idx", "관할센터를 선택해주십시오."}});
    });
}

TEST_F(StoreRecords, TakeOneOfTheAccountsOfHeadOffice)
{
    const char* accounts = "select string_agg(store_idx || bankbook_code, ' ' order by store_idx) "
                           "from edm_store_erp_extend where store_idx <> 'I24010200001'";
    const QString others = ask(accounts);
    inEditor(Tool::Save, [&](QWidget& editor) {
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
        EXPECT_EQ(press("BtnOK", &editor), "");
    });
    EXPECT_EQ(ask("select bankbook_code from edm_store_erp_extend where store_idx = 'I24010200001'"), "002");
    EXPECT_EQ(ask(accounts), others);
}

TEST_F(StoreRecords, KeepWhateverIsTypedButTheirCodeAndBrand)
{
    inEditor(Tool::Save, [&](QWidget& editor) {
        test::type(editor, "biz_no2", "77");
        formOf(editor).setValue("shop_close_date", "2031-05-06");
        EXPECT_TRUE(press("BtnOK", &editor).startsWith("이미 출고한 발주의 세금계산서"));
    });
    EXPECT_EQ(test::gridOf(*screen).currentRow()->text("biz_no"), "9997700101");
    EXPECT_EQ(ask("select shop_close_date from directory.ecm_store_info where store_idx = 'I24010200001'"),
              "2031-05-06");
    test::choose(*screen, "OptionStoreUse", "전체");
    goTo("강남점");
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
        goTo("강남점");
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

TEST_F(Stores, OneChainKeepsContractDates)
{
    test::giveFranchiseKey("F12022400001");
    tenant().exec(
        "insert into edm_store_erp2 (store_idx, contract_date) values ('I24010200003', '1999-01-02')");
    open(ShowStoreInfoManagerForm);
    goTo("강남점");
    inEditor(Tool::Save, [&](QWidget& editor) {
        formOf(editor).setValue("contract_date", "2021-03-04");
        EXPECT_EQ(press("BtnOK", &editor), "");
    });
    tenant().exec("update edm_store_erp2 set transfer_date = '2022-05-06', store_area_size = '77'");
    command(Tool::Refresh);
    EXPECT_EQ(test::captioned(*screen, first, goTo("강남점")).section('|', -4, -3),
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
}

TEST_F(Stores, OneChainNamesItsPrices)
{
    test::giveFranchiseKey("F17061500001");
    open(ShowStoreInfoManagerForm);
    inEditor(Tool::Save, [](QWidget& editor) {
        QStringList prices;
        for (const Choice& price : formOf(editor).choices("chulgodanga_type"))
            prices += price.code + ' ' + price.text;
        EXPECT_EQ(prices.join('|'),
                  "1 출고(가맹)|2 출고(직영)|3 출고단가3|4 출고단가4|5 출고단가5|6 출고(증정)|7 "
                  "출고(가맹할인)|8 출고(직영할인)");
    });
}

TEST_F(Stores, LeaveNoOrdersBehindUnasked)
{
    open(ShowStoreInfoManagerForm);
    goTo("강남점");
    inEditor(Tool::Save, [&](QWidget& editor) {
        const auto isAsked = [&] {
            messages.answers = {2};
            return press("BtnOK", &editor).startsWith("출고되지 않은 발주가 있는 매장입니다.");
        };
        test::choose(editor, "store_use", "폐점");
        EXPECT_TRUE(isAsked());
        test::choose(editor, "store_use", "개점");
        test::choose(editor, "erp_controlcenter_idx", "김포물류센터");
        EXPECT_TRUE(isAsked());
        tenant().exec("update erp_store_balju set jeonpyo_state = 'C'");
        EXPECT_EQ(press("BtnOK", &editor), "");
    });
}

TEST_F(Stores, TakeOnTheirPapersWithANewOwnerOnlyWhenToldSo)
{
    open(ShowStoreInfoManagerForm);
    goTo("강남점");
    inEditor(Tool::Save, [&](QWidget& editor) {
        formOf(editor).setValue("biz_no", "1234567890");
        messages.answers = {2};
        EXPECT_TRUE(press("BtnOK", &editor).startsWith("이미 출고한 발주의 세금계산서"));
        tenant().exec("update erp_store_balju set chulgo_date = chulgo_date - 70");
        EXPECT_EQ(press("BtnOK", &editor), "") << "billed long ago";
    });
}

TEST_F(Stores, GetNothingForFreeUnasked)
{
    test::asMaker("update ecm_jaje_master set release_price3 = 0 where jaje_name = '무'");
    open(ShowStoreInfoManagerForm);
    goTo("강남점");
    inEditor(Tool::Save, [&](QWidget& editor) {
        test::choose(editor, "chulgodanga_type", "출고단가3");
        messages.answers = {2};
        EXPECT_TRUE(press("BtnOK", &editor).startsWith("선택한 출고단가가 등록되지 않은"));
        test::choose(editor, "chulgodanga_type", "출고단가4");
        EXPECT_EQ(press("BtnOK", &editor), "");
    });
    tenant().exec("insert into ecm_jaje_store (franchise_idx, store_idx, jaje_code) select franchise_idx, "
                  "'I24010200001', jaje_code from ecm_jaje_master where jaje_name = '무'");
    inEditor(Tool::Save, [&](QWidget& editor) {
        test::choose(editor, "chulgodanga_type", "출고단가3");
        EXPECT_EQ(press("BtnOK", &editor), "") << "it isn't offered that";
    });
}

TEST_F(Stores, ACarThatWasSoldIsReplaced)
{
    test::asMaker("update directory.edm_store_erp set baesongcar_cd = 'sold'");
    open(ShowStoreInfoManagerForm);
    inEditor(Tool::Save, [&](QWidget& editor) {
        EXPECT_EQ(press("BtnOK", &editor), "배송차량를 선택해주십시오.");
        test::choose(editor, "baesongcar_cd", "1호차");
        EXPECT_EQ(press("BtnOK", &editor), "");
    });
}

TEST_F(Stores, OneChainReplacesCentersOutOfUse)
{
    tenant().script("update ecm_controlcenter set center_use_yn = 'N' where center_code = '001'; "
                    "delete from erp_store_balju");
    open(ShowStoreInfoManagerForm);
    inEditor(Tool::Save, [](QWidget& editor) {
        EXPECT_TRUE(formOf(editor).chosen("erp_controlcenter_idx")) << "no longer in use, but offered";
    });
    test::giveFranchiseKey("F18112000001");
    open(ShowStoreInfoManagerForm);
    inEditor(Tool::Save, [&](QWidget& editor) {
        EXPECT_EQ(press("BtnOK", &editor), "관할센터를 선택해주십시오.");
        EXPECT_EQ(formOf(editor).choices("erp_controlcenter_idx").last().text, "김포물류센터");
        test::choose(editor, "erp_controlcenter_idx", "김포물류센터");
        EXPECT_EQ(press("BtnOK", &editor), "");
    });
}

TEST_F(Stores, HeadOfficeKeepsWhatTheStoreChanged)
{
    test::asMaker(
        "update directory.ecm_store_info set shop_close_date = '2030-01-01' where store_nm = '강남점'; "
        "update directory.edm_store_erp set yeosin_enabled = null");
    open(ShowStoreInfoManagerForm);
    goTo("강남점");
    inEditor(Tool::Save, [&](QWidget& editor) {
        test::choose(editor, "erp_baesongcourse_idx", "월수금배송");
        for (const char* day : {"shop_open_date", "shop_close_date"})
            test::type(editor, day, "");
        test::asMaker(
            "update directory.ecm_store_info set tel_no = '02-1-2' where store_nm = '강남점'; "
            "insert into edm_store_erp_extend (store_idx, bankbook_code) values ('I24010200001', '002')");
        test::click(editor, "BtnOK");
    });
    EXPECT_EQ(bothSides(), "02-1-2 002 F HEAD -- 002");
}

TEST_F(Stores, AStoreWritesNoneOfHeadOfficesSettings)
{
    test::asMaker(
        "update directory.ecm_store_info set tel_no = '02-1-2', shop_close_date = '--' where store_nm = "
        "'강남점'; "
        "insert into edm_store_erp_extend (store_idx, bankbook_code) values ('I24010200001', '002')");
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
    EXPECT_EQ(bothSides(), "02-1-9 003 S STORE1 -- 002");
    EXPECT_EQ(ask("select count(yeosin_enabled) from directory.edm_store_erp"), "0");
}

TEST_F(Stores, AMasterEditsTheStoreOfAMemberInItsOwnSchema)
{
    login.keepChanges();
    test::giveMemberOwnSchema();
    test::asMaker("delete from member.erp_store_balju; "
                  "insert into member.ecm_controlcenter (franchise_idx, center_code, center_name) "
                  "values ('F24010200003', '005', '대구센터')");
    become("GROUP");
    open(ShowStoreInfoManagerForm);
    test::choose(*screen, "OptionFranchise", "아름드리푸드");
    EXPECT_EQ(column("STORE_NM"), "대구동성로점|부산서면점");
    inEditor(Tool::Save, [&](QWidget& editor) {
        test::type(editor, "store_nm", "대구 '%\\점");
        formOf(editor).setValue("bankbook_code", "002");
        test::choose(editor, "erp_controlcenter_idx", "대구센터"); // its own
        EXPECT_EQ(press("BtnOK", &editor), "");
    });
    EXPECT_EQ(test::cell(*screen, first, 0, "CENTER_NAME"), "대구센터");
    test::type(*screen, "OptionStore", "'%\\\n");
    EXPECT_EQ(column("STORE_NM"), "대구 '%\\점");
    EXPECT_EQ(login.database.owner()->value(
                  "select bankbook_code from member.edm_store_erp_extend where store_idx = 'I24010200011'"),
              "002");
    inEditor(Tool::Save, [](QWidget& editor) { EXPECT_EQ(formOf(editor).value("bankbook_code"), "002"); });
}

TEST_F(Stores, TheHeadOfficeOfAMemberOnlyReadsThem)
{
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
    test::clickCell(*screen, first, goTo("강남점"), "STORE_NM");
    EXPECT_EQ(column("VB_VIRTUAL_ACCOUNT", second), "3|2|4|1");
    EXPECT_EQ(test::captioned(*screen, second, 2).section('|', 4),
              "구분 센터|발급자 용인물류센터|서비스 사용");
    EXPECT_EQ(test::captioned(*screen, second, 0).section('|', 2),
              "예금주 holder|계좌번호 3|구분 본사|발급자 본사|서비스 사용");
    EXPECT_EQ(test::captioned(*screen, second, 1).section('|', 4),
              "구분 브랜드|발급자 누리봄밥상|서비스 중지");
    become("GROUP");
    open(ShowStoreInfoManagerForm);
    test::clickCell(*screen, first, goTo("대전둔산점"), "STORE_NM");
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
        if (window.show == ShowStoreGroupManagerForm) goTo("서울 매장");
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
