#include "components/jov_utils.h"

#include "platform/text/korean.h"

#include <QApplication>
#include <QFile>
#include <QGuiApplication>
#include <QRegularExpression>
#include <QScreen>
#include <QtEndian>
#include <QWidget>

namespace {

const QStringList digits{"영", "일", "이", "삼", "사", "오", "육", "칠", "팔", "구"};
const QStringList places{"", "십", "백", "천"};
const QStringList groups{"", "만", "억", "조", "경", "해"};

} // namespace

void TJovUtils::SetKorOrEng(bool korean, QWidget* field)
{
    field->setInputMethodHints(korean ? Qt::ImhNone : Qt::ImhPreferLatin);
}

QString TJovUtils::GetVersion(const QString& fileName)
{
    QFile file(fileName);
    const QByteArray content = file.open(QFile::ReadOnly) ? file.readAll() : QByteArray();
    // The fixed version block starts with this mark; the numbers follow its own version.
    const qsizetype at = content.indexOf(QByteArray::fromHex("bd04effe"));
    if (at < 0 || at + 16 > content.size()) return "0.0.0.0";
    const auto number = [&](int offset) {
        return qFromLittleEndian<quint16>(content.constData() + at + offset);
    };
    return QString("%1.%2.%3.%4").arg(number(10)).arg(number(8)).arg(number(14)).arg(number(12));
}

QString TJovUtils::IntToKorean(bool spacing, bool alwaysOne, qint64 value)
{
    if (value == 0) return digits[0];
    if (value < 0) return "마이너스 " + IntToKorean(spacing, alwaysOne, -value);
    const QString number = QString::number(value);
    QString words;
    bool inGroup = false; // a digit of the current group was named
    for (qsizetype i = 0; i < number.size(); ++i) {
        const int digit = number[i].digitValue(), place = int(number.size() - 1 - i), position = place % 4;
        if (digit > 0) {
            if (digit > 1 || position == 0 || alwaysOne) words += digits[digit];
            words += places[position];
            inGroup = true;
        }
        if (position > 0 || place == 0) continue;
        if (inGroup) words += groups[place / 4] + (spacing ? " " : "");
        inGroup = false;
    }
    return words;
}

QString TJovUtils::ConvertNumberToHangul(double value)
{
    const qint64 amount = qRound64(std::abs(value));
    const QString words =
        amount == 0 || amount >= 1'000'000'000'000 ? QString() : IntToKorean(false, true, amount);
    return (value < 0 ? "-" : "") + words + "원";
}

QList<int> TJovUtils::SmallChange(int amount)
{
    QList<int> tenders;
    if (amount <= 0) return tenders;
    qint64 value = amount;
    const auto add = [&](qint64 more) {
        value += more;
        tenders += int(value);
    };
    qint64 place = 1;
    for (qsizetype i = QString::number(amount).size(); i > 0; --i, place *= 10) {
        const int digit = int(value / place % 10);
        if (digit >= 5) {
            add((10 - digit) * place);
        } else if (digit > 0) {
            add((5 - digit) * place);
            add(5 * place);
        }
    }
    if (tenders.isEmpty()) return tenders;
    for (const int note : {5, 10, 50, 100, 500, 1000, 5000, 10000, 50000, 100000})
        if (note > value) tenders += note;
    return tenders;
}

bool TJovUtils::IsWrongIP(const QString& text)
{
    static const QRegularExpression address("^\\d{1,3}(\\.\\d{1,3}){3}$");
    const QStringList parts = text.split('.');
    return address.match(text).hasMatch() &&
           std::ranges::all_of(parts, [](const QString& part) { return part.toInt() <= 255; });
}

QString TJovUtils::CopyKor(const QString& text, int start, int count, bool pad)
{
    const int first = start - 1, end = std::min(first + count, korean::length(text));
    QString copy;
    int at = 0, taken = 0;
    for (const QChar character : text) {
        const int size = korean::length(character);
        if (at >= first && at + size <= end) {
            copy += character;
            taken += size;
        }
        at += size;
    }
    return pad ? copy + QString(std::max(0, end - first - taken), ' ') : copy;
}

QPixmap TJovUtils::CaptureWindow(QWidget* window)
{
    const QRect area = window->frameGeometry();
    return ScreenShotTopLeftBottomRight(area.x(), area.y(), area.width(), area.height());
}

QPixmap TJovUtils::ScreenShotScreen()
{
    return QGuiApplication::primaryScreen()->grabWindow();
}

QPixmap TJovUtils::ScreenShotActiveWindow()
{
    QWidget* window = QApplication::activeWindow();
    return window ? CaptureWindow(window) : QPixmap();
}

QPixmap TJovUtils::ScreenShotTopLeftBottomRight(int left, int top, int width, int height)
{
    if (width <= 0 || height <= 0) return {};
    return QGuiApplication::primaryScreen()->grabWindow(0, left, top, width, height);
}
