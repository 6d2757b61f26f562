#include "pos/goods/labels.h"

#include "platform/print/printers.h"

#include <cmath>
#include <QRegularExpression>

namespace pos::goods {

int MmToPrinterPixels(double millimetres)
{
    return int(std::lrint(millimetres * pixelsPerMm));
}

printing::Document labelDocument(const QString& title, QSizeF millimetres)
{
    printing::Document document(printing::Millimetre / pixelsPerMm,
                                QPageSize(millimetres, QPageSize::Millimeter, {}, QPageSize::ExactMatch));
    document.title = title;
    document.keepsSize = true;
    return document;
}

printing::BarCode exactCode39(const QString& text)
{
    return text == text.toUpper() ? printing::BarCode::code39(text) : printing::BarCode();
}

printing::BarCode exactEan13(const QString& text)
{
    static const QRegularExpression digits("^[0-9]{13}$");
    return text.contains(digits) ? printing::BarCode::ean13(text) : printing::BarCode();
}

void drawCentred(printing::Canvas& canvas, const QRectF& band, const printing::BarCode& code)
{
    if (code.isEmpty()) return;
    const double width = std::min<double>(code.width(), band.width());
    canvas.bars({band.left() + std::floor((band.width() - width) / 2), band.top(), width, band.height()},
                code);
}

QString findPrinter(const QString& name)
{
    for (const QString& printer : printing::printerNames())
        if (printer.compare(name, Qt::CaseInsensitive) == 0) return printer;
    return {};
}

} // namespace pos::goods
