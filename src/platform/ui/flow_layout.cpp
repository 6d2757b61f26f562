#include "platform/ui/flow_layout.h"

#include <QWidget>

namespace ui {

FlowLayout::FlowLayout(QWidget* parent, int horizontalGap, int verticalGap)
    : QLayout(parent), horizontalGap_(horizontalGap), verticalGap_(verticalGap)
{
}

FlowLayout::~FlowLayout()
{
    qDeleteAll(items_);
}

QSize FlowLayout::minimumSize() const
{
    QSize size;
    for (const QLayoutItem* item : items_)
        if (!item->isEmpty()) size = size.expandedTo(item->minimumSize());
    const QMargins margins = contentsMargins();
    return size + QSize(margins.left() + margins.right(), margins.top() + margins.bottom());
}

void FlowLayout::setGeometry(const QRect& rect)
{
    QLayout::setGeometry(rect);
    arrange(rect, true);
}

int FlowLayout::arrange(const QRect& rect, bool apply) const
{
    const QMargins margins = contentsMargins();
    const QRect space = rect.marginsRemoved(margins);
    int x = space.x(), y = space.y(), height = 0;
    for (QLayoutItem* item : items_) {
        if (item->isEmpty()) continue;
        const QSize size = item->sizeHint();
        if (x > space.x() && x + size.width() > space.right() + 1) {
            x = space.x();
            y += height + verticalGap_;
            height = 0;
        }
        if (apply) item->setGeometry({QPoint(x, y), size});
        x += size.width() + horizontalGap_;
        height = std::max(height, size.height());
    }
    return y + height - rect.y() + margins.bottom();
}

} // namespace ui
