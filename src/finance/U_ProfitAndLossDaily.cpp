#include "common/dm.h"
#include "finance/daily_profit.h"
#include "finance/screens.h"
#include "finance/words.h"
#include "platform/grid/sheet.h"
#include "platform/print/list.h"
#include "platform/ui/button.h"
#include "platform/ui/html_label.h"
#include "platform/ui/message.h"
#include "screen/stored.h"
#include "subjects/filters.h"

#include <QGroupBox>
#include <QHeaderView>
#include <QLabel>
#include <QVBoxLayout>

using namespace finance;
using namespace grid;

namespace {

constexpr Format amount = Won.wide(125), label = Centre.wide(100), note = Text.wide(150);

Column typedAmount(const QString& caption)
{
    Column column = Column("EXPENSE", caption, amount).editable();
    column.isSigned = column.isWhole = column.isZeroWhenEmptied = true;
    return column;
}

// One table below the other on a single sheet, each under its title.
office::Sheet stacked(const QString& name, const QString& title, const QString& day,
                      const QList<office::Sheet>& tables)
{
    office::Sheet sheet{.name = name, .columns = tables.first().columns};
    const auto across = [&](const QString& text, const office::Style& style = {}) {
        return office::Row{{{text, style, int(sheet.columns.size())}}};
    };
    sheet.header = {across(title, {.alignment = Qt::AlignCenter, .bold = true, .points = 14}), across({}),
                    across(day, {.alignment = Qt::AlignRight})};
    sheet.header.first().height = 33;
    for (office::Sheet table : tables) {
        if (!sheet.rows.isEmpty()) sheet.rows += across({});
        sheet.rows += across(table.title, {.alignment = Qt::AlignLeft, .bold = true});
        sheet.rows += table.header;
        for (office::Row row; table.next(row); row = {}) {
            for (int i = 0; i < row.cells.size(); ++i) {
                row.cells[i].style.format = table.columns[i].style.format;
                row.cells[i].style.alignment = table.columns[i].style.alignment;
            }
            sheet.rows += row;
        }
    }
    return sheet;
}

class TfmProfitAndLossDaily : public Screen {
  public:
    TfmProfitAndLossDaily();
    void command(Tool tool) override;

  private:
    bool hasChanges() const override { return profit_ && profit_->isTyped(); }
    Grid* addSection(const char* name, const QString& title, const Columns& columns, int fixedLines = 0);
    void letType(Grid& grid, const std::function<DailyProfit::Expense*(int line)>& expenseAt);
    QDate day() const { return profit_ ? profit_->day() : filters_->find<DayFilter>()->day(); }
    // Expenses that are typed now belong to what the boxes say.
    bool isMeant() const
    {
        return profit_ && profit_->day() == filters_->find<DayFilter>()->day() &&
               profit_->store() == filters_->find<StoreFilter>()->code();
    }
    void showCaptions();
    void clear();
    void search();
    bool maySave();
    void save();
    QList<office::Sheet> tables() const;
    void print();

    FilterBar* filters_;
    QGroupBox* box_ = new QGroupBox;
    QVBoxLayout* sections_ = new QVBoxLayout(box_);
    QLabel* dayLabel_ = new QLabel;
    QString caption_;
    Grid *sales_, *outlays_, *settlement_;
    std::optional<DailyProfit> profit_; // of the last search
    QDate chosenDay_, chosenOn_;        // the day that was searched, and when the user named it
};

TfmProfitAndLossDaily::TfmProfitAndLossDaily()
    : filters_(
          new FilterBar({filter::brand(), filter::oneStore(), filter::day(false, {"OptionStartDate"})}, this))
{
    setWindowTitle("손익계산서(일보)");
    chosenDay_ = day();
    filters_->add(ui::makeButton("BtnOpen", "조회", [this] { search(); }));
    filters_->add(ui::makeButton("BtnSave", "저장", [this] { save(); }));
    filters_->add(ui::makeButton("btnPrint", "인쇄", [this] { print(); }));
    connect(filters_, &FilterBar::submitted, this, &TfmProfitAndLossDaily::search);
    connect(filters_, &FilterBar::changed, this, [this] {
        if (!hasChanges()) clear(); // else the next search asks
    });
    auto* rows = new QVBoxLayout(this);
    rows->setContentsMargins({});
    rows->setSpacing(0);
    rows->addWidget(filters_);
    rows->addWidget(box_, 1);
    box_->setObjectName("bsSkinGroupBox1");
    dayLabel_->setObjectName("bsSkinStdLabel2");

    sales_ = addSection("AdvStringGrid1", " 1. 일별 매출현황",
                        {{"TYPE_NM", "구 분", label},
                         {"NIGHT_SUM", "야 간|일매출", amount},
                         {"ACCUMULATED_NIGHT_SUM", "야 간|누 계", amount},
                         {"MORNING_SUM", "주 간|일매출", amount},
                         {"ACCUMULATED_MORNING_SUM", "주 간|누 계", amount},
                         {"DAY_SUM", "일매출합계(주,야간)", amount},
                         {"ACCUMULATED_DAY_SUM", "일매출누계(월간누계)", amount},
                         {"BIGO", "구 분", note}},
                        3);
    outlays_ = addSection("AdvStringGrid2", " 2. 매입 및 지출내역(세부기록)",
                          {Column("ACCT_NM", "구분/내역|", label).oncePerGroup(),
                           {"DET_NM", "구분/내역|", Centre.wide(125)},
                           {"PURCHASE", "재료비|매입/지출", amount},
                           {"PURCHASE_SUM", "재료비|일별누계", amount},
                           {"EXPENSE_NM", "일반관리비|내 역", Centre.wide(125)},
                           typedAmount("일반관리비|지 출").marked(),
                           {"EXPENSE_SUM", "일반관리비|누 계", amount},
                           Column("BIGO", "특이지출내역(세부기록)", note).editable().marked()});
    settlement_ = addSection("AdvStringGrid3", " 3. 일별정산(누계포함)",
                             {{"TYPE_NM", "구 분", label},
                              {"SALES", "일매출(누계)|당 일", amount},
                              {"SALES_SUM", "일매출(누계)|누 계", amount},
                              typedAmount("일지출(누계)|당 일").marked(),
                              {"EXPENSE_SUM", "일지출(누계)|누 계", amount},
                              {"REST", "통장입금(잔액합계)|당 일", amount},
                              {"REST_SUM", "통장입금(잔액합계)|누 계", amount},
                              Column("BIGO", "비 고", note).editable().marked()},
                             3);
    outlays_->setBreaks({{"block", ""}});
    mergeGroups(*outlays_);
    letType(*outlays_, [this](int line) {
        return line < profit_->expenses.size() ? &profit_->expenses[line] : nullptr;
    });
    letType(*settlement_,
            [this](int line) { return line == DailyProfit::cardLine ? &profit_->cardFee : nullptr; });
    showCaptions();
}

Grid* TfmProfitAndLossDaily::addSection(const char* name, const QString& title, const Columns& columns,
                                        int fixedLines)
{
    auto* grid = new Grid;
    grid->setObjectName(name);
    grid->setWindowTitle(title);
    grid->setColumns(columns);
    grid->setSortable(false);
    grid->model().setRowStyle(totalsInBold);
    const auto heightOf = [&](int lines) {
        return grid->table().horizontalHeader()->sizeHint().height() +
               (lines + 1) * grid->table().verticalHeader()->defaultSectionSize();
    };
    if (fixedLines > 0)
        grid->setFixedHeight(heightOf(fixedLines));
    else
        grid->setMinimumHeight(heightOf(4)); // with less room the window scrolls

    auto* head = new QHBoxLayout;
    head->addWidget(ui::htmlLabel("<b>" + title + "</b>"), 1);
    if (sections_->isEmpty()) head->addWidget(dayLabel_);
    sections_->addLayout(head);
    sections_->addWidget(grid, fixedLines > 0 ? 0 : 1);
    return grid;
}

void TfmProfitAndLossDaily::letType(Grid& grid, const std::function<DailyProfit::Expense*(int)>& expenseAt)
{
    grid.model().canEdit = [this, expenseAt](int line, const Column&) {
        return isMeant() && expenseAt(line);
    };
    grid.model().onEdit = [this, expenseAt](int line, const Column& column, const QString& text) {
        DailyProfit::Expense& expense = *expenseAt(line);
        if (column.field == "BIGO") {
            expense.note = text;
            expense.isNoteTyped = true;
        } else {
            expense.amount = *db::Decimal::parse(text);
            expense.isAmountTyped = true;
        }
        for (const db::Row& row : profit_->outlays())
            outlays_->model().replaceRow(row.index(), row);
        for (const db::Row& row : profit_->settlement())
            settlement_->model().replaceRow(row.index(), row);
        return true;
    };
}

void TfmProfitAndLossDaily::showCaptions()
{
    const StoreFilter& store = *filters_->find<StoreFilter>();
    caption_ = store.code().isEmpty() ? QString("매장 매출 일보")
                                      : "( " + store.text().toUpper() + " ) 점 매출 일보";
    box_->setTitle(QString(caption_).replace('&', "&&"));
    dayLabel_->setText(day().toString("yyyy년 ( MM )월 ( dd )일 "));
}

void TfmProfitAndLossDaily::command(Tool tool)
{
    if (tool == Tool::Refresh) search();
    if (tool != Tool::Excel) return;
    if (!profit_) return void(refuseExport());
    print();
    const QString name = day().toString(Qt::ISODate);
    ExportWorkbookToExcel("손익계산서 일보(" + name + ")",
                          {stacked(name, caption_, dayLabel_->text(), tables())}, {.toReport = false});
}

void TfmProfitAndLossDaily::clear()
{
    for (Grid* grid : {sales_, outlays_, settlement_})
        grid->clear();
    profit_.reset();
    showCaptions();
}

void TfmProfitAndLossDaily::search()
{
    if (!mayDropChanges()) return filters_->goBack();
    clear();
    const bool isAsked = filters_->check();
    showCaptions();
    if (!isAsked || !IsServerConnected()) return;
    try {
        const QStringList stores = filters_->find<StoreFilter>()->stores();
        if (stores.isEmpty()) {
            ShowMsg("매장을 먼저 선택해주십시오.");
            return;
        }
        profit_.emplace(stores.first(), day());
        if (chosenDay_ != day()) chosenOn_ = businessDay();
        chosenDay_ = day();
    } catch (const db::Error& error) {
        return ShowFailure("데이터 조회에 실패하였습니다.", error);
    }
    sales_->setRows(profit_->sales());
    outlays_->setRows(profit_->outlays());
    settlement_->setRows(profit_->settlement());
    filters_->searched();
}

// Who has corrected the day or store expects the expenses to follow; they would land in another month. After
// midnight the window opens with a day that hasn't begun, and a sheet still open from yesterday is taken for
// today's.
bool TfmProfitAndLossDaily::maySave()
{
    const QDate today = businessDay();
    if (isMeant() && (day() == today || chosenOn_ == today)) return true;
    if (!agrees(QString("%1 (%2)에 저장하시겠습니까?").arg(caption_, day().toString(Qt::ISODate))))
        return false;
    chosenOn_ = today;
    return true;
}

void TfmProfitAndLossDaily::save()
{
    if (!finishTyping(*this)) return; // another day empties the sheet
    if (!profit_) {
        ShowMsg("조회를 먼저 해야 합니다.");
        return;
    }
    if (!maySave() || !inTransaction("업데이트에 실패하였습니다.", [this] { profit_->save(); })) return;
    profit_.reset();
    ShowMsg("업데이트에 성공하였습니다.");
    search();
}

QList<office::Sheet> TfmProfitAndLossDaily::tables() const
{
    QList<office::Sheet> tables;
    for (const Grid* grid : {sales_, outlays_, settlement_})
        tables.emplaceBack(sheetOf(*grid, {})).title = grid->windowTitle();
    return tables;
}

void TfmProfitAndLossDaily::print()
{
    if (finishTyping(*this))
        printing::sendToDefaultPrinter(printing::documentOf({.title = "손익계산서일보",
                                                             .left = caption_,
                                                             .right = dayLabel_->text(),
                                                             .tables = tables(),
                                                             .fitsOnePage = true}));
}

} // namespace

void ShowProfitAndLossDailyForm()
{
    openScreen("TfmProfitAndLossDaily", [] { return new TfmProfitAndLossDaily; });
}
