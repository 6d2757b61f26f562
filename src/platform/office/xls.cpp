#include "platform/office/xls.h"

#include "platform/office/cells.h"
#include "platform/office/package.h"

#include <bit>
#include <optional>
#include <QtEndian>
#include <tuple>

namespace office {

namespace {

[[noreturn]] void failLocked()
{
    throw Error("암호가 걸린 엑셀 파일입니다. 암호를 풀고 저장한 다음 다시 여십시오.");
}

template<class T>
T number(QByteArrayView bytes, qsizetype at)
{
    if (at < 0 || at + qsizetype(sizeof(T)) > bytes.size()) failDamaged();
    return qFromLittleEndian<T>(bytes.data() + at);
}

// The file is a small file system of its own, in sectors; this takes one stream out of it.
class Container {
  public:
    explicit Container(const QByteArray& file) : file_(file)
    {
        const auto shift = number<quint16>(file, 30);
        if (shift < 9 || shift > 12) failDamaged();
        sector_ = qsizetype(1) << shift;
        // The sectors that hold the table of sectors: 109 are listed at the start, others in a chain.
        QByteArray places = file.mid(76, 436);
        auto next = number<quint32>(file, 68);
        for (qsizetype steps = 0; next < none; ++steps) {
            const QByteArray more = sector(next);
            if (more.isEmpty() || steps > file.size() / sector_) failDamaged();
            places += more.chopped(4);
            next = number<quint32>(more, sector_ - 4);
        }
        for (qsizetype at = 0; at < places.size(); at += 4) {
            if (const auto place = number<quint32>(places, at); place < none) table_ += sector(place);
            if (table_.size() > file.size()) failDamaged(); // the same sectors again and again
        }
    }

    QByteArray stream(const QString& name) const
    {
        constexpr qsizetype entrySize = 128, smallSector = 64;
        const QByteArray entries = chain(number<quint32>(file_, 48), table_, file_, sector_, sector_);
        for (qsizetype at = 0; at + entrySize <= entries.size(); at += entrySize) {
            const qsizetype length = std::clamp<int>(number<quint16>(entries, at + 64) / 2 - 1, 0, 31);
            QString found(length, Qt::Uninitialized);
            qFromLittleEndian<char16_t>(entries.data() + at, length, found.data());
            if (found.compare(name, Qt::CaseInsensitive) != 0) continue;
            const auto start = number<quint32>(entries, at + 116), size = number<quint32>(entries, at + 120);
            if (size >= number<quint32>(file_, 56))
                return chain(start, table_, file_, sector_, sector_).left(size);
            // Small streams share the one of the first entry.
            const QByteArray table = chain(number<quint32>(file_, 60), table_, file_, sector_, sector_),
                             shared = chain(number<quint32>(entries, 116), table_, file_, sector_, sector_);
            return chain(start, table, shared, smallSector, 0).left(size);
        }
        return {};
    }

  private:
    static constexpr quint32 none = 0xfffffffa;

    QByteArray sector(quint32 index) const { return file_.mid((qsizetype(index) + 1) * sector_, sector_); }

    static QByteArray chain(quint32 start, const QByteArray& table, const QByteArray& from, qsizetype size,
                            qsizetype first)
    {
        QByteArray result;
        for (quint32 next = start; next < none; next = number<quint32>(table, qsizetype(next) * 4)) {
            if (result.size() > from.size()) failDamaged(); // a circle
            result += from.mid(first + qsizetype(next) * size, size).leftJustified(size, '\0');
        }
        return result;
    }

    const QByteArray& file_;
    qsizetype sector_;
    QByteArray table_;
};

enum RecordId {
    Formula = 0x06,
    End = 0x0a,
    Since1904 = 0x22,
    Password = 0x2f,
    Continue = 0x3c,
    Window = 0x3d,
    SheetPlace = 0x85,
    PackedNumbers = 0xbd,
    FormattedText = 0xd6,
    CellFormat = 0xe0,
    SharedTexts = 0xfc,
    SharedText = 0xfd,
    Number = 0x203,
    Text = 0x204,
    LogicalOrError = 0x205,
    FormulaText = 0x207,
    PackedNumber = 0x27e,
    FormatCode = 0x41e,
    Begin = 0x809,
};

// One record and those that continue it.
class Record {
  public:
    // Leaves `at` behind the record. The end of the stream reads as End.
    Record(const QByteArray& stream, qsizetype& at)
    {
        while (at + 4 <= stream.size()) {
            const auto id = number<quint16>(stream, at), size = number<quint16>(stream, at + 2);
            if (!parts_.isEmpty() && id != Continue) break;
            if (parts_.isEmpty()) id_ = id;
            if (at + 4 + size > stream.size()) failDamaged();
            parts_.append(QByteArrayView(stream).sliced(at + 4, size));
            at += 4 + size;
        }
    }

    int id() const { return id_; }
    qsizetype size() const { return parts_.first().size(); }
    template<class T>
    T at(qsizetype place) const
    {
        return number<T>(parts_.first(), place);
    }

    // Texts may run on into the next part.
    void moveTo(qsizetype place) { at_ = place; }
    bool atEnd() const { return part_ + 1 == parts_.size() && at_ >= parts_[part_].size(); }
    template<class T>
    T take()
    {
        advance();
        const T value = number<T>(parts_[part_], at_);
        at_ += sizeof(T);
        return value;
    }
    QString takeText(qsizetype length)
    {
        auto flags = take<quint8>();
        qsizetype extra = flags & 8 ? take<quint16>() * qsizetype(4) : 0; // fonts and reading aids
        if (flags & 4) extra += take<quint32>();
        QString text;
        while (text.size() < length) {
            if (advance()) flags = take<quint8>(); // how wide the letters are is said again
            const qsizetype width = flags & 1 ? 2 : 1, rest = parts_[part_].size() - at_,
                            count = std::min(length - text.size(), rest / width);
            if (count == 0) failDamaged();
            for (qsizetype i = 0; i < count; ++i)
                text += width == 2 ? QChar(take<quint16>()) : QChar(take<quint8>());
        }
        while (extra > 0) {
            advance();
            const qsizetype step = std::min(extra, parts_[part_].size() - at_);
            at_ += step;
            extra -= step;
        }
        return text;
    }

  private:
    bool advance()
    {
        const qsizetype before = part_;
        while (at_ >= parts_[part_].size()) {
            if (++part_ == parts_.size()) failDamaged();
            at_ = 0;
        }
        return part_ != before;
    }

    int id_ = End;
    QList<QByteArrayView> parts_;
    qsizetype part_ = 0, at_ = 0;
};

double unpacked(quint32 packed)
{
    const double value =
        packed & 2 ? double(qint32(packed) >> 2) : std::bit_cast<double>(quint64(packed & ~3u) << 32);
    return packed & 1 ? value / 100 : value;
}

class XlsReader {
  public:
    explicit XlsReader(const QByteArray& stream) : stream_(stream) {}

    QList<Table> read()
    {
        qsizetype at = 0;
        QList<std::tuple<QString, quint32, int>> sheets; // the number of its tab counts charts too
        std::optional<int> activeTab;
        int tabs = 0;
        QHash<int, NumberFormat> custom;
        for (Record record(stream_, at); record.id() != End; record = Record(stream_, at)) {
            switch (record.id()) {
            case Begin:
                if (record.at<quint16>(0) != 0x600)
                    throw Error("너무 오래된 형식의 엑셀 파일입니다. 새 형식으로 저장한 다음 다시 여십시오.");
                break;
            case Password:
                failLocked();
            case Since1904:
                since1904_ = record.at<quint16>(0) == 1;
                break;
            case Window:
                if (!activeTab) activeTab = record.at<quint16>(10);
                break;
            case SheetPlace:
                ++tabs;
                if (record.at<quint8>(5) != 0) break; // a chart or macros
                record.moveTo(7);
                sheets.append({record.takeText(record.at<quint8>(6)), record.at<quint32>(0), tabs - 1});
                break;
            case FormatCode:
                record.moveTo(4);
                custom.insert(record.at<quint16>(0), customFormat(record.takeText(record.at<quint16>(2))));
                break;
            case CellFormat: {
                const int id = record.at<quint16>(2);
                formats_.append(custom.value(id, builtInFormat(id)));
                break;
            }
            case SharedTexts:
                record.moveTo(8);
                while (!record.atEnd()) {
                    tables_.count(1);
                    texts_.append(record.takeText(record.take<quint16>()));
                }
            }
        }
        qsizetype unread = stream_.size();
        for (const auto& [name, place, tab] : sheets) {
            tables_.begin(name, tab == activeTab.value_or(0));
            unread -= readSheet(place) - place;
            if (unread < 0) failDamaged(); // sheets that share their records
        }
        return tables_.take();
    }

  private:
    // Returns where the sheet ends.
    qsizetype readSheet(qsizetype at)
    {
        int depth = 0; // charts lie within the sheet like sheets of their own
        int row = 0, column = 0;
        do {
            Record record(stream_, at);
            if (record.id() == Begin) ++depth;
            if (record.id() == End) --depth;
            if (depth != 1 || record.id() == Begin) continue;
            if (record.id() == FormulaText) {
                record.moveTo(2);
                tables_.set(row, column, record.takeText(record.at<quint16>(0)));
                continue;
            }
            if (!isCell(record.id())) continue;
            row = record.at<quint16>(0);
            column = record.at<quint16>(2);
            switch (record.id()) {
            case SharedText:
                tables_.set(row, column, sharedText(texts_, record.at<quint32>(6)));
                break;
            case Text:
            case FormattedText:
                record.moveTo(8);
                tables_.set(row, column, record.takeText(record.at<quint16>(6)));
                break;
            case Number:
                setNumber(row, column, record.at<quint16>(4), record.at<double>(6));
                break;
            case PackedNumber:
                setNumber(row, column, record.at<quint16>(4), unpacked(record.at<quint32>(6)));
                break;
            case PackedNumbers:
                for (qsizetype place = 4; place + 8 <= record.size(); place += 6)
                    setNumber(row, column++, record.at<quint16>(place),
                              unpacked(record.at<quint32>(place + 2)));
                break;
            case LogicalOrError:
                setOther(row, column, record.at<quint8>(7) == 0, record.at<quint8>(6));
                break;
            case Formula:
                // Results that are no numbers look like one that does not exist.
                if (record.at<quint16>(12) != 0xffff)
                    setNumber(row, column, record.at<quint16>(4), record.at<double>(6));
                else if (const auto kind = record.at<quint8>(6); kind == 1 || kind == 2)
                    setOther(row, column, kind == 1, record.at<quint8>(8));
            }
        } while (depth > 0);
        return at;
    }

    static bool isCell(int id)
    {
        return id == SharedText || id == Text || id == FormattedText || id == Number || id == PackedNumber ||
               id == PackedNumbers || id == LogicalOrError || id == Formula;
    }

    void setNumber(int row, int column, int format, double value)
    {
        tables_.set(row, column, numberText(value, formats_.value(format), since1904_));
    }

    void setOther(int row, int column, bool isLogical, int value)
    {
        static const QHash<int, QString> errors{{0x00, "#NULL!"}, {0x07, "#DIV/0!"}, {0x0f, "#VALUE!"},
                                                {0x17, "#REF!"},  {0x1d, "#NAME?"},  {0x24, "#NUM!"},
                                                {0x2a, "#N/A"}};
        tables_.set(row, column, isLogical ? (value ? "TRUE" : "FALSE") : errors.value(value));
    }

    const QByteArray& stream_;
    TableList tables_;
    QStringList texts_;
    QList<NumberFormat> formats_; // by the number that the cells give
    bool since1904_ = false;
};

} // namespace

QList<Table> readXls(const QByteArray& file)
{
    const Container container(file);
    if (!container.stream("EncryptedPackage").isNull()) failLocked();
    QByteArray stream = container.stream("Workbook");
    if (stream.isEmpty()) stream = container.stream("Book");
    if (stream.isEmpty()) failDamaged();
    return XlsReader(stream).read();
}

} // namespace office
