// The two boards on which stores write to head office.
#include "boards/screens.h"
#include "boards/words.h"
#include "common/choices.h"
#include "subjects/filters.h"

using namespace boards;

static QList<MakeFilter> storeFilters()
{
    return {filter::brand(), filter::store(), filter::text("words", "OptionNote", "내용"), searchedDays()};
}

void ShowOpinionBoardForm()
{
    const Choices types = choicesOf(
        "select opinion_type, opinion_type_name from erp_opinion_type where use_yn = 'Y' order by 1", {},
        "전체");
    showReport(boardReport(opinions, "TfmOpinionBoard", "의견개진 게시판",
                           storeFilters() << filter::choice("type", "cbOpinionType", "접수항목", types),
                           {.name = "DBAdvGrid1",
                            .columns = {{"RNUM", "번호", grid::Count},
                                        {"STORE_NM", "매장명", grid::Text.wide(90)},
                                        {"OPINION_TYPE_NAME", "접수항목", grid::Centre},
                                        {"NOTE", "내용", grid::Text.wide(220)},
                                        {"REG_DATE", "등록일", grid::Moment}},
                            .statement = R"(
             select row_number() over (order by e.base_idx desc, e.seq) as rnum, e.*, s.store_nm, t.opinion_type_name
             from find_store_posts(:board, :franchise, :user, :brand, :named_stores, :words, :from, :to) e
             join erp_opinion_board o on o.opinion_idx = e.idx
             left join directory.ecm_store_info s on s.store_idx = e.writer_cd
             left join erp_opinion_type t on t.opinion_type = o.opinion_type
             where (o.opinion_type = :type or :type is null)
             order by rnum)",
                            .excel = "의견게진게시판_(%today%)",
                            .pane = postPane("의견개진 내용 상세보기"),
                            .paneShare = noteShare}));
}

static Choices detailTypes(const FilterBar& bar)
{
    if (bar.codeOf("type").isEmpty()) return {};
    return choicesOf(R"(select as_detail_type, as_detail_type_name from erp_afterservice_detail_type
                        where use_yn = 'Y' and as_type = :type order by 1)",
                     {{"type", bar.codeOf("type")}}, "전체");
}

static grid::Style stateColours(const db::Row& post)
{
    const QString state = post.text("as_status");
    if (state == "1") return {{255, 223, 223}, {255, 0, 0}};
    if (state == "2") return {{212, 255, 170}, {0, 128, 0}};
    if (state == "3") return {{212, 255, 255}, {0, 0, 255}};
    return {};
}

static Action SetAsStatus(const char* name, const QString& caption, const QByteArray& state)
{
    const QByteArray statement = "update erp_as_board set as_status = '" + state +
                                 "' where as_idx = :idx and as_status is not distinct from :as_status";
    const auto run = [statement](ReportScreen& screen) {
        screen.write(statement, ReportScreen::Current, 0, "작업에 실패하였습니다.");
    };
    return {.name = name, .caption = caption, .run = run, .enabled = hasRow()};
}

void ShowASBoardForm()
{
    const Choices types = choicesOf(
        "select as_type, as_type_name from erp_afterservice_type where use_yn = 'Y' order by 1", {}, "전체");
    const QList<MakeFilter> filters{
        filter::choice("type", "cbASType", "구분항목", types),
        filter::choice(
            "detail",
            {.object = "cbASDetailType", .label = "상세항목", .choices = detailTypes, .after = "type"}),
        filter::choice("state", "cbASStatus", "처리상태",
                       {{"", "전체"}, {"1", "신청완료"}, {"2", "처리중"}, {"3", "AS처리완료"}})};
    showReport(boardReport(
        inquiries, "TfmASBoard", "본사소통 게시판", storeFilters() + filters,
        {.name = "DBAdvGrid1",
         .columns = {{"RNUM", "번호", grid::Count},
                     {"STORE_NM", "가족점명", grid::Text.wide(80)},
                     {"AS_TYPE_NAME", "접수항목", grid::Centre.wide(70)},
                     {"AS_DETAIL_TYPE_NAME", "상세항목", grid::Centre.wide(70)},
                     {"NOTE", "설명", grid::Text.wide(180)},
                     grid::Column("AS_STATUS_NAME", "처리상태", grid::Centre).styled(stateColours),
                     {"REG_DATE", "등록일", grid::Day}},
         .statement = R"(
             select row_number() over (order by e.base_idx desc, e.seq) as rnum, e.*, s.store_nm, t.as_type_name,
                    d.as_detail_type_name, a.as_status,
                    case a.as_status when '1' then '신청완료' when '2' then '처리중' when '3' then 'A/S처리완료' else '기타'
                    end as as_status_name
             from find_store_posts(:board, :franchise, :user, :brand, :named_stores, :words, :from, :to) e
             join erp_as_board a on a.as_idx = e.idx
             left join directory.ecm_store_info s on s.store_idx = e.writer_cd
             left join erp_afterservice_type t on t.as_type = a.as_type
             left join erp_afterservice_detail_type d on (d.as_type, d.as_detail_type) = (a.as_type, a.as_detail_type)
             where (a.as_type = :type or :type is null) and (a.as_detail_type = :detail or :detail is null)
               and (a.as_status = :state or :state is null)
             order by rnum)",
         .excel = "AS접수게시판_(%today%)",
         .pane = postPane("본사소통 내용 상세보기"),
         .paneShare = noteShare,
         .actions = {SetAsStatus("bsSkinButton1", "신청완료", "1"),
                     SetAsStatus("bsSkinButton2", "처리중", "2"),
                     SetAsStatus("bsSkinButton3", "처리완료", "3")}}));
}
