// New prices are typed or imported into work rows; only "적용" gives them to the materials.
#include "master/materials/screens.h"
#include "master/materials/words.h"
#include "platform/ui/message.h"
#include "screen/dialogs/import.h"
#include "screen/reports/save_button.h"

using namespace master::materials;

static constexpr auto copyPrices = R"(
    insert into erp_jajemasterdanga_tmp
        (group_idx, jaje_code, barcode_no, new_code, jaje_use_yn, buy_price1_old, release_price1_old, release_price2_old,
         buy_price1_new, release_price1_new, release_price2_new)
    select :work, jaje_code, barcode_no, new_code, jaje_use_yn, buy_price1, release_price1, release_price2,
           buy_price1, release_price1, release_price2
    from ecm_jaje_master where franchise_idx = :franchise and (center_code = :own_center or :own_center is null))";

// Only the prices changed here: the others may have been changed elsewhere meanwhile.
static constexpr auto applyPrices = R"(
    update ecm_jaje_master m
    set buy_price1 = case when buy_price1_new is distinct from buy_price1_old then buy_price1_new else buy_price1 end,
        release_price1 = case when release_price1_new is distinct from release_price1_old
                              then release_price1_new else release_price1 end,
        release_price2 = case when release_price2_new is distinct from release_price2_old
                              then release_price2_new else release_price2 end,
        upd_dt = sysdate_text()
    from erp_jajemasterdanga_tmp w
    where w.group_idx = :work and w.is_change = 'Y' and m.franchise_idx = :franchise and m.jaje_code = w.jaje_code)";

static CellEdit newPrice(const QByteArray& field)
{
    return {.field = field,
            .write = R"(update erp_jajemasterdanga_tmp set :price = :value, update_date = sysdate()
                        where group_idx = :work and jaje_code = :jaje_code)",
            .given = {{"price", db::Name(QString(field.toLower()))}}};
}

static Import priceImport()
{
    const auto price = [](const char* field, const QString& caption, const char* isMistyped) {
        return Column(field, caption, Money.places(2).wide(84)).styled(redWhen(isMistyped));
    };
    return {
        .name = "TfmJajeDangaChangeExcelIn",
        .title = "자재 단가 엑셀IN",
        .fields = {{"no", "번호", 8},
                   {.name = "barcode",
                    .caption = "바코드",
                    .width = 20,
                    .codes = "select barcode_no from erp_jajemasterdanga_tmp where group_idx = :work"},
                   {.name = "new_code",
                    .caption = "관리코드",
                    .codes = "select new_code from erp_jajemasterdanga_tmp where group_idx = :work"},
                   {"code", "자재코드"},
                   {"buy", "구매단가"},
                   {"franchised", "가맹단가"},
                   {"direct", "직영단가"}},
        // The first of the three codes that names just one material holds.
        .check = R"(
            with offer as (select * from erp_jajemasterdanga_tmp where group_idx = :work)
            select x.line, x.no, x.barcode, x.new_code, x.code, x.buy, x.franchised, x.direct, m.jaje_code, m.jaje_name,
                   x.barcode is not null and b.jaje_code is null as bad_barcode,
                   coalesce(b.jaje_code, n.jaje_code) is null as bad_new_code, m.jaje_code is null as bad_code, typo.*,
                   concat_ws(',', case when m.jaje_code is null then '검색실패' end,
                             case when bad_buy then '구매단가오타' end, case when bad_franchised then '가맹단가오타' end,
                             case when bad_direct then '직영단가오타' end,
                             case when coalesce(sheet_number(buy), sheet_number(franchised), sheet_number(direct)) is null
                                  then '단가미기입' end) as faults
            from :sheet x
            left join (select barcode_no, min(jaje_code) as jaje_code from offer group by 1 having count(*) = 1) b
                   on b.barcode_no = x.barcode
            left join (select new_code, min(jaje_code) as jaje_code from offer group by 1 having count(*) = 1) n
                   on n.new_code = x.new_code
            left join offer c on c.jaje_code = x.code
            left join ecm_jaje_master m
                   on m.franchise_idx = :franchise and m.jaje_code = coalesce(b.jaje_code, n.jaje_code, c.jaje_code)
            cross join lateral (
                select buy is not null and (sheet_number(buy) >= 0) is not true as bad_buy,
                       franchised is not null and (sheet_number(franchised) >= 0) is not true as bad_franchised,
                       direct is not null and (sheet_number(direct) >= 0) is not true as bad_direct) typo)",
        .columns = {{"no", "번호", Centre.wide(44)},
                    Column("barcode", "바코드", Text.wide(110)).styled(redWhen("bad_barcode")),
                    Column("new_code", "관리코드", Centre).styled(redWhen("bad_new_code")),
                    Column("code", "자재코드", Centre.wide(70)).styled(redWhen("bad_code")),
                    price("buy", "구매단가", "bad_buy"),
                    price("franchised", "가맹단가", "bad_franchised"),
                    price("direct", "직영단가", "bad_direct"),
                    {"status", "상태"},
                    {"jaje_code", "결과코드", Centre.wide(70)},
                    {"jaje_name", "결과자재명"}},
        // Of the rows of one material, the last that names a price holds.
        .save = R"(
            update erp_jajemasterdanga_tmp w
            set buy_price1_new = coalesce(sheet_number(x.buy[1]), buy_price1_new),
                release_price1_new = coalesce(sheet_number(x.franchised[1]), release_price1_new),
                release_price2_new = coalesce(sheet_number(x.direct[1]), release_price2_new), update_date = sysdate()
            from (select jaje_code, array_agg(buy order by buy is null, line desc) as buy,
                         array_agg(franchised order by franchised is null, line desc) as franchised,
                         array_agg(direct order by direct is null, line desc) as direct
                  from :good g group by jaje_code) x
            where w.group_idx = :work and w.jaje_code = x.jaje_code)",
        .form = {QDate::currentDate().toString("발주단가(yyyy_MM_dd)엑셀IN"), "자재목록"},
        .texts = {.note = "[ 검색순위 ] : 1. 바코드, 2:관리코드, 3:자재코드"},
    };
}

static void importPrices(ReportScreen& screen)
{
    if (showImport(priceImport(), {{"work", screen.work().key()}})) screen.search();
}

static void beginAgain(ReportScreen& screen)
{
    if (screen.work().isPrepared() && !insists("초기화 하시겠습니까?")) return;
    screen.work().expire();
    screen.search();
}

static constexpr auto countChanged =
    "select count(*) from erp_jajemasterdanga_tmp where group_idx = :work and is_change = 'Y'";

void ShowJajeDangaChangeForm()
{
    const grid::Format price = Money.places(1).wide(80);
    showReport({
        .name = "TfmJajeDangaChange",
        .title = "자재 단가 일괄 변경",
        .filters = {waitingBrandFilter(), filter::materialClasses({.levels = 2}),
                    filter::ownCenter({.label = "센터 선택"}), useFilter(),
                    filter::choice("changed", "OptionIsChange", "수정여부",
                                   {{"", "전체"}, {"Y", "수정"}, {"N", "미수정"}}),
                    nameFilter(), filter::text("barcode", "OptionBarcode", "바코드"),
                    filter::text("management_code", "OptionNewCode", "관리코드")},
        .lists = {{
            .name = "DBAdvGrid1",
            .title = "자재 목록",
            .columns = {{"JAJE_NAME", "자재명"},
                        {"JAJE_CODE", "자재코드", Centre.wide(64)},
                        {"BARCODE_NO", "바코드", Text.wide(110)},
                        {"NEW_CODE", "관리코드", Text.wide(76)},
                        Column("TAX_SW", "부가세타입", Centre).named(codesOf(taxKinds)),
                        {"PURCHASE_UNIT", "구매단위", Centre.wide(60)},
                        {"BUY_PRICE1_OLD", "구매단가", price},
                        {"BUY_PRICE1_NEW", "구매단가", price},
                        {"RELEASE_UNIT", "출고단위", Centre.wide(60)},
                        {"RELEASE_PRICE1_OLD", "가맹단가", price},
                        {"RELEASE_PRICE1_NEW", "가맹단가", price},
                        {"RELEASE_PRICE2_OLD", "직영단가", price},
                        {"RELEASE_PRICE2_NEW", "직영단가", price},
                        Column("IS_CHANGE", "수정상태", Centre.wide(64)).named({{"Y", "수정"}})},
            .statement = R"(
                select w.*, jaje_name, tax_sw, purchase_unit, release_unit
                from erp_jajemasterdanga_tmp w
                join find_materials(:franchise, null, :class_1, :class_2, null, :material, null, :center) using (jaje_code)
                where w.group_idx = :work and w.jaje_use_yn = :use and (w.is_change = :changed or :changed is null)
                  and (w.barcode_no = upper(:barcode) or :barcode is null)
                  and (w.new_code = upper(:management_code) or :management_code is null)
                order by jaje_name)",
            .key = {"JAJE_CODE"},
            .edits = {newPrice("BUY_PRICE1_NEW"), newPrice("RELEASE_PRICE1_NEW"),
                      newPrice("RELEASE_PRICE2_NEW")},
            .excel = "자재단가일괄변경(%today%)",
            .sheet = "자재목록",
            .excelToReport = true,
        }},
        .actions = {{"BtnExcelIn", "엑셀IN", importPrices},
                    saveButton({.name = "BtnAllApply",
                                .caption = "적용",
                                .statement = applyPrices,
                                .count = countChanged,
                                .nothing = "등록된 데이터가 없습니다.",
                                .question = "수정된 데이터는 총 %1 건 입니다.\r적용하시겠습니까?",
                                .done = "등록 작업이 성공하였습니다.",
                                .failed = "저장 작업에 실패하였습니다.%1"})},
        .tools = Tool::New | Tool::Refresh | Tool::Excel,
        .commands = {{Tool::New, beginAgain}},
        .fillsAtOnce = true,
        .work = Work{.tables = {{"erp_jajemasterdanga_tmp", "group_idx"}},
                     .fill = copyPrices,
                     .failure = "생성 작업에 실패하였습니다."},
    });
}
