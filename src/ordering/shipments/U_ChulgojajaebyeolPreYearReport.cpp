#include "ordering/shipments/words.h"

#include "common/choices.h"
#include "common/login.h"
#include "platform/ui/message.h"

#include <QCheckBox>
#include <QLocale>

using namespace ordering::shipments;

namespace {

// The seven days up to a day, or its week from Sunday to Saturday. The captions of day k are %weekday_k%,
// %last_k% and %curr_k%.
class WeekFilter : public DayFilter {
  public:
    explicit WeekFilter(FilterBar& bar)
        : DayFilter(bar, "OptionStartDate", "날짜", false), whole_(new QCheckBox("주단위"))
    {
        place(whole_, "OptionStartDateCheck", 0);
        whole_->setChecked(true);
    }
    std::optional<db::Value> value(const QByteArray& parameter) const override
    {
        if (parameter == "from") return first();
        if (parameter == "to") return first().addDays(6);
        return {};
    }
    QHash<QByteArray, QString> words() const override
    {
        QHash<QByteArray, QString> words{{name(), text()}};
        for (int k = 1; k <= 7; ++k) {
            const QDate date = first().addDays(k - 1);
            const QByteArray number = QByteArray::number(k);
            words["weekday_" + number] =
                QLocale(QLocale::Korean).dayName(date.dayOfWeek(), QLocale::ShortFormat);
            words["last_" + number] = date.addDays(-7).toString(Qt::ISODate);
            words["curr_" + number] = date.toString(Qt::ISODate);
        }
        return words;
    }
    void reset() override
    {
        DayFilter::reset();
        whole_->setChecked(true);
    }

  private:
    QDate first() const { return day().addDays(whole_->isChecked() ? -(day().dayOfWeek() % 7) : -6); }
    QCheckBox* whole_;
};

struct Comparison {
    const char* name;
    QString title;
    MakeFilter period;
    const char* span; // of a period
    int units;        // its months or days, by which averages are divided
    QString unit;     // over the pair of columns; '#' is its number
    QString last, current;
    QString lastUnit = last, currentUnit = current;
    QString word; // for the workbook
};

Columns columnsOf(const Comparison& compared)
{
    Columns columns{Column("JAJE_L1_NM", "대분류", Centre.wide(76)).oncePerGroup("JAJE_L1_CD"),
                    Column("JAJE_L2_NM", "중분류", Centre.wide(76)).oncePerGroup(),
                    {"JAJE_NAME", "품명"},
                    {"STANDARD_TYPE", "규격", Centre.wide(76)}};
    for (int k = 1; k <= compared.units; ++k)
        for (const auto& [field, period] :
             {std::pair("LAST", compared.lastUnit), {"CURR", compared.currentUnit}})
            columns += Column(field + QByteArray::number(k),
                              QString(compared.unit + '|' + period).replace('#', QString::number(k)),
                              Money.wide(58), Sum);
    return columns + Columns{{"LAST_TOTAL", "합 계|" + compared.last, Money, Sum},
                             {"CURR_TOTAL", "합 계|" + compared.current, Money, Sum},
                             {"LAST_AVG", "평 균|" + compared.last, Price, Sum},
                             {"CURR_AVG", "평 균|" + compared.current, Price, Sum}};
}

// Each material in a period beside the period before.
Report comparison(const Comparison& compared)
{
    static const QByteArray statement = R"(
        select l.*, round(last_total / :units, 6) as last_avg, round(curr_total / :units, 6) as curr_avg,
               m.jaje_l1_cd, m.jaje_l1_nm, m.jaje_l2_cd, m.jaje_l2_nm, m.jaje_name, m.standard_type
        from (select jaje_code, sum(last) as last_total, sum(curr) as curr_total, )" +
                                        forEachPeriod(31, R"(
                     coalesce(sum(last) filter (where unit = %1), 0) as last%1,
                     coalesce(sum(curr) filter (where unit = %1), 0) as curr%1)") +
                                        R"(
              from (select jaje_code,
                           case :span::text when '1 year' then extract(month from chulgo_date)
                                            when '1 month' then extract(day from chulgo_date)
                                            else (chulgo_date - :from::date + 7) % 7 + 1 end as unit,
                           coalesce(sum(figure) filter (where chulgo_date < :from::date), 0) as last,
                           coalesce(sum(figure) filter (where chulgo_date >= :from::date), 0) as curr
                    from shipments(:franchise, (:from::date - :span::text::interval)::date, :to, :brand, :named_stores,
                                   :center, :class_1, :class_2, taxes => :taxes),
                         lateral (select case :basis when 'C' then jaje_qty else total_sum end) f (figure)
                    group by 1, 2) units
              group by jaje_code) l
        join classed_materials(:franchise, :brand) m using (jaje_code)
        where m.is_classed
        order by m.jaje_l1_nm, m.jaje_l1_cd, m.jaje_l2_nm, m.jaje_l2_cd, m.jaje_name, jaje_code)";

    const MakeFilter brand = filter::emptying(
        filter::choice("brand", "OptionBrand", "브랜드",
                       IsHeadOfficeLogin() ? brandChoices() : brandChoices("선택하세요", true)));
    return {
        .name = compared.name,
        .title = compared.title,
        .filters = {brand, shippingStore(), shippingCenter(),
                    filter::materialClasses({.levels = 2, .first = "선택하세요", .inUseOnly = true}),
                    taxedOrNot("전체"),
                    filter::choice("basis", "OptionSort", "조회기준", {{"C", "수량"}, {"M", "금액"}}),
                    compared.period},
        .lists = {{
            .name = "AdvStringGrid8",
            .columns = columnsOf(compared),
            .statement = statement,
            .breaks = {{"JAJE_L1_CD"}, {"JAJE_L2_CD", ""}},
            .frozen = 4,
            .excel = "자재별월보(" + compared.word + ")",
            .sheet = compared.word,
            .excelWhenEmpty = true,
        }},
        .actions = {resetFilters()},
        .check =
            [](ReportScreen& screen) {
                const bool isChosen = !screen.valueOf("brand").isEmpty();
                if (!isChosen) ShowMsg("브랜드를 선택해주십시오.");
                return isChosen;
            },
        .given = {{"span", compared.span}, {"units", compared.units}},
    };
}

} // namespace

void ShowChulgojajaebyeolPreYearReportForm()
{
    showReport(comparison({.name = "TfmChulgojajaebyeolPreYearReport",
                           .title = "전년대비 판매현황분석",
                           .period = shippingYear(),
                           .span = "1 year",
                           .units = 12,
                           .unit = "#월",
                           .last = "전년도",
                           .current = "당해년도",
                           .word = "%year%"}));
}

void ShowChulgojajaebyeolPreMonthReportForm()
{
    showReport(comparison({.name = "TfmChulgojajaebyeolPreMonthReport",
                           .title = "전월대비 판매현황분석",
                           .period = shippingYear("OptionStartDateMonth"),
                           .span = "1 month",
                           .units = 31,
                           .unit = "#일",
                           .last = "전월",
                           .current = "금월",
                           .word = "%year%"}));
}

void ShowChulgojajaebyeolPreWeekReportForm()
{
    showReport(comparison({.name = "TfmChulgojajaebyeolPreWeekReport",
                           .title = "전주대비 판매현황분석",
                           .period = [](FilterBar& bar) { return new WeekFilter(bar); },
                           .span = "7 days",
                           .units = 7,
                           .unit = "%weekday_#%",
                           .last = "전주일",
                           .current = "금주일",
                           .lastUnit = "%last_#%",
                           .currentUnit = "%curr_#%",
                           .word = "%day%"}));
}
