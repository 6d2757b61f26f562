#include "fixture.h"
#include "screen/dialogs/import.h"
#include "support/chain.h"

#include <QComboBox>
#include <QRegularExpression>

using MaterialPrices = Materials;

TEST_F(MaterialPrices, ARateChangesOnlyItsOwnPrice)
{
    tenant().exec(R"(
        update ecm_jaje_master set buy_price2 = 2, release_price3 = 13, release_price4 = 14, release_price5 = 15,
                                   release_price6 = 16, release_price7 = 17, release_price8 = 18)");
    const test::Neighbour neighbour(login.database);
    open(ShowJajeCostMngForm);
    EXPECT_EQ(test::captioned(*screen, first, lineOf(first, pork)),
              "자재코드 10001|대분류 육류|자재명 돼지 앞다리살|규격 1kg*10|구매단위 박스|구매단가 "
              "62,000|박스수량 1|출고단위 박스|출고중량 10|중량단위 kg|출고단가1 74,000|출고단가2 "
              "76,200|출고단가3 13|출고단가4 14|출고단가5 15|출고단가6 16|출고단가7 "
              "17|출고단가8 18|이력번호관리 설정");
    const char* others = "release_price1, release_price3, release_price4, release_price5, release_price6";
    const QString before = stored(pork, others);
    EXPECT_EQ(press("BtnAllApply"), "적용 항목을 선택해주십시오.");
    test::click(*screen, "OptionCheck2");
    tick(first, pork);
    test::type(*screen, "OptionRate2", "");
    EXPECT_EQ(press("BtnAllApply"), "적용 비율을 확인해주십시오.");
    test::type(*screen, "OptionRate2", "120");
    test::picture(*screen, "material-prices");
    EXPECT_EQ(press("BtnAllApply"), "선택하신 자재를 적용하시겠습니까?|1 건이 적용되었습니다.");
    EXPECT_EQ(stored(pork, others), before);
    EXPECT_EQ(offered("강남역점", pork), "74400");
    EXPECT_EQ(offered("강남점", pork), "74000");

    test::inNextDialog([this](QWidget& dialog) {
        test::click(dialog, "OptionApply1");
        test::type(dialog, "NewEditReleasePrice1", "");
        EXPECT_EQ(press("BtnOK", &dialog), "출고단가를 확인해주십시오.");
        test::click(dialog, "OptionApply3");
        test::type(dialog, "OptionRate3", "112.5");
        test::type(dialog, "NewEditBuyPrice1", "999");
        EXPECT_TRUE(test::find<QLineEdit>(dialog, "NewEditReleasePrice2")->isReadOnly());
        test::click(dialog, "OptionApply1");
        test::picture(dialog, "material-price");
        test::click(dialog, "BtnOK");
    });
    test::doubleClick(*screen, first, lineOf(first, pork), "BUY_PRICE1");
    EXPECT_EQ(stored(pork, "buy_price1, release_price1, release_price2, release_price3"),
              "999 74000 74400 1123.875");

    for (const char* mark : {"", "설정"}) {
        test::doubleClick(*screen, first, lineOf(first, pork), "MNSG_CODE_USE_TXT");
        EXPECT_EQ(test::cell(*screen, first, lineOf(first, pork), "MNSG_CODE_USE_TXT"), mark);
    }
    for (const auto& [button, mark] : {std::pair("BtnTraceOff", ""), {"BtnTraceOn", "설정"}}) {
        tick(first, pork);
        press(button);
        EXPECT_EQ(test::cell(*screen, first, lineOf(first, pork), "MNSG_CODE_USE_TXT"), mark);
    }

    tenant().exec("update ecm_jaje_master_ext set mng_code_use = 'N' where jaje_code = '10001' and "
                  "franchise_idx = 'F11062000001'");
    tick(first, pork);
    press("BtnTraceOn");
    EXPECT_EQ(test::cell(*screen, first, lineOf(first, pork), "MNSG_CODE_USE_TXT"), "설정");
    for (const QByteArray n : {"1", "2", "3", "4", "5", "6"}) {
        test::click(*screen, "OptionCheck" + n);
        if (n != "2") test::type(*screen, "OptionRate" + n, "10" + n); // ticked above: now it stays
    }
    tick(first, "무");
    press("BtnAllApply");
    EXPECT_EQ(stored("무", "buy_price1, release_price1, release_price2, release_price3, release_price4, "
                           "release_price5, release_price6, release_price7"),
              "12500 12625 16000 12875 13000 13125 13250 17");
    EXPECT_EQ(stored(pork, "release_price1, release_price2, release_price3"), "74000 74400 1123.875")
        << "not ticked";
    close();
    EXPECT_EQ(said(), "") << "nothing is left to apply";
}

TEST_F(MaterialPrices, ACenterSeesItsOwnMaterials)
{
    become("CENTER1");
    for (const auto show : {ShowJajeCostMngForm, ShowJajeDangaChangeForm, ShowFranchiseMaterialAddForm}) {
        open(show);
        const QStringList names = test::column(*screen, first, "JAJE_NAME");
        EXPECT_TRUE(names.contains(pork));
        EXPECT_FALSE(names.contains("콜라 캔"));
    }
    for (const char* centres : {"ComboCenter", "CbCenter"})
        EXPECT_EQ(test::find<QComboBox>(*screen, centres)->count(), 1) << centres;
    tenant().exec("update elg_ecm_jaje_master set center_code = '002' where jaje_name = '돼지 목살'");
    test::clickCell(*screen, first, 0, "JAJE_NAME");
    test::inNextDialog([](QWidget& dialog) {
        test::click(dialog, "OptionAll");
        test::click(dialog, "BtnOpen");
        EXPECT_EQ(test::column(dialog, first, "JAJE_NAME"), (QStringList{"깐마늘", "신동진쌀"}));
    });
    EXPECT_EQ(press("BtnJajeHistoryView"), "");

    open(ShowJajeDangaChangeForm);
    const QString sheet = workbook({{"번호", "바코드", "관리코드", "자재코드", "구매단가"},
                                    {"1", "", "", "10001", "5"},
                                    {"2", "", "", "10024", "5"}});
    test::inNextDialog([&](QWidget& dialog) {
        dialog.findChild<ImportPanel*>()->read(sheet);
        EXPECT_EQ(test::column(dialog, "GridExcel", "status"), (QStringList{"정상", "검색실패"}));
    });
    EXPECT_EQ(press("BtnExcelIn"), "");
}

TEST_F(MaterialPrices, ABulkChangeWritesOnlyWhatWasChangedInIt)
{
    const test::Neighbour neighbour(login.database);
    tenant().script(R"(
        insert into erp_jajemasterdanga_tmp (group_idx, jaje_code, buy_price1_old, buy_price1_new, is_change, jaje_use_yn)
        values ('other', '10001', 1, 2, 'Y', '0'), ('other', '10010', 1, 2, 'Y', '0'); -- a colleague
        update ecm_jaje_master set buy_price2 = 2, release_price3 = 3, upd_dt = 'then' where franchise_idx = 'F11062000001';
        update ecm_jaje_master set barcode_no = 'TWICE' where franchise_idx = 'F11062000001' and jaje_code in ('10005', '10006');
        update ecm_jaje_master set barcode_no = '0077', new_code = '0088' where franchise_idx = 'F11062000001' and jaje_name = '무')");
    open(ShowJajeDangaChangeForm);
    EXPECT_EQ(test::column(*screen, first, "JAJE_CODE").removeDuplicates(), 0);
    EXPECT_EQ(test::captioned(*screen, first, lineOf(first, pork)),
              "자재명 돼지 앞다리살|자재코드 10001|바코드 8800888801018|관리코드 M10001|부가세타입 "
              "비과세|구매단위 박스|구매단가 62,000.0|구매단가 62,000.0|출고단위 박스|가맹단가 "
              "74,000.0|가맹단가 74,000.0|직영단가 76,200.0|직영단가 76,200.0");
    EXPECT_EQ(press("BtnAllApply"), "등록된 데이터가 없습니다.");
    test::typeCell(*screen, first, lineOf(first, pork), "BUY_PRICE1_NEW", "1,200");
    EXPECT_EQ(test::cell(*screen, first, lineOf(first, pork), "IS_CHANGE"), "수정");
    test::choose(*screen, "OptionBrand", "달보드레분식");
    EXPECT_EQ(test::cell(*screen, first, lineOf(first, pork), "IS_CHANGE"), "수정");
    test::picture(*screen, "material-bulk");
    messages.answers = {2};
    EXPECT_FALSE(screen->close());
    EXPECT_TRUE(said().startsWith("변경된 사항을 저장하지 않았습니다."));
    messages.answers = {2};
    EXPECT_EQ(command(Tool::New), "초기화 하시겠습니까?");
    EXPECT_EQ(test::cell(*screen, first, lineOf(first, pork), "IS_CHANGE"), "수정");
    tenant().exec("update ecm_jaje_master set release_price1 = 75000 where franchise_idx = 'F11062000001' "
                  "and jaje_code = '10001'");

    const QString sheet =
        workbook({{"번호", "바코드", "관리코드", "자재코드", "구매단가", "가맹단가", "직영단가"},
                  {"1", "77", "M10002", "10003", "13000", "16,000", "16,500"},
                  {"2", "0", "88", "", "13500", "", "17000"},
                  {"3", "", "", "10002", "5", "1o"},
                  {"4", "", "", "9"},
                  {"5", "", "", "10002", "-1", "-1", "-1"},
                  {"6", "TWICE", "", "10006", "0", "0", "0"}});
    test::inNextDialog([&](QWidget& dialog) {
        dialog.findChild<ImportPanel*>()->read(sheet);
        EXPECT_EQ(test::column(dialog, "GridExcel", "status"),
                  (QStringList{"정상", "정상", "가맹단가오타", "검색실패,단가미기입",
                               "구매단가오타,가맹단가오타,직영단가오타", "정상"}));
        EXPECT_EQ(test::column(dialog, "GridExcel", "jaje_code").join('|'), "10010|10010|10002||10002|10006");
        test::picture(dialog, "material-import");
        test::click(dialog, "BtnInsert");
    });
    EXPECT_EQ(press("BtnExcelIn"), "오류가 존재합니다. 저장하시겠습니까?|저장에 성공하였습니다.");
    const char* prices = "buy_price1, release_price1, release_price2";
    EXPECT_EQ(test::cell(*screen, first, lineOf(first, "무"), "RELEASE_PRICE1_NEW"), "16,000.0");
    EXPECT_EQ(stored("무", prices), "12500 15500 16000");
    EXPECT_EQ(press("BtnAllApply"),
              "수정된 데이터는 총 3 건 입니다.\n적용하시겠습니까?|등록 작업이 성공하였습니다.");
    EXPECT_EQ(stored("무", prices), "13500 16000 17000");
    EXPECT_EQ(stored(pork, prices), "1200 75000 76200");
    EXPECT_EQ(stored("차돌박이", "upd_dt"), "then");
    EXPECT_EQ(
        ask("select string_agg(concat(buy_price1_new, release_price1_new), ' ') from erp_jajemasterdanga_tmp "
            "where group_idx = 'other'"),
        "2 2");
    test::typeCell(*screen, first, lineOf(first, pork), "BUY_PRICE1_NEW", "5");
    command(Tool::New);
    EXPECT_EQ(test::cell(*screen, first, lineOf(first, pork), "BUY_PRICE1_NEW"), "1,200.0");
}

TEST_F(MaterialPrices, AMasterSendsThemToOneMember)
{
    test::giveMemberOwnSchema(login.database);
    test::asMaker("insert into member.ecm_jaje_master select * from ecm_jaje_master where franchise_idx = "
                  "'F24010200003'; update ecm_jaje_master set release_price3 = 3, release_price4 = 4, "
                  "release_price5 = 5, release_price6 = 6, "
                  "release_price7 = 7, release_price8 = 8 where jaje_code = '20001'");
    const auto inOwnSchema = [this] {
        return login.database.owner()->value(
            "select trim_scale(release_price1) from member.ecm_jaje_master where jaje_code = '20001'");
    };
    const auto send = [this] {
        tick(first, pork);
        test::inNextDialog([](QWidget& dialog) {
            EXPECT_EQ(test::gridOf(dialog).lineCount(), 1);
            test::click(dialog, "BtnApply");
        });
        EXPECT_EQ(press("BtnFranchiseApply"), "출고단가를 적용하시겠습니까?|적용 작업이 완료되었습니다.");
    };
    test::asMaker(
        "insert into ecm_jaje_master_group (master_franchise_idx, franchise_idx, jaje_code, use_yn) "
        "values ('FX', 'F24010200003', '20001', 'Y'); " // of an earlier master
        "insert into ecm_franchise_group (master_franchise_idx, franchise_idx, is_use) values ('FX', "
        "'F24010200003', 'N'); "
        "insert into ecm_jaje_master (franchise_idx, jaje_code, jaje_name, release_price1) values ('FX', "
        "'20001', 'x', 9)");
    become("GROUP");
    open(ShowFranchiseGroupJajeChulgoDangaForm);
    EXPECT_EQ(press("BtnFranchiseApply"), "선택항목이 존재하지 않습니다.");
    login.database.owner()->exec(
        "update member.ecm_jaje_master set release_price1 = 5 where jaje_code = '20004'");
    send();
    EXPECT_EQ(inOwnSchema(), "74000");

    test::choose(*screen, "OptionFranchise", "아름드리푸드");
    test::click(*screen, "OptionView");
    EXPECT_EQ(test::faultsOf(*screen), "");
    EXPECT_EQ(test::captioned(*screen, first, lineOf(first, pork)).section('|', 0, -3),
              "프랜차이즈 아름드리푸드|프랜차이즈 상태 Y|센터명 대전통합센터|대분류 육류|중분류 돈육|소분류 "
              "냉장육|자재코드 20001|자재명 돼지 앞다리살|사용여부 사용|규격 1kg*10|출고가 1 74,000|출고가 2 "
              "76,200|출고가 3 3|출고가 4 4|출고가 5 5|출고가 6 6|출고가 7 7|출고가 "
              "8 8|설정상태 설정|출고가 1 75,480|출고가 2 77,700|출고가 3 3|출고가 4 4|출고가 "
              "5 5|출고가 6 6|출고가 7 7|출고가 8 8");
    test::inNextDialog([](QWidget& dialog) {
        test::type(dialog, "s_release_price1", "80000");
        test::type(dialog, "s_release_price4", test::find<QLineEdit>(dialog, "release_price4")->text());
        test::picture(dialog, "material-member-price");
        tenant().exec("update ecm_jaje_master_group set s_release_price2 = 70000"); // a colleague
        test::click(dialog, "BtnOK");
    });
    test::doubleClick(*screen, first, lineOf(first, pork), "JAJE_NAME");
    EXPECT_EQ(said(), "저장하시겠습니까?");
    EXPECT_EQ(test::cell(*screen, first, lineOf(first, pork), "S_RELEASE_PRICE2"), "70,000");
    const QString fixed = test::cell(*screen, first, lineOf(first, pork), "S_RELEASE_PRICE4");
    tenant().exec("update ecm_jaje_master set release_price3 = 71000, release_price4 = 71000, "
                  "release_price8 = 71000 where jaje_code = '20001'");
    command(Tool::Refresh);
    EXPECT_EQ(test::cell(*screen, first, lineOf(first, pork), "S_RELEASE_PRICE4"), fixed);
    for (const char* following : {"S_RELEASE_PRICE3", "S_RELEASE_PRICE8"})
        EXPECT_EQ(test::cell(*screen, first, lineOf(first, pork), following), "71,000") << following;
    send();
    EXPECT_EQ(inOwnSchema(), "80000");
    EXPECT_EQ(login.database.owner()->value(
                  "select release_price1 from member.ecm_jaje_master where jaje_code = '20004'"),
              "5"); // not sent
    command(Tool::Cancel);
    EXPECT_EQ(test::cell(*screen, first, lineOf(first, pork), "S_RELEASE_PRICE1") +
                  test::cell(*screen, first, lineOf(first, pork), "REG_TYPE"),
              "74,000취소");
    for (const auto& [material, isSent] : {std::pair(pork, true), {QString("무"), false}})
        EXPECT_EQ(!test::cell(*screen, first, lineOf(first, material), "APPLY_DATE").isEmpty(), isSent);
    EXPECT_EQ(
        ask("select string_agg(concat(right(franchise_idx, 1), ' ', n), ', ' order by franchise_idx) from "
            "(select franchise_idx, count(*) as n from ecm_jaje_master_group where use_yn = 'Y' "
            "and (master_franchise_idx <> 'FX' or apply_date is null) group by 1) settings"),
        "2 4, 3 4")
        << "only one is cancelled: none of the other member or of another master";

    QStringList steps;
    test::inNextDialog([&](QWidget& dialog) {
        EXPECT_EQ(test::faultsOf(*dialog.findChild<ReportScreen*>()), "");
        steps = test::column(dialog, first, "WORK_STATE");
    });
    EXPECT_EQ(press("BtnJajeHistory"), "");
    for (const char* step : {"수정", "적용", "취소"})
        EXPECT_EQ(steps.count(step), 1) << step;

    test::inNextDialog([](QWidget& dialog) {
        test::type(dialog, "s_release_price1", "90000");
        test::click(dialog, "BtnOK");
    });
    test::doubleClick(*screen, first, lineOf(first, pork), "JAJE_NAME");
    EXPECT_EQ(test::cell(*screen, first, lineOf(first, pork), "S_RELEASE_PRICE1"),
              "90,000");                                                       // after a cancelled one
    test::inNextDialog([](QWidget& dialog) { test::click(dialog, "BtnOK"); }); // as shown
    test::doubleClick(*screen, first, lineOf(first, "묵은지"), "JAJE_NAME");
    const QString shown = test::cell(*screen, first, lineOf(first, "묵은지"), "S_RELEASE_PRICE1");
    tenant().exec("update ecm_jaje_master set release_price1 = 1 where franchise_idx = :franchise and "
                  "jaje_name = '묵은지'");
    command(Tool::Refresh);
    EXPECT_EQ(test::cell(*screen, first, lineOf(first, "묵은지"), "S_RELEASE_PRICE1"), shown);

    tenant().exec("update ecm_jaje_master set release_price1 = 41, release_price2 = 42, release_price3 = 43, "
                  "release_price4 = 44, release_price5 = 45, release_price6 = 46, release_price7 = 47, "
                  "release_price8 = 48 "
                  "where franchise_idx = :franchise and jaje_name = '신동진쌀'");
    for (const QString tens : {"1", "2"}) { // a new setting, and a change of it
        test::inNextDialog([&](QWidget& dialog) {
            for (const QString n : {"1", "2", "3", "4", "5", "6", "7", "8"})
                test::type(dialog, ("s_release_price" + n).toUtf8(), tens + n);
            test::click(dialog, "BtnOK");
        });
        test::doubleClick(*screen, first, lineOf(first, "신동진쌀"), "JAJE_NAME");
        tick(first, "신동진쌀");
        test::inNextDialog([](QWidget& dialog) { test::click(dialog, "BtnApply"); });
        press("BtnFranchiseApply");
        QStringList sent;
        for (const QString n : {"1", "2", "3", "4", "5", "6", "7", "8"})
            sent +=
                login.database.owner()->value(("select trim_scale(release_price" + n +
                                               ") from member.ecm_jaje_master where jaje_name = '신동진쌀'")
                                                  .toUtf8());
        EXPECT_EQ(sent.join(' '), QString("%11 %12 %13 %14 %15 %16 %17 %18").replace("%1", tens));
    }
    test::inNextDialog([](QWidget& dialog) {
        QStringList lines;
        for (int line = 0; line < test::gridOf(dialog).lineCount(); ++line)
            lines +=
                test::captioned(dialog, first, line).remove(QRegularExpression("작업(날짜|번호) [^|]*\\|"));
        lines.sort();
        EXPECT_EQ(lines.value(0),
                  "작업구분 APPLY|프랜차이즈 아름드리푸드|작업내용 적용|자재명 신동진쌀|출고단가 1 "
                  "41|출고단가 2 42|출고단가 3 43|출고단가 4 44|출고단가 5 45|출고단가 6 46|출고단가 7 "
                  "47|출고단가 8 48|적용단가 1 11|적용단가 2 12|적용단가 3 13|적용단가 4 14|적용단가 5 "
                  "15|적용단가 6 16|적용단가 7 17|적용단가 8 18|작업자 윤서현");
        EXPECT_EQ(lines.value(2), "작업구분 LOG|프랜차이즈 아름드리푸드|작업내용 등록|자재명 "
                                  "신동진쌀|사용여부 Y|적용단가 1 11|적용단가 2 12|적용단가 3 13|적용단가 4 "
                                  "14|적용단가 5 15|적용단가 6 16|적용단가 7 17|적용단가 8 18|작업자 윤서현");
    });
    test::clickCell(*screen, first, lineOf(first, "신동진쌀"), "JAJE_NAME");
    press("BtnJajeHistory");
    test::inNextDialog([](QWidget& dialog) {
        EXPECT_EQ(test::find<QLineEdit>(dialog, "OptionJajeName")->text(), "") << "of all materials";
    });
    press("BtnHistory");
    test::asMaker("update ecm_franchise_group set is_use = 'N' where franchise_idx = 'F24010200003'");
    tick(first, pork);
    test::inNextDialog([this](QWidget& dialog) {
        EXPECT_EQ(press("BtnApply", &dialog),
                  "출고단가를 적용하시겠습니까?|프랜차이즈 정보를 찾을 수 없습니다.");
    });
    press("BtnFranchiseApply");
    command(Tool::Refresh);
    EXPECT_EQ(command(Tool::Cancel), "해당 프랜차이즈는 작업이 불가능 상태입니다.");
    EXPECT_EQ(command(Tool::Save), "해당 프랜차이즈는 작업이 불가능 상태입니다.");
    become("MEMBER1");
    EXPECT_EQ(offered("대전둔산점", pork), "75480");
}
