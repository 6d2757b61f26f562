#include "common/dm.h"
#include "common/franchise_group.h"
#include "common/login.h"
#include "common/switches.h"
#include "master/materials/material_dialogs.h"
#include "platform/grid/grid.h"
#include "platform/office/reader.h"
#include "platform/ui/button.h"
#include "platform/ui/look.h"
#include "platform/ui/message.h"
#include "platform/ui/window_size.h"
#include "screen/stored.h"
#include "subjects/info_popups.h"

#include <QFileDialog>
#include <QHBoxLayout>
#include <QProgressBar>

static const QString otherFormat = "형식 또는 데이터가 다릅니다.";

TfmJajeMasterExcelIn::TfmJajeMasterExcelIn(QWidget* owner)
    : QDialog(owner),
      grid_(new grid::Grid),
      gauge_(new QProgressBar),
      update_(ui::makeButton("BtnUpdate", "업데이트 진행", [this] { updateMaterials(); }))
{
    setObjectName("TfmJajeMasterExcelIn");
    setWindowTitle("자재마스터 엑셀 IN (업데이트)");
    auto* rows = new QVBoxLayout(this);
    auto* bar = new QHBoxLayout;
    rows->addLayout(bar);
    rows->addWidget(grid_, 1);
    bar->addWidget(ui::makeButton("BtnExcelOpen", "엑셀 열기", [this] {
        const QString path = QFileDialog::getOpenFileName(this, "Open file", {}, "All files(*.*)");
        if (!path.isEmpty()) read(path);
    }));
    bar->addWidget(update_);
    bar->addWidget(gauge_, 1);
    bar->addWidget(
        ui::makeButton("BtnTableInfo", "테이블구조", [this] { ShowTableInfoView(this, "ECM_JAJE_MASTER"); }));
    bar->addWidget(ui::makeButton("BtnClose", "닫기", [this] { accept(); }));
    update_->setEnabled(false);
    grid_->setObjectName("GridExcel");
    grid_->setSortable(false);
    ui::sizeWindow(*this, {900, 560});
}

void TfmJajeMasterExcelIn::read(const QString& path)
{
    columns_.clear();
    lines_.clear();
    isWritten_ = false;
    update_->setEnabled(false);
    grid_->clear();
    try {
        lines_ = office::readWorkbook(path).value(0).rows;
    } catch (const office::Error& error) {
        ShowMsg(error.message());
        return;
    }
    grid::Columns shown;
    QStringList fields;
    for (const QString& caption : lines_.isEmpty() ? QStringList() : lines_.takeFirst()) {
        columns_ += caption.trimmed().toLower();
        fields += "cell" + QString::number(fields.size());
        shown += grid::Column(fields.last().toLatin1(), caption.trimmed());
    }
    if (columns_.value(0) != "jaje_code") return ShowMsg(otherFormat);
    for (QStringList& line : lines_) {
        line.resize(columns_.size());
        for (QString& cell : line)
            cell = cell.trimmed();
    }
    lines_.removeIf([](const QStringList& line) { return line.first().isEmpty(); });
    shown.first().styled(
        [this](const db::Row&) { return grid::Style{.text = isWritten_ ? ui::colour::accent : QColor()}; });
    grid_->setColumns(shown);
    grid_->setFrozen(1);
    grid_->setRows(db::Rows::of(fields, lines_));
    update_->setEnabled(true);
}

// The columns that a sheet may change, and their types.
static QHash<QString, QByteArray> openColumns()
{
    QHash<QString, QByteArray> columns;
    for (const db::Row& row : tenant().query(R"(
            select attname, format_type(atttypid, null) as type from pg_attribute
            where attrelid = 'ecm_jaje_master'::regclass and attnum > 0 and not attisdropped
              and attname not in ('franchise_idx', 'jaje_code', 'upd_dt', 'image'))"))
        columns.insert(row.text("attname"), row.text("type").toLatin1());
    return columns;
}

static QString valueOf(const QString& cell, const QString& column, bool isNumber, const QString& material)
{
    const auto number = db::Decimal::parse(cell);
    if (cell.isEmpty() ? column == "jaje_name" || column == "jaje_l1_cd" : isNumber && !number)
        throw Refusal(QString("%1\r%2 %3: '%4'").arg(otherFormat, material, column.toUpper(), cell));
    // A spreadsheet makes 1 of a typed 001.
    const bool isKey =
        column == "center_code" || column == "course_code" || (column == "jaje_acronym" && HasSubCenters());
    return isNumber && number ? number->toString() : isKey && number ? cell.rightJustified(3, '0') : cell;
}

void TfmJajeMasterExcelIn::write()
{
    const QHash<QString, QByteArray> open = openColumns();
    for (const QString& column : columns_.mid(1))
        if (!open.contains(column) || columns_.count(column) > 1) throw Refusal(otherFormat);

    const QString franchise = GetFranchiseIdx();
    const bool isMember = GetFranchiseGroupRole() == "S";
    QList<QStringList> values(columns_.size());
    for (const QStringList& line : lines_) {
        const QString& code = line.first();
        if (isMember && code.toInt() > 20000) throw Refusal("통합 코드는 수정할 수 없습니다.");
        values[0] += code;
        for (int i = 1; i < columns_.size(); ++i)
            values[i] += valueOf(line[i], columns_[i], open[columns_[i]] != "text", code);
    }
    const QStringList& codes = values.first();
    db::Params params{{"franchise", franchise}, {"codes", codes}};
    QByteArray changes, lists, names;
    for (int i = 1; i < columns_.size(); ++i) {
        const QByteArray name = "column" + QByteArray::number(i), list = "values" + QByteArray::number(i);
        params += {{name, db::Name(columns_[i])}, {list, values[i]}};
        // Other codes keep the zeros that they have.
        changes += ", :" + name + " = ";
        changes += open[columns_[i]] == "text" ? "case when ltrim(m.:" + name + ", '0') = s.:" + name +
                                                     " then m.:" + name + " else s.:" + name + " end"
                                               : "s.:" + name;
        lists += ", :" + list + "::text[]::" + open[columns_[i]] + "[]";
        names += ", :" + name;
    }
    db::Transaction transaction(tenant());
    lockOwner(franchise);
    // Of a material that stands there twice the last line counts.
    tenant().exec("update ecm_jaje_master m set upd_dt = sysdate()::date" + changes +
                      " from (select distinct on (code) * from unnest(:codes::text[]" + lists +
                      ") with ordinality s (code" + names +
                      ", line) order by code, line desc) s"
                      " where m.franchise_idx = :franchise and m.jaje_code = s.code",
                  params);
    gauge_->setValue(gauge_->maximum());
    if (columns_.contains("jaje_name") && !tenant()
                                               .query(R"(
            select from ecm_jaje_master where franchise_idx = :franchise
            group by jaje_name having count(*) > 1 and bool_or(jaje_code = any(:codes)))",
                                                      {{"franchise", franchise}, {"codes", codes}})
                                               .isEmpty())
        throw Refusal("중복되는 자재명이 있습니다.");
    transaction.commit();
}

void TfmJajeMasterExcelIn::updateMaterials()
{
    if (!IsServerConnected()) return;
    gauge_->setMaximum(std::max(1, int(lines_.size())));
    try {
        write();
        isWritten_ = true;
    } catch (const Refusal& refusal) {
        ShowMsg(refusal.message());
    } catch (const db::Error& error) {
        ShowFailure("%1", error);
    }
    gauge_->reset();
    update_->setEnabled(false);
    grid_->update();
}
