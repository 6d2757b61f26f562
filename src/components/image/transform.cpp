/*
 * Turns, moves, scales and skews pictures. Each TTransformation yields a matrix, updateMatrix
 * multiplies them in list order, and Apply derives the size of the result from the mapped corners.
 * fill then goes through the pixels of the result and looks up each one's source point with the
 * inverse matrix, through one of three resamplers. Rows count from the bottom in both pictures, so
 * y grows upwards.
 */
#include "components/image/transform.h"

#include <cmath>
#include <QtMath>
#include <stdexcept>

namespace {

// To the closest whole number, a half to the even one: what adding and taking away 1.5 * 2^52 leaves. It is
// several times faster than a call of the library for each channel.
inline int nearest(double value)
{
    // Between 2^52 and 2^53 a double has no fraction, so the addition itself rounds: 2.5 becomes 2
    // and 3.5 becomes 4. Floating-point options that let both steps cancel out would remove the
    // rounding.
    constexpr double shift = 0x1.8p52;
    return int(value + shift - shift);
}

// The pixels of a 32-bit picture with the rows counted from the bottom.
struct Source {
    // Expects 4 bytes per pixel and keeps a bare pointer, so the picture has to outlive it.
    explicit Source(const QImage& image)
        : width(image.width()),
          height(image.height()),
          stride(image.bytesPerLine() / 4),
          bottom(reinterpret_cast<const QRgb*>(image.constBits()) + (height - 1) * stride)
    {
    }
    // Also keeps what follows from computing with numbers that no int can hold.
    bool isNear(double x, double y) const { return x > -1 && x < width && y > -1 && y < height; }
    bool holds(int column, int row) const
    {
        // A negative number becomes a huge unsigned one, so one comparison checks both ends.
        return unsigned(column) < unsigned(width) && unsigned(row) < unsigned(height);
    }
    const QRgb* at(int column, int row) const { return bottom - row * stride + column; }

    int width, height;
    qsizetype stride;
    const QRgb* bottom;
};

inline int channel(QRgb pixel, int shift)
{
    return int(pixel >> shift & 0xff);
}

template<class Formula>
inline QRgb eachChannel(Formula formula)
{
    QRgb pixel = 0;
    // Covers blue, green, red and alpha. Without the clamp a value outside 0 to 255 would spill
    // into the next channel.
    for (int shift = 0; shift < 32; shift += 8)
        pixel |= QRgb(std::clamp(formula(shift), 0, 255)) << shift;
    return pixel;
}

// The resamplers write the pixel for a point of the source, or leave it when the point lies outside.

inline void nearestNeighbor(const Source& source, double x, double y, QRgb& pixel)
{
    if (!source.isNear(x, y)) return;
    // A point less than half a pixel outside still counts: with a width of 10, x = 9.4 takes
    // column 9, while 9.7 rounds to 10 and is left out.
    const int column = nearest(x), row = nearest(y);
    if (source.holds(column, row)) pixel = *source.at(column, row);
}

inline void bilinear(const Source& source, double x, double y, QRgb& pixel)
{
    if (!source.isNear(x, y)) return;
    const int column = int(x), row = int(y);
    const double fx = x - column, fy = y - row;
    const QRgb* point = source.at(column, row);
    if (fx == 0 && fy == 0) {
        pixel = *point;
        return;
    }
    // In the last column or the top row the pixel is its own neighbour, so nothing beyond the
    // picture is read. Up is a negative step, because memory runs from the top row down.
    const qsizetype right = column + 1 < source.width ? 1 : 0;
    const qsizetype up = row + 1 < source.height ? -source.stride : 0;
    const QRgb p = point[0], q = point[right], r = point[up], s = point[up + right];
    if (fy == 0) {
        pixel =
            eachChannel([&](int c) { return channel(p, c) + nearest(fx * (channel(q, c) - channel(p, c))); });
    } else if (fx == 0) {
        pixel =
            eachChannel([&](int c) { return channel(p, c) + nearest(fy * (channel(r, c) - channel(p, c))); });
    } else {
        pixel = eachChannel([&](int c) {
            const double top = channel(p, c) + fx * (channel(q, c) - channel(p, c));
            const double bottom = channel(r, c) + fx * (channel(s, c) - channel(r, c));
            return nearest(top + fy * (bottom - top));
        });
    }
}

// The cubic B-spline around 0.
inline double spline(double t)
{
    const auto cube = [](double v) {
        const double positive = std::max(v, 0.0);
        return positive * positive * positive;
    };
    // The weight is 4/6 at 0, 1/6 at a distance of 1 and 0 from a distance of 2 on.
    return (cube(t + 2) - 4 * cube(t + 1) + 6 * cube(t) - 4 * cube(t - 1)) / 6;
}

inline void bicubic(const Source& source, double x, double y, QRgb& pixel)
{
    if (!source.isNear(x, y)) return;
    const int column = int(x), row = int(y);
    const double fx = x - column, fy = y - row;
    const QRgb centre = *source.at(column, row);
    // The spline would soften the picture even at whole positions, since the centre weighs less
    // than 1; the copy keeps such pixels exact.
    if (fx == 0 && fy == 0) {
        pixel = centre;
        return;
    }
    double across[4], upwards[4], sums[4] = {};
    for (int i = 0; i < 4; ++i) {
        across[i] = spline(i - 1 - fx);
        upwards[i] = spline(fy - i + 1);
    }
    for (int n = 0; n < 4; ++n) {
        double rowSums[4] = {};
        for (int m = 0; m < 4; ++m) {
            const int x = column + m - 1, y = row + n - 1;
            // The centre stands in for neighbours outside, so their weight isn't lost and the
            // border doesn't fade.
            const QRgb neighbour = source.holds(x, y) ? *source.at(x, y) : centre;
            for (int c = 0; c < 4; ++c)
                rowSums[c] += channel(neighbour, 8 * c) * across[m];
        }
        for (int c = 0; c < 4; ++c)
            sums[c] += rowSums[c] * upwards[n];
    }
    pixel = eachChannel([&](int c) { return nearest(sums[c / 8]); });
}

// Both pictures turn around their centres.
template<auto resample>
void fill(QImage& target, QPointF centre, const QImage& image, const QTransform& toSource)
{
    const Source source(image);
    const int width = target.width(), height = target.height();
    // The share of the column in the source point is computed once here and that of the row once
    // per row; a pixel then costs two additions.
    std::vector<QPointF> columns(width);
    for (int i = 0; i < width; ++i)
        columns[i] = {(i - centre.x()) * toSource.m11(), (i - centre.x()) * toSource.m12()};
    for (int j = 0; j < height; ++j) {
        auto* pixels = reinterpret_cast<QRgb*>(target.scanLine(height - 1 - j));
        const double x = (j - centre.y()) * toSource.m21() + toSource.dx() + source.width / 2.0;
        const double y = (j - centre.y()) * toSource.m22() + toSource.dy() + source.height / 2.0;
        for (int i = 0; i < width; ++i)
            resample(source, columns[i].x() + x, columns[i].y() + y, pixels[i]);
    }
}

} // namespace

void TTransformation::SetKind(TTransformationKind kind)
{
    if (kind == kind_) return;
    kind_ = kind;
    if (kind != tkRotate) angle_ = 0;
    // The numbers change their unit with the kind, so they return to what has no effect: 100
    // percent for scaling, else 0.
    x_ = y_ = kind == tkScale ? 100 : 0;
}

bool TTransformation::isValid(float value) const
{
    // The tangent has no value at 90 degrees; 270 and -90 are caught too. SetX and SetY then keep
    // the old number.
    return kind_ != tkSkew || std::fabs(std::fmod(value, 180.0f)) != 90;
}

void TTransformation::SetX(float x)
{
    if (isValid(x)) x_ = x;
}

void TTransformation::SetY(float y)
{
    if (isValid(y)) y_ = y;
}

QString TTransformation::DisplayName() const
{
    switch (kind_) {
    case tkRotate:
        return QString("Rotate (%1°)").arg(angle_);
    case tkOffset:
        return QString("Offset (%1 pixels, %2 pixels)").arg(x_).arg(y_);
    case tkScale:
        return QString("Scale (%1%, %2%)").arg(x_).arg(y_);
    case tkSkew:
        return QString("Skew (%1°, %2°)").arg(x_).arg(y_);
    }
    return {};
}

QTransform TTransformation::Matrix() const
{
    switch (kind_) {
    case tkRotate:
        return QTransform().rotate(std::fmod(angle_, 360.0f)); // exact for right angles
    case tkOffset:
        return {1, 0, 0, 1, x_, y_};
    case tkScale:
        return {x_ / 100.0, 0, 0, y_ / 100.0, 0, 0};
    case tkSkew:
        return {1, std::tan(qDegreesToRadians(double(y_))), std::tan(qDegreesToRadians(double(x_))), 1, 0, 0};
    }
    return {};
}

void TImageTransform::SetBackColor(const QColor& color)
{
    if (color == backColor_) return;
    backColor_ = color;
    Changed();
}

void TImageTransform::SetResample(TResample resample)
{
    if (resample == resample_) return;
    resample_ = resample;
    Changed();
}

void TImageTransform::SetTransformations(const TTransformations& transformations)
{
    transformations_ = transformations;
    if (!isUpdating()) updateMatrix();
}

void TImageTransform::Assign(const TImageTransform& other)
{
    BeginUpdate();
    SetResample(other.resample_);
    SetBackColor(other.backColor_);
    SetTransformations(other.transformations_);
    EndUpdate();
}

void TImageTransform::EndUpdate()
{
    // Runs while the update still counts, so a new matrix only marks the change as pending, and
    // the base class then reports everything once.
    updateMatrix();
    TImageBaseProcess::EndUpdate();
}

void TImageTransform::updateMatrix()
{
    QTransform matrix;
    // The first in the list acts first: an offset of 10 followed by a scale of 200% moves by 20.
    for (const TTransformation& transformation : transformations_)
        matrix *= transformation.Matrix();
    if (matrix == matrix_) return;
    matrix_ = matrix;
    Changed();
}

bool TImageTransform::Apply(QImage& target, const QImage& source) const
{
    if (source.isNull()) return false;
    bool invertible = false;
    const QTransform toSource = matrix_.inverted(&invertible);
    if (!invertible) throw std::domain_error("the transform leaves no area of the picture");

    const QRectF area(QPointF(0, 0), source.size());
    const QPolygonF corners = matrix_.map(QPolygonF(area));
    double minX = HUGE_VAL, minY = HUGE_VAL, maxX = -HUGE_VAL, maxY = -HUGE_VAL;
    for (const QPointF& corner : corners) {
        const double x = std::nearbyint(corner.x()), y = std::nearbyint(corner.y());
        minX = std::min(minX, x), maxX = std::max(maxX, x);
        minY = std::min(minY, y), maxY = std::max(maxY, y);
    }
    constexpr double limit = std::numeric_limits<int>::max();
    if (!(maxX - minX < limit && maxY - minY < limit)) return false;

    const bool clear = source.hasAlphaChannel();
    const auto format = clear ? QImage::Format_ARGB32 : QImage::Format_RGB32;
    QImage result(int(maxX - minX), int(maxY - minY), format);
    // Also null when a side rounds to 0, such as 10 pixels scaled to 4%.
    if (result.isNull()) return false;
    // Remains visible wherever a resampler finds no source point. Without a valid colour it is
    // transparent if the picture has an alpha channel, else black.
    const QRgb background = backColor_.isValid() ? backColor_.rgb() : clear ? 0x00ff00ff : 0xff000000;
    result.fill(background);

    // When the picture was turned to the negative side, its pixels run backwards and need one step
    // less. Half a turn of 4 columns gives a centre of 2 - 1 = 1, and column i reads 3 - i;
    // without the step it would read 4 - i and miss the first.
    const QPointF centre((maxX - minX) / 2 - (maxX == 0), (maxY - minY) / 2 - (maxY == 0));
    const QImage pixels = source.convertToFormat(format);
    switch (resample_) {
    case rsNearestNeighbor:
        fill<nearestNeighbor>(result, centre, pixels, toSource);
        break;
    case rsBilinear:
        fill<bilinear>(result, centre, pixels, toSource);
        break;
    case rsBicubic:
        fill<bicubic>(result, centre, pixels, toSource);
        break;
    }
    // Assigned last, so target keeps its picture on failure and may be the same object as source.
    target = result;
    return true;
}
