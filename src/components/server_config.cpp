#include "components/server_config.h"

#include "components/xml_items.h"
#include "platform/net/http.h"

#include <QBuffer>
#include <QHash>

namespace {

// Copies the values of an element; false when it is missing or its port is no number.
bool copy(const TXMLItem* item, const QHash<QString, QString*>& texts, int& port)
{
    if (!item) return false;
    for (int i = 0; i < item->Count(); ++i) {
        const QString name = (*item)[i]->Name().toUpper(), value = (*item)[i]->Text();
        if (QString* text = texts.value(name)) *text = value;
        bool isNumber = true;
        if (name == "PORT") port = value.toInt(&isNumber);
        if (!isNumber) return false;
    }
    return true;
}

bool copy(const TXMLItem* item, TRkServerConfig::Directory& to)
{
    return copy(item, {{"DBNAME", &to.DB}, {"VERSION", &to.Ver}, {"SID", &to.Sid}, {"IP", &to.IP}}, to.Port);
}

bool copy(const TXMLItem* item, TRkServerConfig::FileServer& to)
{
    return copy(item, {{"IP", &to.IP}, {"DIR", &to.Dir}}, to.Port);
}

} // namespace

void TRkServerConfig::clear()
{
    NameServer1 = NameServer2 = Directory{.Port = 0};
    DarevOdu = VornaPos = FileServer{.Port = 0};
}

int TRkServerConfig::Execute(const QString& address)
{
    clear();
    int code = -1;
    if (!address.isEmpty()) {
        try {
            code = read(net::get(address)) ? 0 : -1;
        } catch (const net::Error& error) {
            qWarning("server configuration: %s", error.what());
            code = -2;
        }
    }
    emit OnDone(code);
    return code;
}

bool TRkServerConfig::read(const QByteArray& document)
{
    clear();
    QBuffer buffer;
    buffer.setData(document);
    buffer.open(QBuffer::ReadOnly);
    TECXMLParser reader;
    reader.LoadFromStream(buffer);
    const TXMLItem& root = *reader.RootItem();
    if (root.Name() != "HOST") return false;
    const TXMLItem* names = root.find("NAMESERVER");
    if (!names) return false;
    for (int i = 0; i < names->Count(); ++i) {
        Directory other;
        if (!copy(root.find((*names)[i]->Text()), i == 0 ? NameServer1 : i == 1 ? NameServer2 : other))
            return false;
    }
    return copy(root.find("DAREVODU"), DarevOdu) && copy(root.find("VORNAPOS"), VornaPos);
}
