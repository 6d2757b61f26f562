#include "platform/net/ftp.h"

#include <algorithm>
#include <curl/curl.h>
#include <QIODevice>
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
    Connection(const FtpServer& server, std::function<void()> idle) : server(server), idle(std::move(idle))
    {
        static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
        if (ready != CURLE_OK || !request || !runner) throw Error("the FTP client does not start");
    }
    ~Connection()
    {
        end();
        curl_easy_cleanup(request);
        curl_multi_cleanup(runner);
        curl_slist_free_all(commands);
    }

    // Sets up the next request: the commands, then the transfer of the file at `path`, if any.
    void prepare(const QString& path, const QStringList& first = {});
    void perform(const QStringList& first);
    // Until its end, or until `enough` says so.
    void run(const std::function<bool()>& enough = {});
    void live(); // lets the caller do what it likes, also stop
    void end();
    void takeReply(const QByteArray& line);
    void rename(const QString& from, const QString& to);

    const FtpServer server;
    const std::function<void()> idle;
    CURL* const request = curl_easy_init();
    CURLM* const runner = curl_multi_init(); // keeps the connection from one request to the next
    curl_slist* commands = nullptr;
    bool running = false, stopped = false;
    CURLcode result = CURLE_OK;
    char error[CURL_ERROR_SIZE] = {};
    int reply = 0; // the server's last one
    QByteArray replyText, received;
};

void Ftp::Connection::prepare(const QString& path, const QStringList& first)
{
    end();
    received.clear();
    reply = 0;
    error[0] = 0;
    curl_slist_free_all(std::exchange(commands, nullptr));
    for (const QString& command : first)
        commands = curl_slist_append(commands, checked(command).toUtf8());

    QUrl address;
    address.setScheme("ftp");
    address.setHost(server.host);
    address.setPort(server.port);
    const QByteArray url = address.toEncoded() + '/' + QUrl::toPercentEncoding(checked(path), "/");

    curl_easy_reset(request);
    curl_easy_setopt(request, CURLOPT_URL, url.constData());
    curl_easy_setopt(request, CURLOPT_PROTOCOLS_STR, "ftp");
    curl_easy_setopt(request, CURLOPT_PATH_AS_IS, 1L);
    curl_easy_setopt(request, CURLOPT_FTP_FILEMETHOD, long(CURLFTPMETHOD_NOCWD));
    curl_easy_setopt(request, CURLOPT_USERNAME, server.user.toUtf8().constData());
    curl_easy_setopt(request, CURLOPT_PASSWORD, server.password.toUtf8().constData());
    if (!server.passive) curl_easy_setopt(request, CURLOPT_FTPPORT, "-");
    curl_easy_setopt(request, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(request, CURLOPT_CONNECTTIMEOUT_MS, long(server.connectTimeout));
    curl_easy_setopt(request, CURLOPT_SERVER_RESPONSE_TIMEOUT, 30L);
    curl_easy_setopt(request, CURLOPT_LOW_SPEED_LIMIT, 1L);
    curl_easy_setopt(request, CURLOPT_LOW_SPEED_TIME, 30L);
    curl_easy_setopt(request, CURLOPT_ERRORBUFFER, error);
    curl_easy_setopt(request, CURLOPT_QUOTE, commands);
    curl_easy_setopt(request, CURLOPT_NOBODY, path.isEmpty() ? 1L : 0L);

    using Take = size_t (*)(char*, size_t, size_t, Connection*);
    curl_easy_setopt(request, CURLOPT_HEADERDATA, this);
    curl_easy_setopt(request, CURLOPT_HEADERFUNCTION,
                     Take([](char* data, size_t size, size_t count, Connection* self) {
                         self->takeReply(QByteArray(data, qsizetype(size * count)));
                         return size * count;
                     }));
    curl_easy_setopt(request, CURLOPT_WRITEDATA, this);
    curl_easy_setopt(request, CURLOPT_WRITEFUNCTION,
                     Take([](char* data, size_t size, size_t count, Connection* self) {
                         if (!self->received.isEmpty()) return size_t(CURL_WRITEFUNC_PAUSE);
                         self->received.append(data, qsizetype(size * count));
                         return size * count;
                     }));
}

void Ftp::Connection::takeReply(const QByteArray& line)
{
    // "230-" is followed by further lines.
    if (line.size() < 4 || line[3] != ' ' || line.left(3).toInt() == 0) return;
    reply = line.left(3).toInt();
    replyText = line.trimmed();
}

void Ftp::Connection::run(const std::function<bool()>& enough)
{
    if (!running) {
        curl_multi_add_handle(runner, request);
        running = true;
    }
    while (!enough || !enough()) {
        int active = 0, messages = 0;
        curl_multi_poll(runner, nullptr, 0, 10, nullptr);
        curl_multi_perform(runner, &active);
        if (active == 0) {
            const CURLMsg* message = curl_multi_info_read(runner, &messages);
            result = message ? message->data.result : CURLE_FAILED_INIT;
            end();
            if (result == CURLE_OK) return;
            if (reply >= 400) throw Error(replyText.toStdString());
            throw Error(*error ? error : curl_easy_strerror(result));
        }
        live();
    }
}

void Ftp::Connection::live()
{
    idle();
    if (!std::exchange(stopped, false)) return;
    end();
    throw FtpStopped("stopped");
}

void Ftp::Connection::perform(const QStringList& first)
{
    prepare({}, first);
    run();
}

void Ftp::Connection::end()
{
    if (std::exchange(running, false)) curl_multi_remove_handle(runner, request);
}

void Ftp::Connection::rename(const QString& from, const QString& to)
{
    const QStringList commands{"RNFR " + from, "RNTO " + to};
    try {
        perform(commands);
    } catch (const FtpStopped&) {
        throw;
    } catch (const Error&) {
        // Some servers never rename over an existing file.
        perform(QStringList{"*DELE " + to} + commands);
    }
}

Ftp::Ftp(const FtpServer& server, std::function<void()> idle)
    : connection_(std::make_unique<Connection>(server, std::move(idle)))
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

std::optional<qint64> Ftp::size(const QString& path)
{
    connection_->prepare(path);
    curl_easy_setopt(connection_->request, CURLOPT_NOBODY, 1L);
    try {
        connection_->run();
    } catch (const FtpStopped&) {
        throw;
    } catch (const Error&) {
        if (connection_->result == CURLE_REMOTE_FILE_NOT_FOUND) return {};
        throw;
    }
    curl_off_t size = -1;
    curl_easy_getinfo(connection_->request, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &size);
    return size;
}

void Ftp::openFile(const QString& path)
{
    connection_->prepare(path);
    connection_->run([this] { return connection_->reply == 125 || connection_->reply == 150; });
}

QByteArray Ftp::read()
{
    // While a piece waits to be read, the request pauses.
    if (connection_->running && connection_->received.isEmpty()) {
        connection_->live();
        curl_easy_pause(connection_->request, CURLPAUSE_CONT);
        connection_->run([this] { return !connection_->received.isEmpty(); });
    }
    return std::exchange(connection_->received, {});
}

void Ftp::upload(QIODevice& file, const QString& path, bool asText)
{
    const QString partial = path + ".part";
    try {
        connection_->prepare(partial);
        CURL* request = connection_->request;
        using Give = size_t (*)(char*, size_t, size_t, QIODevice*);
        curl_easy_setopt(request, CURLOPT_UPLOAD, 1L);
        curl_easy_setopt(request, CURLOPT_READDATA, &file);
        curl_easy_setopt(request, CURLOPT_READFUNCTION,
                         Give([](char* data, size_t size, size_t count, QIODevice* file) {
                             const qint64 read = file->read(data, qint64(size * count));
                             return read < 0 ? size_t(CURL_READFUNC_ABORT) : size_t(read);
                         }));
        if (asText)
            curl_easy_setopt(request, CURLOPT_TRANSFERTEXT, 1L);
        else
            curl_easy_setopt(request, CURLOPT_INFILESIZE_LARGE, curl_off_t(file.size()));
        connection_->run();
        connection_->rename(partial, path);
    } catch (const Error&) {
        const std::exception_ptr error = std::current_exception();
        try {
            connection_->perform({"*DELE " + partial});
        } catch (const Error&) {
        }
        std::rethrow_exception(error);
    }
}

} // namespace net
