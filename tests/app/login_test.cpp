#include "common/authentication.h"
#include "common/dm.h"
#include "common/main_menu.h"
#include "common/options.h"
#include "fixture.h"
#include "platform/secret.h"

#include <future>
#include <QCheckBox>
#include <QCloseEvent>
#include <QDir>
#include <QLabel>
#include <QLineEdit>
#include <QMenu>
#include <QMenuBar>
#include <QTcpServer>
#include <QTcpSocket>
#include <QTest>
#include <QWidget>
#include <thread>

TEST_F(ProgramTest, EveryKindOfUserLogsInInAnyCaseOfLettersToItsOwnMenu)
{
    struct Case {
        const char* id;
        LoginKind kind;
        QString title;
        int menus;
        QString orders; // what the menu calls them
    };
    admin->script(R"(
        insert into directory.erp_user_info (us_idx, erp_caption, erp_caption_use)
        select us_idx, '쓰지 않음', 'N' from directory.erp_user on conflict do nothing;
        update directory.edm_store_erp set erp_use = 'N' where erp_store_idx = 'I24010200002';
        insert into ecm_consignor (franchise_idx, cons_code, cons_name) values ('FX', '001', '남의 업체');
        insert into ecm_controlcenter (franchise_idx, center_code, center_name) values ('FX', '001', '남의 센터'))");
    for (const Case& c :
         {Case{"head", LoginKind::HeadOffice, "누리봄에프앤비 DarevODU 외식", 11, "수주 관리 반품 관리"},
          Case{"HeadBrand", LoginKind::HeadOffice, "누리봄 브랜드팀 DarevODU 외식", 11,
               "수주 관리 반품 관리"},
          Case{"STORE1", LoginKind::Store, "강남점 DarevODU 외식", 8, "매장 발주 관리 반품 등록"},
          Case{"STORE2", LoginKind::Store, "강남역점 DarevODU 외식", 11, ""},
          Case{"CENTER1", LoginKind::Center, "용인물류센터 DarevODU 외식", 6, "수주 관리 반품 관리"},
          Case{"CONSIGN1", LoginKind::Consignor, "새벽들농원 DarevODU 유통", 3, ""}}) {
        TfmMain window;
        ASSERT_TRUE(window.start({c.id, "Demo"})) << c.id;
        EXPECT_EQ(TByteLogin::instance().Kind, c.kind);
        EXPECT_EQ(window.windowTitle(), c.title);
        EXPECT_EQ(window.menuBar()->actions().size(), c.menus) << c.id;
        QStringList orders;
        for (const char* name : {"MENU_fmStoreBalju", "MENU_fmStoreBanpumS"})
            if (const auto* item = window.findChild<QAction*>(name); item && item->isEnabled())
                orders += item->text();
        EXPECT_EQ(orders.join(' '), c.orders) << c.id;
        window.CloseAllMdiChildren(); // the notices
        window.close();
        EXPECT_EQ(GetFranchiseIdx(), "");
    }
    EXPECT_EQ(messages.texts, QStringList());
}

TEST_F(ProgramTest, ItIsNotedWhoLoggedInAndOut)
{
    TfmMain window;
    ASSERT_TRUE(window.start({"STORE1", "demo"}));
    const QString key = TByteLogin::instance().DBIndex;
    EXPECT_EQ(
        admin->value("select employee_idx from directory.edm_login where login_idx = :key", {{"key", key}}),
        GetLoginUserIdx());
    admin->exec("update directory.edm_login set logout_date = null");
    window.CloseAllMdiChildren(); // the notices
    window.close();
    EXPECT_EQ(admin->value("select login_idx from directory.edm_login where logout_date is not null"), key);
}

TEST_F(ProgramTest, ARefusalNamesItsFirstReasonToWhoeverKnowsThePassword)
{
    // Each reason comes before the ones that are there already.
    const std::pair<const char*, const char*> reasons[] = {
        {"update directory.ecm_franchise set franchise_use = 'N'", "프랜차이즈가 중지상태입니다."},
        {"update directory.ecm_nameserver set server_state = '2'", "서버가 점검상태입니다."},
        {"update directory.ecm_nameserver set server_use_yn = 'N'", "서버가 중지상태입니다."},
        {"update directory.erp_user set us_use_yn = 'N'", "LogOn이 승인되지 않았습니다."},
        {"update directory.system_option_list set option_nm1 = 'POS'", "DarevODU ERP가 아닙니다."},
        {"update directory.ecm_store_info set delete_yn = 'Y'", "매장이 삭제되었습니다."},
        {"update directory.ecm_store_info set store_use = 'N'", "매장이 승인되지 않았습니다."},
    };
    for (const auto& [sql, reason] : reasons) {
        admin->exec(sql);
        EXPECT_FALSE(AuthenticateUser("STORE1", "demo"));
        EXPECT_TRUE(messages.last().split('\n').contains(reason)) << messages.last().toStdString();
    }
    // Whoever isn't known learns nothing.
    messages.texts.clear();
    for (const char* password : {"demos", "' or true --"})
        EXPECT_FALSE(AuthenticateUser("STORE1", password));
    EXPECT_EQ(messages.texts, QStringList());
}

TEST_F(ProgramTest, ADirectoryThatCannotAnswerIsNoWrongPassword)
{
    admin->exec("alter function directory.log_in rename to older");
    TfmMain window;
    test::whenDialogOpens([&](QWidget& dialog) {
        test::type(dialog, "ID_Edit", "HEAD");
        test::type(dialog, "Password_Edit", "demo");
        test::click(dialog, "OKButton");
        test::click(dialog, "CancelButton");
    });
    EXPECT_FALSE(window.start({}));
    ASSERT_EQ(messages.texts.size(), 1);
    EXPECT_TRUE(messages.last().startsWith("서버 접속에 실패하였습니다."));
}

TEST_F(ProgramTest, SettingsThatCannotBeReadDoNotOpenTheDemo)
{
    TDM::instance().DirectoryServer = {};
    const QString file = program.folder.filePath("ServerConfig.Ini");
    ASSERT_TRUE(QFile::remove(file) && QDir().mkdir(file)); // rights would not stop root
    EXPECT_FALSE(PrepareNameServerSession());
    EXPECT_EQ(messages.last(), "설정 파일을 읽을 수 없습니다.\n" + file);
}

TEST_F(ProgramTest, TheDialogStaysUntilIdAndPasswordFit)
{
    TfmMain window;
    test::whenDialogOpens([&](QWidget& dialog) {
        QTest::keyClick(&dialog, Qt::Key_Escape);
        EXPECT_TRUE(dialog.isVisible());
        test::click(dialog, "OKButton");
        EXPECT_EQ(messages.last(), "ID(을)를 확인해주십시오.");
        test::type(dialog, "ID_Edit", "head");
        QTest::keyClick(test::find(dialog, "ID_Edit"), Qt::Key_Enter); // that of the numbers
        test::keys("wrong\n");
        EXPECT_EQ(messages.texts.mid(1), QStringList("ID 또는 Password(을)를 확인해주십시오."));
        test::type(dialog, "Password_Edit", "demo");
        test::click(dialog, "OKButton");
    });
    ASSERT_TRUE(window.start({}));
    window.close();
}

TEST_F(ProgramTest, TheDialogRemembersWhatWasTickedAndProtectsThePassword)
{
    TfmMain window;
    TIniInfo& settings = TDM::instance().IniInfo;
    const auto saved = [&](const char* value) { return settings.ReadString("SETUP", value); };
    test::whenDialogOpens([](QWidget& dialog) {
        test::type(dialog, "ID_Edit", "head");
        test::type(dialog, "Password_Edit", "demo");
        test::find<QCheckBox>(dialog, "CheckLogPassSave")->setChecked(true);
        test::click(dialog, "OKButton");
    });
    ASSERT_TRUE(window.start({}));
    EXPECT_EQ(saved("DAREVODU_ID"), "head");
    EXPECT_FALSE(saved("DAREVODU_PASSWORD").contains("demo"));
    EXPECT_EQ(unprotect(saved("DAREVODU_PASSWORD")), "demo");

    window.DoLogonLogoff();
    test::whenDialogOpens([&](QWidget& dialog) {
        EXPECT_EQ(test::find<QLineEdit>(dialog, "ID_Edit")->text(), "head");
        EXPECT_EQ(test::find<QLineEdit>(dialog, "Password_Edit")->text(), "demo");
        for (const char* box : {"CheckLogIDSave", "CheckLogPassSave"})
            test::click(dialog, box);
        test::click(dialog, "CancelButton");
    });
    MainMenu::instance().click("MENU_Logon");
    test::whenDialogOpens([&](QWidget& dialog) {
        for (const char* edit : {"ID_Edit", "Password_Edit"})
            EXPECT_EQ(test::find<QLineEdit>(dialog, edit)->text(), "") << edit;
        for (const char* box : {"CheckLogIDSave", "CheckLogPassSave"})
            EXPECT_FALSE(test::find<QCheckBox>(dialog, box)->isChecked()) << box;
        test::click(dialog, "CancelButton");
    });
    MainMenu::instance().click("MENU_Logon");
    EXPECT_FALSE(TByteLogin::instance().LoginState());

    test::whenDialogOpens([](QWidget& dialog) {
        test::type(dialog, "ID_Edit", "head");
        test::type(dialog, "Password_Edit", "demo");
        test::click(dialog, "CheckLogIDSave");
        test::click(dialog, "OKButton");
    });
    MainMenu::instance().click("MENU_Logon");
    EXPECT_TRUE(TByteLogin::instance().LoginState());
    EXPECT_EQ(saved("DAREVODU_ID") + saved("DAREVODU_PASSWORD"), "head");
    window.close();
}

TEST_F(ProgramTest, IdAndPasswordMayBeCopiedFromASheet)
{
    TfmMain window;
    test::whenDialogOpens([](QWidget& dialog) {
        test::find<QLineEdit>(dialog, "ID_Edit")->insert("HEAD\n");
        test::find<QLineEdit>(dialog, "Password_Edit")->insert("demo\r\n");
        test::click(dialog, "OKButton");
        if (dialog.isVisible()) test::click(dialog, "CancelButton");
    });
    EXPECT_TRUE(window.start({}));
    window.CloseAllMdiChildren(); // the notices
    window.close();
}

TEST_F(ProgramTest, ASavedPasswordIsThatOfItsIdAlone)
{
    TfmMain window;
    TDM::instance().IniInfo.WriteString("SETUP", "DAREVODU_ID", "HEAD");
    TDM::instance().IniInfo.WriteString("SETUP", "DAREVODU_PASSWORD", "saved");
    test::whenDialogOpens([](QWidget& dialog) {
        const auto* password = test::find<QLineEdit>(dialog, "Password_Edit");
        EXPECT_EQ(password->text(), "saved");
        test::type(dialog, "ID_Edit", "STORE1");
        EXPECT_EQ(password->text(), "");
        test::type(dialog, "ID_Edit", "HEAD");
        EXPECT_EQ(password->text(), "saved");
        test::type(dialog, "Password_Edit", "demo");
        test::type(dialog, "ID_Edit", "STORE2"); // a correction
        EXPECT_EQ(password->text(), "demo");
        test::click(dialog, "CancelButton");
    });
    EXPECT_FALSE(window.start({}));
}

TEST_F(ProgramTest, ALogoutIsAskedAboutAndLeavesNothingButALogin)
{
    TfmMain window;
    ASSERT_TRUE(window.start({"HEAD", "demo"}));
    const auto first = [&] { return window.menuBar()->actions().first()->menu()->actions().first(); };
    EXPECT_EQ(first()->text(), "로그아웃");
    first()->trigger();
    EXPECT_EQ(messages.last(), "김하늘님, 로그아웃하시겠습니까?");
    EXPECT_FALSE(tenant().isOpen());
    EXPECT_EQ(first()->text(), "로그인");
}

TEST_F(ProgramTest, ARestartKeepsTheUserOnceAlsoForAShortcut)
{
    int orders = 0;
    MainMenu::instance().find("MENU_fmStoreBalju")->open = [&] { ++orders; };
    {
        TfmMain window;
        ASSERT_TRUE(window.start({"HEAD", "demo"}));
        KeepLoginForRestart("HEAD", "demo");
        window.close();
        EXPECT_EQ(orders, 0);
    }
    {
        TfmMain window;
        ASSERT_TRUE(window.start({"cmd_subalju"}));
        EXPECT_EQ(orders, 1) << "a shortcut leads there";
        EXPECT_EQ(TByteLogin::instance().UserName, "김하늘");
        window.close();
    }
    TfmMain window;
    test::whenDialogOpens([](QWidget& dialog) { test::click(dialog, "CancelButton"); });
    EXPECT_FALSE(window.start({}));
}

TEST_F(ProgramTest, FindsTheDirectoryThatTheWebServerNames)
{
    TDM& dm = TDM::instance();
    const db::Server directory = std::exchange(dm.DirectoryServer, {});
    QByteArray document = R"(<HOST><NAMESERVER><N>ONE</N></NAMESERVER>
        <ONE><SID>%1</SID><IP>%2</IP><PORT>5432</PORT></ONE>
        <DAREVODU><PORT>21</PORT></DAREVODU><VORNAPOS><PORT>80</PORT></VORNAPOS></HOST>)";
    document.replace("%1", directory.database.toUtf8()).replace("%2", directory.host.toUtf8());
    std::promise<int> port;
    std::thread web([&] {
        QTcpServer server;
        server.listen(QHostAddress::LocalHost);
        port.set_value(server.serverPort());
        // Under repair at first.
        for (const QByteArray& status : {QByteArray("503 Busy"), QByteArray("200 OK")}) {
            server.waitForNewConnection(10'000);
            const std::unique_ptr<QTcpSocket> socket(server.nextPendingConnection());
            socket->waitForReadyRead(10'000);
            socket->write("HTTP/1.1 " + status + "\r\nConnection: close\r\n\r\n" + document);
            socket->disconnectFromHost();
            if (socket->state() != QAbstractSocket::UnconnectedState) socket->waitForDisconnected();
        }
    });
    dm.IniInfo.WriteString("INSTALLATION", "SERVER_CONFIG_ADDRESS",
                           QString("http://127.0.0.1:%1/ServerConfig1.xml").arg(port.get_future().get()));
    dm.IniInfo.WriteString("INSTALLATION", "DIRECTORY_USER", directory.user);
    EXPECT_FALSE(AuthenticateUser("HEAD", "demo"));
    EXPECT_EQ(messages.last(), "서비스 점검중입니다. 잠시만 기다려주십시오.(xml)");
    EXPECT_TRUE(AuthenticateUser("HEAD", "demo"));
    web.join();
    EXPECT_TRUE(AuthenticateUser("STORE1", "demo")) << "the document is fetched once";
    EXPECT_EQ(messages.texts.size(), 1);
}

struct Worker : Screen {
    Worker(bool refuses, int& tidied) : refuses(refuses), tidied(tidied) {}
    ~Worker() override { tidied += tenant().isOpen(); }
    void closeEvent(QCloseEvent* event) override { event->setAccepted(!refuses); }
    bool refuses;
    int& tidied;
};

TEST_F(ProgramTest, AMemberOfTheGroupIsEnteredWithoutAPassword)
{
    TfmMain window;
    ASSERT_TRUE(window.start({"GROUP", "demo"}));
    const auto key = [&](const char* id) {
        return admin->value("select us_idx from directory.erp_user where us_code = :id", {{"id", id}});
    };
    ReLoginAndOpen(key("HEAD"), "MENU_fmSaleInquiryForToday");
    QCoreApplication::processEvents();
    EXPECT_EQ(GetLoginUserIdx(), key("GROUP")) << "no link leads there";

    admin->script(R"(
        insert into directory.erp_user (us_idx, franchise_idx)
        select 'COLLEAGUE', franchise_idx from directory.erp_user where us_code = 'GROUP';
        insert into erp_user_auto_login (master_franchise_idx, master_user_idx, franchise_idx, franchise_user_idx)
        select m.franchise_idx, m.us_idx, s.franchise_idx, s.us_idx
        from directory.erp_user m, directory.erp_user s where m.us_idx = 'COLLEAGUE' and s.us_code = 'STORE9')");
    EXPECT_FALSE(IdentifyUser(key("STORE9"))) << "of the group, but linked to somebody else";

    int tidied = 0;
    auto* stubborn = static_cast<Worker*>(openScreen("Stubborn", [&] { return new Worker(true, tidied); }));
    ReLoginAndOpen(key("MEMBER1"), {});
    QCoreApplication::processEvents();
    EXPECT_EQ(GetLoginUserIdx(), key("GROUP")) << "something typed has to stay";
    stubborn->refuses = false;

    admin->exec("update directory.erp_user set us_use_yn = 'N' where us_code = 'MEMBER1'");
    ReLoginAndOpen(key("MEMBER1"), {});
    QCoreApplication::processEvents();
    EXPECT_EQ(GetLoginUserIdx(), key("GROUP")) << "that account is stopped";
    admin->exec("update directory.erp_user set us_use_yn = 'Y' where us_code = 'MEMBER1'");

    ReLoginAndOpen(key("MEMBER1"), "MENU_fmSaleInquiryForToday");
    QTRY_COMPARE(GetLoginUserIdx(), key("MEMBER1"));
    ASSERT_FALSE(window.screens().isEmpty());
    EXPECT_EQ(window.screens().last()->objectName(), "TfmSaleInquiryForToday");
    window.close();
}

TEST_F(ProgramTest, AtALogoutScreensGoBeforeTheConnectionWhichStaysAway)
{
    int tidied = 0;
    TfmMain window;
    ASSERT_TRUE(window.start({"HEAD", "demo"}));
    openScreen("Willing", [&] { return new Worker(false, tidied); });
    openScreen("Stubborn", [&] { return new Worker(true, tidied); });
    TByteLogin::instance().SetLoginState(false);
    EXPECT_EQ(tidied, 2);
    EXPECT_FALSE(IsServerConnected());
}

TEST_F(ProgramTest, TheNoticesOpenForAllButConsignorsAndThoseBarredFromThem)
{
    QStringList readers;
    std::vector<MenuItem> items = MainMenu::instance().items();
    MainMenu::instance().find("MENU_fmNotice")->open = [&] { readers += TByteLogin::instance().Login; };
    admin->exec(
        R"(insert into esc_admin (esc_store_idx, esc_user_idx, esc_menu, esc_fran_or_store, esc_master_or_sub, esc_use_yn)
                   select franchise_idx, us_idx, 'MENU_fmNotice', '1', 'S', 'N'
                   from directory.erp_user where us_code = 'CENTER2')");
    for (const char* id : {"HEAD", "CENTER1", "CENTER2", "CONSIGN1", "HEADMENU"}) {
        TfmMain window;
        ASSERT_TRUE(window.start({id, "demo"}));
        window.close();
    }
    MainMenu::instance().set(items);
    EXPECT_EQ(readers, QStringList({"HEAD", "CENTER1"}));
}

TEST_F(ProgramTest, AFirstScreenThatIsADialogOpensOverTheMainWindow)
{
    admin->exec(
        R"(insert into directory.erp_user_info (us_idx) select us_idx from directory.erp_user on conflict do nothing)");
    admin->exec("update directory.erp_user_info set erp_login_first_sub_menu = 'MENU_fmSmsSend', "
                "erp_login_first_use = 'Y'");
    TfmMain window;
    bool hasOpened = false;
    test::whenDialogOpens([&](QWidget& login) {
        test::type(login, "ID_Edit", "HEAD");
        test::type(login, "Password_Edit", "demo");
        test::whenDialogOpens([&, login = QPointer(&login)](QWidget& first) {
            hasOpened = first.objectName() == "TfmSmsSend";
            EXPECT_TRUE(window.isVisible());
            EXPECT_FALSE(login);
            first.close();
        });
        test::click(login, "OKButton");
    });
    ASSERT_TRUE(window.start({}));
    EXPECT_TRUE(hasOpened);
    window.close();
}

TEST_F(ProgramTest, AfterTheLoginItTellsHowManyOfTodaysOrdersWait)
{
    admin->exec("update erp_store_balju set jeonpyo_state = 'N' where reg_date >= current_date");
    admin->exec(R"(
        insert into erp_store_balju (balju_idx, store_idx, jeonpyo_state, center_code, reg_date)
        values ('1', 'I24010200001', 'Y', '001', current_date), ('2', 'I24010200003', 'Y', '001', now()),
               ('3', 'I24010200006', 'Y', '002', current_date + time '23:59'),
               ('CONFIRMED', 'I24010200001', 'A', '001', now()), ('NEIGHBOUR', 'I24010200009', 'Y', '001', now()),
               ('YESTERDAY', 'I24010200001', 'Y', '001', current_date - interval '1 second'),
               ('TOMORROW', 'I24010200001', 'Y', '001', current_date + 1))");
    TfmMain window;
    ASSERT_TRUE(window.start({"HEAD", "demo"}));
    EXPECT_TRUE(isWaiting(window, "AfterLoginAutoStart"));
    fire(window, "AfterLoginAutoStart");
    EXPECT_FALSE(isWaiting(window, "AfterLoginAutoStart")) << "it would tell them again and again";
    EXPECT_EQ(messages.texts, QStringList()) << "the franchise has not asked for it";
    NewOrderPopupOption.set(1);
    TByteLogin& login = TByteLogin::instance();
    for (const auto& [type, owner, orders] :
         {std::tuple(ltStore, "I24010200001", ""), {ltFranChise, "001", "2"}, {ltFranChise, "", "3"}}) {
        login.LoginType = type;
        login.Kind = type == ltStore ? LoginKind::Store : *owner ? LoginKind::Center : LoginKind::HeadOffice;
        login.StoreID = owner;
        messages.texts.clear();
        fire(window, "AfterLoginAutoStart");
        EXPECT_EQ(messages.last().section("전표는 전체 ", 1), *orders ? QString(orders) + "건 입니다." : "");
    }
    window.close();
}

TEST_F(ProgramTest, ANewReleaseIsToldOnceItIsKnownAndTheStatusLineGoesOn)
{
    admin->exec("update directory.erp_update set version = '9.9' where gubun = '2'");
    TfmMain window;
    ASSERT_TRUE(window.start({"HEAD", "demo"}));
    EXPECT_EQ(test::find<QLabel>(window, "BottomPanelVersion")->text(), "Ver " + GetAppVersion());
    fire(window, "CheckMessageTimer"); // nothing is known of that release yet
    admin->exec("insert into directory.ess_upgrade (upgrade_type, upgrade_version) values ('2', '9.9')");
    test::whenDialogOpens([](QWidget& release) { release.close(); });
    fire(window, "CheckMessageTimer");
    EXPECT_TRUE(isWaiting(window, "CheckMessageTimer")) << "for the next release";
    EXPECT_TRUE(test::find<QLabel>(window, "UpgradeStatusPanel")->property("isAlert").toBool());
    EXPECT_TRUE(test::find<QLabel>(window, "BottomPanelServerTime")
                    ->text()
                    .startsWith(admin->value("select to_char(sysdate(), 'YYYY-MM-DD HH24:')")));
    window.close();
}
