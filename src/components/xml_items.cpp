#include "components/xml_items.h"

#include "platform/folders.h"

#include <QFile>
#include <QRegularExpression>
#include <QSaveFile>
#include <QScopedValueRollback>

void TXMLItem::changed()
{
    if (parser_ && !parser_->isQuiet_) emit parser_->XMLItemChanged(this);
}

void TXMLItem::setName(const QString& name)
{
    name_ = name;
    changed();
}

void TXMLItem::setText(const QString& text)
{
    text_ = text;
    changed();
}

void TXMLItem::setParams(const QStringList& params)
{
    params_ = params;
    changed();
}

void TXMLItem::setParent(TXMLItem* parent)
{
    auto& siblings = parent_->items_;
    const auto place = siblings.begin() + parent_->IndexOf(this);
    std::unique_ptr<TXMLItem> self = std::move(*place);
    siblings.erase(place);
    parent_->changed();
    parent_ = parent;
    parent->items_.push_back(std::move(self));
    parent->changed();
}

TXMLItem* TXMLItem::New()
{
    items_.push_back(std::make_unique<TXMLItem>(parser_, this));
    changed();
    return items_.back().get();
}

void TXMLItem::Delete(int index)
{
    items_.erase(items_.begin() + index);
    changed();
}

void TXMLItem::Move(TXMLItem* item, int index)
{
    const int from = IndexOf(item);
    std::unique_ptr<TXMLItem> moved = std::move(items_[from]);
    items_.erase(items_.begin() + from);
    items_.insert(items_.begin() + index, std::move(moved));
    changed();
}

int TXMLItem::IndexOf(const TXMLItem* item) const
{
    for (int i = 0; i < Count(); ++i)
        if (items_[i].get() == item) return i;
    return -1;
}

int TXMLItem::IndexOfName(const QString& name, int from) const
{
    for (int i = from; i < Count(); ++i)
        if (items_[i]->name_.compare(name, Qt::CaseInsensitive) == 0) return i;
    return -1;
}

TXMLItem* TXMLItem::find(const QString& name) const
{
    const int index = IndexOfName(name);
    return index < 0 ? nullptr : items_[index].get();
}

void TXMLItem::Clear()
{
    items_.clear();
    name_.clear();
    text_.clear();
    params_.clear();
}

namespace {

QString decoded(QString text)
{
    return text.replace("&lt;", "<").replace("&gt;", ">").replace("&quot;", "\"").replace("&amp;", "&");
}

QString encoded(QString text)
{
    return text.replace("&", "&amp;")
        .replace("<", "&lt;")
        .replace(">", "&gt;")
        .replace("\"", "&quot;")
        .replace("\r\n", "<br/>");
}

// The next tag or text, without line breaks and repeated blanks; empty at the end.
QString nextToken(const QString& document, qsizetype& at)
{
    while (at < document.size() && document[at] <= ' ')
        ++at;
    if (at >= document.size()) return {};
    const bool isTag = document[at] == '<';
    qsizetype end = document.indexOf(isTag ? '>' : '<', at);
    end = end < 0 ? document.size() : end + isTag;
    QString token = document.mid(at, end - at);
    at = end;
    while (!isTag && token.back() <= ' ')
        token.chop(1);
    static const QRegularExpression blanks("  +");
    return token.remove("\r\n").remove("\n\r").replace(blanks, " ");
}

QString nameOf(const QString& tag)
{
    for (const QChar end : {' ', '/'})
        if (const qsizetype at = tag.indexOf(end); at > 0) return tag.mid(1, at - 1);
    return tag.mid(1, tag.size() - 2);
}

QStringList paramsOf(const QString& tag)
{
    const qsizetype start = tag.indexOf(' ');
    if (start < 0) return {};
    const QString inside = tag.mid(start + 1, tag.size() - start - (tag.endsWith("/>") ? 3 : 2));
    QStringList params{{}};
    bool isQuoted = false;
    for (const QChar c : inside) {
        if (c == '"') isQuoted = !isQuoted;
        if (c == ' ' && !isQuoted)
            params += QString();
        else
            params.last() += c;
    }
    params.removeAll({});
    for (QString& param : params) {
        QString value = param.section('=', 1);
        if (value.size() > 2 && value.startsWith('"')) value.remove(0, 1);
        if (value.size() > 1 && value.endsWith('"') && value != "\"\"") value.chop(1);
        param = param.section('=', 0, 0) + '=' + decoded(value);
    }
    return params;
}

void write(QString& out, const TXMLItem& item, int indent, bool hasLines)
{
    const QString start(indent, ' '), end = hasLines ? "\r\n" : "";
    const int deeper = hasLines ? indent + 2 : indent;
    out += start + '<' + item.Name();
    for (const QString& param : item.Params())
        out += ' ' + param.section('=', 0, 0) + "=\"" + encoded(param.section('=', 1)) + '"';
    const bool isBlank = item.Text().trimmed().isEmpty();
    if (isBlank && item.Count() == 0) {
        out += "/>" + end;
        return;
    }
    out += '>' + end;
    if (!isBlank) out += QString(deeper, ' ') + encoded(item.Text()) + end;
    for (int i = 0; i < item.Count(); ++i)
        write(out, *item[i], deeper, hasLines);
    out += start + "</" + item.Name() + '>' + end;
}

} // namespace

void TECXMLParser::Clear()
{
    bool allow = true;
    emit BeforeClear(allow);
    if (!allow) return;
    root_.Clear();
    emit OnCleared();
}

void TECXMLParser::read(const QString& document)
{
    root_.Clear();
    TXMLItem* item = &root_;
    qsizetype at = 0;
    const auto begin = [&](const QString& tag) {
        if (item != &root_ || !item->Name().isEmpty()) item = item->New();
        item->setName(nameOf(tag));
        item->setParams(paramsOf(tag));
    };
    for (QString token = nextToken(document, at); !token.isEmpty(); token = nextToken(document, at)) {
        if (token.startsWith("<?xml", Qt::CaseInsensitive)) {
            if (!token.contains("xml-stylesheet", Qt::CaseInsensitive)) continue;
            const qsizetype start = token.indexOf("href=\"", 0, Qt::CaseInsensitive);
            if (start >= 0) StyleSheet = token.mid(start + 6).section('"', 0, 0);
        } else if (token.startsWith("<!--")) {
            continue;
        } else if (token.startsWith("</")) {
            if (item->Parent()) item = item->Parent();
        } else if (token.startsWith('<')) {
            TXMLItem* const parent = item;
            begin(token);
            if (token.endsWith("/>")) item = parent;
        } else {
            const QString text = decoded(token);
            item->setText(item->Text().trimmed().isEmpty() ? text : item->Text() + "\r\n" + text);
        }
    }
}

void TECXMLParser::LoadFromStream(QIODevice& stream)
{
    bool allow = true;
    emit BeforeLoad(allow);
    if (!allow) return;
    {
        const QScopedValueRollback quiet(isQuiet_, true);
        read(QString::fromUtf8(stream.readAll()));
    }
    emit OnLoaded();
}

bool TECXMLParser::LoadFromFile(const QString& fileName)
{
    QFile file(fileName);
    if (!file.open(QFile::ReadOnly)) return false;
    LoadFromStream(file);
    return true;
}

void TECXMLParser::SaveToStream(QIODevice& stream, bool omitStyleSheet)
{
    bool allow = true;
    emit BeforeSave(allow);
    if (!allow) return;
    QString out = "<?xml version=\"1.0\" encoding=\"UTF-8\" ?>\r\n";
    if (!omitStyleSheet && !StyleSheet.trimmed().isEmpty())
        out += "<?xml-stylesheet type=\"text/xsl\" href=\"" + StyleSheet + "\"?>\r\n";
    write(out, root_, 2, CrLfInAsString);
    stream.write(out.toUtf8());
    emit OnSaved();
}

bool TECXMLParser::SaveToFile(const QString& fileName)
{
    QSaveFile file(fileName);
    if (!file.open(QFile::WriteOnly)) return false;
    SaveToStream(file, fileName.endsWith(".xsl", Qt::CaseInsensitive));
    return putInPlace(file);
}
