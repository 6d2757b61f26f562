#pragma once
#include <QList>
#include <QString>

namespace printing {

// The bars of one code, in modules (the width of the narrowest bar).
class BarCode {
  public:
    // Empty when the text can't be written in the symbology.
    static BarCode ean13(const QString& digits); // 12 digits get their check digit
    static BarCode code39(const QString& text);  // wide bars take two modules, no check character

    bool isEmpty() const { return bars_.isEmpty(); }
    int width() const { return width_; }
    struct Bar {
        int left, width;
    };
    const QList<Bar>& bars() const { return bars_; }

  private:
    static BarCode encoded(int symbology, const QString& text);
    QList<Bar> bars_;
    int width_ = 0;
};

} // namespace printing
