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
#include <xcb/xcb.h>

// A key as X tells it: held down it is released and pressed in one moment. Qt may call that a new press.
static void press(QWidget& target, Qt::Key key, bool isHeld)
{
    static xcb_key_press_event_t event{.detail = 36};
    for (const int kind : {XCB_KEY_RELEASE, XCB_KEY_PRESS}) {
        event.response_type = kind;
        event.time += !isHeld;
        QAbstractEventDispatcher::instance()->filterNativeEvent("xcb_generic_event_t", &event, nullptr);
    }
    QKeyEvent pressed(QEvent::KeyPress, key, Qt::NoModifier, event.detail, 0, 0,
                      key == Qt::Key_Space ? " " : "");
    QApplication::sendEvent(&target, &pressed);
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
