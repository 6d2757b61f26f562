#include "boards/post_editor.h"
#include "boards/surveys.h"
#include "common/dm.h"
#include "common/lookups.h"
#include "components/controls/Survey.h"
#include "platform/ui/message.h"
#include "platform/ui/window_size.h"

#include <QKeyEvent>
#include <QPushButton>
#include <QScrollArea>
#include <QVBoxLayout>

namespace boards {

// Every choice, with what the target has answered.
static db::Rows readItems(const db::Row& target)
{
    return readRows(R"(
        select i.*, a.sid_idx as answer_sid_idx
        from survey_item i
        left join erp_survey_store_ans a
          on a.survey_store_idx = :target and a.sim_idx = i.sim_idx and (a.sid_idx = i.sid_idx or i.m_select_type = 3)
        where i.survey_idx = :survey
        order by m_seq, d_seq)",
                    {{"target", target.text("survey_store_idx")}, {"survey", target.text("survey_idx")}});
}

// The same as long as the questions ask the same.
static QStringList wordingOf(const db::Rows& items)
{
    QStringList words;
    for (const db::Row& item : items)
        words << item.text("m_title") << item.text("m_select_type") << item.text("sid_idx")
              << item.text("d_note");
    return words;
}

static QList<TSurvey*> BuildSurveyPanels(const db::Rows& items, bool isEditable, QScrollArea& box)
{
    const QList<TSurvey::TSurveyViewType> views{TSurvey::svRadio, TSurvey::svCheckBox, TSurvey::svEdit,
                                                TSurvey::svDrop};
    QList<TSurvey*> panels;
    for (const db::Row& item : items) {
        if (panels.isEmpty() || panels.last()->QuestionCode != item.text("sim_idx")) {
            panels += new TSurvey(views.value(item.integer("m_select_type") - 1));
            panels.last()->QuestionCode = item.text("sim_idx");
            panels.last()->SetQuestionNo("질문 " + item.text("m_seq") + ")");
            panels.last()->SetQuestionSubject(item.text("m_title"));
        }
        panels.last()->Item_Add(item.text("sid_idx"), item.text("d_note"), item.text("answer_sid_idx"));
    }
    box.setWidgetResizable(true);
    box.setWidget(new QWidget);
    auto* rows = new QVBoxLayout(box.widget());
    for (TSurvey* panel : panels) {
        panel->SetEditAble(isEditable);
        rows->addWidget(panel);
    }
    rows->addStretch(1);
    return panels;
}

namespace {
// What is sent can't be changed any more, so an Enter between the answers doesn't send them.
struct AnswerForm : PostEditor {
    using PostEditor::PostEditor;
    void keyPressEvent(QKeyEvent* event) override
    {
        if (event->key() != Qt::Key_Return && event->key() != Qt::Key_Enter) PostEditor::keyPressEvent(event);
    }
};
} // namespace

static void SaveSurveyAnswers(PostEditor& form, const db::Row& target, const db::Rows& items,
                              const QList<TSurvey*>& panels)
{
    // The survey's row comes first: other answers and its editor wait for it.
    const auto changes = [&](const char* statement) { return form.run(statement).changed() == 1; };
    if (!changes(R"(update erp_survey set answer_count = coalesce(answer_count, 0) + 1, editable_yn = 'N'
                    where survey_idx = :survey_idx and si_use_yn = 'Y' and si_done = 'N')") ||
        !changes(R"(update erp_survey_store set ss_done = 'Y', ss_user_idx = :user, ss_write_date = sysdate()
                    where survey_store_idx = :survey_store_idx and ss_done = 'N')") ||
        wordingOf(readItems(target)) != wordingOf(items))
        throw Refusal("설문이 존재하지 않습니다.");
    for (const TSurvey* panel : panels)
        form.run(
            R"(insert into erp_survey_store_ans (survey_store_ans_idx, survey_store_idx, sim_idx, sid_idx)
                    select sql_get_seq('I', 'ERPSURVEYSTOREANS', 5), :survey_store_idx, :question, nullif(answer, '')
                    from unnest(:answers::text[]) answer)",
            {{"question", panel->QuestionCode}, {"answers", *panel->Return_Result()}});
}

bool OpenSurveyAnswerForm(QWidget* owner, const QString& survey)
{
    if (!IsServerConnected()) return false;
    AnswerForm form("TfmSurveyWrite", "설문작성", {Field("si_title", "EditTitle", "제목").readOnly()}, {},
                    owner);
    const auto target =
        form.read(R"(select * from erp_survey join erp_survey_store on ss_survey_idx = survey_idx
                                     where survey_idx = :survey and ss_store_idx = :own_store)",
                  {{"survey", survey}});
    const QString refusal = !target                          ? "해당 설문이 존재하지 않습니다."
                            : !target->isYes("si_use_yn")    ? "해당 설문이 유효하지 않습니다."
                            : target->text("si_done") != "N" ? "설문이 마감되었습니다."
                                                             : "";
    if (!refusal.isEmpty()) return ShowMsg(refusal), false;
    db::Rows items;
    try {
        items = readItems(*target);
    } catch (const db::Error& error) {
        return ShowFailure("데이터 조회에 실패하였습니다.", error), false;
    }

    const bool isOpen = target->text("ss_done") == "N";
    auto* box = new QScrollArea;
    box->setObjectName("ScrollBox");
    const QList<TSurvey*> panels = BuildSurveyPanels(items, isOpen, *box);
    form.add(box);
    form.staysOnEscape = isOpen;
    ui::sizeWindow(form, {920, 660});
    if (!isOpen) {
        form.lockInputs();
        form.setButtons({.close = "닫기"});
    }
    form.failed = "저장에 실패하였습니다.";
    form.confirm = [&] {
        const auto open =
            std::ranges::find_if(panels, [](const TSurvey* panel) { return !panel->Return_Result(); });
        if (open == panels.end() && !panels.isEmpty()) return true;
        if (open != panels.end()) box->ensureWidgetVisible(*open);
        return ShowMsg("미답변 항목이 있습니다."), false;
    };
    form.write = [&] { SaveSurveyAnswers(form, *target, items, panels); };
    return form.exec();
}

} // namespace boards
