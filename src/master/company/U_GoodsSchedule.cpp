#include "common/choices.h"
#include "common/lookups.h"
#include "master/company/screens.h"
#include "master/company/U_ScheduleRegister.h"
#include "master/company/words.h"
#include "platform/ui/message.h"
#include "subjects/filters.h"

using namespace master::company;

// Goods, discount codes or selection menus of a brand that reach some of its stores at a set time. These
// windows prepare them; the database's job_schedules carries them out.
namespace {

struct Schedules {
    const char* name;
    QString title;
    QString noun; // "상품": "상품예약", "상품 예약 목록"
    ScheduleEditor editor;
    List items;
    bool knowsWorking = false; // tells the state "WORKING" apart, and protects it
    bool hasPeriod = true;     // else all are listed, the oldest first
};

List goodsOfStore(const QString& title)
{
    return {.name = "DBAdvGrid3",
            .title = title,
            .filled = List::ByRow,
            .columns = {{"PROD_NM", "상품명", grid::Text.wide(240)}},
            .statement = R"(
                select p.prod_nm from :items i join pi_master p using (prod_cd)
                where i.schedule_idx = :schedule_idx and p.store_idx = :store_idx
                order by p.prod_nm)",
            .band = 1};
}

List discountsOfBrand()
{
    return {.name = "DBAdvGrid3",
            .title = "선택 할인코드 목록",
            .filled = List::ByRow,
            .of = "DBAdvGrid1",
            .columns = {{"DCGRP_NM", "그룹명"}, {"DC_NM", "할인명"}},
            .statement = R"(
                select g.dcgrp_nm, c.dc_nm
                from erp_schedule_type2_dccode i
                join dc_code c using (dcgrp_cd, dc_cd) join dc_groupcode g using (store_idx, dcgrp_cd)
                where i.schedule_idx = :schedule_idx and store_idx = :brand_idx
                order by c.dc_nm)",
            .band = 1};
}

bool mayDelete(const db::Row& schedule, bool knowsWorking)
{
    const Choices brands = brandChoices();
    if (std::ranges::find(brands, schedule.text("brand_idx"), &Choice::code) == brands.end())
        return refuse("권한이 없습니다.");
    const QString state = schedule.text("schedule_state");
    if (knowsWorking && state != "READY") return refuse("진행 또는 완료된 항목은 삭제할 수 없습니다.");
    if (state == "DONE") return refuse("완료된 항목은 삭제할 수 없습니다.");
    if (!agrees("삭제하시겠습니까?")) return false;
    const bool hasMoved =
        knowsWorking && ExecScalarInt("select count(*) from erp_schedule "
                                      "where schedule_idx = :key and schedule_state <> 'READY'",
                                      {{"key", schedule.text("schedule_idx")}}) > 0;
    return !hasMoved || refuse("진행 또는 완료된 상태이므로 삭제가 불가능합니다.");
}

List schedulesOf(const Schedules& kind)
{
    QList<grid::Code> states{{"READY", "예약대기"}, {"DONE", "완료"}};
    if (kind.knowsWorking) states += grid::Code{"WORKING", "진행중"};
    const auto edit = [kind](ReportScreen&, const std::optional<db::Row>& row) {
        if (!row || row->text("schedule_state") == "READY")
            return OpenScheduleEditor(kind.editor, row ? row->text("schedule_idx") : QString());
        ShowMsg(kind.knowsWorking ? "진행 또는 완료된 항목입니다." : "완료된 항목입니다.");
        return QString();
    };
    return {
        .name = "DBAdvGrid1",
        .title = kind.noun + " 예약 목록",
        .columns = {grid::Column("SCHEDULE_STATE", "상태", grid::Centre).named(states, "미지정"),
                    grid::Column("SCHEDULE_TYPE", "구분", grid::Centre)
                        .named({{QString::number(kind.editor.type), kind.noun + "예약"}}),
                    {"NOTIFY_DATE", "적용날짜", grid::Moment},
                    {"SCHEDULE_TITLE", "제목", grid::Text.wide(200)},
                    {"US_NAME", "등록자", grid::Centre},
                    {"CREATE_DATE", "작성날짜", grid::Moment},
                    {"MODIFY_DATE", "수정날짜", grid::Moment}},
        .statement = R"(
            select s.*, u.us_name
            from erp_schedule s join directory.erp_user u on u.us_idx = s.create_user
            where s.franchise_idx = :franchise and s.schedule_type = :type and (s.schedule_state = :state or :state is null)
              and (s.notify_date::date between :from and :to or :from is null)
            order by s.schedule_idx)",
        .key = {"SCHEDULE_IDX"},
        .order = List::Order{"NOTIFY_DATE", kind.hasPeriod ? Qt::DescendingOrder : Qt::AscendingOrder},
        .pane = atMost({240, 0}, pane::text("EditScheduleNote", "설명", "schedule_note")),
        .edit = edit,
        .remove = Removal{.statement = R"(
            with schedule as (delete from erp_schedule where schedule_idx = :schedule_idx and schedule_state = :schedule_state
                              returning schedule_idx),
                 stores as (delete from erp_schedule_type1_store where schedule_idx in (table schedule)),
                 items as (delete from :items where schedule_idx in (table schedule))
            table schedule)",
                          .question = {},
                          .done = "삭제 작업이 성공하였습니다.",
                          .failed = "삭제 작업이 실패하였습니다.",
                          .check =
                              [kind](ReportScreen& screen, const db::Row& row) {
                                  return isInFirstList(screen, row) && mayDelete(row, kind.knowsWorking);
                              }},
    };
}

void show(const Schedules& kind)
{
    Choices states{{"READY", "대기"}, {"DONE", "완료"}, {"", "전체"}};
    if (kind.knowsWorking) states.insert(1, {"WORKING", "진행"});
    QList filters{filter::choice("state", "OptionState", "상태 선택", states, "READY")};
    if (kind.hasPeriod) filters += filter::period({.label = "적용 기간", .firstDay = -15, .lastDay = 30});
    const List stores{.name = "DBAdvGrid2",
                      .title = "선택 매장 목록",
                      .filled = List::ByRow,
                      .columns = {{"STORE_NM", "매장명", grid::Text.wide(240)}},
                      .statement = R"(
                          select store_idx, s.store_nm from erp_schedule_type1_store join store_scope(:user) s using (store_idx)
                          where schedule_idx = :schedule_idx order by s.store_nm)",
                      .key = {"STORE_IDX"},
                      .band = 1};
    showReport({
        .name = kind.name,
        .title = kind.title,
        .filters = filters,
        .lists = {schedulesOf(kind), stores, kind.items},
        .tools = Tools(Tool::New) | Tool::Refresh | Tool::Save | Tool::Delete,
        .given = {{"type", kind.editor.type},
                  {"items", db::Name(kind.editor.items->stored.table)},
                  {"from", nullptr},
                  {"to", nullptr}},
        .fillsAtOnce = true,
        .refusesStores = true,
        .searchedBy = {"state"},
    });
}

} // namespace

void ShowGoodsScheduleForm()
{
    show({.name = "TfmGoodsSchedule",
          .title = "상품 관리",
          .noun = "상품",
          .editor = {1, "TfmScheduleRegister", "상품 스케줄 등록", &scheduledGoods},
          .items = goodsOfStore("선택 상품 목록"),
          .knowsWorking = true});
}

void ShowDcCodeScheduleForm()
{
    show({.name = "TfmDcCodeSchedule",
          .title = "할인코드 관리",
          .noun = "할인코드",
          .editor = {2, "TfmScheduleRegisterDcCode", "할인코드 스케줄 등록", &scheduledDiscounts},
          .items = discountsOfBrand()});
}

void ShowPiSltItemScheduleForm()
{
    show({.name = "TfmPiSltItemSchedule",
          .title = "선택메뉴 관리",
          .noun = "선택메뉴",
          .editor = {3, "TfmScheduleRegisterPiSltItem", "선택메뉴 스케줄 등록", &scheduledMenuItems},
          .items = goodsOfStore("선택 메뉴 목록"),
          .hasPeriod = false});
}
