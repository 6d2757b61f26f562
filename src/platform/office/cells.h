#pragma once
#include "platform/office/reader.h"

namespace office {

// How the numbers with one format are shown, as far as it changes what they say.
struct NumberFormat {
    bool isTime = false;
    int digits = 0; // "00000" shows 12 as 00012
};

NumberFormat builtInFormat(int id);
NumberFormat customFormat(const QString& code);

// The days count from 1900 or from 1904.
QString numberText(double number, NumberFormat format, bool since1904);

// Cells with the same text name it by its number.
QString sharedText(const QStringList& texts, qint64 number);

// Collects what a workbook says, up to a size that fits the memory.
class TableList {
  public:
    void begin(const QString& name, bool isActive) { tables_.append({name, {}, isActive}); }
    void set(int row, int column, const QString& text);
    void count(qsizetype cells);
    QList<Table> take() { return std::move(tables_); }

  private:
    QList<Table> tables_;
    qsizetype cells_ = 0; // gaps and shared texts included
};

} // namespace office
