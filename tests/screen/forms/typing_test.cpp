#include "platform/ui/busy.h"
#include "platform/waiting.h"
#include "screen/forms/form.h"
#include "support/screen.h"

#include <gtest/gtest.h>
#include <QClipboard>
#include <QPushButton>
#include <QTableWidget>
#include <QTest>
#include <QThread>
#include <QVBoxLayout>

namespace {

// Keys go where the focus is. [Brackets] are pasted; $ is End, # Delete, @ comes by a click before the text,
// ~ looks into another window.
void press(QWidget& window, const QString& keys)
{
    for (qsizetype i = 0; i < keys.size(); ++i) {
        if (keys[i] == '[') {
            const qsizetype end = keys.indexOf(']', i);
            QGuiApplication::clipboard()->setText(keys.mid(i + 1, end - i - 1));
            QTest::keyClick(window.focusWidget(), Qt::Key_V, Qt::ControlModifier);
            i = end;
        } else if (keys[i] == '$' || keys[i] == '#') {
            QTest::keyClick(window.focusWidget(), keys[i] == '$' ? Qt::Key_End : Qt::Key_Delete);
        } else if (keys[i] == '@') {
            QWidget* box = window.focusWidget();
            auto* line = box->findChild<QLineEdit*>(); // of a spin box
            box->clearFocus();
            QTest::mouseClick(line ? line : box, Qt::LeftButton, {}, {4, 5});
        } else if (keys[i] == '~') {
            QWidget other;
            test::activate(other);
            test::activate(window);
        } else {
            QTest::keyClick(window.focusWidget(), keys[i].toLatin1());
        }
    }
}

QString written(const Form& form)
{
    QStringList texts;
    for (const db::Param& param : form.values())
        texts += param.value.isNull() ? "null" : param.value.text();
    return texts.join('|');
}

} // namespace

TEST(TypingInForms, ABoxStoresWhatWasTypedOrRefusesIt)
{
    const auto field = [](const Field::Type& type) { return Field("box", "Box", type); };
    const Field whole = field(Field::Number).upTo(6), fine = field(Field::Number).decimals(2).mayBeNegative(),
                phone = field(Field::Phone), business = field({}).inParts({3, 2, 5}),
                day = field(Field::Date), time = field(Field::Time).storedAs("HH:mm:ss");
    const QString refused = "refused";
    const struct {
        Field field;
        QString stored, keys, written;
    } cases[]{
        {whole, "1", "1200", "1200"},
        {whole, "1", "0.25", refused},
        {whole, "1", "-5", refused},
        {whole, "1", "1e3", refused},
        {whole, "1", "1,5", refused},
        {whole, "1", "1234567", refused},
        {whole, "1", "[ 1,200\r\n]", "1200"},
        {whole, "12000", "$0", "120000"},
        {whole, "0", "@9500", "9500"},
        {whole, "0", "@[9500]", "9500"},
        {whole, "0", "@\b5", "5"},
        {whole, "10", "@#2", "20"},
        {fine, "0", "@0.25", "0.25"},
        {whole, "7", "12~3", "123"},
        {whole, "1123.87", "$o", refused},
        {whole, "1123.87", "\t", ""},
        {whole, "7", "\b", "0"},
        {Field(whole).optional(), "7", "\b", "null"},
        {fine, "1", "-0.25\t", "-0.25"},
        {fine, "1", "0.255\t", refused},
        {field({}), "a", "[b\r\nc\td\n]", "b c d"},
        {field(3), "", "[ab😀]", "ab"},
        {field(20).taking("[0-9]"), "", "[010-1234 5678]a", "01012345678"},
        {field(Field::Memo).upTo(3), "", "[ab😀]", "ab"},
        {field(Field::Secret).upTo(4), "", "12345", refused}, // nobody would see the end cut off
        {field(Field::Secret).upTo(4), "", "[12345\n]", refused},
        {phone, "", "[02-555-1234]", "02-555-1234"},
        {phone, "", "02-555-1234", "02-555-1234"},
        {phone, "", "025551234", "02-555-1234"},
        {phone, "", "0255512345", "02-5551-2345"},
        {phone, "", "01012345678", "010-1234-5678"},
        {phone, "", "010\t1234\t567", "010-1234-567"},
        {phone, "", "[(031) 555 1234\n]", "031-555-1234"},
        {phone, "02-555-1234", "[15881234]", "1588-1234"},
        {phone, "", "[010123456789]", refused},
        {business, "", "1234567890", "1234567890"},
        {business, "9999999999", "123-45-67890", "1234567890"},
        {business, "", "12\t45\t67890", "12 4567890"},
        {business, "12 4567890", "$3", "1234567890"},
        {business, "9998800102", "@1234567890", "1234567890"},
        {business, "9998800102", "$1234567890", "1234567890"},
        {business, "9998800102", "12345678901", refused},
        {business, "9998800102", "a\t-\t", ""},
        {phone, "02-555-1234", "15881234", "1588-1234"},
        {phone, "02-555-1234", "1588-1234", "1588-1234"},
        {phone, "02-555-1234", "\t777", "02-777-1234"},
        {field({}).inParts({3, 2, 5}, Field::WithDashes), "", "\t45", "-45-"},
        {day, "2025-03-07", "2026-11-01", "2026-11-01"},
        {day, "2025-03-07", " ", ""},
        {day, "2025-03-07", "\b", refused},
        {day, "2025-03-07", "202611\t", refused},
        {day, "2025-03-07", "2026~1101", "2026-11-01"},
        {Field(day).optional(), "2025-03-07", "\b", "null"},
        {time, "23:00:00", "@0600", "06:00:00"},
        {time, "19:00:00", "21:30\t", "21:30:00"},
        {time, "19:00:00", "6:05", "06:05:00"},
        {time, "19:00:00", "2460\t", refused},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.keys.toStdString());
        test::Messages messages;
        Form form({Field("before", ""), one.field, Field("after", "")});
        form.load(db::Rows::of({"box"}, {{one.stored}}).first());
        test::activate(form);
        press(form, '\t' + one.keys);
        const bool isTaken = form.check() && messages.texts.isEmpty();
        EXPECT_EQ(isTaken ? written(form) : refused, one.written);
        EXPECT_EQ(messages.texts.size(), !isTaken);
    }
}

TEST(TypingInForms, AHiddenProposalGivesWayToWhatIsTyped)
{
    Form form({Field("before", ""), Field("box", "", Field::Secret).upTo(3)});
    form.setValue("box", "0000");
    EXPECT_TRUE(form.check()) << "longer than one that is typed";
    test::activate(form);
    press(form, "\t@12");
    EXPECT_EQ(form.value("box"), "12");
}

TEST(TypingInForms, ADigitBehindAFullNumberBeginsTheNextOne)
{
    const Field number = Field("first", "").inParts({3, 2}).leftWhenFull();
    Form form({number, Field("second", "").inParts({3, 2}), Field("name", "")});
    form.load(db::Rows::of({"first", "second"}, {{"99999", "99999"}}).first());
    test::activate(form);
    press(form, "1234567890");
    EXPECT_EQ(written(form), "12345|67890");
}

TEST(TypingInForms, WhatIsTypedIntoAClosedBoxReachesNoOther)
{
    const auto always = [](const Form&) { return true; };
    for (const Field::Type& type : {Field::Type(Field::Date), Field::Type(Field::Time),
                                    Field::Type(Choices{{"1", "1"}}), Field::Type(Field::Number)}) {
        Form form({Field("day", "", Field::Date), Field("closed", "", type).closedWhen(always)});
        test::activate(form);
        form.focus("day");
        QTest::mouseClick(form.control("closed"), Qt::LeftButton);
        for (const char key : {'2', '0', '2', '5', '0', '3', '0', '7'})
            QTest::keyClick(form.windowHandle(), key);
        EXPECT_EQ(form.value("day"), QDate::currentDate().toString(Qt::ISODate)) << type.kind;
    }
}

TEST(TypingInForms, NorDoesItReachTheCellOfAList)
{
    QWidget window;
    auto* list = new QTableWidget(1, 1);
    auto* fixed = new QTableWidget(1, 1, list); // columns that stay in view
    fixed->setFocusProxy(list);
    auto* closed = new QLineEdit;
    closed->setEnabled(false);
    auto* rows = new QVBoxLayout(&window);
    rows->addWidget(list);
    rows->addWidget(closed);
    test::activate(window);
    list->setCurrentCell(0, 0);
    list->setFocus();
    QTest::mouseClick(window.windowHandle(), Qt::LeftButton, {}, closed->geometry().center());
    QTest::keyClick(window.windowHandle(), Qt::Key_7);
    EXPECT_FALSE(list->findChild<QLineEdit*>());
    QTest::mouseClick(fixed->viewport(), Qt::LeftButton, {}, {4, 5});
    QTest::keyClick(window.windowHandle(), Qt::Key_7);
    EXPECT_TRUE(list->findChild<QLineEdit*>());
}

TEST(TypingInForms, EnterPressesTheButtonThatHasTheFocus)
{
    int pressed = 0;
    FormDialog dialog("TfmFile", "File",
                      {Field("name", "").button("BtnFind", "Find", [&](Form&) { ++pressed; })}, {});
    test::activate(dialog);
    press(dialog, "\t");
    QTest::keyClick(dialog.focusWidget(), Qt::Key_Return);
    EXPECT_EQ(pressed, 1);
    EXPECT_TRUE(dialog.isVisible());
}

TEST(TypingInForms, AnEmptiedNumberIsStillMissing)
{
    test::Messages messages;
    Form form({Field("price", "", Field::Number).initially("5")}, {required("price", "missing")});
    test::activate(form);
    press(form, "$\b");
    EXPECT_FALSE(form.check());
    press(form, "0");
    EXPECT_TRUE(form.check());
}

TEST(TypingInForms, ANumberShownWholeKeepsItsPlaces)
{
    Form form({Field("name", ""), Field("price", "", Field::Number).decimals(3).shownWhole()});
    test::activate(form);
    const auto* box = form.control<QLineEdit>("price");
    form.setValue("price", "1234.5678");
    EXPECT_EQ(box->text() + ' ' + form.value("price"), "1,235 1234.5678");
    form.focus("price");
    EXPECT_EQ(box->text(), "1234.5678");
    press(form, "$\b");
    form.focus("name");
    EXPECT_EQ(box->text() + ' ' + form.value("price"), "1,235 1234.567");
}

TEST(TypingInForms, FieldsThatFollowFromEachOtherAreWrittenTogether)
{
    Form form({Field("net", "").together("sum"), Field("name", ""), Field("gross", "").together("sum")});
    form.load(db::Rows::of({"net", "name", "gross"}, {{"10", "a", "11"}}).first());
    test::type(form, "name", "b");
    EXPECT_EQ(written(form), "b");
    test::type(form, "net", "11");
    EXPECT_EQ(written(form), "11|b|11");
}

TEST(TypingInForms, AChoiceThatCopiesReactsToTheEntryShown)
{
    Form form(
        {Field("grade", "", Choices{{"1", "one"}}).onChoice([](Form& form) { form.setValue("wage", "9"); }),
         Field("wage", "")});
    test::choose(form, "grade", "one");
    EXPECT_EQ(form.value("wage"), "9");
}

TEST(TypingInForms, GoesOnInTheNextBoxWhileAChoiceIsFollowedSlowly)
{
    const std::unique_ptr<QObject> busy(ui::showBusyWhileWaiting());
    const auto read = [](Form&) { waiting::inThread([] { QThread::msleep(250); }); };
    Form form({Field("kind", "", Choices{{"1", "one"}, {"2", "two"}, {"3", "three"}}).onChange(read),
               Field("price", "")});
    test::activate(form);
    form.focus("kind");
    QTest::keyClick(form.focusWidget(), Qt::Key_Down);
    QKeyEvent held(QEvent::KeyPress, Qt::Key_Down, {}, {}, true);
    QApplication::sendEvent(form.focusWidget(), &held); // it would go on long after its release
    press(form, "\t12");
    QKeyEvent again(QEvent::KeyPress, Qt::Key_2, {}, "2", true); // as a remote desktop may tell it
    QApplication::sendEvent(form.focusWidget(), &again);
    EXPECT_EQ(written(form), "2|122");
}

TEST(TypingInForms, AButtonThatIsPressedAgainAfterASlowChoiceActsOnce)
{
    const std::unique_ptr<QObject> busy(ui::showBusyWhileWaiting());
    const auto wait = [] { waiting::inThread([] { QThread::msleep(250); }); };
    auto* form =
        new Form({Field("kind", "", Choices{{"1", "one"}, {"2", "two"}, {"3", "three"}}).onChange([&](Form&) {
            wait();
        })});
    FormDialog dialog("TfmGoods", "Goods", form);
    int runs = 0;
    QPushButton* button = dialog.addButton("BtnSend", "Send", [&] { ++runs, wait(); });
    test::activate(dialog);
    for (const bool byKey : {false, true}) {
        form->focus("kind");
        QTest::keyClick(dialog.focusWidget(), Qt::Key_Down);
        if (byKey) button->setFocus();
        for (int i = 0; i < 2; ++i)
            byKey ? QTest::keyClick(button, Qt::Key_Space) : QTest::mouseClick(button, Qt::LeftButton);
        QTest::qWait(100);
    }
    EXPECT_EQ(runs, 2);
}

TEST(TypingInForms, TabReachesWhatWasAddedBeforeTheButtons)
{
    FormDialog dialog("TfmLines", "Lines", {Field("name", "")}, {});
    auto* lines = new grid::Grid;
    dialog.add(lines);
    test::activate(dialog);
    press(dialog, "\t");
    EXPECT_TRUE(lines->isAncestorOf(dialog.focusWidget()));
    press(dialog, "\t");
    EXPECT_EQ(dialog.focusWidget(), dialog.okButton);
}
