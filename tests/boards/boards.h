#pragma once
#include "boards/screens.h"
#include "common/dm.h"
#include "screen/forms/form.h"
#include "screen/screen.h"
#include "support/captions.h"
#include "support/dialog.h"
#include "support/file_server.h"
#include "support/windows.h"

#include <gtest/gtest.h>
#include <QFileDialog>
#include <QPlainTextEdit>
#include <QPushButton>

// One window at a time, of one user after the other.
class Boards : public test::OneScreen<> {
  protected:
    using Act = std::function<void(QWidget&)>;

    Boards() : OneScreen("HEAD", {1200, 700}, &test::sharedDemo) {}
    void open(void (*show)(), const char* id = "HEAD")
    {
        become(id);
        OneScreen::open(show);
    }

    // Other franchises have members with the same IDs.
    static void addMembersOfOthers()
    {
        tenant().exec(R"(insert into ms_master (store_idx, cust_cd, cust_nm, cust_id)
                         select brand_idx, id, '0', id from directory.ecm_brand, unnest(array['b1u1', 'b1u2']) id
                         where franchise_idx <> 'F11062000001')");
    }
    QString column(const char* grid, const char* field) const
    {
        return test::column(*screen, grid, field).join('|');
    }
    // The cells of a line, but for days and times.
    static QString line(const QWidget& window, const char* grid, int line)
    {
        return test::cells(window, grid, line).filter(QRegularExpression("^(?!20)")).join('|');
    }
    // What a user can press there.
    static QString buttons(const QWidget& window)
    {
        QStringList captions;
        for (const auto* button : window.findChildren<QPushButton*>())
            if (button->isVisibleTo(&window) && !button->text().isEmpty()) captions += button->text();
        return captions.join('|');
    }
    QString press(const QWidget& window, const char* button = "BtnOK")
    {
        messages.texts.clear();
        test::click(window, button);
        return messages.last();
    }
    void behind(Tool tool, const Act& act) const
    {
        test::inDialog([&] { command(tool); }, act);
    }
    void behind(const char* button, const Act& act) const
    {
        test::inDialog([&] { test::click(*screen, button); }, act);
    }
    void behindRow(const char* grid, int line, const Act& act) const
    {
        test::inDialog([&] { test::doubleClick(*screen, grid, line); }, act);
    }

    static void expectNoDialog(const std::function<void()>& act)
    {
        const auto unwanted = test::whenDialogOpens([](QWidget& dialog) {
            ADD_FAILURE() << qPrintable(dialog.objectName());
            static_cast<QDialog&>(dialog).reject();
        });
        act();
        delete unwanted;
    }

    static void write(QWidget& editor, const QString& title, const QString& text)
    {
        test::type(editor, "EditTitle", title);
        test::find(editor, "EditNote")->setProperty("plainText", text);
    }
    // Behind a button that asks where to.
    void saveAs(const QWidget& window, const char* button, const QString& name) const
    {
        test::inDialog([&] { test::click(window, button); },
                       [&](QWidget& dialog) {
                           dialog.findChild<QLineEdit*>("fileNameEdit")->setText(folder.filePath(name));
                           static_cast<QDialog&>(dialog).accept();
                       });
    }
    void attach(QWidget& editor, const char* field, const QString& name,
                const QByteArray& content = "content")
    {
        test::writeFile(folder.filePath(name), content);
        editor.findChild<Form*>()->chooseFile(field, folder.filePath(name));
    }

    static constexpr auto posts = "DBAdvGrid1", comments = "DBAdvGrid2";
    QTemporaryDir folder;
};
