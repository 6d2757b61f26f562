#include "platform/office/template.h"

#include "platform/office/package.h"

#include <list>
#include <QFile>
#include <QRegularExpression>
#include <QXmlStreamWriter>
#include <zip.h>

namespace office {

namespace {

struct Place {
    int row, column;
    auto operator<=>(const Place&) const = default;
};

Place placeOf(const QString& address)
{
    static const QRegularExpression form("^([A-Z]{1,3})([1-9][0-9]{0,6})$");
    const auto match = form.match(address);
    if (!match.hasMatch()) failDamaged();
    int column = 0;
    for (const QChar letter : match.captured(1))
        column = column * 26 + letter.unicode() - 'A' + 1;
    return {match.captured(2).toInt(), column};
}

QString addressOf(Place place)
{
    QString letters;
    for (int rest = place.column; rest > 0; rest = (rest - 1) / 26)
        letters.prepend(QChar('A' + (rest - 1) % 26));
    return letters + QString::number(place.row);
}

// Copies the XML of a part and puts the given cells into it.
class Copier {
  public:
    Copier(PartReader& in, QXmlStreamWriter& out, const QHash<QString, Content>& cells) : in_(in), out_(out)
    {
        for (auto i = cells.begin(); i != cells.end(); ++i)
            cells_.emplace(placeOf(i.key()), i.value());
    }

    void copy()
    {
        int row = 0;
        bool calculated = false;
        while (in_.next()) {
            if (in_.begins("row")) {
                row = in_.attribute("r").toInt();
                writeRowsBefore(row);
                copyStart("spans");
                continue;
            }
            if (in_.begins("c")) {
                calculated = false;
                const Place place = placeOf(in_.attribute("r").toString());
                writeCellsBefore(place);
                if (const auto cell = cells_.find(place); cell != cells_.end()) {
                    const QString style = in_.attribute("s").toString();
                    skip("c");
                    writeCell(place, cell->second, style);
                    cells_.erase(cell);
                    continue;
                }
            }
            if (in_.ends("row")) writeCellsBefore({row + 1, 0});
            if (in_.ends("sheetData")) writeRowsBefore(INT_MAX);

            // Without the old results all programs calculate anew.
            if (in_.begins("f")) calculated = true;
            if (calculated && in_.begins("v")) {
                skip("v");
            } else if (in_.begins("calcPr")) {
                copyStart("fullCalcOnLoad");
                out_.writeAttribute("fullCalcOnLoad", "1");
            } else if (isFormulaList()) {
                skip(in_.name().toLatin1());
            } else if (in_.isStartElement()) {
                if (in_.begins("sheetData"))
                    prefix_ = in_.qualifiedName().chopped(in_.name().size()).toString();
                copyStart();
            } else {
                out_.writeCurrentToken(in_);
            }
        }
        if (!cells_.empty()) failDamaged();
    }

  private:
    void skip(const QByteArray& element)
    {
        while (in_.next() && !in_.ends(element))
            // Other cells share the formula of this one and would lose it.
            if (in_.begins("f") && !in_.attribute("ref").isEmpty()) failDamaged();
    }

    // The writer alone would drop the prefixes, and Excel refuses what then has no meaning.
    void copyStart(const char* withoutAttribute = "")
    {
        out_.writeStartElement(in_.qualifiedName().toString());
        for (const QXmlStreamAttribute& attribute : in_.attributes())
            if (attribute.name() != QLatin1String(withoutAttribute)) out_.writeAttribute(attribute);
    }

    // The part that lists the formulas in their order; Excel makes a new one when there is none.
    bool isFormulaList() const
    {
        return (in_.begins("Override") && in_.attribute("PartName").endsWith(u"/calcChain.xml")) ||
               (in_.begins("Relationship") && in_.attribute("Type").endsWith(u"/calcChain"));
    }

    void writeRowsBefore(int row)
    {
        while (!cells_.empty() && cells_.begin()->first.row < row) {
            const int next = cells_.begin()->first.row;
            out_.writeStartElement(prefix_ + "row");
            out_.writeAttribute("r", QString::number(next));
            writeCellsBefore({next + 1, 0});
            out_.writeEndElement();
        }
    }

    void writeCellsBefore(Place place)
    {
        while (!cells_.empty() && cells_.begin()->first < place) {
            writeCell(cells_.begin()->first, cells_.begin()->second, {});
            cells_.erase(cells_.begin());
        }
    }

    void writeCell(Place place, const Content& content, const QString& style)
    {
        out_.writeStartElement(prefix_ + "c");
        out_.writeAttribute("r", addressOf(place));
        if (!style.isEmpty()) out_.writeAttribute("s", style);
        if (const auto* number = std::get_if<db::Decimal>(&content)) {
            out_.writeTextElement(prefix_ + "v", number->toString());
        } else if (const QString text = plainText(textOf(content)); !text.isEmpty()) {
            out_.writeAttribute("t", "inlineStr");
            out_.writeStartElement(prefix_ + "is");
            out_.writeStartElement(prefix_ + "t");
            out_.writeAttribute("xml:space", "preserve");
            out_.writeCharacters(text);
            out_.writeEndElement();
            out_.writeEndElement();
        }
        out_.writeEndElement();
    }

    // The cell may have no format that would show a day as such.
    static QString textOf(const Content& content)
    {
        if (const auto* day = std::get_if<QDate>(&content)) return day->toString(Qt::ISODate);
        if (const auto* time = std::get_if<QDateTime>(&content)) return time->toString("yyyy-MM-dd HH:mm:ss");
        const auto* text = std::get_if<QString>(&content);
        return text ? *text : QString();
    }

    PartReader& in_;
    QXmlStreamWriter& out_;
    QString prefix_; // of the sheet's elements
    std::map<Place, Content> cells_;
};

QString firstSheet(Package& package, const QString& workbook)
{
    const auto references = package.references(workbook);
    PartReader reader(package, workbook);
    while (reader.next())
        if (reader.begins("sheet")) return references.value(reader.attribute("id").toString()).part;
    failDamaged();
}

} // namespace

QString fillTemplate(const QString& source, const QString& path, const QHash<QString, Content>& cells)
{
    if (!QFile(source).open(QFile::ReadOnly)) throw Error("서식 파일을 열 수 없습니다.");
    Package package(source);
    const QString sheet = firstSheet(package, package.workbookPart());
    static const QRegularExpression changed("^(xl/workbook|xl/worksheets/|xl/_rels/|\\[Content_Types\\])");
    return writeFile(path, [&](const QString& draft) {
        Zip target(zip_open(QFile::encodeName(draft), ZIP_CREATE | ZIP_TRUNCATE, nullptr));
        std::list<QByteArray> texts; // until the file is written
        const QStringList parts = package.parts();
        for (qsizetype i = 0; target && i < parts.size(); ++i) {
            const QString& name = parts[i];
            // Some programs store folders, too.
            if (name.endsWith('/') || name.endsWith("/calcChain.xml")) continue;
            zip_source* part = nullptr;
            if (name == sheet || changed.match(name).hasMatch()) {
                QByteArray& text = texts.emplace_back();
                PartReader in(package, name);
                in.setNamespaceProcessing(false); // so that all prefixes stay
                QXmlStreamWriter out(&text);
                Copier(in, out, name == sheet ? cells : QHash<QString, Content>()).copy();
                part = zip_source_buffer(target.get(), text.constData(), zip_uint64_t(text.size()), 0);
            } else {
                part = zip_source_zip(target.get(), package.archive(), zip_uint64_t(i), 0, 0, -1);
            }
            if (zip_file_add(target.get(), name.toUtf8(), part, ZIP_FL_ENC_UTF_8) < 0) return false;
        }
        if (!target || zip_close(target.get()) != 0) return false;
        target.release();
        return true;
    });
}

} // namespace office
