#include "platform/print/printers.h"

#include <QPrinter>
#include <QPrinterInfo>

namespace print {

namespace {
struct Diversion {
    QString folder;
    QStringList printers;
    int jobs = 0;
};
std::optional<Diversion> diversion;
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
    QPrinter device(diversion ? QPrinterInfo() : QPrinterInfo::printerInfo(printer),
                    QPrinter::HighResolution);
    device.setDocName(document.title);
    if (!diversion) {
        device.setCopyCount(copies);
        return document.print(device);
    }
    bool sent = true;
    for (int copy = 0; copy < copies; ++copy) {
        device.setOutputFileName(
            QString("%1/%2 %3.pdf").arg(diversion->folder, document.title).arg(++diversion->jobs));
        sent &= document.print(device);
    }
    return sent;
}

void divertJobs(const QString& folder, const QStringList& printers)
{
    diversion = Diversion{folder, printers};
}

} // namespace print
