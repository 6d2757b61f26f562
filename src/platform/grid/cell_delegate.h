#pragma once
#include <QStyledItemDelegate>
#include <QTableView>

class QLineEdit;

namespace grid {

Qt::InputMethodHints hintsOf(const QModelIndex& cell);

// Thin lines, a calm current row, and text that never touches them.
class CellDelegate : public QStyledItemDelegate {
  public:
    explicit CellDelegate(QTableView* table) : QStyledItemDelegate(table), table_(*table) {}

    // Takes what was typed. A cell that was refused stays the current one.
    bool finish(QLineEdit* editor, EndEditHint then = NoHint);

    void initStyleOption(QStyleOptionViewItem* option, const QModelIndex& index) const override;
    void paint(QPainter* painter, const QStyleOptionViewItem& option,
               const QModelIndex& index) const override;
    // A cell that is cut, or has several lines, tells its whole text.
    bool helpEvent(QHelpEvent* event, QAbstractItemView* view, const QStyleOptionViewItem& option,
                   const QModelIndex& index) override;
    bool editorEvent(QEvent* event, QAbstractItemModel* model, const QStyleOptionViewItem& option,
                     const QModelIndex& index) override;
    void setModelData(QWidget* editor, QAbstractItemModel* model, const QModelIndex& index) const override;
    QWidget* createEditor(QWidget* parent, const QStyleOptionViewItem& option,
                          const QModelIndex& index) const override;

  protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

  private:
    void paintLabel(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& index,
                    const QColor& colour) const;

    QTableView& table_;
    mutable bool isRefused_ = false;
};

} // namespace grid
