#include "ordering/orders/paper/tax_invoice.h"

#include "common/franchise_group.h"
#include "common/keys.h"
#include "common/login.h"
#include "common/lookups.h"
#include "common/options.h"
#include "ordering/orders/paper/statement_rows.h"
#include "platform/ui/message.h"

namespace ordering::orders {

namespace {

// What gets an invoice of its own, and the routine that writes it. The columns are the routine's parameters.
struct Writer {
    const char* targets;
    const char* call;
};

Writer writerOf(BillKind kind, bool isGroupMaster)
{
    if (kind == BillKind::Voucher) {
        if (isGroupMaster)
            return {
                R"(select info1 as master, info2 as member, data_idx as voucher, :supplier::text as supplier
                       from erp_group_temp where group_temp_idx = :work order by data_idx desc, info2)",
                R"(insert_erpstorebaljub1_prntmp2(
                       master, member, :key, next_group, last_row, voucher, :today, supplier))"};
        return {
            R"(select data_idx as voucher, :supplier::text as supplier from erp_group_temp
                   where group_temp_idx = :work order by data_idx desc)",
            "insert_erpstorebaljub1_prntemp(:key, next_group, last_row, voucher, :today, supplier)"};
    }
    if (isGroupMaster)
        return {
            R"(select distinct o.master_franchise_idx as master, o.franchise_idx as member, o.store_idx as store,
                          case s.supplier when 'CENTER' then o.center_code else 'NULL' end as center,
                          s.supplier, t.group_temp_idx as work
                   from erp_group_temp t
                   join erp_store_balju_group o on o.balju_idx = t.data_idx
                                               and o.master_franchise_idx = t.info1 and o.franchise_idx = t.info2
                   cross join (select :supplier::text as supplier) s
                   where t.group_temp_idx = :work and o.master_franchise_idx = :franchise
                   order by member, store, center)",
            R"(insert_erpstorebaljub2_prntmp2(
                   master, member, :key, next_group, last_row, store, center, :today, supplier, work))"};
    return {R"(select distinct o.store_idx as store,
                      case s.supplier when 'CENTER' then o.center_code else 'NULL' end as center,
                      s.supplier, t.group_temp_idx as work
               from erp_group_temp t
               join erp_store_balju o on o.balju_idx = t.data_idx
               cross join (select :supplier::text as supplier) s
               where t.group_temp_idx = :work
               order by store, center)",
            R"(insert_erpstorebaljub2_prntemp(
               :key, next_group, last_row, store, center, :today, supplier, work))"};
}

void writeInvoices(const QString& key, const QString& groupTempIdx, BillKind kind)
{
    const bool isGroupMaster = IsGroupMasterLogin();
    const Writer writer = writerOf(kind, isGroupMaster);
    db::Params chosen{{"work", groupTempIdx},
                      {"supplier", BaljuSupplierOption.is("CENTER") ? "CENTER" : "FRANCHISE"}};
    if (kind == BillKind::Store && isGroupMaster) chosen += db::Param("franchise", GetFranchiseIdx());
    writePapers(writer.targets, writer.call,
                chosen + db::Params{{"key", key}, {"today", QDate::currentDate().toString(Qt::ISODate)}});
}

} // namespace

TfmPrintBillList1::TfmPrintBillList1(const QString& groupTempIdx, BillKind kind, QWidget* owner)
    : Preview("세금계산서 미리 보기", owner)
{
    setObjectName("TfmPrintBillList1");
    view().zoomBy(1 / view().zoom());

    const WorkList rows(GetSeqValue("T", "ERPSTOREBALJUPRNTMP"), clearPrintRows);
    if (!rows) return;
    try {
        writeInvoices(rows.key(), groupTempIdx, kind);
    } catch (const db::Error& error) {
        // What could be written is shown.
        qWarning("tax invoices: %s", error.what());
        ShowMsg("오류가 발생하였습니다. 다시 시도해 주십시오.");
    }
    printing::Document document = drawTaxInvoices(
        readRows("select * from erp_store_balju_prn_temp where group_idx = :key order by group_no, idx",
                 {{"key", rows.key()}}));
    document.title = "세금계산서";
    setDocument(std::move(document));
}

} // namespace ordering::orders
