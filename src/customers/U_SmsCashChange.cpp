#include "common/dm.h"
#include "common/login.h"
#include "common/lookups.h"
#include "customers/dialogs.h"
#include "platform/ui/message.h"
#include "screen/forms/form.h"

#include <QLabel>
#include <QLineEdit>

namespace customers {

namespace {

using Prices = QMap<QString, db::Decimal>; // by the name of the kind

Prices readPrices()
{
    const db::Rows rows = readRowsToShow(
        "select * from directory.view_sms_store where fran_store_gubun = :kind and sms_store_idx = :party",
        {{"kind", IsStoreLogin() ? "S" : "F"},
         {"party", IsStoreLogin() ? GetStoreIdx() : GetFranchiseIdx()}});
    if (rows.isEmpty()) return {};
    return {{"SMS", rows.first().decimal("sms_store_sms_s")},
            {"LMS", rows.first().decimal("sms_store_lms_s")},
            {"MMS", rows.first().decimal("sms_store_mms_s")}};
}

void showCost(Form& form, db::Decimal cost)
{
    form.setValue("cost", cost.toString(1));
    form.setValue("rest", (form.number("cash") - cost).toString(1));
}

void loadAccount(Form& form)
{
    db::Decimal cash;
    try {
        if (const auto account = readMessageAccount()) cash = account->decimal("tarncash");
    } catch (const db::Error& error) {
        ShowFailure("데이터 조회에 실패하였습니다.", error);
    }
    form.setValue("cash", cash.toString(1));
    form.setValue("count", "0");
    showCost(form, 0);
}

Check positive(const char* column, const QString& message,
               decltype(Check::required) required = Check::Nothing)
{
    return {column, [column](const Form& form) { return form.number(column) > 0; }, message, required};
}

void calculate(Form& form, const Prices& prices)
{
    const db::Decimal cost = prices.value(form.value("kind")) * form.number("count");
    showCost(form, cost);
    if (cost <= form.number("cash")) return;
    ShowMsg("보유중인 캐쉬보다 많은 금액 입력되었습니다.");
    loadAccount(form);
}

QList<Field> fieldsFor(const Prices& prices)
{
    const Choices kinds =
        prices.isEmpty() ? Choices() : Choices{{"SMS", "SMS"}, {"LMS", "LMS"}, {"MMS", "MMS"}};
    return {Field("name", "EdName", "신청자명").initially(TByteLogin::instance().UserName),
            Field("cash", "EdTarnCash", "현재 타른캐쉬", 12).readOnly().alignedRight().unit("원"),
            Field("kind", "CbPrdtUnitFee", "전환 할 서비스", kinds).onChange(loadAccount),
            Field("count", "EdAddCnt", "전환 할 건수", Field::Number)
                .upTo(9)
                .unit("건")
                .onChange([&prices](Form& form) { calculate(form, prices); }),
            Field("cost", "EdMinusCash", "사용 될 캐쉬", 12).readOnly().alignedRight(),
            Field("rest", "EdMoneyLeft", "전환 후 캐쉬잔액", 12).readOnly().alignedRight().unit("원"),
            Field("phone", "EdTel", "연락처")};
}

class TfmSmsCashChange : public FormDialog {
  public:
    TfmSmsCashChange(Prices& prices, QWidget* owner)
        : FormDialog("TfmSmsCashChange", "문자메시지 인증량 전환", fieldsFor(prices),
                     {required("name", "신청자명을 입력하세요."), required("phone", "연락처를 입력하세요."),
                      positive("cash", "타른캐쉬 잔액이 부족합니다.\r충전 후 이용하시기 바랍니다."),
                      positive("count", "전환 할 건수를 입력하세요.", Check::Always),
                      required("kind", "타른캐쉬로 인증량을 전환 할 서비스를 선택하세요.")},
                     owner),
          prices_(prices)
    {
        add(new QLabel("전환할 건수 입력시 자동으로 계산합니다."));
        texts = {"정상적으로 인증량을 전환 하였습니다.", "인증량 전환에 실패하였습니다."};
        save = [this](Form& form) { return isConverted_ = convert(form); };
        loadAccount(form());
    }

    // Also when the answer to the commit was lost: another click might convert again.
    void accept() override
    {
        FormDialog::accept();
        if (isConverted_ && isVisible()) QDialog::accept();
    }

  private:
    bool convert(Form& form)
    {
        const QByteArray statement =
            "select directory.convert_message_cash(:franchise, :user, :kind, :count, :name, :phone, :price)";
        db::Decimal& price = prices_[form.value("kind")];
        form.given = {{"price", price}};
        const QString result = tenant().value(statement, form.parameters(statement));
        if (result == "SUCCESS") return true;
        if (result == "BARRED") {
            const QHash<QString, QString> words{{"SMS", "단문 "}, {"LMS", "장문 "}, {"MMS", "MMS"}};
            throw Refusal("현재 " + words[form.value("kind")] + "문자메시지는 발송불가 상태입니다.");
        }
        if (result == "NO_CASH") {
            loadAccount(form);
        } else {
            price = db::Decimal::parse(result.section(' ', 1)).value();
            showCost(form, price * form.number("count"));
        }
        throw Refusal("중복 수정되었습니다. 다시 시도해 주십시오.");
    }

    Prices& prices_;
    bool isConverted_ = false;
};

} // namespace

bool ShowCashChange(QWidget* owner)
{
    Prices prices = readPrices();
    return TfmSmsCashChange(prices, owner).exec() == QDialog::Accepted;
}

} // namespace customers
