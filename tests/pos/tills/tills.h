#pragma once
#include "common/dm.h"
#include "pos/bystander.h"
#include "pos/tills/screens.h"
#include "screen/reports/report.h"
#include "screen/values.h"
#include "support/captions.h"
#include "support/windows.h"

#include <gtest/gtest.h>
#include <QApplication>
#include <QComboBox>
#include <QDialog>
#include <QLabel>

using namespace pos::tills;
using namespace test;

// A user at the windows, and the tills that fetch what is marked for them.
class Tills : public OneSavedScreen {
  protected:
    explicit Tills(const QString& id = "STORE1") : OneSavedScreen(id, {}, &sharedDemo) {}

    static Screen& open(void (*show)()) // beside those that are open
    {
        show();
        Screen& screen = *Workspace::instance().screens().last();
        screen.resize(1008, 620);
        screen.show();
        return screen;
    }
    // In the statement `:owner` is the store or the first brand.
    static QString ask(const QByteArray& statement)
    {
        return test::ask(statement, {{"owner", IsStoreLogin() ? GetStoreIdx() : "B24010200001"}});
    }
    static QString fetch(const QByteArray& table, const QByteArray& columns = "1")
    {
        return ask("with sent as (update " + table +
                   " set send_yn = 'Y' where store_idx = :owner and send_yn = 'N' returning *) select " +
                   columns + " from sent order by 1");
    }
    // A colleague changes the same store while the window's own save waits for it.
    Rival meanwhile(QByteArray sql)
    {
        const QByteArray store = '\'' + GetStoreIdx().toUtf8() + '\'';
        return {login.database, "select lock_owner(" + store + ");" + sql.replace(":owner", store)};
    }
    static void goTo(const QWidget& window, const char* grid, const char* field, const QString& value)
    {
        ASSERT_TRUE(gridOf(window, grid).goTo({{field, value}})) << qPrintable(value);
        gridOf(window, grid).setFocus();
    }

    const Bystander bystander;
    const QString odd = "O'x 5% \\ " + QString(31, u'가');
};

class TillsOfHeadOffice : public Tills {
  protected:
    TillsOfHeadOffice() : Tills("HEAD") {}
};
