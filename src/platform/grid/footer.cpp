#include "platform/grid/footer.h"

#include "platform/grid/grid.h"
#include "platform/ui/look.h"

#include <QHeaderView>
#include <QPainter>

namespace grid {

FooterRow::FooterRow(Grid& grid) : QWidget(&grid), grid_(grid)
{
    setObjectName("footer");
}

void FooterRow::refresh()
{
    setFixedHeight(rowHeight() * grid_.model_.footerRows());
    setVisible(grid_.hasFooter());
    update();
}

void FooterRow::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.fillRect(rect(), ui::colour::header);
    QFont bold = font();
    bold.setBold(true);
    painter.setFont(bold);
    const int count = grid_.model_.columnCount(), frozen = std::min(grid_.table_.fixedColumns, count);
    for (int row = 0; row < grid_.model_.footerRows(); ++row) {
        paintCells(painter, row, frozen, count);
        paintCells(painter, row, 0, frozen); // these lie on top
        painter.setPen(ui::colour::line);
        painter.drawLine(0, row * rowHeight(), width(), row * rowHeight());
    }
}

int FooterRow::rowHeight() const
{
    return grid_.table_.verticalHeader()->defaultSectionSize() + 1;
}

QString FooterRow::text(int row, int column) const
{
    return grid_.model_.dataLines() > 0 ? grid_.model_.footerText(column, row) : QString();
}

void FooterRow::paintCells(QPainter& painter, int row, int first, int end) const
{
    const QHeaderView& header = *grid_.table_.horizontalHeader();
    const Columns& columns = grid_.model_.columns();
    const int label = labelColumn();
    for (int column = first; column < end; ++column) {
        if (header.isSectionHidden(column)) continue;
        const int left = column < grid_.table_.fixedColumns ? header.sectionPosition(column)
                                                            : header.sectionViewportPosition(column);
        if (left > width()) break;
        QRect cell(left, row * rowHeight() + 1, header.sectionSize(column), rowHeight() - 1);
        QString shown = text(row, column);
        Qt::Alignment alignment = columns[column].format.alignment;
        if (shown.isEmpty() && column == label) { // it takes the room up to the first figure
            shown = grid_.footerLabel(row);
            alignment = Qt::AlignHCenter;
            while (column + 1 < end && columns[column + 1].format.type != Format::Number &&
                   text(row, column + 1).isEmpty())
                cell.setWidth(cell.width() + header.sectionSize(++column));
        }
        painter.fillRect(cell, ui::colour::header);
        painter.setPen(ui::colour::line);
        painter.drawLine(cell.topRight(), cell.bottomRight());
        painter.setPen(palette().color(QPalette::WindowText));
        painter.drawText(cell.adjusted(4, 0, -4, 0), int(alignment | Qt::AlignVCenter), shown);
    }
}

int FooterRow::labelColumn() const
{
    const QHeaderView& header = *grid_.table_.horizontalHeader();
    for (int column = 0; column < header.count(); ++column)
        if (!header.isSectionHidden(column) && !grid_.model_.columns()[column].isTick) return column;
    return -1;
}

} // namespace grid
