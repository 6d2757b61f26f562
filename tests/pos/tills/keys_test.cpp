#include "pos/tills/key_panel.h"
#include "tills.h"

#include <QAbstractButton>
#include <QTest>

TEST(KeyPanels, BeginFull)
{
    for (const int mode : {1, 2, 3}) {
        const KeyPanel panel = KeyPanel::standard(mode);
        int filled = 0;
        for (const auto& [key, place] : panel.places().asKeyValueRange())
            filled += functionKey(key).height;
        EXPECT_EQ(filled, KeyPanel::columns * KeyPanel::rows) << mode;
        for (const int needed : {27, 45})
            EXPECT_TRUE(panel.has(needed)) << mode;
    }
    QStringList keys;
    for (int key = 1; key <= functionKeyCount; ++key)
        keys += functionKey(key).label;
    EXPECT_EQ(
        keys.join(' '),
        "관리메뉴 영업메뉴 수량 +/- 승인취소 비고 포장 현금(대) 카드(대) 주문완료(대) 현금 카드 외상 상품권 "
        "할인 할인취소 주문완료 제휴카드 보류/복원 배달 봉사료 서비스 수표조회 영수증재발행 주방재인쇄 "
        "상품검색 환전 추가기능 변경 회원카드 긴급등록 곱빼기 객수 담당자변경 경과시간 예약          종료");
}

TEST_F(Tills, TheKeyPanelOpensWithTheModeAndKeysOfItsTill)
{
    ask("update ss_option_pos p set op_set_yn = case when set_nm like '후불%' and op_pos_no = '002' then 'Y' "
        "else 'N' end from ss_option o where o.store_idx = p.store_idx and option_idx = op_idx");
    ask("insert into ss_keymap select store, '002', mode, key, 1, y, 'SHIP', 1, 1, 'Y' from (values "
        "(:owner, '2', 19, 1), (:owner, '1', 20, 2), ('I24010200003', '2', 21, 3)) k (store, mode, key, y)");
    Screen& screen = open(ShowFunctionKeySetupForm);
    const auto column = [&] {
        QStringList keys;
        for (const char* place : {"Slot1_1", "Slot1_2", "Slot1_3"})
            keys += find<QAbstractButton>(screen, place)->text();
        return keys;
    };
    EXPECT_TRUE(find<QAbstractButton>(screen, "BtnMode1")->isChecked());
    EXPECT_EQ(column(), (QStringList{"관리메뉴", "수량 +/-", "승인취소"}));
    EXPECT_GT(find(screen, "Slot4_1")->height(), 2 * find(screen, "Slot1_1")->height()); // "카드(대)"
    choose(screen, "OptionPos", "홀");
    EXPECT_TRUE(find<QAbstractButton>(screen, "BtnMode2")->isChecked());
    EXPECT_EQ(column(), (QStringList{"배달", "", ""}));
}

// 강남점 lays out the keys of its first till in a mode that has none yet.
class Keys : public Tills {
  protected:
    Keys()
    {
        click(panel, "BtnMode3");
        said();
        leavesWork = true;
    }

    void lay(const char* key, const char* place) const
    {
        click(panel, key);
        click(panel, place);
    }
    void layStandard()
    {
        click(panel, "BtnReset");
        said();
    }
    void save()
    {
        click(panel, "BtnSave");
        EXPECT_EQ(said(), "업데이트에 성공하였습니다.");
        leavesWork = false;
    }

    Screen& panel = open(ShowFunctionKeySetupForm);
    QAbstractButton* const corner = find<QAbstractButton>(panel, "Slot1_1");
};

TEST_F(Keys, ATallOneNeedsTwoFreePlaces)
{
    lay("Key7", "Slot1_4"); // the last of the column
    EXPECT_EQ(said(), "상단 공간을 이용해주십시오.");
    lay("Key1", "Slot1_2");
    lay("Key9", "Slot1_1");
    EXPECT_EQ(said(), "메뉴가 겹쳐 넣을 수 없습니다.");
}

TEST_F(Keys, ADoubleClickTakesOneOffUnlessItHasLaidIt)
{
    layStandard();
    QTest::mouseDClick(corner, Qt::LeftButton);
    EXPECT_EQ(corner->text(), "");
    lay("Key1", "Slot1_1");
    for (const char* key : {"관리메뉴", ""}) { // first the second half of the click that laid it
        QMouseEvent second(QEvent::MouseButtonDblClick, {5, 5}, corner->mapToGlobal(QPointF(5, 5)),
                           Qt::LeftButton, Qt::LeftButton, Qt::NoModifier);
        QApplication::sendEvent(corner, &second);
        EXPECT_EQ(corner->text(), key);
    }
}

TEST_F(Keys, ThoseThatEveryTillNeedsStay)
{
    layStandard();
    click(panel, "Key45");
    EXPECT_EQ(said(), "기본키는 변경할 수 없습니다.");
}

TEST_F(Keys, AreNotDroppedUnasked)
{
    lay("Key1", "Slot1_2");
    messages.answers = {2, 2, 2};
    choose(panel, "OptionPos", "홀");
    EXPECT_EQ(find<QComboBox>(panel, "OptionPos")->currentText(), "카운터");
    for (const char* button : {"BtnMode1", "BtnReset"}) {
        click(panel, button);
        EXPECT_TRUE(find<QAbstractButton>(panel, "BtnMode3")->isChecked());
        EXPECT_EQ(corner->text(), "");
    }
}

TEST_F(Keys, FillThePanelOrAreListedBesideIt)
{
    layStandard();
    click(panel, "Key1"); // off
    picture(panel, "keys");
    save();
    EXPECT_EQ(ask("select command from ss_keymap where store_idx = :owner and key_gb = '3' and button_y = 1 "
                  "order by button_x"),
              "NONE|SAL_MENU|TOKEN|CARD_LARGE|CASH_LARGE");
    EXPECT_EQ(fetch("ss_keymap", "sum(button_height)"), "20");
    EXPECT_EQ(fetch("ss_keymap_func", "count(*), min(button_no)"), "15,1");
    EXPECT_EQ(ask(R"(with keys as (select key_gb, button_no, command from ss_keymap where store_idx = :owner
                                   union select key_gb, button_no, command from ss_keymap_func where store_idx = :owner)
                     select count(*), count(*) filter (where n.command = old.command)
                     from keys n join keys old using (button_no) where n.key_gb = '3' and old.key_gb = '1')"),
              "33,33")
        << "a key has its command in every mode";
    EXPECT_EQ(ask("select store_idx = :owner from os_order_changed where functionkey_sw = '1'"), "t");
}

TEST_F(Keys, TwoUsersLeaveOneLayoutToATill)
{
    ask("insert into ss_keymap values (:owner, '002', '3', 19, 1, 4, 'SHIP', 1, 1, 'Y')"); // another till
    layStandard();
    {
        const Rival rival =
            meanwhile("insert into ss_keymap values (:owner, '001', '3', 19, 1, 1, 'SHIP', 1, 1, 'N')");
        save();
    }
    save(); // again
    EXPECT_EQ(fetch("ss_keymap", "sum(button_height)"), "20");
    EXPECT_EQ(ask("select count(*) from ss_keymap where store_idx = :owner and pos_no = '002'"), "1");
}
