#include "platform/office/cells.h"

#include "platform/office/package.h"

#include <cmath>
#include <QDate>
#include <QRegularExpression>

namespace office {

namespace {

constexpr qsizetype maxCells = 5'000'000;

QString timeText(double serial)
{
    if (serial < 0 || serial >= 2'958'466) return {}; // the year 10000
    const qint64 seconds = std::llround(serial * 86400), days = seconds / 86400;
    const QTime time = QTime(0, 0).addSecs(int(seconds % 86400));
    if (days == 0) return time.toString("HH:mm:ss");
    // Excel knows a 29 February 1900.
    const QString day = QDate(1899, 12, days < 60 ? 31 : 30).addDays(days).toString(Qt::ISODate);
    return time == QTime(0, 0) ? day : day + time.toString(" HH:mm:ss");
}

} // namespace

NumberFormat builtInFormat(int id)
{
    // 27 and up are the Korean ones.
    return {.isTime = (id >= 14 && id <= 22) || (id >= 27 && id <= 36) || (id >= 45 && id <= 47) ||
                      (id >= 50 && id <= 58)};
}

NumberFormat customFormat(const QString& code)
{
    static const QRegularExpression silent("\"[^\"]*\"|[\\\\_*].|\\[(?!(h+|m+|s+)\\])[^\\]]*\\]",
                                           QRegularExpression::CaseInsensitiveOption),
        time("[ymdhs]", QRegularExpression::CaseInsensitiveOption), zeros("^0+$");
    if (code.size() > 255) return {}; // Excel takes none that is longer
    const QString plain = QString(code).remove(silent);
    return {plain.contains(time), plain.contains(zeros) ? int(std::min<qsizetype>(plain.size(), 30)) : 0};
}

QString numberText(double number, NumberFormat format, bool since1904)
{
    if (!std::isfinite(number)) failDamaged();
    if (format.isTime) return timeText(since1904 ? number + 1462 : number);
    // 15 digits are what Excel itself keeps of a number.
    const int whole = number == 0 ? 1 : int(std::floor(std::log10(std::abs(number)))) + 1;
    QString text = QString::number(number, 'f', std::clamp(15 - whole, 0, 30));
    if (text.contains(u'.')) {
        while (text.endsWith(u'0'))
            text.chop(1);
        if (text.endsWith(u'.')) text.chop(1);
    }
    return text == "-0" ? "0" : text.rightJustified(format.digits, u'0');
}

QString sharedText(const QStringList& texts, qint64 number)
{
    if (number < 0 || number >= texts.size()) failDamaged();
    return texts[number];
}

void TableList::set(int row, int column, const QString& text)
{
    if (text.isEmpty()) return;
    QList<QStringList>& rows = tables_.last().rows;
    if (rows.size() <= row) {
        count(row + 1 - rows.size());
        rows.resize(row + 1);
    }
    QStringList& cells = rows[row];
    if (cells.size() <= column) {
        count(column + 1 - cells.size());
        cells.resize(column + 1);
    }
    cells[column] = text;
}

void TableList::count(qsizetype cells)
{
    cells_ += cells;
    if (cells_ > maxCells) failTooBig();
}

} // namespace office
