#include "stock/centres/ledger.h"
#include "stock/centres/screens.h"

ReportScreen* ShowStoreJajeSuBulForm()
{
    using namespace stock::centres;
    grid::Columns columns{{"jaje_code", "식자재코드", grid::Centre.wide(74)},
                          {"jaje_name", "식자재명", grid::Text.wide(150)},
                          {"standard_type", "규격", grid::Text.wide(90)},
                          {"unit_name", "재고단위", grid::Centre.wide(64)}};
    const std::pair<QByteArray, QString> groups[] = {
        {"last", "기초재고"}, {"bought", "당기매입"}, {"ing", "잉여"},           {"used", "당기출고"},
        {"loss", "로스"},     {"before", "전산재고"}, {"silsa_gap", "조정재고"}, {"late", "기말재고"}};
    for (const auto& [field, caption] : groups) {
        columns += grid::Column((field + "_qty").constData(), caption + "|수량", grid::Money.wide(56));
        columns += grid::Column((field + "_sum").constData(), caption + "|금액", grid::Money);
    }
    Report report = ledgerReport({
        .name = "TfmStoreJajeSuBul",
        .title = "재고 수불부 분석",
        .price = Ledger::FirstRelease,
        .filters = storeFilters(ledgerPeriod(), usualClasses),
        .grid = "DBAdvGrid1",
        .columns = columns,
        .excel = "매장자재수불현황_%today%",
        .sheet = "자재수불목록",
    });
    report.commands.clear(); // its workbook is only opened
    return showReport(std::move(report));
}
