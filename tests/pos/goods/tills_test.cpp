#include "components/controls/RkImgButton.h"
#include "components/controls/RkImgTable.h"
#include "components/controls/RkImgTableEdit.h"
#include "fixture.h"
#include "pos/goods/dialogs.h"

#include <QPlainTextEdit>
#include <QRegularExpression>

using Sets = GoodsRoom;
using Keys = GoodsRoom;
using Seats = GoodsRoom;
using Recipes = GoodsRoom;

TEST_F(Sets, ComponentsKeepTheirPlacesWithoutGaps)
{
    tenant().exec("insert into pi_master (store_idx, prod_nm, virtual) values (:store, '공란', 'Y')",
                  {{"store", store1}});
    Screen& screen = open("STORE1", ShowSetGoodsRegisterForm);
    const QByteArray places = R"(select prod_nm, i.seq, seq_prt, i.send_yn from pi_setitem i
        join pi_master g on g.store_idx = i.store_idx and prod_cd = prod_i_cd
        where i.store_idx = 'I24010200001' and setitem_prod_no = 1 order by i.seq)";
    tenant().script(R"(
        insert into pi_setgroup (store_idx, setgrp_prod_no, prod_g_cd, prod_g_nm, seq, use_yn)
        values ('I24010200001', 9, '000001', '다른 세트', 1, 'Y');
        insert into pi_setitem (store_idx, setitem_prod_no, prod_i_cd, seq, seq_prt, use_yn, send_yn)
        select n.*, prod_cd, 5 + row_number() over (), 5 + row_number() over (), 'Y', 'Y'
        from pi_master g, (values ('I24010200001', 9), ('I24010200003', 1)) n
        where g.store_idx = 'I24010200001' and prod_nm in ('우렁된장찌개', '묵은지김치찌개', '계란찜');
        with own as (delete from pi_setitem where store_idx = 'I24010200001' and setitem_prod_no = 1 returning *)
        insert into pi_setitem select * from own)"); // behind the others
    const QByteArray ofOtherGroups = "select * from pi_setitem where setitem_prod_no = 9 or store_idx = "
                                     "'I24010200003' order by store_idx, setitem_prod_no, prod_i_cd, seq";
    const QString before = ask(ofOtherGroups);
    inNextDialog([](QWidget& picker) { click(picker, "BtnOK"); });
    type(screen, "bsSetgroupName", "반찬\n");
    EXPECT_EQ(gridOf(screen, "GridSetGroupList").currentRow()->text("prod_nm"), "오늘의 반찬 선택");
    type(screen, "bsSetgroupName", "누리봄 점심세트\n");
    EXPECT_EQ(captioned(screen, "GridSetGroupList", gridOf(screen, "GridSetGroupList").currentLine()),
              "상품코드 000025|상품명칭 누리봄 점심세트|단가 15,000|선택/세트 선택상품");
    const QByteArray setting = "update pi_setitem set send_yn = 'Y', seq_prt = ",
                     ofGroup = " where store_idx = 'I24010200001' and setitem_prod_no = 1";
    tenant().exec(setting + "3 - seq" + ofGroup); // printed in another order
    gridOf(screen, "GridPISetItem").goTo(1);
    doubleClick(screen, "GridPIMaster", goTo(screen, "GridPIMaster", "prod_nm", "계란찜"));
    EXPECT_EQ(ask(places), "우렁된장찌개,1,3,N|계란찜,2,1,N|묵은지김치찌개,3,2,N");
    tenant().exec(setting + "seq" + ofGroup);
    click(screen, "RkImgButton2");
    click(screen, "RkImgButton1");
    click(screen, "BtnLargeGroupUp");
    EXPECT_EQ(ask(places), "계란찜,1,2,N|우렁된장찌개,2,1,N|묵은지김치찌개,3,3,Y");
    click(screen, "BtnLargeGroupDown");
    EXPECT_EQ(ask(places), "우렁된장찌개,1,1,N|계란찜,2,2,N|묵은지김치찌개,3,3,Y");
    click(screen, "RkImgButton2");
    choose(screen, "SeqOption", "인쇄순번");
    tenant().exec("update pi_setitem set send_yn = 'Y'" + ofGroup);
    click(screen, "BtnLargeGroupDown");
    click(screen, "BtnLargeGroupDown");
    click(screen, "BtnLargeGroupDown");
    EXPECT_EQ(ask(places), "계란찜,1,1,N|우렁된장찌개,2,2,N|묵은지김치찌개,3,3,Y");
    goTo(screen, "GridPISetItem", "prod_nm", "묵은지김치찌개");
    click(screen, "BtnLargeGroupDown"); // the last one stays there
    EXPECT_EQ(ask(places), "계란찜,1,1,N|우렁된장찌개,2,2,N|묵은지김치찌개,3,3,Y");
    tenant().exec(setting + "4 - seq" + ofGroup);
    messages.answers = {2};
    for (int turn = 0; turn < 2; ++turn) // the first time it is kept
        doubleClick(screen, "GridPISetItem", goTo(screen, "GridPISetItem", "prod_nm", "우렁된장찌개"));
    EXPECT_EQ(ask(places), "계란찜,1,2,N|묵은지김치찌개,2,1,N");
    EXPECT_EQ(ask(ofOtherGroups), before);
    type(screen, "SelectProdNM", "매실\n");
    click(screen, "BtnItemAppend");
    EXPECT_EQ(messages.last(), "이미 존재합니다.");
    EXPECT_EQ(captioned(screen, "GridSetGroup", 0), "중그룹 명칭 찌개 선택|수량 1");
    EXPECT_EQ(captioned(screen, "GridPISetItem", 0), "상 품 명 묵은지김치찌개|화면순번 2|인쇄순번 1");
    EXPECT_EQ(captioned(screen, "GridPIMaster", 0), "상품명칭 매실차|단가 4,000");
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

TEST_F(Sets, WhatAScheduleStoppedIsNotListedAndCanComeBack)
{
    tenant().script(R"(insert into pi_setgroup (store_idx, setgrp_prod_no, prod_g_cd, prod_g_nm, use_yn)
                       values ('I24010200001', 9, '000001', '다른 세트', 'Y');
                       update pi_master set use_yn = 'N' where prod_nm = '오늘의 반찬 선택' and store_idx = 'I24010200001';
                       update pi_setgroup set use_yn = 'N', prod_g_nm = '옛' where setgrp_prod_no = 2;
                       update pi_setitem set send_yn = 'Y', use_yn = case when setitem_prod_no = 1 and seq = 2 then 'N' else 'Y' end;
                       insert into pi_setitem (store_idx, setitem_prod_no, prod_i_cd, seq, seq_prt, use_yn, send_yn)
                       values ('I24010200001', 1, '000002', 4, 4, 'N', 'Y'))");
    Screen& screen = open("STORE1", ShowSetGoodsRegisterForm);
    type(screen, "bsSetgroupName", "누리봄 점심세트\n");
    EXPECT_EQ(column(screen, "GridPISetItem", "PROD_NM"), QStringList{"우렁된장찌개"});
    EXPECT_EQ(column(screen, "GridSetGroupList", "PROD_NM"), QStringList{"누리봄 점심세트"});
    EXPECT_EQ(column(screen, "GridSetGroup", "PROD_G_NM"), QStringList{"찌개 선택"});
    for (const char* name : {"매실\n", "묵은지김치찌개\n"}) {
        type(screen, "SelectProdNM", name);
        click(screen, "BtnItemAppend");
    }
    for (const char* order : {"화면순번", "인쇄순번"}) {
        choose(screen, "SeqOption", order);
        gridOf(screen, "GridPISetItem").goTo(2);
        for (const char* down : {"BtnLargeGroupDown", "RkImgButton1"}) // the last one stays there
            click(screen, down);
    }
    for (const char* late : {"call remove_set_component('I24010200001', 1, '000002')",
                             "select add_set_component('I24010200001', 2, '000002', null)"})
        EXPECT_THROW(tenant().exec(late), db::Error) << late;
    const QByteArray places = "select seq, seq_prt, use_yn, send_yn from pi_setitem where store_idx = "
                              "'I24010200001' and setitem_prod_no = 1 order by 1";
    EXPECT_EQ(ask(places), "1,1,Y,N|2,2,Y,N|3,3,Y,N|4,4,N,Y");
    tenant().exec("update pi_setitem set send_yn = 'Y'");
    click(screen, "BtnItemRemove");
    EXPECT_EQ(ask(places), "1,1,Y,Y|2,2,Y,Y|4,4,N,Y");
    said();
    inNextDialog([](QWidget& dialog) {
        type(dialog, "EditProd_G_NM", "옛");
        click(dialog, "RkImgButton3");
    });
    EXPECT_EQ(press("BtnInsert"), "");
    const QByteArray old = "select seq from pi_setgroup where prod_g_nm = '옛' and use_yn = 'Y'";
    EXPECT_EQ(ask(old), "2");
    goTo(screen, "GridSetGroup", "prod_g_nm", "옛");
    tenant().exec("insert into pi_setitem (store_idx, setitem_prod_no, prod_i_cd, use_yn) "
                  "values (:store, 1000, '000001', 'Y')",
                  {{"store", store1}}); // by a colleague
    click(screen, "BtnDelete");
    EXPECT_EQ(ask(old), "2");
    tenant().exec("update pi_setitem set use_yn = 'N' where setitem_prod_no = 1000");
    click(screen, "BtnDelete");
    EXPECT_EQ(ask(old), "");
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

TEST_F(Sets, GroupsAreNumberedInTheRangeOfTheirOwner)
{
    tenant().exec("insert into pi_setgroup (store_idx, setgrp_prod_no, prod_g_cd, prod_g_nm, seq, use_yn) "
                  "values (:store, 9, '000001', 'side', 2, 'Y'), (:store, 10, '000001', 'x', 7, 'Y')",
                  {{"store", store1}}); // of another set
    Screen& screen = open("STORE1", ShowSetGoodsRegisterForm);
    whenDialogOpens([&](QWidget& dialog) {
        for (const char* name : {"Side", "SIDE"}) {
            type(dialog, "EditProd_G_NM", name);
            type(dialog, "EditProd_G_Japan_NM", "é");
            click(dialog, "RkImgButton3");
            EXPECT_TRUE(dialog.isVisible()); // for the next one
        }
        click(dialog, "BtnClose");
    });
    click(screen, "BtnInsert");
    EXPECT_EQ(messages.texts.value(0), "중복된 이름이 존재합니다.");
    click(screen, "RkImgButton3");
    click(screen, "RkImgButton4");
    EXPECT_EQ(column(screen, "GridSetGroup", "PROD_G_NM").last(), "Side");
    click(screen, "RkImgButton3");
    EXPECT_EQ(
        ask(
            R"(select setgrp_prod_no, seq, g.use_yn, g.send_yn, alt_string, a.use_yn, a.send_yn from pi_setgroup g
                        join pi_setgroup_alt_lang a on a.store_idx = g.store_idx and setgroup_no = setgrp_prod_no where prod_g_nm = 'Side')"),
        "1000,2,Y,N,%c3%a9,Y,N");
    inNextDialog([](QWidget& dialog) {
        type(dialog, "EditQty", "3");
        click(dialog, "RkImgButton3");
    });
    click(screen, "BtnUpdate");
    EXPECT_EQ(column(screen, "GridSetGroup", "QTY"), QStringList({"1", "3", "1"}));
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
    click(screen, "BtnDelete");
    EXPECT_EQ(messages.last(), "삭제할 수 없습니다.");
    said();
    EXPECT_EQ(press("btnImage"), "본사 선택메뉴만 사용할수 있습니다.");
}

TEST_F(Sets, ABitmapIsStoredAsJpeg)
{
    tenant().exec(
        "update pi_master set prod_gb = '09' where prod_nm = '오늘의 반찬 선택' and store_idx = :brand",
        {{"brand", brand1}});
    tenant().exec("insert into pi_master (store_idx, prod_nm, prod_gb, virtual, use_yn) "
                  "values (:brand, '공란', '01', 'Y', 'Y'), (:brand, '옛 세트', '01', 'N', 'N')",
                  {{"brand", brand1}});
    tenant().exec("insert into pi_sltitem (store_idx, prod_cd, bigo, send_yn) " // of another brand
                  "select 'B24010200002', prod_cd, 'other', 'Y' from pi_master where store_idx = :brand and "
                  "prod_gb <> '00'",
                  {{"brand", brand1}});
    tenant().exec("update pi_sltitem set image_data = 'old' where store_idx = :brand", {{"brand", brand1}});
    Screen& sets = open("HEAD", ShowSetGoodsRegisterForm);
    choose(sets, "OptionBrand", "누리봄밥상");
    goTo(sets, "GridSetGroupList", "prod_nm", "오늘의 반찬 선택"); // has no group yet
    inNextDialog([](QWidget& dialog) {
        type(dialog, "EditProd_G_NM", "본사");
        click(dialog, "RkImgButton3");
    });
    click(sets, "BtnInsert");
    EXPECT_EQ(ask("select setgrp_prod_no, seq from pi_setgroup where prod_g_nm = '본사'"), "4000,1");
    inNextDialog([&](QWidget& dialog) {
        EXPECT_EQ(column(dialog, "GridSetGroupList", "PROD_NM"),
                  QStringList({"누리봄 점심세트", "오늘의 반찬 선택"}));
        picture(dialog, "images");
        QImage(9, 9, QImage::Format_RGB32).save(folder.filePath("other.bmp"));
        chooseFile(folder.filePath("other.bmp"));
        click(dialog, "brnImage");
        EXPECT_EQ(find<QPlainTextEdit>(dialog, "Memo1")->toPlainText(), "찌개와 음료를 하나씩 고르세요.");
        gridOf(dialog, "GridSetGroupList").goTo(1);
        EXPECT_EQ(find<QPlainTextEdit>(dialog, "Memo1")->toPlainText(), "");
        click(dialog, "btnSave");
        EXPECT_EQ(said(), "이미지가 없습니다.");
        for (const QSize size : {QSize(271, 250), {270, 251}, {270, 250}}) {
            QImage image(size, QImage::Format_RGB32);
            image.fill(Qt::blue);
            image.save(folder.filePath("menu.bmp"));
            chooseFile(folder.filePath("menu.bmp"));
            click(dialog, "brnImage");
            const bool fits = size == QSize(270, 250);
            EXPECT_EQ(find<QLabel>(dialog, "Image2")->pixmap().size() == size, fits);
            find<QPlainTextEdit>(dialog, "Memo1")->setPlainText("고르세요");
            click(dialog, "btnSave");
        }
        EXPECT_EQ(find<QPlainTextEdit>(dialog, "Memo1")->toPlainText(), "고르세요");
        EXPECT_EQ(find<QLabel>(dialog, "Image2")->pixmap().size(), QSize(270, 250));
        const db::Rows saved = tenant().query("select image_data from pi_sltitem where send_yn = 'N'");
        EXPECT_EQ(QImage::fromData(saved.first().bytes("image_data")).width(), 270);
        EXPECT_TRUE(saved.first().bytes("image_data").startsWith("\xff\xd8"));
        click(dialog, "btnDelete");
        EXPECT_EQ(ask("select prod_cd from pi_sltitem where store_idx = 'B24010200001'"), "000025");
        gridOf(dialog, "GridSetGroupList").goTo(0); // it has one already
        chooseFile(folder.filePath("menu.bmp"));
        click(dialog, "brnImage");
        click(dialog, "btnSave");
        closeWith("btnClose", dialog);
    });
    click(sets, "btnImage");
    EXPECT_EQ(messages.texts.size(), 4);
    EXPECT_EQ(messages.last(), "이미지가 없습니다.");
    EXPECT_EQ(
        ask("select prod_cd, send_yn, image_data <> 'old' from pi_sltitem where store_idx = 'B24010200001'"),
        "000025,N,t");
    EXPECT_EQ(ask("select count(*) from pi_sltitem where bigo = 'other' and image_data is null"), "4");
}

TEST_F(Keys, ChangePlacesAcrossPagesAndMakeRoomForBlanks)
{
    // Small classes are numbered within their middle class.
    tenant().script(R"(
        update pi_master set use_yn = 'N' where prod_nm = '치즈 소';
        update pi_3 set prod_l3_cd = '0001' where store_idx = 'I24010200011' and prod_l3_nm in ('사리', '볶음밥');
        update pi_master set prod_l3_cd = '0001' where store_idx = 'I24010200011' and prod_nm in ('당면사리', '누룽지볶음밥');
        insert into pi_1 (store_idx, prod_l1_nm, seq, use_yn) values ('I24010200011', '옛', 0, 'N');
        update pi_master set prod_l1_cd = '0001', seq = 0 where store_idx = 'I24010200011' and prod_cd = '001771';
        update pi_master set seq = seq + 500 where store_idx <> 'I24010200011')");
    const QByteArray ofStore = " where store_idx = 'I24010200011'";
    // Keys that stand elsewhere, and those that have moved without a mark for the tills or the other way
    // round.
    const auto misplaced = [&](const QByteArray& place) {
        const QString found = ask("select prod_nm from pi_master" + ofStore + " and (seq <> " + place +
                                  " or (seq <> sn::integer) <> (send_yn = 'N' and upd_dt > '2015-01-02'))");
        tenant().exec("update pi_master set sn = seq, send_yn = 'Y', upd_dt = '2015-01-02'" + ofStore);
        return found;
    };
    misplaced("seq");
    const QByteArray ofOthers =
        "select md5(string_agg(g::text, '' order by store_idx, prod_cd)) from pi_master g "
        "where store_idx <> 'I24010200011'";
    QString before = ask(ofOthers);
    Screen& screen = open("STORE11", ShowGoodsKeySetupForm);
    const auto key = [&](const char* name) { return find<TRkImgButton>(screen, name)->Txt(); };
    click(screen, "BtnLargeMenu02");
    click(screen, "BtnMiddleMenu02");
    EXPECT_EQ(key("BtnGoodsMenu01"), "누룽지볶음밥");
    EXPECT_EQ(QStringList({key("BtnLargeMenu02"), key("BtnMiddleMenu02"), key("BtnSmallMenu01")}),
              QStringList({"곁들임", "밥", "볶음밥"}));
    click(screen, "BtnLargeMenu04");
    picture(screen, "keys");
    const QString first = key("BtnGoodsMenu01"), second = key("BtnGoodsMenu02");
    EXPECT_EQ(first, "치즈 중");
    for (const bool isOn : {true, false, true}) {
        click(screen, "BtnMove");
        EXPECT_EQ(find<QAbstractButton>(screen, "BtnMove")->isChecked(), isOn);
        EXPECT_EQ(find(screen, "PanelLargeGroup")->isEnabled(), !isOn);
    }
    for (const char* button : {"BtnGoodsMenu01", "BtnGoodsGroupRight", "BtnGoodsGroupLeft"})
        click(screen, button);
    EXPECT_FALSE(find<TRkImgButton>(screen, "BtnGoodsMenu01")->ButtonUpState()); // still chosen
    click(screen, "BtnGoodsGroupLeft");
    const QString other = key("BtnGoodsMenu02");
    click(screen, "BtnGoodsMenu02");
    EXPECT_EQ(key("BtnGoodsMenu02"), first);
    EXPECT_FALSE(find<QAbstractButton>(screen, "BtnMove")->isChecked());
    EXPECT_EQ(ask("select count(*) from pi_master where store_idx = 'I24010200011' and send_yn = 'N'"), "2");
    EXPECT_EQ(misplaced("seq"), "");
    click(screen, "BtnGoodsGroupRight");
    click(screen, "BtnInsertBlank");
    {
        const Rival rival(login.database, R"(select lock_owner('I24010200011');
                                              update pi_master set seq = seq + 1, sn = seq + 1 where store_idx = 'I24010200011')");
        click(screen, "BtnGoodsMenu02");
    }
    EXPECT_EQ(QStringList({key("BtnGoodsMenu01"), key("BtnGoodsMenu02"), key("BtnGoodsMenu03")}),
              QStringList({other, "공란", second}));
    EXPECT_EQ(find<TRkImgButton>(screen, "BtnGoodsMenu02")->Amt(), "");
    EXPECT_NE(find<TRkImgButton>(screen, "BtnGoodsMenu01")->Amt(), "");
    const QByteArray place = ask("select seq from pi_master" + ofStore + " and sn is null").toUtf8();
    EXPECT_EQ(ask("select string_agg(key || ' ' || value, '|' order by key) from pi_master g, "
                  "jsonb_each_text(to_jsonb(g) - '{prod_cd, seq, reg_dt, upd_dt}'::text[])" +
                  ofStore + " and sn is null and value <> '0'"),
              "aowner N|bg_color_cd 00|d_time 00:00:00|dccode_use Y|inv_yn N|mk_price_sw N|point_add_sw "
              "N|prod_gb 00|prod_l1_cd 0017|"
              "prod_nm 공란|send_yn N|store_idx I24010200011|tax_sw 2|use_yn Y|virtual Y");
    EXPECT_EQ(misplaced("sn::integer + (sn::integer >= " + place + ")::integer"), "");
    tenant().exec("insert into pi_master select (jsonb_populate_record(g, '{\"store_idx\": \"I24010200012\", "
                  "\"seq\": 1}')).* from pi_master g" +
                  ofStore + " and seq = " + place);
    before = ask(ofOthers);
    click(screen, "BtnDeleteBlank");
    click(screen, "BtnGoodsMenu01");
    click(screen, "BtnGoodsMenu02");
    EXPECT_EQ(misplaced("sn::integer - (sn::integer > " + place + ")::integer"), "");
    EXPECT_EQ(ask("select count(*) from pi_master" + ofStore + " and virtual = 'Y'"), "2");
    EXPECT_EQ(QStringList({key("BtnGoodsMenu01"), key("BtnGoodsMenu02")}), QStringList({other, second}));
    click(screen, "BtnColorChange");
    inNextDialog([](QWidget& picker) {
        click(picker, "Color7");
        click(picker, "BtnSave");
    });
    click(screen, "BtnGoodsMenu01");
    EXPECT_EQ(
        ask("select bg_color_cd, upd_dt > '2015-01-02' from pi_master" + ofStore + " and send_yn = 'N'"),
        "07,t");
    EXPECT_EQ(find(screen, "BtnGoodsMenu01")->palette().color(QPalette::Button),
              controls::tableColour(7, screen.palette()));
    misplaced("seq");
    tenant().exec("update pi_master set seq = 140" + ofStore + " and prod_nm in ('" + other.toUtf8() +
                  "', '" + second.toUtf8() + "')"); // as two new ones may
    click(screen, "BtnMove");
    click(screen, "BtnGoodsMenu01");
    click(screen, "BtnGoodsMenu02");
    EXPECT_EQ(ask("select max(seq) = count(*) and max(seq) = count(distinct seq) from pi_master" + ofStore),
              "t");
    EXPECT_EQ(misplaced("seq"), "");
    EXPECT_EQ(ask("select count(*) from pi_master where store_idx = 'I24010200011' and bg_color_cd = '07'"),
              "2"); // one had it before
    EXPECT_EQ(ask(ofOthers), before);
    EXPECT_EQ(ask("select count(*) from pi_master_history where virtual = 'Y'"), "0");
    EXPECT_TRUE(messages.texts.isEmpty());
}

static void addTable(Screen& screen, const QString& name)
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
    click(screen, "BtnInsert");
}

TEST_F(Seats, ANewTableTakesTheSlotOfADeletedOne)
{
    Screen& screen = open("STORE1", ShowSeatKeySetupForm);
    const auto select = [&](const QString& name) {
        for (auto* item : screen.findChildren<TRkImgTableEdit*>())
            if (item->IconText() == name) {
                emit item->OnMouseDown(Qt::LeftButton, {});
                return item;
            }
        throw std::runtime_error("no such table");
    };
    tenant().script(R"(update fi_design set floor_nm = '별관' where floor = 2;
                       update ti_master set tbl_nm = '문가' where tbl_no = '002';
                       insert into ti_master (store_idx, floor, tbl_no, virtual, use_yn) values ('I24010200001', 1, '000', 'Y', 'N');
                       insert into ti_design (store_idx, floor, tbl_no, use_yn) values ('I24010200001', 1, '000', 'N');
                       insert into ti_master (store_idx, floor, tbl_no, tbl_nm, virtual, use_yn, send_yn) values ('I24010200001', 2, '002', '별관', 'N', 'Y', 'Y');
                       insert into ti_design (store_idx, floor, tbl_no, use_yn, send_yn) values ('I24010200001', 2, '002', 'Y', 'Y'))"); // by a colleague
    EXPECT_EQ(press("BtnEdit"), "테이블을 선택해주십시오.");
    select("테이블 2")->setGeometry(150, 30, 200, 120);
    messages.answers = {2}; // the first one is kept
    for (const char* name : {"테이블 5", "테이블 3", "테이블 4"}) {
        select(name);
        click(screen, "BtnDelete");
    }
    addTable(screen, "창가");
    select("테이블 6");
    choose(screen, "SelectColor", "색상 7");
    choose(screen, "SelectShape", "원형테이블");
    auto* corner = select("테이블 7");
    inNextDialog([&](QWidget& dialog) {
        EXPECT_EQ(captioned(dialog), "코드 1-7|*좌석명 테이블 7|디자인 1|주문여부 가능/2");
        type(dialog, "EditTblNM", "");
        click(dialog, "BtnOK");
        EXPECT_EQ(messages.last(), "명칭을 확인해주십시오.");
        type(dialog, "EditTblNM", "구석");
        click(dialog, "BtnOK");
    });
    click(screen, "BtnEdit");
    select("1층")->move(11, 12);
    emit corner->OnMouseDown(Qt::LeftButton, Qt::ControlModifier);
    choose(screen, "SelectIcon", "계단"); // of floors alone
    select("3층");
    inNextDialog([&](QWidget& dialog) {
        choose(dialog, "EditTblGB", "가능");
        click(dialog, "BtnOK");
    });
    click(screen, "BtnEdit");
    select("테이블 2");
    click(screen, "BtnCopy");
    choose(screen, "SelectTile", "타일 스타일3");
    messages.answers = {2};
    click(screen, "BtnFloorInc");
    click(screen, "BtnSave");
    EXPECT_EQ(messages.last(), "저장에 성공하였습니다.");
    EXPECT_EQ(
        ask(
            R"(select tbl_no, tbl_nm, tbl_gb, design_style_cd, color_style_cd, st_x, st_y, width, height, floor from ti_master m join ti_design d using (store_idx, floor, tbl_no)
                        where store_idx = 'I24010200001' and (m.send_yn, d.send_yn, m.use_yn, d.use_yn) = ('N', 'N', 'Y', 'Y') order by 1)"),
        "002,문가,1,01,03,150,30,200,120,1|003,창가,2,02,04,0,0,131,98,1|004,테이블 "
        "2(1),1,01,03,131,0,200,120,1|006,테이블 6,1,02,07,691,18,131,98,1|007,구석,1,01,04,6,128,131,98,1");
    EXPECT_EQ(
        ask("select m.send_yn, d.send_yn from ti_master m join ti_design d using (store_idx, floor, tbl_no) "
            "where floor = 2 and tbl_no = '002'"),
        "Y,Y"); // numbered alike on another floor
    EXPECT_EQ(ask("select note from ss_etc_option where store_idx = 'I24010200001' and title = 'BADAK'"),
              "2");
    EXPECT_EQ(ask("select floor_nm, clipart_cd, d.send_yn, m.send_yn, d.use_yn, m.use_yn, st_x, st_y "
                  "from fi_design d join fi_master m using (store_idx, floor) "
                  "where store_idx = 'I24010200001' and floor < 5 order by floor"),
              "1층,1,N,N,Y,Y,11,12|별관,3,Y,Y,Y,Y,72,640|3층,1,N,N,Y,Y,138,640|"
              "4층,2,Y,Y,N,N,204,640");
    screen.command(Tool::Refresh);
    for (const auto& [pos, tile] : {std::pair("홀", "타일 스타일1"), {"카운터", "타일 스타일3"}}) {
        choose(screen, "OptionPOS", pos);
        EXPECT_EQ(find<QComboBox>(screen, "SelectTile")->currentText(), tile);
    }
    tenant().script("update ss_etc_option set send_yn = 'Y' where title = 'BADAK';"
                    "insert into ss_etc_option (store_idx, title, posno, note, send_yn) values "
                    "('I24010200001', 'BADAK', '002', '1', 'Y'), ('I24010200003', 'BADAK', '001', '1', 'Y')");
    choose(screen, "SelectTile", "타일 스타일4");
    click(screen, "BtnClipArt");
    click(screen, "BtnSave");
    EXPECT_EQ(
        ask("select posno, note, send_yn from ss_etc_option where title = 'BADAK' order by store_idx, posno"),
        "001,3,N|002,1,Y|001,1,Y");
    picture(screen, "seats");
    EXPECT_EQ(ask("select tbl_no, use_yn from ti_master where tbl_nm is null"), "000,N");
    EXPECT_EQ(ask("select distinct design_style_cd, width, height, d.use_yn, m.use_yn from ti_design d "
                  "join ti_master m using (store_idx, floor, tbl_no) "
                  "where store_idx = 'I24010200001' and floor = 1 and virtual = 'N'"),
              "01,131,66,Y,Y"); // all alike
    click(screen, "BtnInsert");
    EXPECT_EQ(messages.last(), "이 층에는 더 이상 좌석을 추가할 수 없습니다.");

    auto *first = select("창가"), *second = select("테이블 5");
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
    messages.answers = {2, 2};
    choose(screen, "OptionPOS", "홀");
    EXPECT_EQ(find<QComboBox>(screen, "OptionPOS")->currentText(), "카운터");
    click(screen, "BtnFloorInc"); // would drop the changes, too
    EXPECT_EQ(find<QLabel>(screen, "LabelCursorFloor")->text(), "1");
    for (const auto& [button, floor] :
         {std::pair("BtnFloorInc", "2"), {"BtnFloorDec", "1"}, {"BtnFloorDec", "10"}}) {
        click(screen, button);
        EXPECT_EQ(find<QLabel>(screen, "LabelCursorFloor")->text(), floor);
    }
}

TEST_F(Seats, TheLastFreeSlotGoesToOneOfTwoUsers)
{
    Screen& screen = open("STORE1", ShowSeatKeySetupForm);
    addTable(screen, "늦은");
    const Rival rival(login.database,
                      "select lock_owner('I24010200001'); update ti_master set use_yn = 'Y' where floor = 1");
    click(screen, "BtnSave");
    EXPECT_TRUE(messages.last().startsWith("저장에 실패하였습니다."));
    EXPECT_EQ(ask("select count(*) from ti_master where tbl_nm = '늦은'"), "0");
    for (auto* item : screen.findChildren<TRkImgTableEdit*>())
        if (item->IconText() == "테이블 2") {
            emit item->OnMouseDown(Qt::LeftButton, {});
            item->resize(200, 120);
        }
    tenant().exec("update ti_master set use_yn = 'N' where tbl_no = '002' and store_idx = :store",
                  {{"store", store1}});
    click(screen, "BtnSave");
    EXPECT_TRUE(messages.last().endsWith("이미 변경되었거나 삭제된 자료입니다."));
    leavesWork = true;
}

TEST_F(Recipes, AreSwitchedOneByOneOrTogether)
{
    Screen& screen = open("HEAD", ShowStorePIRecipeMngForm);
    const QByteArray store =
        "(select store_idx from directory.ecm_store_info where store_nm = '분당점' limit 1)";
    // With recipes of another brand, and an old one
    tenant().script(
        "delete from erp_store_pi_recipe_mng;"
        "insert into erp_jaje_recipe (recipe_idx, store_idx, prod_cd, use_yn) "
        "select store_idx || prod_cd, 'B24010200002', prod_cd, 'Y' from pi_master where store_idx = "
        "'B24010200001' "
        "union all select 'old', store_idx, prod_cd, 'N' from pi_master where store_idx = 'B24010200001' and "
        "prod_nm = '매실차';"
        "update pi_master set prod_l1_cd = null, prod_l2_cd = null where prod_nm = '매실차' and "
        "store_idx = " +
        store +
        ";"
        "update pi_master set prod_nm = '매장 이름' where prod_cd < '9' and store_idx = " +
        store);
    choose(screen, "OptionBrand", "누리봄밥상");
    type(screen, "OptionStore", "분당점\n");
    EXPECT_TRUE(column(screen, "DBAdvGrid1", "PROD_NM").contains("매실차")); // of no class
    EXPECT_FALSE(
        column(screen, "DBAdvGrid1", "PROD_NM").join("").contains(QRegularExpression("점주특선|매장 이름")));
    EXPECT_FALSE(column(screen, "DBAdvGrid1", "PROD_NM").contains(""));
    choose(screen, "OptionJajePI1", "식사");
    choose(screen, "OptionJajePI2", "면류");
    screen.command(Tool::Refresh);
    EXPECT_EQ(column(screen, "DBAdvGrid1", "PROD_NM"), QStringList{"물냉면"});
    choose(screen, "OptionJajePI2", "찌개");
    choose(screen, "OptionJajePI3", "김치찌개");
    screen.command(Tool::Refresh);
    EXPECT_EQ(column(screen, "DBAdvGrid1", "PROD_NM"), QStringList({"묵은지김치찌개", "차돌김치찌개"}));
    choose(screen, "OptionJajePI1", "선택");
    type(screen, "OptionJajeName", "김밥\n");
    EXPECT_EQ(column(screen, "DBAdvGrid1", "PROD_NM"), QStringList{});
    type(screen, "OptionJajeName", "냉면\n");
    EXPECT_EQ(column(screen, "DBAdvGrid1", "PROD_NM"), QStringList{"물냉면"});
    choose(screen, "OptionJajeUse", "중지");
    screen.command(Tool::Refresh);
    EXPECT_EQ(column(screen, "DBAdvGrid1", "PROD_NM"), QStringList{"비빔냉면"});
    choose(screen, "OptionJajeUse", "사용");
    type(screen, "OptionJajeName", "\n");
    EXPECT_EQ(cell(screen, "DBAdvGrid1", goTo(screen, "DBAdvGrid1", "prod_nm", "매실차"), "RECIPE_CHECK"),
              "");
    const int line = goTo(screen, "DBAdvGrid1", "recipe_check", "설정");
    messages.answers = {2};
    for (const QString shown : {"", "사용", "", "사용", ""}) { // not before it is confirmed
        doubleClick(screen, "DBAdvGrid1", line, "RECIPE_USE");
        EXPECT_EQ(cell(screen, "DBAdvGrid1", line, "RECIPE_USE"), shown);
    }
    EXPECT_EQ(captioned(screen, "DBAdvGrid1", line),
              "대분류 식사|중분류 면류|소분류 냉면|상품명 물냉면|레시피 설정 설정");
    gridOf(screen).model().tick(0, true);
    gridOf(screen).model().tick(1, true);
    messages.answers = {2};
    for (int turn = 0; turn < 2; ++turn) // not before it is confirmed
        click(screen, "BtnUpdateCancel");
    EXPECT_EQ(messages.last(), "2 건이 적용되었습니다.");
    EXPECT_EQ(column(screen, "DBAdvGrid1", "RECIPE_USE").count("사용"), 2);
    EXPECT_EQ(ask("select count(*) from erp_store_pi_recipe_mng where use_yn = 1"), "2");
    gridOf(screen).model().tick(0, true);
    click(screen, "BtnUpdateOK");
    EXPECT_EQ(column(screen, "DBAdvGrid1", "RECIPE_USE").count("사용"), 1);

    tenant().script(
        R"(insert into erp_jaje_recipe select (jsonb_populate_record(r, '{"recipe_idx": "x", "store_idx": "B24010200002"}')).*
                       from erp_jaje_recipe r join pi_master g using (store_idx, prod_cd) where prod_nm = '물냉면' limit 1;
                       update erp_jaje_recipe set used_qty = 150, yield_rate = 90;
                       update ecm_jaje_master set tax_sw = '0', release_price1 = 1000, release_weight = 1000;
                       insert into ecm_jaje_master select (jsonb_populate_record(m, '{"franchise_idx": "F11062000009"}')).*
                       from ecm_jaje_master m where franchise_idx = 'F11062000001')");
    inNextDialog([](QWidget& dialog) {
        EXPECT_EQ(captioned(dialog, "DBAdvGrid3", 0), "상품명 물냉면|자재명 냉면육수|사용량 150|단위 "
                                                      "봉|수율(%) 90|원가 165|수율 원가 149|사용여부 사용");
        QStringList materials = column(dialog, "DBAdvGrid3", "JAJE_NAME");
        EXPECT_EQ(materials.removeDuplicates(), 0);
        EXPECT_EQ(captioned(dialog, "DBAdvGrid3", -1), "원가 330|수율 원가 297");
    });
    doubleClick(screen, "DBAdvGrid1", line, "RECIPE_CHECK");

    Screen& own = open("STORE1", ShowStorePIRecipeMngForm);
    own.command(Tool::Refresh);
    EXPECT_TRUE(column(own, "DBAdvGrid1", "PROD_NM").contains("물냉면"));
    const auto none = whenDialogOpens([](QWidget& dialog) {
        ADD_FAILURE() << "a store sees the costs of head office";
        dialog.close();
    });
    doubleClick(own, "DBAdvGrid1", goTo(own, "DBAdvGrid1", "recipe_check", "설정"), "RECIPE_CHECK");
    delete none;
}
