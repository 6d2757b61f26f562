#pragma once
#include "boards/screens.h"
#include "common/dm.h"
#include "screen/forms/form.h"
#include "screen/screen.h"
#include "support/dialog.h"
#include "support/file_server.h"
#include "support/screen.h"

#include <gtest/gtest.h>
#include <QCoreApplication>
#include <QEvent>
#include <QPlainTextEdit>

// One window at a time, of one user after the other.
class Boards : public testing::Test {
  protected:
    using Act = std::function<void(QWidget&)>;

    void TearDown() override { close(); }
    void close()
    {
        for (Screen* open : QList(Workspace::instance().screens()))
            open->close();
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }
    void open(void (*show)(), const char* id = "HEAD")
    {
        close();
        const db::Row user = tenant()
                                 .query(R"(select us_idx, franchise_idx, us_store_idx, us_fran_or_store
                                               from directory.erp_user where us_code = :id)",
                                        {{"id", id}})
                                 .first();
        test::become(LoginKind(user.integer("us_fran_or_store")), user.text("franchise_idx"),
                     user.text("us_store_idx"), user.text("us_idx"));
        show();
        screen = Workspace::instance().screens().first();
        screen->resize(1200, 700);
    }

    static QString value(const QByteArray& sql) { return tenant().value(sql); }
    QString column(const char* grid, const char* field) const
    {
        return test::column(*screen, grid, field).join('|');
    }
    // Puts the cursor on the line that shows this text.
    int select(const char* grid, const char* field, const QString& text) const
    {
        const int line = int(test::column(*screen, grid, field).indexOf(text));
        EXPECT_GE(line, 0) << text.toStdString();
        test::gridOf(*screen, grid).goTo(line);
        return line;
    }
    QString press(const QWidget& window, const char* button = "BtnOK")
    {
        messages.texts.clear();
        test::click(window, button);
        return messages.last();
    }
    void behind(Tool tool, const Act& act) const
    {
        test::inDialog([&] { screen->command(tool); }, act);
    }
    void behind(const char* button, const Act& act) const
    {
        test::inDialog([&] { test::click(*screen, button); }, act);
    }
    void behindRow(const char* grid, int line, const Act& act) const
    {
        test::inDialog([&] { test::doubleClick(*screen, grid, line); }, act);
    }

    static void write(QWidget& editor, const QString& title, const QString& text)
    {
        test::type(editor, "EditTitle", title);
        test::find(editor, "EditNote")->setProperty("plainText", text);
    }
    void attach(QWidget& editor, const char* field, const QString& name,
                const QByteArray& content = "content")
    {
        test::writeFile(folder.filePath(name), content);
        editor.findChild<Form*>()->chooseFile(field, folder.filePath(name));
    }

    test::Messages messages;
    test::Login login{"HEAD"};
    QTemporaryDir folder;
    Screen* screen = nullptr;
};
