#include "fixture.h"
#include "screen/forms/form.h"
#include "screen/reports/row_editor.h"
#include "support/chain.h"

#include <QComboBox>
#include <QDir>

namespace {

// One chain offers its stores the materials of their group. 대형 매장 and 소형 매장 have both 돼지 앞다리살
// and 무, but no stores yet; another franchise has a group too.
class MaterialGroups : public Materials {
  protected:
    MaterialGroups()
    {
        neighbour_.emplace();
        tenant().exec("delete from erp_storejaje_store");
        test::giveFranchiseKey("F15040700001");
        test::asMaker("insert into erp_storejaje_group (franchise_idx, sj_group_code, sj_group_name) "
                      "values ('F24010200001', '009', '남의 그룹')");
        open(ShowStoreJajeGroupForm);
    }
    void addGroup(const QString& name)
    {
        test::inNextDialog([&](QWidget& dialog) {
            test::type(dialog, "EditGroupName", name);
            test::click(dialog, "BtnOK");
        });
        EXPECT_EQ(command(Tool::New), "");
    }
    void goTo(const QString& group)
    {
        test::clickCell(*screen, "GridGroup", lineOf(group, "GridGroup"), "SJ_GROUP_NAME");
    }
    // Puts 강남점 into the current group.
    void giveStore()
    {
        tick("GridStore", "강남점");
        press("BtnStoreUpdate");
    }
    // Which of the two a store is offered.
    QStringList offer(const char* store) const
    {
        QStringList names;
        for (const QString& name : {pork, QString("무")})
            if (!offered(store, name).isEmpty()) names += name;
        return names;
    }
    const QStringList both{pork, "무"};

  private:
    std::optional<test::Neighbour> neighbour_;
};

using GroupsOfMembers = Materials;

} // namespace

TEST_F(MaterialGroups, AreListedWithAllStores)
{
    EXPECT_EQ(test::column(*screen, "GridGroup", "SJ_GROUP_NAME"), (QStringList{"대형 매장", "소형 매장"}));
    EXPECT_TRUE(test::column(*screen, "GridStore", "STORE_USE").contains("폐점"));
}

TEST_F(MaterialGroups, AStoreIsOfferedTheMaterialsOfItsGroupAlone)
{
    addGroup("푸드코트");
    giveStore();
    EXPECT_EQ(test::captioned(*screen, "GridStore", lineOf("강남점", "GridStore")),
              "적용 그룹명 푸드코트|매장명 강남점|브랜드 누리봄밥상|대표자명 장서빈|개/폐점 개점");
    screen->showTabOf(2);
    tick("GridJaje", pork);
    tick("GridJaje", "무");
    EXPECT_EQ(press("BtnJajeUpdate"),
              "선택하신 자재를 푸드코트 으로 적용하시겠습니까?|2 건이 적용되었습니다.");
    EXPECT_EQ(test::column(*screen, "GridJaje", "GROUP_NAME").count("푸드코트"), 2); // the others have more
    test::picture(*screen, "material-group");
    EXPECT_EQ(offer("강남점"), both);
    EXPECT_EQ(offer("강남역점"), QStringList());
    tick("GridJaje", "무");
    command(Tool::Cancel);
    EXPECT_EQ(offer("강남점"), QStringList(pork));
}

TEST_F(MaterialGroups, AStoreWithoutOneIsOfferedNothing)
{
    EXPECT_EQ(offer("강남점"), QStringList());
    close();
    test::giveFranchiseKey("F11062000001");
    EXPECT_EQ(offer("강남점"), both) << "other chains don't order by groups";
}

TEST_F(MaterialGroups, AMaterialIsPutIntoThemInItsEditorToo)
{
    goTo("소형 매장");
    giveStore();
    EXPECT_EQ(offer("강남점"), both);
    open(ShowFranchiseMaterialAddForm);
    test::clickCell(*screen, first, lineOf(pork), "JAJE_NAME");
    test::picture(*screen, "material-with-groups");
    editorOf(*screen).form().setValue("groups", "001");
    command(Tool::Save);
    EXPECT_EQ(offer("강남점"), QStringList("무"));
}

TEST_F(MaterialGroups, AMaterialLeavesTheCurrentOneAlone)
{
    goTo("대형 매장");
    giveStore();
    EXPECT_EQ(offer("강남점"), both);
    screen->showTabOf(2);
    tick("GridJaje", "무");
    command(Tool::Cancel);
    EXPECT_EQ(offer("강남점"), QStringList(pork));
    EXPECT_EQ(ask("select sj_group_code from erp_storejaje_jaje where jaje_code = '10010' and franchise_idx "
                  "= :franchise"),
              "002");
}

TEST_F(MaterialGroups, ANameOrANoteIsChangedAlone)
{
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

TEST_F(MaterialGroups, TheTabInFrontIsExported)
{
    screen->showTabOf(2);
    qputenv("DAREVODU_FOLDER", folder.path().toUtf8());
    command(Tool::Excel);
    qunsetenv("DAREVODU_FOLDER");
    EXPECT_EQ(QDir(folder.filePath("Report")).entryList({"매장_자재_그룹관리_자재*"}).size(), 1);
}

TEST_F(GroupsOfMembers, TheMasterKeepsThemInTheMembersSchema)
{
    login.keepChanges();
    test::giveMemberOwnSchema();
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
    EXPECT_EQ(test::cell(*screen, "GridJaje", lineOf(pork, "GridJaje"), "GROUP_NAME"), "영남");
    EXPECT_EQ(test::column(*screen, "GridJaje", "GROUP_NAME").count("영남"), 1);
    EXPECT_EQ(login.database.owner()->value("select count(*) from member.erp_storejaje_jaje"), "2");
    EXPECT_EQ(test::faultsOf(*screen), "");

    test::asMaker("update ecm_franchise_group set is_use = 'N'");
    screen->showTabOf(2);
    EXPECT_TRUE(press("BtnJajeUpdate").endsWith("작업에 실패하였습니다."));
}
