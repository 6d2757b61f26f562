#include "platform/print/printers.h"

#include "platform/waiting.h"

#include <cups/cups.h>
#include <QPrinterInfo>
#include <QScopeGuard>
#include <QTemporaryDir>

namespace printing {

namespace {
struct Diversion {
    QString folder;
    QStringList printers;
    int dotsPerInch;
    int jobs = 0;
};
std::optional<Diversion> diversion;

// The resolution that the queue is set to, 0 when it doesn't tell, and its margins on that paper in twips.
std::pair<int, QMarginsF> abilitiesOf(cups_dest_t* queue, cups_dinfo_t* about, const QPageSize& paper)
{
    int down = 0;
    ipp_res_t unit;
    int across = ippGetResolution(cupsFindDestDefault(CUPS_HTTP_DEFAULT, queue, about, "printer-resolution"),
                                  0, &down, &unit);
    for (const char* option : {"printer-resolution", "Resolution"}) // the user's own: "600x300dpi"
        if (const char* own = cupsGetOption(option, queue->num_options, queue->options))
            across = std::atoi(own);
    const QSize size = (paper.size(QPageSize::Millimeter) * 100).toSize();
    cups_size_t media{};
    if (!cupsGetDestMediaBySize(CUPS_HTTP_DEFAULT, queue, about, size.width(), size.height(), 0, &media)) {
        media.left = media.right = 635; // classes and raw queues don't tell: those of most lasers
        media.top = media.bottom = 1270;
    }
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
    // A printer of the network that is switched off takes a minute.
    cups_dinfo_t* about = waiting::inThread([&] { return cupsCopyDestInfo(CUPS_HTTP_DEFAULT, queue); });
    const auto freeAbout = qScopeGuard([&] { cupsFreeDestInfo(about); });
    if (!about) return false;
    const auto [dotsPerInch, margins] = abilitiesOf(queue, about, document.paper());
    const QTemporaryDir folder;
    const QString job = folder.filePath("job.pdf");
    if (!document.savePdf(job, dotsPerInch, margins)) return false;
    int& count = queue->num_options;
    for (const char* paper : {"PageSize", "PageRegion"}) // would outdo "media"
        count = cupsRemoveOption(paper, count, &queue->options);
    count = cupsAddOption("media", document.paper().key().toUtf8(), count, &queue->options);
    count = cupsAddIntegerOption("copies", copies, count, &queue->options);
    count = cupsAddOption("Collate", "True", count, &queue->options);
    // Several pages on a sheet would reach into its margins.
    if (cupsGetIntegerOption("number-up", count, queue->options) > 1)
        count = cupsAddOption("fit-to-page", "True", count, &queue->options);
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

} // namespace printing
