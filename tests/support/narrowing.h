#pragma once
#include "support/report.h"
#include "support/screen.h"

#include <gtest/gtest.h>
#include <QComboBox>
#include <QSet>

namespace test {

// A filter with what is chosen or typed there, and the texts that it leaves in a column of the first list.
struct Narrowing {
    const char *control, *text, *field;
    QSet<QString> left;
};

// Tries each filter alone; without it there must be more.
inline void expectNarrowing(ReportScreen& screen, const QList<Narrowing>& filters)
{
    for (const auto& [control, text, field, left] : filters) {
        const auto texts = [&, field = field] {
            screen.search();
            const QStringList column = test::column(screen, screen.report().lists.first().name, field);
            return QSet(column.begin(), column.end());
        };
        const QSet<QString> all = texts();
        EXPECT_TRUE(all.contains(left) && all != left) << control << " has nothing to take away";
        const auto* combo = screen.findChild<QComboBox*>(control);
        const QString before = combo ? combo->currentText() : QString();
        combo ? choose(screen, control, text) : type(screen, control, text);
        EXPECT_EQ(texts(), left) << control;
        combo ? choose(screen, control, before) : type(screen, control, before);
    }
}

} // namespace test
