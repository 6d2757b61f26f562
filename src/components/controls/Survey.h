#pragma once
#include "platform/ui/dialog.h"

#include <optional>

class TickButton;
class QComboBox;
class QLabel;
class QPlainTextEdit;
class QVBoxLayout;

// One question of a survey with the control that answers it. It is as high as its texts need; stack several
// in a layout.
class TSurvey : public QWidget, public ui::HoldsWork {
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
    bool hasChanges() const override { return Return_Result() != atFirst; }
    void countAsRead() override { atFirst = Return_Result(); }

  private:
    const TSurveyViewType ViewType;
    QLabel *number, *subject;
    QVBoxLayout* rows;
    QStringList codes;
    std::optional<QStringList> atFirst;
    QList<TickButton*> choices;     // svRadio, svCheckBox
    QPlainTextEdit* memo = nullptr; // svEdit
    QComboBox* list = nullptr;      // svDrop
};
