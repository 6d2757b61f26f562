#include "ordering/orders/order_mail.h"

#include "common/dm.h"
#include "common/login.h"
#include "common/lookups.h"
#include "common/mail.h"
#include "platform/grid/column.h"

namespace ordering::orders {

static void send(const QString& recipient, const QString& voucher)
{
    const db::Rows lines = readRows(R"(
        select *, sysdate() as now from store_order_sheet_line
        where home = current_schema() and balju_idx = :voucher and jaje_name is not null
        order by jaje_name)",
                                    {{"voucher", voucher}});
    if (lines.isEmpty()) return;
    const db::Row order = lines.first();
    const QString rule(131, '-');
    QStringList body{"매 장 명 : " + order.text("store_nm"),
                     "전표번호 : " + voucher,
                     "발주일자 : " + grid::Moment.text(order.text("balju_date")),
                     "출고예정 : " + order.text("chulgo_date"),
                     "비    고 : " + order.text("note"),
                     {},
                     rule,
                     QString("%1|%2").arg(QString("자 재 명"), -120).arg(QString("수량"), 10),
                     QString(120, '-') + '|' + QString(10, '-')};
    constexpr grid::Format quantity = grid::Money.places(0, 2);
    for (const db::Row& line : lines)
        body +=
            line.text("jaje_name") + ' ' + quantity.text(line.decimal("quantity")) + ' ' + line.text("unit");
    body += {rule, GetAppVersion()};
    SendMailViaErpServer(
        order.text("store_nm"), recipient,
        QString("전표번호(%1) 날짜(%2)").arg(voucher, order.time("now").toString("yyyy-MM-dd HH:mm:ss")),
        body.join('\r'));
}

static void sendAll(const QString& voucher, bool ofItsSave)
{
    try {
        for (const db::Row& row : readRows(R"(
                 select c.data_01 as recipient, o.balju_idx
                 from erp_config_setup c, erp_store_balju o
                 where c.store_idx = :franchise and c.fran_or_store_or_brand = '1' and c.option_name = 'IPGO_EMAIL'
                   and c.use_yn = 'Y'
                   and (o.balju_idx = :voucher
                        or :of_its_save and o.group_idx = (select group_idx from erp_store_balju where balju_idx = :voucher))
                 order by o.balju_idx)",
                                           {{"voucher", voucher}, {"of_its_save", ofItsSave}}))
            send(row.text("recipient"), row.text("balju_idx"));
    } catch (const db::Error& error) {
        ShowFailure("메일 전송에 실패하였습니다.", error);
    }
}

void sendOrderMail(const QString& voucher)
{
    sendAll(voucher, false);
}

void sendOrderMails(const QString& saved)
{
    sendAll(saved, true);
}

} // namespace ordering::orders
