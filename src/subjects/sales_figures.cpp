#include "subjects/sales_figures.h"

#include <stdexcept>

using grid::Count, grid::Money, grid::Sum;

grid::Columns salesFigures()
{
    return {{"AMT", "총매출", Money, Sum},        {"AMTSUM", "매출합계", Money, Sum},
            {"PUREAMT", "순매출", Money, Sum},    {"VAT", "부가세", Money, Sum},
            {"CASH", "현금", Money, Sum},         {"NCASH", "현금일반", Money, Sum},
            {"SODUK", "소득공제", Money, Sum},    {"CARD", "카드", Money, Sum},
            {"GCARD", "상품권", Money, Sum},      {"CRE_AMT", "외상", Money, Sum},
            {"DC", "할인", Money, Sum},           {"POINT_DC", "P할인", Money, Sum},
            {"SVC_CHARGE", "봉사료", Money, Sum}, {"SVC", "서비스", Money, Sum},
            {"BALANCE_DC", "예치금", Money, Sum}, {"PROM_DC", "프로모션할인", Money, Sum}};
}

grid::Columns salesFigures(const QList<QByteArray>& fields)
{
    const grid::Columns known = salesFigures() + grid::Columns{{"CNT", "건수", Count, Sum},
                                                               {"INWON", "객수", Count, Sum},
                                                               {"GC_REP", "상품권환불", Money, Sum}};
    grid::Columns columns;
    for (const QByteArray& field : fields) {
        const auto column = std::ranges::find(known, field, &grid::Column::field);
        if (column == known.end()) throw std::logic_error("there is no sales figure " + field.toStdString());
        columns += *column;
    }
    return columns;
}
