#include "common/dm.h"
#include "screen/reports/report.h"
#include "screen/reports/row_editor.h"
#include "subjects/value_dialogs.h"
#include "support/screen.h"

#include <gtest/gtest.h>
#include <QApplication>
#include <QComboBox>
#include <QLabel>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QScreen>
#include <QScrollArea>
#include <QTemporaryDir>
#include <QTest>

namespace {

QString textOf(const db::Params& values)
{
    QStringList parts;
    for (const db::Param& param : values)
        parts += param.name + '=' + (param.value.isNull() ? QByteArray() : param.value.text());
    return parts.join(' ');
}

const Choices sizes{{"S", "소"}, {"M", "중"}, {"L", "대"}};

const QList<Field> everyKind{
    Field("name", "이름", 20).group("기본"),
    Field("size", "크기", sizes),
    Field("phone", "전화번호", Field::Phone),
    Field("opened", "개점일", Field::Date).storedAs("yyyyMMdd").optional(),
    Field("starts", "시작", Field::Time).storedAs("HHmm").beside(),
    Field("price", "단가", Field::Number).unit("원").group("금액"),
    Field("rate", "비율", Field::Number).upTo(3).decimals(1).mayBeNegative().beside(),
    Field("used", "사용", Field::Tick).groupBeside("그 밖"),
    Field("days", "요일", {Field::Ticks, {{"", "일"}, {"", "월"}, {"", "화"}}}).coded("1", "0"),
    Field("sizes", "취급", {Field::Ticks, sizes}),
    Field("portion", "기본", {Field::Radio, sizes}),
    Field("note", "비고", Field::Memo).upTo(5),
    Field("image", "이미지", Field::Picture).accepting("*.png", 1000, "너무 큽니다."),
};

class Editors : public testing::Test {
  protected:
    void SetUp() override
    {
        login.database.owner()->script(tenant()
                                           .value(R"(select format('
                create table %1$I.shelf (franchise_idx text, shelf serial, name text);
                create table %1$I.jar (franchise_idx text, shelf integer, jar text, name text, price integer, image bytea,
                                       send_yn text, made_by text, changed_on text);
                grant all on %1$I.shelf, %1$I.jar, %1$I.shelf_shelf_seq to public', current_schema()))")
                                           .toUtf8());
    }
    QString jars()
    {
        return tenant().value(
            "select string_agg(concat_ws('/', shelf, jar, name, price), ' ' order by shelf, jar) from jar");
    }
    // Fills and confirms the dialog with each of the names, then closes it.
    QString enter(const DialogEditor& editor, const QString& code, const QStringList& names,
                  const std::function<void(QWidget&)>& before = {})
    {
        const auto timer = test::whenDialogOpens([&](QWidget& dialog) {
            if (before) before(dialog);
            for (const QString& name : names) {
                test::type(dialog, "name", name);
                test::click(dialog, "BtnOK");
            }
            if (dialog.isVisible()) test::click(dialog, "BtnCancel");
        });
        const QString saved = editRow(editor, code, {{"shelf", 1}});
        delete timer;
        return saved;
    }

    test::Messages messages;
    test::Login login{"HEAD"};
    DialogEditor jar{
        .name = "TfmJar",
        .title = "Jar",
        .stored = Stored{.table = "jar",
                         .code = "jar",
                         .parents = {"shelf"},
                         .codes = {.by = CodeRule::Counted, .digits = 2, .last = 3},
                         .stamps = {stamp::forTills(), stamp::user("made_by").whenNew(),
                                    stamp::time("changed_on", "yyyy").whenChanged()},
                         .mayWrite = masterLock},
        .fields = {Field("name", "Name"), Field("price", "Price", Field::Number).kept(),
                   Field("image", "Image", Field::Picture)},
        .checks = {unique("name", "%name% is there", {.anyCase = true})},
    };
};

} // namespace

TEST(Fields, WhatNobodyTouchedIsNotWritten)
{
    Form form(everyKind);
    form.load(db::Rows::of({"name", "size", "phone", "opened", "starts", "price", "used", "portion", "note"},
                           {{"a", "XL", "1588-1234", "", "2400", "1.50", "", "XL", "longer than five"}})
                  .first());
    test::type(form, "name", "b");
    EXPECT_EQ(textOf(form.values()), "name=b");
    EXPECT_EQ(
        textOf(form.parameters(":size :phone :opened :starts :price :used :portion :note")),
        "size=XL phone=1588-1234 opened= starts=2400 price=1.50 used= portion=XL note=longer than five");
    test::type(form, "phone2", "4321");
    EXPECT_EQ(textOf(form.values()), "name=b phone=1588-4321");
}

TEST(Fields, AreStoredAsTheirKindSays)
{
    FormDialog dialog("TfmKinds", "Kinds", everyKind, {});
    dialog.show();
    const Form& form = dialog.form();
    EXPECT_EQ(textOf(form.values()),
              "name= size=S phone=-- opened= starts=0000 price=0 rate=0 used=N days=000 "
              "sizes= portion=S note= image=");
    for (const auto& [column, keys] :
         {std::pair("opened", "20250307"), {"price", "1,234"}, {"rate", "-12.3"}, {"note", "1234567"}})
        QTest::keyClicks(form.control(column), keys);
    QTest::keyClick(form.control("starts"), Qt::Key_Up);
    for (const char* box : {"used", "days2", "sizes1", "sizes3", "portion2"})
        test::click(form, box);
    test::picture(dialog, "form-kinds");
    EXPECT_EQ(textOf(form.values()),
              "name= size=S phone=-- opened=20250307 starts=0100 price=1234 rate=-12.3 used=Y "
              "days=010 sizes=S,L portion=M note=12345 image=");
    QTest::keyClick(form.control("opened"), Qt::Key_Delete);
    EXPECT_EQ(form.value("opened"), "");
}

TEST_F(Editors, FieldsFollowEachOther)
{
    bool isRefused = false;
    const auto below = [&isRefused](const char* above) {
        return [above, &isRefused](const Form& form) {
            if (isRefused) throw db::Error("refused");
            return Choices{{"", "없음"}, {form.value(above) + "1", "하나"}, {form.value(above) + "2", "둘"}};
        };
    };
    Form form({Field("large", "대", sizes).onChange([](Form& form) { form.setValue("note", "changed"); }),
               Field("middle", "중").after("large", below("large")),
               Field("small", "소").after("middle", below("middle")), Field("note", "비고"),
               Field("why", "사유").closedWhen([](const Form& form) { return form.value("large") != "L"; })},
              {required("why", "why?"), asking(required("small", "go on?"))});
    form.load(db::Rows::of({"large", "middle", "small"}, {{"M", "M2", "M21"}}).first());
    EXPECT_EQ(test::find<QComboBox>(form, "small")->currentText(), "하나");
    test::choose(form, "large", "중");
    EXPECT_FALSE(form.hasChanges());
    EXPECT_TRUE(test::find<QLineEdit>(form, "why")->isReadOnly());
    EXPECT_TRUE(form.check());

    test::choose(form, "large", "대");
    EXPECT_EQ(textOf(form.values()), "large=L middle= small= note=changed");
    EXPECT_FALSE(form.check());
    test::type(form, "why", "so");
    messages.answers = {2, 1};
    EXPECT_FALSE(form.check());
    EXPECT_TRUE(form.check());
    EXPECT_EQ(messages.texts.join(' '), "why? go on? go on?");

    isRefused = true;
    EXPECT_THROW(form.setValue("large", "S"), db::Error);
    EXPECT_THROW(form.check(), db::Error) << "what stands below belongs to another";
    isRefused = false;
    EXPECT_FALSE(form.check()) << "nobody has seen what was read now";
    EXPECT_EQ(form.choices("middle")[1].code, "S1");
    EXPECT_TRUE(form.check());
    form.setViewOnly(true);
    EXPECT_TRUE(test::find<QLineEdit>(form, "why")->isReadOnly());
}

TEST(Fields, ALongFormScrollsToTheOneThatIsWrong)
{
    test::Messages messages;
    QList<Field> fields;
    for (int i = 1; i <= 60; ++i)
        fields += Field("field" + QByteArray::number(i), "항목");
    FormDialog dialog("TfmLong", "Long", fields, {required("field60", "missing")});
    dialog.show();
    EXPECT_LT(dialog.height(), dialog.screen()->availableSize().height());
    const QWidget* last = dialog.form().control("field60");
    EXPECT_TRUE(last->visibleRegion().isEmpty());
    dialog.accept();
    EXPECT_FALSE(last->visibleRegion().isEmpty());
}

TEST(Fields, TypingReplacesANumberThatTheProgramFocused)
{
    test::whenDialogOpens([](QWidget& dialog) {
        dialog.activateWindow();
        EXPECT_TRUE(QTest::qWaitForWindowActive(&dialog));
        QTest::keyClicks(dialog.focusWidget(), "5");
        test::click(dialog, "bsSkinButton1");
    });
    int quantity = 1;
    InputQuantity(quantity, 1, 999);
    EXPECT_EQ(quantity, 5);

    Form form({Field("name", "이름"), Field("count", "수량", Field::Number).initially("1")});
    form.show();
    form.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&form));
    form.focus("count");
    QTest::keyClicks(form.focusWidget(), "5");
    EXPECT_EQ(form.value("count"), "5");
}

TEST_F(Editors, ADialogStaysOpenUntilTheCodesAreUsedUp)
{
    jar.staysOpen = true;
    const auto afterABreak = [](QWidget& dialog) {
        test::type(dialog, "price", "7");
        EXPECT_THROW(test::asMaker("select pg_terminate_backend(pg_backend_pid())"), db::ConnectionLost);
    };
    EXPECT_EQ(enter(jar, "", {"a", "A", "b", "c", "d"}, afterABreak), "03");
    EXPECT_EQ(jars(), "1/01/a/7 1/02/b/7 1/03/c/7");
    EXPECT_EQ(messages.texts.join('|'), "A is there|더 이상 사용할 수 있는 코드가 없습니다.");
}

TEST_F(Editors, AChangeIsStampedAndLeavesAColleaguesAlone)
{
    enter(jar, "", {"a"});
    const auto stamps = [] {
        return tenant().value("select concat(send_yn, made_by, length(changed_on)) from jar");
    };
    EXPECT_EQ(stamps(), "N" + GetLoginUserIdx());
    jar.onOpen = [](FormDialog& dialog) { dialog.form().setValue("price", "5"); }; // computed, not typed
    enter(jar, "01", {"A"},
          [](QWidget&) { tenant().exec("update jar set price = 9, send_yn = 'Y', made_by = 'X'"); });
    EXPECT_EQ(jars(), "1/01/A/9");
    EXPECT_EQ(stamps(), "NX4");

    EXPECT_EQ(enter(jar, "01", {"b"}, [](QWidget&) { tenant().exec("delete from jar"); }), "");
    EXPECT_EQ(messages.texts.join('|'), "저장에 실패하였습니다.");
}

TEST_F(Editors, ARowKeepsANameThatAnotherHasToo)
{
    tenant().exec("insert into jar values (:franchise, 1, '01', 'a', 1), (:franchise, 1, '02', 'A', 1), "
                  "(:franchise, 1, '03', 'b', 1)");
    for (const char* code : {"01", "03"})
        enter(jar, code, {"a"}, [](QWidget& dialog) { test::type(dialog, "price", "7"); });
    EXPECT_EQ(jars(), "1/01/a/7 1/02/A/1 1/03/b/1");
    EXPECT_EQ(messages.texts.join('|'), "a is there");
}

TEST_F(Editors, EscapeAndTheCrossAskBeforeTheyGiveUpWhatWasTyped)
{
    const auto memo = new QPlainTextEdit;
    FormDialog dialog("TfmJar", "Jar", jar.fields, {required("name", "")}); // marked in colour
    dialog.add(memo);
    const auto escape = [&] {
        QTest::keyClick(dialog.focusWidget(), Qt::Key_Escape);
        return dialog.isVisible();
    };
    const auto cross = [&] { return !dialog.close(); };
    dialog.form().setValue("name", "proposed");
    dialog.form().focusFirst();
    dialog.show();
    EXPECT_FALSE(escape());
    dialog.show();
    test::type(dialog, "name", "가");
    EXPECT_TRUE(escape()) << "only the syllable ends";
    EXPECT_TRUE(messages.texts.isEmpty());
    for (const auto& change : {std::function([&] { test::type(dialog, "name", "a"); }),
                               std::function([&] { memo->insertPlainText("a"); })}) {
        dialog.show();
        change();
        messages.answers = {2, 2, 1};
        EXPECT_TRUE(escape());
        EXPECT_TRUE(cross());
        EXPECT_FALSE(escape());
    }
}

TEST_F(Editors, OfTwoUsersWithOneNameTheSlowerIsTold)
{
    const QByteArray owner = '\'' + GetFranchiseIdx().toUtf8() + '\'';
    std::optional<test::Rival> rival;
    enter(jar, "", {"a"}, [&](QWidget&) {
        rival.emplace(login.database, "select lock_owner(" + owner + "); insert into jar values (" + owner +
                                          ", 1, '01', 'a')");
    });
    EXPECT_EQ(messages.texts.join('|'), "a is there");
    EXPECT_EQ(jars(), "1/01/a");
}

TEST_F(Editors, NothingIsLeftOfARefusedSave)
{
    jar.stored.alsoSave = [](const Form& form) { throw Refusal("no file for " + form.code()); };
    EXPECT_EQ(enter(jar, "", {"a"}), "");
    EXPECT_EQ(messages.last(), "no file for 01");

    jar.stored.alsoSave = {};
    test::become(LoginKind::Store, GetFranchiseIdx(),
                 tenant().value("select us_store_idx from directory.erp_user where us_code = 'STORE4'"));
    enter(jar, "", {"a"});
    EXPECT_TRUE(messages.last().startsWith("볼나ERP에서는 사용이 제한되었습니다."));
    EXPECT_EQ(jars(), "");
}

TEST_F(Editors, APictureOutlastsOtherChanges)
{
    QTemporaryDir folder;
    QImage image(8, 8, QImage::Format_RGB32);
    image.fill(Qt::red);
    image.save(folder.filePath("red.png"));
    const auto choose = [&](QWidget& dialog) {
        dialog.findChild<Form*>()->chooseFile("image", folder.filePath("red.png"));
    };
    const auto size = [] { return tenant().value("select length(image) from jar").toInt(); };

    DialogEditor strict = jar;
    strict.fields.last().accepting("*.png", 10, "too large");
    enter(strict, "", {"a"}, choose);
    EXPECT_EQ(messages.last(), "too large");
    EXPECT_EQ(size(), 0);
    enter(jar, "01", {"a"}, choose);
    enter(jar, "01", {"b"}, [](QWidget& dialog) {
        EXPECT_FALSE(test::find<QLabel>(dialog, "imagePreview")->pixmap().isNull());
    });
    EXPECT_EQ(size(), QFileInfo(folder.filePath("red.png")).size());
    enter(jar, "01", {"b"}, [](QWidget& dialog) { test::click(dialog, "imageClear"); });
    EXPECT_EQ(size(), 0);
}

TEST_F(Editors, EachListOfAChainHasItsOwn)
{
    const RowEditor shelves{
        .stored = Stored{.table = "shelf", .code = "shelf", .codes = {.by = CodeRule::Database}},
        .title = "Shelf",
        .isBelow = true,
        .loaded = RowEditor::ByClick,
        .saveButton = "SaveShelf",
        .fields = {Field("shelf", "Code", 4).readOnly(), Field("name", "ShelfName", "Name")}};
    const RowEditor ofShelf{.stored = jar.stored,
                            .title = "Jar",
                            .isBelow = true,
                            .loaded = RowEditor::ByClick,
                            .saveButton = "SaveJar",
                            .fields = {Field("jar", "Code", 4).readOnly(), Field("name", "JarName", "Name")},
                            .checks = jar.checks,
                            .noParent = "no shelf",
                            .removal = {.button = "RemoveJar"}};
    const Report report{.name = "TfmShelves",
                        .title = "Shelves",
                        .lists = {{.name = "Shelves",
                                   .columns = {{"name", "Name"}},
                                   .statement = "select :fields from shelf order by shelf",
                                   .key = {"shelf"},
                                   .editor = &shelves},
                                  {.name = "Jars",
                                   .filled = List::ByRow,
                                   .columns = {{"name", "Name"}},
                                   .statement = "select :fields from jar where shelf = :shelf order by jar",
                                   .key = {"jar"},
                                   .editor = &ofShelf}}};
    ReportScreen screen(report);
    screen.resize(1024, 640);
    screen.show();
    const auto save = [&](const QByteArray& what, const QString& name) {
        test::type(screen, what + "Name", name);
        test::click(screen, "Save" + what);
    };
    save("Jar", "a");
    EXPECT_EQ(messages.last(), "no shelf");
    for (const char* shelf : {"upper", "lower"}) {
        save("Shelf", shelf);
        save("Jar", "a");
    }
    EXPECT_EQ(jars(), "1/01/a 2/01/a");

    const QPoint place = test::find(screen, "SaveJar")->pos();
    test::clickCell(screen, "Jars", 0, "name");
    QTest::qWait(0);
    EXPECT_EQ(test::find(screen, "SaveJar")->pos(), place) << "a second click there must not delete";
    save("Jar", "b");
    tenant().exec("update jar set name = 'a colleague' where name = 'b'");
    test::clickCell(screen, "Jars", 0, "name");
    EXPECT_EQ(test::find<QLineEdit>(screen, "JarName")->text(), "a colleague");
    test::picture(screen, "editors-chain");
    test::clickCell(screen, "Shelves", 0, "name"); // its jar has the same code
    save("Jar", "c");
    EXPECT_EQ(jars(), "1/01/a 1/02/c 2/01/a colleague");

    test::clickCell(screen, "Shelves", 1, "name");
    test::clickCell(screen, "Jars", 0, "name");
    test::type(screen, "JarName", "typed");
    test::clickCell(screen, "Shelves", 0, "name");
    messages.texts.clear();
    messages.answers = {1};
    test::clickCell(screen, "Jars", 0, "name");
    EXPECT_EQ(messages.texts.size(), 1) << "nor is it taken for the one in the editor";
    EXPECT_EQ(test::find<QLineEdit>(screen, "JarName")->text(), "a");
}

TEST_F(Editors, TypedWorkGoesOnlyAfterAQuestion)
{
    tenant().exec("insert into jar values (:franchise, 1, '01', 'a'), (:franchise, 1, '02', 'b')");
    const db::Server server = tenant().server();
    for (const auto loaded : {RowEditor::ByClick, RowEditor::ByCodeClick, RowEditor::ByRow}) {
        const RowEditor editor{.stored = jar.stored,
                               .loaded = loaded,
                               .cancelButton = "Cancel",
                               .fields = {Field("jar", "Code", 4).readOnly(), Field("name", "Name")}};
        const Report report{
            .name = "TfmJars",
            .title = "Jars",
            .lists = {{.name = "Jars",
                       .columns = {{"jar", "Jar"}, {"name", "Name"}},
                       .statement = "select :fields from jar where shelf = :shelf order by jar",
                       .key = {"jar"},
                       .editor = &editor}},
            .given = {{"shelf", 1}},
            .fillsAtOnce = true};
        ReportScreen screen(report);
        screen.show();
        const Form& form = editorOf(screen).form();
        const auto state = [&] {
            const auto row = screen.grid().currentRow();
            return (row ? row->text("jar") : "") + '/' + form.code() + '/' + form.value("name");
        };
        test::clickCell(screen, "Jars", 1, "jar");
        test::type(screen, "name", "typed");
        tenant().close();
        screen.command(Tool::Refresh);
        EXPECT_EQ(state(), "/02/typed");
        tenant().open(server);
        screen.command(Tool::Refresh);
        EXPECT_EQ(state(), "02/02/typed");
        messages.texts.clear();
        if (loaded != RowEditor::ByRow) {
            messages.answers = {2, 1};
            test::clickCell(screen, "Jars", 0, "jar");
            EXPECT_EQ(state(), "02/02/typed");
            test::clickCell(screen, "Jars", 0, "jar");
            EXPECT_EQ(state(), "01/01/a");
            EXPECT_EQ(messages.texts.size(), 2);
            messages.texts.clear();
        }
        test::type(screen, "name", "typed");
        test::click(screen, "Cancel");
        EXPECT_EQ(form.value("name"), loaded == RowEditor::ByRow ? "b" : "a");
        EXPECT_EQ(messages.texts, QStringList());
    }
}

TEST_F(Editors, AListHandsItsValuesToItsEditors)
{
    tenant().exec("insert into jar values (:franchise, 1, '01', 'a', 1), (:franchise, 2, '01', 'b', 2), "
                  "(:franchise, 2, '02', 'c', 3)");
    const RowEditor prices{.stored = jar.stored,
                           .loaded = RowEditor::ByRow,
                           .fields = {Field("price", "Price", "Price", Field::Number)},
                           .statement = "select jar, price from jar where shelf = :shelf and jar = :jar"};
    const Report report{.name = "TfmJars",
                        .title = "Jars",
                        .lists = {{.name = "Jars",
                                   .columns = {{"name", "Name"}},
                                   .statement = "select jar, name from jar where shelf = :shelf order by jar",
                                   .key = {"jar"},
                                   .edit = editIn(jar),
                                   .editor = &prices}},
                        .given = {{"shelf", 2}},
                        .fillsAtOnce = true};
    ReportScreen screen(report);
    const Form& form = editorOf(screen).form();
    EXPECT_EQ(form.value("price"), "2");
    tenant().exec("update jar set price = 20 where price = 2");
    screen.refresh();
    EXPECT_EQ(form.value("price"), "20");
    screen.grid().goTo(1);
    test::type(screen, "Price", "30");
    editorOf(screen).save();
    EXPECT_EQ(form.code() + '/' + form.value("price"), "02/30");

    test::whenDialogOpens([](QWidget& dialog) {
        test::type(dialog, "name", "a");
        test::click(dialog, "BtnOK");
    });
    screen.command(Tool::New);
    EXPECT_EQ(form.code(), "03");
    EXPECT_EQ(jars(), "1/01/a/1 2/01/b/20 2/02/c/30 2/03/a/0");
}

TEST(Fields, KeysFilesAndTicksOfOtherTables)
{
    const auto pick = [](Form& form) {
        form.setValue("store", "S1");
        form.setValue("store_nm", "강남점");
    };
    Form form(
        {Field("store_nm", "매장").readOnly().button("BtnStore", "선택", pick), Field("store", "").unseen(),
         Field("sizes", "크기", Field::TickList).offering([](const Form&) { return sizes; }).apart("sizes"),
         Field("file", "파일", Field::File).hiddenWhen([](const Form& form) {
             return form.value("store").isEmpty();
         })});
    form.show();
    form.load(db::Rows::of({"sizes", "file"}, {{"L", "menu.txt"}}).first());
    EXPECT_FALSE(form.control("file")->isVisible());
    test::click(form, "BtnStore");
    EXPECT_TRUE(form.control("file")->isVisible());
    EXPECT_FALSE(form.control("store")->isVisible());
    EXPECT_EQ(textOf(form.values()) + textOf(form.values("sizes")), "store=S1");

    QTemporaryDir folder;
    QFile(folder.filePath("menu.txt")).open(QFile::WriteOnly);
    form.chooseFile("file", folder.filePath("menu.txt")); // a new one of the same name
    form.setValue("sizes", "S,L");
    EXPECT_EQ(form.file("file"), folder.filePath("menu.txt"));
    EXPECT_EQ(textOf(form.values() + form.values("sizes")), "store=S1 file=menu.txt sizes=S,L");
}

TEST_F(Editors, ADialogStaysOpenWhenItsGridCantWriteWhatIsTyped)
{
    FormDialog dialog("TfmPrices", "Prices", {Field("name", "Name")}, {});
    dialog.save = [](Form&) { return true; };
    auto* prices = new LiveGrid;
    prices->setColumns({{"price", "Price", grid::Money}});
    prices->setEdits({{.field = "price", .write = "select :value::integer / 0"}});
    prices->load("select 1 as price", {});
    dialog.add(prices);
    dialog.show();
    prices->table().edit(prices->model().index(0, 0));
    QTest::keyClicks(prices->findChild<QLineEdit*>(), "5");
    dialog.accept();
    EXPECT_TRUE(dialog.isVisible());
    EXPECT_EQ(messages.texts.size(), 1);
}
