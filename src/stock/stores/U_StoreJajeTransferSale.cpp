#include "common/login.h"
#include "platform/ui/message.h"
#include "screen/filters/filters.h"
#include "stock/stores/screens.h"
#include "stock/stores/words.h"
#include "subjects/transfers.h"

using namespace stock::stores;

// Proposes what the sending store sold in the period, as far as the receiving store carries it too.
static bool OpenSoldMaterialPicker(const Transfers& transfers, const TransferEntry& entry)
{
    WorkPicker picker = transferPicker(transfers, entry);
    picker.name = "TfmStoreJajeTransferSaleList";
    picker.title = "매출목록";
    picker.filters = {filter::period({.label = "기    간", .toObject = "OptionEndDate", .firstDay = -7}),
                      materialClassFilter(Sorted::ByName, entry.sender),
                      filter::text("name", "EditMatNMSh", "자재명", {.limit = 40})};
    // A material that is on the voucher already keeps its price.
    picker.work.fill = R"(
        insert into erp_store_transfer_jaje_temp
            (group_work_idx, jaje_code, release_price, tax_sw, buy_price1, ori_price, jaje_qty, unit_qty, ori_qty, tax_auto)
        select :work::text, m.prodcd, m.mat_in_sale_money, trim(m.mat_in_tax_division), price, price, sold, sold, sold, 'Y'
        from goods_material m
        cross join lateral (select sum(sale_qty) from erp_material_day_sum d
                            where (d.store_idx, d.mat_in_cd) = (m.store_idx, m.mat_in_cd)
                              and base_day between :from::date and :to::date) s (sold)
        left join erp_store_transfer_list_temp l on l.group_work_idx = :work and l.jaje_code = m.prodcd
        cross join coalesce(l.buy_price1, m.mat_in_purchase_money) price
        where m.store_idx = :sender and sold > 0 and m.prodcd in (select prodcd from erp_material_input where store_idx = :receiver))";
    picker.statement = R"(
        select o.*, m.jaje_name, m.jaje_l1_nm, m.unit_name, m.standard_type
        from erp_store_transfer_jaje_temp o
        join sales_transfer_materials(:sender) m using (jaje_code)
        join find_store_materials(:sender, :class_1, :class_2, :class_3, name => :name) using (mat_in_cd)
        where o.group_work_idx = :work order by m.jaje_name)";
    return pickWork(picker, entry.work);
}

void ShowStoreJajeTransferSaleForm()
{
    if (GetLoginType() != ltFranChise) return ShowMsg("권한이 없습니다.");
    showReport(transferReport({
        .list = {"TfmStoreJajeTransferSale", "매출 이관 관리"},
        .editor = {"TfmStoreJajeTransferSaleReg", "매출 이관 등록"},
        .vouchers = {"erp_store_transfer_s", "TRANSFERSALE"},
        .lines = {"erp_store_transfer_s_list", "TRANSFERSALELIST"},
        .materials = "sales_transfer_materials",
        .money = "매입",
        .pick = OpenSoldMaterialPicker,
    }));
}
