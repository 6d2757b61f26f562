#pragma once
#include "common/dm.h"
#include "master/materials/screens.h"
#include "ordering/orders/order_entry.h"
#include "platform/office/workbook.h"
#include "screen/report.h"
#include "support/report.h"
#include "support/screen.h"

#include <gtest/gtest.h>
#include <QCoreApplication>
#include <QListWidget>
#include <QTemporaryDir>

// One window of the room at a time, and what stores are offered afterwards.
class Materials : public testing::Test {
  protected:
    explicit Materials(const char* user = "HEAD") : login(user) {}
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
        screen->resize(1016, 640);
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
    QString command(Tool tool)
    {
        screen->command(tool);
        return said();
    }
    int lineOf(const char* grid, const QString& text, const QByteArray& field = "JAJE_NAME") const
    {
        const int line = int(test::column(*screen, grid, field).indexOf(text));
        if (line < 0) throw std::runtime_error("not listed: " + text.toStdString());
        return line;
    }
    void tick(const char* grid, const QString& text, const QByteArray& field = "JAJE_NAME")
    {
        test::gridOf(*screen, grid).model().tick(lineOf(grid, text, field), true);
    }
    // A double click in one of the two lists of the dialog behind the button.
    void chooseAmong(const char* button, const char* list, const QStringList& names)
    {
        test::whenDialogOpens([=](QWidget& dialog) {
            auto* box = test::find<QListWidget>(dialog, list);
            for (const QString& name : names)
                emit box->itemDoubleClicked(box->findItems(name, Qt::MatchExactly).first());
            test::click(dialog, "BtnOK");
        });
        test::click(*screen, button);
    }
    // Runs `act` in the dialog that opens next, which is then closed in any case.
    static void inDialog(const std::function<void(QWidget&)>& act)
    {
        test::whenDialogOpens([act](QWidget& dialog) {
            act(dialog);
            dialog.close();
        });
    }

    // The price in the order dialog of a store; "" when it isn't offered the material.
    static QString offered(const QString& store, const QString& material, const QDateTime& when = {})
    {
        tenant().exec("delete from erp_jaje_master_temp");
        const QString key = tenant().value(
            "select store_idx from directory.ecm_store_info where store_nm = :store", {{"store", store}});
        ordering::offerMaterials(
            {.isNew = true, .voucher = "V1", .group = "G1", .store = key, .orderKind = "A", .opened = when},
            {.inUse = "0", .leavesOutCourse = true});
        return tenant().value(
            "select trim_scale(release_price) from erp_jaje_master_temp where jaje_name = :name",
            {{"name", material}});
    }
    static QString stored(const QString& material, const QByteArray& columns)
    {
        return tenant().value(
            "select concat_ws(' ', " + columns +
                ") from ecm_jaje_master m where franchise_idx = :franchise and jaje_name = :name",
            {{"franchise", GetFranchiseIdx()}, {"name", material}});
    }
    QString workbook(const QList<QStringList>& lines) const
    {
        office::Sheet sheet{.name = "Sheet1"};
        for (const QString& caption : lines.first())
            sheet.columns += office::Column{caption};
        for (const QStringList& line : lines.mid(1)) {
            sheet.rows += office::Row{};
            for (const QString& cell : line)
                sheet.rows.last().cells += office::Cell{.content = cell};
        }
        return office::writeWorkbook(folder.filePath("materials.xlsx"), {sheet});
    }

    static constexpr auto first = "DBAdvGrid1", second = "DBAdvGrid2";
    const QString pork = "돼지 앞다리살";
    test::Messages messages;
    test::Login login;
    QTemporaryDir folder;
    ReportScreen* screen = nullptr;
};
