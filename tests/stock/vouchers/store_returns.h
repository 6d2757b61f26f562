#pragma once
#include "common/options.h"
#include "fixture.h"
#include "stock/vouchers/screens.h"
#include "support/dialog.h"

// What stores send back to head office, or throw away.
class StoreReturns : public VoucherTest {
  protected:
    // One box of 돼지 앞다리살, 10 kg at 74,000.
    static void add(const QString& key, int store, const QString& state,
                    const QString& table = "erp_store_banpum")
    {
        const db::Params voucher{{"key", key}, {"store", QString("I240102%1").arg(store, 5, 10, QChar('0'))}};
        tenant().exec(
            R"(
            insert into :table (balju_idx, jeonpyo_code, store_idx, jeonpyo_state, jeonpyo_kind, balju_date, chulgo_date,
                                center_code, money_sum, tax_sum, total_sum, reg_id, upd_id)
            select :key, :key, :store, :state, 'A', localtimestamp, current_date, erp_controlcenter_idx, 74000, 0, 74000, :user, :user
            from directory.edm_store_erp where erp_store_idx = :store)",
            voucher + db::Params{{"table", db::Name(table)}, {"state", state}, {"user", GetLoginUserIdx()}});
        tenant().exec(R"(
            insert into :table (balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, release_price, tax_sw,
                                money_sum, tax_sum, total_sum)
            values (:key, :key, case when :store > 'I24010200008' then '20001' else '10001' end, 'R', 1, 10, 74000, '1',
                    74000, 0, 74000))",
                      voucher + db::Params{{"table", db::Name(table + "_list")}});
    }
    static QStringList listed(const Screen& screen)
    {
        return test::column(screen, "DBAdvGrid1", "balju_idx");
    }
    // The stock of the centres, that of 강남역점, and its debt.
    static QList<db::Decimal> balances()
    {
        return {stock(), stock("'store', 'I24010200002'"),
                number("select receivable('I24010200002', null, current_date + 9)")};
    }
};
