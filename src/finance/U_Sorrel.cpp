#include "common/dm.h"
#include "common/lookups.h"
#include "finance/analysis_template.h"
#include "finance/screens.h"
#include "platform/office/template.h"
#include "screen/excel.h"
#include "screen/screen.h"
#include "screen/values.h"
#include "subjects/filters.h"

#include <QGroupBox>
#include <QLabel>
#include <QShowEvent>
#include <QVBoxLayout>

using namespace finance;

namespace {

using Cells = QHash<QString, office::Content>;

// The rows of a statement fill those of the sheet from `firstRow` on; its fields are named after the columns.
// The brand's average store is all its stores (`:members`) divided by the open ones.
struct Section {
    int firstRow;
    QByteArray statement;
};

const Section trend{82, R"(
    select s as c, s / month_length(day) as d, b as i, b / month_length(day) as j
    from generate_series(1, 12) n
    cross join make_date(:year::integer, n, 1) day
    left join (select left(count_ymd, 6) as ym, sum(of_store) as of_store, sum(of_brand) as of_brand
               from bills_against_brand(:stores, :brand, :year::integer || '0101', :to)
               group by 1) m on ym = to_char(day, 'YYYYMM')
    cross join lateral (select coalesce(of_store, 0) as s, coalesce(of_brand / :open_stores::integer, 0) as b) f
    order by n)"};

// The two lists of the form as tables, with the `cell` of each rank.
QByteArray cellOf(const char* columns, int row)
{
    return columns ? '\'' + QByteArray(columns, 1) + QByteArray::number(row) + '\'' : QByteArray("null");
}

const QByteArray bands = [] {
    QByteArrayList rows;
    for (const DayPart& part : dayParts)
        rows += '(' + cellOf(part.rankColumns, dayPartRanksRow) + ", '" + part.firstHour + "', '" +
                part.lastHour + "')";
    return QByteArray("(values " + rows.join(", ") + ") band (cell, first_hour, last_hour)");
}();

const QByteArray menu = [] {
    QByteArrayList rows;
    for (const MenuClass& one : menuClasses)
        rows += '(' + cellOf(one.rankColumns, classRanksRow) + ", '" + one.code + "', " +
                QByteArray::number(rows.size()) + ')';
    return QByteArray("(values " + rows.join(", ") + ") menu (cell, code, n)");
}();

// Classes without sales leave no row, so each row brings its name.
const QByteArray classes = R"(
    (select n, cell, coalesce(s.net, 0) as s, coalesce(b.net / :open_stores::integer, 0) as b,
            coalesce(s.name, (select max(prod_l1_nm) from pi_1 where store_idx = any(:members) and prod_l1_cd = code), code) as name
     from )" + menu + R"(
     left join (select prod_l1_cd as code, max(prod_l1_nm) as name, sum(net) as net
                from net_class_sales(:stores, :from, :to) group by 1) s using (code)
     left join (select prod_l1_cd as code, sum(brand_amtsum) as net from os_order_sum
                where store_idx = any(:members) and sal_ymd between :from and :to group by 1) b using (code)
     where s.net is not null or b.net is not null) class)";

QByteArray shareOf(const QByteArray& part, const QByteArray& whole)
{
    return "coalesce(case when " + part + " > 0 then to_char(percent_of(" + part + ", " + whole +
           "), 'FM999999999999.00') end, '0.00') || '%'";
}

const QList<Section> ofMonth{
    // Parts of the day, before discounts
    {151, R"(
        select s as d, s / :days::integer as f, b as g, b / :days::integer as i
        from )" +
              bands + R"(
        cross join lateral (select coalesce(sum(gross), 0) from net_bill
                            where store_idx = any(:stores) and count_ymd between :from and :to
                              and paid_hour between first_hour and last_hour) store (s)
        cross join lateral (select coalesce(sum(sal_amt) / :open_stores::integer, 0) from os_master_time
                            where store_idx = any(:members) and sal_ymd between :from and :to
                              and tm between first_hour and last_hour) brand (b)
        order by first_hour)"},
    {154, "select name as b, s as d, s / :days::integer as f, b as g, b / :days::integer as i from " +
              classes + " where cell is not null order by n"},
    // Weekdays; a refund counts on its own day
    {215, R"(
        select coalesce(of_store, 0) as c, coalesce(of_brand / :open_stores::integer, 0) as e
        from generate_series(1, 7) n
        left join (select extract(isodow from written_day(count_ymd)) as n, sum(of_store) as of_store, sum(of_brand) as of_brand
                   from bills_against_brand(:stores, :brand, :from, :to) group by 1) d using (n)
        order by n)"},
    // Hours
    {228, "select coalesce(s, 0) as c, " + shareOf("b", ":brand_net") + R"( as f
        from (select to_char(n, 'FM00') as tm from generate_series(7, 23) n) hours
        left join (select paid_hour as tm, sum(net) as s from net_bill
                   where store_idx = any(:stores) and count_ymd between :from and :to group by 1) store using (tm)
        left join (select tm, sum(sal_amt - code_dc - menu_dc - point_dc) / :open_stores::integer as b from os_master_time
                   where store_idx = any(:members) and sal_ymd between :from and :to group by 1) brand using (tm)
        order by tm)"},
    {251, "select name as b, s as c, " + shareOf("s", ":store_net") + " as e, " + shareOf("b", ":brand_net") +
              " as g from " + classes + " order by n"},
};

// Among the open stores, by name; only for a store that the login may see.
const QByteArray ranks = R"(
    with figure (cell, store_idx, sal_ymd, amt) as (
        select 'D174', store_idx, sal_ymd, sal_amt from os_master_sum where clr_cd is distinct from '04'
        union all
        select cell, store_idx, sal_ymd, sal_amt from os_master_time
        join )" + bands + R"( on tm between first_hour and last_hour
        union all
        select cell, store_idx, sal_ymd, brand_amtsum from os_order_sum
        join )" + menu + R"( on code = prod_l1_cd and cell is not null)
    select cell, place || '위/' || :open_stores::integer as rank
    from (select cell, store_nm, bool_or(store_idx = any(:stores)) as is_seen,
                 row_number() over (partition by cell order by sum(amt) desc, store_nm) as place
          from figure join directory.ecm_store_info using (store_idx)
          where store_idx = any(:members) and store_use = 'Y' and sal_ymd between :from and :to
          group by cell, store_nm) r
    where store_nm = :store_name and is_seen)";

// Throws db::Error when figures are missing. Without its ranks the report is still worth having.
Cells analyse(const FilterBar& filters)
{
    const QDate month = filters.find<MonthFilter>()->from();
    const QString store = filters.find<StoreFilter>()->text();
    const db::Rows members =
        readRows("select store_idx, store_use from directory.ecm_store_info where brand_idx = :brand",
                 {{"brand", filters.codeOf("brand")}});
    QStringList keys;
    for (const db::Row& member : members)
        keys += member.text("store_idx");
    db::Params given{{"members", keys},
                     {"open_stores", members.where("store_use", "Y").size()},
                     {"stores", *filters.value("stores")},
                     {"store_name", store},
                     {"days", month.daysInMonth()}};
    const auto read = [&](const QByteArray& statement) {
        const auto ofFilter = [&](const QByteArray& name) { return filters.value(name); };
        return readRows(statement, collectValues(statement, {valuesOf(given), ofFilter}));
    };

    Cells cells{{"C13", store}, {"B17", month.toString("MM월")}};
    const auto fill = [&](const Section& section) {
        const db::Rows rows = read(section.statement);
        for (int row = 0; row < rows.size(); ++row)
            for (int column = 0; column < rows.columns(); ++column) {
                const QString text = rows.text(row, column);
                const bool isName = rows.name(column) == "b"; // of a class, such as "007"
                const auto number = isName ? std::nullopt : db::Decimal::parse(text);
                cells[rows.name(column).toUpper() + QString::number(section.firstRow + row)] =
                    number ? office::Content(number->rounded(4)) : text;
            }
    };
    fill(trend);
    const QString line = QString::number(trend.firstRow + month.month() - 1);
    for (const auto& [cell, column] : {std::pair("D150", "C"), {"F150", "D"}, {"G150", "I"}, {"I150", "J"}})
        cells.insert(cell, cells.value(column + line));
    given += {{"store_net", std::get<db::Decimal>(cells["D150"])},
              {"brand_net", std::get<db::Decimal>(cells["G150"])}};
    for (const Section& section : ofMonth)
        fill(section);
    try {
        for (const db::Row& row : read(ranks))
            cells[row.text("cell")] = row.text("rank");
    } catch (const db::Error& error) {
        ShowFailure("데이터 조회에 실패하였습니다.", error);
    }
    return cells;
}

// One store's month against the average store of its brand, in a prepared workbook.
class TfmSorrel : public Screen {
  public:
    TfmSorrel()
        : filters_(new FilterBar({filter::brand(), filter::oneStore(), filter::month({.label = "조회년도"})},
                                 this))
    {
        setWindowTitle("운영분석보고서");
        auto* box = new QGroupBox("운영분석보고서");
        auto* steps = new QVBoxLayout(box);
        for (const char* step :
             {"1.브랜드 선택", "2.매장 선택", "3.조회 년도 선택", "4.조회 월 선택", "5.엑셀 출력"})
            steps->addWidget(new QLabel(step));
        steps->addStretch(1);
        auto* rows = new QVBoxLayout(this);
        rows->setContentsMargins({});
        rows->addWidget(filters_);
        rows->addWidget(box, 1);
    }

    void command(Tool tool) override
    {
        if (tool != Tool::Excel || !filters_->check() || !IsServerConnected()) return;
        try {
            const Cells cells = analyse(*filters_);
            const QString path = workbookPath("Excel", filters_->expand("운영분석_보고서_%month%_%store%"));
            OpenWorkbook(office::fillTemplate(analysisTemplate(), path, cells));
        } catch (const db::Error& error) {
            ShowFailure("데이터 조회에 실패하였습니다.", error);
        } catch (const office::Error& error) {
            ShowFailure("엑셀변환 오류.", error);
        }
    }

  protected:
    // Whenever it comes to the front.
    void showEvent(QShowEvent* event) override
    {
        MonthFilter& month = *filters_->find<MonthFilter>();
        if (!event->spontaneous())
            month.setMonth(QDate(month.from().year(), QDate::currentDate().month(), 1));
    }

  private:
    FilterBar* filters_;
};

} // namespace

void ShowSorrelForm()
{
    openScreen("TfmSorrel", [] { return new TfmSorrel; });
}
