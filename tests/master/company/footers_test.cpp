#include "platform/text/korean.h"
#include "windows.h"

namespace {

// What the tills print below each receipt. Another franchise has a text too.
class Footers : public Company {
  protected:
    Footers()
    {
        tenant().script(R"(
        insert into erp_youngsu_text (youngsu_idx, youngsu_text) values ('other', '남의 문구');
        insert into erp_youngsu_list (youngsu_idx, fran_or_store_idx) values ('other', 'F24010200002');
        update erp_youngsu_text set user_id = 'gone')");
        open(ShowYoungSuManagerForm);
    }
    void enter(const QString& text)
    {
        inEditor(Tool::New, [&](QWidget& editor) {
            formOf(editor).setValue("youngsu_text", text);
            EXPECT_EQ(press("BtnOK", &editor), "정상적으로 등록하였습니다.");
        });
    }
    // The only one there is was entered by this user.
    void give(const QString& user)
    {
        tenant().exec("update erp_youngsu_text set user_id = (select us_idx from directory.erp_user where "
                      "us_code = :user)",
                      {{"user", user}});
        command(Tool::Refresh);
    }
    const QString lines = "  감사합니다\n\n\"또\", 오세요";
};

} // namespace

TEST_F(Footers, KeepTheirLines)
{
    EXPECT_EQ(test::gridOf(*screen).lineCount(), 1);
    EXPECT_EQ(screen->focusWidget(), &test::gridOf(*screen).table()); // Enter sends nothing
    enter(lines);
    EXPECT_EQ(test::gridOf(*screen).currentLine(), 0) << "the newest first";
    EXPECT_EQ(test::captioned(*screen, first, 0).section('|', 0, 0), "등록자 명 김하늘");
    inEditor(Tool::Save, [&](QWidget& editor) {
        EXPECT_EQ(formOf(editor).control("youngsu_text")->property("plainText").toString(), lines);
    });
}

TEST_F(Footers, ReachTheStoresOfAGroup)
{
    enter(lines);
    const auto send = [&](const Act& act) {
        test::inDialog([&] { test::click(*screen, "BtnSendMsg"); }, act);
    };
    const char* reached = R"(
        select string_agg(store_nm, ' ' order by store_nm) from ss_etc_option join directory.ecm_store_info using (store_idx)
        where title = 'YSMSG' and send_yn = 'N' and note = '"  감사합니다",,"""또"", 오세요"')";
    said();
    send([](QWidget&) {});
    EXPECT_EQ(said(), "매장에 적용하시겠습니까?");
    EXPECT_EQ(ask(reached) + workRows(), "0");
    send([](QWidget& picker) {
        test::doubleClick(picker, "StoreGroupDBGrid", test::lineOf(picker, "서울 매장", "StoreGroupDBGrid"));
    });
    EXPECT_EQ(ask(reached), "강남역점 강남점 신촌점 홍대점");
    EXPECT_EQ(workRows(), "0");
}

TEST_F(Footers, ThatAStoreHasTypedAreNotReplacedUnasked)
{
    tenant().exec("update ss_etc_option set note = '주차 2시간 무료' where title = 'YSMSG' and store_idx = "
                  "'I24010200002'");
    messages.answers = {1, 2};
    test::inDialog([&] { test::click(*screen, "BtnSendMsg"); },
                   [](QWidget& picker) {
                       test::doubleClick(picker, "StoreGroupDBGrid",
                                         test::lineOf(picker, "서울 매장", "StoreGroupDBGrid"));
                   });
    EXPECT_TRUE(messages.last().startsWith("1개 매장이 직접 입력한"));
    EXPECT_EQ(ask("select note from ss_etc_option where title = 'YSMSG' and store_idx = 'I24010200002'"),
              "주차 2시간 무료");
}

TEST_F(Footers, AreAsLongAsTheTillsTakeThem)
{
    give("SUPER1");
    inEditor(Tool::Save, [&](QWidget& editor) {
        formOf(editor).setValue("youngsu_text", 'a' + QString("가").repeated(1500));
        test::click(editor, "BtnOK");
    });
    EXPECT_EQ(column("US_NAME"), "정유진") << "who entered it";
    EXPECT_EQ(korean::length(test::gridOf(*screen).currentRow()->text("youngsu_text")), 1999);
}

TEST_F(Footers, AColleaguesTextStaysWhereNothingWasTyped)
{
    give("HEAD");
    inEditor(Tool::Save, [&](QWidget& editor) {
        tenant().exec("update erp_youngsu_text set youngsu_text = '새 문구'"); // a colleague
        test::click(editor, "BtnOK");
    });
    EXPECT_EQ(column("YOUNGSU_TEXT"), "새 문구");
}

TEST_F(Footers, HeadOfficeChangesNoneThatAStoreEntered)
{
    give("STORE1");
    EXPECT_EQ(refusalOf(Tool::Save), "권한이 없습니다.");
}
