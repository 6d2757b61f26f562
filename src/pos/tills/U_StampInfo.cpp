// The stamp card of a brand, or of a store that follows its brand or stands alone.
#include "pos/tills/screens.h"
#include "pos/tills/words.h"

#include "common/dm.h"
#include "common/login.h"
#include "common/lookups.h"
#include "platform/ui/button.h"
#include "platform/ui/message.h"

#include <QLabel>
#include <QVBoxLayout>

namespace pos::tills {

namespace {

constexpr auto help = "\n1. 스탬프 기준 \n"
                      "    브랜드 일시에는 프랜차이즈 상품 중 설정된 상품만 적립 됩니다.\n"
                      "    매장단독 일시에는 설정된 모든 상품이 적립 됩니다.\n"
                      "\n2. 차감 기준 : 브랜드 일시에만 선택 가능합니다.\n"
                      "\n3. 사용매장 적립 기준 수량 : 브랜드 일시에만 적용되는 부분이며, \n"
                      "    스탬프를 사용하려는 매장에서의 적립 수량이 안되면 스탬프를 사용할수\n"
                      "    없도록 하는 기능입니다.";

constexpr auto saveRules = R"(
    insert into os_stamp_mode as old (st_store_idx, st_mode, st_store_qty, st_cut_qty, st_amt, st_exp_month, send_yn)
    values (:owner, :mode, :least, :cut, :amount, 0, 'N')
    on conflict (st_store_idx) do update
    set st_mode = case when 'st_mode' = any(:changed) then excluded.st_mode else old.st_mode end,
        st_store_qty = case when 'st_store_qty' = any(:changed) then excluded.st_store_qty else old.st_store_qty end,
        st_cut_qty = case when 'st_cut_qty' = any(:changed) then excluded.st_cut_qty else old.st_cut_qty end,
        st_amt = case when 'st_amt' = any(:changed) then excluded.st_amt else old.st_amt end)";

bool isOff(const Form& form)
{
    return form.value("use_yn") != "Y";
}

bool followsBrand(const Form& form)
{
    return IsStoreLogin() && form.value("bigo") == "BRAND";
}

class TfmStampInfo : public SettingsScreen {
  public:
    TfmStampInfo() : SettingsScreen("스템프 설정", Tool::Refresh), form_(new Form(fields()))
    {
        auto* buttons = new QHBoxLayout;
        buttons->addWidget(ui::makeButton("BtnSave", "1. 설정 저장", [this] { command(Tool::Save); }));
        ofHeadOffice_ = {
            ui::makeButton("BtnGoods", "2. 적립 상품 설정", [this] { ShowStampProdCd(this, owner()); }),
            ui::makeButton("BtnSend", "3. 매장 전송", [this] {
                if (ShowStampSendStore(this, owner(), header().find("owner")->text()))
                    ShowMsg("매장 전송에 성공하였습니다.");
            })};
        for (QWidget* button : ofHeadOffice_) {
            buttons->addWidget(button);
            if (IsStoreLogin()) button->hide();
        }
        panel->addWidget(form_);
        panel->addLayout(buttons);
        panel->addWidget(new QLabel(help));
        showState();
    }

  private:
    QList<Field> fields()
    {
        const auto number = [](const char* column, const QString& label) {
            return Field(column, label, Field::Number).upTo(9).initially("0");
        };
        const auto notOfBrand = [](const Form& form) { return isOff(form) || IsStoreLogin(); };
        const auto notOwn = [](const Form& form) { return isOff(form) || followsBrand(form); };
        return {
            Field("use_yn", "사용여부", Choices{{"N", "미사용"}, {"Y", "사용"}})
                .group("스탬프")
                .onChange([this](Form&) { showState(); }),
            Field("bigo", "스탬프 기준",
                  {Field::Radio,
                   {{"BRAND", "브랜드"}, {"STORE", "매장단독(단독회원)"}, {"STNBR", "매장단독(통합회원)"}}})
                .initially(IsStoreLogin() ? "STORE" : "BRAND")
                .onChange([this](Form&) { chooseBasis(); }),
            Field("st_mode", "차감 기준",
                  Choices{{"0", "사용매장 우선 스탬프 차감"}, {"1", "적립된 날짜 순으로 차감"}})
                .closedWhen(notOfBrand),
            number("st_store_qty", "사용매장 적립 기준 수량").closedWhen(notOfBrand),
            number("st_cut_qty", "사용시 차감 수량").closedWhen(notOwn),
            number("st_amt", "사용시 할인 금액").closedWhen(notOwn)};
    }

    void showState()
    {
        const bool isOn = !isOff(*form_);
        for (QWidget* basis : form_->controls("bigo"))
            basis->setEnabled(isOn && (IsStoreLogin() || basis == form_->control("bigo")));
        for (QWidget* button : ofHeadOffice_)
            button->setEnabled(isOn);
    }

    // False when that owner has none.
    bool showRulesOf(const QString& owner)
    {
        const db::Rows rules =
            readRows("select * from os_stamp_mode where st_store_idx = :owner", {{"owner", owner}});
        if (rules.isEmpty()) return false;
        form_->setValue("st_mode", rules.first().text("st_mode") == "0" ? "0" : "1");
        for (const char* number : {"st_store_qty", "st_cut_qty", "st_amt"})
            form_->setValue(number, rules.first().decimal(number).toString());
        return true;
    }

    QString brand() const { return QString::fromUtf8(header().value("brand")->text()); }

    void load() override
    {
        form_->startNew();
        isRead_ = false;
        own_.clear();
        showState();
        const db::Rows codes =
            readRows("select bigo, use_yn from dc_code where store_idx = :owner and dc_cd = '900070'",
                     {{"owner", owner()}});
        const QString basis = codes.isEmpty() ? QString() : codes.first().text("bigo");
        if (codes.isEmpty() || !showRulesOf(basis == "BRAND" ? brand() : owner()))
            return ShowMsg("조회된 데이터가 없습니다.");
        if (IsStoreLogin() && !basis.isEmpty()) form_->setValue("bigo", basis);
        form_->setValue("use_yn", codes.first().text("use_yn") == "N" ? "N" : "Y");
        countAsRead();
        showState();
    }

    void countAsRead()
    {
        form_->countAsRead();
        isRead_ = true;
    }

    void chooseBasis()
    {
        if (!IsStoreLogin()) return;
        if (followsBrand(*form_)) {
            try {
                const QStringList own{form_->value("st_cut_qty"), form_->value("st_amt")};
                if (showRulesOf(brand())) {
                    if (own_.isEmpty()) own_ = own;
                    return;
                }
                ShowMsg("브랜드 설정된 값이 없습니다.\r\n스탬프 기준 변경 하실수 없습니다.\r\n본사에 "
                        "문의하세요.");
            } catch (const db::Error& error) {
                ShowFailure("브랜드 데이터 조회에 실패하였습니다.%1", error);
            }
            form_->setValue("bigo", "STORE");
        }
        form_->setValue("st_mode", "1");
        form_->setValue("st_store_qty", "0");
        if (own_.isEmpty()) return;
        form_->setValue("st_cut_qty", own_.first());
        form_->setValue("st_amt", own_.last());
        own_.clear();
    }

    void save() override
    {
        const Check fitsCard{"st_cut_qty", [](const Form& form) { return form.number("st_cut_qty") <= 16; },
                             "사용시 차감 수량은 16개가 넘을수 없습니다."};
        if (!form_->check() || !form_->check({fitsCard})) return;
        const bool isOn = !isOff(*form_);
        // What was left as it was read may have been changed by a colleague. Another basis has its own
        // numbers.
        const bool isAnew = !isRead_ || form_->hasChanged("use_yn") || form_->hasChanged("bigo");
        QStringList changed;
        for (const char* rule : {"st_mode", "st_store_qty", "st_cut_qty", "st_amt"})
            if (isAnew || form_->hasChanged(rule)) changed += rule;
        bool goesOn = false; // at stores, which only "매장 전송" and schedules reach
        const auto write = [&] {
            changeRow(R"(
                update dc_code set bigo = case when :anew then :basis else bigo end,
                                   use_yn = case when :anew then :use else use_yn end, send_yn = :sent
                where store_idx = :owner and dc_cd = '900070')",
                      {{"anew", isAnew},
                       {"basis", isOn ? form_->value("bigo") : QString()},
                       {"use", form_->value("use_yn")},
                       {"sent", IsStoreLogin() ? "N" : "Y"},
                       {"owner", owner()}});
            goesOn = !isOn && !readRows(R"(
                select from dc_code join directory.ecm_store_info using (store_idx)
                where brand_idx = :owner and store_use = 'Y' and dc_cd = '900070' and use_yn = 'Y' and bigo = 'BRAND' limit 1)",
                                        {{"owner", owner()}})
                                   .isEmpty();
            if (!isOn || followsBrand(*form_)) return;
            tenant().exec(saveRules, {{"owner", owner()},
                                      {"mode", IsStoreLogin() ? QString("2") : form_->value("st_mode")},
                                      {"least", form_->number("st_store_qty")},
                                      {"cut", form_->number("st_cut_qty")},
                                      {"amount", form_->number("st_amt")},
                                      {"changed", changed}});
        };
        if (!writeFor(owner(), "저장에 실패하였습니다.\r\n%1", write)) return;
        countAsRead();
        ShowMsg(QString("저장되었습니다.") +
                (goesOn ? "\r매장에서는 '할인코드관리(프랜차이즈)'로 전송할 때까지 스탬프를 계속 사용합니다."
                        : ""));
    }

    Form* form_;
    bool isRead_ = false; // its rules, or saved
    QStringList own_;     // numbers, while those of the brand stand in their place
    QList<QWidget*> ofHeadOffice_;
};

} // namespace

void ShowStampInfoForm()
{
    SettingsScreen::open<TfmStampInfo>("TfmStampInfo");
}

} // namespace pos::tills
