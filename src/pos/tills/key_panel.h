#pragma once
#include <QList>
#include <QMap>
#include <QPoint>
#include <QString>

namespace pos::tills {

// The function keys of a till, and where they lie on its panel.

struct FunctionKey {
    enum Kind {
        Listed, // off the panel it stands in the till's list of further functions
        Unlisted,
        Fixed, // once placed it stays
        Spare
    };
    QString command, label;
    Kind kind = Listed;
    int height = 1;
};
inline constexpr int functionKeyCount = 45, fillerKey = 44;
const FunctionKey& functionKey(int number); // from 1

// Columns and rows count from 1; a tall key lies at its upper place.
class KeyPanel {
  public:
    static constexpr int columns = 5, rows = 4;
    static KeyPanel standard(int mode);

    int keyAt(QPoint place) const; // 0: none
    bool has(int key) const { return places_.contains(key); }
    const QMap<int, QPoint>& places() const { return places_; }
    bool isFree(int key, QPoint place) const;
    void put(int key, QPoint place) { places_[key] = place; }
    void take(int key) { places_.remove(key); }

  private:
    QMap<int, QPoint> places_;
};

} // namespace pos::tills
