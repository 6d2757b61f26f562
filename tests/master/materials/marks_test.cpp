#include "fixture.h"
#include "screen/forms/form.h"
#include "support/chain.h"

using MaterialMarks = Materials;

static Form& formOf(QWidget& dialog)
{
    return *dialog.findChild<Form*>();
}

// What is turned off and on again, with rows beside it of the same material and of the same partner.
TEST_F(MaterialMarks, AMarkIsTurnedAlone)
{
    tenant().script(R"(
        insert into ecm_jaje_purchase values ('F11062000001', '10001', '001', null, null, 'Y');
        insert into ecm_jaje_center (franchise_idx, center_code, jaje_code, center_use_yn)
        values ('F11062000001', '001', '10006', 'N');
        insert into ecm_jaje_baesongcourse (franchise_idx, baesongcourse_code, jaje_code, baesongcourse_type)
        values ('F11062000001', '001', '10009', 'Y'), ('F11062000001', '002', '10010', 'Y');
        insert into ecm_jaje_store (franchise_idx, store_idx, jaje_code, chulgo_type)
        values ('F11062000001', 'I24010200003', '10010', 'Y');
        insert into pi_master_consignor
        select franchise_idx, 'B24010200002', prod_cd, cons_code from pi_master_consignor where cons_code = '001')");
    const test::Neighbour neighbour;
    const struct {
        void (*show)();
        const char* table;
        const char *leaders, *leader, *leaderField;
        const char *grid, *name, *mark;
    } windows[]{
        {ShowPurchMngForMaterialForm, "ecm_jaje_purchase", second, "돼지 앞다리살", "JAJE_NAME", first,
         "한아름축산", "PURCHASE_USE_TEXT"},
        {ShowCenterMngForMaterialForm, "ecm_jaje_center", second, "보리굴비", "JAJE_NAME", first,
         "김포물류센터", "CENTER_USE_YN_TEXT"},
        {ShowBaesongForJajeForm, "ecm_jaje_baesongcourse", first, "002", "BAESONGCOURSE_CODE", second,
         "쌈채소 모둠", "BAESONGCOURSE_TYPE_TXT"},
        {ShowMaterialMngForStoreForm, "ecm_jaje_store", first, "분당점", "STORE_NM", second, "차돌박이",
         "CHULGO_TYPE_TEXT"},
        {ShowGoodsMngForConsignorForm, "pi_master_consignor", first, "001", "CONS_CODE", second, "햅쌀 4kg",
         "ASSIGNED"},
        {ShowJajeCostMngForm, "ecm_jaje_master_ext", first, "돼지 앞다리살", "JAJE_NAME", first,
         "돼지 앞다리살", "MNSG_CODE_USE_TXT"},
    };
    for (const auto& [window, table, leaders, leader, leaderField, grid, name, mark] : windows) {
        open(window);
        if (window == ShowGoodsMngForConsignorForm) test::choose(*screen, "OptionBrand", "누리봄밥상");
        test::clickCell(*screen, leaders, lineOf(leader, leaders), leaderField);
        const int line = lineOf(name, grid);
        const QStringList marks = test::column(*screen, grid, mark);
        const auto rows = [table] { return ask(QByteArray("select count(*) from ") + table).toInt(); };
        const int before = rows();
        test::doubleClick(*screen, grid, line, mark);
        EXPECT_EQ(rows(), before - 1) << table;
        EXPECT_NE(test::column(*screen, grid, mark), marks) << table;
        test::doubleClick(*screen, grid, line, mark);
        EXPECT_EQ(rows(), before) << table;
        EXPECT_EQ(test::column(*screen, grid, mark), marks) << table;
    }
}

TEST_F(MaterialMarks, WithheldFromTickedStoresTheyAreNotOffered)
{
    const test::Neighbour neighbour;
    tenant().exec(
        "update erp_store_balju set jeonpyo_state = 'Y', chulgo_date = current_date where balju_idx = "
        "(select min(balju_idx) from erp_store_balju join erp_store_balju_list using (balju_idx) "
        "where store_idx = 'I24010200001' and jaje_code = '10001')");
    open(ShowMaterialMngForJajeForm);
    EXPECT_EQ(press("BtnWithhold"), "취소할 자재를 선택해주십시오.");
    tick(second, pork);
    tick(second, "무");
    press("BtnOpen");
    EXPECT_EQ(press("BtnWithhold"), "취소할 매장을 선택해주십시오.");
    tick(first, "강남점");
    const QString question = press("BtnWithhold");
    EXPECT_TRUE(question.startsWith("출고 취소을 진행하시겠습니까?"));
    EXPECT_TRUE(question.endsWith("취소되지 않습니다.")) << "what was ordered is shipped";
    EXPECT_EQ(offered("강남점", pork) + offered("강남점", "무"), "");
    EXPECT_NE(offered("강남역점", pork), "");
    tick(second, "무");
    press("BtnOpen");
    tick(first, "강남점");
    press("BtnRelease");
    EXPECT_NE(offered("강남점", "무"), "");
}

TEST_F(MaterialMarks, WithheldInOneWindowShowsInTheOther)
{
    test::addNeighbour();
    tenant().exec("insert into ecm_jaje_store values ('F11062000001', 'I24010200001', '10001', 'Y')");
    open(ShowMaterialMngForJajeForm);
    press("BtnOpen");
    for (const auto& [material, mark] : {std::pair(pork, ""), {QString("차돌박이"), "출고"}}) {
        test::clickCell(*screen, second, lineOf(material, second), "JAJE_NAME");
        EXPECT_EQ(test::cell(*screen, first, lineOf("강남점"), "CHULGO_TYPE_TEXT"), mark);
    }

    open(ShowMaterialMngForStoreForm);
    test::clickCell(*screen, first, lineOf("강남점"), "STORE_NM");
    EXPECT_EQ(test::cell(*screen, second, lineOf(pork, second), "CHULGO_TYPE_TEXT"), "");
}

TEST_F(MaterialMarks, StoresAreFoundByWhetherTheyMayOrder)
{
    test::asMaker(
        "update directory.edm_store_erp set erp_order_enable_yn = 'N' where erp_store_idx = 'I24010200002'");
    open(ShowMaterialMngForJajeForm);
    test::choose(*screen, "OptionOrderEnable", "불가능");
    press("BtnOpen");
    EXPECT_EQ(test::column(*screen, first, "STORE_NM"), QStringList("강남역점"));

    open(ShowMaterialMngForStoreForm);
    test::choose(*screen, "OptionOrderEnable", "불가능");
    EXPECT_EQ(test::column(*screen, first, "STORE_NM"), QStringList("강남역점"));
}

TEST_F(MaterialMarks, ASupplierIsLinkedOnce)
{
    const test::Neighbour neighbour;
    const char* links =
        "select count(*) from ecm_jaje_purchase where jaje_code = '10001' and purchase_code = '006'";
    tenant().exec("insert into ecm_jaje_purchase values ('F11062000001', '10001', '005', null, null, 'N'), "
                  "('F11062000001', '10002', '006', null, null, 'N'), "
                  "('F11062000001', '10003', '006', null, null, 'N')"); // stopped
    open(ShowPurchMngForMaterialForm);
    test::clickCell(*screen, second, lineOf(pork, second), "JAJE_NAME");
    EXPECT_EQ(test::cell(*screen, first, lineOf("005"), "PURCHASE_USE_TEXT"), "");
    const int line = lineOf("006");
    {
        const test::Rival rival(login.database, R"(select lock_owner('F11062000001');
            insert into ecm_jaje_purchase values ('F11062000001', '10001', '006', null, null, 'Y'))");
        test::doubleClick(*screen, first, line);
    }
    EXPECT_TRUE(said().contains("이미 변경"));
    EXPECT_EQ(ask(links), "1");
}

TEST_F(MaterialMarks, AllMeansTheListedMaterialsOfASupplier)
{
    const test::Neighbour neighbour;
    tenant().exec("insert into ecm_jaje_purchase values ('F11062000001', '10002', '006', null, null, 'N'), "
                  "('F11062000001', '10003', '006', null, null, 'N'), ('F11062000001', '10001', '006', null, "
                  "null, 'Y')");
    const char* links = "select jaje_code, purchase_use_yn from ecm_jaje_purchase where purchase_code = "
                        "'006' and franchise_idx = 'F11062000001' and jaje_code < '10010' order by 1";
    open(ShowMaterialMngForPurchForm);
    const QString supplier = ask("select purchase_name from ecm_purchasecompany where franchise_idx = "
                                 ":franchise and purchase_code = '006'");
    test::clickCell(*screen, first, lineOf(supplier), "PURCHASE_NAME");
    test::type(*screen, "OptionJajeNM", "돼지\n");
    EXPECT_EQ(test::column(*screen, second, "PURCHASE_USE_TEXT"), (QStringList{"", "선택"}));
    press("BtnAllSelect");
    EXPECT_EQ(test::column(*screen, second, "PURCHASE_USE_TEXT"), (QStringList{"선택", "선택"}));
    press("BtnAllUnselect");
    EXPECT_EQ(test::column(*screen, second, "PURCHASE_USE_TEXT"), (QStringList{"", ""}));
    EXPECT_EQ(ask(links), "10003,N") << "which isn't listed";
}

TEST_F(MaterialMarks, ACenterIsTakenOffAndPutBack)
{
    tenant().exec("insert into ecm_jaje_center (franchise_idx, center_code, jaje_code, center_use_yn) "
                  "values ('F11062000001', '002', '10001', 'Y')");
    const test::Neighbour neighbour;
    open(ShowCenterMngForMaterialForm);
    test::clickCell(*screen, second, lineOf(pork, second), "JAJE_NAME");
    for (const char* marks : {",선택", "선택,선택"}) {
        test::doubleClick(*screen, first, 0);
        EXPECT_EQ(test::column(*screen, first, "CENTER_USE_YN_TEXT").first(2).join(','), marks);
    }
    tenant().exec("update ecm_jaje_master set jaje_name = '앞다리' where franchise_idx = 'F11062000001' "
                  "and jaje_code = '10001'");
    command(Tool::Refresh);
    EXPECT_TRUE(test::column(*screen, second, "JAJE_NAME").contains("앞다리"));
}

TEST_F(MaterialMarks, BlockedOnACourseItIsNotOfferedThere)
{
    tenant().exec("insert into ecm_jaje_baesongcourse values ('F11062000001', '002', '10001', 'N')");
    const test::Neighbour neighbour;
    open(ShowBaesongForJajeForm);
    EXPECT_EQ(press("BtnBlock"), "자재가 존재하지 않습니다.");
    test::doubleClick(*screen, first, lineOf("002"));
    tick(second, pork);
    tick(second, "쌈채소 모둠"); // blocked already
    EXPECT_TRUE(press("BtnBlock").endsWith("|2 건이 적용되었습니다."));
    EXPECT_EQ(offered("분당점", pork), "");
    EXPECT_NE(offered("강남점", pork), "");
    test::doubleClick(*screen, second, lineOf(pork, second), "JAJE_NAME");
    EXPECT_EQ(offered("분당점", pork), "");
    test::doubleClick(*screen, second, lineOf(pork, second), "BAESONGCOURSE_TYPE_TXT");
    EXPECT_NE(offered("분당점", pork), "");
    test::doubleClick(*screen, second, lineOf(pork, second), "BAESONGCOURSE_TYPE_TXT");
    tick(second, pork);
    press("BtnUnblock");
    EXPECT_NE(offered("분당점", pork), "");
    tenant().exec(
        "insert into ecm_jaje_baesongcourse values ('F11062000001', '002', '10001', 'Y')"); // a colleague
    command(Tool::Refresh);
    EXPECT_EQ(test::cell(*screen, second, lineOf(pork, second), "BAESONGCOURSE_TYPE_TXT"), "발주불가");
    test::choose(*screen, "OptionJajePI1", "음료");
    EXPECT_EQ(press("BtnBlock"), "자재가 존재하지 않습니다.") << "those of the other classes are gone";
}

TEST_F(MaterialMarks, GoodsAreListedForConsignorsWithOrWithoutAClass)
{
    tenant().script(
        "delete from pi_master_consignor; update pi_master set prod_l1_cd = null, prod_l2_cd = null, "
        "prod_l3_cd = null where store_idx = 'B24010200001' and prod_nm = '떡갈비'");
    test::nameColumns("pi_master", "bcd_no spec", "prod_nm = '고등어구이'");
    open(ShowGoodsMngForConsignorForm);
    test::choose(*screen, "OptionBrand", "누리봄밥상");
    EXPECT_TRUE(test::column(*screen, second, "PROD_NM").contains("떡갈비")) << "without a class";
    EXPECT_EQ(test::captioned(*screen, second, lineOf("고등어구이", second)),
              "대분류 일품요리|중분류 구이|소분류 생선구이|상품 고등어구이|바코드 bcd_no|규격 spec");
    EXPECT_EQ(test::cell(*screen, first, 0, "CONS_USE_YN"), "사용");
}

TEST_F(MaterialMarks, GoodsStayWithTheFasterConsignor)
{
    tenant().exec("delete from pi_master_consignor");
    open(ShowGoodsMngForConsignorForm);
    test::choose(*screen, "OptionBrand", "누리봄밥상");
    const int all = screen->grid(1).lineCount();
    tenant().exec(
        "insert into pi_master_consignor values ('F11062000001', :brand, :goods, '999')",
        {{"brand", screen->valueOf("brand")}, {"goods", screen->grid(1).model().row(0).text("prod_cd")}});
    test::doubleClick(*screen, second, 0);
    EXPECT_TRUE(said().startsWith("이미 선택된 상태입니다."));
    press("BtnAllSelect");
    EXPECT_EQ(test::column(*screen, second, "ASSIGNED"), QStringList(all - 1, "선택"));
    tenant().exec("update pi_master_consignor set cons_code = '999' where prod_cd = :goods", // a colleague
                  {{"goods", screen->grid(1).model().row(1).text("prod_cd")}});
    tenant().exec("insert into pi_master_consignor select franchise_idx, 'other', prod_cd, cons_code from "
                  "pi_master_consignor where prod_cd = :goods",
                  {{"goods", screen->grid(1).model().row(2).text("prod_cd")}});
    press("BtnAllCancel");
    EXPECT_EQ(tenant().exec("delete from pi_master_consignor where brand_idx = 'other'"), 1)
        << "another brand's goods of that code";
    EXPECT_EQ(ask("select string_agg(cons_code, ',') from pi_master_consignor"), "999,999");
}

TEST_F(MaterialMarks, GoodsGoToNobodyWithoutAConsignor)
{
    tenant().exec("delete from pi_master_consignor"); // goods of one aren't listed for another
    open(ShowGoodsMngForConsignorForm);
    test::choose(*screen, "OptionBrand", "누리봄밥상");
    const int all = screen->grid(1).lineCount();
    tenant().exec("delete from ecm_consignor");
    command(Tool::Refresh);
    EXPECT_EQ(screen->grid(1).lineCount(), all);
    EXPECT_EQ(test::cell(*screen, first, 0, "CONS_USE_YN"), "");
    EXPECT_TRUE(press("BtnAllSelect").startsWith("[거래처관리-위탁업체관리]"));
}

TEST_F(MaterialMarks, AMarkedMaterialGetsTheSentencePrintedOnStatements)
{
    test::asMaker("insert into erp_jaje_master_bill_info (franchise_idx, option_type, print_bill_code) "
                  "values ('FX', 1, '000'), ('F11062000001', 2, '000'); insert into edm_jaje_master_etc "
                  "(franchise_idx, jaje_code, "
                  "print_bill_use, print_bill_code) values ('F11062000001', '10003', 0, 'old')");
    const test::Neighbour neighbour;
    const char* sentence = R"(
        select print_bill_text from edm_jaje_master_etc join erp_jaje_master_bill_info using (franchise_idx, print_bill_code)
        where jaje_code = '10003' and print_bill_use = 1)";
    open(ShowPrintForJajeForm);
    EXPECT_EQ(test::faultsOf(*screen), "");
    const auto marked = test::column(*screen, first, "PRINT_BILL_USE").count("선택");
    EXPECT_GT(marked, 0);
    test::inNextDialog([](QWidget& dialog) {
        formOf(dialog).setValue("print_bill_text", "\n국내산\n");
        test::click(dialog, "BtnOK");
    });
    EXPECT_EQ(press("BtnPrnBaljuSetup"), "저장하시겠습니까?");
    for (const auto& [field, text] :
         {std::pair("JAJE_NAME", ""), {"PRINT_BILL_USE", "국내산"}, {"PRINT_BILL_USE", ""}}) {
        test::doubleClick(*screen, first, lineOf("차돌박이"), field);
        EXPECT_EQ(ask(sentence), text);
    }
    EXPECT_EQ(test::column(*screen, first, "PRINT_BILL_USE").count("선택"), marked);
}

TEST_F(MaterialMarks, ALimitedUserSeesHisStoresAndAStoreNoWindowOfHeadOffice)
{
    become("HEADSTORE"); // who has some of the stores
    open(ShowMaterialMngForJajeForm);
    press("BtnOpen");
    EXPECT_EQ(test::column(*screen, first, "STORE_NM"), (QStringList{"강남역점", "분당점"}));

    become("STORE1");
    for (const auto show :
         {ShowFranchiseMaterialAddForm, ShowFranchiseGoodsGroupForm, ShowDistributionSubCenterForm,
          ShowEcmJajeMasterSubForm, ShowMaterialInfoForProdForm, ShowRecipeForFranchiseForm,
          ShowGoodsMngForConsignorForm, ShowJajeCostMngForm, ShowFranchiseGroupJajeChulgoDangaForm,
          ShowMaterialMngForJajeForm, ShowMaterialMngForStoreForm, ShowPurchMngForMaterialForm,
          ShowMaterialMngForPurchForm, ShowCenterMngForMaterialForm, ShowBaesongForJajeForm,
          ShowBaljuExtendJajeBsForm, ShowLabelForJajeForm, ShowPrintForJajeForm}) {
        show();
        EXPECT_EQ(said(), "권한이 없습니다.");
    }
}

TEST_F(MaterialMarks, AMaterialLeadsOneSubMaterialAndFormsNoChain)
{
    tenant().exec("insert into ecm_jaje_master_sub (ejms_idx, franchise_idx, jaje_code, sub_jaje_code) "
                  "values ('X', 'FX', '10001', '10003')");
    open(ShowEcmJajeMasterSubForm); // 10023 leads 10024
    EXPECT_EQ(test::faultsOf(*screen), "");
    const QString taken = "이미 등록된 자재입니다.(1)";
    const QStringList cases[]{{"10001", "10001", "자재와 하부자재가 동일합니다."},
                              {"10023", "10001", taken},
                              {"10024", "10001", taken},
                              {"10001", "10023", taken},
                              {"10001", "10024", ""}};
    EXPECT_EQ(test::captioned(*screen, first, 0).section('|', 0, -5),
              "자재코드 10023|자재명 사이다 캔|규격 355ml*24|하부 자재코드 10024|하부 자재명 콜라 캔|하부 "
              "규격 355ml*24|사용여부 사용|비고 대체 가능");
    test::inNextDialog([&](QWidget& dialog) {
        EXPECT_EQ(press("BtnOK", &dialog), "자재를 선택해주십시오.");
        formOf(dialog).setValue("jaje_name", "x");
        EXPECT_EQ(press("BtnOK", &dialog), "하부 자재를 선택해주십시오.");
        for (const QStringList& link : cases) {
            for (const char* field : {"jaje_code", "jaje_name"}) {
                formOf(dialog).setValue(field, link[0]);
                formOf(dialog).setValue(QByteArray("sub_") + field, link[1]);
            }
            EXPECT_EQ(press("BtnOK", &dialog), link[2]);
        }
    });
    command(Tool::New);
    test::inNextDialog([this](QWidget& dialog) {
        formOf(dialog).setValue("sub_jaje_code", "10023");
        EXPECT_EQ(press("BtnOK", &dialog), "이미 등록된 자재입니다.(2)");
        test::inNextDialog([](QWidget& picker) {
            test::type(picker, "OptionJajeNM", "돼지 목살\n");
            test::doubleClick(picker, first, 0);
        });
        test::click(dialog, "BtnSubJajeSearch");
        EXPECT_EQ(press("BtnOK", &dialog), "");
    });
    command(Tool::Save);
    EXPECT_EQ(test::cell(*screen, first, lineOf(pork), "SUB_JAJE_NAME"), "돼지 목살");
}
