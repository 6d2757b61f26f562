#pragma once
#include <QDate>
#include <QPixmap>
#include <QStringList>

class QWidget;

// Small helps of many screens.
struct TJovUtils {
    // The field is for Korean, or for Latin letters and digits.
    static void SetKorOrEng(bool korean, QWidget* field);

    // "major.minor.release.build" of a Windows program or library; "0.0.0.0" when it has none.
    static QString GetVersion(const QString& fileName);

    // 120050 is "십이만 오십" with spacing; `alwaysOne` also names the 1 before 십, 백 and 천.
    static QString IntToKorean(bool spacing, bool alwaysOne, qint64 value);
    // An amount as it is written on documents: 120000000 is "일억이천만원".
    static QString ConvertNumberToHangul(double value);

    // What a customer is likely to pay an amount with.
    static QList<int> SmallChange(int amount);

    // True for a well-formed address such as "192.0.2.1".
    static bool IsWrongIP(const QString& text);

    // `count` bytes of the Korean code page from the byte `start` (1 is the first) without half characters;
    // with `pad` a blank stands for each byte that is left out.
    static QString CopyKor(const QString& text, int start, int count, bool pad);

    static QDate GetStartOfTheMonth(QDate day) { return QDate(day.year(), day.month(), 1); }

    static QPixmap CaptureWindow(QWidget* window);
    static QPixmap ScreenShotScreen();
    static QPixmap ScreenShotActiveWindow();
    static QPixmap ScreenShotTopLeftBottomRight(int left, int top, int width, int height);
};
