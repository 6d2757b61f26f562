#include "components/controls/RkImgTableEdit.h"

#include <QApplication>
#include <QMouseEvent>

TRkImgTableEdit::TRkImgTableEdit(QWidget* parent) : QWidget(parent)
{
    setFocusPolicy(Qt::StrongFocus);
    setMouseTracking(true);
    setAttribute(Qt::WA_Hover);
    SetDesignStyle(1);
}

void TRkImgTableEdit::SetDesignStyle(int style)
{
    designStyle = style;
    constexpr QSize icon(60, 59);
    setMinimumSize(style == 1 ? QSize(131, 66) : style == 2 ? QSize(131, 98) : icon);
    setMaximumSize(style == 3 ? icon : QSize(400, 350));
    update();
}

void TRkImgTableEdit::SetFloorNo(int floor)
{
    if (floor > 0) controls::change(this, floorNo, floor);
}

void TRkImgTableEdit::SetUseHitTest(bool on)
{
    controls::change(this, selected, on);
    if (!on) unsetCursor();
}

void TRkImgTableEdit::InitTable()
{
    SetBoss(false);
    SetUseHitTest(false);
}

QString TRkImgTableEdit::caption() const
{
    static const char* const states[] = {"정상", "수정", "신규", "삭제"};
    if (!textVisible) return {};
    const QString state = QString(",") + states[resultMode];
    return designStyle == 3 ? iconText + state : QString("%1층,").arg(floorNo) + iconText + state;
}

void TRkImgTableEdit::paintEvent(QPaintEvent*)
{
    using namespace controls;
    QPainter painter(this);
    QFont bold = QApplication::font();
    bold.setBold(true);
    painter.setFont(bold);
    if (!isEnabled()) painter.setOpacity(0.6);
    painter.setPen(use ? QColor(0xc0, 0, 0) : palette().color(QPalette::Disabled, QPalette::Text));
    if (designStyle == 1 || designStyle == 2) {
        const Shape shape = designStyle == 1 ? Shape::Box : Shape::Circle;
        drawFitted(painter, drawTable(painter, *this, shape, colorStyle), Qt::AlignCenter | Qt::TextWordWrap,
                   caption());
    } else if (designStyle == 3) {
        drawFloorIcon(painter, drawTable(painter, *this, Shape::Box, 0), colorStyle, caption());
    } else {
        painter.setRenderHint(QPainter::SmoothPixmapTransform);
        painter.drawPixmap(rect(), pic);
    }
    drawFocus(painter, *this, rect());
    if (!selected) return;
    const QColor accent = palette().color(QPalette::Active, QPalette::Highlight); // also behind a dialog
    painter.setPen(QPen(accent, 1, Qt::DashLine));
    painter.drawRect(rect().adjusted(2, 2, -3, -3));
    painter.setPen(accent);
    painter.setBrush(boss ? accent : palette().color(QPalette::Base));
    for (const int x : {0, width() - grip})
        for (const int y : {0, height() - grip})
            painter.drawRect(x, y, grip - 1, grip - 1);
}

Qt::Edges TRkImgTableEdit::edgesAt(QPoint point) const
{
    Qt::Edges edges;
    if (minimumSize() == maximumSize()) return edges;
    if (point.x() < grip)
        edges |= Qt::LeftEdge;
    else if (width() - point.x() < grip)
        edges |= Qt::RightEdge;
    if (point.y() < grip)
        edges |= Qt::TopEdge;
    else if (height() - point.y() < grip)
        edges |= Qt::BottomEdge;
    return edges;
}

// The bounds after the edges, or the whole tile, were pulled that far.
QRect TRkImgTableEdit::pulled(const QRect& bounds, Qt::Edges edges, QPoint by) const
{
    if (!edges) return bounds.translated(by);
    const auto growth = [&](Qt::Edge near, Qt::Edge far, int way) {
        return edges & near ? -way : edges & far ? way : 0;
    };
    QSize size(growth(Qt::LeftEdge, Qt::RightEdge, by.x()), growth(Qt::TopEdge, Qt::BottomEdge, by.y()));
    size = (bounds.size() + size).expandedTo(minimumSize()).boundedTo(maximumSize());
    return {QPoint(edges & Qt::LeftEdge ? bounds.right() + 1 - size.width() : bounds.left(),
                   edges & Qt::TopEdge ? bounds.bottom() + 1 - size.height() : bounds.top()),
            size};
}

void TRkImgTableEdit::mousePressEvent(QMouseEvent* event)
{
    const Qt::Edges edges = selected ? edgesAt(event->pos()) : Qt::Edges();
    const int slack = selected ? 0 : QApplication::startDragDistance();
    if (!selected) emit OnMouseDown(event->button(), event->modifiers());
    if (selected && event->button() == Qt::LeftButton)
        drag = Drag{event->globalPosition().toPoint(), geometry(), edges, slack};
}

void TRkImgTableEdit::mouseMoveEvent(QMouseEvent* event)
{
    if (drag) {
        const QPoint by = event->globalPosition().toPoint() - drag->from;
        if (by.manhattanLength() < drag->slack) return;
        drag->slack = 0;
        setGeometry(pulled(drag->bounds, drag->edges, by));
    } else if (selected) {
        const Qt::Edges edges = edgesAt(event->pos());
        const bool across = edges & (Qt::LeftEdge | Qt::RightEdge),
                   along = edges & (Qt::TopEdge | Qt::BottomEdge);
        const bool falling =
            edges == (Qt::LeftEdge | Qt::TopEdge) || edges == (Qt::RightEdge | Qt::BottomEdge);
        setCursor(across && along ? (falling ? Qt::SizeFDiagCursor : Qt::SizeBDiagCursor)
                  : across        ? Qt::SizeHorCursor
                  : along         ? Qt::SizeVerCursor
                                  : Qt::SizeAllCursor);
    }
}

void TRkImgTableEdit::mouseReleaseEvent(QMouseEvent*)
{
    drag.reset();
}

void TRkImgTableEdit::keyPressEvent(QKeyEvent* event)
{
    static const QHash<int, QPoint> ways{
        {Qt::Key_Left, {-1, 0}}, {Qt::Key_Right, {1, 0}}, {Qt::Key_Up, {0, -1}}, {Qt::Key_Down, {0, 1}}};
    const Qt::KeyboardModifiers modifiers = event->modifiers();
    if (selected && ways.contains(event->key())) {
        const Qt::Edges edges = modifiers & Qt::ShiftModifier ? Qt::RightEdge | Qt::BottomEdge : Qt::Edges();
        setGeometry(
            pulled(geometry(), edges, ways[event->key()] * (modifiers & Qt::ControlModifier ? 10 : 1)));
    } else if (!selected && event->key() == Qt::Key_Space) {
        emit OnMouseDown(Qt::LeftButton, modifiers);
    } else {
        QWidget::keyPressEvent(event);
    }
}

void TRkImgTableEdit::moveEvent(QMoveEvent*)
{
    settle();
}

void TRkImgTableEdit::resizeEvent(QResizeEvent*)
{
    settle();
}

void TRkImgTableEdit::settle()
{
    if (AutoPosCheck && parentWidget()) {
        const QSize layer = parentWidget()->size();
        const QPoint inside(qMax(0, qMin(x(), layer.width() - width() / 2)),
                            qMax(0, qMin(y(), layer.height() - height() / 2)));
        if (inside != pos()) return move(inside);
    }
    if (selected) emit OnPanelMoved(geometry());
}
