#include "master/materials/words.h"

#include "common/choices.h"
#include "common/dm.h"
#include "common/login.h"
#include "common/switches.h"
#include "platform/ui/message.h"
#include "screen/filters/cascade_filter.h"

#include <QPushButton>

namespace master::materials {

static const QStringList levelNames{"대분류", "중분류", "소분류"};

MakeFilter brandFilter(filter::BrandFirst first)
{
    return filter::brand(first, {.label = "브랜드"});
}

MakeFilter waitingBrandFilter(filter::BrandFirst first)
{
    return filter::waitingBrand(first, {.label = "브랜드"});
}

MakeFilter nameFilter(const char* object)
{
    return filter::text("material", object, "자재명");
}

MakeFilter useFilter(const char* object)
{
    return filter::choice("use", object, "사용여부", {{"0", "사용"}, {"1", "중지"}});
}

MakeFilter useOrAllFilter(const char* object)
{
    return filter::choice("use", object, "사용여부", {{"", "전체"}, {"0", "사용"}, {"1", "중지"}}, "0");
}

// The name of a level stands before its combo or, under a label for all, in its first entry.
static CascadeFilter::Options cascadeOf(const QList<const char*>& objects, const QString& label)
{
    CascadeFilter::Options options{.label = label, .levels = {}, .choices = {}, .after = "brand"};
    for (int i = 0; i < objects.size(); ++i) {
        CascadeFilter::Level level{"class_" + QByteArray::number(i + 1), objects[i]};
        (label.isEmpty() ? level.label : level.first) = levelNames[i];
        options.levels += level;
    }
    return options;
}

MakeFilter classesInUse(const filter::Classes& classes, const QString& label)
{
    CascadeFilter::Options options = cascadeOf(classes.objects, label);
    options.choices = [inUseOnly = classes.inUseOnly](int level, const QString& above) {
        const Choices all = materialClassChoices(level, above);
        if (level == 1 && !inUseOnly) return all;
        const Choices inUse =
            choicesOf("select :code, :name from :classes where franchise_idx = :franchise and use_yn = 'Y'",
                      {{"code", db::Name(QString("jaje_l%1_cd").arg(level))},
                       {"name", db::Name(QString("jaje_l%1_nm").arg(level))},
                       {"classes", db::Name(QString("ecm_jaje_pi_%1").arg(level))}});
        Choices both;
        std::ranges::copy_if(all, std::back_inserter(both),
                             [&](const Choice& one) { return inUse.contains(one); });
        return both;
    };
    return [options](FilterBar& bar) { return new CascadeFilter(bar, "class", options); };
}

MakeFilter brandGoodsClasses(const filter::Classes& classes)
{
    return [classes](FilterBar& bar) {
        CascadeFilter::Options options = cascadeOf(classes.objects, {});
        if (!classes.first.isEmpty()) options.first = classes.first;
        options.choices = [&bar, inUseOnly = classes.inUseOnly](int level, const QString& above) {
            const QString prefix = QString("prod_l%1").arg(level);
            return choicesOf(
                R"(
                select :code, :name from :classes
                where store_idx = :brand and :parent = :above and virtual = 'N' and (use_yn = 'Y' or not :in_use)
                order by 2, 1)",
                {{"code", db::Name(prefix + "_cd")},
                 {"name", db::Name(prefix + "_nm")},
                 {"classes", db::Name(QString("pi_%1").arg(level))},
                 {"parent", db::Name(level == 1 ? "store_idx" : QString("prod_l%1_cd").arg(level - 1))},
                 {"brand", bar.codeOf("brand")},
                 {"above", above},
                 {"in_use", inUseOnly}});
        };
        return new CascadeFilter(bar, "class", options);
    };
}

Choices centersByCode(const QString& first, bool allCenters)
{
    return choicesOf(R"(select center_code, center_name from ecm_controlcenter
                        where franchise_idx = :franchise and center_use_yn in ('Y', 'N')
                          and (center_code = :center or :center is null)
                        order by center_code)",
                     {{"center", IsCenterLogin() && !allCenters ? GetCenterCode() : QString()}}, first);
}

Columns classColumns(const QString& suffix)
{
    Columns columns;
    for (int level = 1; level <= 3; ++level)
        columns += Column("JAJE_L" + QByteArray::number(level) + "_NM", levelNames[level - 1] + suffix,
                          Text.wide(76));
    return columns;
}

Columns priceColumns(const QByteArray& prefix, const QString& caption)
{
    Columns columns;
    for (int number = 1; number <= 8; ++number)
        columns += Column(prefix + QByteArray::number(number), caption.arg(number), Money);
    return columns;
}

List::OnRow turning(int list, const char* mark, const char* set, const char* clear, const QString& failed)
{
    return [=](ReportScreen& screen, const db::Row& row, const QByteArray&) {
        screen.write(row.isNull(mark) ? set : clear, ReportScreen::Current, list, failed);
    };
}

std::function<void(ReportScreen&)> forAllListed(int list, const char* statement, const QString& question,
                                                const QString& failed)
{
    return [=](ReportScreen& screen) {
        if (screen.grid(list).lineCount() > 0 && agrees(question))
            screen.write(statement, ReportScreen::All, list, failed);
    };
}

QStringList keysOf(const QList<db::Row>& rows, const char* field)
{
    QStringList keys;
    for (const db::Row& row : rows)
        keys += row.text(field);
    return keys;
}

bool carryOut(const Batch& batch, ReportScreen& screen, int list)
{
    const QStringList keys =
        keysOf(screen.rowsWanted(ReportScreen::Ticked, list, batch.nothing), screen.grid(list).key().first());
    const auto write = [&] {
        const db::Params known =
            db::Params{{"keys", keys}} + batch.given + screen.parameters(batch.statement, list);
        tenant().exec(batch.statement, collectValues(batch.statement, {valuesOf(known)}));
    };
    if (keys.isEmpty() || !agrees(batch.question) || !inTransaction(batch.failed, write)) return false;
    screen.grid(list).untick();
    screen.refresh(list);
    if (!batch.done.isEmpty()) ShowMsg(batch.done.arg(keys.size()));
    return true;
}

} // namespace master::materials
