#include "platform/processes.h"

#include <csignal>
#include <QDir>
#include <QFileInfo>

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
