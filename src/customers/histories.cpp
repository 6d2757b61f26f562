#include "customers/histories.h"

#include "common/choices.h"
#include "customers/words.h"

#include <QComboBox>

namespace customers {

namespace {

class LogMonthFilter : public Filter {
  public:
    LogMonthFilter(FilterBar& bar, const LogMonth& options)
        : Filter(bar, "month", options.label), log_(options.log)
    {
        const QDate today = QDate::currentDate();
        const QByteArray tab = options.tab ? QByteArray::number(options.tab) : "";
        year_ = addCombo("OptionYear" + tab, options.years, today.toString("yyyy"), "년");
        month_ = addCombo(options.tab ? "OptionMonth" + tab : "OptionStartMonth", twoDigitChoices(1, 12),
                          today.toString("MM"), "월");
        if (!options.tab) return;
        first_ = addCombo("OptionDay" + tab + "_1", twoDigitChoices(1, 31), today.toString("dd"), "일 ~");
        last_ = addCombo("OptionDay" + tab + "_2", twoDigitChoices(1, 31), today.toString("dd"), "일");
    }

    std::optional<db::Value> value(const QByteArray& parameter) const override
    {
        if (parameter == "year") return codeOf(year_);
        if (parameter == "mm") return codeOf(month_);
        if (parameter == "log" && !log_.isEmpty()) return db::Name("message", log_ + text());
        if (parameter == "from" && first_) return afterDays(codeOf(first_).toInt() - 1);
        if (parameter == "until" && last_) return afterDays(codeOf(last_).toInt());
        return {};
    }
    QString text() const override { return codeOf(year_) + codeOf(month_); }

  private:
    static QString codeOf(const QComboBox* combo) { return combo->currentData().toString(); }

    // The 31st of a shorter month is its end.
    QDate afterDays(int days) const
    {
        const QDate first = QDate::fromString(text(), "yyyyMM");
        return first.addDays(std::min(days, first.daysInMonth()));
    }

    QComboBox* addCombo(const QByteArray& name, const Choices& choices, const QString& chosen,
                        const QString& unit)
    {
        auto* combo = new QComboBox;
        FillCombo(combo, choices, chosen);
        place(combo, name, 0);
        addLabel(unit);
        watch(combo);
        return combo;
    }

    const QString log_;
    QComboBox *year_, *month_, *first_ = nullptr, *last_ = nullptr;
};

} // namespace

MakeFilter logMonth(const LogMonth& options)
{
    return [options](FilterBar& bar) { return new LogMonthFilter(bar, options); };
}

bool showHistories(const Reports& reports, QWidget* owner)
{
    Reports described = reports;
    described.closeButton = "BtnOK";
    described.closesAs = QDialog::Accepted;
    described.searchesOnTab = true;
    return ReportDialog(described, owner).exec() == QDialog::Accepted;
}

} // namespace customers
