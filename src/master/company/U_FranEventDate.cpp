#include "common/dm.h"
#include "common/lookups.h"
#include "common/options.h"
#include "master/company/screens.h"
#include "master/company/words.h"
#include "subjects/filters.h"

using namespace master::company;

static constexpr auto ordersOfClosedDay = R"(
    select from store_order_list
    where :balju_able = '0' and franchise_idx = :franchise and chulgo_date = :date_value::date
      and chulgo_date >= sysdate()::date and jeonpyo_state in ('N', 'Y', 'A')
      and coalesce((select balju_able is distinct from 0 from erp_event_calendar -- it was open before
                    where franchise_idx = :franchise and date_value = chulgo_date::text), extract(isodow from chulgo_date) < 6))";
static const QString hasOrders = "이 날짜에 출고할 발주가 있습니다.\r" + ordersKeepTheirDay;

static bool ShowEventDayDialog(QWidget* owner, const QString& day)
{
    FormDialog dialog(
        "TfmFranEventDateReg", "발주 제한 설정",
        {Field("date_value", "EditDate", "날짜", 10).readOnly(),
         Field("balju_able", "EditAble", "상태", {Field::Radio, {{"0", "발주불가"}, {"1", "발주가"}}}),
         Field("bigo", "EditBigo", "설명"), Field("is_stored", "").unseen()},
        {chosen("balju_able", "상태를 선택해주십시오."),
         asking(noRowIn("balju_able", hasOrders, ordersOfClosedDay))},
        owner);
    static constexpr auto storedDay = R"(
        select date_value, coalesce(balju_able, 0) as balju_able, bigo,
               case when balju_able is not null then 'Y' end as is_stored
        from (values (:franchise::text, :date_value::text)) day (franchise_idx, date_value)
        left join erp_event_calendar using (franchise_idx, date_value))";
    dialog.open(storedDay, {{"date_value", day}});
    dialog.save = [&](Form& form) {
        // What the form has left alone, somebody else may have changed.
        const db::Row now = tenant().query(storedDay, form.parameters(storedDay)).first();
        const auto valueOf = [&](const char* column) {
            const bool isLeft = !form.isEmpty("is_stored") && !form.hasChanged(column);
            return isLeft ? now.text(column) : form.value(column);
        };
        return SaveEventCalendarDay(day, valueOf("balju_able") == "1", valueOf("bigo"));
    };
    dialog.setButtons({"저장"});
    return dialog.exec() == QDialog::Accepted;
}

static void ShowEventCalendarSetup(ReportScreen& screen)
{
    const QString option = "BALJU_HOLIDAY_USE";
    FormDialog dialog(
        "TfmFranEventDateSetup", "본사 일정 관리 설정",
        {Field("use_yn", "EditUseYn", "사용여부", {Field::Radio, {{"Y", "사용"}, {"N", "중지"}}})},
        {chosen("use_yn", "사용여부를 확인해주십시오."), asking("저장하시겠습니까?")}, &screen);
    dialog.open(R"(
        select case when bool_or(use_yn = 'Y') then 'Y' else 'N' end as use_yn from erp_config_setup
        where store_idx = :franchise and fran_or_store_or_brand = '1' and option_name = :option)",
                {{"option", option}});
    dialog.save = [&](Form& form) {
        const auto owner = OptionOwner::Franchise;
        if (UpdateConfigOption(owner, option, ReadConfigOption(owner, option), form.value("use_yn") == "Y"))
            return true;
        throw Refusal("저장에 실패하였습니다.");
    };
    dialog.setButtons({"저장"});
    dialog.exec();
}

static void editDay(ReportScreen& screen)
{
    const auto day = screen.rowWanted();
    if (day && ShowEventDayDialog(&screen, day->text("date_value"))) screen.refresh();
}

static void ToggleEventCalendarDay(ReportScreen& screen, const db::Row& day)
{
    const QString date = day.text("date_value");
    const bool mayOrder = day.integer("balju_able_code") == 0;
    const db::Params closed{{"balju_able", mayOrder ? "1" : "0"}, {"date_value", date}};
    if (!readRows(ordersOfClosedDay, closed).isEmpty() && !agrees(hasOrders)) return;
    const QString note = LookupFieldValue(
        "select bigo from erp_event_calendar where franchise_idx = :franchise and date_value = :day",
        {{"day", date}});
    if (SaveEventCalendarDay(date, mayOrder, mayOrder ? QString() : note)) screen.refresh();
}

static const Report franEventDate{
    .name = "TfmFranEventDate",
    .title = "본사 일정 관리",
    .filters = {filter::day(false, {"OptionDate", "검색기간"})},
    .lists = {{
        .name = "DBAdvGrid1",
        .columns =
            {{"DATE_VALUE", "날짜", grid::Day},
             {"DAY_NAME", "요일", grid::Centre.wide(50)},
             grid::Column("BALJU_ABLE_CODE", "발주 제한", grid::Centre).named({{"0", "발주불가"}}).marked(),
             {"BIGO_TXT", "설명", grid::Text.wide(300)}},
        // Without a row, stores order from Monday to Friday.
        .statement = R"(
            select d.date_value, substr('월화수목금토일', weekday, 1) as day_name,
                   (case when c.date_value is null then weekday < 6 else c.balju_able is distinct from 0 end)::integer
                       as balju_able_code,
                   case when c.date_value is null then case when weekday >= 6 then '공휴일' end
                        else coalesce(c.bigo, case when c.balju_able is distinct from 1 then '지정발주불가' end)
                   end as bigo_txt
            from date_trunc('month', :day::date::timestamp) first_day
            cross join generate_series(first_day, first_day + interval '1 month - 1 day', '1 day') day
            cross join lateral (values (to_char(day, 'YYYY-MM-DD'), extract(isodow from day)::integer)) d (date_value, weekday)
            left join erp_event_calendar c on c.franchise_idx = :franchise and c.date_value = d.date_value
            order by d.date_value)",
        .key = {"DATE_VALUE"},
        .onDoubleClick = inColumn("BALJU_ABLE_CODE", ToggleEventCalendarDay),
        // The select counts as a row: a day that was never set is no failure.
        .remove = Removal{.statement = R"(
            with day as (delete from erp_event_calendar where franchise_idx = :franchise and date_value = :date_value)
            select)",
                          .failed = "삭제 작업이 실패하였습니다."},
    }},
    .actions = {{"BtnSetup", "설정", ShowEventCalendarSetup}},
    .tools = Tools(Tool::Refresh) | Tool::Save | Tool::Delete,
    .commands = {{Tool::Save, editDay}},
    .fillsAtOnce = true,
};

void ShowFranEventDateForm()
{
    showReport(franEventDate);
}
