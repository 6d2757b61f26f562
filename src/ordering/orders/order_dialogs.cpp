#include "ordering/orders/order_dialogs.h"

#include "common/franchise_group.h"
#include "common/login.h"
#include "common/lookups.h"
#include "common/switches.h"
#include "platform/ui/button.h"
#include "screen/form.h"
#include "screen/live_grid.h"
#include "screen/month_calendar.h"
#include "screen/picker.h"

#include <QApplication>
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
            from ecm_baesongcourse c
            cross join lateral (
                select c.baesongcourse_time, '{일요일,월요일,화요일,수요일,목요일,금요일,토요일}'::text[]) w (t, day)
            where c.franchise_idx = :owner and c.center_code = :center
               or :center is null
                  and (c.franchise_idx, c.baesongcourse_code) in (
                      select coalesce(:owner, b.franchise_idx), e.erp_baesongcourse_idx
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
    const bool isOwn = IsClientB() || IsGroupMasterLogin();
    pickRow(courses, {},
            {{"store", store},
             {"center", IsClientB() ? center : QString()},
             {"owner", isOwn ? GetFranchiseIdx() : QString()}});
}

void ShowMaterialHistory(const QString& franchise, const QString& voucher, const QString& material)
{
    QDialog dialog(QApplication::activeWindow());
    dialog.setObjectName("TfmJajeHistory");
    dialog.setWindowTitle("자재 히스토리");
    auto* rows = new QVBoxLayout(&dialog);
    auto* form = new Form({Field("name", "EditJajeName", "자재명").readOnly(),
                           Field("stock", "EditJego", "현재고", Field::Number).upTo(12).readOnly().beside()});
    form->setValue("name", LookupFieldValue("select jaje_name from ecm_jaje_master where franchise_idx = "
                                            ":franchise and jaje_code = :material",
                                            {{"franchise", franchise}, {"material", material}}));
    form->setValue("stock", GetMaterialLastQty(voucher, material).toString(0));
    rows->addWidget(form);
    auto* grid = new LiveGrid;
    grid->setObjectName("bsSkinDBGrid1");
    grid->setColumns({{"chulgo_date", "출고일자", grid::Day},
                      Column("balju_idx", "전표번호").width(124),
                      Column("jaje_qty", "출고수량", grid::Money).width(90)});
    grid->load(R"(
        select o.chulgo_date, o.balju_idx, l.jaje_qty
        from erp_store_balju_list l
        join erp_store_balju o on o.balju_idx = l.balju_idx and o.jeonpyo_state in ('B', 'C')
        join directory.ecm_store_info s on s.store_idx = o.store_idx
        join directory.ecm_brand b on b.brand_idx = s.brand_idx and b.franchise_idx = :franchise
        where l.jaje_code = :material
        order by o.balju_idx desc)",
               {{"franchise", franchise}, {"material", material}});
    grid->table().horizontalHeader()->setStretchLastSection(true);
    rows->addWidget(grid, 1);
    rows->addWidget(ui::makeButton("BtnClose", "닫기", [&] { dialog.accept(); }), 0, Qt::AlignRight);
    grid->setFocus();
    dialog.resize(380, 460);
    dialog.exec();
}
