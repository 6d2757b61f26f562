#pragma once
#include "platform/db/rows.h"

class QWidget;

namespace boards {

// The dialogs of the surveys. A `survey` row is one of erp_survey.

// Changes the survey with this key, or enters a new one. Returns the key of what was saved, or "".
QString OpenSurveyEditor(QWidget* owner, const QString& survey);
// The store that is logged in answers, or reads what it has answered. True when answers were saved.
bool OpenSurveyAnswerForm(QWidget* owner, const QString& survey);
// The answers of all, or of one row of survey_respondent.
void ShowAnswerMatrix(QWidget* owner, const db::Row& survey, const std::optional<db::Row>& respondent = {});
void OpenSurveyStatistics(QWidget* owner, const db::Row& survey);

} // namespace boards
