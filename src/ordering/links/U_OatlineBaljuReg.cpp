// Welfare-card orders: a sheet with one line for each store becomes their orders, all or none.
#include "common/dm.h"
#include "common/keys.h"
#include "common/lists.h"
#include "ordering/links/screens.h"
#include "ordering/links/words.h"
#include "platform/db/table.h"
#include "platform/folders.h"
#include "platform/office/reader.h"
#include "platform/ui/button.h"
#include "platform/ui/desktop.h"
#include "platform/ui/message.h"
#include "platform/ui/window_size.h"
#include "screen/live_grid.h"
#include "screen/stored.h"

#include <QBoxLayout>
#include <QFileDialog>

namespace {

using grid::Centre, grid::Money, grid::Quantity, grid::Text;

class TfmOatlineBaljuReg : public QDialog {
  public:
    TfmOatlineBaljuReg();
    QStringList orders() const
    {
        return step_ == Registered ? orders_.split(',', Qt::SkipEmptyParts) : QStringList();
    }

  private:
    enum Step { Begun, Read, Stored, Registered }; // Stored: every line of the sheet that is shown
    void setStep(Step step);
    void readSheet();
    void StoreWelfareOrderRows();
    bool CheckWelfareOrderRows() const;
    void showStored();
    void RegisterWelfareOrders();

    const WorkList work_{NewGroupTempIdx(), [](const QString& key) {
                             clearWorkTable("test_balju_temp", "work_group_idx", key);
                         }};
    Step step_ = Begun;
    QString orders_; // that were registered
    grid::Grid* const sheet_ = new grid::Grid;
    LiveGrid* const stored_ = new LiveGrid;
    QPushButton* const read_ = ui::makeButton("BtnExcelIn", "1. 엑셀 IN", [this] { readSheet(); });
    QPushButton* const store_ =
        ui::makeButton("BtnDbSave", "2. DB 저장", [this] { StoreWelfareOrderRows(); });
    QPushButton* const register_ =
        ui::makeButton("BtnBaljuReg", "4. 발주등록", [this] { RegisterWelfareOrders(); });
};

TfmOatlineBaljuReg::TfmOatlineBaljuReg() : QDialog(ui::windowInUse())
{
    setObjectName("TfmOatlineBaljuReg");
    setWindowTitle("오트라인 복지카드 발주 등록");
    sheet_->setObjectName("GridExcel");
    sheet_->setColumns({{"no", "번호", Centre.wide(50)},
                        {"store", "매장명", Text.wide(200)},
                        {"business", "사업자번호", Centre.wide(110)},
                        {"material", "자재코드", Centre},
                        {"quantity", "수량", Quantity},
                        {"ordered", "발주일자", Centre},
                        {"shipped", "출고일자", Centre}});
    sheet_->setSortable(false);
    stored_->setObjectName("DBAdvGrid1");
    stored_->setColumns({{"no", "순번", grid::Count},
                         {"pos_nm_in", "매장명"},
                         {"biz_no_in", "사업자번호", Centre.wide(110)},
                         {"qty_in", "수량", Quantity},
                         {"money_sum", "공급가", Money},
                         {"tax_sum", "부가세", Money},
                         {"total_sum", "합계", Money},
                         {"store_nm", "결과매장명"},
                         {"store_idx", "결과매장코드", Centre.wide(110)},
                         {"job_state", "검색결과", Centre.wide(70)}});
    auto* buttons = new QHBoxLayout;
    for (QPushButton* button :
         {read_, store_, ui::makeButton("BtnSearch", "3. 저장검색", [this] { showStored(); }), register_})
        buttons->addWidget(button);
    buttons->addStretch();
    buttons->addWidget(ui::makeButton("BtnClose", "닫기", [this] { reject(); }));
    auto* rows = new QVBoxLayout(this);
    rows->addLayout(buttons);
    rows->addWidget(sheet_, 1);
    rows->addWidget(stored_, 1);
    ui::sizeWindow(*this, {960, 620});
    setStep(Begun);
}

void TfmOatlineBaljuReg::setStep(Step step)
{
    step_ = step;
    read_->setEnabled(step != Registered);
    store_->setEnabled(work_ && (step == Read || step == Stored));
    register_->setEnabled(step != Registered);
}

void TfmOatlineBaljuReg::readSheet()
{
    QFileDialog dialog(this, "엑셀 IN Open", programFolder(), "EXCEL Files(*.xls *.xlsx)");
    dialog.setFileMode(QFileDialog::ExistingFile);
    if (dialog.exec() != Accepted) return;
    QList<QStringList> lines;
    try {
        const office::Table table = office::readWorkbook(dialog.selectedFiles().first()).value(0);
        for (int row = 1; row < table.rows.size(); ++row) {
            QStringList cells;
            for (int column = 0; column < 6; ++column)
                cells += table.cell(row, column).trimmed();
            if (!cells.join("").isEmpty()) lines += QStringList{QString::number(lines.size() + 1)} + cells;
        }
    } catch (const office::Error& error) {
        ShowMsg(error.message());
    }
    work_.clear();
    stored_->clear();
    sheet_->setRows(
        db::Rows::of({"no", "store", "business", "material", "quantity", "ordered", "shipped"}, lines));
    setStep(lines.isEmpty() ? Begun : Read);
}

void TfmOatlineBaljuReg::StoreWelfareOrderRows()
{
    setStep(Read);
    QStringList unreadable;
    const bool isStored = writeFor(work_.key(), "%1", [&] { // nobody else needs these rows
        tenant().exec("delete from test_balju_temp where work_group_idx = :work", {{"work", work_.key()}});
        for (const db::Row& line : sheet_->model().rows()) {
            const auto day = [&](const char* field) {
                return QDate::fromString(line.text(field), "yyyy-MM-dd");
            };
            const auto quantity = db::Decimal::parse(line.text("quantity"));
            if (!quantity || !day("ordered").isValid() || !day("shipped").isValid()) {
                unreadable += line.text("no");
                continue;
            }
            db::insertRow(tenant(), "test_balju_temp",
                          {{"work_group_idx", work_.key()},
                           {"pos_nm_in", line.text("store")},
                           {"biz_no_in", line.text("business")},
                           {"jaje_code_in", line.text("material")},
                           {"qty_in", quantity},
                           {"balju_date_in", day("ordered")},
                           {"chulgo_date_in", day("shipped")}});
        }
        tenant().exec("call match_welfare_orders(:work, :user)", {{"work", work_.key()}});
    });
    if (!isStored) return;
    if (!unreadable.isEmpty()) {
        ShowMsg("수량 또는 날짜를 확인해주십시오. 번호: " + unreadable.mid(0, 20).join(", "));
        return;
    }
    setStep(Stored);
    if (!CheckWelfareOrderRows()) ShowMsg("오류가 존재합니다.");
}

// Every line is there and matched, and no business number comes twice.
bool TfmOatlineBaljuReg::CheckWelfareOrderRows() const
{
    try {
        return step_ == Stored &&
               tenant().value(R"(select count(distinct replace(biz_no_in, '-', '')) from test_balju_temp
                                 where work_group_idx = :work and job_state <> 'N')",
                              {{"work", work_.key()}})
                       .toInt() == sheet_->lineCount();
    } catch (const db::Error& error) {
        qWarning("welfare-card orders: %s", error.what());
        return false;
    }
}

void TfmOatlineBaljuReg::showStored()
{
    stored_->load(
        "select row_number() over (order by pos_nm_in, biz_no_in) as no, * from test_balju_temp where "
        "work_group_idx = :work order by no",
        {{"work", work_.key()}});
}

void TfmOatlineBaljuReg::RegisterWelfareOrders()
{
    if (!CheckWelfareOrderRows()) {
        ShowMsg("오류가 존재합니다.");
        return;
    }
    const auto write = [this] {
        if (!CheckWelfareOrderRows()) throw Refusal("오류가 존재합니다.");
        orders_ = tenant().value("call sp_test_balju_temp(:work, :user)", {{"work", work_.key()}});
    };
    qsizetype orderedBefore = 0;
    const auto countOrdered = [&] {
        orderedBefore = tenant()
                            .query(R"(
            select from test_balju_temp
            where work_group_idx = :work and came_by_sheet(store_idx, chulgo_date_in, jaje_code_in, '복지카드'))",
                                   {{"work", work_.key()}})
                            .size();
    };
    if (inTransaction("%1", countOrdered) && ordering::links::mayOrderAgain(orderedBefore) &&
        agrees("저장하시겠습니까?") && inTransaction("%1", write))
        setStep(Registered);
}

} // namespace

QStringList ShowWelfareOrderRegister()
{
    TfmOatlineBaljuReg dialog;
    dialog.exec();
    return dialog.orders();
}
