#include "platform/ui/desktop.h"

#include <gtest/gtest.h>
#include <QScopeGuard>

TEST(Desktop, ShowsX11WindowsWhereTheInputMethodReachesThemUnlessItsUserHasChosen)
{
    const auto back = qScopeGuard([platform = qgetenv("QT_QPA_PLATFORM"), method = qgetenv("QT_IM_MODULE")] {
        qputenv("QT_QPA_PLATFORM", platform);
        qputenv("QT_IM_MODULE", method);
    });
    const struct {
        const char *chosen, *method, *taken;
    } desktops[] = {
        {"", "ibus", "xcb;wayland"}, {"", "", ""}, {"", "wayland", ""}, {"wayland", "ibus", "wayland"}};
    for (const auto& [chosen, method, taken] : desktops) {
        *chosen ? qputenv("QT_QPA_PLATFORM", chosen) : qunsetenv("QT_QPA_PLATFORM");
        qputenv("QT_IM_MODULE", method);
        ui::preferX11();
        EXPECT_EQ(qgetenv("QT_QPA_PLATFORM"), taken) << chosen << ' ' << method;
    }
}
