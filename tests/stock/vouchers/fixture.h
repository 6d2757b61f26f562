#pragma once
#include "common/dm.h"
#include "platform/office/package.h"
#include "platform/office/reader.h"
#include "screen/reports/report.h"
#include "support/captions.h"
#include "support/chain.h"
#include "support/report.h"
#include "support/windows.h"

#include <gtest/gtest.h>
#include <QApplication>
#include <QTemporaryDir>

// The demo chain without any of its purchases, returns and disposals, beside a franchise whose partners and
// materials have the same codes.
class VoucherTest : public test::OneReport {
  protected:
    const QTemporaryDir folder;
    const QString today = QDate::currentDate().toString(Qt::ISODate);

    VoucherTest() : OneScreen("HEAD", {}, &scene) { qputenv("DAREVODU_FOLDER", folder.path().toUtf8()); }
    static inline test::Scene scene{[] {
        test::asMaker("truncate erp_purchase_order, erp_purchase_order_list, erp_store_banpum, "
                      "erp_store_banpum_list, erp_store_disuse, erp_store_disuse_list");
        test::addNeighbour();
    }};
    ~VoucherTest() override { qunsetenv("DAREVODU_FOLDER"); }

    static db::Decimal number(const QByteArray& sql) { return db::Decimal::parse(ask(sql)).value_or(0); }
    // Of 돼지 앞다리살, in kg.
    static db::Decimal stock(const QByteArray& placeAndOwner = "'centre', 'F11062000001'")
    {
        return number("select late_qty from stock_on(" + placeAndOwner +
                      ", current_date + 9, current_date + 9) where jaje_code = '10001'");
    }
    // Also what no key of the test's keyboard types.
    static void enter(grid::Grid& grid, int line, const QByteArray& field, const QString& text)
    {
        const QModelIndex cell = grid.model().index(line, grid.model().columnOf(field));
        ASSERT_TRUE(cell.flags() & Qt::ItemIsEditable) << field.constData();
        grid.model().setData(cell, text, Qt::EditRole);
        QCoreApplication::processEvents();
    }
    static bool isTyped(grid::Grid& grid, const QByteArray& field)
    {
        return grid.model().index(0, grid.model().columnOf(field)).flags() & Qt::ItemIsEditable;
    }
    // Whether a double click asks for another value there.
    static bool isPicked(const QWidget& window, const char* grid, const char* field)
    {
        bool isAsked = false;
        const QPointer<QTimer> next = test::whenDialogOpens([&](QWidget& dialog) {
            isAsked = true;
            dialog.close();
        });
        test::doubleClick(window, grid, 0, field);
        delete next;
        return isAsked;
    }
    static void clickInNextDialog(const char* button)
    {
        test::whenDialogOpens([button](QWidget& dialog) { test::click(dialog, button); });
    }
    QList<office::Table> workbook(const QString& name) const
    {
        return office::readWorkbook(folder.filePath(name + ".xlsx"));
    }
    // Whether its first sheet can reckon with it.
    bool hasNumber(const QString& name, const QByteArray& number) const
    {
        office::Package package(folder.filePath(name + ".xlsx"));
        return package.open("xl/worksheets/sheet1.xml")->readAll().contains("<v>" + number + "</v>");
    }
};
