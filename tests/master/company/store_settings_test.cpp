#include "common/options.h"
#include "windows.h"

#include <QRegularExpression>

using StoreSettings = Company;

namespace {

// 최민준, who looks after no store yet, is to be the main supervisor of 강남점.
class Supervisors : public Company {
  protected:
    Supervisors()
    {
        test::asMaker(
            "update directory.erp_user set us_cellphone = '010-7', us_telno = '02' where us_name = '최민준'");
        open(ShowStoreSupervisorForm);
        store = goTo("강남점");
        user = goTo("최민준", second);
    }
    // The main ones, and what the tills of the store know of them.
    static QString mainOnes()
    {
        return ask(R"(
        select concat((select string_agg(us_name, ',') from erp_store_supervisor join directory.erp_user on us_idx = user_idx
                       where store_idx = 'I24010200001' and is_supervisor = 1), '/',
                      (select string_agg(note, '/' order by title) from ss_etc_option
                       where store_idx = 'I24010200001' and title in ('FRANEMPNM', 'FRANTELNO'))))");
    }
    int store = 0, user = 0;
};

// The franchise orders in a list.
class OrderForms : public Company {
  protected:
    OrderForms()
    {
        tenant().exec(
            "update erp_config_setup set data_01 = 'GRID_TYPE' where option_name = 'BALJU_FORM_TYPE_STORE'");
    }
    QString shown() const { return column("FORM_TYPE") + column("BFTS_DEFAULT"); }
};

} // namespace

TEST_F(StoreSettings, PaymentAndOrderLimitsTurnInTheirColumnOnly)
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
        const int line = goTo("강남점");
        test::doubleClick(*screen, first, line, "STORE_NM");
        for (const QString& now : {mark, QString(), mark}) {
            test::doubleClick(*screen, first, line, field);
            EXPECT_EQ(test::cell(*screen, first, line, field), now);
        }
        EXPECT_EQ(test::cell(*screen, first, goTo("분당점"), field), "") << "never marked";
        EXPECT_EQ(test::captioned(*screen, first, line).remove(QRegularExpression("20[0-9: -]{17}")), shown);
    }
    EXPECT_EQ(said(), "");
}

TEST_F(StoreSettings, TheGoodsLockReachesTheTillsOrIsNotSet)
{
    const char* tills = "select string_agg(note || send_yn, ' ') from ss_etc_option "
                        "where title = 'PIMASTERLOCK' and store_idx = 'I24010200001'";
    tenant().exec("delete from ss_etc_option where title = 'PIMASTERLOCK'");
    open(ShowStorePIMasterManagerForm);
    const int line = goTo("강남점");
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

TEST_F(StoreSettings, StoresAreFoundByTheirCenterAndTheirUseOfTheProgram)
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

TEST_F(StoreSettings, ACourseGoesToTheTickedStoresOrTheCurrentOne)
{
    tenant().exec("insert into ecm_baesongcourse (franchise_idx, baesongcourse_code, baesongcourse_name) "
                  "values ('FX', '001', '가까운 코스')");
    open(ShowStoreErpEasySetupForm);
    EXPECT_EQ(column("BAESONGCOURSE_CODE"), "001|002|003");
    EXPECT_EQ(test::captioned(*screen, second, 0),
              "브랜드명 누리봄밥상|매장명 강남역점|대표자 박수희|개/폐점 개점|배송코스 매일배송");
    goTo("003");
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
}

TEST_F(Supervisors, OneIsTheMainOneWhoeverChoosesAtOnce)
{
    {
        const test::Rival rival(login.database, R"(
            select lock_owner('F11062000001');
            update erp_store_supervisor set is_supervisor = 1 - is_supervisor where store_idx = 'I24010200001')");
        test::doubleClick(*screen, second, user, "IS_SUPERVISOR");
    }
    EXPECT_EQ(mainOnes(), "최민준/최민준/010-7");
}

TEST_F(Supervisors, AStoreShowsItsMainOneOnceHeLooksAfterIt)
{
    test::doubleClick(*screen, second, user, "IS_SUPERVISOR");
    EXPECT_EQ(test::cell(*screen, first, store, "SUPERVISOR_NAME"), "");
    test::doubleClick(*screen, second, user, "SELECT_YN");
    EXPECT_EQ(test::captioned(*screen, first, store),
              "브랜드명 누리봄밥상|매장명 강남점|슈퍼바이져 최민준|개/폐점 개점|ERP 사용 사용");
    test::doubleClick(*screen, second, user, "IS_SUPERVISOR");
    EXPECT_EQ(mainOnes(), "/");
}

TEST_F(Supervisors, MarksTurnForOneStoreInTheirColumn)
{
    EXPECT_TRUE(screen->tools().testFlag(Tool::Excel));
    EXPECT_EQ(column("US_NAME", second), "강태호|김하늘|박서연|신예준|이도윤|정유진|조은우|최민준");
    const char* elsewhere =
        "select string_agg(concat(store_idx, user_idx, select_yn, is_supervisor), ' ' order by ss_idx) "
        "from erp_store_supervisor where store_idx <> 'I24010200001'";
    const QString before = ask(elsewhere);
    test::doubleClick(*screen, second, user, "US_NAME"); // no mark
    for (const char* mark : {"SELECT_YN", "VIRTUALBANK_SMS"})
        test::doubleClick(*screen, second, user, mark);
    EXPECT_EQ(test::captioned(*screen, second, user),
              "사용자명 최민준|근무상태 근무|매장선택 선택|가상계좌 SMS 선택");
    EXPECT_EQ(ask(elsewhere), before);
    EXPECT_EQ(said(), "");
}

TEST_F(OrderForms, AreSetForTheTickedStoresOrTheCurrentOne)
{
    test::asMaker("update directory.ecm_store_info set delete_yn = 'Y' where store_nm = '분당점'");
    open(ShowErpStoreExtForm);
    EXPECT_FALSE(column("STORE_NM").contains("분당점"));
    EXPECT_EQ(test::captioned(*screen, first, 0),
              "매장코드 I24010200002|브랜드명 누리봄밥상|매장명 강남역점|발주타입 목록방식|설정 기본");
    goTo("강남역점");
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
}

TEST_F(OrderForms, AStoreChoosesItsOwn)
{
    become("STORE1");
    open(ShowErpStoreExtForm);
    EXPECT_EQ(press("BtnDefault"), "선택하신 매장은 1건 입니다.\n기본방식으로 설정하시겠습니까?");
    test::click(*screen, "BtnGridType");
    EXPECT_EQ(shown(), "목록방식지정");
    EXPECT_EQ(GetBaljuFormType(), BaljuForm::Grid);
    test::click(*screen, "BtnPosType");
    EXPECT_EQ(shown(), "포스방식지정");
    test::click(*screen, "BtnDefault");
    EXPECT_EQ(shown(), "목록방식기본");
    test::click(*screen, "BtnGridType");
    EXPECT_EQ(shown(), "목록방식지정");
    test::click(*screen, "BtnDefault");
    tenant().exec("update erp_config_setup set data_01 = null where option_name = 'BALJU_FORM_TYPE_STORE'");
    command(Tool::Refresh);
    EXPECT_EQ(shown(), "포스방식기본") << "the franchise has chosen none";
}
