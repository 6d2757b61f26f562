/*
 * Drives the sub-centre screen on a prepared database and compares the texts it shows with the
 * rows it leaves behind. Each test starts with open(), which runs the SQL before the screen is
 * created and then loads the grid, so the screen meets the prepared rows. From there the tests
 * type, choose and press as a user would, and read the outcome from messages, grid columns and the
 * table itself.
 */
#include "common/dm.h"
#include "master/materials/screens.h"
#include "screen/screen.h"
#include "support/captions.h"
#include "support/windows.h"

#include <gtest/gtest.h>

namespace {

class SubCenters : public test::OneReport {
  protected:
    void open(const char* preparation)
    {
        tenant().script(preparation);
        OneScreen::open(ShowDistributionSubCenterForm);
        test::click(*screen, "BtnOpen");
    }
    QString shown(const char* name) { return test::find<QLineEdit>(*screen, name)->text(); }
    QString save(const QString& name)
    {
        test::type(*screen, "sub_center_name", name);
        return press("bsSkinButton3");
    }
    QString listed() { return test::column(*screen, "DBAdvGrid1", "SUB_CENTER_NAME").join(' '); }
};

} // namespace

// Centre 002 has 007 as its highest code, so the next one for 001 is 008. 002 also has a 주류, which
// doesn't keep 001 from taking that name, whereas its own 냉장 does.
TEST_F(SubCenters, CodesCountOverAllCentersAndNamesWithinOne)
{
    // Another franchise's centre of that code is found first.
    open("update ecm_sub_controlcenter set sub_center_code = '007', sub_center_name = '주류' "
         "where center_code = '002' and sub_center_code = '006';"
         "insert into ecm_controlcenter (franchise_idx, center_code, center_name) values ('FX', '001', '남의 "
         "센터');"
         "update ecm_controlcenter set center_name = center_name where franchise_idx <> 'FX'");
    EXPECT_EQ(save("주류"), "신규등록 버튼을 클릭하세요.");
    press("bsSkinButton2");
    EXPECT_EQ(shown("center_code") + shown("center_name") + shown("sub_center_code"), "001용인물류센터008");
    EXPECT_EQ(save(" "), "센터구분명을 입력해주세요.");
    EXPECT_EQ(save("냉장"), "동일한 센터구분명이 있습니다.");
    EXPECT_EQ(save("주류"), "데이터 저장에 성공하였습니다.");
    EXPECT_EQ(listed(), "상온 냉장 냉동 주류");
    EXPECT_EQ(test::gridOf(*screen).currentLine(), 3);
    EXPECT_EQ(shown("sub_center_code"), "009");

    // The form already offers 009 when another centre takes it, so saving has to refuse and send
    // the user back for a fresh code.
    tenant().exec("insert into ecm_sub_controlcenter values (:franchise, '002', '009', '남의 것', 'Y')");
    EXPECT_EQ(save("음료"), "동일한 센터구분코드가 있습니다.\n신규버튼을 다시 클릭해 주세요.");

    open("delete from ecm_controlcenter");
    said();
    EXPECT_EQ(press("bsSkinButton2"), "출고센터를 선택해 주십시요.");
    EXPECT_EQ(shown("sub_center_code"), "");
}

TEST_F(SubCenters, OnlyTheLoadedOneIsChangedOrDeleted)
{
    open("");
    const QWidget* remove = test::find(*screen, "bsSkinButton5");
    EXPECT_TRUE(remove->isHidden());
    EXPECT_EQ(test::captioned(*screen, "DBAdvGrid1", 1),
              "순번 2|코드 001|센터명 용인물류센터|센터구분코드 002|센터구분명 냉장");
    test::doubleClick(*screen, "DBAdvGrid1", 1);
    screen->resize(1024, 640);
    test::picture(*screen, "sub-centers");
    test::choose(*screen, "sub_center_use_yn", "미사용");
    // The loaded row may be saved under the name it has; that is no duplicate of itself.
    EXPECT_EQ(save("냉장"), "데이터 수정에 성공하였습니다.");
    EXPECT_EQ(ask("select string_agg(center_code || sub_center_code, ' ') from ecm_sub_controlcenter "
                  "where sub_center_use_yn = 'N'"),
              "001002");

    test::doubleClick(*screen, "DBAdvGrid1", 0);
    EXPECT_FALSE(remove->isHidden());
    EXPECT_EQ(press("bsSkinButton5"), "데이터 삭제에 성공하였습니다.");
    EXPECT_EQ(listed(), "냉장 냉동");
    EXPECT_TRUE(remove->isHidden());
    // The other centre has a 상온 too, which must outlive the deletion.
    test::choose(*screen, "CbCenter", "김포물류센터");
    press("BtnOpen");
    EXPECT_EQ(listed(), "상온 냉장 냉동");
}

TEST_F(SubCenters, ACenterSeesThoseOfTheOthersToo)
{
    become("CENTER1");
    open("");
    test::choose(*screen, "CbCenter", "김포물류센터");
    press("BtnOpen");
    EXPECT_EQ(test::column(*screen, "DBAdvGrid1", "CENTER_NAME"), QStringList(3, "김포물류센터"));
}
