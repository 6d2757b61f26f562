/*
 * Declares filters that supply kernels, scale factor and bias to TImageBaseFilter, which does the
 * work on the picture; TEmbossFilter adds a step of its own. The scale factor divides the weighted
 * sum: a kernel that totals the same keeps flat areas, one that totals 0 turns them into the bias,
 * black by default. Results are clamped to 0 to 255, so a single kernel for one direction shows
 * just the edges that rise its way.
 */
#pragma once
#include "components/image/filter.h"

// A filter whose kernels are fixed: squares, given by their rows from the top, one kernel below the other.
class TBuiltInFilter : public TImageBaseFilter {
  protected:
    using Rows = std::initializer_list<std::initializer_list<int>>;
    // Every row must have as many values as the first, and the number of rows must be a multiple
    // of that.
    TBuiltInFilter(int scaleFactor, Rows rows, TKernelMergeOp mergeOp = opSUM);
};

// One white pixel among black ones spreads as 255 / 9 = 28 over the 3x3 box.
struct TAverageFilter : TBuiltInFilter {
    TAverageFilter() : TBuiltInFilter(9, {{1, 1, 1}, {1, 1, 1}, {1, 1, 1}}) {}
};
struct TAverageMoreFilter : TBuiltInFilter {
    TAverageMoreFilter()
        : TBuiltInFilter(
              25, {{1, 1, 1, 1, 1}, {1, 1, 1, 1, 1}, {1, 1, 1, 1, 1}, {1, 1, 1, 1, 1}, {1, 1, 1, 1, 1}})
    {
    }
};
struct TBlurFilter : TBuiltInFilter {
    TBlurFilter() : TBuiltInFilter(14, {{1, 2, 1}, {2, 2, 2}, {1, 2, 1}}) {}
};
struct TBlurMoreFilter : TBuiltInFilter {
    TBlurMoreFilter()
        : TBuiltInFilter(
              32, {{0, 1, 1, 1, 0}, {1, 2, 2, 2, 1}, {1, 2, 4, 2, 1}, {1, 2, 2, 2, 1}, {0, 1, 1, 1, 0}})
    {
    }
};
// Darkens a little: the factor is one more than the kernel's sum.
struct TSmoothFilter : TBuiltInFilter {
    // The weights total 11, so a flat area of 240 becomes 240 * 11 / 12 = 220.
    TSmoothFilter() : TBuiltInFilter(12, {{1, 1, 1}, {1, 3, 1}, {1, 1, 1}}) {}
};
struct TSmoothCircleFilter : TBuiltInFilter {
    TSmoothCircleFilter()
        : TBuiltInFilter(
              21, {{0, 1, 1, 1, 0}, {1, 1, 1, 1, 1}, {1, 1, 1, 1, 1}, {1, 1, 1, 1, 1}, {0, 1, 1, 1, 0}})
    {
    }
};
struct TSmoothConeFilter : TBuiltInFilter {
    TSmoothConeFilter()
        : TBuiltInFilter(
              25, {{0, 0, 1, 0, 0}, {0, 2, 2, 2, 0}, {1, 2, 5, 2, 1}, {0, 2, 2, 2, 0}, {0, 0, 1, 0, 0}})
    {
    }
};
// Each weight is the product of 1, 2, 3, 2, 1 by row and by column, hence the total of 9 * 9 = 81.
struct TSmoothPyramidalFilter : TBuiltInFilter {
    TSmoothPyramidalFilter()
        : TBuiltInFilter(
              81, {{1, 2, 3, 2, 1}, {2, 4, 6, 4, 2}, {3, 6, 9, 6, 3}, {2, 4, 6, 4, 2}, {1, 2, 3, 2, 1}})
    {
    }
};
// The weights total 1. A pixel of 120 among neighbours of 100 becomes 5 * 120 - 400 = 200.
struct TSharpenFilter : TBuiltInFilter {
    TSharpenFilter() : TBuiltInFilter(1, {{0, -1, 0}, {-1, 5, -1}, {0, -1, 0}}) {}
};
struct TSharpenMoreFilter : TBuiltInFilter {
    TSharpenMoreFilter() : TBuiltInFilter(1, {{-1, -1, -1}, {-1, 9, -1}, {-1, -1, -1}}) {}
};
struct TLowPassFilter : TBuiltInFilter {
    TLowPassFilter() : TBuiltInFilter(16, {{1, 2, 1}, {2, 4, 2}, {1, 2, 1}}) {}
};
// Pixels brighter than their surroundings remain; darker ones have a negative sum and end at 0.
struct THighPassFilter : TBuiltInFilter {
    THighPassFilter() : TBuiltInFilter(1, {{-1, -1, -1}, {-1, 8, -1}, {-1, -1, -1}}) {}
};
// The negative centre reverses the sign of the high pass: pixels darker than their neighbours
// remain.
struct TLaplacianFilter : TBuiltInFilter {
    TLaplacianFilter() : TBuiltInFilter(1, {{0, 1, 0}, {1, -4, 1}, {0, 1, 0}}) {}
};
struct TEdgeFilter : TBuiltInFilter {
    TEdgeFilter() : TBuiltInFilter(1, {{-1, -2, -1}, {-2, 12, -2}, {-1, -2, -1}}) {}
};

// The row above less the row below: light over dark gives a positive sum, dark over light is
// clamped to 0.
struct TPrewittNorthSouthFilter : TBuiltInFilter {
    TPrewittNorthSouthFilter() : TBuiltInFilter(1, {{1, 1, 1}, {0, 0, 0}, {-1, -1, -1}}) {}
};
struct TPrewittSouthNorthFilter : TBuiltInFilter {
    TPrewittSouthNorthFilter() : TBuiltInFilter(1, {{-1, -1, -1}, {0, 0, 0}, {1, 1, 1}}) {}
};
struct TPrewittEastWestFilter : TBuiltInFilter {
    TPrewittEastWestFilter() : TBuiltInFilter(1, {{1, 0, -1}, {1, 0, -1}, {1, 0, -1}}) {}
};
struct TPrewittWestEastFilter : TBuiltInFilter {
    TPrewittWestEastFilter() : TBuiltInFilter(1, {{-1, 0, 1}, {-1, 0, 1}, {-1, 0, 1}}) {}
};
// Two kernels, one for each axis, merged by the root of the squares: sums of 30 and 40 give 50,
// and the sign of either doesn't matter.
struct TPrewittEdgeFilter : TBuiltInFilter {
    TPrewittEdgeFilter()
        : TBuiltInFilter(1, {{1, 1, 1}, {0, 0, 0}, {-1, -1, -1}, {1, 0, -1}, {1, 0, -1}, {1, 0, -1}}, opRMS)
    {
    }
};
struct TSobelNorthSouthFilter : TBuiltInFilter {
    TSobelNorthSouthFilter() : TBuiltInFilter(1, {{1, 2, 1}, {0, 0, 0}, {-1, -2, -1}}) {}
};
struct TSobelSouthNorthFilter : TBuiltInFilter {
    TSobelSouthNorthFilter() : TBuiltInFilter(1, {{-1, -2, -1}, {0, 0, 0}, {1, 2, 1}}) {}
};
struct TSobelEastWestFilter : TBuiltInFilter {
    TSobelEastWestFilter() : TBuiltInFilter(1, {{1, 0, -1}, {2, 0, -2}, {1, 0, -1}}) {}
};
struct TSobelWestEastFilter : TBuiltInFilter {
    TSobelWestEastFilter() : TBuiltInFilter(1, {{-1, 0, 1}, {-2, 0, 2}, {-1, 0, 1}}) {}
};
struct TSobelEdgeFilter : TBuiltInFilter {
    TSobelEdgeFilter()
        : TBuiltInFilter(1, {{1, 2, 1}, {0, 0, 0}, {-1, -2, -1}, {-1, 0, 1}, {-2, 0, 2}, {-1, 0, 1}}, opRMS)
    {
    }
};
// A vertical line of 110 on 100, one pixel wide, gives 3 * 2 * 110 - 6 * 100 = 60; a flat area
// gives 0.
struct TLineMaskVerticalFilter : TBuiltInFilter {
    TLineMaskVerticalFilter() : TBuiltInFilter(1, {{-1, 2, -1}, {-1, 2, -1}, {-1, 2, -1}}) {}
};
struct TLineMaskHorizontalFilter : TBuiltInFilter {
    TLineMaskHorizontalFilter() : TBuiltInFilter(1, {{-1, -1, -1}, {2, 2, 2}, {-1, -1, -1}}) {}
};
struct TLineMaskFilter : TBuiltInFilter {
    TLineMaskFilter()
        : TBuiltInFilter(1, {{-1, 2, -1}, {-1, 2, -1}, {-1, 2, -1}, {-1, -1, -1}, {2, 2, 2}, {-1, -1, -1}},
                         opRMS)
    {
    }
};

struct TEmbossFilter : TBuiltInFilter {
    TEmbossFilter();
    QImage ApplyKernels(const QImage& source) const override; // in shades of grey
};
// The weights total 1, so flat areas keep their colour without a bias.
struct TEmbossColorFilter : TBuiltInFilter {
    TEmbossColorFilter() : TBuiltInFilter(1, {{2, 0, 0}, {0, 1, 0}, {0, 0, -2}}) {}
};

// The kernel is a bell around the pixel, as wide as the radius asks.
class TGaussianBaseFilter : public TImageBaseFilter {
  public:
    float Radius() const { return radius_; }
    void SetRadius(float radius); // above 0
    void Assign(const TImageBaseFilter& other) override;

  protected:
    // Calls BuildKernel, so the constructor of the derived class has to start it: during the
    // constructor of this class the override isn't in place yet.
    void UpdateKernel();
    // From the bell in whole numbers, row by row.
    virtual void BuildKernel(std::vector<int> bell) = 0;

  private:
    float radius_ = 1;
};

class TGaussianBlurFilter : public TGaussianBaseFilter {
  public:
    TGaussianBlurFilter() { UpdateKernel(); }

  private:
    void BuildKernel(std::vector<int> bell) override;
};

// Twice the pixel less the blurred one.
class TUnsharpMaskFilter : public TGaussianBaseFilter {
  public:
    TUnsharpMaskFilter() { UpdateKernel(); }

  private:
    void BuildKernel(std::vector<int> bell) override;
};
