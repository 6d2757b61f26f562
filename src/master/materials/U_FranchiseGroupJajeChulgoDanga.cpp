// The master of a franchise group sets release prices for a member, and then sends them there.
#include "common/choices.h"
#include "common/dm.h"
#include "common/franchise_group.h"
#include "common/keys.h"
#include "master/materials/screens.h"
#include "master/materials/words.h"
#include "platform/ui/message.h"
#include "screen/reports/buttons.h"
#include "screen/reports/report_windows.h"
#include "screen/reports/row_editor.h"

#include <QScrollBar>
#include <QTableView>
#include <QTimer>

using namespace master::materials;

static Columns bothPrices()
{
    return priceColumns("RELEASE_PRICE", "출고가 %1") + Columns{{"REG_TYPE", "설정상태", Centre.wide(64)}} +
           priceColumns("S_RELEASE_PRICE", "출고가 %1");
}

static Columns columns(bool withDetails)
{
    const auto details = [withDetails](const Columns& columns) { return withDetails ? columns : Columns(); };
    return Columns{Column::tick()} +
           details(Columns{{"FRANCHISE_NM", "프랜차이즈"},
                           {"FRANCHISE_IS_USE", "프랜차이즈 상태", Centre},
                           {"CENTER_NAME", "센터명"}} +
                   classColumns()) +
           Columns{{"JAJE_CODE", "자재코드", Centre.wide(64)}, {"JAJE_NAME", "자재명"}} +
           details({Column("JAJE_USE_YN", "사용여부", Centre).named({{"0", "사용"}}, "중지"),
                    {"STANDARD_TYPE", "규격"}}) +
           bothPrices() + Columns{{"UPD_DATE", "수정날짜", grid::Moment}} +
           details({{"APPLY_DATE", "적용날짜", grid::Moment}, {"US_NAME", "작업자", Centre}});
}

static bool isOfActiveMember(const db::Row& row)
{
    if (!row.isYes("franchise_is_use")) ShowMsg("해당 프랜차이즈는 작업이 불가능 상태입니다.");
    return row.isYes("franchise_is_use");
}

// -- Settings

static constexpr auto storedSetting = R"(
    select * from member_price
    where master_franchise_idx = :franchise and franchise_idx = :member and jaje_code = :jaje_code)";

// What was typed is fixed, also at the master's present price. All else stays as it is by now: the member's
// own price, or none, which follows the master's. A save of nothing typed fixes all that is shown.
static QString writeSetting(const Form& form, const QByteArrayList& typed)
{
    static constexpr auto ownPrices = R"(
        select s.* from member_price p
        left join ecm_jaje_master_group s
               on (s.master_franchise_idx, s.franchise_idx, s.jaje_code)
                = (p.master_franchise_idx, p.franchise_idx, p.jaje_code) and s.use_yn is distinct from 'N'
        where p.master_franchise_idx = :franchise and p.franchise_idx = :member and p.jaje_code = :jaje_code)";
    const db::Rows now = tenant().query(ownPrices, form.parameters(ownPrices));
    if (now.isEmpty()) throw db::Error("the material is gone");
    db::Params prices;
    for (int n = 1; n <= 8; ++n) {
        const QByteArray price = "s_release_price" + QByteArray::number(n);
        const bool isFixed = typed.isEmpty() ? now.first().isNull(price) : typed.contains(price);
        prices += {price, isFixed ? form.value(price) : now.first().text(price)};
    }
    static constexpr auto put = R"(
        insert into ecm_jaje_master_group
            (master_franchise_idx, franchise_idx, jaje_code, reg_date, use_yn, user_idx,
             s_release_price1, s_release_price2, s_release_price3, s_release_price4,
             s_release_price5, s_release_price6, s_release_price7, s_release_price8)
        values (:franchise, :member, :jaje_code, sysdate(), 'Y', :user,
                :s_release_price1, :s_release_price2, :s_release_price3, :s_release_price4,
                :s_release_price5, :s_release_price6, :s_release_price7, :s_release_price8)
        on conflict (master_franchise_idx, franchise_idx, jaje_code) do update
        set upd_date = sysdate(), use_yn = 'Y', user_idx = :user,
            s_release_price1 = :s_release_price1, s_release_price2 = :s_release_price2,
            s_release_price3 = :s_release_price3, s_release_price4 = :s_release_price4,
            s_release_price5 = :s_release_price5, s_release_price6 = :s_release_price6,
            s_release_price7 = :s_release_price7, s_release_price8 = :s_release_price8)";
    tenant().exec(put, collectValues(put, {valuesOf(prices), valuesOf(form.parameters(put))}));
    return form.code();
}

static QString editSetting(ReportScreen& screen, const std::optional<db::Row>& row)
{
    if (!isOfActiveMember(*row)) return {};
    QList<Field> fields{Field("franchise_nm", "프랜차이즈").readOnly(),
                        Field("jaje_name", "자재명").readOnly(), Field("reg_type", "상태").readOnly()};
    const auto typed = std::make_shared<QByteArrayList>();
    for (int n = 1; n <= 8; ++n) {
        const QByteArray price = "release_price" + QByteArray::number(n);
        fields += {Field(price, QString("출고단가 %1").arg(n), Field::Number).readOnly(),
                   Field("s_" + price, "→", Field::Number).optional().beside().onChange([=](Form&) {
                       *typed += "s_" + price;
                   })};
    }
    return editIn(
        {.name = "TfmFranchiseGroupJajeDangaReg",
         .title = "프랜차이즈 출고 단가 변경",
         .stored = Stored{.table = "ecm_jaje_master_group",
                          .code = "jaje_code",
                          .write = [typed](const Form& form) { return writeSetting(form, *typed); }},
         .fields = fields,
         .checks = {asking("저장하시겠습니까?")},
         .statement = storedSetting,
         .texts = {.failed = "저장 작업에 실패하였습니다."},
         .buttons = {"저장"}})(screen, row);
}

static void cancelSettings(ReportScreen& screen)
{
    const QList<db::Row> meant = screen.rowsWanted(ReportScreen::Ticked);
    if (meant.isEmpty() || !isOfActiveMember(meant.first())) return;
    const auto ticked = screen.grid().model().tickedRows().size();
    carryOut({.statement = R"(
                  update ecm_jaje_master_group set use_yn = 'N', upd_date = sysdate(), user_idx = :user
                  where master_franchise_idx = :franchise and franchise_idx = :member and jaje_code = any(:keys)
                    and use_yn = 'Y')",
              .question =
                  "선택하신 " +
                  (ticked ? QString::number(ticked) + "건을" : meant.first().text("jaje_name") + "를(을)") +
                  " 취소하시겠습니까?",
              .done = {},
              .failed = "작업에 실패하였습니다.%1"},
             screen);
}

// -- Sending

static void send(ReportScreen& screen)
{
    if (screen.grid().lineCount() == 0 || !agrees("출고단가를 적용하시겠습니까?") || !IsServerConnected())
        return;
    static constexpr auto apply = "call apply_member_prices(:franchise, :member, :materials, :run, :user)";
    try {
        const db::Params run{{"run", NewGroupTempIdx()}};
        db::Transaction transaction(tenant());
        tenant().exec(apply, screen.parameters(apply) + run);
        transaction.commit();
    } catch (const db::Error& error) {
        const bool isNoMember = error.state() == "42501";
        return ShowFailure(isNoMember ? "프랜차이즈 정보를 찾을 수 없습니다." : "적용 작업에 실패하였습니다.",
                           error);
    }
    ShowMsg("적용 작업이 완료되었습니다.");
    acceptDialog(screen);
}

static void applyToMember(ReportScreen& screen)
{
    if (screen.grid().lineCount() == 0) return;
    const QStringList ticked = keysOf(screen.grid().model().tickedRows(), "jaje_code");
    if (ticked.isEmpty()) return ShowMsg("선택항목이 존재하지 않습니다.");
    const Report chosen{
        .name = "TfmFranchiseGroupJajeDangaApply",
        .title = "프랜차이즈 출고 단가 적용",
        .filters = {},
        .lists = {{.name = "DBAdvGrid1",
                   .columns = Columns{{"FRANCHISE_NM", "프랜차이즈", Text.wide(100)},
                                      {"FRANCHISE_IS_USE", "프랜차이즈 상태", Centre},
                                      {"JAJE_CODE", "자재코드", Centre.wide(64)},
                                      {"JAJE_NAME", "자재명"},
                                      {"STANDARD_TYPE", "규격"}} +
                              bothPrices(),
                   .statement = R"(
            select * from member_price
            where master_franchise_idx = :franchise and franchise_idx = :member and jaje_code = any(:materials)
            order by jaje_name)",
                   .frozen = 4}},
        .actions = {{"BtnApply", "적용", send}},
        .given = {{"member", screen.valueOf("member")}, {"materials", ticked}},
        .searchButton = nullptr,
        .fillsAtOnce = true,
    };
    ReportDialog dialog(chosen, &screen);
    // What will be sent stands in the last columns.
    QScrollBar* columns = dialog.report().grid().table().horizontalScrollBar();
    QTimer::singleShot(0, columns, [columns] { columns->setValue(columns->maximum()); });
    dialog.exec();
}

// -- History

static void setText(ReportScreen& screen, const QByteArray& filter, const QString& text)
{
    static_cast<TextFilter*>(screen.filters().find(filter))->setText(text);
}

static void copyIntoFilter(ReportScreen& screen, const db::Row& row, const QByteArray& field)
{
    if (field == "JAJE_NAME") setText(screen, "material", row.text(field));
    if (field == "GROUP_TEMP_IDX") setText(screen, "run", row.text(field));
}

static void showHistory(ReportScreen& screen, bool ofMaterial)
{
    const auto row = screen.grid().currentRow();
    const Report history{
        .name = "TfmFranchiseGroupJajeDangaHis",
        .title = "출고 이력조회",
        .filters = {filter::choice("member",
                                   {.object = "OptionFranchise",
                                    .label = "프랜차이즈",
                                    .choices = [](const FilterBar&) { return groupFranchiseChoices("선택"); },
                                    .initial = row ? row->text("franchise_idx") : QString()}),
                    nameFilter(), filter::period({.label = "검색기간", .firstDay = -7}),
                    filter::choice("kind", "OptionWorkType", "작업구분",
                                   {{"", "전체"}, {"LOG", "수정이력"}, {"APPLY", "적용이력"}}),
                    filter::text("run", "OptionGroupTempIdx", "작업번호")},
        .lists = {{.name = "DBAdvGrid1",
                   .columns = Columns{{"KIND", "작업구분", Centre.wide(64)},
                                      {"FRANCHISE_NM", "프랜차이즈"},
                                      {"WORK_DATE", "작업날짜", grid::Moment},
                                      {"WORK_STATE", "작업내용", Centre.wide(64)},
                                      {"JAJE_NAME", "자재명"},
                                      {"USE_YN", "사용여부", Centre.wide(64)}} +
                              priceColumns("RELEASE_PRICE", "출고단가 %1") +
                              Columns{{"GROUP_TEMP_IDX", "작업번호"}} +
                              priceColumns("S_RELEASE_PRICE", "적용단가 %1") +
                              Columns{{"US_NAME", "작업자", Centre}},
                   .statement = R"(
            select h.*, g.franchise_nm, m.jaje_name, u.us_name from (
                select 'APPLY' as kind, master_franchise_idx, franchise_idx, jaje_code, user_idx, apply_date as work_date,
                       '적용' as work_state, null as use_yn, group_temp_idx,
                       release_price1, release_price2, release_price3, release_price4,
                       release_price5, release_price6, release_price7, release_price8,
                       s_release_price1, s_release_price2, s_release_price3, s_release_price4,
                       s_release_price5, s_release_price6, s_release_price7, s_release_price8
                from ecm_jaje_master_group_apply
                union all
                select 'LOG', master_franchise_idx, franchise_idx, jaje_code, user_idx, create_date, work_state, use_yn,
                       null, null, null, null, null, null, null, null, null,
                       s_release_price1, s_release_price2, s_release_price3, s_release_price4,
                       s_release_price5, s_release_price6, s_release_price7, s_release_price8
                from elg_ecm_jaje_master_group) h
            join ecm_franchise_group g using (master_franchise_idx, franchise_idx)
            join ecm_jaje_master m on (m.franchise_idx, m.jaje_code) = (h.master_franchise_idx, h.jaje_code)
            join directory.erp_user u on u.us_idx = h.user_idx
            where h.master_franchise_idx = :franchise and (h.franchise_idx = :member or :member is null)
              and work_date >= :from::date and work_date < :to::date + 1
              and has_text(m.jaje_name, :material)
              and (kind = :kind or :kind is null) and (group_temp_idx = :run or :run is null)
            order by g.franchise_nm, case when :kind is not null then array[m.jaje_name, m.jaje_code] end, work_date)",
                   .excel = "출고이력조회_(%today%)",
                   .sheet = "%today%",
                   .excelToReport = true,
                   .onRow = copyIntoFilter}},
        .actions = {exportButton("BtnExcel", "엑셀 저장")},
        .search = "검색",
        .searchedBy = {"member", "kind"},
    };
    ReportDialog dialog(history, &screen);
    if (row && ofMaterial) setText(dialog.report(), "material", row->text("jaje_name"));
    dialog.report().search();
    dialog.exec();
}

static Filter* detailsBox(FilterBar& bar)
{
    auto* box = new FlagFilter(bar, "details", "OptionView", "상세보기");
    QObject::connect(box, &Filter::changed, box, [box] { ReportScreen::of(*box).showColumns(); });
    return box;
}

void ShowFranchiseGroupJajeChulgoDangaForm()
{
    // Of the listed materials, which are the master's.
    const MakeFilter masterCenters =
        filter::choice("center", "OptionCenter", "출고센터", centerChoices("선택"));
    showReport(Report{
        .name = "TfmFranchiseGroupJajeChulgoDanga",
        .title = "프랜차이즈 별 자재 출고단가 관리",
        .filters = {filter::member(filter::Members::Alone, {.label = "프랜차이즈", .first = ""}),
                    filter::memberLink(), brandFilter(filter::BrandFirst::Choose), filter::materialClasses(),
                    masterCenters, useOrAllFilter("OptionUseYn"), nameFilter(), detailsBox},
        .lists = {{.name = "DBAdvGrid1",
                   .title = "자재 목록",
                   .columnsFor =
                       [](ReportScreen& screen) { return columns(screen.valueOf("details") == "t"); },
                   .statement = R"(
                select p.*, m.jaje_use_yn, c.center_name, u.us_name, jaje_l2_nm, jaje_l3_nm,
                       case when :brand = any(brands) or :brand is null then jaje_l1_nm end as jaje_l1_nm
                from find_materials(:franchise, null, :class_1, :class_2, :class_3, :material, :use, :center) m
                join member_price p on (p.master_franchise_idx, p.jaje_code) = (m.franchise_idx, m.jaje_code)
                left join ecm_controlcenter c on (c.franchise_idx, c.center_code) = (m.franchise_idx, m.center_code)
                left join directory.erp_user u on (u.franchise_idx, u.us_idx) = (m.franchise_idx, p.user_idx)
                where p.franchise_idx = :member order by m.jaje_name)",
                   .key = {"JAJE_CODE"},
                   .excel = "프랜차이즈별자재출고단가_(%today%)",
                   .sheet = "%today%",
                   .excelToReport = true,
                   .edit = editSetting}},
        .actions = {{"BtnFranchiseApply", "프랜차이즈 적용", applyToMember},
                    {"BtnHistory", "전체 출고 이력조회",
                     [](ReportScreen& screen) { showHistory(screen, false); }},
                    {"BtnJajeHistory", "선택 출고 이력조회",
                     [](ReportScreen& screen) { showHistory(screen, true); }}},
        .tools = Tool::Refresh | Tool::Save | Tool::Cancel | Tool::Excel,
        .commands = {{Tool::Cancel, cancelSettings}},
        .fillsAtOnce = true,
        .refusesStores = true,
        .searchedBy = {"member", "brand", "class", "center", "use"}});
}
