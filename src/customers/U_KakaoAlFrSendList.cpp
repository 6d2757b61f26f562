#include "common/dm.h"
#include "common/messenger.h"
#include "customers/histories.h"
#include "customers/screens.h"
#include "platform/ui/message.h"

namespace customers {

using namespace grid;

static bool hasLog(ReportScreen& screen)
{
    if (!IsServerConnected(false)) return true; // the search says so
    const QString year = screen.valueOf("year"), month = screen.valueOf("mm");
    const int missing = year.isEmpty() ? 1 : KakaoTableExists(year, month, month) == 0 ? 2 : 0;
    if (missing) ShowMsg(QString("기간에 해당 데이터가 존재하지 않습니다(%1).").arg(missing));
    return !missing;
}

// A month without a log leaves the list as it is.
static void search(ReportScreen& screen)
{
    if (hasLog(screen)) screen.search();
}

static void showText(ReportScreen&, const db::Row& row, const QByteArray& field)
{
    if (field == "MESSAGE") ShowMsg(row.text("msg"));
}

ReportScreen* ShowKakaoAlFrSendListForm()
{
    return showReport({
        .name = "TfmKakaoAlFrSendList",
        .title = "KAKAO 알림/친구 전송 이력 조회",
        .filters = {logMonth({.years = kakaoYearChoices(), .log = "kakao_log_", .label = "검색 기간"})},
        .lists = {{
            .name = "DBAdvGrid1",
            .title = "KAKAO 사용 목록",
            .columns = {Column("FRAN_OR_VENDOR", "구분", Centre.wide(70))
                            .named({{"F", "프랜차이즈"}, {"S", "매장"}}),
                        {"FRANCHISE_NM", "프랜/지사명", Text.wide(100)},
                        {"STORE_NM", "매장명", Text.wide(80)},
                        {"US_NAME", "사용자", Centre.wide(60)},
                        {"MSGKEY", "MSGKEY", Centre.wide(70)},
                        {"REG_DATE", "등록일자", Moment},
                        Column("AL_FR", "알림/친구", Centre.wide(60))
                            .named({{"AL", "알림톡"}, {"FR", "친구톡"}}, "기타"),
                        {"SUBJECT", "전송 제목", Text.wide(80)},
                        {"PHONE", "전화번호", Centre},
                        {"TEMPLATE_TITLE", "템플릿 제목", Text.wide(100)},
                        Column("MESSAGE", "내용", Text.wide(220)).marked(),
                        {"RESULT", "전송결과", Centre.wide(60)},
                        {"COMMENTS", "실패 사유"},
                        Column("PAY_TYPE", "요금제", Centre.wide(50))
                            .named({{"20", "선불"}, {"30", "후불"}}, "기타"),
                        {"COST", "금액", Quantity.wide(50)},
                        {"REFUND", "실패정산", Centre.wide(60)}},
            // The log holds the messages of all chains, and its rule costs more than looking up the own ones:
            // all at once, as it may lie on another server. The database always expects few of them, and only
            // a full join never compares each with each; `is not null` in place of `concat` would undo it.
            .statement = R"(
                with own as materialized (
                    select c.*, u.franchise_idx, u.us_store_idx, u.us_name
                    from message.send_cost_info_kakao c join directory.erp_user u on u.us_idx = c.user_idx
                    where u.franchise_idx = :franchise
                      and (c.fran_or_vendor = 'S' and u.us_store_idx = :own_store or c.fran_or_vendor = 'F' and :own_store is null))
                select c.fran_or_vendor, f.franchise_nm, s.store_nm, c.us_name, l.msgkey, c.reg_date,
                       coalesce(c.al_fr, '?') as al_fr, l.subject, l.phone, l.msg, on_one_line(l.msg) as message,
                       coalesce(t.template_title, '템플릿 오류') as template_title,
                       case l.rslt when '100' then '성공' else '실패' end as result, r.comments,
                       coalesce(c.pay_type, '?') as pay_type,
                       case c.al_fr when 'AL' then c.cost_vfs_al else c.cost_vfs_fr end as cost,
                       case when l.rslt is distinct from '100' and c.etc1 = 0 then '정산대기' end as refund
                from own c
                full join (select * from :log where msgkey = any(array(select msgkey from own))) l using (msgkey)
                left join directory.ecm_franchise f using (franchise_idx)
                left join directory.ecm_store_info s on c.fran_or_vendor = 'S' and s.store_idx = c.us_store_idx
                left join message.msg_result_code_kakao r on r.rslt_code = l.rslt
                left join (select template_code, min(coalesce(template_title, '')) as template_title
                           from message.kakao_al_template group by 1) t on t.template_code = l.alim_templatecode
                where concat(l.msgkey) <> ''
                order by length(l.msgkey) desc, l.msgkey desc)",
            .key = {"MSGKEY"},
            .excel = "KAKAO알림친구전송이력조회_%today%",
            .sheet = "%today%",
            .excelToReport = true,
            .onRow = showText,
        }},
        .actions = {{"BtnOpen", "조회", search}},
        .commands = {{Tool::Refresh, search}},
        .check = hasLog,
        .searchButton = nullptr,
    });
}

} // namespace customers
