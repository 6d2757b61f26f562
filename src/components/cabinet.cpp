#include "components/cabinet.h"

#include "platform/folders.h"
#include "platform/text/korean.h"

#include <cstdlib>
#include <cstring>
#include <mspack.h>
#include <QDateTime>
#include <QDir>
#include <QSaveFile>

namespace {

// Reads and writes for the library, which knows files only as handles.
struct Files : mspack_system {
    Files();

    QSaveFile* target = nullptr; // the file being unpacked
    std::function<void(qint64 done)> written;
};

struct Handle {
    Files* files;
    QIODevice* device;
    QFile source;
};

Handle* handle(mspack_file* file)
{
    return reinterpret_cast<Handle*>(file);
}

void ignoreMessage(mspack_file*, const char*, ...) {}

Files::Files() : mspack_system{}
{
    open = [](mspack_system* self, const char* name, int mode) -> mspack_file* {
        auto* files = static_cast<Files*>(self);
        auto opened = std::make_unique<Handle>(files, files->target);
        if (mode == MSPACK_SYS_OPEN_READ) {
            opened->source.setFileName(QString::fromUtf8(name));
            if (!opened->source.open(QFile::ReadOnly)) return nullptr;
            opened->device = &opened->source;
        }
        return reinterpret_cast<mspack_file*>(opened.release());
    };
    close = [](mspack_file* file) { delete handle(file); };
    read = [](mspack_file* file, void* data, int size) {
        return int(handle(file)->device->read(static_cast<char*>(data), size));
    };
    write = [](mspack_file* file, void* data, int size) {
        const Handle& target = *handle(file);
        const int count = int(target.device->write(static_cast<const char*>(data), size));
        target.files->written(target.device->pos());
        return count;
    };
    seek = [](mspack_file* file, off_t offset, int mode) {
        QIODevice& device = *handle(file)->device;
        const qint64 from = mode == MSPACK_SYS_SEEK_START ? 0
                            : mode == MSPACK_SYS_SEEK_CUR ? device.pos()
                                                          : device.size();
        return device.seek(from + offset) ? 0 : -1;
    };
    tell = [](mspack_file* file) { return off_t(handle(file)->device->pos()); };
    message = ignoreMessage;
    alloc = [](mspack_system*, size_t size) { return std::malloc(size); };
    free = std::free;
    copy = [](void* from, void* to, size_t size) { std::memcpy(to, from, size); };
}

QString storedName(const mscabd_file& entry)
{
    const QByteArray name(entry.filename);
    QString path = entry.attribs & MSCAB_ATTRIB_UTF_NAME ? QString::fromUtf8(name) : korean::decoded(name);
    path.replace('\\', '/');
    while (path.startsWith('/'))
        path.remove(0, 1);
    return path;
}

bool staysInside(const QString& path)
{
    return !path.isEmpty() && !path.contains(':') && !path.split('/').contains("..");
}

QDateTime storedTime(const mscabd_file& entry)
{
    return {QDate(entry.date_y, entry.date_m, entry.date_d), QTime(entry.time_h, entry.time_m, entry.time_s)};
}

} // namespace

bool TCABFile::ExtractAll()
{
    Files files;
    const std::unique_ptr<mscab_decompressor, decltype(&mspack_destroy_cab_decompressor)> library(
        mspack_create_cab_decompressor(&files), mspack_destroy_cab_decompressor);
    if (!library) return false;
    const QByteArray name = CABFile.toUtf8(); // the library keeps the pointer
    mscabd_cabinet* opened = library->open(library.get(), name);
    if (!opened) return false;
    const auto close = [&](mscabd_cabinet* cabinet) { library->close(library.get(), cabinet); };
    const std::unique_ptr<mscabd_cabinet, decltype(close)> cabinet(opened, close);

    for (const mscabd_file* entry = cabinet->files; entry; entry = entry->next)
        if (!staysInside(storedName(*entry))) return false;

    for (mscabd_file* entry = cabinet->files; entry; entry = entry->next) {
        const QString path = QDir(TargetPath).filePath(storedName(*entry));
        const QFileInfo info(path);
        if (!QDir().mkpath(info.path())) return false;
        if (info.exists() && OnOverWriteFile && !OnOverWriteFile(path)) continue;

        QSaveFile target(path);
        if (!target.open(QFile::WriteOnly)) return false;
        files.target = &target;
        files.written = [&](qint64 done) {
            if (OnDecompressProgress) OnDecompressProgress(info.fileName(), done, entry->length);
        };
        if (library->extract(library.get(), entry, path.toUtf8()) != MSPACK_ERR_OK) return false;
        target.flush();
        if (const QDateTime time = storedTime(*entry); time.isValid())
            target.setFileTime(time, QFile::FileModificationTime);
        if (!putInPlace(target)) return false;
    }
    return true;
}
