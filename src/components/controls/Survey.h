#pragma once
#include <optional>
#include <QWidget>

class TickButton;
class QComboBox;
class QLabel;
class QPlainTextEdit;
class QVBoxLayout;

// One question of a survey with the control that answers it. It is as high as its texts need; stack several
// in a layout.
class TSurvey : public QWidget {
    Q_OBJECT
  public:
    enum TSurveyViewType { svRadio, svCheckBox, svEdit, svDrop };

    explicit TSurvey(TSurveyViewType ViewType, QWidget* parent = nullptr);

    QString QuestionCode;
    void SetQuestionNo(const QString& text);
    void SetQuestionSubject(const QString& text);
    // False shows the answer without letting the user change it.
    void SetEditAble(bool on);

    // Adds a choice; it is the chosen one when its code is the answer. A free text question has one item,
    // whose answer is the text itself.
    void Item_Add(const QString& code, const QString& text, const QString& answer);

    // The codes of the chosen items, or the free text (which may be empty). Nothing while unanswered.
    std::optional<QStringList> Return_Result() const;

  private:
    const TSurveyViewType ViewType;
    QLabel *number, *subject;
    QVBoxLayout* rows;
    QStringList codes;
    QList<TickButton*> choices;     // svRadio, svCheckBox
    QPlainTextEdit* memo = nullptr; // svEdit
    QComboBox* list = nullptr;      // svDrop
};
