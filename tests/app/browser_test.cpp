#include "common/authentication.h"
#include "common/dm.h"
#include "fixture.h"
#include "platform/net/http.h"

#include <future>
#include <QDesktopServices>
#include <QLineEdit>
#include <QTest>
#include <QToolButton>

// Stands in for the user's browser.
class Browser : public QObject {
    Q_OBJECT
  public:
    Browser() { QDesktopServices::setUrlHandler("http", this, "open"); }
    ~Browser() override { QDesktopServices::unsetUrlHandler("http"); }
    QUrl shown;

  public slots:
    void open(const QUrl& url) { shown = url; }
};

TEST_F(ProgramTest, ViewersAreOfferedWhereTheInstallationHasThem)
{
    EXPECT_FALSE(TfmMain().findChild<QToolButton*>("BtnWordViewDown"));
    TDM::instance().IniInfo.WriteString("INSTALLATION", "VIEWER_ADDRESS", "http://files.example.com");
    Browser browser;
    TfmMain window;
    messages.answers = {2, 1};
    test::click(window, "BtnWordViewDown");
    EXPECT_EQ(messages.last(), "워드뷰어를 다운 받으시겠습니까?");
    EXPECT_EQ(browser.shown, QUrl());
    test::click(window, "BtnWordViewDown");
    EXPECT_EQ(browser.shown, QUrl("http://files.example.com/down/wdviewer2003.exe"));
}

TEST_F(ProgramTest, AfterASwitchOfAccountsTheChargePageAsksForThePassword)
{
    TfmMain window;
    ASSERT_TRUE(window.start({"GROUP", "demo"}));
    const QString member = admin->value("select us_idx from directory.erp_user where us_code = 'MEMBER1'");
    ReLoginAndOpen(member, {});
    QTRY_COMPARE(GetLoginUserIdx(), member);
    EXPECT_EQ(TByteLogin::instance().Login, "MEMBER1") << "whose account is charged";
    admin->exec("insert into directory.msg_smsinfo (smsinfo_idx, user_idx, top_lev_idx) "
                "values ('NEW', :user, :franchise)",
                {{"user", member}, {"franchise", GetFranchiseIdx()}});
    bool isAsked = false;
    const QPointer<QTimer> waiting = test::whenDialogOpens([&](QWidget& dialog) {
        isAsked = dialog.findChild<QLineEdit*>()->echoMode() == QLineEdit::Password;
        dialog.close();
    });
    test::click(window, "SMSBtn");
    delete waiting;
    EXPECT_TRUE(isAsked);
    EXPECT_EQ(messages.texts, QStringList());
    window.close();
}

TEST_F(ProgramTest, TheChargePageGetsTheTypedPasswordFromMemory)
{
    Browser browser;
    TfmMain window;
    ASSERT_TRUE(window.start({"STORE1", "demo"}));
    TDM::instance().IniInfo.WriteString("INSTALLATION", "SMS_CHARGE_ADDRESS",
                                        "https://sms.example.com/charge?a=1&b");
    test::click(window, "SMSBtn");
    EXPECT_FALSE(browser.shown.toString().contains("demo"));

    const auto fetch = [&](const QString& address) {
        auto page = std::async([=] {
            try {
                return QString::fromUtf8(net::get(address));
            } catch (const net::Error&) {
                return QString("refused");
            }
        });
        while (page.wait_for(std::chrono::milliseconds(1)) != std::future_status::ready)
            QCoreApplication::processEvents();
        return page.get();
    };
    const QString address = browser.shown.toString();
    EXPECT_EQ(fetch(address.chopped(1)), "refused");
    const QString page = fetch(address);
    EXPECT_TRUE(page.contains("action=\"https://sms.example.com/charge?a=1&amp;b\"")) << page.toStdString();
    EXPECT_TRUE(page.contains("name=\"UserPwd\" value=\"demo\""));
    EXPECT_TRUE(page.contains("name=\"UserGubun\" value=\"S\""));
    EXPECT_EQ(fetch(address), "refused") << "it is handed out once";

    TByteLogin::instance().LoginType = ltFranChise;
    test::click(window, "SMSBtn");
    EXPECT_TRUE(fetch(browser.shown.toString()).contains("name=\"UserGubun\" value=\"F\""));
    window.close();
}

TEST_F(ProgramTest, TheChargePageIsForRegisteredUsersWithALatinId)
{
    TfmMain window;
    ASSERT_TRUE(window.start({"STORE1", "demo"}));
    TByteLogin::instance().Login = "강남";
    test::click(window, "SMSBtn");
    EXPECT_EQ(messages.last(), "[강남] 한글을 지원하지 않습니다.");
    admin->exec("delete from directory.msg_smsinfo");
    test::click(window, "SMSBtn");
    EXPECT_EQ(messages.last(), "SMS 사용등록이 되지 않았습니다.\n관리자에게 문의해주시기 바랍니다.");
    window.close();
}

#include "browser_test.moc"
