#include "platform/ui/tick_combo.h"

#include <QKeyEvent>
#include <QListView>
#include <QStyledItemDelegate>
#include <QStylePainter>
#include <utility>

namespace ui {

TickCombo::TickCombo(QWidget* parent) : QComboBox(parent)
{
    setMaxVisibleItems(20);
    auto* list = new QListView;
    list->setSpacing(2);
    setView(list);
    list->setItemDelegate(new QStyledItemDelegate(list)); // a combo's own one draws the boxes without a frame
    view()->installEventFilter(this);
    view()->viewport()->installEventFilter(this);
}

void TickCombo::addEntry(const QString& text, const QString& code)
{
    addItem(text, code);
    setItemData(count() - 1, Qt::Unchecked, Qt::CheckStateRole);
}

QStringList TickCombo::ticked() const
{
    QStringList codes;
    for (int i = 0; i < count(); ++i)
        if (itemData(i, Qt::CheckStateRole).toInt() == Qt::Checked) codes += itemData(i).toString();
    return codes;
}

void TickCombo::setTicked(const QStringList& codes)
{
    for (int i = 0; i < count(); ++i)
        setItemData(i, codes.contains(itemData(i).toString()) ? Qt::Checked : Qt::Unchecked,
                    Qt::CheckStateRole);
    update();
}

QString TickCombo::text() const
{
    QStringList texts;
    for (int i = 0; i < count(); ++i)
        if (itemData(i, Qt::CheckStateRole).toInt() == Qt::Checked) texts += itemText(i);
    return texts.join(',');
}

void TickCombo::showPopup()
{
    before_ = ticked();
    pressed_ = QModelIndex();
    QComboBox::showPopup();
}

void TickCombo::hidePopup()
{
    const bool wasOpen = view()->isVisible();
    QComboBox::hidePopup();
    update();
    if (wasOpen && ticked() != before_) emit ticksChanged();
}

void TickCombo::paintEvent(QPaintEvent*)
{
    QStylePainter painter(this);
    QStyleOptionComboBox option;
    initStyleOption(&option);
    option.currentText = text().isEmpty() ? "전체" : text();
    painter.drawComplexControl(QStyle::CC_ComboBox, option);
    painter.drawControl(QStyle::CE_ComboBoxLabel, option);
}

bool TickCombo::eventFilter(QObject* watched, QEvent* event)
{
    const QEvent::Type type = event->type();
    const bool isMouse = watched == view()->viewport();
    const auto entry = [&] {
        return view()->indexAt(static_cast<QMouseEvent*>(event)->position().toPoint());
    };
    if (isMouse && (type == QEvent::MouseButtonPress || type == QEvent::MouseButtonDblClick))
        pressed_ = entry();
    const bool isClick = isMouse && type == QEvent::MouseButtonRelease;
    const bool isTyped = watched == view() && type == QEvent::KeyPress &&
                         static_cast<QKeyEvent*>(event)->key() == Qt::Key_Space;
    if (!isClick && !isTyped) return QComboBox::eventFilter(watched, event);
    const QModelIndex index = isClick ? entry() : view()->currentIndex();
    // The list opens below the mouse, whose button is still down then.
    if (isClick && index != std::exchange(pressed_, QModelIndex())) return true;
    const bool on = index.data(Qt::CheckStateRole).toInt() != Qt::Checked;
    view()->model()->setData(index, on ? Qt::Checked : Qt::Unchecked, Qt::CheckStateRole);
    return true;
}

} // namespace ui
