#include "screen/buttons.h"

Action exportButton(const char* name, const QString& caption, int list)
{
    return {name, caption, [list](ReportScreen& screen) { screen.exportList(list); }};
}

Action closeButton(const char* name, const QString& caption)
{
    return {name, caption, [](ReportScreen& screen) { screen.close(); }};
}
