#include "ordering/shipments/words.h"

#include <QSpinBox>

using namespace ordering::shipments;

namespace {

class WeekCount : public Filter {
  public:
    explicit WeekCount(FilterBar& bar) : Filter(bar, "weeks", "비교기간"), box_(new QSpinBox)
    {
        box_->setRange(0, 520);
        box_->setValue(12);
        box_->setSuffix("주");
        place(box_, "OptionWeek", 64);
    }
    std::optional<db::Value> value(const QByteArray& parameter) const override
    {
        if (parameter != name()) return {};
        return box_->value();
    }
    QString text() const override { return QString::number(box_->value()); }

  private:
    QSpinBox* box_;
};

grid::Style redBelowAverage(const db::Row& row, const QByteArray& field)
{
    if (!field.startsWith("TOTAL_SUM")) return {};
    const QByteArray rate = "SUM_RATE@" + grid::headOf(field).toUtf8();
    return {.text = !row.isNull(rate) && row.decimal(rate) < 100 ? QColor(Qt::red) : QColor()};
}

// The orders of each week, Monday to Sunday, against the average of the weeks before as it is shown. Stores
// count vouchers, materials lines.
Report weeklyOrders(const char* name, const QString& title, bool ofStores)
{
    return {
        .name = name,
        .title = title,
        .filters = {filter::brand(filter::BrandFirst::All),
                    filter::store({.onEnter = StoreFilter::Pick, .forVouchers = true}),
                    filter::period({.toObject = "OptionEndDate", .firstDay = -13}),
                    [](FilterBar& bar) { return new WeekCount(bar); }},
        .lists = {{
            .name = "AdvStringGrid1",
            .columns = {{"STORE_NM", ofStores ? "구분|매장명" : "구분|자재명"},
                        {"AVERAGE_CNT", "과거 %weeks%주 평균|건수", Price.wide(42)},
                        {"AVERAGE_SUM", "과거 %weeks%주 평균|금액", Price}},
            .across = grid::Across{.by = "DATE_START",
                                   .caption = "%date_start% ~ %date_end%",
                                   .values = {{"TOTAL_CNT", "건수", grid::Count.wide(42)},
                                              {"CNT_RATE", "달성율", Rate.wide(60)},
                                              {"TOTAL_SUM", "금액", Money},
                                              {"SUM_RATE", "달성율", Rate.wide(68)}},
                                   .style = redBelowAverage},
            .heads = R"(
                select monday::date as date_start, monday::date + 6 as date_end
                from generate_series(date_trunc('week', :from::timestamp), :to::timestamp, '7 days') monday)",
            .statement = R"(
                with vouchers as (
                    select balju_idx, store_idx, total_sum,
                           case when chulgo_date >= monday then date_trunc('week', chulgo_date)::date end as week
                    from erp_store_balju, cast(date_trunc('week', :from::date) as date) monday
                    where store_idx = any(:stores) and jeonpyo_state in ('A', 'B', 'C') and :from::date <= :to::date
                      and chulgo_date between monday - 7 * :weeks::integer and date_trunc('week', :to::date)::date + 6),
                weeks (code, name, week, total_cnt, total_sum) as (
                    select store_idx, s.store_nm, week, count(*), sum(total_sum)
                    from vouchers join directory.ecm_store_info s using (store_idx)
                    where :of_stores group by 1, 2, 3
                    union all
                    select m.jaje_code, m.jaje_name, week, count(*), sum(l.total_sum)
                    from vouchers join erp_store_balju_list l using (balju_idx)
                    join ecm_jaje_master m on m.franchise_idx = :franchise and m.jaje_code = l.jaje_code
                    where not :of_stores and (m.jaje_l1_cd = :class_1 or :class_1 is null)
                      and (m.jaje_l2_cd = :class_2 or :class_2 is null) and (m.jaje_l3_cd = :class_3 or :class_3 is null)
                    group by 1, 2, 3),
                averages as (
                    select code, coalesce(sum(total_sum) filter (where week is not null), 0) as searched_sum,
                           coalesce(round(sum(total_cnt) filter (where week is null) / nullif(:weeks::integer, 0), 2), 0) as average_cnt,
                           coalesce(round(sum(total_sum) filter (where week is null) / nullif(:weeks::integer, 0), 2), 0) as average_sum
                    from weeks group by code)
                select code, name as store_nm, average_cnt, average_sum, week as date_start, week + 6 as date_end,
                       total_cnt, coalesce(round(total_cnt * 100 / nullif(average_cnt, 0), 6), 100) as cnt_rate,
                       total_sum, coalesce(round(total_sum * 100 / nullif(average_sum, 0), 6), 100) as sum_rate
                from weeks join averages using (code)
                order by searched_sum desc, name, code)",
            .key = {"CODE"},
            .frozen = 1,
        }},
        .tools = Tool::Refresh,
        .given = {{"of_stores", ofStores}, {"class_1", ""}, {"class_2", ""}, {"class_3", ""}},
        .searchButton = nullptr,
    };
}

} // namespace

void ShowStatWeekStoreForm()
{
    showReport(weeklyOrders("TfmStatWeekStore", "주간 발주 매장 분석", true));
}

void ShowStatWeekJajeForm()
{
    Report report = weeklyOrders("TfmStatWeekJaje", "주간 발주 자재 분석", false);
    report.filters +=
        filter::materialClasses({.objects = {"OptionJajejP1", "OptionJajejP2", "OptionJajejP3"}});
    report.tools |= Tool::Excel;
    List& list = report.lists.first();
    list.excel = "주간발주자재분석(%today%)";
    list.sheet = "%today%";
    list.excelToReport = true;
    showReport(std::move(report));
}
