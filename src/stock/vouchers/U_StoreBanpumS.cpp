#include "stock/vouchers/screens.h"

#include "common/dm.h"
#include "common/franchise_group.h"
#include "common/login.h"
#include "common/money.h"
#include "common/options.h"
#include "common/ordering/order_dates.h"
#include "common/ordering/order_rules.h"
#include "common/switches.h"
#include "platform/ui/message.h"
#include "screen/stored.h"
#include "stock/vouchers/store_returns.h"
#include "stock/vouchers/voucher_lines.h"
#include "subjects/filters.h"
#include "subjects/group_login.h"
#include "subjects/material_boxes.h"
#include "subjects/voucher_states.h"

using namespace stock::vouchers;
using grid::Column, grid::Moment, grid::Money, grid::Sum;

namespace {

bool isDirectInput()
{
    return !IsStoreLogin() && GetBaljuFormType() == BaljuForm::Excel;
}

Choices statesOf(const ReturnKind& kind)
{
    return kind.states().mid(IsStoreLogin() ? 0 : 1);
}

void CreateEmptyVoucher(ReportScreen& screen, const ReturnKind& kind, const QString& store,
                        const QString& center)
{
    QString voucher;
    const bool isMade = inTransaction("저장에 실패하였습니다.", [&] {
        voucher =
            tenant().value(R"(
            insert into :vouchers (balju_idx, jeonpyo_code, store_idx, jeonpyo_state, jeonpyo_kind, balju_date, chulgo_date,
                                   center_code, reg_id, reg_date, upd_id, upd_date)
            select key, key, :store, 'Y', 'A', sysdate(), current_date, :center, :user, sysdate(), :user, sysdate()
            from sql_get_seq('I', 'ERPSTOREBALJU', 5) key
            returning balju_idx)",
                           {{"vouchers", db::Name(kind.vouchers)}, {"store", store}, {"center", center}});
    });
    if (isMade) beginLines(screen, "balju_idx", voucher);
}

void StartNewVoucher(ReportScreen& screen, const ReturnKind& kind)
{
    if (IsGroupMasterLogin()) return ShowMsg("로그인 변경을 통해 등록이 가능합니다.");
    const QStringList centers = screen.filters().find<TicksFilter>()->codes();
    const bool namesCenter = NeedsOneTickedCenter() || IsClientB();
    if (namesCenter && centers.size() != 1)
        return ShowMsg(centers.isEmpty() ? "센터를 선택해주십시오." : "센터 하나만 선택해주십시오.");
    StoreFilter& store = *screen.filters().find<StoreFilter>();
    if (store.code().isEmpty() && !store.pickAndSearch()) return;

    if (isDirectInput()) {
        if (centers.size() != 1) return ShowMsg("센터를 선택해주십시오.");
        CreateEmptyVoucher(screen, kind, store.code(), centers.first());
    } else if (launch::ShowStoreBaljuRegisterDialog) {
        const launch::StoreVoucher asked{
            .kind = kind.kind, .store = store.code(), .center = namesCenter ? centers.first() : QString()};
        listSaved(screen, "balju_idx", launch::ShowStoreBaljuRegisterDialog(&screen, asked));
    }
}

void EditVoucher(ReportScreen& screen, const ReturnKind& kind)
{
    if (IsGroupMasterLogin()) return ShowMsg("로그인 변경을 통해 수정이 가능합니다.");
    const auto row = screen.rowWanted();
    if (!row || !launch::ShowStoreBaljuRegisterDialog) return;
    const launch::StoreVoucher asked{.kind = kind.kind,
                                     .voucher = row->text("balju_idx"),
                                     .center = centerOfCourses(row->text("center_code"))};
    listSaved(screen, "balju_idx", launch::ShowStoreBaljuRegisterDialog(&screen, asked));
}

// What the logistics partner has been told stays confirmed.
bool mayLoseConfirmation(const db::Row& row)
{
    const QString partner = GetSyncCenterCode();
    return partner.isEmpty() || (row.text("center_code") != partner && row.text("jeonpyo_kind") == "A");
}

// A store only hands its returns in; its disposals it confirms itself.
QList<Action> stateButtons(const ReturnKind& kind)
{
    const bool handsIn = IsStoreLogin() && kind.isReturn();
    const QString before = handsIn ? "N" : "Y", after = handsIn ? "Y" : "A";
    return {changeState({.name = "BtnCommand2",
                         .caption = handsIn ? "전표확정(F3)" : kind.name + "확정(F3)",
                         .table = kind.vouchers,
                         .from = before,
                         .to = after,
                         .done = "%1 건이 확정되었습니다.",
                         .dated = handsIn ? QStringList() : QStringList{"ipgo_date", "confirm_date"},
                         .shortcut = Qt::Key_F3}),
            changeState({.name = "BtnCommand3",
                         .caption = handsIn ? "전표취소(F4)" : "확정취소(F4)",
                         .table = kind.vouchers,
                         .from = after,
                         .to = before,
                         .done = "%1 건이 취소되었습니다.",
                         .shortcut = Qt::Key_F4,
                         .allows = handsIn ? nullptr : mayLoseConfirmation})};
}

void printStatements(ReportScreen& screen)
{
    const QStringList vouchers = chosen(screen, "jeonpyo_code");
    if (vouchers.isEmpty() || !agrees("출력하시겠습니까?")) return;
    try {
        const GroupTemp handed(vouchers, QStringList(vouchers.size(), GetFranchiseIdx()),
                               chosen(screen, "franchise_idx"));
        launch::ShowStatementPrint(&screen, StatementKind::Return, 2, vouchers, handed.key());
    } catch (const db::Error& error) {
        ShowFailure("오류가 발생하였습니다.", error);
    }
}

QList<Action> actionsOf(const ReturnKind& kind)
{
    QList<Action> actions = stateButtons(kind);
    if (!IsGroupMasterLogin())
        actions.prepend({"BtnCommand1", "전표등록(F2)",
                         [kind](ReportScreen& screen) { StartNewVoucher(screen, kind); }, Qt::Key_F2});
    if (IsStoreLogin() || !kind.isReturn()) return actions;
    if (launch::ShowStatementPrint)
        actions += Action{"BtnBillList", "반품명세서(F5)", printStatements, Qt::Key_F5};
    if (!GetFranchiseGroupRole().isEmpty()) actions += switchLoginButton("MENU_fmStoreBanpumS");
    return actions;
}

QList<MakeFilter> filtersOf(const ReturnKind& kind)
{
    return {
        filter::member(),
        filter::memberLink(),
        filter::brand(filter::BrandFirst::All),
        filter::store({.onEnter = StoreFilter::Pick, .forVouchers = true, .alwaysLimited = true}),
        filter::centers(),
        filter::checks("states", "OptionJeonpyoState", kind.name + " 상태", statesOf(kind), {"N", "Y", "A"}),
        filter::period({.label = kind.name + "등록일자",
                        .fromObject = "BaljuStartDate",
                        .toObject = "BaljuEndDate",
                        .firstDay = -7,
                        .useObject = "OptionBaljuDate"}),
        filter::period({.label = kind.name + "확정일자",
                        .fromObject = "IpgoStartDate",
                        .toObject = "IpgoEndDate",
                        .from = "effective_from",
                        .to = "effective_to",
                        .lastDay = 7,
                        .useObject = "OptionIpgoDate",
                        .isUsed = false})};
}

List voucherList(const ReturnKind& kind)
{
    return {
        .name = "DBAdvGrid1",
        .title = "가맹점명",
        .columns =
            {Column::tick(),
             Column("balju_idx", "전표번호").width(92),
             {"balju_date", kind.name + "등록일자", Moment},
             Column("store_nm", "매장명").width(100),
             Column("center_name", "관할센터").width(90),
             {"chulgo_date", kind.name + "확정일자", grid::Day.wide(90)},
             Column("jeonpyo_state", "전표상태", grid::Centre).named(stateLabels(statesOf(kind)), "미지정"),
             {"money_sum", "수주금액", Money, Sum},
             {"tax_sum", "수주세액", Money, Sum},
             {"total_sum", "수주합계", Money, Sum},
             {"note", "설명"},
             Column("c_user_name", "등록자").width(70),
             {"reg_date", "등록일", Moment},
             Column("u_user_name", "수정자").width(70),
             {"upd_date", "수정일", Moment}},
        .statement = R"(
            select v.home, b.franchise_idx, v.balju_idx, v.balju_idx as voucher, v.jeonpyo_code, v.jeonpyo_state,
                   v.jeonpyo_kind, v.balju_date, v.chulgo_date, v.store_idx as priced_for, s.store_nm, v.center_code,
                   c.center_name, v.money_sum * :amounts as money_sum, v.tax_sum * :amounts as tax_sum,
                   v.total_sum * :amounts as total_sum, v.note, maker.us_name as c_user_name, v.reg_date,
                   changer.us_name as u_user_name, v.upd_date
            from :all_vouchers v
            join directory.ecm_store_info s on s.store_idx = v.store_idx
            join directory.ecm_brand b on b.brand_idx = s.brand_idx
            left join ecm_controlcenter_all c on c.franchise_idx = b.franchise_idx and c.center_code = v.center_code
            left join directory.erp_user maker on maker.us_idx = v.reg_id
            left join directory.erp_user changer on changer.us_idx = v.upd_id
            where v.store_idx = any(:stores) and (v.jeonpyo_kind <> 'N' or :own_store::text is not null)
              and (v.center_code = :own_center or :own_center is null)
              and (v.center_code = any(:centers) or :centers::text[] = '{}') and v.jeonpyo_state = any(:states)
              and (v.balju_date >= :from::date and v.balju_date < :to::date + 1 or :from is null)
              and (v.chulgo_date between :effective_from::date and :effective_to::date or :effective_from is null))",
        .key = {"home", "balju_idx"},
        .order = List::Order{"balju_idx", Qt::DescendingOrder},
        .onRow = [kind](ReportScreen& screen, const db::Row&,
                        const QByteArray&) { EditVoucher(screen, kind); },
    };
}

QList<CellEdit> editsOf(const ReturnKind& kind, const LineEditor& editor)
{
    QList<CellEdit> edits{editor.unit()};
    if (kind.isReturn()) edits += editor.quantity(false);
    if (IsStoreLogin()) return edits;
    if (kind.isReturn()) edits += editor.material(findStoreMaterial, isDirectInput());
    if (IsMoneyShown(MoneyOf::StoreLines)) edits += editor.price(pickReleasePrice);
    return edits;
}

List lineList(const ReturnKind& kind, const LineEditor& editor)
{
    List list{
        .name = "DBAdvGrid3",
        .title = "목록",
        .filled = List::ByRow,
        .columns = {Column("jaje_name", "자재명").width(200),
                    {"unit_qty", "수량", GetQtyDisplayFormat()},
                    Column("unit_gubun_text", "단위").width(56),
                    Column("standard_type", "규격").width(160),
                    {"release_price", "단가", Money},
                    {"money_sum", "금액", Money},
                    {"tax_sum", "부가세", Money},
                    {"total_sum", "합계", Money}},
        .statement = R"(
            select :voucher::text as voucher, :jeonpyo_state::text as jeonpyo_state, :center_code::text as center_code,
                   :priced_for::text as priced_for, l.balju_list_idx as line_idx, l.jaje_code, m.jaje_name, l.unit_qty,
                   l.unit_gubun, case l.unit_gubun when 'W' then m.weight_unit else m.release_unit end as unit_gubun_text,
                   m.release_weight, m.standard_type, l.release_price * :prices as release_price,
                   l.money_sum * :prices as money_sum, l.tax_sum * :prices as tax_sum, l.total_sum * :prices as total_sum
            from :all_lines l join ecm_jaje_master_all m on m.franchise_idx = :franchise_idx and m.jaje_code = l.jaje_code
            where l.home = :home and l.balju_idx = :voucher
            order by case when :as_entered then l.balju_list_idx end, m.jaje_l1_cd,
                     case when :by_code then l.jaje_code end, m.jaje_name, l.balju_list_idx)",
        .key = {"line_idx"},
        .band = 1,
    };
    if (!IsGroupMasterLogin()) {
        list.edits = editsOf(kind, editor);
        list.actions += editor.removeLine("BtnBanpumListDelete");
    }
    if (!HasFurtherReturnWorkbooks()) return list;
    list.actions +=
        Action{"BtnExcelReportAll", "엑셀출력(전체)", [kind](ReportScreen& s) { exportAllLines(s, kind); }};
    if (!IsStoreLogin())
        list.actions += Action{"BtnExcelReport", "엑셀출력(시트)",
                               [kind](ReportScreen& s) { exportEachVoucher(s, kind); }};
    list.actions +=
        Action{"bsSkinButton2", "엑셀(전체 매입처)", [kind](ReportScreen& s) { exportBySupplier(s, kind); }};
    return list;
}

void show(const char* className, const ReturnKind& kind)
{
    if (GetLoginType() == ltVendor) return ShowMsg("권한이 없습니다.");
    const LineEditor editor{.vouchers = kind.vouchers,
                            .key = "balju_idx",
                            .lines = kind.lines,
                            .lineKey = "balju_list_idx",
                            .open = IsStoreLogin() ? "N" : "Y",
                            .follow = R"(
        update :vouchers
        set (money_sum, tax_sum, total_sum) =
            (select coalesce(sum(l.money_sum), 0), coalesce(sum(l.tax_sum), 0), coalesce(sum(l.total_sum), 0)
             from :lines l where l.balju_idx = :voucher),
            group_idx = sql_get_seq('G', 'ERPSTOREBALJUTEMP', 5) -- an entry dialog that is open sees it
        where balju_idx = :voucher)"};
    const Tools entering = IsGroupMasterLogin() ? Tools() : Tool::New | Tool::Save | Tool::Delete;
    showReport({
        .name = className,
        .title = kind.name + (IsStoreLogin() ? " 등록" : " 관리"),
        .filters = filtersOf(kind),
        .lists = {voucherList(kind), lineList(kind, editor)},
        .actions = actionsOf(kind),
        .tools = entering | Tool::Refresh | Tool::Excel,
        .commands = {{Tool::New, [kind](ReportScreen& screen) { StartNewVoucher(screen, kind); }},
                     {Tool::Save, [kind](ReportScreen& screen) { EditVoucher(screen, kind); }},
                     {Tool::Delete, editor.removeVoucher({.state = kind.isReturn() ? "N" : "Y",
                                                          .refused = "삭제할 수 없는 상태입니다.",
                                                          .done = "삭제가 성공하였습니다.",
                                                          .failed = "삭제가 실패하였습니다.",
                                                          .goesByList = true})},
                     {Tool::Excel, [kind](ReportScreen& screen) { ExportStatementWorkbook(screen, kind); }}},
        .given = kind.views() +
                 db::Params{{"as_entered", isDirectInput()}, {"by_code", GoodsSortOption.is("CODE_SORT")}},
        .search = "검색",
        .fillsAtOnce = true,
        .searchedBy = {"member", "brand", "centers"},
    });
}

} // namespace

void ShowStoreBanpumSForm()
{
    show("TfmStoreBanpumS", {StatementKind::Return, "반품", "erp_store_banpum", "erp_store_banpum_list"});
}

void ShowStoreDisuseForm()
{
    show("TfmStoreDisuse", {StatementKind::Disposal, "폐기", "erp_store_disuse", "erp_store_disuse_list"});
}
