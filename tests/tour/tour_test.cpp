#include "app/main_window.h"
#include "common/dm.h"
#include "common/main_menu.h"
#include "common/menu_rules.h"
#include "platform/db/installation.h"
#include "screen/forms/form.h"
#include "screen/reports/report_windows.h"
#include "support/files.h"
#include "support/program.h"
#include "support/report.h"

#include <gtest/gtest.h>
#include <QAbstractButton>
#include <QApplication>
#include <QCoreApplication>
#include <QDir>
#include <QElapsedTimer>
#include <QFile>
#include <QLineEdit>
#include <QRegularExpression>
#include <QScopedValueRollback>
#include <QTest>
#include <QTimer>
#include <QWidget>

// Walks through one room: each kind of user opens every item that the menu offers, refreshes and exports
// it, on the demo chain and in a new installation; some also on a chain unlike the demo. build/tour/ then
// holds a picture of every window and <room>.tsv with a line for each.
namespace {

// build/tour, seen from build/test/tests
const QString& results()
{
    static const QString folder =
        QDir::cleanPath(QCoreApplication::applicationDirPath() + "/../../tour") + u'/';
    return folder;
}

// These do something else than open a window.
const QStringList commands{"MENU_Logon", "MENU_Close", "MENU_SHORTCUTMAKE", "MENU_KioskManage"};

// These refuse a new installation by design: one needs a class of goods, the other a certain chain.
const QStringList notAtFirst{"MENU_fmSaleInquiryForGoodsF", "MENU_JAJE_DANGA_CHANGE"};

// What a user must never read on a healthy system.
bool isFailure(const QString& message)
{
    static const QRegularExpression words("실패|오류|에러|error|연결되지|권한이 없습니다|주문불가",
                                          QRegularExpression::CaseInsensitiveOption);
    return message.contains(words);
}

bool showsSomething(const QWidget& window)
{
    const auto widgets = window.findChildren<QWidget*>();
    return std::ranges::any_of(widgets, [](const QWidget* widget) { return widget->isVisible(); });
}

// What `create` and `add-franchise` leave, in place of the demo chain, and a user for the store.
void installAnew(const test::Database& database)
{
    const QString name = database.server().database;
    db::Session admin;
    admin.open(test::server("postgres"));
    admin.exec("drop database :name with (force)", {{"name", db::Name(name)}});
    db::Installation installation(test::server("postgres"));
    installation.create(name);
    installation.addFranchise(name, "tenant", "새봄", "NEWHEAD", [] { return "demo"; });
    database.session()->exec(R"(
        insert into directory.erp_user
            (franchise_idx, us_store_idx, us_code, us_name, us_pass, us_cls0, us_fran_or_store, us_use_yn)
        select franchise_idx, store_idx, 'NEWSTORE', '점장', directory.password_hash('demo'), 'STDU', '2', 'Y'
        from directory.ecm_store_info join directory.ecm_brand using (brand_idx))");
}

} // namespace

class Tour : public testing::Test {
  protected:
    void SetUp() override
    {
        QDir().mkpath(results());
        // Dialogs are looked at and left.
        QObject::connect(&dialogs, &QTimer::timeout, [this] {
            QWidget* dialog = QApplication::activeModalWidget();
            if (!dialog) return;
            if (!isPressingEnter) savePicture(*dialog);
            ++dialogCount;
            EXPECT_EQ(losesWork(*dialog), QString()) << picture.toStdString();
            auto* cancel = dialog->findChild<QAbstractButton*>("BtnCancel");
            if (!dialog->close() && cancel) cancel->click();
        });
        dialogs.start(50);
    }
    // In every list the marked row is the current one, however its user got there; and Enter opens, but
    // changes nothing.
    QString faultsOfLists(Screen& screen)
    {
        QString faults;
        for (const QPointer<grid::Grid> list : screen.findChildren<grid::Grid*>()) {
            if (!list || !list->isVisible() || list->lineCount() == 0) continue;
            QTableView& table = list->table();
            const auto check = [&](const char* done, int line) {
                const QModelIndex current = table.currentIndex(); // merged cells mark all their rows
                const auto count = table.selectionModel()->selectedRows().size();
                if (current.row() != line || !table.selectionModel()->isRowSelected(line) ||
                    count > table.rowSpan(line, current.column()))
                    faults += QString("%1 of %2 marks another row; ").arg(done, list->objectName());
            };
            const QList views = table.findChildren<QTableView*>() + QList{&table}; // the fixed columns too
            for (const QTableView* view : views) {
                // The row that the edge cuts: the list would like to scroll.
                const QPoint edge(view->viewport()->width() / 2, view->viewport()->height() - 1);
                const int cut = view->indexAt(edge).row();
                if (!list->model().isData(cut)) continue;
                QTest::mouseClick(view->viewport(), Qt::LeftButton, {}, edge);
                QCoreApplication::processEvents();
                check("A click on the last row", cut);
            }
            QTest::keyClick(&table, Qt::Key_Home, Qt::ControlModifier);
            check("Ctrl+Home", 0);
            for (int column = 0; list && column < list->model().columnCount(); ++column) {
                if (table.isColumnHidden(column)) continue;
                const int dialogsBefore = dialogCount;
                list->goTo(0, column);
                table.setFocus(); // a click may have led to an editor
                QTest::keyClick(&table, Qt::Key_Return);
                if (dialogCount > dialogsBefore) break; // the others open the same
            }
        }
        return faults;
    }
    void savePicture(QWidget& window) { EXPECT_TRUE(window.grab().save(results() + picture + ".png")); }

    // What is typed into a form goes with its window only after a question. The window stays.
    QString losesWork(QWidget& window)
    {
        for (Form* form : window.findChildren<Form*>()) {
            if (form->hasChanges()) return "an untouched form has changes ";
            for (auto* box : form->findChildren<QLineEdit*>()) {
                if (!box->isVisible() || !box->isEnabled() || box->isReadOnly()) continue;
                QTest::keyClick(box, Qt::Key_7);
                if (!form->hasChanges()) continue;
                messages.answers = {2};
                const bool isClosed = window.close();
                messages.answers.clear();
                return isClosed ? "closed over " + box->objectName() + ' ' : QString();
            }
        }
        return {};
    }

    // What lists of a window held when it was last visited, and no longer do: rows, and the sums below them.
    QString losses(const Screen& screen, const QString& item)
    {
        QStringList held;
        for (const grid::Grid* list : screen.findChildren<grid::Grid*>()) {
            const grid::Model& model = list->model();
            QString content = QString("%1 with %2 rows").arg(list->objectName()).arg(model.rows().size());
            for (const grid::Column& column : model.columns())
                if (column.footer == grid::Sum)
                    content +=
                        QString(", %1 %2").arg(column.caption, model.sumOfField(column.field).toString());
            held += content;
        }
        QStringList lost = std::exchange(contents[item], held);
        for (const QString& list : held)
            lost.removeOne(list);
        return lost.isEmpty() ? QString() : "gone: " + lost.join("; ") + ' ';
    }

    void visit(TfmMain& window, const MenuItem& item)
    {
        picture = QString("%1-%2").arg(user, item.name);
        messages.texts.clear();
        dialogCount = 0;
        QElapsedTimer time;
        time.start();
        QString problem;
        try {
            if (!MainMenu::instance().click(item.name) && isNewInstallation) item.open();
            if (window.screens().isEmpty()) {
                if (dialogCount == 0) problem = "no window";
            } else {
                Screen* screen = window.screens().last();
                QCoreApplication::processEvents();
                for (const Tool tool : {Tool::Refresh, Tool::Excel})
                    if (screen->tools().testFlag(tool)) screen->command(tool);
                QCoreApplication::processEvents();
                if (!showsSomething(*screen)) problem = "empty window";
                if (auto* report = qobject_cast<ReportScreen*>(screen)) problem += test::faultsOf(*report);
                savePicture(window);
                if (!isNewInstallation) {
                    const QScopedValueRollback pressing(isPressingEnter, true);
                    tenant().exec("set tour.writes = 'refused'");
                    window.resize(1280, 420); // no list shows all its rows
                    problem += faultsOfLists(*screen);
                    window.resize(1280, 800);
                    window.activateWindow(); // the dialogs had the keyboard
                    tenant().exec("reset tour.writes");
                }
                if (auto* tabs = qobject_cast<ReportTabs*>(screen))
                    for (int i = 0; i < tabs->count(); ++i) {
                        tabs->showTab(i);
                        if (tabs->tools().testFlag(Tool::Refresh)) tabs->command(Tool::Refresh);
                        problem += test::faultsOf(tabs->tab(i));
                    }
                problem += losses(*screen, item.name);
                if (isNewInstallation && screen->tools().testFlag(Tool::New)) {
                    picture += "-new";
                    screen->command(Tool::New);
                }
                problem += losesWork(*screen);
            }
        } catch (const std::exception& error) {
            problem = error.what();
        }
        const qint64 taken = time.elapsed();
        for (const QString& message : messages.texts)
            if (isFailure(message)) problem += message;
        window.CloseAllMdiChildren();
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);

        EXPECT_EQ(problem, QString())
            << user.toStdString() << " " << item.name.toStdString() << " " << item.caption.toStdString();
        const QString said = (problem.isEmpty() ? "ok " + messages.texts.join(" | ") : problem).simplified();
        lines += QStringList{user, item.name, said, QString::number(taken)}.join('\t') + '\n';
    }
    // A new head office also sees what the menu keeps for single chains: any of them may begin anew.
    void visit(TfmMain& window, const std::vector<MenuItem>& items, bool areOfOtherChains = false)
    {
        for (const MenuItem& item : items) {
            const bool isOfOtherChains =
                areOfOtherChains || (user == "NEWHEAD" && IsMenuHiddenForFranchise(item.name));
            if (!isOfOtherChains && (!item.isVisible || !item.isEnabled)) continue;
            if (isNewInstallation && notAtFirst.contains(item.name)) continue;
            if (item.open && !commands.contains(item.name)) visit(window, item);
            visit(window, item.items, isOfOtherChains);
        }
    }

    void walkAs(const QString& id, const QString& chain = {})
    {
        user = chain + id;
        if (chain.isEmpty()) contents.clear();
        lines.clear();
        TfmMain window;
        picture = user + "-login";
        ASSERT_TRUE(window.start({id, "demo"}));
        window.resize(1280, 800);
        window.show();
        window.CloseAllMdiChildren();
        visit(window, MainMenu::instance().items());
        window.close();

        static bool isFirst = true;
        QFile file(results() + QCoreApplication::applicationName().section("tour_", 1) + ".tsv");
        ASSERT_TRUE(
            file.open(QFile::WriteOnly | (std::exchange(isFirst, false) ? QFile::Truncate : QFile::Append)));
        file.write(lines.toUtf8());
    }

    test::Program program;
    test::Messages& messages = program.messages;
    QTimer dialogs;
    QString user, picture, lines;
    QHash<QString, QStringList> contents; // of the lists of each window
    int dialogCount = 0;
    bool isNewInstallation = false, isPressingEnter = false;
};

TEST_F(Tour, ANewInstallationOpensEveryWindowAndItsEditor)
{
    installAnew(program.database);
    isNewInstallation = true;
    walkAs("NEWHEAD");
    walkAs("NEWSTORE");
}

class DemoTour : public Tour, public testing::WithParamInterface<const char*> {};

// Refuses what isn't a work table's, while the tour asks for it.
const char* const refusal = R"(
    create function public.refuse_write() returns trigger language plpgsql as $$
    begin
        if current_setting('tour.writes', true) = 'refused' then
            raise exception 'error: % is written without a word', tg_relid::regclass;
        end if;
        return null;
    end $$;
    do $$
    declare
        written regclass;
    begin
        for written in select oid from pg_class
                       where relkind = 'r' and relnamespace in ('tenant'::regnamespace, 'directory'::regnamespace)
                         and coalesce(obj_description(oid), '') !~ '^Work table'
        loop
            execute format('create trigger refuse_write before insert or update or delete on %s
                            execute function public.refuse_write()', written);
        end loop;
    end $$)";

TEST_P(DemoTour, EveryItemOfTheMenuWorks)
{
    program.database.owner()->script(refusal);
    walkAs(GetParam());
    if (user != "HEAD" && user != "STORE1") return; // the options let others see more or less
    program.database.owner()->script(
        test::readFile(db::Installation::defaultFiles() + "/../tests/tour/other_chain.sql"));
    walkAs(GetParam(), "other-");
}

INSTANTIATE_TEST_SUITE_P(As, DemoTour,
                         testing::Values("HEAD", "HEADBRAND", "STORE1", "CENTER1", "CONSIGN1", "GROUP"),
                         [](const auto& info) { return std::string(info.param); });
