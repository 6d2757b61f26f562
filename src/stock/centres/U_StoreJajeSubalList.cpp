#include "stock/centres/ledger.h"
#include "stock/centres/screens.h"

ReportScreen* ShowStoreJajeSubalListForm()
{
    using namespace stock::centres;
    using enum Movement;
    return showReport(ledgerReport({
        .name = "TfmStoreJajeSubalList",
        .title = "매장 자재 수불현황",
        .price = Ledger::OfTheStore,
        .filters = storeFilters(ledgerPeriod(), usualClasses),
        .group = "자재 수불 목록",
        .columns = materialColumns(true) +
                   grid::Columns{{"release_unit", "발주단위", grid::Centre.wide(64)},
                                 {"weight_unit", "중량단위", grid::Centre.wide(64)}} +
                   movementColumns({Opening, Receipts, Issues, Produced, Discarded, Other, ReturnsIn,
                                    ReturnsOut, TransfersIn, TransfersOut, Disposals, Corrections, Closing},
                                   grid::Money),
        .excel = "%today%매장자재수불현황",
        .sheet = "매장자재수불현황",
    }));
}
