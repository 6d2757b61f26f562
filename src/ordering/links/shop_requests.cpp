// What stores order from the maker: paper rolls, credit for text messages, reports of their VAT.
#include "common/login.h"
#include "ordering/links/screens.h"
#include "ordering/links/shop_screen.h"

#include <QLineEdit>

using namespace ordering::links;
using grid::Centre;

namespace {

const QString ordered = "주문 신청되었습니다.\n수신하신 가상계좌번호로 입금해주세요.";
constexpr qint64 smsCreditGoods = 103;

Field memo()
{
    return Field("memo", "edMemo", "메모", Field::Memo).lines(3);
}

QList<Field> payerFields()
{
    return {Field("ceo_nm", "edPayerName", "예금주명"), Field("email_addr", "edEmail", "이메일"),
            Field("cp_no", "edReceiveHp", "수신전화번호", 14), memo()};
}

QList<Check> payerChecks()
{
    return {required("ceo_nm", "예금주명을 확인해 주세요."),
            required("email_addr", "이메일 주소를 확인해 주세요."),
            required("cp_no", "휴대폰 번호를 확인해 주세요.")};
}

Json::Members contactOf(const Form& form)
{
    return {{"email", form.value("email_addr")},
            {"memo", form.value("memo")},
            {"receive_hp", form.value("cp_no")}};
}

grid::Columns orderColumns()
{
    grid::Format number = grid::Money;
    number.alignment = Qt::AlignHCenter;
    return {{"ordernum", "주문번호", Centre.wide(120)},
            {"regdate", "주문일자", Centre},
            {"orderstatus", "처리결과", Centre},
            {"goodscnt", "수량", number},
            {"salesprice", "금액", number},
            {"account", "계좌번호", Centre.wide(140)},
            {"enddate", "계좌만료", Centre},
            {"payresult", "입금결과", Centre}};
}

QList<Field> amountFields()
{
    Choices amounts;
    for (const int amount : {200'000, 150'000, 100'000, 80'000, 50'000, 40'000, 30'000, 20'000, 10'000})
        amounts += Choice{QString::number(amount), grid::Money.text(db::Decimal(amount)) + " 원"};
    amounts += Choice{"typed", "직접입력"};
    const auto isTyped = [](const Form& form) { return form.value("choice") == "typed"; };
    const auto takeChoice = [isTyped](Form& form) {
        if (!isTyped(form)) return form.setValue("amount", form.value("choice"));
        form.focus("amount");
        form.control<QLineEdit>("amount")->selectAll();
    };
    return {
        Field("choice", "chkAmount", "충전금액", {Field::Radio, amounts})
            .initially("typed")
            .onChange(takeChoice),
        Field("amount", "edAmount", "금액", 11).initially("0").unit("원").closedWhen(std::not_fn(isTyped))};
}

// Not for the way of delivery that doesn't need it.
Check requiredUnless(const QString& way, const char* column, const QString& message)
{
    return {column,
            [=](const Form& form) { return form.value("way") == way || !form.value(column).isEmpty(); },
            message};
}

} // namespace

void ShowRollPaperRequestForm()
{
    showShopRequests({
        .name = "TfmRollPaperRequest",
        .title = "롤지 주문 신청",
        .fields = payerFields(),
        .digitsOnly = {"cp_no"},
        .checks = payerChecks(),
        .goodsType = "roll",
        .order = {"/store_shop/rollPaper.asp",
                  [](const Form& form) {
                      return Json::Members{{"payer_name", form.value("ceo_nm")}} + contactOf(form);
                  },
                  ordered, "주문 실패.", "롤지 주문 신청 예외 발생."},
        .list = {"/store_shop/orderList.asp", "롤지", "order_list",
                 orderColumns() + grid::Columns{{"fixdate", "출고일", Centre},
                                                {"delivery", "택배사", Centre},
                                                {"tracking", "송장번호", Centre.wide(120)}},
                 "롤지 주문 신청 조회 예외 발생.", "롤지 주문 신청 조회"},
    });
}

void ShowSmsChargeRequestForm()
{
    const auto members = [](const Form& form) {
        return Json::Members{{"payer_name", form.value("ceo_nm")},
                             {"us_idx", GetLoginUserIdx()},
                             {"store_type", IsStoreLogin() ? "S" : "F"}} +
               contactOf(form) +
               Json::Members{{"total_price", form.value("amount").toLongLong()},
                             {"goods_idx", smsCreditGoods}};
    };
    showShopRequests({
        .name = "TfmSmsChargeRequest",
        .title = "SMS 충전 신청",
        .fields = payerFields() + amountFields(),
        .digitsOnly = {"cp_no", "amount"},
        .checks = payerChecks() +
                  QList<Check>{{"amount", [](const Form& form) { return form.number("amount") > 0; },
                                "충전할 금액이 없습니다."}},
        .order = {"/store_shop/smsSave.asp", members, ordered, "주문 실패.", "SMS 충전 주문 신청 예외 발생."},
        .list = {"/store_shop/orderList.asp", "SMS", "order_list", orderColumns(),
                 "SMS 충전 신청 조회 예외 발생.", "SMS 충전 주문 신청 조회"},
    });
}

void ShowVatReportRequestForm()
{
    const QDate today = QDate::currentDate(), last = today.addDays(-today.day()),
                first = last.addDays(1 - last.day());
    const auto members = [](const Form& form) {
        const auto month = [&](const char* column) { return form.value(column).remove('-').left(6); };
        return Json::Members{{"cust_nm", form.value("store_nm")}, {"biz_num", form.value("biz_no")},
                             {"start_date", month("first")},      {"end_date", month("last")},
                             {"receive_type", form.value("way")}, {"email", form.value("email_addr")},
                             {"fax", form.value("fax")},          {"hp", form.value("cp_no")},
                             {"memo", form.value("memo")}};
    };
    showShopRequests({
        .name = "TfmVatReportRequest",
        .title = "부가세 내역 신청",
        .fields =
            {Field("biz_no", "edBizNo", "사업자번호", 12),
             Field("first", "edStartDate", "요청시작일", Field::Date).initially(first.toString(Qt::ISODate)),
             Field("last", "edEndDate", "요청종료일", Field::Date)
                 .initially(last.toString(Qt::ISODate))
                 .beside(),
             Field("way", "chkReceiveType", "수신형태",
                   {Field::Radio, {{"1", "팩스"}, {"2", "이메일"}, {"3", "팩스 + 이메일"}}})
                 .initially("2"),
             Field("fax", "edFax", "팩스번호", 14), Field("email_addr", "edEmail", "이메일").beside(),
             Field("cp_no", "edReceiveHp", "수신전화번호", 14), memo()},
        .digitsOnly = {"biz_no", "fax", "cp_no"},
        .checks = {required("biz_no", "사업지번호를 확인해 주세요."),
                   requiredUnless("1", "email_addr", "이메일 주소를 확인해 주세요."),
                   requiredUnless("2", "fax", "팩스 번호를 확인해 주세요."),
                   required("cp_no", "휴대폰 번호를 확인해 주세요.")},
        .order = {"/tarn_vat/send.asp", members, "부가세 내역 신청되었습니다.", "부가세 내역 신청 실패.",
                  "부가세 내역 신청 예외 발생."},
        .list = {"/tarn_vat/list.asp",
                 "VAT",
                 "data_list",
                 {{"custnm", "거래처명", Centre.wide(130)},
                  {"biznum", "사업자", Centre},
                  {"startdate", "시작일자", Centre},
                  {"enddate", "종료일자", Centre},
                  grid::Column("receivetype", "수신타입", Centre.wide(70))
                      .named({{"1", "Fax"}, {"2", "Email"}, {"3", "전부"}}, ""),
                  {"fax", "팩스번호", Centre},
                  {"email", "Email", Centre.wide(160)},
                  {"hp", "전화번호", Centre},
                  {"sendflag", "처리여부", Centre.wide(70)},
                  {"regdate", "등록일", Centre}},
                 "부가세 내역 신청 조회 예외 발생.",
                 "부가세 조회 신청 조회"},
    });
}
