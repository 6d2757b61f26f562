#include "screen/filters/U_OptionSetupDate.h"

#include "platform/ui/desktop.h"
#include "platform/ui/message.h"

#include <QCheckBox>
#include <QDialog>
#include <QDialogButtonBox>
#include <QHBoxLayout>
#include <QLabel>
#include <QPushButton>
#include <QSpinBox>

bool ShowOptionSetupDate(bool mayApplyNow, const QString& option, const OptionUse& standard)
{
    const OptionUse stored = ReadConfigOptionUse(option, standard);
    QDialog dialog(ui::windowInUse());
    dialog.setObjectName("TfmOptionSetupDate");
    dialog.setWindowTitle("설정 옵션");
    auto* active = new QCheckBox("기본 활성화");
    active->setObjectName("OptionActive");
    active->setChecked(stored.use);
    const auto days = [](const char* name, int low, int high, int value) {
        auto* box = new QSpinBox;
        box->setObjectName(name);
        box->setRange(low, high);
        box->setValue(value);
        return box;
    };
    QSpinBox* first = days("OptionStartDate", -10, 0, stored.first);
    QSpinBox* last = days("OptionEndDate", 0, 10, stored.second);
    auto* period = new QHBoxLayout;
    for (QWidget* part : QList<QWidget*>{new QLabel("전"), first, new QLabel("일부터"), new QLabel("오늘"),
                                         new QLabel("후"), last, new QLabel("일까지")})
        period->addWidget(part);
    auto* buttons = new QDialogButtonBox;
    buttons->addButton("확인", QDialogButtonBox::AcceptRole)->setObjectName("BtnOK");
    buttons->addButton("취소", QDialogButtonBox::RejectRole)->setObjectName("BtnCancel");
    auto* rows = new QVBoxLayout(&dialog);
    rows->addWidget(active);
    rows->addLayout(period);
    rows->addWidget(buttons);
    QObject::connect(buttons, &QDialogButtonBox::rejected, &dialog, &QDialog::reject);
    QObject::connect(buttons, &QDialogButtonBox::accepted, &dialog, [&] {
        // What was left alone stays as somebody else may have set it meanwhile.
        const OptionUse now = ReadConfigOptionUse(option, standard);
        const auto chosen = [](int shown, int read, int now) { return shown == read ? now : shown; };
        const QString value = QString("%1,%2")
                                  .arg(chosen(first->value(), stored.first, now.first))
                                  .arg(chosen(last->value(), stored.second, now.second));
        if (!UpdateConfigOption(OptionOwner::Login, option, value,
                                chosen(active->isChecked(), stored.use, now.use)))
            ShowMsg("저장 작업에 실패하였습니다.");
        else if (mayApplyNow && !agrees("설정값을 지금 적용하시겠습니까?"))
            dialog.reject();
        else
            dialog.accept();
    });
    return dialog.exec() == QDialog::Accepted;
}
