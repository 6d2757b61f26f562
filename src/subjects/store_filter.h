#pragma once
#include "screen/filters/filters.h"

// Which stores a search covers: the picked one, else the one of the typed name, else those whose names
// contain it. Every other filter about stores (`isNarrowedBy`) narrows it: statements get the keys of all
// stores that the login may see and the user wants as `:stores`. `:store` is the picked one, or the store
// that is logged in. `:named_stores` is `:stores` once a store is picked, typed or logged in, and null
// before: for totals that otherwise count a brand whole.
class StoreFilter : public Filter {
    Q_OBJECT
  public:
    enum OnEnter { Search, Pick }; // once a store is picked, `Pick` searches
    struct Options {
        bool isOne = false; // the window is about one store: a search first looks a typed name up
        OnEnter onEnter = Search;
        bool isReadOnly = false;
        const char* object = "OptionStore";
        bool servesOnce = false;    // emptied by the search
        bool waits = false;         // once picked; others search at once
        bool forVouchers = false;   // the stores whose vouchers the login may see
        bool alwaysLimited = false; // by the user's brands or stores, whatever the franchise says
        QString required = {};      // said when a search names no store
        QString notBoth = "매장선택 또는 슈퍼바이저 선택 한가지만 가능합니다.";
        bool resetsCenter = true; // when a store is picked
    };
    StoreFilter(FilterBar& bar, const Options& options);

    std::optional<db::Value> value(const QByteArray& parameter) const override;
    QString text() const override;
    QString code() const override;
    bool check() override;
    void reset() override;
    void searched() override;
    std::function<void()> wayBack() override
    {
        return [this, key = key_, back = Filter::wayBack()] { key_ = key, back(); };
    }
    // A store belongs to its brand.
    bool follows(const QByteArray& other) const override { return other == "brand"; }
    void refill() override { reset(); }
    void setStore(const QString& key, const QString& name);
    // Finds the store by what is typed, or lets the user choose; false when none was.
    bool pick() { return pick(text()); }
    // For a command: what is listed goes with the store, as after the lens.
    bool pickAndSearch() { return pickAndSearch(text()); }
    QStringList stores() const;
    bool namesStore() const;
    static bool isNarrowedBy(const QByteArray& filter);

  signals:
    void picked();

  private:
    bool pick(QString name);
    bool pickAndSearch(const QString& name);
    bool isOfMembers() const;
    bool includesOwn() const;
    Options options_;
    QLineEdit* edit_;
    QString key_;
    bool isTyping_ = false; // a search that follows every change must not pick after every letter
};
