#include "boards/screens.h"
#include "common/lookups.h"
#include "screen/forms/form.h"
#include "screen/reports/report.h"

static MakeFilter stateBoxes()
{
    Choices states;
    QStringList ticked;
    for (const db::Row& state : readRowsToShow(
             "select * from local_option_list where option_type = 'AS_STATE' order by option_seq")) {
        states += {state.text("option_cd"), state.text("option_nm")};
        if (state.text("option_default") != "0") ticked += states.last().code;
    }
    return filter::checks("states", "Option_State", "접수상태", states, ticked);
}

// Takes the place of the grid, which has just the one row.
static QWidget* requestFields(grid::Grid& request)
{
    auto* form = new Form({
        Field("as_idx", "인덱스"),
        Field("as_state_text", "접수상태"),
        Field("brand_nm", "브랜드명"),
        Field("as_store_idx", "코드"),
        Field("store_nm", "매장명"),
        Field("as_user_nm", "신청자"),
        Field("as_user_telno", "신청자전화"),
        Field("as_create_date", "등록날자"),
        Field("mng_employee_nm", "담당자").groupBeside({}),
        Field("employee_telno", "담당자전화"),
        Field("employee_cpno", "담당자휴대"),
        Field("as_claim_text", "유 / 무상"),
        Field("as_visit_yn_text", "방문여부"),
        Field("as_visit_date", "방문예정날자"),
        Field("employee_nm", "처리자명"),
        Field("as_done_date", "처리날자"),
        Field("as_text", "접수내용", Field::Memo).lines(5).groupBeside({}),
        Field("as_reply", "답변내용", Field::Memo).lines(5),
    });
    form->setViewOnly(true);
    pane::follow(request, form, [form](const auto& row) { row ? form->load(*row) : form->clear(); });
    request.hide();
    return form->scrolling();
}

void ShowAsAcceptanceForm()
{
    const char* const requests = "DBGridEcmAsAcceptance";
    showReport({
        .name = "TfmAsAcceptance",
        .title = "A/S 접수관리",
        .filters = {stateBoxes()},
        .lists =
            {
                {.name = requests,
                 .title = "신청 목록",
                 .columns = {{"AS_STATE_TEXT", "접수상태", grid::Centre.wide(66)},
                             {"AS_CREATE_DATE", "등록날자", grid::Moment},
                             {"BRAND_NM", "브랜드명", grid::Text.wide(90)},
                             {"STORE_NM", "매장명", grid::Text.wide(90)},
                             {"AS_USER_NM", "신청자", grid::Centre.wide(66)},
                             {"AS_TEXT", "접수내용"},
                             {"AS_USER_TELNO", "신청자전화", grid::Centre},
                             {"AS_DONE_DATE", "처리날자", grid::Day},
                             {"MNG_EMPLOYEE_NM", "담당자", grid::Centre.wide(66)},
                             {"AS_REPLY", "답변내용"},
                             {"AS_CLAIM_TEXT", "유 / 무상", grid::Centre.wide(66)},
                             {"AS_VISIT_YN_TEXT", "방문여부", grid::Centre.wide(66)},
                             {"AS_VISIT_DATE", "방문예정날자", grid::Day},
                             {"EMPLOYEE_NM", "처리자명", grid::Centre.wide(66)}},
                 .statement = R"(
                 select * from service_request
                 where franchise_idx = :franchise and as_store_idx not in (select hidden_stores(:user))
                   and (as_state = any(:states::text[]) or cardinality(:states) = 0)
                 order by as_create_date desc)",
                 .key = {"AS_IDX"}},
                {.name = "GridRequest",
                 .filled = List::ByRow,
                 .columns = {{"AS_IDX", "인덱스"}},
                 .statement = "select * from service_request where as_idx = :as_idx",
                 .tab = "기본정보",
                 .pane = requestFields},
                {.name = "GridQuestionItems",
                 .filled = List::ByRow,
                 .of = requests,
                 .columns = {{"ASL_NM", "대분류명"}, {"ASM_NM", "항목", grid::Text.wide(300)}},
                 .statement = R"(
                 select asl_nm, asm_nm
                 from directory.esv_as_middle join directory.esv_as_large on asl_idx = asm_asl_idx
                 where strpos(:as_category, asm_idx) > 0
                 order by asl_seq, asm_seq)",
                 .tab = "문의 항목"},
                {.name = "GridWorkers",
                 .filled = List::ByRow,
                 .of = requests,
                 .columns = {{"ASE_WORK_TYPE_TEXT", "작업구분", grid::Centre},
                             {"EMPLOYEE_NM", "담당자", grid::Centre},
                             {"ASE_CREATE_DATE", "작업날자", grid::Moment}},
                 .statement = R"(
                 select option_nm as ase_work_type_text, employee_nm, ase_create_date
                 from directory.esv_store_as_employee
                 left join directory.ecm_employee on employee_idx = ase_employee_idx
                 left join local_option_list on option_type = 'AS_WORK' and option_cd = ase_work_type
                 where ase_as_idx = :as_idx
                 order by ase_create_date desc)",
                 .tab = "담당 정보"},
                {.name = "GridConsultNotes",
                 .filled = List::ByRow,
                 .of = requests,
                 .columns = {{"ASC_CREATE_DATE", "등록날자", grid::Moment},
                             {"EMPLOYEE_NM", "작성자", grid::Centre},
                             {"ASC_TITLE", "제목", grid::Text.wide(240)}},
                 .statement = R"(
                 select asc_create_date, employee_nm, asc_title, asc_note
                 from directory.esv_store_as_consult left join directory.ecm_employee on employee_idx = asc_employee_idx
                 where asc_as_idx = :as_idx
                 order by asc_create_date desc)",
                 .tab = "상담내역",
                 .pane = pane::text("ConsultNote", {}, "asc_note")},
            },
        .tools = Tool::Refresh,
        .search = "검색",
        .searchButton = "bsSkinButton1",
        .fillsAtOnce = true,
        .searchedBy = {"*"},
        .tabsName = "WorkTab",
    });
}
