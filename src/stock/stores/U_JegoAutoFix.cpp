#include "common/dm.h"
#include "common/lookups.h"
#include "platform/ui/message.h"
#include "stock/stores/screens.h"
#include "stock/stores/words.h"

using namespace stock::stores;

namespace {

constexpr grid::Format Figure = grid::Money.places(0, 2);

bool StockCorrectionFunctionExists()
{
    return ExecScalarInt(
               "select count(*) from pg_proc where proname = 'wtz_jego' and pg_function_is_visible(oid)") ==
           1;
}

// Returns what went wrong, or "". A gap counts only while the booked quantity is the one that was shown.
QString correct(const db::Row& gap)
{
    const db::Params day{
        {"store", gap.text("store_idx")}, {"material", gap.text("mat_in_cd")}, {"day", gap.text("sal_ymd")}};
    const auto whole = [&](const char* field) {
        return gap.decimal(field).toInteger(db::Rounding::HalfEven);
    };
    try {
        db::Transaction transaction(tenant());
        lockOwner(gap.text("store_idx"));
        const db::Rows booked = readRows(R"(
            select coalesce(sum(sale_qty), 0) as sold from erp_material_day_sum
            where store_idx = :store and mat_in_cd = :material and base_day = :day::date)",
                                         day);
        if (booked.first().decimal("sold") != gap.decimal("jego_qty")) return "이미 변경된 자료입니다.";
        tenant().exec("select wtz_jego(:store, :material, :day, :quantity, :amount)",
                      day + db::Params{{"quantity", whole("gap_qty")}, {"amount", whole("gap_sum")}});
        transaction.commit();
        return {};
    } catch (const db::Error& error) {
        qWarning("a gap was not corrected: %s", error.what());
        return error.message();
    }
}

void correctAll(ReportScreen& screen)
{
    const QList<db::Row> gaps = screen.rowsMeant(ReportScreen::All);
    if (gaps.isEmpty() || !agrees("작업을 진행하시겠습니까?") || !IsServerConnected()) return;
    for (const db::Row& gap : gaps)
        if (const QString error = correct(gap);
            !error.isEmpty() && !agrees("오류가 발생하였습니다 계속진행하시겠습니까? " + error))
            break;
    screen.search();
}

void correctOne(ReportScreen& screen, const db::Row& gap, const QByteArray&)
{
    if (!agrees("작업을 진행하시겠습니까?") || !IsServerConnected()) return;
    if (const QString error = correct(gap); !error.isEmpty()) ShowMsg("오류가 발생하였습니다\r" + error);
    screen.searchAgain();
}

} // namespace

void ShowJegoAutoFixForm()
{
    showReport(Report{
        .name = "TfmJegoAutoFix",
        .title = "매장 재고 수량 조정",
        .filters = {filter::brand(filter::BrandFirst::Choose, {.label = "브랜드"}), filter::oneStore({}),
                    filter::period({.label = "기간", .toObject = "OptionEndDate"}),
                    filter::disabled(filter::text("name", "OptionMaterialNm", "명칭"))},
        .lists = {{.name = "GridStoreBalju",
                   .columns = {{"store_idx", "매장인덱스", Centre},
                               {"prodcd", "상품코드", Code},
                               {"mat_in_cd", "MATERIAL코드", Code},
                               {"mat_in_name", "MATERIAL명칭"},
                               {"sal_ymd", "포스 판매일", Centre},
                               {"pos_qty", "포스 수량", Figure},
                               {"jego_qty", "재고 수량", Figure},
                               {"jego_sum", "재고 금액", Figure},
                               {"recalc_qty", "조정 수량", Figure},
                               {"danga", "단가", Figure},
                               {"gap_qty", "오류 수량", Figure},
                               {"gap_sum", "오류 금액", Figure},
                               {"last_sum", "총합계 금액", Figure}},
                   .statement = R"(
                       select :store::text as store_idx, m.prodcd, g.mat_in_cd, m.mat_in_name, to_char(day, 'YYYYMMDD') as sal_ymd,
                              sold as pos_qty, booked as jego_qty, booked_for as jego_sum, corrected as recalc_qty, danga,
                              sold - booked as gap_qty, danga * (sold - booked) as gap_sum, booked_for + danga * (sold - booked) as last_sum
                       from store_material_sales(:store, :from::date, :to::date) g
                       cross join round(booked_for / coalesce(nullif(booked, 0), 1), 8) danga
                       left join erp_material_input m on m.store_idx = :store and m.mat_in_cd = g.mat_in_cd
                       where sold <> booked order by m.mat_in_name, day)",
                   .key = {"mat_in_cd", "sal_ymd"},
                   .excel = "매장수량오류(%today%)",
                   .sheet = "수량 오류",
                   .excelToReport = true,
                   .onRow = correctOne}},
        .actions = {
            {.name = "BtnQtyFix",
             .caption = "오류 수정 작업",
             .run = correctAll,
             .enabled = [exists = StockCorrectionFunctionExists()](ReportScreen&) { return exists; }}}});
}
