#pragma once
#include "common/lists.h"
#include "customers/words.h"
#include "platform/ui/dialog.h"

class QCheckBox;
class QComboBox;
class QDateEdit;
class QLineEdit;
class QStackedWidget;

namespace customers {

class Library;
class MessageMemo;
class PictureSlots;
class Recipients;

// Writes one message to the recipients of a batch. Whoever opens it may have staged some; they go with it.
class TfmSmsSend : public ui::Dialog {
    Q_OBJECT
  public:
    explicit TfmSmsSend(const SendBatch& batch, QWidget* owner = nullptr);

    Recipients& recipients() const { return *recipients_; }
    void done(int result) override;

  private:
    bool hasChanges() const override;
    void keyPressEvent(QKeyEvent* event) override;

    // -- The window (U_SmsSend.cpp)
    QLayout* buildAccount();
    QWidget* buildMessage();
    MessageMemo* buildShortMemo();
    MessageMemo* buildPictureMemo();
    QCheckBox* makeAdTick(const char* name, MessageMemo* memo);
    QWidget* buildRecipients();
    QWidget* buildReservation();
    QWidget* buildCoupons();

    MessageKind kind() const;
    MessageMemo& memo() const; // of that kind
    Library& library(MessageKind kind) const;
    void showKind();
    void combine();
    void LoadAccountInfo();
    bool checkRegistered();
    void saveReplyNumber();
    void offerCoupons();
    void resetReservation();

    // -- A send (sending.cpp)
    void send();
    bool frameAdvertisement();
    bool checkCoupons();
    bool checkAccount();
    bool offerLongMessage();
    bool checkSubject();
    bool checkRecipients();
    bool checkText();
    bool checkReplyNumber();
    bool registerReplyNumber();
    bool checkCouponPlace();
    bool checkReservation();
    bool checkValues();
    QDateTime reservation() const; // invalid without one
    db::Params coupon() const;
    QStringList queue() const; // status, recipients, those reached

    const SendBatch batch_;
    const WorkList staged_; // keeps the jobs off its rows
    bool isRegistered_ = false;
    QHash<QByteArray, QLineEdit*> figures_; // by their columns of the account

    QStackedWidget *memos_, *libraries_;
    MessageMemo *shortMemo_, *pictureMemo_;
    QCheckBox *isShortAd_, *isPictureAd_;
    PictureSlots* pictures_;
    QComboBox* kinds_;
    QLineEdit *subject_, *replyNumber_;
    Recipients* recipients_;
    QCheckBox *dropsDoubles_, *isReserved_;
    QDateEdit* day_;
    QComboBox *hour_, *minute_;
    QComboBox *hasCoupons_, *brand_, *discount_;
    QLineEdit* couponDays_;
};

} // namespace customers
