#pragma once
#include "common/login.h"
#include "platform/grid/grid.h"
#include "support/database.h"

#include <QLineEdit>
#include <QPointer>
#include <QTimer>
#include <thread>

// What a user sees and does, by the object names of the controls.
namespace test {

// A database that tests share. It is set once, for good; what a test changes there is taken back at its end.
//     static inline test::Scene scene{[] { test::asMaker("…"); }};
//     Windows() : OneScreen("HEAD", {}, &scene) {}
// A test that opens another session keeps its changes, so that both see them; the next one gets a new
// database.
class Scene {
  public:
    Scene(std::function<void()> set = {}) : set_(std::move(set)) {}

  private:
    friend class Login;
    const std::shared_ptr<Database>& open();

    const std::function<void()> set_;
    std::shared_ptr<Database> database_;
};
inline Scene sharedDemo; // the demo chain as it is

// Logs in a user of the demo chain (by the ID), on a scene or a database of one's own; logs out at the end.
class Login {
  public:
    explicit Login(const QString& id, Scene* scene = nullptr);
    ~Login();
    // Where a scene is shared: for what no transaction allows, like connecting again.
    void keepChanges();

  private:
    Scene* const scene_ = nullptr;
    const std::shared_ptr<Database> held_;
    std::optional<db::Transaction> undone_;

  public:
    const Database& database = *held_;
};

// Another user of the demo chain, in the database of the login.
void become(const QString& id);
// Takes another identity, also one that the demo chain doesn't know.
void become(LoginKind kind, const QString& franchise, const QString& store = {}, const QString& user = {});

// Writes what the program can't, like a new store or brand, or another schema. It belongs to the open
// transaction.
void asMaker(const QByteArray& sql);

// What a statement returns: the values of a row joined by commas, its rows by bars. It may name the login's
// values.
QString ask(const QByteArray& statement, const db::Params& more = {});

// Another user, who was a moment faster: the change is committed while the window's own save waits for it.
class Rival {
  public:
    Rival(const Database& database, const QByteArray& sql);
    ~Rival();

  private:
    std::unique_ptr<db::Session> session_;
    std::thread commit_;
};

// For good: the server can't be reached again.
void loseConnection();

// The messages that appear while it lives, answered with OK unless told otherwise.
class Messages {
  public:
    Messages();
    ~Messages();
    QStringList texts;
    QList<int> answers; // for the next questions, in turn
    QString last() const { return texts.isEmpty() ? QString() : texts.last(); }
};

template<class Widget = QWidget>
Widget* find(const QWidget& window, const char* name)
{
    auto* widget = window.findChild<Widget*>(name);
    if (!widget) throw std::runtime_error(std::string("no control named ") + name);
    return widget;
}

// Shows a window in front, where it gets the keys.
void activate(QWidget& window);

// These go the user's way: through the focus, the mouse, the keys and the input method.
void click(const QWidget& window, const char* button);
void type(const QWidget& window, const char* edit, const QString& text); // Enter is "\n"
void choose(const QWidget& window, const char* combo, const QString& text);
// To whatever has the focus; "↓" is that key.
void keys(const QString& text);
// Leaves a syllable unfinished there, as the last one of a word is.
void compose(const QString& syllable);
grid::Grid& gridOf(const QWidget& window, const char* name = "DBAdvGrid1");
// The shown text of a cell.
QString cell(const QWidget& window, const char* grid, int line, const QByteArray& field);
QStringList column(const QWidget& window, const char* grid, const QByteArray& field);
// The line that shows this text in one of its cells; there must be one.
int lineOf(const QWidget& window, const QString& text, const char* grid = "DBAdvGrid1");
// The cells of a line; -1 is that of the sums, and beyond the last there are none.
QStringList cells(const QWidget& window, const char* grid, int line);
void clickCell(const QWidget& window, const char* grid, int line, const QByteArray& field);
void doubleClick(const QWidget& window, const char* grid, int line, const QByteArray& field = {});
// Types into a cell and leaves it with Enter.
void typeCell(const QWidget& window, const char* grid, int line, const QByteArray& field,
              const QString& text);
// Saves a picture of the window to look at, when ODU_PICTURES names a folder.
void picture(QWidget& window, const QString& name);
// Does something to the dialog that the next call will open, which must; delete the timer when it may open
// none.
QPointer<QTimer> whenDialogOpens(std::function<void(QWidget& dialog)> act);

} // namespace test

using test::ask;
