#pragma once
#include "common/dm.h"
#include "master/company/screens.h"
#include "screen/forms/form.h"
#include "screen/screen.h"
#include "support/captions.h"
#include "support/dialog.h"
#include "support/windows.h"

#include <gtest/gtest.h>
#include <QComboBox>

// One window at a time, of a user of the demo chain.
class Company : public test::OneScreen<> {
  protected:
    using Act = std::function<void(QWidget&)>;
    static constexpr auto first = "DBAdvGrid1", second = "DBAdvGrid2";

    Company() : OneScreen("HEAD", {1200, 700}, &test::sharedDemo) {}

    QString column(const char* field, const char* grid = first) const
    {
        return test::column(*screen, grid, field).join('|');
    }
    QString press(const char* button, const QWidget* window = nullptr)
    {
        said();
        test::click(window ? *window : *screen, button);
        return said();
    }
    // Each of these boxes stops the save when it alone is empty; a choice, when its first entry is chosen.
    void expectRequired(const QWidget& window, const char* save,
                        const QList<std::pair<const char*, QString>>& boxes)
    {
        for (const auto& [box, message] : boxes) {
            auto* combo = qobject_cast<QComboBox*>(test::find(window, box));
            const QString before = combo ? combo->currentText() : test::find<QLineEdit>(window, box)->text();
            combo ? test::choose(window, box, combo->itemText(0)) : test::type(window, box, "");
            EXPECT_EQ(press(save, &window), message) << box;
            combo ? test::choose(window, box, before) : test::type(window, box, before);
        }
    }
    // What the user is told in place of an editor.
    QString refusalOf(Tool tool)
    {
        said();
        const auto editor = test::whenDialogOpens([](QWidget& dialog) { dialog.close(); });
        command(tool);
        delete editor;
        return said();
    }
    void inEditor(Tool tool, const Act& act) const
    {
        test::inDialog([&] { command(tool); }, act);
    }
    // Types and chooses something else in every box that takes it, and returns what the form reads then.
    static QString changeAll(const QWidget& form)
    {
        for (const auto* combo : form.findChildren<QComboBox*>())
            if (const int last = combo->count() - 1;
                combo->isEnabled() && combo->isVisibleTo(&form) && last > 0)
                test::choose(form, combo->objectName().toLatin1(),
                             combo->itemText(combo->currentIndex() == last ? last - 1 : last));
        int number = 0;
        for (const auto* edit : form.findChildren<QLineEdit*>())
            if (edit->isEnabled() && edit->isVisibleTo(&form) && !edit->isReadOnly() &&
                edit->echoMode() == QLineEdit::Normal && !edit->objectName().startsWith("qt_"))
                test::type(form, edit->objectName().toLatin1(), QString::number(++number));
        return test::captioned(form);
    }
    // Whatever is changed in the editor is there again when it opens next.
    void expectStored(Tool tool)
    {
        QString typed;
        inEditor(tool, [&](QWidget& editor) {
            typed = changeAll(editor);
            press("BtnOK", &editor);
            EXPECT_FALSE(editor.isVisible());
        });
        inEditor(tool, [&](QWidget& editor) { EXPECT_EQ(test::captioned(editor), typed); });
    }
    // The same beside a list.
    void expectKept(const char* save, const char* field, const QString& code)
    {
        const auto open = [&] { test::clickCell(*screen, first, goTo(code), field); };
        open();
        const QString typed = changeAll(formOf(*screen));
        EXPECT_EQ(press(save), "데이터 수정에 성공하였습니다.");
        open();
        EXPECT_EQ(test::captioned(formOf(*screen)), typed);
    }
    // Turns the ticks of these rows in the picker behind a button.
    static void tick(const QWidget& window, const char* button, const QStringList& texts)
    {
        test::inDialog([&] { test::click(window, button); },
                       [&](QWidget& picker) {
                           const QByteArray grid = picker.findChild<grid::Grid*>()->objectName().toLatin1();
                           for (const QString& text : texts)
                               test::doubleClick(picker, grid, test::lineOf(picker, text, grid));
                           test::click(picker, "BtnOK");
                       });
    }
    // What pickers have ticked and nobody has saved or given up.
    static QString workRows()
    {
        return ask(
            R"(select count(*) from (select from erp_store_list_temp union all select from erp_brand_list_temp
                                     union all select from erp_goods_list_temp) work)");
    }
    static Form& formOf(const QWidget& window) { return *window.findChild<Form*>(); }
};
