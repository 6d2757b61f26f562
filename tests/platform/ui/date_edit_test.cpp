#include "platform/ui/date_edit.h"
#include "platform/ui/message.h"
#include "support/screen.h"

#include <gtest/gtest.h>
#include <QCalendarWidget>
#include <QClipboard>
#include <QHBoxLayout>
#include <QPushButton>
#include <QTest>

namespace {

struct DayBox : testing::Test {
    DayBox()
    {
        auto* row = new QHBoxLayout(&window);
        for (QWidget* box : QList<QWidget*>{before, edit, after})
            row->addWidget(box);
        QObject::connect(edit, &ui::DateEdit::dayEntered,
                         [this](QDate day) { entered += day.toString("yyyyMMdd"); });
        test::activate(window);
    }
    // > and < come by Tab and Shift+Tab, @ by a click on the end; * selects all, ^ steps up.
    void press(const QString& keys)
    {
        for (const QChar key : keys) {
            if (key == '>' || key == '<') (key == '>' ? before : after)->setFocus();
            QWidget* box = window.focusWidget();
            if (key == '>' || key == '\t')
                QTest::keyClick(box, Qt::Key_Tab);
            else if (key == '<')
                QTest::keyClick(box, Qt::Key_Backtab);
            else if (auto* line = edit->findChild<QLineEdit*>(); key == '@')
                QTest::mouseClick(line, Qt::LeftButton, {}, {line->width() - 2, 5});
            else if (key == '*' || key == 'V')
                QTest::keyClick(box, key == '*' ? Qt::Key_A : Qt::Key_V, Qt::ControlModifier);
            else if (key == '^')
                QTest::keyClick(box, Qt::Key_Up);
            else
                QTest::keyClick(box, key.toLatin1());
        }
    }
    QCalendarWidget* openCalendar()
    {
        QTest::mouseClick(edit, Qt::LeftButton, {}, {edit->width() - 6, edit->height() / 2});
        return edit->calendarWidget();
    }
    QWidget window;
    QLineEdit *before = new QLineEdit, *after = new QLineEdit;
    ui::DateEdit* edit = new ui::DateEdit;
    QStringList entered;
    test::Messages messages;
};

} // namespace

TEST_F(DayBox, TakesWhatIsTypedOrRefusesIt)
{
    QGuiApplication::clipboard()->setText("2026-11-01\r\n");
    const struct {
        QString keys;
        QStringList entered;
        bool isTold = false, mayBeEmpty = false;
    } cases[]{
        {">20261101", {"20261101"}},
        {"<20261101", {"20261101"}},
        {"@20261101", {"20261101"}},
        {"@*2026-11-01", {"20261101"}},
        {">2026.3.7\t", {"20260307"}},
        {">2026. 3. 7. \t", {"20260307"}},
        {">202612\b101", {"20261101"}},
        {"@V", {"20261101"}},
        {"@15", {"20250315"}},
        {"<^", {"20250308"}},
        {">20250307", {}},
        {"> ", {}},
        {">202611\t", {}, true},
        {">20260231", {}, true},
        {">2026023120260228", {"20260228"}},
        {"@202270131", {}, true},
        {">202701311", {"20270131"}, true},
        {">2027031", {}, true},
        {"<1231", {}, true},
        {"<32\t20261226", {"20261226"}, true},
        {"<32\t23", {"20250323"}, true},
        {">\b\t", {}, true},
        {">\b", {""}, false, true},
        {">\b20261101", {"", "20261101"}, false, true},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.keys.toStdString());
        edit->setDay({2025, 3, 7});
        edit->mayBeEmpty = one.mayBeEmpty;
        entered.clear();
        messages.texts.clear();
        press(one.keys);
        EXPECT_EQ(edit->finishTyping() && messages.texts.isEmpty(), !one.isTold);
        EXPECT_EQ(messages.texts.size(), one.isTold);
        EXPECT_EQ(entered, one.entered);
        EXPECT_EQ(edit->day().toString("yyyyMMdd"), entered.isEmpty() ? "20250307" : entered.last());
        EXPECT_EQ(edit->text().trimmed(), edit->day().toString(Qt::ISODate));
    }
}

// As at a real desktop: the message takes the keyboard and the release of the button.
TEST_F(DayBox, AButtonThatLeavesHalfADayIsNotPressed)
{
    ui::setMessageHandler({});
    auto* save = new QPushButton("Save");
    window.layout()->addWidget(save);
    save->show();
    int saved = 0;
    QObject::connect(save, &QPushButton::clicked, [&] { ++saved; });
    edit->setDay({2025, 3, 7});
    press("<32");
    test::whenDialogOpens([](QWidget& message) {
        QTest::mouseRelease(&message, Qt::LeftButton);
        QTest::keyClick(&message, Qt::Key_Escape);
    });
    QTest::mouseClick(save, Qt::LeftButton);
    EXPECT_EQ(saved, 0);
    EXPECT_EQ(edit->day(), QDate(2025, 3, 7));
    test::activate(window);
    press("20261226");
    EXPECT_EQ(edit->day(), QDate(2026, 12, 26));
}

TEST_F(DayBox, ALookIntoTheCalendarEntersNothing)
{
    edit->setDay({});
    EXPECT_EQ(openCalendar()->yearShown(), QDate::currentDate().year());
    QTest::keyClick(edit->calendarWidget()->window(), Qt::Key_Escape);
    QCoreApplication::processEvents();
    EXPECT_TRUE(edit->day().isNull());
    EXPECT_EQ(entered, QStringList());

    edit->setDay({2025, 3, 7});
    QTest::keyClick(edit, Qt::Key_Down, Qt::AltModifier);
    auto* view = edit->calendarWidget()->findChild<QAbstractItemView*>();
    QTest::keyClick(view, Qt::Key_Right);
    EXPECT_EQ(edit->day(), QDate(2025, 3, 8));
    QTest::keyClick(view, Qt::Key_Escape);
    QCoreApplication::processEvents();
    EXPECT_EQ(edit->day(), QDate(2025, 3, 7));
    EXPECT_EQ(entered, QStringList());
}

TEST_F(DayBox, IsNotChangedByAClickOnItsFrame)
{
    edit->setDay({2025, 3, 7});
    QTest::mouseClick(edit, Qt::LeftButton, {}, {0, edit->height() / 2});
    EXPECT_EQ(edit->day(), QDate(2025, 3, 7));
    EXPECT_EQ(entered, QStringList());
}

TEST_F(DayBox, TakesADayClickedInTheCalendar)
{
    edit->setDay({});
    QWidget* days = openCalendar()->findChild<QAbstractItemView*>()->viewport();
    QTest::mouseClick(days, Qt::LeftButton);
    QCoreApplication::processEvents();
    EXPECT_EQ(edit->day().month(), QDate::currentDate().month());
    EXPECT_EQ(entered, QStringList(edit->day().toString("yyyyMMdd")));
}
