#include "common/options.h"
#include "stock/centres/ledger.h"
#include "stock/centres/screens.h"

ReportScreen* ShowCenterJajeSubalListForm()
{
    using namespace stock::centres;
    using enum Movement;
    return showReport(ledgerReport({
        .name = "TfmCenterJajeSubalList",
        .title = "센터 자재 수불현황",
        .price = Ledger::Purchase,
        .filters = centreFilters(ledgerPeriod(), usualClasses,
                                 filter::choice("has_stock", "OptionJegoState", "재고유무",
                                                {{"Y", "있음"}, {"N", "없음"}, {"", "전체"}}, "Y")),
        .columns = materialColumns(true) + grid::Columns{{"unit_name", "단위", grid::Centre.wide(60)}} +
                   movementColumns(
                       {Opening, Receipts, Issues, ReturnsIn, ReturnsOut, Disposals, Corrections, Closing},
                       GetQtyDisplayFormat()),
        .excel = "%today%센터자재수불현황",
        .sheet = "센터자재수불현황",
    }));
}
