#pragma once
#include "screen/forms/form.h"
#include "screen/reports/report.h"
#include "subjects/filters.h"

// What the windows about materials have in common.
namespace master::materials {

using grid::Column, grid::Columns, grid::Centre, grid::Money, grid::Quantity, grid::Text;

inline const Choices taxKinds{{"0", "부가세별도"}, {"2", "부가세포함"}, {"1", "비과세"}};
inline const Choices usedOrNot{{"0", "사용"}, {"1", "미사용"}}; // the flags of a material
inline const Choices marginKinds{{"0", "마진구분"}, {"1", "금액"}, {"2", "율"}};

// -- Filters; the database's find_materials() takes their values

MakeFilter brandFilter(filter::BrandFirst first = filter::BrandFirst::ByLogin);
// Its change only narrows the classes: the list waits for the next search.
MakeFilter waitingBrandFilter(filter::BrandFirst first = filter::BrandFirst::All);
MakeFilter nameFilter(const char* object = "OptionJajeName"); // `:material`
MakeFilter useFilter(const char* object = "OptionJajeUse");   // `:use`: in use or stopped
MakeFilter useOrAllFilter(const char* object);                // the same behind "전체"
// Of the middle and small classes only those in use. Without a label for all, each has its own.
MakeFilter classesInUse(const filter::Classes& classes, const QString& label = {});
// Those of the goods that head office keeps for the brand.
MakeFilter brandGoodsClasses(const filter::Classes& classes);

// A centre has itself alone, unless all are asked for.
Choices centersByCode(const QString& first = {}, bool allCenters = false);

// -- Columns

Columns classColumns(const QString& suffix = {});
// Release prices 1 to 8; the caption has their number for %1.
Columns priceColumns(const QByteArray& prefix, const QString& caption);

// -- Marks: a pair, such as a material and a supplier, has a row in some table or has none

// A store may order every material of its brand but those that are withheld from it. These are for the
// materials `:keys` at each of `:at_stores`.
inline constexpr auto withhold = R"(
    insert into ecm_jaje_store (franchise_idx, store_idx, jaje_code, chulgo_type, reg_dt, upd_dt)
    select :franchise, store, material, 'Y', sysdate_text(), sysdate_text()
    from unnest(:at_stores::text[]) store, unnest(:keys::text[]) material
    on conflict (franchise_idx, store_idx, jaje_code) do update set chulgo_type = 'Y')";
inline constexpr auto release = R"(
    delete from ecm_jaje_store
    where franchise_idx = :franchise and store_idx = any(:at_stores) and jaje_code = any(:keys))";

// For `List::onDoubleClick`: one of the two statements, by whether the row shows anything in the field
// `mark`.
List::OnRow turning(int list, const char* mark, const char* set, const char* clear,
                    const QString& failed = "작업에 실패하였습니다.");
// For a button: the statement for all rows listed, after a question.
std::function<void(ReportScreen&)> forAllListed(int list, const char* statement, const QString& question,
                                                const QString& failed = "작업에 실패하였습니다.");

// A change of the ticked rows, or else the current one. Those that are as wanted already count too.
struct Batch {
    const char* statement; // for their `:keys`
    QString question;
    QString done = "%1 건이 적용되었습니다."; // nothing is said when it is empty
    QString failed = "작업에 실패하였습니다.";
    db::Params given = {};
    QString nothing = {}; // said when there is no row
};
bool carryOut(const Batch& batch, ReportScreen& screen, int list = 0);
QStringList keysOf(const QList<db::Row>& rows, const char* field);

} // namespace master::materials
