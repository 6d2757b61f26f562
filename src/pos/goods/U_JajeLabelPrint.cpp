// The labels that the food law asks for, for materials that were ordered.
#include "platform/print/printers.h"
#include "platform/ui/window_size.h"
#include "pos/goods/labels.h"
#include "pos/goods/words.h"
#include "screen/reports/report_windows.h"
#include "subjects/filters.h"

namespace pos::goods {
namespace {

constexpr QSizeF foodLabel(68, 60);

// Returns where its last line ends.
double DrawMaterialLabel(printing::Canvas canvas, const db::Row& label, double scale)
{
    const double mm = MmToPrinterPixels(1), gap = 2, width = 59 * mm, edge = 67;
    const printing::Style plain{.size = 5 * scale, .wrap = true};
    double y = 2 * mm;
    const auto put = [&](double from, double to, const QString& text, const printing::Style& style) {
        return canvas.text({from * mm, y, (to - from) * mm, 0}, text, style).height();
    };
    const auto line = [&](const QString& text) { y += put(1, edge, text, plain) + gap; };
    const auto pair = [&](const QString& left, double middle, const QString& right) {
        y += std::max(put(1, middle - 1, left, plain), put(middle, edge, right, plain)) + gap;
    };
    const auto block = [&](const QString& text) { y += put(1, 60, text.trimmed(), plain) + gap; };
    y += put(19, edge, "식품위생법에 의한 한글표시사항", plain) + gap;
    pair("제품명: " + label.text("jaje_name"), 36, "중량: " + label.text("standard_type"));
    line("식품유형: " + label.text("jaje_l1_nm"));
    y += put(1, edge, "유통기한: " + label.text("expiry"), {.size = 7 * scale, .bold = true}) + gap;
    block("원재료명 및 함량: " + label.text("materials"));
    if (const QString notice = label.text("box_text").trimmed(); !notice.isEmpty()) {
        const double top = y + 1;
        y = top + gap;
        y += put(3, 60, notice, plain) + gap;
        canvas.frame({2 * mm, top, width, y - top});
        y += 2 * gap;
    }
    block(label.text("sales_type_txt") + ": " + label.text("sales_text"));
    pair("반품 및 교환: " + label.text("banpum"), 30, "보관조건: " + label.text("keep_condition"));
    pair("포장재질: " + label.text("pack_type"), 30, "부정불량식품신고: " + label.text("fail_tel"));
    line("소비자상담실: " + label.text("counseling_tel"));
    block("보관 및 취급 시 주의사항: " + label.text("jaje_note"));
    block("영양성분:" + label.text("nutrient") + "/1회제공량당함량:" + label.text("suger"));
    return y;
}

// Long texts make all letters smaller: nothing may be missing.
printing::Document labelOf(const db::Row& material)
{
    for (double scale = 1;; scale *= 0.95) {
        printing::Document label = labelDocument("제품라벨출력", foodLabel);
        if (DrawMaterialLabel(label.addPage(), material, scale) <= MmToPrinterPixels(foodLabel.height()) ||
            scale < 0.2)
            return label;
    }
}

void PrintMaterialLabels(ReportScreen& screen)
{
    if (screen.grid().lineCount() == 0) return;
    const QList<db::Row> ticked = screen.grid().model().tickedRows();
    const QString printer = screen.valueOf("printer");
    if (ticked.isEmpty()) return ShowMsg("선택한 제품이 없습니다.");
    if (printer.isEmpty()) return ShowMsg("프린터가 없습니다.");
    for (const db::Row& material : ticked) {
        const int copies = int(material.decimal("jaje_qty").toInteger(db::Rounding::HalfEven));
        if (material.text("print_type") == "OK" && copies > 0 &&
            !printing::send(labelOf(material), printer, copies))
            return ShowMsg("출력중 오류 발생:" + material.text("jaje_name"));
    }
    screen.grid().model().tickAll(false);
    screen.refresh();
}

Filter* printerFilter(FilterBar& bar)
{
    Choices printers;
    for (const QString& name : printing::printerNames())
        printers += {name, name};
    const QString stored =
        findPrinter(TDM::instance().IniInfo.ReadString("PRINTER", "JAJE_LABEL", "Citizen CL-S400DT"));
    Filter* printer = filter::choice("printer", "OptionPrinters", "프린터", printers,
                                     stored.isEmpty() ? printing::defaultPrinter() : stored)(bar);
    const auto remember = [printer] {
        if (!printer->code().isEmpty())
            TDM::instance().IniInfo.WriteString("PRINTER", "JAJE_LABEL", printer->code());
    };
    QObject::connect(printer, &Filter::changed, printer, remember);
    remember();
    return printer;
}

} // namespace

void ShowJajeLabelPrint(QWidget* parent, const QList<launch::LabelledMaterial>& materials)
{
    QStringList codes, quantities;
    for (const launch::LabelledMaterial& material : materials) {
        codes += material.code;
        quantities += material.quantity.toString();
    }
    Choices copies{{"+0", "출력수량"}, {"+1", "출력수량 + 1장"}}, days{{"0", "오늘"}};
    for (int count = 1; count <= 10; ++count)
        copies += {QString::number(count), QString("%1장").arg(count)};
    for (const int count : {1, 2, 3, 4, 5, 6, 30, 45, 90})
        days += {QString::number(count), QString("오늘 + %1").arg(count)};
    const auto ticking = [](bool on) {
        return [on](ReportScreen& screen) { screen.grid().model().tickAll(on); };
    };
    const Report labels{
        .name = "TfmJajeLabelPrint",
        .title = "자재 라벨 출력",
        .filters = {printerFilter, filter::choice("copies", "OptionPrintQty", "선택사항", copies),
                    filter::choice("days", "OptionSysdateAdd", "", days)},
        .lists = {{
            .name = "DBAdvGrid1",
            .title = "자재 목록",
            .columns = {grid::Column::tick(),
                        {"JAJE_NAME", "제품명(자재)", grid::Text.wide(220)},
                        {"STANDARD_TYPE", "중량(규격)"},
                        {"JAJE_L1_NM", "식품유형(대분류)"},
                        {"EXPIRY", "유통기간", grid::Text.wide(150)},
                        {"PRINT_TYPE", "정보유무", grid::Centre},
                        {"JAJE_QTY", "출력수량", grid::Money}},
            .statement = R"(
                select jaje_code, jaje_name, standard_type, jaje_l1_nm, l.materials, sales_text, banpum, l.keep_condition, l.pack_type,
                       fail_tel, counseling_tel, l.jaje_note, nutrient, suger, box_text,
                       case sales_type when '1' then '소분/판매원' when '2' then '제조/판매원' end as sales_type_txt,
                       case l.expiration_date
                           when 0 then to_char(current_date + :days::integer, 'YYYY"년 "MM"월 "DD"일까지"')
                           else to_char(current_date + :days::integer + l.expiration_date - 1, 'YYYY"년"MM"월 "DD"일까지"') end as expiry,
                       case when l.jaje_code is null then 'FAIL' else 'OK' end as print_type,
                       case when :copies::text like '+%' then ordered else 0 end + :copies::text::integer as jaje_qty
                from (select jaje_code, sum(qty) as ordered from unnest(:codes::text[], :quantities::numeric[]) o (jaje_code, qty) group by 1) o
                join ecm_jaje_master m using (jaje_code)
                join (select franchise_idx, jaje_l1_cd, min(jaje_l1_nm) as jaje_l1_nm from ecm_jaje_pi_1 group by 1, 2) c using (franchise_idx, jaje_l1_cd)
                left join edm_jaje_label l using (franchise_idx, jaje_code)
                where franchise_idx = :franchise order by jaje_name)",
            .key = {"jaje_code"},
        }},
        .actions = {{"BtnSelectAll", "전체선택", ticking(true)},
                    {"BtnSelectNone", "전체취소", ticking(false)},
                    {"BtnPrint", "출력", PrintMaterialLabels}},
        .given = {{"codes", codes}, {"quantities", quantities}},
        .searchButton = nullptr,
        .fillsAtOnce = true,
        .searchedBy = {"copies", "days"},
    };
    ReportDialog dialog(labels, parent);
    ui::sizeWindow(dialog, {900, 591});
    dialog.exec();
}

} // namespace pos::goods
