#include "screen/reports/pane.h"

#include "platform/ui/look.h"

#include <QGroupBox>
#include <QTextBrowser>
#include <QVBoxLayout>

namespace pane {

QString lines(const QString& text)
{
    return "<span style='white-space: pre-wrap'>" +
           text.toHtmlEscaped().replace("\r\n", "\n").replace('\r', '\n').replace('\n', "<br>") + "</span>";
}

void follow(grid::Grid& grid, QWidget* pane, const std::function<void(const std::optional<db::Row>&)>& show)
{
    const auto showCurrent = [&grid, show] { show(grid.currentRow()); };
    QObject::connect(&grid, &grid::Grid::filled, pane, showCurrent);
    QObject::connect(&grid, &grid::Grid::currentRowChanged, pane, showCurrent);
    QObject::connect(&grid.model(), &QAbstractItemModel::dataChanged, pane, showCurrent);
}

MakePane above(const MakePane& main, const MakePane& foot)
{
    return [=](grid::Grid& grid) {
        auto* both = new QWidget;
        auto* rows = new QVBoxLayout(both);
        rows->setContentsMargins(0, 0, 0, 4);
        rows->addWidget(main(grid), 1);
        rows->addWidget(foot(grid));
        return both;
    };
}

MakePane page(const char* name, const QString& title, std::function<QString(const db::Row&)> html)
{
    return [=](grid::Grid& grid) -> QWidget* {
        auto* view = new QTextBrowser;
        view->setObjectName(name);
        view->setOpenLinks(false);
        follow(grid, view, [=](const auto& row) { view->setHtml(row ? html(*row) : QString()); });
        if (title.isEmpty()) return view;
        auto* group = new QGroupBox(title);
        auto* inside = new QVBoxLayout(group);
        inside->setContentsMargins(2, 2, 2, 2);
        inside->addWidget(view);
        return group;
    };
}

MakePane text(const char* name, const QString& title, const char* field)
{
    return page(name, title, [field](const db::Row& row) { return lines(row.text(field)); });
}

MakePane fields(const char* name, const QString& title, const grid::Columns& fields)
{
    return page(name, title, [fields](const db::Row& row) {
        QString html = "<table cellpadding=3>";
        for (const grid::Column& column : fields) {
            const QString stored = row.text(column.field);
            const auto code = std::ranges::find(column.codes, stored, &grid::Code::code);
            const QString shown = column.codes.isEmpty()       ? column.format.text(stored)
                                  : code == column.codes.end() ? column.otherCode
                                                               : code->name;
            html += QString("<tr><td style='color: %1; white-space: nowrap'>%2</td><td>%3</td></tr>")
                        .arg(ui::colour::muted.name(), column.caption.toHtmlEscaped(), lines(shown));
        }
        return html + "</table>";
    });
}

} // namespace pane
