#include "platform/log.h"

#include "platform/folders.h"

#include <QDateTime>
#include <QFile>

void startLogFile()
{
    static const QString* folder = new QString(workFolder("Log")); // destructors of statics warn too
    static const QtMessageHandler console =
        qInstallMessageHandler([](QtMsgType type, const QMessageLogContext& context, const QString& text) {
            if (console) console(type, context, text);
            if (type == QtDebugMsg || type == QtInfoMsg) return;
            const QDateTime now = QDateTime::currentDateTime();
            QFile file(*folder + '/' + now.date().toString(Qt::ISODate) + ".log");
            if (file.open(QFile::Append)) file.write((now.time().toString() + ' ' + text + '\n').toUtf8());
        });
}
