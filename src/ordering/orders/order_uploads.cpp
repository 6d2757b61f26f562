// The workbooks that other systems read: their columns, titles and formats are not ours to change.
#include "ordering/orders/order_workbooks.h"

#include "common/options.h"
#include "common/switches.h"
#include "ordering/orders/order_sheets.h"
#include "ordering/orders/words.h"
#include "platform/ui/message.h"
#include "screen/reports/report_windows.h"

namespace ordering::orders {

using grid::Column;

namespace {

struct Upload {
    QString file;
    Layout layout;
    QList<const char*> needs = {"material_center"}; // lines without one of these are left out
};

// clang-format off
Layout ecount(const char* customer, double nameWidth)
{
    return {{"일자(8)", 12.75, "day"}, {"거래처코드(30)", 20, customer}, {"거래처명(100)", nameWidth, "store_nm"},
            {"창고코드(5)", 20}, {"담당자코드(30)", 20}, {"배송코스명", 20, "store_course"}, {"고객메모(200)", 20, "note"},
            {"품목코드(20)", 20, "new_code"}, {"품목명(100)", 30, "jaje_name"}, {"규격명(50)", 20, "standard_type"},
            {"수량(12)", 20, "unit_qty", Plain}, {"단가(12)", 20, "price", Whole}, {"공급가액(14)", 20, "money", Whole},
            {"부가세(14)", 20, "tax", Whole}, {"적요(200)", 20, "material_center"}};
}

const Layout kopra{
    {"일자", 12.75, "day"}, {"순번", 10}, {"거래처코드", 12, "biz_no"}, {"거래처명", 30, "store_nm"}, {"담당자", 15},
    {"출하창고", 17, "200"}, {"거래유형", 17}, {"통화", 17}, {"환율", 17}, {"전 미수금", 17}, {"전달사항", 17},
    {"품목코드", 20, "new_code"}, {"품목명", 35, "jaje_name"}, {"규격", 20, "standard_type"},
    {"수량", 12, "unit_qty", Plain}, {"단가", 12, "price", Whole}, {"외화금액", 12}, {"공급가액", 12, "money", Whole},
    {"부가세", 12, "tax", Whole}, {"적요", 30, "note"}, {"합계", 12, "total", Whole}, {"부대비용", 15},
    {"생산전표생성", 15}};

const Layout brisko{
    {"일자(8)", 12.75, "day"}, {"구분(2)", 10, "11"}, {"순번(4)", 10}, {"거래처코드(30)", 17, "bonsa_cd"},
    {"거래처명(50)", 30, "store_nm"}, {"프로젝트코드(14)", 17}, {"창고코드(5)", 17, "store_note"}, {"담당자코드(30)", 17},
    {"참조(200)", 30}, {"결제조건(200)", 20}, {"유효기간(200)", 20}, {"납기일자(8)", 20, "day"}, {"검색창내용(50)", 20},
    {"품목코드(바코드)(20)", 20, "new_code"}, {"품목명(100)", 20, "jaje_name"}, {"규격명(100)", 20, "standard_type"},
    {"박스(12)", 20, "box_qty", Whole}, {"수량(12)", 20, "unit_qty", Plain}, {"적요(200)", 20, "note"}};

const Layout wendlorf{
    {"일자(8)", 12.75, "day"}, {"구분(2)", 10}, {"순번(4)", 10}, {"거래처코드(30)", 17, "biz_no"},
    {"거래처명(50)", 30, "store_nm"}, {"프로젝트코드(14)", 17}, {"창고코드(5)", 17, "A001"}, {"담당자코드(30)", 17},
    {"미수금(200)", 30}, {"사업용계좌(200)", 20}, {"품목코드(20)", 20, "jaje_acronym"}, {"품목명(100)", 30, "jaje_name"},
    {"규격(100)", 30, "standard_type"}, {"수량(12)", 20, "unit_qty", Plain}, {"단가(12)", 20, "price", Whole},
    {"공급가액(14)", 20, "total", Whole}, {"적요(200)", 20}, {"분류(100)", 20, "brand_class_name"},
    {"생산전표생성(1)", 20}, {"부대비용(12)", 20}, {"ecount", 21, "ecount"}};
// clang-format on

// Fixed values are fields named like themselves.
constexpr auto uploadedLines = R"(
    select *, replace(shipped, '-', '') as day, '200' as "200", '11' as "11", 'A001' as "A001", 'ecount' as ecount
    from line order by place, jaje_l1_cd, jaje_name)";

std::optional<Upload> uploadOfChain()
{
    if (UploadsEcountLayout()) return Upload{"ECOUNT_(%1)", ecount("biz_no", 20)};
    if (UploadsTavrinLayout()) return Upload{"코르빈_(%1)", ecount("store_note", 40)};
    if (UploadsKopraLayout()) return Upload{"ECOUNT(%1)", kopra, {"material_center", "baesongcar_name"}};
    if (UploadsBriskoLayout()) return Upload{"브리스코(%1)", brisko, {"material_center", "baesongcar_name"}};
    if (UploadsWendlorfLayout())
        return Upload{"ECOUNT(%1)", wendlorf, {"material_center", "baesongcar_name", "brand_class_name"}};
    return {};
}

// A list of the chosen orders' lines, with a button that writes its workbook.
void showLines(ReportScreen& screen, const char* name, const QString& title, const List& lines,
               const char* button, const std::function<void(ReportScreen&)>& write)
{
    const auto chosen = chosenOrders(screen);
    if (!chosen) return;
    const Report report{
        .name = name,
        .title = title,
        .filters = {},
        .lists = {lines},
        .actions = {{.name = button, .caption = "엑셀 출력", .run = write, .enabled = hasRow()}},
        .commands = {{Tool::Excel, write}},
        .given = *chosen,
        .searchButton = nullptr,
        .fillsAtOnce = true};
    ReportDialog(report, &screen).exec();
}

} // namespace

bool hasUploadLayout()
{
    return uploadOfChain().has_value();
}

void exportUploadLayout(ReportScreen& screen)
{
    const auto upload = uploadOfChain();
    if (!upload) return;
    const QString alone = currentAlone(screen);
    if (!alone.isEmpty() && !agrees(alone + "출력하시겠습니까?")) return;
    int leftOut = 0;
    const auto isComplete = [&](const db::Row& line) {
        const bool lacks =
            std::ranges::any_of(upload->needs, [&](const char* field) { return line.isNull(field); });
        leftOut += lacks;
        return !lacks;
    };
    const auto make = [&](const Lines& lines) { return QList{flatSheet(upload->layout, lines, isComplete)}; };
    if (exportChosen(screen, upload->file, uploadedLines, make) && leftOut > 0)
        ShowMsg(QString("센터, 배송차량 또는 대분류가 없는 자재 %1 건은 제외되었습니다.").arg(leftOut));
}

void showLogisticsList(ReportScreen& screen)
{
    static const QByteArray statement =
        overChosenLines("select * from line where jaje_name is not null order by store_nm, store_idx, "
                        "shipped, jaje_name, jaje_code");
    const grid::Columns columns{
        Column("store_nm", "매장명").width(170),  {"shipped", "납품일자", grid::Day},
        {"bonsa_cd", "매출처코드", grid::Centre}, Column("jaje_name", "자재명").width(200),
        {"new_code", "상품코드", grid::Centre},   {"quantity", "주문수량", grid::Money},
        Column("note", "비고").width(220)};
    const auto writeWithoutNames = [&columns](ReportScreen& list) {
        if (list.grid().lineCount() == 0) return;
        grid::Grid codes;
        codes.setColumns({columns[1], columns[2], columns[4], columns[5], columns[6]});
        codes.setRows(list.grid().model().rows());
        ExportGridToExcel(list.expand("발주연동자재목록(%today%)"), list.expand("%today%"), codes);
    };
    showLines(screen, "TfmFerrowinBaljuList", "물류 연동 발주 출력",
              {.name = "GridStoreBalju", .columns = columns, .statement = statement.constData()},
              "BtnExcelOut", writeWithoutNames);
}

void showOrderUpload(ReportScreen& screen)
{
    static const QByteArray statement = overChosenLines(R"(
        select *, null as order_code, null as order_type, case rank when 1 then note end as first_note
        from (select *, rank() over (partition by place order by new_code, jaje_name) from line where jaje_name is not null) l
        order by store_nm, store_idx, ordered, balju_idx, rank)");
    const grid::Format number = GetQtyDisplayFormat();
    showLines(screen, "TfmQuellBaljuReport", "발주 업로드",
              {.name = "ExcelGrid",
               .title = "목록",
               .columns = {{"ordered", "발주일자", grid::Day},
                           {"shipped", "납기일자", grid::Day},
                           {"balju_idx", "전표번호"},
                           {"rank", "전표별자재순번", grid::Count.wide(100)},
                           {"store_idx", "매장 인덱스"},
                           {"store_nm", "매장 명칭"},
                           {"order_code", "주문구분코드", grid::Centre},
                           {"order_type", "주문구분", grid::Centre},
                           {"new_code", "관리코드", grid::Centre},
                           {"jaje_name", "자재명"},
                           {"standard_type", "규격"},
                           {"unit_qty", "발주수량", number},
                           {"price", "단가", number},
                           {"money", "금액", number},
                           {"tax", "부가세", number},
                           {"total", "합계", number},
                           {"first_note", "설명"}},
               .statement = statement.constData(),
               .excel = "매장주문_엑셀업로드_(%today%)",
               .sheet = "Sheet1",
               .excelToReport = true},
              "bsSkinButton1", [](ReportScreen& list) { list.exportList(); });
}

} // namespace ordering::orders
