#include "customers/recipients.h"
#include "platform/office/reader.h"
#include "platform/ui/busy.h"
#include "send_window.h"
#include "support/file_server.h"
#include "support/libreoffice.h"
#include "support/workbook.h"
#include "web_host.h"

using namespace test;

namespace {

QString names(const SendWindow& user)
{
    return column(user.window, "DBAdvGrid1", "ETC1").join(' ');
}

// With a list of four: Kim and Lee, one who has opted out, and a number that has lost its 0.
struct Import : SendWindow {
    void import() { window.recipients().import(list); }

    WebHost host;
    const QString list = writeWorkbook(host.folder.filePath("list.xlsx"), {{"phone", "name"},
                                                                           {"010-0000-0001", "Kim"},
                                                                           {"010-0000-0009", "Out"},
                                                                           {"1000000002", "Number"},
                                                                           {"011 000 0003", "Lee"}});
};

} // namespace

TEST(Recipients, HaveTenToTwelveDigitsAndHaveNotOptedOut)
{
    SendWindow user;
    for (const auto& [number, fault] : {std::pair("", "수신번호를 입력하세요."),
                                        {"010123", "정확한 수신번호를 입력하세요."},
                                        {"0100000000001", "정확한 수신번호를 입력하세요."},
                                        {"0100000000a", "숫자만 입력하세요"}}) {
        user.add(number);
        EXPECT_EQ(user.messages.last(), fault);
    }
    const WebHost host;
    user.add("019");
    EXPECT_EQ(user.messages.last(), "문자메시지 수신 거부자 입니다\n발송명단에서 제거하여 주세요.");
}

TEST(Recipients, AreReadFromAWorkbookWhichKeepsTheRefusedNumbers)
{
    Import user;
    user.host.isStopped = true;
    user.import();
    EXPECT_EQ(user.messages.texts.size(), 1);
    EXPECT_EQ(names(user), "") << "a file is taken whole or not at all";
    user.host.isStopped = false;
    user.import();
    user.import();
    EXPECT_EQ(names(user), "Kim Lee Kim Lee");
    EXPECT_EQ(textOf(user.window, "lb1") + textOf(user.window, "lb2") + textOf(user.window, "lb3"),
              "5건2건2건");
    ask("insert into fail_send_msg (send_tmp_cd, send_user_idx, send_phone) "
        "values ('other window', :user, '9') returning 1");
    type(user.window, "EdCallback", "1588-0000");
    click(user.window, "CheckDuplication");
    EXPECT_EQ(user.send("안녕"), report(4, 4)) << "none to the refused numbers";
    click(user.window, "bsSkinButton16"); // they can still be saved
    const auto refused = office::readWorkbook(user.messages.last().section(" : ", 1)).first();
    EXPECT_EQ(refused.cell(1, 0), "1000000002");
    EXPECT_EQ(refused.rows.size(), 4); // of two readings

    writeFile(user.host.folder.filePath("damaged.xlsx"), "no workbook");
    user.window.recipients().import(user.host.folder.filePath("damaged.xlsx"));
    EXPECT_EQ(user.messages.last(), "엑셀 파일이 아닙니다.");
}

TEST(Recipients, AreReadWhileAColleagueSaves)
{
    Import user;
    const auto colleague = user.login.database.owner();
    const db::Transaction saving(*colleague);
    colleague->exec("select lock_owner('F11062000001')");
    tenant().exec("set lock_timeout = '5s'");
    for (int i = 0; i < 2; ++i)
        user.import(); // waits for nobody, and nobody for it
    EXPECT_EQ(names(user), "Kim Lee Kim Lee");
}

TEST(Recipients, StayWhenEnterIsPressedOnceTooOften)
{
    SendWindow user;
    for (const char* name : {"Kim", "Lee", "Park"})
        user.add("01000000001", name);
    doubleClick(user.window, "DBAdvGrid1", 0);
    keys("\n");
    EXPECT_EQ(names(user), "Lee Park");
    user.add("0200000001");
    gridOf(user.window).goTo(2);
    click(user.window, "btnErrCheck");
    keys("\n");
    EXPECT_TRUE(user.messages.texts.contains("오류번호가 1 건 있습니다.\n삭제하시겠습니까?"));
    EXPECT_EQ(names(user), "Lee Park");
}

TEST(Recipients, KeepAllDigitsThatAreTypedWhileTheHostThinksOfTheLastOne)
{
    SendWindow user;
    WebHost host;
    host.milliseconds = 250;
    const std::unique_ptr<QObject> busy(ui::showBusyWhileWaiting());
    type(user.window, "EdAddPhone", "01000000001\n01000000002\n");
    EXPECT_EQ(column(user.window, "DBAdvGrid1", "SEND_PHONE").join(' '), "01000000001 01000000002");
}

TEST(Recipients, BelongToOneWindowAndGoWithIt)
{
    SendWindow user;
    EXPECT_NE(SendBatch::begin().code, SendBatch::begin().code);
    ask("insert into send_new_temp2 (tmp_seq, send_tmp_cd, send_user_idx, send_gubun, send_stat, send_phone) "
        "values (message.send_temp_seq(), 'other window', :user, 'F', '0', '01000000009') returning 1");
    ask("insert into message.send_new_temp (send_tmp_cd, send_user_idx, send_gubun, send_phone) "
        "values ('other window', :user, 'F', '01000000009') returning 1");
    const auto staged = [] {
        return ask("select string_agg(send_tmp_cd, ' ') from message.send_new_temp") + '|' +
               ask("select string_agg(concat(send_tmp_cd, etc8), ' ') from send_new_temp2");
    };
    user.add("01000000001");
    user.useCoupons("2천원 할인쿠폰");
    EXPECT_EQ(user.send("안녕"), report(1, 1));
    EXPECT_EQ(gridOf(user.window).lineCount(), 0);
    EXPECT_EQ(staged(), "other window|other window");
    user.add("01000000001");
    user.window.close();
    EXPECT_EQ(staged(), "other window|other window");
}

TEST(Recipients, AreNotShownOnceTheyAreGone)
{
    SendWindow user;
    user.add("01000000001");
    ask("delete from send_new_temp2 returning 1"); // as after a send whose answer was lost
    EXPECT_EQ(user.send("안녕"), "문자발송이 실패 하였습니다.\n수신자가 없습니다.");
    EXPECT_EQ(gridOf(user.window).lineCount(), 0);
}

TEST(Recipients, ComeFromTheSheetThatWasInFront)
{
    SendWindow user;
    const QTemporaryDir folder;
    const QString book = folder.filePath("lists.fods");
    const QByteArray sheet = R"(<table:table table:name="#"><table:table-row>
        <table:table-cell><text:p>01000000001</text:p></table:table-cell>
        <table:table-cell><text:p>#</text:p></table:table-cell></table:table-row></table:table>)";
    writeFile(book, R"(<?xml version="1.0"?>
        <office:document office:mimetype="application/vnd.oasis.opendocument.spreadsheet"
            xmlns:office="urn:oasis:names:tc:opendocument:xmlns:office:1.0" xmlns:ooo="http://openoffice.org/2004/office"
            xmlns:config="urn:oasis:names:tc:opendocument:xmlns:config:1.0"
            xmlns:table="urn:oasis:names:tc:opendocument:xmlns:table:1.0"
            xmlns:text="urn:oasis:names:tc:opendocument:xmlns:text:1.0">
        <office:settings><config:config-item-set config:name="ooo:view-settings">
            <config:config-item-map-indexed config:name="Views"><config:config-item-map-entry>
                <config:config-item config:name="ActiveTable" config:type="string">vip</config:config-item>
            </config:config-item-map-entry></config:config-item-map-indexed>
        </config:config-item-set></office:settings>
        <office:body><office:spreadsheet>)" +
                        QByteArray(sheet).replace('#', "all") + QByteArray(sheet).replace('#', "vip") +
                        "</office:spreadsheet></office:body></office:document>");
    for (const char* format : {"xls", "xlsx"})
        user.window.recipients().import(test::convert(book, format));
    EXPECT_EQ(column(user.window, "DBAdvGrid1", "ETC1").join(' '), "vip vip");
    click(user.window, "bsSkinButton17");
    EXPECT_EQ(gridOf(user.window).lineCount(), 0);
}
