#pragma once
#include "platform/net/error.h"

#include <functional>
#include <QList>
#include <QString>

// Where attachments, pictures and programs lie: written and read by FTP, shown over HTTP.
// A name is the one that the database stores, such as "Adv\a.jpg"; its backslashes travel as slashes.
struct FileServer {
    QString host;
    int port = 21;
    QString user, password;
    QString folder;
    QString webAddress;   // under which the folder is found: "http://files.example.com:8012"
    bool isLocal = false; // no server: the folder is on this computer

    // Both show the transfer window, which also tells what went wrong. Folders on the server are made.
    bool store(const QString& localFile, const QString& name) const;
    bool fetch(const QString& name, const QString& localFile) const;
    // Without a window or a message. True when the file isn't there any more.
    bool remove(const QString& name) const;

    QString address(const QString& name) const;
};

// The two servers of the installation. A program that runs on a database of its own keeps the files too.
FileServer programFiles();
FileServer tillFiles();
FileServer ownFiles(); // the `programFiles` of such a program

inline bool FtpUpload(const QString& localFile, const QString& name)
{
    return programFiles().store(localFile, name);
}
inline bool FtpDownload(const QString& localFile, const QString& name)
{
    return programFiles().fetch(name, localFile);
}

// The end of a file's name, short enough for a longer one to be made of it: disks and servers take 255 bytes.
inline QString endOfName(const QString& name)
{
    return name.right(70);
}
// Where a file that others have named is offered to be saved: nothing is run or loaded from there.
QString PathForDownload(const QString& name);

// The file on this computer that the `address` of a local server names; empty for every other address.
QString LocalFileAt(const QString& address);
// Without a message. After a failure an earlier file is still there, and no new one.
bool DownloadUrlToFile(const QString& address, const QString& localFile);

// A file that will be run or loaded. It is taken only with the right checksum, which comes from the caller or
// else from directory.erp_file_checksum; without any it has to come over HTTPS.
struct Download {
    QString source;                   // a web address, or a name among the `programFiles`
    QString sha256 = {};              // hexadecimal
    QString user = {}, password = {}; // for a web server that wants a login
};

struct DownloadProgress {
    enum Step { Loading, Loaded, Unpacking };
    Step step;
    int index; // among the downloads
    QString fileName;
    qint64 done = 0, total = 0; // bytes of this file; the total is 0 while it is unknown
};

// Fetches and checks all files, unpacks the cabinets, drops the ending ".uTMP", starts a new version of this
// program for its version, and only then puts everything into the folder. Throws net::Error with the reason;
// the folder holds what it held before then.
void InstallDownloads(const QList<Download>& downloads, const QString& folder,
                      const std::function<void(const DownloadProgress&)>& onProgress = {});
// Throws net::Error unless what came from that address can be trusted by the same rule: for a list of
// downloads, which vouches for them with its checksums.
void requireTrusted(const QString& address, const QByteArray& content);

// Certificate and filter for tax invoices, where their folders exist but they don't. Tells nothing.
void EnsureCertificateFile();
// Installs the library of the virtual-account service when it is missing. Its path, or "" when that failed.
QString EnsureVirtualAccountDll();
