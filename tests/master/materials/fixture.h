#pragma once
#include "common/dm.h"
#include "master/materials/screens.h"
#include "ordering/orders/entry/order_entry.h"
#include "screen/reports/report.h"
#include "support/captions.h"
#include "support/report.h"
#include "support/windows.h"
#include "support/workbook.h"

#include <gtest/gtest.h>
#include <QListWidget>
#include <QTemporaryDir>

// One window of the room at a time, and what stores are offered afterwards.
class Materials : public test::OneReport {
  protected:
    explicit Materials(const char* user = "HEAD", test::Scene* scene = &test::sharedDemo)
        : OneScreen(user, {1016, 640}, scene)
    {
    }

    ReportScreen& open(void (*show)())
    {
        OneScreen::open(show);
        EXPECT_TRUE(screen->tools().testFlag(Tool::Refresh));
        for (const List& list : screen->report().lists)
            EXPECT_TRUE(list.excel.isEmpty() || screen->tools().testFlag(Tool::Excel)) << list.name;
        return *screen;
    }
    QString command(Tool tool)
    {
        OneScreen::command(tool);
        return said();
    }
    void tick(const char* grid, const QString& text)
    {
        test::gridOf(*screen, grid).model().tick(lineOf(text, grid), true);
    }
    // A double click in one of the two lists of the dialog behind the button.
    void chooseAmong(const char* button, const char* list, const QStringList& names)
    {
        test::whenDialogOpens([=](QWidget& dialog) {
            auto* box = test::find<QListWidget>(dialog, list);
            for (const QString& name : names)
                emit box->itemActivated(box->findItems(name, Qt::MatchExactly).first());
            test::click(dialog, "BtnOK");
        });
        test::click(*screen, button);
    }

    // The price in the order dialog of a store; "" when it isn't offered the material.
    static QString offered(const QString& store, const QString& material, const QDateTime& when = {})
    {
        tenant().exec("delete from erp_jaje_master_temp");
        const QString key =
            ask("select store_idx from directory.ecm_store_info where store_nm = :store", {{"store", store}});
        ordering::orders::offerMaterials(
            {.isNew = true, .voucher = "V1", .group = "G1", .store = key, .orderKind = "A", .opened = when},
            {.inUse = "0", .leavesOutCourse = true});
        return ask("select trim_scale(release_price) from erp_jaje_master_temp where jaje_name = :name",
                   {{"name", material}});
    }
    static QString stored(const QString& material, const QByteArray& columns)
    {
        return ask("select concat_ws(' ', " + columns +
                       ") from ecm_jaje_master m where franchise_idx = :franchise and jaje_name = :name",
                   {{"franchise", GetFranchiseIdx()}, {"name", material}});
    }
    QString workbook(const QList<QStringList>& lines) const
    {
        return test::writeWorkbook(folder.filePath("materials.xlsx"), lines);
    }

    static constexpr auto first = "DBAdvGrid1", second = "DBAdvGrid2";
    const QString pork = "돼지 앞다리살";
    QTemporaryDir folder;
};
