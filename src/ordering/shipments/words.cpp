#include "ordering/shipments/words.h"

#include "common/choices.h"
#include "platform/folders.h"
#include "platform/ui/message.h"

#include <QComboBox>
#include <QDir>
#include <QLineEdit>

namespace ordering::shipments {

namespace {

class DaysOrMonths : public Filter {
  public:
    DaysOrMonths(FilterBar& bar, const QString& label, const QStringList& names)
        : Filter(bar, "period", "일 / " + names.last()),
          kind_(new QComboBox(this)), // before the days for the Tab key
          days_(new PeriodFilter(bar, {.label = label})),
          first_(new MonthFilter(
              bar, {.label = label, .yearObject = "OptionStartYear", .monthObject = "OptionStartMonth"})),
          last_(new MonthFilter(
              bar, {.label = "~", .yearObject = "OptionEndYear", .monthObject = "OptionEndMonth"}))
    {
        kind_->addItems(names);
        place(kind_, "OptionGubun", 0);
        place(days_, "DayPanel", 0);
        place(first_, "MonthPanel", 0);
        place(last_, "EndMonthPanel", 0);
        const auto showPanel = [this] {
            days_->setVisible(!byMonth());
            first_->setVisible(byMonth());
            last_->setVisible(byMonth());
        };
        connect(kind_, &QComboBox::currentIndexChanged, this, showPanel);
        showPanel();
    }
    std::optional<db::Value> value(const QByteArray& parameter) const override
    {
        if (parameter == "from") return from();
        if (parameter == "to") return to();
        if (parameter == "slot") return byMonth() ? "YYYY-MM" : "YYYY-MM-DD";
        if (parameter == "subtotal") return byMonth() ? "[월  계]" : "[일  계]";
        return {};
    }
    QString text() const override
    {
        return byMonth() ? from().toString("yyyy-MM") + '~' + to().toString("yyyy-MM") : days_->text();
    }
    QHash<QByteArray, QString> words() const override
    {
        return {{name(), text()},
                {"from", from().toString(Qt::ISODate)},
                {"to", to().toString(Qt::ISODate)},
                {"gubun", kind_->currentText()}};
    }
    bool check() override { return byMonth() ? first_->check() && last_->check() : days_->check(); }
    void reset() override
    {
        kind_->setCurrentIndex(0);
        days_->reset();
        first_->reset();
        last_->reset();
    }

  private:
    bool byMonth() const { return kind_->currentIndex() == 1; }
    QDate from() const { return byMonth() ? first_->from() : days_->from(); }
    QDate to() const { return byMonth() ? last_->to() : days_->to(); }

    QComboBox* kind_;
    PeriodFilter* days_;
    MonthFilter *first_, *last_;
};

class QuickSearch : public Filter {
  public:
    QuickSearch(FilterBar& bar, const char* field)
        : Filter(bar, "quick_search", "빠른검색 찾기"), edit_(new QLineEdit), field_(field)
    {
        place(edit_, "EditSpeedSearch", 120);
        connect(edit_, &QLineEdit::returnPressed, this, &QuickSearch::goToNext);
    }
    std::optional<db::Value> value(const QByteArray&) const override { return {}; }
    QString text() const override { return edit_->text().trimmed(); }
    void reset() override { edit_->clear(); }

  private:
    void goToNext()
    {
        ReportScreen& screen = ReportScreen::of(*this);
        grid::Grid& list = screen.grid();
        const int count = list.lineCount();
        if (count < 2 || text().isEmpty()) return;
        for (int step = 1; step <= count; ++step) {
            const db::Row row = list.model().row((list.currentLine() + step) % count);
            if (!row.text(field_).contains(text(), Qt::CaseInsensitive)) continue;
            screen.search();
            if (list.goTo(list.keyOf(row))) screen.follow(1);
            return;
        }
    }

    QLineEdit* edit_;
    const char* field_;
};

} // namespace

MakeFilter brandByLogin(const QString& label)
{
    return filter::brand(filter::BrandFirst::ByLogin, {.label = label});
}

MakeFilter shippingStore()
{
    return filter::emptying(filter::store({.forVouchers = true, .resetsCenter = false}));
}

MakeFilter shippingCenter()
{
    return filter::ownCenter({.label = "물류센터"});
}

MakeFilter twoClasses()
{
    return filter::materialClasses({.levels = 2, .first = "선택하세요"});
}

MakeFilter materialName(const char* object, const QString& label)
{
    return filter::text("material", object, label);
}

MakeFilter taxedOrNot(const QString& first)
{
    return filter::choice("taxes", "optionBugaseType", "부가세타입",
                          {{"", first}, {"{0,2}", "과세"}, {"{1}", "비과세"}});
}

MakeFilter taxKind()
{
    return filter::choice("taxes", "optionBugaseType", "부가세타입",
                          {{"", "선택하세요"}, {"{0}", "과세"}, {"{1}", "비과세"}, {"{2}", "부가세"}});
}

MakeFilter orderUnit()
{
    return filter::choice("in_boxes", "OptionUnitGubun", "단위",
                          {{"true", "박스단위"}, {"false", "낱개단위"}});
}

MakeFilter course(const QString& label)
{
    return filter::choice("course", "OptionBaegongcourse", label,
                          choicesOf(R"(
        select distinct baesongcourse_code, baesongcourse_name from ecm_baesongcourse
        where franchise_idx = :franchise and baesongcourse_use_yn = 'Y' order by 2, 1)",
                                    {}, "전체"));
}

QList<MakeFilter> storeStanding()
{
    return {filter::choice("open", "OptionStoreUse", "오픈구분", {{"Y", "개점"}, {"N", "폐점"}}),
            filter::choice("may_order", "OptionOrderEnable", "주문여부", {{"Y", "가능"}, {"N", "불가능"}})};
}

MakeFilter shippingYear(const char* monthObject)
{
    const Choices years = choicesOf(R"(
        select year, year
        from (select min(chulgo_date), max(chulgo_date) from erp_store_balju) shipped,
             generate_series(extract(year from greatest(max, current_date))::integer,
                             extract(year from least(min, current_date))::integer, -1) year)");
    const int yearsAhead = years.isEmpty() ? 0 : years.first().code.toInt() - QDate::currentDate().year();
    return filter::month({.label = "날짜",
                          .yearObject = "OptionStartDate",
                          .monthObject = monthObject,
                          .firstMonth = 12 * yearsAhead,
                          .years = years,
                          .namesMonths = true});
}

MakeFilter daysOrMonths(const QString& label, const QStringList& names)
{
    return [=](FilterBar& bar) { return new DaysOrMonths(bar, label, names); };
}

MakeFilter quickSearch(const char* field)
{
    return [=](FilterBar& bar) { return new QuickSearch(bar, field); };
}

QStringList ownBrands()
{
    QStringList codes;
    for (const Choice& brand : brandChoices())
        codes += brand.code;
    return codes;
}

bool hasBrand(ReportScreen& screen)
{
    const bool has = !screen.valueOf("brand").isEmpty();
    if (!has) ShowMsg("브랜드를 먼저 선택해주십시오.");
    return has;
}

void exportDetails(ReportScreen& screen)
{
    if (ExportWorkbookToExcel(screen.expand(screen.report().lists[1].excel, 1), screen.sheets()))
        ShowMsg(QDir::toNativeSeparators(workFolder("Report")) + " 폴더에 저장되었습니다.");
}

QByteArray forEachPeriod(int count, const QString& pattern)
{
    QStringList parts;
    for (int period = 1; period <= count; ++period)
        parts += pattern.arg(period);
    return parts.join(", ").toUtf8();
}

} // namespace ordering::shipments
