#pragma once
#include "common/dm.h"
#include "screen/report.h"
#include "stock/centres/screens.h"
#include "support/chain.h"
#include "support/report.h"
#include "support/screen.h"

#include <gtest/gtest.h>
#include <QCoreApplication>
#include <QDialog>

// One window of the room at a time.
class Stock : public testing::Test {
  protected:
    void TearDown() override { close(); }

    void close()
    {
        if (screen) std::exchange(screen, nullptr)->close();
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }
    void open(ReportScreen* (*show)())
    {
        close();
        screen = show();
        screen->resize(1260, 680);
    }
    void become(const char* id)
    {
        close();
        const db::Row user = tenant()
                                 .query(R"(select us_idx, franchise_idx, us_store_idx, us_fran_or_store
                                           from directory.erp_user where us_code = :id)",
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
    // Runs `act` in the dialog that opens next, which then ends in any case.
    static void inDialog(const std::function<void(QWidget&)>& act)
    {
        test::whenDialogOpens([act](QWidget& dialog) {
            act(dialog);
            if (dialog.isVisible()) static_cast<QDialog&>(dialog).done(QDialog::Rejected);
        });
    }

    static int lineOf(const QWidget& window, const char* grid, const char* field, const QString& text)
    {
        const int line = test::gridOf(window, grid).model().find({{field, text}});
        if (line < 0) throw std::runtime_error("not listed: " + text.toStdString());
        return line;
    }
    const char* firstGrid() const { return screen->report().lists.first().name; }
    int lineOf(const QString& material) const { return lineOf(*screen, firstGrid(), "jaje_name", material); }
    // Of a material in the first list, unrounded.
    db::Decimal figure(const QString& material, const char* field) const
    {
        return screen->grid().model().row(lineOf(material)).decimal(field).rounded(4);
    }
    static db::Decimal number(const QString& text) { return db::Decimal::parse(text).value(); }

    static QString storeKey(const QString& name)
    {
        return tenant().value("select store_idx from directory.ecm_store_info where store_nm = :name",
                              {{"name", name}});
    }
    static QString code(const QString& material)
    {
        return tenant().value(
            "select jaje_code from ecm_jaje_master where franchise_idx = :franchise and jaje_name = :name",
            {{"franchise", GetFranchiseIdx()}, {"name", material}});
    }
    // In a store or, without one, in the centres.
    static db::Decimal stock(const QString& store, const QString& material, const char* field = "late_qty")
    {
        const db::Rows rows = tenant().query(
            "select * from stock_on(:place, :owner, current_date, current_date) where jaje_code = :code",
            {{"place", store.isEmpty() ? "centre" : "store"},
             {"owner", store.isEmpty() ? GetFranchiseIdx() : storeKey(store)},
             {"code", code(material)}});
        return rows.isEmpty() ? db::Decimal() : rows.first().decimal(field);
    }

    const QString paste = "누리된장", rice = "신동진쌀", gangnam = "강남점";
    test::Messages messages;
    test::Login login{"HEAD"};
    ReportScreen* screen = nullptr;
};

namespace db {
inline void PrintTo(const Decimal& number, std::ostream* out)
{
    *out << number.toString().toStdString();
}
} // namespace db
