#include "screen/row_editor.h"

#include "common/dm.h"
#include "common/franchise_group.h"
#include "common/login.h"
#include "platform/db/table.h"
#include "platform/ui/look.h"
#include "platform/ui/message.h"
#include "screen/report.h"

#include <QPushButton>
#include <QVBoxLayout>

static QList<Check> checksOf(const RowEditor& editor)
{
    const auto isCodeFree = [&editor](const Form& form) {
        return tenant()
            .query("select from :table where franchise_idx = :franchise and :column = :code",
                   {{"table", db::Name(editor.table)},
                    {"column", db::Name(editor.code)},
                    {"franchise", GetFranchiseIdx()},
                    {"code", form.value(editor.code)}})
            .isEmpty();
    };
    return QList<Check>{required(editor.code, "신규등록 버튼을 클릭하세요.")} + editor.checks +
           QList<Check>{
               whenNew({editor.code, isCodeFree, editor.codeTaken + "\r신규버튼을 다시 클릭해 주세요."})};
}

QByteArray fieldsOf(const RowEditor& editor)
{
    QByteArrayList columns;
    for (const Field& field : editor.fields)
        if (field.type.kind != Field::Secret) columns += field.column;
    return columns.join(", ");
}

grid::Columns columnsOf(const RowEditor& editor, int shown)
{
    grid::Columns columns{{"ROWNUM", "순번", grid::Count}};
    for (const Field& field : editor.fields) {
        if (field.isUnlisted || field.type.kind == Field::Secret) continue;
        grid::Column column(field.column, field.label);
        if (field.column == editor.code)
            column
                .styled([](const db::Row&) { return grid::Style{.text = ui::colour::accent, .bold = true}; })
                .format = grid::Centre;
        for (const Choice& choice : field.type.choices)
            column.codes += grid::Code{choice.code, choice.text};
        if (!column.codes.isEmpty()) column.otherCode = column.codes.last().name;
        if (shown-- <= 0) column.exportOnly();
        columns += column;
    }
    return columns;
}

RowEditorPanel::RowEditorPanel(const RowEditor& editor, ReportScreen& screen, int list)
    : editor_(editor),
      screen_(screen),
      list_(list),
      form_(new Form(editor.fields, checksOf(editor))),
      new_(new QPushButton("신규등록")),
      save_(new QPushButton)
{
    setTitle("* [신규등록] 버튼을 클릭하시면 신규등록 폼으로 변경됩니다.");
    auto* rows = new QVBoxLayout(this);
    rows->addWidget(form_);
    auto* buttons = new QHBoxLayout;
    buttons->setContentsMargins(9, 0, 9, 0);
    buttons->addStretch(1);
    buttons->addWidget(new_);
    buttons->addWidget(save_);
    rows->addLayout(buttons);
    rows->addStretch(1);
    new_->setObjectName(editor.newButton);
    save_->setObjectName(editor.saveButton);
    new_->setEnabled(!editor.codes.ofGroup || GetFranchiseGroupRole() != "S");
    connect(new_, &QPushButton::clicked, this, &RowEditorPanel::startNew);
    connect(save_, &QPushButton::clicked, this, &RowEditorPanel::save);

    const grid::Grid& grid = screen.grid(list);
    const auto show = [this](const db::Row& row) {
        form_->load(row);
        showMode();
    };
    connect(&grid, &grid::Grid::activated, this, show);
    connect(&grid, &grid::Grid::clicked, this, [this, show](const db::Row& row, const QByteArray& field) {
        if (field.toLower() == editor_.code) show(row);
    });
    connect(&grid, &grid::Grid::currentRowChanged, form_, &Form::clear);
    showMode();
}

void RowEditorPanel::showMode()
{
    save_->setText(form_->isNew() ? "저장" : "수정");
}

void RowEditorPanel::startNew()
{
    if (!IsServerConnected()) return;
    form_->startNew();
    form_->setValue(editor_.code, nextCode());
    showMode();
    form_->focusFirst();
}

// Only a proposal: two users may get the same, and the second to save is told.
QString RowEditorPanel::nextCode() const
{
    const bool isMaster = editor_.codes.ofGroup && GetFranchiseGroupRole() == "M";
    const int first = isMaster ? 101 : 1;
    const QString highest = tenant().value(
        R"(select max(:code::integer) from :table
           where franchise_idx = :franchise and :code::integer between :first and :last)",
        {{"code", db::Name(editor_.code)},
         {"table", db::Name(editor_.table)},
         {"franchise", GetFranchiseIdx()},
         {"first", first},
         {"last", isMaster ? 999 : editor_.codes.last}});
    return QString::number(highest.isEmpty() ? first : highest.toInt() + 1).rightJustified(3, '0');
}

void RowEditorPanel::write(const Form& form)
{
    const db::Params key{{"franchise_idx", GetFranchiseIdx()}, {editor_.code, form.value(editor_.code)}};
    const QString now = GetServerDate().toString("yyyy-MM-dd HH:mm:ss");
    db::Params values = form.values();
    for (const QByteArray& column : editor_.changedAt + (form.isNew() ? editor_.createdAt : QByteArrayList()))
        values += {column, now};
    if (form.isNew())
        db::insertRow(tenant(), editor_.table, key + values);
    else if (db::updateRows(tenant(), editor_.table, key, values) == 0)
        throw db::Error("the row is gone");
    if (editor_.alsoSave) editor_.alsoSave(form, values);
}

void RowEditorPanel::save()
{
    if (!form_->check() || !IsServerConnected()) return;
    const QString what = form_->isNew() ? "저장" : "수정", code = form_->value(editor_.code);
    const auto written = [this](Form& form) {
        write(form);
        return true;
    };
    if (!saveForm(*form_, written, "데이터 " + what + "에 실패하였습니다." + editor_.reason)) return;
    ShowMsg("데이터 " + what + "에 성공하였습니다.");
    screen_.search();
    screen_.grid(list_).goTo({{editor_.code, code}});
    if (new_->isEnabled()) startNew();
}
