#pragma once
#include "platform/grid/grid.h"
#include "platform/ui/dialog.h"

#include <QMap>

class QHBoxLayout;

namespace pos::tills {

// Two lists between which rows are moved. The moves stay in the dialog: "적용" hands them to `apply`.
class Mover : public ui::Dialog {
  public:
    struct Texts {
        const char* name;
        QString title, left, right, codeCaption, nameCaption;
    };
    Mover(const Texts& texts, QWidget* parent);

    // Their fields are `code`, `name` and `is_right`. Earlier moves hold for them too.
    void setRows(const db::Rows& rows);
    QStringList moved(bool toRight) const; // in the order of their codes
    std::function<void()> apply;           // ends the dialog itself
    QHBoxLayout* const header;

  private:
    bool hasChanges() const override { return !moves_.isEmpty(); }
    void move(bool toRight, bool all);
    void showRows();

    db::Rows rows_;
    QMap<QString, bool> moves_;
    grid::Grid* lists_[2];
};

} // namespace pos::tills
