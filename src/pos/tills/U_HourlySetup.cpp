// The hourly wage of a store's six grades.
#include "pos/tills/screens.h"
#include "pos/tills/words.h"

#include "common/dm.h"
#include "platform/ui/html_label.h"
#include "platform/ui/message.h"

#include <QLabel>
#include <QVBoxLayout>

namespace pos::tills {

namespace {

class TfmHourlySetup : public SettingsScreen {
  public:
    TfmHourlySetup() : SettingsScreen("시급코드관리", Tool::Refresh | Tool::Save)
    {
        QList<Field> fields;
        for (int grade = 1; grade <= 6; ++grade) {
            const QByteArray code = '0' + QByteArray::number(grade);
            fields += Field(code, "Grade" + code, QString("%1등급 ").arg(grade), Field::Number)
                          .upTo(9)
                          .initially("0")
                          .closedWhen([this, code](const Form&) { return !saved_.contains(code); });
        }
        auto* box = new QGroupBox;
        auto* rows = new QGridLayout(box);
        rows->addWidget(ui::htmlLabel("<b>등급</b>"), 0, 0, Qt::AlignCenter);
        rows->addWidget(ui::htmlLabel("<b>시간당금액</b>"), 0, 1, Qt::AlignCenter);
        rows->addWidget(form_ = new Form(fields), 1, 0, 1, 2);
        panel->addWidget(box);
    }

  private:
    void load() override
    {
        const db::Rows grades = tenant().query(R"(
            select grd_cd, coalesce(grd_amt, 0) as grd_amt from ei_hour
            where store_idx = :owner and use_yn = 'Y' and grd_cd ~ '^0[1-6]$')",
                                               {{"owner", owner()}});
        saved_.clear();
        form_->startNew();
        for (const db::Row& grade : grades) {
            const QByteArray code = grade.text("grd_cd").toUtf8();
            saved_[code] = grade.decimal("grd_amt");
            form_->setValue(code, grade.text("grd_amt"));
        }
        form_->countAsRead();
        form_->focusFirst();
    }

    void save() override
    {
        if (!form_->check()) return;
        auto typed = saved_;
        int paidAsBefore = 0; // users keep the amount that their grade had when it was chosen
        const auto write = [&] {
            for (auto&& [code, amount] : typed.asKeyValueRange())
                if ((amount = form_->number(code)) != saved_[code]) {
                    changeRow("update ei_hour set grd_amt = :amount, send_yn = 'N' where store_idx = :owner "
                              "and grd_cd = :grade",
                              {{"amount", amount}, {"owner", owner()}, {"grade", QString::fromUtf8(code)}});
                    paidAsBefore += tenant()
                                        .value(R"(
                        select count(*) from ei_employee
                        where store_idx = :owner and eia_grd = :grade and eia_amt = :before and upper(use_yn) = 'Y'
                          and coalesce(emp_payamt, 0) = 0)", // others have a salary
                                               {{"owner", owner()},
                                                {"grade", QString::fromUtf8(code)},
                                                {"before", saved_[code]}})
                                        .toInt();
                }
        };
        if (!writeFor(owner(), "수정작업에 실패하였습니다.", write)) return;
        saved_ = typed;
        form_->countAsRead();
        QString done = "수정작업에 성공하였습니다.";
        if (paidAsBefore > 0)
            done += QString("\r사용자 %1명의 시급액은 이전 금액입니다.\r사용자 관리에서 시급등급을 다시 "
                            "선택해주십시오.")
                        .arg(paidAsBefore);
        ShowMsg(done);
    }

    QMap<QByteArray, db::Decimal> saved_; // of the grades in use
    Form* form_;
};

} // namespace

void ShowHourlySetupForm()
{
    SettingsScreen::open<TfmHourlySetup>("TfmHourlySetup");
}

} // namespace pos::tills
