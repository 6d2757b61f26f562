#pragma once
#include "platform/db/rows.h"

namespace finance {

// A store's sales, purchases and expenses of one day and of the month up to it. Its three tables follow what
// is typed into the expenses.
class DailyProfit {
  public:
    struct Expense {
        QString index, name;
        db::Decimal amount, before; // of the day, and of the month before it
        QString note;
        bool isAmountTyped = false, isNoteTyped = false;
    };

    DailyProfit(const QString& store, QDate day); // reads; throws db::Error
    // In the caller's transaction. Every item gets its row, but only what was typed replaces what is stored.
    void save() const;

    bool isTyped() const; // into its expenses
    const QString& store() const { return store_; }
    QDate day() const { return day_; }
    const db::Rows& sales() const { return sales_; }
    db::Rows outlays() const; // purchases beside `expenses`, which begin in the first line
    db::Rows settlement() const;
    static constexpr int cardLine = 1; // of the settlement

    QList<Expense> expenses;
    Expense cardFee;

  private:
    struct Sums {
        db::Decimal day, month;
    };
    Sums salesOf(const QString& kind) const; // "cash", "card" or "all"
    Sums purchaseSums() const;
    Sums expenseSums() const;

    QString store_;
    QDate day_;
    db::Rows sales_, purchases_;
};

} // namespace finance
