#include "ordering/orders/entry/order_dialogs.h"

#include "common/dm.h"
#include "common/lookups.h"
#include "common/ordering/order_dates.h"
#include "common/switches.h"
#include "components/controls/month_calendar.h"
#include "platform/ui/button.h"
#include "platform/ui/desktop.h"
#include "platform/ui/look.h"
#include "platform/ui/message.h"
#include "platform/ui/window_size.h"
#include "screen/dialogs/picker.h"
#include "screen/forms/form.h"
#include "screen/live_grid.h"
#include "screen/values.h"
#include "subjects/filters.h"

#include <QHeaderView>
#include <QVBoxLayout>

using grid::Column;

void ShowDeliveryCourseInfo(const QString& store, const QString& center)
{
    static const Picker courses{
        .name = "TfmBaesongCourseInfo",
        .title = "배송코스 정보",
        .columns = {Column("baesongcourse_code", "배송코스 CODE", grid::Centre),
                    Column("baesongcourse_name", "배송코스명"), Column("delivered", "배송일", grid::Centre),
                    Column("ordered", "주문시간").width(240)},
        // The window is "ddhhddhh", from a weekday and hour to another.
        .statement = R"(
            select c.baesongcourse_code, c.baesongcourse_name, c.baesongcourse_day, day[c.baesongcourse_day::integer] as delivered,
                   format('%s %s 시 ~ %s %s 시', day[substr(t, 1, 2)::integer], substr(t, 3, 2),
                          day[substr(t, 5, 2)::integer], substr(t, 7, 2)) as ordered
            from ecm_baesongcourse_all c
            cross join lateral (
                select c.baesongcourse_time, '{일요일,월요일,화요일,수요일,목요일,금요일,토요일}'::text[]) w (t, day)
            where c.franchise_idx = :franchise and c.center_code = :center
               or :center is null
                  and (c.franchise_idx, c.baesongcourse_code) in (
                      select b.franchise_idx, e.erp_baesongcourse_idx
                      from directory.edm_store_erp e
                      join directory.ecm_store_info s on s.store_idx = e.erp_store_idx
                      join directory.ecm_brand b on b.brand_idx = s.brand_idx
                      where e.erp_store_idx = :store)
            order by c.baesongcourse_code, c.baesongcourse_day)",
        .key = {"baesongcourse_code", "baesongcourse_day"},
        .search = {},
        .accept = {},
        .cancel = {"bsSkinButton1", "확인"},
        .beside = [] { return new MonthCalendar({.homeObject = "bsSkinButton2"}); },
    };
    pickRow(courses, {}, {{"store", store}, {"center", centerOfCourses(center)}});
}

void ShowMaterialHistory(const QString& franchise, const QString& material)
{
    QDialog dialog(ui::windowInUse());
    dialog.setObjectName("TfmJajeHistory");
    dialog.setWindowTitle("자재 히스토리");
    auto* rows = new QVBoxLayout(&dialog);
    auto* form = new Form({Field("name", "EditJajeName", "자재명").readOnly(),
                           Field("stock", "EditJego", "현재고", Field::Number).upTo(12).readOnly().beside()});
    form->setValue("name", LookupFieldValue("select jaje_name from ecm_jaje_master where franchise_idx = "
                                            ":franchise and jaje_code = :material",
                                            {{"franchise", franchise}, {"material", material}}));
    form->setValue("stock", GetMaterialLastQty(franchise, material).toString(0));
    rows->addWidget(form);
    auto* grid = new LiveGrid;
    grid->setObjectName("bsSkinDBGrid1");
    grid->setColumns({{"chulgo_date", "출고일자", grid::Day},
                      Column("balju_idx", "전표번호").width(124),
                      Column("jaje_qty", "출고수량", grid::Money).width(90)});
    constexpr auto shipments = R"(
        select o.chulgo_date, o.balju_idx, l.jaje_qty
        from erp_store_balju_list l
        join erp_store_balju o on o.balju_idx = l.balju_idx and o.jeonpyo_state in ('B', 'C')
        where l.jaje_code = :material and (o.center_code = :own_center or :own_center is null)
          and o.store_idx = any(array(select store_idx from store_scope(:user, for_vouchers => true)
                                      join directory.ecm_brand using (brand_idx) where franchise_idx = :franchise))
        order by o.balju_idx desc)";
    const db::Params asked{{"franchise", franchise}, {"material", material}};
    grid->load(shipments, collectValues(shipments, {valuesOf(asked)}));
    grid->table().horizontalHeader()->setStretchLastSection(true);
    rows->addWidget(grid, 1);
    rows->addWidget(ui::makeButton("BtnClose", "닫기", [&] { dialog.accept(); }), 0, Qt::AlignRight);
    grid->setFocus();
    ui::sizeWindow(dialog, {380, 460});
    dialog.exec();
}

std::optional<QString> ShowBanpumReason(const QString& current)
{
    static const Picker reasons{
        .name = "TfmBanpumReason",
        .title = "반품사유 선택",
        .filters = {filter::text("search", "EditMinorNM", "검색")},
        .columns = {Column("minor_cd", "코드", grid::Centre).width(60),
                    Column("minor_nm", "사유명").width(166)},
        .statement = R"(
            select minor_cd, minor_nm from erp_store_banpum_reason_link
            where franchise_idx = :franchise and (strpos(upper(minor_nm), upper(:search)) > 0 or :search is null)
            order by minor_nm)",
        .key = {"minor_cd"},
        .grid = "GridStoreBalju",
        .search = {"BtnOpen", "갱신"},
        .cancel = {"BtnCancel", "취소"},
    };
    const auto row = pickRow(reasons, {}, {}, current);
    return row ? std::optional(row->text("minor_cd")) : std::nullopt;
}

// Closed days are red, those before the earliest grey.
static QMap<QDate, MonthCalendar::Mark> shipDayMarks(QDate first, QDate earliest)
{
    QMap<QDate, MonthCalendar::Mark> marks;
    for (const db::Row& row : readRowsToShow(R"(
             select day, is_open, coalesce(c.bigo, case when is_open then null when c.balju_able = 0 then '지정발주불가'
                                                        else '공휴일' end) as note
             from (select :first::date + generate_series(0, 30) as day) d
             left join erp_event_calendar c on c.franchise_idx = :franchise and c.date_value = to_char(day, 'YYYY-MM-DD')
             cross join lateral (select coalesce(c.balju_able <> 0, extract(isodow from day) < 6)) o (is_open))",
                                             {{"first", first}})) {
        const QDate day = row.date("day");
        marks[day] = {!row.flag("is_open") ? ui::colour::warning
                      : day < earliest     ? QColor(Qt::gray)
                                           : QColor(),
                      row.text("note")};
    }
    return marks;
}

std::optional<QDate> ShowFranchiseCalendar(QWidget* above, QDate day, const QString& store,
                                           const QString& kind)
{
    const auto earliest = [&] {
        return store.isEmpty() || kind.isEmpty()
                   ? GetServerDate().date()
                   : QDate::fromString(GetOrderOutgoingDate(store, kind), Qt::ISODate);
    };
    auto* calendar = new MonthCalendar({.day = day.isValid() ? day : QDate::currentDate(),
                                        .homeCaption = "초기",
                                        .marks = std::bind(shipDayMarks, std::placeholders::_1, earliest())});
    QDialog dialog(above);
    dialog.setObjectName("TfmFranchiseCalendar");
    dialog.setWindowTitle("달력");
    auto* note = new Form({Field("note", "MsgBox", "내용").readOnly()});
    const auto showNote = [=] { note->setValue("note", calendar->mark().note); };
    const auto choose = [&] {
        const QDate first = earliest();
        if (!first.isValid())
            ShowMsg("출고일을 확인할 수 없습니다.");
        else if (calendar->day() < first)
            ShowMsg(first.toString(Qt::ISODate) + "부터 선택이 가능합니다.");
        else if (calendar->mark().colour == ui::colour::warning)
            ShowMsg("출고일이 아닙니다.");
        else
            dialog.accept();
    };
    QObject::connect(calendar, &MonthCalendar::dayChanged, note, showNote);
    QObject::connect(calendar, &MonthCalendar::activated, note, choose);
    showNote();

    auto* rows = new QVBoxLayout(&dialog);
    rows->addWidget(calendar, 1);
    rows->addWidget(note);
    auto* buttons = new QHBoxLayout;
    rows->addLayout(buttons);
    buttons->addStretch();
    buttons->addWidget(ui::makeButton("BtnOK", "선택", choose));
    buttons->addWidget(ui::makeButton("BtnCancel", "취소", [&] { dialog.reject(); }));
    if (above) dialog.move(above->mapToGlobal(above->rect().bottomLeft()));
    return dialog.exec() == QDialog::Accepted ? std::optional(calendar->day()) : std::nullopt;
}
