#pragma once
#include "common/dm.h"
#include "screen/report.h"
#include "stock/stores/screens.h"
#include "support/screen.h"

#include <gtest/gtest.h>
#include <QCoreApplication>
#include <QDateEdit>
#include <QDialog>

// 강남점 at work, with one window at a time.
class StoreStock : public testing::Test {
  protected:
    void TearDown() override { close(); }

    void close()
    {
        if (screen) std::exchange(screen, nullptr)->close();
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }
    void open(void (*show)())
    {
        close();
        show();
        screen = qobject_cast<ReportScreen*>(Workspace::instance().screens().last());
        screen->resize(1200, 700);
    }
    void become(const char* id)
    {
        close();
        const db::Row user = tenant()
                                 .query("select * from (select us_idx, us_code, franchise_idx, us_store_idx, "
                                        "us_fran_or_store from directory.erp_user) u where us_code = :id",
                                        {{"id", id}})
                                 .first();
        test::become(LoginKind(user.integer("us_fran_or_store")), user.text("franchise_idx"),
                     user.text("us_store_idx"), user.text("us_idx"));
    }

    // What the user has been told since the last call.
    QString said() { return std::exchange(messages.texts, {}).join('|'); }
    QString press(const char* button, const QWidget* window = nullptr)
    {
        test::click(window ? *window : *screen, button);
        return said();
    }
    static int lineOf(const QWidget& window, const char* grid, const QString& text,
                      const char* field = "mat_in_name")
    {
        const int line = int(test::column(window, grid, field).indexOf(text));
        if (line < 0) throw std::runtime_error("not listed: " + text.toStdString());
        return line;
    }
    QString shown(const QString& material, const char* field, const char* grid = first) const
    {
        return test::cell(*screen, grid, lineOf(*screen, grid, material), field);
    }
    db::Decimal figure(const QString& material, const char* field) const
    {
        return db::Decimal::parse(shown(material, field)).value_or(0);
    }
    // Runs `act` in the dialog that opens next, which is then closed in any case.
    static void inDialog(const std::function<void(QWidget&)>& act)
    {
        test::whenDialogOpens([act](QWidget& dialog) {
            act(dialog);
            test::picture(dialog, dialog.objectName());
            if (dialog.isVisible()) static_cast<QDialog&>(dialog).done(QDialog::Rejected);
        });
    }
    // The statement may ask for 강남점 as `:store`.
    QString ask(const QByteArray& statement) const
    {
        return tenant().value(statement, collectValues(statement, {valuesOf({{"store", store}})}));
    }
    int stock(const QString& material, const QString& of = {}) const
    {
        return tenant()
            .value("select coalesce(mat_quamtity, 0)::integer from store_material where store_idx = :store "
                   "and mat_in_name = :name",
                   {{"store", of.isEmpty() ? store : of}, {"name", material}})
            .toInt();
    }
    QByteArray forRival(QByteArray statement) const
    {
        return statement.replace(":store", '\'' + store.toUtf8() + '\'');
    }

    static constexpr auto first = "DBAdvGrid1", second = "DBAdvGrid2", work = "GridWorkClient";
    test::Login login{"STORE1"};
    test::Messages messages;
    const QString store = GetStoreIdx();
    ReportScreen* screen = nullptr;
};
