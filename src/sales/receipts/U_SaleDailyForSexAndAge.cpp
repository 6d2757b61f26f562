#include "sales/receipts/screens.h"
#include "sales/receipts/words.h"

using namespace sales::receipts;

// Guests by sex and age on each day. A bill counts whole in every band that it had a guest of.
void ShowSaleDailyForSexAndAgeForm()
{
    constexpr grid::Format People = grid::Money.unit("명");
    const List guests{
        .name = "AdvStringGrid8",
        .title = "일자별 성별/연령별 매출 조회",
        .columns = {{"NO", "No", Count},
                    Column("COUNT_YMD", "일자", Day).oncePerGroup(),
                    Column("WOMEN_BAND", "여성", Centre).footed("여자"),
                    {"WOMEN", "인원수", People, Sum},
                    {"WOMEN_AMT", "매출합계", Money, Sum},
                    Column("MEN_BAND", "남성", Centre).footed("남자"),
                    {"MEN", "인원수", People, Sum},
                    {"MEN_AMT", "매출합계", Money, Sum}},
        .statement = R"(
            select row_number() over (order by count_ymd, band) as no, count_ymd, band as women_band, band as men_band,
                   coalesce(sum(sign * women), 0) as women, coalesce(sum(signed(sign, sal_amt)) filter (where women > 0), 0) as women_amt,
                   coalesce(sum(sign * men), 0) as men, coalesce(sum(signed(sign, sal_amt)) filter (where men > 0), 0) as men_amt
            from counted_bill
            left join os_etc_inwon using (store_idx, sal_ymd, sal_seq)
            cross join lateral (values ('10대', n11, n12), ('20대', n21, n22), ('30대', n31, n32),
                                       ('40대', n41, n42), ('50대', n51, n52), ('60대', n61, n62)) g (band, women, men)
            where count_ymd between :from and :to and store_idx = any(:stores) and clr_cd is null
            group by count_ymd, band order by no)",
        .breaks = {{"count_ymd", ""}},
        .totalLabel = "합계",
    };
    showReport({
        .name = "TfmSaleDailyForSexAndAge",
        .title = "일자별 성별/연령별 매출 조회",
        .filters = storesAndPeriod({.onEnter = StoreFilter::Pick}),
        .lists = {exported("일자별 성별 연령별 매출조회", guests)},
    });
}
