#include "ordering/links/words.h"

#include "common/dm.h"
#include "platform/ui/message.h"

namespace ordering::links {

QString webService()
{
    QString address = GetInstallationSetting("WEB_SERVICE_ADDRESS").trimmed();
    if (address.endsWith('/')) address.chop(1);
    if (address.isEmpty())
        ShowMsg("웹 서비스 주소(WEB_SERVICE_ADDRESS)가 설정되지 않았습니다.\r관리자에게 문의하세요.");
    return address;
}

bool mayOrderAgain(qsizetype orderedBefore)
{
    return orderedBefore == 0 ||
           insists(
               QString("이미 발주된 자재가 %1건 있습니다.\r중복하여 발주하시겠습니까?").arg(orderedBefore));
}

QList<Check> whileInUse(const char* use, const QString& unchosen, const QList<Check>& checks)
{
    QList<Check> all{{use,
                      [use](const Form& form) { return form.value(use) == "Y" || form.value(use) == "N"; },
                      unchosen}};
    for (Check check : checks) {
        check.holds = [use, holds = check.holds](const Form& form) {
            return form.value(use) != "Y" || holds(form);
        };
        all += check;
    }
    return all;
}

Check hasPort(const char* column, const QString& message)
{
    return {column, [column](const Form& form) { return form.number(column) >= 1; }, message, Check::Always};
}

db::Params everyValue(const Form& form, const QList<Field>& fields)
{
    db::Params values;
    for (const Field& field : fields)
        if (!field.isReadOnly && field.part.isEmpty()) values += {field.column, form.value(field.column)};
    return values;
}

db::Params changedValues(const Form& form, const QList<Field>& fields)
{
    db::Params values = everyValue(form, fields);
    values.removeIf([&](const db::Param& value) { return !form.hasChanged(value.name); });
    return values;
}

db::Params valuesToPut(const Form& form, const QList<Field>& fields)
{
    db::Params values = everyValue(form, fields);
    for (const db::Row& stored : form.rows().read(form.code()))
        values.removeIf([&](const db::Param& value) {
            return !form.hasChanged(value.name) && (value.name != "dzn_use_yn" || !stored.isNull(value.name));
        });
    return values;
}

} // namespace ordering::links
