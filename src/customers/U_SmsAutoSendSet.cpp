// The rules by which the message service writes to members by itself. They are changed here, never made.
#include "common/choices.h"
#include "common/dm.h"
#include "common/login.h"
#include "common/pos_options.h"
#include "customers/dialogs.h"
#include "customers/message_checks.h"
#include "customers/message_memo.h"
#include "customers/screens.h"
#include "platform/ui/button.h"
#include "platform/ui/message.h"
#include "screen/forms/form.h"
#include "screen/reports/report.h"

#include <QBoxLayout>
#include <QComboBox>
#include <QLineEdit>

namespace customers {

namespace {

// -- What an event offers

struct Event {
    QString unit = "시간";
    Choices comparisons = {{"H", "전"}, {"L", "후"}, {"E", "같음"}};
    Choices bases = {{"TODAY", "당일"}};
    bool hasCoupons = true;
};

Event eventOf(const Form& form)
{
    const QString title = form.value("ma_option_title");
    const Choices amounts{{"H", "이상"}, {"L", "이하"}, {"E", "같음"}};
    if (title == "생일") return {.bases = {{"TODAY", "당일"}, {"BIRTH_YMD", title}}};
    if (title == "결혼기념일") return {.bases = {{"TODAY", "당일"}, {"WED_YMD", title}}};
    if (title == "가용포인트") return {"점 ", amounts};
    if (title == "총구매액") return {"원 ", amounts};
    if (title == "방문횟수") return {"번", amounts};
    if (title == "신규고객") return {};
    if (QStringList{"등급변경", "포인트적립", "포인트차감", "배달주문", "배달계산"}.contains(title))
        return {.hasCoupons = false};
    return {.bases = {}};
}

bool isWithoutBrand(const Form& form)
{
    return form.value("ma_option_idx").mid(10, 2).toInt() >= 7;
}

// -- The form

Field number(const char* column, const char* object, const QString& label, int digits, const QString& unit)
{
    return Field(column, object, label, Field::Number).upTo(digits).optional().unit(unit);
}

QList<Field> ruleFields()
{
    return {
        Field("ma_option_title", "EdAutoOptionTitle", "자동옵션 이름", 12).readOnly(),
        Field("msg_a_o_detail_idx", "").unseen(),
        Field("ma_option_idx", "").unseen(),
        Field("ma_use_yn", "CbAutoUseYN", "자동발송 기능 사용여부", inUseOrNot).beside(),
        Field("ma_sendtype", "bsSkinCbSendType", "발송 타입 설정", Choices{{"SMS", "SMS"}, {"LMS", "LMS"}}),
        Field("ma_lms_title", "EdLMSTitle", "제목").hiddenWhen([](const Form& form) {
            return form.value("ma_sendtype") != "LMS";
        }),
        Field("ma_brand_idx", "OptionBrand", "브랜드 선택", brandChoices())
            .unit("( 선택한 브랜드의 모든 가맹점 회원이 대상입니다. )")
            .hiddenWhen(isWithoutBrand),

        Field("ma_state", "CbAutoAlrimState", "알림 사용여부", Choices{{"SEND", "사용"}, {"STOP", "미사용"}})
            .group("알림 기능 (인증량 부족시)"),
        Field("ma_restore", "CdAutoRestore", "자동발송 복구 사용여부", inUseOrNot).unit("[3시간이내 재시도]"),
        number("ma_sendcnt", "EdSendAbleSmsCnt", "SMS 인증건수", 7, "건 이하이고"),
        number("ma_sendcash", "EdSendAbleCash", "보유 캐쉬", 8, "원 이하이면 자동발송 기능을 일시중지하고")
            .decimals(1),
        Field("ma_admin_hp", "EdAutoAdminHp", "알림문자 수신번호", 20).taking("[0-9.]").unit("번으로"),
        number("ma_interval", "EdAlrimInterval", "", 4, "분 간격으로"),
        number("ma_reserve_cnt", "EdAlrimSendCnt", "", 4, "건의 알림 문자를 발송한다.").beside(),
        Field("ma_alrimmsg", "EdAlrimMsg", "알림문자 메시지", 40),

        number("ma_schedule_period", "EdSchedulePeriod", "자동발송 주기", 3, "일 주기로 발송")
            .group("자동발송 기능설정"),
        Field("schedule_hour", "OptionReserveHour", "자동발송 적용 시간", twoDigitChoices(3, 21)).unit("시"),
        Field("schedule_minute", "OptionReserveMinute", "", twoDigitChoices(0, 50, 10)).unit("분").beside(),
        Field("ma_reply_no", "EdCallBack", "회신번호", 20).taking("[0-9.]"),
        Field("ma_coupon_yn", "CbCouponYN", "쿠폰발송 사용여부", inUseOrNot)
            .initially("N")
            .closedWhen(isWithoutBrand),
        Field("ma_coupon_dccode", "CbCouponDcCode", "쿠폰적용 할인코드")
            .after("ma_brand_idx",
                   [](const Form& form) { return couponChoices(form.value("ma_brand_idx"), "선택"); }),
        number("ma_coupon_expirydate", "EdCouponExpiryDate", "쿠폰유효기간(발송일기준)", 3, "일"),

        Field("event", "CbCombineList", "", 8).readOnly().unit("를 기준으로").group("검색 조건설정"),
        number("ma_compare_data", "EdCompareData", "", 9, "시간").decimals(1).beside(),
        Field("ma_compare_scope", "CbCompareScope", "")
            .offering([](const Form& form) { return eventOf(form).comparisons; })
            .unit("인 회원에게")
            .beside(),
        Field("ma_reserve_column", "CbRsvScopeList", "")
            .offering([](const Form& form) { return eventOf(form).bases; })
            .unit("기준"),
        number("ma_reserve_day", "EdReserverDay", "", 3, "일").beside(),
        Field("ma_reserve_opt", "CbReserverScope", "", Choices{{"B", "전"}, {"A", "후"}}).beside(),
        Field("reserve_hour", "CbReserverHour", "", twoDigitChoices(7, 21)).unit("시"),
        Field("reserve_minute", "CbReserverMinute", "", twoDigitChoices(0, 59))
            .unit("분에 받을 수 있게 설정")
            .beside(),
    };
}

// A stored code that its list lacks is no choice.
bool isChosen(const Form& form, const char* column)
{
    return form.chosen(column) && !form.value(column).isEmpty();
}

Check when(const char* column, const char* value, Check check)
{
    check.holds = [=, holds = check.holds](const Form& form) {
        return form.value(column) != value || holds(form);
    };
    check.required = Check::Nothing;
    return check;
}

bool isMobileNumber(const Form& form)
{
    const QString number = form.value("ma_admin_hp");
    return number.size() >= 10 &&
           QStringList{"010", "011", "013", "016", "017", "018", "019", "070"}.contains(number.left(3));
}

QList<Check> ruleChecks(const MessageMemo* memo)
{
    const auto forAlarm = [](const Check& check) { return when("ma_state", "SEND", check); };
    const auto forCoupons = [](const Check& check) { return when("ma_coupon_yn", "Y", check); };
    return {
        forAlarm(required("ma_sendcnt", "알림기능을 사용 하시면 SMS 최소 인증 건수를 입력하셔야 합니다.")),
        forAlarm(
            required("ma_sendcash", "알림기능을 사용 하시면  최소 보유 캐쉬 금액을  입력하셔야 합니다.")),
        forAlarm({"ma_admin_hp", isMobileNumber, "정확한 휴대폰 번호를 입력하세요."}),
        forAlarm(required("ma_interval", "알림문자 발송 간격을 입력하세요. [0]은 1건만 발송 합니다.")),
        forAlarm(required("ma_reserve_cnt", "알림문자 발송 건수를 입력하세요. [0]은 1건만 발송 합니다.")),
        forAlarm(required("ma_alrimmsg", "알림기능을 사용 하시면 알림메세지를 입력하셔야 합니다.")),
        {"message", [memo](const Form&) { return !memo->text().isEmpty(); }, "메시지를 입력하세요."},
        forCoupons({"message", [memo](const Form&) { return memo->text().contains(couponPlaceholder); },
                    "쿠폰번호 발송 사용일 경우 조합문구에 쿠폰 번호가 들어가야합니다."}),
        forCoupons({"ma_coupon_dccode",
                    [](const Form& form) { return form.choices("ma_coupon_dccode").size() > 1; },
                    "등록된 쿠폰용 할인코드가 없습니다."}),
        forCoupons({"ma_coupon_dccode", [](const Form& form) { return isChosen(form, "ma_coupon_dccode"); },
                    "쿠폰번호에 적용할 할인코드를 선택하세요."}),
        // Earlier releases saved rules without one: these can still be stopped.
        when("ma_use_yn", "Y",
             forCoupons({"ma_coupon_expirydate",
                         [](const Form& form) { return form.number("ma_coupon_expirydate") > 0; },
                         "쿠폰 유효기간을 확인하시기 바랍니다."})),
        when("ma_use_yn", "Y",
             forCoupons(
                 asking(noRowIn("ma_coupon_dccode", discountNotGiven() + "\r그래도 저장하시겠습니까?", R"(
                 select where not is_discount_given(coalesce(:own_store, :ma_brand_idx), :ma_coupon_dccode,
                                                    current_date + :ma_coupon_expirydate::integer))")))),
        required("ma_schedule_period", "자동발송 주기를 입력하셔야 합니다."),
        required("ma_compare_data", "검색 기준 시간을 입력하셔야 합니다.[0]은 당일입니다."),
        required("ma_reserve_day", "자동발송 예약 시간을 입력하셔야 합니다.[0]은 당일입니다."),
    };
}

// -- Reading and saving

// `version` is what people write; the message service keeps notes of its own in the row.
const char* const readRule = R"(
    select (to_jsonb(r) - '{ma_process,ma_schedule_lastdate}'::text[])::text as version,
           msg_a_o_detail_idx, ma_option_idx, ma_option_title, ma_option_title as event,
           case ma_use_yn when 'Y' then 'Y' else 'N' end as ma_use_yn,
           case ma_sendtype when 'LMS' then 'LMS' else 'SMS' end as ma_sendtype, ma_lms_title,
           case when ma_brand_idx = any(:brands) then ma_brand_idx else :brand end as ma_brand_idx,
           case ma_state when 'SEND' then 'SEND' else 'STOP' end as ma_state,
           case ma_restore when 'Y' then 'Y' else 'N' end as ma_restore,
           ma_sendcnt, ma_sendcash, ma_admin_hp, ma_interval, ma_reserve_cnt, ma_alrimmsg, ma_combine_msg, ma_schedule_period,
           split_part(ma_schedule_time, ':', 1) as schedule_hour, split_part(ma_schedule_time, ':', 2) as schedule_minute,
           ma_reply_no, case ma_coupon_yn when 'Y' then 'Y' else 'N' end as ma_coupon_yn, ma_coupon_dccode,
           ma_coupon_expirydate, ma_compare_data,
           case when ma_compare_scope in ('H', 'L') then ma_compare_scope else 'E' end as ma_compare_scope,
           ma_reserve_column, ma_reserve_day, ma_reserve_opt,
           split_part(ma_reserve_time, ':', 1) as reserve_hour, split_part(ma_reserve_time, ':', 2) as reserve_minute
    from directory.msg_auto_option_detail r where msg_a_o_detail_idx = :rule and msg_user_idx = :user)";

const char* const writeRule = R"(
    update directory.msg_auto_option_detail r
    set ma_use_yn = :ma_use_yn, ma_sendtype = :ma_sendtype, ma_lms_title = :subject, ma_combine_msg = :message,
        ma_reply_no = :ma_reply_no, ma_compare_data = :ma_compare_data, ma_compare_scope = :ma_compare_scope,
        ma_reserve_column = :ma_reserve_column, ma_reserve_opt = :ma_reserve_opt, ma_reserve_day = :ma_reserve_day,
        ma_reserve_time = :reserve_time, ma_schedule_time = :schedule_time, ma_schedule_period = :ma_schedule_period,
        ma_schedule_lastdate = null, ma_state = :ma_state, ma_sendcnt = :ma_sendcnt, ma_sendcash = :ma_sendcash,
        ma_admin_hp = :ma_admin_hp, ma_interval = :ma_interval, ma_reserve_cnt = :ma_reserve_cnt,
        ma_alrimmsg = :ma_alrimmsg, ma_restore = :ma_restore, ma_coupon_yn = :coupons, ma_coupon_dccode = :discount,
        ma_coupon_expirydate = :ma_coupon_expirydate, ma_franchise_idx = :franchise, ma_brand_idx = :brand,
        ma_store_idx = :own_store, ma_farnorstore = :level
    where msg_a_o_detail_idx = :msg_a_o_detail_idx and msg_user_idx = :user
      and (to_jsonb(r) - '{ma_process,ma_schedule_lastdate}'::text[])::text = :version)";

const QString ruleFailed = "데이터 수정에 실패하였습니다.";

// No member is to get one message twice: those of the chain have head office's rules, a store's own the
// store's.
QString faultOfRivals(const Form& form)
{
    if (form.value("ma_use_yn") != "Y") return {};
    const bool hasOwnMembers = IsStoreLogin() && !IsIntegratedMemberStore(GetStoreIdx());
    const QString names = tenant().value(
        R"(
        select string_agg(us_name, E'\r' order by us_name)
        from directory.msg_auto_option_detail join directory.erp_user on us_idx = msg_user_idx
        where ma_franchise_idx = :franchise and ma_option_idx = :event and ma_use_yn = 'Y'
          and us_idx <> :user and us_use_yn = 'Y'
          and (ma_farnorstore = '2' and ma_store_idx = :store or ma_farnorstore = '1' and :store is null))",
        {{"event", form.value("ma_option_idx")}, {"store", hasOwnMembers ? GetStoreIdx() : QString()}});
    return names.isEmpty() ? QString() : "이미 설정되어 있습니다.\r\r[사용자]\r" + names;
}

class RuleEditor : public QWidget {
  public:
    explicit RuleEditor(grid::Grid& list)
        : list_(list),
          memo_(new MessageMemo(MessageKind::Sms)),
          form_(new Form(ruleFields(), ruleChecks(memo_)))
    {
        const auto palette = [this] { ShowSpecialCharacters(*memo_, "TfmSmsAutoSpecialChar"); };
        const auto combine = [this] {
            ShowMessageCombine(*memo_, {"111", "S"},
                               {.coupon = form_->value("ma_coupon_yn") == "Y", .points = true});
        };
        memo_->addNote("SMS로 설정하실 경우\n\n80byte 초과시 2건 이상으로 분리 발송됩니다.");
        memo_->addButtons({ui::makeButton("btnSpecialChar", "특수문자", palette),
                           ui::makeButton("btnEmoticon", "이모티콘", palette)});
        memo_->addButtons({ui::makeButton("btnCombine", "메시지 조합", combine),
                           ui::makeButton("btnClearMsg", "메시지초기화", [this] { memo_->reset(); })});
        memo_->setFixedSize(fontMetrics().height() * QSize(12, 24));

        auto* side = new QVBoxLayout;
        side->setContentsMargins(0, 8, 8, 8);
        side->addWidget(ui::makeButton("bsSkinButton3", "수정", [this] { save(); }));
        side->addWidget(memo_);
        side->addStretch(1);
        auto* columns = new QHBoxLayout(this);
        columns->setContentsMargins({});
        columns->addWidget(form_->scrolling(), 1);
        columns->addLayout(side);

        // The cursor alone costs nothing that was typed.
        connect(&list, &grid::Grid::currentRowChanged, this, [this] {
            if (!ui::holdsWork(*this)) clear();
        });
        connect(&list, &grid::Grid::activated, this, [this](const db::Row& rule, const QByteArray& field) {
            if (field == "MA_PROCESS") return;
            if (!ui::holdsWork(*this) || mayReplaceWork())
                load(rule.text("msg_a_o_detail_idx"));
            else
                goBack();
        });
    }

  private:
    // To the rule that is being edited.
    void goBack() { list_.goTo({{"msg_a_o_detail_idx", form_->value("msg_a_o_detail_idx")}}); }

    void clear()
    {
        form_->startNew();
        memo_->clear();
    }

    void load(const QString& key)
    {
        QStringList brands;
        for (const Choice& brand : form_->choices("ma_brand_idx"))
            brands += brand.code;
        const db::Params values{{"rule", key}, {"brands", brands}, {"brand", form_->value("ma_brand_idx")}};
        clear();
        if (!IsServerConnected()) return;
        try {
            for (const db::Row& rule : tenant().query(readRule, values)) {
                form_->load(rule);
                form_->setUnit("ma_compare_data", eventOf(*form_).unit);
                memo_->setText(rule.text("ma_combine_msg"));
            }
        } catch (const db::Error& error) {
            form_->setValue("msg_a_o_detail_idx", {});
            ShowFailure("데이터 조회에 실패하였습니다.", error);
        }
    }

    bool passes(const char* column, const QString& fault)
    {
        return form_->check({{column, [&](const Form&) { return fault.isEmpty(); }, fault}});
    }

    void save()
    {
        if (form_->value("ma_sendtype") == "LMS" &&
            !passes("ma_lms_title", faultOfSubject(form_->value("ma_lms_title"))))
            return;
        if (!passes("ma_reply_no", faultOfReplyLength(form_->value("ma_reply_no"))) ||
            !form_->check({required("msg_a_o_detail_idx", "수정 할 자동발송 항목을 선택하세요.")}) ||
            !IsServerConnected())
            return;
        try {
            if (!passes("ma_use_yn", faultOfRivals(*form_))) return;
        } catch (const db::Error& error) {
            return ShowFailure(ruleFailed, error);
        }
        if (!form_->save({"데이터 수정에 성공하였습니다.", ruleFailed},
                         [this](Form& form) { return write(form); }))
            return;
        goBack();
        ReportScreen::of(*this).refresh();
        clear();
    }

    bool write(Form& form) const
    {
        if (const QString fault = faultOfRivals(form); !fault.isEmpty()) throw Refusal(fault);
        for (const char* column : {"ma_reserve_column", "ma_reserve_opt", "reserve_hour", "reserve_minute",
                                   "schedule_hour", "schedule_minute"})
            if (!isChosen(form, column)) throw Refusal(ruleFailed);
        form.given = {
            {"message", memo_->text()},
            {"subject", form.value("ma_sendtype") == "LMS" ? form.value("ma_lms_title") : QString()},
            {"reserve_time", form.expand("%reserve_hour%:%reserve_minute%:00")},
            {"schedule_time", form.expand("%schedule_hour%:%schedule_minute%:00")},
            {"coupons", eventOf(form).hasCoupons ? form.value("ma_coupon_yn") : "N"},
            {"discount", isChosen(form, "ma_coupon_dccode") ? form.value("ma_coupon_dccode") : QString()},
            {"brand", isWithoutBrand(form) ? QString() : form.value("ma_brand_idx")},
            {"level", IsStoreLogin() ? "2" : "1"}};
        if (form.exec(writeRule) == 0)
            throw Refusal(ruleFailed + "\r다른 사용자가 먼저 저장하였습니다. 항목을 다시 선택해주십시오.");
        return true;
    }

    grid::Grid& list_;
    MessageMemo* memo_;
    Form* form_;
};

const Report rules{
    .name = "TfmSmsAutoSendSet",
    .title = "문자메시지 자동 발송설정",
    .filters = {},
    .lists = {{
        .name = "DBAdvGrid1",
        .columns = {grid::Column("MA_OPTION_TITLE", "자동발송 항목", grid::Text.wide(90)).marked(),
                    grid::Column("IN_USE", "사용여부", grid::Centre.wide(60)).marked(),
                    {"MA_PROCESS", "현재상태", grid::Centre.wide(60)}},
        .statement = R"(
            select msg_a_o_detail_idx, ma_option_title, case ma_use_yn when 'Y' then '사용중' else '미사용' end as in_use,
                   case ma_process when 'Y' then '대기중' when 'N' then '완료' else '일시중지' end as ma_process
            from directory.msg_auto_option_detail where msg_user_idx = :user
            order by ma_option_idx)",
        .key = {"MSG_A_O_DETAIL_IDX"},
        .excel = "문자메세지자동발송설정",
        .sheet = "문자메시지 자동발송 설정",
        .pane = [](grid::Grid& list) { return new RuleEditor(list); },
        .paneShare = 100,
    }},
    .searchButton = nullptr,
    .fillsAtOnce = true,
};

} // namespace

ReportScreen* ShowSmsAutoSendSetForm()
{
    return showReport(rules);
}

} // namespace customers
