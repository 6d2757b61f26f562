#include "fixture.h"
#include "support/chain.h"

#include <QRegularExpression>

namespace {

// The master of a group fixes prices for 아름드리푸드, a member with a schema of its own, and sends them. An
// earlier master of that member has settings and materials of the same codes.
class MemberPrices : public Materials {
  protected:
    MemberPrices() : Materials("HEAD", &scene)
    {
        become("GROUP");
        open(ShowFranchiseGroupJajeChulgoDangaForm);
    }
    void openMember()
    {
        test::choose(*screen, "OptionFranchise", "아름드리푸드");
        test::click(*screen, "OptionView");
    }
    // Ticks a material and sends its prices to the member.
    QString send(const QString& material)
    {
        tick(first, material);
        test::inNextDialog([](QWidget& dialog) {
            EXPECT_EQ(test::gridOf(dialog).lineCount(), 1);
            test::click(dialog, "BtnApply");
        });
        return press("BtnFranchiseApply");
    }
    // Opens the editor of a material, and saves.
    void fix(const QString& material, const QList<std::pair<const char*, QString>>& prices)
    {
        test::inNextDialog([&](QWidget& dialog) {
            for (const auto& [box, price] : prices)
                test::type(dialog, box, price);
            test::click(dialog, "BtnOK");
        });
        test::doubleClick(*screen, first, lineOf(material), "JAJE_NAME");
    }
    QString shown(const QString& material, const char* field) const
    {
        return test::cell(*screen, first, lineOf(material), field);
    }
    QString inOwnSchema(const QByteArray& columns, const QString& material) const
    {
        return ask("select concat_ws(' ', " + columns +
                       ") from ecm_jaje_master_all where home = 'member' and jaje_name = :name",
                   {{"name", material}});
    }
    static QList<std::pair<const char*, QString>> allEight(const QString& tens)
    {
        return {{"s_release_price1", tens + '1'}, {"s_release_price2", tens + '2'},
                {"s_release_price3", tens + '3'}, {"s_release_price4", tens + '4'},
                {"s_release_price5", tens + '5'}, {"s_release_price6", tens + '6'},
                {"s_release_price7", tens + '7'}, {"s_release_price8", tens + '8'}};
    }
    static inline test::Scene scene{[] {
        test::giveMemberOwnSchema();
        test::asMaker("update ecm_jaje_master set release_price3 = 3, release_price4 = 4, "
                      "release_price5 = 5, release_price6 = 6, "
                      "release_price7 = 7, release_price8 = 8 where jaje_code = '20001'");
        test::asMaker(
            "insert into ecm_jaje_master_group (master_franchise_idx, franchise_idx, jaje_code, use_yn) "
            "values ('FX', 'F24010200003', '20001', 'Y'); " // of an earlier master
            "insert into ecm_franchise_group (master_franchise_idx, franchise_idx, is_use) values ('FX', "
            "'F24010200003', 'N'); "
            "insert into ecm_jaje_master (franchise_idx, jaje_code, jaje_name, release_price1) values ('FX', "
            "'20001', 'x', 9)");
    }};
};

} // namespace

TEST_F(MemberPrices, AreSentForTheTickedMaterials)
{
    EXPECT_EQ(press("BtnFranchiseApply"), "선택항목이 존재하지 않습니다.");
    test::asMaker("update member.ecm_jaje_master set release_price1 = 5 where jaje_name = '깐마늘'");
    EXPECT_EQ(send(pork), "출고단가를 적용하시겠습니까?|적용 작업이 완료되었습니다.");
    EXPECT_EQ(inOwnSchema("trim_scale(release_price1)", pork), "74000");
    EXPECT_EQ(inOwnSchema("trim_scale(release_price1)", "깐마늘"),
              "5"); // not sent
    become("MEMBER1");
    EXPECT_EQ(offered("대전둔산점", pork), "75480") << "to the other member";
}

TEST_F(MemberPrices, AreThoseOfTheGroupsMaterials)
{
    tenant().exec("insert into ecm_jaje_master (franchise_idx, jaje_code, jaje_name, jaje_use_yn) "
                  "values (:franchise, '00001', '본부 자재', '0')"); // a member calls another one so
    openMember();
    EXPECT_FALSE(test::column(*screen, first, "JAJE_NAME").contains("본부 자재"));
}

TEST_F(MemberPrices, AreListedBesideTheMasters)
{
    openMember();
    EXPECT_EQ(test::faultsOf(*screen), "");
    EXPECT_EQ(test::captioned(*screen, first, lineOf(pork)).section('|', 0, -3),
              "프랜차이즈 아름드리푸드|프랜차이즈 상태 Y|센터명 대전통합센터|대분류 육류|중분류 돈육|소분류 "
              "냉장육|자재코드 20001|자재명 돼지 앞다리살|사용여부 사용|규격 1kg*10|출고가 1 74,000|출고가 2 "
              "76,200|출고가 3 3|출고가 4 4|출고가 5 5|출고가 6 6|출고가 7 7|출고가 "
              "8 8|설정상태 설정|출고가 1 75,480|출고가 2 77,700|출고가 3 3|출고가 4 4|출고가 "
              "5 5|출고가 6 6|출고가 7 7|출고가 8 8");
}

TEST_F(MemberPrices, FollowTheMastersUntilTheyAreFixed)
{
    openMember();
    test::inNextDialog([](QWidget& dialog) {
        test::type(dialog, "s_release_price1", "80000");
        test::type(dialog, "s_release_price4", test::find<QLineEdit>(dialog, "release_price4")->text());
        test::picture(dialog, "material-member-price");
        tenant().exec("update ecm_jaje_master_group set s_release_price2 = 70000"); // a colleague
        test::click(dialog, "BtnOK");
    });
    test::doubleClick(*screen, first, lineOf(pork), "JAJE_NAME");
    EXPECT_EQ(said(), "저장하시겠습니까?");
    EXPECT_EQ(shown(pork, "S_RELEASE_PRICE2"), "70,000");
    const QString fixed = shown(pork, "S_RELEASE_PRICE4");
    tenant().exec("update ecm_jaje_master set release_price3 = 71000, release_price4 = 71000, "
                  "release_price8 = 71000 where jaje_code = '20001'");
    command(Tool::Refresh);
    EXPECT_EQ(shown(pork, "S_RELEASE_PRICE4"), fixed);
    for (const char* following : {"S_RELEASE_PRICE3", "S_RELEASE_PRICE8"})
        EXPECT_EQ(shown(pork, following), "71,000") << following;
}

TEST_F(MemberPrices, CancelledOnesFollowAgain)
{
    openMember();
    send(pork);
    test::clickCell(*screen, first, lineOf(pork), "JAJE_NAME");
    command(Tool::Cancel);
    EXPECT_EQ(shown(pork, "S_RELEASE_PRICE1") + shown(pork, "REG_TYPE"), "74,000취소");
    for (const auto& [material, isSent] : {std::pair(pork, true), {QString("무"), false}})
        EXPECT_EQ(!shown(material, "APPLY_DATE").isEmpty(), isSent);
    EXPECT_EQ(
        ask("select string_agg(concat(right(franchise_idx, 1), ' ', n), ', ' order by franchise_idx) from "
            "(select franchise_idx, count(*) as n from ecm_jaje_master_group where use_yn = 'Y' "
            "and (master_franchise_idx <> 'FX' or apply_date is null) group by 1) settings"),
        "2 4, 3 4")
        << "only one is cancelled: none of the other member or of another master";
    fix(pork, {{"s_release_price1", "90000"}});
    EXPECT_EQ(shown(pork, "S_RELEASE_PRICE1"), "90,000");
}

TEST_F(MemberPrices, SavedAsShownTheyAreFixed)
{
    openMember();
    fix("묵은지", {});
    const QString before = shown("묵은지", "S_RELEASE_PRICE1");
    tenant().exec("update ecm_jaje_master set release_price1 = 1 where franchise_idx = :franchise and "
                  "jaje_name = '묵은지'");
    command(Tool::Refresh);
    EXPECT_EQ(shown("묵은지", "S_RELEASE_PRICE1"), before);
}

TEST_F(MemberPrices, AllEightAreSentWhetherNewOrChanged)
{
    openMember();
    for (const QString tens : {"1", "2"}) {
        fix("신동진쌀", allEight(tens));
        send("신동진쌀");
        EXPECT_EQ(inOwnSchema("release_price1, release_price2, release_price3, release_price4, "
                              "release_price5, release_price6, release_price7, release_price8",
                              "신동진쌀"),
                  QString("%11 %12 %13 %14 %15 %16 %17 %18").replace("%1", tens));
    }
}

TEST_F(MemberPrices, EachStepIsInTheHistory)
{
    openMember();
    tenant().exec("update ecm_jaje_master set release_price1 = 41, release_price2 = 42, release_price3 = 43, "
                  "release_price4 = 44, release_price5 = 45, release_price6 = 46, release_price7 = 47, "
                  "release_price8 = 48 "
                  "where franchise_idx = :franchise and jaje_name = '신동진쌀'");
    fix("신동진쌀", allEight("1"));
    send("신동진쌀");
    fix("신동진쌀", {{"s_release_price1", "21"}});
    test::clickCell(*screen, first, lineOf("신동진쌀"), "JAJE_NAME");
    command(Tool::Cancel);
    test::inNextDialog([](QWidget& dialog) {
        EXPECT_EQ(test::faultsOf(*dialog.findChild<ReportScreen*>()), "");
        const QStringList steps = test::column(dialog, first, "WORK_STATE");
        for (const char* step : {"등록", "수정", "적용", "취소"})
            EXPECT_EQ(steps.count(step), 1) << step;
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
        EXPECT_EQ(lines.value(1), "작업구분 LOG|프랜차이즈 아름드리푸드|작업내용 등록|자재명 "
                                  "신동진쌀|사용여부 Y|적용단가 1 11|적용단가 2 12|적용단가 3 13|적용단가 4 "
                                  "14|적용단가 5 15|적용단가 6 16|적용단가 7 17|적용단가 8 18|작업자 윤서현");
    });
    EXPECT_EQ(press("BtnJajeHistory"), "");
    test::inNextDialog([](QWidget& dialog) {
        EXPECT_EQ(test::find<QLineEdit>(dialog, "OptionJajeName")->text(), "") << "of all materials";
    });
    press("BtnHistory");
}

TEST_F(MemberPrices, OfAMemberThatLeftAreNeitherChangedNorSent)
{
    openMember();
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
}
