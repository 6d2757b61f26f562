#include "platform/processes.h"

#include <csignal>
#include <fcntl.h>
#include <poll.h>
#include <QCoreApplication>
#include <QDir>
#include <QFileInfo>
#include <QSocketNotifier>
#include <unistd.h>

QList<int> processesOf(const QString& program)
{
    QList<int> found;
    for (const QString& entry : QDir("/proc").entryList(QDir::Dirs)) {
        bool isProcess;
        const pid_t process = entry.toInt(&isProcess);
        if (!isProcess) continue;
        const QString path = QFileInfo("/proc/" + entry + "/exe").symLinkTarget();
        if (program.compare(path, Qt::CaseInsensitive) == 0 ||
            program.compare(QFileInfo(path).fileName(), Qt::CaseInsensitive) == 0)
            found += process;
    }
    return found;
}

bool KillProcessByName(const QString& program)
{
    bool ended = false;
    for (const pid_t process : processesOf(program))
        ended = ::kill(process, SIGTERM) == 0;
    return ended;
}

static int signalPipe[2];
static std::function<void()> leaveProgram;

void whenToldToEnd(const std::function<void()>& leave)
{
    if (::pipe2(signalPipe, O_CLOEXEC) != 0) return;
    leaveProgram = leave;
    auto* told = new QSocketNotifier(signalPipe[0], QSocketNotifier::Read, qApp);
    QObject::connect(told, &QSocketNotifier::activated, qApp, leave);
    struct sigaction tell = {}, before;
    tell.sa_handler = [](int) { [[maybe_unused]] const auto written = ::write(signalPipe[1], "", 1); };
    tell.sa_flags = SA_RESETHAND | SA_RESTART;
    for (const int signal : {SIGINT, SIGTERM, SIGHUP})
        if (::sigaction(signal, nullptr, &before) == 0 && before.sa_handler != SIG_IGN)
            ::sigaction(signal, &tell, nullptr);
}

void endIfTold()
{
    pollfd told{signalPipe[0], POLLIN, 0};
    if (leaveProgram && ::poll(&told, 1, 0) > 0) leaveProgram();
}
