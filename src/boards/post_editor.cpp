#include "boards/post_editor.h"

#include "common/dm.h"
#include "common/files.h"
#include "platform/ui/message.h"

#include <QFileDialog>
#include <QPushButton>

namespace boards {

void SaveAttachmentAs(QWidget* owner, const Attachment& file, const QString& filter)
{
    if (file.name.isEmpty() || file.stored.isEmpty()) return;
    const QString path = QFileDialog::getSaveFileName(owner, "Save file", PathForDownload(file.name), filter);
    if (path.isEmpty() || FtpDownload(path, file.stored)) return;
    // A server's transfer window tells its failures itself; for a name that leads nowhere none opens.
    if (const FileServer server = programFiles(); server.isLocal || server.address(file.stored).isEmpty())
        ShowMsg("첨부파일이 존재하지 않습니다.");
}

QString drawKey(const char* sequence)
{
    return tenant().value("select sql_get_seq('I', :sequence, 5)", {{"sequence", sequence}});
}

PostEditor::PostEditor(const char* name, const QString& title, const QList<Field>& fields,
                       const QList<Check>& checks, QWidget* owner)
    : FormDialog(name, title, fields, checks, owner)
{
    setMinimumWidth(fontMetrics().height() * 34);
}

std::optional<db::Row> PostEditor::read(const QByteArray& statement, const db::Params& values)
{
    try {
        if (const db::Rows rows = IsServerConnected() ? run(statement, values) : db::Rows();
            !rows.isEmpty()) {
            form().load(rows.first());
            return rows.first();
        }
    } catch (const db::Error& error) {
        ShowFailure("데이터 조회에 실패하였습니다.", error);
    }
    lockInputs();
    return {};
}

void PostEditor::lockInputs()
{
    form().setViewOnly(true);
    okButton->setEnabled(false);
}

db::Rows PostEditor::run(const QByteArray& statement, const db::Params& values)
{
    return tenant().query(
        statement, collectValues(statement, {valuesOf(values), valuesOf(form().parameters(statement))}));
}

void PostEditor::changeRow(const QByteArray& statement, const db::Params& values)
{
    ::changeRow(statement, values + form().parameters(statement),
                failed + "\r이미 변경되었거나 삭제된 자료입니다.");
}

Attachment PostEditor::attach(const QByteArray& column, const QString& stored,
                              const std::function<QString()>& fresh)
{
    const QString name = form().value(column), path = form().file(column);
    if (name.isEmpty()) return {};
    if (path.isEmpty()) return {name, stored};
    if (!QFileInfo(path).isFile()) throw Refusal("첨부파일이 존재하지 않습니다.");
    toSend_.emplaceBack(path, stored.isEmpty() ? fresh() : stored);
    return {name, toSend_.last().second};
}

void PostEditor::accept()
{
    if (!okButton->isEnabled()) return;
    if (!write) return QDialog::accept();
    if (form().has("title")) form().setValue("title", form().value("title")); // without the blanks around it
    if (form().isNew() && form().has("note")) form().setValue("note", form().value("note").trimmed());
    if (!IsServerConnected() || !form().check()) return;
    try {
        if (confirm && !confirm()) return;
        toSend_.clear();
        db::Transaction transaction(tenant());
        write();
        for (const auto& [path, stored] : std::as_const(toSend_))
            if (!FtpUpload(path, stored)) throw Refusal(notSent);
        transaction.commit();
    } catch (const Refusal& refusal) {
        return ShowMsg(refusal.message());
    } catch (const db::Error& error) {
        return ShowFailure(failed, error);
    }
    QDialog::accept();
}

} // namespace boards
