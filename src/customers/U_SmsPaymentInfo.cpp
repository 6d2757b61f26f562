#include "common/choices.h"
#include "customers/dialogs.h"
#include "customers/histories.h"
#include "subjects/filters.h"

namespace customers {

using namespace grid;

static Report payments(const Choices& years)
{
    return {
        .name = "TabPayments",
        .title = "타른캐쉬 충전내역",
        .filters = {logMonth({years, 1}),
                    filter::choice("means", "CbPayMethod1", "결제수단",
                                   {{"", "전체"}, {"SC0010", "신용카드"}, {"SC0030", "계좌이체"}}),
                    filter::choice("paid", "CbRsltType1", "결과",
                                   {{"", "전체"}, {"t", "성공"}, {"f", "실패"}})},
        .lists = {{
            .name = "DBAdvGrid1",
            .columns = {{"NO", "NO", Count},
                        {"REGDATE", "결제일", Moment},
                        {"LGD_AMOUNT", "결제금액", Money},
                        {"BONUS_POINT", "보너스 캐쉬", Money},
                        {"BONUS_SMS", "보너스 SMS", Money},
                        {"CODE_NAME", "결제수단", Centre},
                        {"LGD_RESPMSG", "결과", Text.wide(260)}},
            .statement = R"(
                select row_number() over (order by lgd_idx desc) as no, regdate, lgd_amount, bonus_point, bonus_sms,
                       code_name, lgd_respmsg
                from directory.msg_payment_lgd join directory.msg_xpaycode on code = lgd_paytype
                where top_lev_idx = :franchise and user_idx = :user and regdate >= :from and regdate < :until
                  and (lgd_paytype = :means or :means is null) and ((lgd_respcode = '0000') = :paid or :paid is null)
                order by no)",
        }},
        .tools = Tool::Refresh,
        .searchButton = "btnSrch1",
    };
}

static Report conversions(const Choices& years)
{
    return {
        .name = "TabConversions",
        .title = "캐쉬전환 내역",
        .filters = {logMonth({years, 2}),
                    filter::choice("kind", "CbMsgType1", "문자종류",
                                   {{"", "전체"}, {"SMS", "SMS"}, {"LMS", "LMS"}, {"MMS", "MMS"}})},
        .lists = {{
            .name = "DBAdvGrid2",
            .columns = {{"NO", "NO", Count},
                        {"REG_DATE", "전환일", Moment},
                        {"MEX_TYPE", "문자종류", Centre},
                        {"MEX_CHANGE_USE_CASH", "사용된 캐쉬", Quantity},
                        {"MEX_CHANGE_CNT", "전환된 문자수량", Quantity},
                        {"MEX_NEW_TARNCASH", "캐쉬 잔여량", Quantity},
                        {"MEX_ORIGINAL_CNT", "전환 전 인증량", Quantity},
                        {"MEX_SMS_UNITFEE", "SMS단가", Quantity},
                        {"MEX_LMS_UNITFEE", "LMS단가", Quantity},
                        {"MEX_MMS_UNITFEE", "MMS단가", Quantity}},
            .statement = R"(
                select row_number() over (order by reg_date desc, mex_idx desc) as no, *
                from directory.msg_tarncash_change_log
                where mex_franchise_idx = :franchise and mex_store_idx = :user
                  and reg_date >= :from and reg_date < :until and (mex_type = :kind or :kind is null)
                order by no)",
        }},
        .tools = Tool::Refresh,
        .searchButton = "btnSrch2",
    };
}

bool ShowPaymentInfo(QWidget* owner)
{
    const Choices years = yearChoices(2012, true);
    return showHistories({.name = "TfmSmsPaymentInfo",
                          .title = "타른캐쉬 충전 및 사용내역",
                          .tabs = {payments(years), conversions(years)},
                          .tabsName = "bsSkinPageControl1"},
                         owner);
}

} // namespace customers
