#include "finance/analysis_template.h"

#include "platform/folders.h"
#include "platform/office/package.h"
#include "platform/office/workbook.h"

#include <QFile>
#include <xlsxwriter.h>

namespace finance {

namespace {

// The cells of one column, or of several that are merged: "C", "DE".
struct Figures {
    QByteArray columns;
    QByteArray caption;
    bool isCharted = false;
};

// Rows count from 1, as in the names of cells.
class Page {
  public:
    explicit Page(lxw_workbook* book) : book_(book), sheet_(workbook_add_worksheet(book, name))
    {
        for (lxw_format* boxed : {head_, label_, figure_}) {
            format_set_border(boxed, LXW_BORDER_THIN);
            format_set_align(boxed, boxed == figure_ ? LXW_ALIGN_RIGHT : LXW_ALIGN_CENTER);
            format_set_shrink(boxed);
        }
        format_set_bg_color(head_, 0xdde5ee);
        format_set_bold(head_);
        format_set_num_format(figure_, "#,##0");
        format_set_bold(title_);
        format_set_font_size(title_, 14);
        format_set_bold(cover_);
        format_set_font_size(cover_, 24);
        format_set_align(cover_, LXW_ALIGN_CENTER);
        worksheet_set_column(sheet_, 0, 0, 2, nullptr);
        worksheet_set_column(sheet_, 1, 14, 12, nullptr);
        worksheet_gridlines(sheet_, LXW_HIDE_ALL_GRIDLINES);
        worksheet_set_paper(sheet_, 9); // A4
        worksheet_fit_to_pages(sheet_, 1, 0);
    }

    void coverLine(int row, const QByteArray& columns, const char* text = "")
    {
        worksheet_set_row(sheet_, lxw_row_t(row - 1), 36, nullptr);
        put(row, columns, text, cover_);
    }
    void title(int row, const char* text) { put(row, "BH", text, title_); }
    void hide(int first, int last)
    {
        lxw_row_col_options hidden{};
        hidden.hidden = true;
        for (int row = first; row <= last; ++row)
            worksheet_set_row_opt(sheet_, lxw_row_t(row - 1), LXW_DEF_ROW_HEIGHT, nullptr, &hidden);
    }
    void breakBefore(int row)
    {
        lxw_row_t breaks[]{lxw_row_t(row - 1), 0};
        worksheet_set_h_pagebreaks(sheet_, breaks);
    }

    // A line for each label from `first` on, below the captions.
    void table(int first, const QStringList& labels, const QList<Figures>& figures)
    {
        put(first - 1, "B", "구분", head_);
        for (int line = 0; line < labels.size(); ++line)
            put(first + line, "B", labels[line].toUtf8(), label_);
        for (const Figures& column : figures) {
            put(first - 1, column.columns, column.caption, head_);
            for (int line = 0; line < labels.size(); ++line)
                put(first + line, column.columns, "", figure_);
        }
    }

    void chart(uint8_t kind, const char* title, int first, int last, const QList<Figures>& figures, int row,
               char column, double width)
    {
        lxw_chart* chart = workbook_add_chart(book_, kind);
        const lxw_row_t top = lxw_row_t(first - 1), bottom = lxw_row_t(last - 1);
        for (const Figures& charted : figures) {
            if (!charted.isCharted) continue;
            const lxw_col_t values = columnOf(charted.columns.front());
            lxw_chart_series* series = chart_add_series(chart, nullptr, nullptr);
            chart_series_set_name(series, charted.caption);
            chart_series_set_categories(series, name, top, 1, bottom, 1);
            chart_series_set_values(series, name, top, values, bottom, values);
        }
        chart_title_set_name(chart, title);
        chart_legend_set_position(chart, LXW_CHART_LEGEND_BOTTOM);
        lxw_chart_options size{};
        size.x_scale = width;
        size.y_scale = 0.8;
        worksheet_insert_chart_opt(sheet_, lxw_row_t(row - 1), columnOf(column), chart, &size);
    }

  private:
    static constexpr const char* name = "운영분석";
    static lxw_col_t columnOf(char letter) { return lxw_col_t(letter - 'A'); }
    void put(int row, const QByteArray& columns, const char* text, lxw_format* format)
    {
        const lxw_row_t line = lxw_row_t(row - 1);
        const lxw_col_t left = columnOf(columns.front()), right = columnOf(columns.back());
        if (left == right)
            worksheet_write_string(sheet_, line, left, text, format);
        else
            worksheet_merge_range(sheet_, line, left, line, right, text, format);
    }

    lxw_workbook* book_;
    lxw_worksheet* sheet_;
    lxw_format *head_ = workbook_add_format(book_), *label_ = workbook_add_format(book_),
               *figure_ = workbook_add_format(book_), *title_ = workbook_add_format(book_),
               *cover_ = workbook_add_format(book_);
};

QStringList numbered(int first, int last, const QString& unit)
{
    QStringList labels;
    for (int n = first; n <= last; ++n)
        labels += QString::number(n) + unit;
    return labels;
}

void layOut(Page page)
{
    // The cells stand where installations' own forms have them; ours has nothing to put between them.
    for (const auto& [first, last] : {std::pair(1, 7), {20, 64}, {96, 146}, {177, 202}})
        page.hide(first, last);
    page.breakBefore(213);

    page.coverLine(9, "BO", "운영분석 보고서");
    page.coverLine(13, "CN");
    page.coverLine(17, "BO");

    const QList<Figures> trend{{"C", "매장 매출", true},
                               {"DH", "매장 일 평균"},
                               {"I", "가맹점 평균", true},
                               {"JO", "가맹점 일 평균"}};
    page.title(65, "1. 월별 매출 추이");
    page.chart(LXW_CHART_LINE, "월별 매출", 82, 93, trend, 67, 'B', 2.5);
    page.table(82, numbered(1, 12, "월"), trend);

    const QList<Figures> month{{"DE", "매장 매출", true},
                               {"F", "매장 일 평균"},
                               {"GH", "가맹점 평균", true},
                               {"IJ", "가맹점 일 평균"}};
    QStringList parts{"총 매출"};
    QList<Figures> partRanks{{"C", ""}, {"DF", "총 매출"}}, classRanks{{"C", ""}};
    for (const DayPart& part : dayParts) {
        parts += QString("%1~%2시").arg(part.firstHour, part.lastHour);
        partRanks += Figures{part.rankColumns, parts.last().toUtf8()};
    }
    for (const MenuClass& menu : menuClasses) {
        if (!menu.rankColumns) continue;
        parts += QString(); // the figures bring its name
        classRanks += Figures{menu.rankColumns, QByteArray("분류 ") + menu.code};
    }
    page.title(147, "2. 전체 가맹점 대비 매출");
    page.table(150, parts, month + QList<Figures>{{"C", ""}});
    page.chart(LXW_CHART_COLUMN, "시간대 별", 151, 153, month, 159, 'B', 1.25);
    page.chart(LXW_CHART_COLUMN, "메뉴 분류 별", 154, 158, month, 159, 'I', 1.25);

    page.title(172, "3. 매출 순위");
    page.table(dayPartRanksRow, {"순위"}, partRanks);
    page.title(203, "4. 메뉴 분류 별 순위");
    page.table(classRanksRow, {"순위"}, classRanks);

    const QList<Figures> weekdays{{"CD", "매장 매출", true}, {"EF", "가맹점 평균", true}};
    page.title(213, "5. 요일 별 매출");
    page.table(215, {"월요일", "화요일", "수요일", "목요일", "금요일", "토요일", "일요일"}, weekdays);
    page.chart(LXW_CHART_COLUMN, "요일 별", 215, 221, weekdays, 213, 'I', 1.25);

    const QList<Figures> hours{{"CE", "매장 매출", true}, {"FG", "가맹점 평균 비율"}};
    page.title(226, "6. 시간 별 매출");
    page.table(228, numbered(7, 23, "시"), hours);
    page.chart(LXW_CHART_COLUMN, "시간 별", 228, 244, hours, 227, 'I', 1.25);

    const QList<Figures> mix{{"CD", "매장 매출", true}, {"EF", "매장 비율"}, {"GH", "가맹점 평균 비율"}};
    page.title(249, "7. 메뉴 분류 별 매출 구성");
    page.table(251, QStringList(std::ssize(menuClasses), QString()), mix);
    page.chart(LXW_CHART_COLUMN, "메뉴 분류 별", 251, 258, mix, 260, 'B', 2.5);
}

} // namespace

QString analysisTemplate()
{
    const QString path = workFolder("Excel") + "/운영분석_보고서.xlsx";
    if (QFile::exists(path)) return path;
    return office::writeFile(path, [](const QString& draft) {
        lxw_workbook* book = workbook_new(QFile::encodeName(draft));
        if (!book) return false;
        layOut(Page(book));
        return workbook_close(book) == LXW_NO_ERROR && office::isComplete(draft);
    });
}

} // namespace finance
