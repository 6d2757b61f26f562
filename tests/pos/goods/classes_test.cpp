#include "fixture.h"
#include "pos/goods/dialogs.h"

using Discounts = GoodsRoom;

class Classes : public GoodsRoom {
  protected:
    // "Tea" lies in the store's 찌개 between 장찌개 and 김치찌개. Another class of the store bears its name
    // and code, and so does one of another store, with goods in it.
    Screen& openAtTea()
    {
        tenant().script(R"(
            insert into pi_3 (store_idx, prod_l2_cd, prod_l3_nm) values ('I24010200001', '0001', 'Tea');
            update pi_3 set seq = 5 - seq where store_idx = 'I24010200001' and prod_l2_cd = '0001' and seq > 1;
            insert into pi_3 (store_idx, prod_l2_cd, prod_l3_cd, prod_l3_nm, seq)
            select o.store, o.middle, prod_l3_cd, o.name, o.place
            from pi_3, (values ('I24010200001', '0002', 'Tea', 99), ('I24010200003', '0001', 'neighbour', 1)) o (store, middle, name, place)
            where prod_l3_nm = 'Tea';
            insert into pi_master (store_idx, prod_l2_cd, prod_l3_cd)
            select store_idx, prod_l2_cd, prod_l3_cd from pi_3 where prod_l3_nm = 'neighbour';
            insert into pi_3_alt_lang (store_idx, prod_l2_cd, prod_l3_cd, alt_lang_type, alt_string)
            select store_idx, prod_l2_cd, prod_l3_cd, '001', case prod_l2_cd when '0001' then 'Caf%C3%A9' else 'twin' end
            from pi_3 where prod_l3_nm = 'Tea';
            update pi_3 set send_yn = 'Y')");
        Screen& screen = open("STORE1", ShowGoodsRegisterForm);
        goTo(screen, "GridSmallGroup", "name", "Tea");
        return screen;
    }
    static QString teas() // both of the store
    {
        return ask("select prod_l2_cd, prod_l3_nm, use_yn, send_yn from pi_3 "
                   "where store_idx = :own_store and upper(prod_l3_nm) = 'TEA' order by 1");
    }
    // As after "신규" or "수정" below the lists.
    void inDialog(bool isNew, const std::function<void(QWidget& dialog)>& act)
    {
        become("STORE1");
        inNextDialog(act);
        ShowClassDialog(nullptr, store1, {"0001", "0001"}, Small, isNew);
    }
};

TEST_F(Classes, BeginWithTheirForeignNamesAndShareNoOtherBelowOneParent)
{
    tenant().exec(
        "insert into pi_3 (store_idx, prod_l2_cd, prod_l3_nm) values ('I24010200002', '0001', 'TEA')");
    inDialog(true, [&](QWidget& dialog) {
        EXPECT_EQ(press("BtnSmallGroupSave", &dialog), "소분류 명칭을 입력해 주십시오.");
        type(dialog, "EditSmallGroup", "Tea");
        type(dialog, "EditEngAltLangProdL3Nm", "Café");
        EXPECT_EQ(press("BtnSmallGroupSave", &dialog), "소분류 [Tea] 신규 등록되었습니다");
        type(dialog, "EditSmallGroup", "TEA");
        EXPECT_EQ(press("BtnSmallGroupSave", &dialog), "소불류 [TEA] 자료가 중복되었습니다");
        picture(dialog, "classes");
        closeWith("BtnGoodsRegisterClose", dialog);
    });
    EXPECT_EQ(ask("select prod_l3_nm, alt_string from pi_3_alt_lang join pi_3 using (store_idx, prod_l2_cd, "
                  "prod_l3_cd) "
                  "where store_idx = :own_store and alt_lang_type = '001'"),
              "Tea,Caf%C3%A9");
    said();
    inDialog(false, [&](QWidget& dialog) {
        goTo(dialog, "GridSmallGroup", "name", "Tea");
        type(dialog, "EditSmallGroup", "김치찌개");
        EXPECT_EQ(press("BtnSmallGroupSave", &dialog), "[김치찌개] 자료가 중복되었습니다");
    });
}

TEST_F(Classes, AreEnteredOneBelowTheOther)
{
    Screen& screen = open("STORE1", ShowGoodsRegisterForm);
    for (const auto& [button, level, name] : {std::tuple("BtnLargeGroupInsert", "Large", "빈"),
                                              {"bsSkinButton4", "Middle", "정식"}, // as elsewhere
                                              {"BtnSmallGroupInsert", "Small", "정식"}}) {
        inNextDialog([level = QByteArray(level), name = name](QWidget& dialog) {
            type(dialog, "Edit" + level + "Group", name);
            click(dialog, "Btn" + level + "GroupSave");
        });
        click(screen, button);
    }
    for (const Level level : levels)
        EXPECT_EQ(
            gridOf(screen, ("Grid" + levelObjects[level] + "Group").toLatin1()).currentRow()->text("name"),
            level == Large ? "빈" : "정식");
}

TEST_F(Classes, ChangePlacesWithTheirNeighboursAndAreRenamedWithoutTheirNamesakes)
{
    Screen& screen = openAtTea();
    inNextDialog([](QWidget& dialog) {
        for (const char* arrow : {"BtnSmallGroupUp", "BtnSmallGroupUp", "BtnSmallGroupDown",
                                  "BtnMiddleGroupDown", "BtnLargeGroupDown"})
            click(dialog, arrow);
    });
    click(screen, "BtnSmallGroupInsert");
    EXPECT_EQ(column(screen, "GridLargeGroup", "NAME"),
              QStringList({"일품요리", "식사", "주류·음료", "포장상품"}));
    EXPECT_EQ(column(screen, "GridMiddleGroup", "NAME"), QStringList({"정식", "찌개", "면류"}));
    EXPECT_EQ(column(screen, "GridSmallGroup", "NAME"), QStringList({"장찌개", "Tea", "김치찌개"}));

    tenant().exec("update pi_3 set send_yn = 'Y'");
    inNextDialog([&](QWidget& dialog) {
        for (const QString name : {"김치찌개", "Tea"}) {
            goTo(dialog, "GridSmallGroup", "name", name);
            EXPECT_EQ(textOf(dialog, "EditSmallGroup"), name);
        }
        EXPECT_EQ(textOf(dialog, "EditEngAltLangProdL3Nm"), "Café");
        type(dialog, "EditSmallGroup", "tea");
        type(dialog, "EditEngAltLangProdL3Nm", "Tee");
        EXPECT_EQ(press("BtnSmallGroupSave", &dialog), "[tea] 수정되었습니다");
    });
    click(screen, "BtnSmallGroupEdit");
    EXPECT_EQ(column(screen, "GridSmallGroup", "NAME"), QStringList({"장찌개", "tea", "김치찌개"}));
    EXPECT_EQ(teas(), "0001,tea,Y,N|0002,Tea,Y,Y");
    EXPECT_EQ(
        ask("select alt_string from pi_3_alt_lang where store_idx = 'I24010200001' and alt_lang_type = '001' "
            "order by prod_l2_cd"),
        "Tee|twin");
}

TEST_F(Classes, KeepATypedNameWhileAnotherIsSaved)
{
    inDialog(false, [](QWidget& dialog) {
        type(dialog, "EditSmallGroup", "된장");
        type(dialog, "EditMiddleGroup", "국·찌개");
        click(dialog, "BtnMiddleGroupSave"); // reads the other lists, too
        EXPECT_EQ(textOf(dialog, "EditSmallGroup"), "된장");
        click(dialog, "BtnSmallGroupSave");
    });
    EXPECT_EQ(messages.last(), "[된장] 수정되었습니다");
}

TEST_F(Classes, AreStoppedAndDeletedWithoutTheirNamesakes)
{
    Screen& screen = openAtTea();
    gridOf(screen, "GridSmallGroup").setFocus();
    click(screen, "bsSkinButton2");
    EXPECT_EQ(teas(), "0001,Tea,N,N|0002,Tea,Y,Y");
    EXPECT_EQ(column(screen, "GridSmallGroup", "YN_TXT"), QStringList({"사용", "중지", "사용"}));
    EXPECT_EQ(ask("select use_yn, send_yn from pi_3 where prod_l3_nm = 'neighbour'"), "Y,Y");

    tenant().exec("update pi_3 set send_yn = 'Y'");
    messages.answers = {2};
    for (int turn = 0; turn < 2; ++turn) // the first time it is kept
        click(screen, "BtnSmallGroupDelete");
    EXPECT_EQ(gridOf(screen, "GridSmallGroup").currentRow()->text("name"), "김치찌개");
    EXPECT_TRUE(gridOf(screen, "GridSmallGroup").hasFocus()); // Enter deletes no other one
    EXPECT_EQ(ask("select prod_l3_nm, seq, use_yn, send_yn from pi_3 where store_idx = 'I24010200001' and "
                  "(seq = 99 or prod_l2_cd = '0001') order by 2"),
              "장찌개,1,Y,Y|김치찌개,2,Y,N|Tea,99,Y,Y");
    EXPECT_EQ(ask("select use_yn, send_yn from pi_3 where prod_l3_nm = 'neighbour'"), "Y,Y");
    EXPECT_EQ(ask("select alt_string from pi_3_alt_lang where alt_string in ('Caf%C3%A9', 'twin')"), "twin");
}

TEST_F(Classes, LeaveTheCursorOnTheOneBeforeWhenTheLastIsDeleted)
{
    insertClass(store1, {}, Large, "빈");
    Screen& screen = open("STORE1", ShowGoodsRegisterForm);
    goTo(screen, "GridLargeGroup", "name", "빈");
    inNextDialog([](QWidget& dialog) { click(dialog, "BtnLargeGroupDelete"); });
    click(screen, "BtnLargeGroupEdit");
    EXPECT_EQ(gridOf(screen, "GridLargeGroup").currentRow()->text("name"), "포장상품");
}

TEST_F(Classes, AreNotDeletedWhileSomethingLiesBelow)
{
    open("STORE1", ShowGoodsRegisterForm);
    EXPECT_EQ(press("BtnLargeGroupDelete"), "중분류 또는 상품마스터에 자료가 \n존재하여 삭제할 수 없습니다.");
    ClassPath path;
    for (const Level level : levels)
        path[level] = insertClass(store1, path, level, "빈");
    // Those of another store don't count.
    query(R"(with middle as (insert into pi_2 (store_idx, prod_l1_cd) values ('I24010200003', :class_1))
             insert into pi_3 (store_idx, prod_l2_cd) values ('I24010200003', :class_2))",
          classValues(store1, path));
    const auto remove = [&](Level level) {
        return query("call pi_delete(:owner, :level, :class_1, :class_2, :class_3, null, null, null, null)",
                     classValues(store1, path, level))
            .text(0, 0);
    };
    for (const Level level : levels) // classes
        EXPECT_EQ(remove(level), level == Small ? "1" : "-1");
    for (const Level level : {Middle, Large}) { // or goods
        tenant().exec("insert into pi_master (store_idx, prod_cd, prod_l1_cd, prod_l2_cd) values (:store, "
                      "'x', :large, :middle)",
                      {{"store", store1},
                       {"large", path[Large]},
                       {"middle", level == Middle ? path[Middle] : QString()}});
        EXPECT_EQ(remove(level), "-1");
        tenant().exec("delete from pi_master where prod_cd = 'x'");
        if (level == Middle) remove(level);
    }
}

TEST_F(Classes, AreNotDeletedOnceGoodsWereSoldInThem)
{
    tenant().exec("insert into os_order (store_idx, prod_l1_cd) values (:store, :class)",
                  {{"store", store1}, {"class", insertClass(store1, {}, Large, "빈")}});
    Screen& screen = open("STORE1", ShowGoodsRegisterForm);
    goTo(screen, "GridLargeGroup", "name", "빈");
    EXPECT_EQ(press("BtnLargeGroupDelete"),
              "판매 내역이 존재하여 삭제할 수 없습니다.\n대신 중지해 주십시오.");
}

TEST_F(Classes, TakeAlongOnlyTheirOwnGoodsWhenTheyMove)
{
    tenant().script(R"(
        insert into pi_2_alt_lang (store_idx, prod_l1_cd, prod_l2_cd, alt_lang_type, alt_string)
        select store_idx, prod_l1_cd, prod_l2_cd, '001', prod_l2_nm from pi_2 where store_idx = 'B24010200001';
        insert into dc_master (store_idx, dcmst_cd, prodl1cd, prodl2cd)
        select store_idx, 'c' || prod_l2_cd, prod_l1_cd, prod_l2_cd from pi_2 where store_idx = 'B24010200001';
        update pi_2 set send_yn = 'Y')");
    const auto move = [](QWidget& dialog) {
        EXPECT_EQ(gridOf(dialog, "RightGridLargeGroup").lineCount(), 4);
        goTo(dialog, "RightGridLargeGroup", "code", "0002");
        gridOf(dialog, "LeftGridMiddleGroup").setFocus();
        click(dialog, "BtnFromLeftToRight");
        EXPECT_EQ(column(dialog, "RightGridMiddleGroup", "NAME").last(), "찌개");
        goTo(dialog, "RightGridMiddleGroup", "name", "볶음");
        gridOf(dialog, "RightGridMiddleGroup").setFocus();
        click(dialog, "BtnFromRightToLeft");
        EXPECT_EQ(column(dialog, "LeftGridMiddleGroup", "NAME"), QStringList({"정식", "면류", "볶음"}));
        picture(dialog, "move");
        closeWith("BtnClose", dialog);
    };
    inNextDialog([&](QWidget& classes) {
        inNextDialog(move);
        click(classes, "BtnGroupMove");
    });
    ShowClassDialog(nullptr, brand1, {}, Large, false);
    EXPECT_EQ(ask("select prod_l1_cd from pi_master where store_idx = 'B24010200001' and prod_nm in "
                  "('청국장', '계란찜') order by prod_nm"),
              "0001|0002");
    EXPECT_EQ(ask(R"(select m.prod_l1_cd, m.seq, m.send_yn, prod_l2_nm, l.prod_l1_cd, l.send_yn, prodl1cd
                        from pi_2 m join pi_2_alt_lang l using (store_idx, prod_l2_cd)
                        join dc_master d on d.store_idx = m.store_idx and dcmst_cd = 'c' || prod_l2_cd
                        where m.store_idx = 'B24010200001' and m.prod_l1_cd < '0003' order by 1, 2)"),
              "0001,1,N,정식,0001,,0001|0001,2,N,면류,0001,,0001|0001,3,N,볶음,0001,N,0001|"
              "0002,4,Y,구이,0002,,0002|0002,5,N,전,0002,,0002|0002,6,N,찌개,0002,N,0002");
}

TEST_F(Classes, MoveWithoutTheirNamesakes)
{
    tenant().script(R"(
        insert into pi_2 (store_idx, prod_l1_cd, prod_l2_cd, prod_l2_nm)
        values ('B24010200001', '0001', '0801', 'from'), ('B24010200001', '0001', '0802', 'other'), ('B24010200001', '0002', '0803', 'to');
        insert into pi_3 (store_idx, prod_l2_cd, prod_l3_cd, prod_l3_nm)
        values ('B24010200001', '0801', '0801', 'goes'), ('B24010200001', '0802', '0801', 'stays');
        insert into pi_3_alt_lang (store_idx, prod_l2_cd, prod_l3_cd, alt_lang_type, alt_string, send_yn)
        select o.*, prod_l2_cd, prod_l3_cd, '001', prod_l3_nm, 'Y'
        from pi_3, (values ('B24010200001'), ('I24010200002')) o where prod_l3_cd = '0801';
        insert into pi_master (store_idx, prod_l1_cd, prod_l2_cd, prod_l3_cd, prod_nm, send_yn)
        select store_idx, '0001', prod_l2_cd, prod_l3_cd, prod_l3_nm, 'Y' from pi_3 where prod_l3_cd = '0801'
        union all select 'B24010200001', '0001', '0801', '0804', 'sibling', 'Y';
        insert into dc_master (store_idx, dcmst_cd, prodl1cd, prodl2cd, prodl3cd, prodcd)
        select store_idx, 'g' || prod_nm, prod_l1_cd, prod_l2_cd, prod_l3_cd, prod_cd from pi_master where prod_l3_cd = '0801'
        union all select store_idx, 'c' || prod_l3_nm, '0001', prod_l2_cd, prod_l3_cd, null from pi_3 where prod_l3_cd = '0801'
        union all select 'B24010200001', 'sibling', '0001', '0801', '0804', null;
        update dc_master set send_yn = 'Y';
        insert into pi_master (store_idx, prod_cd, prod_l1_cd, prod_l2_cd, prod_l3_cd, prod_nm, send_yn)
        select 'I24010200002', prod_cd, prod_l1_cd, prod_l2_cd, prod_l3_cd, prod_nm, 'Y' from pi_master where prod_l2_cd > '0800';
        insert into dc_master (store_idx, dcmst_cd, prodl1cd, prodl2cd, prodl3cd, prodcd, send_yn)
        select 'I24010200002', dcmst_cd, prodl1cd, prodl2cd, prodl3cd, prodcd, 'Y' from dc_master where prodl2cd > '0800')");
    inNextDialog([](QWidget& dialog) {
        goTo(dialog, "RightGridLargeGroup", "code", "0002");
        goTo(dialog, "RightGridMiddleGroup", "code", "0803");
        gridOf(dialog, "LeftGridSmallGroup").setFocus();
        click(dialog, "BtnFromLeftToRight");
    });
    ShowClassMove(nullptr, brand1, {"0001", "0801"});
    EXPECT_EQ(
        ask("select prod_nm, prod_l1_cd, prod_l2_cd, send_yn from pi_master where store_idx = 'B24010200001' "
            "and prod_l2_cd > '0800' order by 1"),
        "goes,0002,0803,N|sibling,0001,0801,Y|stays,0001,0802,Y");
    EXPECT_EQ(ask("select alt_string, prod_l2_cd, send_yn from pi_3_alt_lang where prod_l3_cd = '0801' "
                  "order by store_idx, 1"),
              "goes,0803,N|stays,0802,Y|goes,0801,Y|stays,0802,Y");
    EXPECT_EQ(
        ask("select dcmst_cd, prodl1cd, prodl2cd, send_yn from dc_master where store_idx = 'B24010200001' "
            "and prodl2cd > '0800' "
            "order by 1"),
        "cgoes,0002,0803,N|cstays,0001,0802,Y|ggoes,0002,0803,N|gstays,0001,0802,Y|sibling,0001,0801,Y");
    EXPECT_EQ(ask("select seq, send_yn from pi_3 where prod_l3_nm = 'goes'"), "1,N");
    EXPECT_EQ(ask("select send_yn from pi_master where store_idx = 'I24010200002' and prod_l2_cd > '0800' "
                  "union select send_yn from dc_master where store_idx = 'I24010200002'"),
              "Y");
}

TEST_F(Classes, GoBelowNoneThatIsGone)
{
    login.keepChanges(); // a refusal ends a transaction
    EXPECT_THROW(insertClass(brand1, {"0001", "9999"}, Small, "늦은"), db::Error);
    for (const char* gone : {"'0001', '0001', '0999'", "'0999', '0001', '0002'"}) // the parent, the class
        EXPECT_THROW(tenant().exec("call move_goods_class('B24010200001', 3, " + QByteArray(gone) + ")"),
                     db::Error)
            << gone;
}

TEST_F(Classes, HandedDownStandBesideThoseOfTheStore)
{
    const auto addClasses = [](const QString& owner, const QString& name) {
        ClassPath path;
        for (const Level level : levels)
            path[level] = insertClass(owner, path, level, name);
        return classValues(owner, path);
    };
    addClasses(store1, "점주");
    // Before stores had a range of their own, they took the codes that their brand would give next.
    addClasses(brand1, "예전");
    for (const QByteArray table : {"pi_1", "pi_2", "pi_3"})
        tenant().exec("update " + table + " set store_idx = 'I24010200001' where prod_l" + table.back() +
                      "_nm = '예전'");
    query(R"(insert into pi_master (store_idx, prod_cd, prod_nm, prod_l1_cd, prod_l2_cd, prod_l3_cd)
             values (:owner, '000777', '팥빙수', :class_1, :class_2, :class_3))",
          addClasses(brand1, "본사"));
    tenant().exec("call hand_down_goods('B24010200001', '{I24010200001}', '{000777}', true)");
    EXPECT_EQ(
        ask(
            R"(select prod_l1_nm, prod_l2_nm, prod_l3_nm from pi_master join pi_1 using (store_idx, prod_l1_cd)
                        join pi_2 using (store_idx, prod_l2_cd) join pi_3 using (store_idx, prod_l3_cd)
                        where store_idx = 'I24010200001' and prod_cd = '000777')"),
        "본사,본사,본사");
}

TEST_F(Discounts, FollowTheirGoodsIntoAnotherClass)
{
    tenant().script(R"(
        insert into dc_master (store_idx, dcmst_cd, prodl1cd, prodl2cd, prodl3cd, prodcd, send_yn)
        select store_idx, 'stew', prod_l1_cd, prod_l2_cd, prod_l3_cd, prod_cd, 'Y'
        from pi_master where prod_cd = '000002' and store_idx in ('B24010200001', 'I24010200002');
        update pi_master set prod_l1_cd = '0002', prod_l2_cd = '0803', prod_l3_cd = '0804'
        where store_idx = 'B24010200001' and prod_cd = '000002')");
    EXPECT_EQ(ask("select prodl1cd, prodl2cd, prodl3cd, send_yn from dc_master where dcmst_cd = 'stew' order "
                  "by store_idx"),
              "0002,0803,0804,N|0001,0001,0001,Y");
}

TEST_F(Discounts, ThatCameBeforeTheirClassFindItWhereTheBrandHasMovedIt)
{
    // The brand has moved one small class 0801 from 0801 to 0803, and left its namesake in 0802.
    tenant().script(R"(
        insert into pi_3 (store_idx, prod_l2_cd, prod_l3_cd) values ('B24010200001', '0803', '0801'), ('B24010200001', '0802', '0801');
        insert into dc_master (store_idx, dcmst_cd, prodl1cd, prodl2cd, prodl3cd, prodcd, send_yn) values
            ('I24010200001', 'small', '0001', '0801', '0801', null, 'Y'), ('I24010200001', 'namesake', '0001', '0802', '0801', null, 'Y'),
            ('I24010200001', 'middle', '0001', '0803', null, null, 'Y'), ('I24010200001', 'on goods', '0001', '0803', null, '0999', 'Y'),
            ('I24010200002', 'other store', '0001', '0803', null, null, 'Y');
        insert into pi_2 (store_idx, prod_l1_cd, prod_l2_cd) values ('I24010200001', '0002', '0803');
        insert into pi_3 (store_idx, prod_l2_cd, prod_l3_cd) values ('I24010200001', '0803', '0801'))");
    EXPECT_EQ(
        ask("select dcmst_cd, prodl1cd, prodl2cd, send_yn from dc_master where prodl2cd > '0800' order by 1"),
        "middle,0002,0803,N|namesake,0001,0802,Y|on goods,0001,0803,Y|other "
        "store,0001,0803,Y|small,0002,0803,N");
}

TEST_F(Discounts, ThatCameBeforeTheirGoodsTakeOverTheirClasses)
{
    tenant().script(R"(
        insert into dc_master (store_idx, dcmst_cd, prodl1cd, prodl2cd, prodl3cd, prodcd, send_yn) values
            ('I24010200001', 'goods', '0001', null, null, '0901', 'Y'), ('I24010200001', 'in place', '0002', '0803', '0801', '0901', 'Y'),
            ('I24010200002', 'other store', '0001', null, null, '0901', 'Y');
        insert into pi_master (store_idx, prod_cd, prod_l1_cd, prod_l2_cd, prod_l3_cd)
        values ('I24010200001', '0901', '0002', '0803', '0801'))");
    EXPECT_EQ(ask("select dcmst_cd, prodl1cd, prodl2cd, prodl3cd, send_yn from dc_master where prodcd = "
                  "'0901' order by 1"),
              "goods,0002,0803,0801,N|in place,0002,0803,0801,Y|other store,0001,,,Y");
}
