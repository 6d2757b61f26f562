/*
 * Draws a horizontal table header whose captions may stand in several rows, split at '|', with
 * equal upper captions of neighbours joined into one cell. refresh() counts the rows into rows_,
 * on which the height, painting, tips and makeRoomForCaptions() rest, so it has to run first
 * whenever the captions change. spanOf() tells painting, widening and tips alike how far a joined
 * cell reaches. Captions and ticks are read from the model each time, and a click over a tick
 * column goes back to it through tickAll().
 */
#include "platform/grid/header.h"

#include "platform/ui/look.h"

#include <QMouseEvent>
#include <QPainter>
#include <QToolTip>

namespace grid {

void showTip(const QPoint& mouse, const QString& text, QWidget* widget, const QRect& place)
{
    // The p element makes the tip rich text, in which pre-wrap keeps line breaks and runs of
    // blanks. Escaping keeps typed markup characters from being read as such.
    QToolTip::showText(mouse, "<p style='white-space: pre-wrap'>" + text.toHtmlEscaped() + "</p>", widget,
                       place);
}

Header::Header(Model& model, QWidget* parent) : QHeaderView(Qt::Horizontal, parent), model_(model)
{
    // A header that is made by hand is not clickable by default, and without this it would not
    // report clicks on its sections.
    setSectionsClickable(true);
    setHighlightSections(false);
    setMinimumSectionSize(24);
}

QStringList Header::parts(int section) const
{
    // Even an empty caption gives one part, so callers may rely on a last part.
    return model_.columns()[section].caption.split('|');
}

// An upper caption spreads over all neighbours with the same captions down to its row: the first and the
// last.
std::pair<int, int> Header::spanOf(int section, int row) const
{
    const QStringList own = parts(section);
    const auto same = [&](int neighbour) {
        const QStringList other = parts(neighbour);
        // A last part is never joined, as both captions need one more part below this row.
        // "Price|Net" and "Price|Gross" share row 0 (2 > 1), but stand alone in row 1 (2 > 2
        // fails).
        return std::min(own.size(), other.size()) > row + 1 && other.mid(0, row + 1) == own.mid(0, row + 1);
    };
    int first = section, last = section;
    while (first > 0 && same(first - 1))
        --first;
    while (last + 1 < count() && same(last + 1))
        ++last;
    return {first, last};
}

int Header::widthOf(const QString& caption) const
{
    // size() breaks at newlines, so this is the width of the widest line, plus some room at the
    // sides.
    return fontMetrics().size(0, caption).width() + 12;
}

void Header::makeRoomForCaptions()
{
    constexpr int most = 260; // a sentence is read in its tip
    // The lowest row cannot hold an upper caption, hence - 2. Going upwards lets each row count
    // the widening already done for the rows below it.
    for (int row = rows_ - 2; row >= 0; --row)
        for (int section = 0; section < count(); ++section) {
            const QStringList own = parts(section);
            if (own.size() <= row + 1) continue;
            const int last = spanOf(section, row).second;
            int missing = std::min(widthOf(own[row]), most);
            QList<int> shown;
            for (int below = section; below <= last; ++below) {
                missing -= sectionSize(below);
                if (!isSectionHidden(below)) shown += below;
            }
            // The share is rounded up so that the caption surely fits: 10 missing pixels over 3
            // columns give 9 / 3 + 1 = 4 each. Hidden columns get none.
            if (missing > 0)
                for (const int below : shown)
                    resizeSection(below, sectionSize(below) + (missing - 1) / int(shown.size()) + 1);
            // The rest of the span has the same caption and is done.
            section = last;
        }
}

void Header::refresh()
{
    rows_ = 1;
    for (int i = 0; i < count(); ++i)
        rows_ = std::max(rows_, int(parts(i).size()));
    updateGeometry();
    emit geometriesChanged(); // the table makes room for them
    viewport()->update();
}

int Header::captionHeight() const
{
    int lines = 1;
    // All rows get the same height, so the caption with the most newlines decides for the whole
    // header.
    for (int i = 0; i < count(); ++i)
        lines = std::max(lines, int(model_.columns()[i].caption.count('\n')) + 1);
    return fontMetrics().lineSpacing() * lines + 9;
}

QSize Header::sizeHint() const
{
    return {QHeaderView::sizeHint().width(), captionHeight() * rows_};
}

void Header::paintSection(QPainter* painter, const QRect& rect, int section) const
{
    const QStringList own = parts(section);
    painter->save();
    // Each section draws the whole joined cell, centred text included, but only its own slice gets
    // through the clip. The slices of neighbours add up to one caption.
    painter->setClipRect(rect);
    for (int row = 0; row < int(own.size()); ++row) {
        const bool isLast = row + 1 == own.size();
        const auto [first, last] = spanOf(section, row);
        const int left = sectionViewportPosition(first);
        const int right = sectionViewportPosition(last) + sectionSize(last);
        const int top = row * rect.height() / rows_;
        // The last part reaches down to the bottom. With rows_ = 3 and a height of 60, a caption
        // of two parts takes 0 to 20 and 20 to 60.
        const int bottom = isLast ? rect.height() : (row + 1) * rect.height() / rows_;
        const QRect cell(left, top, right - left, bottom - top);
        painter->fillRect(cell, ui::colour::header);
        painter->setPen(ui::colour::line);
        painter->drawLine(cell.bottomLeft(), cell.bottomRight());
        painter->drawLine(cell.topRight(), cell.bottomRight());

        const Column& column = model_.columns()[section];
        if (isLast && column.isTick) {
            QStyleOptionButton box;
            const int size = style()->pixelMetric(QStyle::PM_IndicatorWidth, nullptr, this);
            box.rect = QRect(cell.center() - QPoint(size / 2, size / 2), QSize(size, size));
            const qsizetype ticked = model_.tickedRows().size();
            // Zero is tested first, so that a grid without rows shows an empty box, not a ticked
            // one.
            box.state = QStyle::State_Enabled | (ticked == 0                    ? QStyle::State_Off
                                                 : ticked == model_.dataLines() ? QStyle::State_On
                                                                                : QStyle::State_NoChange);
            style()->drawPrimitive(QStyle::PE_IndicatorCheckBox, &box, painter, this);
            continue;
        }
        QRect space = cell.adjusted(3, 0, -3, 0);
        if (isLast && isSortIndicatorShown() && sortIndicatorSection() == section) {
            const QPoint tip(cell.right() - 8, cell.center().y());
            // y grows downwards: at -1 the base lies 2 below the centre and the apex 3 above it,
            // so ascending points up.
            const int up = sortIndicatorOrder() == Qt::AscendingOrder ? -1 : 1;
            painter->setRenderHint(QPainter::Antialiasing);
            painter->setBrush(ui::colour::accent);
            painter->setPen(Qt::NoPen);
            painter->drawPolygon(
                QPolygon({tip + QPoint(-4, -2 * up), tip + QPoint(4, -2 * up), tip + QPoint(0, 3 * up)}));
            space.setRight(space.right() - 11);
        }
        QFont font = this->font();
        font.setBold(isLast && column.isMarked);
        painter->setFont(font);
        painter->setPen(isLast && column.isMarked ? ui::colour::warning
                                                  : palette().color(QPalette::WindowText));
        // One that is cut keeps its beginning.
        const bool isCut = !isLast && widthOf(own[row]) > cell.width();
        painter->drawText(space, Qt::AlignCenter,
                          isCut ? fontMetrics().elidedText(own[row], Qt::ElideRight, space.width())
                                : own[row]);
    }
    painter->restore();
}

bool Header::viewportEvent(QEvent* event)
{
    if (event->type() != QEvent::ToolTip) return QHeaderView::viewportEvent(event);
    const auto& help = *static_cast<QHelpEvent*>(event);
    const int section = logicalIndexAt(help.pos());
    if (section < 0) return false;
    const QStringList own = parts(section);
    // Below its last part a caption has no further rows, so the row is held to that part, which
    // fills the rest of the height.
    const int row = std::clamp(help.y() * rows_ / height(), 0, int(own.size()) - 1);
    const auto [first, last] = spanOf(section, row);
    const QRect cell(sectionViewportPosition(first), 0,
                     sectionPosition(last) + sectionSize(last) - sectionPosition(first), height());
    if (widthOf(own[row]) > cell.width()) showTip(help.globalPos(), own[row], viewport(), cell);
    return true;
}

void Header::mouseReleaseEvent(QMouseEvent* event)
{
    const int section = logicalIndexAt(event->position().toPoint());
    // The split cursor means that the mouse is on the edge between two sections, where a release
    // ends a resize and must not change ticks.
    const bool onTicks =
        section >= 0 && model_.columns()[section].isTick && cursor().shape() != Qt::SplitHCursor;
    // Only when all rows are ticked does a click clear them; a partly ticked grid becomes fully
    // ticked.
    if (onTicks) model_.tickAll(model_.tickedRows().size() < model_.dataLines());
    QHeaderView::mouseReleaseEvent(event);
}

} // namespace grid
