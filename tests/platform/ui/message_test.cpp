#include "platform/ui/message.h"

#include <gtest/gtest.h>
#include <QApplication>
#include <QLineEdit>
#include <QTest>
#include <QTimer>

TEST(Messages, StandOverTheWindowAlsoRightAfterAQuestion)
{
    QLineEdit window;
    window.show();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&window));
    for (const char* text : {"삭제하시겠습니까?", "삭제에 성공하였습니다."}) {
        QTimer::singleShot(0, [&] {
            QWidget* box = QApplication::activeModalWidget();
            EXPECT_EQ(box->parentWidget(), &window) << text;
            box->close();
        });
        ShowMsg(text);
    }
}
