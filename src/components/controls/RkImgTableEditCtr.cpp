/*
 * Moves, resizes, marks and removes tiles that are direct children of a layer. The commands take a
 * list of tiles first and then change them one by one; align, equalise and spread calculate along
 * x only and rely on turned to serve y too. Their new bounds go through place, which also marks
 * the tile. Nothing is kept here between calls: selection, geometry and result mode all sit in the
 * tiles.
 */
#include "components/controls/RkImgTableEditCtr.h"

#include <algorithm>

namespace {

using Tiles = QList<TRkImgTableEdit*>;

Tiles tiles(const QWidget* layer)
{
    return layer->findChildren<TRkImgTableEdit*>(Qt::FindDirectChildrenOnly);
}

Tiles selectedTiles(const QWidget* layer, bool tablesOnly = false)
{
    // UseHitTest serves as the selection flag. With tablesOnly, just the design styles 1 and 2
    // stay in the list.
    Tiles found = tiles(layer);
    found.removeIf([=](const TRkImgTableEdit* tile) {
        return !tile->UseHitTest() || (tablesOnly && tile->DesignStyle() != 1 && tile->DesignStyle() != 2);
    });
    return found;
}

void markUpdated(TRkImgTableEdit* tile)
{
    // A delete mark outlasts later edits: a deleted tile that is still selected can be moved or
    // restyled without becoming an update.
    if (tile->ResultMode() != TRkImgTableEdit::ibDelete) tile->SetResultMode(TRkImgTableEdit::ibUpdate);
}

void place(TRkImgTableEdit* tile, const QRect& bounds)
{
    tile->setGeometry(bounds);
    markUpdated(tile);
}

// The commands come in pairs, along x and along y; with the axes exchanged one piece of code serves both.
QRect turned(const QRect& bounds, Qt::Orientation along)
{
    // The exchange is its own inverse, so a second call with the same direction turns a result
    // back into layer coordinates.
    return along == Qt::Horizontal ? bounds : QRect(bounds.y(), bounds.x(), bounds.height(), bounds.width());
}

} // namespace

void TRkImgTableEditCtr::align(QWidget* layer, Qt::Edge side)
{
    const Qt::Orientation along =
        side == Qt::LeftEdge || side == Qt::RightEdge ? Qt::Horizontal : Qt::Vertical;
    const bool toEnd = side == Qt::RightEdge || side == Qt::BottomEdge;
    const Tiles selected = selectedTiles(layer);
    if (selected.size() < 2) return;
    const int room = along == Qt::Horizontal ? layer->width() : layer->height();
    // Starts at the opposite side, so that tiles inside the layer replace it: left edges 30 and 12
    // in a layer 400 wide give 12.
    int edge = toEnd ? 0 : room;
    for (const auto* tile : selected) {
        const QRect bounds = turned(tile->geometry(), along);
        edge = toEnd ? qMax(edge, bounds.x() + bounds.width()) : qMin(edge, bounds.x());
    }
    if (edge >= room) return;
    for (auto* tile : selected) {
        QRect bounds = turned(tile->geometry(), along);
        bounds.moveLeft(toEnd ? edge - bounds.width() : edge);
        place(tile, turned(bounds, along));
    }
}

void TRkImgTableEditCtr::equalise(QWidget* layer, Qt::Orientation along)
{
    const Tiles selected = selectedTiles(layer);
    if (selected.size() < 2) return;
    int size = 1;
    for (const auto* tile : selected)
        if (tile->Boss()) size = turned(tile->geometry(), along).width();
    for (auto* tile : selected) {
        // The reference tile gave the size, so it is neither resized nor marked as updated.
        if (tile->Boss()) continue;
        QRect bounds = turned(tile->geometry(), along);
        bounds.setWidth(size);
        place(tile, turned(bounds, along));
    }
}

void TRkImgTableEditCtr::spread(QWidget* layer, Qt::Orientation along)
{
    Tiles selected = selectedTiles(layer);
    if (selected.size() < 3) return;
    const auto bounds = [along](const TRkImgTableEdit* tile) { return turned(tile->geometry(), along); };
    // The order decides who stays: the first and last tiles keep their places and only those
    // between them move.
    std::ranges::stable_sort(
        selected, {}, [&](const auto* tile) { return std::pair(bounds(tile).x(), bounds(tile).width()); });
    const int start = bounds(selected.first()).x() + bounds(selected.first()).width();
    int free = bounds(selected.last()).x() - start;
    const Tiles between = selected.mid(1, selected.size() - 2);
    for (const auto* tile : between)
        free -= bounds(tile).width();
    // Tiles at 0, 15 and 50 with widths 10, 20 and 10 leave 50 - 10 - 20 = 20 free, so the gap is
    // 20 / 2 = 10 and the middle one moves to 20. A remainder of the division ends up before the
    // last tile; overlapping tiles can make the gap negative.
    const int gap = free / (int(selected.size()) - 1);
    int at = start;
    for (auto* tile : between) {
        QRect next = bounds(tile);
        next.moveLeft(at += gap);
        at += next.width();
        place(tile, turned(next, along));
    }
}

int TRkImgTableEditCtr::GetSelectedCount(const QWidget* layer)
{
    return int(selectedTiles(layer).size());
}

void TRkImgTableEditCtr::CommandAllUnSelect(QWidget* layer)
{
    for (auto* tile : selectedTiles(layer))
        tile->InitTable();
}

void TRkImgTableEditCtr::CommandTablesDesignChange(QWidget* layer, int style)
{
    for (auto* tile : selectedTiles(layer, true)) {
        tile->SetDesignStyle(style);
        markUpdated(tile);
    }
}

void TRkImgTableEditCtr::CommandTablesColorChange(QWidget* layer, int colour)
{
    for (auto* tile : selectedTiles(layer, true)) {
        tile->SetColorStyle(colour);
        markUpdated(tile);
    }
}

int TRkImgTableEditCtr::CommandTablesDelete(QWidget* layer)
{
    const Tiles tables = selectedTiles(layer, true);
    for (auto* tile : tables)
        tile->SetResultMode(TRkImgTableEdit::ibDelete);
    return int(tables.size());
}

TRkImgTableEdit* TRkImgTableEditCtr::CommandTableCopy(const QWidget* layer, QString& message)
{
    const Tiles selected = selectedTiles(layer);
    message.clear();
    if (selected.isEmpty())
        message = "선택한 자료가 없습니다.";
    else if (selected.size() > 1)
        message = "하나의 데이블을 선택후 시도해주십시오.";
    else if (selected.first()->ResultMode() == TRkImgTableEdit::ibDelete)
        message = "삭제한 오브젝은 복사할 수 없습니다.";
    else if (selected.first()->DesignStyle() == 3)
        message = "층아이콘은 삭제할수없습니다.";
    return message.isEmpty() ? selected.first() : nullptr;
}

void TRkImgTableEditCtr::CommandRemoveItems(QWidget* layer, int style)
{
    // The list is separate from the layer's children, so deleting a tile, which takes it out of
    // the layer, doesn't disturb the loop.
    for (auto* tile : tiles(layer))
        if (tile->DesignStyle() == style) delete tile;
}
