// The server of a chain stands in another town. What takes one round trip for each voucher takes minutes
// there.
#include "app/main_window.h"
#include "bench.h"
#include "common/dm.h"
#include "ordering/orders/screens.h"
#include "screen/reports/report.h"

#include <QPushButton>

using bench::Clock, bench::Measurement;

static const Measurement confirmation("Confirming 300 orders: round trips, not ms", 50, [](Clock& clock) {
    constexpr int orders = 300;
    TfmMain window;
    window.start({"HEAD", "demo"});
    tenant().exec(R"(
        insert into erp_store_balju
        select m.* from (select balju_idx from erp_store_balju where jeonpyo_state = 'Y' and store_idx = 'I24010200001' limit 1) one
        join erp_store_balju o using (balju_idx)
        cross join generate_series(1, :orders::integer) i
        cross join lateral jsonb_populate_record(o, jsonb_build_object(
            'balju_idx', 'bench' || i, 'jeonpyo_code', 'bench' || i, 'balju_date', current_date)) m)",
                  {{"orders", orders}});
    ShowStoreBaljuManageForm();
    auto& screen = static_cast<ReportScreen&>(*window.screens().last());
    screen.search();
    screen.grid().model().tickAll(true);
    if (screen.grid().model().tickedRows().size() < orders) throw std::runtime_error("orders are missing");
    clock.start();
    screen.findChild<QPushButton*>("BtnCommand2")->click();
    clock.stop();
    clock.milliseconds = clock.trips;
    clock.waited = 0;
    tenant().exec("delete from erp_store_balju where balju_idx like 'bench%'");
    window.close();
});
