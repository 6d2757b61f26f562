#include "platform/grid/grid.h"

#include "platform/grid/header.h"
#include "platform/ui/look.h"

#include <QApplication>
#include <QClipboard>
#include <QKeyEvent>
#include <QLineEdit>
#include <QPainter>
#include <QRegularExpressionValidator>
#include <QScrollBar>
#include <QStyledItemDelegate>
#include <QVBoxLayout>

namespace grid {

// The row of totals, kept under the columns that it sums.
class FooterRow : public QWidget {
  public:
    explicit FooterRow(Grid& grid) : QWidget(&grid), grid_(grid)
    {
        setFixedHeight(grid.table_.verticalHeader()->defaultSectionSize() + 1);
        setObjectName("footer");
    }

  protected:
    void paintEvent(QPaintEvent*) override
    {
        QPainter painter(this);
        painter.fillRect(rect(), ui::colour::header);
        painter.setPen(ui::colour::line);
        painter.drawLine(rect().topLeft(), rect().topRight());
        QFont bold = font();
        bold.setBold(true);
        painter.setFont(bold);
        const int frozen = grid_.frozenColumns_;
        const QHeaderView& header = *grid_.table_.horizontalHeader();
        for (int pass = 0; pass < 2; ++pass) { // frozen columns lie on top
            for (int column = pass == 0 ? frozen : 0; column < (pass == 0 ? header.count() : frozen);
                 ++column) {
                if (header.isSectionHidden(column)) continue;
                int left = header.sectionViewportPosition(column) + 1;
                if (pass == 1) left = header.sectionPosition(column) + 1;
                const QRect cell(left, 1, header.sectionSize(column) - 1, height() - 1);
                if (pass == 1) painter.fillRect(cell, ui::colour::header);
                painter.setPen(ui::colour::line);
                painter.drawLine(cell.topRight(), cell.bottomRight());
                const Column& shown = grid_.model_.columns()[column];
                QString text = grid_.model_.dataLines() > 0 ? grid_.model_.footerText(column) : QString();
                Qt::Alignment alignment = shown.format.alignment;
                if (text.isEmpty() && column == labelColumn()) {
                    text = grid_.footerLabel_;
                    alignment = Qt::AlignHCenter;
                }
                painter.setPen(palette().color(QPalette::WindowText));
                painter.drawText(cell.adjusted(4, 0, -4, 0), int(alignment | Qt::AlignVCenter), text);
            }
        }
    }

  private:
    int labelColumn() const
    {
        const QHeaderView& header = *grid_.table_.horizontalHeader();
        for (int column = 0; column < header.count(); ++column)
            if (!header.isSectionHidden(column) && !grid_.model_.columns()[column].isTick) return column;
        return -1;
    }
    Grid& grid_;
};

namespace {

// Thin lines, a calm current row, and text that never touches them.
class CellDelegate : public QStyledItemDelegate {
  public:
    using QStyledItemDelegate::QStyledItemDelegate;

    void initStyleOption(QStyleOptionViewItem* option, const QModelIndex& index) const override
    {
        QStyledItemDelegate::initStyleOption(option, index);
        if (index.flags() & Qt::ItemIsUserCheckable) option->decorationAlignment = Qt::AlignCenter;
    }
    void paint(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& index) const override
    {
        const QColor label = index.data(Model::LabelRole).value<QColor>();
        if (label.isValid()) return paintLabel(painter, option, index, label);
        if (!(index.flags() & Qt::ItemIsUserCheckable)) {
            QStyledItemDelegate::paint(painter, option, index);
            // Where typing goes.
            if (!(option.state & QStyle::State_HasFocus) || !(index.flags() & Qt::ItemIsEditable)) return;
            painter->setPen(Qt::white);
            painter->drawRect(option.rect.adjusted(1, 1, -2, -2));
            return;
        }
        QStyleOptionViewItem plain = option;
        initStyleOption(&plain, index);
        plain.features &= ~QStyleOptionViewItem::HasCheckIndicator;
        const QStyle& style = *option.widget->style();
        style.drawControl(QStyle::CE_ItemViewItem, &plain, painter, option.widget);
        QStyleOptionButton box;
        const int size = style.pixelMetric(QStyle::PM_IndicatorWidth, nullptr, option.widget);
        box.rect = QRect(option.rect.center() - QPoint(size / 2, size / 2), QSize(size, size));
        box.state =
            QStyle::State_Enabled |
            (index.data(Qt::CheckStateRole).toInt() == Qt::Checked ? QStyle::State_On : QStyle::State_Off);
        style.drawPrimitive(QStyle::PE_IndicatorCheckBox, &box, painter, option.widget);
    }
    bool editorEvent(QEvent* event, QAbstractItemModel* model, const QStyleOptionViewItem& option,
                     const QModelIndex& index) override
    {
        if (!(index.flags() & Qt::ItemIsUserCheckable))
            return QStyledItemDelegate::editorEvent(event, model, option, index);
        const bool pressed = event->type() == QEvent::MouseButtonRelease &&
                             static_cast<QMouseEvent*>(event)->button() == Qt::LeftButton;
        const bool typed =
            event->type() == QEvent::KeyPress && static_cast<QKeyEvent*>(event)->key() == Qt::Key_Space;
        if (!pressed && !typed) return false;
        return model->setData(
            index, index.data(Qt::CheckStateRole).toInt() == Qt::Checked ? Qt::Unchecked : Qt::Checked,
            Qt::CheckStateRole);
    }
    QWidget* createEditor(QWidget* parent, const QStyleOptionViewItem& option,
                          const QModelIndex& index) const override
    {
        QWidget* editor = QStyledItemDelegate::createEditor(parent, option, index);
        auto* line = qobject_cast<QLineEdit*>(editor);
        if (!line) return editor;
        line->setAlignment(Qt::Alignment(index.data(Qt::TextAlignmentRole).toInt()));
        const Format& format = static_cast<const Model*>(index.model())->format(index.row(), index.column());
        if (format.type == Format::Number) {
            const QString places =
                format.mostPlaces > 0 ? QString("(\\.\\d{0,%1})?").arg(format.mostPlaces) : QString();
            line->setValidator(
                new QRegularExpressionValidator(QRegularExpression("[\\d,]{0,13}" + places), line));
        }
        return editor;
    }

  private:
    void paintLabel(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& index,
                    const QColor& colour) const
    {
        QStyleOptionViewItem plain = option;
        initStyleOption(&plain, index);
        const QString text = plain.text;
        plain.text.clear();
        option.widget->style()->drawControl(QStyle::CE_ItemViewItem, &plain, painter, option.widget);
        painter->save();
        painter->setRenderHint(QPainter::Antialiasing);
        painter->setPen(Qt::NoPen);
        painter->setBrush(colour);
        const QRectF field = QRectF(option.rect).adjusted(5, 2.5, -5, -2.5);
        painter->drawRoundedRect(field, 3, 3);
        painter->setPen(Qt::white);
        painter->drawText(field, Qt::AlignCenter, text);
        painter->restore();
    }
};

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

} // namespace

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
    connect(&model_, &QAbstractItemModel::layoutChanged, this, &Grid::applySpans);
    connect(&table_, &QTableView::doubleClicked, this, [this](const QModelIndex& index) {
        if (model_.isData(index.row()) && !(index.flags() & Qt::ItemIsEditable))
            emit activated(model_.row(index.row()), currentField());
    });
    connect(&table_, &QTableView::clicked, this, [this](const QModelIndex& index) {
        if (model_.isData(index.row())) emit clicked(model_.row(index.row()), currentField());
    });
    connect(table_.selectionModel(), &QItemSelectionModel::currentRowChanged, this, [this] {
        if (!filling_) emit currentRowChanged();
    });
}

void Grid::setColumns(const Columns& columns)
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
        table_.setColumnWidth(
            i, std::max({qRound(column.format.width * scale), content, column.isTick ? 0 : caption}));
        table_.setColumnHidden(i, column.isHidden || column.isExportOnly);
    }
    footer_->setVisible(hasFooter());
    header_->refresh();
    header_->setSortIndicatorShown(false);
    setFrozen(frozenColumns_);
}

QSize Grid::sizeHint() const
{
    return {header_->length() + table_.verticalScrollBar()->sizeHint().width() + 4,
            QWidget::sizeHint().height()};
}

bool Grid::hasFooter() const
{
    return std::any_of(model_.columns().begin(), model_.columns().end(), [](const Column& column) {
        return column.footer != NoFooter || !column.ratioOf.first.isEmpty();
    });
}

void Grid::setFooterLabel(const QString& label)
{
    footerLabel_ = label;
    footer_->update();
}

void Grid::showOrder(const QByteArray& field, Qt::SortOrder order)
{
    header_->setSortIndicator(model_.columnOf(field), order);
    header_->setSortIndicatorShown(true);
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
    const QModelIndex before = table_.currentIndex();
    QList<std::pair<QByteArray, QString>> key;
    if (const auto row = currentRow())
        for (const QByteArray& field : key_)
            key.emplaceBack(field, row->text(field));

    filling_ = true;
    model_.setRows(rows);
    applySpans();
    widen();
    int line = key.isEmpty() ? -1 : model_.find(key);
    if (line < 0 && !key.isEmpty()) line = std::min(before.row(), lineCount() - 1);
    if (line < 0 && lineCount() > 0) line = 0;
    if (line >= 0) goTo(line, before.column());
    filling_ = false;
    footer_->update();
    emit filled();
}

// Numbers are never cut; words get more room within reason.
void Grid::widen()
{
    QFont bold = font();
    bold.setBold(true);
    const QFontMetrics metrics(bold);
    for (int i = 0; i < model_.columnCount(); ++i) {
        if (table_.isColumnHidden(i) || model_.columns()[i].isTick) continue;
        const bool isNumber = model_.columns()[i].format.type == Format::Number;
        const int wanted =
            std::min(metrics.horizontalAdvance(model_.longestText(i)) + 12, isNumber ? 400 : 260);
        if (wanted > table_.columnWidth(i)) table_.setColumnWidth(i, wanted);
    }
}

void Grid::applySpans()
{
    table_.clearSpans();
    for (int line = 0; line < lineCount(); ++line)
        if (const int span = model_.isData(line) ? 1 : model_.labelSpan(line); span > 1)
            table_.setSpan(line, 0, 1, span);
}

void Grid::goTo(int line, int column)
{
    if (column < 0 || table_.isColumnHidden(column))
        for (column = 0; column + 1 < model_.columnCount() && table_.isColumnHidden(column);)
            ++column;
    table_.setCurrentIndex(model_.index(line, column));
}

bool Grid::goTo(const QList<std::pair<QByteArray, QString>>& key)
{
    const int line = model_.find(key);
    if (line >= 0) goTo(line);
    return line >= 0;
}

// The first click on a caption sorts descending, the next turns the order round.
void Grid::sortBy(int section)
{
    const Column& column = model_.columns()[section];
    if (!sortable_ || column.isTick || column.field.isEmpty()) return;
    const bool again = header_->isSortIndicatorShown() && header_->sortIndicatorSection() == section;
    const Qt::SortOrder order = again && header_->sortIndicatorOrder() == Qt::DescendingOrder
                                    ? Qt::AscendingOrder
                                    : Qt::DescendingOrder;
    if (onSort) {
        const auto keyOf = [this](const db::Row& row) {
            QStringList values;
            for (const QByteArray& field : key_)
                values += row.text(field);
            return values;
        };
        QSet<QStringList> ticked;
        for (const db::Row& row : model_.tickedRows())
            ticked += keyOf(row);
        onSort(column.sorted.isEmpty() ? column.field : column.sorted, order);
        if (key_.isEmpty()) ticked.clear();
        for (int line = 0; !ticked.isEmpty() && line < lineCount(); ++line)
            if (model_.isData(line) && ticked.contains(keyOf(model_.row(line)))) model_.tick(line, true);
    } else {
        model_.sortBy(section, order, sortedWithin_);
    }
    showOrder(column.field, order);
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
    if (watched == &table_ && event->type() == QEvent::KeyPress) {
        auto* key = static_cast<QKeyEvent*>(event);
        if (key->matches(QKeySequence::Copy)) {
            copySelection();
            return true;
        }
        const bool isEnter = key->key() == Qt::Key_Return || key->key() == Qt::Key_Enter;
        if (isEnter) {
            if (const auto row = currentRow()) emit activated(*row, currentField());
            return true;
        }
    }
    return QWidget::eventFilter(watched, event);
}

// Frozen columns are a second view of the same model over the left edge of the first.
void Grid::setFrozen(int columns)
{
    frozenColumns_ = columns;
    if (columns == 0) {
        delete frozen_;
        frozen_ = nullptr;
        return;
    }
    if (!frozen_) {
        frozen_ = new QTableView(&table_);
        dress(*frozen_);
        frozen_->setModel(&model_);
        frozen_->setSelectionModel(table_.selectionModel());
        frozen_->setItemDelegate(new CellDelegate(frozen_));
        auto* header = new Header(model_, frozen_);
        frozen_->setHorizontalHeader(header);
        frozen_->setFocusPolicy(Qt::ClickFocus);
        frozen_->setFocusProxy(&table_);
        frozen_->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
        frozen_->setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
        frozen_->setVerticalScrollMode(table_.verticalScrollMode());
        connect(table_.verticalScrollBar(), &QScrollBar::valueChanged, frozen_->verticalScrollBar(),
                &QScrollBar::setValue);
        connect(frozen_->verticalScrollBar(), &QScrollBar::valueChanged, table_.verticalScrollBar(),
                &QScrollBar::setValue);
        connect(frozen_, &QTableView::doubleClicked, &table_, &QTableView::doubleClicked);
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
    for (int i = 0; i < frozenColumns_; ++i) {
        frozen_->setColumnWidth(i, table_.columnWidth(i));
        width += table_.isColumnHidden(i) ? 0 : table_.columnWidth(i);
    }
    frozen_->horizontalHeader()->setFixedHeight(header_->height());
    frozen_->setGeometry(0, 0, width, table_.viewport()->height() + header_->height());
}

void Grid::resizeEvent(QResizeEvent* event)
{
    QWidget::resizeEvent(event);
    QMetaObject::invokeMethod(this, &Grid::placeFrozen, Qt::QueuedConnection);
}

} // namespace grid
