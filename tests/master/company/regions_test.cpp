#include "support/chain.h"
#include "windows.h"

namespace {

// Another franchise has one of the next code.
class Regions : public Company {
  protected:
    Regions()
    {
        tenant().exec(
            "insert into ecm_zone (franchise_idx, zone_type, zone_code, zone_name) values ('FX', '1', "
            "'004', '남의 것')");
        neighbour_.emplace();
        open(ShowControlCenterForm);
        command(Tool::Refresh);
    }

  private:
    std::optional<test::Neighbour> neighbour_;
};

} // namespace

TEST_F(Regions, HaveNoNameOfATradeArea)
{
    test::type(*screen, "EditName", "Jeju");
    EXPECT_EQ(press("BtnSave"), "데이터 저장에 성공하였습니다.");
    EXPECT_EQ(test::gridOf(*screen).currentRow()->text("zone_name"), "Jeju");
    test::type(*screen, "EditName1", "JEJU");
    EXPECT_EQ(press("BtnSave1"), "사용중인 명칭이 있습니다.");
    EXPECT_EQ(press("BtnSave"), "지역을 입력하세요.");
    test::type(*screen, "EditName1", "공단");
    EXPECT_EQ(press("BtnSave1"), "데이터 저장에 성공하였습니다.");
    EXPECT_EQ(column("ZONE_NAME", second), "오피스가|대학가|주택가|역세권|공단");
}

TEST_F(Regions, ATypedNameIsAskedForBeforeTheWindowCloses)
{
    test::type(*screen, "EditName1", "공단");
    messages.answers = {0};
    EXPECT_FALSE(screen->close());
}

TEST_F(Regions, StayWhileAStoreIsThere)
{
    EXPECT_EQ(test::captioned(*screen, first, 0), "지역코드 001|지역명칭 서울|매장개수 4");
    EXPECT_EQ(test::captioned(*screen, second, 0), "상권코드 001|상권명칭 오피스가|매장개수 2");
    goTo("대학가", second);
    EXPECT_EQ(press("BtnDelete1"), "상권을 사용하는 매장이 있으므로 삭제할 수 없습니다.");

    tenant().exec("insert into ecm_zone (franchise_idx, zone_type, zone_code, zone_name) "
                  "values (:franchise, '1', '004', '제주')");
    command(Tool::Refresh);
    goTo("제주");
    test::asMaker(
        "update directory.edm_store_erp set erp_zone_idx = '004' "
        "where erp_store_idx in ('I24010200001', 'I24010200009')"); // one of them another franchise's
    EXPECT_TRUE(press("BtnDelete").startsWith("데이터 삭제에 실패하였습니다."));
    EXPECT_EQ(test::cell(*screen, first, goTo("제주"), "CNT"), "1");
    test::asMaker("update directory.edm_store_erp set erp_zone_idx = '001'");
    command(Tool::Refresh);
    EXPECT_EQ(press("BtnDelete"), "데이터 삭제에 성공하였습니다.");
    EXPECT_EQ(column("ZONE_NAME"), "서울|경기|인천");
}

TEST_F(Regions, OfAGroupAreAddedByItsMasterAndDeletedByNobody)
{
    for (const auto& [user, mayAdd] : {std::pair("GROUP", true), {"MEMBER1", false}}) {
        become(user);
        open(ShowControlCenterForm);
        command(Tool::Refresh);
        EXPECT_EQ(test::find(*screen, "BtnSave")->isEnabled(), mayAdd) << user;
        EXPECT_FALSE(test::find(*screen, "BtnDelete")->isEnabled()) << user;
    }
}
