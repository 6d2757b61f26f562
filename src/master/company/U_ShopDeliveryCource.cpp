#include "common/choices.h"
#include "common/dm.h"
#include "common/login.h"
#include "common/switches.h"
#include "master/company/screens.h"
#include "master/company/words.h"
#include "platform/ui/look.h"
#include "platform/ui/message.h"
#include "screen/reports/row_editor.h"
#include "subjects/filters.h"
#include "subjects/order_windows.h"
#include "subjects/partner_pickers.h"

#include <bitset>
#include <QRegularExpression>

using namespace master::company;

// A course is a row for each weekday on which it delivers, with the window in which that delivery is ordered.

static const Choices weekdays{{"01", "일요일"}, {"02", "월요일"}, {"03", "화요일"}, {"04", "수요일"},
                              {"05", "목요일"}, {"06", "금요일"}, {"07", "토요일"}};
// In the order in which they are stored, two digits each.
static const QByteArrayList windowParts{"start_day", "start_hour", "end_day", "end_hour"};

static QByteArray fieldOf(const QByteArray& part, const Choice& day)
{
    return part + '_' + day.code.toLatin1();
}

static Choices deliveryDays(const Form& form)
{
    Choices days = weekdays;
    days.removeIf([&](const Choice& day) { return form.value(fieldOf("delivers", day)) != "Y"; });
    return days;
}

static QList<Field> courseFields()
{
    Choices hours;
    for (int hour = 0; hour < 24; ++hour)
        hours += Choice{QString::asprintf("%02d", hour), QString::asprintf("%02d 시", hour)};
    QList<Field> fields{Field("baesongcourse_code", "배송코스 CODE", 3).readOnly(),
                        Field("baesongcourse_name", "배송코스명", 120), Field("windows", "").unseen()};
    for (const Choice& day : weekdays) {
        Field first(fieldOf("start_day", day), "주문시간 :", weekdays);
        if (day == weekdays.first())
            first.group("배송일  (주문 접수 시작일과 접수 마감일  /  배송일 사용여부 체크)");
        fields += {first, Field(fieldOf("start_hour", day), "", hours).unit("~").beside(),
                   Field(fieldOf("end_day", day), "", weekdays).beside(),
                   Field(fieldOf("end_hour", day), "", hours).beside(),
                   Field(fieldOf("delivers", day), "", Field::Tick).unit(day.text).beside()};
    }
    return fields;
}

// `windows` holds "<weekday><window>" for each row of the course.
static void showWindows(Form& form)
{
    for (const Choice& day : weekdays) {
        const QString window =
            form.ticked("windows").filter(QRegularExpression('^' + day.code)).value(0).mid(2);
        form.setValue(fieldOf("delivers", day), window.isEmpty() ? "N" : "Y");
        for (int i = 0; i < windowParts.size(); ++i)
            form.setValue(fieldOf(windowParts[i], day),
                          (window.isEmpty() ? "01000100" : window).mid(2 * i, 2));
    }
}

static bool hasNewWindows(const Form& form)
{
    return form.isNew() || std::ranges::any_of(weekdays, [&](const Choice& day) {
               return form.hasChanged(fieldOf("delivers", day)) ||
                      std::ranges::any_of(windowParts, [&](const QByteArray& part) {
                          return form.hasChanged(fieldOf(part, day));
                      });
           });
}

// No hour of the week may belong to two windows. Tells of every line that is wrong.
static bool areWindowsApart(const Form& form)
{
    constexpr int week = 7 * 24;
    std::bitset<week> taken;
    bool isGood = true;
    for (const Choice& day : deliveryDays(form)) {
        const auto hourOf = [&](const QByteArray& end) {
            const int weekday = form.value(fieldOf(end + "_day", day)).toInt();
            return std::clamp((weekday - 1) * 24 + form.value(fieldOf(end + "_hour", day)).toInt(), 0,
                              week - 1);
        };
        const auto take = [&](int from, int to, int number) {
            for (; from < to && !taken[from]; ++from)
                taken[from] = true;
            if (from == to) return;
            ShowMsg(day.text + QString(" 중첩된 시간이 존재합니다%1.").arg(number));
            isGood = false;
        };
        const int start = hourOf("start"), end = hourOf("end");
        if (start == end) {
            ShowMsg(day.text + " 설정시간이 동일합니다. 확인해주십시오.");
            return false;
        }
        start < end ? take(start, end, 1) : take(start, week, 2);
        if (start > end && isGood) take(0, end, 3);
    }
    return isGood;
}

// Days that stay keep their rows: the members of a group get only what has changed. They would lose their
// name for the course with its last day, so days are dropped last.
static QString writeCourse(const Form& form)
{
    static constexpr auto keep = R"(
        update ecm_baesongcourse
        set baesongcourse_name = :baesongcourse_name, baesongcourse_use_yn = 'Y',
            upd_dt = sysdate_text(),
            baesongcourse_time = coalesce((select substr(day, 3) from unnest(:days::text[]) day
                                           where day ^@ baesongcourse_day), baesongcourse_time)
        where franchise_idx = :franchise and baesongcourse_code = :baesongcourse_code
          and (center_code is not distinct from :center_code or not :by_center))";
    static constexpr auto add = R"(
        insert into ecm_baesongcourse (franchise_idx, baesongcourse_code, baesongcourse_name, center_code, upd_dt,
                                       baesongcourse_day, baesongcourse_time)
        select :franchise, :baesongcourse_code, :baesongcourse_name, :center_code,
               sysdate_text(), left(day, 2), substr(day, 3)
        from unnest(:days::text[]) day
        where not exists (select from ecm_baesongcourse
                          where franchise_idx = :franchise and baesongcourse_code = :baesongcourse_code
                            and (center_code is not distinct from :center_code or not :by_center)
                            and day ^@ baesongcourse_day))";
    static constexpr auto drop = R"(
        delete from ecm_baesongcourse
        where franchise_idx = :franchise and baesongcourse_code = :baesongcourse_code
          and (center_code is not distinct from :center_code or not :by_center)
          and not exists (select from unnest(:days::text[]) day where day ^@ baesongcourse_day))";
    QStringList days;
    if (!hasNewWindows(form)) { // they stay as they are by now
        changeRow(keep, form.parameters(keep) + db::Params{{"days", days}});
        return form.value("baesongcourse_code");
    }
    for (const Choice& day : deliveryDays(form)) {
        days += day.code;
        for (const QByteArray& part : windowParts)
            days.last() += form.value(fieldOf(part, day));
    }
    for (const char* statement : {keep, add, drop})
        tenant().exec(statement, form.parameters(statement) + db::Params{{"days", days}});
    return form.value("baesongcourse_code");
}

// Every order takes the next delivery day. Where the window runs on behind that, the first ones leave too
// early.
static Check endsByItsDelivery(const Choice& day)
{
    const auto isOneDelivery = [day](const Form& form) {
        const auto part = [&](const QByteArray& name) { return form.value(fieldOf(name, day)).toInt(); };
        const int first = part("start_day"), from = part("start_hour");
        const int hours = ((part("end_day") - first) * 24 + part("end_hour") - from + 7 * 24) % (7 * 24);
        return form.value(fieldOf("delivers", day)) != "Y" ||
               (from + hours - 1) / 24 <= (day.code.toInt() - first + 7) % 7;
    };
    Check check =
        asking({fieldOf("start_day", day), isOneDelivery,
                QString("%1 배송의 주문시간이 %1을 지나 이어집니다.\r시작일부터 첫 %1까지 접수한 주문은 다음 "
                        "주가 아니라 그 %1에 출고됩니다.\r저장하시겠습니까?")
                    .arg(day.text)});
    check.fields = {fieldOf("delivers", day)};
    for (const QByteArray& part : windowParts)
        check.fields += fieldOf(part, day);
    return check;
}

static Check noOrdersOfDroppedDays()
{
    Check check = asking(noRowIn(
        "baesongcourse_name", "배송일에서 제외한 요일에 출고할 발주가 있습니다.\r" + ordersKeepTheirDay, R"(
        select from ecm_baesongcourse c
        join store_order_list o on o.course = c.baesongcourse_code and to_char(o.chulgo_date, '"0"D') = c.baesongcourse_day
        where c.franchise_idx = :franchise and c.baesongcourse_code = :baesongcourse_code
          and (c.center_code is not distinct from :center_code or not :by_center)
          and (array[:delivers_01, :delivers_02, :delivers_03, :delivers_04, :delivers_05, :delivers_06,
                     :delivers_07])[c.baesongcourse_day::integer] = 'N'
          and o.jeonpyo_state in ('N', 'Y', 'A') and o.chulgo_date >= sysdate()::date
          and (o.center_code = c.center_code or c.center_code is null)
          and (o.franchise_idx = c.franchise_idx
               or is_groups('baesongcourse_code', c.baesongcourse_code)
                  and (c.franchise_idx, o.franchise_idx, o.home) in (table active_member)))"));
    for (const Choice& day : weekdays)
        check.fields += fieldOf("delivers", day);
    return check;
}

static QList<Check> courseChecks()
{
    QList<Check> checks{
        {{}, areWindowsApart, {}},
        required("baesongcourse_name", "배송코스명을 입력하세요."),
        {"delivers_01", [](const Form& form) { return !deliveryDays(form).isEmpty(); },
         "배송일은 최소 하나는 선택되어 있어야 합니다."},
        whenNew(unique("baesongcourse_name", "동일한 배송코스명이 있습니다.", R"(
            select from ecm_baesongcourse
            where franchise_idx = :franchise and baesongcourse_name = :baesongcourse_name
              and (center_code = :center_code or :center_code is null))")),
    };
    for (const Choice& day : weekdays) {
        QByteArrayList times;
        for (const QByteArray& part : windowParts)
            times += fieldOf(part, day);
        checks += {storedWithTick(fieldOf("delivers", day), day.text, times), endsByItsDelivery(day)};
    }
    return checks << noOrdersOfDroppedDays();
}

static const RowEditor course{
    .stored = Stored{.table = "ecm_baesongcourse",
                     .code = "baesongcourse_code",
                     .codes = {.by = CodeRule::Proposed, .last = 100, .ofGroup = true},
                     .write = writeCourse},
    .newButton = "BtnNew",
    .saveButton = "BtnSave",
    .fields = courseFields(),
    .checks = courseChecks(),
    .statement = R"(
        select baesongcourse_code, min(baesongcourse_name) as baesongcourse_name, min(center_code) as center_code,
               string_agg(baesongcourse_day || baesongcourse_time, ',') as windows
        from ecm_baesongcourse
        where franchise_idx = :franchise and baesongcourse_code = :baesongcourse_code
          and (center_code is not distinct from :center_code or not :by_center)
        group by baesongcourse_code)",
    .onShown = showWindows,
    .codeTaken = "동일한 배송코스 CODE가 있습니다.",
    .texts = {"데이터 저장에 성공하였습니다.", "데이터 저장에 실패하였습니다.",
              "데이터 수정에 성공하였습니다."},
};

static List courses()
{
    const auto asLink = [](const db::Row&) { return grid::Style{.text = ui::colour::accent, .bold = true}; };
    return {
        .name = "DBAdvGrid1",
        .title = "* 배송CODE를 클릭하시면 해당 코스정보가 우측에 출력됩니다.",
        .columns =
            {grid::Column("ROWNUM", "순번", grid::Centre.wide(48)).oncePerGroup(),
             grid::Column("BAESONGCOURSE_CODE", "배송CODE", grid::Centre).oncePerGroup().styled(asLink),
             grid::Column("BAESONGCOURSE_NAME", "배송코스명").oncePerGroup(),
             grid::Column("BAESONGCOURSE_DAY", "배송요일", grid::Centre.wide(70)).named(codesOf(weekdays)),
             {"WINDOW_TEXT", "주문시간", grid::Centre.wide(250)}},
        .statement = R"(
            select dense_rank() over (order by baesongcourse_code) as rownum, baesongcourse_code, baesongcourse_name,
                   baesongcourse_day,
                   week_hour_text(left(baesongcourse_time, 4)) || ' ~ ' || week_hour_text(right(baesongcourse_time, 4))
                       as window_text
            from ecm_baesongcourse
            where franchise_idx = :franchise and baesongcourse_use_yn = 'Y' and has_plain_text(baesongcourse_name, :name)
              and (center_code is not distinct from :center_code or not :by_center)
            order by baesongcourse_code, baesongcourse_day)",
        .key = {"BAESONGCOURSE_CODE", "BAESONGCOURSE_DAY"},
        .breaks = {{"BAESONGCOURSE_CODE", {}}},
        .excel = "배송코스 관리",
        .sheet = "배송코스 관리",
        .editor = &course,
    };
}

static List dayFlags()
{
    const auto turn = [](ReportScreen& screen, const db::Row&) {
        screen.write(R"(
            insert into edm_baesongcourse_day (franchise_idx, baesongcourse_code, use_yn)
            values (:franchise, :baesongcourse_code, 1 - coalesce(:use_yn::integer, 0))
            on conflict (franchise_idx, baesongcourse_code) do update set use_yn = excluded.use_yn)",
                     ReportScreen::Current, 1);
    };
    return {
        .name = "DBAdvGrid2",
        .title = "관리자모드",
        .filled = List::ByButton,
        .columns = {{"BAESONGCOURSE_CODE", "배송코드", grid::Centre},
                    {"BAESONGCOURSE_NAME", "배송코스명"},
                    grid::Column("USE_YN", "선택", grid::Centre).named({{"1", "선택"}}).marked()},
        .statement = R"(
            select distinct baesongcourse_code, baesongcourse_name, use_yn
            from ecm_baesongcourse left join edm_baesongcourse_day using (franchise_idx, baesongcourse_code)
            where franchise_idx = :franchise and (center_code = :center_code or :center_code is null)
            order by baesongcourse_code)",
        .key = {"BAESONGCOURSE_CODE"},
        .band = 1,
        .onDoubleClick = inColumn("USE_YN", turn),
        .actions = {searchList("BtnDayFlags", 1, "갱신")},
    };
}

static void keepByCenter(Report& report)
{
    const auto centers = [](const FilterBar&) { return centerChoices(IsCenterLogin() ? "" : "본사"); };
    const auto pick = [](ReportScreen& screen) {
        QString code = screen.filters().codeOf("center_code"), name;
        if (SelectControlCenter(GetFranchiseIdx(), code, name) &&
            screen.filters().find<ChoiceFilter>()->choose(code))
            screen.search();
    };
    report.filters +=
        filter::choice("center_code", {.object = "OptionCenter", .label = "센터", .choices = centers});
    report.actions +=
        Action{"BtnCenterSelect", "검색", pick, {}, {}, [](ReportScreen&) { return !IsCenterLogin(); }};
    report.searchedBy = {"center_code"};
    // What is in the editor may be another centre's.
    report.beforeSearch = [](ReportScreen& screen) { return leaveEditors(screen), true; };
}

void ShowShopDeliveryCourceForm()
{
    Report report{
        .name = "TfmShopDeliveryCource",
        .title = "배송코스 관리",
        .filters = {filter::text("name", "EdName", "배송코스명")},
        .lists = {courses()},
        .given = {{"by_center", IsClientB()}, {"center_code", nullptr}},
        .refusesStores = true,
    };
    if (IsClientB()) keepByCenter(report);
    if (IsMaintenanceMode()) report.lists += dayFlags();
    showReport(std::move(report));
}
