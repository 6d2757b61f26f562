#include "finance/words.h"

#include "common/login.h"
#include "common/lookups.h"
#include "platform/ui/look.h"
#include "platform/ui/message.h"

namespace finance {

grid::Style totalsInBold(const db::Row& row)
{
    return row.isNull("is_total") ? grid::Style() : grid::Style{ui::colour::subtotal, {}, true};
}

void mergeGroups(grid::Grid& grid)
{
    QObject::connect(&grid, &grid::Grid::filled, &grid, [&grid] {
        const grid::Model& model = grid.model();
        const auto groupOf = [&](int line) { return model.row(line).text(model.breaks().first().field); };
        grid.table().clearSpans();
        for (int first = 0, end = 0; first < grid.lineCount(); first = end) {
            while (end < grid.lineCount() && groupOf(end) == groupOf(first))
                ++end;
            for (int column = 0; column < model.columnCount(); ++column) {
                const int width = column == 0 && model.text(first, 1).isEmpty() ? 2 : 1;
                if (model.columns()[column].isOncePerGroup && (end - first) * width > 1)
                    grid.table().setSpan(first, column, end - first, width);
            }
        }
    });
}

std::function<void(ReportScreen&)> exportWhenFilled(const char* field)
{
    return [field](ReportScreen& screen) {
        const db::Rows& rows = screen.grid().model().rows();
        if (rows.isEmpty() || rows.first().isNull(field))
            ShowMsg("엑셀에 저장할 데이터가 없습니다.");
        else
            screen.exportList();
    };
}

QDate businessDay()
{
    return readRows("select business_day() as today").first().date("today");
}

bool maySeeProfits()
{
    if (GetLoginType() == ltVendor) ShowMsg("권한이 없습니다.");
    return GetLoginType() != ltVendor;
}

} // namespace finance
