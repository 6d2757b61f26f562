// Every goods of the stores, sold or not, across hours, days, months or staff.
#include "sales/goods/screens.h"
#include "sales/goods/words.h"

#include "common/choices.h"
#include "platform/ui/message.h"

namespace goods = sales::goods;

using grid::Centre, grid::Money, grid::Sum;

namespace {

// What was sold, by the columns that it goes to.
const char* const lines = R"(
    select *, case :per::text when 'hour' then substr(upd_dt, 12, 2)
                              when 'day' then count_ymd
                              when 'order taker' then store_idx || upd_empno
                              when 'cashier' then store_idx || cal_empno end as slot
    from sale_line
    where store_idx = any(:selling) and count_ymd between :from and :to and (bill_pos_no = :pos or :pos is null)
      and line_counts(:rule, is_component, bill_clr_cd, line_clr_cd, component_clr_cd)
      and (not is_component or :components))";

const char* const months =
    "select *, substr(count_ymd, 1, 6) as slot from goods_of_months(:selling, :from, :to)";

// A row is a code under its present name and class, and has the sales of the stores where the goods reads so.
// By the day or month a class is whatever bears its name, else it has the chosen code too. Lines are joined
// before they are summed: sums for each store and slot would be nearly as many.
QByteArray goodsAcross(const QByteArray& sold)
{
    return R"(
    with goods as not materialized (
        select store_idx, m.prod_cd, m.prod_nm, case when :priced then c.prod_l1_nm end as prod_l1_nm,
               case when :priced then m.sal_tot_amt end as price
        from pi_master m join pi_1 c using (store_idx, prod_l1_cd)
        where store_idx = any(:stores) and m.prod_nm <> '공란'
          and (c.prod_l1_nm = :class_1_name or :class_1_name is null)
          and (prod_l1_cd = :class_1 or :class_1 is null or :per in ('day', 'month')))
    select *, case when :quantities then qty else amtsum end as figure
    from (select prod_cd, g.prod_nm, g.prod_l1_nm, g.price, slot, coalesce(sum(qty), 0) as qty, sum(amtsum) as amtsum
          from ()" +
           sold + R"() l
          join goods g using (store_idx, prod_cd)
          group by 1, 2, 3, 4, 5, by_hashing()) sold
    where slot in (select slot from goods_sales_slots(:per, :selling, :from, :to))
    union all
    select distinct prod_cd, prod_nm, prod_l1_nm, price, null, null::numeric, null::numeric, null::numeric from goods
    order by 2, 1, 3, 4, 5)";
}

const QByteArray goodsAcrossLines = goodsAcross(lines), goodsAcrossMonths = goodsAcross(months);

const char* const columnHeads = "select * from goods_sales_slots(:per, :selling, :from, :to) order by place";

// `:selling`, whose sales are shown. Staff are listed only for stores that were named.
class SellingStores : public StoreFilter {
  public:
    SellingStores(FilterBar& bar, bool namedOnly) : StoreFilter(bar, {.onEnter = Pick}), namedOnly_(namedOnly)
    {
    }
    std::optional<db::Value> value(const QByteArray& parameter) const override
    {
        if (parameter != "selling") return StoreFilter::value(parameter);
        return StoreFilter::value(namedOnly_ ? "named_stores" : "stores");
    }
    void searched() override
    {
        if (namedOnly_ && !namesStore()) ShowMsg("매장을 선택하세요.");
    }

  private:
    bool namedOnly_;
};

struct TimeTwin {
    const char* name;
    QString title;
    QList<MakeFilter> filters; // behind brand and store
    db::Params given;
    QString excel, sheet = "%period%", heading = {};
    const char* grid = "AdvStringGrid8";
    QString box = "매장 목록";
    bool isOfStaff = false;
};

// Far to the right one wants to know whose row this is.
void tellGoods(ReportScreen&, const db::Row& row, const QByteArray& field)
{
    if (field != "PROD_L1_NM" && (field != "PROD_NM" || !row.isNull("price"))) ShowMsg(row.text("prod_nm"));
}

Report describeTimes(const TimeTwin& twin)
{
    const MakeFilter store = [namedOnly = twin.isOfStaff](FilterBar& bar) {
        return new SellingStores(bar, namedOnly);
    };
    return {
        .name = twin.name,
        .title = twin.title,
        .filters = QList{filter::brand(), store} + twin.filters,
        .lists = {{
            .name = twin.grid,
            .title = twin.box,
            .columns = {{"PROD_NM", "상품명", Centre.wide(150)}},
            .across = grid::Across{.by = "slot",
                                   .caption = "%head%",
                                   .values = {{"FIGURE", "", Money.wide(60), Sum}},
                                   .total = "합계",
                                   .zeroes = true},
            .heads = columnHeads,
            .statement = goodsAcrossLines.constData(),
            .key = {"PROD_CD", "PROD_NM", "PROD_L1_NM", "PRICE"},
            .frozen = 1,
            .excel = twin.excel,
            .sheet = twin.sheet,
            .heading = twin.heading,
            .onRow = tellGoods,
        }},
        .given = twin.given + db::Params{{"rule", "loose"},
                                         {"components", false},
                                         {"pos", nullptr},
                                         {"quantities", false},
                                         {"priced", false}},
    };
}

MakeFilter quantities()
{
    return filter::flag("quantities", "CbQtyBox", "수량조회");
}

MakeFilter classInUse()
{
    return filter::goodsClasses({.levels = 1, .inUseOnly = true});
}

MakeFilter followingPeriod(const MakeFilter& make)
{
    return [make](FilterBar& bar) {
        Filter* filter = make(bar);
        QObject::connect(bar.find<PeriodFilter>(), &Filter::changed, filter, &Filter::refillKeeping);
        return filter;
    };
}

// Those that wrote bills in the period, as it was when the box was filled.
MakeFilter tillOfBills()
{
    const auto tills = [](const FilterBar& bar) {
        if (!bar.find<StoreFilter>()->namesStore()) return Choices{{"", "전체"}};
        return choicesOf(
            R"(
            select distinct pos_no, pos_no from os_master
            where store_idx = any(:stores) and sal_ymd between :from and :to and pos_no is not null order by 1)",
            {{"stores", *bar.value("stores")}, {"from", *bar.value("from")}, {"to", *bar.value("to")}},
            "전체");
    };
    return filter::choice(
        "pos", {.object = "CbPosNo", .label = "POS번호", .choices = tills, .after = "store", .width = 70});
}

bool isWithinAYear(ReportScreen& screen)
{
    const auto& period = *screen.filters().find<PeriodFilter>();
    if (std::abs(period.from().daysTo(period.to())) <= 365) return true;
    ShowMsg("조회기간은 최대 12개월 까지 가능합니다.");
    return false;
}

Report ofStaff(const char* name, const QString& title, const QString& box, const char* per)
{
    return describeTimes(
        {.name = name,
         .title = title,
         .filters = {filter::followingPickedStore(goods::largeClass()), goods::sinceYesterday()},
         .given = {{"per", per}},
         .excel = title + "(%period%)",
         .box = box,
         .isOfStaff = true});
}

} // namespace

void ShowSaleInquiryForPITimeForm()
{
    Report report = describeTimes(
        {.name = "TfmSaleInquiryForPITime",
         .title = "상품 시간대 별 매출 조회",
         .filters = {classInUse(), goods::sinceYesterday(), followingPeriod(filter::pos()), quantities()},
         .given = {{"per", "hour"}},
         .excel = "상품 시간대 별 매출조회(%period%)",
         .heading = "%brand% %store% %period%",
         .grid = "AdvStringGrid9"});
    report.check = isWithinAYear;
    showReport(std::move(report));
}

void ShowSaleInquiryForPITime2Form()
{
    Report report =
        describeTimes({.name = "TfmSaleInquiryForPITime2",
                       .title = "상품 시간대 별 매출 조회2",
                       .filters = {classInUse(), goods::sinceYesterday(), followingPeriod(tillOfBills())},
                       .given = {{"per", "hour"}, {"rule", "only 04"}, {"priced", true}},
                       .excel = "상품 시간대 별 매출조회(%period%)"});
    List& list = report.lists[0];
    list.columns = {
        {"PROD_L1_NM", "대분류", Centre}, list.columns.first(), {"PRICE", "단가", Money.wide(60)}};
    list.frozen = 3;
    list.across->values = {{"QTY", "수량", grid::Count.wide(40), Sum},
                           {"AMTSUM", "금액", Money.wide(60), Sum}};
    list.across->total = {};
    showReport(std::move(report));
}

void ShowSaleInquiryForPIMonthForm()
{
    Report report = describeTimes({.name = "TfmSaleInquiryForPIMonth",
                                   .title = "상품 월별 매출조회",
                                   .filters = {goods::largeClass(), filter::year(), quantities()},
                                   .given = {{"per", "month"}},
                                   .excel = "상품 월별 매출조회(%year%)",
                                   .sheet = "%year%",
                                   .heading = "%brand% %store% %year%년",
                                   .grid = "AdvStringGrid9"});
    report.lists[0].statement = goodsAcrossMonths.constData();
    showReport(std::move(report));
}

void ShowSaleInquiryForPIDayForm()
{
    Report report =
        describeTimes({.name = "TfmSaleInquiryForPIDay",
                       .title = "상품별 일별 매출조회",
                       .filters = {filter::month(), tillOfBills(),
                                   filter::followingPickedStore(goods::largeClass()), quantities()},
                       .given = {{"per", "day"}, {"rule", "loose components"}, {"components", true}},
                       .excel = "상품별 일별매출(%year%년 %mm%월)",
                       .sheet = "%year%년 %mm%월"});
    report.filters[0] = filter::brand(filter::BrandFirst::OwnBrands, {.label = "매장선택"});
    report.lists[0].onRow = {};
    report.searchButton = "BtnSearchStart";
    showReport(std::move(report));
}

void ShowSaleForOrdEmpNoForm()
{
    showReport(ofStaff("TfmSaleForOrdEmpNo", "주문자별 상품매출조회", "상품 목록", "order taker"));
}

void ShowSaleForCalEmpNoForm()
{
    showReport(ofStaff("TfmSaleForCalEmpNo", "계산자별 상품 매출조회", "매장 목록", "cashier"));
}
