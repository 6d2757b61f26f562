#include "stock/vouchers/words.h"

#include "common/choices.h"
#include "common/dm.h"
#include "subjects/filters.h"

namespace stock::vouchers {

QString today()
{
    return QDate::currentDate().toString(Qt::ISODate);
}

std::optional<db::Rows> readOrSay(const QByteArray& statement, const db::Params& given)
{
    if (!IsServerConnected()) return {};
    try {
        return tenant().query(statement, collectValues(statement, {valuesOf(given)}));
    } catch (const db::Error& error) {
        ShowFailure("데이터 조회에 실패하였습니다.", error);
        return {};
    }
}

Choices suppliersInUse(bool byName)
{
    return choicesOf(R"(
        select purchase_code, purchase_name from ecm_purchasecompany
        where franchise_idx = :franchise and purchase_use_yn = 'Y'
        order by case when :by_name then purchase_name end, purchase_code)",
                     {{"by_name", byName}}, "전체");
}

MakeFilter supplierChoice(const QString& label)
{
    return filter::choice("supplier", {.object = "ComboPurchase",
                                       .label = label,
                                       .choices = [](const FilterBar&) { return suppliersInUse(); }});
}

MakeFilter twoClasses(bool inUseOnly)
{
    return filter::materialClasses({.levels = 2, .first = "선택하세요", .inUseOnly = inUseOnly});
}

List statusList(const QString& workbook, List list)
{
    list.excel = workbook + "(%from%~%to%)";
    list.sheet = "%from%~%to%";
    return list;
}

} // namespace stock::vouchers
