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

StatementRows::StatementRows(StatementKind kind, bool fullPage)
    : kind_(kind),
      fullPage_(fullPage),
      isGroupMaster_(IsGroupMasterLogin()),
      rows_(GetSeqValue(isGroupMaster_ ? "G" : "T", "ERPSTOREBALJUPRNTMP"), clearPrintRows),
      supplier_(IsStoreLogin() || BaljuSupplierOption.is("FRANCHISE") ? "FRANCHISE" : "CENTER"),
      order_(GoodsSortOption.is("CODE_SORT") ? "SORT_CODE" : "SORT_NAME")
{
}

void StatementRows::BuildRowsFromGroupTemp(const QString& groupTempIdx, const Progress& progress)
{
    const db::Rows chosen =
        readRows("select data_idx, info1, info2 from erp_group_temp where group_temp_idx = :key order by seq",
                 {{"key", groupTempIdx}});
    for (const db::Row& voucher : chosen) {
        write(voucher.text("data_idx"), voucher.text("info1"), voucher.text("info2"));
        if (progress) progress(voucher.index() + 1, chosen.size());
    }
}

void StatementRows::BuildRowsFromList(const QStringList& vouchers, const Progress& progress)
{
    for (qsizetype i = 0; i < vouchers.size(); ++i) {
        write(vouchers[i]);
        if (progress) progress(int(i + 1), int(vouchers.size()));
    }
}

void StatementRows::write(const QString& voucher, const QString& master, const QString& member)
{
    if (!rows_) return;
    db::Params params{{"writer", db::Name(writerOf(kind_, isGroupMaster_))},
                      {"key", rows_.key()},
                      {"group", nextGroup_},
                      {"row", lastRow_},
                      {"voucher", voucher},
                      {"option", fullPage_ ? 1 : 0},
                      {"supplier", supplier_},
                      {"order", order_}};
    if (isGroupMaster_) params += {{"master", master}, {"member", member}};
    db::Transaction transaction(tenant());
    const db::Row end = tenant()
                            .query(isGroupMaster_ ? R"(select * from :writer(
                       arg_master_franchise_idx => :master, arg_franchise_idx => :member, arg_group_idx => :key,
                       arg_group_no => :group, arg_idx_no => :row, arg_jeonpyo_idx => :voucher,
                       arg_print_option => :option, arg_fran_or_center => :supplier, arg_sort_name => :order))"
                                                  : R"(select * from :writer(
                       arg_group_idx => :key, arg_group_no => :group, arg_idx_no => :row, arg_jeonpyo_idx => :voucher,
                       arg_print_option => :option, arg_fran_or_center => :supplier, arg_sort_name => :order))",
                                   params)
                            .first();
    if (!fullPage_ && !IsMoneyShown(MoneyOf::StoreVouchers)) hidePrices(lastRow_);
    transaction.commit();
    nextGroup_ = end.integer("arg_return_group_no") + 2;
    lastRow_ = end.integer("arg_return_idx_no");
}

void StatementRows::hidePrices(int afterRow)
{
    tenant().exec(R"(update erp_store_balju_prn_temp
        set release_price = 0, money_sum = 0, tax_sum = 0, total_sum = 0
        where group_idx = :key and idx > :row and count_no is not null)",
                  {{"key", rows_.key()}, {"row", afterRow}});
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
    const db::Rows rows = readRows(R"(
        with line as materialized (
            select v.balju_idx, v.member_idx, l.*
            from (select distinct balju_idx, franchise_idx as member_idx from erp_store_balju_prn_temp
                  where group_idx = :key and balju_idx is not null) v
            cross join lateral statement_lines(
                :kind, v.balju_idx, case when v.member_idx is not null then :franchise end, v.member_idx) l)
        select distinct on (l.balju_idx, l.member_idx)
               l.balju_idx, l.member_idx as franchise_idx, l.store_idx, l.note, s.tel_no,
               concat_ws(' ', car.baesongcar_name, car.baesongcar_gisa_tel) as delivery,
               bank.bank_name || ' (' || bank.bank_account || ') ' as bank_account, bill.print_bill_text
        from line l
        left join directory.ecm_store_info s using (store_idx)
        left join directory.edm_store_erp e on e.erp_store_idx = l.store_idx
        left join ecm_baesongcar car on car.franchise_idx = :franchise and car.baesongcar_code = e.baesongcar_cd
        left join lateral (
            select bank_name, bank_account from ecm_bankbook b
            where b.franchise_idx = :franchise
              and case when :per_center
                       then b.bank_fran_or_store = '3' and b.bank_use_yn = 'Y' and b.bank_store_idx = l.center_code
                       else b.bank_fran_or_store = '1' and b.bankbook_code = l.bankbook_code end
            order by b.reg_date desc nulls last limit 1) bank on true
        left join edm_jaje_master_etc etc
            on etc.franchise_idx = :franchise and etc.jaje_code = l.jaje_code and etc.print_bill_use = 1
        left join erp_jaje_master_bill_info bill
            on bill.franchise_idx = :franchise and bill.option_type = 1 and bill.print_bill_code = etc.print_bill_code
        order by l.balju_idx, l.member_idx, bill.print_bill_text is null, l.jaje_code)",
                                   {{"key", rows_.key()},
                                    {"kind", int(kind_)},
                                    {"franchise", GetFranchiseIdx()},
                                    {"per_center", !fullPage_ && IsClientGroupC()}});
    for (const db::Row& row : rows)
        notes.insert(statementVoucher(row),
                     {row.text("store_idx"), row.text("tel_no"), row.text("delivery"), row.text("note"),
                      row.text("bank_account"), row.text("print_bill_text")});
    return notes;
}

} // namespace ordering::orders
