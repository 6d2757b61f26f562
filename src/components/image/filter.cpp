/*
 * Runs a picture through integer kernels one row at a time: ApplyKernels turns it into 32-bit
 * pixels, gathers four sums per pixel from ApplyKernel or MergeKernels, and writeRow divides,
 * biases and clamps them into the result. The kernel values lie in one flat array, and access by
 * kernel, row and column counts from 1. Changes of several settings are bracketed by BeginUpdate
 * and EndUpdate so that the owner is told once.
 */
#include "components/image/filter.h"

#include <algorithm>
#include <cmath>
#include <QDataStream>
#include <QIODevice>
#include <stdexcept>

QImage TImageBaseFilter::toPixels(const QImage& source)
{
    return source.convertToFormat(source.hasAlphaChannel() ? QImage::Format_ARGB32 : QImage::Format_RGB32);
}

bool TImageBaseFilter::SetKernelSize(int count, int width, int height)
{
    // Reports nothing by itself: the caller has to call Changed or go on to set values other than
    // 0.
    if (count == count_ && width == width_ && height == height_) return false;
    count_ = count, width_ = width, height_ = height;
    values_.assign(size_t(count) * width * height, 0);
    return true;
}

void TImageBaseFilter::SetKernelValue(int kernel, int row, int column, int value)
{
    // The index isn't checked, so kernel, row and column must lie within the size. With two 3x3
    // kernels, kernel 2, row 1, column 2 is index (0 * 3 + 1) * 2 + 1 = 3.
    qint32& current = values_[cell(kernel, row, column)];
    if (current == value) return;
    current = value;
    Changed();
}

void TImageBaseFilter::SetKernelValues(const std::vector<int>& values)
{
    // A list that is too short leaves the remaining cells as they were, and surplus values are
    // ignored.
    BeginUpdate();
    auto value = values.begin();
    for (int kernel = 1; kernel <= count_; ++kernel)
        for (int row = 1; row <= height_; ++row)
            for (int column = 1; column <= width_ && value != values.end(); ++column)
                SetKernelValue(kernel, row, column, *value++);
    EndUpdate();
}

std::vector<int> TImageBaseFilter::GetKernelValues() const
{
    std::vector<int> values;
    for (int kernel = 1; kernel <= count_; ++kernel)
        for (int row = 1; row <= height_; ++row)
            for (int column = 1; column <= width_; ++column)
                values.push_back(KernelValue(kernel, row, column));
    return values;
}

// Goes cell by cell over the whole row, which the compiler turns into vector instructions.
void TImageBaseFilter::ApplyKernel(int kernel, const QImage& source, int y, std::vector<int>& sums) const
{
    std::fill(sums.begin(), sums.end(), 0);
    const int width = source.width();
    const uchar* centre = source.constScanLine(y);
    for (int row = 1; row <= height_; ++row) {
        const int neighbourY = y - box().up + row - 1;
        const bool inside = neighbourY >= 0 && neighbourY < source.height();
        const uchar* neighbours = inside ? source.constScanLine(neighbourY) : nullptr;
        for (int column = 1; column <= width_; ++column) {
            const int factor = KernelValue(kernel, row, column);
            if (factor == 0) continue;
            const auto add = [&](const uchar* channels, int first, int last) {
                int* sum = sums.data();
                for (int i = 4 * first; i < 4 * last; ++i)
                    sum[i] += channels[i] * factor;
            };
            const int shift = column - 1 - box().left;
            // Pixels before first and from last on have their neighbour outside the picture and
            // add the centre instead. With a width of 10, a shift of -1 gives 1 to 10 and a shift
            // of 2 gives 0 to 8; a row outside gives 10 to 10, so the null pointer isn't touched.
            const int first = inside ? std::clamp(-shift, 0, width) : width;
            const int last = inside ? std::clamp(width - shift, 0, width) : width;
            add(centre, 0, first);
            if (first < last) add(neighbours + 4 * shift, first, last);
            add(centre, last, width);
        }
    }
}

void TImageBaseFilter::MergeKernels(const QImage& source, int y, std::vector<int>& sums) const
{
    // Doubles, because squares soon outgrow an int: a sum of 50000 gives 2.5 billion. Until the
    // result is copied back, sums is scratch space for one kernel after the other.
    std::vector<double> merged(sums.size());
    const auto merge = [&](auto operation) {
        for (int kernel = 1; kernel <= count_; ++kernel) {
            ApplyKernel(kernel, source, y, sums);
            for (size_t i = 0; i < sums.size(); ++i)
                merged[i] = operation(merged[i], double(sums[i]), kernel == 1);
        }
    };
    switch (mergeOp_) {
    case opSUM:
        merge([](double total, double sum, bool) { return total + sum; });
        break;
    case opABS:
        merge([](double total, double sum, bool) { return total + std::abs(sum); });
        break;
    case opDIF:
        // The first sum replaces the initial 0 and keeps its sign. Sums of 5, 8 and 2 become 5,
        // then 3, then 1.
        merge([](double total, double sum, bool first) { return first ? sum : std::abs(total - sum); });
        break;
    case opRMS:
        merge([](double total, double sum, bool) { return total + sum * sum; });
        for (double& total : merged)
            total = std::sqrt(total);
        break;
    }
    std::copy(merged.begin(), merged.end(), sums.begin());
}

QImage TImageBaseFilter::ApplyKernels(const QImage& source) const
{
    if (scaleFactor_ == 0) throw std::domain_error("a filter can't divide by a scale factor of 0");
    const QImage pixels = toPixels(source);
    // Shares its data with pixels until scanLine detaches it, so the kernels go on reading
    // unfiltered rows, and the transparency is already in place.
    QImage target = pixels;
    std::vector<int> sums(4 * size_t(pixels.width()));
    for (int y = 0; y < pixels.height(); ++y) {
        // A single kernel bypasses the merge operation: even with opABS its sum keeps its sign.
        if (count_ == 1)
            ApplyKernel(1, pixels, y, sums);
        else
            MergeKernels(pixels, y, sums);
        writeRow(target, y, sums);
    }
    return target;
}

void TImageBaseFilter::writeRow(QImage& target, int y, const std::vector<int>& sums) const
{
    const int width = target.width(), bias = bias_;
    const double factor = scaleFactor_;
    const int* sum = sums.data();
    auto* pixels = reinterpret_cast<QRgb*>(target.scanLine(y));
    // The quotient loses its fraction before the bias is added: a sum of 700 with a factor of 9
    // gives 77.
    const auto channel = [&](int i) { return QRgb(std::clamp(int(sum[i] / factor) + bias, 0, 255)); };
    for (int x = 0; x < width; ++x)
        pixels[x] =
            (pixels[x] & 0xff000000) | channel(4 * x) | channel(4 * x + 1) << 8 | channel(4 * x + 2) << 16;
}

void TCustomFilter::SetBias(int bias)
{
    if (bias == bias_) return;
    bias_ = bias;
    Changed();
}

void TCustomFilter::SetScaleFactor(int factor)
{
    if (factor == scaleFactor_) return;
    scaleFactor_ = factor;
    Changed();
}

void TCustomFilter::SetKernelMergeOp(TKernelMergeOp operation)
{
    if (operation == mergeOp_) return;
    mergeOp_ = operation;
    if (KernelCount() > 1) Changed();
}

void TCustomFilter::SetKernel(int count, int width, int height, const std::vector<int>& values)
{
    BeginUpdate();
    // The report is needed here because the values that follow may be empty or all 0 and then
    // report nothing.
    if (SetKernelSize(count, width, height)) Changed();
    SetKernelValues(values);
    EndUpdate();
}

void TCustomFilter::Assign(const TImageBaseFilter& other)
{
    BeginUpdate();
    SetBias(other.Bias());
    SetScaleFactor(other.ScaleFactor());
    SetKernelMergeOp(other.KernelMergeOp());
    SetKernel(other.KernelCount(), other.KernelWidth(), other.KernelHeight(), other.GetKernelValues());
    EndUpdate();
}

void TCustomFilter::SaveToStream(QIODevice& stream) const
{
    // 15 bytes of settings, then 4 for each value in memory order, not in that of GetKernelValues;
    // a single 3x3 kernel takes 51 in all.
    QDataStream data(&stream);
    data.setByteOrder(QDataStream::LittleEndian);
    data << qint32(bias_) << qint32(scaleFactor_) << quint8(mergeOp_) << quint16(KernelCount())
         << quint16(KernelWidth()) << quint16(KernelHeight());
    for (const qint32 value : values_)
        data << value;
}

bool TCustomFilter::LoadFromStream(QIODevice& stream)
{
    QDataStream data(&stream);
    data.setByteOrder(QDataStream::LittleEndian);
    qint32 bias = 0, factor = 0;
    quint8 operation = 0;
    quint16 count = 0, width = 0, height = 0;
    data >> bias >> factor >> operation >> count >> width >> height;
    if (data.status() != QDataStream::Ok || operation > opRMS) return false;
    const quint64 cells = quint64(count) * width * height;
    // Comes before the memory is requested, so a damaged header can't ask for more values than the
    // stream has. Nothing has been set up to here, which leaves the filter unchanged on failure.
    if (quint64(stream.bytesAvailable()) / sizeof(qint32) < cells) return false;
    std::vector<qint32> values(cells);
    for (qint32& value : values)
        data >> value;

    BeginUpdate();
    SetBias(bias);
    SetScaleFactor(factor);
    SetKernelMergeOp(TKernelMergeOp(operation));
    SetKernelSize(count, width, height);
    // The stream has the order of the memory, so the values go in directly. That bypasses
    // SetKernelValue and its report, hence the call of Changed.
    values_ = std::move(values);
    Changed();
    EndUpdate();
    return true;
}
