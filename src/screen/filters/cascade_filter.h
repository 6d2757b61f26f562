#pragma once
#include "screen/filters/filters.h"

// Choices that narrow each other: every level offers what lies below the choice of the level before.
class CascadeFilter : public Filter {
    Q_OBJECT
  public:
    struct Level {
        QByteArray parameter; // its code in the statements; with "_name" added, its name
        const char* object;   // name of the combo
        QString label = {};   // its own
        QString first = {};   // the same
    };
    struct Options {
        QString label;
        QList<Level> levels;
        std::function<Choices(int level, const QString& above)> choices; // levels count from 1
        QByteArray after =
            {}; // the filter above the first level; without a choice there, all of it is offered
        QString first = "선택";
        bool offersAll = false; // so do the lower levels
    };
    CascadeFilter(FilterBar& bar, const QByteArray& name, const Options& options);

    void chooseFirstClass(); // of the first level, if there is one
    std::optional<db::Value> value(const QByteArray& parameter) const override;
    QString text() const override;
    bool check() override;
    void reset() override;
    bool follows(const QByteArray& other) const override { return other == options_.after; }
    void refill() override { refillFrom(0); }

  private:
    void readFrom(int level);
    void refillFrom(int level)
    {
        tryToRead([=, this] { readFrom(level); });
    }
    Options options_;
    QList<QComboBox*> combos_;
    int staleFrom_ = INT_MAX; // the first level whose choices couldn't be read
};
