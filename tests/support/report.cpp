#include "support/report.h"

#include "platform/db/statement.h"
#include "screen/store_filter.h"

namespace test {

QString faultsOf(ReportScreen& screen)
{
    const QList<List>& lists = screen.report().lists;
    QStringList faults;
    QSet<QByteArray> asked;
    for (int i = 0; i < lists.size(); ++i) {
        for (const QByteArray& name : db::parameterNames(lists[i].statement))
            asked += name;
        if (i > 0 && screen.grid(i).lineCount() == 0) screen.follow(i);
        const grid::Model& model = screen.grid(i).model();
        if (model.rows().columns() == 0) continue; // nothing led here
        for (const grid::Column& column : model.columns())
            if (!column.isTick && model.rows().column(column.field) < 0)
                faults += QString("%1 has no field %2").arg(lists[i].name, QString::fromUtf8(column.field));
    }
    for (const Filter* filter : screen.filters().all()) {
        const bool isAsked = std::any_of(asked.begin(), asked.end(), [&](const QByteArray& name) {
            return filter->value(name).has_value();
        });
        const bool choosesStores = asked.intersects({"stores", "named_stores", "store", "owner"}) &&
                                   (StoreFilter::isNarrowedBy(filter->name()) || filter->name() == "store");
        if (!isAsked && !choosesStores && filter->isEnabled())
            faults += "no statement asks for the filter " + QString::fromUtf8(filter->name());
    }
    return faults.join("; ");
}

} // namespace test
