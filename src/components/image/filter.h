#pragma once
#include "components/image/process.h"

#include <QImage>
#include <vector>

class QIODevice;

// How the sums of several kernels become one: added, added as absolute values, the difference from one to the
// next, or the root of the squares.
enum TKernelMergeOp : quint8 { opSUM, opABS, opDIF, opRMS };

// The box around a pixel: how far it reaches to each side.
struct FilterBox {
    int left, right, up, down;
};

// Computes each pixel from the box around it; outside the picture, the pixel itself takes the neighbour's
// place. The transparency of a picture stays as it is.
class TImageBaseFilter : public TImageBaseProcess {
  public:
    int Bias() const { return bias_; }
    int ScaleFactor() const { return scaleFactor_; }
    TKernelMergeOp KernelMergeOp() const { return mergeOp_; }
    int KernelCount() const { return count_; }
    int KernelWidth() const { return width_; }
    int KernelHeight() const { return height_; }
    int KernelSize() const { return width_ == height_ ? width_ : 0; } // 0 when it isn't square
    int KernelValue(int kernel, int row, int column) const { return values_[cell(kernel, row, column)]; }
    std::vector<int> GetKernelValues() const; // kernel by kernel, row by row

    // Takes over the settings that both filters have.
    virtual void Assign(const TImageBaseFilter&) {}

    // The filtered picture. Throws std::domain_error when the scale factor is 0.
    virtual QImage ApplyKernels(const QImage& source) const;

  protected:
    // False when nothing changes; otherwise all values are 0 afterwards.
    bool SetKernelSize(int count, int width, int height);
    void SetKernelValue(int kernel, int row, int column, int value);
    void SetKernelValues(const std::vector<int>& values); // in the order of GetKernelValues

    FilterBox box() const { return {width_ / 2, (width_ - 1) / 2, (height_ - 1) / 2, height_ / 2}; }
    // The picture with 8 bits in each channel, as every filter reads it.
    static QImage toPixels(const QImage& source);

    int bias_ = 0, scaleFactor_ = 1;
    TKernelMergeOp mergeOp_ = opSUM;
    std::vector<qint32> values_; // cell by cell; in each cell the values of all kernels

  private:
    size_t cell(int kernel, int row, int column) const
    {
        return (size_t(row - 1) * width_ + column - 1) * count_ + kernel - 1;
    }
    // Sums for one row, channel by channel: of one kernel, and of all as the merge operation wants it.
    void ApplyKernel(int kernel, const QImage& source, int y, std::vector<int>& sums) const;
    void MergeKernels(const QImage& source, int y, std::vector<int>& sums) const;
    void writeRow(QImage& target, int y, const std::vector<int>& sums) const;

    int count_ = 0, width_ = 0, height_ = 0;
};

// The light of a pixel, 0 to 255.
constexpr int luminance(QRgb pixel)
{
    return (qRed(pixel) * 30 + qGreen(pixel) * 59 + qBlue(pixel) * 11) / 100;
}

// The filter with free kernels.
class TCustomFilter : public TImageBaseFilter {
  public:
    TCustomFilter() { SetKernelSize(1, 3, 3); }

    void SetBias(int bias);
    void SetScaleFactor(int factor);
    void SetKernelMergeOp(TKernelMergeOp operation);
    // A change of the size clears all values.
    void SetKernelCount(int count) { SetKernel(count, KernelWidth(), KernelHeight()); }
    void SetKernelWidth(int width) { SetKernel(KernelCount(), width, KernelHeight()); }
    void SetKernelHeight(int height) { SetKernel(KernelCount(), KernelWidth(), height); }
    void SetKernel(int count, int width, int height, const std::vector<int>& values = {});
    using TImageBaseFilter::SetKernelValue;
    using TImageBaseFilter::SetKernelValues;

    void Assign(const TImageBaseFilter& other) override;

    void SaveToStream(QIODevice& stream) const;
    // False, and nothing changes, when the stream holds no whole filter.
    bool LoadFromStream(QIODevice& stream);
};
