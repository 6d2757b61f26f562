#include "support/report.h"

#include "common/dm.h"
#include "platform/db/statement.h"
#include "subjects/store_filter.h"
#include "support/screen.h"

#include <QAbstractBarSeries>
#include <QBarSet>
#include <QChartView>
#include <QLabel>
#include <QRegularExpression>

namespace test {

static QStringList faultsOfLeaders(ReportScreen& screen, int list)
{
    const QList<List>& lists = screen.report().lists;
    QStringList faults;
    if (const int leader = screen.leaderOf(list); leader >= 0 && lists[leader].key.isEmpty())
        faults += QString("%1 has details but no key").arg(lists[leader].name);
    for (const QByteArray& name : db::parameterNames(lists[list].statement))
        for (int leader = screen.leaderOf(list); leader >= 0; leader = screen.leaderOf(leader))
            if (screen.grid(leader).model().rows().column(name) >= 0 && screen.filters(list).value(name))
                faults += QString("a field of %1 hides the filter %2")
                              .arg(lists[leader].name, QString::fromUtf8(name));
    return faults;
}

QString faultsOf(ReportScreen& screen)
{
    const QList<List>& lists = screen.report().lists;
    QStringList faults;
    QSet<QByteArray> asked;
    if (const auto& work = screen.report().work)
        for (const QByteArray& name : work->by + db::parameterNames(work->fill))
            asked += name;
    for (int i = 0; i < lists.size(); ++i) {
        for (const QByteArray& name : db::parameterNames(lists[i].statement))
            asked += name;
        if (lists[i].heads)
            for (const QByteArray& name : db::parameterNames(lists[i].heads))
                asked += name;
        screen.showTabOf(i);
        if (lists[i].filled != List::BySearch && screen.grid(i).lineCount() == 0) screen.follow(i);
        faults += faultsOfLeaders(screen, i);
        const grid::Model& model = screen.grid(i).model();
        QSet<QByteArray> shown;
        for (const grid::Column& column : model.columns())
            if (const qsizetype before = shown.size(); shown.insert(column.field), shown.size() == before)
                faults += QString("%1 shows %2 twice").arg(lists[i].name, QString::fromUtf8(column.field));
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
        const bool leads = std::ranges::any_of(screen.filters().all(), [&](const Filter* other) {
            return filter->name() == "brand" && other->name() == "class" && other->follows("brand");
        });
        const bool switchesColumns = qobject_cast<const FlagFilter*>(filter) && lists.first().columnsFor;
        if (!isAsked && !choosesStores && !leads && !switchesColumns && filter->isEnabled())
            faults += "no statement asks for the filter " + QString::fromUtf8(filter->name());
    }
    static const QRegularExpression namedKey(R"(\((F\d+)\)$)");
    for (const Action& action : screen.report().actions)
        if (const auto key = namedKey.match(action.caption);
            key.hasMatch() && action.key != QKeySequence(key.captured(1)))
            faults += action.caption + " has another key";
    screen.showTabOf(0);
    return faults.join("; ");
}

void workBeside(const char* table, const char* key, const char* quantity)
{
    tenant().exec(R"(
        insert into :table
        select copy.* from :table r, jsonb_populate_record(r, jsonb_build_object(:key::text, 'colleague', :quantity::text, 99, 'mat_data_change', 'Y')) copy)",
                  {{"table", db::Name(table)}, {"key", key}, {"quantity", quantity}});
}

QString filtersOf(ReportScreen& screen)
{
    static const QRegularExpression day(R"(\d{4}-\d\d-\d\d)");
    QStringList filters;
    for (const Filter* filter : screen.filters().all()) {
        QString text = filter->text().replace(QDate::currentDate().toString("yyyyMM"), "0");
        for (auto found = day.match(text); found.hasMatch(); found = day.match(text))
            text.replace(found.captured(), QString::number(QDate::currentDate().daysTo(
                                               QDate::fromString(found.captured(), Qt::ISODate))));
        if (text.isEmpty() || text == "선택하세요") continue;
        filters += filter->label() ? filter->label()->text() + ' ' + text : text;
    }
    return filters.join('|');
}

QStringList withoutTotal(const grid::Grid& grid)
{
    static const QRegularExpression amount(
        "(금액|합계|매출|할인|부가세|현금|카드|수량|건수|매수|서비스|환불|수금)$");
    const grid::Model& model = grid.model();
    QStringList captions;
    for (int column = 0; column < model.columnCount(); ++column)
        if (const QString& caption = model.columns()[column].caption;
            caption.contains(amount) && model.footerText(column).isEmpty())
            captions += caption;
    return captions;
}

QString barsOf(const QWidget& screen, const char* chart)
{
    const QChart& drawn = *find(screen, chart)->findChild<QChartView*>()->chart();
    QStringList bars;
    for (const QBarSet* set : qobject_cast<QAbstractBarSeries*>(drawn.series().first())->barSets()) {
        bars += set->label();
        for (int bar = 0; bar < set->count(); ++bar)
            bars += QString::number(set->at(bar));
    }
    return bars.join(' ');
}

} // namespace test
