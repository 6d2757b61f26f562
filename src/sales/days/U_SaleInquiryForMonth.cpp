#include "components/controls/month_calendar.h"
#include "sales/days/screens.h"
#include "sales/days/words.h"

using namespace sales::days;

namespace {

// The figures of each day of a month, laid out in weeks.
class SalesCalendar : public SalesForm {
  public:
    SalesCalendar(const QString& title, const QString& excel, const QList<MonthCalendar::Figure>& figures)
        : SalesForm(title, {filter::brand(), filter::storeByPicker(), filter::month({.label = "매출년월"})}),
          excel_(excel),
          calendar_(new MonthCalendar({.figures = figures}))
    {
        calendar_->setObjectName("AdvStringGrid1");
        setBody("매장 목록", calendar_);
    }

  private:
    QDate month() const { return filters().find<MonthFilter>()->from(); }
    void clear() override { calendar_->setFigures(month(), {}); }
    bool load() override
    {
        const db::Rows days =
            read("select *, hall + delivery as amttot from sales_of_each_day(:stores, :from, :to)");
        calendar_->setFigures(month(), days);
        return !days.isEmpty();
    }
    void exportSheet() override
    {
        const QString shown = calendar_->day().toString("yyyy년MM월");
        ExportWorkbookToExcel(excel_ + '(' + shown + ')', {calendar_->sheet(shown)}, {.toReport = false});
    }

    const QString excel_;
    MonthCalendar* calendar_;
};

} // namespace

void ShowSaleInquiryForMonthForm()
{
    openScreen("TfmSaleInquiryForMonth", [] {
        return new SalesCalendar("월 간 매출 조회", "월간 매출조회",
                                 {{"amtsum", "매출: ", Qt::red},
                                  {"cash", "현금: ", Qt::blue},
                                  {"card", "카드: ", Qt::red},
                                  {"cre_amt", "외상: "}});
    });
}

void ShowSaleInquiryForDeliveryForm()
{
    openScreen("TfmSaleInquiryForDelivery", [] {
        return new SalesCalendar(
            "배달 매출 조회", "배달 매출조회",
            {{"hall", "일반: ", Qt::red}, {"delivery", "배달: ", Qt::blue}, {"amttot", "합계: "}});
    });
}
