// The week's plan of those who clock in at a fingerprint reader, and the days as they were closed.
#include "pos/tills/screens.h"
#include "pos/tills/words.h"

#include "common/dm.h"
#include "platform/ui/message.h"
#include "platform/ui/typing.h"

namespace pos::tills {

using grid::Column;

namespace {

enum { Week, Days, Month };
constexpr grid::Format hours = grid::Centre.wide(50);

// Always seven days; captions name them as %weekday_1% and %date_1%.
class WeekFilter : public PeriodFilter {
  public:
    explicit WeekFilter(FilterBar& bar) : PeriodFilter(bar, {.firstDay = -6}) { emptiesList = true; }
    void moved(End) override { setPeriod(from(), from().addDays(6)); }
    QHash<QByteArray, QString> words() const override
    {
        QHash<QByteArray, QString> words = PeriodFilter::words();
        for (int i = 1; i <= 7; ++i) {
            const QDate day = from().addDays(i - 1);
            words["weekday_" + QByteArray::number(i)] = QString("일월화수목금토").at(day.dayOfWeek() % 7);
            words["date_" + QByteArray::number(i)] = day.toString("MM-dd");
        }
        return words;
    }
};

// As in other time boxes; but a day may end at 24:00.
std::optional<QString> timeOf(const db::Row&, const QString& typed)
{
    if (typed.isEmpty() || typed == "24:00") return typed;
    if (typed == "2400") return "24:00";
    const QTime time = ui::typedTime(typed);
    if (time.isValid()) return time.toString("HH:mm");
    ShowMsg("시간을 올바르게 입력하세요.");
    return {};
}

List week()
{
    List list{.name = "GridWeek",
              .title = "스케줄 근태관리",
              .columns = {{"birthday", "사원정보|생일", grid::Centre.wide(64)},
                          {"name", "사원정보|사원명", grid::Centre.wide(80)}},
              .statement = R"(
                  select distinct t.*, p.name, left(juminno, 6) as birthday
                  from t_secom_person p join erp_secom_temp t using (juminno, sabun)
                  where t.group_idx = :work and t.first_day = :from and p.sabun = any(:stores)
                    and p.name not in ('미등록 사용자', '미등록사원')
                  order by p.name)",
              .key = {"juminno", "sabun"}};
    for (int day = 1; day <= 7; ++day)
        for (const auto& [end, caption] : {std::pair("start", "출근"), {"end", "퇴근"}}) {
            const QByteArray field = "day" + QByteArray::number(day) + '_' + end,
                             number = QByteArray::number(day);
            list.columns += Column(field, "%weekday_" + number + "%|%date_" + number + "%|" + caption, hours);
            list.edits += {.field = field,
                           .write = "update erp_secom_temp set :column = :value, db_change = 'Y' where "
                                    "group_idx = :work and juminno = :juminno and sabun = :sabun",
                           .given = {{"column", db::Name(field.constData())}},
                           .resolve = timeOf};
        }
    return list;
}

List days()
{
    return {.name = "GridDays",
            .title = "일마감 근태관리",
            .filled = List::ByDoubleClick,
            .columns = {{"work_date", "일자", grid::Day},
                        Column("store_nm", "매장명").width(80),
                        {"birthday", "생일", hours},
                        {"name", "사원명", hours},
                        {"time_cash", "시급", grid::Money.wide(56)},
                        {"mark", "형태", hours},
                        {"time_s_mg", "스케쥴|출근", hours},
                        {"time_e_mg", "스케쥴|퇴근", hours},
                        {"secom_s", "지문데이터(세콤)|출근", hours.wide(58)},
                        {"secom_e", "지문데이터(세콤)|퇴근", hours.wide(58)},
                        {"day_s", "일마감입력|출근", hours},
                        {"day_e", "일마감입력|퇴근", hours},
                        {"break_time", "휴식시간", hours},
                        {"time_tot", "근무시간", hours},
                        {"time_yg", "야근시간", hours},
                        {"time_car", "교통비", grid::Money.wide(56)}},
            .statement = R"(
                select secom_idx, work_date, store_nm, left(juminno, 6) as birthday, name, time_cash, time_s_mg, time_e_mg,
                       secom_s, secom_e, day_s, day_e, coalesce(break_time, '00:00') as break_time, time_tot, time_yg, time_car,
                       case when day_s is null and day_e is null then null when time_s_mg < day_s then '지각'
                            when day_s = '00:00' and day_e = '00:00' then '결근' else '정근' end as mark
                from erp_secom
                where juminno = :juminno and store_idx in (select store_idx from store_scope(:user))
                  and work_date - :first_day::date between 0 and 6
                order by work_date)",
            .key = {"secom_idx"},
            .edits = {{.field = "break_time",
                       .write = "update erp_secom set break_time = :value where secom_idx = :secom_idx",
                       .resolve = timeOf}},
            .band = 1,
            .excel = "일마감 근태관리(%period%)",
            .sheet = "%period%"};
}

List month()
{
    return {.name = "GridMonth",
            .title = "사원별 근태조회",
            .filled = List::ByDoubleClick,
            .of = "GridWeek",
            .columns = {{"work_date", "일자", grid::Day},
                        {"day_s", "출근", grid::Centre},
                        {"day_e", "퇴근", grid::Centre},
                        {"time_tot", "근무시간", grid::Centre},
                        {"time_yg", "야근시간", grid::Centre},
                        {"time_car", "교통비", grid::Money}},
            .statement = R"(
                select work_date, day_s, day_e, time_tot, time_yg, time_car from erp_secom
                where juminno = :juminno and store_idx in (select store_idx from store_scope(:user))
                  and to_char(work_date, 'YYYYMM') = to_char(:first_day::date, 'YYYYMM')
                order by work_date)",
            .band = 2,
            .excel = "사원별 근태조회(%period%)",
            .sheet = "%period%"};
}

void savePlan(ReportScreen& screen)
{
    const QString work = screen.work().key();
    if (!inTransaction("저장에 실패하였습니다.", [&] {
            screen.grid().requireShown();
            tenant().exec("call sp_secom_temp_insert(:work)", {{"work", work}});
        }))
        return;
    screen.countAsRead();
    screen.refresh(Days);
    screen.refresh(Month);
}

const Report& secom()
{
    static const Report report{
        .name = "TfmSecom",
        .title = "SECOM",
        .filters = {filter::brand(), filter::emptying(filter::store({.required = "매장을 선택하세요."})),
                    [](FilterBar& bar) { return new WeekFilter(bar); }},
        .lists = {week(), days(), month()},
        .actions = {{"BtnSave", "저장", savePlan},
                    {"BtnExcelMonth", "사원별 엑셀변환",
                     [](ReportScreen& screen) { screen.exportList(Month); }}},
        .work = Work{.tables = {{"erp_secom_temp", "group_idx"}},
                     .fill = "call sp_secom_insert_temp(:work, to_char(:from::date, 'YYYY-MM-DD'))",
                     .by = {"brand", "stores"},
                     .isMadeForEachSearch = true}};
    return report;
}

} // namespace

void ShowSecomForm()
{
    openScreen("TfmSecom", [] {
        auto* screen = new ReportScreen(secom());
        QObject::connect(static_cast<LiveGrid*>(&screen->grid(Days)), &LiveGrid::written, screen,
                         [screen] { screen->refresh(Month); });
        return screen;
    });
}

} // namespace pos::tills
