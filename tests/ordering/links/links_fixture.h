#pragma once
#include "common/dm.h"
#include "ordering/links/screens.h"
#include "screen/screen.h"
#include "support/screen.h"

#include <gmock/gmock.h>
#include <QTemporaryDir>

// A login with settings and a program folder of its own.
class Links : public testing::Test {
  protected:
    explicit Links(const QString& id = "HEAD") : login(id)
    {
        qputenv("DAREVODU_FOLDER", folder.path().toUtf8());
        TDM::instance().IniInfo.FilePath = folder.path() + '/';
    }
    ~Links() override { qDeleteAll(QList(Workspace::instance().screens())); }

    static void set(const char* setting, const QString& value)
    {
        TDM::instance().IniInfo.WriteString("INSTALLATION", setting, value);
    }
    static Screen& open(void (*show)())
    {
        show();
        return *Workspace::instance().screens().last();
    }
    static QString value(const QByteArray& sql) { return tenant().value(sql); }
    static int lineOf(const QWidget& window, const QString& store)
    {
        return test::gridOf(window).model().find({{"store_nm", store}});
    }

    QTemporaryDir folder;
    test::Login login;
    test::Messages messages;
};

struct StoreLinks : Links {
    StoreLinks() : Links("STORE1") {}
};
