#pragma once
#include "platform/print/barcode.h"

#include <deque>
#include <optional>
#include <QColor>
#include <QMarginsF>
#include <QPageSize>
#include <QRectF>
#include <QString>
#include <vector>

class QPainter;

namespace printing {

// Units of a drawing, in twips (1/1440 inch): in these, points and the 1/96 inch of form designs are whole.
inline constexpr double Point = 20, Pixel = 15, Millimetre = 1440 / 25.4;

struct Style {
    double size = 9; // points; a text that doesn't fit its box becomes smaller
    Qt::Alignment align = Qt::AlignLeft | Qt::AlignTop;
    bool bold = false;
    bool fixedPitch = false;
    bool wrap = false; // breaks at the width of its box before it becomes smaller
    QColor color = Qt::black;
};

// What stands on a sheet, in twips from its corner.
struct Text {
    QRectF box; // as asked for
    QString text;
    Style style;
    int height; // of the font that fits
    struct Line {
        QPointF start; // on the baseline
        QString text;
    };
    std::vector<Line> lines;
};
struct Shape {
    QRectF box;
    QColor color;
};
struct Bars {
    QRectF box;
    BarCode code;
};
struct Page {
    std::vector<Shape> shapes;
    std::vector<Bars> bars;
    std::vector<Text> texts;
};

// A part of a sheet to draw on. Positions count from its corner, in the unit of its document.
class Canvas {
  public:
    Canvas(Page& page, QPointF origin, double unit) : page_(&page), origin_(origin), unit_(unit) {}

    // The whole text always shows. A width or height of 0 sets no limit. Returns what the text takes up.
    QSizeF text(const QRectF& box, const QString& text, const Style& style = {});
    void line(QPointF from, QPointF to, const QColor& color = Qt::black); // across or down
    void frame(const QRectF& box, const QColor& color = Qt::black);
    void fill(const QRectF& box, const QColor& color = Qt::black);
    void bars(const QRectF& box, const BarCode& code); // as wide and as high as the box
    Canvas part(QPointF corner) const { return Canvas(*page_, origin_ + corner * unit_, unit_); }

  private:
    QRectF placed(const QRectF& box) const;
    Page* page_;
    QPointF origin_; // in twips
    double unit_;
};

// Drawn once; the preview, the printer and the PDF file show the same drawing.
class Document {
  public:
    explicit Document(double unit = Millimetre, const QPageSize& paper = QPageSize(QPageSize::A4));

    QString title;          // names the print job
    bool keepsSize = false; // for labels: other pages shrink where a printer has wider margins than they have

    double unit() const { return unit_; }
    const QPageSize& paper() const { return paper_; }
    QSizeF size() const { return paper_.size(QPageSize::Millimeter) * Millimetre; } // of a sheet, in twips

    Canvas addPage();
    int pageCount() const { return int(pages_.size()); }
    const Page& page(int index) const { return pages_[size_t(index)]; }

    // The painter's unit must be the twip. Where the printer's resolution is known, bar codes take whole dots
    // of it, in the middle of their boxes.
    void paint(int page, QPainter& painter, int dotsPerInch = 0) const;
    // False when the file can't be written. The margins are those of the printer, in twips.
    bool savePdf(const QString& path, int dotsPerInch = 0, const QMarginsF& margins = {}) const;

  private:
    double scaleWithin(const QMarginsF& margins) const;

    double unit_;
    QPageSize paper_;
    std::deque<Page> pages_; // a canvas keeps its page while others are added
};

// Bands below one another between the margins. A band that doesn't fit the page any more starts the next one.
class Bands {
  public:
    // Margins and heights are in the unit of the document.
    Bands(Document& document, const QMarginsF& margins);
    Canvas add(double height);

  private:
    Document& document_;
    QMarginsF margins_;
    std::optional<Canvas> page_;
    double y_ = 0;  // below the last band
    double bottom_; // the lower margin
};

} // namespace printing
