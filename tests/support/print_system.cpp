#include "support/print_system.h"

#include "platform/print/printers.h"

#include <cups/cups.h>
#include <QFile>
#include <QTest>

namespace test {

static const QString folders = R"(
ServerRoot %1
CacheDir %1/cache
RequestRoot %1/spool
StateDir %1/state
Printcap %1/printcap
AccessLog stderr
ErrorLog stderr
PageLog stderr
FileDevice Yes
)";

static const QString printers = R"(
<DefaultPrinter Office>
  DeviceURI file://%1/office.pdf
  Accepting Yes
</DefaultPrinter>
<Printer Wide>
  DeviceURI file://%1/wide.pdf
  Accepting Yes
</Printer>
<Printer Pairs>
  DeviceURI file://%1/pairs.pdf
  Accepting Yes
  Option number-up 2
</Printer>
<Printer Closed>
  DeviceURI file:///dev/null
  Accepting No
</Printer>
)";

static const QString driver = R"(*PPD-Adobe: "4.3"
*cupsFilter2: "application/vnd.cups-pdf application/pdf 0 -"
*OpenUI *PageSize: PickOne
*DefaultPageSize: A4
*PageSize A4: "<</PageSize[595 842]>>setpagedevice"
*CloseUI: *PageSize
*ImageableArea A4: "%2"
*PaperDimension A4: "595 842"
)";

PrintSystem::PrintSystem()
{
    QDir(folder_.path()).mkdir("ppd");
    for (const auto& [name, text] : {std::pair("cupsd.conf", QString("Listen %1/socket\nBrowsing No\n")),
                                     {"cups-files.conf", folders},
                                     {"printers.conf", printers},
                                     {"ppd/Office.ppd", QString(driver).replace("%2", "12 12 583 830")},
                                     {"ppd/Pairs.ppd", QString(driver).replace("%2", "12 12 583 830")},
                                     {"ppd/Wide.ppd", QString(driver).replace("%2", "18 36 577 806")}}) {
        QFile file(folder_.filePath(name));
        file.open(QFile::WriteOnly);
        file.write(QString(text).replace("%1", folder_.path()).toUtf8());
    }
    server_.start("/usr/sbin/cupsd",
                  {"-f", "-c", folder_.filePath("cupsd.conf"), "-s", folder_.filePath("cups-files.conf")});
    qputenv("CUPS_SERVER", folder_.filePath("socket").toUtf8());
    cupsSetServer(nullptr); // this thread has another in mind
    printing::divertJobs({}, {});
    if (!QTest::qWaitFor([] { return printing::printerNames().contains("Office"); }, 20'000))
        throw std::runtime_error("cupsd doesn't serve: " +
                                 (server_.errorString() + server_.readAllStandardError()).toStdString());
}

PrintSystem::~PrintSystem()
{
    qunsetenv("CUPS_SERVER");
    cupsSetServer(nullptr);
    server_.terminate();
    server_.waitForFinished();
}

QString PrintSystem::printed(const QString& printer) const
{
    const auto isDone = [&] {
        cups_job_t* jobs = nullptr;
        const int count = cupsGetJobs(&jobs, printer.toUtf8(), 0, CUPS_WHICHJOBS_ACTIVE);
        cupsFreeJobs(count, jobs);
        return count == 0;
    };
    return QTest::qWaitFor(isDone, 60'000) ? folder_.filePath(printer.toLower() + ".pdf") : QString();
}

} // namespace test
