#pragma once
#include "common/dm.h"
#include "screen/reports/report.h"
#include "stock/stores/screens.h"
#include "support/windows.h"

#include <gtest/gtest.h>
#include <QDateEdit>

// 강남점 at work, with one window at a time.
class StoreStock : public test::OneReport {
  protected:
    StoreStock() : OneScreen("STORE1", {1200, 700}) {}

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
    const QString store = GetStoreIdx();
};
