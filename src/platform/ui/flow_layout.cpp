#include "platform/ui/flow_layout.h"

#include <QWidget>

namespace ui {

static constexpr int horizontalGap = 10, verticalGap = 4;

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
    int groupWidth = -horizontalGap;
    for (int i = std::max(group_, 0); i < count(); ++i)
        if (!items_[i]->isEmpty()) groupWidth += items_[i]->sizeHint().width() + horizontalGap;
    for (int i = 0; i < count(); ++i) {
        QLayoutItem* item = items_[i];
        if (item->isEmpty()) continue;
        const QSize size = item->sizeHint();
        const int needed = i == group_ && groupWidth <= space.width() ? groupWidth : size.width();
        if (x > space.x() && x + needed > space.right() + 1) {
            x = space.x();
            y += height + verticalGap;
            height = 0;
        }
        if (apply) item->setGeometry({QPoint(x, y), size});
        x += size.width() + horizontalGap;
        height = std::max(height, size.height());
    }
    return y + height - rect.y() + margins.bottom();
}

} // namespace ui
