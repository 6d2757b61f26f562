#include "master/materials/screens.h"
#include "master/materials/words.h"

using namespace master::materials;

// The stores on a course aren't offered what is blocked on it.
static constexpr auto block = R"(
    insert into ecm_jaje_baesongcourse (franchise_idx, baesongcourse_code, jaje_code, baesongcourse_type, reg_date)
    select :franchise, :baesongcourse_code, unnest(:keys::text[]), 'Y', sysdate()
    on conflict (franchise_idx, baesongcourse_code, jaje_code) do update set baesongcourse_type = 'Y')";
static constexpr auto unblock = R"(
    delete from ecm_jaje_baesongcourse
    where franchise_idx = :franchise and baesongcourse_code = :baesongcourse_code and jaje_code = any(:keys))";

static bool hasCourses(ReportScreen& screen)
{
    return screen.rowWanted(0, "배송코스가 존재하지 않습니다.").has_value();
}

static void LoadCourseJajeList(ReportScreen& screen)
{
    if (hasCourses(screen)) screen.follow(1);
}

static void ToggleCourseJajeBlock(ReportScreen& screen, const db::Row& row, const QByteArray& field)
{
    if (field == "BAESONGCOURSE_TYPE_TXT")
        turning(1, "baesongcourse_type_txt", block, unblock)(screen, row, field);
}

static std::function<void(ReportScreen&)> ApplyCourseJajeBlock(const char* statement)
{
    return [statement](ReportScreen& screen) {
        if (hasCourses(screen))
            carryOut(
                {.statement = statement,
                 .question = screen.expand("선택하신 자재를 %baesongcourse_name% 으로 적용하시겠습니까?", 1),
                 .nothing = "자재가 존재하지 않습니다."},
                screen, 1);
    };
}

void ShowBaesongForJajeForm()
{
    showReport({
        .name = "TfmBaesongForJaje",
        .title = "배송코스 별 자재 발주",
        .filters = {},
        .lists = {{.name = "DBAdvGrid1",
                   .title = "배송코스 목록",
                   .columns = {{"BAESONGCOURSE_CODE", "코드", Centre.wide(56)},
                               {"BAESONGCOURSE_NAME", "배송코스명", Text.wide(160)}},
                   .statement = R"(
                select distinct baesongcourse_code, baesongcourse_name from ecm_baesongcourse
                where franchise_idx = :franchise order by baesongcourse_code)",
                   .key = {"BAESONGCOURSE_CODE"}},
                  {.name = "DBAdvGrid2",
                   .title = "자재 목록",
                   .filled = List::ByClick,
                   .columns = Columns{Column::tick(), {"JAJE_NAME", "자재명", Text.wide(240)}} +
                              classColumns() +
                              Columns{Column("BAESONGCOURSE_TYPE_TXT", "발주불가", Centre).marked()},
                   .statement = R"(
                select jaje_code, jaje_name, jaje_l1_nm, jaje_l2_nm, jaje_l3_nm,
                       case baesongcourse_type when 'Y' then '발주불가' end as baesongcourse_type_txt
                from find_materials(:franchise, :brand, :class_1, :class_2, :class_3, :material, :use)
                left join (select * from ecm_jaje_baesongcourse where baesongcourse_code = :baesongcourse_code) b
                    using (franchise_idx, jaje_code)
                order by jaje_name)",
                   .key = {"JAJE_CODE"},
                   .onDoubleClick = ToggleCourseJajeBlock,
                   .filters = {brandFilter(), filter::emptying(filter::materialClasses()), nameFilter(),
                               filter::emptying(useFilter())},
                   .actions = {{"BtnOpen", "조회", LoadCourseJajeList},
                               {"BtnBlock", "불가 적용", ApplyCourseJajeBlock(block)},
                               {"BtnUnblock", "불가 취소", ApplyCourseJajeBlock(unblock)}}}},
        .tools = Tool::Refresh,
        .commands = {{Tool::Refresh, LoadCourseJajeList}},
        .searchButton = nullptr,
        .fillsAtOnce = true,
        .refusesStores = true,
    });
}
