#include "screen/reports/buttons.h"

#include "platform/ui/message.h"

#include <QPushButton>

Action exportButton(const char* name, const QString& caption, int list)
{
    return {name, caption, [list](ReportScreen& screen) { screen.exportList(list); }};
}

Action closeButton(const char* name)
{
    return {name, "닫기", [](ReportScreen& screen) { screen.close(); }};
}

std::function<void(ReportScreen&)> exportOrSay(int list, const QString& nothing)
{
    return [=](ReportScreen& screen) {
        if (screen.grid(list).lineCount() > 0)
            screen.exportList(list);
        else
            ShowMsg(nothing);
    };
}
