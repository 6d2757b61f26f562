#pragma once
#include "common/dm.h"
#include "screen/reports/report.h"
#include "stock/centres/screens.h"
#include "support/captions.h"
#include "support/chain.h"
#include "support/report.h"
#include "support/windows.h"

#include <gtest/gtest.h>

// One window of the room at a time.
class Stock : public test::OneReport {
  protected:
    Stock() : OneScreen("HEAD", {1260, 680}, &test::sharedDemo)
    {
        tenant().exec("update ecm_jaje_master set buy_price2 = 2"); // else it equals the first
    }

    const char* firstGrid() const { return screen->report().lists.first().name; }
    QString shown(const QString& material) const
    {
        return test::captioned(*screen, firstGrid(), lineOf(material, firstGrid()));
    }
    QString current() const { return test::captioned(*screen, firstGrid(), screen->grid().currentLine()); }
    // Of a material in the first list, unrounded.
    db::Decimal figure(const QString& material, const char* field) const
    {
        return screen->grid().model().row(lineOf(material, firstGrid())).decimal(field).rounded(4);
    }
    static db::Decimal number(const QString& text) { return db::Decimal::parse(text).value(); }

    static QString storeKey(const QString& name)
    {
        return ask("select store_idx from directory.ecm_store_info where store_nm = :name", {{"name", name}});
    }
    static QString code(const QString& material)
    {
        return ask(
            "select jaje_code from ecm_jaje_master where franchise_idx = :franchise and jaje_name = :name",
            {{"franchise", GetFranchiseIdx()}, {"name", material}});
    }
    // In a store or, without one, in the centres.
    static db::Decimal stock(const QString& store, const QString& material, const char* field = "late_qty",
                             int ago = 0)
    {
        const db::Rows rows = tenant().query(
            "select * from stock_on(:place, :owner, :day::date, :day::date) where jaje_code = :code",
            {{"place", store.isEmpty() ? "centre" : "store"},
             {"owner", store.isEmpty() ? GetFranchiseIdx() : storeKey(store)},
             {"day", QDate::currentDate().addDays(-ago)},
             {"code", code(material)}});
        return rows.isEmpty() ? db::Decimal() : rows.first().decimal(field);
    }

    const QString paste = "누리된장", rice = "신동진쌀", gangnam = "강남점";
};

namespace db {
inline void PrintTo(const Decimal& number, std::ostream* out)
{
    *out << number.toString().toStdString();
}
} // namespace db
