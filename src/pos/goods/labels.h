#pragma once
#include "platform/print/document.h"
#include "subjects/launchers.h"

// Labels that come one to a page.
namespace pos::goods {

// They are drawn in pixels of 1/203 inch, whatever the printer's own resolution.
inline constexpr double pixelsPerMm = 203 / 25.4;
int MmToPrinterPixels(double millimetres);
printing::Document labelDocument(const QString& title, QSizeF millimetres);

// No bars for a text that would not be read back as it is.
printing::BarCode exactCode39(const QString& text);
printing::BarCode exactEan13(const QString& text);
// With narrow bars of one pixel where the band has the room, in its middle. A printer takes whole dots for
// them.
void drawCentred(printing::Canvas& canvas, const QRectF& band, const printing::BarCode& code);

// The installed printer of that name in any case, or "".
QString findPrinter(const QString& name);
// Lets the user choose a printer, and change the owner's label form. False leaves the name as it was.
bool ShowBarcodePrinterSetup(QWidget* parent, const QString& owner, QString& printer);

void ShowGoodsBarcodePrint(QWidget* parent, const QString& owner);
void ShowJajeLabelPrint(QWidget* parent, const QList<launch::LabelledMaterial>& materials);
bool ShowBarCodePrint(QWidget* parent, const launch::PriceLabel& label);

} // namespace pos::goods
