#pragma once
#include <functional>
#include <QString>

// Unpacks cabinet files (".cab"), in which program updates and add-on libraries arrive.
class TCABFile {
  public:
    QString CABFile;
    QString TargetPath;

    // After each piece that was written: the bytes of the file so far, and in all.
    std::function<void(const QString& fileName, qint64 done, qint64 size)> OnDecompressProgress;
    // Says whether an existing file may be replaced; without it every one is.
    std::function<bool(const QString& fileName)> OnOverWriteFile;

    // Every file with its stored folder and time. False when the cabinet is missing, damaged or no cabinet;
    // what was unpacked before stays. A cabinet with an entry that leads out of the folder is refused whole.
    bool ExtractAll();
};
