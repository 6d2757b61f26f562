// Pictures of 12 megapixels. Their limits are so many plain copies, measured in the same run.
#include "bench.h"
#include "components/image/image_work.h"

#include <utility>

using bench::Clock, bench::Measurement;

static const QImage& picture()
{
    static const QImage noise = [] {
        QImage image(4000, 3000, QImage::Format_RGB32);
        quint32 value = 1;
        for (int y = 0; y < image.height(); ++y) {
            auto* row = reinterpret_cast<QRgb*>(image.scanLine(y));
            for (int x = 0; x < image.width(); ++x)
                row[x] = 0xff000000 | (value = value * 1664525 + 1013904223) >> 8;
        }
        return image;
    }();
    return noise;
}

static void measure(Clock& clock, int copies, const std::function<void()>& work)
{
    Clock plain;
    picture();
    plain.start();
    const QImage copy = picture().copy();
    plain.stop();
    clock.limit = copies * plain.milliseconds;
    clock.start();
    work();
    clock.stop();
}

static void filter(Clock& clock, const QString& name, int copies)
{
    TImageWork work;
    work.SetFilterName(name);
    measure(clock, copies, [&] { work.Filter().ApplyKernels(picture()); });
}

static const Measurement lowPass("Picture: low-pass filter", 0,
                                 [](Clock& clock) { filter(clock, "Low Pass", 10); });

static const Measurement edges("Picture: Sobel edges", 0,
                               [](Clock& clock) { filter(clock, "Sobel Edge", 25); });

static const Measurement turn("Picture: turned by 30 degrees", 0, [](Clock& clock) {
    TTransformation step;
    step.SetAngle(30);
    TImageWork work;
    work.Transform().SetTransformations({step});
    measure(clock, 40, [&] { work.ProcessGraphic(picture()); });
});
