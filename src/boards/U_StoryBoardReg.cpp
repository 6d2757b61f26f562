#include "boards/U_StoryBoardReg.h"

#include "boards/post_editor.h"
#include "boards/words.h"
#include "common/choices.h"
#include "common/files.h"
#include "common/login.h"
#include "common/lookups.h"
#include "platform/ui/message.h"

namespace boards {

// Points at the end are for events on this board only. True when they had to be given up.
static bool dropsPointsAtTheEnd(Form& form)
{
    const Choices kinds = form.choices("event_type");
    const QString where = form.value("form_type");
    if (where.isEmpty() || where == "STORY" ||
        !kinds.contains(Choice{form.value("event_type"), "종료시 1회"}))
        return false;
    form.setValue("event_type", kinds.first().code);
    return true;
}

static Field::Reaction pushes(const char* other)
{
    return [other](Form& form) {
        const auto [first, last] = std::pair(form.value("start_date"), form.value("end_date"));
        if (first > last) form.setValue(other, qstrcmp(other, "end_date") == 0 ? first : last);
    };
}

static QList<Field> eventFields()
{
    const Choices accruals = choicesOf("select epbc_code, epbc_name from erp_point_board_config where "
                                       "epbc_type = 'STORY' order by epbc_seq");
    const bool hasDone = std::ranges::count(accruals, "DONE", &Choice::code) > 0;
    const Choices places{{"", "선택하세요"},
                         {"VOICE", "고객의소리"},
                         {"STORY", "이벤트게시판"},
                         {"JOIN", "신규회원"},
                         {"LOGIN", "로그인"}};
    return {
        Field("title", "EditTitle", "제목"),
        Field("note", "EditNote", "내용", Field::Memo).untrimmed().lines(10),
        Field("use_yn", "EditUseYn", "사용여부", inUseOrNot),
        Field("add_filename", "EditAddFile", "첨부 파일 1", Field::File)
            .accepting(pictureFiles)
            .button("BtnFileSearch", "찾기")
            .button("BtnFileDelete", "삭제"),
        Field("add_filename2", "EditAddFile2", "첨부 파일 2", Field::File)
            .accepting(pictureFiles)
            .button("BtnFileSearch2", "찾기")
            .button("BtnFileDelete2", "삭제"),
        Field("start_date", "EditStartDate", "기간 설정", Field::Date).unit("~").onChange(pushes("end_date")),
        Field("end_date", "EditEndDate", "", Field::Date)
            .beside()
            .initially(QDate::currentDate().addDays(10).toString(Qt::ISODate))
            .onChange(pushes("start_date")),
        Field("form_type", "EditFormType", "이벤트 타입", places).fixed().onChange(dropsPointsAtTheEnd),
        Field("event_type", "EditEventType", "적립 유형", accruals)
            .initially(hasDone ? "DONE" : "")
            .fixed()
            .onChange([](Form& form) {
                if (dropsPointsAtTheEnd(form)) ShowMsg("종료시1회 적립 유형을 선택할 수 없는 이벤트 입니다.");
            }),
        Field("event_point_use", "EditPointUse", "포인트사용", inUseOrNot),
        Field("event_point_value", "EditEventPointValue", "포인트 값", Field::Number).upTo(9).initially("0"),
        Field("event_limit", "EditPointLimit", "제한횟수", Field::Number).upTo(9).initially("0"),
    };
}

// No other open event of the kind may end within the period.
static void CheckEventPeriod(PostEditor& editor, const QString& post)
{
    if (editor.form().value("form_type") == "STORY") return;
    lockOwner("events of " + GetFranchiseIdx());
    if (!editor
             .run(R"(
            select from erp_point_board_head h join erp_story_board p on p.board_idx = h.story_board_idx
            where p.franchise_idx = :franchise and p.use_yn = 'Y' and p.delete_yn = 'N' and p.board_idx <> :post
              and h.form_type = :form_type and h.event_close_yn = 'N' and h.end_date between :start_date and :end_date)",
                  {{"post", post}})
             .isEmpty())
        throw Refusal("기간안에 중복되는 이벤트가 있습니다.\r기간을 확인해 주세요.");
}

static void writeEvent(PostEditor& editor, const QString& post, const std::optional<db::Row>& before)
{
    CheckEventPeriod(editor, post);
    const auto attach = [&](const char* column, const char* stored, int slot) {
        return editor
            .attach(column, before ? before->text(stored) : QString(),
                    [&] {
                        return QString("StoryBoard\\%1_%2_%3_").arg(GetFranchiseIdx()).arg(slot).arg(post) +
                               endOfName(editor.form().value(column));
                    })
            .stored;
    };
    const db::Params values{{"post", post},
                            {"stored", attach("add_filename", "add_fullfilename", 1)},
                            {"stored2", attach("add_filename2", "add_fullfilename2", 2)},
                            {"points", editor.form().number("event_point_value")},
                            {"limit", editor.form().number("event_limit")}};
    if (before) {
        editor.changeRow(R"(
            update erp_story_board
            set title = :title, note = :note, writer_cd = :user, update_date = sysdate(), use_yn = :use_yn,
                add_filename = :add_filename, add_fullfilename = :stored,
                add_filename2 = :add_filename2, add_fullfilename2 = :stored2
            where board_idx = :post and delete_yn = 'N')",
                         values);
        return editor.changeRow(R"(
            update erp_point_board_head
            set start_date = :start_date, end_date = :end_date, event_point_use = :event_point_use,
                event_point_value = :points, event_limit = :limit
            where story_board_idx = :post and form_type = :form_type and event_close_yn = 'N'
              and xmin::text = :version)",
                                values);
    }
    keyOfEntry(editor.run(R"(
        call proc_story_board2('1', :post, :title, :note, null, null, 0, 0, '1', '1', :user, :franchise, null,
                               :add_filename, :stored, :add_filename2, :stored2, 'N', null, null, null, null))",
                          values));
    editor.run("update erp_story_board set use_yn = :use_yn where board_idx = :post",
               values); // no parameter has it
    editor.run(R"(
        insert into erp_point_board_head (epbh_idx, story_board_idx, form_type, start_date, end_date, event_type,
                                          event_point_use, event_point_value, event_close_yn, event_limit)
        values (sql_get_seq('I', 'POINTBOARDHEADIDX', 5), :post, :form_type, :start_date, :end_date, :event_type,
                :event_point_use, :points, 'N', :limit))",
               values);
}

QString OpenPostEditor(QWidget* owner, const QString& post)
{
    PostEditor editor("TfmStoryBoardReg", "이벤트 게시판", eventFields(),
                      {required("title", "제목을 확인해주십시오."),
                       required("note", "내용을 확인해주십시오."),
                       required("use_yn", "사용여부를 확인해주십시오."),
                       required("event_type", "적립유형을 확인해주십시오."),
                       required("event_point_use", "포인트 사용을 확인해주십시오."),
                       required("form_type", "이벤트 타입을 확인해주십시오.")},
                      owner);
    std::optional<db::Row> before;
    if (post.isEmpty()) {
        const QString points = LookupFieldValue(R"(
            select trunc(epbc_point_default) from erp_point_board_config
            where epbc_type = 'STORY' and epbc_code = :code and epbc_point_default = trunc(epbc_point_default))",
                                                {{"code", editor.form().value("event_type")}});
        if (!points.isEmpty()) editor.form().setValue("event_point_value", points);
    } else {
        before = editor.read(
            R"(select p.*, h.*, h.xmin::text as version
               from erp_story_board p join erp_point_board_head h on story_board_idx = board_idx
               where board_idx = :post and franchise_idx = :franchise)",
            {{"post", post}});
        if (before && before->text("event_close_yn") != "N") editor.lockInputs();
    }
    QString key = post;
    editor.write = [&] {
        if (post.isEmpty()) key = drawKey(events.sequence);
        writeEvent(editor, key, before);
    };
    return editor.exec() ? key : QString();
}

} // namespace boards
