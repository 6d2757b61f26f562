#pragma once
#include "screen/reports/report.h"

// A button that saves what was typed into the work rows of a screen, by a statement that hands them on. Then
// they are made anew and the screen searches again. After a failure what was typed stays. Nothing is saved
// while the bar shows another day than was searched.
struct SaveButton {
    const char* name;
    QString caption = "저장";
    const char* statement;       // with the values of the last search
    const char* count = nullptr; // of what would be saved: the question's %1; with 0 `nothing` is said
    QString nothing = {}, question = {}, done = {}; // what is empty isn't said
    QString failed = "저장에 실패하였습니다.";
    // What the user should know stands before the question, and Enter then saves nothing.
    std::function<QString(ReportScreen&)> remark = {};
};
Action saveButton(const SaveButton& button);

// The window may have stayed open since another day: then the question names that.
QString askedOfDay(ReportScreen& screen, const QString& question);
QString askedOfDay(const QDate& day, const QString& question);
