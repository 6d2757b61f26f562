#include "support/libreoffice.h"

#include <QDir>
#include <QFileInfo>
#include <QProcess>
#include <QRegularExpression>
#include <QTemporaryDir>
#include <QTextDocumentFragment>

namespace test {

// Its own, for one program can't work in the profile of another. Under a new version LibreOffice first tests
// for some seconds how it draws.
static QString profile()
{
    static const QTemporaryDir folder;
    if (QDir(folder.path()).mkdir("user")) {
        QFile settings(folder.filePath("user/registrymodifications.xcu"));
        settings.open(QFile::WriteOnly);
        settings.write(R"(<oor:items xmlns:oor="http://openoffice.org/2001/registry">
            <item oor:path="/org.openoffice.Setup/Product"><prop oor:name="ooSetupLastVersion" oor:op="fuse">
            <value>99.0</value></prop></item></oor:items>)");
    }
    return folder.path();
}

QString convert(const QString& file, const QString& format)
{
    const QFileInfo source(file);
    QProcess office;
    QProcessEnvironment english = QProcessEnvironment::systemEnvironment();
    english.insert("LC_ALL", "C.UTF-8");
    office.setProcessEnvironment(english);
    office.setProcessChannelMode(QProcess::MergedChannels);
    office.start("soffice", {"-env:UserInstallation=file://" + profile(), "--headless", "--convert-to",
                             format, "--outdir", source.path(), file});
    const QString result = source.path() + "/" + source.completeBaseName() + "." + format.section(u':', 0, 0);
    if (!office.waitForFinished(120'000) || !QFile::exists(result))
        throw std::runtime_error("soffice (libreoffice-calc-nogui) made no " + result.toStdString() + ": " +
                                 (office.errorString() + office.readAll()).toStdString());
    return result;
}

QStringList shownCells(const QString& workbook)
{
    const QRegularExpression cell("<td([^>]*)>(.*?)</td>", QRegularExpression::DotMatchesEverythingOption),
        told("(colspan|rowspan|bgcolor|sdval|color)=\"?([^\" ]*)");
    QFile html(convert(workbook, "html"));
    html.open(QFile::ReadOnly);
    QStringList cells;
    for (const auto& match : cell.globalMatch(QString::fromUtf8(html.readAll()))) {
        QString text = QTextDocumentFragment::fromHtml(match.captured(2)).toPlainText().simplified();
        for (const auto& part : told.globalMatch(match.captured(1) + match.captured(2)))
            if (part.captured(2) != "#000000") text += " " + part.captured(1) + "=" + part.captured(2);
        cells += text;
    }
    return cells;
}

} // namespace test
