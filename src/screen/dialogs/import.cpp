#include "screen/dialogs/import.h"

#include "common/dm.h"
#include "common/login.h"
#include "platform/ui/button.h"
#include "platform/ui/desktop.h"
#include "platform/ui/html_label.h"
#include "platform/ui/look.h"
#include "platform/ui/message.h"
#include "platform/ui/window_size.h"
#include "screen/excel.h"
#include "screen/stored.h"

#include <QFileDialog>
#include <QFileInfo>
#include <QHBoxLayout>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <QLabel>

static const grid::Style red{
    .background = QColor(0xfb, 0xdd, 0xda), .text = ui::colour::warning, .bold = true};

static bool isGood(const db::Row& row)
{
    return row.text("faults").isEmpty();
}

static QList<db::Row> goodOf(const db::Rows& rows)
{
    QList<db::Row> good;
    for (const db::Row& row : rows)
        if (isGood(row)) good += row;
    return good;
}

std::function<grid::Style(const db::Row&)> redWhen(const char* flag)
{
    return [flag](const db::Row& row) { return row.flag(flag) ? red : grid::Style(); };
}

ImportPanel::ImportPanel(const Import& import, const db::Params& given)
    : QGroupBox("엑셀 IN"), import_(import), given_(given), grid_(new grid::Grid)
{
    setObjectName("PanelExcel");
    auto* rows = new QVBoxLayout(this);
    auto* bar = new QHBoxLayout;
    rows->addLayout(bar);
    const auto add = [bar](const char* name, const QString& caption, const std::function<void()>& press) {
        QPushButton* button = ui::makeButton(name, caption, press);
        bar->addWidget(button);
        return button;
    };
    choose_ = add("BtnExcelIn", "엑셀 IN", [this] { choose(); });
    save_ = add("BtnInsert", "저장", [this] { save(); });
    saveResult_ = add("BtnResultSave", import.texts.saveResult, [this] {
        ExportGridToExcel(import_.result.file.arg(QFileInfo(valueOf("file")).completeBaseName()) + ".xlsx",
                          import_.result.sheet, *grid_);
    });
    if (!import.form.file.isEmpty()) add("BtnSampleMake", "양식 출력", [this] { saveForm(); });
    if (import.stepsToFaults) {
        add("BtnUp", "위", [this] { stepToFault(-1); });
        add("BtnDown", "아래", [this] { stepToFault(1); });
    }
    bar->addSpacing(12);
    const QString names[] = {"전체", "정상", "오류"};
    for (int i = 0; i < 3; ++i) {
        bar->addWidget(new QLabel(names[i]));
        counts_[i] = ui::htmlLabel();
        counts_[i]->setObjectName("LblCount" + QString::number(i + 1));
        counts_[i]->setMinimumWidth(36);
        bar->addWidget(counts_[i]);
    }
    bar->addStretch();
    bar->addWidget(new QLabel(import.texts.note));

    grid::Columns columns = import.columns;
    QStringList head;
    for (const Import::Head& part : import.head)
        head += {part.label, '%' + part.name + '%'};
    for (int i = 0; grid::Column & column : columns) {
        if (column.field == "status")
            column.styled([](const db::Row& row) { return isGood(row) ? grid::Style() : red; });
        // The first row as in the sheet, so that a saved result can be read again.
        if (!head.isEmpty() && !column.caption.contains('|'))
            column.caption = head.value(i) + '|' + column.caption;
        ++i;
    }
    grid_->setObjectName("GridExcel");
    grid_->setColumns(columns);
    grid_->setKey({"line"});
    grid_->setSortable(false);
    grid_->model().setRowStyle(
        [](const db::Row& row) { return grid::Style{.text = isGood(row) ? QColor() : ui::colour::warning}; });
    connect(grid_, &grid::Grid::activated, this, [this](const db::Row& row) {
        if (import_.onRow && !isSaved_) import_.onRow(*this, row);
    });
    rows->addWidget(grid_, 1);
    display({});
}

void ImportPanel::choose()
{
    QFileDialog dialog(this, "엑셀 IN Open", {}, "EXCEL Files(*.xls *.xlsx)");
    dialog.setFileMode(QFileDialog::ExistingFile);
    if (dialog.exec() == QDialog::Accepted) read(dialog.selectedFiles().first());
}

void ImportPanel::read(const QString& path)
{
    lines_.clear();
    ofSheet_ = {{"file", QFileInfo(path).fileName()}};
    isSaved_ = false;
    display({});
    try {
        if (!take(office::readWorkbook(path).value(0))) return;
    } catch (const office::Error& error) {
        ShowMsg(error.message());
        return;
    }
    check();
    const auto faulty = rows().size() - goodOf(rows()).size();
    if (faulty > 0 && !import_.texts.found.isEmpty()) ShowMsg(import_.texts.found.arg(faulty));
}

bool ImportPanel::take(const office::Table& sheet)
{
    for (int column = 0; const Import::Head& head : import_.head) {
        if (sheet.cell(0, column++).trimmed() != head.label) return refuse("엑셀IN 형식이 아닙니다.");
        ofSheet_ += {head.name, sheet.cell(0, column++).trimmed()};
    }
    const bool isResult = sheet.name == import_.result.sheet,
               isOurs = isResult || !import_.form.file.isEmpty();
    const int first = isResult ? 1 + !import_.head.isEmpty() : import_.firstRow - 1;
    QList<Import::Field> places;
    for (const Import::Field& field : import_.fields)
        if (!isResult && !field.caption.isEmpty()) places += field;
    for (const grid::Column& column : import_.columns)
        if (isResult)
            places += Import::Field{column.field, column.caption.section('|', -1).replace('\n', ' ')};
    // Some write a title above the captions. A single one may also be a word of that title, or of the data.
    for (int row = first - 1; isOurs && row < first + 9; ++row) {
        const QStringList captions = sheet.rows.value(row);
        int found = 0, moved = 0;
        for (int i = 0; i < places.size(); ++i) {
            if (!captions.contains(places[i].caption)) continue;
            ++found;
            if (captions.value(i) != places[i].caption) ++moved;
        }
        if (moved > 0 && (found > 1 || row == first - 1)) return refuse("엑셀IN 형식이 아닙니다.");
        if (found > 1) break;
    }

    if (import_.accepts && !import_.accepts(*this, sheet)) return false;
    for (int row = first; row < sheet.rows.size(); ++row) {
        QStringList cells = sheet.rows[row];
        cells.replaceInStrings(QString(QChar::Null), QString()); // the database takes none
        if (cells.join("").trimmed().isEmpty()) continue;
        QVariantMap& line = lines_[row + 1] = {{"line", row + 1}, {"cells", cells}};
        for (int i = 0; i < places.size(); ++i)
            if (const QString text = cells.value(i).trimmed(); !text.isEmpty())
                line.insert(places[i].name, text);
    }
    if (lines_.isEmpty()) ShowMsg("자료가 없습니다.");
    return !lines_.isEmpty();
}

void ImportPanel::completeCodes()
{
    constexpr auto complete = R"(
        select ltrim(code, '0') as typed, min(code) as code from (%1) known (code)
        where code ~ '^0*[1-9][0-9]*$' group by 1 having count(distinct code) = 1 and min(code) like '0%')";
    for (const Import::Field& field : import_.fields) {
        if (!field.codes) continue;
        const QByteArray statement = QByteArray(complete).replace("%1", field.codes);
        QHash<QString, QString> codes;
        for (const db::Row& row :
             tenant().query(statement, collectValues(statement, {valuesOf(ofSheet_ + given_)})))
            codes.insert(row.text("typed"), row.text("code"));
        for (QVariantMap& line : lines_)
            if (const QString code = codes.value(line.value(field.name).toString()); !code.isEmpty())
                line[field.name] = code;
    }
}

void ImportPanel::amend(const db::Row& row, const QByteArray& field, const QString& value)
{
    lines_[row.integer("line")].insert(field, value.isEmpty() ? QVariant() : value);
    check();
}

void ImportPanel::showHead(const QString& text)
{
    setTitle(QString(text).replace('&', "&&"));
}

QString ImportPanel::valueOf(const QByteArray& name) const
{
    const db::Value value = valuesOf(ofSheet_ + given_)(name).value_or(db::Value());
    return value.isNull() ? QString() : QString::fromUtf8(value.text());
}

// Puts the tables in the place of their names.
db::Rows ImportPanel::run(QByteArray statement) const
{
    QByteArray fields = "line integer, cells text[]";
    for (const Import::Field& field : import_.fields)
        fields += ", \"" + field.name + "\" text";
    const auto place = [&statement](const QString& name, const QString& table) {
        statement = QString::fromUtf8(statement).split(QRegularExpression(name + "\\b")).join(table).toUtf8();
    };
    place(":good", "(select * from :checked_rows c where status = '정상')");
    place(":checked_rows",
          QString("(select c.*, coalesce(nullif(c.faults, ''), '정상') as status from (%1) c)")
              .arg(import_.check));
    place(":sheet", "(select * from jsonb_to_recordset(:sheet_rows::jsonb) as s (" + fields + "))");

    QJsonArray lines;
    for (const QVariantMap& line : lines_)
        lines += QJsonObject::fromVariantMap(line);
    const db::Params sheet{
        {"sheet_rows", QString::fromUtf8(QJsonDocument(lines).toJson(QJsonDocument::Compact))}};
    return tenant().query(statement, collectValues(statement, {valuesOf(sheet + ofSheet_ + given_)}));
}

static constexpr auto checkedRows = "select * from :checked_rows c order by line";

void ImportPanel::check()
{
    try {
        if (!IsServerConnected()) return display({});
        completeCodes();
        display(run(checkedRows));
    } catch (const db::Error& error) {
        display({});
        ShowFailure("데이터 조회에 실패하였습니다.", error);
    }
}

void ImportPanel::display(const db::Rows& rows)
{
    grid_->nameColumns([this](const QString& caption) {
        return grid::expand(caption, [this](const QByteArray& name) { return std::optional(valueOf(name)); });
    });
    grid_->setRows(rows);
    const int all = rows.size(), good = int(goodOf(rows).size());
    const int counts[] = {all, good, all - good};
    for (int i = 0; i < 3; ++i)
        counts_[i]->setText("<b>" + grid::Count.text(db::Decimal(counts[i])) + "</b>");
    save_->setEnabled(good > 0 || (all > 0 && !import_.texts.noneGood.isEmpty()));
    saveResult_->setEnabled(all > 0);
}

void ImportPanel::stepToFault(int step)
{
    for (int line = grid_->currentLine() + step; grid_->model().isData(line); line += step)
        if (!isGood(grid_->model().row(line))) return grid_->goTo(line);
}

void ImportPanel::save()
{
    const QList<db::Row> shown = goodOf(rows());
    const QString question =
        shown.size() < rows().size() ? import_.texts.despiteFaults : import_.texts.question;
    if (import_.confirm && !import_.confirm(*this)) return;
    if (shown.isEmpty()) return ShowMsg(import_.texts.noneGood);
    if ((!question.isEmpty() && !agrees(question)) || !IsServerConnected()) return;
    QString result;
    try {
        db::Transaction transaction(tenant());
        // In turn with the editors, and only the rows that the user has seen to be good.
        const QString owner = valueOf("owner");
        lockOwner(!owner.isEmpty() ? owner : IsStoreLogin() ? GetStoreIdx() : GetFranchiseIdx());
        const db::Rows checked = run(checkedRows);
        const QList<db::Row> good = goodOf(checked);
        if (!std::ranges::equal(good, shown, {}, &db::Row::index, &db::Row::index)) {
            display(checked);
            throw db::Error("확인한 뒤에 자료가 변경되었습니다. 목록을 확인해주십시오.");
        }
        if (import_.store)
            result = import_.store(good);
        else if (const db::Rows returned = run(import_.save); !returned.isEmpty())
            result = returned.text(0, 0);
        transaction.commit();
    } catch (const db::Error& error) {
        ShowFailure(import_.texts.failed, error);
        return;
    }
    isSaved_ = true;
    save_->setEnabled(false);
    choose_->setEnabled(!import_.importsOnce);
    emit saved(result);
    ShowMsg("저장에 성공하였습니다.");
}

void ImportPanel::saveForm()
{
    const office::Style label{.color = ui::colour::warning},
        marked{.color = ui::colour::warning, .background = Qt::yellow};
    office::Sheet sheet{.name = import_.form.sheet,
                        .header = QList<office::Row>(std::max(import_.firstRow - 1, 1))};
    for (const Import::Head& head : import_.head)
        sheet.header.first().cells +=
            QList<office::Cell>{{.content = head.label}, {.content = head.hint, .style = marked}};
    for (const Import::Field& field : import_.fields) {
        if (field.caption.isEmpty()) continue;
        sheet.columns += office::Column{.width = double(field.width)};
        sheet.header.last().cells +=
            office::Cell{.content = field.caption, .style = field.isMarked ? marked : label};
    }
    ExportWorkbookToExcel(import_.form.file + ".xlsx", {sheet});
}

std::optional<QString> showImport(const Import& import, const db::Params& given, QWidget* owner)
{
    std::optional<QString> result;
    QDialog dialog(owner ? owner : ui::windowInUse());
    dialog.setObjectName(import.name);
    dialog.setWindowTitle(import.title);
    auto* rows = new QVBoxLayout(&dialog);
    auto* panel = new ImportPanel(import, given);
    rows->addWidget(panel, 1);
    auto* foot = new QHBoxLayout;
    rows->addLayout(foot);
    if (import.foot) foot->addWidget(import.foot());
    foot->addStretch();
    foot->addWidget(ui::makeButton(import.closeButton, "닫기", [&] { dialog.accept(); }));
    QObject::connect(panel, &ImportPanel::saved, [&](const QString& saved) { result = saved; });
    ui::sizeWindow(dialog, {import.width, 600});
    dialog.exec();
    return result;
}
