#pragma once
#include "screen/dialogs/work_picker.h"
#include "screen/reports/report.h"

// What the editor of a transfer tells the picker of its lines.
struct TransferEntry {
    QString work; // key of the lines in erp_store_transfer_list_temp
    QString brand, sender, receiver, center;
};

// A kind of voucher that moves materials from one store to another of the same brand.
struct Transfers {
    struct Window {
        const char* name;
        QString title;
    };
    struct Table {
        const char *name, *sequence;
    };
    Window list, editor;
    Table vouchers, lines;
    // A function of the database. For the sending store it returns each material once: jaje_code, jaje_name,
    // jaje_l1_nm, unit_name, standard_type, and what the picker filters by.
    const char* materials;
    QString money; // begins the captions of amounts: "매출"
    // Of the materials of head office: vouchers name their centre, work rows the franchise, and stores take
    // part.
    bool isOfHeadOffice = false;
    bool isFinalWhenCompleted = false;
    // Says itself why a voucher can't be edited; else it must be registered, as seen and as stored.
    std::function<bool(const QString& voucher)> mayEdit = {};
    std::function<bool(const Transfers&, const TransferEntry&)> pick; // true when lines were handed over
};

// The vouchers over their lines, with their editor and the changes of state.
Report transferReport(const Transfers& transfers);

// Changes the voucher with this key, or enters a new one. The key of what was saved, or "".
QString OpenTransferEditor(const Transfers& transfers, const QString& voucher, QWidget* owner);

// The picker but for its name, title, filters, `statement` and the `work.fill` of
// erp_store_transfer_jaje_temp. These may ask for :brand, :sender, :receiver and :center. Show it with
// `pickWork(picker, entry.work)`.
WorkPicker transferPicker(const Transfers& transfers, const TransferEntry& entry);
