#pragma once
#include "platform/grid/across.h"
#include "platform/grid/model.h"
#include "platform/ui/typing.h"

#include <QTableView>

class QLineEdit;
class QScrollBar;
class QTabBar;

namespace grid {

class Header;
class FooterRow;

// The mark goes where the cursor goes, also while Ctrl or Shift is held for a command's shortcut.
class Table : public QTableView {
  public:
    using QTableView::QTableView;
    int fixedColumns = 0; // these lie over the others
    void scrollTo(const QModelIndex& cell, ScrollHint hint = EnsureVisible) override;

  private:
    void currentChanged(const QModelIndex& cell, const QModelIndex& before) override;
    QItemSelectionModel::SelectionFlags selectionCommand(const QModelIndex& cell,
                                                         const QEvent* event) const override;
};

// The one grid of the program: captions in one or more rows, lines, a fixed row of totals. Its object name is
// set on the widget itself; the table inside is an ordinary QTableView.
class Grid : public QWidget, public ui::HoldsTyping {
    Q_OBJECT
  public:
    explicit Grid(QWidget* parent = nullptr);

    void setColumns(const Columns& columns);
    void changeColumns(const Columns& columns); // of the same rows: order, cursor and ticks stay
    void setBreaks(const QList<Break>& breaks) { model_.setBreaks(breaks); }
    void setTotals(const Totals& totals);
    void setAcross(const Across& across);
    void setHeads(const db::Rows& heads) { heads_ = heads; } // of the cross table, before its rows
    void setPages(const Pages& pages);
    // Captions anew, as they were described and with each %name% replaced.
    void nameColumns(const std::function<QString(const QString&)>& expand);
    // Shows new rows. The current line stays on the row with the same key, else on the line in its place.
    void setRows(const db::Rows& rows);
    void clear() { setRows({}); }
    // Ticks are lost with new rows, but for those that `read` brings again under the same key.
    void keepingTicks(const std::function<void()>& read);
    // Where `command` takes the current row out of the list none is current: given once more, it would mean
    // one that nobody chose. The arrow keys go on from there.
    void keepingToRow(const std::function<void()>& command);
    // Then, to the row behind the one that is gone.
    void goOn();
    // After a command on the ticked rows. The keyboard comes here, as one more Enter on the button would mean
    // the current row.
    void untick();
    // The fields that tell one row from another.
    void setKey(const QList<QByteArray>& fields) { key_ = fields; }
    const QList<QByteArray>& key() const { return key_; }
    // The values by which a row is found again: those of the key, without one all that is shown of it.
    QList<std::pair<QByteArray, QString>> keyOf(const db::Row& row) const;
    // The caption of the total row, in its first column without a value.
    void setFooterLabel(const QString& label);
    QString footerLabel(int row = 0) const;
    bool hasFooter() const;
    // Columns that stay in view when the others are scrolled.
    void setFrozen(int columns);

    // Each page as a grid of its own, with its caption as the window title; none where there are no pages.
    std::vector<std::unique_ptr<Grid>> pages() const;

    Model& model() { return model_; }
    const Model& model() const { return model_; }
    QTableView& table() { return table_; }
    int lineCount() const { return model_.rowCount(); }
    int currentLine() const { return table_.currentIndex().row(); }
    // The row under the cursor; empty on a subtotal and in an empty grid.
    std::optional<db::Row> currentRow() const;
    QByteArray currentField() const;
    void goTo(int line, int column = -1);
    bool goTo(const QList<std::pair<QByteArray, QString>>& key);
    // Takes what is being typed. False when it was refused: then nothing should be saved.
    bool finishTyping() override;
    bool writesAtOnce() const override { return true; }

    // Who sorts: by default the grid itself; with a handler the screen, by a new statement.
    std::function<void(const QByteArray& field, Qt::SortOrder order)> onSort;
    // Leading criterion of every order, e.g. refunds after sales.
    void setSortedWithin(const QByteArray& field) { sortedWithin_ = field; }
    void setSortable(bool sortable);
    // Marks the column by which the rows come sorted.
    void showOrder(const QByteArray& field, Qt::SortOrder order);

    QSize sizeHint() const override; // as wide as its columns

  signals:
    void activated(const db::Row& row, const QByteArray& field); // double click or Enter
    void doubleClicked(const db::Row& row, const QByteArray& field);
    void clicked(const db::Row& row, const QByteArray& field);
    void currentRowChanged(); // by the user; not while rows are set
    void filled();

  protected:
    bool eventFilter(QObject* watched, QEvent* event) override;
    QLineEdit* openCell() const;

  private:
    friend class FooterRow;
    struct Order {
        QByteArray field;
        Qt::SortOrder direction;
    };
    void showColumns(const Columns& columns);
    void fill(const db::Rows& rows);
    void showRows(const db::Rows& rows);
    void showPage();
    db::Rows rowsOfPage(int page) const;
    void markOrder();
    void sortBy(int section);
    void applySpans();
    void widen();
    void copySelection();
    void placeFrozen();

    Model model_;
    Table table_;
    Table* frozen_ = nullptr;
    Header* header_;
    FooterRow* footer_;
    QScrollBar* scrollBar_;
    QTabBar* tabs_ = nullptr;
    Columns described_;
    QStringList captions_; // of these, while they still name what is searched
    std::optional<Across> across_;
    db::Rows heads_;
    std::optional<Pages> pages_;
    db::Rows allPages_;
    std::optional<Order> order_;
    QList<QByteArray> key_;
    QByteArray sortedWithin_;
    QString footerLabel_ = "합계";
    bool sortable_ = true, filling_ = false, justRefused_ = false, keepsToRow_ = false;
    int lineAfter_ = 0; // the row that is gone
};

} // namespace grid
