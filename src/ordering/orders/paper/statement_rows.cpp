#include "ordering/orders/paper/statement_rows.h"

#include "common/dm.h"
#include "common/franchise_group.h"
#include "common/keys.h"
#include "common/login.h"
#include "common/lookups.h"
#include "common/money.h"
#include "common/options.h"
#include "common/switches.h"

namespace ordering::orders {

namespace {

const char* writerOf(StatementKind kind, bool isGroupMaster)
{
    switch (kind) {
    case StatementKind::Order:
        return isGroupMaster ? "insert_erpstorebalju_prntemp2" : "insert_erpstorebalju_prntemp";
    case StatementKind::Return:
        return isGroupMaster ? "insert_erpstorebanpum_prntemp2" : "insert_erpstorebanpum_prntemp";
    case StatementKind::Disposal:
        break;
    }
    return isGroupMaster ? "insert_erpstoredisuse_prntemp2" : "insert_erpstoredisuse_prntemp";
}

} // namespace

void clearPrintRows(const QString& key)
{
    clearWorkTable("erp_store_balju_prn_temp", "group_idx", key);
}

void writePapers(const QByteArray& targets, const QByteArray& writer, const db::Params& params,
                 const std::function<void()>& finish)
{
    const QByteArray statement = "with recursive target as materialized ("
                                 "select t.*, row_number() over () as number from (" +
                                 targets + " offset :first limit :count) t" + R"(
        ), paper (number, next_group, last_row) as (
            select 0::bigint, :group::integer, :row::integer
            union all
            select t.number, w.arg_return_group_no + 2, w.arg_return_idx_no
            from paper join target t on t.number = paper.number + 1 cross join lateral )" +
                                 writer + " w) select * from paper order by number desc limit 1";
    int group = 1, row = 0;
    const auto write = [&](int first, int count) {
        db::Transaction transaction(tenant());
        const db::Params place{{"first", first}, {"count", count}, {"group", group}, {"row", row}};
        const db::Row last = tenant().query(statement, params + place).first();
        if (finish) finish();
        transaction.commit();
        group = last.integer("next_group");
        row = last.integer("last_row");
        return last.integer("number") > 0;
    };
    try {
        write(0, std::numeric_limits<int>::max());
    } catch (const db::ConnectionLost&) {
        throw;
    } catch (const db::Error&) {
        for (int first = 0; write(first, 1); ++first) {
        }
    }
}

StatementRows::StatementRows(StatementKind kind, bool fullPage)
    : kind_(kind),
      fullPage_(fullPage),
      isGroupMaster_(IsGroupMasterLogin()),
      rows_(GetSeqValue(isGroupMaster_ ? "G" : "T", "ERPSTOREBALJUPRNTMP"), clearPrintRows),
      supplier_(IsStoreLogin() || BaljuSupplierOption.is("FRANCHISE") ? "FRANCHISE" : "CENTER"),
      order_(GoodsSortOption.is("CODE_SORT") ? "SORT_CODE" : "SORT_NAME")
{
}

void StatementRows::BuildRowsFromGroupTemp(const QString& groupTempIdx)
{
    write(R"(select data_idx as voucher, info1 as master, info2 as member
             from erp_group_temp where group_temp_idx = :chosen order by seq)",
          {"chosen", groupTempIdx});
}

void StatementRows::BuildRowsFromList(const QStringList& vouchers)
{
    write(R"(select voucher, null as master, null as member
             from unnest(:chosen::text[]) with ordinality v (voucher, seq) order by seq)",
          {"chosen", vouchers});
}

void StatementRows::write(const QByteArray& vouchers, const db::Param& chosen)
{
    if (!rows_) return;
    const auto hidePrices = [this] {
        if (fullPage_ || IsMoneyShown(MoneyOf::StoreVouchers)) return;
        tenant().exec(R"(update erp_store_balju_prn_temp
            set release_price = 0, money_sum = 0, tax_sum = 0, total_sum = 0
            where group_idx = :key and count_no is not null)",
                      {{"key", rows_.key()}});
    };
    const QByteArray members =
        isGroupMaster_ ? "arg_master_franchise_idx => master, arg_franchise_idx => member, " : "";
    writePapers(vouchers, ":writer(" + members + R"(
                    arg_group_idx => :key, arg_group_no => next_group, arg_idx_no => last_row, arg_jeonpyo_idx => voucher,
                    arg_print_option => :option, arg_fran_or_center => :supplier, arg_sort_name => :order))",
                {chosen,
                 {"writer", db::Name(writerOf(kind_, isGroupMaster_))},
                 {"key", rows_.key()},
                 {"option", fullPage_ ? 1 : 0},
                 {"supplier", supplier_},
                 {"order", order_}},
                hidePrices);
}

db::Rows StatementRows::OpenStatementReport(bool bothCopies) const
{
    return readRows(R"(select * from erp_store_balju_prn_temp
        where group_idx = :key and (group_no % 2 = 1 or :both)
        order by group_no, idx)",
                    {{"key", rows_.key()}, {"both", bothCopies}});
}

QHash<QString, StatementNotes> StatementRows::LoadNotes() const
{
    QHash<QString, StatementNotes> notes;
    const db::Rows rows = readRows(
        R"(
        with line as materialized (
            select v.balju_idx, v.member_idx, l.*
            from (select distinct balju_idx, franchise_idx as member_idx from erp_store_balju_prn_temp
                  where group_idx = :key and balju_idx is not null) v
            cross join lateral statement_lines(
                :kind, v.balju_idx, case when v.member_idx is not null then :franchise end, v.member_idx,
                with_debt => false) l)
        select n.*, store_virtual_account(n.store_idx) as virtual_account from (
            select distinct on (l.balju_idx, l.member_idx)
                   l.balju_idx, l.member_idx as franchise_idx, l.store_idx, l.note, s.tel_no,
                   concat_ws(' ', car.baesongcar_name, car.baesongcar_gisa_tel) as delivery,
                   bank.bank_name || ' (' || bank.bank_account || ') ' as bank_account, bill.print_bill_text
            from line l
            left join directory.ecm_store_info s using (store_idx)
            left join directory.edm_store_erp e on e.erp_store_idx = l.store_idx
            left join ecm_baesongcar_all car on car.franchise_idx = l.franchise_idx and car.baesongcar_code = e.baesongcar_cd
            left join lateral (
                select bank_name, bank_account from ecm_bankbook_all b
                where b.franchise_idx = l.franchise_idx
                  and case when :per_center
                           then b.bank_fran_or_store = '3' and b.bank_use_yn = 'Y' and b.bank_store_idx = l.center_code
                           else b.bank_fran_or_store = '1' and b.bankbook_code = l.bankbook_code end
                order by b.reg_date desc nulls last limit 1) bank on true
            left join edm_jaje_master_etc etc
                on etc.franchise_idx = :franchise and etc.jaje_code = l.jaje_code and etc.print_bill_use = 1
               and (l.member_idx is null or is_groups('jaje_code', l.jaje_code))
            left join erp_jaje_master_bill_info bill
                on bill.franchise_idx = :franchise and bill.option_type = 1 and bill.print_bill_code = etc.print_bill_code
            order by l.balju_idx, l.member_idx, bill.print_bill_text is null, l.jaje_code) n)",
        {{"key", rows_.key()}, {"kind", int(kind_)}, {"per_center", !fullPage_ && IsClientGroupC()}});
    for (const db::Row& row : rows)
        notes.insert(statementVoucher(row),
                     {row.text("tel_no"), row.text("delivery"), row.text("note"), row.text("bank_account"),
                      row.text("virtual_account"), row.text("print_bill_text")});
    return notes;
}

} // namespace ordering::orders
