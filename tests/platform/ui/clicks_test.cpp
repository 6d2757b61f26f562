#include "platform/ui/busy.h"
#include "platform/ui/clicks.h"
#include "platform/ui/message.h"
#include "platform/waiting.h"

#include <gtest/gtest.h>
#include <QAbstractEventDispatcher>
#include <QApplication>
#include <QKeyEvent>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QShortcut>
#include <QSpinBox>
#include <QTableWidget>
#include <QTest>
#include <QThread>
#include <QTimer>
#include <xcb/xcb.h>

static xcb_timestamp_t tell(int kind, int after, xcb_keycode_t key = 36)
{
    static xcb_key_press_event_t event{};
    event.detail = key;
    event.response_type = kind;
    event.time += after;
    QAbstractEventDispatcher::instance()->filterNativeEvent("xcb_generic_event_t", &event, nullptr);
    return event.time;
}

static void handOn(QWidget& target, Qt::Key key, bool isAutoRepeat = false)
{
    QKeyEvent pressed(QEvent::KeyPress, key, Qt::NoModifier, 36, 0, 0, key == Qt::Key_Space ? " " : "",
                      isAutoRepeat);
    QApplication::sendEvent(&target, &pressed);
}

// A key as X tells it: held down it is released and pressed in one moment. Qt may call that a new press.
static void press(QWidget& target, Qt::Key key, bool isHeld)
{
    tell(XCB_KEY_RELEASE, isHeld ? 500 : 30);
    tell(XCB_KEY_PRESS, isHeld ? 0 : 30);
    handOn(target, key);
}

TEST(Clicks, AHeldKeyWalksButPressesNothingAgain)
{
    QWidget window;
    QPushButton button("삭제", &window);
    QPlainTextEdit text(&window);
    QSpinBox number(&window);
    QTableWidget list(1, 1, &window);
    list.setItem(0, 0, new QTableWidgetItem);
    list.item(0, 0)->setCheckState(Qt::Unchecked);
    list.setCurrentCell(0, 0);
    QShortcut shortcut(Qt::Key_F3, &window);
    int acted = 0;
    const auto act = [&] { ++acted; };
    QObject::connect(&button, &QPushButton::clicked, act);
    QObject::connect(&text, &QPlainTextEdit::blockCountChanged, act);
    QObject::connect(&number, &QSpinBox::valueChanged, act);
    QObject::connect(&list, &QTableWidget::itemChanged, act);
    QObject::connect(&shortcut, &QShortcut::activated, act);
    window.show();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&window));

    struct Case {
        QWidget& target;
        Qt::Key key;
        int acts;
    };
    for (const Case& each : {Case{button, Qt::Key_Return, 1},
                             {list, Qt::Key_Space, 1},
                             {button, Qt::Key_F3, 1},
                             {text, Qt::Key_Return, 3},
                             {number, Qt::Key_Up, 3}}) {
        acted = 0;
        for (const bool isHeld : {false, true, true})
            press(each.target, each.key, isHeld);
        EXPECT_EQ(acted, each.acts) << each.target.metaObject()->className() << ' ' << each.key;
    }
    press(window, Qt::Key_Shift, false); // nothing is held any more
}

// As a remote desktop sends them after a pause of the line. Qt reads all before it hands on the first.
TEST(Clicks, TwoPressesInOneMomentBothCount)
{
    QPushButton button("조회");
    int acted = 0;
    QObject::connect(&button, &QPushButton::clicked, [&] { ++acted; });
    button.show();
    for (const int kind : {XCB_KEY_PRESS, XCB_KEY_RELEASE, XCB_KEY_PRESS, XCB_KEY_RELEASE})
        tell(kind, 0);
    handOn(button, Qt::Key_Return);
    handOn(button, Qt::Key_Return, true); // as Qt takes it for
    EXPECT_EQ(acted, 2);
}

// It tells the repeats of a held key at once, too, or takes a moment between a release and its press.
TEST(Clicks, AHeldKeyPressesNothingAgainOverARemoteDesktop)
{
    QPushButton button("삭제");
    int acted = 0;
    QObject::connect(&button, &QPushButton::clicked, [&] { ++acted; });
    button.show();
    press(button, Qt::Key_Return, false);
    for (const auto& [pause, moment] : {std::pair(500, 0), {30, 1}, {30, 0}, {0, 0}}) {
        tell(XCB_KEY_RELEASE, pause);
        tell(XCB_KEY_PRESS, moment);
        handOn(button, Qt::Key_Return, moment == 0);
    }
    tell(XCB_KEY_PRESS, 20, 50); // Shift ends no repeats
    tell(XCB_KEY_RELEASE, 20);
    tell(XCB_KEY_PRESS, 0);
    handOn(button, Qt::Key_Return);
    EXPECT_EQ(acted, 1);
    tell(XCB_KEY_PRESS, 100); // nothing is held any more
}

// ↓ ↓ ↓ while a quantity is written: it tells each one late, together with the release of the last, or all
// after a pause of the line.
TEST(Clicks, QuickArrowsCountDuringAWriteAndAHeldOneDoesNotGoOn)
{
    const std::unique_ptr<QObject> busy(ui::showBusyWhileWaiting());
    QSpinBox number;
    number.show();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&number));
    ui::keepInput();
    waiting::inThread([] { QThread::msleep(250); });
    for (const auto& [pauses, counted] :
         {std::pair(std::vector{150, 150, 150, 30, 30}, 3), {std::vector{1, 1, 1, 1, 1}, 5}}) {
        number.setValue(0);
        tell(XCB_KEY_PRESS, 100);
        for (const int pause : pauses) {
            tell(XCB_KEY_RELEASE, pause);
            QKeyEvent up(QEvent::KeyPress, Qt::Key_Up, {}, 36, 0, 0);
            up.setTimestamp(tell(XCB_KEY_PRESS, 0));
            QApplication::sendEvent(&number, &up);
        }
        EXPECT_EQ(number.value(), counted);
    }
    tell(XCB_KEY_PRESS, 100); // nothing is held any more
}

// A quantity, then an arrow key that is held, all while the last quantity was written.
TEST(Clicks, AKeyCountsThoughTheNextIsHeldByNow)
{
    QKeyEvent digit(QEvent::KeyPress, Qt::Key_7, {}, 16, 0, 0, "7");
    digit.setTimestamp(tell(XCB_KEY_PRESS, 100));
    QKeyEvent arrow(QEvent::KeyPress, Qt::Key_Up, {}, 36, 0, 0);
    tell(XCB_KEY_PRESS, 100);
    tell(XCB_KEY_RELEASE, 500);
    arrow.setTimestamp(tell(XCB_KEY_PRESS, 0));
    EXPECT_FALSE(ui::isHeld(digit));
    EXPECT_TRUE(ui::isHeld(arrow));
    tell(XCB_KEY_PRESS, 100, 40);
    tell(XCB_KEY_RELEASE, 500, 40);
    tell(XCB_KEY_PRESS, 0, 40);
    EXPECT_TRUE(ui::isHeld(arrow)) << "though another one is by now";
    tell(XCB_KEY_PRESS, 100); // nothing is held any more
}

// While the program stood still, its user pressed Escape, then Enter, and clicked on the window behind.
TEST(Clicks, WhatComesWithAnAnswerChangesNothing)
{
    QPushButton behind("삭제");
    int pressed = 0;
    QObject::connect(&behind, &QPushButton::pressed, [&] { ++pressed; });
    behind.show();
    const auto click = [window = behind.windowHandle()](int moment) {
        qt_handleMouseEvent(window, {5, 5}, window->mapToGlobal(QPointF(5, 5)), Qt::LeftButton,
                            Qt::LeftButton, QEvent::MouseButtonPress, {}, moment);
    };
    QTimer::singleShot(0, [&] {
        QWindow* question = QApplication::activeModalWidget()->windowHandle();
        for (const int key : {Qt::Key_Escape, Qt::Key_Return})
            qt_handleKeyEvent(question, QEvent::KeyPress, key, {}, {}, false, 1);
        click(1000);
    });
    EXPECT_FALSE(agrees("삭제하시겠습니까?"));
    EXPECT_EQ(pressed, 0);
    click(2000);
    QCoreApplication::processEvents();
    EXPECT_EQ(pressed, 1);
}
