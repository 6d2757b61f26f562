#pragma once
#include <QStringList>
#include <QWidget>

class QTextEdit;

namespace boards {

// The text of a notice with the tools to format it.
class NoticeText : public QWidget {
  public:
    NoticeText();
    QTextEdit* const edit;
};

// The page on which a notice is read, with those of its files that are pictures. The stored names come in the
// order of the slots, empty for a free one.
QWidget* BuildNoticeViewPage(const QString& text, const QStringList& storedFiles);

} // namespace boards
