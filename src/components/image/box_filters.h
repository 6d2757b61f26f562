#pragma once
#include "components/image/filter.h"

// Filters that choose or average among the pixels of a box instead of weighing them.
class TWithoutKernelBaseFilter : public TImageBaseFilter {
  public:
    TWithoutKernelBaseFilter() { SetKernelSize(0, 3, 3); }
    int SamplingBox() const { return KernelSize(); }
    void SetSamplingBox(int size); // at least 1
    void Assign(const TImageBaseFilter& other) override { SetSamplingBox(other.KernelSize()); }
};

struct TMosaicFilter : TWithoutKernelBaseFilter {
    QImage ApplyKernels(const QImage& source) const override;
};
struct TMinimumFilter : TWithoutKernelBaseFilter {
    QImage ApplyKernels(const QImage& source) const override;
};
struct TMaximumFilter : TWithoutKernelBaseFilter {
    QImage ApplyKernels(const QImage& source) const override;
};
struct TMedianFilter : TWithoutKernelBaseFilter {
    QImage ApplyKernels(const QImage& source) const override;
};

// Smooth areas become smoother, edges sharper: where the box spans more light than the hysteresis, a pixel
// takes the darkest or the brightest of it, else the average.
class TBoundaryBaseFilter : public TWithoutKernelBaseFilter {
  public:
    int Hysteresis() const { return hysteresis_; }
    void SetHysteresis(quint8 hysteresis);
    void Assign(const TImageBaseFilter& other) override;

  protected:
    QImage smooth(const QImage& source, bool toNearer) const;

  private:
    quint8 hysteresis_ = 3;
};
struct TMaxMinFilter : TBoundaryBaseFilter {
    QImage ApplyKernels(const QImage& source) const override { return smooth(source, true); }
};
struct TMinMaxFilter : TBoundaryBaseFilter {
    QImage ApplyKernels(const QImage& source) const override { return smooth(source, false); }
};

// Remove single grains: a pixel that stands out from its surroundings in every direction.
struct TDegrainBrightFilter : TWithoutKernelBaseFilter {
    QImage ApplyKernels(const QImage& source) const override;
};
struct TDegrainDarkFilter : TWithoutKernelBaseFilter {
    QImage ApplyKernels(const QImage& source) const override;
};
struct TDegrainFilter : TWithoutKernelBaseFilter {
    QImage ApplyKernels(const QImage& source) const override;
};
