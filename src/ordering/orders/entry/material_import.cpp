#include "ordering/orders/entry/material_import.h"

namespace ordering::orders {

using grid::Column, grid::Centre, grid::Text;

Import materialImport()
{
    return {
        .name = "MaterialImport",
        .title = "엑셀 IN",
        .fields = {{"no", "번호", 8},
                   {"barcode", "바코드", 20, true,
                    "select barcode_no from erp_jaje_master_temp where group_temp_idx = :work"},
                   {"code", "자재코드"},
                   {"quantity", "수량", 10}},
        // The material is named by its code or else by its barcode, and must be one that is offered.
        .check = R"(
            with offer as (
                select jaje_code, jaje_name, barcode_no from erp_jaje_master_temp where group_temp_idx = :work),
            by_barcode as (
                select barcode_no, min(jaje_code) as jaje_code, count(*) as count from offer group by barcode_no)
            select x.line, x.no, x.barcode, x.code, amount, coalesce(amount::text, x.quantity) as quantity,
                   concat_ws(',', material_fault, quantity_fault) as faults, material_fault is not null as is_unknown,
                   quantity_fault is not null as is_no_quantity, found.jaje_code, found.jaje_name
            from :sheet x
            left join offer c on c.jaje_code = x.code
            left join by_barcode b on b.barcode_no = x.barcode
            cross join lateral (select trim_scale(round(sheet_quantity(x.quantity), 2))) q (amount)
            cross join lateral (
                select case when c.jaje_code is not null then null when x.barcode is null then '바코드미기입'
                            when b.count is null then '바코드없음' when b.count > 1 then '바코드중복' end,
                       case when x.quantity is null then '수량미기입' when amount is null or amount < 0 then '수량오타' end
            ) f (material_fault, quantity_fault)
            left join offer found
                on material_fault is null and found.jaje_code = coalesce(c.jaje_code, b.jaje_code))",
        .columns = {Column("no", "번호", Centre).width(70),
                    Column("barcode", "입력바코드", Text.wide(160)).styled(redWhen("is_unknown")),
                    Column("code", "입력자재코드", Centre),
                    Column("quantity", "입력수량", grid::Quantity).styled(redWhen("is_no_quantity")),
                    Column("status", "상태", Text.wide(160)),
                    Column("jaje_code", "결과코드", Centre).width(70),
                    Column("jaje_name", "결과자재명").width(258)},
        // A material that is named twice receives both quantities.
        .save = R"(
            update erp_jaje_master_temp o set unit_qty = o.unit_qty + x.amount
            from (select jaje_code, sum(amount) as amount from :good g group by jaje_code) x
            where o.group_temp_idx = :work and o.jaje_code = x.jaje_code)",
        .form = {"발주전표엑셀IN", "자재목록"},
        .texts = {.note = "[ 검색순위 ] : 1. 제품코드, 2:바코드"},
    };
}

} // namespace ordering::orders
