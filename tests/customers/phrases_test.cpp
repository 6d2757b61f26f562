#include "send_window.h"

#include <QToolButton>

using namespace test;

namespace {

// A user who writes long messages.
struct Author : SendWindow {
    Author() { choose(window, "cbMsg", "LMS"); }
    // Keeps the text of the memo as a phrase of one's own.
    void save(const QString& title)
    {
        behind(window, "btnSaveMsg", [&](QWidget& dialog) {
            type(dialog, "EdSaveMsgSubject", title);
            picture(dialog, "save");
            click(dialog, "BtnOK");
        });
    }
    QString remove()
    {
        behind(window, "btnSaveMsg", [](QWidget& dialog) { click(dialog, "bsSkinButton1"); });
        return messages.last();
    }
    // Of those that are shown.
    void take(int phrase) { click(library, "vFrm" + QByteArray::number(phrase)); }
    QString text() const { return memoOf(window).toPlainText(); }

    const QWidget& library = *find(window, "P_LMS");
};

QString ownPhrases()
{
    return ask("select emo_subject, emo_type, emo_hit, emo_content from directory.msg_emoticon "
               "where emo_subject in ('mine', 'copy')");
}

} // namespace

TEST(Composing, PutsSymbolsAndFieldsOfTheRecipientsIntoTheText)
{
    Author user;
    user.add("01000000001");
    behind(user.window, "btnSpecialChar", [](QWidget& palette) {
        picture(palette, "palette");
        for (const QString entry : {"★", "♥"})
            for (QToolButton* button : palette.findChildren<QToolButton*>())
                if (button->text() == entry) button->click();
    });
    behind(user.window, "bsSkinButton3", [](QWidget& builder) {
        for (const char* field : {"이름", "적립포인트", "이름", "회원등급"})
            choose(builder, "CbCombineList", field);
        click(builder, "btnPreView");
        EXPECT_EQ(memoOf(builder, "EdMsgPreview").toPlainText(), "★♥홍길동홍길동VIP");
        picture(builder, "combine");
        click(builder, "BtnOK");
    });
    EXPECT_EQ(user.text(), "★♥{$이름}{$이름}{$회원등급}");
    EXPECT_EQ(textOf(user.window, "EdMsgByte") + textOf(user.window, "Label13"), "13/ 2000 Byte");
}

TEST(Composing, TypedTextGoesOnlyAfterAQuestion)
{
    SendWindow user;
    const QWidget &window = user.window, &library = *find(window, "P_SMS");
    const auto text = [&] { return memoOf(window).toPlainText(); };
    type(window, "EdMsg", "x");
    QTest::keyClick(&memoOf(window), Qt::Key_Backspace);
    click(window, "bsSkinButton2");
    EXPECT_EQ(user.messages.texts.filter("저장하지"), QStringList()); // nothing is lost
    type(window, "EdMsg", "hello");
    click(window, "ckadvertis");
    click(window, "btnSendMsg"); // puts it in a frame, where it is still typed
    user.messages.texts.clear();
    user.messages.answers = {2, 2, 2};
    click(library, "vFrm0");
    click(window, "bsSkinButton2");
    user.window.close();
    EXPECT_EQ(user.messages.texts.size(), 3);
    click(window, "ckadvertis");
    EXPECT_EQ(text(), "hello");

    click(library, "vFrm0");
    EXPECT_EQ(user.messages.texts.size(), 4);
    const QString phrase = text();
    click(library, "vFrm1");
    EXPECT_NE(text(), phrase);
    click(window, "bsSkinButton2");
    EXPECT_EQ(text(), "");
    EXPECT_EQ(user.messages.texts.size(), 4);
    type(window, "EdSubject", "title");
    user.messages.answers = {2};
    EXPECT_FALSE(user.window.close()) << "a subject is work too";
}

TEST(Phrases, NeedATitleAndAText)
{
    Author user;
    behind(user.window, "btnSaveMsg", [&](QWidget& dialog) {
        click(dialog, "BtnOK");
        EXPECT_EQ(user.messages.last(), "제목을 입력하세요.");
        type(dialog, "EdSaveMsgSubject", "empty");
        click(dialog, "BtnOK");
        EXPECT_EQ(user.messages.last(), "메시지를 입력하세요.");
    });
}

TEST(Phrases, OfOnesOwnAreFoundByTheirTitle)
{
    Author user;
    memoOf(user.window).setPlainText("hello");
    user.save("it's mine");
    asMaker(
        R"(insert into directory.msg_emoticon (emo_idx, top_lev_idx, user_idx, emo_cate_idx, emo_subject, emo_type, reg_date)
               select kind || owner, top_lev_idx, owner, emo_cate_idx, 'that''s not', kind, now()
               from directory.msg_emoticon, lateral (values ('LMS', 'I24010220002'), ('SMS', user_idx)) other (kind, owner)
               where emo_subject = 'it''s mine')");
    type(user.library, "EdEmoSearchStr", "t's\n");
    EXPECT_TRUE(user.library.findChild<QWidget*>("vFrm0") && !user.library.findChild<QWidget*>("vFrm1"));
}

TEST(Phrases, CountTheirUses)
{
    SendWindow user;
    const QByteArray uses = "select emo_type, sum(emo_hit) from directory.msg_emoticon group by 1 order by 1";
    asMaker("update directory.msg_emoticon set emo_hit = 0");
    type(user.window, "EdSubject", "제목");
    for (const QString kind : {"SMS", "LMS"}) {
        choose(user.window, "cbMsg", kind);
        user.add("01000000001");
        click(*find(user.window, ("P_" + kind).toLatin1()), "vFrm0");
        click(user.window, "btnSendMsg");
    }
    EXPECT_EQ(ask(uses), "LMS,1|SMS,1");
}

TEST(Phrases, AreDeletedWhileTheTextIsTheirs)
{
    Author user;
    user.take(0);
    EXPECT_EQ(user.remove(), "메시지 삭제가 실패하였습니다."); // it is a shared one
    click(user.window, "bsSkinButton2");
    memoOf(user.window).setPlainText("hello");
    user.save("mine");
    user.take(0);
    user.save("copy");
    user.remove();
    EXPECT_EQ(ownPhrases(), "mine,LMS,0,hello") << "the copy has gone";
    user.take(0);
    memoOf(user.window).clear();
    memoOf(user.window).setPlainText("another");
    user.remove();
    EXPECT_EQ(ownPhrases(), "mine,LMS,0,hello") << "it was no longer that phrase";
    memoOf(user.window).clear();
    user.take(0);
    user.remove();
    EXPECT_EQ(ownPhrases() + user.text(), "");
}

TEST(Phrases, OfAllAreSortedByDayOrUseAndSearchedByTheirText)
{
    Author user;
    click(user.library, "OptionPage_2");
    const QByteArray shared =
        "select emo_content from directory.msg_emoticon where emo_cate_idx = 'EC1203120003' order by ";
    user.take(0);
    EXPECT_EQ(user.text(), ask(shared + "reg_date desc limit 1").remove('\r'));
    choose(user.library, "CbSortOption", "전송순");
    user.take(0);
    EXPECT_EQ(user.text(), ask(shared + "emo_hit desc limit 1").remove('\r'));
    choose(user.library, "CbEmoSearchCul", "내용");
    type(user.library, "EdEmoSearchStr", "새 메뉴가\n");
    EXPECT_TRUE(user.library.findChild<QWidget*>("vFrm0") && !user.library.findChild<QWidget*>("vFrm1"));
}
