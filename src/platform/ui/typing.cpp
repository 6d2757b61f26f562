#include "platform/ui/typing.h"

#include <QRegularExpression>

std::optional<db::Decimal> ui::typedNumber(const QString& text)
{
    static const QRegularExpression form(R"(^-?(\d{0,18}|[1-9]\d{0,2}(,\d{3}){1,5})(\.\d{0,18})?$)");
    const QString number = text.trimmed();
    return form.match(number).hasMatch() ? db::Decimal::parse(number) : std::nullopt;
}
