#include "platform/office/package.h"

#include "platform/office/workbook.h"

#include <algorithm>
#include <filesystem>
#include <QDir>
#include <QRegularExpression>
#include <QScopeGuard>
#include <QStringDecoder>
#include <QUuid>
#include <zip.h>

namespace office {

namespace {

constexpr qint64 maxToken = 1'000'000; // a tag or a text
constexpr int maxDepth = 100;
constexpr int maxAttributes = 200; // of a tag: the parser compares each with all others

class Part : public QIODevice {
  public:
    Part(zip* archive, const QString& name, qint64& left)
        : file_(zip_fopen(archive, name.toUtf8(), ZIP_FL_NOCASE), zip_fclose), left_(left)
    {
        if (!file_) failDamaged();
        open(ReadOnly | Unbuffered);
    }
    // The parser goes by the encoding that a part declares: in another one it would see tags that pass here
    // unseen.
    bool isIn(QStringView declared) const
    {
        return declared.isEmpty() ||
               declared.compare(isUtf16_ ? u"UTF-16" : u"UTF-8", Qt::CaseInsensitive) == 0;
    }
    bool isSequential() const override { return true; }
    bool isDamaged() const { return isDamaged_; } // a wrong check sum shows only at the end

  protected:
    qint64 readData(char* data, qint64 size) override
    {
        const qint64 count = zip_fread(file_.get(), data, zip_uint64_t(size));
        isDamaged_ = count < 0;
        if (count <= 0) return -1;
        left_ -= count;
        if (!decoder_.isValid()) {
            const QByteArrayView start(data, count);
            isUtf16_ = start.startsWith("\xff\xfe") || start.startsWith("\xfe\xff");
            decoder_ = QStringDecoder(isUtf16_ ? QStringDecoder::Utf16 : QStringDecoder::Latin1);
        }
        const QString text = decoder_(QByteArrayView(data, count));
        return left_ >= 0 && std::ranges::all_of(text, [this](QChar c) { return takes(c.unicode()); }) ? count
                                                                                                       : -1;
    }
    qint64 writeData(const char*, qint64) override { return -1; }

  private:
    bool takes(char16_t sign)
    {
        if (sign == '<') {
            token_ = attributes_ = quote_ = 0;
            isInTag_ = true;
        } else if (quote_) {
            if (sign == quote_) quote_ = 0;
        } else if (isInTag_ && (sign == '"' || sign == '\'')) {
            quote_ = sign;
            ++attributes_;
        } else if (sign == '>') {
            isInTag_ = false;
        }
        return sign != 0 && ++token_ <= maxToken && attributes_ <= maxAttributes;
    }

    std::unique_ptr<zip_file, decltype(&zip_fclose)> file_;
    bool isDamaged_ = false;
    qint64& left_;
    QStringDecoder decoder_; // of UTF-8 only the ASCII signs matter
    bool isUtf16_ = false;
    qint64 token_ = 0;
    int attributes_ = 0;
    bool isInTag_ = false;
    char16_t quote_ = 0; // that the value being read began with
};

} // namespace

void failDamaged()
{
    throw Error("손상된 엑셀 파일입니다.");
}

void failTooBig()
{
    throw Error("엑셀 파일이 너무 큽니다.");
}

QString writeFile(const QString& path, const std::function<bool(const QString& draft)>& write)
{
    const QString draft = QFileInfo(path).dir().filePath(QUuid::createUuid().toString(QUuid::Id128) + ".tmp");
    const auto tidy = qScopeGuard([&] { QFile::remove(draft); });
    if (!QFile(draft).open(QFile::WriteOnly)) throw Error("폴더에 파일을 쓸 수 없습니다.");
    if (!write(draft)) throw Error("파일을 끝까지 쓰지 못했습니다. 디스크의 남은 공간을 확인하십시오.");
    std::error_code failed;
    std::filesystem::rename(draft.toStdU16String(), path.toStdU16String(), failed);
    if (failed) throw Error("파일을 바꿀 수 없습니다. 열려 있으면 닫고 다시 시도하십시오.");
    return path;
}

QString plainText(QString text)
{
    constexpr qsizetype longest = 32767;
    static const QRegularExpression refused("[\\x00-\\x08\\x0b-\\x1f\\x{fffe}\\x{ffff}]"),
        escape("_(?=x[0-9A-Fa-f]{4}_)");
    const bool plain = std::all_of(text.cbegin(), text.cend(),
                                   [](QChar c) { return c >= u' ' && c != u'_' && c < u'\ufffe'; });
    if (!plain) text.remove(refused).replace(escape, "_x005F_");
    if (text.size() > longest) text.truncate(longest - text.at(longest - 1).isHighSurrogate());
    return text;
}

// Real sheets shrink to a tenth or so, very monotonous ones to a fiftieth.
static qint64 mostContent(const QString& path)
{
    return std::clamp<qint64>(QFileInfo(path).size() * 200, 4'000'000, 200'000'000);
}

void CloseZip::operator()(zip* archive) const
{
    zip_discard(archive);
}

Package::Package(const QString& path)
    : zip_(zip_open(QFile::encodeName(path), ZIP_RDONLY, nullptr)), left_(mostContent(path))
{
    if (!zip_) failDamaged();
}

QStringList Package::parts() const
{
    QStringList names;
    for (zip_int64_t i = 0; i < zip_get_num_entries(archive(), 0); ++i)
        names += QString::fromUtf8(zip_get_name(archive(), zip_uint64_t(i), 0));
    return names;
}

std::unique_ptr<QIODevice> Package::open(const QString& part)
{
    if (isExhausted()) failTooBig();
    return std::make_unique<Part>(archive(), part, left_);
}

QHash<QString, Package::Reference> Package::references(const QString& part)
{
    const qsizetype slash = part.lastIndexOf(u'/') + 1;
    const QString folder = part.left(slash);
    QHash<QString, Reference> references;
    PartReader reader(*this, folder + "_rels/" + part.mid(slash) + ".rels");
    while (reader.next()) {
        if (!reader.begins("Relationship")) continue;
        const QString target = reader.attribute("Target").toString();
        references.insert(reader.attribute("Id").toString(),
                          {reader.attribute("Type").toString().section(u'/', -1),
                           target.startsWith(u'/') ? target.mid(1) : QDir::cleanPath(folder + target)});
    }
    return references;
}

QString Package::workbookPart()
{
    for (const Reference& reference : references(""))
        if (reference.type == "officeDocument") return reference.part;
    failDamaged();
}

PartReader::PartReader(Package& package, const QString& part) : package_(package), device_(package.open(part))
{
    setDevice(device_.get());
}

bool PartReader::next()
{
    switch (readNext()) {
    case StartDocument:
        if (!static_cast<const Part&>(*device_).isIn(documentEncoding())) failDamaged();
        break;
    case EndDocument:
        if (static_cast<const Part&>(*device_).isDamaged()) failDamaged();
        return false;
    case Invalid:
        if (package_.isExhausted()) failTooBig();
        failDamaged();
    case DTD:
    case EntityReference:
        failDamaged();
    case StartElement:
        if (++depth_ > maxDepth) failDamaged();
        attributes_ = attributes();
        break;
    case EndElement:
        --depth_;
        break;
    default:;
    }
    return true;
}

QStringView PartReader::attribute(const char* name) const
{
    for (const QXmlStreamAttribute& attribute : attributes_)
        if (attribute.name() == QLatin1String(name)) return attribute.value();
    return {};
}

} // namespace office
