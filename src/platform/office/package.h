#pragma once
#include "platform/office/error.h"

#include <functional>
#include <memory>
#include <QHash>
#include <QIODevice>
#include <QXmlStreamReader>

struct zip;

namespace office {

struct CloseZip {
    void operator()(zip* archive) const; // gives up what was to be written
};
using Zip = std::unique_ptr<zip, CloseZip>;

[[noreturn]] void failDamaged();
[[noreturn]] void failTooBig();

// Lets `write` make a file that takes its name only when it is complete. Returns the path.
QString writeFile(const QString& path, const std::function<bool(const QString& draft)>& write);

// What an XML file can't hold is left out, and what Excel would take for one of its own escapes is escaped.
QString plainText(QString text);

// The parts of an .xlsx file. What comes out of it is limited, so that a small hostile file can't fill the
// memory.
class Package {
  public:
    explicit Package(const QString& path);

    QStringList parts() const;
    // One part at a time. Reading ends early where the limit is reached or the part is damaged.
    std::unique_ptr<QIODevice> open(const QString& part);

    struct Reference {
        QString type; // the last word of its address: "worksheet", "styles"
        QString part;
    };
    // What a part refers to, by the key of the reference; "" stands for the file as a whole.
    QHash<QString, Reference> references(const QString& part);
    QString workbookPart();
    bool isExhausted() const { return left_ < 0; }
    zip* archive() const { return zip_.get(); }

  private:
    Zip zip_;
    qint64 left_;
};

// The XML of one part, token by token. Refuses what these files never hold and attacks rely on.
class PartReader : public QXmlStreamReader {
  public:
    PartReader(Package& package, const QString& part);
    bool next(); // false at the end
    bool begins(const char* name) const { return isStartElement() && this->name() == QLatin1String(name); }
    bool ends(const char* name) const { return isEndElement() && this->name() == QLatin1String(name); }
    QStringView attribute(const char* name) const; // whatever its prefix

  private:
    const Package& package_;
    std::unique_ptr<QIODevice> device_;
    QXmlStreamAttributes attributes_; // the base class makes a new copy for each question
    int depth_ = 0;
};

} // namespace office
