#include "customers/U_SmsSend.h"

#include "common/choices.h"
#include "common/dm.h"
#include "common/login.h"
#include "customers/controls.h"
#include "customers/dialogs.h"
#include "customers/message_memo.h"
#include "customers/picture_slots.h"
#include "customers/recipients.h"
#include "customers/screens.h"
#include "platform/ui/button.h"
#include "platform/ui/date_edit.h"
#include "platform/ui/desktop.h"
#include "platform/ui/message.h"
#include "platform/ui/window_size.h"
#include "screen/stored.h"
#include "subjects/launchers.h"

#include <QCheckBox>
#include <QComboBox>
#include <QFormLayout>
#include <QKeyEvent>
#include <QLineEdit>
#include <QStackedWidget>
#include <QTimer>

namespace customers {

using ui::makeButton;

// Nobody needs to hear of a failure.
static void tidyUp(const std::function<void()>& work)
{
    try {
        work();
    } catch (const db::Error& error) {
        qWarning("TfmSmsSend: %s", error.what());
    }
}

void ShowSmsSendForm()
{
    TfmSmsSend(SendBatch::begin(), ui::windowInUse()).exec();
}

TfmSmsSend::TfmSmsSend(const SendBatch& batch, QWidget* owner)
    : Dialog(owner),
      batch_(batch),
      staged_(batch.code, [](const QString& code) { clearWorkTable("send_new_temp2", "send_tmp_cd", code); })
{
    setObjectName("TfmSmsSend");
    setWindowTitle("SMS발송");

    libraries_ = named<QStackedWidget>("nbMSG");
    const auto takePhrase = [this](const LibraryEntry& phrase) {
        if (shortMemo_->mayReplaceText()) shortMemo_->setText(phrase.content, phrase.key);
    };
    libraries_->addWidget(new Library(MessageKind::Sms, takePhrase));
    libraries_->addWidget(new Library(MessageKind::Lms, takePhrase));
    libraries_->addWidget(
        new Library(MessageKind::Mms, [this](const LibraryEntry& picture) { pictures_->put(picture); }));

    auto* rows = new QVBoxLayout(this);
    rows->addLayout(buildAccount());
    auto* columns = new QHBoxLayout;
    rows->addLayout(columns, 1);
    columns->addWidget(buildMessage());
    columns->addWidget(buildRecipients(), 2);
    columns->addWidget(libraries_, 1);
    ui::sizeWindow(*this, {1064, 690});
    shortMemo_->setFocus();

    recipients_->LoadRecipientList();
    LoadAccountInfo();
    const QList<MergeField> fields = mergeFields(batch_, false);
    shortMemo_->setFields(fields);
    pictureMemo_->setFields(fields);
    tidyUp([this] { batch_.run("delete from ms_coupon_temp"); });

    auto* notices = named<QTimer>("Timer_TarnErpNotice", this);
    notices->setSingleShot(true);
    connect(notices, &QTimer::timeout, this, [this] {
        if (launch::ShowMakerNotice) launch::ShowMakerNotice("SMS");
        if (launch::ShowPendingConsent) launch::ShowPendingConsent(parentWidget(), "CALLBACK");
    });
    notices->start(1000);
}

void TfmSmsSend::done(int result)
{
    tidyUp([this] { recipients_->discard(); });
    QDialog::done(result);
}

bool TfmSmsSend::hasChanges() const
{
    return Dialog::hasChanges() || subject_->isModified();
}

// A stray Esc would cost the text and all recipients.
void TfmSmsSend::keyPressEvent(QKeyEvent* event)
{
    if (!event->matches(QKeySequence::Cancel)) QDialog::keyPressEvent(event);
}

// -- The account

QLayout* TfmSmsSend::buildAccount()
{
    const struct {
        const char *column, *name, *caption;
    } figures[]{{"prdt_name", "EdPrdtType", "과금 형태"},       {"tarncash", "EdTarnCash", "타른 캐쉬"},
                {"sms_event_cnt", "EdFreeSms", "SMS 무료문자"}, {"sms_paid_cnt", "EdSmsCnt", "SMS 잔여건수"},
                {"lms_paid_cnt", "EdLmsCnt", "LMS 잔여건수"},   {"mms_paid_cnt", "EdMmsCnt", "MMS 잔여건수"}};
    auto* shown = new QHBoxLayout;
    for (const auto& figure : figures) {
        auto* edit = figures_[figure.column] = named<QLineEdit>(figure.name, "0");
        edit->setReadOnly(true);
        edit->setAlignment(Qt::AlignRight);
        edit->setFocusPolicy(Qt::ClickFocus);
        shown->addWidget(new QLabel(figure.caption));
        shown->addWidget(edit, figures_.size() == 1 ? 2 : 1);
    }

    QPushButton* charge = makeButton("bsSkinButton4", "캐쉬충전", [this] {
        if (checkRegistered()) launch::OpenSmsCharge();
    });
    if (!launch::OpenSmsCharge) charge->hide();
    auto* buttons = new QHBoxLayout;
    buttons->addWidget(makeButton("btnInfoRefresh", "인증정보조회", [this] { LoadAccountInfo(); }));
    buttons->addWidget(charge);
    buttons->addWidget(makeButton("btnTarnCashChange", "인증량 전환", [this] {
        if (checkRegistered() && ShowCashChange(this)) LoadAccountInfo();
    }));
    buttons->addWidget(makeButton("btnSendResult", "전송결과예약취소", [this] {
        if (ShowSendResult(this, kind())) LoadAccountInfo();
    }));
    buttons->addWidget(makeButton("bsSkinButton5", "충전내역전환내역", [this] {
        if (ShowPaymentInfo(this)) LoadAccountInfo();
    }));
    buttons->addStretch(1);
    buttons->addWidget(makeButton("btnClose", "닫기", [this] { close(); }));

    auto* rows = new QVBoxLayout;
    rows->addLayout(shown);
    rows->addLayout(buttons);
    return rows;
}

void TfmSmsSend::LoadAccountInfo()
{
    if (!IsServerConnected()) return;
    try {
        const auto account = readMessageAccount();
        if (!account) return figures_["prdt_name"]->clear();
        isRegistered_ = !account->isNull("sms_prdt_cd");
        for (const auto& [column, edit] : figures_.asKeyValueRange())
            if (column == "prdt_name")
                edit->setText(account->text(column) + "(" + account->text("sms_prdt_cd") + ")");
            else
                edit->setText(account->isNull(column)
                                  ? ""
                                  : account->decimal(column).toString(column == "tarncash" ? 1 : 0));
        // One that was typed for the next message stays.
        if (!replyNumber_->isModified() || replyNumber_->text().isEmpty())
            replyNumber_->setText(account->text(nameOf(kind()).toLatin1() + "_callback_no"));
    } catch (const db::Error& error) {
        ShowFailure("데이터 조회에 실패하였습니다.", error);
    }
}

bool TfmSmsSend::checkRegistered()
{
    if (!isRegistered_) ShowMsg("문자메시지 사용등록를 하셔야 이용가능합니다.");
    return isRegistered_;
}

void TfmSmsSend::saveReplyNumber()
{
    const QString number = plainNumber(replyNumber_->text());
    const QString fault = number.isEmpty() ? "저장 할 회신번호를 입력하세요."
                          : number.size() < 8 || number.size() > 15
                              ? "저장 할 회신번호는 8~15 자리 숫자만 가능합니다."
                          : !IsDigitsOnly(number) ? "숫자만 입력하세요"
                                                  : "";
    if (!fault.isEmpty()) {
        replyNumber_->clear();
        return void(refuse(fault, replyNumber_));
    }
    const bool isSaved = inTransaction("저장에 실패하였습니다.", [&] {
        if (batch_
                .run("update directory.msg_smsinfo set callback_no = :number where top_lev_idx = :franchise "
                     "and user_idx = :user",
                     {{"number", number}})
                .changed() == 0)
            throw Refusal("문자메시지 사용등록를 하셔야 이용가능합니다.");
    });
    if (!isSaved) return;
    replyNumber_->setModified(false);
    LoadAccountInfo();
    ShowMsg("회신번호가 저장 되었습니다.");
}

// -- The message

QWidget* TfmSmsSend::buildMessage()
{
    memos_ = new QStackedWidget;
    memos_->addWidget(buildShortMemo());
    memos_->addWidget(buildPictureMemo());

    kinds_ = named<QComboBox>("cbMsg");
    kinds_->addItems({"SMS", "LMS", "MMS"});
    connect(kinds_, &QComboBox::activated, this, &TfmSmsSend::showKind);
    subject_ = named<QLineEdit>("EdSubject");
    connect(subject_, &QLineEdit::returnPressed, this, [this] { recipients_->addTyped(); });
    auto* head = new QFormLayout;
    head->setVerticalSpacing(3);
    head->addRow("발송구분", kinds_);
    head->addRow("제목", subject_);

    QPushButton* sendButton = makeButton("btnSendMsg", "메시지 전송", [this] { send(); });
    sendButton->setStyleSheet("font-weight: bold; padding: 7px");

    auto* whole = new QWidget;
    whole->setFixedWidth(fontMetrics().height() * 17);
    auto* column = new QVBoxLayout(whole);
    column->setContentsMargins({});
    column->addLayout(head);
    column->addWidget(memos_, 1);
    column->addWidget(buildReservation());
    column->addWidget(buildCoupons());
    column->addWidget(sendButton);
    return whole;
}

MessageMemo* TfmSmsSend::buildShortMemo()
{
    MessageMemo* memo = shortMemo_ = new MessageMemo(MessageKind::Sms);
    memo->setObjectName("bsText_S");
    memo->addNote("SMS로 설정하실 경우\n\n80byte 초과시 2건이상으로 분리 발송됩니다.");
    const auto palette = [memo] { ShowSpecialCharacters(*memo); };
    const auto save = [this, memo] {
        if (ShowMessageSave(*memo, kind())) library(kind()).showOwn();
    };
    memo->addButtons({makeButton("btnSpecialChar", "특수문자", palette),
                      makeButton("btnEmoticon", "이모티콘", palette),
                      makeButton("bsSkinButton3", "메시지 조합", [this] { combine(); })});
    memo->addButtons({makeButton("btnSaveMsg", "메시지 저장", save),
                      makeButton("bsSkinButton2", "메시지초기화", [memo] { memo->reset(); }),
                      isShortAd_ = makeAdTick("ckadvertis", memo)});
    return memo;
}

MessageMemo* TfmSmsSend::buildPictureMemo()
{
    MessageMemo* memo = pictureMemo_ = new MessageMemo(MessageKind::Mms, "2");
    memo->setObjectName("bsText_M");
    memo->addAbove(pictures_ = new PictureSlots);
    const auto palette = [memo] { ShowSpecialCharacters(*memo); };
    const auto upload = [this] {
        if (ShowMmsImageManager(this)) library(MessageKind::Mms).showOwn();
    };
    QPushButton* preview = makeButton("bsSkinButton11", "미리보기", [] {});
    preview->setEnabled(false);
    memo->addButtons({makeButton("bsSkinButton10", "그림올리기", upload),
                      makeButton("btn_MmsImgDel", "삭제", [this] { pictures_->put({}); }), preview});
    memo->addButtons({makeButton("bsSkinButton6", "특수문자", palette),
                      makeButton("bsSkinButton7", "이모티콘", palette),
                      makeButton("bsSkinButton9", "메시지 조합", [this] { combine(); })});
    memo->addButtons({makeButton("bsSkinButton8", "메지시초기화", [memo] { memo->reset(); }),
                      isPictureAd_ = makeAdTick("ckadvertismms", memo)});
    return memo;
}

QCheckBox* TfmSmsSend::makeAdTick(const char* name, MessageMemo* memo)
{
    auto* tick = named<QCheckBox>(name, "광고문자");
    tick->setChecked(true);
    connect(tick, &QCheckBox::clicked, this, [memo](bool isAd) {
        if (!isAd) return memo->unframe();
        ShowMsg("광고문자는 맨앞에[광고] 매장명\r\n맨뒤에 무료수신거부 전화번호\r\n"
                "인증코드를 의무적으로 기제 하셔야 하므로\r\n문자를 보내실때 자동으로 입력 됩니다.");
    });
    return tick;
}

MessageKind TfmSmsSend::kind() const
{
    return MessageKind(kinds_->currentIndex());
}

MessageMemo& TfmSmsSend::memo() const
{
    return kind() == MessageKind::Mms ? *pictureMemo_ : *shortMemo_;
}

Library& TfmSmsSend::library(MessageKind kind) const
{
    return *static_cast<Library*>(libraries_->widget(int(kind)));
}

void TfmSmsSend::showKind()
{
    memo().setKind(kind());
    memos_->setCurrentWidget(&memo());
    libraries_->setCurrentWidget(&library(kind()));
}

void TfmSmsSend::combine()
{
    if (recipients_->checkAny("수신자가 있어야 조합문구 작성이 가능합니다."))
        ShowMessageCombine(memo(), batch_, {.coupon = true, .points = false});
}

// -- To whom, when, and with what

QWidget* TfmSmsSend::buildRecipients()
{
    replyNumber_ = named<QLineEdit>("EdCallback");
    dropsDoubles_ = named<QCheckBox>("CheckDuplication", "수신번호 중복제거");
    dropsDoubles_->setChecked(true);
    QHBoxLayout* reply = rowOf({new QLabel("회신번호"), replyNumber_});
    reply->addWidget(makeButton("btnCallBackSave", "저장", [this] { saveReplyNumber(); }));
    recipients_ = new Recipients(batch_, {reply, rowOf({dropsDoubles_})});
    recipients_->setMinimumWidth(fontMetrics().height() * 27);
    recipients_->setMaximumWidth(fontMetrics().height() * 31);
    return recipients_;
}

QWidget* TfmSmsSend::buildReservation()
{
    const auto clock = [](const char* name, const QString& first, int count) {
        auto* combo = named<QComboBox>(name);
        FillCombo(combo, Choices{{"", first}} + twoDigitChoices(0, count - 1));
        return combo;
    };
    day_ = named<ui::DateEdit>("OptionReserveDate");
    hour_ = clock("OptionReserveHour", "시", 24);
    minute_ = clock("OptionReserveMinute", "분", 60);
    isReserved_ = named<QCheckBox>("CheckReserveYN", "예약");
    auto* rows = new QFormLayout;
    rows->addRow("년-월-일", rowOf({day_, isReserved_}));
    rows->addRow("시:분", rowOf({hour_, minute_}));
    return groupOf("예약설정", {rows});
}

void TfmSmsSend::resetReservation()
{
    day_->setDate(QDate::currentDate());
    hour_->setCurrentIndex(0);
    minute_->setCurrentIndex(0);
}

QWidget* TfmSmsSend::buildCoupons()
{
    hasCoupons_ = named<QComboBox>("CbCouponYN");
    FillCombo(hasCoupons_, inUseOrNot, "N");
    brand_ = named<QComboBox>("OptionBrand");
    const Choices brands = brandChoices();
    FillCombo(brand_, brands, brands.value(0).code);
    discount_ = named<QComboBox>("CbCouponDcCode");
    couponDays_ = named<QLineEdit>("EdCouponExpiryDate", "0");
    couponDays_->setMaxLength(3);
    couponDays_->setInputMethodHints(Qt::ImhFormattedNumbersOnly);
    couponDays_->setAlignment(Qt::AlignRight);
    for (QComboBox* combo : {hasCoupons_, brand_})
        connect(combo, &QComboBox::activated, this, &TfmSmsSend::offerCoupons);
    offerCoupons();

    auto* rows = new QFormLayout;
    rows->addRow("쿠폰발송 사용여부", hasCoupons_);
    rows->addRow("브랜드 선택", brand_);
    rows->addRow("쿠폰적용 할인코드", discount_);
    rows->addRow(rowOf({new QLabel("쿠폰유효기간(발송일기준)"), couponDays_, new QLabel("일")}));
    return groupOf("쿠폰설정", {rows});
}

void TfmSmsSend::offerCoupons()
{
    const bool isOn = hasCoupons_->currentData() == "Y";
    brand_->setEnabled(isOn && !IsStoreLogin());
    discount_->setEnabled(isOn);
    if (!isOn) return;
    FillCombo(discount_, couponChoices(brand_->currentData().toString()));
    discount_->setCurrentIndex(-1);
}

} // namespace customers
