#include "common/dm.h"
#include "customers/dialogs.h"
#include "customers/library.h"
#include "customers/message_memo.h"
#include "platform/ui/message.h"
#include "screen/forms/form.h"

namespace customers {

bool ShowMessageSave(MessageMemo& source, MessageKind kind)
{
    auto* memo = new MessageMemo(kind);
    memo->setText(source.text());
    FormDialog dialog(
        "TfmSmsMsgSave", "메시지 저장", {Field("subject", "EdSaveMsgSubject", "제목"), ownCategory(kind)},
        {required("subject", "제목을 입력하세요."),
         {"message", [memo](const Form&) { return !memo->text().isEmpty(); }, "메시지를 입력하세요."}},
        source.window());
    dialog.add(memo);
    dialog.texts = {"정상적으로 등록하였습니다.", "등록에 실패하였습니다."};
    QString saved;
    dialog.save = [&](Form& form) {
        form.given = {
            {"message", memo->text()}, {"kind", nameOf(kind)}, {"category", chosenCategoryName(form)}};
        const QByteArray statement = R"(
            insert into directory.msg_emoticon (emo_idx, top_lev_idx, user_idx, emo_cate_idx, emo_subject, emo_content,
                                                emo_thema, emo_lank, emo_hit, emo_type, reg_date)
            values (directory.sql_get_seq('EM', 'emoticon', 4), :franchise, :user, :emo_cate_idx, :subject, :message,
                    :category, '0', 0, :kind, sysdate())
            returning emo_idx)";
        saved = tenant().value(statement, form.parameters(statement));
        return true;
    };

    const auto remove = [&] {
        if (!source.phrase().isEmpty() && !source.mayReplaceText()) return;
        const QString failed = "메시지 삭제가 실패하였습니다.";
        dialog.form().given = {{"phrase", source.phrase()}};
        const bool isGone = inTransaction(failed, [&] {
            if (dialog.form().exec(R"(delete from directory.msg_emoticon
                    where emo_idx = :phrase and top_lev_idx = :franchise and user_idx = :user)") == 0)
                throw Refusal(failed);
        });
        if (!isGone) return;
        ShowMsg("메시지가 삭제 되었습니다.");
        source.clear();
        dialog.done(QDialog::Accepted);
    };
    dialog.addButton("bsSkinButton1", "삭제", remove);
    if (dialog.exec() != QDialog::Accepted) return false;
    // From now on the text is this phrase, unless other words were saved: "삭제" deletes the one that it is.
    if (!source.text().isEmpty() && memo->text() == source.text()) source.setText(source.text(), saved);
    return true;
}

} // namespace customers
