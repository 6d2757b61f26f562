#include "platform/ui/tick_combo.h"

#include <gtest/gtest.h>
#include <QAbstractItemView>
#include <QTest>

// The list opens over the box, so the button that opened it is released above an entry.
TEST(TickCombo, AnEntryIsTickedByAPressAndAReleaseOnIt)
{
    ui::TickCombo combo;
    for (const char* code : {"a", "b"})
        combo.addEntry(code, code);
    combo.show();
    ASSERT_TRUE(QTest::qWaitForWindowExposed(&combo));
    QTest::mousePress(&combo, Qt::LeftButton);
    ASSERT_TRUE(combo.view()->isVisible());
    QWidget* list = combo.view()->viewport();
    const auto place = [&](int row) {
        return combo.view()->visualRect(combo.model()->index(row, 0)).center();
    };
    QTest::mouseRelease(list, Qt::LeftButton, {}, place(0));
    EXPECT_EQ(combo.ticked(), QStringList());
    QTest::mousePress(list, Qt::LeftButton, {}, place(0));
    QTest::mouseRelease(list, Qt::LeftButton, {}, place(1));
    EXPECT_EQ(combo.ticked(), QStringList());
    QTest::mouseClick(list, Qt::LeftButton, {}, place(1));
    EXPECT_EQ(combo.ticked(), QStringList("b"));
}
