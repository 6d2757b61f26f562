#include "components/controls/RkImgTable.h"
#include "components/controls/RkImgTableEdit.h"
#include "fixture.h"

class Seats : public GoodsRoom {
  protected:
    // The first floor of the store, full of tables. A slot 000 is none, and another floor has a table 002,
    // too.
    Screen& openFloor()
    {
        tenant().script(R"(
            insert into ti_master (store_idx, floor, tbl_no, tbl_nm, virtual, use_yn, send_yn)
            values ('I24010200001', 1, '000', null, 'Y', 'N', 'Y'), ('I24010200001', 2, '002', '별관', 'N', 'Y', 'Y');
            insert into ti_design (store_idx, floor, tbl_no, use_yn, send_yn)
            values ('I24010200001', 1, '000', 'N', 'Y'), ('I24010200001', 2, '002', 'Y', 'Y'))");
        return open("STORE1", ShowSeatKeySetupForm);
    }
    TRkImgTableEdit* select(const QString& name, Qt::KeyboardModifiers keys = {}) const
    {
        for (auto* item : screen->findChildren<TRkImgTableEdit*>())
            if (item->IconText() == name) {
                emit item->OnMouseDown(Qt::LeftButton, keys);
                return item;
            }
        throw std::runtime_error("no such table");
    }
    void remove(const QString& name) const
    {
        select(name);
        click(*screen, "BtnDelete");
    }
    void add(const QString& name) const
    {
        whenDialogOpens([name](QWidget& dialog) {
            type(dialog, "EditTblNM", name);
            whenDialogOpens([](QWidget& design) {
                for (const char* choice : {"SelectStyle2", "SelectColor4"}) // by its picture
                    find(design, choice)->parentWidget()->findChild<TRkImgTable*>()->click();
                picture(design, "design");
                click(design, "BtnOK");
            });
            click(dialog, "BtnDesign");
            choose(dialog, "EditTblGB", "불가능");
            click(dialog, "BtnOK");
        });
        click(*screen, "BtnInsert");
    }
    void editSelected(const std::function<void(QWidget& dialog)>& act) const
    {
        inNextDialog(act);
        click(*screen, "BtnEdit");
    }
    // Returns what the tills fetch then of the tables in use.
    QString save()
    {
        EXPECT_TRUE(press("BtnSave").endsWith("저장에 성공하였습니다."));
        return ask(R"(
            select concat_ws(' ', floor || '-' || tbl_no, tbl_nm, 'order', tbl_gb, 'design', design_style_cd, 'colour', color_style_cd,
                             'at', st_x, st_y, 'size', width, height)
            from ti_master m join ti_design d using (store_idx, floor, tbl_no)
            where store_idx = :own_store and (m.send_yn, d.send_yn, m.use_yn, d.use_yn) = ('N', 'N', 'Y', 'Y') order by 1)");
    }
};

TEST_F(Seats, ANewTableTakesTheSlotOfADeletedOne)
{
    openFloor();
    remove("테이블 3");
    add("창가");
    EXPECT_EQ(save(), "1-003 창가 order 2 design 02 colour 04 at 0 0 size 131 98");
}

TEST_F(Seats, TablesAreMovedNamedAndGivenAnotherLookOneByOne)
{
    Screen& screen = openFloor();
    EXPECT_EQ(press("BtnEdit"), "테이블을 선택해주십시오.");
    tenant().exec("update ti_master set tbl_nm = '문가' where floor = 1 and tbl_no = '002'");
    select("테이블 2")->setGeometry(150, 30, 200, 120);
    select("테이블 6");
    choose(screen, "SelectColor", "색상 7");
    choose(screen, "SelectShape", "원형테이블");
    select("테이블 7");
    editSelected([&](QWidget& dialog) {
        EXPECT_EQ(captioned(dialog), "코드 1-7|*좌석명 테이블 7|디자인 1|주문여부 가능/2");
        type(dialog, "EditTblNM", "");
        click(dialog, "BtnOK");
        EXPECT_EQ(messages.last(), "명칭을 확인해주십시오.");
        type(dialog, "EditTblNM", "구석");
        click(dialog, "BtnOK");
    });
    EXPECT_EQ(save(), "1-002 문가 order 1 design 01 colour 03 at 150 30 size 200 120|"
                      "1-006 테이블 6 order 1 design 02 colour 07 at 691 18 size 131 98|"
                      "1-007 구석 order 1 design 01 colour 04 at 6 128 size 131 98");
    EXPECT_EQ(
        ask("select m.send_yn, d.send_yn from ti_master m join ti_design d using (store_idx, floor, tbl_no) "
            "where floor = 2 and tbl_no = '002'"),
        "Y,Y"); // numbered alike on another floor
}

TEST_F(Seats, ACopyHasANameAndAPlaceOfItsOwn)
{
    Screen& screen = openFloor();
    for (const char* name : {"테이블 3", "테이블 4"})
        remove(name);
    select("테이블 2");
    for (int copy = 0; copy < 2; ++copy)
        click(screen, "BtnCopy");
    EXPECT_EQ(save(), "1-003 테이블 2(0) order 1 design 01 colour 03 at 0 0 size 131 98|"
                      "1-004 테이블 2(1) order 1 design 01 colour 03 at 131 0 size 131 98");
}

TEST_F(Seats, FloorsAreChangedOneByOne)
{
    Screen& screen = openFloor();
    tenant().exec("update fi_design set floor_nm = '별관' where floor = 2"); // by a colleague
    select("테이블 7");
    select("1층", Qt::ControlModifier)->move(11, 12);
    choose(screen, "SelectIcon", "계단"); // of floors alone
    select("3층");
    editSelected([](QWidget& dialog) {
        choose(dialog, "EditTblGB", "가능");
        click(dialog, "BtnOK");
    });
    EXPECT_EQ(save(), "") << "no table";
    EXPECT_EQ(ask("select concat_ws(' ', floor_nm, 'icon', clipart_cd, 'at', st_x, st_y, 'use', d.use_yn, "
                  "m.use_yn, "
                  "'sent', d.send_yn, m.send_yn) from fi_design d join fi_master m using (store_idx, floor) "
                  "where store_idx = :own_store and floor < 5 order by floor"),
              "1층 icon 1 at 11 12 use Y Y sent N N|별관 icon 3 at 72 640 use Y Y sent Y Y|"
              "3층 icon 1 at 138 640 use Y Y sent N N|4층 icon 2 at 204 640 use N N sent Y Y");
}

TEST_F(Seats, EachTillHasAGroundOfItsOwn)
{
    Screen& screen = openFloor();
    // Of the other till, and of another store.
    tenant().exec("insert into ss_etc_option (store_idx, title, posno, note, send_yn) values "
                  "('I24010200001', 'BADAK', '002', '1', 'Y'), ('I24010200003', 'BADAK', '001', '1', 'Y')");
    for (const auto& [tile, grounds] : {std::pair("타일 스타일3", "001,2,N|002,1,Y|001,1,Y"),
                                        {"타일 스타일4", "001,3,N|002,1,Y|001,1,Y"}}) {
        tenant().exec("update ss_etc_option set send_yn = 'Y' where title = 'BADAK'");
        choose(screen, "SelectTile", tile);
        save();
        EXPECT_EQ(ask("select posno, note, send_yn from ss_etc_option where title = 'BADAK' order by "
                      "store_idx, posno"),
                  grounds);
    }
    screen.command(Tool::Refresh);
    for (const auto& [pos, tile] : {std::pair("홀", "타일 스타일2"), {"카운터", "타일 스타일4"}}) {
        choose(screen, "OptionPOS", pos);
        EXPECT_EQ(find<QComboBox>(screen, "SelectTile")->currentText(), tile);
    }
}

TEST_F(Seats, ATableIsDeletedWhenThatIsConfirmedAndAFullFloorTakesNoMore)
{
    Screen& screen = openFloor();
    messages.answers = {2};
    for (const char* name : {"테이블 5", "테이블 3"})
        remove(name);
    save();
    EXPECT_EQ(ask("select tbl_no, use_yn from ti_master where store_idx = :own_store and floor = 1 and "
                  "tbl_no in ('003', '005') order by 1"),
              "003,N|005,Y");
    click(screen, "BtnClipArt");
    save();
    picture(screen, "seats");
    EXPECT_EQ(ask("select distinct design_style_cd, width, height, d.use_yn, m.use_yn from ti_design d "
                  "join ti_master m using (store_idx, floor, tbl_no) "
                  "where store_idx = 'I24010200001' and floor = 1 and virtual = 'N'"),
              "01,131,66,Y,Y");
    EXPECT_EQ(ask("select tbl_no, use_yn from ti_master where tbl_nm is null"), "000,N");
    click(screen, "BtnInsert");
    EXPECT_EQ(messages.last(), "이 층에는 더 이상 좌석을 추가할 수 없습니다.");
}

TEST_F(Seats, SelectedTablesLineUpOnOneSide)
{
    Screen& screen = openFloor();
    auto *first = select("테이블 3"), *second = select("테이블 5");
    emit first->OnMouseDown(Qt::LeftButton, Qt::ControlModifier);
    const std::pair<const char*, int (QRect::*)() const> sides[] = {
        {"CommandLeftLayer", &QRect::left},   {"CommandRightLayer", &QRect::right},
        {"CommandTopLayer", &QRect::top},     {"CommandBottomLayer", &QRect::bottom},
        {"CommandSizeHLayer", &QRect::width}, {"CommandSizeVLayer", &QRect::height}};
    for (const auto& [button, side] : sides) {
        first->setGeometry(10, 20, 140, 80);
        second->setGeometry(200, 300, 170, 110);
        click(screen, button);
        for (const auto& [other, alike] : sides)
            EXPECT_EQ((first->geometry().*alike)() == (second->geometry().*alike)(), other == button)
                << button << ' ' << other;
    }
    leavesWork = true;
}

TEST_F(Seats, ChangesAreNotDroppedUnasked)
{
    Screen& screen = openFloor();
    select("테이블 2")->move(150, 30);
    messages.answers = {2, 2};
    choose(screen, "OptionPOS", "홀");
    EXPECT_EQ(find<QComboBox>(screen, "OptionPOS")->currentText(), "카운터");
    click(screen, "BtnFloorInc"); // would drop the changes, too
    EXPECT_EQ(find<QLabel>(screen, "LabelCursorFloor")->text(), "1");
    leavesWork = true;
}

TEST_F(Seats, FloorsAreTurnedInACircle)
{
    Screen& screen = openFloor();
    for (const auto& [button, floor] :
         {std::pair("BtnFloorInc", "2"), {"BtnFloorDec", "1"}, {"BtnFloorDec", "10"}}) {
        click(screen, button);
        EXPECT_EQ(find<QLabel>(screen, "LabelCursorFloor")->text(), floor);
    }
}

TEST_F(Seats, TheLastFreeSlotGoesToOneOfTwoUsers)
{
    openFloor();
    add("늦은");
    const Rival rival(login.database,
                      "select lock_owner('I24010200001'); update ti_master set use_yn = 'Y' where floor = 1");
    EXPECT_TRUE(press("BtnSave").startsWith("저장에 실패하였습니다."));
    EXPECT_EQ(ask("select count(*) from ti_master where tbl_nm = '늦은'"), "0");
    leavesWork = true;
}

TEST_F(Seats, ATableThatAColleagueDeletedIsNotChanged)
{
    openFloor();
    select("테이블 2")->resize(200, 120);
    tenant().exec("update ti_master set use_yn = 'N' where tbl_no = '002' and store_idx = :own_store");
    EXPECT_TRUE(press("BtnSave").endsWith("이미 변경되었거나 삭제된 자료입니다."));
    leavesWork = true;
}
