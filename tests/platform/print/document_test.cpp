#include "platform/print/document.h"

#include <gtest/gtest.h>
#include <QFont>
#include <QFontMetricsF>
#include <QProcess>
#include <QRegularExpression>
#include <QTemporaryDir>

using namespace printing;

namespace {

const Text* find(const Page& page, const QString& text)
{
    for (const Text& item : page.texts)
        if (item.text == text) return &item;
    return nullptr;
}

QRectF extent(const Text& text)
{
    QFont font;
    font.setFamilies({"굴림", "NanumGothic"});
    font.setPixelSize(text.height);
    font.setHintingPreference(QFont::PreferNoHinting);
    const QFontMetricsF metrics(font);
    QRectF whole;
    for (const Text::Line& line : text.lines)
        whole |= QRectF(line.start.x(), line.start.y() - metrics.ascent(),
                        metrics.horizontalAdvance(line.text), metrics.height());
    return whole;
}

} // namespace

TEST(PrintedDocument, KeepsPositionsExactInEveryUnit)
{
    Document document(Pixel);
    document.addPage().part({19, 38}).part({0, 155 + 14 * 17}).fill({34, 0, 1, 17});
    EXPECT_EQ(document.page(0).shapes[0].box, QRectF(53 * 15, 431 * 15, 15, 17 * 15));

    Document metric(Millimetre);
    metric.addPage().fill({25.4, 127, 12.7, 2.54});
    EXPECT_EQ(metric.page(0).shapes[0].box, QRectF(1440, 7200, 720, 144));
}

TEST(PrintedDocument, NeverCutsAText)
{
    const QString name = "국내산 냉장 한우 불고기용 앞다리살 슬라이스 특선 세트";
    const struct {
        QRectF box;
        QString text;
        Style style;
        bool smaller;
    } cases[] = {
        {{0, 0, 186, 17}, "한우 불고기", {.size = 10}, false},
        {{0, 0, 186, 17}, name, {.size = 10}, true},
        {{0, 0, 60, 17}, "1,234,567,890", {.size = 10, .align = Qt::AlignRight}, true},
        {{0, 0, 186, 17}, "가나다\r라마바\r사아자", {.size = 10}, true},
        {{0, 0, 186, 40}, name, {.size = 10, .wrap = true}, false},
        {{0, 0, 90, 40}, name + name, {.size = 10, .wrap = true}, true},
        {{0, 0, 186, 0}, name + name, {.size = 10, .wrap = true}, false},
    };
    for (const auto& [box, text, style, smaller] : cases) {
        Document document(Pixel);
        document.addPage().text(box, text, style);
        const Text& drawn = document.page(0).texts[0];
        EXPECT_EQ(drawn.height < 200, smaller) << qPrintable(text);
        const QRectF room(0, 0, box.width() * 15, box.height() > 0 ? box.height() * 15 : 1e6);
        EXPECT_TRUE(room.adjusted(-.01, -.01, .01, .01).contains(extent(drawn))) << qPrintable(text);
        QString shown;
        for (const Text::Line& line : drawn.lines)
            shown += line.text;
        EXPECT_EQ(shown.remove(' '), QString(text).remove('\r').remove(' '));
    }
}

TEST(PrintedDocument, BreaksPagesBetweenBands)
{
    // 24 rows of 9.0 mm fill a sheet exactly.
    Document document(Millimetre);
    Bands bands(document, {6, 71, 6, 10});
    for (int row = 1; row <= 25; ++row)
        bands.add(9.0).text({0, 0, 7.7, 9}, QString::number(row));
    ASSERT_EQ(document.pageCount(), 2);
    EXPECT_TRUE(find(document.page(0), "24"));
    ASSERT_TRUE(find(document.page(1), "25"));
    EXPECT_NEAR(find(document.page(1), "25")->box.top(), 71 * Millimetre, 0.001);
}

TEST(PrintedDocument, WritesTheSameDrawingAsPdf)
{
    const QTemporaryDir folder;
    Document document(Pixel);
    document.title = "거래명세서";
    document.addPage().text({38, 96, 300, 0}, "미수잔액");
    document.addPage().text({38, 96, 300, 0}, "둘째장");
    ASSERT_TRUE(document.savePdf(folder.filePath("a.pdf")));
    EXPECT_FALSE(document.savePdf(folder.filePath("none/a.pdf")));

    QProcess reader;
    reader.start("pdftotext", {"-bbox", folder.filePath("a.pdf"), "-"});
    ASSERT_TRUE(reader.waitForFinished());
    const QString boxes = QString::fromUtf8(reader.readAllStandardOutput());
    EXPECT_EQ(boxes.count("<page "), 2);
    const auto word = QRegularExpression("xMin=\"([0-9.]+)\".*>미수잔액<").match(boxes);
    ASSERT_TRUE(word.hasMatch()) << qPrintable(boxes);
    EXPECT_NEAR(word.captured(1).toDouble(), 38 * 0.75, 0.01); // in points
}

TEST(BarCode, WritesTheBarsOfItsSymbology)
{
    const auto modules = [](const BarCode& code) {
        QString row(code.width(), u'.');
        for (const auto& [left, width] : code.bars())
            row.replace(left, width, QString(width, u'#'));
        return row;
    };
    const QString ean =
        "#.#.##.###.#..###..##..#..##.##.#....#.#...##.#.#.#..###.#.#....#...#..#..#...###.#..#....#.#.#";
    EXPECT_EQ(modules(BarCode::ean13("8801234567893")), ean);
    EXPECT_EQ(modules(BarCode::ean13("880123456789")), ean);
    EXPECT_EQ(modules(BarCode::code39("A")), "#..#.##.##.#.##.#.#..#.##.#..#.##.##.#");
    for (const BarCode& refused : {BarCode::ean13("8801234567890"), BarCode::ean13("커피"),
                                   BarCode::ean13("12"), BarCode::code39("커피"), BarCode::code39("")})
        EXPECT_TRUE(refused.isEmpty());

    Document document(Pixel);
    document.addPage().bars({10, 20, 95, 40}, BarCode::ean13("8801234567893"));
    EXPECT_EQ(document.page(0).bars.at(0).box, QRectF(10 * 15, 20 * 15, 95 * 15, 40 * 15));
}
