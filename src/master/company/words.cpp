#include "master/company/words.h"

#include "common/choices.h"
#include "common/dm.h"
#include "common/switches.h"
#include "platform/ui/message.h"
#include "subjects/filters.h"

#include <QPushButton>

namespace master::company {

grid::Column yesOrNo(const char* field, const QString& caption, const QString& yes, const QString& no)
{
    return grid::Column(field, caption, grid::Centre).named({{"Y", yes}}, no);
}

List::OnRow inColumn(const char* field, const std::function<void(ReportScreen&, const db::Row&)>& act)
{
    return [=](ReportScreen& screen, const db::Row& row, const QByteArray& clicked) {
        if (clicked == field) act(screen, row);
    };
}

MakePane atMost(QSize size, const MakePane& pane)
{
    return [=](grid::Grid& grid) {
        QWidget* made = pane(grid);
        if (size.width() > 0) made->setMaximumWidth(size.width());
        if (size.height() > 0) made->setMaximumHeight(size.height());
        return made;
    };
}

MakeFilter storeUseFilter(const QString& label)
{
    return filter::choice("open", "OptionStoreUse", label, Choices{{"", "전체"}} + openOrClosed, "Y");
}

MakeFilter courseFilter()
{
    return filter::choice("course", {.object = "OptionBaesongCourse",
                                     .label = "배송코스",
                                     .choices =
                                         [](const FilterBar& bar) {
                                             return deliveryCourseChoices("선택하세요", bar.codeOf("member"));
                                         },
                                     .after = "member"});
}

Report storeMarks(const char* name, const QString& title, const QList<MakeFilter>& filters,
                  const QList<List>& lists)
{
    const bool isExported =
        std::ranges::any_of(lists, [](const List& list) { return !list.excel.isEmpty(); });
    return {
        .name = name,
        .title = title,
        .filters = QList{filter::brand(filter::BrandFirst::ByLogin), filter::store()} + filters,
        .lists = lists,
        .tools = Tools(Tool::Refresh).setFlag(Tool::Excel, isExported),
        .fillsAtOnce = true,
        .refusesStores = true,
        .searchedBy = {"*"},
    };
}

QList<MakeFilter> centerAndUseFilters()
{
    return {filter::ownCenter(), storeUseFilter("개 / 폐점"),
            filter::choice("erp_in_use", "OptionERP", "ERP사용", Choices{{"", "전체"}} + inUseOrNot, "Y")};
}

QStringList storesMeant(const ReportScreen& screen, int list, const QString& nothing)
{
    QStringList stores;
    for (const db::Row& row : screen.rowsWanted(ReportScreen::Ticked, list, nothing))
        stores += row.text("store_idx");
    return stores;
}

bool isInFirstList(ReportScreen& screen, const db::Row&)
{
    return screen.activeList() == 0 || refuse("이 목록은 수정 화면에서 변경해주십시오.");
}

Check chosen(const char* column, const QString& message)
{
    const auto isChosen = [column](const Form& form) {
        const Choices& choices = form.choices(column);
        const QString code = form.value(column);
        return !code.isEmpty() && std::ranges::find(choices, code, &Choice::code) != choices.end();
    };
    return {column, isChosen, message};
}

QString putRow(const Form& form)
{
    form.rows().put(form.code(), form.values());
    return form.code();
}

bool confirmsDelivery()
{
    return IsServerConnected() && agrees("매장에 적용하시겠습니까?");
}

} // namespace master::company
