#include "finance/against_brand.h"

#include "common/login.h"
#include "common/lookups.h"
#include "subjects/filters.h"

namespace finance {

namespace {

// A store that is logged in goes by the name that its tills have.
class ComparedStore : public StoreFilter {
  public:
    explicit ComparedStore(FilterBar& bar)
        : StoreFilter(bar, {.isOne = true, .onEnter = Pick, .required = "매장을 먼저 선택해주십시오."})
    {
        if (IsStoreLogin())
            nameAtTills_ =
                LookupFieldValue("select aff_nm from ss_master where store_idx = :store order by pos_no",
                                 {{"store", GetStoreIdx()}});
    }
    QHash<QByteArray, QString> words() const override
    {
        QString title = nameAtTills_.isEmpty() ? text().toUpper() : nameAtTills_;
        return {{name(), text()}, {"store_title", title.replace('|', '/')}};
    }

  private:
    QString nameAtTills_;
};

} // namespace

void showAgainstBrand(const char* name, const QString& title, List sheet)
{
    sheet.title = title;
    sheet.fixedOrder = sheet.excelWhenEmpty = true;
    if (sheet.sheet.isEmpty()) sheet.sheet = "%month%";
    showReport(Report{
        .name = name,
        .title = title,
        .filters = {filter::brand(), [](FilterBar& bar) { return new ComparedStore(bar); },
                    filter::month({.label = "조회년도"})},
        .lists = {sheet},
        .onOpen =
            [](ReportScreen& screen) {
                if (!screen.report().lists.first().breaks.isEmpty()) mergeGroups(screen.grid());
            },
    });
}

} // namespace finance
