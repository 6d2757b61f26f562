#pragma once
#include "common/dm.h"
#include "pos/bystander.h"
#include "pos/goods/screens.h"
#include "screen/screen.h"
#include "support/captions.h"
#include "support/windows.h"

#include <gtest/gtest.h>
#include <QApplication>
#include <QComboBox>
#include <QFileDialog>
#include <QLabel>
#include <QTemporaryDir>

using namespace pos::goods;
using namespace test;

inline const QString brand1 = "B24010200001", store1 = "I24010200001";

class SharedGoods : public OneSavedScreen {
  protected:
    SharedGoods() : OneSavedScreen("HEAD", {1200, 720}, &sharedDemo) {}
    Screen& open(const QString& user, void (*show)())
    {
        become(user);
        return OneScreen::open(show);
    }
    static QString textOf(const QWidget& window, const char* edit)
    {
        return find<QLineEdit>(window, edit)->text();
    }
    static int goTo(const QWidget& window, const char* grid, const QByteArray& field, const QString& text)
    {
        EXPECT_TRUE(gridOf(window, grid).goTo({{field, text}})) << text.toStdString();
        return gridOf(window, grid).currentLine();
    }
    static void closeWith(const char* button, const QWidget& dialog)
    {
        click(dialog, button);
        EXPECT_FALSE(dialog.isVisible()) << button;
    }
    static void chooseFile(const QString& path)
    {
        whenDialogOpens([path](QWidget& dialog) {
            find<QLineEdit>(dialog, "fileNameEdit")->setText(path);
            static_cast<QDialog&>(dialog).accept();
        });
    }

    QTemporaryDir folder;
};

// The same; a test fails that changes another store.
class GoodsRoom : public SharedGoods {
  protected:
    const Bystander bystander;
};
