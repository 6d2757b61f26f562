#include "app/main_window.h"
#include "common/dm.h"
#include "platform/ui/busy.h"
#include "platform/waiting.h"
#include "support/program.h"

#include <gtest/gtest.h>
#include <QApplication>
#include <QCoreApplication>
#include <QDeadlineTimer>
#include <QLabel>
#include <QMouseEvent>
#include <QSemaphore>
#include <QTest>
#include <QTimer>
#include <QToolButton>
#include <QWidget>
#include <thread>

class ConnectionTest : public testing::Test {
  protected:
    void SetUp() override
    {
        admin.open(test::server("postgres"));
        ASSERT_TRUE(window.start({"HEAD", "demo"}));
        window.show();
    }
    void TearDown() override { window.close(); }
    void allowConnections(bool allow)
    {
        const db::Name name(TDM::instance().TenantServer.database);
        admin.exec(allow ? "alter database :name allow_connections true"
                         : "alter database :name allow_connections false",
                   {{"name", name}});
        admin.query("select pg_terminate_backend(pid) from pg_stat_activity where datname = :name",
                    {{"name", name.path.first()}});
    }
    QString state() { return test::find<QLabel>(window, "BottomPanelServerState")->text(); }

    test::Program program;
    test::Messages& messages = program.messages;
    db::Session admin;
    TfmMain window;
};

TEST_F(ConnectionTest, ComesBackByItselfOrSaysThatItIsAway)
{
    allowConnections(true); // as after a restarted server
    EXPECT_TRUE(IsServerConnected());
    QCoreApplication::processEvents();
    EXPECT_EQ(state(), "서버1 연결");
    EXPECT_EQ(messages.texts, QStringList());

    // Nobody does anything: the window notices by itself.
    allowConnections(false);
    QTRY_COMPARE_WITH_TIMEOUT(state(), "서버1 끊김", 10'000);
    EXPECT_EQ(messages.texts, QStringList());
    EXPECT_FALSE(IsServerConnected());
    EXPECT_EQ(messages.last(), "서버가 연결되지 않았습니다.");
    const auto notes = QApplication::topLevelWidgets();
    const auto note = std::ranges::find(notes, QString("TJovMsgForm"), &QObject::objectName);
    ASSERT_NE(note, notes.end());
    EXPECT_EQ(test::find<QLabel>(**note, "lblMsg")->text(),
              "서버가 끊어졌습니다.\n인터넷 상태를 확인해 주십시오.");

    allowConnections(true);
    EXPECT_TRUE(IsServerConnected());
    EXPECT_EQ(tenant().value("select current_schema()"), "tenant");
    QTRY_COMPARE(state(), "서버1 연결");
}

TEST_F(ConnectionTest, IsSoughtAnewInTheDirectory)
{
    const test::Database moved;
    TDM::instance().DirectoryServer.database = moved.server().database;
    allowConnections(false);
    QTRY_VERIFY(!tenant().isAlive());
    EXPECT_TRUE(IsServerConnected());
    EXPECT_EQ(tenant().value("select current_database()"), moved.server().database);
    EXPECT_EQ(messages.texts, QStringList());
}

TEST_F(ConnectionTest, AfterTheWindowNoNoteKeepsTheProgramRunning)
{
    tenant().close(); // as an update does, just before it closes the window
    window.close();
    QCoreApplication::processEvents();
    const auto notes = QApplication::topLevelWidgets();
    EXPECT_EQ(std::ranges::count(notes, QString("TJovMsgForm"), &QObject::objectName), 0);
}

TEST_F(ConnectionTest, WhileAStatementRunsThePictureMovesAndClicksAreLost)
{
    const std::unique_ptr<QObject> busy(ui::showBusyWhileWaiting());
    window.activateWindow();
    QTRY_VERIFY(window.isActiveWindow());
    auto* button = test::find<QToolButton>(window, "CloseTBtn");
    int clicks = 0, timers = 0;
    QObject::connect(button, &QToolButton::clicked, [&] { ++clicks; });
    QTimer::singleShot(0, [&] { ++timers; });

    struct Watch : QObject {
        QSemaphore paints;
        int exposures = 0;
        bool eventFilter(QObject* object, QEvent* event) override
        {
            if (event->type() == QEvent::Paint && object->objectName() == "fmLoading") paints.release();
            exposures += event->type() == QEvent::Expose;
            return false;
        }
    } watch;
    qApp->installEventFilter(&watch);

    // The statement lasts until the user has seen the picture move, and has clicked.
    const std::unique_ptr<db::Session> obstacle = program.database.owner();
    obstacle->query("select pg_advisory_lock(1)");
    const QPointF middle = button->rect().center();
    std::thread user([&] {
        EXPECT_TRUE(watch.paints.tryAcquire(5, 120'000));
        for (const QEvent::Type type : {QEvent::MouseButtonPress, QEvent::MouseButtonRelease})
            QCoreApplication::postEvent(button, new QMouseEvent(type, middle, middle, Qt::LeftButton,
                                                                Qt::LeftButton, Qt::NoModifier));
        obstacle->close();
    });
    tenant().query("select pg_advisory_xact_lock(1)");
    user.join();
    EXPECT_GE(watch.exposures, 1) << "a menu may have covered the window";
    EXPECT_EQ(timers, 0) << "nothing else may run meanwhile";
    QTest::qWait(200);
    EXPECT_EQ(clicks, 0);
    EXPECT_EQ(timers, 1);
    EXPECT_FALSE(window.findChild<QWidget*>("fmLoading"));

    const int paints = watch.paints.available();
    const QDeadlineTimer patience(190);
    tenant().query("select pg_sleep(0.05)");
    EXPECT_TRUE(watch.paints.available() == paints || patience.hasExpired())
        << "a short statement shows nothing";
    button->click();
    EXPECT_EQ(clicks, 1);
    waiting::setWay({}); // else later tests lose their clicks too
}
