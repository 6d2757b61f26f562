#include "screen/report.h"

#include "common/dm.h"
#include "platform/ui/message.h"
#include "screen/values.h"

#include <QGroupBox>
#include <QPushButton>
#include <QSplitter>
#include <QVBoxLayout>

ReportScreen::ReportScreen(const Report& report) : report_(report)
{
    setWindowTitle(report.title);
    setTools(report.tools);
    build();
}

void ReportScreen::build()
{
    auto* rows = new QVBoxLayout(this);
    rows->setContentsMargins(0, 0, 0, 0);
    rows->setSpacing(0);
    filters_ = new FilterBar(report_.filters, this);
    rows->addWidget(filters_);
    const auto addButton = [this](const char* name, const QString& caption, std::function<void()> run) {
        auto* button = new QPushButton(caption);
        button->setObjectName(name);
        filters_->add(button);
        connect(button, &QPushButton::clicked, this, run);
        return button;
    };
    addButton("BtnOpen", "조회", [this] { search(); })->setDefault(true);
    for (const Action& action : report_.actions)
        addButton(action.name, action.caption, [this, &action] { action.run(*this); });
    connect(filters_, &FilterBar::submitted, this, &ReportScreen::search);
    connect(filters_, &FilterBar::changed, this, [this] { clearFrom(0); });

    auto* bands = new QSplitter(Qt::Vertical);
    bands->setChildrenCollapsible(false);
    rows->addWidget(bands, 1);
    QSplitter* band = nullptr;
    for (int i = 0; i < report_.lists.size(); ++i) {
        const List& list = report_.lists[i];
        if (!band || list.band != report_.lists[i - 1].band) {
            band = new QSplitter;
            band->setChildrenCollapsible(false);
            bands->addWidget(band);
        }
        auto* grid = new grid::Grid;
        grid->setObjectName(list.name);
        grid->setColumns(list.columns);
        grid->setBreaks(list.breaks);
        grid->setKey(list.key);
        grid->setSortedWithin(list.sortedWithin);
        grid->setFrozen(list.frozen);
        if (!list.breaks.isEmpty()) grid->setSortable(false);
        grid->onSort = [this, i](const QByteArray& field, Qt::SortOrder order) { sort(i, field, order); };
        grids_ += grid;
        if (list.title.isEmpty()) {
            band->addWidget(grid);
        } else {
            auto* group = new QGroupBox(list.title);
            auto* inside = new QVBoxLayout(group);
            inside->setContentsMargins(2, 2, 2, 2);
            inside->addWidget(grid);
            band->addWidget(group);
        }
        connect(grid, &grid::Grid::activated, this,
                [this, i, &list](const db::Row& row, const QByteArray& field) {
                    if (list.onRow) list.onRow(*this, row, field);
                    if (i + 1 < report_.lists.size() && report_.lists[i + 1].filled == List::ByDoubleClick)
                        follow(i + 1);
                });
        if (list.filled == List::ByRow)
            connect(grids_[i - 1], &grid::Grid::currentRowChanged, this, [this, i] { follow(i); });
    }
    origins_.resize(grids_.size());
    sent_.resize(grids_.size());
}

void ReportScreen::command(Tool tool)
{
    if (tool == Tool::Refresh) search();
    if (tool == Tool::Excel) exportList();
}

db::Params ReportScreen::parameters(const QByteArray& statement, int list) const
{
    const auto fromRows = [&](const QByteArray& name) -> std::optional<db::Value> {
        for (int i = list; i >= 0; --i)
            if (origins_[i] && origins_[i]->has(name)) return origins_[i]->text(name);
        return {};
    };
    return collectValues(statement,
                         {fromRows, [this](const QByteArray& name) { return filters_->value(name); }});
}

void ReportScreen::clearFrom(int list)
{
    for (int i = list; i < grids_.size(); ++i) {
        grids_[i]->clear();
        origins_[i].reset();
    }
}

void ReportScreen::search()
{
    clearFrom(1);
    if (!filters_->check() || (report_.check && !report_.check(*this)) || !IsServerConnected()) {
        clearFrom(0);
        return;
    }
    fill(0);
    emit searched();
}

void ReportScreen::fill(int list)
{
    try {
        sent_[list] = parameters(report_.lists[list].statement, list);
        grids_[list]->setRows(tenant().query(report_.lists[list].statement, sent_[list]));
    } catch (const db::Error& error) {
        qWarning("%s: %s", report_.name, error.what());
        grids_[list]->clear();
        ShowMsg("데이터 조회에 실패하였습니다.");
        return;
    }
    if (list + 1 < grids_.size() && report_.lists[list + 1].filled == List::ByRow) follow(list + 1);
}

void ReportScreen::follow(int list)
{
    clearFrom(list);
    origins_[list] = grids_[list - 1]->currentRow();
    if (origins_[list] && IsServerConnected()) fill(list);
}

// The database sorts: the same statement with the same values, ordered anew.
void ReportScreen::sort(int list, const QByteArray& field, Qt::SortOrder order)
{
    if (grids_[list]->lineCount() == 0 || !IsServerConnected()) return;
    const QByteArray first = report_.lists[list].sortedWithin;
    QByteArray statement =
        QByteArray("select * from (") + report_.lists[list].statement + ") as list order by ";
    db::Params params = list == 0 ? parameters(report_.lists[list].statement) : sent_[list];
    if (!first.isEmpty()) {
        statement += ":sort_first, ";
        params += {"sort_first", db::Name(QString::fromUtf8(first.toLower()))};
    }
    statement += ":sort_column";
    params +=
        {"sort_column", db::Name(QString::fromUtf8(field.toLower()),
                                 order == Qt::AscendingOrder ? db::Order::Ascending : db::Order::Descending)};
    try {
        grids_[list]->setRows(tenant().query(statement, params));
    } catch (const db::Error& error) {
        qWarning("%s: %s", report_.name, error.what());
        ShowMsg("데이터 조회에 실패하였습니다.");
    }
}

void ReportScreen::exportList(int) {}

void showReport(const Report& report)
{
    openScreen(report.name, [&] { return new ReportScreen(report); });
}
