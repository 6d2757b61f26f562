#include "pos/tills/mover.h"

#include "platform/ui/button.h"
#include "platform/ui/window_size.h"

#include <QGroupBox>
#include <QVBoxLayout>

namespace pos::tills {

Mover::Mover(const Texts& texts, QWidget* parent) : Dialog(parent), header(new QHBoxLayout)
{
    setObjectName(texts.name);
    setWindowTitle(texts.title);
    auto* sides = new QHBoxLayout;
    for (const bool isRight : {false, true}) {
        grid::Grid* list = lists_[isRight] = new grid::Grid;
        list->setObjectName(isRight ? "GridRight" : "GridLeft");
        list->setColumns(
            {{"code", texts.codeCaption, grid::Centre}, grid::Column("name", texts.nameCaption).width(190)});
        list->setKey({"code"});
        auto* box = new QGroupBox(isRight ? texts.right : texts.left);
        (new QVBoxLayout(box))->addWidget(list);
        sides->addWidget(box, 1);
    }
    auto* arrows = new QVBoxLayout;
    arrows->addStretch();
    arrows->addWidget(ui::makeButton("BtnAdd", ">", [this] { move(true, false); }));
    arrows->addWidget(ui::makeButton("BtnAddAll", ">>", [this] { move(true, true); }));
    arrows->addWidget(ui::makeButton("BtnRemove", "<", [this] { move(false, false); }));
    arrows->addWidget(ui::makeButton("BtnRemoveAll", "<<", [this] { move(false, true); }));
    arrows->addStretch();
    sides->insertLayout(1, arrows);
    auto* buttons = new QHBoxLayout;
    buttons->addStretch();
    buttons->addWidget(ui::makeButton("BtnApply", "적용", [this] { apply(); }));
    buttons->addWidget(ui::makeButton("BtnClose", "닫기", [this] { close(); }));
    auto* rows = new QVBoxLayout(this);
    for (QLayout* row : {header, sides, buttons})
        rows->addLayout(row);
    ui::sizeWindow(*this, {820, 560});
}

void Mover::setRows(const db::Rows& rows)
{
    rows_ = rows;
    showRows();
}

QStringList Mover::moved(bool toRight) const
{
    return moves_.keys(toRight);
}

void Mover::move(bool toRight, bool all)
{
    const grid::Grid& from = *lists_[!toRight];
    const auto current = from.currentRow();
    if (!current) return;
    const QString code = current->text("code");
    for (const db::Row& row : from.model().rows())
        if (const QString other = row.text("code"); all || other == code) moves_[other] = toRight;
    showRows();
    lists_[toRight]->goTo({{"code", code}});
}

void Mover::showRows()
{
    QList<QStringList> sides[2];
    for (const db::Row& row : rows_)
        sides[moves_.value(row.text("code"), row.flag("is_right"))] +=
            QStringList{row.text("code"), row.text("name")};
    for (const bool isRight : {false, true})
        lists_[isRight]->setRows(db::Rows::of({"code", "name"}, sides[isRight]));
}

} // namespace pos::tills
