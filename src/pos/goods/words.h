#pragma once
#include "common/dm.h"
#include "platform/ui/button.h"
#include "platform/ui/message.h"
#include "screen/filters/filters.h"
#include "screen/forms/form.h"
#include "screen/live_grid.h"
#include "screen/stored.h"
#include "subjects/till_goods.h"

#include <QBoxLayout>

// What the windows of this room share. The owner of goods is a brand, for head office's set, or a store.
namespace pos::goods {

// -- Who may change what

// For the filters of `filter::anyOwner()`. Head office is reminded when it is about to change a store's rows.
bool CheckOwnerChosen(const FilterBar& bar);
bool mayEdit(const FilterBar& bar);

// What head office forbids the store that is logged in.
enum class GoodsLock { None, Prices, Registration };
GoodsLock goodsLock();

// -- Statements; they take of the values only what they ask for

db::Rows query(const QByteArray& statement, const db::Params& values);
db::Rows readToShow(const QByteArray& statement, const db::Params& values);
bool load(LiveGrid& grid, const QByteArray& statement, const db::Params& values);

inline const QString workFailed = "작업에 실패하였습니다.";

// -- Prices

// Of a price that includes 10 % VAT, in whole won.
db::Decimal supplyValueOf(db::Decimal price);

// -- Names in English, Japanese and Chinese

struct ForeignNames {
    db::Name table;
    db::Params key;
    bool hasSmallHex = false; // as the tills read it in this table

    // Their control's name is `object` with Eng, Japan or China for %1.
    static QList<Field> fields(const QString& object, int limit,
                               const QStringList& labels = {"영어", "일본어", "중국어"});
    void show(Form& form) const;
    void save(const Form& form) const;
};

// -- Pieces of windows

// The columns of goods, in their list and in their history; `goodsTexts` selects those that aren't stored.
grid::Columns goodsColumns();

// Colours are stored as decimal numbers, with red in the lowest byte.
QColor storedColour(const QString& number);
QString colourToStore(const QColor& colour);

// The tills count a Hangul syllable as two: so do the limits of these boxes, but for those set apart.
void limitToBytes(const Form& form, const QList<Field>& fields);

LiveGrid* makeGrid(const QString& name, const grid::Columns& columns, const QList<QByteArray>& key = {});
// In a frame, one below the other.
QWidget* framed(const QString& title, const QList<QWidget*>& parts);
// Side by side; null takes the room that is left.
QWidget* inRow(const QList<QWidget*>& parts);
// Names the dialog, and returns the layout for its parts.
QVBoxLayout* beginDialog(QDialog& dialog, const char* name, const QString& title, QSize size = {});

} // namespace pos::goods
