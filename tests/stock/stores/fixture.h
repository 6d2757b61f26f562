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
        const QStringList texts = test::column(window, grid, field);
        const int line = int(texts.indexOf(text));
        if (line < 0 || texts.indexOf(text, line + 1) > 0)
            throw std::runtime_error("not listed once: " + text.toStdString());
        return line;
    }
    // The cells of a line, or of the totals below the last one.
    static QString line(const QWidget& window, const char* name, int line)
    {
        const grid::Model& model = test::gridOf(window, name).model();
        QStringList cells;
        for (int column = 0; column < model.columnCount(); ++column)
            cells += line < model.rowCount() ? model.text(line, column) : model.footerText(column);
        return cells.join('|');
    }
    static QString table(const QWidget& window, const char* name)
    {
        const grid::Grid& grid = test::gridOf(window, name);
        QStringList lines;
        for (int i = 0; i < grid.lineCount() + grid.hasFooter(); ++i)
            lines += line(window, name, i);
        return lines.join('\n');
    }
    static QString day(int ago) { return QDate::currentDate().addDays(-ago).toString(Qt::ISODate); }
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
