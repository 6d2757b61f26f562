// Goods down to their small class, with the subtotals of stores or large classes that the database adds up.
#include "sales/goods/screens.h"
#include "sales/goods/words.h"

#include "common/dm.h"
#include "common/login.h"

#include <QRegularExpression>

namespace goods = sales::goods;

using grid::Centre;

namespace {

// A line that was taken back at the negative price joins its goods. The price of any row is the sum of its
// different prices.
const char* const goodsWithTotals = R"(
    select count(*) filter (where level = 0) over (rows unbounded preceding) as no, amtsum - vat as pureamt, *,
           case level when 1 then concat(coalesce(:subtotal, group_nm), ' 소계') end as subtotal,
           case level when 3 then '총 계' end as total
    from (select grouping(group_cd, price) as level, group_nm, prod_l1_nm, prod_l2_nm, prod_l3_nm, goods_nm, bcd_no, mgr_cd,
                 sum(distinct unit_price) as unit_price, sum(qty) as qty, sum(totamt) as totamt,
                 sum(case when :promotion then amtsum else amtsum + promdc end) as amtsum,
                 sum(vat) as vat, sum(dc) as dc, sum(pdc) as pdc, sum(promdc) as promdc
          from (select :group_cd as group_cd, :group_nm as group_nm, abs(unit_price) as price, *
                from goods_sales(:stores, :from, :to, classes => :classes, latest => :latest, large => :class_1_name,
                                 middle => :class_2_name, small => :class_3_name, barcode => :barcode, named => :name)) goods
          group by rollup ((group_cd, group_nm), (prod_l1_cd, prod_l1_nm, prod_l2_cd, prod_l2_nm, prod_l3_cd, prod_l3_nm,
                                                  goods_nm, bcd_no, mgr_cd, price))
          having count(*) > 0
          order by group_cd, group_nm, level, prod_l1_cd, prod_l1_nm, prod_l2_cd, prod_l2_nm, prod_l3_cd, prod_l3_nm,
                   goods_nm, bcd_no, mgr_cd, price) list)";

const grid::Column number{"NO", "No", goods::LineNumber}, storeName{"GROUP_NM", "매장명", Centre.wide(100)},
    className{"PROD_L1_NM", "분류명", Centre}, goodsName{"GOODS_NM", "상품명", Centre.wide(150)};

Report describe(const char* name, const QString& title, const MakeFilter& classes, goods::NameBox nameBox,
                const grid::Columns& columns, const db::Params& given = {})
{
    return {
        .name = name,
        .title = title,
        .filters = {filter::brand(), filter::storeByPicker(), classes, filter::period(), goods::barcode(),
                    goods::name(nameBox), goods::latest()},
        .lists = {{
            .name = "AdvStringGrid8",
            .title = "매장 목록",
            .columns = columns,
            .statement = goodsWithTotals,
            .totals = {.total = "total", .subtotal = "subtotal"},
            .totalLabel = "총 계",
            .heading = "매장별상품별매출조회 : %from% ~ %to%",
        }},
        .given = given + db::Params{{"group_cd", db::Name("store_idx")},
                                    {"group_nm", db::Name("store_nm")},
                                    {"subtotal", nullptr},
                                    {"classes", "line"},
                                    {"promotion", true}},
    };
}

// To the folder Report, without the title row.
void exportPlainly(ReportScreen& screen)
{
    const List& list = screen.report().lists.first();
    ExportGridToExcel(screen.expand(list.excel), screen.expand(list.sheet), screen.grid());
}

bool prefersPlainExport()
{
    return GetInstallationSetting("STORE_GOODS_PLAIN_EXCEL_FRANCHISES")
        .split(QRegularExpression("\\W+"), Qt::SkipEmptyParts)
        .contains(GetFranchiseIdx());
}

} // namespace

void ShowSaleInquiryForStoreGoodsForm()
{
    Report report = describe(
        "TfmSaleInquiryForStoreGoods", "매장별 상품별 매출조회",
        filter::followingStore(filter::goodsClasses()), goods::NameBox::Leaves,
        grid::Columns{number, storeName, className, goodsName, goods::barcodeColumn(), goods::priceColumn()} +
            goods::figures());
    report.lists[0].excel = "매장별상품별매출조회(%from%-%to%)";
    report.lists[0].sheet = "매장별상품별매출(%from%-%to%)";
    report.actions = {{"bsSkinButton1", "엑셀 기본출력", exportPlainly}};
    if (prefersPlainExport()) report.commands[Tool::Excel] = exportPlainly;
    showReport(std::move(report));
}

void ShowSaleInquiryForERPStoreGoodsForm()
{
    Report report = describe(
        "TfmSaleInquiryForERPStoreGoods", "ERP집계분류 매장별 상품별 매출조회", goods::erpClasses(3),
        goods::NameBox::Leaves,
        grid::Columns{
            number, storeName, className, goodsName, {"MGR_CD", "관리코드", Centre}, goods::priceColumn()} +
            goods::figuresWithoutPromotion(),
        {{"classes", "erp"}, {"promotion", false}});
    report.lists[0].excel = report.lists[0].sheet = "매장별상품별매출조회(%period%)";
    showReport(std::move(report));
}

void ShowSaleInquiryForGoods123Form()
{
    Report report = describe(
        "TfmSaleInquiryForGoods123", "상품 그룹별 매출조회", filter::goodsClasses(),
        goods::NameBox::WithStore,
        grid::Columns{number,
                      {"PROD_L1_NM", "대분류", Centre.wide(76)},
                      {"PROD_L2_NM", "중분류", Centre.wide(70)},
                      {"PROD_L3_NM", "소분류", Centre.wide(70)},
                      {"MGR_CD", "관리코드", Centre.wide(66)},
                      goodsName,
                      goods::barcodeColumn(),
                      goods::priceColumn()} +
            goods::figures(),
        {{"group_cd", db::Name("prod_l1_cd")}, {"group_nm", db::Name("prod_l1_nm")}, {"subtotal", "대분류"}});
    report.lists[0].excel = "상품그룹별매출조회(%period%)";
    report.lists[0].sheet = "%period%";
    report.lists[0].heading = {};
    showReport(std::move(report));
}
