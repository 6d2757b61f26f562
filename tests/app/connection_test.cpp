#include "app/main_window.h"
#include "common/dm.h"
#include "platform/ui/busy.h"
#include "support/program.h"

#include <gtest/gtest.h>
#include <QApplication>
#include <QCoreApplication>
#include <QLabel>
#include <QMouseEvent>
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

TEST_F(ConnectionTest, WhileAStatementRunsThePictureMovesAndClicksAreLost)
{
    ui::showBusyWhileWaiting();
    window.activateWindow();
    QTRY_VERIFY(window.isActiveWindow());
    auto* button = test::find<QToolButton>(window, "CloseTBtn");
    int clicks = 0, timers = 0;
    QObject::connect(button, &QToolButton::clicked, [&] { ++clicks; });
    QTimer::singleShot(0, [&] { ++timers; });

    const QPointF middle = button->rect().center();
    QList<QEvent*> events;
    for (const QEvent::Type type : {QEvent::MouseButtonPress, QEvent::MouseButtonRelease})
        events += new QMouseEvent(type, middle, middle, Qt::LeftButton, Qt::LeftButton, Qt::NoModifier);
    std::thread user([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(400));
        for (QEvent* event : events)
            QCoreApplication::postEvent(button, event);
    });
    struct Watch : QObject {
        int paints = 0, buttonPaints = 0;
        bool eventFilter(QObject* object, QEvent* event) override
        {
            paints += event->type() == QEvent::Paint && object->objectName() == "fmLoading";
            buttonPaints += event->type() == QEvent::Paint && object->objectName() == "SMSBtn";
            return false;
        }
    } watch;
    qApp->installEventFilter(&watch);
    tenant().query("select pg_sleep(1)");
    user.join();
    EXPECT_GE(watch.paints, 5);
    EXPECT_GE(watch.buttonPaints, 1) << "a menu may have covered it";
    EXPECT_EQ(timers, 0) << "nothing else may run meanwhile";
    QTest::qWait(200);
    EXPECT_EQ(clicks, 0);
    EXPECT_EQ(timers, 1);
    EXPECT_FALSE(window.findChild<QWidget*>("fmLoading"));

    watch.paints = 0;
    tenant().query("select pg_sleep(0.05)");
    EXPECT_EQ(watch.paints, 0);
    button->click();
    EXPECT_EQ(clicks, 1);
}
