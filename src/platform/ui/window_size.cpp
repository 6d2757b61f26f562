#include "platform/ui/window_size.h"

#include <algorithm>
#include <QBoxLayout>
#include <QDialog>
#include <QEvent>
#include <QHeaderView>
#include <QPushButton>
#include <QScreen>
#include <QScrollArea>
#include <QScrollBar>
#include <QTableView>

namespace ui {

namespace {

// What the grid that is worst off lacks to show all its columns, also beside a scroll bar that is to come.
int missingWidth(const QWidget& window)
{
    int missing = 0;
    for (const QTableView* table : window.findChildren<QTableView*>()) {
        const QHeaderView& header = *table->horizontalHeader();
        const bool liesOnAnother = qobject_cast<QTableView*>(table->parent()); // frozen columns
        if (table->window() != &window || !table->isVisibleTo(&window) || liesOnAnother) continue;
        const bool fillsItsRoom = header.stretchLastSection() || header.stretchSectionCount() > 0;
        const int room = fillsItsRoom ? table->viewport()->width()
                                      : table->width() - table->verticalScrollBar()->sizeHint().width();
        missing = std::max(missing, header.length() - room);
    }
    return missing;
}

// A grid may get only a share of what its window gains, or nothing.
void widenForGrids(QWidget& window, int most)
{
    for (int missing = missingWidth(window); missing > 0 && window.width() < most;) {
        const QSize before = window.size();
        window.resize(std::min(before.width() + missing + 8, most), before.height());
        const int left = missingWidth(window);
        if (left >= missing) return window.resize(before);
        missing = left;
    }
}

bool holdsOnlyButtons(const QLayout* row)
{
    for (int i = 0; row && i < row->count(); ++i)
        if (const QWidget* widget = row->itemAt(i)->widget();
            widget && !qobject_cast<const QPushButton*>(widget))
            return false;
    return row && row->count() > 0;
}

// A dialog that is too high for its screen scrolls, but for the buttons that close it.
void scrollIfTooHigh(QWidget& window)
{
    QLayout* content = window.layout();
    if (!qobject_cast<QDialog*>(&window) || !content ||
        window.minimumSizeHint().height() <= roomFor(window).height())
        return;
    QLayout* buttons = content->itemAt(content->count() - 1)->layout();
    if (holdsOnlyButtons(buttons))
        content->takeAt(content->count() - 1);
    else
        buttons = nullptr;
    QWidget* focus = window.focusWidget();
    auto* inside = new QWidget(&window); // from the start: the order of focus stays
    inside->setLayout(content);
    QScrollArea* area = scrolling(*inside);
    area->setMinimumWidth(
        std::min(inside->minimumSizeHint().width() + area->verticalScrollBar()->sizeHint().width(),
                 roomFor(window).width()));
    auto* rows = new QVBoxLayout(&window);
    rows->setContentsMargins({});
    rows->addWidget(area);
    if (buttons) {
        rows->addLayout(buttons);
        buttons->setContentsMargins(content->contentsMargins());
    }
    if (focus) focus->setFocus();
}

// Only when the window shows are its grids laid out, and its screen known.
class Opening : public QObject {
  public:
    explicit Opening(QWidget& window) : QObject(&window) { window.installEventFilter(this); }

  private:
    bool eventFilter(QObject* watched, QEvent* event) override
    {
        QWidget& window = *static_cast<QWidget*>(watched);
        if (event->type() == QEvent::Polish) scrollIfTooHigh(window);
        if (event->type() != QEvent::Show) return false;
        window.removeEventFilter(this);
        if (!window.isWindow()) return false;
        const QRect room = roomFor(window);
        const QPoint centre = window.geometry().center();
        window.resize(window.size().boundedTo(room.size()));
        widenForGrids(window, room.width());
        if (!window.testAttribute(Qt::WA_Moved)) return false; // it is still to be placed
        const QPoint corner = centre - window.rect().center();
        window.move(std::max(room.left(), std::min(corner.x(), room.right() + 1 - window.width())),
                    std::max(room.top(), std::min(corner.y(), room.bottom() + 1 - window.height())));
        return false;
    }
};

} // namespace

QRect roomFor(const QWidget& window)
{
    constexpr int frame = 4, title = 32; // the desktop tells them only once the window shows
    const QWidget& placed = window.parentWidget() && !window.isVisible() ? *window.parentWidget() : window;
    return placed.screen()->availableGeometry().adjusted(0, 0, -2 * frame, -title - frame);
}

QScrollArea* scrolling(QWidget& content)
{
    struct Area : QScrollArea {
        using QScrollArea::QScrollArea;
        QSize sizeHint() const override
        {
            return widget()->sizeHint().expandedTo(widget()->minimumSize()) +
                   QSize(verticalScrollBar()->sizeHint().width(), 0);
        }
        // Scrolling sideways is for what no screen holds.
        QSize minimumSizeHint() const override
        {
            const int width = std::max(widget()->minimumSizeHint().width(), widget()->minimumWidth()) +
                              verticalScrollBar()->sizeHint().width();
            return {std::min(width, 700), std::min(widget()->minimumSizeHint().height(), 120)};
        }
    };
    auto* area = new Area(content.parentWidget());
    area->setFrameShape(QFrame::NoFrame);
    area->setFocusPolicy(Qt::NoFocus);
    area->setWidgetResizable(true);
    area->setWidget(&content);
    return area;
}

void sizeWindow(QWidget& window, QSize size)
{
    window.resize(size.boundedTo(roomFor(window).size()));
    if (!window.isVisible()) new Opening(window);
}

} // namespace ui
