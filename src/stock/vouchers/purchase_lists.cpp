#include "stock/vouchers/purchase_lists.h"

#include "common/choices.h"
#include "common/login.h"
#include "common/lookups.h"
#include "common/money.h"
#include "common/options.h"
#include "platform/ui/message.h"
#include "subjects/filters.h"
#include "subjects/material_boxes.h"
#include "subjects/partner_pickers.h"

#include <QHeaderView>

using grid::Column, grid::Money, grid::Sum;

namespace stock::vouchers {

static MakeFilter partner(const QByteArray& name, const char* object, const QString& label,
                          bool (*select)(const QString&, QString&, QString&),
                          const std::function<Choices()>& all)
{
    const auto find = [select](QString& code, QString& text) {
        return select(GetFranchiseIdx(), code, text);
    };
    return filter::lookup(name,
                          {.object = object, .label = label, .find = find, .all = all, .picksOnEnter = true});
}

void sortByCaptions(ReportScreen& screen)
{
    auto* sort = qobject_cast<ChoiceFilter*>(screen.filters().find("sort"));
    const auto sortAnew = [&screen] { screen.grid().keepingTicks([&] { screen.search(); }); };
    QObject::connect(sort, &Filter::changed, sort, sortAnew);
    QObject::connect(screen.grid().table().horizontalHeader(), &QHeaderView::sectionClicked, sort,
                     [=, &screen](int section) {
                         const QString field = screen.grid().model().columns()[section].field;
                         if (sort->offered().contains(field) && sort->choose(field)) sortAnew();
                     });
}

QList<MakeFilter> filtersOf(const PurchaseFilters& filters)
{
    const MakeFilter first = filter::period({.label = filters.firstPeriod,
                                             .fromObject = "RegStartDate",
                                             .toObject = "RegEndDate",
                                             .from = "first_from",
                                             .to = "first_to",
                                             .firstDay = -7,
                                             .useObject = "OptionRegDate",
                                             .isUsed = !filters.secondOnly});
    const MakeFilter supplier =
        partner("supplier", "OptionPurchaseCompany", "매입처", SelectPurchaseCompany, purchaseCompanyChoices);
    return {filter::choice("state", "OptionJeongPyoState", filters.stateLabel,
                           Choices{{"", "전체"}} + filters.states, filters.state),
            supplier,
            IsCenterLogin() ? filter::disabled(filter::ownCenter({"OptionControlCenter", "물류센터"}))
                            : partner("center", "OptionControlCenter", "물류센터", SelectControlCenter,
                                      [] { return centerChoices(); }),
            filters.secondOnly ? filter::disabled(first) : first,
            filter::period({.label = filters.secondPeriod,
                            .fromObject = "IPgotartDate",
                            .toObject = "IpgoEndDate",
                            .from = "second_from",
                            .to = "second_to",
                            .firstDay = -7,
                            .useObject = "OptionIngoDate",
                            .isUsed = filters.secondOnly}),
            filter::choice("sort", "OptionOrderBy", "정렬", filters.sorts)};
}

QList<Action> actionsOf(const Confirmation& c)
{
    const auto button = [&](const char* name, const QString& caption, const QString& step,
                            const QString& from, const QString& to, Qt::Key key) {
        return changeState({.name = name,
                            .caption = caption,
                            .table = c.rows.table,
                            .from = from,
                            .to = to,
                            .done = "%1 건이 " + c.counted + step + "되었습니다.",
                            .dated = c.rows.dated,
                            .key = c.rows.key,
                            .state = c.rows.state,
                            .changer = c.rows.changer,
                            .shortcut = c.hasKeys ? key : QKeySequence(),
                            .texts = {.question = c.name + ' ' + step + "하시겠습니까?",
                                      .impossible = "이미 " + step + "되어있습니다.",
                                      .moved = c.reportsSuccess ? "작업이 성공하였습니다." : "",
                                      .failed = "작업이 실패하였습니다.",
                                      .countsNone = true},
                            .remark = to == c.to ? c.remark : c.cancelRemark});
    };
    return {button("BtnCommand1", c.confirm, "확정", c.from, c.to, Qt::Key_F3),
            button("BtnCommand2", c.cancel, "취소", c.to, c.from, Qt::Key_F4)};
}

QString remarkOn(const QList<db::Row>& rows, const QByteArray& count, const QString& text)
{
    QStringList vouchers;
    for (const db::Row& row : rows)
        vouchers += row.text("voucher");
    const int found = ExecScalarInt(count, {{"vouchers", vouchers}});
    return found > 0 ? text.arg(found) : QString();
}

Action newVoucher(PurchaseForm form)
{
    return {"BtnNew", "신규" + nameOf(form) + "(F2)", [](ReportScreen& screen) { screen.command(Tool::New); },
            Qt::Key_F2};
}

static grid::Columns lineColumns(const QString& quantity, int places)
{
    return {Column("jaje_name", "자재명").width(200),
            {"unit_qty", quantity, grid::Quantity.places(places, 3)},
            Column("unit_gubun_text", "단위").width(60),
            Column("barcode_no", "바코드").width(110),
            {"standard_type", "규격"},
            {"release_price", "단가", Money},
            {"money_sum", "금액", Money.wide(90)},
            {"tax_sum", "부가세", Money.wide(90)},
            {"total_sum", "합계", Money.wide(90)}};
}

static void exportMaterials(ReportScreen& screen, PurchaseForm form)
{
    exportRows(nameOf(form), lineColumns("수량", 2), R"(
        select jaje_name, unit_gubun_text, barcode_no, standard_type, sum(unit_qty) as unit_qty,
               coalesce(sum(release_price * unit_qty) / nullif(sum(unit_qty), 0), avg(release_price)) * :purchase_prices as release_price,
               sum(money_sum) * :purchase_prices as money_sum,
               sum(tax_sum) * :purchase_prices as tax_sum, sum(total_sum) * :purchase_prices as total_sum
        from purchase_voucher_line where purchase_order_idx = any(:vouchers) and form_types = :form
        group by jaje_name, jaje_code, unit_gubun, unit_gubun_text, barcode_no, standard_type
        order by jaje_name, jaje_code, unit_gubun)",
               {{"vouchers", chosen(screen, "voucher")}, {"form", codeOf(form)}});
}

static List voucherList(const PurchaseScreen& screen)
{
    const PurchaseForm form = screen.form;
    const grid::Footer footer = form == PurchaseForm::Receipt ? Sum : grid::NoFooter;
    return {
        .name = "DBAdvGrid1",
        .title = nameOf(form) + "전표 목록",
        .columns =
            {Column::tick(),
             Column("purchase_order_idx", "전표번호∇").width(100),
             Column("jeonpyo_state", "전표상태", grid::Centre).named(stateLabels(screen.filters.states)),
             Column("purchase_name", "매입처명").width(150),
             Column("center_name", "물류센터명").width(130),
             screen.firstDate,
             {"money_sum", "공급가", Money.wide(90), footer},
             {"tax_sum", "부가세", Money.wide(90), footer},
             {"total_sum", "합계액", Money.wide(90), footer},
             screen.lastDate},
        .statement = R"(
            select h.purchase_order_idx, h.purchase_order_idx as voucher, h.jeonpyo_state, p.purchase_name, center_code,
                   c.center_name, h.reg_date, h.balju_date, h.ipgo_pre_date, h.ipgo_date,
                   case :form when '2' then h.money_sumi else h.money_sum end * :purchase_prices as money_sum,
                   case :form when '2' then h.tax_sumi else h.tax_sum end * :purchase_prices as tax_sum,
                   case :form when '2' then h.total_sumi else h.total_sum end * :purchase_prices as total_sum
            from erp_purchase_order h
            join ecm_purchasecompany p using (franchise_idx, purchase_code)
            join ecm_controlcenter c using (franchise_idx, center_code)
            where franchise_idx = :franchise and h.form_types = case :form when '2' then '1' else :form end
              and h.jeonpyo_state = any(:states) and (h.jeonpyo_state = :state or :state is null)
              and (:form = '1' or array[h.reg_id, h.upd_id]
                                  <@ array(select us_idx from directory.erp_user where franchise_idx = :franchise))
              and is_meant(purchase_code, p.purchase_name, :supplier, :supplier_names)
              and is_meant(center_code, c.center_name, :center, :center_names)
              and (center_code = :own_center or :own_center is null)
              and (h.:first_day >= :first_from::date and h.:first_day < :first_to::date + 1 or :first_from is null)
              and (h.:second_day between :second_from::date and :second_to::date or :second_from is null)
            order by to_jsonb(h) ->> :sort::text desc, h.purchase_order_idx desc)",
        .key = {"purchase_order_idx"},
        .fixedOrder = true,
        .edit =
            [form](ReportScreen& owner, const std::optional<db::Row>& row) {
                return ShowPurchaseOrderDetail(&owner, form, row ? row->text("voucher") : QString());
            },
    };
}

static List lineList(const PurchaseScreen& screen, const LineEditor& editor)
{
    const bool isOrder = screen.form == PurchaseForm::Order, isReceipt = screen.form == PurchaseForm::Receipt;
    List list{
        .name = "DBAdvGrid2",
        .title = "목록",
        .filled = List::ByRow,
        .columns = isOrder ? lineColumns("수량", 1) : lineColumns("입고수량", 2),
        .statement = R"(
            select :voucher::text as voucher, :jeonpyo_state::text as jeonpyo_state, :center_code::text as center_code,
                   null as priced_for, purchase_order_list_idx as line_idx, jaje_code, jaje_name, unit_gubun, unit_gubun_text,
                   unit_qty, release_weight, barcode_no, standard_type, release_price * :purchase_prices as release_price,
                   money_sum * :purchase_prices as money_sum, tax_sum * :purchase_prices as tax_sum,
                   total_sum * :purchase_prices as total_sum
            from purchase_voucher_line where purchase_order_idx = :voucher and form_types = :form
            order by jaje_name, purchase_order_list_idx)",
        .key = {"line_idx"},
        .band = 1,
    };
    if (screen.isTyped) list.edits += editor.quantity(true);
    if (screen.isTyped && !isReceipt)
        list.edits += editor.material(findPurchaseMaterial, PurchaseFormTypeOption.is("EXCEL_TYPE"));
    if (screen.isPicked) list.edits += editor.unit();
    if (screen.isPicked && IsMoneyShown(MoneyOf::Purchases)) list.edits += editor.price(pickBuyPrice);
    if (!isReceipt) list.actions += editor.removeLine("BtnListDelete");
    return list;
}

Report reportOf(const PurchaseScreen& screen)
{
    const PurchaseForm form = screen.form;
    const LineEditor editor{.vouchers = "erp_purchase_order",
                            .key = "purchase_order_idx",
                            .lines = "erp_purchase_order_list",
                            .lineKey = "purchase_order_list_idx",
                            .open = openStateOf(form),
                            .follow = "call sum_purchase(:voucher)",
                            .formType = codeOf(form)};
    QStringList states;
    for (const Choice& state : screen.filters.states)
        states += state.code;
    const Tools entering = form == PurchaseForm::Receipt ? Tools() : Tool::New | Tool::Delete;
    return {
        .name = screen.name,
        .title = nameOf(form) + " 전표 등록",
        .filters = filtersOf(screen.filters),
        .lists = {voucherList(screen), lineList(screen, editor)},
        .actions = screen.actions + QList{resetFilters("BtnOptionInit")},
        .tools = entering | Tool::Refresh | Tool::Save | Tool::Excel,
        .commands = {{Tool::Delete,
                      editor.removeVoucher({"Y", "확정 전표는 삭제할 수 없습니다.", "삭제에 성공하였습니다.",
                                            "삭제에 실패하였습니다."})},
                     {Tool::Excel, [form](ReportScreen& shown) { exportMaterials(shown, form); }}},
        .given = {{"form", codeOf(form)},
                  {"states", states},
                  {"first_day", db::Name(screen.firstDay)},
                  {"second_day", db::Name(screen.secondDay)},
                  {"center_names", nullptr}},
        .searchButton = "BtnSearch",
        .fillsAtOnce = true,
        .onOpen = sortByCaptions,
    };
}

void showForFranchise(const std::function<Report()>& describe)
{
    if (GetLoginType() != ltFranChise) return ShowMsg("권한이 없습니다.");
    showReport(describe());
}

void exportRows(const QString& name, const grid::Columns& columns, const QByteArray& statement,
                const db::Params& given)
{
    const auto rows = readOrSay(statement, given);
    if (!rows || rows->isEmpty()) return;
    grid::Grid grid;
    grid.setColumns(columns);
    grid.setRows(*rows);
    ExportGridToExcel(today() + name, today(), grid);
}

} // namespace stock::vouchers
