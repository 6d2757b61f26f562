#include "platform/print/printers.h"

#include <cups/cups.h>
#include <QPrinterInfo>
#include <QTemporaryDir>

namespace print {

namespace {
struct Diversion {
    QString folder;
    QStringList printers;
    int dotsPerInch;
    int jobs = 0;
};
std::optional<Diversion> diversion;

// That the queue is set to; 0 when it doesn't tell.
int resolutionOf(const QByteArray& queue)
{
    cups_dest_t* printer = cupsGetNamedDest(CUPS_HTTP_DEFAULT, queue, nullptr);
    cups_dinfo_t* about = cupsCopyDestInfo(CUPS_HTTP_DEFAULT, printer);
    int down = 0;
    ipp_res_t unit;
    const int across = ippGetResolution(
        cupsFindDestDefault(CUPS_HTTP_DEFAULT, printer, about, "printer-resolution"), 0, &down, &unit);
    cupsFreeDestInfo(about);
    cupsFreeDests(1, printer);
    return across;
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
    if (diversion) {
        bool sent = true;
        for (int copy = 0; copy < copies; ++copy)
            sent &= document.savePdf(
                QString("%1/%2 %3.pdf").arg(diversion->folder, document.title).arg(++diversion->jobs),
                diversion->dotsPerInch);
        return sent;
    }
    const QByteArray queue = printer.section('/', 0, 0).toUtf8(); // without the name of its settings
    const QTemporaryDir folder;
    const QString job = folder.filePath("job.pdf");
    if (!document.savePdf(job, resolutionOf(queue))) return false;
    cups_option_t* options = nullptr;
    int count = cupsAddOption("media", document.paper().key().toUtf8(), 0, &options);
    count = cupsAddIntegerOption("copies", copies, count, &options);
    count = cupsAddOption("Collate", "True", count, &options);
    const bool isTaken = cupsPrintFile(queue, job.toUtf8(), document.title.toUtf8(), count, options) > 0;
    if (!isTaken) qWarning("print job for %s: %s", queue.data(), cupsLastErrorString());
    cupsFreeOptions(count, options);
    return isTaken;
}

void divertJobs(const QString& folder, const QStringList& printers, int dotsPerInch)
{
    diversion.reset();
    if (!folder.isEmpty()) diversion = Diversion{folder, printers, dotsPerInch};
}

} // namespace print
