#include "stock/vouchers/U_EcmJajeMasterSelect2.h"

#include "common/choices.h"
#include "common/login.h"
#include "common/money.h"
#include "common/switches.h"
#include "screen/dialogs/work_picker.h"
#include "screen/filters/cascade_filter.h"
#include "subjects/filters.h"
#include "subjects/material_boxes.h"

using grid::Column, grid::Money, grid::Quantity, grid::Sum;

static constexpr auto offer = R"(
    insert into erp_jaje_master_temp
        (group_temp_idx, franchise_idx, brand_idx, store_idx, chulgodanga_type, jaje_l1_cd, jaje_l1_nm, jaje_l2_cd,
         jaje_l3_cd, jaje_code, jaje_name, standard_type, release_unit, weight_unit, tax_sw, barcode_no, buy_price1,
         buy_price2, unit_gubun, release_price, money_sum, tax_sum, total_sum)
    select :work, m.franchise_idx, 'B_XXX', 'S_XXX', 'X', m.jaje_l1_cd,
           (select min(jaje_l1_nm) from ecm_jaje_pi_1 where franchise_idx = m.franchise_idx and jaje_l1_cd = m.jaje_l1_cd),
           m.jaje_l2_cd, m.jaje_l3_cd, m.jaje_code, m.jaje_name, m.standard_type, m.release_unit, m.weight_unit, m.tax_sw,
           m.barcode_no, m.buy_price1, m.buy_price2, l.unit_gubun, l.release_price, 0, 0, 0
    from ecm_jaje_master m, first_line_of(m.franchise_idx, m.jaje_code, null) l
    where m.franchise_idx = :franchise and (m.center_code = :own_center or :own_center is null)
      and m.jaje_code in (select jaje_code from ecm_jaje_purchase
                          where franchise_idx = :franchise and purchase_code = :supplier))";

// The classes that the supplier's materials are in.
static MakeFilter classesOf(const QString& supplier)
{
    const auto classes = [supplier](int level, const QString& above) {
        return choicesOf(R"(
            select distinct :code, :name from :classes
            where franchise_idx = :franchise and :code in (
                select :code from ecm_jaje_master m join ecm_jaje_purchase p using (franchise_idx, jaje_code)
                where franchise_idx = :franchise and p.purchase_code = :supplier
                  and (m.center_code = :center or :center is null) and (:parent = :above or :above is null))
            order by 2, 1)",
                         {{"code", db::Name(QString("jaje_l%1_cd").arg(level))},
                          {"name", db::Name(QString("jaje_l%1_nm").arg(level))},
                          {"classes", db::Name(QString("ecm_jaje_pi_%1").arg(level))},
                          {"parent", db::Name(QString("jaje_l%1_cd").arg(std::max(1, level - 1)))},
                          {"above", above},
                          {"supplier", supplier},
                          {"center", IsCenterLogin() ? GetCenterCode() : QString()}});
    };
    return [=](FilterBar& bar) {
        return new CascadeFilter(bar, "class",
                                 {.label = {},
                                  .levels = {{"class_1", "OptionJajePI1", "대분류"},
                                             {"class_2", "OptionJajePI2", "중분류"},
                                             {"class_3", "OptionJajePI3", "소분류"}},
                                  .choices = classes,
                                  .first = "선택하세요"});
    };
}

static QList<CellEdit> edits()
{
    QList<CellEdit> edits{{.field = "unit_qty",
                           .write = R"(update erp_jaje_master_temp set unit_qty = :value
                                       where group_temp_idx = :work and jaje_code = :jaje_code)",
                           .isSigned = IsClientBOrTest()},
                          {.field = "unit_gubun_text",
                           .write = R"(
                               update erp_jaje_master_temp
                               set unit_gubun = :value::text,
                                   release_price = price_in_unit(release_price, unit_gubun, :value::text, :release_weight)
                               where group_temp_idx = :work and jaje_code = :jaje_code)",
                           .pick = pickUnit}};
    if (IsMoneyShown(MoneyOf::Purchases))
        edits += CellEdit{"release_price", R"(update erp_jaje_master_temp set release_price = :value
                                              where group_temp_idx = :work and jaje_code = :jaje_code)"};
    return edits;
}

bool ShowSupplierMaterialPicker(const QString& group, const QString& voucher, PurchaseForm form,
                                const QString& supplier)
{
    const WorkPicker picker{
        .name = "TfmEcmJajeMasterSelect2",
        .title = "자재 선택",
        .work = Work{.tables = {{"erp_jaje_master_temp", "group_temp_idx"}}, .fill = offer},
        .filters = {classesOf(supplier), filter::textOnce("name", "OptionJajeNM", "자재명"),
                    filter::textOnce("barcode", "OptionBarcode", "바코드")},
        .searchedBy = {"class"},
        .columns = {Column("jaje_name", "자재명").width(190),
                    {"unit_qty", "수량", Quantity, Sum},
                    Column("unit_gubun_text", "단위").width(60),
                    {"standard_type", "규격"},
                    {"release_price", "단가", Money},
                    {"money_sum", "금액", Money.wide(90), Sum},
                    {"tax_sum", "부가세", Money.wide(90), Sum},
                    {"total_sum", "합계", Money.wide(90), Sum}},
        .statement = R"(
            select o.jaje_code, o.jaje_name, o.unit_qty, o.unit_gubun, o.standard_type, m.release_weight,
                   case o.unit_gubun when 'R' then o.release_unit else o.weight_unit end as unit_gubun_text,
                   o.release_price * :purchase_prices as release_price, o.money_sum * :purchase_prices as money_sum,
                   o.tax_sum * :purchase_prices as tax_sum, o.total_sum * :purchase_prices as total_sum
            from erp_jaje_master_temp o join ecm_jaje_master m using (franchise_idx, jaje_code)
            where o.group_temp_idx = :work and (o.jaje_l1_cd = :class_1 or :class_1 is null)
              and (o.jaje_l2_cd = :class_2 or :class_2 is null) and (o.jaje_l3_cd = :class_3 or :class_3 is null)
              and has_plain_text(o.jaje_name, :name) and has_plain_text(o.barcode_no, :barcode)
            order by o.jaje_name, o.jaje_code)",
        .key = {"jaje_code"},
        .edits = edits(),
        .take = "call insert_erppurorderlisttemp(:work, :voucher, :form)",
        .given = {{"voucher", voucher}, {"form", codeOf(form)}, {"supplier", supplier}},
    };
    return pickWork(picker, group);
}
