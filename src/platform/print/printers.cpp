#include "platform/print/printers.h"

#include <algorithm>
#include <QPrinter>
#include <QPrinterInfo>

namespace print {

namespace {
struct Diversion {
    QString folder;
    QStringList printers;
    int dotsPerInch;
    int jobs = 0;
};
std::optional<Diversion> diversion;

// The coarsest that it offers, of which the finer ones are multiples; 0 when it doesn't tell.
int resolutionOf(const QPrinterInfo& printer)
{
    const QList<int> offered = printer.supportedResolutions();
    return offered.isEmpty() ? 0 : std::ranges::min(offered);
}
} // namespace

QStringList printerNames()
{
    return diversion ? diversion->printers : QPrinterInfo::availablePrinterNames();
}

QString defaultPrinter()
{
    if (diversion) return diversion->printers.value(0);
    const QString name = QPrinterInfo::defaultPrinterName();
    return name.isEmpty() ? printerNames().value(0) : name;
}

bool send(const Document& document, const QString& printer, int copies)
{
    if (!printerNames().contains(printer)) return false;
    const QPrinterInfo info = diversion ? QPrinterInfo() : QPrinterInfo::printerInfo(printer);
    QPrinter device(info, QPrinter::HighResolution);
    device.setDocName(document.title);
    if (!diversion) {
        device.setCopyCount(copies);
        return document.print(device, resolutionOf(info));
    }
    bool sent = true;
    for (int copy = 0; copy < copies; ++copy) {
        device.setOutputFileName(
            QString("%1/%2 %3.pdf").arg(diversion->folder, document.title).arg(++diversion->jobs));
        sent &= document.print(device, diversion->dotsPerInch);
    }
    return sent;
}

void divertJobs(const QString& folder, const QStringList& printers, int dotsPerInch)
{
    diversion = Diversion{folder, printers, dotsPerInch};
}

} // namespace print
