#pragma once
#include "common/lists.h"
#include "screen/values.h"

#include <QHash>

class FilterBar;

// Rows that a window makes for itself, to be typed into and handed on. Their key is `:work`.
struct Work {
    struct Table {
        const char *name, *key;
    };
    QList<Table> tables;
    // Makes the rows before the first search, and anew before one at which a value that it asks for has
    // changed.
    const char* fill = nullptr;
    // The same in code; it gets the values named in `by`, and throws what the database says.
    std::function<void(const QString& key, const QHash<QByteArray, QString>& values)> make = {};
    QList<QByteArray> by = {};
    bool isMadeForEachSearch = false;
    QString failure = "데이터 조회에 실패하였습니다.";
};

// The work rows of one window. As its member they are gone with it, however it ends.
class WorkArea : public WorkList {
  public:
    // With a key of its own, or with that of the window whose rows these go with.
    explicit WorkArea(const Work& work, const QString& key = {});

    // Makes the rows unless they are there for these values. False, after a message, when that failed. Where
    // something typed would go, its user is asked; for one who keeps it the filters go back.
    bool prepare(const ValueSource& values = {}, FilterBar* filters = nullptr);
    void expire() { madeFor_.reset(), atFirst_.reset(); } // saved or given up: `prepare` begins anew
    bool isPrepared() const { return madeFor_.has_value(); }
    // Whether they are others than at first, however that came: typed, imported or computed. Also when that
    // can't be found out.
    bool hasChanges() const { return atFirst_ && *atFirst_ != digest(); }
    void countAsRead();
    bool dependsOn(const QByteArray& name) const { return names_.contains(name); }

  private:
    QString digest() const;

    const Work work_;
    const QList<QByteArray> names_;
    std::optional<QHash<QByteArray, QString>> madeFor_;
    std::optional<QString> atFirst_;
};
