#include "common/choices.h"
#include "common/files.h"
#include "common/keys.h"
#include "common/pictures.h"
#include "master/company/screens.h"
#include "master/company/words.h"
#include "screen/reports/row_editor.h"
#include "subjects/filters.h"

#include <QFileInfo>

using namespace master::company;

static QString valueOf(const Form& form, const QByteArray& name)
{
    const db::Value value = valueIn(form.parameters(':' + name), name).value_or(db::Value());
    return value.isNull() ? QString() : QString::fromUtf8(value.text());
}

// A new file takes the place of the one before, under the name that one has on the server.
static bool upload(Form& form)
{
    const QString path = form.file("picture"), name = form.value("picture");
    if (path.isEmpty()) return true;
    if (!QFileInfo::exists(path)) throw Refusal("첨부파일이 존재하지 않습니다.");
    if (!form.isNew() && form.rows().read(form.code(), "adv_idx").isEmpty())
        throw db::Error("the row is gone"); // its file would be replaced all the same
    if (form.value("adv_idx").isEmpty()) form.setValue("adv_idx", GetSeqValue("I", "ADV_BOARD"));
    if (form.value("adv_idx").isEmpty()) return false;
    QString nameOnServer = form.value("add_fullfilename");
    if (nameOnServer.isEmpty())
        nameOnServer =
            "Adv\\" + QStringList{valueOf(form, "store"), form.value("adv_idx"), endOfName(name)}.join('_');
    if (!FtpUpload(path, nameOnServer)) throw Refusal("첨부파일 업로드에 실패하였습니다.");
    form.setValue("add_filename", name);
    form.setValue("add_fullfilename", nameOnServer);
    return true;
}

static void removeFile(const Form& form)
{
    const QString name = form.value("add_fullfilename");
    if (!name.isEmpty() && !programFiles().remove(name)) throw db::Error("the file could not be removed");
}

static void showAd(Form& form)
{
    if (form.isNew()) form.setValue("end_date", QDate::currentDate().addDays(7).toString("yyyyMMdd"));
    const QString name = form.value("add_fullfilename");
    if (name.isEmpty()) return;
    LoadPicture(programFiles().address(name), &form, [&form, name](const QImage& picture) {
        const bool isStillShown = form.value("add_fullfilename") == name && form.file("picture").isEmpty();
        if (isStillShown) form.showPicture("picture", picture);
    });
}

static const RowEditor ad{
    .stored = Stored{.table = "erp_adv_board",
                     .code = "adv_idx",
                     .owner = {"store_idx", "store"},
                     .stamps = {stamp::value("seq", 1).whenNew(), stamp::time("reg_dt").whenNew(),
                                stamp::time("upd_dt")},
                     .beforeSave = upload,
                     .alsoRemove = removeFile},
    .title = "이미지 상세내역",
    .loaded = RowEditor::ByDoubleClick,
    .newButton = "BtnReset",
    .saveButton = "BtnSave",
    .newCaption = "초기화",
    .fields = {Field("start_date", "적용일자", Field::Date).storedAs("yyyyMMdd").unit("~"),
               Field("end_date", "", Field::Date).storedAs("yyyyMMdd").beside(),
               Field("use_yn", "사용여부", inUseOrNot),
               Field("picture", "첨부파일", Field::Picture)
                   .apart()
                   .lines(16)
                   .accepting("이미지 (*.jpg *.jpeg *.png *.gif *.bmp)", 10'000'000,
                              "10메가 바이트를 초과할 수 없습니다.")
                   .button("BtnFind", "찾기"),
               Field("adv_idx", "").unseen(), Field("add_filename", "").unseen(),
               Field("add_fullfilename", "").unseen()},
    .checks = {required("picture", "첨부파일을 선택해 주십시요.")},
    .statement = "select *, add_filename as picture from erp_adv_board where store_idx = :store and adv_idx "
                 "= :adv_idx",
    .onShown = showAd,
    .noParent = "매장을 선택해 주세요.",
    .texts = {"입력되었습니다.", "작업에 실패하였습니다.", "수정되었습니다."},
    .removal = {.button = "BtnDelete",
                .question = "저장된 이미지가 완전히 삭제됩니다.\r삭제하시겠습니까?",
                .done = "삭제 되었습니다.",
                .failed = "삭제에 실패하였습니다.",
                .caption = "지우기"},
};

static const Report advUpload{
    .name = "TfmAdvUpload",
    .title = "전단이미지업로드",
    .filters = {filter::brand(filter::BrandFirst::ByLogin), filter::oneStore("매장을 먼저 선택해주십시오."),
                filter::choice("use", "OptionUseYn", "사용여부", Choices{{"", "전체"}} + inUseOrNot)},
    .lists = {{
        .name = "DBAdvGrid1",
        .title = "목록",
        .columns = {{"ADD_FILENAME", "파일명"},
                    {"START_DATE", "시작일자", grid::Day},
                    {"END_DATE", "종료일자", grid::Day},
                    {"USE_YN", "사용유무", grid::Centre}},
        .statement = R"(
            select :fields from erp_adv_board
            where store_idx = :store and (use_yn = :use or :use is null)
            order by adv_idx)",
        .key = {"ADV_IDX"},
        .excel = "매장 전단 이미지(%store%)",
        .sheet = "매장 전단 이미지(%store%)",
        .editor = &ad,
    }},
    .beforeSearch = [](ReportScreen& screen) { return leaveEditors(screen), true; },
    .search = "갱신",
};

void ShowAdvUploadForm()
{
    showReport(advUpload);
}
