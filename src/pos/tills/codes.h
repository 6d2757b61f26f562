#pragma once
#include "pos/tills/words.h"

class QHBoxLayout;

namespace pos::tills {

// Codes that are no more than a name, in use or stopped, on one level or several.

struct CodeLevel {
    Stored stored;
    const char* name; // its column
    QString codeLabel, nameLabel;
    QString empty, taken; // said of the name
    SaveTexts texts;

    QList<Field> fields() const;
    QList<Check> checks() const;
};

// `use_yn` as "사용" and "중지".
grid::Column useColumn(const QString& caption, const QString& other);
// Puts the current row of a list in use ("Y") or stops it ("N"). `guard` runs in the transaction and may
// throw a `Refusal`.
void switchUse(ReportScreen& screen, int list, const Stored& stored, const QString& use,
               const std::function<void(const db::Row&)>& guard = {});
// The buttons "사용" and "중지"; `number` tells those of several lists apart.
QList<Action> useButtons(const std::function<void(ReportScreen&, const QString& use)>& run, int number = 0);

// A field of the current row, or "".
QString currentText(ReportScreen& screen, int list, const char* field);
int focusedList(ReportScreen& screen); // -1: none

// A dialog with a box for each level. It either changes the rows given, and closes after a write unless
// another box has changes, or enters new ones until it is closed. The result is `Accepted` once anything was
// written.
class LevelsDialog : public ui::Dialog {
  public:
    LevelsDialog(const char* name, const QString& title, bool isForNew, QWidget* parent);

    // How a level chooses the row above it; `statement` finds that row.
    struct Above {
        Field field;
        QString missing;
        const char* statement;
    };
    // `code` is that of the row to change; a level without one is closed then.
    Form& add(const QString& title, const CodeLevel& level, const ValueSource& values, const QString& code,
              const std::optional<Above>& above = {});
    // A further button of the level added last; `write` says whether it did.
    void addButton(const char* name, const QString& caption, const std::function<bool()>& write);
    // After each write, before the box of that level is emptied.
    std::function<void(Form&)> written;

    void reject() override { done(hasWritten_ ? Accepted : Rejected); }

  private:
    const bool isForNew_;
    bool hasWritten_ = false;
    QHBoxLayout* box_ = nullptr;
    Form* form_ = nullptr;
    const char* name_ = nullptr;
};

} // namespace pos::tills
