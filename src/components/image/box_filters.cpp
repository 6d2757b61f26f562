/*
 * Filters that replace each pixel by one chosen or averaged from the box around it. Most work on a
 * LitPicture, which holds the light of each pixel beside its colour: eachRow() builds it once and
 * asks a function for each finished row as a ChosenRow. Choices compare light alone, but whole
 * pixels are copied, so the minimum, maximum and median bring in no new colours. Results go into a
 * separate image, so rows already filtered do not influence the next ones.
 */
#include "components/image/box_filters.h"

#include <algorithm>

namespace {

enum Preference { Darker, Brighter };

// A picture and the light of each pixel.
struct LitPicture {
    // Reads the pixels as QRgb, so the image must have 32 bits a pixel; the callers of eachRow()
    // pass it through toPixels() first. The light is stored without padding, at y * width + x.
    explicit LitPicture(const QImage& image) : image(image), light(size_t(image.width()) * image.height())
    {
        quint8* next = light.data();
        for (int y = 0; y < image.height(); ++y)
            for (int x = 0; x < image.width(); ++x)
                *next++ = quint8(luminance(pixels(y)[x]));
    }
    const QRgb* pixels(int y) const { return reinterpret_cast<const QRgb*>(image.constScanLine(y)); }
    const quint8* lightOf(int y) const { return light.data() + size_t(y) * image.width(); }

    QImage image;
    std::vector<quint8> light;
};

// For each column of a row the pixel chosen so far.
struct ChosenRow {
    ChosenRow(const LitPicture& picture, int y)
        : pixels(picture.pixels(y), picture.pixels(y) + picture.image.width()),
          light(picture.lightOf(y), picture.lightOf(y) + picture.image.width())
    {
    }

    // Takes the others where they are darker or brighter by `margin` at least.
    void prefer(Preference preference, const QRgb* others, const quint8* lightOfOthers, int first, int last,
                int margin = 1)
    {
        // The sign turns both preferences into one comparison. For Darker, 97 against an own 100
        // gives 3 and is taken; another 100 gives 0 and is taken only with a margin of 0.
        const int sign = preference == Brighter ? 1 : -1;
        quint8* ownLight = light.data();
        QRgb* own = pixels.data();
        for (int x = first; x < last; ++x) {
            const bool better = sign * (lightOfOthers[x] - ownLight[x]) >= margin;
            ownLight[x] = better ? lightOfOthers[x] : ownLight[x];
            own[x] = better ? others[x] : own[x];
        }
    }
    void prefer(Preference preference, const ChosenRow& other, int margin = 1)
    {
        prefer(preference, other.pixels.data(), other.light.data(), 0, int(pixels.size()), margin);
    }

    std::vector<QRgb> pixels;
    std::vector<quint8> light;
};

// The darkest or the brightest pixel of the box around each pixel of a row; of equal ones the pixel itself,
// then the first from the upper left.
ChosenRow extreme(Preference preference, const LitPicture& picture, int y, const FilterBox& box)
{
    const int width = picture.image.width(), height = picture.image.height();
    ChosenRow chosen(picture, y);
    // Compares a whole row with a shifted row at a time instead of walking a box for each pixel.
    // The clamps keep to columns whose neighbour exists: in a width of 10, a shift of -2 covers
    // columns 2 to 9 and a shift of 3 covers 0 to 6. A shift beyond the width leaves an empty
    // range.
    for (int row = std::max(0, y - box.up); row <= std::min(height - 1, y + box.down); ++row)
        for (int shift = -box.left; shift <= box.right; ++shift)
            chosen.prefer(preference, picture.pixels(row) + shift, picture.lightOf(row) + shift,
                          std::clamp(-shift, 0, width), std::clamp(width - shift, 0, width));
    return chosen;
}

// The best of the extremes in the four directions, each of which includes the pixel itself.
ChosenRow extremeOfArms(Preference best, Preference ofEach, const LitPicture& picture, int y,
                        const FilterBox& box)
{
    // The box is given as left, right, up and down, so each call looks along one arm only.
    ChosenRow chosen = extreme(ofEach, picture, y, {0, 0, box.up, 0});
    chosen.prefer(best, extreme(ofEach, picture, y, {0, 0, 0, box.down}));
    chosen.prefer(best, extreme(ofEach, picture, y, {box.left, 0, 0, 0}));
    // With a margin of 0 the right arm wins a tie. Pixels of equal light may differ in colour, so
    // the order of these calls shows in the result.
    chosen.prefer(best, extreme(ofEach, picture, y, {0, box.right, 0, 0}), 0);
    return chosen;
}

template<class RowFunction>
QImage eachRow(const QImage& source, RowFunction function)
{
    const LitPicture picture(source);
    QImage target(source.size(), source.format());
    for (int y = 0; y < target.height(); ++y) {
        const ChosenRow row = function(picture, y);
        std::copy(row.pixels.begin(), row.pixels.end(), reinterpret_cast<QRgb*>(target.scanLine(y)));
    }
    return target;
}

} // namespace

void TWithoutKernelBaseFilter::SetSamplingBox(int size)
{
    // A size of 0 or less is ignored, and Changed() is called only when SetKernelSize() returns
    // true.
    if (size > 0 && SetKernelSize(0, size, size)) Changed();
}

// Blocks count from the lower left corner.
QImage TMosaicFilter::ApplyKernels(const QImage& source) const
{
    const QImage pixels = toPixels(source);
    // Starts as a copy, so pixels that no block covers keep their colour. The sums below read from
    // `pixels`, not from blocks already filled.
    QImage target = pixels;
    const int size = SamplingBox(), width = pixels.width(), height = pixels.height();
    for (int y = height - 1; y >= 0; y -= size) {
        for (int x = 0; x < width; x += size) {
            const int left = std::max(0, x - box().left), right = std::min(width - 1, x + box().right);
            const int top = std::max(0, y - box().up), bottom = std::min(height - 1, y + box().down);
            const QRgb centre = pixels.pixel(x, y);
            const qint64 cells = qint64(size) * size;
            // Cells beyond the border count with the colour of the centre, so the divisor is the
            // same for each block. If a box of size 3 reaches one pixel each way, the lower left
            // corner has 4 cells inside and 5 outside, and the centre weighs 6 of 9.
            const qint64 outside = cells - qint64(right - left + 1) * (bottom - top + 1);
            qint64 red = outside * qRed(centre), green = outside * qGreen(centre),
                   blue = outside * qBlue(centre);
            for (int row = top; row <= bottom; ++row) {
                const auto* line = reinterpret_cast<const QRgb*>(pixels.constScanLine(row));
                for (int column = left; column <= right; ++column) {
                    red += qRed(line[column]);
                    green += qGreen(line[column]);
                    blue += qBlue(line[column]);
                }
            }
            const QRgb average =
                qRgba(int(red / cells), int(green / cells), int(blue / cells), qAlpha(centre));
            for (int row = top; row <= bottom; ++row) {
                auto* line = reinterpret_cast<QRgb*>(target.scanLine(row));
                std::fill(line + left, line + right + 1, average);
            }
        }
    }
    return target;
}

QImage TMinimumFilter::ApplyKernels(const QImage& source) const
{
    return eachRow(toPixels(source),
                   [&](const LitPicture& picture, int y) { return extreme(Darker, picture, y, box()); });
}

QImage TMaximumFilter::ApplyKernels(const QImage& source) const
{
    return eachRow(toPixels(source),
                   [&](const LitPicture& picture, int y) { return extreme(Brighter, picture, y, box()); });
}

QImage TMedianFilter::ApplyKernels(const QImage& source) const
{
    return eachRow(toPixels(source), [&](const LitPicture& picture, int y) {
        ChosenRow chosen(picture, y);
        const int width = picture.image.width(), height = picture.image.height(), size = SamplingBox();
        // Sorted by darkness, then by the place in the box.
        std::vector<quint64> places(size_t(size) * size);
        const auto middle = places.begin() + places.size() / 2;
        for (int x = 0; x < width; ++x) {
            const int left = x - box().left, top = y - box().up;
            const auto inside = [&](int column, int row) {
                return column >= 0 && column < width && row >= 0 && row < height;
            };
            quint64 place = 0;
            for (int row = top; row < top + size; ++row) {
                for (int column = left; column < left + size; ++column, ++place) {
                    // A cell outside the picture counts with the light of the pixel itself.
                    const int light = inside(column, row) ? picture.lightOf(row)[column] : chosen.light[x];
                    // The darkness stands in the upper 32 bits and the place in the lower ones, so
                    // no two keys are equal and ties have a fixed order. Light 200 at place 4
                    // becomes 55 << 32 | 4.
                    places[place] = quint64(255 - light) << 32 | place;
                }
            }
            std::nth_element(places.begin(), middle, places.end());
            // Turns the place back into a position: in a box of size 3, place 5 is column left + 2
            // in row top + 1.
            const int found = int(*middle & 0xffffffff), column = left + found % size,
                      row = top + found / size;
            // If the middle is a cell outside, the pixel keeps its own colour, whose light that
            // cell had borrowed.
            if (inside(column, row)) chosen.pixels[x] = picture.pixels(row)[column];
        }
        return chosen;
    });
}

void TBoundaryBaseFilter::SetHysteresis(quint8 hysteresis)
{
    if (hysteresis == hysteresis_) return;
    hysteresis_ = hysteresis;
    Changed();
}

// The hysteresis is taken over only from another boundary filter; the rest is left to the base
// class in either case.
void TBoundaryBaseFilter::Assign(const TImageBaseFilter& other)
{
    if (const auto* boundary = dynamic_cast<const TBoundaryBaseFilter*>(&other))
        SetHysteresis(boundary->hysteresis_);
    TWithoutKernelBaseFilter::Assign(other);
}

// Where the light in the box varies by more than the hysteresis, the pixel becomes the darkest or
// brightest one of its box; elsewhere it becomes the average. With hysteresis 20, light 90 and
// extremes of 80 and 140, the range is 60: toNearer takes 80, otherwise 140 is taken.
QImage TBoundaryBaseFilter::smooth(const QImage& source, bool toNearer) const
{
    const int size = SamplingBox();
    TCustomFilter average;
    // A kernel of ones divided by their number is the plain mean, for size 3 nine ones divided by
    // 9.
    average.SetKernel(1, size, size, std::vector<int>(size_t(size) * size, 1));
    average.SetScaleFactor(size * size);
    const QImage averages = average.ApplyKernels(source);
    return eachRow(toPixels(source), [&](const LitPicture& picture, int y) {
        const ChosenRow dark = extreme(Darker, picture, y, box()),
                        bright = extreme(Brighter, picture, y, box());
        const auto* smoothed = reinterpret_cast<const QRgb*>(averages.constScanLine(y));
        ChosenRow chosen(picture, y);
        for (size_t x = 0; x < chosen.pixels.size(); ++x) {
            const int down = chosen.light[x] - dark.light[x], up = bright.light[x] - chosen.light[x];
            // Both comparisons are strict, so when the pixel lies exactly between the extremes the
            // bright one is taken.
            const bool takeDark = toNearer ? down < up : up < down;
            const QRgb edge = takeDark ? dark.pixels[x] : bright.pixels[x];
            chosen.pixels[x] = down + up > hysteresis_ ? edge : smoothed[x];
        }
        return chosen;
    });
}

// Takes the darkest pixel of each arm and the brightest of these four, which is never brighter
// than the pixel itself. A dot of 200 amid 100 becomes 100; if an arm is 200 along its whole
// length, the dot stays, so bright lines survive.
QImage TDegrainBrightFilter::ApplyKernels(const QImage& source) const
{
    return eachRow(toPixels(source), [&](const LitPicture& picture, int y) {
        return extremeOfArms(Brighter, Darker, picture, y, box());
    });
}

// The mirror image of the bright filter: a dark dot is raised, while one that continues along an
// arm stays.
QImage TDegrainDarkFilter::ApplyKernels(const QImage& source) const
{
    return eachRow(toPixels(source), [&](const LitPicture& picture, int y) {
        return extremeOfArms(Darker, Brighter, picture, y, box());
    });
}

QImage TDegrainFilter::ApplyKernels(const QImage& source) const
{
    return eachRow(toPixels(source), [&](const LitPicture& picture, int y) {
        // Dark dots come first. A dot of 50 amid 100 becomes 100 and is kept; a dot of 200 amid
        // 100 comes back as 200, unchanged, and so takes the result of the bright pass, 100.
        ChosenRow chosen = extremeOfArms(Darker, Brighter, picture, y, box());
        const ChosenRow bright = extremeOfArms(Brighter, Darker, picture, y, box());
        // A choice as bright as the pixel is the pixel itself.
        for (size_t x = 0; x < chosen.pixels.size(); ++x)
            if (chosen.light[x] == picture.lightOf(y)[x]) chosen.pixels[x] = bright.pixels[x];
        return chosen;
    });
}
