#include "boards/U_NoticeDetail.h"

#include "boards/notice_text.h"
#include "boards/post_editor.h"
#include "boards/rtf.h"
#include "boards/words.h"
#include "common/dm.h"
#include "common/login.h"
#include "common/lookups.h"
#include "platform/ui/message.h"
#include "platform/ui/window_size.h"

#include <QFileInfo>
#include <QPushButton>
#include <QTextEdit>

namespace boards {

namespace {

constexpr int slotCount = 6;
const char* const chooseButtons[]{"BtnAddFile1", "BtnAddFile2", "BtnAddFile3",
                                  "BtnAddFile4", "BtnAddFile5", "BtnAddFile6"};
const char* const clearButtons[]{"BtnDelFile1", "BtnDelFile2", "BtnDelFile3",
                                 "BtnDelFile4", "BtnDelFile5", "BtnDelFile6"};

QByteArray slotColumn(int slot)
{
    return "file_" + QByteArray::number(slot);
}

Field slotField(int slot, const Field::Type& type = {})
{
    Field field(slotColumn(slot), "EditAppendFile" + QByteArray::number(slot), QString("첨부%1").arg(slot),
                type);
    if (slot == 1) field.group({});
    if (slot % 2 == 0) field.beside();
    return field;
}

// Two stand in a row, and the first would take all the room.
void widenSlots(Form& form, int width)
{
    for (int slot = 2; slot <= slotCount; slot += 2)
        form.control(slotColumn(slot))->setMinimumWidth(width);
}

QString captionOf(const NoticeToEdit& notice, const QString& mode)
{
    return QString("%1 - %2 (%3)")
        .arg(notice.kind == "1" ? "공지사항" : "요청사항", notice.forCustomers ? "고객용" : "매장용", mode);
}

// Stores write nothing for customers; kind and link are stored with the notice only.
QList<Field> headFields(const NoticeToEdit& notice)
{
    const auto isPostOnly = [](const Form& form) { return form.value("target") == "customers"; };
    return {
        Field("notice_idx", "EditNoticeIdx", "인덱스", 12).initially("자동생성").readOnly(),
        Field("reg_kind", "EditRegKind", "구분", Choices{{"1", "일반"}, {"2", "긴급"}})
            .beside()
            .closedWhen(isPostOnly),
        Field("target", "OptionGubun", "",
              {Field::Radio, {{"stores", "매장"}, {"customers", "고객"}, {"all", "전체"}}})
            .beside()
            .fixed()
            .initially(notice.kind != "1"    ? "none"
                       : notice.forCustomers ? "customers"
                                             : "stores")
            .closedWhen([kind = notice.kind](const Form&) { return kind != "1" || IsStoreLogin(); }),
        Field("title", "EditTitle", "제목", 120),
        Field("youtube_link", "EditYoutubeLink", "링크", 120).closedWhen(isPostOnly),
    };
}

// The row with its six slots as file_1, stored_1 …; the first lies in the row itself.
QByteArray withSlots(const QByteArray& row)
{
    QByteArray columns = "n.*, n.add_filename as file_1, n.add_fullfilename as stored_1", joins;
    for (int slot = 2; slot <= slotCount; ++slot) {
        columns += QByteArray(", f#.add_filename as file_#, f#.add_fullfilename as stored_#")
                       .replace('#', QByteArray::number(slot));
        joins +=
            QByteArray(" left join erp_notice_add_file f# on f#.notice_idx = n.notice_idx and f#.seq_no = #")
                .replace('#', QByteArray::number(slot));
    }
    return "select " + columns + " from (" + row + ") n" + joins;
}

class TfmNoticeDetail : public PostEditor {
  public:
    TfmNoticeDetail(QWidget* owner, const NoticeToEdit& notice)
        : PostEditor("TfmNoticeDetail", captionOf(notice, notice.key.isEmpty() ? "등록" : "수정"),
                     fieldsOf(notice), {required("title", "제목을 확인해주십시오.")}, owner),
          notice_(notice),
          key_(notice.key)
    {
        add(text_);
        ui::sizeWindow(*this, {900, 640});
        widenSlots(form(), 230);
        failed = notSent = key_.isEmpty() ? "등록작업에 실패하였습니다." : "수정작업에 실패하였습니다.";
        confirm = [this] {
            const bool isValid = ValidateNoticeInput();
            isUnreadAgain_ = isValid && asksToBeReadAgain();
            return isValid;
        };
        write = [this] { notice_.key.isEmpty() ? InsertNotice() : UpdateNotice(); };
        key_.isEmpty() ? form().focus("title") : LoadNoticeForEdit();
    }
    const QString& key() const { return key_; }

  private:
    static QList<Field> fieldsOf(const NoticeToEdit& notice)
    {
        QList<Field> fields = headFields(notice);
        for (int slot = 1; slot <= slotCount; ++slot)
            fields += slotField(slot, Field::File)
                          .button(chooseButtons[slot - 1], "찾기")
                          .button(clearButtons[slot - 1], QString("삭제%1").arg(slot));
        return fields;
    }

    void LoadNoticeForEdit()
    {
        const char* const ofStores = R"(
            select n.*, case reg_type when '1' then 'stores' end as target, rich_text
            from erp_notice n left join erp_notice_rich on n_idx = notice_idx and gubun = 'NOTICE' and rich = 'Y'
            where notice_idx = :key)";
        const char* const ofCustomers = R"(
            select board_idx as notice_idx, b.title, b.note, b.add_filename, b.add_fullfilename, reg_kind, youtube_link,
                   b.update_date, 'customers' as target, rich_text
            from erp_notice_board b
            left join erp_notice on notice_idx = board_idx
            left join erp_notice_rich on n_idx = board_idx and gubun = 'BOARD' and rich = 'Y'
            where board_idx = :key)";
        const auto row = read(withSlots(notice_.forCustomers ? ofCustomers : ofStores), {{"key", key_}});
        text_->setEnabled(row.has_value());
        if (!row) return;
        if (row->isNull("rich_text"))
            text_->edit->setPlainText(row->text("note"));
        else
            rtf::read(row->text("rich_text"), *text_->edit->document());
        text_->edit->moveCursor(QTextCursor::Start);
        text_->edit->setFocus();
    }

    bool ValidateNoticeInput()
    {
        if (text_->edit->toPlainText().isEmpty()) {
            ShowMsg("내용을 확인해주십시오.");
            text_->edit->setFocus();
            return false;
        }
        for (int slot = 1; slot <= slotCount; ++slot)
            if (const QString path = form().file(slotColumn(slot));
                !path.isEmpty() && !QFileInfo(path).isFile()) {
                ShowMsg(path + "가 존재하지 않습니다.");
                form().focus(slotColumn(slot));
                return false;
            }
        return true;
    }

    // Else nobody who knows the earlier words hears of the correction.
    bool asksToBeReadAgain() const
    {
        return !notice_.key.isEmpty() && !notice_.forCustomers && hasChanges() &&
               ExecScalarInt(
                   "select count(*) from erp_notice_list where notice_idx = :key and read_count > 0 "
                   "and to_franchise_or_store_idx <> :party",
                   {{"key", key_}, {"party", ownParty()}}) > 0 &&
               agrees("이미 확인한 곳이 있습니다.\r수정한 글을 다시 미확인으로 표시하시겠습니까?");
    }

    // A new file gets a new name: a notice and its customer post may share the old one.
    db::Params valuesWith(int slot)
    {
        Attachment file;
        if (form().hasChanged(slotColumn(slot)))
            file = attach(slotColumn(slot), {}, [&] {
                const QString extension = QFileInfo(form().file(slotColumn(slot))).suffix();
                return "NoticeBoard\\" + GetFranchiseIdx() + '_' + drawKey("NOTICEADDFILEIDX") + "_AddFile" +
                       (extension.isEmpty() ? "" : "." + extension);
            });
        return {{"key", key_},           {"note", text_->edit->toPlainText()},
                {"slot", slot},          {"file", file.name.toUpper()},
                {"stored", file.stored}, {"has_changed", form().hasChanged(slotColumn(slot))},
                {"party", ownParty()}};
    }

    void InsertNotice()
    {
        key_ = tenant().value("select directory.sql_get_seq('I', 'ERPNOTICE', 5)");
        const db::Params values = valuesWith(1);
        const QString target = form().value("target");
        if (target != "customers") {
            run(R"(call add_notice(:key, :kind, :reg_kind, :title, :note, :file, :stored, :youtube_link, :thread,
                                   :franchise, :own_store, :user, :answered))",
                values + db::Params{{"kind", notice_.kind},
                                    {"thread", notice_.thread},
                                    {"answered", notice_.answered}});
            writeFormatted("NOTICE");
        }
        if (target == "customers" || target == "all") {
            const db::Rows answer = run(R"(
                call proc_notice_board('1', :key, :title, :note, null, null, 0, 0, '1', '1', :user, :franchise, null,
                                       :file, :stored, 'N', null, null))",
                                        db::Params{{"note", text_->edit->toPlainText().trimmed()}} + values);
            if (answer.first().text("rtn_code_out") != "1")
                throw db::Error(answer.first().text("rtn_value_out"));
            writeFormatted("BOARD");
        }
        writeFurtherSlots();
    }

    void UpdateNotice()
    {
        changeRow(notice_.forCustomers ? R"(
            update erp_notice_board
            set title = :title, note = :note, update_date = sysdate(),
                add_filename = case when :has_changed then :file else add_filename end,
                add_fullfilename = case when :has_changed then :stored else add_fullfilename end
            where board_idx = :key and franchise_idx = :franchise and delete_yn = 'N'
              and update_date is not distinct from :update_date::timestamp)"
                                       : R"(
            update erp_notice
            set title = :title, note = :note, reg_kind = :reg_kind, youtube_link = :youtube_link, updatedate = sysdate(),
                add_filename = case when :has_changed then :file else add_filename end,
                add_fullfilename = case when :has_changed then :stored else add_fullfilename end
            where notice_idx = :key and franchise_or_store_idx = :party
              and updatedate is not distinct from :updatedate::timestamp)",
                  valuesWith(1));
        writeFormatted(notice_.forCustomers ? "BOARD" : "NOTICE");
        writeFurtherSlots();
        if (isUnreadAgain_)
            run("update erp_notice_list set read_count = 0 "
                "where notice_idx = :key and to_franchise_or_store_idx <> :party",
                {{"key", key_}, {"party", ownParty()}});
    }

    void writeFormatted(const char* of)
    {
        run(R"(with earlier as (delete from erp_notice_rich where n_idx = :key and gubun = :of)
               insert into erp_notice_rich (n_idx, rich, gubun, rich_text) values (:key, 'Y', :of, :text))",
            {{"key", key_}, {"of", of}, {"text", rtf::write(*text_->edit->document())}});
    }

    void writeFurtherSlots()
    {
        for (int slot = 2; slot <= slotCount; ++slot)
            if (form().hasChanged(slotColumn(slot)))
                run(R"(with earlier as (delete from erp_notice_add_file where notice_idx = :key and seq_no = :slot)
                       insert into erp_notice_add_file (notice_idx, seq_no, add_filename, add_fullfilename)
                       select :key, :slot, :file::text, :stored where :file is not null)",
                    valuesWith(slot));
    }

    const NoticeToEdit notice_;
    QString key_;
    bool isUnreadAgain_ = false;
    NoticeText* const text_ = new NoticeText;
};

} // namespace

// One that was written to stores and customers is two, which are changed one by one.
static bool differsFromItsTwin(const QString& notice)
{
    return ExecScalarInt(R"(
               select count(*) from erp_notice n join erp_notice_board b on board_idx = notice_idx and delete_yn = 'N'
               where notice_idx = :key and (n.title, btrim(n.note, E' \n'), n.add_filename)
                     is distinct from (b.title, btrim(b.note, E' \n'), b.add_filename))",
                         {{"key", notice}}) > 0;
}

// What head office writes below its notices, or as a request, has no readers; a notice is sent later.
static bool reachesNobody(const NoticeToEdit& notice, const QString& key)
{
    return !IsStoreLogin() && !notice.forCustomers && (notice.kind != "1" || !notice.thread.isEmpty()) &&
           ExecScalarInt("select count(*) from erp_notice_list "
                         "where notice_idx = :key and to_franchise_or_store_idx <> :franchise",
                         {{"key", key}}) == 0;
}

void ClearNoticeTemp()
{
    runQuietly("delete from erp_notice_temp");
}

QString OpenNoticeEditor(ReportScreen* owner, const NoticeToEdit& notice)
{
    TfmNoticeDetail editor(owner, notice);
    if (!editor.exec()) return {};
    ClearNoticeTemp();
    if (!notice.key.isEmpty() && differsFromItsTwin(notice.key))
        ShowMsg(QString("%1 목록의 같은 글은 변경되지 않았습니다.")
                    .arg(notice.forCustomers ? "매장용" : "고객용"));
    if (editor.form().value("target") == (notice.forCustomers ? "stores" : "customers")) {
        owner->grid().table().setCurrentIndex({}); // else "삭제" and "적용" would mean an older one
        ShowMsg(QString("%1 목록에 등록되었습니다.").arg(notice.forCustomers ? "매장용" : "고객용"));
        return {};
    }
    if (notice.key.isEmpty() && reachesNobody(notice, editor.key()))
        ShowMsg("본사 목록에만 등록되었습니다. 매장에는 전달되지 않습니다.");
    return editor.key();
}

void OpenNoticeView(QWidget* owner, const QString& kind, const QString& delivery)
{
    QStringList stored(slotCount);
    QList<Field> fields = headFields({kind});
    for (int slot = 1; slot <= slotCount; ++slot)
        fields += slotField(slot).button(chooseButtons[slot - 1], "저장", [&stored, slot](Form& form) {
            SaveAttachmentAs(&form, {form.value(slotColumn(slot)), stored[slot - 1]});
        });
    for (Field& field : fields)
        field.readOnly();
    PostEditor view("TfmNoticeDetail", captionOf({kind}, "보기"), fields, {}, owner);
    const auto notice =
        view.read(withSlots(R"(select n.* from erp_notice n join erp_notice_list using (notice_idx)
                                               where notice_list_idx = :delivery)"),
                  {{"delivery", delivery}});
    if (!notice) return;
    for (int slot = 1; slot <= slotCount; ++slot)
        stored[slot - 1] = notice->text("stored_" + QByteArray::number(slot));
    if (notice->text("franchise_or_store_idx") != ownParty())
        runQuietly("update erp_notice_list set read_count = read_count + 1 where notice_list_idx = :delivery",
                   {{"delivery", delivery}});
    view.add(BuildNoticeViewPage(notice->text("note"), stored));
    ui::sizeWindow(view, {1000, 680});
    widenSlots(view.form(), 350);
    view.okButton->setFocus();
    view.exec();
    ClearNoticeTemp();
}

} // namespace boards
