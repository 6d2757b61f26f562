// On which printers each goods is printed.
#include "pos/tills/screens.h"
#include "pos/tills/words.h"

#include "common/choices.h"
#include "common/dm.h"
#include "platform/ui/message.h"
#include "screen/filters/cascade_filter.h"

namespace pos::tills {

namespace {

constexpr auto links = R"(
    select l.link_cd, c.prod_l1_nm, g.prod_nm, p.fieldname, p.label, p.pos_seq,
           case f.flags ->> lower(p.fieldname) when '1' then '선택' end as mark
    from ss_device_link l
    join pi_master g on g.store_idx = l.store_idx and g.prod_cd = l.prodcd
    join pi_1 c on c.store_idx = g.store_idx and c.prod_l1_cd = g.prod_l1_cd
    cross join to_jsonb(l) f (flags)
    join linked_printer p on p.store_idx = l.store_idx
    where l.store_idx = :owner and g.virtual = 'N' and c.virtual = 'N' and has_text(g.prod_nm, :goods)
      and (g.prod_l1_cd = :class_1 or :class_1 is null) and (g.prod_l2_cd = :class_2 or :class_2 is null)
      and (g.prod_l3_cd = :class_3 or :class_3 is null)
    order by c.seq, g.prod_nm, l.link_cd)";

constexpr auto printers =
    "select fieldname, label from linked_printer where store_idx = :owner order by pos_seq";

void setFlags(ReportScreen& screen, const QString& printer, const QStringList& goods, bool isPrinted)
{
    const QString owner = screen.valueOf("owner");
    const auto write = [&] {
        tenant().exec(
            "call set_printer_flags(:owner, :printer, :links, :flag)",
            {{"owner", owner}, {"printer", printer}, {"links", goods}, {"flag", isPrinted ? "1" : "0"}});
    };
    if (writeFor(owner, "수정 작업에 실패하였습니다.", write)) screen.refresh();
}

void toggle(ReportScreen& screen, const db::Row& row, const QByteArray& field)
{
    if (!field.startsWith("mark@")) return;
    setFlags(screen, grid::headOf(field), {row.text("link_cd")}, row.text(field).isEmpty());
    screen.grid().goTo(screen.grid().currentLine(), screen.grid().model().columnOf(field));
}

// Where some are ticked it asks: who means the current goods alone couldn't bring the others' ticks back.
Action forAllListed(const char* name, const QString& caption, bool isPrinted)
{
    return {name, caption, gated([=](ReportScreen& screen) {
                const QString printer = screen.filters(0).codeOf("printer");
                if (printer.isEmpty()) return ShowMsg("항목을 선택해주십시오.");
                screen.follow(0);
                QStringList listed;
                bool hasTicks = false;
                for (const db::Row& row : screen.rowsMeant(ReportScreen::All)) {
                    listed += row.text("link_cd");
                    hasTicks |= !row.text("mark@" + printer.toUtf8()).isEmpty();
                }
                const QString question =
                    QString("%1\r상품 %2건을 모두 %3하시겠습니까?")
                        .arg(screen.filters(0).find("printer")->text(), QString::number(listed.size()),
                             isPrinted ? "선택" : "해제");
                if (!listed.isEmpty() && (!hasTicks || agrees(question)))
                    setFlags(screen, printer, listed, isPrinted);
            })};
}

void beginAnew(ReportScreen& screen)
{
    for (Filter* filter : screen.filters(0).all()) {
        filter->refill();
        filter->reset();
    }
    screen.search();
}

Filter* classes(FilterBar& bar)
{
    return new CascadeFilter(
        bar, "classes",
        {.levels = {{"class_1", "OptionLargeGroup", "대분류"},
                    {"class_2", "OptionMiddleGroup", "중분류"},
                    {"class_3", "OptionSmallGroup", "소분류"}},
         .choices = [&bar](int level,
                           const QString& above) { return realClasses(bar.codeOf("owner"), level, above); },
         .first = "선택하세요"});
}

// Another class empties it.
Filter* goodsName(FilterBar& bar)
{
    Filter* name = filter::text("goods", "OptionGoods", "품명", {.placeholder = "선택하세요"})(bar);
    QObject::connect(bar.find("classes"), &Filter::changed, name, &Filter::reset);
    return name;
}

MakeFilter printer()
{
    const auto choices = [](const FilterBar& bar) {
        return choicesOf(printers, {{"owner", bar.codeOf("owner")}}, "선택하세요");
    };
    return filter::choice("printer",
                          {.object = "OptionPrinter", .label = "항목선택", .choices = choices, .width = 150});
}

} // namespace

void ShowDeviceLinkForm()
{
    constexpr grid::Format cell = grid::Centre.wide(125);
    showReport({
        .name = "TfmDeviceLink",
        .title = "상품별인쇄설정 관리",
        .filters = {filter::owner()},
        .lists = {{.name = "DBAdvGrid1",
                   .columns = {{"prod_l1_nm", "대분류", cell}, {"prod_nm", "상품명", cell}},
                   .across = grid::Across{.by = "fieldname",
                                          .caption = "%label%",
                                          .values = {grid::Column("mark", "", cell).marked()}},
                   .heads = printers,
                   .statement = links,
                   .key = {"link_cd"},
                   .frozen = 2,
                   .onDoubleClick = toggle,
                   .filters = {classes, goodsName, printer()},
                   .actions = {searchList("BtnSearch", 0), forAllListed("BtnSelect", "선택", true),
                               forAllListed("BtnUnselect", "취소", false)}}},
        .actions = {{"BtnOpen", "조회", beginAnew}},
        .tools = Tool::Refresh,
        .commands = {{Tool::Refresh, beginAnew}},
        .searchButton = nullptr,
        .fillsAtOnce = true,
        .searchedBy = {"owner"},
    });
}

} // namespace pos::tills
