#include "ordering/links/bank_exchange.h"

#include "common/dm.h"
#include "common/files.h"
#include "common/switches.h"
#include "platform/folders.h"
#include "platform/text/korean.h"

#include <QCryptographicHash>
#include <QDir>
#include <QLibrary>
#include <QSaveFile>

namespace ordering::links {

namespace {

// Ends a request.
struct Stop : std::runtime_error {
    using runtime_error::runtime_error;
};

// -- Telegrams: fields stand at the left of their places, in blanks

struct Place {
    int offset, width;
};
constexpr int telegramSize = 135, recordSize = 120;
constexpr Place kindAt{0, 1}, memberAt{1, 8};
constexpr struct {
    Place password{9, 8}, user{17, 8}, userPassword{25, 8}, code{33, 4}, result{37, 1}, message{42, 30};
} login;
constexpr struct {
    Place code{9, 7}, result{16, 1}, reason{17, 4}, message{21, 30}, store{80, 20}, bank{100, 2},
        holder{102, vaHolderBytes}, tail{122, 13};
} asking;
constexpr struct {
    Place code{9, 4}, hasAccount{16, 1}, bank{36, 2}, holder{38, vaHolderBytes}, account{58, 15};
} record;
constexpr Place endCodeAt{9, 4};

QByteArray filled(const QList<std::pair<Place, QString>>& fields,
                  QByteArray telegram = QByteArray(telegramSize, ' '))
{
    for (const auto& [place, text] : fields) {
        const QByteArray bytes = korean::encoded(text);
        if (bytes.size() > place.width)
            throw Stop("a value is too long for offset " + std::to_string(place.offset));
        telegram.replace(place.offset, bytes.size(), bytes);
    }
    return telegram;
}

QString textAt(const QByteArray& telegram, Place place)
{
    if (telegram.size() < place.offset + place.width) throw Stop("a telegram is too short");
    return korean::decoded(telegram.sliced(place.offset, place.width).replace('\0', ' ')).trimmed();
}

// Demonstrations use the service's test system.
QString serviceSetting(bool isLive, const QByteArray& name, const QString& standard = {})
{
    return GetInstallationSetting((isLive ? "VA_LIVE_" : "VA_TEST_") + name, standard);
}

QString writeConfiguration()
{
    QSaveFile file(programFolder() + "/xc_conf.txt");
    const QString text =
        "[config]\r\nModule Directory=" + QDir::toNativeSeparators(programFolder() + '/') +
        "\r\nServer Certificate File=cert.der\r\nPolicy File=xc_filter.txt\r\nCert Mode=1\r\n";
    if (!file.open(QFile::WriteOnly) || file.write(text.toLocal8Bit()) < 0 || !putInPlace(file))
        throw Stop("xc_conf.txt can't be written");
    return QDir::toNativeSeparators(file.fileName());
}

// -- The connection, through the service's library

class Line {
  public:
    Line(const QString& library, const QString& member) : library_(library), member_(member) {}
    ~Line()
    {
        if (handle_ >= 0) {
            try {
                send(filled({{kindAt, "E"}, {memberAt, member_}, {endCodeAt, "1000"}}));
            } catch (const Stop&) { // the line may be dead
            }
            if (const auto close = reinterpret_cast<int (*)(int)>(library_.resolve("XC_CLOSESOCK")))
                close(handle_);
        }
        library_.unload();
    }

    void open(const QString& host, int port)
    {
        if (!library_.load()) throw Stop(library_.errorString().toStdString());
        const QByteArray configuration = QFile::encodeName(writeConfiguration());
        call("XC_CLNTSOCK_INIT");
        handle_ = call("XC_CONNECT", host.toLatin1().constData(), port, 10);
        call("XC_INIT", 0, configuration.constData(), 1);
        SendVaMessage(encode({}, 10), 3);
        const QByteArray key = ReceiveVaMessage();
        call("XC_DECODE", 0, static_cast<char*>(nullptr), static_cast<int*>(nullptr), key.constData(),
             int(key.size()), 0, 0);
    }

    void send(const QByteArray& telegram) { SendVaMessage(encode(telegram, 20), 4); }

    QByteArray receive()
    {
        const QByteArray body = ReceiveVaMessage();
        QByteArray plain(bufferSize, 0);
        int length = 0;
        call("XC_DECODE", 0, plain.data(), &length, body.constData(), int(body.size()), 0, 0);
        return plain.left(std::max(length, 0));
    }

  private:
    static constexpr int bufferSize = 1025;

    template<class... Arguments>
    int call(const char* name, Arguments... arguments)
    {
        const auto function = reinterpret_cast<int (*)(Arguments...)>(library_.resolve(name));
        const int result = function ? function(arguments...) : -1;
        if (result < 0) throw Stop(name + std::string(function ? " has failed" : " is missing"));
        return result;
    }

    QByteArray encode(const QByteArray& plain, int kind)
    {
        QByteArray body(bufferSize, 0);
        int length = 0;
        call("XC_ENCODE", 0, body.data(), &length, plain.isEmpty() ? nullptr : plain.constData(),
             int(plain.size()), 0, 0, kind);
        return body.left(std::max(length, 0));
    }

    void SendVaMessage(const QByteArray& body, char type)
    {
        const char header[] = {type, char(body.size() / 256), char(body.size() % 256)};
        call("XC_SEND", handle_, &header[0], 3);
        call("XC_SEND", handle_, body.constData(), int(body.size()));
    }

    QByteArray ReceiveVaMessage()
    {
        const QByteArray header = read(3);
        const int length = uchar(header[1]) * 256 + uchar(header[2]);
        if (length > bufferSize) throw Stop("a message is too long");
        return read(length);
    }

    // Bytes arrive in pieces.
    QByteArray read(int count)
    {
        QByteArray bytes(count, 0);
        for (int done = 0; done < count;) {
            const int got = call("XC_RECV", handle_, bytes.data() + done, count - done);
            if (got == 0) throw Stop("the service has hung up");
            done += got;
        }
        return bytes;
    }

    QLibrary library_;
    const QString member_;
    int handle_ = -1;
};

void readAccount(Line& line, bool acknowledges, VaReply& reply)
{
    if (textAt(line.receive(), record.hasAccount) != "1") return;
    const QByteArray found = line.receive();
    reply.account = textAt(found, record.account);
    reply.bank = textAt(found, record.bank);
    reply.holder = textAt(found, record.holder);
    const QByteArray last = line.receive();
    if (acknowledges) line.send(filled({{record.code, "1000"}}, last.leftJustified(recordSize, ' ', true)));
}

void exchange(const QString& library, const VirtualBankAccount& member, const VaRequest& request,
              VaReply& reply)
{
    const bool isLive = IsLiveNameServer(),
               namesBank = request.kind == VaRequest::memReg || request.kind == VaRequest::memDel;
    const QByteArray greeting = filled({{kindAt, "S"},
                                        {memberAt, member.id},
                                        {login.password, member.password},
                                        {login.user, serviceSetting(isLive, "USER")},
                                        {login.userPassword, serviceSetting(isLive, "PASSWORD")},
                                        {login.code, "1000"}});
    const QByteArray question = filled({{kindAt, "R"},
                                        {memberAt, member.id},
                                        {asking.code, QString("1000%1").arg(request.kind * 100)},
                                        {asking.store, request.store},
                                        {asking.bank, namesBank ? request.bank : QString()},
                                        {asking.holder, request.holder},
                                        {asking.tail, "N0"}});
    Line line(library, member.id);
    line.open(serviceSetting(isLive, "HOST"),
              serviceSetting(isLive, "PORT", isLive ? "26000" : "16000").toInt());
    line.send(greeting);
    if (const QByteArray answer = line.receive(); textAt(answer, login.result) != "Y") {
        reply.message = "오류메시지:" + textAt(answer, login.message);
        return;
    }

    reply.outcome = VaReply::BrokenOff;
    line.send(question);
    if (const QByteArray answer = line.receive(); textAt(answer, asking.result) != "Y") {
        reply.outcome = VaReply::Refused;
        if (request.kind == VaRequest::memSrh || (request.kind == VaRequest::memReg && IsMaintenanceMode()))
            reply.message = textAt(answer, asking.reason) + ',' + textAt(answer, asking.message);
        return;
    }
    if (request.kind == VaRequest::memReg || request.kind == VaRequest::memSrh)
        readAccount(line, request.kind == VaRequest::memReg, reply);
    reply.outcome = VaReply::Accepted;
}

} // namespace

// Whatever lies under its name has to be what the maker published.
QString FindVaLibrary()
{
    QFile file(EnsureVirtualAccountDll());
    if (file.fileName().isEmpty() || !file.open(QFile::ReadOnly)) return {};
    const QString sum = QCryptographicHash::hash(file.readAll(), QCryptographicHash::Sha256).toHex();
    if (!readRows("select from directory.erp_file_checksum "
                  "where lower(file_name) = 'xcon30.dll' and lower(sha256) = :sum",
                  {{"sum", sum}})
             .isEmpty())
        return file.fileName();
    qWarning("xcon30.dll hasn't its checksum in directory.erp_file_checksum");
    return {};
}

VaReply RunVaRequest(const QString& library, const VirtualBankAccount& member, const VaRequest& request)
{
    VaReply reply;
    try {
        if (!library.isEmpty()) exchange(library, member, request, reply);
    } catch (const Stop& stop) {
        qWarning("virtual accounts: %s", stop.what());
    }
    return reply;
}

} // namespace ordering::links
