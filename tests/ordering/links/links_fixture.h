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
    explicit Links(const QString& id = "HEAD") : OneScreen(id)
    {
        qputenv("DAREVODU_FOLDER", folder.path().toUtf8());
        TDM::instance().IniInfo.FilePath = folder.path() + '/';
    }

    static void set(const char* setting, const QString& value)
    {
        TDM::instance().IniInfo.WriteString("INSTALLATION", setting, value);
    }
    Screen& open(void (*show)()) { return openBeside(show); }
    static QString value(const QByteArray& sql) { return tenant().value(sql); }
    static int lineOf(const QWidget& window, const QString& store)
    {
        return test::gridOf(window).model().find({{"store_nm", store}});
    }

    QTemporaryDir folder;
};

struct StoreLinks : Links {
    StoreLinks() : Links("STORE1") {}
};
