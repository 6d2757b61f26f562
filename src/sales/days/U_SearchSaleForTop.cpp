#include "sales/days/screens.h"
#include "sales/days/words.h"

using namespace sales::days;

namespace {

// The best or the worst stores, each with a period and a button of its own.
struct Half {
    MakeFilter period;
    const char* button;
    QString buttonCaption = "조회";
};

// Only stores that sold or refunded something are ranked.
List ranked(const QString& span, bool isTop, const Half& half)
{
    Choices counts;
    for (int count = 1; count <= 10; ++count)
        counts += Choice{QString::number(count), QString::number(count)};
    const QString title = span + (isTop ? " 매출 상위 TOP" : " 매출 하위 TOP");
    static const QByteArray ranking = R"(
        select row_number() over (order by amtsum %1, store_nm) as rownum, store_nm, amtsum
        from store_scope(:user, :brand) s
        cross join lateral (select sum(amtsum) as amtsum from sale_figure
                            where store_idx = s.store_idx and count_ymd between :from and :to and clr_cd is distinct from '04') f
        where amtsum is not null
        order by rownum limit :count)";
    static const QByteArray best = QByteArray(ranking).replace("%1", "desc"),
                            worst = QByteArray(ranking).replace("%1", "asc");
    return {.name = isTop ? "DBAdvGrid1" : "DBAdvGrid2",
            .title = "목록",
            .filled = List::ByButton,
            .columns = {{"ROWNUM", "순위", grid::Centre.wide(50)},
                        {"STORE_NM", "매장명", grid::Centre.wide(200)},
                        {"AMTSUM", "매출합계", grid::Money.wide(120)}},
            .statement = (isTop ? best : worst).constData(),
            .fixedOrder = true,
            .band = isTop ? 0 : 1,
            .charts = {{.name = isTop ? "DBChart1" : "DBChart3",
                        .title = title,
                        .label = "store_nm",
                        .series = {{"amtsum", "매출합계"}},
                        .marks = true}},
            .paneShare = 100,
            .filters = {filter::choice("count", isTop ? "CbTopRow" : "CbDownRow", title, counts, "5"),
                        half.period},
            .actions = {searchList(half.button, isTop ? 0 : 1, half.buttonCaption)}};
}

void showRanking(const char* name, const QString& span, const Half& top, const Half& bottom)
{
    const auto searchBoth = [](ReportScreen& screen) {
        screen.follow(0);
        screen.follow(1);
    };
    showReport(Report{.name = name,
                      .title = span + " 매출 상/하위 TOP",
                      .filters = {filter::brand(filter::BrandFirst::OwnBrands, {.label = "브랜드선택"})},
                      .lists = {ranked(span, true, top), ranked(span, false, bottom)},
                      .tools = Tool::Refresh,
                      .commands = {{Tool::Refresh, searchBoth}},
                      .searchButton = nullptr,
                      .heights = {1, 1}});
}

void showRankingOfDays(const char* name, const QString& span, int days)
{
    showRanking(name, span, {daysUpTo(days, false, "OptionDate1"), "BtnSearchStart1"},
                {daysUpTo(days, false, "OptionDate2"), "BtnSearchStart2", "검색"});
}

} // namespace

void ShowSearchSaleForTopDForm()
{
    showRankingOfDays("TfmSearchSaleForTopD", "일간", 1);
}

void ShowSearchSaleForTopForm()
{
    showRankingOfDays("TfmSearchSaleForTop", "주간", 7);
}

void ShowSearchSaleForTopMForm()
{
    showRanking(
        "TfmSearchSaleForTopM", "월간", {filter::month(), "BtnSearchStart3"},
        {filter::month({.yearObject = "OptionYear1", .monthObject = "OptionMonth1"}), "BtnSearchStart4"});
}
