#include "components/image/box_filters.h"
#include "components/image/image_work.h"
#include "components/image/kernel_filters.h"

#include <gtest/gtest.h>
#include <QBuffer>
#include <QRegularExpression>
#include <stdexcept>

namespace {

// Pictures are written as rows of grey values, as they are seen.
using Grey = std::vector<std::vector<int>>;

QImage picture(const Grey& rows)
{
    QImage image(int(rows[0].size()), int(rows.size()), QImage::Format_RGB32);
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x)
            image.setPixel(x, y, qRgb(rows[y][x], rows[y][x], rows[y][x]));
    return image;
}

Grey grey(const QImage& image)
{
    Grey rows(image.height(), std::vector<int>(image.width()));
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x) {
            EXPECT_EQ(qAlpha(image.pixel(x, y)), 255);
            rows[y][x] = qGreen(image.pixel(x, y));
        }
    return rows;
}

QImage uniform(int value)
{
    return picture(Grey(7, std::vector<int>(9, value)));
}

TTransformation step(TTransformationKind kind, float x, float y = 0)
{
    TTransformation transformation;
    transformation.SetKind(kind);
    if (kind == tkRotate)
        transformation.SetAngle(x);
    else
        transformation.SetX(x), transformation.SetY(y);
    return transformation;
}

QImage transformed(const QImage& source, const TTransformations& steps, TResample resample = rsBilinear)
{
    TImageWork work;
    work.Transform().SetResample(resample);
    work.Transform().SetTransformations(steps);
    EXPECT_TRUE(work.ProcessGraphic(source));
    return work.Result();
}

} // namespace

TEST(Transform, WithoutStepsTheResultIsAnExactCopy)
{
    QImage clear(5, 3, QImage::Format_ARGB32);
    for (int i = 0; i < 15; ++i)
        clear.setPixel(i % 5, i / 5, 0x01020304u * i);
    for (const TResample resample : {rsNearestNeighbor, rsBilinear, rsBicubic})
        EXPECT_EQ(transformed(clear, {}, resample), clear);
}

TEST(Transform, RightAnglesLoseNothing)
{
    const QImage source = picture({{1, 2, 3}, {4, 5, 6}});
    for (const TResample resample : {rsNearestNeighbor, rsBilinear, rsBicubic}) {
        // Angles turn against the clock.
        EXPECT_EQ(grey(transformed(source, {step(tkRotate, 90)}, resample)), (Grey{{3, 6}, {2, 5}, {1, 4}}));
        EXPECT_EQ(grey(transformed(source, {step(tkRotate, 180)}, resample)), (Grey{{6, 5, 4}, {3, 2, 1}}));
        EXPECT_EQ(grey(transformed(source, {step(tkRotate, -90)}, resample)), (Grey{{4, 1}, {5, 2}, {6, 3}}));
    }
}

TEST(Transform, StepsFollowTheFormulas)
{
    const QImage source = picture({{0, 10, 20, 31}, {40, 50, 60, 71}});
    // The halves of the way from 40 to 50 and from 60 to 71; rows and columns beyond the last one repeat it.
    EXPECT_EQ(grey(transformed(source, {step(tkOffset, -0.5)})), (Grey{{5, 15, 26, 31}, {45, 55, 66, 71}}));
    EXPECT_EQ(grey(transformed(source, {step(tkScale, 50, 100)})), (Grey{{0, 20}, {40, 60}}));
    // An offset moves the picture inside its frame: up and to the right, over a black ground.
    EXPECT_EQ(grey(transformed(source, {step(tkOffset, 1, 1)})), (Grey{{0, 40, 50, 60}, {0, 0, 0, 0}}));
    // In the order of the list: 2 pixels, then doubled to 4. A half goes to the even neighbour.
    EXPECT_EQ(grey(transformed(source, {step(tkOffset, 2), step(tkScale, 200, 100)}, rsNearestNeighbor)),
              (Grey{{0, 0, 0, 0, 0, 0, 10, 20}, {0, 0, 0, 40, 40, 40, 50, 60}}));
}

TEST(Transform, SmoothsAnEdgeByItsSpline)
{
    // Halfway between black and white, with the weights 1, 23, 23 and 1 of 48.
    const QImage edge = picture(Grey(5, {0, 0, 0, 240, 240, 240}));
    const Grey result = grey(transformed(edge, {step(tkOffset, -0.5)}, rsBicubic));
    EXPECT_EQ(result[2], (std::vector<int>{0, 5, 120, 235, 240, 240}));
}

TEST(Transform, ShowsTheGroundOutsideThePicture)
{
    QImage clear(4, 4, QImage::Format_ARGB32);
    clear.fill(Qt::white);
    const TTransformations aside{step(tkOffset, 2)};
    EXPECT_EQ(transformed(clear, aside).pixel(0, 0), 0x00ff00ff);
    EXPECT_EQ(transformed(clear.convertToFormat(QImage::Format_RGB32), aside).pixel(0, 0), 0xff000000);

    TImageTransform transform;
    transform.SetBackColor(Qt::yellow);
    transform.SetTransformations(aside);
    QImage target;
    ASSERT_TRUE(transform.Apply(target, clear));
    EXPECT_EQ(target.pixelColor(0, 0), QColor(Qt::yellow));
}

TEST(Transform, StepsKeepWithinTheirSettings)
{
    TTransformation skew = step(tkSkew, 30, 20);
    skew.SetX(-270);
    skew.SetY(90);
    EXPECT_EQ(skew.DisplayName(), "Skew (30°, 20°)");
    skew.SetKind(tkScale);
    EXPECT_EQ(skew.DisplayName(), "Scale (100%, 100%)");
    skew.SetKind(tkRotate);
    EXPECT_EQ(skew.DisplayName(), "Rotate (0°)");
}

TEST(ImageWork, TellsWhatHappens)
{
    QStringList events;
    TImageWork work;
    QObject::connect(&work, &TImageWork::OnProcessBegin, [&] { events += "begin"; });
    QObject::connect(&work, &TImageWork::OnProcessEnd, [&] { events += "end"; });
    QObject::connect(&work, &TImageWork::OnProcessSuccess, [&] { events += "success"; });
    QObject::connect(&work, &TImageWork::OnProcessFail, [&] { events += "fail"; });
    QObject::connect(&work, &TImageWork::OnTransformChange, [&] { events += "transform"; });
    const auto told = [&] { return std::exchange(events, {}); };

    EXPECT_TRUE(work.ProcessGraphic(uniform(7)));
    EXPECT_EQ(told(), (QStringList{"begin", "success", "end"}));
    EXPECT_FALSE(work.ProcessGraphic(QImage()));
    EXPECT_EQ(told(), (QStringList{"begin", "fail", "end"}));
    EXPECT_EQ(work.Result(), uniform(7));

    work.Transform().SetTransformations({step(tkScale, 0, 100)});
    EXPECT_EQ(told(), QStringList{"transform"});
    EXPECT_THROW(work.ProcessGraphic(uniform(7)), std::domain_error);
    EXPECT_EQ(told(), (QStringList{"begin", "end"}));

    work.Transform().BeginUpdate();
    work.Transform().SetTransformations({step(tkRotate, 10)});
    work.Transform().SetTransformations({step(tkScale, 0, 100)});
    work.Transform().EndUpdate();
    EXPECT_EQ(told(), QStringList());
}

TEST(ImageWork, HoldsOneFilterByClassOrName)
{
    int changes = 0;
    TImageWork work;
    QObject::connect(&work, &TImageWork::OnFilterChange, [&] { ++changes; });
    EXPECT_EQ(work.FilterName(), "Custom");
    ASSERT_EQ(work.FilterNames().size(), 41);

    work.SetFilterName("prewitt north SOUTH");
    EXPECT_EQ(work.FilterName(), "Prewitt North South");
    work.SetFilterName("no such filter");
    work.SetFilterName("Prewitt North South");
    EXPECT_EQ(std::exchange(changes, 0), 1);

    TMaxMinFilter filter;
    filter.SetSamplingBox(5);
    filter.SetHysteresis(40);
    work.SetFilter(filter);
    EXPECT_EQ(std::exchange(changes, 0), 1);
    auto& held = dynamic_cast<TMaxMinFilter&>(work.Filter());
    EXPECT_EQ(held.SamplingBox(), 5);
    EXPECT_EQ(held.Hysteresis(), 40);
    held.SetSamplingBox(3);
    EXPECT_EQ(changes, 1);
}

TEST(Filter, UniformPicturesStayUniform)
{
    TImageWork work;
    for (const QString& name : work.FilterNames()) {
        static const QRegularExpression edges("Custom|High Pass|Laplacian|Edge|Prewitt|Sobel|Line Mask");
        const int expected = name == "Smooth"       ? 91 // its factor is one too many
                             : name == "Emboss"     ? 127
                             : name.contains(edges) ? 0
                                                    : 100;
        work.SetFilterName(name);
        EXPECT_EQ(work.Filter().ApplyKernels(uniform(100)), uniform(expected)) << name.toStdString();
    }
}

TEST(Filter, KernelsLieOnThePictureAsTheyAreWritten)
{
    TCustomFilter filter;
    filter.SetKernelValue(1, 1, 1, 1); // the neighbour at the upper left
    const QImage source = picture({{1, 2, 3}, {4, 5, 6}, {7, 8, 9}});
    EXPECT_EQ(grey(filter.ApplyKernels(source)), (Grey{{1, 2, 3}, {4, 1, 2}, {7, 4, 5}}));
    filter.SetKernel(1, 4, 2, {1, 0, 0, 0, 0, 0, 0, 0}); // two to the left in the same row
    EXPECT_EQ(grey(filter.ApplyKernels(source)), (Grey{{1, 2, 1}, {4, 5, 4}, {7, 8, 7}}));
    EXPECT_EQ(grey(TSobelEdgeFilter().ApplyKernels(picture(Grey(3, {0, 0, 255, 255}))))[1],
              (std::vector<int>{0, 255, 255, 0}));
}

TEST(Filter, SumsAreMergedCutAndLimited)
{
    TCustomFilter filter;
    filter.SetKernel(3, 1, 1, {1, -3, 2});
    for (const auto& [operation, result] :
         std::map<TKernelMergeOp, int>{{opSUM, 0}, {opABS, 60}, {opDIF, 20}, {opRMS, 37}}) {
        filter.SetKernelMergeOp(operation);
        EXPECT_EQ(filter.ApplyKernels(uniform(10)), uniform(result)) << operation;
    }
    filter.SetKernel(1, 1, 1, {-3});
    filter.SetScaleFactor(2);
    filter.SetBias(100);
    EXPECT_EQ(filter.ApplyKernels(uniform(5)), uniform(93)); // -7.5 becomes -7
    EXPECT_EQ(filter.ApplyKernels(uniform(250)), uniform(0));
    filter.SetScaleFactor(0);
    EXPECT_THROW(filter.ApplyKernels(uniform(5)), std::domain_error);
}

TEST(Filter, GaussianKernelFollowsTheRadius)
{
    TGaussianBlurFilter blur;
    EXPECT_EQ(blur.KernelSize(), 5);
    EXPECT_EQ(blur.KernelValue(1, 1, 1), 1);
    EXPECT_EQ(blur.KernelValue(1, 3, 3), 55);
    EXPECT_EQ(blur.ScaleFactor(), 331);
    EXPECT_EQ(TUnsharpMaskFilter().KernelValue(1, 3, 3), 2 * 331 - 55);
    blur.SetRadius(-1);
    EXPECT_EQ(blur.Radius(), 1);
    for (const float radius : {0.01f, 0.3f, 8.0f}) {
        blur.SetRadius(radius);
        EXPECT_EQ(blur.ApplyKernels(uniform(255)), uniform(255)) << radius;
    }
}

TEST(Filter, ChoosesAmongNeighbours)
{
    const Grey plain(3, {10, 10, 10});
    const Grey grain{{10, 10, 10}, {10, 200, 10}, {10, 10, 10}},
        hole{{10, 10, 10}, {10, 0, 10}, {10, 10, 10}};
    const auto result = [](auto filter, const Grey& source) {
        return grey(filter.ApplyKernels(picture(source)));
    };
    EXPECT_EQ(result(TMinimumFilter(), grain), plain);
    EXPECT_EQ(result(TMaximumFilter(), hole), plain);
    EXPECT_EQ(result(TMedianFilter(), grain), plain);
    EXPECT_EQ(result(TMedianFilter(), {{9, 2, 7}, {4, 1, 6}, {3, 8, 5}})[1][1], 5);
    EXPECT_EQ(result(TDegrainBrightFilter(), grain), plain);
    EXPECT_EQ(result(TDegrainBrightFilter(), hole), hole);
    EXPECT_EQ(result(TDegrainDarkFilter(), hole), plain);
    EXPECT_EQ(result(TDegrainDarkFilter(), grain), grain);
    EXPECT_EQ(result(TDegrainFilter(), grain), plain);
    EXPECT_EQ(result(TDegrainFilter(), hole), plain);

    // By the light that the eye sees: blue is darker than red.
    QImage colours(2, 1, QImage::Format_ARGB32);
    colours.setPixel(0, 0, 0x80ff0000);
    colours.setPixel(1, 0, 0xff0000ff);
    EXPECT_EQ(TMinimumFilter().ApplyKernels(colours).pixel(0, 0), 0xff0000ff);
    EXPECT_EQ(TAverageFilter().ApplyKernels(colours).pixel(0, 0), 0x80e2001c);
}

TEST(Filter, SmoothsOnlyBetweenEdges)
{
    const QImage slope = picture(Grey(3, {0, 60, 100}));
    TMaxMinFilter sharper;
    TMinMaxFilter other;
    EXPECT_EQ(grey(sharper.ApplyKernels(slope))[1], (std::vector<int>{0, 100, 100}));
    EXPECT_EQ(grey(other.ApplyKernels(slope))[1], (std::vector<int>{60, 0, 60}));
    sharper.SetHysteresis(100);
    EXPECT_EQ(grey(sharper.ApplyKernels(slope))[1], (std::vector<int>{20, 53, 86}));
}

TEST(Filter, MosaicCountsFromTheLowerLeft)
{
    const QImage source = picture({{0, 0, 0, 0}, {0, 0, 90, 0}, {0, 0, 0, 0}, {90, 0, 0, 0}});
    EXPECT_EQ(grey(TMosaicFilter().ApplyKernels(source)),
              (Grey{{0, 0, 10, 10}, {0, 0, 10, 10}, {60, 60, 0, 0}, {60, 60, 0, 0}}));
}

TEST(Filter, OfOnesOwnIsKeptInAStream)
{
    const auto saved = [](const TCustomFilter& filter) {
        QBuffer buffer;
        buffer.open(QBuffer::WriteOnly);
        filter.SaveToStream(buffer);
        return buffer.data();
    };
    const auto load = [](TCustomFilter& filter, QByteArray data) {
        QBuffer buffer(&data);
        buffer.open(QBuffer::ReadOnly);
        return filter.LoadFromStream(buffer);
    };
    TCustomFilter filter, copy;
    EXPECT_EQ(saved(filter), QByteArray::fromHex("000000000100000000010003000300") + QByteArray(36, 0));

    filter.SetKernel(2, 2, 1, {1, 2, 3, -4});
    filter.SetBias(-5);
    filter.SetKernelMergeOp(opRMS);
    const auto data = QByteArray::fromHex("fbffffff0100000003020002000100"
                                          "010000000300000002000000fcffffff");
    EXPECT_EQ(saved(filter), data);
    EXPECT_FALSE(load(copy, data.chopped(1)));
    EXPECT_EQ(copy.Bias(), 0);
    ASSERT_TRUE(load(copy, data));
    EXPECT_EQ(saved(copy), data);

    copy.SetKernelWidth(3);
    EXPECT_EQ(copy.GetKernelValues(), std::vector<int>(6, 0));
}
