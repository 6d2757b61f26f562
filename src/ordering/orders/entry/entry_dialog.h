#pragma once
#include "ordering/orders/entry/order_entry.h"
#include "screen/forms/form.h"
#include "screen/live_grid.h"
#include "screen/work.h"

namespace ordering::orders {

// What both faces of order entry are: the header of a voucher, its lines in a grid, and the save. A face lays
// these out, adds its way of changing the lines, and then calls `begin`.
class EntryDialog : public ui::Dialog {
  protected:
    EntryDialog(const char* name, QWidget* owner, const Entry& entry);
    void begin();

    virtual void showStore() = 0;       // a store has been set, and its lines are loaded
    virtual void showPricesOfKind() {}  // another kind was chosen, before the first line
    virtual bool mayStoreSave() = 0;    // says itself why not
    bool mayChange();                   // the same
    bool isFixed(const db::Row&) const; // a royalty, which nobody changes
    void pickStore();
    void takeHeader();
    void fixKind(); // once lines have its prices
    void refresh();
    void save();
    // Changes the current line.
    bool write(const CellEdit& edit, const QString& value = {});
    static bool maySwitchUnits();
    void switchUnit();
    // Where the lines show no money, the total row still does.
    static void sumHiddenMoney(grid::Column& quantity, grid::Column& money, grid::Column& tax,
                               grid::Column& total);
    QPushButton* makeDeliveryButton(const QString& caption);

    bool hasChanges() const override { return Dialog::hasChanges() || work_.hasChanges(); }
    void keyPressEvent(QKeyEvent* event) override;

    Entry entry_;
    const bool isEditable_; // when it was opened
    Form* const form_;
    LiveGrid* const grid_ = new LiveGrid;
    QPushButton* pickStore_ = nullptr; // only where one can be chosen

  private:
    Form* makeForm();
    bool isShipDayFixed() const;
    bool choosesShipDay() const;
    void setStore(const QString& store, const QString& name);
    void findDates();
    void followKind();
    QString whatIsMissing() const;
    bool store();

    WorkArea work_;
    const EntryHistory history_;
    bool hasShipDay_ = true;
};

// Completes what a caller asks for and shows it in a face. Returns the key of what was saved, or "".
QString enterVoucher(QWidget* owner, const Entry& asked, const std::function<int(const Entry&)>& show);

} // namespace ordering::orders
