// The button "메시지 전송" of the send window.
#include "common/dm.h"
#include "common/login.h"
#include "common/lookups.h"
#include "customers/message_checks.h"
#include "customers/message_memo.h"
#include "customers/picture_slots.h"
#include "customers/recipients.h"
#include "customers/U_SmsSend.h"
#include "platform/ui/message.h"
#include "screen/stored.h"

#include <QCheckBox>
#include <QComboBox>
#include <QDateEdit>
#include <QLineEdit>

namespace customers {

void TfmSmsSend::send()
{
    // Each says itself why the send can't go on.
    for (const auto step :
         {&TfmSmsSend::frameAdvertisement, &TfmSmsSend::checkCoupons, &TfmSmsSend::checkAccount,
          &TfmSmsSend::offerLongMessage, &TfmSmsSend::checkSubject, &TfmSmsSend::checkRecipients,
          &TfmSmsSend::checkText, &TfmSmsSend::checkReplyNumber, &TfmSmsSend::registerReplyNumber,
          &TfmSmsSend::checkCouponPlace, &TfmSmsSend::checkReservation, &TfmSmsSend::checkValues})
        if (!(this->*step)()) return;

    const QString failed = "문자발송이 실패 하였습니다.\r";
    QStringList result;
    const bool isSent = inTransaction(failed, [&] {
        result = queue();
        if (result.first() != "SUCCESS") throw Refusal(failed + result.first());
        recipients_->discard();
    });
    if (isSent) {
        recipients_->showDiscarded();
        memo().clear();
        if (kind() == MessageKind::Mms) pictures_->clear();
        resetReservation();
        for (QLineEdit* sent : {subject_, replyNumber_})
            sent->setModified(false);
        const int targets = result.value(1).toInt(), sent = result.value(2).toInt();
        ShowMsg(QString("대상건수 : [ %1 ] 건\r발송건수 : [ %2 ] 건\r중복제거 : [ %3 ] 건\r문자메시지가 발송 "
                        "되었습니다.")
                    .arg(targets)
                    .arg(sent)
                    .arg(targets - sent));
    } else if (IsServerConnected(false)) {
        recipients_->LoadRecipientList(); // they are gone when a send went out whose answer was lost
    }
    if (!result.isEmpty()) LoadAccountInfo();
}

db::Params TfmSmsSend::coupon() const
{
    return {{"days", couponDays_->text()},
            {"type", IsStoreLogin() ? "S" : "B"},
            {"publisher", IsStoreLogin() ? GetStoreIdx() : brand_->currentData().toString()},
            {"discount", discount_->currentData().toString()},
            {"day", reservation().toString("yyyy-MM-dd")}};
}

QStringList TfmSmsSend::queue() const
{
    if (hasCoupons_->currentData() == "Y")
        batch_.run(
            "call issue_sms_coupons(:batch, :user, :sender_kind, :days, :type, :publisher, :discount, :day)",
            coupon());
    batch_.run("delete from message.send_new_temp where send_tmp_cd = :batch and send_user_idx = :user");
    batch_.run(R"(
        insert into message.send_new_temp (tmp_seq, send_tmp_cd, send_user_idx, send_phone, send_stat, send_gubun,
                                           etc1, etc2, etc3, etc4, etc5, etc6, etc7, etc8)
        select tmp_seq, send_tmp_cd, send_user_idx, send_phone, send_stat, send_gubun, etc1, etc2, etc3, etc4, etc5, etc6, etc7, etc8
        from send_new_temp2 where send_tmp_cd = :batch and send_stat = '0')");

    const char* const calls[]{
        "select message.fn_new_combine_sms(:franchise, :user, :batch, :reply, :sender_kind, :text, :at, "
        ":once, :phrase)",
        "select message.fn_new_combine_lms(:franchise, :user, :batch, :reply, :sender_kind, :subject, :text, "
        ":at, :once, :phrase)",
        R"(select message.fn_new_combine_mms(:franchise, :user, :batch, :reply, :sender_kind, :subject, :text, :at, :once, :phrase,
                                             :path_1, :path_2, :path_3, :picture_1, :picture_2, :picture_3))"};
    db::Params values{{"reply", plainNumber(replyNumber_->text())},
                      {"subject", subject_->text().trimmed()},
                      {"text", memo().text()},
                      {"at", reservation().toString("yyyy-MM-dd HH:mm:00")},
                      {"once", dropsDoubles_->isChecked() ? "Y" : "N"},
                      {"phrase", memo().phrase()}};
    for (int slot = 0; slot < PictureSlots::count; ++slot) {
        values += {"path_" + QByteArray::number(slot + 1), pictures_->at(slot).content};
        values += {"picture_" + QByteArray::number(slot + 1), pictures_->at(slot).key};
    }
    return batch_.run(calls[int(kind())], values).text(0, 0).split('-');
}

// An empty memo stays empty, and is refused in its turn.
bool TfmSmsSend::frameAdvertisement()
{
    const QString optOut = "무료수신거부", text = memo().text();
    if (!(kind() == MessageKind::Mms ? isPictureAd_ : isShortAd_)->isChecked() || text.isEmpty()) return true;

    std::optional<QString> code = QString(), sender;
    if (hasMessageServiceHost()) {
        if (!(code = PostMessageServiceOp("smswhere")) || !(sender = PostMessageServiceOp("franfind")))
            return false;
    } else {
        if (!IsServerConnected()) return false;
        sender =
            IsStoreLogin()
                ? GetStoreName(GetStoreIdx())
                : LookupFieldValue(
                      "select franchise_nm from directory.ecm_franchise where franchise_idx = :franchise");
    }
    ShowMsg("광고문자는 맨앞에(광고) 매장명\r\n맨뒤에 무료수신거부 전화번호\r\n"
            "인증코드를 의무적으로 기제 하셔야 합니다\r\n위의 문구는 광고문자 발송시 자동으로 붙여집니다.");
    if (text.contains(optOut)) return true;

    QStringList head{"(광고)", *sender}, tail{optOut, GetInstallationSetting("SMS_OPT_OUT_NUMBER")};
    if (!code->isEmpty()) tail += {"인증코드", *code};
    for (QStringList* lines : {&head, &tail})
        lines->removeAll(QString());
    memo().frame(head.join("\r\n"), tail.join("\r\n"));
    return true;
}

bool TfmSmsSend::checkCoupons()
{
    if (hasCoupons_->currentData() != "Y") return true;
    if (discount_->currentIndex() < 0) return refuse("쿠폰적용 할인코드를 확인하시기 바랍니다.", discount_);
    return couponDays_->text().toInt() >= 1 || refuse("쿠폰 유효기간을 확인하시기 바랍니다.", couponDays_);
}

bool TfmSmsSend::checkCouponPlace()
{
    const bool hasCoupons = hasCoupons_->currentData() == "Y";
    const QString fault =
        hasCoupons ? "문구에 쿠폰번호가 없습니다." : "쿠폰을 사용하지 않아 쿠폰번호가 빈칸으로 발송됩니다.";
    return memo().text().contains(couponPlaceholder) == hasCoupons ||
           insists(fault + "\r그래도 발송하시겠습니까?");
}

bool TfmSmsSend::checkAccount()
{
    if (!isRegistered_) ShowMsg("문자메시지 미등록 회원입니다.\r관리자에게 문의 후 사용하시기 바랍니다.");
    return isRegistered_;
}

bool TfmSmsSend::offerLongMessage()
{
    if (kind() == MessageKind::Sms && messageBytes(memo().text()) > byteLimitOf(kind()) &&
        agrees("작성하신 메시지가 80byte를 초과하였습니다.\rLMS(장문메시지)로 전환하여 발송 하시겠습니까?"))
        kinds_->setCurrentIndex(int(MessageKind::Lms));
    return true;
}

bool TfmSmsSend::checkSubject()
{
    const QString fault = faultOfSubject(subject_->text().trimmed());
    return kind() == MessageKind::Sms || fault.isEmpty() || refuse(fault, subject_);
}

bool TfmSmsSend::checkRecipients()
{
    return recipients_->checkAny("수신자 번호가 없습니다.");
}

bool TfmSmsSend::checkText()
{
    if (!memo().checkFilled()) return false;
    const int limit = byteLimitOf(kind());
    const QString question = "작성하신 메시지가 %1Byte(한글%2자,영문%1자)를 초과하였습니다.\r"
                             "메시지는 자동으로 분리되어 여러건으로 발송됩니다.\r발송 하시겠습니까?";
    if (memo().bytes() <= limit || agrees(question.arg(limit).arg(limit / 2))) return true;
    memo().setFocus();
    return false;
}

bool TfmSmsSend::checkReplyNumber()
{
    const QString typed = replyNumber_->text().trimmed();
    QString fault = faultOfReplyLength(typed);
    if (fault.isEmpty() && !IsDigitsOnly(plainNumber(typed))) {
        fault = "숫자만 입력하세요";
        replyNumber_->clear();
    }
    if (fault.isEmpty()) fault = faultOfReplyForm(typed);
    return fault.isEmpty() || refuse(fault, replyNumber_);
}

bool TfmSmsSend::registerReplyNumber()
{
    if (!hasMessageServiceHost()) return true;
    const QString number = plainNumber(replyNumber_->text());
    const auto isKnown = PostMessageServiceOp("balsinlist", number);
    if (isKnown != "N") return isKnown.has_value();
    if (!agrees("발신번호가 등록되어있지 않습니다.\r\n작성하신 발신번호를 등록하시겠습니까?")) {
        replyNumber_->setFocus();
        return false;
    }
    const auto isTaken = PostMessageServiceOp("balsininput", number);
    if (!isTaken) return false;
    if (*isTaken != "Y") return refuse("전화번호가 잘못되었습니다.", replyNumber_);
    ShowMsg("등록되었습니다.");
    return true;
}

QDateTime TfmSmsSend::reservation() const
{
    if (!isReserved_->isChecked()) return {};
    return QDateTime(day_->date(), QTime(hour_->currentText().toInt(), minute_->currentText().toInt()));
}

bool TfmSmsSend::checkReservation()
{
    if (!isReserved_->isChecked()) {
        // Who has set a later time has missed the tick, and nothing calls a message back.
        const QTime clock(hour_->currentText().toInt(), minute_->currentText().toInt());
        return QDateTime(day_->date(), clock) <= QDateTime::currentDateTime() ||
               insists("예약이 선택되지 않아 바로 발송됩니다.\r그래도 발송하시겠습니까?");
    }
    if (hour_->currentIndex() < 1) return refuse("예약 시간을 설정하세요.", hour_);
    if (minute_->currentIndex() < 1) return refuse("예약 분을 설정하세요.", minute_);
    const QDateTime now = QDateTime::currentDateTime();
    if (now.addSecs(-now.time().second()).addMSecs(-now.time().msec()).addSecs(10 * 60) <= reservation())
        return true;
    day_->setDate(now.date());
    hour_->setCurrentText(now.toString("HH"));
    minute_->setCurrentText(now.toString("mm"));
    return refuse("예약은 10분이상 설정하셔야합니다.", minute_);
}

// What would tell customers of points that they have, or of a coupon that no till takes.
bool TfmSmsSend::checkValues()
{
    if (!IsServerConnected()) return false;
    QString unknown;
    bool isRefused = false;
    try {
        // Only a list of members brings more than names (1); a coupon has its number (8).
        unknown = batch_
                      .run(R"(
            select string_agg(option_nm, ', ' order by no)
            from (select option_nm, option_nm1, row_number() over (order by option_seq) as no from directory.msg_option_list
                  where option_type = 'SMS_COMBINE' and use_yn = 'Y') f
            where no not in (1, 8) and strpos(:text, option_nm1) > 0
              and exists (select from send_new_temp2 where send_tmp_cd = :batch and coalesce(etc3, etc4, etc5, etc6, etc7) is null))",
                           {{"text", memo().text()}})
                      .text(0, 0);
        isRefused = hasCoupons_->currentData() == "Y" &&
                    batch_.run("select where not is_discount_given(:publisher, :discount, "
                               "coalesce(:day, current_date) + :days::integer)",
                               coupon())
                            .size() > 0;
    } catch (const db::Error& error) {
        ShowFailure("데이터 조회에 실패하였습니다.", error);
        return false;
    }
    return (unknown.isEmpty() ||
            insists("입력하거나 엑셀로 불러온 수신자는 " + unknown +
                    " 값이 없어 0이나 빈칸으로 발송됩니다.\r그래도 발송하시겠습니까?")) &&
           (!isRefused || insists(discountNotGiven() + "\r그래도 발송하시겠습니까?"));
}

} // namespace customers
