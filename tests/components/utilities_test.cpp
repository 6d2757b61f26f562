#include "components/jov_utils.h"
#include "components/machine.h"
#include "components/post_it.h"
#include "support/print.h"

#include <gtest/gtest.h>
#include <QApplication>
#include <QElapsedTimer>
#include <QLabel>
#include <QPointer>
#include <QTest>
#include <QTimer>
#include <QUuid>
#include <QWidget>

TEST(Utilities, WriteAmountsInKoreanWords)
{
    EXPECT_EQ(TJovUtils::IntToKorean(false, false, 15), "십오");
    EXPECT_EQ(TJovUtils::IntToKorean(false, true, 15), "일십오");
    EXPECT_EQ(TJovUtils::IntToKorean(false, false, 10'000), "일만");
    EXPECT_EQ(TJovUtils::IntToKorean(true, false, 120'050), "십이만 오십");
    EXPECT_EQ(TJovUtils::IntToKorean(false, false, 100'000'000), "일억");
    EXPECT_EQ(TJovUtils::IntToKorean(false, false, -15), "마이너스 십오");
    EXPECT_EQ(TJovUtils::ConvertNumberToHangul(120'000'000), "일억이천만원");
    EXPECT_EQ(TJovUtils::ConvertNumberToHangul(-1500), "-일천오백원");
    EXPECT_EQ(TJovUtils::ConvertNumberToHangul(0), "원");
    EXPECT_EQ(TJovUtils::SmallChange(3700), (QList{4000, 5000, 10000, 50000, 100000}));
    EXPECT_EQ(TJovUtils::SmallChange(5), (QList{10, 50, 100, 500, 1000, 5000, 10000, 50000, 100000}));
    EXPECT_TRUE(TJovUtils::SmallChange(0).isEmpty());
}

TEST(Utilities, CopiesNoHalfCharacters)
{
    EXPECT_EQ(TJovUtils::CopyKor("김밥", 2, 3, true), "밥 ");
    EXPECT_EQ(TJovUtils::CopyKor("a김밥", 1, 4, true), "a김 ");
    EXPECT_EQ(TJovUtils::CopyKor("a김밥", 2, 99, false), "김밥");
    EXPECT_EQ(TJovUtils::CopyKor("김밥", 5, 1, true), "");
}

TEST(Utilities, AWaitServesTheProgram)
{
    int ticks = 0;
    QTimer timer;
    QObject::connect(&timer, &QTimer::timeout, [&] { ++ticks; });
    timer.start(10);
    QElapsedTimer time;
    time.start();
    TByteDelay::Delay(100);
    EXPECT_GE(time.elapsed(), 99);
    EXPECT_GE(ticks, 3);
}

TEST(Utilities, ASecondCopyKnowsOfTheFirst)
{
    const QString name = "test-" + QUuid::createUuid().toString(QUuid::WithoutBraces);
    TOneInstance first, second;
    EXPECT_TRUE(first.start(name));
    int raised = 0;
    QObject::connect(&first, &TOneInstance::raiseWanted, [&] { ++raised; });
    second.RaisePriorInstance = true;
    EXPECT_FALSE(second.start(name));
    QTest::qWait(50);
    EXPECT_EQ(raised, 1);
    second.Terminate = false;
    EXPECT_TRUE(second.start(name));
}

TEST(PostIt, SlidesInAndGoesWithAClick)
{
    TJovMessagePostIt notes;
    notes.setShowDelayTime(0);
    EXPECT_EQ(notes.ShowDelayTime(), 5);
    notes.PostItShow("첫 줄\r둘째 줄", mkWarning, spRightTop, 60);
    const auto find = [] {
        for (QWidget* window : QApplication::topLevelWidgets())
            if (window->objectName() == "TJovMsgForm" && window->isVisible()) return QPointer(window);
        return QPointer<QWidget>();
    };
    const QPointer<QWidget> note = find();
    ASSERT_TRUE(note);
    EXPECT_EQ(note->findChild<QLabel*>("lblIcon")->text(), "경고");
    const QRect area = note->screen()->availableGeometry();
    QTRY_COMPARE(note->geometry().topRight(), area.topRight());
    QTest::mouseClick(note, Qt::LeftButton);
    QTRY_VERIFY(!note);
}
