// Counts from a workbook go onto the counting sheet.
#include "common/lookups.h"
#include "platform/ui/message.h"
#include "stock/stores/barcode_import.h"
#include "stock/stores/words.h"

namespace stock::stores {

static const Picker countedOfBarcode{.name = "TfmJajeListForBarcode",
                                     .title = "바코드 검색 자재 목록",
                                     .columns = {{"mat_in_cd", "자재코드", Code},
                                                 {"mat_in_use_yn", "사용여부", Code},
                                                 {"mat_in_name", "자재명", Text.wide(200)},
                                                 {"mat_in_standard", "규격"}},
                                     .statement =
                                         "select * from erp_material_temp where group_idx = :work and "
                                         "mat_in_barcode = :barcode order by mat_in_name",
                                     .key = {"mat_in_cd"},
                                     .cancel = {"BtnClose", "닫기"}};

static bool ConfirmSheetStore(ImportPanel& panel)
{
    const QString code = panel.valueOf("store_code").toUpper();
    if (code.isEmpty()) return refuse("매장코드가 존재하지 않습니다.");
    const db::Rows store = readRowsToShow("select store_nm, store_use from directory.ecm_store_info where "
                                          "store_idx = :store and upper(store_cd) = :code",
                                          {{"store", panel.valueOf("owner")}, {"code", code}});
    if (store.isEmpty())
        return refuse("매장이 존재하지 않습니다.\r엑셀에 등록된 매장코드(" + code +
                      ")가\r정확한지 확인해주십시오.");
    if (!store.first().isYes("store_use")) return refuse("매장이 중지상태입니다.");
    return agrees(store.first().text("store_nm") + "입니다. 매장이 정확합니까?");
}

bool importCounts(const QString& store, const QString& work)
{
    const Import import{.name = "TfmMaterialSilsaExcelIn",
                        .title = "자재 실사 엑셀 IN",
                        .head = {{"매장코드", "store_code", "매장코드 입력"}},
                        .fields = {},
                        .accepts =
                            [](ImportPanel& panel, const office::Table& sheet) {
                                panel.showHead("매장코드 : " + sheet.cell(0, 1).toUpper());
                                return true;
                            },
                        .check = R"(
            with offer as (
                select t.* from erp_material_temp t join directory.ecm_store_info s using (store_idx)
                where t.group_idx = :work and upper(s.store_cd) = upper(:store_code))
            select x.line, x.no, x.barcode, amount, coalesce(amount::text, x.quantity) as quantity, m.mat_in_cd, m.mat_in_name,
                   coalesce(mistake, case when found.count = 0 then '검색실패' when found.count > 1 then '중복실패'
                                          when x.chosen is null and m.mat_in_use_yn is distinct from 'Y' then '사용중지'
                                          when count(*) over (partition by m.mat_in_cd) > 1 then '자재중복' end) as faults
            from :sheet x
            cross join sheet_quantity(x.quantity) amount
            cross join lateral (select case when x.barcode is null then '바코드없음'
                                            when amount is null or amount < 0 then '수량오류' end) f (mistake)
            cross join lateral (select count(*), min(mat_in_cd) as code from offer
                                where mat_in_barcode = x.barcode and (mat_in_cd = x.chosen or x.chosen is null)) found
            left join offer m on mistake is null and found.count = 1 and m.mat_in_cd = found.code)",
                        .columns = {{"no", "번호", Code},
                                    {"barcode", "자재 바코드", Text.wide(160)},
                                    {"quantity", "수량", grid::Quantity},
                                    {"status", "결과", Centre},
                                    {"mat_in_cd", "자재코드", Centre},
                                    {"mat_in_name", "자재명", Text.wide(260)}},
                        .confirm = ConfirmSheetStore,
                        .save = R"(
            update erp_material_temp t set mat_buffer = g.amount from :good g
            where t.group_idx = :work and t.mat_in_cd = g.mat_in_cd)",
                        .form = {"자재실사", "자재실사"}};
    return showImport(byBarcodes(import, countedOfBarcode), {{"owner", store}, {"work", work}}).has_value();
}

} // namespace stock::stores
