#include "pos/goods/dialogs.h"
#include "screen/reports/report_windows.h"

namespace pos::goods {

void ShowGoodsHistory(QWidget* parent, const QString& owner, const QString& code)
{
    // Several states may be logged within a second; rows are only ever added.
    static const QByteArray states = QByteArray("select *, ") + goodsTexts + R"(
        from pi_master_history where store_idx = :owner and prod_cd = :code order by create_date desc, ctid desc)";
    grid::Columns columns = grid::Columns{{"CREATE_DATE", "변경날자", grid::Moment}} + goodsColumns();
    columns.removeIf([](const grid::Column& column) { return column.field == "DCCODE_USE1"; });
    const Report history{
        .name = "TfmGoodsHistory",
        .title = "상품이력관리",
        .filters = {},
        .lists = {{.name = "GridHistory",
                   .title = "이력 목록",
                   .columns = columns,
                   .statement = states.constData(),
                   .frozen = 2}},
        .given = {{"owner", owner}, {"code", code}},
        .searchButton = nullptr,
        .fillsAtOnce = true,
    };
    ReportDialog(Reports{.name = history.name,
                         .title = history.title,
                         .tabs = {history},
                         .closeButton = "BtnGoodsRegisterClose"},
                 parent)
        .exec();
}

} // namespace pos::goods
