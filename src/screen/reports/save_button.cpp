#include "screen/reports/save_button.h"

#include "common/dm.h"
#include "platform/ui/message.h"
#include "screen/stored.h"

// Filters may have been changed since the list was filled.
static db::Rows run(ReportScreen& screen, const char* statement)
{
    const db::Params searched = screen.grid().params();
    return tenant().query(statement,
                          collectValues(statement, {valuesOf(searched + screen.parameters(statement))}));
}

static bool isSearched(ReportScreen& screen)
{
    const auto* day = screen.filters().find<DayFilter>();
    return screen.grid().model().rows().columns() > 0 && (!day || day->text() == screen.expand("%day%"));
}

static bool isWanted(ReportScreen& screen, const SaveButton& button)
{
    QString question = button.question;
    if (button.count) {
        const db::Rows counted = run(screen, button.count);
        const int count = counted.isEmpty() ? 0 : counted.text(0, 0).toInt();
        if (count == 0) {
            if (!button.nothing.isEmpty()) ShowMsg(button.nothing);
            return false;
        }
        question.replace("%1", QString::number(count));
    }
    const QString remark = button.remark ? button.remark(screen) : QString();
    if (!remark.isEmpty()) return insists(remark + askedOfDay(screen, question));
    return question.isEmpty() || agrees(askedOfDay(screen, question));
}

QString askedOfDay(const QDate& day, const QString& question)
{
    if (day == GetServerDate().date()) return question;
    return QString("오늘이 아닌 %1 자료입니다.\r").arg(day.toString(Qt::ISODate)) + question;
}

QString askedOfDay(ReportScreen& screen, const QString& question)
{
    const auto* day = screen.filters().find<DayFilter>();
    return day ? askedOfDay(day->day(), question) : question;
}

Action saveButton(const SaveButton& button)
{
    return {button.name, button.caption, [button](ReportScreen& screen) {
                if (!isSearched(screen)) return ShowMsg("조회를 먼저 해야 합니다.");
                try {
                    if (!IsServerConnected() || !isWanted(screen, button)) return;
                } catch (const db::Error& error) {
                    return ShowFailure(button.failed, error);
                }
                if (!finishTyping(screen) || !inTransaction(button.failed, [&] {
                        if (screen.report().work) screen.grid().requireShown();
                        run(screen, button.statement);
                    }))
                    return;
                if (screen.report().work) screen.work().expire();
                screen.search();
                if (!button.done.isEmpty()) ShowMsg(button.done);
            }};
}
