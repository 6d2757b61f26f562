#include "fixture.h"
#include "support/chain.h"

namespace {

class MaterialClasses : public Materials {
  protected:
    void SetUp() override { open(ShowFranchiseGoodsGroupForm); }
};

// 음료 belongs to 누리봄밥상 and 달보드레분식. Some stores don't get 사이다 캔, and another franchise has
// drinks of the same codes.
class BrandsOfAClass : public MaterialClasses {
  protected:
    void SetUp() override
    {
        MaterialClasses::SetUp();
        tenant().exec("insert into ecm_jaje_store values ('F11062000001', 'I24010200003', '10023', 'Y'), "
                      "('F11062000001', (select store_idx from directory.ecm_store_info where store_nm = "
                      "'홍대점'), '10023', 'Y')"); // 사이다 캔
        test::asMaker(R"(
        insert into edm_franchise_erp_option (franchise_idx, option_cd, option_01, use_yn)
        values ('F11062000001', 'FRANCHISE_GROUP_MASTER', 'M', 'Y');
        insert into ecm_jaje_store_group values ('F11062000001', 'B24010200001', 'Y'), ('F11062000001', 'B24010200001', 'N'),
                                                ('F11062000001', 'B24010200002', 'Y');
        insert into ecm_jaje_pi_1 (franchise_idx, jaje_l1_cd, brand_idx, jaje_l1_nm, seq)
        select 'FX', jaje_l1_cd, brand_idx, '남의 음료', -1 from ecm_jaje_pi_1 where jaje_l1_nm = '음료' and franchise_idx = 'F11062000001';
        insert into ecm_jaje_master (franchise_idx, jaje_code, jaje_name, jaje_l1_cd) -- meat here, a drink there
        select 'FX', meat.jaje_code, 'x', drink.jaje_l1_cd from ecm_jaje_master meat join ecm_jaje_master drink using (franchise_idx)
        where franchise_idx = 'F11062000001' and (meat.jaje_name, drink.jaje_name) = ('차돌박이', '콜라 캔'))");
        neighbour_.emplace();
    }
    // Moves 누리봄밥상 in the class's list of brands, and saves.
    QString leave(const std::function<void()>& meanwhile = {}) { return move("ListBox2", meanwhile); }
    QString join() { return move("ListBox1", {}); }
    // How many the class has.
    static QString brands()
    {
        return ask("select count(seq) from ecm_jaje_pi_1 where jaje_l1_nm = '음료' and franchise_idx = "
                   "'F11062000001'");
    }

  private:
    QString move(const char* list, const std::function<void()>& meanwhile)
    {
        test::clickCell(*screen, first, lineOf("음료"), "jaje_l1_nm");
        chooseAmong("bsSkinButton1", list, {"누리봄밥상"});
        if (meanwhile) meanwhile();
        return press("BtnLargeGroupSave");
    }
    std::optional<test::Neighbour> neighbour_;
};

} // namespace

TEST_F(MaterialClasses, ANewLargeOneHasOneCodeForAllItsBrands)
{
    test::type(*screen, "jaje_l1_nm", "유제품");
    EXPECT_EQ(press("BtnLargeGroupSave"), "브랜드를 선택하세요.");
    chooseAmong("bsSkinButton1", "ListBox1", {"누리봄밥상", "달보드레분식"});
    EXPECT_EQ(press("BtnLargeGroupSave"), "저장에 성공하였습니다.");
    test::clickCell(*screen, first, lineOf("유제품"), "jaje_l1_nm");
    test::type(*screen, "jaje_l1_nm", "유가공품");
    EXPECT_EQ(press("BtnLargeGroupSave"), "수정에 성공하였습니다.");

    test::type(*screen, "jaje_l2_nm", "치즈");
    press("BtnMiddleGroupSave");
    EXPECT_EQ(test::column(*screen, second, "jaje_l2_nm"), QStringList("치즈"));
    test::type(*screen, "jaje_l3_nm", "피자치즈");
    press("BtnSmallGroupSave");
    EXPECT_EQ(ask(R"(
        select concat_ws(' ', count(*), count(distinct jaje_l1_cd), min(jaje_l1_nm), min(jaje_l2_nm))
        from ecm_jaje_pi_1 join ecm_jaje_pi_2 using (franchise_idx, jaje_l1_cd)
        join ecm_jaje_pi_3 using (franchise_idx, jaje_l2_cd) where jaje_l3_nm = '피자치즈')"),
              "2 1 유가공품 치즈");
}

TEST_F(MaterialClasses, EachHasANameOfItsOwn)
{
    test::type(*screen, "jaje_l1_nm", "육류");
    EXPECT_EQ(press("BtnLargeGroupSave"), "이미 등록된 대분류명칭 입니다.");
    test::clickCell(*screen, first, lineOf("음료"), "jaje_l1_nm");
    said();
    test::type(*screen, "jaje_l2_nm", "돈육"); // of another parent
    EXPECT_EQ(press("BtnMiddleGroupSave"), "이미 등록된 중분류명칭 입니다.");
}

TEST_F(MaterialClasses, OneIsStoppedAfterAQuestionWhileItsMaterialsAreInUse)
{
    for (const char* use : {"0", "1"}) {
        tenant().exec(
            "update ecm_jaje_master set jaje_use_yn = :use where jaje_name in ('사이다 캔', '콜라 캔', "
            "'매실원액')",
            {{"use", use}});
        test::clickCell(*screen, first, lineOf("음료"), "jaje_l1_nm");
        test::choose(*screen, "jaje_l1_cd_use", "N");
        messages.answers = {2};
        EXPECT_EQ(press("BtnLargeGroupSave").startsWith("사용 중인 자재가"), *use == '0');
    }
}

TEST_F(BrandsOfAClass, OneThatLeavesLosesOnlyThatClass)
{
    EXPECT_TRUE(leave().contains("목록에 없습니다")); // of this brand
    EXPECT_EQ(offered("분당점", "콜라 캔") + offered("분당점", "차돌박이"), "");
    EXPECT_NE(offered("홍대점", "콜라 캔"), "");
    EXPECT_NE(offered("강남점", pork), "") << "of another class";
    EXPECT_EQ(ask("select string_agg(brand_idx || use_yn, ' ' order by brand_idx) from "
                  "ecm_jaje_store_group where franchise_idx = 'F11062000001'"),
              "B24010200001N B24010200002Y");
    EXPECT_EQ(offered("홍대점", "사이다 캔"), "") << "still withheld";
}

TEST_F(BrandsOfAClass, OneThatReturnsIsOfferedAllOfTheClass)
{
    leave();
    test::choose(*screen, "OptionBrand", "달보드레분식");
    join();
    EXPECT_NE(offered("분당점", "사이다 캔"), "");
    EXPECT_EQ(brands(), "2");
}

TEST_F(BrandsOfAClass, OneThatAColleagueAddsStays)
{
    leave([] {
        tenant().exec(
            "insert into ecm_jaje_pi_1 (franchise_idx, jaje_l1_cd, brand_idx) select franchise_idx, "
            "jaje_l1_cd, 'new' from ecm_jaje_master where franchise_idx = 'F11062000001' and jaje_name "
            "= '콜라 캔'"); // a colleague
    });
    EXPECT_EQ(tenant().exec("delete from ecm_jaje_pi_1 where brand_idx = 'new'"), 1) << "the colleague's";
}

TEST_F(BrandsOfAClass, OneStaysWhoeverLeavesAtOnce)
{
    const QString told = leave([] {
        tenant().exec(
            "delete from ecm_jaje_pi_1 using directory.ecm_brand b where jaje_l1_nm = '음료' and "
            "ecm_jaje_pi_1.franchise_idx = 'F11062000001' "
            "and b.brand_idx = ecm_jaje_pi_1.brand_idx and brand_nm = '달보드레분식'"); // a colleague
    });
    EXPECT_EQ(told, "브랜드를 선택하세요.");
    EXPECT_EQ(brands(), "1");

    test::type(*screen, "jaje_l2_nm", "우유"); // what waits in the editor beside it is no matter
    EXPECT_EQ(press("BtnMiddleGroupSave"), "저장에 성공하였습니다.");
}
