#include "sales/receipts/screens.h"
#include "sales/receipts/words.h"

#include <QRadioButton>

using namespace sales::receipts;

// Payments other than by card for which a cash receipt was approved: for each store and day or month, then
// one by one.

namespace {

class StateFilter : public Filter {
  public:
    explicit StateFilter(FilterBar& bar) : Filter(bar, "states", {})
    {
        place(valid_, "RTypeOk", 0);
        place(new QRadioButton("취소"), "RadioButton1", 0);
        valid_->setChecked(true);
    }
    std::optional<db::Value> value(const QByteArray& parameter) const override
    {
        if (parameter != name()) return {};
        return valid_->isChecked() ? QStringList{"N"} : QStringList{"Y", "Z"};
    }
    QString text() const override { return valid_->isChecked() ? "정상" : "취소"; }

  private:
    QRadioButton* valid_ = new QRadioButton("정상");
};

} // namespace

static const QByteArray approved = R"(
    card_apv_no is not null and cancel_yn = any(:states) and (pay_kind = :kind or :kind is null and pay_kind <> '02'))";

static const QByteArray totals = R"(
    select store_idx, s.store_nm, p.ymd, case when length(p.ymd) = 6 then overlay(p.ymd placing '-' from 5 for 0) else p.ymd end as sal_ymd, p.pay_amt
    from (select store_idx, left(sal_ymd, :digits) as ymd, sum(pay_amt) as pay_amt from os_pay
          where sal_ymd between :from and :to and store_idx = any(:stores) and )" +
                                 approved + R"( group by 1, 2) p
    join directory.ecm_store_info s using (store_idx)
    order by s.store_nm, store_idx, p.ymd)";

static const QByteArray cashPayments = R"(
    select distinct sal_ymd, substr(upd_dt, 12, 8) as upd_dt, bill_no, card_no, card_month, card_apv_no, pay_amt, cancel_yn, pay_kind
    from os_pay
    where store_idx = :store_idx and sal_ymd between :ymd and rpad(:ymd, 8, '9') and )" +
                                       approved + " order by 1, 2, 3";

static Report cashReceipts(bool byMonth)
{
    const QString title = byMonth ? "월 별 현금영수증 " : "일 별 현금영수증 ";
    const QString when = byMonth ? "(%m%월)" : "(%period%)", sheet = byMonth ? "%mm%" : "%period%";
    const QString nothing = "출력할 내용이 존재하지 않습니다";
    const List summary{
        .name = "DBAdvGrid4",
        .title = "일 별 현금영수증 조회",
        .columns = {{"STORE_NM", "매장명"},
                    {"SAL_YMD", "일자", Day, RowCount},
                    {"PAY_AMT", "금액", Money, Sum}},
        .statement = totals.constData(),
        .key = {"store_idx", "ymd"},
        .excel = title + "조회" + when,
        .sheet = sheet,
    };
    const List details{
        .name = "DBAdvGrid1",
        .filled = List::ByDoubleClick,
        .columns =
            {{"SAL_YMD", "일자", Day},
             {"UPD_DT", "시간", Clock, RowCount},
             {"BILL_NO", "영수증번호", Receipt},
             {"CARD_NO", "카드번호", Centre.wide(120)},
             {"CARD_APV_NO", "승인번호", Centre},
             {"PAY_AMT", "승인금액", Money, Sum},
             paymentState(),
             Column("PAY_KIND", "결제구분", Clock).named({{"01", "현금"}, {"03", "외상"}, {"04", "상품권"}})},
        .statement = cashPayments.constData(),
        .excel = title + "상세내역조회" + when,
        .sheet = sheet,
    };
    return {
        .name = byMonth ? "TfmSearchSaleCashM" : "TfmSearchSaleCashD",
        .title = title + "조회",
        .filters = {filter::brand(filter::BrandFirst::OwnBrands, {.label = "매장선택"}), filter::store(),
                    byMonth ? monthWithWords("조회기간") : filter::period(),
                    [](FilterBar& bar) { return new StateFilter(bar); },
                    filter::choice("kind", "OptionPayKind", {},
                                   {{"", "전체"}, {"01", "현금"}, {"04", "상품권"}})},
        .lists = {summary, details},
        .actions = {{"BtnMSerach", "상세내역 엑셀출력", exportOrSay(1, nothing)}},
        .commands = {{Tool::Excel, exportOrSay(0, nothing)}},
        .given = {{"digits", byMonth ? 6 : 8}},
        .searchButton = "BtnSearchStart",
    };
}

void ShowSearchSaleCashDForm()
{
    showReport(cashReceipts(false));
}

void ShowSearchSaleCashMForm()
{
    showReport(cashReceipts(true));
}
