#include "common/files.h"

#include "common/dm.h"
#include "common/lookups.h"
#include "components/cabinet.h"
#include "components/ftp_transfer.h"
#include "platform/folders.h"
#include "platform/net/ftp.h"
#include "platform/net/http.h"
#include "platform/waiting.h"

#include <QCoreApplication>
#include <QCryptographicHash>
#include <QDirIterator>
#include <QProcess>
#include <QSaveFile>
#include <QStandardPaths>
#include <QTemporaryDir>
#include <QUrl>

namespace {

QStringList stepsOf(const QString& path)
{
    return QString(path).replace('\\', '/').split('/', Qt::SkipEmptyParts);
}

// Empty for a name that leads out of the folder.
QString pathOn(const FileServer& server, const QString& name)
{
    const QStringList steps = stepsOf(name);
    if (steps.isEmpty() || steps.contains("..")) return {};
    return (server.folder.startsWith('/') ? "/" : "") + (stepsOf(server.folder) + steps).join('/');
}

std::optional<QByteArray> readFile(const QString& path)
{
    QFile file(path);
    if (!file.open(QFile::ReadOnly)) return {};
    return file.readAll();
}

bool writeFile(const QString& path, const std::optional<QByteArray>& content)
{
    QSaveFile file(path);
    return content && file.open(QFile::WriteOnly) && file.write(*content) == content->size() &&
           putInPlace(file);
}

TJovFTPSendRecv transferTo(const FileServer& server)
{
    return {.Host = server.host,
            .Port = server.port,
            .Username = server.user,
            .Password = server.password,
            .MakeFolders = true};
}

bool runsOnOwnDatabase()
{
    const TRkServerConfig& config = TDM::instance().NameServerConfig;
    return config.NameServer1.IP.isEmpty() && config.DarevOdu.IP.isEmpty();
}

} // namespace

bool FileServer::store(const QString& localFile, const QString& name) const
{
    const QString path = pathOn(*this, name);
    if (path.isEmpty()) return false;
    if (isLocal) return QDir().mkpath(QFileInfo(path).path()) && writeFile(path, readFile(localFile));
    return transferTo(*this).Execute(TJovFTPSendRecv::Send, localFile, path);
}

bool FileServer::fetch(const QString& name, const QString& localFile) const
{
    const QString path = pathOn(*this, name);
    if (path.isEmpty()) return false;
    if (isLocal) return writeFile(localFile, readFile(path));
    return transferTo(*this).Execute(TJovFTPSendRecv::Receive, localFile, path);
}

bool FileServer::remove(const QString& name) const
{
    const QString path = pathOn(*this, name);
    if (path.isEmpty()) return false;
    if (isLocal) return QFile::remove(path) || !QFile::exists(path);
    try {
        net::Ftp ftp({.host = host, .port = port, .user = user, .password = password},
                     [] { waiting::wait([](int) { return true; }); });
        ftp.connect();
        if (ftp.size(path)) ftp.remove(path);
        return true;
    } catch (const net::Error& error) {
        qWarning("%s not removed: %s", qUtf8Printable(name), error.what());
        return false;
    }
}

QString FileServer::address(const QString& name) const
{
    const QString path = pathOn(*this, name);
    if (path.isEmpty()) return {};
    if (isLocal) return QUrl::fromLocalFile(path).toString(QUrl::FullyEncoded);
    return webAddress.chopped(webAddress.endsWith('/')) + '/' +
           QString::fromLatin1(QUrl::toPercentEncoding(stepsOf(path).join('/'), "/"));
}

FileServer ownFiles()
{
    return {.folder = programFolder() + "/Files", .isLocal = true};
}

FileServer programFiles()
{
    if (runsOnOwnDatabase()) return ownFiles();
    const TRkServerConfig::FileServer& server = TDM::instance().NameServerConfig.DarevOdu;
    return {.host = server.IP,
            .port = server.Port,
            .user = GetInstallationSetting("FTP_USER"),
            .password = GetInstallationSetting("FTP_PASSWORD"),
            .folder = server.Dir,
            .webAddress = "http://" + server.IP + ':' + GetInstallationSetting("FILE_WEB_PORT", "8012")};
}

FileServer tillFiles()
{
    if (runsOnOwnDatabase()) return {.folder = programFolder() + "/PosFiles", .isLocal = true};
    // The tills look for their files in the folder of the login, whatever the configuration names.
    const TRkServerConfig::FileServer& server = TDM::instance().NameServerConfig.VornaPos;
    return {.host = server.IP,
            .port = server.Port,
            .user = GetInstallationSetting("POS_FTP_USER"),
            .password = GetInstallationSetting("POS_FTP_PASSWORD")};
}

QString PathForDownload(const QString& name)
{
    const QString folder = QStandardPaths::writableLocation(QStandardPaths::DownloadLocation);
    QDir().mkpath(folder);
    return folder + '/' + QFileInfo(QString(name).replace('\\', '/')).fileName();
}

QString LocalFileAt(const QString& address)
{
    const QString file = QDir::cleanPath(QUrl(address).toLocalFile());
    if (file.isEmpty()) return {};
    for (const FileServer& server : {programFiles(), tillFiles()})
        if (server.isLocal && file.startsWith(QDir::cleanPath(server.folder) + '/')) return file;
    return {};
}

bool DownloadUrlToFile(const QString& address, const QString& localFile)
{
    try {
        const QString own = LocalFileAt(address);
        return writeFile(localFile, own.isEmpty() ? net::get(address) : readFile(own));
    } catch (const net::Error& error) {
        qWarning("%s not downloaded: %s", qUtf8Printable(address), error.what());
        return false;
    }
}

// --- What is run or loaded ---------------------------------------------------------------------------------

namespace {

[[noreturn]] void giveUp(const QString& fileName, const char* reason)
{
    throw net::Error((fileName + ": " + reason).toStdString());
}

bool isWebAddress(const QString& source)
{
    return source.contains("://");
}

QString fileNameOf(const QString& source)
{
    const QStringList steps = stepsOf(isWebAddress(source) ? QUrl(source).path() : source);
    if (steps.isEmpty() || steps.last() == "..") giveUp(source, "파일명이 없습니다.");
    return steps.last();
}

QString publishedChecksum(const QString& fileName)
{
    try {
        return LookupFieldValue(
            "select sha256 from directory.erp_file_checksum where lower(file_name) = lower(:name)",
            {{"name", fileName}});
    } catch (const db::Error& error) {
        giveUp(fileName, error.what());
    }
}

// Empty where HTTPS stands in for it.
QString expectedChecksum(const Download& download)
{
    const QString name = fileNameOf(download.source);
    const QString checksum = download.sha256.isEmpty() ? publishedChecksum(name) : download.sha256;
    if (checksum.isEmpty() && !download.source.startsWith("https://", Qt::CaseInsensitive))
        giveUp(name, tenant().isOpen() ? "등록된 체크섬이 없습니다." : "서버가 연결되지 않았습니다.");
    return checksum;
}

void compareChecksums(const QString& fileName, const QString& expected, const QByteArray& found)
{
    if (!expected.isEmpty() && found.toHex() != expected.trimmed().toLower().toLatin1())
        giveUp(fileName, "체크섬이 일치하지 않습니다.");
}

void fetchChecked(const Download& download, const QString& target,
                  const std::function<void(qint64 done, qint64 total)>& onProgress)
{
    const QString name = QFileInfo(target).fileName(), checksum = expectedChecksum(download);
    const bool arrived = isWebAddress(download.source)
                             ? writeFile(target, net::fetch({.address = download.source,
                                                             .user = download.user,
                                                             .password = download.password,
                                                             .onProgress = onProgress}))
                             : FtpDownload(target, download.source);
    QFile file(target);
    QCryptographicHash hash(QCryptographicHash::Sha256);
    if (!arrived || !file.open(QFile::ReadOnly) || !hash.addData(&file))
        giveUp(name, "파일을 받지 못했습니다.");
    compareChecksums(name, checksum, hash.result());
}

// A new version of this program may lack libraries here, and nobody could open it to fetch the next one.
void requireRunning(const QString& program)
{
    QFile::setPermissions(program, QFile::permissions(program) | QFile::ExeOwner);
    QProcess trial;
    trial.setProcessChannelMode(QProcess::MergedChannels);
    trial.start(program, {"--version"});
    if (trial.waitForFinished(60'000) && trial.exitStatus() == QProcess::NormalExit && trial.exitCode() == 0)
        return;
    const QString output = QString::fromLocal8Bit(trial.readAll()).remove(program + ": ").trimmed();
    giveUp(QFileInfo(program).fileName(), qUtf8Printable(output.isEmpty() ? trial.errorString() : output));
}

// All files or none. Earlier ones are moved aside, which also works for a program that is running.
void moveInto(const QDir& folder, const QDir& fresh, const QDir& aside)
{
    QStringList names;
    for (QDirIterator files(fresh.path(), QDir::Files | QDir::Hidden, QDirIterator::Subdirectories);
         files.hasNext();)
        names += fresh.relativeFilePath(files.next());
    names.sort();

    QList<std::pair<QString, QString>> moved;
    const auto move = [&](const QString& from, const QString& to) {
        if (!QDir().mkpath(QFileInfo(to).path()) || !QFile::rename(from, to)) return false;
        moved.prepend({from, to});
        return true;
    };
    for (const QString& name : names) {
        const QString source = fresh.filePath(name);
        const QString target =
            folder.filePath(name.endsWith(".uTMP", Qt::CaseInsensitive) ? name.chopped(5) : name);
        const QFileInfo earlier(target);
        if (target.endsWith(".exe", Qt::CaseInsensitive) || (earlier.isFile() && earlier.isExecutable()))
            QFile::setPermissions(source, QFile::permissions(source) | QFile::ExeOwner | QFile::ExeGroup |
                                              QFile::ExeOther);
        if ((!earlier.isFile() || move(target, aside.filePath(name))) && move(source, target)) continue;
        for (const auto& [from, to] : moved)
            QFile::rename(to, from);
        giveUp(name, "파일을 교체할 수 없습니다.");
    }
}

} // namespace

void InstallDownloads(const QList<Download>& downloads, const QString& folder,
                      const std::function<void(const DownloadProgress&)>& onProgress)
{
    QDir().mkpath(folder);
    const QTemporaryDir work(folder +
                             "/download-XXXXXX"); // on the same disk, so that files only change names
    const QDir fresh(work.filePath("fresh"));
    if (!work.isValid() || !fresh.mkpath(".")) giveUp(folder, "폴더에 쓸 수 없습니다.");

    for (int index = 0; index < downloads.size(); ++index) {
        const QString name = fileNameOf(downloads[index].source);
        const auto tell = [&](DownloadProgress::Step step, qint64 done = 0, qint64 total = 0) {
            if (onProgress) onProgress({step, index, name, done, total});
        };
        const bool isCabinet = name.endsWith(".cab", Qt::CaseInsensitive);
        const QString file = isCabinet ? work.filePath(name) : fresh.filePath(name);
        tell(DownloadProgress::Loading);
        fetchChecked(downloads[index], file,
                     [&](qint64 done, qint64 total) { tell(DownloadProgress::Loading, done, total); });
        const qint64 size = QFileInfo(file).size();
        tell(DownloadProgress::Loaded, size, size);
        if (!isCabinet) continue;
        tell(DownloadProgress::Unpacking, size, size);
        if (!TCABFile{.CABFile = file, .TargetPath = fresh.path()}.ExtractAll())
            giveUp(name, "압축을 풀 수 없습니다.");
    }
    const QString program = QFileInfo(QCoreApplication::applicationFilePath()).fileName();
    for (const QString& name : {program, program + ".uTMP"})
        if (fresh.exists(name)) requireRunning(fresh.filePath(name));
    moveInto(folder, fresh, work.filePath("earlier"));
}

void requireTrusted(const QString& address, const QByteArray& content)
{
    compareChecksums(fileNameOf(address), expectedChecksum({address}),
                     QCryptographicHash::hash(content, QCryptographicHash::Sha256));
}

void EnsureCertificateFile()
{
    const QDir folder(programFolder());
    if (!folder.exists("Cert") || folder.exists("Cert/Cert.der")) return;
    const FileServer server = programFiles();
    DownloadUrlToFile(server.address("cert.der"), folder.filePath("Cert/Cert.der"));
    if (folder.exists("Filter") && !folder.exists("Filter/xc_filter.txt"))
        DownloadUrlToFile(server.address("xc_filter.txt"), folder.filePath("Filter/xc_filter.txt"));
}

QString EnsureVirtualAccountDll()
{
    const QString library = programFolder() + "/xcon30.dll";
    try {
        if (!QFile::exists(library)) InstallDownloads({{"vornaerpdll.cab"}}, programFolder());
    } catch (const net::Error& error) {
        qWarning("library of virtual accounts: %s", error.what());
    }
    return QFile::exists(library) ? library : QString();
}
