#include "screen/filters/cascade_filter.h"

#include "common/dm.h"

#include <QComboBox>

CascadeFilter::CascadeFilter(FilterBar& bar, const QByteArray& name, const Options& options)
    : Filter(bar, name, options.label), options_(options)
{
    for (int i = 0; i < options.levels.size(); ++i) {
        auto* combo = new QComboBox;
        combo->setMaxVisibleItems(20);
        addLabel(options.levels[i].label);
        place(combo, options.levels[i].object, 110);
        combos_ += combo;
        connect(combo, &QComboBox::currentIndexChanged, this, [this, i] { refillFrom(i + 1); });
        watch(combo);
    }
    readFrom(0);
}

void CascadeFilter::readFrom(int level)
{
    const bool isAll = level <= staleFrom_;
    staleFrom_ = std::min(staleFrom_, level);
    for (int i = level; i < combos_.size(); ++i)
        fill(combos_[i], {});
    for (int i = level; i < combos_.size(); ++i) {
        const QString above = i > 0 ? combos_[i - 1]->currentData().toString() : bar_.codeOf(options_.after);
        const QString& first = options_.levels[i].first;
        Choices choices{{"", first.isEmpty() ? options_.first : first}};
        if (i == 0 || !above.isEmpty() || options_.offersAll) choices += options_.choices(i + 1, above);
        fill(combos_[i], choices);
    }
    if (isAll && IsServerConnected(false)) staleFrom_ = INT_MAX;
}

bool CascadeFilter::check()
{
    if (staleFrom_ == INT_MAX) return true;
    if (!IsServerConnected()) return false;
    readFrom(staleFrom_);
    return true;
}

std::optional<db::Value> CascadeFilter::value(const QByteArray& parameter) const
{
    for (int i = 0; i < combos_.size(); ++i) {
        const QComboBox& combo = *combos_[i];
        if (parameter == options_.levels[i].parameter) return combo.currentData().toString();
        if (parameter == options_.levels[i].parameter + "_name")
            return combo.currentIndex() > 0 ? combo.currentText() : QString();
    }
    return {};
}

// The narrowest class that was chosen.
QString CascadeFilter::text() const
{
    for (int i = int(combos_.size()) - 1; i >= 0; --i)
        if (combos_[i]->currentIndex() > 0) return combos_[i]->currentText();
    return {};
}

void CascadeFilter::reset()
{
    showEntry(combos_.first(), 0);
    refillFrom(1);
}

void CascadeFilter::chooseFirstClass()
{
    if (combos_.first()->count() < 2) return;
    showEntry(combos_.first(), 1);
    refillFrom(1);
}
