#include "platform/grid/grid.h"
#include "platform/ui/window_size.h"

#include <gtest/gtest.h>
#include <QDialog>
#include <QHBoxLayout>
#include <QScreen>
#include <QScrollBar>

TEST(WindowSize, GrowsWithItsColumnsAndStaysOnTheScreen)
{
    for (const int columns : {1, 4, 40}) {
        QDialog dialog;
        auto* grid = new grid::Grid;
        grid->setColumns(grid::Columns(columns, {"name", "이름", grid::Text.wide(100)}));
        auto* halves = new QHBoxLayout(&dialog);
        halves->addWidget(grid, 1);
        halves->addStretch(1);
        ui::sizeWindow(dialog, {500, 5000});
        dialog.show();
        EXPECT_TRUE(dialog.screen()->availableGeometry().contains(dialog.geometry())) << columns;
        EXPECT_EQ(dialog.width() == 500, columns == 1);
        EXPECT_EQ(grid->table().horizontalScrollBar()->maximum() > 0, columns == 40);
    }
}
