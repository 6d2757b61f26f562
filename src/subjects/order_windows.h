#pragma once
#include "platform/ui/message.h"
#include "screen/forms/form.h"

// For editors in which each delivery day has a tick and the times in which it is ordered: asks before times
// that were typed for a day without its tick are left out.
inline Check storedWithTick(const QByteArray& tick, const QString& day, const QByteArrayList& times)
{
    const auto mayLeaveOut = [=](const Form& form) {
        const auto isTyped = [&](const QByteArray& time) { return form.hasChanged(time); };
        return form.value(tick) == "Y" || std::ranges::none_of(times, isTyped) ||
               insists(day + "은 배송일로 체크되지 않아 주문시간이 저장되지 않습니다.\r계속하시겠습니까?");
    };
    return asking(Check{tick, mayLeaveOut, {}});
}
