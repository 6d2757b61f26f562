#include "app/login_dialog.h"

#include "app/screens.h"
#include "common/login.h"
#include "platform/ui/button.h"
#include "platform/ui/html_label.h"
#include "platform/ui/look.h"
#include "platform/ui/message.h"
#include "platform/ui/typing.h"
#include <QCheckBox>
#include <QDialog>
#include <QGridLayout>
#include <QHBoxLayout>
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QMouseEvent>
#include <QPainter>
#include <QPaintEvent>
#include <QPushButton>
#include <QRegularExpression>
#include <QVBoxLayout>
#include <QWidget>
#include <QWindow>

namespace {

class TByteLoginForm : public QDialog {
  public:
    explicit TByteLoginForm(QWidget* owner) : QDialog(owner, Qt::FramelessWindowHint)
    {
        setObjectName("TByteLoginForm");
        setWindowTitle("LogOn");
        const TByteLogin& login = TByteLogin::instance();
        ID_Edit->setObjectName("ID_Edit");
        ID_Edit->setText(login.Login);
        Password_Edit->setObjectName("Password_Edit");
        Password_Edit->setText(login.Password);
        Password_Edit->setEchoMode(QLineEdit::Password);
        CheckLogIDSave->setObjectName("CheckLogIDSave");
        CheckLogIDSave->setChecked(login.LogIDSave);
        CheckLogPassSave->setObjectName("CheckLogPassSave");
        CheckLogPassSave->setChecked(login.LogPassSave);
        OKButton->setObjectName("OKButton");
        OKButton->setDefault(true);
        CancelButton->setObjectName("CancelButton");

        auto* title = ui::htmlLabel("DarevODU <span style='font-weight:normal'>외식</span>");
        title->setStyleSheet("font-size: 17pt; font-weight: bold; color: " + ui::colour::accent.name());
        auto* fields = new QGridLayout;
        fields->setHorizontalSpacing(8);
        fields->addWidget(new QLabel("ID"), 0, 0);
        fields->addWidget(ID_Edit, 0, 1);
        fields->addWidget(CheckLogIDSave, 0, 2);
        fields->addWidget(new QLabel("Password"), 1, 0);
        fields->addWidget(Password_Edit, 1, 1);
        fields->addWidget(CheckLogPassSave, 1, 2);
        const auto addSearch = [&](const char* name, LoginSearch mode, int row) {
            QPushButton* search = ui::makeButton(name, "찾기", [this, mode] { ShowLoginSearch(this, mode); });
            fields->addWidget(search, row, 3);
            search->hide(); // not offered to users so far
        };
        addSearch("BtnSearchID", LoginSearch::Id, 0);
        addSearch("BtnSearchPassword", LoginSearch::Password, 1);
        auto* buttons = new QHBoxLayout;
        buttons->addStretch();
        buttons->addWidget(OKButton);
        buttons->addWidget(CancelButton);
        auto* layout = new QVBoxLayout(this);
        layout->setContentsMargins(24, 22, 24, 18);
        layout->addWidget(title);
        layout->addStretch();
        layout->addLayout(fields);
        layout->addStretch();
        layout->addLayout(buttons);
        setFixedSize(320, 202);

        connect(ID_Edit, &QLineEdit::textEdited, Password_Edit, [this, &login](const QString& id) {
            if (!Password_Edit->isModified() && login.LogIDSave) // the saved one is that of the saved ID
                Password_Edit->setText(id.compare(login.Login, Qt::CaseInsensitive) == 0 ? login.Password
                                                                                         : "");
        });
        ui::typeOver(Password_Edit);
        connect(OKButton, &QPushButton::clicked, this, &TByteLoginForm::logIn);
        connect(CancelButton, &QPushButton::clicked, this, [this] { done(Rejected); });
        (ID_Edit->text().trimmed().isEmpty() ? ID_Edit : Password_Edit)->setFocus();
    }

    bool savesId() const { return CheckLogIDSave->isChecked(); }
    bool savesPassword() const { return CheckLogPassSave->isChecked(); }

    void reject() override {} // only its two buttons end it

  protected:
    void keyPressEvent(QKeyEvent* event) override
    {
        const bool isEnter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
        if (isEnter && ID_Edit->hasFocus()) return Password_Edit->setFocus(Qt::TabFocusReason);
        QDialog::keyPressEvent(event);
    }
    void mousePressEvent(QMouseEvent* event) override
    {
        if (event->button() == Qt::LeftButton) windowHandle()->startSystemMove();
    }
    void paintEvent(QPaintEvent*) override
    {
        QPainter painter(this);
        painter.fillRect(rect(), Qt::white);
        painter.fillRect(0, 0, width(), 4, ui::colour::accent);
        painter.setPen(ui::colour::line);
        painter.drawRect(rect().adjusted(0, 0, -1, -1));
    }

  private:
    void logIn()
    {
        OKButton->setEnabled(false);
        CancelButton->setEnabled(false);
        static const QRegularExpression breaks("[\\r\\n\\t]"); // unseen, behind a cell that was copied
        const int answer = TByteLogin::instance().LoginEvent(ID_Edit->text().trimmed(),
                                                             Password_Edit->text().remove(breaks));
        OKButton->setEnabled(true);
        CancelButton->setEnabled(true);
        if (answer == 1) return accept();
        if (answer == TByteLogin::failed) return;
        ShowMsg(answer == -2   ? "Password(을)를 확인해주십시오."
                : answer == -1 ? "ID(을)를 확인해주십시오."
                               : "ID 또는 Password(을)를 확인해주십시오.");
        QLineEdit* wrong = answer == -2 ? Password_Edit : ID_Edit;
        wrong->setFocus();
        wrong->selectAll();
    }

    QLineEdit *ID_Edit = new QLineEdit(this), *Password_Edit = new QLineEdit(this);
    QCheckBox *CheckLogIDSave = new QCheckBox("저장", this), *CheckLogPassSave = new QCheckBox("저장", this);
    QPushButton *OKButton = new QPushButton("확인", this), *CancelButton = new QPushButton("취소", this);
};

} // namespace

bool ShowLoginDialog(QWidget* owner)
{
    TByteLoginForm dialog(owner);
    const bool done = dialog.exec() == QDialog::Accepted;
    TByteLogin& login = TByteLogin::instance();
    login.LogIDSave = dialog.savesId();
    login.LogPassSave = dialog.savesPassword();
    return done;
}
