// A supplier's delivery list becomes an order.
#include "common/dm.h"
#include "common/keys.h"
#include "common/lookups.h"
#include "platform/ui/look.h"
#include "platform/ui/message.h"
#include "stock/stores/barcode_import.h"
#include "stock/stores/purchases.h"

#include <QRegularExpression>

namespace stock::stores {

namespace {

constexpr grid::Format Figure = grid::Money.places(0, 2).wide(64);

const Picker materialsOfBarcode{.name = "TfmJajeListForBarcode1",
                                .title = "바코드 검색 자재 목록",
                                .columns = {{"mat_in_cd", "자재코드", Code},
                                            {"mat_in_use_yn", "사용여부", Code},
                                            {"mat_in_name", "자재명"},
                                            {"mat_in_standard", "규격", Centre},
                                            {"pimaster_unit_gb_name", "단위", Code},
                                            {"pimaster_tax_sw_name", "부가세 구분", Centre},
                                            {"cost", "매입가", Money},
                                            {"price", "판매가", Money}},
                                .statement = R"(
        select *, with_tax(coalesce(store_supplier_price(store_idx, mat_in_cd, lpad(:supplier, 4, '0'), true), mat_in_purchase_money), on_top) as cost,
               with_tax(mat_in_sale_money, on_top) as price
        from store_material, coalesce(trim(mat_in_tax_division) = '1', false) on_top
        where store_idx = :owner and mat_in_barcode = :barcode and pimaster_unit_gb_name is not null and pimaster_tax_sw_name is not null
        order by mat_in_name)",
                                .key = {"mat_in_cd"},
                                .cancel = {"BtnClose", "닫기"}};

// Figures are saved as they are shown, with two decimals.
constexpr auto checkRows = R"(
    with offer as (
        select * from store_material where store_idx = :owner and pimaster_unit_gb_name is not null and pimaster_tax_sw_name is not null)
    select x.line, x.no, x.barcode, amount, coalesce(amount::text, x.quantity) as quantity, x.cost is not null as has_own_price,
           x.chosen is not null as is_chosen,
           coalesce(mistake, case when found.count = 0 then '검색실패' when found.count > 1 then '중복실패'
                                  when x.chosen is null and m.mat_in_use_yn is distinct from 'Y' then '사용중지' end) as faults,
           m.mat_in_cd, m.mat_in_name, m.mat_in_standard, m.pimaster_unit_gb_name, m.mat_in_purchase_unit, m.pimaster_tax_sw_name,
           m.mat_in_tax_division, coalesce(c.cost::text, x.cost) as cost, round(p.money, 2) as money, round(p.tax, 2) as tax, round(p.total, 2) as total,
           m.mat_in_sale_money, round(s.money, 2) as sale_money, round(s.tax, 2) as sale_tax, round(s.total, 2) as sale_total
    from :sheet x
    cross join round(sheet_quantity(x.quantity), 2) amount
    cross join lateral (select case when x.barcode is null then '바코드없음' when coalesce(amount, 0) = 0 then '수량오류'
                                    when x.cost is not null and sheet_number(x.cost) is null then '금액오류' end) f (mistake)
    cross join lateral (select count(*), min(mat_in_cd) as code from offer
                        where mat_in_barcode = x.barcode and (mat_in_cd = x.chosen or x.chosen is null)) found
    left join offer m on mistake is null and found.count = 1 and m.mat_in_cd = found.code
    cross join round(coalesce(sheet_number(x.cost), store_supplier_price(m.store_idx, m.mat_in_cd, lpad(:supplier, 4, '0'), true),
                              m.mat_in_purchase_money), 2) c (cost)
    left join lateral store_material_amounts(m.store_idx, m.mat_in_cd, amount * c.cost) p on m.mat_in_cd is not null
    left join lateral store_material_amounts(m.store_idx, m.mat_in_cd, amount * m.mat_in_sale_money) s on m.mat_in_cd is not null)";

grid::Columns checkColumns()
{
    const auto chosen = [](const db::Row& row) {
        return grid::Style{.text = row.flag("is_chosen") ? ui::colour::accent : QColor()};
    };
    const auto ownPrice = [chosen](const db::Row& row) {
        return row.flag("has_own_price") ? grid::Style{.text = ui::colour::warning} : chosen(row);
    };
    grid::Columns columns{{"no", "번호", Code},
                          {"barcode", "자재 바코드", Text.wide(100)},
                          {"quantity", "수량", Amount.wide(56)},
                          {"status", "결과", Centre.wide(66)},
                          {"mat_in_cd", "자재상세내역|자재코드", Code},
                          {"mat_in_name", "자재상세내역|자재명", Text.wide(96)},
                          {"mat_in_standard", "자재상세내역|규격", Centre.wide(44)},
                          {"pimaster_unit_gb_name", "자재상세내역|발주단위", Code},
                          {"mat_in_purchase_unit", "자재상세내역|발주단위\n코드", Code},
                          {"pimaster_tax_sw_name", "자재상세내역|과/면세", Code},
                          {"mat_in_tax_division", "자재상세내역|과/면세\n코드", Code},
                          Column("cost", "매입내역|매입단가", Figure).styled(ownPrice),
                          {"money", "매입내역|매입금액", Figure},
                          {"tax", "매입내역|매입세액", Figure},
                          {"total", "매입내역|매입합계", Figure},
                          {"mat_in_sale_money", "판매내역|판매단가", Figure},
                          {"sale_money", "판매내역|판매금액", Figure},
                          {"sale_tax", "판매내역|판매세액", Figure},
                          {"sale_total", "판매내역|판매합계", Figure}};
    for (Column& column : columns)
        if (!column.style) column.styled(chosen);
    return columns;
}

// "2025-03-07", "2025.3.7", "2025년 3월 7일", "20250307", or the number behind a cell that reads as a day.
QDate dayOf(const QString& cell)
{
    static const QRegularExpression parted(R"(^(\d{4}|\d\d)\D+(\d\d?)\D+(\d\d?)(\D|$))"),
        serial(R"(^\d{5}$)");
    if (const auto day = parted.match(cell); day.hasMatch())
        return QDate(day.captured(1).toInt() + (day.capturedLength(1) == 2 ? 2000 : 0),
                     day.captured(2).toInt(), day.captured(3).toInt());
    return serial.match(cell).hasMatch() ? QDate(1899, 12, 30).addDays(cell.toInt())
                                         : QDate::fromString(cell, "yyyyMMdd");
}

struct Supplier {
    QString code = {}, name = {}, fault;
};

// A spreadsheet makes 1 of a typed 0001.
Supplier CheckSheetSupplier(const QString& store, const QString& cell)
{
    if (cell.isEmpty()) return {.fault = "거래처코드가 존재하지 않습니다."};
    const QString code = cell.rightJustified(4, '0');
    const db::Rows found =
        readRowsToShow("select * from erp_company_input where store_idx = :store and com_in_cd = :code",
                       {{"store", store}, {"code", code}});
    if (found.isEmpty()) return {.fault = "거래처가 존재하지 않습니다."};
    return {code, found.first().text("com_in_name"),
            found.first().isYes("com_in_use_yn") ? "" : "거래처가 중지상태입니다."};
}

// A list that comes in again, say once its faults are mended, would have its goods in the stock twice.
// Its receipt may have moved it to today.
bool mayBuyAgain(const QString& store, const db::Params& header, const db::Rows& lines)
{
    QStringList materials;
    for (const db::Row& line : lines)
        if (line.text("status") == "정상") materials += line.text("mat_in_cd");
    const db::Rows known = readRowsToShow(R"(
        select distinct or_c_mat_cd from erp_order_in_master join erp_order_in_client using (store_idx, or_statement_cd)
        where store_idx = :store and or_m_com_cd = :supplier and or_c_mat_cd = any(:materials)
          and (or_m_in_date = :day::date::text or (or_m_in_date, or_m_bigo) = (current_date::text, :file)))",
                                          header + db::Params{{"store", store}, {"materials", materials}});
    return known.isEmpty() || insists(QString("이 거래처에서 같은 날 발주하거나 매입한 자재가 이미 %1건 "
                                              "있습니다.\r중복하여 등록하시겠습니까?")
                                          .arg(known.size()));
}

QString SaveImportedOrder(const QString& store, const db::Params& header, const QList<db::Row>& lines)
{
    const QString order = GetSeqValue("I", "ERPORDERINMASTER");
    const db::Params key{{"store", store}, {"order_key", order}};
    tenant().exec(R"(
        insert into erp_order_in_master (store_idx, or_statement_cd, or_m_com_cd, or_m_in_date, or_m_date, or_m_state, or_m_bigo)
        values (:store, :order_key, :supplier, :day, sysdate(), '발주완료', :file))",
                  key + header);
    // Each of its names stands for the values of all lines.
    constexpr auto insertLines = R"(
        insert into erp_order_in_client
            (store_idx, or_statement_cd, or_c_mat_cd, or_c_standard, or_c_unit, or_c_cost, or_c_quamtity, or_c_money,
             or_c_tax, or_c_sum, or_c_sale_money, or_c_sale_tax, or_c_sale_sum, or_c_sale_cost, or_c_cd)
        select :store, :order_key, l.*
        from unnest(:mat_in_cd::text[], :mat_in_standard::text[], :mat_in_purchase_unit::text[], :cost::numeric[],
                    :amount::numeric[], :money::numeric[], :tax::numeric[], :total::numeric[], :sale_money::numeric[],
                    :sale_tax::numeric[], :sale_total::numeric[], :mat_in_sale_money::numeric[]) with ordinality l)";
    tenant().exec(insertLines, collectValues(insertLines, {valuesOf(key), [&](const QByteArray& name) {
                                                               QStringList values;
                                                               for (const db::Row& line : lines)
                                                                   values += line.text(name);
                                                               return db::Value(values);
                                                           }}));
    tenant().exec("call sum_store_order(:store, :order_key)", key);
    return order;
}

} // namespace

QString importOrder(const QString& store)
{
    db::Params header;
    const auto showSupplier = [&](ImportPanel& panel, const office::Table& sheet) {
        const auto [code, name, fault] = CheckSheetSupplier(store, sheet.cell(0, 3).trimmed());
        panel.showHead("입고날짜 : " + sheet.cell(0, 1) + "    거래처명 : " +
                       (name.isEmpty()    ? fault
                        : fault.isEmpty() ? name
                                          : name + " 중지상태입니다."));
        return true;
    };
    const auto ConfirmSheetSupplier = [&](ImportPanel& panel) {
        const auto [code, name, fault] = CheckSheetSupplier(store, panel.valueOf("supplier"));
        if (!fault.isEmpty()) return refuse(fault);
        if (!agrees(name + "입니다. 거래처가 정확합니까?")) return false;
        const QDate day = dayOf(panel.valueOf("day"));
        header = {{"supplier", code}, {"day", day}, {"file", panel.valueOf("file")}};
        if (!day.isValid()) return refuse("입고날짜가 정확하지 않습니다.");
        return mayBuyAgain(store, header, panel.rows());
    };
    const Import import{
        .name = "TfmStockInMasterExcelIn",
        .title = "매입 엑셀 IN",
        .head = {{"입고날짜", "day", "입고날짜 입력"}, {"거래처", "supplier", "거래처코드 입력"}},
        .fields = {{"cost", "구매단가", 18}},
        .accepts = showSupplier,
        .check = checkRows,
        .columns = checkColumns(),
        .confirm = ConfirmSheetSupplier,
        .store = [&](const QList<db::Row>& lines) { return SaveImportedOrder(store, header, lines); },
        .form = {"자재매입입고전표", "자재매입전표"},
        .importsOnce = true, // its receipt comes next
        .width = 1400};
    return showImport(byBarcodes(import, materialsOfBarcode), {{"owner", store}}).value_or(QString());
}

} // namespace stock::stores
