#include "platform/grid/cell_delegate.h"

#include "platform/grid/header.h"
#include "platform/grid/model.h"
#include "platform/ui/look.h"

#include <QKeyEvent>
#include <QLineEdit>
#include <QPainter>
#include <QPointer>

namespace grid {

Qt::InputMethodHints hintsOf(const QModelIndex& cell)
{
    const auto* model = qobject_cast<const Model*>(cell.model());
    const bool isNumber = (cell.flags() & Qt::ItemIsEditable) && model &&
                          model->format(cell.row(), cell.column()).type == Format::Number;
    return isNumber ? Qt::ImhFormattedNumbersOnly : Qt::ImhNone;
}

bool CellDelegate::finish(QLineEdit* editor, EndEditHint then)
{
    isRefused_ = false;
    const QPointer<QLineEdit> open = editor; // a message lets the rows be read anew
    emit commitData(editor);
    if (!open) return !isRefused_;
    emit closeEditor(editor, isRefused_ ? NoHint : then);
    return !isRefused_;
}

void CellDelegate::initStyleOption(QStyleOptionViewItem* option, const QModelIndex& index) const
{
    QStyledItemDelegate::initStyleOption(option, index);
    // A colour with a meaning keeps it on the current row.
    const QColor colour = index.data(Qt::ForegroundRole).value<QColor>();
    if ((option->state & QStyle::State_Selected) && colour.isValid()) {
        option->palette.setColor(QPalette::Inactive, QPalette::HighlightedText, colour);
        option->palette.setColor(QPalette::Active, QPalette::HighlightedText, colour.lighter(170));
    }
    if (index.flags() & Qt::ItemIsUserCheckable) option->decorationAlignment = Qt::AlignCenter;
}

static void paintBar(QPainter* painter, const QRect& cell, const QModelIndex& index)
{
    const auto& model = static_cast<const Model&>(*index.model());
    if (!model.columns()[index.column()].hasBar || !model.isData(index.row())) return;
    const double percent = std::clamp(model.stored(index.row(), index.column()).toDouble(), 0.0, 100.0);
    QRect bar = cell.adjusted(2, 3, -2, -3);
    bar.setWidth(qRound(bar.width() * percent / 100));
    QColor colour = ui::colour::accent;
    colour.setAlpha(70);
    painter->fillRect(bar, colour);
}

void CellDelegate::paint(QPainter* painter, const QStyleOptionViewItem& option,
                         const QModelIndex& index) const
{
    const QColor label = index.data(Model::LabelRole).value<QColor>();
    if (label.isValid()) return paintLabel(painter, option, index, label);
    if (!(index.flags() & Qt::ItemIsUserCheckable)) {
        QStyledItemDelegate::paint(painter, option, index);
        paintBar(painter, option.rect, index);
        // Where typing goes.
        if (!(option.state & QStyle::State_HasFocus) || !(index.flags() & Qt::ItemIsEditable)) return;
        painter->setPen(Qt::white);
        painter->drawRect(option.rect.adjusted(1, 1, -2, -2));
        return;
    }
    QStyleOptionViewItem plain = option;
    initStyleOption(&plain, index);
    plain.features &= ~QStyleOptionViewItem::HasCheckIndicator;
    const QStyle& style = *option.widget->style();
    style.drawControl(QStyle::CE_ItemViewItem, &plain, painter, option.widget);
    QStyleOptionButton box;
    const int size = style.pixelMetric(QStyle::PM_IndicatorWidth, nullptr, option.widget);
    box.rect = QRect(option.rect.center() - QPoint(size / 2, size / 2), QSize(size, size));
    box.state =
        QStyle::State_Enabled |
        (index.data(Qt::CheckStateRole).toInt() == Qt::Checked ? QStyle::State_On : QStyle::State_Off);
    style.drawPrimitive(QStyle::PE_IndicatorCheckBox, &box, painter, option.widget);
}

bool CellDelegate::helpEvent(QHelpEvent* event, QAbstractItemView* view, const QStyleOptionViewItem& option,
                             const QModelIndex& index)
{
    const QString text = index.data().toString();
    if (text.isEmpty() || (!text.contains('\n') && sizeHint(option, index).width() <= option.rect.width()))
        return QStyledItemDelegate::helpEvent(event, view, option, index);
    showTip(event->globalPos(), text, view->viewport(), option.rect);
    return true;
}

bool CellDelegate::editorEvent(QEvent* event, QAbstractItemModel* model, const QStyleOptionViewItem& option,
                               const QModelIndex& index)
{
    if (!(index.flags() & Qt::ItemIsUserCheckable))
        return QStyledItemDelegate::editorEvent(event, model, option, index);
    const bool pressed = event->type() == QEvent::MouseButtonRelease &&
                         static_cast<QMouseEvent*>(event)->button() == Qt::LeftButton;
    const bool typed =
        event->type() == QEvent::KeyPress && static_cast<QKeyEvent*>(event)->key() == Qt::Key_Space;
    if (!pressed && !typed) return false;
    return model->setData(index,
                          index.data(Qt::CheckStateRole).toInt() == Qt::Checked ? Qt::Unchecked : Qt::Checked,
                          Qt::CheckStateRole);
}

void CellDelegate::setModelData(QWidget* editor, QAbstractItemModel* model, const QModelIndex& index) const
{
    // Only looking into a cell confirms nothing.
    const auto* lines = qobject_cast<const Model*>(model);
    const auto* edit = qobject_cast<const QLineEdit*>(editor);
    if (lines && edit && lines->columns()[index.column()].isConfirmable && !edit->isModified()) return;
    if (!edit) return QStyledItemDelegate::setModelData(editor, model, index);
    const QPointer<QWidget> open = editor;
    isRefused_ = !model->setData(index, edit->text());
    // The window gets the keyboard back from a message only later, when this cell is gone.
    if (open && !editor->hasFocus() && editor->window()->focusWidget() == editor) table_.setFocus();
}

QWidget* CellDelegate::createEditor(QWidget* parent, const QStyleOptionViewItem& option,
                                    const QModelIndex& index) const
{
    QWidget* editor = QStyledItemDelegate::createEditor(parent, option, index);
    auto* line = qobject_cast<QLineEdit*>(editor);
    if (!line) return editor;
    line->setAlignment(Qt::Alignment(index.data(Qt::TextAlignmentRole).toInt()));
    line->setInputMethodHints(hintsOf(index));
    // Who has scrolled away sees what is typed. Later: Qt places the editor first.
    QMetaObject::invokeMethod(
        line, [this] { table_.scrollTo(table_.currentIndex()); }, Qt::QueuedConnection);
    return editor;
}

bool CellDelegate::eventFilter(QObject* watched, QEvent* event)
{
    auto* editor = qobject_cast<QLineEdit*>(watched);
    // Behind another window the cell stays open: its user comes back and types on.
    if (editor && event->type() == QEvent::FocusOut &&
        static_cast<QFocusEvent*>(event)->reason() == Qt::ActiveWindowFocusReason)
        return false;
    // Qt would pass Enter on to the table, and close the cell only after the keys that were typed ahead.
    const int key = editor && event->type() == QEvent::KeyPress ? static_cast<QKeyEvent*>(event)->key() : 0;
    if (key == Qt::Key_Return || key == Qt::Key_Enter)
        finish(editor);
    else if (key == Qt::Key_Tab || key == Qt::Key_Backtab)
        finish(editor, key == Qt::Key_Tab ? EditNextItem : EditPreviousItem);
    else
        return QStyledItemDelegate::eventFilter(watched, event);
    return true;
}

void CellDelegate::paintLabel(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& index,
                              const QColor& colour) const
{
    QStyleOptionViewItem plain = option;
    initStyleOption(&plain, index);
    const QString text = plain.text;
    plain.text.clear();
    option.widget->style()->drawControl(QStyle::CE_ItemViewItem, &plain, painter, option.widget);
    painter->save();
    painter->setRenderHint(QPainter::Antialiasing);
    painter->setPen(Qt::NoPen);
    painter->setBrush(colour);
    const QRectF field = QRectF(option.rect).adjusted(5, 2.5, -5, -2.5);
    painter->drawRoundedRect(field, 3, 3);
    painter->setPen(Qt::white);
    painter->drawText(field, Qt::AlignCenter, text);
    painter->restore();
}

} // namespace grid
