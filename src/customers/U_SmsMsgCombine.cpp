#include "common/choices.h"
#include "customers/dialogs.h"
#include "customers/message_memo.h"
#include "platform/ui/button.h"
#include "platform/ui/dialog.h"
#include "platform/ui/message.h"

#include <QComboBox>
#include <QDialog>
#include <QGridLayout>
#include <QLabel>
#include <QPlainTextEdit>

namespace customers {

static QString whyNot(const QString& placeholder, AllowedPlaceholders allowed)
{
    if (placeholder == couponPlaceholder && !allowed.coupon)
        return "쿠폰발송옵션이 [사용안함]으로 설정되어있습니다.";
    for (const QString points : {"적립포인트", "차감포인트"})
        if (placeholder == "{$" + points + "}" && !allowed.points)
            return "자동발송 [" + points + "]항목에서만 설정하실 수 있습니다.";
    return {};
}

void ShowMessageCombine(MessageMemo& target, const SendBatch& batch, AllowedPlaceholders allowed)
{
    const QList<MergeField> fields = mergeFields(batch, true);
    ui::Dialog dialog(target.window());
    dialog.setObjectName("TfmSmsMsgCombine");
    dialog.setWindowTitle("메시지 조합");

    auto* memo = new MessageMemo(MessageKind::Sms);
    memo->setFields(fields);
    memo->setText(target.text());

    auto* list = new QComboBox;
    list->setObjectName("CbCombineList");
    Choices choices{{"", "선택하세요"}};
    for (const MergeField& field : fields)
        choices += {field.placeholder, field.name};
    FillCombo(list, choices);
    QObject::connect(list, &QComboBox::activated, memo, [=] {
        const QString placeholder = list->currentData().toString();
        list->setCurrentIndex(0);
        if (const QString reason = whyNot(placeholder, allowed); !reason.isEmpty()) return ShowMsg(reason);
        memo->insert(placeholder);
        memo->setFocus();
    });

    auto* preview = new QPlainTextEdit;
    preview->setObjectName("EdMsgPreview");
    preview->setReadOnly(true);
    auto* previewBox = new QGroupBox("작성문구 미리보기");
    auto* inside = new QVBoxLayout(previewBox);
    inside->setContentsMargins(4, 4, 4, 4);
    inside->addWidget(preview);

    auto* choice = new QHBoxLayout;
    choice->addWidget(new QLabel("조합목록"));
    choice->addWidget(list, 1);
    auto* buttons = new QHBoxLayout;
    buttons->addWidget(ui::makeButton("btnPreView", "미리보기", [&] {
        if (!memo->checkFilled()) return;
        QString text = memo->text();
        for (const MergeField& field : fields)
            text.replace(field.placeholder, field.sample);
        preview->setPlainText(text);
    }));
    buttons->addStretch(1);
    buttons->addWidget(ui::makeButton("BtnOK", "확인", [&] {
        if (memo->checkFilled()) dialog.accept();
    }));
    buttons->addWidget(ui::makeButton("BtnCancel", "취소", [&] { dialog.reject(); }));

    auto* grid = new QGridLayout(&dialog);
    grid->addWidget(new QLabel("* 메시지 조합문구 사용시 조합항목의 글자수가 동일하지 않아서 80byte를\n"
                               "  초과하여 여러건으로 발송 될수 있습니다."),
                    0, 0, 1, 2);
    grid->addLayout(choice, 1, 0);
    grid->addWidget(memo, 2, 0);
    grid->addWidget(previewBox, 2, 1);
    grid->addLayout(buttons, 3, 0, 1, 2);
    if (dialog.exec() != QDialog::Accepted) return;
    target.setText(memo->text(), target.phrase(), target.isTyped() || memo->isTyped());
    target.showBytes(memo->bytes());
}

} // namespace customers
