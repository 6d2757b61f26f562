#include "platform/net/ftp.h"

#include "platform/net/transfer.h"

#include <algorithm>
#include <QIODevice>
#include <QScopeGuard>
#include <QStringList>
#include <QUrl>

namespace net {

namespace {

// A line break in a name would begin a command of its own.
QString checked(const QString& path)
{
    if (std::any_of(path.begin(), path.end(), [](QChar c) { return c.unicode() < ' '; }))
        throw Error("a file name can't hold control characters");
    return path;
}

} // namespace

struct Ftp::Connection {
    // Sets up the next request: the commands, then the transfer of the file at `path`, if any.
    void prepare(const QString& path, const QStringList& first = {});
    void perform(const QStringList& first);
    // Until its end, or until `enough` says so.
    void run(const std::function<bool()>& enough = {});
    void live(); // lets the caller do what it likes, also stop
    void store(QIODevice& file, const QString& path, bool asText);

    const FtpServer server;
    const std::function<void()> idle;
    std::unique_ptr<TextList> commands;
    Transfer transfer;
    bool running = false, stopped = false;
    QByteArray received;
};

void Ftp::Connection::prepare(const QString& path, const QStringList& first)
{
    transfer.reset();
    running = false;
    received.clear();
    commands = std::make_unique<TextList>();
    for (const QString& command : first)
        commands->append(checked(command).toUtf8());

    QUrl address;
    address.setScheme("ftp");
    address.setHost(server.host);
    address.setPort(server.port);
    transfer.set(CURLOPT_URL, address.toEncoded() + '/' + QUrl::toPercentEncoding(checked(path), "/"));
    transfer.set(CURLOPT_PROTOCOLS_STR, "ftp");
    transfer.set(CURLOPT_PATH_AS_IS, 1);
    transfer.set(CURLOPT_FTP_FILEMETHOD, CURLFTPMETHOD_NOCWD);
    transfer.set(CURLOPT_USERNAME, server.user.toUtf8());
    transfer.set(CURLOPT_PASSWORD, server.password.toUtf8());
    if (!server.passive) transfer.set(CURLOPT_FTPPORT, "-");
    transfer.converse();
    transfer.set(CURLOPT_SERVER_RESPONSE_TIMEOUT, 30);
    transfer.set(CURLOPT_LOW_SPEED_LIMIT, 1);
    transfer.set(CURLOPT_LOW_SPEED_TIME, 30);
    transfer.set(CURLOPT_QUOTE, commands->first);
    transfer.set(CURLOPT_NOBODY, path.isEmpty());

    transfer.set(CURLOPT_WRITEDATA, this);
    transfer.set(
        CURLOPT_WRITEFUNCTION, +[](char* data, size_t size, size_t count, Connection* self) {
            if (!self->received.isEmpty()) return size_t(CURL_WRITEFUNC_PAUSE);
            self->received.append(data, qsizetype(size * count));
            return size * count;
        });
}

void Ftp::Connection::run(const std::function<bool()>& enough)
{
    running = true;
    while (!enough || !enough()) {
        if (transfer.advance(10)) {
            running = false;
            if (!transfer.failure()) return;
            throw Error(transfer.failure());
        }
        live();
    }
}

void Ftp::Connection::live()
{
    idle();
    if (!std::exchange(stopped, false)) return;
    transfer.reset();
    running = false;
    throw FtpStopped("stopped");
}

void Ftp::Connection::perform(const QStringList& first)
{
    prepare({}, first);
    run();
}

void Ftp::Connection::store(QIODevice& file, const QString& path, bool asText)
{
    file.seek(0);
    prepare(path);
    transfer.set(CURLOPT_UPLOAD, 1);
    transfer.set(CURLOPT_READDATA, &file);
    transfer.set(
        CURLOPT_READFUNCTION, +[](char* data, size_t size, size_t count, QIODevice* file) {
            const qint64 read = file->read(data, qint64(size * count));
            return read < 0 ? size_t(CURL_READFUNC_ABORT) : size_t(read);
        });
    if (asText)
        transfer.set(CURLOPT_TRANSFERTEXT, 1);
    else
        transfer.set(CURLOPT_INFILESIZE_LARGE, file.size());
    run();
}

Ftp::Ftp(const FtpServer& server, std::function<void()> idle)
    : connection_(new Connection{server, std::move(idle)})
{
}

Ftp::~Ftp() = default;

void Ftp::stop()
{
    connection_->stopped = true;
}

void Ftp::connect()
{
    // Servers on Windows take names in their own code page until they are asked; "*" ignores a refusal.
    connection_->perform({"*OPTS UTF8 ON"});
}

void Ftp::changeFolder(const QString& path)
{
    connection_->perform({"CWD " + path});
}

void Ftp::makeFoldersOf(const QString& path)
{
    QStringList commands;
    for (qsizetype end = path.indexOf('/', 1); end > 0; end = path.indexOf('/', end + 1))
        commands += "*MKD " + path.left(end);
    connection_->perform(commands);
}

void Ftp::remove(const QString& path)
{
    connection_->perform({"DELE " + path});
}

std::optional<qint64> Ftp::size(const QString& path)
{
    connection_->prepare(path);
    connection_->transfer.set(CURLOPT_NOBODY, 1);
    try {
        connection_->run();
    } catch (const FtpStopped&) {
        throw;
    } catch (const Error&) {
        if (connection_->transfer.reply() == 550) return {};
        throw;
    }
    return connection_->transfer.get(CURLINFO_CONTENT_LENGTH_DOWNLOAD_T);
}

void Ftp::openFile(const QString& path)
{
    connection_->prepare(path);
    connection_->run([this] {
        const int reply = connection_->transfer.reply();
        return reply == 125 || reply == 150;
    });
}

QByteArray Ftp::read()
{
    // While a piece waits to be read, the request pauses.
    if (connection_->running && connection_->received.isEmpty()) {
        connection_->live();
        connection_->transfer.resume();
        connection_->run([this] { return !connection_->received.isEmpty(); });
    }
    return std::exchange(connection_->received, {});
}

void Ftp::upload(QIODevice& file, const QString& path, bool asText)
{
    const QString partial = path + ".part";
    auto removePartial = qScopeGuard([&] {
        try {
            connection_->prepare({}, {"*DELE " + partial});
            connection_->transfer.set(CURLOPT_TIMEOUT, 10); // the user has waited already
            connection_->run();
        } catch (const Error&) {
        }
    });
    connection_->store(file, partial, asText);
    try {
        connection_->perform({"RNFR " + partial, "RNTO " + path});
        removePartial.dismiss();
    } catch (const FtpStopped&) {
        throw;
    } catch (const Error&) {
        // Some servers never rename, or not over an existing file.
        connection_->store(file, path, asText);
    }
}

} // namespace net
