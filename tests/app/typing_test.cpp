#include "app/main_window.h"
#include "common/dm.h"
#include "platform/ui/busy.h"
#include "platform/ui/message.h"
#include "platform/ui/tick_combo.h"
#include "screen/reports/report.h"
#include "support/program.h"

#include <gtest/gtest.h>
#include <QAbstractItemView>
#include <QApplication>
#include <QDateEdit>
#include <QInputMethodEvent>
#include <QLineEdit>
#include <QTabBar>
#include <QTest>
#include <QToolButton>

// A list with cells in the main window, over a table that ends with the session.
class Typing : public testing::Test {
  protected:
    void SetUp() override
    {
        ASSERT_TRUE(window.start({"HEAD", "demo"}));
        test::activate(window);
        tenant().script("create temporary table line (no integer, name text, qty numeric)");
    }
    void TearDown() override
    {
        TByteLogin::instance().SetLoginState(false); // a refused cell would keep the window
        window.close();
    }

    void open()
    {
        window.CloseAllMdiChildren();
        tenant().script(
            "delete from line; insert into line values (1, '강남', 1), (2, '강릉', 2), (3, '콜', 3.25)");
        screen =
            static_cast<ReportScreen*>(openScreen(report.name, [this] { return new ReportScreen(report); }));
        searched.clear();
        program.messages.texts.clear();
    }
    void enterCell(int line, const char* field)
    {
        screen->grid().setFocus();
        screen->grid().goTo(line, screen->grid().model().columnOf(field));
    }
    static QString stored() { return ask("select string_agg(name || qty, ' ' order by no) from line"); }
    QString said() const { return program.messages.texts.join('|'); }

    Report report{
        .name = "TfmLines",
        .filters = {filter::text("name", "OptionName", "Name"), filter::day()},
        .lists = {{.columns = {{"name", "Name"}, {"qty", "Qty", grid::Count}},
                   .statement = "select * from line order by no",
                   .key = {"no"},
                   .edits = {{"name", "update line set name = :value where no = :no::integer"},
                             {"qty", "update line set qty = :value::numeric where no = :no::integer"}}}},
        .actions = {{.name = "BtnOwn",
                     .caption = "Own",
                     .run = [this](ReportScreen&) { note(); },
                     .key = Qt::Key_F2}},
        .fillsAtOnce = true};
    void note()
    {
        searched = test::find<QLineEdit>(*screen, "OptionName")->text() + ' ' +
                   screen->findChild<QDateEdit*>()->date().toString("yyyyMMdd");
    }

    test::Program program;
    TfmMain window;
    QPointer<ReportScreen> screen;
    QString searched;
};

TEST_F(Typing, IsFinishedBeforeEveryCommand)
{
    report.commands[Tool::Refresh] = [this](ReportScreen&) { note(); };
    const auto key = [](Qt::Key key, Qt::KeyboardModifier modifier = Qt::NoModifier) {
        return [=] {
            QTest::keyClick(QApplication::focusWidget(), key, modifier);
            QTest::qWait(200); // the button is seen to go down first
        };
    };
    const auto click = [this](const char* name) { return [this, name] { test::click(window, name); }; };
    const auto withoutFocus = [this] {
        auto* button = new QToolButton(screen);
        button->setObjectName("BtnIcon");
        button->setFocusPolicy(Qt::NoFocus);
        QObject::connect(button, &QToolButton::clicked, [this] { note(); });
        test::click(window, "BtnIcon");
    };
    const auto cross = [this] {
        QTest::mouseClick(test::find<QTabBar>(window, "bsSkinMDITabsBar1")->tabButton(0, QTabBar::RightSide),
                          Qt::LeftButton);
    };
    const struct {
        const char* name;
        std::function<void()> give;
        bool closes = false;
    } commands[] = {{"toolbar", click("OpenTBtn")},
                    {"its key", key(Qt::Key_F5)},
                    {"a button's key", key(Qt::Key_F2)},
                    {"a button without focus", withoutFocus},
                    {"close", click("CloseTBtn"), true},
                    {"its key", key(Qt::Key_W, Qt::ControlModifier), true},
                    {"the tab's cross", cross, true},
                    {"all screens, as at a logout", [this] { window.CloseAllMdiChildren(); }, true}};
    const auto isOpen = [this] { return window.screens().contains(screen); };
    for (const auto& [name, give, closes] : commands) {
        SCOPED_TRACE(name);
        open();
        enterCell(2, "name");
        test::keys("a콜");
        test::compose("라");
        give();
        EXPECT_EQ(stored(), "강남1 강릉2 a콜라3.25");
        EXPECT_EQ(isOpen(), !closes);

        open();
        enterCell(0, "qty");
        test::keys("1e3");
        give();
        EXPECT_EQ(said(), "숫자를 확인해주십시오.");
        EXPECT_TRUE(isOpen() && searched.isEmpty());

        open();
        screen->findChild<QDateEdit*>()->setFocus();
        test::keys("20251340");
        give();
        EXPECT_EQ(said(), closes ? "" : "날짜를 올바르게 입력하세요.");
        EXPECT_EQ(isOpen(), !closes);
        EXPECT_EQ(searched, "");
        if (closes) continue;

        test::type(*screen, screen->findChild<QDateEdit*>()->objectName().toUtf8(), "20251101");
        test::type(*screen, "OptionName", "강");
        test::compose("남");
        give();
        EXPECT_EQ(searched, "강남 20251101");
    }
}

TEST_F(Typing, ASyllableThatTheInputMethodSendsOnceMoreIsEnteredOnce)
{
    open();
    test::type(*screen, "OptionName", "강");
    test::compose("남");
    test::click(window, "OpenTBtn");
    QInputMethodEvent echo;
    echo.setCommitString("남");
    QCoreApplication::sendEvent(QApplication::focusWidget(), &echo);
    const auto* box = screen->findChild<QLineEdit*>("OptionName");
    EXPECT_EQ(box->text(), "강남");
    test::keys("남남");
    EXPECT_EQ(box->text(), "강남남남");
}

TEST_F(Typing, WordsInCellsGoThroughTheInputMethodAndNumbersDoNot)
{
    const auto isComposed = [] {
        QInputMethodQueryEvent query(Qt::ImEnabled);
        QCoreApplication::sendEvent(QApplication::focusWidget(), &query);
        return query.value(Qt::ImEnabled).toBool();
    };
    open();
    enterCell(0, "qty");
    EXPECT_FALSE(isComposed());
    test::keys("7");
    EXPECT_FALSE(isComposed());
    test::keys("\n");
    enterCell(2, "name");
    EXPECT_TRUE(isComposed());
    test::keys("콜라\n");
    EXPECT_EQ(stored(), "강남7 강릉2 콜라3.25");
    auto* box = test::find<QLineEdit>(*screen, "OptionName");
    box->setFocus();
    EXPECT_TRUE(isComposed());
    box->setReadOnly(true);
    EXPECT_FALSE(isComposed());
}

TEST_F(Typing, ACellOpensWithAllItsPlacesAndEnterOnlyClosesIt)
{
    open();
    int activations = 0;
    QObject::connect(&screen->grid(), &grid::Grid::activated, [&] { ++activations; });
    enterCell(2, "qty");
    screen->grid().table().edit(screen->grid().table().currentIndex());
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_End);
    test::keys("7\n");
    EXPECT_EQ(stored(), "강남1 강릉2 콜3.257");
    EXPECT_EQ(activations, 0);
}

// Shift and Space, where no input method has taken them.
TEST_F(Typing, TheSwitchToHangulReachesOnlyWhatTakesText)
{
    const auto press = [] { QTest::keyClick(QApplication::focusWidget(), Qt::Key_Space, Qt::ShiftModifier); };
    open();
    enterCell(0, "qty");
    press();
    test::keys("\n");
    enterCell(0, "name");
    test::keys("a");
    press();
    test::keys("b\n");
    EXPECT_EQ(stored(), "a b1 강릉2 콜3.25");
    test::find<QAbstractButton>(*screen, "BtnOwn")->setFocus();
    press();
    EXPECT_EQ(searched, "");

    auto* ticks = new ui::TickCombo(screen);
    ticks->addEntry("a", "a");
    ticks->show();
    ticks->setFocus();
    press();
    EXPECT_FALSE(ticks->view()->isVisible());
    QTest::keyClick(ticks, Qt::Key_Space);
    ASSERT_TRUE(ticks->view()->isVisible());
    QTest::keyClick(ticks->view(), Qt::Key_Down);
    QTest::keyClick(ticks->view(), Qt::Key_Space, Qt::ShiftModifier);
    EXPECT_EQ(ticks->ticked(), QStringList());
    QTest::keyClick(ticks->view(), Qt::Key_Space);
    EXPECT_EQ(ticks->ticked(), QStringList("a"));
    QTest::keyClick(ticks->view(), Qt::Key_Escape);
}

TEST_F(Typing, LosesNoKeyWhileCellsAreWrittenSlowly)
{
    const std::unique_ptr<QObject> busy(ui::showBusyWhileWaiting());
    report.lists[0].edits[1].follow = "update line set no = no from pg_sleep(0.25)"; // the list is read again
    open();
    enterCell(0, "qty");
    test::keys("21↓2");
    QCoreApplication::processEvents();
    test::keys("2\n↓23\n");
    EXPECT_EQ(stored(), "강남21 강릉22 콜23");
}

TEST_F(Typing, IsFinishedSlowlyByACommandThatRunsOnce)
{
    const std::unique_ptr<QObject> busy(ui::showBusyWhileWaiting());
    report.lists[0].edits[1].follow = "update line set no = no from pg_sleep(0.25)";
    int runs = 0;
    report.actions[0].run = [&](ReportScreen&) { runs += tenant().query("select 1").size(); };
    open();
    enterCell(0, "qty");
    test::keys("21");
    for (int i = 0; i < 3; ++i) // as nothing happens
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_F2);
    EXPECT_EQ(runs, 1);
}

TEST_F(Typing, AButtonComesUpWhenAMessageTookItsClick)
{
    open();
    auto* button = test::find<QAbstractButton>(*screen, "BtnOwn");
    ui::setMessageHandler([this](const QString&, int) {
        QTest::mouseRelease(&window, Qt::LeftButton);
        return 1;
    });
    enterCell(0, "qty");
    test::keys("x");
    QTest::mousePress(button, Qt::LeftButton);
    EXPECT_FALSE(button->isDown());
}

TEST_F(Typing, ADoubleClickClosesOneScreen)
{
    open();
    openScreen("TfmOther", [this] { return new ReportScreen(report); });
    auto* button = test::find<QToolButton>(window, "CloseTBtn");
    QTest::mouseClick(button, Qt::LeftButton);
    QTest::mouseDClick(button, Qt::LeftButton);
    QTest::mouseRelease(button, Qt::LeftButton);
    EXPECT_EQ(window.screens(), QList<Screen*>{screen});
}

TEST_F(Typing, AScreenThatStaysKeepsLoginAndProgram)
{
    for (const bool isLogout : {true, false}) {
        open();
        enterCell(0, "qty");
        test::keys("1e3");
        isLogout ? window.DoLogonLogoff() : void(window.close());
        EXPECT_TRUE(window.isVisible() && TByteLogin::instance().LoginState());
        EXPECT_EQ(window.screens(), QList<Screen*>{screen});
    }
}

TEST_F(Typing, TheQuestionStandsBeforeTheWorkThatItIsAbout)
{
    struct Editor : Screen {
        bool hasChanges() const override { return true; }
    };
    open();
    const Screen* editor = openScreen("TfmEditor", [] { return new Editor; });
    window.activate(screen);
    bool isSeen = false;
    ui::setMessageHandler([&](const QString&, int) {
        isSeen = editor->isVisible();
        return 1;
    });
    EXPECT_TRUE(window.CloseAllMdiChildren());
    EXPECT_TRUE(isSeen);
}

// As at a real desktop, a message takes the keyboard, and the window gets it back only a moment after its
// end.
TEST_F(Typing, GoesOnWhereItWasAfterAMessageOrAnotherWindow)
{
    QWidget other;
    ui::setMessageHandler([&](const QString&, int) {
        QInputMethodEvent end; // the input method leaves, too
        QCoreApplication::sendEvent(QApplication::focusWidget(), &end);
        test::activate(other);
        return 1;
    });
    const auto press = [](Qt::Key key) { return [=] { QTest::keyClick(QApplication::focusWidget(), key); }; };
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"Enter", press(Qt::Key_Return)},
        {"down", press(Qt::Key_Down)},
        {"Tab", press(Qt::Key_Tab)},
        {"a button", [this] { test::click(*screen, "BtnOwn"); }},
        {"another row", [this] {
             QTableView& table = screen->grid().table();
             QTest::mouseClick(table.viewport(), Qt::LeftButton, {},
                               table.visualRect(table.model()->index(1, 0)).center());
         }}};
    for (const auto& [name, leaveCell] : ways) {
        open();
        enterCell(0, "qty");
        test::keys("1o");
        leaveCell();
        test::activate(window);
        test::keys("14\n");
        EXPECT_EQ(stored(), "강남14 강릉2 콜3.25") << name;
    }
    open();
    enterCell(0, "name");
    test::keys("a");
    test::activate(other);
    EXPECT_EQ(stored(), "강남1 강릉2 콜3.25");
    test::activate(window);
    test::keys("b\n");
    EXPECT_EQ(stored(), "ab1 강릉2 콜3.25");
    ui::setMessageHandler([](const QString&, int) { return 1; });
}
