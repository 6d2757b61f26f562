#pragma once
#include "screen/reports/report.h"

namespace boards {

// The key of the store that is logged in, else that of the franchise.
QString ownParty();
// Writes what the user need not hear about when it fails.
void runQuietly(const char* statement, const db::Params& values = {});

// Posts with threads of comments. The view `board_entry` has those of all boards.
struct Board {
    const char *table, *key, *sequence;
    const char* editorName; // of the dialog for comments
    QString editorTitle;
    const char* addComment; // the call of its procedure
};
extern const Board customerNotices, customerVoice, events, opinions, inquiries;

// The answer of a board's procedure: the key of the new entry, or a `Refusal` with its words.
QString keyOfEntry(const db::Rows& answer);

// The window of a board. The statement of `posts` reads `board_entry` for `:board`; the comments of the
// current post stand below it.
Report boardReport(const Board& board, const char* name, const QString& title,
                   const QList<MakeFilter>& filters, List posts);

// All posts of a board, by `:title` and period.
List plainPosts();
// The text of the current post and its attachment; a picture can also be looked at.
MakePane postPane(const QString& title, bool hasPictures = false);
constexpr int noteShare = 33; // of such a pane
MakeFilter titleFilter();
MakeFilter searchedDays();

} // namespace boards
