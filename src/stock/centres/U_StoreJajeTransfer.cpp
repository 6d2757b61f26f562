#include "common/choices.h"
#include "common/ordering/order_rules.h"
#include "screen/filters/cascade_filter.h"
#include "screen/filters/filters.h"
#include "stock/centres/screens.h"
#include "subjects/transfers.h"

static bool OpenTransferMaterialPicker(const Transfers& transfers, const TransferEntry& entry)
{
    const auto classes = [brand = entry.brand](int level, const QString& above) {
        return materialClassChoices(level, level == 1 ? brand : above);
    };
    WorkPicker picker = transferPicker(transfers, entry);
    picker.name = "TfmStoreJajeTransferList";
    picker.title = "상품목록";
    picker.filters = {[classes](FilterBar& bar) {
                          return new CascadeFilter(bar, "class",
                                                   {.levels = {{"class_1", "EditLargeGroupSh", "대분류"},
                                                               {"class_2", "EditMiddleGroupSh", "중분류"},
                                                               {"class_3", "EditSmallGroupSh", "소분류"}},
                                                    .choices = classes});
                      },
                      filter::text("name", "EditMatNMSh", "자재명", {.limit = 40})};
    // A material that is on the voucher already keeps its price.
    picker.work.fill = R"(
        insert into erp_store_transfer_jaje_temp
            (group_work_idx, franchise_idx, jaje_code, release_price, tax_sw, buy_price1, ori_price)
        select :work::text, m.franchise_idx, m.jaje_code, m.release_price2, trim(m.tax_sw),
               coalesce(l.buy_price1, m.buy_price1), coalesce(l.buy_price1, m.buy_price1)
        from ecm_jaje_master m
        left join erp_store_transfer_list_temp l on l.group_work_idx = :work and l.jaje_code = m.jaje_code
        where m.franchise_idx = :franchise and m.center_code = :center)";
    picker.statement = R"(
        select o.*, m.jaje_name, m.jaje_l1_nm, m.release_unit as unit_name, m.standard_type
        from erp_store_transfer_jaje_temp o
        join find_materials(:franchise, :brand, :class_1, :class_2, :class_3, :name, null) m using (jaje_code)
        where o.group_work_idx = :work order by m.jaje_name)";
    return pickWork(picker, entry.work);
}

ReportScreen* ShowStoreJajeTransferForm()
{
    return showReport(transferReport({
        .list = {"TfmStoreJajeTransfer", "이관 관리"},
        .editor = {"TfmStoreJajeTransferReg", "이관 등록"},
        .vouchers = {"erp_store_transfer", "TRANSFER"},
        .lines = {"erp_store_transfer_list", "TRANSFERLIST"},
        .materials = "transfer_materials",
        .money = "매출",
        .isOfHeadOffice = true,
        .isFinalWhenCompleted = true,
        .mayEdit = [](const QString& voucher) { return CheckTransferSlipEditable(voucher, true); },
        .pick = OpenTransferMaterialPicker,
    }));
}
