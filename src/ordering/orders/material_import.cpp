#include "ordering/orders/material_import.h"

#include "common/dm.h"
#include "platform/grid/grid.h"
#include "platform/office/reader.h"
#include "platform/office/workbook.h"
#include "platform/ui/button.h"
#include "platform/ui/look.h"
#include "platform/ui/message.h"
#include "screen/excel.h"

#include <QFileDialog>
#include <QFileInfo>
#include <QHBoxLayout>
#include <QLabel>

namespace ordering {

using grid::Column, grid::Text;

static grid::Style red(bool isWrong)
{
    return {.background = isWrong ? QColor(0xfb, 0xdd, 0xda) : QColor(),
            .text = isWrong ? ui::colour::warning : QColor(),
            .bold = isWrong};
}

static Column column(const char* field, const QString& caption, const grid::Format& format, const char* fault)
{
    return Column(field, caption, format).styled([fault](const db::Row& row) {
        return red(row.flag(fault));
    });
}

MaterialImport::MaterialImport(const QString& group)
    : QGroupBox("엑셀 IN"), group_(group), grid_(new grid::Grid)
{
    setObjectName("PanelExcel");
    auto* rows = new QVBoxLayout(this);
    auto* bar = new QHBoxLayout;
    rows->addLayout(bar);
    const auto add = [&](QPushButton* button) {
        bar->addWidget(button);
        return button;
    };
    add(ui::makeButton("BtnExcelIn", "엑셀 IN", [this] { choose(); }));
    apply_ = add(ui::makeButton("BtnInsert", "저장", [this] { apply(); }));
    saveResult_ = add(ui::makeButton("BtnResultSave", "결과 저장", [this] { saveResult(); }));
    add(ui::makeButton("BtnSampleMake", "양식 출력", [this] { saveTemplate(); }));
    bar->addSpacing(12);
    const QString names[] = {"전체", "정상", "오류"};
    for (int i = 0; i < 3; ++i) {
        bar->addWidget(new QLabel(names[i]));
        counts_[i] = new QLabel;
        counts_[i]->setObjectName("LblCount" + QString::number(i + 1));
        counts_[i]->setMinimumWidth(36);
        bar->addWidget(counts_[i]);
    }
    bar->addStretch();
    bar->addWidget(new QLabel("[ 검색순위 ] : 1. 제품코드, 2:바코드"));

    grid::Format amount = grid::Quantity.wide(70);
    amount.mostPlaces = 2;
    grid_->setObjectName("GridExcel");
    grid_->setColumns({Column("no", "번호", grid::Centre).width(70),
                       column("barcode", "입력바코드", Text.wide(160), "is_unknown"),
                       Column("code", "입력자재코드", grid::Centre),
                       column("quantity", "입력수량", amount, "is_no_quantity"),
                       column("status", "상태", Text.wide(160), "is_wrong"),
                       Column("jaje_code", "결과코드", grid::Centre).width(70),
                       Column("jaje_name", "결과자재명").width(258)});
    grid_->setSortable(false);
    rows->addWidget(grid_, 1);
    show({});
}

void MaterialImport::choose()
{
    QFileDialog dialog(this, "엑셀 IN Open", {}, "EXCEL Files(*.xls *.xlsx)");
    dialog.setFileMode(QFileDialog::ExistingFile);
    if (dialog.exec() == QDialog::Accepted) check(dialog.selectedFiles().first());
}

// The material is named by its code or else by its barcode, and must be one that is offered.
void MaterialImport::check(const QString& path)
{
    show({});
    if (!IsServerConnected()) return;
    QStringList numbers, barcodes, codes, quantities;
    try {
        const QList<office::Table> sheets = office::readWorkbook(path);
        const office::Table sheet = sheets.value(0);
        for (int row = 1; row < sheet.rows.size(); ++row) {
            if (sheet.rows[row].join("").trimmed().isEmpty()) continue;
            numbers += sheet.cell(row, 0).trimmed();
            barcodes += sheet.cell(row, 1).trimmed();
            codes += sheet.cell(row, 2).trimmed();
            quantities += sheet.cell(row, 3).trimmed();
        }
        path_ = path;
        show(tenant().query(R"(
            with offer as (
                select jaje_code, jaje_name, barcode_no from erp_jaje_master_temp where group_temp_idx = :group),
            by_barcode as (
                select barcode_no, min(jaje_code) as jaje_code, count(*) as count from offer group by barcode_no)
            select x.no, x.barcode, x.code, coalesce(amount::text, x.quantity) as quantity,
                   coalesce(nullif(concat_ws(',', material_fault, quantity_fault), ''), '정상') as status,
                   material_fault is not null as is_unknown, quantity_fault is not null as is_no_quantity,
                   coalesce(material_fault, quantity_fault) is not null as is_wrong, found.jaje_code, found.jaje_name
            from unnest(:numbers::text[], :barcodes::text[], :codes::text[], :quantities::text[])
                 with ordinality x (no, barcode, code, quantity, place)
            left join offer c on c.jaje_code = x.code
            left join by_barcode b on b.barcode_no = x.barcode
            cross join lateral (
                select case when c.jaje_code is not null then null when x.barcode is null then '바코드미기입'
                            when b.count is null then '바코드없음' when b.count > 1 then '바코드중복' end,
                       case when x.quantity is null then '수량미기입'
                            when replace(x.quantity, ',', '') !~ '^(\d{1,9}(\.\d*)?|\.\d+)$' then '수량오타' end
            ) f (material_fault, quantity_fault)
            cross join lateral (
                select case when quantity_fault is null
                            then trim_scale(round(replace(x.quantity, ',', '')::numeric, 2)) end) q (amount)
            left join offer found
                on material_fault is null and found.jaje_code = coalesce(c.jaje_code, b.jaje_code)
            order by x.place)",
                            {{"group", group_},
                             {"numbers", numbers},
                             {"barcodes", barcodes},
                             {"codes", codes},
                             {"quantities", quantities}}));
    } catch (const office::Error& error) {
        ShowMsg(error.message());
    } catch (const db::Error& error) {
        qWarning("import of %s: %s", qPrintable(path), error.what());
        ShowMsg("데이터 조회에 실패하였습니다.");
    }
}

int MaterialImport::correct() const
{
    int count = 0;
    for (const db::Row& row : grid_->model().rows())
        count += !row.flag("is_wrong");
    return count;
}

void MaterialImport::show(const db::Rows& rows)
{
    grid_->setRows(rows);
    const int all = rows.size(), good = correct();
    const int counts[] = {all, good, all - good};
    for (int i = 0; i < 3; ++i)
        counts_[i]->setText(QString("<b>%1</b>").arg(counts[i]));
    apply_->setEnabled(good > 0);
    saveResult_->setEnabled(all > 0);
}

// A material that is named twice receives both quantities.
void MaterialImport::apply()
{
    const bool hasFaults = correct() < grid_->model().rows().size();
    if (ShowMsg(hasFaults ? "오류가 존재합니다. 저장하시겠습니까?" : "저장하시겠습니까?", 2) != 1 ||
        !IsServerConnected())
        return;
    QStringList codes, quantities;
    for (const db::Row& row : grid_->model().rows()) {
        if (row.flag("is_wrong")) continue;
        codes += row.text("jaje_code");
        quantities += row.text("quantity");
    }
    try {
        db::Transaction transaction(tenant());
        tenant().exec(R"(
            update erp_jaje_master_temp o set unit_qty = o.unit_qty + x.quantity
            from (select code, sum(quantity) as quantity
                  from unnest(:codes::text[], :quantities::numeric[]) as u (code, quantity) group by code) x
            where o.group_temp_idx = :group and o.jaje_code = x.code)",
                      {{"group", group_}, {"codes", codes}, {"quantities", quantities}});
        transaction.commit();
    } catch (const db::Error& error) {
        ShowFailure("저장에 실패하였습니다.", error);
        return;
    }
    apply_->setEnabled(false);
    emit applied();
    ShowMsg("저장에 성공하였습니다.");
}

void MaterialImport::saveResult()
{
    ExportGridToExcel(QFileInfo(path_).completeBaseName() + "_결과물.xlsx", "엑셀IN결과물", *grid_);
}

void MaterialImport::saveTemplate()
{
    office::Row captions;
    for (const char* caption : {"번호", "바코드", "자재코드", "수량"})
        captions.cells += office::Cell{.content = caption, .style = {.color = ui::colour::warning}};
    captions.cells[1].style.background = Qt::yellow;
    ExportSheetToExcel("발주전표엑셀IN.xlsx",
                       {.name = "자재목록",
                        .columns = {{.width = 8}, {.width = 20}, {.width = 12}, {.width = 10}},
                        .header = {captions}});
}

} // namespace ordering
