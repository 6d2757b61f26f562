#include "sales/days/words.h"

#include "common/choices.h"
#include "common/dm.h"
#include "platform/ui/button.h"
#include "screen/filters/cascade_filter.h"
#include "screen/values.h"
#include "subjects/card_companies.h"

#include <QGroupBox>
#include <QVBoxLayout>

namespace sales::days {

using grid::Column, grid::Count, grid::Money, grid::Sum;

namespace {

class LastDaysFilter : public DayFilter {
  public:
    LastDaysFilter(FilterBar& bar, int days, bool hasButtons, const char* object)
        : DayFilter(bar, object, "조회일자", hasButtons), days_(days)
    {
    }
    std::optional<db::Value> value(const QByteArray& parameter) const override
    {
        if (parameter == "from") return day().addDays(1 - days_).toString("yyyyMMdd");
        return DayFilter::value(parameter == "to" ? name() : parameter);
    }

  private:
    int days_;
};

} // namespace

MakeFilter daysUpTo(int days, bool hasButtons, const char* object)
{
    return [=](FilterBar& bar) { return new LastDaysFilter(bar, days, hasButtons, object); };
}

MakeFilter classesOfStores(int levels, filter::ClassOrder order, bool needsStore)
{
    return filter::followingStore([=](FilterBar& bar) {
        const auto choices = [=, stores = bar.find<StoreFilter>()](int level, const QString& above) {
            if ((needsStore && !stores->namesStore()) || !IsServerConnected(false)) return Choices();
            return choicesOf(R"(
                select code, name
                from (select 1 as level, store_idx, prod_l1_cd as code, prod_l1_nm as name, prod_l1_cd, seq from pi_1
                      union all
                      select 2, store_idx, prod_l2_cd, prod_l2_nm, prod_l1_cd, seq from pi_2) c
                where level = :level and store_idx = any(:stores) and (prod_l1_cd = :above or :above is null)
                group by 1, 2 order by case when :by_place then min(seq) end, 2, 1)",
                             {{"level", level},
                              {"stores", stores->stores()},
                              {"above", level > 1 ? above : QString()},
                              {"by_place", order == filter::ClassOrder::AsAtTheTill}});
        };
        const QList<CascadeFilter::Level> all{{"class_1", "CbPiCode", "대분류"},
                                              {"class_2", "CbPiCode2", "중분류"}};
        return new CascadeFilter(bar, "class",
                                 {.label = {},
                                  .levels = all.first(levels),
                                  .choices = choices,
                                  .after = "brand",
                                  .first = "전체",
                                  .offersAll = true});
    });
}

grid::Columns billsAndGuests()
{
    return {{"AMTSUM", "매출합계", Money, Sum}, {"PUREAMT", "순매출", Money, Sum},
            {"QTY", "영수건수", Count, Sum},    Column("QTYAMT", "영수단가", Money).ratio("AMTSUM", "QTY"),
            {"INWON", "고객수", Count, Sum},    Column("INWONAMT", "객단가", Money).ratio("AMTSUM", "INWON")};
}

grid::Columns giftCardColumns()
{
    return {{"GIFT_CARD_USE_AMT", "전자상품권", Money, Sum},
            {"GIFT_CARD_REF_AMT", "전자상품권환불", Money, Sum}};
}

List cardCompanyList(int band, const QString& sheet)
{
    static const QByteArray statement = perCardCompany(R"(
        select * from payment_line
        where pay_kind = '02' and count_ymd between :from and :to
          and store_idx = any(:stores))");
    return {.name = "AdvStringGrid9",
            .columns = cardCompanyColumns(),
            .statement = statement.constData(),
            .key = {"card_company"},
            .band = band,
            .sheet = sheet,
            .excelWhenEmpty = true};
}

static db::Rows withoutStores(const ReportScreen& screen, const char* statement)
{
    const db::Params none{{"stores", QStringList()}}, usual = screen.parameters(statement);
    return tenant().query(statement, collectValues(statement, {valuesOf(none), valuesOf(usual)}));
}

static db::Rows withOnly(const QStringList& fields, const db::Rows& rows)
{
    QStringList names;
    for (int column = 0; column < rows.columns(); ++column)
        names += rows.name(column);
    QList<QStringList> lines(rows.size());
    for (int row = 0; row < rows.size(); ++row)
        for (int column = 0; column < rows.columns(); ++column)
            lines[row] += fields.contains(names[column]) ? rows.text(row, column) : QString();
    return db::Rows::of(names, lines);
}

std::function<void(ReportScreen&)> blankForm(const QStringList& labels)
{
    return [labels](ReportScreen& screen) {
        const auto show = [labels, &screen] {
            grid::Grid& grid = screen.grid();
            if (grid.model().rows().columns() > 0 || !IsServerConnected(false)) return;
            const List& list = screen.report().lists.first();
            try {
                if (list.heads) grid.setHeads(withoutStores(screen, list.heads));
                const db::Rows rows = withoutStores(screen, list.statement);
                grid.setRows(labels.isEmpty() ? rows : withOnly(labels, rows));
            } catch (const db::Error& error) {
                qWarning("a blank form: %s", error.what()); // a search tells the user
            }
        };
        QObject::connect(&screen.grid(), &grid::Grid::filled, &screen, show);
        show();
    };
}

void showStoreDetail(ReportScreen& owner, const db::Row& row, const Report& report, const QString& headline)
{
    ReportScreen* detail = owner.openDetail(report, row, "store_idx");
    if (!detail) return;
    const auto day = [&](const char* word) { return QDate::fromString(owner.expand(word), Qt::ISODate); };
    if (auto* period = detail->filters().find<PeriodFilter>()) {
        period->setPeriod(day("%from%"), day("%to%"));
        detail->setGeometry(detail->geometry().adjusted(0, -65, 0, 65)); // a month fits
    } else {
        detail->filters().find<DayFilter>()->setDay(day("%day%"));
    }
    detail->setHeadline(owner.expand("%brand% ") + row.text("store_nm") + ' ' + headline);
    detail->show();
    detail->search();
}

SalesForm::SalesForm(const QString& title, const QList<MakeFilter>& filters)
    : filters_(new FilterBar(filters, this)), rows_(new QVBoxLayout(this))
{
    setWindowTitle(title);
    rows_->setContentsMargins(0, 0, 0, 0);
    rows_->setSpacing(0);
    rows_->addWidget(filters_);
    QPushButton* button = ui::makeButton("BtnOpen", "조회", [this] { search(); });
    button->setDefault(true);
    filters_->add(button);
    connect(filters_, &FilterBar::submitted, this, &SalesForm::search);
    connect(filters_, &FilterBar::changed, this, [this](const Filter* filter) {
        if (!filter->emptiesList) return;
        hasFigures_ = false;
        clear();
    });
}

QGroupBox* SalesForm::setBody(const QString& title, QWidget* body)
{
    auto* group = new QGroupBox(title);
    (new QVBoxLayout(group))->addWidget(body);
    rows_->addWidget(group, 1);
    return group;
}

db::Rows SalesForm::read(const char* statement) const
{
    return tenant().query(statement, collectValues(statement, {[this](const QByteArray& name) {
                                                       return filters_->value(name);
                                                   }}));
}

void SalesForm::command(Tool tool)
{
    if (tool == Tool::Refresh) search();
    if (tool == Tool::Excel) hasFigures_ ? exportSheet() : void(refuseExport());
}

void SalesForm::search()
{
    hasFigures_ = false;
    clear();
    if (!filters_->check() || !IsServerConnected()) return;
    try {
        hasFigures_ = load();
    } catch (const db::Error& error) {
        ShowFailure("데이터 조회에 실패하였습니다.", error);
    }
}

} // namespace sales::days
