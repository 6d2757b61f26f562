// Set goods, their groups of choices, and the goods that each group offers.
#include "common/login.h"
#include "common/rights.h"
#include "pos/goods/dialogs.h"
#include "pos/goods/screens.h"
#include "screen/dialogs/picker.h"
#include "screen/reports/report.h"
#include "subjects/filters.h"

namespace pos::goods {
namespace {

enum { Sets, Groups, Candidates, Components }; // the lists

// -- Finding a set

const grid::Columns setColumns{{"PROD_CD", "상품코드", grid::Centre.wide(70)},
                               {"PROD_NM", "상품명칭", grid::Text.wide(190)},
                               {"SAL_TOT_AMT", "단가", grid::Money},
                               {"PIMASTER_PRODGB_NAME", "선택/세트", grid::Centre}};

constexpr auto sets = R"(
    select prod_cd, prod_nm, sal_tot_amt, pimaster_prodgb_name, '사용' as yn_txt
    from pi_master join directory.system_option_list on pimaster_prodgb_cd = prod_gb
    where store_idx = :owner and virtual = 'N' and use_yn = 'Y' and prod_gb in ('01', '02', '09')
      and (strpos(upper(prod_nm), upper(:part)) > 0 or :part is null)
    order by prod_nm)";

void findSet(ReportScreen& screen)
{
    static const Picker picker{.name = "TfmSetGoodsRegisterSelect",
                               .title = "세트 상품 관리",
                               .columns = setColumns + grid::Columns{{"YN_TXT", "사용여부", grid::Centre}},
                               .statement = sets,
                               .key = {"prod_cd"},
                               .grid = "bsSkinDBGrid1",
                               .search = {},
                               .accept = {"BtnOK", "확인"},
                               .cancel = {"BtnCancel", "취소"}};
    const QString text = screen.valueOf("set_name").toUpper();
    screen.filters(Sets).searched();
    if (text.isEmpty()) return;
    screen.refresh(Sets);
    QList<db::Row> same;
    bool isPart = false;
    for (const db::Row& row : screen.grid(Sets).model().rows()) {
        if (row.text("prod_nm").toUpper() == text) same += row;
        isPart |= row.text("prod_nm").toUpper().contains(text);
    }
    if (!isPart) return;
    const auto chosen = same.size() == 1
                            ? same.first()
                            : pickRow(picker, {}, {{"owner", screen.valueOf("owner")}, {"part", text}});
    if (chosen) screen.grid(Sets).goTo({{"prod_cd", chosen->text("prod_cd")}});
}

// -- Writing

QString current(ReportScreen& screen, int list)
{
    const auto row = screen.grid(list).currentRow();
    return row ? row->text(screen.grid(list).key().first()) : QString();
}

db::Params currentRows(ReportScreen& screen)
{
    return {{"owner", screen.valueOf("owner")},
            {"set", current(screen, Sets)},
            {"group", current(screen, Groups)},
            {"candidate", current(screen, Candidates)},
            {"component", current(screen, Components)}};
}

// Carries out a statement about the current rows; what it returns is why nothing was written.
bool change(ReportScreen& screen, int list, const char* statement, const QString& failure,
            const db::Params& more = {})
{
    const auto write = [&] {
        const db::Rows result = query(statement, currentRows(screen) + more);
        if (!result.isEmpty() && result.name(0) == "refusal") throw Refusal(result.text(0, 0));
    };
    if (!writeFor(screen.valueOf("owner"), failure, write)) return false;
    screen.refresh(list);
    screen.grid(list).goOn();
    return true;
}

bool isOpenForChanges(ReportScreen&)
{
    return goodsLock() != GoodsLock::Registration;
}

void addComponent(ReportScreen& screen)
{
    if (!isOpenForChanges(screen) || !CheckErpMasterControl()) return;
    if (!screen.rowWanted(Candidates, "추가할 상품이 없습니다.") ||
        !screen.rowWanted(Sets, "상품을 추가할 수 없습니다.(-2)") ||
        !screen.rowWanted(Groups, "중그룹을 선택하세요."))
        return;
    const QString goods = current(screen, Candidates);
    if (change(screen, Components,
               "select '이미 존재합니다.' as refusal where not add_set_component(:owner, :group, :candidate, "
               ":component)",
               "추가 작업에 실패하였습니다."))
        screen.grid(Components).goTo({{"prod_i_cd", goods}});
}

void removeComponent(ReportScreen& screen)
{
    if (!isOpenForChanges(screen) || !CheckErpMasterControl()) return;
    if (!screen.rowWanted(Components, "삭제할 상품이 없습니다.")) return;
    if (agrees("상품을 제거하시겠습니까?"))
        change(screen, Components, "call remove_set_component(:owner, :group, :component)",
               "수정 작업에 실패하였습니다.");
}

void removeGroup(ReportScreen& screen)
{
    if (!CheckErpMasterControl()) return;
    if (!screen.rowWanted(Groups, "삭제할 중그룹이 없습니다.")) return;
    if (screen.grid(Components).lineCount() > 0) return ShowMsg("삭제할 수 없습니다.");
    if (agrees("삭제하시겠습니까?"))
        change(screen, Groups,
               "select '삭제할 수 없습니다.' as refusal where not remove_set_group(:owner, :group)",
               "삭제 작업에 실패하였습니다.");
}

std::function<void(ReportScreen&)> moving(int list, int step, const char* statement,
                                          const QString& failure = "이동 작업에 실패하였습니다.")
{
    return [=](ReportScreen& screen) {
        if (!CheckErpMasterControl() || !screen.rowWanted(list) || screen.grid(list).lineCount() < 2) return;
        change(screen, list, statement, failure,
               db::Params{{"step", step}} + screen.parameters(":order", Components));
    };
}

constexpr auto moveGroup = R"(
    select move_place('pi_setgroup', 'seq', :step, array['store_idx', :owner, 'prod_g_cd', :set, 'use_yn', 'Y'],
                      array['setgrp_prod_no', :group]))";
constexpr auto moveOnScreen = "call move_set_component(:owner, :group, :component, :step, :order = 'print')";
constexpr auto moveInPrint = R"(
    select move_place('pi_setitem', 'seq_prt', :step, array['store_idx', :owner, 'setitem_prod_no', :group, 'use_yn', 'Y'],
                      array['prod_i_cd', :component]))";

// -- The dialog of a group

// Head office numbers its groups from 4000, stores theirs from 1000.
void ShowSetGroupDialog(ReportScreen& screen, const QString& group)
{
    if (!IsServerConnected()) return;
    const QString owner = screen.valueOf("owner"), set = current(screen, Sets);
    const auto foreignNames = [&](const Form& form) {
        return ForeignNames{"pi_setgroup_alt_lang",
                            {{"store_idx", owner}, {"prod_cd", set}, {"setgroup_no", form.code()}},
                            true};
    };
    const Stamp lastPlace{"seq", [&](const QDateTime&) {
                              return query("select coalesce(max(seq), 0) + 1 from pi_setgroup where "
                                           "store_idx = :owner and prod_g_cd = :set and use_yn = 'Y'",
                                           currentRows(screen))
                                  .text(0, 0);
                          }};
    const Stored stored{
        .table = "pi_setgroup",
        .code = "setgrp_prod_no",
        .owner = {"store_idx", "owner"},
        .parents = {"prod_g_cd"},
        .codes = {.by = CodeRule::Counted,
                  .digits = 4,
                  .first = IsStoreLogin() ? 1000 : 4000,
                  .last = IsStoreLogin() ? 3999 : 999999999,
                  .acrossParents = true},
        .stamps = {stamp::forTills(), stamp::value("use_yn", "Y").whenNew(), lastPlace.whenNew()},
        .mayWrite = masterLock,
        .alsoSave = [&](const Form& form) { foreignNames(form).save(form); }};
    const QList<Field> fields =
        QList{Field("prod_g_nm", "EditProd_G_NM", "중그룹명칭", 40),
              Field("qty", "EditQty", "수량", Field::Number).upTo(2).initially("1")} +
        ForeignNames::fields("EditProd_G_%1_NM", 50, {"영문명칭", "일본어명칭", "중국어명칭"});
    const db::Params key{{"owner", owner}, {"prod_g_cd", set}};
    const auto nameIsFree = [&](const Form& form) {
        return query(R"(
            select from pi_setgroup
            where store_idx = :owner and prod_g_cd = :prod_g_cd and use_yn = 'Y' and upper(prod_g_nm) = upper(:name)
              and setgrp_prod_no is distinct from :group)",
                     key + db::Params{{"name", form.value("prod_g_nm")}, {"group", group}})
            .isEmpty();
    };
    auto* form = new Form(stored, fields,
                          {required("prod_g_nm", "중그룹 명칭을 확인해주십시오."),
                           {"prod_g_nm", nameIsFree, "중복된 이름이 존재합니다."},
                           required("qty", "수량을 확인해주십시오.")},
                          valuesOf(key));
    FormDialog dialog("TfmSetGoodsRegisterDetail", "중그룹", form, &screen);
    dialog.setButtons({"저장", "닫기", "RkImgButton3", "BtnClose"});
    limitToBytes(*form, fields);
    dialog.texts = {"", "신규등록 작업에 실패하였습니다.", "수정 작업에 성공하였습니다.",
                    "수정 작업에 실패하였습니다."};
    dialog.staysOpen = true;
    dialog.open(nullptr, {{"setgrp_prod_no", group}});
    if (!group.isEmpty() && form->isNew()) return ShowMsg("데이터 검색 실패");
    foreignNames(*form).show(*form);
    form->focusFirst();
    if (dialog.exec() != QDialog::Accepted) return;
    screen.refresh(Groups);
    screen.grid(Groups).goTo({{"setgrp_prod_no", dialog.savedCode()}});
}

void newGroup(ReportScreen& screen)
{
    if (!CheckErpMasterControl()) return;
    if (!screen.rowWanted(Sets, "선택/세트 항목이 존재하지 않습니다.")) return;
    ShowSetGroupDialog(screen, {});
}

void editGroup(ReportScreen& screen)
{
    if (CheckErpMasterControl() && screen.rowWanted(Groups))
        ShowSetGroupDialog(screen, current(screen, Groups));
}

// -- The screen

MakeFilter classFilter(Level level)
{
    const auto nameOf = [](int level) {
        return level < 0 ? QByteArray("owner") : "class_" + QByteArray::number(level + 1);
    };
    const auto choices = [=](const FilterBar& bar) {
        return realClasses(bar.codeOf("owner"), level + 1, bar.codeOf(nameOf(level - 1)),
                           {.first = level == Large ? "" : "선택", .inUse = true});
    };
    const char* objects[] = {"EditLargeGroupName", "EditMiddleGroupName", "EditSmallGroupName"};
    return filter::choice(nameOf(level), {.object = objects[level],
                                          .label = levelNames[level],
                                          .choices = choices,
                                          .after = nameOf(level - 1),
                                          .width = 100});
}

void findCandidates(ReportScreen& screen)
{
    Filter* name = screen.filters(Candidates).find("name");
    if (!name->text().trimmed().isEmpty()) return screen.follow(Candidates);
    ShowMsg("상품명을 확인해주십시오.");
    name->setFocus();
}

Filter* orderFilter(FilterBar& bar)
{
    Filter* order =
        filter::choice("order", "SeqOption", "", {{"screen", "화면순번"}, {"print", "인쇄순번"}})(bar);
    QObject::connect(order, &Filter::changed, order,
                     [order] { ReportScreen::of(*order).follow(Components); });
    return order;
}

void ReloadSetGoodsScreen(ReportScreen& screen)
{
    screen.filters().refillAfter("owner");
    screen.search();
}

void showImages(ReportScreen& screen)
{
    if (IsStoreLogin()) return ShowMsg("본사 선택메뉴만 사용할수 있습니다.");
    ShowSelectionImages(&screen, screen.valueOf("owner"));
}

Report setGoods()
{
    const Action::Condition isOpen = [isOpen = goodsLock() != GoodsLock::Registration](ReportScreen&) {
        return isOpen;
    };
    const QString printFailed = "인쇄순번 변경 작업이 실패하였습니다.";
    return {
        .name = "TfmSetGoodsRegister",
        .title = "세트 상품 관리",
        .filters = {filter::owner({.label = "브랜드"})},
        .lists =
            {
                {.name = "GridSetGroupList",
                 .title = "선택/세트 상품",
                 .columns = setColumns,
                 .statement = sets,
                 .key = {"prod_cd"},
                 .filters = {filter::textOnce("set_name", "bsSetgroupName", "세트상품")},
                 .actions = {{"bsSkinButton1", "조회", findSet}},
                 .onEnter = findSet},
                {.name = "GridSetGroup",
                 .title = "중그룹",
                 .filled = List::ByRow,
                 .columns = {{"PROD_G_NM", "중그룹 명칭", grid::Text.wide(300)},
                             {"QTY", "수량", grid::Count}},
                 .statement = R"(
                select setgrp_prod_no, prod_g_nm, qty from pi_setgroup
                where store_idx = :owner and prod_g_cd = :prod_cd and use_yn = 'Y' order by seq)",
                 .key = {"setgrp_prod_no"},
                 .fixedOrder = true,
                 .actions = {{"BtnInsert", "신규등록", newGroup, {}, isOpen},
                             {"BtnUpdate", "수정", editGroup, {}, isOpen},
                             {"BtnDelete", "삭제", removeGroup, {}, isOpen},
                             {"RkImgButton3", "▲", moving(Groups, -1, moveGroup), {}, isOpen},
                             {"RkImgButton4", "▼", moving(Groups, 1, moveGroup), {}, isOpen}}},
                {.name = "GridPIMaster",
                 .title = "상품",
                 .columns = {{"PROD_NM", "상품명칭", grid::Text.wide(350)},
                             {"SAL_TOT_AMT", "단가", grid::Money}},
                 .statement = R"(
                select prod_cd, prod_nm, sal_tot_amt from pi_master
                where store_idx = :owner and virtual = 'N' and use_yn = 'Y' and prod_gb = '00'
                  and (strpos(upper(prod_nm), upper(:name)) > 0
                       or :name is null and (prod_l1_cd = :class_1 or prod_l1_cd is null)
                          and (prod_l2_cd = :class_2 or prod_l2_cd is null) and (prod_l3_cd = :class_3 or prod_l3_cd is null))
                order by seq)",
                 .key = {"prod_cd"},
                 .band = 1,
                 .onDoubleClick = [](ReportScreen& screen, const db::Row&,
                                     const QByteArray&) { addComponent(screen); },
                 .filters = {classFilter(Large), classFilter(Middle), classFilter(Small),
                             filter::textOnce(
                                 "name", "SelectProdNM", "상품명",
                                 {.onEnter = [](Filter& box) { findCandidates(ReportScreen::of(box)); }})},
                 .actions = {{"BtnItemSearch", "조회", findCandidates},
                             {"BtnItemAppend", "▶", addComponent, {}, isOpen}}},
                {.name = "GridPISetItem",
                 .title = "구성 상품",
                 .filled = List::ByRow,
                 .of = "GridSetGroup",
                 .columns = {{"PROD_NM", "상 품 명", grid::Text.wide(280)},
                             {"SEQ", "화면순번", grid::Count},
                             {"SEQ_PRT", "인쇄순번", grid::Count}},
                 .statement = R"(
                select prod_i_cd, prod_nm, i.seq, seq_prt
                from pi_setitem i join pi_master g on g.store_idx = i.store_idx and g.prod_cd = prod_i_cd
                where i.store_idx = :owner and setitem_prod_no = :setgrp_prod_no and i.use_yn = 'Y'
                order by case :order when 'print' then seq_prt else i.seq end)",
                 .key = {"prod_i_cd"},
                 .fixedOrder = true,
                 .band = 1,
                 .onDoubleClick = [](ReportScreen& screen, const db::Row&,
                                     const QByteArray&) { removeComponent(screen); },
                 .filters = {orderFilter},
                 .actions = {{"BtnItemRemove", "◀", removeComponent, {}, isOpen},
                             {"BtnLargeGroupUp", "화면순번 ▲", moving(Components, -1, moveOnScreen)},
                             {"BtnLargeGroupDown", "화면순번 ▼", moving(Components, 1, moveOnScreen)},
                             {"RkImgButton2", "인쇄순번 ▲", moving(Components, -1, moveInPrint, printFailed)},
                             {"RkImgButton1", "인쇄순번 ▼",
                              moving(Components, 1, moveInPrint, printFailed)}}},
            },
        .actions = {{"BtnOpen", "조회", ReloadSetGoodsScreen}, {"btnImage", "선택메뉴 이미지", showImages}},
        .tools = Tool::Refresh,
        .commands = {{Tool::Refresh, ReloadSetGoodsScreen}},
        .given = {{"part", nullptr}},
        .searchButton = nullptr,
        .fillsAtOnce = true,
        .searchedBy = {"owner", "class_1", "class_2", "class_3"},
    };
}

} // namespace

void ShowSetGoodsRegisterForm()
{
    showReport(setGoods());
}

} // namespace pos::goods
