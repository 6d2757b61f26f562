// Labels for goods: how many of each, then the job after the owner's label form.
#include "common/lookups.h"
#include "platform/print/printers.h"
#include "pos/goods/class_tree.h"
#include "pos/goods/labels.h"
#include "screen/filters/cascade_filter.h"
#include "screen/reports/report_windows.h"
#include "subjects/filters.h"

#include <QLabel>
#include <QProgressDialog>

namespace pos::goods {
namespace {

constexpr QSizeF goodsLabel(40, 80);

void drawLabel(printing::Canvas label, const db::Rows& form, const db::Row& goods)
{
    const int right = MmToPrinterPixels(goodsLabel.width());
    for (const db::Row& item : form) {
        const auto pixels = [&](const char* field) -> double {
            return MmToPrinterPixels(item.decimal(field).toDouble());
        };
        const QByteArray column = item.text("field_name").toUtf8();
        if (!goods.has(column)) continue;
        const QString value =
            item.text("is_number") == "N" ? goods.text(column) : goods.decimal(column).toString(0);
        if (item.text("is_barcode") == "N") {
            label.text({pixels("locate_x"), pixels("locate_y"), right - pixels("locate_x"), 0}, value,
                       {.size = item.decimal("font_size").toDouble(), .bold = true});
            continue;
        }
        const QRectF band(0, pixels("locate_y"), std::min<double>(pixels("locate_width"), right),
                          pixels("locate_height"));
        const QSizeF digits =
            label.text(band, value, {.size = 8, .align = Qt::AlignHCenter | Qt::AlignBottom, .bold = true});
        drawCentred(label, band.adjusted(0, 0, 0, -digits.height()), exactCode39(value));
    }
}

class TfmBarcodePrinter : public QDialog {
  public:
    TfmBarcodePrinter(QWidget* parent, const QString& owner, const QString& work)
        : QDialog(parent), owner_(owner)
    {
        QVBoxLayout* rows = beginDialog(*this, "TfmBarcodePrinter", "바코드 출력", {640, 480});
        printer_->setObjectName("LblPrint");
        printer_->setTextFormat(Qt::PlainText);
        rows->addWidget(inRow({new QLabel("프린터"), printer_, nullptr,
                               ui::makeButton("BtnPrinterSelect", "프린트 설정", [this] { setUp(); })}));
        rows->addWidget(framed("출력 목록", {list_}), 1);
        rows->addWidget(inRow({nullptr, ui::makeButton("BtnOK", "출력", [this] { printLabels(); }),
                               ui::makeButton("BtnCancel", "닫기", [this] { done(Rejected); })}));
        load(*list_, R"(
            select g.*, count_value from erp_goods_list_temp w join pi_master g using (prod_cd)
            where temp_idx = :work and store_idx = :owner and count_value > 0 order by prod_nm)",
             {{"owner", owner}, {"work", work}});
    }
    void reject() override {} // only its button closes it

  private:
    void setUp()
    {
        QString name = printer_->text();
        if (!ShowBarcodePrinterSetup(this, owner_, name)) return;
        printer_->setText(name);
        TDM::instance().IniInfo.WriteString("PRINTER", "BARCODE", name);
    }

    void printLabels()
    {
        if (list_->lineCount() == 0 || !IsServerConnected()) return;
        if (printer_->text().isEmpty()) return ShowMsg("프린터를 먼저 설정해주십시오.");
        const QString printer = findPrinter(printer_->text());
        if (printer.isEmpty())
            return ShowMsg("해당 프린터가 없거나 선택되지 않았습니다.\r프린터를 설정해주십시오.");
        const db::Rows form = readRowsToShow("select * from erp_printer_form where store_idx = :owner and "
                                             "gubun = 'GOOD_BARCODE' and use_yn = 'Y'",
                                             {{"owner", owner_}});
        if (form.isEmpty()) return ShowMsg("출력양식이 존재하지 않습니다.");
        if (!send(form, printer)) ShowMsg("출력에 실패하였습니다.");
    }

    bool send(const db::Rows& form, const QString& printer)
    {
        QProgressDialog progress("잠시만 기다리세요.", {}, 0, list_->lineCount() + 1, this);
        progress.setObjectName("StateProgress");
        progress.setWindowTitle("상품 바코드 출력");
        progress.setWindowModality(Qt::WindowModal);
        progress.setMinimumDuration(0);
        progress.setValue(0);
        printing::Document labels = labelDocument(progress.windowTitle(), goodsLabel);
        for (int line = 0; line < list_->lineCount(); ++line) { // in the order shown
            const db::Row goods = list_->model().row(line);
            for (int copy = 0; copy < goods.integer("count_value"); ++copy)
                drawLabel(labels.addPage(), form, goods);
            progress.setValue(line + 1);
        }
        return printing::send(labels, printer);
    }

    const QString owner_;
    QLabel* const printer_ = new QLabel(TDM::instance().IniInfo.ReadString("PRINTER", "BARCODE"));
    LiveGrid* const list_ = makeGrid("DBAdvGrid1", {{"PROD_NM", "상품명", grid::Text.wide(200)},
                                                    {"SPEC", "규격", grid::Text.wide(80)},
                                                    {"SAL_TOT_AMT", "판매가격", grid::Money},
                                                    {"BCD_NO", "바코드"},
                                                    {"COUNT_VALUE", "출력수량", grid::Money}});
};

MakeFilter classFilter(const QString& owner)
{
    const auto choices = [owner](int level, const QString& above) {
        return realClasses(owner, level, above, {.byName = true});
    };
    return [choices](FilterBar& bar) {
        return new CascadeFilter(bar, "class",
                                 {.label = {},
                                  .levels = {{"class_1", "OptionLarge", "대분류"},
                                             {"class_2", "OptionMiddle", "중분류"},
                                             {"class_3", "OptionSmall", "소분류"}},
                                  .choices = choices,
                                  .first = "선택하세요"});
    };
}

void scan(Filter& entry)
{
    ReportScreen& screen = ReportScreen::of(entry);
    const bool isMissing = !entry.text().isEmpty() && screen.grid().lineCount() > 0 &&
                           !screen.grid().goTo({{"bcd_no", entry.text()}});
    screen.setHeadline(isMissing ? "존재하지 않습니다." : "");
    entry.reset();
}

void openPrinter(ReportScreen& screen)
{
    if (screen.grid().lineCount() == 0 || !IsServerConnected()) return;
    const QString work = screen.work().key();
    if (ExecScalarInt("select count(*) from erp_goods_list_temp where temp_idx = :work and count_value > 0",
                      {{"work", work}}) <= 0)
        return ShowMsg("선택된 코드가 없습니다.");
    TfmBarcodePrinter(&screen, screen.valueOf("owner"), work).exec();
    screen.work().countAsRead(); // the numbers have served
}

// A barcode scanned into the wrong place must not become a number of labels.
bool isSensible(const db::Row&, const QString& typed)
{
    const db::Decimal labels = db::Decimal::parse(typed).value_or(0);
    if (labels.scale() == 0 && labels <= 9999) return true;
    ShowMsg("출력수량을 확인해주십시오.");
    return false;
}

} // namespace

void ShowGoodsBarcodePrint(QWidget* parent, const QString& owner)
{
    const Report goods{
        .name = "TfmGoodsBarcodePrint",
        .title = "상품 목록",
        .filters = {filter::text("barcode", "OptionBarcode", "바코드", {.onEnter = scan}), classFilter(owner),
                    filter::text("name", "OptionProdName", "상품명")},
        .lists = {{
            .name = "DBAdvGrid1",
            .title = "상품 목록",
            .columns = {{"PROD_CD", "상품코드", grid::Centre},
                        {"PROD_NM", "상품명", grid::Text.wide(260)},
                        {"SPEC", "규격"},
                        {"BCD_NO", "바코드", grid::Text.wide(150)},
                        {"SAL_TOT_AMT", "판매가격", grid::Money},
                        grid::Column("COUNT_VALUE", "출력수량", grid::Money).marked()},
            .statement = R"(
                select prod_cd, prod_nm, spec, bcd_no, sal_tot_amt, count_value
                from erp_goods_list_temp join pi_master using (prod_cd)
                where temp_idx = :work and store_idx = :owner and (strpos(upper(prod_nm), upper(:name)) > 0 or :name is null)
                  and (prod_l1_cd = :class_1 or :class_1 is null)
                  and (prod_l2_cd = :class_2) is not false and (prod_l3_cd = :class_3) is not false
                order by prod_nm)",
            .key = {"prod_cd"},
            .edits = {{.field = "COUNT_VALUE",
                       .write = "update erp_goods_list_temp set count_value = :value where temp_idx = :work "
                                "and prod_cd = :prod_cd",
                       .check = isSensible}},
        }},
        .actions = {{"BtnPrint", "출력", openPrinter}},
        .given = {{"owner", owner}},
        .searchButton = nullptr,
        .fillsAtOnce = true,
        .searchedBy = {"class"},
        .work = Work{.tables = {{"erp_goods_list_temp", "temp_idx"}},
                     .fill = R"(insert into erp_goods_list_temp (temp_idx, prod_cd)
                                select :work, prod_cd from pi_master where store_idx = :owner and bcd_no is not null)"},
    };
    ReportDialog dialog(
        Reports{.name = goods.name, .title = goods.title, .tabs = {goods}, .closeButton = "BtnOK"}, parent);
    Filter* entry = dialog.report().filters().find("barcode");
    const auto awaitScan = [entry] { entry->setFocus(); };
    QObject::connect(&dialog.report(), &ReportScreen::searched, entry, awaitScan);
    QObject::connect(&dialog.report().grid(), &LiveGrid::written, entry, awaitScan, Qt::QueuedConnection);
    QMetaObject::invokeMethod(entry, awaitScan, Qt::QueuedConnection);
    dialog.exec();
}

} // namespace pos::goods
