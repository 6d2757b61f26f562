#include "ordering/orders/entry/U_EcmJajeMasterSelect.h"

#include "common/choices.h"
#include "common/dm.h"
#include "common/login.h"
#include "common/money.h"
#include "common/options.h"
#include "common/switches.h"
#include "ordering/orders/entry/material_import.h"
#include "platform/ui/message.h"
#include "screen/dialogs/picker.h"
#include "screen/dialogs/work_picker.h"
#include "screen/filters/cascade_filter.h"
#include "subjects/filters.h"
#include "subjects/material_boxes.h"

namespace ordering::orders {

using grid::Column, grid::Money;

namespace {

const Picker usualQuantities{
    .name = "TfmEcmJajeMasterAutoSet",
    .title = "발주 자동 주문 수량",
    .columns = {Column("jaje_name", "자재명").width(189), Column("balju_count4", "4주 건수", Money).width(64),
                Column("jumun_qty4", "4주 수량", Money).width(64),
                Column("balju_count8", "8주 건수", Money).width(64),
                Column("jumun_qty8", "8주 수량", Money).width(64),
                Column("gubun", "기준", grid::Centre).width(64),
                Column("avg_qty", "적용 수량", Money).width(64)},
    .statement = R"(
        select u.*, m.jaje_name from usual_order_quantities(:store, :day) u
        join ecm_jaje_master m on m.franchise_idx = :franchise and m.jaje_code = u.jaje_code
        where u.jaje_code in (select jaje_code from erp_jaje_master_temp where group_temp_idx = :group)
        order by m.jaje_name)",
    .key = {"jaje_code"},
    .grid = "DBAdvGrid3",
    .search = {},
    .accept = {"BtnOK", "적용"},
    .cancel = {"BtnCancel", "취소"},
};

constexpr auto offered = R"(
    select o.*, m.new_code, z.center_name,
           (select min(baesongcourse_name) from ecm_baesongcourse
            where franchise_idx = o.franchise_idx and baesongcourse_code = o.baesong_idx) as baesongcourse_name,
           case o.unit_gubun when 'W' then o.weight_unit else o.release_unit end as unit_gubun_text,
           o.release_price * :prices as grelease_price, o.money_sum * :prices as gmoney_sum,
           o.tax_sum * :prices as gtax_sum, o.total_sum * :prices as gtotal_sum,
           o.money_sum * :amounts as money, o.tax_sum * :amounts as tax, o.total_sum * :amounts as total
    from erp_jaje_master_temp o
    left join ecm_jaje_master m on m.franchise_idx = o.franchise_idx and m.jaje_code = o.jaje_code
    left join ecm_controlcenter z on z.franchise_idx = o.franchise_idx and z.center_code = o.center_code
    where o.group_temp_idx = :work
      and (o.jaje_l1_cd = :class_1 or :class_1 is null)
      and (coalesce(o.jaje_l2_cd, 'BLANK') in (:class_2, 'BLANK') or :class_2 is null)
      and (coalesce(o.jaje_l3_cd, 'BLANK') in (:class_3, 'BLANK') or :class_3 is null)
      and (strpos(upper(o.jaje_name), upper(:name)) > 0 or :name is null)
      and (strpos(o.barcode_no, :barcode) > 0 or :barcode is null)
      and (m.new_code = :new_code or :new_code is null)
    order by case when :by_code then o.jaje_l1_cd end, case when :by_code then o.jaje_code end, o.jaje_name,
             o.jaje_code)";

constexpr auto writeOfferedQuantity = R"(
    update erp_jaje_master_temp
    set unit_qty = case when :whole then ceil(:value::numeric) else :value::numeric end
    where group_temp_idx = :group_temp_idx and jaje_code = :jaje_code)";
constexpr auto writeOfferedPrice = R"(
    update erp_jaje_master_temp set release_price = :value::numeric
    where group_temp_idx = :group_temp_idx and jaje_code = :jaje_code)";
constexpr auto writeOfferedUnit = R"(
    update erp_jaje_master_temp set unit_gubun = :value
    where group_temp_idx = :group_temp_idx and jaje_code = :jaje_code)";

QList<MakeFilter> filtersOf(const Entry& entry)
{
    const auto classes = [store = entry.store](int level, const QString& above) {
        if (level > 1) return materialClassChoices(level, above);
        return choicesOf(R"(
            select l.jaje_l1_cd, l.jaje_l1_nm from ecm_jaje_pi_1 l
            join directory.ecm_store_info s on s.brand_idx = l.brand_idx
            where l.franchise_idx = :franchise and s.store_idx = :store and l.use_yn = 'Y' order by l.jaje_l1_nm)",
                         {{"store", store}});
    };
    return {[=](FilterBar& bar) {
                return new CascadeFilter(bar, "class",
                                         {.levels = {{"class_1", "OptionJajePI1", "대분류", "선택하세요"},
                                                     {"class_2", "OptionJajePI2", "중분류"},
                                                     {"class_3", "OptionJajePI3", "소분류"}},
                                          .choices = classes});
            },
            filter::textOnce("name", "OptionJajeNM", "자재명"),
            filter::textOnce("barcode", "OptionBarcode", "바코드"),
            filter::text("new_code", "OptionNewCode", "관리코드", {.width = 80}),
            filter::notForStores(filter::choice("in_use", "OptionJajeUse", "사용여부",
                                                {{"0", "사용"}, {"1", "중지"}, {"", "전체"}}, "0")),
            filter::notForStores(filter::choice("by_course", "OptionJajeBaesong", "배송옵션",
                                                {{"Y", "적용"}, {"N", "미적용"}}))};
}

grid::Columns columnsOf(const Entry& entry)
{
    const bool isOwnClient = !IsNotWelfareOrderClient(), isReturn = entry.kind == EntryKind::Return;
    Column code = Column("new_code", "관리코드").width(66);
    Column center = Column("center_name", "센터명").width(110);
    Column course = Column("baesongcourse_name", "배송코스").width(110);
    if (!isOwnClient) code.hidden();
    if (isReturn || !BaljuCenterOption.is("PART_CENTER")) center.hidden();
    if (isReturn || !BaljuJajeBaesongOption.is("PART_BAESONG")) course.hidden();
    return {code,
            Column("jaje_name", "자재명").width(187),
            Column("unit_qty", "수량", GetQtyDisplayFormat().wide(60))
                .sumOf(isOwnClient ? "unit_qty" : "jaje_qty"),
            Column("unit_gubun_text", "단위").width(73),
            Column("standard_type", "규격").width(100),
            Column("grelease_price", "단가", Money).width(86),
            Column("gmoney_sum", "금액", Money).width(86).sumOf("money"),
            Column("gtax_sum", "부가세", Money).width(86).sumOf("tax"),
            Column("gtotal_sum", "합계", Money).width(86).sumOf("total"),
            center,
            course};
}

QList<CellEdit> editsOf()
{
    QList<CellEdit> edits{{.field = "unit_qty",
                           .write = writeOfferedQuantity,
                           .follow = IsCollectionReportClient() ? sumSubMaterials : nullptr,
                           .given = {{"whole", IsClientE()}, {"work", db::Name("erp_jaje_master_temp")}},
                           .isSigned = !IsStoreLogin()}};
    if (!IsNotWelfareOrderClient()) return edits; // its units and prices are fixed
    if (!IsStoreLogin() && IsMoneyShown(MoneyOf::StoreLines))
        edits += CellEdit{"grelease_price", writeOfferedPrice};
    if (!IsCollectionReportClient())
        edits += {.field = "unit_gubun_text", .write = writeOfferedUnit, .pick = pickUnit};
    return edits;
}

Work offerOf(const Entry& entry)
{
    const auto make = [entry](const QString&, const QHash<QByteArray, QString>& chosen) {
        const bool takesAll =
            IsStoreLogin() && entry.kind == EntryKind::Return && IsStoppedMaterialReturnClient();
        const QString inUse = IsStoreLogin() ? "0" : chosen["in_use"];
        offerMaterials(entry, {.inUse = takesAll ? QString() : inUse,
                               .leavesOutCourse = IsStoreLogin() || chosen["by_course"] == "Y"});
    };
    return {
        .tables = {{"erp_jaje_master_temp", "group_temp_idx"}}, .make = make, .by = {"in_use", "by_course"}};
}

void takeUsualQuantities(const Entry& entry, LiveGrid& grid)
{
    if (!agrees("자동계산을 적용하시겠습니까?")) return;
    const db::Params given{{"store", entry.store}, {"day", entry.shipDay}, {"group", entry.group}};
    if (!pickRow(usualQuantities, {}, given) || !IsServerConnected()) return;
    try {
        db::Transaction transaction(tenant());
        const qint64 changed = tenant().exec(R"(
            update erp_jaje_master_temp o set unit_qty = u.avg_qty, unit_gubun = u.unit_gubun
            from usual_order_quantities(:store, :day) u
            where o.group_temp_idx = :group and o.jaje_code = u.jaje_code)",
                                             given);
        transaction.commit();
        ShowMsg(QString("%1 건이 적용되었습니다.").arg(changed));
    } catch (const db::Error& error) {
        ShowFailure("적용에 실패하였습니다.", error);
    }
    grid.refresh();
}

} // namespace

bool ShowMaterialPicker(const Entry& entry)
{
    WorkPicker picker{
        .name = "TfmEcmJajeMasterSelect",
        .title = "자재 선택",
        .work = offerOf(entry),
        .filters = filtersOf(entry),
        .columns = columnsOf(entry),
        .statement = offered,
        .key = {"jaje_code"},
        .edits = editsOf(),
        .take = R"(
            select fn_inserterpstorebaljulisttmp(group_temp_idx, franchise_idx, :voucher, jaje_code)
            from erp_jaje_master_temp where group_temp_idx = :work and jaje_qty <> 0)",
        .given = {{"voucher", entry.voucher}, {"by_code", GoodsSortOption.is("CODE_SORT")}},
        .import = materialImport(),
    };
    if (entry.kind == EntryKind::Order && entry.isNew && IsUsualQuantityClient())
        picker.buttons += {"OptionAutoCalc", "자동 계산",
                           [&](WorkPickerDialog& dialog) { takeUsualQuantities(entry, dialog.grid()); }};
    WorkPickerDialog dialog(picker, entry.group);
    dialog.filters().find("new_code")->setVisible(!IsNotWelfareOrderClient());
    return dialog.pick();
}

} // namespace ordering::orders
