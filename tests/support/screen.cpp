#include "support/screen.h"

#include "common/dm.h"
#include "platform/ui/message.h"
#include "screen/values.h"

#include <gtest/gtest.h>
#include <QAbstractButton>
#include <QAbstractItemView>
#include <QApplication>
#include <QComboBox>
#include <QDeadlineTimer>
#include <QInputMethodEvent>
#include <QTest>
#include <QThread>
#include <QTimer>

namespace test {

static bool isMakers()
{
    return tenant().server().user == test::server({}).user;
}

// The maker lends the program a session, with no more rights than it has, so that he can write there too.
static void open(const Database& database)
{
    static const auto lend = QObject::connect(&tenant(), &db::Session::opened, [] {
        if (isMakers()) tenant().script("set session authorization tenant");
    });
    db::Server server = database.server();
    server.user = test::server({}).user;
    tenant().open(server);
}

void asMaker(const QByteArray& sql)
{
    if (isMakers())
        return tenant().script("reset session authorization;" + sql +
                               "\n; reset all; set session authorization tenant");
    db::Server server = tenant().server(); // the program has logged in by itself
    server.user = test::server({}).user;
    db::Session session;
    session.open(server);
    session.script(sql);
}

const std::shared_ptr<Database>& Scene::open()
{
    if (database_) return database_;
    auto database = std::make_shared<Database>();
    if (set_) {
        test::open(*database);
        set_();
        tenant().close();
    }
    struct End : testing::Environment {
        explicit End(std::shared_ptr<Database>& database) : database(database) {}
        void TearDown() override { database.reset(); }
        std::shared_ptr<Database>& database;
    };
    testing::AddGlobalTestEnvironment(new End(database_));
    return database_ = database;
}

void become(const QString& id)
{
    const db::Rows users = tenant().query("select us_idx, us_name, franchise_idx, us_store_idx, "
                                          "us_fran_or_store from directory.erp_user where us_code = :id",
                                          {{"id", id}});
    if (users.size() != 1) throw std::runtime_error("the demo chain has no login " + id.toStdString());
    const db::Row user = users.first();
    become(LoginKind(user.integer("us_fran_or_store")), user.text("franchise_idx"), user.text("us_store_idx"),
           user.text("us_idx"));
    TByteLogin::instance().UserName = user.text("us_name");
    TByteLogin::instance().Login = id;
}

Login::Login(const QString& id, Scene* scene)
    : scene_(scene), held_(scene ? scene->open() : std::make_shared<Database>())
{
    open(database);
    if (scene) undone_.emplace(tenant());
    become(id);
    held_->beforeOthers = [this] { keepChanges(); };
}

Login::~Login()
{
    held_->beforeOthers = {};
    undone_.reset();
    TByteLogin::instance().SetLoginState(false);
    tenant().close();
}

void Login::keepChanges()
{
    if (!undone_) return;
    undone_->commit();
    undone_.reset();
    scene_->database_.reset();
}

void become(LoginKind kind, const QString& franchise, const QString& store, const QString& user)
{
    TByteLogin& login = TByteLogin::instance();
    login.SetLoginState(false);
    login.Kind = kind;
    login.LoginType = kind == LoginKind::Store ? ltStore : ltFranChise;
    login.FranChiseID = franchise;
    login.StoreID = store;
    login.UserText = user;
    login.SetLoginState(true);
}

QString ask(const QByteArray& statement, const db::Params& more)
{
    const db::Rows rows = tenant().query(statement, collectValues(statement, {valuesOf(more)}));
    QStringList lines;
    for (int row = 0; row < rows.size(); ++row) {
        QStringList values;
        for (int column = 0; column < rows.columns(); ++column)
            values += rows.text(row, column);
        lines += values.join(',');
    }
    return lines.join('|');
}

Rival::Rival(const Database& database, const QByteArray& sql) : session_(database.owner())
{
    session_->script("begin; " + sql);
    commit_ = std::thread([this] {
        const QByteArray waits = "select exists (select from pg_locks where not granted and pg_backend_pid() "
                                 "= any(pg_blocking_pids(pid)))";
        for (QDeadlineTimer end(10'000); !end.hasExpired() && session_->value(waits) == "f";)
            QThread::msleep(5);
        session_->script("commit");
    });
}

Rival::~Rival()
{
    commit_.join();
}

void loseConnection()
{
    try {
        tenant().open({.host = "/nowhere", .database = "none"});
    } catch (const db::ConnectionLost&) {
    }
}

Messages::Messages()
{
    ui::setMessageHandler([this](const QString& text, int) {
        texts += text;
        return answers.isEmpty() ? 1 : answers.takeFirst();
    });
}

Messages::~Messages()
{
    ui::setMessageHandler({});
}

void activate(QWidget& window)
{
    window.show();
    window.activateWindow();
    if (!QTest::qWaitForWindowActive(&window)) throw std::runtime_error("the window gets no keys");
}

static void focus(QWidget& control)
{
    QApplication::setActiveWindow(control.window());
    control.setFocus(Qt::MouseFocusReason);
}

void click(const QWidget& window, const char* name)
{
    auto* button = find<QAbstractButton>(window, name);
    QApplication::setActiveWindow(button->window());
    QCoreApplication::sendPostedEvents(nullptr, QEvent::LayoutRequest); // it may just have appeared
    const bool hasMark = button->inherits("QCheckBox") || button->inherits("QRadioButton");
    QTest::mouseClick(button, Qt::LeftButton, {},
                      hasMark ? QPoint(6, button->height() / 2) : button->rect().center());
}

static QWidget* focused()
{
    if (!QApplication::focusWidget()) throw std::runtime_error("no control has the keyboard");
    return QApplication::focusWidget();
}

void compose(const QString& syllable)
{
    QInputMethodEvent begun(syllable, {});
    QCoreApplication::sendEvent(focused(), &begun);
}

void keys(const QString& text)
{
    for (const QChar letter : text) {
        if (letter == '\n') {
            QTest::keyClick(focused(), Qt::Key_Return);
        } else if (letter == u'↓') {
            QTest::keyClick(focused(), Qt::Key_Down);
        } else if (letter.unicode() < 128) {
            QTest::keyClick(focused(), letter.toLatin1());
        } else {
            compose(letter);
            QInputMethodEvent finished;
            finished.setCommitString(letter);
            QCoreApplication::sendEvent(focused(), &finished);
        }
    }
}

void type(const QWidget& window, const char* name, const QString& text)
{
    auto* edit = find(window, name);
    focus(*edit);
    if (!edit->hasFocus()) throw std::runtime_error(std::string(name) + " does not take the keyboard");
    QTest::keyClick(focused(), Qt::Key_A, Qt::ControlModifier);
    if (text.isEmpty() || text == "\n") QTest::keyClick(focused(), Qt::Key_Delete);
    keys(text);
}

void choose(const QWidget& window, const char* name, const QString& text)
{
    auto* combo = find<QComboBox>(window, name);
    focus(*combo);
    const int index = combo->findText(text);
    if (index < 0) throw std::runtime_error(std::string(name) + " does not offer " + text.toStdString());
    QTest::keyClick(combo, Qt::Key_Down, Qt::AltModifier);
    QAbstractItemView* list = combo->view();
    if (!list->isVisible()) throw std::runtime_error(std::string(name) + " does not open");
    const QModelIndex entry = combo->model()->index(index, 0);
    list->scrollTo(entry);
    const QRect place = list->visualRect(entry) & list->viewport()->rect();
    QTest::mouseClick(list->viewport(), Qt::LeftButton, {}, place.center());
}

grid::Grid& gridOf(const QWidget& window, const char* name)
{
    return *find<grid::Grid>(window, name);
}

QString cell(const QWidget& window, const char* name, int line, const QByteArray& field)
{
    const grid::Model& model = gridOf(window, name).model();
    const int column = model.columnOf(field);
    if (column < 0 || line < 0 || line >= model.rowCount())
        throw std::runtime_error(std::string(name) + " has no " + field.toStdString() + " in line " +
                                 std::to_string(line));
    return model.text(line, column);
}

QStringList column(const QWidget& window, const char* name, const QByteArray& field)
{
    QStringList texts;
    for (int line = 0; line < gridOf(window, name).lineCount(); ++line)
        texts += cell(window, name, line, field);
    return texts;
}

int lineOf(const QWidget& window, const QString& text, const char* name)
{
    QList<int> found;
    for (int line = 0; line < gridOf(window, name).lineCount(); ++line)
        if (cells(window, name, line).contains(text)) found += line;
    if (found.size() != 1)
        throw std::runtime_error(std::string(name) + " has " + std::to_string(found.size()) + " lines with " +
                                 text.toStdString());
    return found.first();
}

QStringList cells(const QWidget& window, const char* name, int line)
{
    const grid::Model& model = gridOf(window, name).model();
    QStringList texts;
    for (int column = 0; line < model.rowCount() && column < model.columnCount(); ++column)
        texts += line < 0 ? model.footerText(column) : model.text(line, column);
    return texts;
}

void clickCell(const QWidget& window, const char* name, int line, const QByteArray& field)
{
    grid::Grid& grid = gridOf(window, name);
    grid.goTo(line, grid.model().columnOf(field));
    emit grid.table().clicked(grid.table().currentIndex());
}

void doubleClick(const QWidget& window, const char* name, int line, const QByteArray& field)
{
    grid::Grid& grid = gridOf(window, name);
    grid.goTo(line, field.isEmpty() ? -1 : grid.model().columnOf(field));
    emit grid.table().doubleClicked(grid.table().currentIndex());
}

void typeCell(const QWidget& window, const char* name, int line, const QByteArray& field, const QString& text)
{
    QTableView& table = gridOf(window, name).table();
    gridOf(window, name).goTo(line, gridOf(window, name).model().columnOf(field));
    for (const QChar key : text) {
        auto* editor = table.viewport()->findChild<QLineEdit*>(); // the first key opens it
        QTest::keyClick(editor ? static_cast<QWidget*>(editor) : &table, key.toLatin1());
    }
    if (auto* editor = table.viewport()->findChild<QLineEdit*>()) QTest::keyClick(editor, Qt::Key_Return);
    QCoreApplication::processEvents(); // the cell closes
    QCoreApplication::processEvents(); // what follows from it
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
}

void picture(QWidget& window, const QString& name)
{
    const QString folder = qEnvironmentVariable("ODU_PICTURES");
    if (folder.isEmpty()) return;
    QDir().mkpath(folder);
    QTest::qWait(50); // charts draw themselves when events run
    window.grab().save(folder + '/' + name + ".png");
}

QPointer<QTimer> whenDialogOpens(std::function<void(QWidget&)> act)
{
    QList<QPointer<QWidget>> open; // one of them is in front until the next has read its rows
    for (QWidget* window : QApplication::topLevelWidgets())
        if (window->isVisible() && window->isModal()) open += window;
    auto* timer = new QTimer(qApp);
    timer->setObjectName("awaited dialog"); // the test fails when it still waits at its end
    QObject::connect(timer, &QTimer::timeout, [timer, act, open] {
        QWidget* dialog = QApplication::activeModalWidget();
        if (!dialog || open.contains(dialog)) return;
        timer->deleteLater();
        timer->stop();
        act(*dialog);
    });
    timer->start(5);
    return timer;
}

} // namespace test
