#include "support/file_server.h"

#include "common/dm.h"

#include <csignal>
#include <fcntl.h>
#include <QApplication>
#include <QCryptographicHash>
#include <QPlainTextEdit>
#include <QProcess>
#include <QPushButton>
#include <QStandardPaths>
#include <QUrl>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

namespace test {

QByteArray cabinet(const QMap<QString, QByteArray>& files)
{
    const QTemporaryDir folder;
    for (const auto& [name, content] : files.asKeyValueRange())
        writeFile(folder.filePath("source/" + name), content);
    QProcess gcab;
    gcab.setWorkingDirectory(folder.filePath("source"));
    gcab.start("gcab", QStringList{"-c", "-z", folder.filePath("packed")} + files.keys());
    if (!gcab.waitForFinished(-1) || gcab.exitCode() != 0) throw std::runtime_error("gcab fails");
    return readFile(folder.filePath("packed"));
}

QString sha256(const QByteArray& content)
{
    return QString::fromLatin1(QCryptographicHash::hash(content, QCryptographicHash::Sha256).toHex());
}

static QString vsftpd()
{
    const QString program = QStandardPaths::findExecutable("vsftpd");
    return program.isEmpty() ? "/usr/sbin/vsftpd" : program;
}

FtpServer::FtpServer()
{
    if (!QFile::exists(vsftpd())) throw std::runtime_error("vsftpd is missing");
    QDir().mkpath(path({}));
    writeFile(folder_.filePath("passwords"), "secret\n");
    configure({});
    ftp_.emplace([this](QTcpSocket& socket) { serveFtp(socket); });
    web_.emplace([this](QTcpSocket& socket) { serveWeb(socket); });
}

FtpServer::~FtpServer()
{
    ftp_.reset();
    for (const int process : processes_) {
        kill(process, SIGKILL);
        waitpid(process, nullptr, 0);
    }
}

::FileServer FtpServer::access() const
{
    // The login isn't locked into its folder, so the folder goes by its whole path.
    return {.host = "127.0.0.1",
            .port = ftp_->port,
            .user = "anonymous",
            .password = "secret",
            .folder = folder_.filePath("files"),
            .webAddress = web_->address({})};
}

QString FtpServer::path(const QString& name) const
{
    return folder_.filePath("files/" + name);
}

void FtpServer::configure(const QString& furtherSettings)
{
    writeFile(folder_.filePath("settings"), QString(R"(listen=NO
run_as_launching_user=YES
seccomp_sandbox=NO
isolate=NO
isolate_network=NO
connect_from_port_20=NO
anonymous_enable=YES
anon_root=%1/files
secure_email_list_enable=YES
email_password_file=%1/passwords
delay_failed_login=0
write_enable=YES
anon_upload_enable=YES
anon_mkdir_write_enable=YES
anon_other_write_enable=YES
anon_world_readable_only=NO
ascii_upload_enable=YES
%2
)")
                                                .arg(folder_.path(), furtherSettings)
                                                .toUtf8());
}

// Each connection is handed to a server process of its own: the port stays ours from first to last.
void FtpServer::serveFtp(QTcpSocket& socket)
{
    if (isStopped_) return;
    const int connection = int(socket.socketDescriptor());
    fcntl(connection, F_SETFL, fcntl(connection, F_GETFL) & ~O_NONBLOCK);
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    for (const int standard : {STDIN_FILENO, STDOUT_FILENO, STDERR_FILENO})
        posix_spawn_file_actions_adddup2(&actions, connection, standard);
    posix_spawn_file_actions_addclosefrom_np(&actions, STDERR_FILENO + 1);
    QByteArray program = vsftpd().toUtf8(), settings = folder_.filePath("settings").toUtf8();
    char* const arguments[] = {program.data(), settings.data(), nullptr};
    pid_t process;
    if (posix_spawn(&process, program, &actions, nullptr, arguments, environ) == 0) processes_ += process;
    posix_spawn_file_actions_destroy(&actions);
}

void FtpServer::serveWeb(QTcpSocket& socket) const
{
    if (isStopped_) return;
    const QString wanted = QUrl::fromEncoded(readUntil(socket, "\r\n\r\n").split(' ').value(1)).path();
    QFile file(wanted.startsWith(folder_.path()) ? wanted : path(wanted));
    const QByteArray content = file.open(QFile::ReadOnly) ? file.readAll() : "";
    socket.write(QByteArray("HTTP/1.1 ") + (file.isOpen() ? "200 OK" : "404 Not Found") +
                 "\r\nConnection: close\r\nContent-Length: " + QByteArray::number(content.size()) +
                 "\r\n\r\n" + content);
    while (socket.bytesToWrite() && socket.waitForBytesWritten()) {
    }
}

FileServers::FileServers()
{
    TDM& dm = TDM::instance();
    const ::FileServer server = access();
    QDir().mkpath(programFile({}));
    dm.NameServerConfig.DarevOdu = {.IP = server.host, .Dir = server.folder + "/erp", .Port = server.port};
    dm.NameServerConfig.VornaPos = {.IP = server.host, .Dir = "pos", .Port = server.port};

    // Other test programs may be reading the settings that were in use.
    earlierSettings_ = std::exchange(dm.IniInfo.FilePath, settings_.path() + '/');
    QFile::copy(earlierSettings_ + dm.IniInfo.FileName, dm.IniInfo.FilePath + dm.IniInfo.FileName);
    for (const QString& prefix : {QString(), QString("POS_")}) {
        dm.IniInfo.WriteString("INSTALLATION", prefix + "FTP_USER", server.user);
        dm.IniInfo.WriteString("INSTALLATION", prefix + "FTP_PASSWORD", server.password);
    }
    dm.IniInfo.WriteString("INSTALLATION", "FILE_WEB_PORT", QString::number(QUrl(server.webAddress).port()));

    QObject::connect(&user_, &QTimer::timeout, [] {
        const QWidget* window = QApplication::activeModalWidget();
        if (window && window->objectName() == "TFrmJovFTPSRForm" &&
            window->findChild<QPlainTextEdit*>("Memo")->toPlainText().endsWith("전송 실패"))
            window->findChild<QPushButton*>("BtnCancel")->click();
    });
    user_.start(10);
}

FileServers::~FileServers()
{
    TDM& dm = TDM::instance();
    dm.NameServerConfig.DarevOdu = dm.NameServerConfig.VornaPos = {};
    dm.IniInfo.FilePath = earlierSettings_;
}

} // namespace test
