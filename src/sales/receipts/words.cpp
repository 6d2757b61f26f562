#include "sales/receipts/words.h"

#include "common/choices.h"

namespace sales::receipts {

QList<MakeFilter> storesAndPeriod(const StoreFilter::Options& store, const QList<MakeFilter>& more)
{
    return QList{filter::brand(), filter::store(store), filter::period()} + more;
}

MakeFilter nameInStores(const QByteArray& name, const char* object, const QString& label,
                        const char* statement)
{
    const auto choices = [statement](const FilterBar& bar) {
        return choicesOf(statement, {{"stores", filter::storesOfBox(bar)}}, "전체");
    };
    return filter::choice(name, {.object = object, .label = label, .choices = choices, .after = "brand"});
}

MakeFilter monthWithWords(const QString& label)
{
    struct Month : MonthFilter {
        using MonthFilter::MonthFilter;
        QHash<QByteArray, QString> words() const override
        {
            QHash<QByteArray, QString> all = MonthFilter::words();
            all["m"] = from().toString("M");
            all["mm_1"] = from().addMonths(-1).toString("MM");
            all["mm_2"] = from().addMonths(-2).toString("MM");
            return all;
        }
    };
    return [label](FilterBar& bar) { return new Month(bar, {.label = label}); };
}

List exported(const QString& title, List list)
{
    list.excel = title + "(%period%)";
    list.sheet = "%period%";
    list.excelWhenEmpty = true;
    return list;
}

bool wasFilled(ReportScreen& screen, int list)
{
    return screen.grid(list).model().rows().columns() > 0;
}

Column paymentState()
{
    return Column("CANCEL_YN", "구분", Centre.wide(56)).named({{"N", "정상"}, {"Y", "취소"}, {"Z", "반품"}});
}

grid::Columns soldGoodsFigures()
{
    return {{"UNIT_PRICE", "판매가", Money},   {"QTY", "매출건수", Count, Sum},
            {"TOTAMT", "총매출", Money, Sum},  {"AMTSUM", "매출합계", Money, Sum},
            {"PUREAMT", "순매출", Money, Sum}, {"VAT", "부가세", Money, Sum},
            {"DC", "할인", Money, Sum}};
}

} // namespace sales::receipts
