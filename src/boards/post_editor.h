#pragma once
#include "screen/forms/form.h"

namespace boards {

inline const QString pictureFiles =
    "All Image (*.JPG *.jpg *.BMP *.bmp);;JPG Files (*.JPG *.jpg);;BMP Files (*.BMP *.bmp)";

// A file that belongs to a post: as the user knows it, and as the file server does.
struct Attachment {
    QString name, stored;
};
// Asks where to, and fetches it.
void SaveAttachmentAs(QWidget* owner, const Attachment& file, const QString& filter = "All files (*)");

// A dialog that writes its rows, sends its files and then commits: a file that doesn't arrive saves nothing.
// A transfer may take long, so the franchise is not locked meanwhile; `write` locks what it needs.
class PostEditor : public FormDialog {
  public:
    PostEditor(const char* name, const QString& title, const QList<Field>& fields, const QList<Check>& checks,
               QWidget* owner);

    std::function<bool()> confirm; // after the checks, before the transaction; says itself why not
    std::function<void()> write;   // throws when it can't; none in a dialog that only shows
    QString failed = "작업에 실패하였습니다.", notSent = "첨부파일 업로드에 실패하였습니다.";

    // Shows the row to change. Without one nothing can be typed or saved.
    std::optional<db::Row> read(const QByteArray& statement, const db::Params& values);
    void lockInputs();

    // -- Inside `write`
    // A `:name` is one of `values`, a field, a column of the row that was read, or one of the login.
    db::Rows run(const QByteArray& statement, const db::Params& values = {});
    // Throws when it finds none; asked for the `:update_date` that was read, it refuses the slower of two
    // users.
    void changeRow(const QByteArray& statement, const db::Params& values = {});
    // What a file field holds now. A newly chosen file will be sent: under the name `stored` of the one
    // before it, else under a `fresh` one.
    Attachment attach(const QByteArray& column, const QString& stored, const std::function<QString()>& fresh);

    void accept() override;

  private:
    QList<std::pair<QString, QString>> toSend_; // path and stored name
};

// A key for a new row; throws when there is none. Draw it anew for each try: the very first key of a sequence
// is given again after a rollback.
QString drawKey(const char* sequence);

} // namespace boards
