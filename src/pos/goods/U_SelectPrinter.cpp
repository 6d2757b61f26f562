// The printer of goods labels, and the form that says what stands where on them.
#include "common/choices.h"
#include "common/lookups.h"
#include "platform/print/printers.h"
#include "pos/goods/labels.h"
#include "pos/goods/words.h"
#include "screen/reports/row_editor.h"

#include <QComboBox>
#include <QLabel>
#include <QMouseEvent>
#include <QPainter>

namespace pos::goods {
namespace {

// A label of 40 x 80 mm with the items of a form.
class Tag : public QWidget {
  public:
    static constexpr int scale = 5; // pixels per millimetre
    Tag()
    {
        setFixedSize(40 * scale, 80 * scale);
        setMouseTracking(true);
    }
    void showItems(const db::Rows& items, const QString& current = {})
    {
        items_ = items;
        current_ = current;
        update();
    }
    QLabel* position = nullptr; // of the mouse

  protected:
    void mouseMoveEvent(QMouseEvent* event) override
    {
        if (position)
            position->setText(
                QString("X=%1, Y=%2").arg(event->pos().x() / scale).arg(event->pos().y() / scale));
    }
    void paintEvent(QPaintEvent*) override
    {
        QPainter painter(this);
        painter.fillRect(rect(), Qt::white);
        painter.setPen(Qt::black);
        painter.drawRect(rect().adjusted(0, 0, -1, -1));
        painter.setBrush(Qt::black);
        painter.drawEllipse(QPoint(width() / 2, 0), 10, 10);
        for (const db::Row& item : items_) {
            const auto pixels = [&](const char* field) {
                return qRound(item.decimal(field).toDouble() * scale);
            };
            const bool isBarcode = item.text("is_barcode") != "N";
            QFont letters = font();
            letters.setPointSize(isBarcode ? 8 : std::max(1, item.integer("font_size")));
            letters.setStrikeOut(!isBarcode && !item.isYes("use_yn"));
            painter.setFont(letters);
            painter.setPen(item.text("field_name") == current_ ? Qt::red : Qt::black);
            if (isBarcode)
                drawSample(painter, pixels("locate_y"), pixels("locate_height"), item.text("use_yn") == "N");
            else
                painter.drawText(pixels("locate_x"), pixels("locate_y") + painter.fontMetrics().ascent(),
                                 item.text("caption"));
        }
    }

  private:
    void drawSample(QPainter& painter, int top, int height, bool isCrossed) const
    {
        const QString digits = "1234567890";
        const printing::BarCode code = exactCode39(digits);
        const QRect area(width() / 2 - code.width() / 2, top, code.width(), height);
        for (const auto& bar : code.bars())
            painter.fillRect(area.left() + bar.left, top, bar.width, height - painter.fontMetrics().height(),
                             painter.pen().color());
        painter.drawText(area, Qt::AlignHCenter | Qt::AlignBottom, digits);
        if (isCrossed)
            painter.drawLines(
                QList<QLine>{{area.topLeft(), area.bottomRight()}, {area.bottomLeft(), area.topRight()}});
    }

    db::Rows items_;
    QString current_;
};

QWidget* example()
{
    auto* tag = new Tag;
    tag->setFixedHeight(40 * Tag::scale);
    tag->showItems(db::Rows::of({"field_name", "caption", "is_barcode", "use_yn", "locate_x", "locate_y",
                                 "font_size", "locate_height"},
                                {{"1", "LEFT 5, TOP 6", "N", "Y", "5", "6", "10", "0"},
                                 {"2", "TOP 20, HEIGHT 15", "N", "Y", "5", "15", "9", "0"},
                                 {"3", "", "Y", "Y", "0", "20", "0", "15"}}));
    return framed("< 예시 >", {inRow({nullptr, tag, nullptr})});
}

// Returns the item that was saved, or "".
QString editItem(const QString& owner, const QString& item)
{
    const db::Rows catalogue = readRowsToShow(
        "select * from directory.edm_barcode_form where form_type = 'GOOD_BARCODE' order by seq_no");
    Choices items{{"", "선택하세요"}};
    for (const db::Row& row : catalogue)
        items += {row.text("field_code"), row.text("field_name")};
    const auto showKind = [&](Form& form) {
        const db::Rows chosen = catalogue.where("field_code", form.value("field_name"));
        form.setValue("is_barcode",
                      !chosen.isEmpty() && chosen.first().text("is_barcode") != "N" ? "Y" : "N");
        form.setValue("is_number", !chosen.isEmpty() && chosen.first().isYes("is_number") ? "Y" : "N");
    };
    // Of text items, of barcodes, or of both.
    const auto measure = [](const char* column, const char* object, const QString& label, int initial,
                            const QString& ofBarcodes) {
        return Field(column, object, label, Field::Number)
            .upTo(3)
            .initially(QString::number(initial))
            .closedWhen([=](const Form& form) {
                return form.value("field_name").isEmpty() || !ofBarcodes.contains(form.value("is_barcode"));
            });
    };
    const auto within = [](const char* column, int least, int most, const QString& label) {
        return Check{column,
                     [=](const Form& form) {
                         return !form.isEmpty(column) && form.number(column) >= least &&
                                form.number(column) <= most;
                     },
                     label + "를 확인해주십시오."};
    };
    const auto write = [](const Form& form) {
        const bool isBarcode = form.value("is_barcode") == "Y";
        db::Params row;
        for (const char* column : {"field_name", "locate_y", "is_number", "is_barcode", "use_yn"})
            row += {column, form.value(column)};
        for (const char* column : {"locate_x", "font_size"})
            row += {column, isBarcode ? 0 : form.number(column)};
        for (const char* column : {"locate_width", "locate_height"})
            row += {column, isBarcode ? form.number(column) : 0};
        if (form.isNew()) {
            form.rows().insert(row);
        } else {
            if (!form.hasChanged("field_name")) // another item has other measures
                row.removeIf([changed = form.values()](const db::Param& value) {
                    return !valueIn(changed, value.name);
                });
            form.rows().update(form.code(), row);
        }
        return form.value("field_name");
    };
    const DialogEditor editor{
        .name = "TfmBarcodePrinterReg",
        .title = "바코드 항목",
        .stored = Stored{.table = "erp_printer_form",
                         .code = "field_name",
                         .owner = {"store_idx", "owner"},
                         .parents = {"gubun"},
                         .write = write},
        .fields = {Field("field_name", "EditFieldName", "출력 항목", items).onChange(showKind),
                   Field("is_number", "OptionIsNumber", "", Field::Tick).unit("숫자형").readOnly(),
                   Field("is_barcode", "OptionIsBarcode", "", Field::Tick).unit("바코드").readOnly().beside(),
                   measure("locate_x", "EditLocateX", "LEFT mm", 1, "N"),
                   measure("locate_y", "EditLocateY", "TOP mm", 1, "NY"),
                   measure("font_size", "EditFontSize", "폰트 Size", 7, "N"),
                   measure("locate_width", "EditLocateWidth", "WIDTH mm", 40, "Y"),
                   measure("locate_height", "EditLocateHeight", "HEIGHT mm", 15, "Y"),
                   Field("use_yn", "EditUseYn", "사용여부", inUseOrNot)},
        .checks = {required("field_name", "출력 항목을 선택해주십시오."),
                   whenNew(unique("field_name", "이미 존재한 항목입니다.")),
                   within("locate_x", 0, 999, "LEFT mm"), within("locate_y", 0, 999, "TOP mm"),
                   within("font_size", 7, 15, "폰트 Size"), within("locate_width", 30, 999, "WIDTH mm"),
                   within("locate_height", 5, 999, "HEIGHT mm"),
                   required("use_yn", "사용여부를 확인해주십시오.")},
        .texts = {"", "등록작업에 실패하였습니다.\r중복여부를 확인하십시오.", "",
                  "수정작업에 실패하였습니다.\r중복여부를 확인하십시오."},
        .onOpen =
            [&](FormDialog& dialog) {
                showKind(dialog.form());
                dialog.add(example());
            },
    };
    return editRow(editor, item, {{"owner", owner}, {"gubun", "GOOD_BARCODE"}});
}

} // namespace

bool ShowBarcodePrinterSetup(QWidget* parent, const QString& owner, QString& printer)
{
    QDialog dialog(parent);
    QVBoxLayout* rows = beginDialog(dialog, "TfmSelectPrinter", "바코드 프린터 설정", {920, 540});
    auto* printers = new QComboBox;
    printers->setObjectName("PrintList");
    printers->setMinimumWidth(260);
    printers->addItems(QStringList{"선택하세요"} + printing::printerNames());
    printers->setCurrentText(findPrinter(printer));
    auto* tag = new Tag;
    tag->setObjectName("Image1");
    tag->position = new QLabel("X=0, Y=0 ");
    tag->position->setObjectName("InfoXY");

    constexpr grid::Format flag = grid::Centre.wide(64);
    LiveGrid* list = makeGrid("DBAdvGrid1",
                              {{"CAPTION", "출력항목", grid::Text.wide(90)},
                               {"LOCATE_X", "LEFT mm", grid::Count},
                               {"LOCATE_Y", "TOP mm", grid::Count},
                               {"FONT_SIZE", "폰트 크기", grid::Count},
                               {"IS_NUMBER", "숫자형", flag},
                               {"IS_BARCODE", "바코드형", flag},
                               {"LOCATE_WIDTH", "WIDTH mm", grid::Count},
                               {"LOCATE_HEIGHT", "HEIGHT mm", grid::Count},
                               {"USE_YN", "사용여부", flag}},
                              {"field_name"});
    const auto current = [=] {
        return list->currentRow() ? list->currentRow()->text("field_name") : QString();
    };
    const auto draw = [=] { tag->showItems(list->model().rows(), current()); };
    QObject::connect(list, &grid::Grid::currentRowChanged, tag, draw);
    QObject::connect(list, &grid::Grid::filled, tag, draw);
    const auto edit = [&](bool isNew) {
        if (!isNew && current().isEmpty()) return;
        if (const QString saved = editItem(owner, isNew ? QString() : current());
            !saved.isEmpty() && list->refresh())
            list->goTo({{"field_name", saved}});
    };
    const auto remove = [&] {
        const auto write = [&] {
            changeRow("delete from erp_printer_form where store_idx = :owner and gubun = 'GOOD_BARCODE' and "
                      "field_name = :item",
                      {{"owner", owner}, {"item", current()}});
        };
        if (!current().isEmpty() && agrees("삭제하시겠습니까?") &&
            writeFor(owner, "삭제에 실패하였습니다.", write))
            list->refresh();
    };
    const auto choose = [&] {
        printers->currentIndex() > 0 ? dialog.accept() : ShowMsg("프린터를 선택해주십시오.");
    };

    QWidget* form = framed("출력 설정", {inRow({ui::makeButton("BtnInsert", "신규", [&] { edit(true); }),
                                                ui::makeButton("BtnUPdate", "수정", [&] { edit(false); }),
                                                ui::makeButton("BtnDelete", "삭제", remove), nullptr}),
                                         framed("세부 내역", {list})});
    form->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Preferred);
    rows->addWidget(inRow({new QLabel("프린터"), printers, nullptr}));
    rows->addWidget(inRow({framed("미리보기", {tag, tag->position}), form}), 1);
    rows->addWidget(inRow({nullptr, ui::makeButton("BtnOK", "선택", choose),
                           ui::makeButton("BtnCancel", "취소", [&] { dialog.reject(); })}));
    load(*list, R"(
        select f.field_name, c.field_name as caption, locate_x, locate_y, font_size, locate_width, locate_height, use_yn,
               c.is_number, c.is_barcode
        from erp_printer_form f join directory.edm_barcode_form c on form_type = gubun and field_code = f.field_name
        where store_idx = :owner and gubun = 'GOOD_BARCODE' order by locate_y, seq_no)",
         {{"owner", owner}});
    if (dialog.exec() != QDialog::Accepted) return false;
    printer = printers->currentText();
    return true;
}

} // namespace pos::goods
