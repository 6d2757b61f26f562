#include "common/lookups.h"
#include "common/options.h"
#include "platform/ui/html_label.h"
#include "platform/ui/message.h"
#include "screen/dialogs/work_picker.h"
#include "screen/filters/filters.h"
#include "stock/stores/purchases.h"

#include <QEvent>
#include <QLabel>

namespace stock::stores {

static WorkPicker materialPicker(const QString& store, const QString& supplier, const QString& voucher)
{
    const auto typed = [](const char* column) {
        return CellEdit{.field = column,
                        .write = "update erp_material_input_temp set :column = coalesce(:value::numeric, 0) "
                                 "where group_idx = :work and mat_in_cd = :mat_in_cd",
                        .given = {{"column", db::Name(column)}},
                        .isZeroWhenEmptied = true};
    };
    return {.name = "TfmMaterialSearch",
            .title = "자재 검색",
            .work = Work{.tables = {{"erp_material_input_temp", "group_idx"}}, .fill = R"(
                     insert into erp_material_input_temp
                         (group_idx, store_idx, mc_com_cd, mat_in_cd, purchase_money, comp_gubun, tax_division, qty,
                          mat_in_standard, unit_gb_nm, tax_nm, mat_in_unit)
                     select :work, store_idx, :supplier::text, mat_in_cd, coalesce(agreed, mat_in_purchase_money, 0),
                            case when agreed is null then 'B' else 'E' end, trim(mat_in_tax_division), 0,
                            mat_in_standard, pimaster_unit_gb_name, pimaster_tax_sw_name, mat_in_purchase_unit
                     from store_material, store_supplier_price(store_idx, mat_in_cd, :supplier) agreed
                     where store_idx = :store and pimaster_unit_gb_name is not null and pimaster_tax_sw_name is not null)"},
            .filters = {materialClassFilter(Sorted::ByCode, store), useFilter("EditUseSearch", "Y"),
                        filter::text("barcode", "EditBCD_Search", "바코드", {.limit = 13}),
                        filter::text("name", "EditProdNMSh", "자재명", {.limit = 40})},
            .columns = {{"mat_in_cd", "코드", Code},
                        {"mat_in_name", "자재명"},
                        {"mat_in_standard", "규격", Code},
                        {"qty", "수량", GetQtyDisplayFormat()},
                        {"unit_gb_nm", "구매단위", Code},
                        {"mat_in_purchase_weight", "구매중량", Count},
                        {"purchase_money", "구매단가", Amount},
                        {"money_sum", "금액", Amount},
                        {"tax_sum", "부가세", Amount},
                        {"total_sum", "합계", Amount},
                        {"mat_in_sale_money", "판매단가", Money},
                        {"tax_nm", "과/면세", Code},
                        {"mat_in_management_cd", "관리코드", Code},
                        {"mat_in_barcode", "바코드", Centre},
                        {"mat_in_date", "등록일자", Day},
                        useColumn("mat_in_use_yn", "사용여부", "중지")},
            .statement = R"(
            select t.*, m.mat_in_name, m.mat_in_purchase_weight, m.mat_in_sale_money, m.mat_in_management_cd, m.mat_in_barcode,
                   m.mat_in_date, m.mat_in_use_yn
            from erp_material_input_temp t
            join find_store_materials(:store, :class_1, :class_2, :class_3, :use, :barcode, :name) m using (mat_in_cd)
            where t.group_idx = :work order by m.mat_in_name)",
            .key = {"mat_in_cd"},
            .edits = {typed("qty"), typed("purchase_money")},
            // A material that has a line already adds its quantity and amounts to it.
            .take = R"(
            merge into erp_order_work_client w
            using (select t.*, coalesce(line, (select coalesce(max(or_c_cd), 0) from erp_order_work_client where or_work_cd = :work)
                                              + row_number() over (order by line nulls first, mat_in_cd)) as target
                   from erp_material_input_temp t,
                        lateral (select min(or_c_cd) from erp_order_work_client where or_work_cd = :work and or_c_mat_cd = t.mat_in_cd) l (line)
                   where t.group_idx = :work and t.qty > 0) t
            on w.or_work_cd = :work and w.or_c_cd = t.target
            when matched then update
                set or_c_cost = purchase_money, or_c_quamtity = or_c_quamtity + qty, or_c_money = or_c_money + money_sum,
                    or_c_tax = or_c_tax + tax_sum, or_c_sum = or_c_sum + total_sum, or_c_unit = mat_in_unit, or_c_standard = mat_in_standard
            when not matched then
                insert (store_idx, or_work_cd, or_statement_cd, or_c_cd, or_c_mat_cd, or_c_cost, or_c_quamtity, or_c_money,
                        or_c_tax, or_c_sum, or_c_unit, or_c_standard)
                values (t.store_idx, :work, :voucher, target, mat_in_cd, purchase_money, qty, money_sum, tax_sum, total_sum,
                        mat_in_unit, mat_in_standard))",
            .given = {{"store", store}, {"supplier", supplier}, {"voucher", voucher}},
            .search = "조회",
            .save = "확인",
            .saveButton = "BtnOK",
            .closeButton = "BtnCancel"};
}

// Of all that was typed, also in rows that the filters hide.
static QString pickerTotals(const QString& work)
{
    const db::Rows sums = readRowsToShow("select sum(qty), sum(money_sum), sum(tax_sum), sum(total_sum) from "
                                         "erp_material_input_temp where group_idx = :work",
                                         {{"work", work}});
    QStringList totals;
    for (int i = 0; const char* label : {"수량", "금액", "부가세", "전체"})
        if (!sums.isEmpty())
            totals += QString("%1 합계 <b>%2</b>").arg(label, Amount.text(sums.decimal(0, i++).value_or(0)));
    return totals.join(" &nbsp; &nbsp; ");
}

namespace {

class TfmMaterialSearch : public WorkPickerDialog {
  public:
    TfmMaterialSearch(const WorkPicker& picker, const QString& work) : WorkPickerDialog(picker, work)
    {
        filters().find("class")->label()->installEventFilter(this);

        QLabel* totals = ui::htmlLabel();
        totals->setObjectName("LabelTotals");
        totals->setAlignment(Qt::AlignRight);
        addBelow(totals);
        const auto ShowPickerTotals = [totals, work] { totals->setText(pickerTotals(work)); };
        connect(&grid(), &LiveGrid::filled, totals, ShowPickerTotals);
        connect(&grid(), &LiveGrid::written, totals, ShowPickerTotals);
    }

    void reject() override { leave(); } // unlike the other pickers, it has a close box

  private:
    bool eventFilter(QObject* watched, QEvent* event) override
    {
        if (event->type() == QEvent::MouseButtonRelease && qobject_cast<QLabel*>(watched))
            ShowMsg(QString("%1,%2").arg(width()).arg(height()));
        return WorkPickerDialog::eventFilter(watched, event);
    }
};

} // namespace

bool OpenMaterialPicker(const QString& store, const QString& supplier, const QString& voucher,
                        const QString& work)
{
    return TfmMaterialSearch(materialPicker(store, supplier, voucher), work).pick();
}

} // namespace stock::stores
