#include "screen/report.h"

#include "common/dm.h"
#include "common/login.h"
#include "platform/ui/message.h"
#include "screen/excel.h"
#include "screen/row_editor.h"
#include "screen/values.h"

#include <QGroupBox>
#include <QLabel>
#include <QPushButton>
#include <QShortcut>
#include <QSplitter>
#include <QVBoxLayout>

ReportScreen::ReportScreen(const Report& report, const std::optional<db::Row>& origin) : origin_(origin)
{
    become(report);
}

void ReportScreen::become(const Report& report)
{
    delete layout();
    qDeleteAll(findChildren<QWidget*>(QString(), Qt::FindDirectChildrenOnly));
    report_ = &report;
    setWindowTitle(report.title);
    setTools(report.tools);
    build();
    if (report.fillsAtOnce) search();
}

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
        else if (report_->searchedBy.isEmpty())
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
            connect(bars_[i], &FilterBar::changed, this, [this, i] { clearFrom(i); });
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

void ReportScreen::command(Tool tool)
{
    if (const auto own = report_->commands.value(tool)) return own(*this);
    if (tool == Tool::Refresh) search();
    if (tool == Tool::Excel)
        for (int i = 0; i < grids_.size(); ++i)
            if (!report_->lists[i].excel.isEmpty()) return exportList(i);
    if (report_->lists.first().edit && sent_.first()) {
        if (tool == Tool::New) edit(0, {});
        if (const auto row = grids_.first()->currentRow(); row && tool == Tool::Save) edit(0, row);
    }
}

void ReportScreen::edit(int list, const std::optional<db::Row>& row)
{
    const QString saved = report_->lists[list].edit(*this, row);
    if (saved.isEmpty()) return;
    refresh(list);
    grids_[list]->goTo({{report_->lists[list].key.first(), saved}});
}

std::optional<db::Value> ReportScreen::value(const QByteArray& name, int list) const
{
    for (int i = list; i >= 0; --i)
        if (origins_[i] && origins_[i]->has(name)) return origins_[i]->text(name);
    if (origin_ && origin_->has(name)) return origin_->text(name);
    if (auto value = bars_[list]->value(name)) return value;
    for (const db::Param& param : report_->given)
        if (param.name == name) return param.value;
    return {};
}

QString ReportScreen::valueOf(const QByteArray& name) const
{
    const db::Value found = value(name, 0).value_or(db::Value());
    return found.isNull() ? QString() : QString::fromUtf8(found.text());
}

db::Params ReportScreen::parameters(const QByteArray& statement, int list) const
{
    return collectValues(statement, {[&](const QByteArray& name) { return value(name, list); }});
}

void ReportScreen::clearFrom(int list)
{
    for (int i = list; i < grids_.size(); ++i) {
        grids_[i]->clear();
        origins_[i].reset();
        sent_[i].reset();
    }
}

void ReportScreen::search()
{
    clearFrom(1);
    if (!bars_[0]->check() || (report_->check && !report_->check(*this)) || !IsServerConnected()) {
        clearFrom(0);
        return;
    }
    fill(0);
    emit searched();
}

void ReportScreen::fill(int list)
{
    try {
        sent_[list] = parameters(report_->lists[list].statement, list);
        refresh(list);
    } catch (const db::Error& error) {
        fail(list, error);
    }
    if (hasOwnBar(list)) bars_[list]->searched();
}

void ReportScreen::refresh(int list)
{
    if (!sent_[list] || !IsServerConnected()) return;
    const List& shown = report_->lists[list];
    QByteArray statement = shown.statement;
    if (shown.editor) statement.replace(":fields", fieldsOf(*shown.editor));
    db::Params params = *sent_[list];
    if (orders_[list]) {
        QList<db::Name> order{*orders_[list]};
        if (!shown.sortedWithin.isEmpty()) order.prepend(QString::fromUtf8(shown.sortedWithin.toLower()));
        statement = inOrder(statement, order, params);
    }
    if (!grids_[list]->load(statement, params)) clearFrom(list);
    if (list + 1 < grids_.size() && report_->lists[list + 1].filled == List::ByRow) follow(list + 1);
}

void ReportScreen::fail(int list, const db::Error& error)
{
    qWarning("%s: %s", report_->name, error.what());
    clearFrom(list);
    ShowMsg("데이터 조회에 실패하였습니다.");
}

void ReportScreen::follow(int list)
{
    clearFrom(list);
    origins_[list] = grids_[list - 1]->currentRow();
    if (origins_[list] && (!hasOwnBar(list) || bars_[list]->check()) && IsServerConnected()) fill(list);
}

QList<db::Row> ReportScreen::rowsMeant(Rows rows, int list) const
{
    const grid::Grid& grid = *grids_[list];
    QList<db::Row> meant;
    if (rows == Ticked) meant = grid.model().tickedRows();
    if (rows == All)
        for (const db::Row& row : grid.model().rows())
            meant += row;
    else if (meant.isEmpty() && grid.currentRow())
        meant += *grid.currentRow();
    return meant;
}

bool ReportScreen::write(const char* statement, Rows rows, int list)
{
    const QList<db::Row> meant = rowsMeant(rows, list);
    if (meant.isEmpty()) return false;

    QStringList keys;
    for (const db::Row& row : meant)
        keys += row.text(report_->lists[list].key.first());
    const auto ofRows = [&](const QByteArray& name) -> std::optional<db::Value> {
        if (name == "keys") return keys;
        if (meant.size() == 1 && meant.first().has(name)) return meant.first().text(name);
        return value(name, list);
    };
    try {
        db::Transaction transaction(tenant());
        tenant().exec(statement, collectValues(statement, {ofRows}));
        transaction.commit();
    } catch (const db::Error& error) {
        qWarning("%s: %s", report_->name, error.what());
        return false;
    }
    refresh(list);
    return true;
}

void ReportScreen::exportList(int list)
{
    const List& exported = report_->lists[list];
    if (exported.excel.isEmpty()) return;
    if (grids_[list]->lineCount() == 0 && !exported.excelWhenEmpty) {
        ShowMsg("엑셀전환 할 자료가 없습니다.");
        return;
    }
    if (exported.excelToReport)
        ExportGridToExcel(bars_[list]->expand(exported.excel), exported.sheet, *grids_[list]);
    else
        ExportToExcelFolder(
            bars_[0]->expand(exported.excel),
            {{bars_[0]->expand(exported.sheet), grids_[list], bars_[0]->expand(exported.heading)}});
}

void ReportScreen::setHeadline(const QString& text)
{
    headline_->setText(text);
    headline_->setVisible(!text.isEmpty());
}

ReportScreen* ReportScreen::openDetail(const Report& report, const db::Row& row, const QByteArray& key)
{
    const QString name = report.name + QString("_") + row.text(key);
    if (findChild<ReportScreen*>(name)) {
        ShowMsg("이미 존재합니다");
        return nullptr;
    }
    auto* detail = new ReportScreen(report, row);
    detail->setParent(this,
                      Qt::Window); // not a tool: the main window's shortcuts would mean the screen below
    detail->setObjectName(name);
    detail->setAttribute(Qt::WA_DeleteOnClose);
    detail->resize(1008, 600);
    detail->move(window()->geometry().center() - detail->rect().center());
    detail->grid().setFocus();
    new QShortcut(Qt::Key_Escape, detail, detail, &QWidget::close);
    new QShortcut(Qt::Key_F5, detail, detail, &ReportScreen::search);
    new QShortcut(Qt::CTRL | Qt::Key_E, detail, detail, [detail] { detail->exportList(); });
    return detail;
}

QList<grid::Code> codesOf(const Choices& choices)
{
    QList<grid::Code> codes;
    for (const Choice& choice : choices)
        codes += {choice.code, choice.text};
    return codes;
}

Action resetFilters()
{
    return {"btnReset", "초기화", [](ReportScreen& screen) { screen.filters().reset(); }};
}

static bool refuses(const Report& report)
{
    const bool refused = report.refusesStores && IsStoreLogin();
    if (refused) ShowMsg("권한이 없습니다.");
    return refused;
}

ReportScreen* showReport(const Report& report)
{
    if (refuses(report)) return nullptr;
    auto* screen =
        static_cast<ReportScreen*>(openScreen(report.name, [&] { return new ReportScreen(report); }));
    if (screen && &screen->report() != &report) screen->become(report);
    return screen;
}

ReportScreen* showReport(Report&& report)
{
    if (refuses(report)) return nullptr;
    const auto own = std::make_shared<const Report>(std::move(report));
    return static_cast<ReportScreen*>(openScreen(own->name, [&] {
        auto* screen = new ReportScreen(*own);
        QObject::connect(screen, &QObject::destroyed, [own] {});
        return screen;
    }));
}
