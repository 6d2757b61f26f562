#include "fixture.h"
#include "pos/goods/dialogs.h"

class Sets : public GoodsRoom {
  protected:
    ~Sets() override { EXPECT_EQ(ask(ofOtherGroups), before_) << "components of other groups"; }
    // 누리봄 점심세트, where 찌개 선택 offers 우렁된장찌개 and 묵은지김치찌개. Another set has them, too, and
    // so has a group of another store under this one's number.
    Screen& openLunch()
    {
        tenant().script(R"(
            insert into pi_setgroup (store_idx, setgrp_prod_no, prod_g_cd, prod_g_nm, seq, use_yn)
            values ('I24010200001', 9, '000001', '다른 세트', 1, 'Y');
            insert into pi_setitem (store_idx, setitem_prod_no, prod_i_cd, seq, seq_prt, use_yn, send_yn)
            select n.*, prod_cd, 5 + row_number() over (), 5 + row_number() over (), 'Y', 'Y'
            from pi_master g, (values ('I24010200001', 9), ('I24010200003', 1)) n
            where g.store_idx = 'I24010200001' and prod_nm in ('우렁된장찌개', '묵은지김치찌개', '계란찜');
            with own as (delete from pi_setitem where store_idx = 'I24010200001' and setitem_prod_no = 1 returning *)
            insert into pi_setitem select * from own)"); // behind the others
        before_ = ask(ofOtherGroups);
        Screen& screen = open("STORE1", ShowSetGoodsRegisterForm);
        type(screen, "bsSetgroupName", "누리봄 점심세트\n");
        return screen;
    }
    static void add(const Screen& screen, const QString& dish)
    {
        doubleClick(screen, "GridPIMaster", goTo(screen, "GridPIMaster", "prod_nm", dish));
    }
    // Their places on the screen and in print.
    static QString components()
    {
        return ask(R"(select prod_nm, i.seq, seq_prt, i.send_yn from pi_setitem i
                      join pi_master g on g.store_idx = i.store_idx and prod_cd = prod_i_cd
                      where i.store_idx = :own_store and setitem_prod_no = 1 order by i.seq)");
    }
    // In print, by their place on the screen.
    static void print(const QByteArray& place)
    {
        tenant().exec("update pi_setitem set send_yn = 'Y', seq_prt = " + place +
                      " where store_idx = :own_store and setitem_prod_no = 1");
    }
    // A schedule has stopped 묵은지김치찌개, the group of drinks, and 청국장, which was the last component.
    static void stopSome()
    {
        tenant().script(R"(
            insert into pi_setitem (store_idx, setitem_prod_no, prod_i_cd, seq, seq_prt) values ('I24010200001', 1, '000002', 4, 4);
            update pi_setgroup set use_yn = 'N' where store_idx = 'I24010200001' and setgrp_prod_no = 2;
            update pi_setitem set send_yn = 'Y', use_yn = case when setitem_prod_no = 1 and seq > 1 then 'N' else 'Y' end
            where store_idx = 'I24010200001')");
    }

  private:
    static inline const QByteArray ofOtherGroups =
        "select * from pi_setitem where setitem_prod_no = 9 or store_idx = 'I24010200003' "
        "order by store_idx, setitem_prod_no, prod_i_cd, seq";
    QString before_ = ask(ofOtherGroups);
};

using SetList = SharedGoods;

TEST_F(SetList, AreFoundByAPartOfTheirName)
{
    Screen& screen = open("STORE1", ShowSetGoodsRegisterForm);
    inNextDialog([](QWidget& picker) { click(picker, "BtnOK"); });
    type(screen, "bsSetgroupName", "반찬\n");
    EXPECT_EQ(gridOf(screen, "GridSetGroupList").currentRow()->text("prod_nm"), "오늘의 반찬 선택");
}

TEST_F(Sets, ShowTheirGroupsAndComponentsAndTakeNoneTwice)
{
    Screen& screen = openLunch();
    EXPECT_EQ(captioned(screen, "GridSetGroupList", gridOf(screen, "GridSetGroupList").currentLine()),
              "상품코드 000025|상품명칭 누리봄 점심세트|단가 15,000|선택/세트 선택상품");
    EXPECT_EQ(captioned(screen, "GridSetGroup", 0), "중그룹 명칭 찌개 선택|수량 1");
    print("3 - seq");
    choose(screen, "SeqOption", "인쇄순번");
    EXPECT_EQ(captioned(screen, "GridPISetItem", 0), "상 품 명 묵은지김치찌개|화면순번 2|인쇄순번 1");
    type(screen, "SelectProdNM", "매실\n"); // in the group of drinks
    EXPECT_EQ(captioned(screen, "GridPIMaster", 0), "상품명칭 매실차|단가 4,000");
    EXPECT_EQ(press("BtnItemAppend"), "이미 존재합니다.");
}

TEST_F(SetList, TakeGoodsOfTheChosenClassButNoOtherSets)
{
    tenant().exec("insert into pi_master (store_idx, prod_nm, virtual) values (:store, '공란', 'Y')",
                  {{"store", store1}});
    Screen& screen = open("STORE1", ShowSetGoodsRegisterForm);
    insertClass(store1, {}, Large, "새것");
    screen.command(Tool::Refresh);
    EXPECT_EQ(find<QComboBox>(screen, "EditLargeGroupName")->count(), 5);
    const struct {
        const char *large, *middle, *small;
        QStringList goods;
    } classes[] = {{"포장상품", "반찬", "반찬", {"포기김치 1kg"}},
                   {"식사", "정식", "한상", {"보리굴비정식", "제육쌈밥정식", "계란찜"}}, // no other sets
                   {"식사", "면류", "냉면", {"물냉면", "계란찜"}}};
    for (const auto& [large, middle, small, goods] : classes) {
        choose(screen, "EditLargeGroupName", large);
        choose(screen, "EditMiddleGroupName", middle);
        choose(screen, "EditSmallGroupName", small);
        EXPECT_EQ(column(screen, "GridPIMaster", "PROD_NM"), goods) << small;
    }
}

TEST_F(Sets, OrderTheirComponentsOnTheScreenAndInPrintApart)
{
    Screen& screen = openLunch();
    print("3 - seq");
    gridOf(screen, "GridPISetItem").goTo(1);
    add(screen, "계란찜");
    EXPECT_EQ(components(), "우렁된장찌개,1,3,N|계란찜,2,1,N|묵은지김치찌개,3,2,N");

    print("seq");
    for (const auto& [arrow, places] :
         {std::pair("RkImgButton2", "우렁된장찌개,1,2,N|계란찜,2,1,N|묵은지김치찌개,3,3,Y"),
          {"RkImgButton1", "우렁된장찌개,1,1,N|계란찜,2,2,N|묵은지김치찌개,3,3,Y"},
          {"BtnLargeGroupUp", "계란찜,1,2,N|우렁된장찌개,2,1,N|묵은지김치찌개,3,3,Y"},
          {"BtnLargeGroupDown", "우렁된장찌개,1,1,N|계란찜,2,2,N|묵은지김치찌개,3,3,Y"}}) {
        click(screen, arrow);
        EXPECT_EQ(components(), places) << arrow;
    }

    print("(array[2, 1, 3])[seq]");
    choose(screen, "SeqOption", "인쇄순번");
    for (int turn = 0; turn < 3; ++turn) // there, back and there again
        click(screen, "BtnLargeGroupDown");
    EXPECT_EQ(components(), "계란찜,1,1,N|우렁된장찌개,2,2,N|묵은지김치찌개,3,3,Y");
    goTo(screen, "GridPISetItem", "prod_nm", "묵은지김치찌개");
    click(screen, "BtnLargeGroupDown"); // the last one stays there
    EXPECT_EQ(components(), "계란찜,1,1,N|우렁된장찌개,2,2,N|묵은지김치찌개,3,3,Y");

    choose(screen, "SeqOption", "화면순번");
    print("4 - seq");
    messages.answers = {2};
    for (int turn = 0; turn < 2; ++turn) // the first time it is kept
        doubleClick(screen, "GridPISetItem", goTo(screen, "GridPISetItem", "prod_nm", "계란찜"));
    EXPECT_EQ(components(), "우렁된장찌개,1,2,N|묵은지김치찌개,2,1,N");
}

TEST_F(Sets, TwoUsersGiveNoPlaceTwice)
{
    Screen& screen = open("STORE1", ShowSetGoodsRegisterForm);
    type(screen, "bsSetgroupName", "누리봄 점심세트\n");
    const int line = goTo(screen, "GridPIMaster", "prod_nm", "계란찜");
    const Rival rival(
        login.database,
        "select lock_owner('I24010200001'); select add_set_component('I24010200001', 1, '000002', null)");
    doubleClick(screen, "GridPIMaster", line);
    EXPECT_EQ(column(screen, "GridPISetItem", "PROD_NM").mid(0, 2), QStringList({"청국장", "계란찜"}));
    EXPECT_EQ(column(screen, "GridPISetItem", "SEQ_PRT"), QStringList({"1", "2", "3", "4"}));
}

TEST_F(Sets, HideWhatAScheduleStoppedAndGiveItNoPlace)
{
    become("STORE1");
    tenant().exec(
        "update pi_master set use_yn = 'N' where prod_nm = '오늘의 반찬 선택' and store_idx = :own_store");
    stopSome();
    Screen& screen = open("STORE1", ShowSetGoodsRegisterForm);
    type(screen, "bsSetgroupName", "누리봄 점심세트\n");
    EXPECT_EQ(column(screen, "GridPISetItem", "PROD_NM"), QStringList{"우렁된장찌개"});
    EXPECT_EQ(column(screen, "GridSetGroupList", "PROD_NM"), QStringList{"누리봄 점심세트"});
    EXPECT_EQ(column(screen, "GridSetGroup", "PROD_G_NM"), QStringList{"찌개 선택"});

    for (const char* name :
         {"매실\n", "묵은지김치찌개\n"}) { // one of a stopped group, and one that comes back
        type(screen, "SelectProdNM", name);
        click(screen, "BtnItemAppend");
    }
    for (const char* order : {"화면순번", "인쇄순번"}) {
        choose(screen, "SeqOption", order);
        gridOf(screen, "GridPISetItem").goTo(2);
        for (const char* down : {"BtnLargeGroupDown", "RkImgButton1"}) // the last one stays there
            click(screen, down);
    }
    const QByteArray places = "select seq, seq_prt, use_yn, send_yn from pi_setitem where store_idx = "
                              "'I24010200001' and setitem_prod_no = 1 order by 1";
    EXPECT_EQ(ask(places), "1,1,Y,N|2,2,Y,N|3,3,Y,N|4,4,N,Y");
    tenant().exec("update pi_setitem set send_yn = 'Y'");
    click(screen, "BtnItemRemove");
    EXPECT_EQ(ask(places), "1,1,Y,Y|2,2,Y,Y|4,4,N,Y");

    for (const char* late : {"call remove_set_component('I24010200001', 1, '000002')",
                             "select add_set_component('I24010200001', 2, '000002', null)"}) {
        const db::Transaction step(tenant());
        EXPECT_THROW(tenant().exec(late), db::Error) << late;
    }
}

class SetGroups : public GoodsRoom {
  protected:
    // With the groups 찌개 선택 and 음료 선택. Another set of the store has groups, too.
    Screen& openLunch()
    {
        tenant().exec(
            "insert into pi_setgroup (store_idx, setgrp_prod_no, prod_g_cd, prod_g_nm, seq, use_yn) "
            "values (:store, 9, '000001', 'side', 2, 'Y'), (:store, 10, '000001', 'x', 7, 'Y')",
            {{"store", store1}}); // of another set
        Screen& screen = open("STORE1", ShowSetGoodsRegisterForm);
        type(screen, "bsSetgroupName", "누리봄 점심세트\n");
        return screen;
    }
    void add(const QString& name)
    {
        inNextDialog([&](QWidget& dialog) {
            type(dialog, "EditProd_G_NM", name);
            click(dialog, "RkImgButton3");
        });
        click(*screen, "BtnInsert");
    }
};

TEST_F(SetGroups, HaveForeignNamesAndShareNoNameInOneSet)
{
    openLunch();
    whenDialogOpens([&](QWidget& dialog) {
        type(dialog, "EditProd_G_Japan_NM", "é");
        for (const auto& [name, told] : {std::pair("Side", ""), {"SIDE", "중복된 이름이 존재합니다."}}) {
            type(dialog, "EditProd_G_NM", name);
            EXPECT_EQ(press("RkImgButton3", &dialog), told);
            EXPECT_TRUE(dialog.isVisible()) << "for the next one";
        }
        click(dialog, "BtnClose");
    });
    click(*screen, "BtnInsert");
    EXPECT_EQ(ask("select alt_string, use_yn, send_yn from pi_setgroup_alt_lang "
                  "where store_idx = :own_store and setgroup_no = 1000"),
              "%c3%a9,Y,N");
}

TEST_F(SetGroups, LeaveTheirNameWhenAScheduleStopsThem)
{
    tenant().exec("update pi_setgroup set use_yn = 'N', prod_g_nm = '옛' where setgrp_prod_no = 2");
    openLunch();
    add("옛");
    EXPECT_EQ(said(), "");
    EXPECT_EQ(ask("select seq from pi_setgroup where prod_g_nm = '옛' and use_yn = 'Y'"), "2");
}

TEST_F(SetGroups, AreNumberedInTheRangeOfTheirOwner)
{
    openLunch();
    add("점주");
    open("HEAD", ShowSetGoodsRegisterForm);
    choose(*screen, "OptionBrand", "누리봄밥상");
    goTo(*screen, "GridSetGroupList", "prod_nm", "오늘의 반찬 선택"); // has no group yet
    add("본사");
    EXPECT_EQ(ask("select prod_g_nm, setgrp_prod_no, seq, use_yn, send_yn from pi_setgroup "
                  "where prod_g_nm in ('점주', '본사') order by 2"),
              "점주,1000,3,Y,N|본사,4000,1,Y,N");
}

TEST_F(SetGroups, ChangeTheirQuantityAndPlaceAndCloseTheGapOfADeletedOne)
{
    Screen& screen = openLunch();
    gridOf(screen, "GridSetGroup").goTo(1);
    inNextDialog([](QWidget& dialog) {
        type(dialog, "EditQty", "3");
        click(dialog, "RkImgButton3");
    });
    click(screen, "BtnUpdate");
    EXPECT_EQ(column(screen, "GridSetGroup", "QTY"), QStringList({"1", "3"}));

    add("Side");
    for (const auto& [arrow, names] :
         {std::pair("RkImgButton3", QStringList{"찌개 선택", "Side", "음료 선택"}),
          {"RkImgButton4", {"찌개 선택", "음료 선택", "Side"}}}) {
        click(screen, arrow);
        EXPECT_EQ(column(screen, "GridSetGroup", "PROD_G_NM"), names);
    }

    click(screen, "RkImgButton3");
    tenant().script(R"(
        insert into pi_setgroup (store_idx, setgrp_prod_no, prod_g_cd, prod_g_nm, seq, use_yn)
        select 'I24010200003', setgrp_prod_no, prod_g_cd, 'neighbour', 9, 'Y' from pi_setgroup where setgrp_prod_no = 1000;
        insert into pi_setitem (store_idx, setitem_prod_no, prod_i_cd, use_yn) values ('I24010200003', 1000, '000001', 'Y');
        update pi_setgroup set send_yn = 'Y')");
    messages.answers = {2};
    click(screen, "BtnDelete");
    EXPECT_EQ(gridOf(screen, "GridSetGroup").lineCount(), 3);
    click(screen, "BtnDelete");
    EXPECT_EQ(ask("select setgrp_prod_no, seq, send_yn from pi_setgroup where store_idx = 'I24010200001' "
                  "order by 1"),
              "1,1,Y|2,2,N|9,2,Y|10,7,Y");
    EXPECT_EQ(ask("select seq, send_yn from pi_setgroup where prod_g_nm = 'neighbour'"), "9,Y");
    messages.texts.clear();
    keys("\n"); // deletes no other one
    EXPECT_EQ(messages.texts, QStringList());
}

TEST_F(SetGroups, AreNotDeletedWithComponents)
{
    Screen& screen = openLunch();
    EXPECT_EQ(press("BtnDelete"), "삭제할 수 없습니다.");
    add("Side");
    const QByteArray side = "select count(*) from pi_setgroup where prod_g_nm = 'Side'";
    tenant().exec("insert into pi_setitem (store_idx, setitem_prod_no, prod_i_cd, use_yn) "
                  "values (:store, 1000, '000001', 'Y')",
                  {{"store", store1}}); // by a colleague
    click(screen, "BtnDelete");
    EXPECT_EQ(ask(side), "1");
    tenant().exec("update pi_setitem set use_yn = 'N' where setitem_prod_no = 1000");
    click(screen, "BtnDelete");
    EXPECT_EQ(ask(side), "0");
}
