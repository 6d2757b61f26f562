#include "common/dm.h"
#include "common/keys.h"
#include "common/login.h"
#include "customers/dialogs.h"
#include "customers/library.h"
#include "platform/ui/message.h"
#include "screen/forms/form.h"

#include <QFileInfo>

namespace customers {

namespace {

QList<Field> imageFields()
{
    return {Field("idx", "EditImgIdx", "인  덱  스").initially("자동생성").readOnly(),
            Field("subject", "EditImgSubject", "제        목"),
            Field("note", "EditImgNote", "설        명"),
            ownCategory(MessageKind::Mms),
            Field("use_yn", "EditImgUseYn", "사용여부", Choices{{"Y", "사용"}, {"N", "중지"}}),
            Field("public_yn", "EditImgPublicYn", "공개여부", Choices{{"Y", "공개"}, {"N", "비공개"}}),
            Field("file", "EditImgFileName", "파  일  명", Field::File)
                .accepting("모든 형식 (*.jpg *.JPG *.swf *.avi *.wmv);;JPG (*.jpg *.JPG);;SWF (*.swf);;AVI "
                           "(*.avi);;WMV (*.wmv)")
                .button("bsSkinButton1", "찾기")};
}

QString extension(const Form& form)
{
    return QFileInfo(form.value("file")).suffix().toUpper();
}

const QList<Check> imageChecks{
    required("subject", "제목을 확인해주십시오."),
    required("note", "설명을 확인해주십시오."),
    {"file", [](const Form& form) { return !extension(form).isEmpty(); }, "이미지를 확인해주십시오.",
     Check::Always},
    {"file", [](const Form& form) { return extension(form) == "JPG"; }, "jpg 파일만 저장 가능 합니다."}};

class TfmMmsImageManager : public FormDialog {
  public:
    explicit TfmMmsImageManager(QWidget* owner)
        : FormDialog("TfmMmsImageManager", "MMS 그림관리", imageFields(), imageChecks, owner)
    {
        form().focus("note");
    }

    // The file goes first, while nothing is locked; it leaves again when its row can't be written.
    void accept() override
    {
        const QString failed = "등록작업에 실패하였습니다.", file = form().file("file");
        if (!form().check()) return;
        if (!QFileInfo::exists(file)) return ShowMsg(file + "가 존재하지 않습니다.");
        if (!IsServerConnected()) return;

        const PictureServer server = PictureServer::read();
        const QString key = GetNameServerLinkSeq("MM", "MMSCONTENTS", 4);
        const QString name = QStringList{key, GetLoginUserIdx(), endOfName(form().value("file"))}.join('-');
        if (key.isEmpty() || server.files.port <= 0 || !server.files.store(file, name))
            return ShowMsg(failed);

        form().given = {{"key", key},
                        {"name", name},
                        {"folder", server.folder},
                        {"category", chosenCategoryName(form())}};
        const bool isSaved = inTransaction(failed, [this] {
            form().exec(R"(
                insert into directory.msg_mms_contents
                    (mms_idx, top_lev_idx, user_idx, emo_cate_idx, mms_subject, mms_content, mms_thema, mms_lank, mms_hit,
                     mms_type, file_path, file_name, file_size, use_yn, public_yn, reg_date, utd_date)
                values (:key, :franchise, :user, :emo_cate_idx, :subject, :note, :category, '0', 0,
                        'MMS', :folder, :name, 0, :use_yn, :public_yn, sysdate(), sysdate()))");
        });
        if (isSaved)
            done(Accepted);
        else if (tenant().isOpen()) // else the row may be there after all
            server.files.remove(name);
    }
};

} // namespace

bool ShowMmsImageManager(QWidget* owner)
{
    return TfmMmsImageManager(owner).exec() == QDialog::Accepted;
}

} // namespace customers
