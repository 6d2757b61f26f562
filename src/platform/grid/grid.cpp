#include "platform/grid/grid.h"

#include "platform/grid/cell_delegate.h"
#include "platform/grid/footer.h"
#include "platform/grid/header.h"
#include "platform/ui/busy.h"
#include "platform/ui/clicks.h"
#include "platform/ui/look.h"
#include "platform/ui/message.h"

#include <QAbstractButton>
#include <QApplication>
#include <QClipboard>
#include <QInputMethodEvent>
#include <QKeyEvent>
#include <QLineEdit>
#include <QPushButton>
#include <QScopedValueRollback>
#include <QScrollBar>
#include <QTabBar>
#include <QTimer>
#include <QVBoxLayout>

namespace grid {

namespace {

constexpr auto thisRowAlone = QItemSelectionModel::ClearAndSelect | QItemSelectionModel::Rows;

bool isEnter(const QEvent& event)
{
    if (event.type() != QEvent::KeyPress) return false;
    const int key = static_cast<const QKeyEvent&>(event).key();
    return key == Qt::Key_Return || key == Qt::Key_Enter;
}

CellDelegate& delegateOf(const QLineEdit& editor)
{
    const auto* table = static_cast<QTableView*>(editor.parentWidget()->parentWidget());
    return static_cast<CellDelegate&>(*table->itemDelegate());
}

void dress(QTableView& table)
{
    table.setSelectionBehavior(QAbstractItemView::SelectRows);
    table.setSelectionMode(QAbstractItemView::ExtendedSelection);
    table.setHorizontalScrollMode(QAbstractItemView::ScrollPerPixel);
    table.setWordWrap(false);
    table.setAlternatingRowColors(true);
    table.setFrameShape(QFrame::NoFrame);
    table.setCornerButtonEnabled(false);
    table.setTabKeyNavigation(false); // Tab leaves the grid
    table.verticalHeader()->hide();
    table.verticalHeader()->setDefaultSectionSize(table.fontMetrics().height() + 7);
    table.verticalHeader()->setMinimumSectionSize(12);
    table.setStyleSheet(QString("QTableView { gridline-color: %1; }").arg(ui::colour::line.name()));
}

// Numbers are never cut; words get more room within reason.
void makeRoom(QTableView& table, int column, const QString& text)
{
    QFont bold = table.font();
    bold.setBold(true);
    const Format& format = static_cast<const Model*>(table.model())->columns()[column].format;
    const int most = format.type == Format::Number ? 400 : 260;
    const int wanted = std::min(QFontMetrics(bold).horizontalAdvance(text) + 12, most);
    if (wanted > table.columnWidth(column)) table.setColumnWidth(column, wanted);
}

} // namespace

QItemSelectionModel::SelectionFlags Table::selectionCommand(const QModelIndex& cell,
                                                            const QEvent* event) const
{
    const auto command = QTableView::selectionCommand(cell, event);
    const auto type = event ? event->type() : QEvent::None;
    const bool isKey = type == QEvent::KeyPress;
    const bool isOtherRow =
        type == QEvent::MouseButtonPress && cell.isValid() && !selectionModel()->isSelected(cell);
    const bool isNone = !event && !cell.isValid(); // without a current row no other stays marked
    if (isNone || (command == QItemSelectionModel::NoUpdate && (isKey || isOtherRow))) return thisRowAlone;
    // Nor does Ctrl take it from the row that is clicked.
    return command & QItemSelectionModel::Toggle ? QItemSelectionModel::Select | QItemSelectionModel::Rows
                                                 : command;
}

// Keys in fixed columns leave the others where they are, but for those that lead to the first.
void Table::currentChanged(const QModelIndex& cell, const QModelIndex& before)
{
    const int left = horizontalScrollBar()->value();
    QTableView::currentChanged(cell, before);
    if (cell.column() < fixedColumns && (cell.column() > 0 || before.column() == 0))
        horizontalScrollBar()->setValue(left);
}

void Table::scrollTo(const QModelIndex& cell, ScrollHint hint)
{
    QTableView::scrollTo(cell, hint);
    if (cell.column() < fixedColumns) return;
    const QHeaderView& header = *horizontalHeader();
    QScrollBar& bar = *horizontalScrollBar();
    bar.setValue(
        std::min(bar.value(), header.sectionPosition(cell.column()) - header.sectionPosition(fixedColumns)));
}

Grid::Grid(QWidget* parent) : QWidget(parent), model_(this), table_(this)
{
    dress(table_);
    table_.setModel(&model_);
    table_.setItemDelegate(new CellDelegate(&table_));
    header_ = new Header(model_, &table_);
    table_.setHorizontalHeader(header_);
    table_.setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    footer_ = new FooterRow(*this);
    footer_->hide();
    scrollBar_ = new QScrollBar(Qt::Horizontal, this);

    auto* frame = new QVBoxLayout(this);
    frame->setContentsMargins(1, 1, 1, 1);
    frame->setSpacing(0);
    frame->addWidget(&table_, 1);
    frame->addWidget(footer_);
    frame->addWidget(scrollBar_);
    setFocusProxy(&table_);
    table_.installEventFilter(this);
    table_.viewport()->installEventFilter(this);

    QScrollBar* inner = table_.horizontalScrollBar();
    connect(inner, &QScrollBar::rangeChanged, this, [this, inner](int low, int high) {
        scrollBar_->setRange(low, high);
        scrollBar_->setPageStep(inner->pageStep());
        scrollBar_->setSingleStep(inner->singleStep());
        // Later: this may come while the layout is still placing the table.
        QMetaObject::invokeMethod(
            scrollBar_, [this] { scrollBar_->setVisible(scrollBar_->maximum() > scrollBar_->minimum()); },
            Qt::QueuedConnection);
    });
    scrollBar_->hide();
    connect(inner, &QScrollBar::valueChanged, scrollBar_, &QScrollBar::setValue);
    connect(scrollBar_, &QScrollBar::valueChanged, inner, &QScrollBar::setValue);
    connect(inner, &QScrollBar::valueChanged, footer_, qOverload<>(&QWidget::update));
    connect(header_, &QHeaderView::sectionResized, footer_, qOverload<>(&QWidget::update));
    connect(header_, &QHeaderView::sectionResized, this, &Grid::placeFrozen);
    connect(header_, &QHeaderView::sectionClicked, this, &Grid::sortBy);
    connect(&model_, &Model::ticksChanged, header_->viewport(), qOverload<>(&QWidget::update));
    connect(&model_, &QAbstractItemModel::dataChanged, footer_, qOverload<>(&QWidget::update));
    // What was typed into a row may change its other numbers, and the sums.
    connect(&model_, &QAbstractItemModel::dataChanged, this,
            [this](const QModelIndex& first, const QModelIndex& last) {
                for (int i = first.column(); i <= last.column(); ++i) {
                    if (table_.isColumnHidden(i) || model_.columns()[i].format.type != Format::Number)
                        continue;
                    makeRoom(table_, i, model_.text(first.row(), i));
                    makeRoom(table_, i, model_.footerText(i));
                }
            });
    connect(&model_, &Model::mistyped, this, [] { ShowMsg("숫자를 확인해주십시오."); });
    // A click on a button first closes the cell; the button still has to learn how that went.
    connect(&model_, &Model::refused, this, [this] {
        // What is typed next is meant for the cell, and Enter must not press that button.
        if (qobject_cast<QAbstractButton*>(window()->focusWidget())) table_.setFocus();
        justRefused_ = true;
        QTimer::singleShot(0, this, [this] { justRefused_ = false; });
    });
    connect(&model_, &QAbstractItemModel::layoutChanged, this, &Grid::applySpans);
    connect(&table_, &QTableView::doubleClicked, this, [this](const QModelIndex& index) {
        if (!model_.isData(index.row()) || index.flags() & Qt::ItemIsEditable) return;
        const db::Row row = model_.row(index.row());
        const QByteArray field = currentField();
        emit doubleClicked(row, field);
        emit activated(row, field);
    });
    connect(&table_, &QTableView::clicked, this, [this](const QModelIndex& index) {
        if (model_.isData(index.row())) emit clicked(model_.row(index.row()), currentField());
    });
    connect(table_.selectionModel(), &QItemSelectionModel::currentRowChanged, this, [this] {
        if (!filling_) emit currentRowChanged();
    });
    connect(table_.selectionModel(), &QItemSelectionModel::currentChanged, this,
            [this](const QModelIndex& cell) {
                table_.setInputMethodHints(hintsOf(cell));
                QGuiApplication::inputMethod()->update(Qt::ImEnabled);
            });
}

void Grid::setColumns(const Columns& columns)
{
    described_ = columns;
    captions_.clear();
    for (const Column& column : columns)
        captions_ += column.caption;
    order_.reset();
    showColumns(columns);
}

void Grid::changeColumns(const Columns& columns)
{
    if (areAlike(columns, described_)) return;
    const auto order = order_;
    const int line = currentLine();
    const QScopedValueRollback filling(filling_, true);
    setColumns(columns);
    if (order) showOrder(order->field, order->direction);
    applySpans();
    widen();
    if (line >= 0) goTo(line);
}

void Grid::nameColumns(const std::function<QString(const QString&)>& expand)
{
    bool isChanged = false;
    for (int i = 0; i < described_.size(); ++i) {
        const QString caption = expand(captions_[i]);
        isChanged |= std::exchange(described_[i].caption, caption) != caption;
    }
    if (isChanged) showColumns(described_);
}

void Grid::setTotals(const Totals& totals)
{
    model_.setTotals(totals);
    footer_->refresh();
}

void Grid::setAcross(const Across& across)
{
    across_ = across;
    clear();
}

void Grid::setPages(const Pages& pages)
{
    pages_ = pages;
    if (tabs_) return;
    tabs_ = new QTabBar(this);
    tabs_->setObjectName("pages");
    tabs_->setExpanding(false);
    tabs_->hide();
    static_cast<QVBoxLayout*>(layout())->insertWidget(0, tabs_);
    connect(tabs_, &QTabBar::currentChanged, this, [this] {
        table_.setCurrentIndex({});
        showPage();
        emit currentRowChanged();
    });
}

db::Rows Grid::rowsOfPage(int page) const
{
    return page < 0 ? allPages_ : allPages_.where(pages_->by, tabs_->tabData(page).toString());
}

void Grid::showPage()
{
    showRows(rowsOfPage(tabs_->currentIndex()));
}

std::vector<std::unique_ptr<Grid>> Grid::pages() const
{
    std::vector<std::unique_ptr<Grid>> pages;
    for (int i = 0; tabs_ && i < tabs_->count(); ++i) {
        Grid& page = *pages.emplace_back(std::make_unique<Grid>());
        page.setWindowTitle(expand(pages_->caption, rowsOfPage(i).first()));
        page.setColumns(described_);
        page.setBreaks(model_.breaks());
        page.setTotals(model_.totals());
        page.model_.setRowStyle(model_.rowStyle());
        page.across_ = across_;
        page.heads_ = heads_;
        page.key_ = key_;
        page.footerLabel_ = footerLabel_;
        page.sortedWithin_ = sortedWithin_;
        if (!onSort) page.order_ = order_;
        page.setRows(rowsOfPage(i));
    }
    return pages;
}

void Grid::showColumns(const Columns& columns)
{
    model_.setColumns(columns);
    const QFontMetrics metrics = fontMetrics();
    const double scale = metrics.height() / 15.0; // widths are given for the usual font
    for (int i = 0; i < columns.size(); ++i) {
        const Column& column = columns[i];
        int caption = 0;
        for (const QString& line : column.caption.section('|', -1).split('\n'))
            caption = std::max(caption, metrics.horizontalAdvance(line) + 16);
        const char* sample = column.format.type == Format::Time   ? "2000-00-00 00:00:00"
                             : column.format.type == Format::Date ? "2000-00-00"
                                                                  : "";
        const int content = *sample ? metrics.horizontalAdvance(sample) + 12 : 0;
        header_->setSectionResizeMode(i,
                                      column.isStretching ? QHeaderView::Stretch : QHeaderView::Interactive);
        table_.setColumnWidth(
            i, std::max({qRound(column.format.width * scale), content, column.isTick ? 0 : caption}));
        table_.setColumnHidden(i, column.isHidden || column.isExportOnly);
    }
    footer_->refresh();
    header_->refresh();
    header_->makeRoomForCaptions();
    markOrder();
    setFrozen(table_.fixedColumns);
}

QSize Grid::sizeHint() const
{
    const int columns = std::max(header_->length(), across_ ? 700 : 0); // those of a cross table are to come
    return {columns + table_.verticalScrollBar()->sizeHint().width() + 4, QWidget::sizeHint().height()};
}

bool Grid::hasFooter() const
{
    if (!model_.totals().total.isEmpty()) return true;
    return std::any_of(model_.columns().begin(), model_.columns().end(), [](const Column& column) {
        return column.footer != NoFooter || !column.ratioOf.first.isEmpty();
    });
}

void Grid::setFooterLabel(const QString& label)
{
    footerLabel_ = label;
    footer_->update();
}

QString Grid::footerLabel(int row) const
{
    const QString given = model_.footerLabel(row);
    return given.isEmpty() ? footerLabel_ : given;
}

void Grid::showOrder(const QByteArray& field, Qt::SortOrder order)
{
    order_ = {field, order};
    markOrder();
}

void Grid::markOrder()
{
    const int section = order_ ? model_.columnOf(order_->field) : -1;
    for (QHeaderView* header : findChildren<Header*>()) {
        header->setSortIndicator(section, order_ ? order_->direction : Qt::AscendingOrder);
        header->setSortIndicatorShown(section >= 0);
    }
}

QList<std::pair<QByteArray, QString>> Grid::keyOf(const db::Row& row) const
{
    QList<std::pair<QByteArray, QString>> key;
    for (const QByteArray& field : key_)
        key.emplaceBack(field, row.text(field));
    if (key_.isEmpty())
        for (const Column& column : described_)
            if (row.has(column.field)) key.emplaceBack(column.field, row.text(column.field));
    return key;
}

void Grid::setSortable(bool sortable)
{
    sortable_ = sortable;
}

std::optional<db::Row> Grid::currentRow() const
{
    if (!model_.isData(currentLine())) return {};
    return model_.row(currentLine());
}

QByteArray Grid::currentField() const
{
    const int column = table_.currentIndex().column();
    return column < 0 ? QByteArray() : model_.columns()[column].field;
}

void Grid::setRows(const db::Rows& rows)
{
    if (!pages_) return showRows(rows);
    const QSignalBlocker quiet(tabs_);
    const QVariant before = tabs_->tabData(tabs_->currentIndex());
    allPages_ = rows;
    while (tabs_->count() > 0)
        tabs_->removeTab(tabs_->count() - 1);
    QSet<QString> seen;
    for (const db::Row& row : rows) {
        const QString value = row.text(pages_->by);
        if (seen.contains(value)) continue;
        seen += value;
        const int tab = tabs_->addTab(expand(pages_->caption, row).replace('&', "&&"));
        tabs_->setTabData(tab, value);
        if (before == value) tabs_->setCurrentIndex(tab);
    }
    tabs_->setVisible(!rows.isEmpty());
    showPage();
}

void Grid::fill(const db::Rows& rows)
{
    if (across_) {
        QList<QByteArray> lines = key_;
        if (key_.isEmpty())
            for (const Column& column : described_)
                lines += column.field;
        lines << model_.totals().total << model_.totals().subtotal;
        const CrossTable table = crossed(*across_, rows, lines, heads_);
        const Columns columns = described_ + table.columns;
        if (!areAlike(columns, model_.columns())) { // else they keep their widths
            model_.setRows({});
            showColumns(columns);
        }
        model_.setRows(table.rows);
    } else {
        model_.setRows(rows);
    }
    if (const int sorted = order_ && !onSort ? model_.columnOf(order_->field) : -1; sorted >= 0)
        model_.sortBy(sorted, order_->direction, sortedWithin_);
    applySpans();
    widen();
}

// The user stays at his row, or at the next one that is still there.
void Grid::showRows(const db::Rows& rows)
{
    const QModelIndex before = table_.currentIndex();
    const int left = table_.horizontalScrollBar()->value();
    const int top = table_.verticalScrollBar()->value();
    QList<std::pair<QByteArray, QString>> key;
    if (const auto row = currentRow()) key = keyOf(*row);
    QHash<decltype(key), qsizetype> following; // as many as may go along with it, numbered
    for (int line = before.row() + 1; !key_.isEmpty() && line < lineCount() && following.size() < 200; ++line)
        if (model_.isData(line)) following.insert(keyOf(model_.row(line)), following.size());
    const auto ends = [this] { // which tell the same rows from others
        const db::Rows& shown = model_.rows();
        return shown.isEmpty() ? QList<decltype(key)>()
                               : QList{keyOf(shown.first()), keyOf(shown[shown.size() - 1])};
    };
    const auto endsBefore = ends();
    const int countBefore = model_.dataLines();

    filling_ = true;
    fill(rows);
    int line = key.isEmpty() ? -1 : model_.find(key);
    const bool isLeft = keepsToRow_ && line < 0 && countBefore > 0;
    if (before.isValid()) lineAfter_ = before.row();
    if (line < 0 && !key.isEmpty() && !key_.isEmpty()) {
        for (qsizetype i = 0, nearest = following.size(); i < lineCount() && nearest > 0; ++i) {
            if (!model_.isData(int(i))) continue;
            const auto place = following.value(keyOf(model_.row(int(i))), nearest);
            if (place >= nearest) continue;
            nearest = place;
            lineAfter_ = line = int(i);
        }
        if (line < 0) line = std::min(before.row(), lineCount() - 1);
        auto* button = qobject_cast<QPushButton*>(window()->focusWidget());
        const bool isSpent = line >= 0 && button && !button->isDefault(); // "조회" may go on
        ui::rowIsGone(isSpent ? button : nullptr);
    }
    if (line < 0 && lineCount() > 0) line = 0;
    if (isLeft) {
        table_.setCurrentIndex({}); // else the focus would choose the first
    } else if (line >= 0) {
        goTo(line, before.column() < model_.columnCount() ? before.column() : -1);
    }
    if (line >= 0 && (isLeft || line == before.row())) {
        table_.doItemsLayout(); // the scroll bars learn their ranges
        table_.verticalScrollBar()->setValue(top);
        if (model_.dataLines() != countBefore || ends() != endsBefore) table_.scrollTo(table_.currentIndex());
    }
    table_.horizontalScrollBar()->setValue(left);
    filling_ = false;
    footer_->refresh();
    emit filled();
}

void Grid::keepingTicks(const std::function<void()>& read)
{
    QSet<QList<std::pair<QByteArray, QString>>> ticked;
    if (model_.isTickable() && !key_.isEmpty())
        for (const db::Row& row : model_.tickedRows())
            ticked += keyOf(row);
    read();
    for (int line = 0; !ticked.isEmpty() && line < lineCount(); ++line)
        if (model_.isData(line) && !model_.isTicked(line) && ticked.contains(keyOf(model_.row(line))))
            model_.tick(line, true);
}

void Grid::keepingToRow(const std::function<void()>& command)
{
    const QScopedValueRollback keeps(keepsToRow_, true);
    command();
}

void Grid::goOn()
{
    if (currentLine() < 0 && lineCount() > 0) goTo(std::clamp(lineAfter_, 0, lineCount() - 1));
}

void Grid::untick()
{
    model_.tickAll(false);
    setFocus();
}

void Grid::widen()
{
    for (int i = 0; i < model_.columnCount(); ++i)
        if (!table_.isColumnHidden(i) && !model_.columns()[i].isTick)
            makeRoom(table_, i, model_.longestText(i));
}

void Grid::applySpans()
{
    for (QTableView* view : {&table_, frozen_}) {
        if (!view) continue;
        view->clearSpans();
        for (int line = 0; line < lineCount(); ++line)
            if (const int span = model_.isData(line) ? 1 : model_.labelSpan(line); span > 1)
                view->setSpan(line, 0, 1, span);
    }
}

void Grid::goTo(int line, int column)
{
    if (column < 0 || table_.isColumnHidden(column))
        for (column = 0; column + 1 < model_.columnCount() && table_.isColumnHidden(column);)
            ++column;
    const QModelIndex cell = model_.index(line, column);
    table_.selectionModel()->select(cell, thisRowAlone); // also while Shift or Ctrl is held
    table_.setCurrentIndex(cell);
}

bool Grid::goTo(const QList<std::pair<QByteArray, QString>>& key)
{
    const auto row = currentRow(); // of several, such as the days of a course, it may be the one
    if (row &&
        std::ranges::all_of(key, [&](const auto& part) { return row->text(part.first) == part.second; }))
        return true;
    const int line = model_.find(key);
    if (line >= 0) goTo(line);
    return line >= 0;
}

QLineEdit* Grid::openCell() const
{
    for (QLineEdit* editor : table_.findChildren<QLineEdit*>())
        if (!editor->isHidden()) return editor;
    return nullptr;
}

bool Grid::finishTyping()
{
    // A command means the current row alone; several are marked only to be copied.
    const QModelIndex current = table_.currentIndex();
    if (current.isValid()) table_.selectionModel()->select(current, thisRowAlone);
    if (QLineEdit* editor = openCell()) {
        QGuiApplication::inputMethod()->commit();
        delegateOf(*editor).finish(editor);
    }
    return !std::exchange(justRefused_, false);
}

// The first click on a caption sorts descending, the next turns the order round.
void Grid::sortBy(int section)
{
    const Column column = model_.columns()[section];
    if (!sortable_ || column.isTick || column.field.isEmpty()) return markOrder();
    const bool isDescending =
        order_ && model_.columnOf(order_->field) == section && order_->direction == Qt::DescendingOrder;
    const Qt::SortOrder order = isDescending ? Qt::AscendingOrder : Qt::DescendingOrder;
    const auto current = currentRow();
    const int currentColumn = table_.currentIndex().column();
    if (onSort) {
        keepingTicks([&] { onSort(column.sorted.isEmpty() ? column.field : column.sorted, order); });
    } else {
        model_.sortBy(section, order, sortedWithin_);
    }
    showOrder(column.field, order);

    // The cursor stays on its row; the columns in view stay too.
    const int line = current ? model_.find(keyOf(*current)) : -1;
    if (line < 0 || line == currentLine()) return;
    const int left = table_.horizontalScrollBar()->value();
    filling_ = !onSort; // new rows have told everybody of another one
    goTo(line, currentColumn);
    filling_ = false;
    table_.horizontalScrollBar()->setValue(left);
}

void Grid::copySelection()
{
    QStringList lines;
    QModelIndexList rows = table_.selectionModel()->selectedRows();
    std::sort(rows.begin(), rows.end());
    for (const QModelIndex& row : rows) {
        QStringList cells;
        for (int column = 0; column < model_.columnCount(); ++column)
            if (!table_.isColumnHidden(column) && !model_.columns()[column].isTick)
                cells += model_.text(row.row(), column);
        lines += cells.join('\t');
    }
    QApplication::clipboard()->setText(lines.join('\n'));
}

bool Grid::eventFilter(QObject* watched, QEvent* event)
{
    // Both parts show the current row alike.
    if (frozen_ && (event->type() == QEvent::FocusIn || event->type() == QEvent::FocusOut))
        frozen_->viewport()->update();
    if (watched == &table_ && event->type() == QEvent::Resize) placeFrozen();
    // A cell that a syllable has opened gets the keyboard when that is finished. For any other reason than a
    // popup's Qt would reset the input method, and so tear the next syllable apart.
    if (watched == &table_ && event->type() == QEvent::InputMethod && openCell()) {
        const auto& input = static_cast<QInputMethodEvent&>(*event);
        if (input.preeditString().isEmpty() || !input.commitString().isEmpty())
            openCell()->setFocus(Qt::PopupFocusReason);
    }
    const bool isPress =
        event->type() == QEvent::MouseButtonPress || event->type() == QEvent::MouseButtonDblClick;
    if (isPress && frozen_ && watched == frozen_->viewport()) {
        // The rows stay below the mouse: else the one that comes there would be marked.
        table_.setAutoScroll(false);
        QMetaObject::invokeMethod(
            &table_, [this] { table_.setAutoScroll(true); }, Qt::QueuedConnection);
    }
    if (isPress && watched != &table_) {
        const QPoint place = static_cast<QMouseEvent*>(event)->position().toPoint();
        const QModelIndex cell = static_cast<QTableView*>(watched->parent())->indexAt(place);
        // On no row it would take the mark from the current one; and a refused cell isn't left.
        if (!cell.isValid() || std::exchange(justRefused_, false)) return true;
        // What the first click reads must not lose the second one of a double click, nor what is typed next.
        ui::keepInput(event->type() == QEvent::MouseButtonPress || (cell.flags() & Qt::ItemIsEditable));
    }
    if (watched == &table_ && event->type() == QEvent::KeyPress) {
        auto* key = static_cast<QKeyEvent*>(event);
        const bool isLeaving = key->key() == Qt::Key_Up || key->key() == Qt::Key_Down ||
                               key->key() == Qt::Key_PageUp || key->key() == Qt::Key_PageDown;
        if (QLineEdit* editor = openCell(); editor && isLeaving)
            if (!delegateOf(*editor).finish(editor)) return true;
        // Qt would begin at the first row.
        const bool isWalking = isLeaving || key->key() == Qt::Key_Left || key->key() == Qt::Key_Right ||
                               key->key() == Qt::Key_Home || key->key() == Qt::Key_End;
        if (isWalking && currentLine() < 0 && lineCount() > 0) {
            const bool isUp = key->key() == Qt::Key_Up;
            goTo(std::clamp(lineAfter_ - isUp, 0, lineCount() - 1));
            if (isUp || key->key() == Qt::Key_Down) return true;
        }
        if (key->matches(QKeySequence::Copy)) {
            copySelection();
            return true;
        }
        const Qt::ItemFlags cell = table_.currentIndex().flags();
        if (cell & Qt::ItemIsEditable)
            ui::keepInput();
        else if (!key->text().isEmpty() && key->text().front().isPrint() &&
                 !(key->key() == Qt::Key_Space && (cell & Qt::ItemIsUserCheckable)))
            return true; // Qt would move the cursor to a row that begins with it
        if (isEnter(*key)) {
            ui::keepInput(cell & Qt::ItemIsEditable); // else it is a command, which runs once
            if (const auto row = currentRow()) emit activated(*row, currentField());
            return true;
        }
    }
    return QWidget::eventFilter(watched, event);
}

// Frozen columns are a second view of the same model over the left edge of the first.
void Grid::setFrozen(int columns)
{
    table_.fixedColumns = columns;
    if (columns == 0) {
        delete frozen_;
        frozen_ = nullptr;
        return;
    }
    if (!frozen_) {
        frozen_ = new Table(&table_);
        dress(*frozen_);
        frozen_->setAutoScroll(false); // it follows the other one
        frozen_->setModel(&model_);
        frozen_->setSelectionModel(table_.selectionModel());
        frozen_->setItemDelegate(new CellDelegate(frozen_));
        auto* header = new Header(model_, frozen_);
        frozen_->setHorizontalHeader(header);
        frozen_->setFocusPolicy(Qt::ClickFocus);
        frozen_->setFocusProxy(&table_);
        frozen_->viewport()->installEventFilter(this);
        frozen_->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
        frozen_->setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
        frozen_->setVerticalScrollMode(table_.verticalScrollMode());
        connect(table_.verticalScrollBar(), &QScrollBar::valueChanged, frozen_->verticalScrollBar(),
                &QScrollBar::setValue);
        connect(frozen_->verticalScrollBar(), &QScrollBar::valueChanged, table_.verticalScrollBar(),
                &QScrollBar::setValue);
        connect(frozen_, &QTableView::doubleClicked, &table_, &QTableView::doubleClicked);
        connect(frozen_, &QTableView::clicked, &table_, &QTableView::clicked);
        connect(header, &QHeaderView::sectionClicked, this, &Grid::sortBy);
        table_.viewport()->stackUnder(frozen_);
    }
    for (int i = 0; i < model_.columnCount(); ++i)
        frozen_->setColumnHidden(i, i >= columns || table_.isColumnHidden(i));
    static_cast<Header*>(frozen_->horizontalHeader())->refresh();
    placeFrozen();
    frozen_->show();
}

void Grid::placeFrozen()
{
    if (!frozen_) return;
    int width = 0;
    for (int i = 0; i < table_.fixedColumns; ++i) {
        frozen_->setColumnWidth(i, table_.columnWidth(i));
        width += table_.isColumnHidden(i) ? 0 : table_.columnWidth(i);
    }
    frozen_->setGeometry(0, 0, width, table_.height());
}

} // namespace grid
