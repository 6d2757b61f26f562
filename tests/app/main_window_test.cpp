#include "app/installation.h"
#include "common/dm.h"
#include "fixture.h"

#include <QComboBox>
#include <QDir>
#include <QLabel>
#include <QMenu>
#include <QMenuBar>
#include <QTabBar>
#include <QToolButton>

TEST_F(ProgramTest, TheWindowOpensInTheSizeThatWasChosen)
{
    test::choose(TfmMain(), "OptionMainScreenSize", "1280 * 720");
    TfmMain window;
    ASSERT_TRUE(window.start({"HEAD", "demo"}));
    EXPECT_EQ(test::find<QComboBox>(window, "OptionMainScreenSize")->currentText(), "1280 * 720");
    window.close();
}

TEST_F(ProgramTest, TheDesktopGetsOneShortcutWhereItIsWanted)
{
    const QByteArray home = qgetenv("HOME");
    qputenv("HOME", QFile::encodeName(program.folder.path()));
    const QDir desktop(program.folder.filePath("Desktop"));
    ASSERT_TRUE(desktop.mkpath("."));
    const auto shortcuts = [&] {
        return desktop.entryList(QDir::AllEntries | QDir::System | QDir::NoDotAndDotDot);
    };
    InitMainFolders("Unwanted");
    EXPECT_EQ(shortcuts(), QStringList());
    TDM::instance().IniInfo.WriteString("SETUP", "MAKE_SHORTCUTLINK", "TRUE");
    for (const char* title : {"강남점: DarevODU", "Another user"})
        InitMainFolders(title);
    EXPECT_EQ(shortcuts(), QStringList("강남점 DarevODU"));
    const QString shortcut = desktop.filePath("강남점 DarevODU");
    // It follows a program that has moved, and not a copy that is tried once.
    for (const auto& [before, after] :
         {std::pair("/before/darevodu", QCoreApplication::applicationFilePath()), {"/bin/sh", "/bin/sh"}}) {
        ASSERT_TRUE(QFile::remove(shortcut) && QFile::link(before, shortcut));
        InitMainFolders("강남점: DarevODU");
        EXPECT_EQ(QFile::symLinkTarget(shortcut), after);
    }
    qputenv("HOME", home);
}

// Notes the commands that it gets.
struct Editor : Screen {
    Editor(const QString& title, Tools tools, const QString& save)
    {
        setWindowTitle(title);
        setTools(tools, save);
    }
    void command(Tool tool) override { given += tool; }
    QList<Tool> given;
};

// With two screens, of which the second is in front.
class Toolbar : public ProgramTest {
  protected:
    QString state() const
    {
        QStringList usable;
        for (const auto* button : buttons())
            if (button->isEnabled()) usable += button->text();
        return usable.join(' ') + '|' + test::find<QLabel>(window, "MainTitlePanel")->text();
    }
    QList<QToolButton*> buttons() const
    {
        return test::find(window, "bsSkinToolBar1")->findChildren<QToolButton*>();
    }
    void openScreens()
    {
        lines = static_cast<Editor*>(
            openScreen("TfmLines", [] { return new Editor("Lines", Tools::fromInt(127), "수정"); }));
        openScreen("TfmEditor", [] { return new Editor("Editor", Tool::Save, "저장"); });
    }

    TfmMain window;
    Editor* lines = nullptr;
    const QString always = "이전화면 다음화면 닫기 ", ofLines = "신규 갱신 수정 취소 삭제 미리보기 엑셀출력";
};

TEST_F(Toolbar, FollowsTheScreenInFront)
{
    EXPECT_EQ(state(), always + "SMS충전|");
    test::click(window, "SMSBtn");
    EXPECT_EQ(messages.texts, QStringList()) << "nobody is logged in";
    openScreens();
    EXPECT_EQ(state(), always + "저장 SMS충전|Editor");
    test::click(window, "PrevTbtn");
    EXPECT_EQ(state(), always + ofLines + " SMS충전|Lines");
    for (const char* way : {"NextTbtn", "NextTbtn", "PrevTbtn"})
        test::click(window, way);
    EXPECT_EQ(state(), always + "저장 SMS충전|Editor");
}

TEST_F(Toolbar, GivesItsCommandsToTheScreenInFront)
{
    openScreens();
    QStringList keys;
    for (const auto* button : buttons())
        keys += button->shortcut().toString();
    EXPECT_EQ(keys.join(' '), "Ctrl+PgUp Ctrl+PgDown Ctrl+W Ctrl+N F5 Ctrl+S Esc Ctrl+Del Ctrl+P Ctrl+E ");
    window.activate(lines);
    for (const char* button :
         {"NewTBtn", "OpenTBtn", "SaveTBtn", "CancelTBtn", "DelTBtn", "PrintTBtn", "ExcelTBtn"})
        test::click(window, button);
    EXPECT_EQ(lines->given, QList({Tool::New, Tool::Refresh, Tool::Save, Tool::Cancel, Tool::Delete,
                                   Tool::Preview, Tool::Excel}));
}

TEST_F(Toolbar, HasAMenuOfTheOpenScreens)
{
    openScreens();
    auto* windows = test::find<QMenu>(*window.menuBar(), "MENU_Windows");
    emit windows->aboutToShow();
    QStringList entries;
    for (const QAction* entry : windows->actions())
        entries += entry->text() + (entry->isChecked() ? "*" : "");
    EXPECT_EQ(entries, QStringList({"Lines", "Editor*"}));
    windows->actions().first()->trigger();
    EXPECT_EQ(state(), always + ofLines + " SMS충전|Lines");
}

TEST_F(Toolbar, ClosesOneScreenAfterTheOtherAndThenTheProgram)
{
    openScreens();
    messages.answers = {2, 2};
    EXPECT_FALSE(window.close());
    EXPECT_EQ(messages.last(), "작업화면이 있습니다. 그래도 종료하시겠습니까?");
    test::click(window, "CloseTBtn");
    EXPECT_EQ(window.screens(), QList<Screen*>{lines});
    EXPECT_EQ(state(), always + ofLines + " SMS충전|Lines");
    EXPECT_EQ(test::find<QTabBar>(window, "bsSkinMDITabsBar1")->count(), 1);
    test::click(window, "CloseTBtn");
    test::click(window, "CloseTBtn");
    EXPECT_EQ(messages.last(), "종료하시겠습니까?");
}
