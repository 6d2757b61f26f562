// The price label of one of a store's own materials, after the store's layout for its kind.
#include "common/lookups.h"
#include "platform/print/preview.h"
#include "platform/print/printers.h"
#include "pos/goods/labels.h"
#include "pos/goods/words.h"

namespace pos::goods {

static printing::Document ComposeLabel(const launch::PriceLabel& label)
{
    constexpr double width = 245, height = 401, letters = 6.5; // points: lines of 21 pixels
    const db::Rows found = readRowsToShow(R"(
        select greatest(mat_in_consumer_money, 0) as consumer, b.*
        from erp_material_input m left join erp_barcode_information b on b.store_idx = m.store_idx and bar_kind = mat_in_bar_kind
        where m.store_idx = :store and mat_in_cd = :material)",
                                          {{"store", label.store}, {"material", label.material.trimmed()}});
    const auto of = [&](const char* column) {
        return found.isEmpty() ? 0 : int(found.first().decimal(column).toInteger());
    };
    const bool isLarge = found.isEmpty() || of("bar_kind") == 1;

    printing::Document document = labelDocument("바코드 출력", QSizeF(width, height) / pixelsPerMm);
    printing::Canvas canvas = document.addPage();
    const auto write = [&](QPointF at, const QString& text, Qt::Alignment align = Qt::AlignLeft) {
        canvas.text({at, QSizeF(width - at.x(), 0)}, text,
                    {.size = letters, .align = align | Qt::AlignTop, .fixedPitch = true});
    };
    if (isLarge) write({0, 235}, label.name.trimmed(), Qt::AlignHCenter);
    const QRectF bars(0, (isLarge ? 280 : 286) + of("bar_top"), width,
                      (isLarge ? 50 : 30) + of("bar_height"));
    drawCentred(canvas, bars, exactCode39(label.barcode.trimmed()));
    write({0, bars.bottom() + 5}, label.barcode.trimmed(), Qt::AlignHCenter);
    if (of("bar_mat_yn") == 1)
        write(QPoint(100 + of("bar_mat_x"), 2 + of("bar_mat_y")), label.material.trimmed());

    const QPoint consumer(of("bar_consumer_x"), of("bar_consumer_y")),
        sale(of("bar_sale_x"), of("bar_sale_y"));
    write(consumer + (isLarge ? QPoint(40, 90) : QPoint(30, 25)),
          "ORIG ₩ " + (found.isEmpty() ? QString() : found.first().decimal("consumer").toString(0)));
    write(sale + (isLarge ? QPoint(40, 135) : QPoint(30, 55)), "NOW  ₩ " + label.price);
    if (of("bar_line_yn") == 1)
        canvas.fill((isLarge ? QRect(110, 100, 91, 2) : QRect(100, 35, 100, 1))
                        .translated(consumer + QPoint(of("bar_line_x"), 0)));
    return document;
}

bool ShowBarCodePrint(QWidget* parent, const launch::PriceLabel& label)
{
    if (label.material.trimmed().isEmpty()) ShowMsg("자재를 선택하여 주십시요.");
    QDialog dialog(parent);
    QVBoxLayout* rows = beginDialog(dialog, "TfmBarCodePrint", "바코드 출력", {620, 480});
    auto* view = new printing::PageView;
    view->setObjectName("Image1");
    view->setMinimumWidth(280);
    view->setDocument(ComposeLabel(label));
    auto* form = new Form({Field("barcode", "EditBar", "바코드번호").initially(label.barcode).readOnly(),
                           Field("name", "EditMatNM", "자재명").initially(label.name).readOnly(),
                           Field("price", "EditCost", "판매단가").initially(label.price).readOnly(),
                           Field("copies", "EditRoof", "출력매수", Field::Number)
                               .upTo(4)
                               .initially(QString::number(label.copies))});
    form->setMinimumWidth(280);
    const auto printAll = [&] {
        if (!form->check()) return;
        for (int copy = 0; form->number("copies") > copy; ++copy)
            if (!printing::send(view->document(), printing::defaultPrinter()))
                return ShowMsg(printing::printerNames().isEmpty() ? "프린터가 없습니다."
                                                                  : "출력에 실패하였습니다.");
        dialog.accept();
    };
    rows->addWidget(inRow({view, form}), 1);
    rows->addWidget(inRow({nullptr, ui::makeButton("bsSkinButton1", "출력", printAll),
                           ui::makeButton("bsSkinButton2", "종료", [&] { dialog.reject(); })}));
    form->focus("copies");
    return dialog.exec() == QDialog::Accepted;
}

} // namespace pos::goods
