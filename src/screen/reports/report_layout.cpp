// How the window of a report is put together.
#include "screen/reports/report.h"

#include "platform/ui/own_key.h"
#include "screen/reports/row_editor.h"

#include <QGroupBox>
#include <QLabel>
#include <QPushButton>
#include <QSplitter>
#include <QTabWidget>
#include <QVBoxLayout>

static QSplitter* makeSplitter(Qt::Orientation orientation)
{
    auto* splitter = new QSplitter(orientation);
    splitter->setChildrenCollapsible(false);
    return splitter;
}

static void addBand(QSplitter& bands, QWidget* band)
{
    bands.addWidget(band);
    bands.setStretchFactor(bands.count() - 1, bands.count() == 1 ? 3 : 2);
}

static void divide(QSplitter& splitter, const QList<int>& shares)
{
    if (shares.size() != splitter.count() || shares.contains(0)) return;
    QList<int> sizes;
    for (const int share : shares) {
        splitter.setStretchFactor(int(sizes.size()), 0);
        sizes += 1000 * share;
    }
    splitter.setSizes(sizes);
}

void ReportScreen::build()
{
    lists_ = QList<Shown>(report_->lists.size());
    tabs_ = nullptr;
    auto* rows = new QVBoxLayout(this);
    rows->setContentsMargins(0, 0, 0, 0);
    rows->setSpacing(0);
    headline_ = new QLabel;
    headline_->setObjectName("LabelTitle");
    headline_->hide();
    top_ = new FilterBar(report_->filters, this);
    rows->addWidget(top_);
    // A remark comes and goes with each search: above the filters it would move their button.
    const bool isRemark = std::ranges::any_of(report_->lists, [](const List& list) { return list.remark; });
    headline_->setContentsMargins(8, isRemark ? 0 : 6, 8, isRemark ? 6 : 0);
    rows->insertWidget(isRemark ? 1 : 0, headline_);
    if (report_->searchButton)
        addButton(*top_, {report_->searchButton, report_->search, &ReportScreen::search})->setDefault(true);
    for (const Action& action : report_->actions)
        addButton(*top_, action);
    connect(top_, &FilterBar::submitted, this, &ReportScreen::search);
    connect(top_, &FilterBar::changed, this, [this](const Filter* filter) {
        if (report_->searchedBy.contains("*") || report_->searchedBy.contains(filter->name()))
            search();
        else if (report_->searchedBy.isEmpty() && filter->emptiesList && leaveEditors(*this))
            for (int i = 0; i < lists_.size(); ++i)
                if (leaderOf(i) < 0) clear(i);
        updateActions();
    });

    QSplitter* bands = makeSplitter(Qt::Vertical);
    rows->addWidget(bands, 1);
    QSplitter* band = nullptr;
    QList<int> shares; // of its lists
    QStringList tabs;
    for (int i = 0; i < lists_.size(); ++i) {
        const List& list = report_->lists[i];
        if (!list.tab.isEmpty() && !tabs_) {
            tabs_ = new QTabWidget;
            tabs_->setObjectName(report_->tabsName);
            addBand(*bands, tabs_);
        }
        if (!list.tab.isEmpty() && !tabs.contains(list.tab)) {
            tabs += list.tab;
            tabs_->addTab(makeSplitter(Qt::Vertical), list.tab);
        }
        const int tab = lists_[i].tab = int(tabs.indexOf(list.tab));
        if (!band || list.band != report_->lists[i - 1].band || tab != lists_[i - 1].tab) {
            band = makeSplitter(Qt::Horizontal);
            shares.clear();
            addBand(tab < 0 ? *bands : *static_cast<QSplitter*>(tabs_->widget(tab)), band);
        }
        band->addWidget(buildList(i));
        divide(*band, shares += list.share);
        if (!list.editor) continue;
        QWidget* editor = lists_[i].editor = new RowEditorPanel(*list.editor, *this, i);
        list.editor->isBelow ? lists_[i].box->layout()->addWidget(editor) : band->addWidget(editor);
    }
    divide(*bands, report_->heights);
    for (int i = 0; i < lists_.size(); ++i) {
        connectList(i);
        showCaptions(i);
    }
    if (tabs_)
        connect(tabs_, &QTabWidget::currentChanged, this, [this] {
            for (int i = 0; i < lists_.size(); ++i)
                if (lists_[i].isDue) loadInFront(i);
            updateActions();
        });
    updateActions();
}

QWidget* ReportScreen::buildList(int index)
{
    const List& list = report_->lists[index];
    Shown& shown = lists_[index];
    // Beside a list with a title it has a frame too, so that their rows are level.
    const bool isPlain = std::ranges::none_of(report_->lists, [&](const List& other) {
        return other.tab == list.tab && other.band == list.band && !(other.title + other.caption).isEmpty();
    });
    shown.box = isPlain ? new QWidget : new QGroupBox;
    auto* inside = new QVBoxLayout(shown.box);
    inside->setSpacing(0);
    const int margin = isPlain ? 0 : 2;
    inside->setContentsMargins(margin, margin, margin, margin);
    shown.bar = top_;
    if (!list.filters.isEmpty() || !list.actions.isEmpty()) {
        shown.bar = new FilterBar(list.filters, shown.box, top_);
        inside->addWidget(shown.bar);
        for (const Action& action : list.actions)
            addButton(*shown.bar, action);
    }
    buildGrid(index);
    if (list.charts.isEmpty() && !list.pane) {
        inside->addWidget(shown.grid, 1);
        return shown.box;
    }

    QSplitter* parts = makeSplitter(list.stacked ? Qt::Vertical : Qt::Horizontal);
    inside->addWidget(parts, 1);
    parts->addWidget(shown.grid);
    if (!list.charts.isEmpty()) {
        QSplitter* charts = makeSplitter(list.stacked ? Qt::Horizontal : Qt::Vertical);
        for (const Chart& chart : list.charts)
            charts->addWidget(new ChartView(chart, *shown.grid));
        charts->setSizes(QList<int>(charts->count(), 1000));
        parts->addWidget(charts);
    }
    QList<int> shares(parts->count(), 100 - list.paneShare);
    if (list.pane) {
        parts->addWidget(list.pane(*shown.grid));
        shares += list.paneShare;
    }
    if (list.paneShare < 100) {
        divide(*parts, shares);
    } else {
        parts->setStretchFactor(parts->count() - 1, 1);
        parts->setSizes({shown.grid->sizeHint().width(), 1000});
    }
    return shown.box;
}

void ReportScreen::buildGrid(int index)
{
    const List& list = report_->lists[index];
    auto* grid = lists_[index].grid = new LiveGrid;
    const bool hasSubtotals = !list.totals.subtotal.isEmpty() || !list.breaks.isEmpty();
    grid->setObjectName(list.name);
    grid->setColumns(list.columnsFor ? list.columnsFor(*this) : list.columns);
    if (!list.edits.isEmpty())
        grid->setEdits(list.edits, [this, index](const QByteArray& name) { return value(name, index); });
    grid->setBreaks(list.breaks);
    grid->setTotals(list.totals);
    grid->setKey(list.key);
    if (list.across) grid->setAcross(*list.across);
    if (list.pages) grid->setPages(*list.pages);
    grid->setSortedWithin(list.sortedWithin);
    grid->setFrozen(list.frozen);
    grid->setSortable(!hasSubtotals && !list.fixedOrder);
    grid->model().setRowStyle(list.rowStyle);
    if (hasSubtotals) grid->setFooterLabel("합 계"); // like the subtotals' "소 계"
    if (!list.totalLabel.isEmpty()) grid->setFooterLabel(list.totalLabel);
    if (list.order) grid->showOrder(list.order->field, list.order->direction);

    // The database sorts, unless its rows aren't simply the lines.
    if (list.across || list.pages || !list.totals.total.isEmpty()) return;
    const auto setOrder = [this, index](const QByteArray& field, Qt::SortOrder order) {
        lists_[index].order =
            db::Name(QString::fromUtf8(field.toLower()),
                     order == Qt::AscendingOrder ? db::Order::Ascending : db::Order::Descending);
    };
    if (list.order) setOrder(list.order->field, list.order->direction);
    grid->onSort = [this, index, setOrder](const QByteArray& field, Qt::SortOrder order) {
        setOrder(field, order);
        refresh(index);
    };
}

void ReportScreen::connectList(int i)
{
    const List& list = report_->lists[i];
    const Shown& shown = lists_[i];
    if (shown.bar != top_) {
        connect(shown.bar, &FilterBar::submitted, this,
                [this, i, &list] { list.onEnter ? list.onEnter(*this) : searchList("", i).run(*this); });
        connect(shown.bar, &FilterBar::changed, this, [this, i](const Filter* filter) {
            if (report_->searchedBy.contains(filter->name()))
                follow(i);
            else if (filter->emptiesList)
                clear(i);
        });
    }
    if (list.onDoubleClick)
        connect(shown.grid, &grid::Grid::doubleClicked, this,
                [this, &list](const db::Row& row, const QByteArray& field) {
                    list.onDoubleClick(*this, row, field);
                });
    connect(shown.grid, &grid::Grid::activated, this,
            [this, i, &list](const db::Row& row, const QByteArray& field) {
                if (list.onRow) list.onRow(*this, row, field);
                if (list.edit) edit(i, row);
                for (const int follower : followersOf(i)) {
                    const List::Filled filled = report_->lists[follower].filled;
                    if (filled == List::ByDoubleClick ||
                        (filled == List::ByClick && !lists_[follower].sent)) // Enter
                        follow(follower);
                }
            });
    connect(shown.grid, &grid::Grid::filled, this, &ReportScreen::updateActions);
    if (list.remark)
        connect(shown.grid, &grid::Grid::filled, this, [this, &list, grid = shown.grid] {
            const db::Rows& rows = grid->model().rows();
            const int column = rows.column(list.remark);
            setHeadline(rows.isEmpty() || column < 0 ? QString() : rows.text(0, column));
        });
    connect(shown.grid, &grid::Grid::currentRowChanged, this, &ReportScreen::updateActions);
    connect(&shown.grid->model(), &QAbstractItemModel::dataChanged, this, &ReportScreen::updateActions);

    // The row that led here may sum these, or have a state that forbids changes.
    const auto refreshOrigin = [this, i] {
        if (!lists_[i].origin) return;
        LiveGrid& leader = *lists_[leaderOf(i)].grid;
        const auto key = leader.keyOf(*lists_[i].origin);
        const int line = leader.key().isEmpty() ? -1 : leader.model().find(key);
        if (line < 0) return;
        leader.refreshLine(line);
        if (leader.model().find(key) < 0) // the filters no longer list it; the cell closes first
            QMetaObject::invokeMethod(
                &leader, [this, i] { updateFollowers(leaderOf(i)); }, Qt::QueuedConnection);
    };
    connect(shown.grid, &LiveGrid::written, this, refreshOrigin);
    connect(shown.grid, &LiveGrid::failed, this, refreshOrigin);

    if (leaderOf(i) < 0) return;
    grid::Grid* leader = lists_[leaderOf(i)].grid;
    if (list.emptiedBySubtotal)
        connect(&leader->table(), &QTableView::doubleClicked, this,
                [this, i, leader](const QModelIndex& cell) {
                    if (!leader->model().isData(cell.row())) clear(i);
                });
    if (list.filled == List::ByDoubleClick) return;
    connect(leader, &grid::Grid::currentRowChanged, this,
            [this, i, &list] { list.filled == List::ByRow ? follow(i) : clear(i); });
    if (list.filled == List::ByClick) connect(leader, &grid::Grid::clicked, this, [this, i] { follow(i); });
}

QPushButton* ReportScreen::addButton(FilterBar& bar, const Action& action)
{
    auto* button = new QPushButton(action.caption);
    button->setObjectName(action.name);
    button->setAutoDefault(false);
    if (!report_->buttonsTakeFocus) button->setFocusPolicy(Qt::NoFocus);
    bar.add(button);
    connect(button, &QPushButton::clicked, this, [this, run = action.run] {
        if (finishTyping(*this)) run(*this);
    });
    if (!action.key.isEmpty()) ui::giveKey(button, action.key);
    if (action.shown || action.enabled) buttons_.emplaceBack(button, action);
    return button;
}

void ReportScreen::updateActions()
{
    for (const auto& [button, action] : std::as_const(buttons_)) {
        if (action.shown) button->setVisible(action.shown(*this));
        if (action.enabled) button->setEnabled(action.enabled(*this));
    }
}

void ReportScreen::showColumns(int index)
{
    const List& list = report_->lists[index];
    if (list.columnsFor) grid(index).changeColumns(list.columnsFor(*this));
}

void ReportScreen::showCaptions(int index)
{
    const List& list = report_->lists[index];
    const Shown& shown = lists_[index];
    const auto named = [&](const QString& pattern) {
        return grid::expand(pattern, [&](const QByteArray& name) {
            const QString word = '%' + name + '%', text = expand(word, index);
            return text == word && !shown.sent ? QString() : text;
        });
    };
    if (auto* group = qobject_cast<QGroupBox*>(shown.box))
        group->setTitle(shown.sent && !list.caption.isEmpty() ? named(list.caption).replace('&', "&&")
                                                              : list.title);
    shown.grid->nameColumns(named);
}

void ReportScreen::addTo(int list, Qt::Edge edge, QWidget* widget)
{
    QWidget* box = lists_[list].box;
    if (edge == Qt::TopEdge || edge == Qt::BottomEdge)
        return static_cast<QBoxLayout*>(box->layout())->insertWidget(edge == Qt::TopEdge ? 0 : -1, widget);
    auto* band = static_cast<QSplitter*>(box->parentWidget());
    band->insertWidget(band->indexOf(box) + (edge == Qt::RightEdge ? 1 : 0), widget);
}

void ReportScreen::addBelow(QWidget* widget)
{
    layout()->addWidget(widget);
}

void ReportScreen::setHeadline(const QString& text)
{
    headline_->setText(text);
    headline_->setVisible(!text.isEmpty());
}
