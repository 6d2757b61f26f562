// How the window of a report is put together.
#include "screen/report.h"

#include "screen/row_editor.h"

#include <QGroupBox>
#include <QLabel>
#include <QPushButton>
#include <QSplitter>
#include <QVBoxLayout>

void ReportScreen::build()
{
    const auto addButton = [this](FilterBar* bar, const Action& action) {
        auto* button = new QPushButton(action.caption);
        button->setObjectName(action.name);
        bar->add(button);
        connect(button, &QPushButton::clicked, this, [this, run = action.run] { run(*this); });
        return button;
    };
    const auto count = report_->lists.size();
    bars_ = {};
    grids_ = {};
    origins_ = QList<std::optional<db::Row>>(count);
    sent_ = QList<std::optional<db::Params>>(count);
    orders_ = QList<std::optional<db::Name>>(count);

    auto* rows = new QVBoxLayout(this);
    rows->setContentsMargins(0, 0, 0, 0);
    rows->setSpacing(0);
    headline_ = new QLabel;
    headline_->setObjectName("LabelTitle");
    headline_->setContentsMargins(8, 6, 8, 0);
    headline_->hide();
    rows->addWidget(headline_);
    auto* top = new FilterBar(report_->filters, this);
    rows->addWidget(top);
    if (report_->searchButton)
        addButton(top,
                  {report_->searchButton, report_->search, [](ReportScreen& screen) { screen.search(); }})
            ->setDefault(true);
    for (const Action& action : report_->actions)
        addButton(top, action);
    connect(top, &FilterBar::submitted, this, &ReportScreen::search);
    connect(top, &FilterBar::changed, this, [this](const Filter* filter) {
        if (report_->searchedBy.contains("*") || report_->searchedBy.contains(filter->name()))
            search();
        else if (report_->searchedBy.isEmpty() && filter->emptiesList)
            clearFrom(0);
    });

    auto* bands = new QSplitter(Qt::Vertical);
    bands->setChildrenCollapsible(false);
    rows->addWidget(bands, 1);
    QSplitter* band = nullptr;
    for (int i = 0; i < count; ++i) {
        const List& list = report_->lists[i];
        if (!band || list.band != report_->lists[i - 1].band) {
            band = new QSplitter;
            band->setChildrenCollapsible(false);
            bands->addWidget(band);
            bands->setStretchFactor(bands->count() - 1, i == 0 ? 3 : 2);
        }
        auto* group = list.title.isEmpty() ? new QWidget : new QGroupBox(list.title);
        band->addWidget(group);
        auto* inside = new QVBoxLayout(group);
        inside->setSpacing(0);
        const int margin = list.title.isEmpty() ? 0 : 2;
        inside->setContentsMargins(margin, margin, margin, margin);
        bars_ += top;
        if (!list.filters.isEmpty() || !list.actions.isEmpty()) {
            bars_[i] = new FilterBar(list.filters, group, top);
            inside->addWidget(bars_[i]);
            for (const Action& action : list.actions)
                addButton(bars_[i], action);
            connect(bars_[i], &FilterBar::submitted, this, [this, i] { follow(i); });
            connect(bars_[i], &FilterBar::changed, this, [this, i](const Filter* filter) {
                if (filter->emptiesList) clearFrom(i);
            });
        }
        auto* grid = new LiveGrid;
        auto* beside = new QHBoxLayout;
        inside->addLayout(beside, 1);
        beside->addWidget(grid, 1);
        grid->setObjectName(list.name);
        grid->setColumns(list.columns);
        if (!list.edits.isEmpty()) grid->setEdits(list.edits);
        grid->setBreaks(list.breaks);
        grid->setKey(list.key);
        grid->setSortedWithin(list.sortedWithin);
        grid->setFrozen(list.frozen);
        grid->setSortable(list.breaks.isEmpty() && !list.fixedOrder);
        grid->model().setRowStyle(list.rowStyle);
        if (list.chart) beside->addWidget(new ChartView(*list.chart, *grid), 1);
        if (!list.breaks.isEmpty()) grid->setFooterLabel("합 계"); // like the subtotals' "소 계"
        // The database sorts.
        const auto setOrder = [this, i](const QByteArray& field, Qt::SortOrder order) {
            orders_[i] = db::Name(QString::fromUtf8(field.toLower()),
                                  order == Qt::AscendingOrder ? db::Order::Ascending : db::Order::Descending);
        };
        if (list.order) {
            setOrder(list.order->field, list.order->direction);
            grid->showOrder(list.order->field, list.order->direction);
        }
        grid->onSort = [this, i, setOrder](const QByteArray& field, Qt::SortOrder order) {
            setOrder(field, order);
            refresh(i);
        };
        grids_ += grid;
        if (list.editor) band->addWidget(new RowEditorPanel(*list.editor, *this, i));
        connect(grid, &grid::Grid::activated, this,
                [this, i, &list](const db::Row& row, const QByteArray& field) {
                    if (list.onRow) list.onRow(*this, row, field);
                    if (list.edit) edit(i, row);
                    if (i + 1 == report_->lists.size()) return;
                    const auto next = report_->lists[i + 1].filled;
                    if (next == List::ByDoubleClick || (next == List::ByClick && !sent_[i + 1])) // Enter
                        follow(i + 1);
                });
        if (list.filled == List::ByRow)
            connect(grids_[i - 1], &grid::Grid::currentRowChanged, this, [this, i] { follow(i); });
        if (list.filled == List::ByClick) {
            connect(grids_[i - 1], &grid::Grid::currentRowChanged, this, [this, i] { clearFrom(i); });
            connect(grids_[i - 1], &grid::Grid::clicked, this, [this, i] { follow(i); });
        }
    }
}

void ReportScreen::setHeadline(const QString& text)
{
    headline_->setText(text);
    headline_->setVisible(!text.isEmpty());
}
