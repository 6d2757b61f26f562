#include "windows.h"

namespace {

class Consignors : public Company {
  protected:
    // A new one is filled in, but not saved. Another franchise's has the ID Wasp.
    void enter(const QString& id)
    {
        tenant().exec("insert into ecm_consignor (franchise_idx, cons_code, cons_id) values ('F24010200002', "
                      "'009', 'Wasp')");
        open(ShowDistributionConsignorForm);
        command(Tool::Refresh);
        test::click(*screen, "bsSkinButton2");
        for (const auto& [box, text] : {std::pair("cons_name", QString("꿀벌농장")),
                                        {"cons_id", id},
                                        {"cons_pw", "Honey"},
                                        {"cons_empnm", "나담당"}})
            test::type(*screen, box, text);
    }
    QString save() { return press("bsSkinButton3"); }
};

class Suppliers : public Company {
  protected:
    // Others use the next codes: a stopped supplier, and those of another franchise.
    Suppliers()
    {
        tenant().exec("insert into ecm_purchasecompany (franchise_idx, purchase_code, purchase_use_yn) "
                      "values ('F11062000001', '150', 'N'), ('F24010200002', '170', 'N'), ('F24010200002', "
                      "'151', 'N')");
        open(ShowShopPurchaseForm);
        test::choose(*screen, "OptionUseYn", "전체");
        command(Tool::Refresh);
    }
    // 100% 식품 has the code 151 and is ordered from on Mondays and Fridays.
    void enter()
    {
        test::click(*screen, "BtnPurchaseNew");
        test::type(*screen, "purchase_name", "100% 식품");
        test::type(*screen, "purchase_pw", "pw");
        test::click(*screen, "purchase_order_day2");
        test::click(*screen, "purchase_order_day6");
    }
    void load(const char* code) { test::clickCell(*screen, first, goTo(code), "PURCHASE_CODE"); }
    QString save() { return press("BtnPurchaseSave"); }
};

using Vehicles = Company;
using PartnersOfGroups = Company;

} // namespace

TEST_F(Consignors, NeedANameALoginAndAContact)
{
    enter("bee");
    test::type(*screen, "cons_pw", "");
    EXPECT_EQ(save(), "패스워드를 입력하세요.");
    test::type(*screen, "cons_pw", "Honey");
    expectRequired(*screen, "bsSkinButton3",
                   {{"cons_name", "위탁처명을 입력하세요."},
                    {"cons_id", "사용자아이디를 입력하세요."},
                    {"cons_empnm", "담당자를 입력하세요."}});
}

TEST_F(Consignors, HaveANameAndAnIdOfTheirOwn)
{
    enter("store1");
    EXPECT_EQ(save(), "사용자 아이디가 존재하여 사용할 수 없습니다.");
    EXPECT_EQ(ask("select count(*) from ecm_consignor where cons_name = '꿀벌농장'"), "0");
    test::type(*screen, "cons_id", "wasp");
    EXPECT_EQ(save(), "동일한 ID가 있습니다.");
    test::type(*screen, "cons_id", "bee");
    test::type(
        *screen, "cons_name",
        ask("select cons_name from ecm_consignor where franchise_idx = :franchise and cons_code = '001'"));
    EXPECT_EQ(save(), "동일한 위탁업체명이 있습니다.");
}

TEST_F(Consignors, LogInWithTheirId)
{
    enter("bee");
    test::type(*screen, "pur_cd", "77");
    test::type(*screen, "cons_commission", "9");
    EXPECT_EQ(test::captioned(*screen), "코드 003|*위탁업체명 꿀벌농장|*아이디 bee|*패스워드 Honey|개인/법인 "
                                        "법인/2|*담당자 나담당|위탁업체코드 77|수수료율 9|사용여부 사용/2");
    EXPECT_EQ(save(), "데이터 저장에 성공하였습니다.");
    test::type(*screen, "EdName", "꿀벌\n");
    EXPECT_EQ(column("CONS_CODE"), "003");
    EXPECT_EQ(ask("select cons_commission || pur_cd || us_cls0 from ecm_consignor "
                  "join directory.erp_user on us_code = cons_id where cons_name = '꿀벌농장'"),
              "977CONS");
    EXPECT_EQ(login.database.owner()->value("select concat(us_fran_or_store, ' ', us_store_idx, refusal) "
                                            "from directory.log_in('Bee', 'honey')"),
              "4 003");
}

TEST_F(Consignors, KeepWhateverIsTyped)
{
    open(ShowDistributionConsignorForm);
    command(Tool::Refresh);
    EXPECT_EQ(column("CONS_CODE"), "001|002");
    expectKept("bsSkinButton3", "CONS_CODE", "001");
}

TEST_F(Suppliers, HaveTheirCodeAsId)
{
    enter();
    test::picture(*screen, "supplier");
    int number = 0;
    for (const char* box :
         {"purchase_ceo_nm", "purchase_biz_no", "purchase_corporate_no", "purchase_business_type",
          "purchase_business_condition", "purchase_empnm", "purchase_emp_telno", "purchase_business_telno",
          "purchase_business_fax", "purchase_email", "purchase_bigo", "purchase_addrdetail", "purchase_bank",
          "purchase_bankno"})
        test::type(*screen, box, QString::number(++number));
    for (const auto& [box, choice] : {std::pair("purchase_direct_order", "미사용"),
                                      {"purchase_store_caltype", "미사용"},
                                      {"purchase_tax_type", "비과세"}})
        test::choose(*screen, box, choice);
    EXPECT_EQ(test::captioned(*screen),
              "코드 151|*매입처명 100% 식품|*아이디 151|*패스워드 pw|대표자 1|사업자번호 2|주민/법인번호 "
              "3|개인/법인 법인/2|업종 4|업태 5|담당자 6|담당자연락처 7|전화번호 8|FAX번호 9|E-MAIL 10|비고 "
              "11|상세주소 12|은행 13|계좌번호 14|직발주여부 미사용/2|일반발주여부 사용/2|사용여부 "
              "사용/2|과세/비과세 비과세/3|물류정산여부 사용/2|매장정산여부 미사용/2");
    EXPECT_EQ(save(), "데이터 저장에 성공하였습니다.");
    EXPECT_EQ(
        ask("select concat_ws(' ', purchase_code, purchase_id, purchase_order_day, purchase_tax_type, "
            "directory.is_hash(purchase_pw)) from ecm_purchasecompany where purchase_name = '100% 식품'"),
        "151 151 0100010 2 t");
    EXPECT_EQ(test::captioned(*screen, first, goTo("151")).section('|', 0, -2),
              "순번 8|코드 151|매입처명 100% 식품|대표자 1|사업자번호 2|주민/법인번호 3|개인/법인 법인|업종 "
              "4|업태 5|담당자 6|담당자연락처 7|전화번호 8|FAX번호 9|E-MAIL 10|비고 11|상세주소 12|은행 "
              "13|계좌번호 14|발주일자 월 금 |직발주여부 미사용|일반발주여부 사용|사용여부 사용|과세/비과세 "
              "비과세|물류정산여부 사용|매장정산여부 미사용");
}

TEST_F(Suppliers, NeedANameAnIdOfTheirOwnAndAPassword)
{
    enter();
    expectRequired(*screen, "BtnPurchaseSave",
                   {{"purchase_name", "거래처명을 입력하세요."},
                    {"purchase_id", "ID를 입력해 주세요."},
                    {"purchase_pw", "패스워드를 입력하세요."}});
    test::type(*screen, "purchase_id", "buy1001");
    EXPECT_EQ(save(), "동일한 ID가 있습니다.");
}

TEST_F(Suppliers, AreFoundByUseAndName)
{
    test::type(*screen, "EdName", "축산\n");
    EXPECT_EQ(column("PURCHASE_NAME"), "한아름축산");
    test::type(*screen, "EdName", "\n");
    test::choose(*screen, "OptionUseYn", "미사용");
    command(Tool::Refresh);
    EXPECT_EQ(column("PURCHASE_CODE") + column("PURCHASE_TAX_TYPE"), "150") << "without a tax kind";
}

TEST_F(Suppliers, KeepWhateverIsTyped)
{
    expectKept("BtnPurchaseSave", "PURCHASE_CODE", "002");
}

TEST_F(Suppliers, AreOrderedFromEveryDayUnlessDaysAreChosen)
{
    tenant().exec("update ecm_purchasecompany set purchase_order_day = null where purchase_code = '001'");
    command(Tool::Refresh);
    EXPECT_EQ(test::cell(*screen, first, 0, "ORDER_DAY_TEXT"), "일 월 화 수 목 금 토");
    load("001");
    EXPECT_EQ(formOf(*screen).value("purchase_order_day"), "1111111");
    enter();
    EXPECT_EQ(save(), "데이터 저장에 성공하였습니다.");
    load("151");
    EXPECT_EQ(formOf(*screen).value("purchase_order_day"), "0100010");
    test::type(*screen, "EdName", "%\n");
    EXPECT_EQ(column("ORDER_DAY_TEXT"), "월 금 ");
}

TEST_F(Suppliers, OrderDaysOfAColleagueStay)
{
    enter();
    save();
    load("151");
    test::click(*screen, "purchase_order_day3");
    EXPECT_EQ(save(), "데이터 수정에 성공하였습니다.");
    EXPECT_EQ(test::cell(*screen, first, goTo("151"), "ORDER_DAY_TEXT"), "월 화 금 ");
    load("151");
    tenant().exec(
        "update ecm_purchasecompany set purchase_order_day = '1100010' where purchase_code = '151'");
    test::click(*screen, "purchase_order_day3");
    EXPECT_EQ(save(), "데이터 수정에 실패하였습니다.\n이미 변경되었거나 삭제된 자료입니다.");
}

TEST_F(Vehicles, HaveANameOfTheirOwnInTheFranchise)
{
    tenant().exec("insert into ecm_baesongcar (franchise_idx, baesongcar_code, baesongcar_name, upd_dt) "
                  "values ('F24010200002', '003', '우리 차', 'then')");
    open(ShowShopDeliveryCarForm);
    test::click(*screen, "BtnNew");
    test::type(*screen, "baesongcar_name", "2호차");
    EXPECT_EQ(press("BtnSave"), "동일한 배송차량명이 있습니다.");
    test::type(*screen, "baesongcar_gisa", "기사");
    test::type(*screen, "baesongcar_gisa_tel", "010");
    EXPECT_EQ(test::captioned(*screen),
              "배송차량CODE 006|*배송차량명 2호차|사용여부 사용/2|배송기사 기사|전화번호 010");
    expectRequired(*screen, "BtnSave", {{"baesongcar_name", "배송차량명을 입력하세요."}});
    test::type(*screen, "baesongcar_name", "우리 차"); // of another franchise
    EXPECT_EQ(press("BtnSave"), "데이터 저장에 성공하였습니다.");
    EXPECT_EQ(test::captioned(*screen, first, 5),
              "순번 6|배송차량CODE 006|배송차량명 우리 차|사용여부 사용|배송기사 기사|전화번호 010");
    test::type(*screen, "EdName", "우리\n");
    EXPECT_EQ(column("BAESONGCAR_CODE"), "006");
    test::type(*screen, "EdName", "\n");
    expectKept("BtnSave", "BAESONGCAR_CODE", "006");
    EXPECT_EQ(column("BAESONGCAR_CODE"), "001|002|003|004|005|006");
}

TEST_F(PartnersOfGroups, MembersChangeOnlyWhatIsTheirOwn)
{
    tenant().exec("insert into ecm_baesongcar (franchise_idx, baesongcar_code, baesongcar_name, upd_dt) "
                  "values ('F24010200002', '003', '우리 차', 'then')");
    become("MEMBER1");
    open(ShowShopDeliveryCarForm);
    command(Tool::Refresh);
    for (const auto& [code, message] : {std::pair("101", "통합 코드는 수정할 수 없습니다."),
                                        std::pair("003", "데이터 수정에 성공하였습니다.")}) {
        test::clickCell(*screen, first, goTo(code), "BAESONGCAR_CODE");
        test::type(*screen, "baesongcar_gisa", "새기사");
        EXPECT_EQ(press("BtnSave"), message);
    }
    EXPECT_EQ(ask("select string_agg(baesongcar_code || upd_dt, '') from ecm_baesongcar where "
                  "baesongcar_gisa = '새기사'"),
              "003then");
    open(ShowShopPurchaseForm);
    command(Tool::Refresh);
    test::clickCell(*screen, first, goTo("101"), "PURCHASE_CODE");
    test::type(*screen, "purchase_bankno", "1");
    EXPECT_EQ(press("BtnPurchaseSave"), "통합 코드는 수정할 수 없습니다.");
}

TEST_F(PartnersOfGroups, CodesOfAGroupBeginAt101)
{
    become("GROUP");
    const std::tuple<void (*)(), const char*, QString> codes[]{
        {ShowShopDeliveryCarForm, "BtnNew", "배송차량CODE 103"},
        {ShowShopPurchaseForm, "BtnPurchaseNew", "코드 103"},
        {ShowShopDeliveryCourceForm, "BtnNew", "배송코스CODE 102"}};
    for (const auto& [show, button, code] : codes) {
        open(show);
        test::click(*screen, button);
        EXPECT_EQ(test::captioned(*screen).section('|', 0, 0), code);
    }
}
