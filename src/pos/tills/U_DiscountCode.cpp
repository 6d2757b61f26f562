// The discounts that the tills give: groups, their codes, and the goods and conditions of each code.
#include "pos/tills/codes.h"
#include "pos/tills/member_grade.h"
#include "pos/tills/screens.h"

#include "common/login.h"
#include "common/lookups.h"
#include "common/pos_options.h"
#include "platform/ui/message.h"

namespace pos::tills {

namespace {

enum { Groups, Codes, Goods };
const QString memberGrades = "0003";
constexpr Tools allTools = Tool::New | Tool::Refresh | Tool::Save | Tool::Delete;

// What head office stops or starts reaches a store by a schedule only. Until then its tills go on as before,
// but for what is over there.
void tellThatStoresGoOn(ReportScreen& screen)
{
    const db::Rows stores = readRowsToShow(R"(
        select from dc_code c join directory.ecm_store_info s using (store_idx)
        where s.brand_idx = :owner and store_use = 'Y' and use_yn <> :use and dc_cd = :code
          and not exists (select from erp_schedule join erp_schedule_type1_store using (schedule_idx)
                                                   join erp_schedule_type2_dccode using (schedule_idx)
                          where schedule_state = 'READY' and (store_idx, dc_cd) = (c.store_idx, c.dc_cd))
          and (:use = 'Y' or (select coalesce(bool_or(end_ymd >= current_date or end_ymd is null), true)
                              from dc_master m where (m.store_idx, m.dc_cd) = (c.store_idx, c.dc_cd)))
        limit 1)",
                                           {{"owner", screen.valueOf("owner")},
                                            {"code", currentText(screen, Codes, "dc_cd")},
                                            {"use", currentText(screen, Codes, "use_yn")}});
    if (!stores.isEmpty()) ShowMsg("매장에는 '할인코드관리(프랜차이즈)'로 전송할 때 적용됩니다.");
}

void editCode(ReportScreen& screen, bool isNew)
{
    const auto group = screen.grid(Groups).currentRow();
    const QString code = isNew ? QString() : currentText(screen, Codes, "dc_cd"),
                  use = currentText(screen, Codes, "use_yn");
    if (!screen.rowWanted(isNew ? Groups : Codes) || !group) return;
    const QString kind = group->text("sep_cd");
    if (kind != "COUP" && kind != "USER")
        return ShowMsg(group->text("dcgrp_nm") +
                       (isNew ? "는 등록이 불가능합니다." : "는 수정이 불가능합니다."));
    const QString saved =
        OpenDiscountCodeDialog(screen.valueOf("owner"), group->text("dcgrp_cd"), kind == "USER", code);
    if (saved.isEmpty()) return;
    screen.refresh(Codes);
    screen.grid(Codes).goTo({{"dc_cd", saved}});
    if (!isNew && currentText(screen, Codes, "use_yn") != use) tellThatStoresGoOn(screen);
}

void switchCode(ReportScreen& screen, const QString& use)
{
    const auto finds = [&](const char* statement, const db::Row& code) {
        return !readRows(statement, {{"use_yn", use},
                                     {"dcgrp_cd", code.text("dcgrp_cd")},
                                     {"owner", code.text("store_idx")},
                                     {"dc_cd", code.text("dc_cd")}})
                    .isEmpty();
    };
    const auto current = screen.grid(Codes).currentRow();
    if (current && current->isYes("use_yn") && !finds(holdersOfStopped, *current) &&
        finds(usersOfStopped, *current) && !agrees(codeIsUsed))
        return;
    switchUse(screen, Codes, tillRows("dc_code", "dc_cd"), use, [&](const db::Row& code) {
        if (finds(holdersOfStopped, code)) throw Refusal(gradeIsHeld);
    });
    if (current && currentText(screen, Codes, "use_yn") != current->text("use_yn"))
        tellThatStoresGoOn(screen);
}

// Stores leave the goods of head office's codes alone.
bool mayChangeGoods(ReportScreen& screen, int list, const QString& verb)
{
    if (!screen.rowWanted(list)) return false;
    const bool isRefused = IsStoreLogin() && currentText(screen, Codes, "dc_cd").toInt() > 700000;
    if (isRefused) ShowMsg("프랜차이즈 코드이므로 " + verb + "할 수 없습니다.");
    return !isRefused;
}

void editGoods(ReportScreen& screen, bool isNew)
{
    if (!(isNew ? mayChangeGoods(screen, Codes, "등록") : mayChangeGoods(screen, Goods, "수정"))) return;
    const QString saved = OpenDiscountGoodsDialog(
        screen.valueOf("owner"), currentText(screen, Codes, "dcgrp_cd"), currentText(screen, Codes, "dc_cd"),
        isNew ? QString() : currentText(screen, Goods, "dcmst_cd"));
    if (saved.isEmpty()) return;
    screen.refresh(Goods);
    screen.grid(Goods).goTo({{"dcmst_cd", saved}});
}

void removeGoods(ReportScreen& screen)
{
    if (mayChangeGoods(screen, Goods, "삭제")) screen.remove(Goods);
}

void goToSought(ReportScreen& screen)
{
    Filter* sought = screen.filters(Codes).find("sought");
    const db::Rows codes = readRowsToShow("select dcgrp_cd, dc_cd from dc_code where store_idx = :owner "
                                          "and has_text(dc_nm, :sought) order by 1, dc_nm limit 1",
                                          {{"owner", screen.valueOf("owner")}, {"sought", sought->text()}});
    sought->reset();
    if (codes.isEmpty()) return;
    screen.search();
    screen.grid(Groups).goTo({{"dcgrp_cd", codes.first().text("dcgrp_cd")}});
    screen.grid(Codes).goTo({{"dc_cd", codes.first().text("dc_cd")}});
}

List codeList()
{
    constexpr grid::Format rate = grid::Money.places(1).wide(44);
    QList<Action> actions =
        QList<Action>{{"BtnNewCode", "등록", gated([](ReportScreen& screen) { editCode(screen, true); })},
                      {"BtnEditCode", "수정", gated([](ReportScreen& screen) { editCode(screen, false); })}} +
        useButtons(switchCode);
    for (Action& action : actions)
        action.shown = [](ReportScreen& screen) { return screen.tools() == allTools; };
    return {.name = "GridCodes",
            .filled = List::ByRow,
            .columns = {{"dc_cd", "구분", grid::Centre.wide(60)},
                        {"dc_nm", "명칭"},
                        {"add_p1", "현금", rate},
                        {"add_p2", "카드", rate},
                        {"add_p3", "외상", rate},
                        {"add_p4", "현금영수증", rate},
                        {"add_p5", "임의포인트", rate},
                        {"add_p6", "기타", rate},
                        {"sw_title", "선택"},
                        useColumn("사용여부", "중지")},
            .statement = R"(
                select *, case use_sw when 1 then concat('무료포인트', use_p1) when 2 then concat('할인', use_p2)
                                      when 3 then concat('포인트사용시점', use_p3) end as sw_title
                from dc_code where store_idx = :owner and dcgrp_cd = :dcgrp_cd order by dc_nm)",
            .key = {"dc_cd"},
            .filters = {filter::text("sought", "OptionName", "명칭", {.width = 160, .limit = 40})},
            .actions = actions,
            .onEnter = goToSought};
}

List goodsList()
{
    constexpr grid::Format brief = grid::Centre.wide(64);
    return {
        .name = "GridGoods",
        .filled = List::ByRow,
        .columns = {{"st_ymd", "시작일자", grid::Day},
                    {"end_ymd", "종료일자", grid::Day},
                    {"st_clock", "시작시간", brief},
                    {"end_clock", "종료시간", brief},
                    {"dc_gb_txt", "할인구분", brief},
                    {"dc_amt_text", "할인율/액", grid::Money},
                    {"num_chk", "쿠폰번호체크유무", brief},
                    {"tot_use_num", "쿠폰사용갯수", grid::Count},
                    {"rep_gb_txt", "상품권환급구분", brief},
                    {"rep_rate_text", "환급율/액", grid::Money},
                    {"day_num", "일 적용상품갯수", grid::Count},
                    {"notetext", "내용"}},
        .statement = R"(
                select m.*, to_char(st_time, 'HH24:MI:SS') as st_clock, to_char(end_time, 'HH24:MI:SS') as end_clock,
                       case dc_gb when '1' then '금액' when '2' then '율' else '미지정' end as dc_gb_txt,
                       case rep_gb when '1' then '금액' when '2' then '율' else '미지정' end as rep_gb_txt,
                       round(dc_amt * case dc_gb when '2' then 100 else 1 end) as dc_amt_text,
                       round(rep_rate * case rep_gb when '2' then 100 else 1 end) as rep_rate_text,
                       coalesce(inverse_yn, 'N') as excludes, prod_l1_nm, prod_l2_nm, prod_l3_nm, prod_nm
                from dc_master m
                left join pi_1 a on a.store_idx = m.store_idx and a.prod_l1_cd = prodl1cd
                left join pi_2 b on b.store_idx = m.store_idx and b.prod_l1_cd = prodl1cd and b.prod_l2_cd = prodl2cd
                left join pi_3 c on c.store_idx = m.store_idx and c.prod_l2_cd = prodl2cd and c.prod_l3_cd = prodl3cd
                left join pi_master g on g.store_idx = m.store_idx and g.prod_cd = prodcd
                where m.store_idx = :owner and dcgrp_cd = :dcgrp_cd and upper(dc_cd) = upper(:dc_cd)
                  and m.use_yn is distinct from 'N' -- dropped by head office; kept for the tills
                order by dcmst_cd)",
        .key = {"dcmst_cd"},
        .band = 1,
        .remove = Removal{
            .statement =
                "delete from dc_master where store_idx = :owner and dc_cd = :dc_cd and dcmst_cd = :dcmst_cd",
            .done = "정상적으로 삭제되었습니다."}};
}

const Report& discounts()
{
    static const Report report{
        .name = "TfmDiscountCode",
        .title = "할인코드 관리",
        .filters = {filter::owner()},
        .lists = {{.name = "GridGroups",
                   .columns = {{"dcgrp_nm", "구분명칭"}},
                   .statement = "select * from dc_groupcode where store_idx = :owner order by dcgrp_cd",
                   .key = {"dcgrp_cd"}},
                  codeList(),
                  goodsList()},
        .tools = allTools,
        .commands = {{Tool::New, gated([](ReportScreen& screen) { editGoods(screen, true); })},
                     {Tool::Save, gated([](ReportScreen& screen) { editGoods(screen, false); })},
                     {Tool::Delete, gated(removeGoods)}},
        .searchedBy = {"owner"}};
    return report;
}

class TfmDiscountCode : public ReportScreen {
  public:
    TfmDiscountCode() : ReportScreen(discounts())
    {
        QList<Field> grade = benefitFields() + rateFields("기타", "% 적립");
        grade.first().group("고객설정");
        Form* benefits = addPanel("PanelGrade", Codes, Qt::BottomEdge, grade);
        addPanel("PanelDetail", Goods, Qt::TopEdge, detailFields());
        pane::follow(grid(Groups), benefits, [this, benefits](const std::optional<db::Row>& group) {
            benefits->setVisible(group && group->integer("user_sw") == 1);
            const bool isShared = group && group->text("dcgrp_cd") == memberGrades && IsStoreLogin() &&
                                  IsIntegratedMemberStore(GetStoreIdx());
            setTools(isShared ? Tools() : allTools);
            updateActions();
        });
        search();
    }

  private:
    // Shows the current row of a list, above or below it.
    Form* addPanel(const char* name, int list, Qt::Edge edge, const QList<Field>& fields)
    {
        auto* form = new Form(fields);
        form->setObjectName(name);
        form->setViewOnly(true);
        addTo(list, edge, form);
        pane::follow(grid(list), form, [form](const std::optional<db::Row>& row) {
            row ? form->load(*row) : form->startNew();
        });
        return form;
    }

    QList<Field> detailFields()
    {
        // Such a grade has a percentage of its own.
        const auto isUnused = [this](const Form&) {
            return currentText(*this, Groups, "user_sw") == "1" && currentText(*this, Codes, "use_sw") == "2";
        };
        const auto words = [](const char* column, const QString& label, const QString& empty = {}) {
            return Field(column, label, 12).initially(empty).beside();
        };
        const auto number = [](const char* column, const QString& label) {
            return Field(column, label, Field::Number).initially("0").beside();
        };
        return {Field("st_ymd", "시작일자", 12),
                words("end_ymd", "종료일자"),
                words("st_clock", "시작시간", "00:00:00"),
                words("end_clock", "종료시간", "00:00:00"),
                Field("num_chk", "쿠폰번호 체크유무", 12).initially("Y"),
                number("tot_use_num", "쿠폰사용개수"),
                words("dc_gb_txt", "할인구분", "금액").hiddenWhen(isUnused),
                number("dc_amt_text", "할인 율/액").hiddenWhen(isUnused),
                Field("rep_gb_txt", "상품권 환급구분", 12).initially("금액"),
                number("rep_rate_text", "환급 율/액"),
                number("day_num", "적용상품개수"),
                words("excludes", "제외상품", "N"),
                Field("prod_l1_nm", "대그룹", 12),
                words("prod_l2_nm", "중그룹"),
                words("prod_l3_nm", "소그룹"),
                Field("prod_nm", "상품").beside(),
                Field("notetext", "내용")};
    }
};

} // namespace

void ShowDiscountCodeForm()
{
    openScreen("TfmDiscountCode", [] { return new TfmDiscountCode; });
}

} // namespace pos::tills
