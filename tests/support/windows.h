#pragma once
#include "common/dm.h"
#include "screen/reports/report.h"
#include "support/screen.h"

#include <gtest/gtest.h>
#include <QCoreApplication>
#include <QDialog>

namespace test {

inline void closeScreens()
{
    for (Screen* screen : QList(Workspace::instance().screens()))
        screen->close();
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
}

// Works in the dialog that opens next, and leaves it as a user would if it is still there then.
inline void inNextDialog(const std::function<void(QWidget& dialog)>& act)
{
    whenDialogOpens([act](QWidget& dialog) {
        EXPECT_NO_THROW(act(dialog));
        picture(dialog, dialog.objectName());
        if (dialog.isVisible()) static_cast<QDialog&>(dialog).reject();
        if (dialog.isVisible()) static_cast<QDialog&>(dialog).done(QDialog::Rejected); // it refused
    });
}

// A fixture: one screen at a time, of one user after the other. Without a size it has the one it opens with.
template<class Kind = Screen>
class OneScreen : public testing::Test {
  protected:
    explicit OneScreen(const QString& user = "HEAD", const QSize& size = {}, Scene* scene = nullptr)
        : login(user, scene), size_(size)
    {
    }
    void TearDown() override { close(); }

    void close()
    {
        screen = nullptr;
        closeScreens();
    }
    Kind& open(const std::function<void()>& show)
    {
        close();
        return openBeside(show);
    }
    Kind& openBeside(const std::function<void()>& show) // those that are open
    {
        show();
        screen = &dynamic_cast<Kind&>(*Workspace::instance().screens().last());
        if (size_.isValid()) screen->resize(size_);
        return *screen;
    }
    void become(const QString& id)
    {
        close();
        test::become(id);
    }

    // What the user has been told since the last call.
    QString said() { return std::exchange(messages.texts, {}).join('|'); }
    QString press(const char* button, const QWidget* window = nullptr)
    {
        click(window ? *window : *screen, button);
        return said();
    }
    int lineOf(const QString& text, const char* grid = "DBAdvGrid1") const
    {
        return test::lineOf(*screen, text, grid);
    }

    // Puts the cursor on the line that shows this text.
    int goTo(const QString& text, const char* grid = "DBAdvGrid1") const
    {
        const int line = lineOf(text, grid);
        gridOf(*screen, grid).goTo(line);
        return line;
    }

    // Presses a button of the toolbar, which has to offer it.
    static void command(Screen& screen, Tool tool)
    {
        EXPECT_TRUE(screen.tools().testFlag(tool)) << "no tool " << int(tool);
        screen.command(tool);
    }
    void command(Tool tool) const { command(*screen, tool); }

    Messages messages;
    Login login;
    Kind* screen = nullptr;

  private:
    QSize size_;
};
using OneReport = OneScreen<ReportScreen>;

} // namespace test
