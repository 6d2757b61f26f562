#pragma once
#include "common/dm.h"
#include "ordering/links/screens.h"
#include "screen/screen.h"
#include "support/windows.h"

#include <gmock/gmock.h>
#include <QTemporaryDir>

// A login with settings and a program folder of its own.
class Links : public test::OneScreen<> {
  protected:
    explicit Links(const QString& id = "HEAD") : OneScreen(id, {}, &test::sharedDemo)
    {
        qputenv("DAREVODU_FOLDER", folder.path().toUtf8());
        TDM::instance().IniInfo.FilePath = folder.path() + '/';
    }

    static void set(const char* setting, const QString& value)
    {
        TDM::instance().IniInfo.WriteString("INSTALLATION", setting, value);
    }
    Screen& open(void (*show)()) { return openBeside(show); }
    // All cells of a line.
    static QString shown(const QWidget& window, int line = 0, const char* list = "DBAdvGrid1")
    {
        return test::cells(window, list, line).join('|');
    }
    // Empties one box after the other; each has its own message when `button` is pressed.
    void expectNeeded(const QWidget& window, const char* button,
                      const QList<std::pair<const char*, QString>>& boxes)
    {
        for (const auto& [box, message] : boxes) {
            const QString text = test::find<QLineEdit>(window, box)->text();
            test::type(window, box, "");
            test::click(window, button);
            EXPECT_EQ(messages.last(), message) << box;
            test::type(window, box, text);
        }
    }

    QTemporaryDir folder;
};

struct StoreLinks : Links {
    StoreLinks() : Links("STORE1") {}
};
