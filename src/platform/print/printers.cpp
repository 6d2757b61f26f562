#include "platform/print/printers.h"

#include <cups/cups.h>
#include <QPrinterInfo>
#include <QScopeGuard>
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

// The resolution that the queue is set to, and its margins on that paper in twips; 0 when it doesn't tell.
std::pair<int, QMarginsF> abilitiesOf(cups_dest_t* queue, const QPageSize& paper)
{
    cups_dinfo_t* about = cupsCopyDestInfo(CUPS_HTTP_DEFAULT, queue);
    int down = 0;
    ipp_res_t unit;
    const int across = ippGetResolution(
        cupsFindDestDefault(CUPS_HTTP_DEFAULT, queue, about, "printer-resolution"), 0, &down, &unit);
    const QSize size = (paper.size(QPageSize::Millimeter) * 100).toSize();
    cups_size_t media{};
    cupsGetDestMediaBySize(CUPS_HTTP_DEFAULT, queue, about, size.width(), size.height(), 0, &media);
    cupsFreeDestInfo(about);
    return {across, QMarginsF(media.left, media.top, media.right, media.bottom) * (Millimetre / 100)};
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
    // Behind the queue's name may stand that of the user's own settings for it.
    const QByteArray name = printer.section('/', 0, 0).toUtf8(), settings = printer.section('/', 1).toUtf8();
    cups_dest_t* queue =
        cupsGetNamedDest(CUPS_HTTP_DEFAULT, name, settings.isEmpty() ? nullptr : settings.data());
    if (!queue) return false;
    const auto freeQueue = qScopeGuard([&] { cupsFreeDests(1, queue); });
    const auto [dotsPerInch, margins] = abilitiesOf(queue, document.paper());
    const QTemporaryDir folder;
    const QString job = folder.filePath("job.pdf");
    if (!document.savePdf(job, dotsPerInch, margins)) return false;
    int& count = queue->num_options;
    count = cupsRemoveOption("PageSize", count, &queue->options); // would outdo "media"
    count = cupsAddOption("media", document.paper().key().toUtf8(), count, &queue->options);
    count = cupsAddIntegerOption("copies", copies, count, &queue->options);
    count = cupsAddOption("Collate", "True", count, &queue->options);
    const bool isTaken =
        cupsPrintFile(name, job.toUtf8(), document.title.toUtf8(), count, queue->options) > 0;
    if (!isTaken) qWarning("print job for %s: %s", name.data(), cupsLastErrorString());
    return isTaken;
}

void divertJobs(const QString& folder, const QStringList& printers, int dotsPerInch)
{
    diversion.reset();
    if (!folder.isEmpty()) diversion = Diversion{folder, printers, dotsPerInch};
}

} // namespace print
