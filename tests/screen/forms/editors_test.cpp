#include "screen/reports/row_editor.h"
#include "subjects/value_dialogs.h"
#include "support/files.h"
#include "support/windows.h"

#include <QComboBox>
#include <QLabel>
#include <QPlainTextEdit>
#include <QScreen>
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

class Editors : public test::OneReport {
  protected:
    Editors() : test::OneReport("HEAD", {}, &scene) {}
    QString jars()
    {
        return ask(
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

    // The jars of a shelf, with an editor that must outlive their window.
    static List jarsWith(const RowEditor& editor)
    {
        return {.name = "Jars",
                .columns = {{"jar", "Jar"}, {"name", "Name"}},
                .statement = "select jar, name from jar where shelf = :shelf order by jar",
                .key = {"jar"},
                .editor = &editor};
    }
    void show(const QList<List>& lists, const db::Params& given = {})
    {
        open([&] {
            showReport(Report{.name = "TfmJars", .lists = lists, .given = given, .fillsAtOnce = true});
        });
        test::activate(*screen);
    }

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
    static inline test::Scene scene{[] {
        test::asMaker(R"(
            create table shelf (franchise_idx text, shelf serial, name text);
            create table jar (franchise_idx text, shelf integer, jar text, name text, price integer, image bytea,
                              send_yn text, made_by text, changed_on text);
            grant all on shelf, jar, shelf_shelf_seq to public)");
    }};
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

// The reason belongs to the large size alone.
class DependentFields : public Editors {
  protected:
    DependentFields() { form.load(db::Rows::of({"large", "middle", "small"}, {{"M", "M2", "M21"}}).first()); }
    std::function<Choices(const Form&)> below(const char* above)
    {
        return [this, above](const Form& form) {
            if (isRefused) throw db::Error("refused");
            return Choices{{"", "없음"}, {form.value(above) + "1", "하나"}, {form.value(above) + "2", "둘"}};
        };
    }
    bool isRefused = false;
    Form form{{Field("large", "대", sizes).onChange([](Form& form) { form.setValue("note", "changed"); }),
               Field("middle", "중").after("large", below("large")),
               Field("small", "소").after("middle", below("middle")), Field("note", "비고"),
               Field("why", "사유").closedWhen([](const Form& form) { return form.value("large") != "L"; })},
              {required("why", "why?"), asking(required("small", "go on?"))}};
};

TEST_F(DependentFields, OfferWhatBelongsToTheOneAbove)
{
    EXPECT_EQ(test::find<QComboBox>(form, "small")->currentText(), "하나");
    test::choose(form, "large", "중");
    EXPECT_FALSE(form.hasChanges());
    test::choose(form, "large", "대");
    EXPECT_EQ(textOf(form.values()), "large=L middle= small= note=changed");
}

TEST_F(DependentFields, AreCheckedOnlyWhereTheyAreOpen)
{
    const auto* why = test::find<QLineEdit>(form, "why");
    EXPECT_TRUE(why->isReadOnly());
    EXPECT_TRUE(form.check());
    test::choose(form, "large", "대");
    EXPECT_FALSE(form.check());
    test::type(form, "why", "so");
    messages.answers = {2, 1};
    EXPECT_FALSE(form.check());
    EXPECT_TRUE(form.check());
    EXPECT_EQ(messages.texts.join(' '), "why? go on? go on?");
    form.setViewOnly(true);
    EXPECT_TRUE(why->isReadOnly());
}

TEST_F(DependentFields, AreTakenOnlyAfterTheirChoicesWereSeen)
{
    isRefused = true;
    EXPECT_THROW(form.setValue("large", "S"), db::Error);
    EXPECT_THROW(form.check(), db::Error) << "what stands below belongs to another";
    isRefused = false;
    EXPECT_FALSE(form.check()) << "nobody has seen what was read now";
    EXPECT_EQ(form.choices("middle")[1].code, "S1");
    EXPECT_TRUE(form.check());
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
        test::activate(dialog);
        QTest::keyClicks(dialog.focusWidget(), "5");
        test::click(dialog, "bsSkinButton1");
    });
    int quantity = 1;
    InputQuantity(quantity, 1, 999);
    EXPECT_EQ(quantity, 5);

    Form form({Field("name", "이름"), Field("count", "수량", Field::Number).initially("1")});
    test::activate(form);
    form.focus("count");
    QTest::keyClicks(form.focusWidget(), "5");
    EXPECT_EQ(form.value("count"), "5");
}

TEST_F(Editors, ADialogStaysOpenUntilTheCodesAreUsedUpAlsoAfterABreak)
{
    login.keepChanges();
    jar.staysOpen = true;
    const auto afterABreak = [](QWidget& dialog) {
        test::type(dialog, "price", "7");
        EXPECT_THROW(test::asMaker("select pg_terminate_backend(pg_backend_pid())"), db::ConnectionLost);
    };
    EXPECT_EQ(enter(jar, "", {"a", "A", "b", "c", "d"}, afterABreak), "03");
    EXPECT_EQ(jars(), "1/01/a/7 1/02/b/7 1/03/c/7");
    EXPECT_EQ(messages.texts.join('|'), "A is there|더 이상 사용할 수 있는 코드가 없습니다.");
}

TEST_F(Editors, StampTheRowsThatTheyAddOrChange)
{
    const auto stamps = [] { return ask("select concat(send_yn, made_by, length(changed_on)) from jar"); };
    enter(jar, "", {"a"});
    EXPECT_EQ(stamps(), "N" + GetLoginUserIdx());
    tenant().exec("update jar set send_yn = 'Y', made_by = 'X'");
    enter(jar, "01", {"b"});
    EXPECT_EQ(stamps(), "NX4");
}

TEST_F(Editors, LeaveAloneWhatAColleagueHasChanged)
{
    enter(jar, "", {"a"});
    jar.onOpen = [](FormDialog& dialog) { dialog.form().setValue("price", "5"); }; // computed, not typed
    enter(jar, "01", {"A"}, [](QWidget&) { tenant().exec("update jar set price = 9"); });
    EXPECT_EQ(jars(), "1/01/A/9");
    EXPECT_EQ(enter(jar, "01", {"b"}, [](QWidget&) { tenant().exec("delete from jar"); }), "");
    EXPECT_EQ(said(), "저장에 실패하였습니다.");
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
    become("STORE4");
    enter(jar, "", {"a"});
    EXPECT_TRUE(messages.last().startsWith("볼나ERP에서는 사용이 제한되었습니다."));
    EXPECT_EQ(jars(), "");
}

TEST_F(Editors, APictureOutlastsOtherChangesUntilItIsRemoved)
{
    const QTemporaryDir folder;
    const QString file = folder.filePath("red.png");
    QImage image(8, 8, QImage::Format_RGB32);
    image.fill(Qt::red);
    image.save(file);
    const auto size = [] { return ask("select length(image) from jar").toInt(); };
    enter(jar, "", {"a"}, [&](QWidget& dialog) { dialog.findChild<Form*>()->chooseFile("image", file); });
    enter(jar, "01", {"b"}, [](QWidget& dialog) {
        EXPECT_FALSE(test::find<QLabel>(dialog, "imagePreview")->pixmap().isNull());
    });
    EXPECT_EQ(size(), QFileInfo(file).size());
    enter(jar, "01", {"b"}, [](QWidget& dialog) { test::click(dialog, "imageClear"); });
    EXPECT_EQ(size(), 0);
}

// Shelves, and below them the jars of each, with an editor for both.
class RowsBelow : public Editors {
  protected:
    RowsBelow()
    {
        List below = jarsWith(ofShelf);
        below.filled = List::ByRow;
        show({{.name = "Shelves",
               .columns = {{"name", "Name"}},
               .statement = "select :fields from shelf order by shelf",
               .key = {"shelf"},
               .editor = &shelves},
              below});
    }
    void save(const QByteArray& what, const QString& name) const
    {
        test::type(*screen, what + "Name", name);
        test::click(*screen, "Save" + what);
    }
    void click(const char* list, int line) const { test::clickCell(*screen, list, line, "name"); }
    QString typed() const { return test::find<QLineEdit>(*screen, "JarName")->text(); }
    void fill() const
    {
        for (const char* shelf : {"upper", "lower"}) {
            save("Shelf", shelf);
            save("Jar", "a");
        }
    }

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
};

TEST_F(RowsBelow, AreSavedUnderTheOneAboveAndNeverWithout)
{
    save("Jar", "a");
    EXPECT_EQ(said(), "no shelf");
    fill();
    EXPECT_EQ(jars(), "1/01/a 2/01/a");
    click("Jars", 0);
    click("Shelves", 0); // its jar has the same code
    save("Jar", "c");
    EXPECT_EQ(jars(), "1/01/a 1/02/c 2/01/a");
}

TEST_F(RowsBelow, AreReadAnewByAClick)
{
    fill();
    const QPoint place = test::find(*screen, "SaveJar")->pos();
    tenant().exec("update jar set name = 'a colleague'");
    click("Jars", 0);
    EXPECT_EQ(typed(), "a colleague");
    test::picture(*screen, "editors-chain");
    QTest::qWait(0);
    EXPECT_EQ(test::find(*screen, "SaveJar")->pos(), place) << "a second click there must not delete";
}

TEST_F(RowsBelow, AreNotTakenForThoseOfAnotherWithTheirCode)
{
    fill();
    click("Jars", 0);
    test::type(*screen, "JarName", "typed");
    click("Shelves", 0);
    messages.texts.clear();
    click("Jars", 0);
    EXPECT_EQ(messages.texts.size(), 1);
    EXPECT_EQ(typed(), "a");
}

TEST_F(Editors, GiveUpTypedWorkOnlyAfterAQuestion)
{
    login.keepChanges();
    tenant().exec("insert into jar values (:franchise, 1, '01', 'a'), (:franchise, 1, '02', 'b')");
    const db::Server server = tenant().server();
    for (const auto loaded : {RowEditor::ByClick, RowEditor::ByCodeClick, RowEditor::ByRow}) {
        const RowEditor editor{.stored = jar.stored,
                               .loaded = loaded,
                               .cancelButton = "Cancel",
                               .fields = {Field("jar", "Code", 4).readOnly(), Field("name", "Name")}};
        show({jarsWith(editor)}, {{"shelf", 1}});
        const Form& form = editorOf(*screen).form();
        const auto state = [&] {
            const auto row = screen->grid().currentRow();
            return (row ? row->text("jar") : "") + '/' + form.code() + '/' + form.value("name");
        };
        test::clickCell(*screen, "Jars", 1, "jar");
        test::type(*screen, "name", "typed");
        tenant().close();
        command(Tool::Refresh);
        EXPECT_EQ(state(), "/02/typed");
        tenant().open(server);
        command(Tool::Refresh);
        EXPECT_EQ(state(), "02/02/typed");
        said();
        if (loaded != RowEditor::ByRow) {
            messages.answers = {2, 1};
            test::clickCell(*screen, "Jars", 0, "jar");
            EXPECT_EQ(state(), "02/02/typed");
            test::clickCell(*screen, "Jars", 0, "jar");
            EXPECT_EQ(state(), "01/01/a");
            EXPECT_EQ(std::exchange(messages.texts, {}).size(), 2);
        }
        test::type(*screen, "name", "typed");
        EXPECT_EQ(press("Cancel"), "");
        EXPECT_EQ(form.value("name"), loaded == RowEditor::ByRow ? "b" : "a");
        close();
    }
}

TEST_F(Editors, KnowTheValuesOfTheirList)
{
    tenant().exec("insert into jar values (:franchise, 1, '01', 'a', 1), (:franchise, 2, '01', 'b', 2), "
                  "(:franchise, 2, '02', 'c', 3)");
    const RowEditor prices{.stored = jar.stored,
                           .loaded = RowEditor::ByRow,
                           .fields = {Field("price", "Price", "Price", Field::Number)},
                           .statement = "select jar, price from jar where shelf = :shelf and jar = :jar"};
    List list = jarsWith(prices);
    list.edit = editIn(jar);
    show({list}, {{"shelf", 2}});
    const Form& form = editorOf(*screen).form();
    EXPECT_EQ(form.value("price"), "2");
    tenant().exec("update jar set price = 20 where price = 2");
    screen->refresh();
    EXPECT_EQ(form.value("price"), "20");
    screen->grid().goTo(1);
    test::type(*screen, "Price", "30");
    editorOf(*screen).save();
    EXPECT_EQ(form.code() + '/' + form.value("price"), "02/30");

    test::whenDialogOpens([](QWidget& dialog) {
        test::type(dialog, "name", "a");
        test::click(dialog, "BtnOK");
    });
    screen->command(Tool::New);
    EXPECT_EQ(form.code(), "03");
    EXPECT_EQ(jars(), "1/01/a/1 2/01/b/20 2/02/c/30 2/03/a/0");
    close();
}

TEST(Fields, AButtonPicksTheKeyBehindAName)
{
    const auto pick = [](Form& form) {
        form.setValue("store", "S1");
        form.setValue("store_nm", "강남점");
    };
    Form form(
        {Field("store_nm", "매장").readOnly().button("BtnStore", "선택", pick), Field("store", "").unseen(),
         Field("note", "비고").hiddenWhen([](const Form& form) { return form.value("store").isEmpty(); })});
    form.show();
    EXPECT_FALSE(form.control("note")->isVisible());
    test::click(form, "BtnStore");
    EXPECT_TRUE(form.control("note")->isVisible());
    EXPECT_FALSE(form.control("store")->isVisible());
    EXPECT_EQ(textOf(form.values()), "store=S1 note=");
}

TEST(Fields, TicksOfAnotherTableAreWrittenApart)
{
    Form form(
        {Field("sizes", "크기", Field::TickList).offering([](const Form&) { return sizes; }).apart("sizes")});
    form.load(db::Rows::of({"sizes"}, {{"L"}}).first());
    EXPECT_EQ(textOf(form.values("sizes")), "");
    form.setValue("sizes", "S,L");
    EXPECT_EQ(textOf(form.values()) + textOf(form.values("sizes")), "sizes=S,L");
}

TEST(Fields, AFileThatIsTooLargeIsRefused)
{
    const test::Messages messages;
    const QTemporaryDir folder;
    Form form(everyKind);
    form.chooseFile("image", test::writeFile(folder.filePath("a.png"), QByteArray(1001, 'a')));
    EXPECT_EQ(messages.texts, QStringList("너무 큽니다."));
    EXPECT_EQ(form.file("image"), "");
}

TEST(Fields, ANewFileOfTheSameNameIsWritten)
{
    const QTemporaryDir folder;
    Form form({Field("file", "파일", Field::File)});
    form.load(db::Rows::of({"file"}, {{"menu.txt"}}).first());
    const QString menu = test::writeFile(folder.filePath("menu.txt"), "");
    form.chooseFile("file", menu);
    EXPECT_EQ(form.file("file"), menu);
    EXPECT_EQ(textOf(form.values()), "file=menu.txt");
}
