#include <gtest/gtest.h>
#include <QLineEdit>
#include <QShortcut>
#include <QTest>

// On X11 a text would keep Ctrl+E, here Ctrl+A.
TEST(Typing, ATextLeavesCommandsTheirKeys)
{
    QLineEdit text("강남");
    text.show();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&text));
    QTest::keyClick(&text, Qt::Key_A, Qt::ControlModifier);
    EXPECT_EQ(text.selectedText(), "강남");
    text.deselect();
    QShortcut shortcut(Qt::CTRL | Qt::Key_A, &text);
    QTest::keyClick(&text, Qt::Key_A, Qt::ControlModifier);
    EXPECT_EQ(text.selectedText(), "");
}
