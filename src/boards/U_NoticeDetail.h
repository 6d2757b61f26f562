#pragma once
#include <QString>

class QWidget;
class ReportScreen;

namespace boards {

struct NoticeToEdit {
    QString kind = "1";        // '1' a notice, '2' a request
    bool forCustomers = false; // a post of their board
    QString key = {};          // empty: a new one
    QString thread = {};       // of a new reply
    QString answered = {};     // its entry that the reply answers
};
// Returns the key of what was saved, or "".
QString OpenNoticeEditor(ReportScreen* owner, const NoticeToEdit& notice);

// Shows the notice behind a row of erp_notice_list, and counts the reading.
void OpenNoticeView(QWidget* owner, const QString& kind, const QString& delivery);

// Empties erp_notice_temp; an error is only logged.
void ClearNoticeTemp();

} // namespace boards
