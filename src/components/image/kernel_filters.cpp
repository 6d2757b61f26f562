/*
 * Computes the kernels that the ready-made filters hand to TImageBaseFilter. The fixed ones are
 * copied from rows of numbers; the Gaussian ones are rebuilt from the radius by UpdateKernel,
 * which samples a bell, rounds it and passes it to BuildKernel for the final values and the scale
 * factor.
 */
#include "components/image/kernel_filters.h"

#include <cmath>
#include <numeric>

TBuiltInFilter::TBuiltInFilter(int scaleFactor, Rows rows, TKernelMergeOp mergeOp)
{
    scaleFactor_ = scaleFactor;
    mergeOp_ = mergeOp;
    // The first row tells the side of the squares: six rows of 3 make two 3x3 kernels.
    const int size = int(rows.begin()->size());
    SetKernelSize(int(rows.size()) / size, size, size);
    std::vector<int> values;
    for (const auto& row : rows)
        values.insert(values.end(), row);
    SetKernelValues(values);
}

TEmbossFilter::TEmbossFilter() : TBuiltInFilter(1, {{1, 0, 0}, {0, 0, 0}, {0, 0, -1}})
{
    bias_ = 127;
}

QImage TEmbossFilter::ApplyKernels(const QImage& source) const
{
    QImage image = TBuiltInFilter::ApplyKernels(source);
    for (int y = 0; y < image.height(); ++y) {
        auto* row = reinterpret_cast<QRgb*>(image.scanLine(y));
        for (int x = 0; x < image.width(); ++x)
            row[x] = (row[x] & 0xff000000) | QRgb(luminance(row[x])) * 0x010101;
    }
    return image;
}

void TGaussianBaseFilter::SetRadius(float radius)
{
    // Written this way, the test also refuses NaN.
    if (radius == radius_ || !(radius > 0)) return;
    radius_ = radius;
    UpdateKernel();
}

void TGaussianBaseFilter::Assign(const TImageBaseFilter& other)
{
    if (const auto* gaussian = dynamic_cast<const TGaussianBaseFilter*>(&other)) SetRadius(gaussian->radius_);
}

void TGaussianBaseFilter::UpdateKernel()
{
    constexpr int widest = 50;
    const double spread = -2.0 * radius_ * radius_;
    const auto bell = [&](int u, int v) { return std::exp((u * u + v * v) / spread); };
    double total = 0;
    for (int v = -widest; v <= widest; ++v)
        for (int u = -widest; u <= widest; ++u)
            total += bell(u, v);

    // The kernel ends where the rest would not change a channel by half a step.
    int reach = widest;
    for (double rest = 0; reach > 1 && rest < 1.0 / 510; --reach)
        rest += 4 * bell(0, reach) / total;

    // The corners weigh 1. A bell so narrow that the sums would not fit 32 bits has corners of 0 instead.
    std::vector<double> square;
    for (int v = -reach; v <= reach; ++v)
        for (int u = -reach; u <= reach; ++u)
            square.push_back(bell(u, v));
    const double sum = std::accumulate(square.begin(), square.end(), 0.0);
    // At radius 1 the square reaches 2 to each side: the corner is exp(-4), so it becomes 1 and
    // the centre 55. The limit of 2e6 leaves room for the unsharp mask, whose weights, taken
    // without sign, total up to about three times that: 6e6 * 255 is below 2^31.
    const double factor = std::min(sum / square.front(), 2e6);
    std::vector<int> values;
    for (const double value : square)
        values.push_back(int(std::nearbyint(factor * value / sum)));

    BeginUpdate();
    SetKernelSize(1, 2 * reach + 1, 2 * reach + 1);
    BuildKernel(std::move(values));
    EndUpdate();
}

void TGaussianBlurFilter::BuildKernel(std::vector<int> bell)
{
    scaleFactor_ = std::accumulate(bell.begin(), bell.end(), 0);
    SetKernelValues(bell);
}

void TUnsharpMaskFilter::BuildKernel(std::vector<int> bell)
{
    scaleFactor_ = std::accumulate(bell.begin(), bell.end(), 0);
    for (int& value : bell)
        value = -value;
    // The side is odd, so this is the centre. The kernel then totals 2 * scaleFactor_ -
    // scaleFactor_, which keeps flat areas as they are.
    bell[bell.size() / 2] += 2 * scaleFactor_;
    SetKernelValues(bell);
}
