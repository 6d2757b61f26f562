#pragma once
#include "fixture.h"
#include "platform/print/printers.h"
#include "pos/goods/labels.h"

#include <QProcess>
#include <QRegularExpression>

// What is printed goes to files instead.
class Labels : public SharedGoods {
  protected:
    Labels()
    {
        printing::divertJobs(folder.path(), {"Label"});
        TDM::instance().IniInfo.FilePath = folder.path() + '/';
    }
    QString shell(const QString& command) const
    {
        QProcess process;
        process.setWorkingDirectory(folder.path());
        process.start("sh", {"-c", command});
        process.waitForFinished(-1);
        return QString::fromUtf8(process.readAllStandardOutput()).simplified();
    }
    // Of all jobs so far, in black and white as a printer gets them; a code counts once on a page.
    QString scanned(int dpi) const
    {
        return shell(QString(R"(for job in *.pdf; do pdftoppm -r %1 -mono -png "$job" "$job"; done
                                [ -z "$ODU_PICTURES" ] || cp *.png "$ODU_PICTURES"
                                zbarimg -q --raw -Sdisable -Sean13.enable -Scode39.enable *.png | sort)")
                         .arg(dpi));
    }
    // How often the jobs show a text; blanks don't survive the reading.
    qsizetype printed(QString text) const
    {
        const QRegularExpression blanks(R"([\p{Z}\p{C}])");
        return shell(R"(for job in *.pdf; do pdftotext -raw "$job" -; done)")
            .remove(blanks)
            .count(text.remove(blanks));
    }
    int jobs() const { return int(QDir(folder.path()).entryList({"*.pdf"}).size()); }
};

// On printers of so many dots to the inch.
inline const auto resolutions = testing::Values(203, 300, 600);
