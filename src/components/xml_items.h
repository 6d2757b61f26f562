#pragma once
#include <QIODevice>
#include <QObject>
#include <QStringList>

class TECXMLParser;

// One element of a document.
class TXMLItem {
  public:
    explicit TXMLItem(TECXMLParser* parser = nullptr, TXMLItem* parent = nullptr)
        : parser_(parser), parent_(parent)
    {
    }

    const QString& Name() const { return name_; }
    const QString& Text() const { return text_; }
    const QStringList& Params() const { return params_; } // "name=value"
    void setName(const QString& name);
    void setText(const QString& text);
    void setParams(const QStringList& params);

    TXMLItem* Parent() const { return parent_; }
    void setParent(TXMLItem* parent); // becomes the last one there
    int Count() const { return int(items_.size()); }
    TXMLItem* operator[](int index) const { return items_[index].get(); }

    TXMLItem* New();
    void Delete(int index);
    void Move(TXMLItem* item, int index);
    int IndexOf(const TXMLItem* item) const;
    int IndexOfName(const QString& name, int from = 0) const; // in any case of letters
    TXMLItem* find(const QString& name) const;                // null when there is none
    void Clear();

  private:
    void changed();

    TECXMLParser* parser_;
    TXMLItem* parent_;
    QString name_, text_;
    QStringList params_;
    std::vector<std::unique_ptr<TXMLItem>> items_;
};

// Reads documents as they come from old web servers, well-formed or not, into a tree, and writes them.
class TECXMLParser : public QObject {
    Q_OBJECT
  public:
    explicit TECXMLParser(QObject* parent = nullptr) : QObject(parent), root_(this) {}

    QString StyleSheet;
    bool CrLfInAsString = true; // writes each element on a line of its own

    TXMLItem* RootItem() { return &root_; }
    void Clear();
    void LoadFromStream(QIODevice& stream);
    bool LoadFromFile(const QString& fileName);
    void SaveToStream(QIODevice& stream, bool omitStyleSheet = false);
    bool SaveToFile(const QString& fileName);

  signals:
    void XMLItemChanged(TXMLItem* item);
    void OnLoaded();
    void OnCleared();
    void OnSaved();
    void BeforeLoad(bool& allow);
    void BeforeSave(bool& allow);
    void BeforeClear(bool& allow);

  private:
    friend class TXMLItem;
    void read(const QString& document);

    TXMLItem root_;
    bool isQuiet_ = false;
};
