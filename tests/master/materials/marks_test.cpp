#include "fixture.h"
#include "screen/forms/form.h"
#include "screen/reports/row_editor.h"
#include "support/chain.h"

#include <QComboBox>
#include <QDialog>
#include <QDir>

using MaterialMarks = Materials;

static Form& formOf(QWidget& dialog)
{
    return *dialog.findChild<Form*>();
}

TEST_F(MaterialMarks, WithheldInOneWindowShowsInTheOther)
{
    const test::Neighbour neighbour(login.database);
    open(ShowMaterialMngForJajeForm);
    EXPECT_EQ(press("BtnWithhold"), "취소할 자재를 선택해주십시오.");
    tick(second, pork);
    tick(second, "무");
    press("BtnOpen");
    EXPECT_EQ(press("BtnWithhold"), "취소할 매장을 선택해주십시오.");
    tick(first, "강남점", "STORE_NM");
    EXPECT_EQ(press("BtnWithhold"), "출고 취소을 진행하시겠습니까?");
    EXPECT_EQ(offered("강남점", pork) + offered("강남점", "무"), "");
    EXPECT_NE(offered("강남역점", pork), "");
    for (const auto& [material, mark] : {std::pair(pork, ""), {QString("차돌박이"), "출고"}}) {
        test::clickCell(*screen, second, lineOf(second, material), "JAJE_NAME");
        EXPECT_EQ(test::cell(*screen, first, lineOf(first, "강남점", "STORE_NM"), "CHULGO_TYPE_TEXT"), mark);
    }
    tick(second, "무");
    tick(first, "강남점", "STORE_NM");
    press("BtnRelease");
    EXPECT_NE(offered("강남점", "무"), "");
    test::asMaker(
        "update directory.edm_store_erp set erp_order_enable_yn = 'N' where erp_store_idx = 'I24010200002'");
    test::choose(*screen, "OptionOrderEnable", "불가능");
    press("BtnOpen");
    EXPECT_EQ(test::column(*screen, first, "STORE_NM"), QStringList("강남역점"));

    open(ShowMaterialMngForStoreForm);
    test::clickCell(*screen, first, lineOf(first, "강남점", "STORE_NM"), "STORE_NM");
    EXPECT_EQ(test::cell(*screen, second, lineOf(second, pork), "CHULGO_TYPE_TEXT"), "");
    test::choose(*screen, "OptionOrderEnable", "불가능");
    EXPECT_EQ(test::column(*screen, first, "STORE_NM"), QStringList("강남역점"));

    tenant().exec("update directory.edm_store_erp set erp_order_enable_yn = 'Y'");
    become("HEADSTORE"); // who has some of the stores
    open(ShowMaterialMngForJajeForm);
    press("BtnOpen");
    EXPECT_EQ(QString::number(test::gridOf(*screen, first).lineCount()),
              ask(
                  R"(select count(*) from erp_user_store_mng join directory.ecm_store_info using (store_idx)
                                where us_idx = :user and manager_check = 1 and brand_idx = :brand)",
                  {{"user", GetLoginUserIdx()}, {"brand", screen->valueOf("brand")}}));
}

TEST_F(MaterialMarks, ASupplierIsLinkedOnce)
{
    const test::Neighbour neighbour(login.database);
    const char* links =
        "select count(*) from ecm_jaje_purchase where jaje_code = '10001' and purchase_code = '006'";
    tenant().exec("insert into ecm_jaje_purchase values ('F11062000001', '10001', '005', null, null, 'N'), "
                  "('F11062000001', '10002', '006', null, null, 'N'), "
                  "('F11062000001', '10003', '006', null, null, 'N')"); // stopped
    open(ShowPurchMngForMaterialForm);
    test::clickCell(*screen, second, lineOf(second, pork), "JAJE_NAME");
    EXPECT_EQ(test::cell(*screen, first, lineOf(first, "005", "PURCHASE_CODE"), "PURCHASE_USE_TEXT"), "");
    const int line = lineOf(first, "006", "PURCHASE_CODE");
    const QString supplier = test::cell(*screen, first, line, "PURCHASE_NAME");
    {
        const test::Rival rival(login.database, R"(select lock_owner('F11062000001');
            insert into ecm_jaje_purchase values ('F11062000001', '10001', '006', null, null, 'Y'))");
        test::doubleClick(*screen, first, line);
    }
    EXPECT_TRUE(said().contains("이미 변경"));
    EXPECT_EQ(ask(links), "1");

    open(ShowMaterialMngForPurchForm);
    test::clickCell(*screen, first, lineOf(first, supplier, "PURCHASE_NAME"), "PURCHASE_NAME");
    test::type(*screen, "OptionJajeNM", "돼지\n");
    EXPECT_EQ(test::column(*screen, second, "PURCHASE_USE_TEXT"), (QStringList{"", "선택"}));
    press("BtnAllSelect");
    EXPECT_EQ(test::column(*screen, second, "PURCHASE_USE_TEXT"), (QStringList{"선택", "선택"}));
    EXPECT_EQ(ask(links), "1");
    press("BtnAllUnselect");
    EXPECT_EQ(test::column(*screen, second, "PURCHASE_USE_TEXT"), (QStringList{"", ""}));
    EXPECT_EQ(ask(links), "0");
    EXPECT_EQ(tenant().exec("delete from ecm_jaje_purchase where (jaje_code, purchase_code, purchase_use_yn) "
                            "= ('10003', '006', 'N')"),
              1)
        << "only those listed";
}

TEST_F(MaterialMarks, ACenterIsTakenOffAndPutBack)
{
    tenant().exec("insert into ecm_jaje_center (franchise_idx, center_code, jaje_code, center_use_yn) "
                  "values ('F11062000001', '002', '10001', 'Y')");
    const test::Neighbour neighbour(login.database);
    open(ShowCenterMngForMaterialForm);
    test::clickCell(*screen, second, lineOf(second, pork), "JAJE_NAME");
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
    const test::Neighbour neighbour(login.database);
    open(ShowBaesongForJajeForm);
    EXPECT_EQ(press("BtnBlock"), "자재가 존재하지 않습니다.");
    test::doubleClick(*screen, first, lineOf(first, "002", "BAESONGCOURSE_CODE"));
    tick(second, pork);
    tick(second, "쌈채소 모둠"); // blocked already
    EXPECT_TRUE(press("BtnBlock").endsWith("|2 건이 적용되었습니다."));
    EXPECT_EQ(offered("분당점", pork), "");
    EXPECT_NE(offered("강남점", pork), "");
    test::doubleClick(*screen, second, lineOf(second, pork), "JAJE_NAME");
    EXPECT_EQ(offered("분당점", pork), "");
    test::doubleClick(*screen, second, lineOf(second, pork), "BAESONGCOURSE_TYPE_TXT");
    EXPECT_NE(offered("분당점", pork), "");
    test::doubleClick(*screen, second, lineOf(second, pork), "BAESONGCOURSE_TYPE_TXT");
    tick(second, pork);
    press("BtnUnblock");
    EXPECT_NE(offered("분당점", pork), "");
    tenant().exec(
        "insert into ecm_jaje_baesongcourse values ('F11062000001', '002', '10001', 'Y')"); // a colleague
    command(Tool::Refresh);
    EXPECT_EQ(test::cell(*screen, second, lineOf(second, pork), "BAESONGCOURSE_TYPE_TXT"), "발주불가");
    test::choose(*screen, "OptionJajePI1", "음료");
    EXPECT_EQ(press("BtnBlock"), "자재가 존재하지 않습니다.") << "those of the other classes are gone";
}

TEST_F(MaterialMarks, GoodsStayWithTheFasterConsignor)
{
    tenant().script(
        "delete from pi_master_consignor; update pi_master set prod_l1_cd = null, prod_l2_cd = null, "
        "prod_l3_cd = null where store_idx = 'B24010200001' and prod_nm = '떡갈비'");
    test::nameColumns("pi_master", "bcd_no spec", "prod_nm = '고등어구이'");
    open(ShowGoodsMngForConsignorForm);
    test::choose(*screen, "OptionBrand", "누리봄밥상");
    EXPECT_TRUE(test::column(*screen, second, "PROD_NM").contains("떡갈비")) << "without a class";
    EXPECT_EQ(test::captioned(*screen, second, lineOf(second, "고등어구이", "PROD_NM")),
              "대분류 일품요리|중분류 구이|소분류 생선구이|상품 고등어구이|바코드 bcd_no|규격 spec");
    EXPECT_EQ(test::cell(*screen, first, 0, "CONS_USE_YN"), "사용");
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

    tenant().exec("delete from ecm_consignor");
    command(Tool::Refresh);
    EXPECT_EQ(screen->grid(1).lineCount(), all);
    EXPECT_EQ(test::cell(*screen, first, 0, "CONS_USE_YN"), "");
    EXPECT_TRUE(press("BtnAllSelect").startsWith("[거래처관리-위탁업체관리]"));
}

TEST_F(MaterialMarks, AMasterKeepsTheGroupsOfAMemberInItsSchema)
{
    test::giveMemberOwnSchema(login.database);
    become("GROUP");
    open(ShowStoreJajeGroupForm);
    test::choose(*screen, "OptionFranchise", "아름드리푸드");
    EXPECT_EQ(press("BtnStoreUpdate"), "그룹이 존재하지 않습니다.");
    test::inNextDialog([](QWidget& dialog) {
        test::type(dialog, "EditGroupName", "영남");
        test::click(dialog, "BtnOK");
    });
    EXPECT_EQ(command(Tool::New), "");
    EXPECT_EQ(press("BtnStoreUpdate"), "선택하신 매장을 영남 으로 적용하시겠습니까?|1 건이 적용되었습니다.");
    EXPECT_EQ(test::column(*screen, "GridStore", "SJ_GROUP_NAME"), (QStringList{"영남", ""}));
    test::picture(*screen, "material-groups");
    EXPECT_EQ(command(Tool::Cancel), "자재 설정에서 사용됩니다.");

    test::asMaker("insert into member.erp_storejaje_jaje (franchise_idx, jaje_code, sj_group_code) "
                  "values ('F24010200003', '20002', '009')"); // of another group
    screen->showTabOf(2);
    EXPECT_EQ(test::find<QComboBox>(*screen, "OptionBrandJaje")->currentText(), "아름드리찜닭");
    tick("GridJaje", pork);
    tick("GridJaje", "무");
    press("BtnJajeUpdate");
    tick("GridJaje", "무");
    EXPECT_TRUE(command(Tool::Cancel).endsWith("1 건이 취소되었습니다."));
    EXPECT_EQ(test::cell(*screen, "GridJaje", lineOf("GridJaje", pork), "GROUP_NAME"), "영남");
    EXPECT_EQ(test::column(*screen, "GridJaje", "GROUP_NAME").count("영남"), 1);
    EXPECT_EQ(login.database.owner()->value("select count(*) from member.erp_storejaje_jaje"), "2");
    EXPECT_EQ(test::faultsOf(*screen), "");

    test::asMaker("update ecm_franchise_group set is_use = 'N'");
    screen->showTabOf(2);
    EXPECT_TRUE(press("BtnJajeUpdate").endsWith("작업에 실패하였습니다."));
}

TEST_F(MaterialMarks, AStoreIsOfferedTheMaterialsOfItsGroupAlone)
{
    const test::Neighbour neighbour(login.database);
    const auto offer = [this](const char* store) {
        QStringList names;
        for (const QString& name : {pork, QString("무")})
            if (!offered(store, name).isEmpty()) names += name;
        return names;
    };
    const QStringList both{pork, "무"};
    tenant().exec("delete from erp_storejaje_store");
    EXPECT_EQ(offer("강남점"), both); // the demo chain doesn't order by groups
    test::giveFranchiseKey(login.database, "F15040700001");
    EXPECT_EQ(offer("강남점"), QStringList());

    test::asMaker("insert into erp_storejaje_group (franchise_idx, sj_group_code, sj_group_name) "
                  "values ('F24010200001', '009', '남의 그룹')");
    open(ShowStoreJajeGroupForm);
    EXPECT_EQ(test::column(*screen, "GridGroup", "SJ_GROUP_NAME"), (QStringList{"대형 매장", "소형 매장"}));
    EXPECT_TRUE(test::column(*screen, "GridStore", "STORE_USE").contains("폐점"));
    test::inNextDialog([](QWidget& dialog) {
        test::type(dialog, "EditGroupName", "푸드코트");
        test::click(dialog, "BtnOK");
    });
    command(Tool::New);
    tick("GridStore", "강남점", "STORE_NM");
    press("BtnStoreUpdate");
    EXPECT_EQ(test::captioned(*screen, "GridStore", lineOf("GridStore", "강남점", "STORE_NM")),
              "적용 그룹명 푸드코트|매장명 강남점|브랜드 누리봄밥상|대표자명 장서빈|개/폐점 개점");
    screen->showTabOf(2);
    tick("GridJaje", pork);
    tick("GridJaje", "무");
    EXPECT_EQ(press("BtnJajeUpdate"),
              "선택하신 자재를 푸드코트 으로 적용하시겠습니까?|2 건이 적용되었습니다.");
    EXPECT_EQ(test::column(*screen, "GridJaje", "GROUP_NAME").count("푸드코트"), 2); // the others have more
    test::picture(*screen, "material-group");
    qputenv("DAREVODU_FOLDER", folder.path().toUtf8());
    command(Tool::Excel);
    qunsetenv("DAREVODU_FOLDER");
    EXPECT_EQ(QDir(folder.filePath("Report")).entryList({"매장_자재_그룹관리_자재*"}).size(), 1);
    EXPECT_EQ(offer("강남점"), both);
    EXPECT_EQ(offer("강남역점"), QStringList());
    tick("GridJaje", "무");
    command(Tool::Cancel);
    EXPECT_EQ(offer("강남점"), QStringList(pork));

    open(ShowFranchiseMaterialAddForm);
    test::clickCell(*screen, first, lineOf(first, pork), "JAJE_NAME");
    test::picture(*screen, "material-with-groups");
    editorOf(*screen).form().setValue("groups", "001");
    command(Tool::Save);
    EXPECT_EQ(offer("강남점"), QStringList());

    open(ShowStoreJajeGroupForm);
    test::clickCell(*screen, "GridGroup", lineOf("GridGroup", "대형 매장", "SJ_GROUP_NAME"), "SJ_GROUP_NAME");
    tick("GridStore", "강남점", "STORE_NM");
    press("BtnStoreUpdate");
    EXPECT_EQ(offer("강남점"), both);
    screen->showTabOf(2);
    tick("GridJaje", "무");
    command(Tool::Cancel);
    EXPECT_EQ(offer("강남점"), QStringList(pork));

    test::inNextDialog([](QWidget& dialog) {
        tenant().exec("update erp_storejaje_group set sj_group_note = '50석' where franchise_idx = "
                      "'F15040700001'"); // a colleague
        test::type(dialog, "EditGroupName", "큰 매장");
        test::click(dialog, "BtnOK");
    });
    command(Tool::Save);
    const char* note = "select sj_group_note from erp_storejaje_group where sj_group_name = '큰 매장'";
    EXPECT_EQ(ask(note), "50석");
    test::inNextDialog([](QWidget& dialog) {
        test::type(dialog, "EditGroupNote", "60석");
        test::click(dialog, "BtnOK");
    });
    command(Tool::Save);
    EXPECT_EQ(ask(note), "60석");
}

TEST_F(MaterialMarks, AStoreIsOfferedAMaterialWithinItsOrderWindows)
{
    open(ShowBaljuExtendJajeBsForm);
    test::inNextDialog([this](QWidget& dialog) {
        test::inNextDialog([this](QWidget& picker) {
            test::type(picker, "OptionJajeNM", pork + '\n');
            test::doubleClick(picker, first, 0);
        });
        test::click(dialog, "BtnJajeSearch");
        test::click(dialog, "delivers_0");
        test::click(dialog, "BtnOK");
    });
    EXPECT_EQ(command(Tool::New), "");

    const QDate friday(2024, 3, 1), saturday(2024, 3, 2), sunday(2024, 3, 3);
    const QDateTime tooLate(saturday, {14, 0, 1});
    EXPECT_NE(offered("강남점", pork, tooLate), ""); // head office may always order
    become("STORE1");
    const std::pair<QDateTime, bool> cases[]{{{friday, {18, 59, 59}}, false},
                                             {{friday, {19, 0}}, true},
                                             {{saturday, {14, 0}}, true},
                                             {tooLate, false},
                                             {{sunday, {10, 0}}, false}};
    for (const auto& [when, isOpen] : cases)
        EXPECT_EQ(!offered("강남점", pork, when).isEmpty(), isOpen) << qPrintable(when.toString());

    become("HEAD");
    open(ShowBaljuExtendJajeBsForm);
    test::clickCell(*screen, first, lineOf(first, pork), "JAJE_NAME");
    command(Tool::Delete);
    become("STORE1");
    EXPECT_NE(offered("강남점", pork, tooLate), "");
}

TEST_F(MaterialMarks, ALabelBeginsWithTheSample)
{
    const test::Neighbour neighbour(login.database);
    open(ShowLabelForJajeForm);
    test::inNextDialog([this](QWidget& dialog) {
        test::picture(dialog, "material-label");
        test::type(dialog, "expiration_date", "0");
        EXPECT_EQ(press("BtnOK", &dialog), "유통기간을 확인해주십시오.");
        test::type(dialog, "expiration_date", "3");
        test::type(dialog, "nutrient", "단백질");
        formOf(dialog).setValue("materials", "  쌀");
        EXPECT_EQ(press("BtnOK", &dialog), "");
    });
    test::doubleClick(*screen, first, lineOf(first, pork));
    EXPECT_EQ(ask(
                  R"(select concat_ws(' ', expiration_date, fail_tel, nutrient, keep_condition, materials)
                                from edm_jaje_label where jaje_code = '10001' and franchise_idx = 'F11062000001')"),
              "3 1399 단백질   쌀");
    test::nameColumns("edm_jaje_label", R"(
        materials sales_text banpum keep_condition pack_type fail_tel counseling_tel jaje_note nutrient suger box_text)",
                      "jaje_code = '10001' and franchise_idx = 'F11062000001'");
    command(Tool::Refresh);
    const int line = lineOf(first, pork);
    EXPECT_EQ(test::captioned(*screen, first, line),
              "자재코드 10001|대분류 육류|중분류 돈육|소분류 냉장육|자재명 돼지 앞다리살|규격 "
              "1kg*10|유통기간 3|원재료명 및 함량 materials|성분 box_text|소분/제조 "
              "소분/판매원|소분/제조/판매원 내용 sales_text|반품 및 교환 banpum|보관조건 "
              "keep_condition|포장재질 pack_type|부정불량식품신고 fail_tel|소비자상담실 counseling_tel|보관 "
              "및 취급 시 주의사항 jaje_note|영양성분 nutrient|1회제공량당함량 suger");
    test::inNextDialog([](QWidget& dialog) {
        EXPECT_EQ(
            test::captioned(dialog),
            "자재명 돼지 앞다리살|성분 box_text|유통기간 3|소분/제조구분 소분/판매원/2|소분/제조/판매원내용 "
            "sales_text|반품및교환 banpum|보관조건 keep_condition|포장재질 pack_type|부정불량식품신고 "
            "fail_tel|소비자상담실 counseling_tel|영양성분 nutrient");
        EXPECT_EQ(formOf(dialog).value("materials") + formOf(dialog).value("jaje_note") +
                      formOf(dialog).value("suger"),
                  "materialsjaje_notesuger");
    });
    test::doubleClick(*screen, first, line);
}

TEST_F(MaterialMarks, AMarkedMaterialKnowsItsSentence)
{
    test::asMaker("insert into erp_jaje_master_bill_info (franchise_idx, option_type, print_bill_code) "
                  "values ('FX', 1, '000'), ('F11062000001', 2, '000'); insert into edm_jaje_master_etc "
                  "(franchise_idx, jaje_code, "
                  "print_bill_use, print_bill_code) values ('F11062000001', '10003', 0, 'old')");
    const test::Neighbour neighbour(login.database);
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
        test::doubleClick(*screen, first, lineOf(first, "차돌박이"), field);
        EXPECT_EQ(ask(sentence), text);
    }
    EXPECT_EQ(test::column(*screen, first, "PRINT_BILL_USE").count("선택"), marked);
}

TEST_F(MaterialMarks, AreNotForStores)
{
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

TEST_F(MaterialMarks, LinksFormNoChains)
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
    EXPECT_EQ(test::cell(*screen, first, lineOf(first, pork), "SUB_JAJE_NAME"), "돼지 목살");
}

TEST_F(MaterialMarks, DeliveryDaysAreListedFromMonday)
{
    test::asMaker("insert into edm_balju_jaje (franchise_idx, jaje_code, store_delivery_week_day) "
                  "select 'FX', '10001', day from unnest(array['일', '월']) day");
    const test::Neighbour neighbour(login.database);
    open(ShowBaljuExtendJajeBsForm);
    test::inNextDialog([this](QWidget& dialog) {
        EXPECT_EQ(press("BtnOK", &dialog), "자재를 선택해주십시오.");
        formOf(dialog).setValue("jaje_name", "보리굴비");
        formOf(dialog).setValue("jaje_code", "10006");
        EXPECT_EQ(press("BtnOK", &dialog), "배송일 사용여부 체크가 존재하지 않습니다.");
        test::click(dialog, "delivers_0");
        test::click(dialog, "delivers_1");
        test::picture(dialog, "material-days");
        test::choose(dialog, "store_po_week_day_1", "금요일");
        EXPECT_EQ(press("BtnOK", &dialog), "주문 일자가 중복되었습니다.");
        test::choose(dialog, "store_po_week_day_1", "토요일");
        EXPECT_EQ(press("BtnOK", &dialog), "이미 등록된 자재입니다.");
        formOf(dialog).setValue("jaje_code", "10001");
        EXPECT_EQ(press("BtnOK", &dialog), "");
    });
    command(Tool::New);
    QString sunday = "금요일 19:00~23:59, 토요일 00:00~14:00 - 일요일 배송";
    EXPECT_EQ(test::cell(*screen, first, lineOf(first, pork), "DAY2"), sunday);
    test::inNextDialog([this](QWidget& dialog) {
        EXPECT_EQ(formOf(dialog).value("jaje_name"), pork);
        test::click(dialog, "delivers_1");
        tenant().exec( // a colleague
            "update edm_balju_jaje set from_time_start = '20:00:00' "
            "where franchise_idx = 'F11062000001' and jaje_code = '10001'");
        test::type(dialog, "to_time_end_0", "13:00:00");
        test::type(dialog, "to_time_end_3", "13:00:00"); // not ticked
        test::click(dialog, "BtnOK");
    });
    EXPECT_EQ(command(Tool::Save),
              "수요일은 배송일로 체크되지 않아 주문시간이 저장되지 않습니다.\n계속하시겠습니까?");
    sunday.replace("19", "20").replace("14", "13");
    EXPECT_EQ(test::cell(*screen, first, lineOf(first, pork), "DAY1"), sunday);
    command(Tool::Delete);
    EXPECT_EQ(test::column(*screen, first, "JAJE_NAME"), QStringList("보리굴비"));
}

TEST_F(MaterialMarks, RecipesCostTheirShareOfABox)
{
    const char *goods = "DBGridPIMaster", *lines = "DBAdvGrid3";
    tenant().script(R"(
        update ecm_jaje_pi_1 set use_yn = 'N' where franchise_idx = 'F11062000001' and jaje_l1_nm = '수산물';
        insert into pi_master (store_idx, prod_cd, prod_nm, prod_l1_cd, use_yn, virtual)
        select store_idx, code, prod_nm, prod_l1_cd, used, blank
        from pi_master, (values ('990001', 'N', 'N'), ('990002', 'Y', 'Y')) other (code, used, blank)
        where store_idx = 'B24010200001' and prod_nm = '제육쌈밥정식';
        insert into erp_jaje_recipe (recipe_idx, store_idx, prod_cd, jaje_code, used_qty, yield_rate, use_yn)
        select prod_cd, 'B24010200002', prod_cd, '10003', 1, 100, 'Y' from pi_master where store_idx = 'B24010200001' and prod_nm = '제육쌈밥정식';
        insert into pi_1 (store_idx, prod_l1_cd, prod_l1_nm, use_yn, virtual)
        values ('B24010200001', '0777', '옛 분류', 'N', 'N'), ('B24010200001', '0778', '옛 분류', 'Y', 'Y');
        update pi_master set prod_l2_cd = null, prod_l3_cd = null where store_idx = 'B24010200001' and prod_nm = '떡갈비')");
    const test::Neighbour neighbour(login.database);
    open(ShowRecipeForFranchiseForm);
    const auto* classes = test::find<QComboBox>(*screen, "EditLargeJajeGroup");
    EXPECT_TRUE(classes->findText("육류") > 0 && classes->findText("수산물") < 0);
    EXPECT_LT(test::find<QComboBox>(*screen, "EditLargeGroupSh")->findText("옛 분류"), 0);
    EXPECT_EQ(press("BtnInsert"), "상품을 먼저 선택하십시오.");
    test::type(*screen, "EditProdNMSh", "떡갈비\n");
    EXPECT_EQ(test::column(*screen, goods, "PROD_NM"), QStringList("떡갈비")) << "without a small class";
    for (const char* use : {"미사용", "사용"}) {
        test::choose(*screen, "EditProdUseYN", use);
        test::type(*screen, "EditProdNMSh", "제육쌈밥정식\n");
        ASSERT_EQ(test::gridOf(*screen, goods).lineCount(), 1) << use;
    }
    EXPECT_EQ(test::captioned(*screen, goods, 0),
              "대분류 식사|중분류 정식|소분류 한상|상품명 제육쌈밥정식|판매단가 13,000");
    EXPECT_EQ(
        test::captioned(*screen, lines, 0),
        "상품명 제육쌈밥정식|자재명 돼지 앞다리살|사용량 0.2|단위 kg|수율(%) 100|원가 1,480|수율 원가 1,480");
    test::inNextDialog([](QWidget& dialog) {
        EXPECT_EQ(test::captioned(dialog),
                  "상품명 제육쌈밥정식|자재명 돼지 앞다리살|*수율 100|*사용량 0.2|사용여부 사용/2");
        test::type(dialog, "yield_rate", "50");
        test::type(dialog, "used_qty", "0.125");
        test::picture(dialog, "material-recipe");
        test::click(dialog, "BtnOK");
    });
    EXPECT_EQ(press("BtnUpdate"), "");
    EXPECT_EQ(test::cell(*screen, lines, 0, "USED_QTY") + ' ' + test::cell(*screen, lines, 0, "YIELD_PRICE"),
              "0.125 463");

    tenant().exec("update ecm_jaje_master set release_weight = 0 where franchise_idx = 'F11062000001' "
                  "and jaje_name = '깐마늘'");
    test::type(*screen, "EditJajeNMSh", "고등어\n");
    EXPECT_EQ(test::gridOf(*screen, "DBGridJaje").lineCount(), 0) << "of a stopped class";
    test::type(*screen, "EditJajeNMSh", "깐마늘\n");
    for (const char* answer : {"", "중복된 자료가 존재합니다."}) {
        test::inNextDialog([](QWidget& dialog) { test::click(dialog, "BtnOK"); });
        EXPECT_EQ(press("BtnInsert"), answer);
    }
    test::picture(*screen, "material-recipes");
    EXPECT_EQ(test::cell(*screen, lines, lineOf(lines, "깐마늘"), "CAL_RELEASE_PRICE"), "0");
    EXPECT_EQ(press("BtnDelete"), "삭제하시겠습니까?|삭제 작업이 성공하였습니다.");
    EXPECT_EQ(test::gridOf(*screen, lines).lineCount(), 2);
    const auto all = ask("select count(*) from erp_jaje_recipe where store_idx = 'B24010200001'");
    test::inNextDialog([&](QWidget& dialog) {
        const QStringList repeated = test::column(dialog, first, "REPEATED");
        EXPECT_EQ(repeated, QStringList(all.toInt(), ""));
        EXPECT_EQ(test::captioned(
                      dialog, first,
                      test::gridOf(dialog).model().find({{"prod_nm", "제육쌈밥정식"}, {"jaje_name", pork}})),
                  "상품코드 000006|상품연동코드 M000006|상품명 제육쌈밥정식|자재코드 10001|자재연동코드 "
                  "M10001|자재명 돼지 앞다리살|적용율 50|사용량 0.125");
    });
    command(Tool::Excel);

    open(ShowMaterialInfoForProdForm);
    test::type(*screen, "EditProdNMSh", "제육쌈밥정식\n");
    EXPECT_EQ(test::captioned(*screen, "DBGridRecipe", 0),
              "대분류 식사|상품명 제육쌈밥정식|단가 13,000|식재료 돼지 앞다리살|규격 10|규격단위 kg|단가 "
              "74,000|사용량 0.125|사용량단위 kg|단위단가 925|생산수량 80.0");
    EXPECT_EQ(test::gridOf(*screen, "DBGridRecipe").lineCount(), 2);
}
