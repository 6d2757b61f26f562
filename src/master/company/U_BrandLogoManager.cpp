#include "common/files.h"
#include "common/keys.h"
#include "common/login.h"
#include "master/company/screens.h"
#include "master/company/words.h"
#include "platform/ui/message.h"
#include "screen/reports/report_windows.h"
#include "screen/reports/row_editor.h"
#include "subjects/filters.h"
#include "subjects/store_group_picker.h"
#include "subjects/store_pickers.h"

#include <QFileInfo>
#include <QLabel>

using namespace master::company;

// What tills and kiosks show. Head office keeps the images of a brand and sends copies; a store keeps its
// own.
namespace {

struct ImageKind {
    QString name, nameInHistory;
    bool takesSeveral;       // and films too
    QString resolution = {}; // of a kiosk's screen
};
// Stored as 1 to 6.
const QList<ImageKind> kinds{
    {"포스_로그인", "로그인이미지", false},
    {"포스_매출등록", "매출등록이미지", false},
    {"포스_듀얼", "듀얼이미지", true},
    {"키오스크_로고", "키오스크_로고", false, "1080 * 274"},
    {"키오스크_바탕", "키오스크_바탕", false, "1034 * 1234"},
    {"키오스크_대기", "키오스크_대기", true, "1080 * 1734"},
};

Choices kindChoices(QString ImageKind::*text)
{
    Choices choices;
    for (const ImageKind& kind : kinds)
        choices += Choice{QString::number(choices.size() + 1), kind.*text};
    return choices;
}

// -- The editor

const QString undrawnKey = "자동생성";

bool UploadImageFile(Form& form, const QString& owner, const QString& failed)
{
    const QString path = form.file("img_filename"), name = form.value("img_filename");
    if (path.isEmpty()) return true;
    if (!QFileInfo::exists(path)) throw Refusal(path + "가 존재하지 않습니다.");
    QString key = form.value("img_idx");
    if (key == undrawnKey) key = GetNameServerLinkSeq("I", "ERPBRANDIMGMNG");
    const QString nameOnServer = QStringList{key, owner, endOfName(name)}.join('-');
    if (key.isEmpty() || !tillFiles().store(path, "IMAGE/" + nameOnServer)) throw Refusal(failed);
    form.setValue("img_idx", key);
    form.setValue("img_fullname", nameOnServer);
    form.setValue("img_filename", name.toUpper());
    return true;
}

DialogEditor editorOf(const ImageKind& kind, const QString& owner, bool isNew)
{
    const QString failed = isNew ? "등록작업에 실패하였습니다." : "수정작업에 실패하였습니다.";
    const QString files = kind.takesSeveral
                              ? "All (*.jpg *.swf *.avi *.wmv *.mp4);;jpg (*.jpg);;swf (*.swf);;"
                                "avi (*.avi);;wmv (*.wmv);;mp4 (*.mp4)"
                              : "All (*.jpg);;jpg (*.jpg)";
    DialogEditor editor{
        .name = "TfmBrandLogoManagerDetail",
        .title = kind.resolution.isEmpty() ? "포스 이미지 관리" : "키오스크 이미지 관리",
        .stored = Stored{.table = IsStoreLogin() ? "ss_image_logo" : "erp_brand_img_mng",
                         .code = "img_idx",
                         .owner = {IsStoreLogin() ? "store_idx" : "brand_idx", "owner"},
                         .parents = {"img_types"},
                         .stamps = IsStoreLogin() ? QList{stamp::forTills(), stamp::value("download_yn", "N")}
                                                  : QList{stamp::time("img_regdate")},
                         .beforeSave = [=](Form& form) { return UploadImageFile(form, owner, failed); }},
        .fields = {Field("img_idx", "EditImgIdx", "인덱스", 12).readOnly().initially(undrawnKey),
                   Field("img_note", "EditImgNote", "설명", 120),
                   Field("img_use_yn", "EditImgUseYn", "사용여부", Choices{{"Y", "사용"}, {"N", "중지"}}),
                   Field("img_filename", "EditImgFileName", "파일명", Field::File)
                       .accepting(files)
                       .button("BtnFind", "찾기")
                       .button("EditImgFileNameClear", {}),
                   Field("img_fullname", "").unseen(), Field("base_folder", "").unseen().initially("CF")},
        .checks = {required("img_note", "설명을 확인해주십시오."),
                   required("img_filename", "이미지를 확인해주십시오.")},
        .texts = {.failed = failed},
        .onOpen =
            [resolution = kind.resolution](FormDialog& dialog) {
                if (!resolution.isEmpty()) dialog.add(new QLabel("* 해상도 : " + resolution));
            },
    };
    if (!kind.takesSeveral)
        editor.checks +=
            whenNew(noRowIn("img_note", "한개 이상을 등록할 수 없습니다.",
                            "select from :images where :owner_column = :owner and img_types = :img_types"));
    return editor;
}

// Not the list's `edit`: a double click opens the history.
void editImage(ReportScreen& screen, const std::optional<db::Row>& row)
{
    const ImageKind& kind = kinds[screen.valueOf("img_types").toInt() - 1];
    if (!screen.filters().check()) return;
    if (!row && !kind.takesSeveral && screen.grid().lineCount() > 0)
        return ShowMsg("한개 이상을 등록할 수 없습니다.");
    const QString saved = editIn(editorOf(kind, screen.valueOf("owner"), !row))(screen, row);
    if (saved.isEmpty()) return;
    screen.refresh();
    screen.showSaved({{"IMG_IDX", saved}});
}

// -- The lists

bool mayDelete(ReportScreen& screen, const db::Row& image)
{
    const QString refusal = screen.grid().lineCount() < 2 ? "최소 한개는 존재하여야 합니다."
                            : IsStoreLogin() && image.flag("of_head_office") ? "삭제 권한이 없습니다."
                                                                             : "";
    if (!refusal.isEmpty()) ShowMsg(refusal);
    return refusal.isEmpty();
}

void apply(ReportScreen& screen)
{
    const auto image = screen.rowWanted();
    if (!image || !confirmsDelivery()) return;
    deliverToStores(Delivery::Image, image->text("img_idx"), [&](const QString& list) {
        return ShowStoreMultiSelect(list, screen.valueOf("owner")) ? "DIRECT_SELECTED" : "";
    });
    screen.refresh(); // also the warning before a deletion
}

const Report history{
    .name = "TfmBrandLogoManagerHistory",
    .title = "이력관리",
    .filters = {},
    .lists = {{
        .name = "DBAdvGrid1",
        .title = "매장 목록",
        .columns = {{"STORE_NM", "매장명"},
                    {"IMG_DATE", "일자", grid::Day},
                    {"IMG_FILENAME", "파일명"},
                    grid::Column("IMG_TYPES", "타입").named(codesOf(kindChoices(&ImageKind::nameInHistory))),
                    yesOrNo("DOWNLOAD_YN", "다운여부", "적용", "미적용"),
                    yesOrNo("STORE_USE", "개점여부", "개점", "폐점")},
        .statement = R"(
            select s.store_nm, '20' || substr(i.img_fullname, 2, 6) as img_date, i.img_filename, i.img_types,
                   i.download_yn, s.store_use
            from ss_image_logo i join store_scope(:user) s using (store_idx)
            where i.img_note = :img_note
            order by img_date, s.store_nm)",
    }},
    .tools = Tool::Refresh,
    .searchButton = nullptr,
    .fillsAtOnce = true,
};

void showHistory(ReportScreen& screen)
{
    if (const auto image = screen.grid().currentRow()) ReportDialog(history, &screen, image).exec();
}

} // namespace

void ShowBrandLogoManagerForm()
{
    showReport({
        .name = "TfmBrandLogoManager",
        .title = "브랜드 이미지 관리 등록 / 수정",
        .filters = {filter::owner({.label = "브랜드"}),
                    filter::choice("img_types", "OptionSelect", "타입", kindChoices(&ImageKind::name))},
        .lists = {{
            .name = "DBAdvGrid1",
            .columns = {yesOrNo("IMG_USE_YN", "사용여부", "사용", "중지"),
                        {"IMG_NOTE", "설명", grid::Text.wide(300)},
                        {"IMG_FILENAME", "파일 및 경로", grid::Text.wide(300)}},
            .statement = R"(
                select img_idx, img_use_yn, img_note, img_filename,
                       img_idx in (select img_idx from erp_brand_img_mng) as of_head_office,
                       case when :own_store::text is null and img_idx in (select img_idx from ss_image_logo where img_use_yn = 'Y')
                            then E'삭제하여도 매장에서는 계속 표시됩니다.\r매장에서도 내리려면 먼저 ''중지''로 수정하여 적용해 주십시오.\r'
                       end as warning
                from :images where :owner_column = :owner and img_types = :img_types
                order by img_idx)",
            .key = {"IMG_IDX"},
            .onRow = [](ReportScreen& screen, const db::Row&, const QByteArray&) { showHistory(screen); },
            .remove = Removal{.statement = R"(
                delete from :images
                where :owner_column = :owner and img_idx = :img_idx
                  and (select count(*) from :images where :owner_column = :owner and img_types = :img_types) > 1)",
                              .question = "%warning%삭제하시겠습니까?",
                              .failed = workFailed,
                              .nothing = "최소 한개는 존재하여야 합니다.",
                              .check = mayDelete},
        }},
        .actions =
            {{.name = "BtnSendMsg",
              .caption = "적용",
              .run = apply,
              .shown = [](ReportScreen&) { return !IsStoreLogin(); }},
             {.name = "btnSendHistory", .caption = "이력조회", .run = showHistory, .enabled = hasRow()}},
        .tools = Tools(Tool::New) | Tool::Refresh | Tool::Save | Tool::Delete,
        .commands = {{Tool::New, [](ReportScreen& screen) { editImage(screen, {}); }},
                     {Tool::Save,
                      [](ReportScreen& screen) {
                          if (const auto image = screen.rowWanted()) editImage(screen, image);
                      }}},
        .given = {{"images", db::Name(IsStoreLogin() ? "ss_image_logo" : "erp_brand_img_mng")},
                  {"owner_column", db::Name(IsStoreLogin() ? "store_idx" : "brand_idx")}},
        .searchButton = nullptr,
        .fillsAtOnce = true,
        .searchedBy = {"*"},
    });
}
