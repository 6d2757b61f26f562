/*
 * Holds one filter and one transform and turns their change callbacks into Qt signals. A table of
 * names, types and factory functions serves both ways of choosing a filter: a name is looked up
 * for its type, and SetFilterClass creates the new object from the type. ProcessGraphic sends
 * pictures through the transform only; the filter takes no part in it.
 */
#include "components/image/image_work.h"

#include "components/image/box_filters.h"
#include "components/image/kernel_filters.h"

#include <algorithm>
#include <QScopeGuard>

namespace {

struct FilterClass {
    QString name;
    std::type_index type;
    std::unique_ptr<TImageBaseFilter> (*create)();
};

template<class Filter>
FilterClass named(const char* name)
{
    // The return type has to be spelled out: otherwise the lambda would return a pointer to Filter
    // and not fit create.
    return {name, typeid(Filter),
            []() -> std::unique_ptr<TImageBaseFilter> { return std::make_unique<Filter>(); }};
}

const std::vector<FilterClass>& filterClasses()
{
    // Built on the first call. A filter class has to be listed here to be chosen by type or name,
    // and the order is that of FilterNames.
    static const std::vector<FilterClass> classes = {
        named<TCustomFilter>("Custom"),
        named<TAverageFilter>("Average"),
        named<TAverageMoreFilter>("Average More"),
        named<TBlurFilter>("Blur"),
        named<TBlurMoreFilter>("Blur More"),
        named<TGaussianBlurFilter>("Gaussian Blur"),
        named<TLowPassFilter>("Low Pass"),
        named<TSmoothFilter>("Smooth"),
        named<TSmoothCircleFilter>("Smooth Circle"),
        named<TSmoothConeFilter>("Smooth Cone"),
        named<TSmoothPyramidalFilter>("Smooth Pyramidal"),
        named<TSharpenFilter>("Sharpen"),
        named<TSharpenMoreFilter>("Sharpen More"),
        named<TUnsharpMaskFilter>("Unsharp Mask"),
        named<THighPassFilter>("High Pass"),
        named<TLaplacianFilter>("Laplacian"),
        named<TEdgeFilter>("Edge"),
        named<TPrewittNorthSouthFilter>("Prewitt North South"),
        named<TPrewittSouthNorthFilter>("Prewitt South North"),
        named<TPrewittEastWestFilter>("Prewitt East West"),
        named<TPrewittWestEastFilter>("Prewitt West East"),
        named<TPrewittEdgeFilter>("Prewitt Edge"),
        named<TSobelNorthSouthFilter>("Sobel North South"),
        named<TSobelSouthNorthFilter>("Sobel South North"),
        named<TSobelEastWestFilter>("Sobel East West"),
        named<TSobelWestEastFilter>("Sobel West East"),
        named<TSobelEdgeFilter>("Sobel Edge"),
        named<TLineMaskVerticalFilter>("Line Mask Vertical"),
        named<TLineMaskHorizontalFilter>("Line Mask Horizontal"),
        named<TLineMaskFilter>("Line Mask"),
        named<TEmbossFilter>("Emboss"),
        named<TEmbossColorFilter>("Emboss Color"),
        named<TMosaicFilter>("Mosaic"),
        named<TMinimumFilter>("Minimum"),
        named<TMaximumFilter>("Maximum"),
        named<TMaxMinFilter>("Max Min"),
        named<TMinMaxFilter>("Min Max"),
        named<TMedianFilter>("Median"),
        named<TDegrainBrightFilter>("Degrain Bright"),
        named<TDegrainDarkFilter>("Degrain Dark"),
        named<TDegrainFilter>("Degrain"),
    };
    return classes;
}

const FilterClass& classOf(std::type_index type)
{
    const auto& classes = filterClasses();
    // Matches the exact type; a class derived from a listed one isn't found and ends in the
    // exception.
    const auto found = std::find_if(classes.begin(), classes.end(), [&](auto& c) { return c.type == type; });
    if (found == classes.end()) throw std::invalid_argument("not one of the filters");
    return *found;
}

} // namespace

TImageWork::TImageWork(QObject* parent) : QObject(parent), filter_(std::make_unique<TCustomFilter>())
{
    transform_.OnChange = [this] { emit OnTransformChange(); };
    filter_->OnChange = [this] { emit OnFilterChange(); };
}

void TImageWork::SetFilterClass(std::type_index filterClass)
{
    if (filterClass == typeid(*filter_)) return;
    // An unknown type throws before filter_ is touched. Otherwise the old filter is destroyed
    // here, so references from Filter() become invalid, and the new one starts with default
    // settings and without a callback.
    filter_ = classOf(filterClass).create();
    filter_->OnChange = [this] { emit OnFilterChange(); };
    emit OnFilterChange();
}

void TImageWork::SetFilter(const TImageBaseFilter& filter)
{
    if (typeid(filter) == typeid(*filter_)) {
        filter_->Assign(filter);
        return;
    }
    {
        // Silences this object while class and settings change, so that one OnFilterChange is sent
        // instead of several. The block has to end before the emit below.
        const QSignalBlocker once(this);
        SetFilterClass(typeid(filter));
        filter_->Assign(filter);
    }
    emit OnFilterChange();
}

QString TImageWork::FilterName() const
{
    return classOf(typeid(*filter_)).name;
}

void TImageWork::SetFilterName(const QString& name)
{
    for (const FilterClass& filterClass : filterClasses())
        if (name.compare(filterClass.name, Qt::CaseInsensitive) == 0) SetFilterClass(filterClass.type);
}

QStringList TImageWork::FilterNames()
{
    QStringList names;
    for (const FilterClass& filterClass : filterClasses())
        names += filterClass.name;
    return names;
}

bool TImageWork::ProcessGraphic(const QImage& graphic)
{
    emit OnProcessBegin();
    // Runs on every way out, so OnProcessEnd also follows an exception from Apply; in that case
    // neither success nor failure is sent.
    const auto end = qScopeGuard([this] { emit OnProcessEnd(); });
    // Apply assigns result_ only when it succeeds, so a failed run keeps the previous picture.
    const bool done = transform_.Apply(result_, graphic);
    if (done)
        emit OnProcessSuccess();
    else
        emit OnProcessFail();
    return done;
}
