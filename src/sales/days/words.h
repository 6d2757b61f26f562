#pragma once
#include "screen/reports/buttons.h"
#include "screen/reports/report.h"
#include "subjects/filters.h"

class QGroupBox;
class QVBoxLayout;

namespace sales::days {

// What the windows of this room have in common.

// A day that also gives `:from` and `:to`: the period of so many days that ends with it.
MakeFilter daysUpTo(int days, bool hasButtons = false, const char* object = "OptionCalendar");
inline const QString chooseStore = "매장을 선택하세요.";
// Classes of the goods of the stores that the store filter covers.
MakeFilter classesOfStores(int levels, filter::ClassOrder order, bool needsStore);

// Sales, net sales, bills and guests with the amount for each, as sales_of_each_day() names them.
grid::Columns billsAndGuests();
inline constexpr grid::Format TwoPlaces = grid::Money.places(2).wide(100);
inline constexpr grid::Format Growth = TwoPlaces.unit(" %").wide(110);
grid::Columns giftCardColumns();

// The card payments of the stores that are searched.
List cardCompanyList(int band, const QString& sheet = {});

// The sums of all figures of `sale_figure`, under their own names. The server leaves out those that nobody
// reads.
inline constexpr const char* figureSums = R"(
    sum(cnt) as cnt, sum(inwon) as inwon, sum(amt) as amt, sum(amtsum) as amtsum, sum(pureamt) as pureamt, sum(vat) as vat,
    sum(cash) as cash, sum(card) as card, sum(cre_amt) as cre_amt, sum(gcard) as gcard, sum(gcard_only) as gcard_only,
    sum(gc_rep) as gc_rep, sum(dc) as dc, sum(point_dc) as point_dc, sum(svc_charge) as svc_charge, sum(svc) as svc,
    sum(balance_dc) as balance_dc, sum(prom_dc) as prom_dc )";

// For `onOpen`: while nothing is searched, the first list shows the lines and captions that it has without
// any store. Where `labels` are named, all other fields stay empty.
std::function<void(ReportScreen&)> blankForm(const QStringList& labels = {});

// A window about the store of `row`, over the day or period of its owner. `headline` follows brand and store.
void showStoreDetail(ReportScreen& owner, const db::Row& row, const Report& detail, const QString& headline);

// A window that is searched like a report, but shows no grid.
class SalesForm : public Screen {
  public:
    void command(Tool tool) override;

  protected:
    SalesForm(const QString& title, const QList<MakeFilter>& filters);
    QGroupBox* setBody(const QString& title, QWidget* body);
    db::Rows read(const char* statement) const; // with the values of the filters
    FilterBar& filters() const { return *filters_; }

    virtual void clear() = 0;
    virtual bool load() = 0; // false: there are no figures
    virtual void exportSheet() = 0;

  private:
    void search();
    FilterBar* filters_;
    QVBoxLayout* rows_;
    bool hasFigures_ = false;
};

} // namespace sales::days
