#include "platform/print/document.h"

#include "platform/folders.h"
#include "platform/ui/text_lines.h"

#include <algorithm>
#include <cmath>
#include <QFontMetricsF>
#include <QPaintEngine>
#include <QPainter>
#include <QPdfWriter>
#include <QSaveFile>

namespace printing {

namespace {

constexpr double lineWidth = Point / 2;

QFont font(const Style& style, int height)
{
    QFont font;
    font.setFamilies(style.fixedPitch ? QStringList{"굴림체", "NanumGothicCoding"}
                                      : QStringList{"굴림", "NanumGothic"});
    font.setPixelSize(height);
    font.setBold(style.bold);
    // The widths must hold at every zoom and on every printer.
    font.setHintingPreference(QFont::PreferNoHinting);
    return font;
}

struct Block {
    QStringList lines;
    double width = 0, height = 0, ascent, pitch;

    Block(const QStringList& paragraphs, const Style& style, int fontHeight, double limit)
    {
        const QFont font = printing::font(style, fontHeight);
        const QFontMetricsF metrics(font);
        lines = style.wrap && limit > 0 ? ui::brokenAt(limit, paragraphs, font) : paragraphs;
        for (const QString& line : lines)
            width = std::max(width, metrics.horizontalAdvance(line));
        ascent = metrics.ascent();
        pitch = metrics.height();
        height = pitch * double(lines.size());
    }
};

void draw(const Bars& bars, QPainter& painter, int dotsPerInch)
{
    auto [box, code] = bars;
    constexpr double leeway = 1.02; // 1/203 inch is three dots of 600
    // Bars that end within a dot come out with uneven widths, which no scanner reads.
    if (const double dots = std::floor(box.width() / code.width() * leeway * dotsPerInch / 1440); dots >= 1) {
        const double dot = 1440. / dotsPerInch, width = code.width() * dots * dot;
        box = QRectF(std::round((box.center().x() - width / 2) / dot) * dot, box.top(), width, box.height());
        box.adjust(dot / 100, 0, -dot / 100, 0); // else some take one dot more
    }
    // Where the print system shifts a page by part of a dot, the bars of a picture keep their widths: shapes
    // would blacken every dot that they touch.
    QImage picture(code.width(), 1, QImage::Format_Mono);
    picture.fill(1U); // white
    for (const auto& [left, width] : code.bars())
        for (int x = left; x < left + width; ++x)
            picture.setPixel(x, 0, 0);
    painter.drawImage(box, picture);
}

} // namespace

QRectF Canvas::placed(const QRectF& box) const
{
    return QRectF(origin_ + box.topLeft() * unit_, box.size() * unit_);
}

QSizeF Canvas::text(const QRectF& box, const QString& text, const Style& style)
{
    if (text.isEmpty()) return {};
    const QRectF place = placed(box);
    const double width = place.width() > 0 ? place.width() : INFINITY;
    const double height = place.height() > 0 ? place.height() : INFINITY;
    const QStringList paragraphs = QString(text).replace("\r\n", "\n").replace('\r', '\n').split('\n');

    int size = qRound(style.size * Point);
    Block block(paragraphs, style, size, place.width());
    while (size > 1 && (block.width > width || block.height > height)) {
        const double factor = std::min(width / block.width, height / block.height);
        // Smaller letters need fewer lines, so a wrapped text goes down step by step.
        size = std::min(size - 1, int(size * (style.wrap ? std::max(factor, 0.95) : factor)));
        block = Block(paragraphs, style, std::max(size, 1), place.width());
    }

    double top = place.top();
    if (style.align & Qt::AlignBottom) top += place.height() - block.height;
    if (style.align & Qt::AlignVCenter) top += (place.height() - block.height) / 2;
    Text drawn{place, text, style, size, {}};
    const QFontMetricsF metrics(font(style, size));
    for (const QString& line : block.lines) {
        const double spare = place.width() - metrics.horizontalAdvance(line);
        double left = place.left();
        if (style.align & Qt::AlignRight) left += spare;
        if (style.align & Qt::AlignHCenter) left += spare / 2;
        drawn.lines.push_back({{left, top + block.ascent}, line});
        top += block.pitch;
    }
    page_->texts.push_back(std::move(drawn));
    return QSizeF(block.width, block.height) / unit_;
}

void Canvas::line(QPointF from, QPointF to, const QColor& color)
{
    const double half = lineWidth / 2;
    const QRectF stroke = placed(QRectF(from, to).normalized()).adjusted(-half, -half, half, half);
    page_->shapes.push_back({stroke, color});
}

void Canvas::frame(const QRectF& box, const QColor& color)
{
    line(box.topLeft(), box.topRight(), color);
    line(box.bottomLeft(), box.bottomRight(), color);
    line(box.topLeft(), box.bottomLeft(), color);
    line(box.topRight(), box.bottomRight(), color);
}

void Canvas::fill(const QRectF& box, const QColor& color)
{
    page_->shapes.push_back({placed(box), color});
}

void Canvas::bars(const QRectF& box, const BarCode& code)
{
    if (!code.isEmpty()) page_->bars.push_back({placed(box), code});
}

Document::Document(double unit, const QPageSize& paper) : unit_(unit), paper_(paper) {}

Canvas Document::addPage()
{
    return Canvas(pages_.emplace_back(), {}, unit_);
}

void Document::paint(int index, QPainter& painter, int dotsPerInch) const
{
    const Page& page = this->page(index);
    painter.save();
    // On a screen thin lines would fade between two rows of dots: there they take whole ones.
    const bool dots = painter.paintEngine()->type() == QPaintEngine::Raster;
    const QTransform toDots = painter.deviceTransform(); // an enlarged screen has several to a pixel
    for (const Shape& shape : page.shapes) {
        QRectF box = shape.box;
        if (dots) {
            box = toDots.mapRect(box);
            box = QRectF(std::round(box.left()), std::round(box.top()), std::max(1., std::round(box.width())),
                         std::max(1., std::round(box.height())));
            box = toDots.inverted().mapRect(box);
        }
        painter.fillRect(box, shape.color);
    }
    for (const Bars& bars : page.bars)
        draw(bars, painter, dotsPerInch);
    for (const Text& text : page.texts) {
        painter.setFont(font(text.style, text.height));
        painter.setPen(text.style.color);
        for (const Text::Line& line : text.lines)
            painter.drawText(line.start, line.text);
    }
    painter.restore();
}

// With which a printer shows all that is drawn on the sheets, when they shrink about their middle.
double Document::scaleWithin(const QMarginsF& margins) const
{
    if (keepsSize || margins.isNull()) return 1;
    QRectF drawn;
    for (const Page& page : pages_) {
        for (const Shape& shape : page.shapes)
            drawn |= shape.box;
        for (const Text& text : page.texts)
            for (const Text::Line& line : text.lines)
                drawn |= QFontMetricsF(font(text.style, text.height))
                             .tightBoundingRect(line.text)
                             .translated(line.start);
    }
    drawn &= QRectF({}, size());
    const double x = size().width() / 2, y = size().height() / 2;
    return std::min(
        {1., (x - std::max(margins.left(), margins.right())) / std::max(x - drawn.left(), drawn.right() - x),
         (y - std::max(margins.top(), margins.bottom())) / std::max(y - drawn.top(), drawn.bottom() - y)});
}

bool Document::savePdf(const QString& path, int dotsPerInch, const QMarginsF& margins) const
{
    QSaveFile file(path);
    if (!file.open(QIODevice::WriteOnly)) return false;
    {
        QPdfWriter writer(&file);
        writer.setTitle(title);
        writer.setResolution(1440);
        writer.setPageLayout(QPageLayout(paper_, QPageLayout::Portrait, {}));
        QPainter painter(&writer);
        const double scale = scaleWithin(margins);
        painter.translate(size().width() / 2 * (1 - scale), size().height() / 2 * (1 - scale));
        painter.scale(scale, scale);
        for (int page = 0; page < pageCount(); ++page) {
            if (page > 0) writer.newPage();
            paint(page, painter, dotsPerInch);
        }
        if (!painter.end()) return false;
    }
    return putInPlace(file);
}

Bands::Bands(Document& document, const QMarginsF& margins)
    : document_(document),
      margins_(margins),
      bottom_(document.size().height() / document.unit() - margins.bottom())
{
}

Canvas Bands::add(double height)
{
    const double rounding = 0.001; // sums of heights such as 8.2 mm are not exact
    if (!page_ || y_ + height > bottom_ + rounding) {
        page_ = document_.addPage();
        y_ = margins_.top();
    }
    const Canvas band = page_->part({margins_.left(), y_});
    y_ += height;
    return band;
}

} // namespace printing
