#include "app/password_change.h"

#include "common/dm.h"
#include "common/login.h"
#include "common/lookups.h"
#include "common/switches.h"
#include "platform/ui/desktop.h"
#include "platform/ui/message.h"
#include "screen/forms/form.h"

#include <QEvent>
#include <QInputDialog>
#include <QLabel>
#include <QPushButton>
#include <QRegularExpression>

namespace {

const QList<Field> fields{
    Field("us_code", "EditID", "아이디").readOnly(),
    Field("old", "EditPassOld", "기존 비밀번호", Field::Secret).readOnly(),
    Field("us_pass", "EditPassNew", "변경 할 비밀번호", Field::Secret).upTo(12),
    Field("again", "EditPassConfirm", "비밀번호 확인", Field::Secret).upTo(12),
};

const QList<Check> checks{
    required("us_code", "아이디를 확인해주십시오."),
    required("us_pass", "변경 할 비밀번호를 확인해주십시오."),
    required("again", "변경 할 비밀번호를 확인해주십시오."),
    {"again",
     [](const Form& form) {
         return form.value("us_pass").compare(form.value("again"), Qt::CaseInsensitive) == 0;
     },
     "변경 할 비밀번호와 비밀번호 확인이 일치하지 않습니다."},
    {"us_pass", [](const Form& form) { return !IsTemporaryPassword(form.value("us_pass")); },
     "초기 발급된 임시 비밀번호는 사용할 수 없습니다."},
};

// It can be left only by changing the password, or once that has failed.
class TfmPasswordChange : public FormDialog {
  public:
    explicit TfmPasswordChange(const QString& user)
        : FormDialog("TfmPasswordChange", "비밀번호 관리", fields, {}, ui::windowInUse())
    {
        setWindowFlags(Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint);
        texts.failed = "변경에 실패하였습니다.";
        const db::Params key{{"user", user}};
        const QString id = LookupFieldValue(
            "select us_code from directory.erp_user where franchise_idx = :franchise and us_idx = :user",
            key);
        form().setValue("us_code", id);
        setMayLeave(id.isEmpty());
        save = [this, key](Form& form) {
            const QString hash = tenant().value("select directory.password_hash(:password)",
                                                {{"password", form.value("us_pass")}});
            if (tenant().exec(R"(update directory.erp_user set us_pass = :hash, us_update_date = :now
                    where franchise_idx = :franchise and us_idx = :user)",
                              key + db::Params{{"hash", hash}, {"now", GetServerDate()}}) != 1)
                throw db::Error("the user is gone");
            return true;
        };
        form().label("old")->installEventFilter(this);
    }

    void accept() override
    {
        if (!form().check(checks) || !form().check()) return;
        FormDialog::accept();
        if (result() != Accepted) return setMayLeave(true);
        TByteLogin& login = TByteLogin::instance();
        if (form().value("us_code").compare(login.Login, Qt::CaseInsensitive) == 0)
            login.Password = form().value("us_pass");
        ShowMsg("변경에 성공하였습니다.");
    }
    void reject() override
    {
        if (mayLeave_ || IsMaintenanceMode()) FormDialog::reject();
    }
    bool eventFilter(QObject* object, QEvent* event) override
    {
        if (event->type() == QEvent::MouseButtonDblClick) done(Rejected);
        return FormDialog::eventFilter(object, event);
    }

  private:
    void setMayLeave(bool may)
    {
        mayLeave_ = may;
        staysOnEscape = !may && !IsMaintenanceMode();
        okButton->setEnabled(!may);
        cancelButton->setEnabled(may);
    }
    bool mayLeave_ = false;
};

} // namespace

bool ShowPasswordChange(const QString& user)
{
    TfmPasswordChange dialog(user);
    return dialog.exec() == QDialog::Accepted;
}

bool IsTemporaryPassword(const QString& password)
{
    static const QRegularExpression drawn("^TMP-[0-9A-Z]{8}$"); // by directory.temporary_password()
    const QString typed = password.trimmed().toUpper();
    return !typed.isEmpty() &&
           (typed == GetInstallationSetting("INITIAL_PASSWORD").toUpper() || typed.contains(drawn));
}

std::optional<QString> AskForPassword(const QString& title, const QString& request)
{
    QInputDialog dialog(ui::windowInUse());
    dialog.setWindowTitle(title);
    dialog.setLabelText(request);
    dialog.setTextEchoMode(QLineEdit::Password);
    dialog.setOkButtonText("확인");
    dialog.setCancelButtonText("취소");
    if (dialog.exec() != QDialog::Accepted) return {};
    return dialog.textValue();
}
