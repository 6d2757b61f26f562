#include "subjects/deposits.h"

using grid::Centre, grid::Money, grid::Sum;

grid::Columns depositBalanceColumns()
{
    return {{"STORE_NM", "매장명"},
            {"CUST_NM", "고객명", Centre},
            {"CP_NO", "전화번호", Centre.wide(110)},
            {"BALANCE_SUM", "예치금", Money, Sum}};
}

grid::Columns depositMovementColumns(grid::Footer amounts)
{
    return {{"SAL_YMD", "일자", grid::Day},
            {"BALANCE_SEQ", "예치금번호", Centre.wide(110), grid::RowCount},
            {"BALANCE_TYPE", "예치금 타입", Centre},
            {"BALANCE_AMT", "금액", Money, amounts},
            {"UPD_DT", "수정시간", grid::Moment},
            {"BIGO", "비고"}};
}
