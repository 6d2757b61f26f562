#include "stock/centres/ledger.h"
#include "stock/centres/screens.h"

ReportScreen* ShowStoreJegoListForm()
{
    using namespace stock::centres;
    return showReport(ledgerReport({
        .name = "TfmStoreJegoList",
        .title = "매장 자재 재고현황",
        .price = Ledger::FirstRelease,
        .brandNarrows = false,
        .filters = storeFilters(ledgerDay(),
                                {.objects = {"EditLargeJajeGroup", "EditMiddleGroupSh", "EditSmallGroupSh"}}),
        .group = "자재 수불 목록",
        .columns = materialColumns(false) + grid::Columns{{"release_unit", "발주단위", grid::Centre.wide(64)},
                                                          {"weight_unit", "중량단위", grid::Centre.wide(64)},
                                                          {"latest_qty", "수량", grid::Money},
                                                          {"latest_sum", "매입금액", grid::Money}},
        .excel = "%today%매장자재재고현황",
        .sheet = "매장자재재고현황",
    }));
}
