#pragma once
#include "common/choice.h"
#include "common/files.h"
#include "platform/db/rows.h"
#include "platform/db/value.h"

namespace customers {

// What the windows of this room know of the maker's message service. The account is always the login's.

enum class MessageKind { Sms, Lms, Mms };
QString nameOf(MessageKind kind); // "SMS"
inline int byteLimitOf(MessageKind kind)
{
    return kind == MessageKind::Sms ? 80 : 2000;
}

// The recipients that are staged in send_new_temp2 for one opening of the send window.
struct SendBatch {
    QString code;
    QString senderKind; // 'F' franchise, 'S' store, 'V' maker

    static SendBatch begin();
    // The statement may ask for `:batch`, `:sender_kind`, the given values and those of the login.
    db::Rows run(const QByteArray& statement, const db::Params& given = {}) const;
};

// The login's row of directory.view_smsmsginfo_all; nothing without an account.
std::optional<db::Row> readMessageAccount();

// As the service counts them when it splits and charges: two for all but Latin letters.
int messageBytes(const QString& text);
QString plainNumber(const QString& typed); // without dashes and blanks
bool IsDigitsOnly(const QString& text);

// Hours, minutes, days or months.
Choices twoDigitChoices(int first, int last, int step = 1);

// A placeholder such as "{$이름}", with a value and the greatest length that it takes in a batch.
struct MergeField {
    QString name, placeholder, sample;
    int length = 0;
};
// Measured on the queued rows of the batch. Without such rows there are samples, or else no fields.
QList<MergeField> mergeFields(const SendBatch& batch, bool orSamples);
inline const QString couponPlaceholder = "{$쿠폰번호}";

// The discounts for coupons of a brand or, for a store login, of its store.
Choices couponChoices(const QString& brand, const QString& first = {});

// Said when `is_discount_given` finds no till that takes a coupon on its last day.
QString discountNotGiven();

// The web host; an installation may have none.
bool hasMessageServiceHost();
// The reply; nothing, after a message, when there was none.
std::optional<QString> PostMessageServiceOp(const QString& operation, const QString& number = {});

struct PictureServer {
    FileServer files; // its folder is that of new pictures
    QString folder;   // the same as rows store it
    QString baseAddress;

    static PictureServer read();
    QString address(const QString& path) const;
};

} // namespace customers
