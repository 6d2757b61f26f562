#include "common/options.h"
#include "screen/dialogs/import.h"
#include "stock/centres/counting_sheet.h"
#include "stock/centres/screens.h"

static Import countsImport()
{
    using grid::Centre;
    return {
        .name = "TfmCenterMaterialSilsaExcelIn",
        .title = "센터 자재 실사 엑셀 IN",
        .head = {{"센터코드", "center", "센터코드 입력"}},
        .fields = {{"no", "번호", 8},
                   {"code", "자재코드"},
                   {.name = "barcode",
                    .caption = "바코드",
                    .width = 20,
                    .codes = "select barcode_no from erp_center_mat_temp where group_idx = :work"},
                   {"quantity", "수량", 10}},
        .firstRow = 3,
        .check = R"(
            select x.line, x.no, x.code, x.barcode, x.quantity, amount,
                   coalesce(mistake, case when count(*) over (partition by mistake, m.jaje_code) > 1 then '자재중복' end) as faults,
                   case when mistake is null then m.jaje_code end as jaje_code,
                   case when mistake is null then m.jaje_name end as jaje_name
            from :sheet x
            cross join sheet_quantity(x.quantity) amount
            cross join lateral (
                select count(*), min(jaje_code), min(jaje_name) from erp_center_mat_temp
                where group_idx = :work and (jaje_code = x.code or x.code is null and barcode_no = x.barcode)
                  and (barcode_no = x.barcode or x.barcode is null)) m (found, jaje_code, jaje_name)
            cross join lateral (
                select case when x.code is null and x.barcode is null then '코드없음'
                            when amount is null or amount < 0 then '수량오류'
                            when found = 0 then '검색실패' when found > 1 then '중복실패' end) f (mistake))",
        .columns = {{"no", "번호", Centre.wide(56)},
                    {"code", "자재코드", Centre},
                    {"barcode", "자재 바코드"},
                    {"quantity", "수량", Centre},
                    {"status", "결과", Centre},
                    {"jaje_code", "자재코드", Centre},
                    {"jaje_name", "자재명", grid::Text.wide(240)}},
        .save = R"(
            update erp_center_mat_temp c set silsa_qty = g.amount from :good g
            where c.group_idx = :work and c.jaje_code = g.jaje_code)",
        .form = {"센터자재실사", "센터자재실사"},
        .result = {"%1_결과", "검색결과"},
        .texts = {.found = "%1건의 오류가 발견되었습니다.",
                  .question = {},
                  .despiteFaults = "오류가 존재합니다. 그래도 저장하시겠습니까?"},
    };
}

static void importCounts(ReportScreen& screen)
{
    const QString chosen = screen.valueOf("day");
    if (!screen.maySearch()) return;
    // Counts that were kept may be another day's.
    if (screen.valueOf("day") != chosen || showImport(countsImport(), {{"work", screen.work().key()}}))
        screen.search();
}

ReportScreen* ShowCenterMaterialManagementForm()
{
    using namespace stock::centres;
    using filter::emptying;
    const grid::Format quantity = GetQtyDisplayFormat();
    Report report = countingReport({
        .name = "TfmCenterMaterialManagement",
        .title = "센터 실사재고 등록",
        .filters = {emptying(filter::ownCenter()), emptying(filter::supplier()), emptying(countDay()),
                    brandByLogin(), emptying(filter::materialClasses(usualClasses)), materialName(),
                    barcode(), stockState()},
        .table = "erp_center_mat_temp",
        .fill = R"(
            insert into erp_center_mat_temp
                (group_idx, jaje_code, brand_idx, franchise_idx, jaje_l1_cd, jaje_l2_cd, jaje_l3_cd, jaje_l1_nm, jaje_l2_nm,
                 jaje_l3_nm, jaje_name, new_code, barcode_no, center_code, standard_type, release_unit, buy_price,
                 last_qty, last_sum, ipgo_qty, ipgo_sum, chulgo_qty, chulgo_sum, bipgo_qty, bipgo_sum, bchulgo_qty,
                 bchulgo_sum, disuse_qty, disuse_sum, silsa_gap_qty, silsa_gap_sum, late_qty, late_sum, silsa_qty,
                 silsa_sum, mat_data_change, user_set_date)
            select :work, jaje_code, (select max(brand) from unnest(m.brands) brand), franchise_idx, jaje_l1_cd, jaje_l2_cd,
                   jaje_l3_cd, jaje_l1_nm, jaje_l2_nm, jaje_l3_nm, jaje_name, new_code, barcode_no, center_code,
                   standard_type, release_unit, price, coalesce(last_qty, 0), coalesce(last_sum, 0),
                   coalesce(ipgo_qty, 0), coalesce(ipgo_sum, 0), coalesce(chulgo_qty, 0), coalesce(chulgo_sum, 0),
                   coalesce(bipgo_qty, 0), coalesce(bipgo_sum, 0), coalesce(bchulgo_qty, 0), coalesce(bchulgo_sum, 0),
                   coalesce(disuse_qty, 0), coalesce(disuse_sum, 0), coalesce(recalc_qty, 0), coalesce(recalc_sum, 0),
                   stock, stock * price, stock, stock * price, 'N', :day::date
            from find_materials(:franchise, null, null, null, null, null, null, :own_center) m
            left join stock_on('centre', :franchise, :day::date, :day::date) s using (jaje_code)
            cross join lateral (select coalesce(late_qty, 0), round(buy_price1 / box_weight(release_weight), 8)) b (stock, price)
            where m.brands is not null)",
        .book = "call erp_center_mat_mng_silsa(:work)",
        .columns = {{"jaje_name", "자재명", grid::Text.wide(160)},
                    {"new_code", "관리코드", grid::Centre.wide(70)},
                    {"barcode_no", "바코드", grid::Centre.wide(104)},
                    {"last_qty", "전일재고수량", quantity},
                    {"ipgo_qty", "당일입고수량", quantity},
                    {"chulgo_qty", "당일출고수량", quantity},
                    {"bipgo_qty", "반품입고수량", quantity},
                    {"bchulgo_qty", "반품출고수량", quantity},
                    {"disuse_qty", "폐기수량", quantity}},
        .quantity = quantity,
        .excel = "센터 실사재고(%today%)",
    });
    report.actions += Action{"BtnExcelIn", "엑셀 IN", importCounts};
    report.commands.insert(Tool::Excel, exportAndTell);
    return showReport(std::move(report));
}
