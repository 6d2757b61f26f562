#include "ordering/links/payment_pages.h"

#include "common/dm.h"
#include "common/keys.h"
#include "common/login.h"
#include "common/ordering/goods_payment.h"
#include "ordering/links/words.h"
#include "platform/net/json.h"
#include "platform/ui/message.h"

#include <QCoreApplication>
#include <QProcess>
#include <QSize>
#include <QStandardPaths>
#include <QTemporaryFile>

using net::Json;

// The page outlives this program: a payment isn't cut off with it.
static bool openPage(const QString& address, QSize size, const Json::Members& request)
{
    QTemporaryFile input;
    QProcess browser;
    // Earlier releases wrote their own one down, which a move of the folder leaves behind.
    const QString wanted = QStandardPaths::findExecutable(GetInstallationSetting("PAGE_PROGRAM"));
    browser.setProgram(wanted.isEmpty() ? QCoreApplication::applicationDirPath() + "/darevodu-page" : wanted);
    browser.setArguments({address, QString::number(size.width()), QString::number(size.height())});
    if (input.open() && input.write(Json::object(request).text()) > 0 && input.flush()) {
        browser.setStandardInputFile(input.fileName());
        if (browser.startDetached()) return true;
    }
    qWarning("%s can't be started", qPrintable(browser.program()));
    return false;
}

static db::Rows readLines(const QString& order)
{
    // A bar in a name would begin the next field.
    return tenant().query(R"(
        select o.store_idx, concat(replace(m.jaje_name, '|', ' '), '|',
                                   trim_scale(round(coalesce(l.total_sum / nullif(quantity, 0), 0), 6)), '|',
                                   trim_scale(quantity)) as item
        from erp_store_balju o
        join store_scope(:user, for_vouchers => true) s using (store_idx)
        join erp_store_balju_list l using (balju_idx)
        join ecm_jaje_master m on m.franchise_idx = :franchise and m.jaje_code = l.jaje_code
        cross join lateral (select case l.unit_gubun when 'R' then l.unit_qty else l.jaje_qty end) q (quantity)
        where o.balju_idx = :order and o.jeonpyo_state = 'C' and l.unit_qty <> 0
        order by m.jaje_name, l.balju_list_idx)",
                          {{"order", order}});
}

bool StartGoodsPayment(const QString& order)
{
    if (!IsServerConnected()) return false;
    try {
        const db::Rows lines = readLines(order);
        const QString service = lines.isEmpty() ? QString() : ordering::links::webService();
        const QString loan = service.isEmpty() ? QString() : GetSeqValue("L", "LOAN_IDX");
        if (loan.isEmpty()) return false;
        QStringList items;
        for (const db::Row& line : lines)
            items += line.text("item");
        return openPage(service + "/goodpayment/client/goodpayment.asp", {1000, 700},
                        {{"franchise_idx", GetFranchiseIdx()},
                         {"store_idx", lines.first().text("store_idx")},
                         {"reg_user", GetLoginUserIdx()},
                         {"cancel_user", GetLoginUserIdx()},
                         {"loan_idx", loan},
                         {"balju_idx", order},
                         {"anpMDgubun", "10"},
                         {"anpMDArray", items.join("||")},
                         {"anpMDcheckUrl", service + "/goodpayment/client/checkPayment.html"},
                         {"anpMDKey", GetFranchiseIdx() + loan}});
    } catch (const db::Error& error) {
        ShowFailure("데이터 조회에 실패하였습니다.", error);
        return false;
    }
}

bool CheckGoodsPaymentReady(const QString& store)
{
    const GoodsPaymentSettings settings = GetGoodsPaymentSettings(GetFranchiseIdx());
    const QString fault = !settings.use                              ? "서비스가 중지상태입니다."
                          : settings.companyName.trimmed().isEmpty() ? "계약회사명이 존재하지 않습니다."
                          : settings.managementCode.trimmed().isEmpty() ? "고유관리코드가 존재하지 않습니다."
                          : settings.accountCode.trimmed().isEmpty() ? "고유계좌코드가 존재하지 않습니다."
                                                                     : "";
    if (!fault.isEmpty()) {
        ShowMsg(fault + "\n본사 관리자에게 문의해주시기 바랍니다.");
        return false;
    }
    const QString service = ordering::links::webService();
    return !service.isEmpty() && openPage(service + "/goodpayment/client/joinpayment.asp", {1247, 836},
                                          {{"franchise_idx", GetFranchiseIdx()},
                                           {"store_idx", store},
                                           {"reg_user", GetLoginUserIdx()},
                                           {"cancel_user", ""},
                                           {"compNmKey", settings.companyName},
                                           {"compNoKey", settings.managementCode},
                                           {"bankUniqueKey", settings.accountCode}});
}
