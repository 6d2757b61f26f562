#include "common/dm.h"
#include "platform/text/korean.h"
#include "sales/days/bill_list.h"

#include <QDialog>
#include <QFontDatabase>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QVBoxLayout>

namespace sales::days {

namespace {

constexpr int width = 50; // columns of the receipt; a Hangul syllable takes two

QString left(const QString& text, int columns)
{
    return text + QString(std::max(0, columns - korean::length(text)), ' ');
}

QString right(const QString& text, int columns)
{
    return QString(std::max(0, columns - korean::length(text)), ' ') + text;
}

QString amount(const db::Decimal& value)
{
    return value.toString(0);
}

class ReceiptText {
  public:
    explicit ReceiptText(const ReceiptBill& bill) : bill_(bill) {}

    QString build()
    {
        addHeader();
        addItems();
        addTotals();
        addApprovals();
        addGiftCertificates();
        return lines_.join('\n');
    }

  private:
    void add(const QString& line) { lines_ += left(line, width); }
    void addLine() { lines_ += QString(width, '-'); }
    db::Rows read(const QByteArray& sql, db::Params params = {}) const
    {
        return tenant().query(
            sql,
            params + db::Params{{"store", bill_.store}, {"day", bill_.day}, {"sequence", bill_.sequence}});
    }

    void addHeader()
    {
        const db::Rows stores =
            tenant().query("select * from cm_store where store_idx = :store", {{"store", bill_.store}});
        const auto ofStore = [&](const char* field) {
            return stores.isEmpty() ? QString() : stores.first().text(field);
        };
        const QString number = ofStore("biz_no");
        add(right("영수증 (재인쇄)", 32));
        lines_ += right("영수증번호 : " + bill_.number, width);
        add("상호 : " + ofStore("store_nm"));
        lines_ +=
            left(number.isEmpty() ? "" : number.left(3) + '-' + number.mid(3, 2) + '-' + number.mid(5), 14) +
            "TEL)" + right(ofStore("tel_no"), 19 - 4) + right(ofStore("ceo_nm"), 17);
        const QString address = ofStore("addr"), first = korean::left(address, 43);
        add("주소 : " + first);
        if (first != address) add(address.mid(first.size()));
        const QDateTime now = QDateTime::currentDateTime();
        const QString day = QDate::fromString(bill_.day, "yyyyMMdd").toString(Qt::ISODate);
        lines_ += left("매출일자 : " + day, 22) + right("시간 : " + bill_.time, 28);
        lines_ += left("인쇄일자 : " + now.toString("yyyy-MM-dd"), 22) +
                  right("시간 : " + now.toString("hh:mm:ss"), 28);
        addLine();
    }

    void addItems()
    {
        lines_ += left("품명", 23) + left("수량", 7) + right("할인", 8) + right("금액", 12);
        addLine();
        const db::Rows items = read(R"(
            select concat(case max(ord_gb) when 'S' then '(S)' when 'T' then '(T)' when 'Z' then '(S)(T)' end, kic_send_nm) as name,
                   sum(qty) as qty, sum(menu_dc) as dc, sum(amt) as amt
            from os_order
            where store_idx = :store and sal_ymd = :day and sal_seq = :sequence and clr_cd is null
            group by prod_cd, kic_send_nm having sum(qty) <> 0
            order by min(tbl_sal_seq))");
        for (const db::Row item : items) {
            const db::Decimal discount = item.decimal("dc");
            lines_ += left(korean::left(item.text("name"), 23), 24) + right(amount(item.decimal("qty")), 5) +
                      right(discount.isZero() ? "" : amount(discount), 9) +
                      right(amount(item.decimal("amt")), 12);
        }
        addLine();
    }

    void addTotals()
    {
        const std::pair<const char*, db::Decimal> totals[] = {{"순 매 출", bill_.net},
                                                              {"부 가 세", bill_.tax},
                                                              {"봉 사 료", bill_.serviceCharge},
                                                              {"매출합계", bill_.total}};
        for (const auto& [label, value] : totals)
            lines_ += left(QString("      ") + label, 19) + right(amount(value), 31);
        addLine();
        add("계산담당자 : " +
            tenant().value("select emp_nm from ei_employee where store_idx = :store and emp_no = :cashier",
                           {{"store", bill_.store}, {"cashier", bill_.cashier}}));
        addLine();
    }

    // Card payments and cash receipts, those of the bill's own day before those refunded on it. Payments of
    // one kind are one block.
    void addApprovals()
    {
        const db::Rows payments = read(R"(
            select pay_kind, max(card_type) as card_type, max(card_no) as card_no, max(card_apv_no) as apv_no,
                   max(card_month) as card_month, sum(pay_amt) as pay_amt
            from (select p.*, 0 as refund from os_pay p where p.store_idx = :store and p.sal_ymd = :day and p.sal_seq = :sequence
                  union all
                  select p.*, 1 from os_pay p where p.store_idx = :store and p.bigo = :day and p.sal_seq = :sequence) p
            where cancel_yn = 'N' and starts_with(bill_no, :number)
              and exists (select from os_master m join ti_master t on t.store_idx = m.store_idx and t.tbl_no = m.tbl_no
                          where m.store_idx = p.store_idx and m.sal_ymd = p.sal_ymd and m.sal_seq = p.sal_seq)
            group by refund, pay_kind
            order by refund, min(upd_dt), min(bill_no))",
                                       {{"number", bill_.number}});
        for (const db::Row payment : payments) {
            const QString number = payment.text("card_no"), month = payment.text("card_month");
            if (payment.text("pay_kind") == "02") {
                add("[카 드 번 호] " + number);
                add("[할 부 개 월] " + month);
                add("[카 드 사 명] " + payment.text("card_type"));
            } else if (payment.text("pay_kind") == "01" && !number.isEmpty()) {
                QString title;
                if (number == "0100001234") // the number for receipts that nobody asked for
                    title = "현금(자진발급) 승인내역";
                else if (month == "0")
                    title = "현금(소득공제) 승인내역";
                else if (month == "1")
                    title = "사업자 지출증빙 승인내역";
                else
                    continue;
                add("         ▶▶ " + title + " ◀◀");
                add("[인 식 번 호] " + number);
            } else {
                continue;
            }
            add("[승 인 번 호] " + payment.text("apv_no"));
            add("[결 제 금 액] " + amount(payment.decimal("pay_amt")));
            addLine();
        }
    }

    void addGiftCertificates()
    {
        const db::Rows certificates = read(R"(
            select gift_num, gift_nm, sum(sign * qty) as qty, sum(sign * totamt) as paid, max(sign * gc_rep) as refunded -- by the bill
            from (select p.sal_ymd as day, p.bill_no, g.gift_num, g.gift_cd, g.gift_nm, g.qty, g.totamt, m.gc_rep, 1 as sign
                  from os_pay p join os_master m using (store_idx, sal_ymd, sal_seq) join os_giftpay g using (store_idx, sal_ymd, sal_seq)
                  where store_idx = :store and sal_ymd = :day and sal_seq = :sequence and p.cancel_yn = 'N' and g.cancel_yn = 'N'
                    and m.clr_cd is null and g.clr_cd is null and p.pay_kind = '04' and substr(p.bill_no, 18) = g.etcnum
                  union all
                  select p.bigo, p.bill_no, g.gift_num, g.gift_cd, g.gift_nm, g.qty, g.totamt, m.gc_rep, -1
                  from os_pay p join os_master m using (store_idx, sal_ymd, sal_seq) join os_giftpay g using (store_idx, sal_ymd, sal_seq)
                  where store_idx = :store and p.bigo = :day and sal_seq = :sequence and p.cancel_yn = 'N' and g.cancel_yn = 'Y'
                    and m.clr_cd is distinct from '04' and p.allpay_yn = 'B' and p.pay_kind = '04' and substr(p.bill_no, 18) = g.etcnum) c
            where starts_with(bill_no, :number) and (gift_nm = :gift or :gift is null)
            group by day, bill_no, gift_num, gift_cd, gift_nm
            order by day, bill_no, gift_num)",
                                           {{"number", bill_.number}, {"gift", bill_.giftCertificate}});
        if (certificates.isEmpty()) return;
        add(right("===== 상품권종류구분 =====", 38));
        for (const db::Row certificate : certificates) {
            add(certificate.text("gift_num") + ". " + certificate.text("gift_nm"));
            add("사용매수 : " + amount(certificate.decimal("qty")));
            add("결제금액 : " + amount(certificate.decimal("paid")));
        }
        add("현금 환불 : " + amount(certificates.first().decimal("refunded")));
        addLine();
    }

    const ReceiptBill& bill_;
    QStringList lines_;
};

} // namespace

void showReceipt(const ReceiptBill& bill, QWidget* owner)
{
    if (!IsServerConnected()) return;
    QDialog dialog(owner);
    dialog.setObjectName("FmSaleRePrintView");
    dialog.setWindowTitle("영수증 미리보기");
    auto* rows = new QVBoxLayout(&dialog);
    auto* memo = new QPlainTextEdit;
    memo->setObjectName("Memo1");
    memo->setReadOnly(true);
    memo->setLineWrapMode(QPlainTextEdit::NoWrap);
    QFont font(QFontDatabase::families().contains("NanumGothicCoding") ? "NanumGothicCoding" : "GulimChe");
    font.setPixelSize(13);
    font.setStyleHint(QFont::TypeWriter);
    memo->setFont(font);
    memo->setPlainText(ReceiptText(bill).build());
    memo->setMinimumSize(QFontMetrics(font).horizontalAdvance(QString(width + 4, '-')), 560);
    rows->addWidget(memo);
    auto* close = new QPushButton("닫기");
    close->setObjectName("bsSkinButton2");
    rows->addWidget(close, 0, Qt::AlignRight);
    QObject::connect(close, &QPushButton::clicked, &dialog, &QDialog::reject);
    dialog.exec();
}

} // namespace sales::days
