#include "customers/words.h"

#include "common/choices.h"
#include "common/dm.h"
#include "common/login.h"
#include "common/lookups.h"
#include "platform/net/http.h"
#include "platform/text/korean.h"
#include "platform/ui/message.h"
#include "screen/values.h"

#include <QRandomGenerator>
#include <QStringDecoder>
#include <QUrl>

namespace customers {

QString nameOf(MessageKind kind)
{
    return QStringList{"SMS", "LMS", "MMS"}[int(kind)];
}

SendBatch SendBatch::begin()
{
    // One login may open the window on two computers in the same second.
    const QString drawn = QString::number(QRandomGenerator::system()->generate64(), 16);
    return {GetLoginUserIdx() + QDateTime::currentDateTime().toString("_MMddHHmmss_") + drawn,
            GetLoginType() == ltFranChise ? "F"
            : IsStoreLogin()              ? "S"
                                          : "V"};
}

db::Rows SendBatch::run(const QByteArray& statement, const db::Params& given) const
{
    const db::Params values = given + db::Params{{"batch", code}, {"sender_kind", senderKind}};
    return readRows(statement, collectValues(statement, {valuesOf(values)}));
}

std::optional<db::Row> readMessageAccount()
{
    const db::Rows rows = readRows(R"(select * from directory.view_smsmsginfo_all
                                      where sms_user_idx = :user and sms_top_lev_idx = :franchise)");
    return rows.isEmpty() ? std::nullopt : std::optional(rows.first());
}

int messageBytes(const QString& text)
{
    int bytes = 0;
    for (const uint letter : text.toUcs4())
        bytes += letter < 128 ? 1 : 2;
    return bytes;
}

QString plainNumber(const QString& typed)
{
    return typed.trimmed().remove('-').remove(' ');
}

bool IsDigitsOnly(const QString& text)
{
    return std::ranges::all_of(text, [](QChar letter) { return letter >= '0' && letter <= '9'; });
}

Choices twoDigitChoices(int first, int last, int step)
{
    Choices choices;
    for (int i = first; i <= last; i += step)
        choices += {QString::asprintf("%02d", i), QString::asprintf("%02d", i)};
    return choices;
}

QList<MergeField> mergeFields(const SendBatch& batch, bool orSamples)
{
    static const QList<std::pair<QString, int>> samples{{"홍길동", 6}, {"1500", 4},        {"350000", 6},
                                                        {"100", 2},    {"01-01", 5},       {"12-25", 5},
                                                        {"VIP", 3},    {"74543589777", 10}};
    const db::Rows queued = readRowsToShow(R"(
        select etc1, etc2, etc3, etc4, etc5, etc6, etc7, etc8, etc9, etc10, etc11, etc12, etc13, etc14, etc15
        from message.send_new_temp where send_tmp_cd = :batch and send_user_idx = :user and send_gubun = :kind
        order by octet_length(etc1) desc nulls last)",
                                           {{"batch", batch.code}, {"kind", batch.senderKind}});
    if (queued.isEmpty() && !orSamples) return {};

    QList<MergeField> fields;
    for (const Choice& option : choicesOf(R"(select option_nm1, option_nm from directory.msg_option_list
            where option_type = 'SMS_COMBINE' and use_yn = 'Y' order by option_seq limit 15)")) {
        const int column = int(fields.size());
        auto [sample, length] =
            queued.isEmpty() ? samples.value(column) : std::pair(queued.text(0, column), 0);
        for (int row = 0; row < queued.size(); ++row)
            length = std::max(length, messageBytes(queued.text(row, column)));
        fields += {option.text, option.code, sample, length};
    }
    return fields;
}

Choices couponChoices(const QString& brand, const QString& first)
{
    return choicesOf(R"(select dc_cd, dc_nm from dc_code
        where store_idx = :owner and dcgrp_cd = '0002' and (not :is_store or dc_cd < '700000') order by dc_nm)",
                     {{"owner", IsStoreLogin() ? GetStoreIdx() : brand}, {"is_store", IsStoreLogin()}},
                     first);
}

QString discountNotGiven()
{
    const QString said = "쿠폰 유효기간 끝까지 이 할인코드를 적용하는 매장이 없습니다.\r"
                         "적용 상품과 종료일자를 확인하세요.";
    if (IsStoreLogin()) return said; // its coupons have its own codes
    return said + "\r본사 할인코드는 '할인코드관리(프랜차이즈)'로 매장에 전송해야 합니다.";
}

bool hasMessageServiceHost()
{
    return !GetInstallationSetting("SMS_SERVICE_ADDRESS").isEmpty();
}

std::optional<QString> PostMessageServiceOp(const QString& operation, const QString& number)
{
    QUrl address = QUrl::fromUserInput(GetInstallationSetting("SMS_SERVICE_ADDRESS"));
    address.setPort(address.port(9080));
    address.setPath((operation == "smswhere" || operation == "franfind" ? "/tarnsms/" : "/tarnlogin/") +
                    operation);
    try {
        const QByteArray reply =
            net::fetch({.address = address.toString(),
                        .body = "storeidx=" + QUrl::toPercentEncoding(GetLoginUserIdx()) +
                                "&usertel=" + QUrl::toPercentEncoding(number),
                        .headers = {"Content-Type: application/x-www-form-urlencoded"}});
        QStringDecoder utf8(QStringDecoder::Utf8, QStringDecoder::Flag::Stateless);
        const QString text = utf8(reply);
        return (utf8.hasError() ? korean::decoded(reply) : text).trimmed();
    } catch (const net::Error& error) {
        ShowMsg("오류:" + QString::fromUtf8(error.what()));
        return {};
    }
}

PictureServer PictureServer::read()
{
    QHash<QString, QString> settings;
    for (const Choice& setting : choicesOf(R"(select option_nm, min(option_nm1) from local_option_list
                                              where option_type = 'MMSHOST' group by option_nm)"))
        settings[setting.code] = setting.text;

    // A program that runs on a database of its own keeps the pictures too.
    if (FileServer own = programFiles(); settings.isEmpty() && own.isLocal) {
        const QString base = QUrl::fromLocalFile(own.folder + '/').toString(QUrl::FullyEncoded);
        own.folder += "/Mms";
        return {own, "Mms", base};
    }
    return {{.host = settings["MMSIMGFTP"],
             .port = settings["MMSIMGPORT"].toInt(),
             .user = settings["MMSIMGUSER"],
             .password = settings["MMSIMGPWD"],
             .folder = settings["MMSIMGDIR"]},
            settings["MMSIMGDIR"],
            settings["MMSIMGURL"]};
}

QString PictureServer::address(const QString& path) const
{
    return baseAddress + QString::fromLatin1(QUrl::toPercentEncoding(path, "/:"));
}

} // namespace customers
