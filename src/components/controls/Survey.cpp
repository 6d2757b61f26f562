/*
 * Shows a question and builds its answer control according to ViewType: a memo, a drop-down list
 * or a column of tick buttons. Item_Add fills that control and Return_Result reads it back, with
 * codes running parallel to the list entries or the buttons. Call countAsRead after the items are
 * added, since hasChanges compares the current answer with the one kept then.
 */
#include "components/controls/Survey.h"

#include "components/controls/tick_button.h"

#include <QAbstractItemView>
#include <QComboBox>
#include <QLabel>
#include <QPlainTextEdit>
#include <QVBoxLayout>

TSurvey::TSurvey(TSurveyViewType ViewType, QWidget* parent)
    : QWidget(parent),
      ViewType(ViewType),
      number(new QLabel(this)),
      subject(new QLabel(this)),
      rows(new QVBoxLayout)
{
    auto* grid = new QGridLayout(this);
    grid->setColumnStretch(1, 1);
    grid->addWidget(number, 0, 0, Qt::AlignTop);
    grid->addWidget(subject, 0, 1);
    grid->addLayout(rows, 1, 1);
    grid->setRowStretch(2, 1); // spare height goes below the answer
    number->setTextFormat(Qt::PlainText);
    subject->setTextFormat(Qt::PlainText);
    subject->setWordWrap(true);
    QFont bold = font();
    bold.setBold(true);
    number->setFont(bold);
    subject->setFont(bold);
    rows->setSpacing(0);
    if (ViewType == svEdit) {
        memo = new QPlainTextEdit(this);
        memo->setObjectName("Answer");
        memo->setTabChangesFocus(true);
        memo->setFixedHeight(8 * memo->fontMetrics().lineSpacing());
        rows->addWidget(memo);
    } else if (ViewType == svDrop) {
        list = new QComboBox(this);
        list->setObjectName("Answer");
        list->setMinimumWidth(80); // a long answer doesn't widen the survey
        rows->addWidget(list, 0, Qt::AlignLeft);
    }
}

void TSurvey::SetQuestionNo(const QString& text)
{
    number->setText(text);
}

void TSurvey::SetQuestionSubject(const QString& text)
{
    subject->setText(text.trimmed());
}

void TSurvey::SetEditAble(bool on)
{
    // A memo is made read-only instead of disabled, so a long answer can still be scrolled.
    if (memo) {
        memo->setReadOnly(!on);
        memo->setStyleSheet(on ? "" : "QPlainTextEdit { background: palette(window); }");
        return;
    }
    setEnabled(on);
    QPalette readable = palette(); // the question stays to be read; its answers turn grey
    readable.setColor(QPalette::Disabled, QPalette::WindowText,
                      readable.color(QPalette::Active, QPalette::WindowText));
    number->setPalette(readable);
    subject->setPalette(readable);
}

void TSurvey::Item_Add(const QString& code, const QString& text, const QString& answer)
{
    if (memo) return memo->setPlainText(answer);
    codes << code;
    if (list) {
        // A combo box selects the first entry it receives by itself. Keeping the index from
        // before, -1 while nothing is chosen, undoes this, so a question without an answer stays
        // unanswered.
        const int chosen = code == answer ? list->count() : list->currentIndex();
        list->addItem(text);
        const int width = list->fontMetrics().horizontalAdvance(text) + 24;
        list->view()->setMinimumWidth(qMax(width, list->view()->minimumWidth())); // read whole when open
        list->setCurrentIndex(chosen);
        return;
    }
    auto* choice = new TickButton(this);
    choice->setObjectName("Answer" + code);
    choice->setRadio(ViewType == svRadio);
    // Exclusion works among buttons with the same parent, here this survey, so several surveys on
    // one page don't affect each other.
    choice->setAutoExclusive(choice->isRadio());
    choice->setText(text);
    choice->setChecked(code == answer);
    choices << choice;
    rows->addWidget(choice);
}

std::optional<QStringList> TSurvey::Return_Result() const
{
    // A memo gives a value even when empty, unlike the choices, which give nothing until one is
    // picked.
    if (memo) return QStringList(memo->toPlainText());
    QStringList chosen;
    for (int i = 0; i < codes.size(); ++i)
        if (list ? list->currentIndex() == i : choices[i]->isChecked()) chosen << codes[i];
    if (chosen.isEmpty()) return {};
    return chosen;
}
