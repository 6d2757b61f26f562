#include "ordering/orders/entry/U_StoreBaljuExcelIn.h"

#include "common/lookups.h"
#include "screen/dialogs/import.h"

#include <QCheckBox>

using grid::Column, grid::Centre, grid::Quantity;

static constexpr auto offeredCodes = R"(
    select unnest(array[m.new_code, m.barcode_no]) from erp_jaje_master_temp join ecm_jaje_master m using (franchise_idx, jaje_code)
    where group_temp_idx = :group)";

static constexpr auto check = R"(
    with offer as (
        select distinct o.jaje_code, m.jaje_name, code
        from erp_jaje_master_temp o
        join ecm_jaje_master m using (franchise_idx, jaje_code)
        cross join unnest(array[m.new_code, m.barcode_no]) code
        where o.group_temp_idx = :group),
    by_code as (select code, min(jaje_code) as jaje_code, min(jaje_name) as jaje_name, count(*) from offer group by code)
    select x.*, n.*, b.jaje_code, f.faults, case when f.faults = '' then '정상' else '오류' end as outcome,
           concat_ws(', ', b.jaje_name, nullif(f.faults, '')) as result, code_fault is not null as is_unknown,
           quantity_fault is not null as is_no_quantity, price_fault is not null as is_no_price
    from :sheet x
    left join by_code any_match on any_match.code = x.code
    left join by_code b on b.code = x.code and b.count = 1
    cross join lateral (
        select sheet_quantity(x.quantity), sheet_number(x.price), sheet_number(x.total), sheet_number(x.money),
               sheet_number(coalesce(x.tax, '0')), sheet_number(coalesce(x.free, '0'))
    ) n (quantity_n, price_n, total_n, money_n, tax_n, free_n)
    cross join lateral (
        select case when x.code is null then '식재코드 미기입' when any_match.count is null then '식재코드 없음'
                    when any_match.count > 1 then '식재코드 중복' end,
               case when x.quantity is null then '수량 미기입' when quantity_n is null then '수량 문자' end,
               case when x.price is null then '평균단가 미기입' when price_n is null or price_n < 0 then '평균단가 문자' end,
               case when total_n + money_n + tax_n + free_n is null then '금액 오류' end
    ) r (code_fault, quantity_fault, price_fault, amount_fault)
    cross join lateral (select concat_ws(', ', code_fault, quantity_fault, price_fault, amount_fault)) f (faults))";

// Rows of one material are one line, at the price of the first; the material keeps the last that is not 0.
static constexpr auto save = R"(
    with material as (
        select jaje_code, sum(quantity_n) as quantity, sum(money_n) as money, sum(tax_n) as tax, sum(total_n) as total,
               min(line) as line, array_agg(price_n order by line) as prices, count(*)::integer as last,
               (array_agg(price_n order by line desc) filter (where price_n <> 0))[1] as kept_price,
               array_agg(case when free_n >= 1 then '1' else '0' end order by line) as kinds
        from :good g group by jaje_code),
    offered as (
        update erp_jaje_master_temp o set release_price = coalesce(x.kept_price, o.release_price), tax_sw = x.kinds[last]
        from material x where o.group_temp_idx = :group and o.jaje_code = x.jaje_code),
    master as (
        update ecm_jaje_master m set :price_column = x.kept_price
        from material x where m.franchise_idx = :franchise and m.jaje_code = x.jaje_code and x.kept_price is not null)
    insert into erp_store_balju_list_temp
        (group_temp_idx, balju_list_idx, balju_idx, jaje_code, unit_gubun, unit_qty, jaje_qty, release_price, tax_sw,
         buy_price1, buy_price2, money_sum, tax_sum, total_sum, db_state, change_yn, deleting_yn, center_code, baesong_idx,
         franchise_idx, release_weight)
    select o.group_temp_idx, sql_get_seq('I', 'ERPSTOREBALJULIST', 5), :voucher, o.jaje_code, 'R', x.quantity,
           x.quantity * box_weight(m.release_weight), x.prices[1], x.kinds[1], o.buy_price1, o.buy_price2, x.money, x.tax,
           x.total, 'INSERT', 'Y', 'N', o.center_code, o.baesong_idx, o.franchise_idx, m.release_weight
    from material x
    join erp_jaje_master_temp o on o.group_temp_idx = :group and o.jaje_code = x.jaje_code
    join ecm_jaje_master m on m.franchise_idx = o.franchise_idx and m.jaje_code = o.jaje_code
    order by x.line)";

static QWidget* setsPrices()
{
    auto* box = new QCheckBox("자재 단가 적용");
    box->setObjectName("OptionJajeReleasePrice");
    box->setChecked(true);
    box->setEnabled(false);
    return box;
}

static Import supplierSheet()
{
    constexpr grid::Format number = Quantity.wide(54); // narrow, so that the reasons stay in view
    const grid::Columns read{{"no", "No", Centre.wide(32)},
                             {"day", "날짜", Centre.wide(44)},
                             Column("class", "중분류").width(50),
                             Column("code", "식재코드", Centre.wide(62)).styled(redWhen("is_unknown")),
                             Column("name", "상품명").width(70),
                             Column("standard", "규격").width(44),
                             Column("quantity", "수량", number).styled(redWhen("is_no_quantity")),
                             Column("price", "평균단가", number).styled(redWhen("is_no_price")),
                             {"total", "계", number},
                             {"money", "계(VAT제외)", number},
                             {"free", "면세", number},
                             {"taxed", "과세", number},
                             {"tax", "VAT", number},
                             {"taxed_total", "과세 계", number},
                             {"organic", "친환경여부", Centre.wide(72)}};
    QList<Import::Field> fields;
    for (const Column& column : read)
        fields += Import::Field{.name = column.field,
                                .caption = column.caption,
                                .codes = column.field == "code" ? offeredCodes : nullptr};
    return {.name = "TfmStoreBaljuExcelIn",
            .title = "발주 엑셀 IN",
            .fields = fields,
            .firstRow = 5,
            .check = check,
            .columns = read + grid::Columns{{"outcome", "상태", Centre.wide(44)},
                                            {"jaje_code", "자재코드", Centre.wide(64)},
                                            Column("result", "결과 내용").width(220)},
            .save = save,
            .texts = {.saveResult = "결과 확인"},
            .importsOnce = true,
            .closeButton = "BtnOK",
            .foot = setsPrices,
            .width = 1400};
}

bool ShowStoreBaljuExcelIn(QWidget* owner, const ordering::orders::Entry& entry)
{
    const int price = GetChulgoDangaType(entry.store).toInt();
    const db::Params given{
        {"group", entry.group},
        {"voucher", entry.voucher},
        {"price_column", db::Name(QString("release_price%1").arg(price >= 1 && price <= 8 ? price : 1))}};
    return showImport(supplierSheet(), given, owner).has_value();
}
