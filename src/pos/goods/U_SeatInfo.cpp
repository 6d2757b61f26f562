#include "pos/goods/U_SeatInfo.h"

#include "components/controls/RkImgTable.h"
#include "pos/goods/words.h"

#include <QButtonGroup>
#include <QRadioButton>

namespace pos::goods {

static bool ChooseDesign(QWidget* parent, Seat& seat)
{
    QDialog dialog(parent);
    QVBoxLayout* rows = beginDialog(dialog, "TfmSelectDesignTable", "디자인 선택");
    QButtonGroup shapes, colours;
    const auto sample = [](int design, int colour, QSize size) {
        auto* table = new TRkImgTable;
        table->SetDesignStyle(design);
        table->SetColorStyle(colour);
        table->setFixedSize(size);
        return table;
    };
    const auto sizeOf = [](int design) { return QSize(131, design == Box ? 66 : 98); };
    const auto choice = [](QButtonGroup& group, const QString& name, int id, const QString& caption,
                           TRkImgTable* picture) {
        auto* cell = new QWidget;
        auto* column = new QVBoxLayout(cell);
        column->setContentsMargins(2, 2, 2, 2);
        auto* button = new QRadioButton(caption);
        button->setObjectName(name + QString::number(id));
        group.addButton(button, id);
        QObject::connect(picture, &QAbstractButton::clicked, button, &QAbstractButton::click);
        column->addWidget(picture, 1, Qt::AlignCenter);
        column->addWidget(button, 0, Qt::AlignHCenter);
        return cell;
    };
    QList<QWidget*> swatches;
    for (int colour = 1; colour <= 10; ++colour)
        swatches +=
            choice(colours, "SelectColor", colour, QString::number(colour), sample(Box, colour, {40, 30}));
    TRkImgTable* preview = sample(seat.design, seat.colour, sizeOf(seat.design));
    preview->setObjectName("SampleTable");
    preview->SetTexts({.Text1 = "테이블 1", .Text2 = "12:30", .Text4 = "4명", .Text5 = "38,000"});
    rows->addWidget(inRow(
        {framed(
             "테이블 형태",
             {inRow({choice(shapes, "SelectStyle", Box, "사각테이블", sample(Box, 0, sizeOf(Box))),
                     choice(shapes, "SelectStyle", Round, "원형테이블", sample(Round, 0, sizeOf(Round)))})}),
         framed("미리보기", {inRow({nullptr, preview, nullptr})})}));
    rows->addWidget(framed("테이블 색상", {inRow(swatches)}));
    rows->addWidget(inRow({nullptr, ui::makeButton("BtnOK", "저장", [&] { dialog.accept(); }),
                           ui::makeButton("BtnClose", "닫기", [&] { dialog.reject(); })}));
    shapes.button(seat.design)->setChecked(true);
    colours.button(std::clamp(seat.colour, 1, 10))->setChecked(true);
    QObject::connect(&colours, &QButtonGroup::idClicked, preview, &TRkImgTable::SetColorStyle);
    QObject::connect(&shapes, &QButtonGroup::idClicked, preview, [&](int design) {
        preview->SetDesignStyle(design);
        preview->setFixedSize(sizeOf(design));
    });
    if (dialog.exec() != QDialog::Accepted) return false;
    seat.design = shapes.checkedId();
    seat.colour = colours.checkedId();
    return true;
}

bool ShowSeatInfo(QWidget* parent, Seat& seat)
{
    Seat changed = seat;
    const auto design = [&](Form& form) {
        if (changed.design == FloorIcon) return ShowMsg("층에서는 디자인을 선택할 수 없습니다.");
        if (ChooseDesign(form.window(), changed)) form.setValue("design", QString::number(changed.design));
    };
    auto* form =
        new Form({Field("code", "EditFloorTableNo", "코         드", 10).initially(seat.code).readOnly(),
                  Field("name", "EditTblNM", "좌  석  명").initially(seat.name),
                  Field("design", "EditDesignCD", "디  자  인", 2)
                      .initially(QString::number(seat.design))
                      .filledBy("BtnDesign", "선택", design),
                  Field("use", "EditTblGB", "주문여부", Choices{{"Y", "가능"}, {"N", "불가능"}})
                      .initially(seat.isUsed ? "Y" : "N")},
                 {required("name", "명칭을 확인해주십시오.")});
    ui::Dialog dialog(parent);
    QVBoxLayout* rows = beginDialog(dialog, "TfmSeatInfo", "좌석정보");
    rows->addWidget(form);
    QPushButton* ok = ui::makeButton("BtnOK", "저장", [&] {
        form->setValue("name", form->value("name"));
        if (form->check()) dialog.accept();
    });
    rows->addWidget(inRow({nullptr, ok, ui::makeButton("BtnClose", "닫기", [&] { dialog.close(); })}));
    ok->setDefault(true);
    form->focus("name");
    if (dialog.exec() != QDialog::Accepted) return false;
    changed.name = form->value("name");
    changed.isUsed = form->value("use") == "Y";
    seat = changed;
    return true;
}

} // namespace pos::goods
