#include "common/ordering/order_kinds.h"

#include "common/login.h"
#include "common/switches.h"
#include "platform/ui/message.h"

namespace {

const Choices orderKinds{{"A", "정발주"}, {"B", "기타출고"}, {"C", "직발주"}, {"D", "기타출고2"}, {"E", "퀵"},
                         {"F", "택배"},   {"G", "긴급발주"}, {"H", "증정"},   {"I", "할인"}};
const Choices saleTypes{{"S", "판매"},   {"R", "파손반품"}, {"C", "미출고"}, {"X", "유통기한만료반품"},
                        {"I", "미입고"}, {"D", "폐기"},     {"L", "분실"}};

struct Kinds {
    const char* franchise;
    QString all, forStores, outsideWindow;
};
const Kinds anyFranchise{"", "ABCD", "ABCD", ""};
const Kinds singleFranchises[]{
    {"F16121200003", "AEFB", "EF", "EF"},
    {"F17061500001", "AGHI", "G", "G"},
    {"F20081000001", "A", "A", ""},
};

const Kinds& kindsOfLogin()
{
    for (const Kinds& kinds : singleFranchises)
        if (GetFranchiseIdx() == kinds.franchise) return kinds;
    return anyFranchise;
}

Choices pick(const Choices& from, const QString& codes)
{
    Choices picked;
    for (const QChar code : codes)
        for (const Choice& choice : from)
            if (choice.code == code) picked += choice;
    return picked;
}

} // namespace

Choices orderKindChoices()
{
    return pick(orderKinds, kindsOfLogin().all);
}

Choices storeOrderKindChoices()
{
    return pick(orderKinds, IsStoreLogin() ? kindsOfLogin().forStores : kindsOfLogin().all);
}

Choices orderStateChoices()
{
    const Choices states{{"Y", "수주예정"}, {"A", "수주확정"}, {"B", "출고완료"}, {"C", "입고완료"}};
    return IsExtendedOrderKindFranchise() ? Choices{{"N", "수주중"}} + states : states;
}

Choices storeOrderStateChoices()
{
    return {{"N", "주문중"}, {"Y", "주문완료"}, {"A", "배송준비중"}, {"B", "배송중"}, {"C", "입고완료"}};
}

bool HasOrderKindOutsideWindow(const QStringList& kinds)
{
    const QString& allowed = kindsOfLogin().outsideWindow;
    return std::any_of(kinds.begin(), kinds.end(),
                       [&](const QString& kind) { return !kind.isEmpty() && allowed.contains(kind); });
}

bool CanChangeOrderKind()
{
    return !IsStoreLogin() || !IsCenterOrderFranchiseKey2();
}

bool CheckSlipKindAllowed(const QString& kind, bool showMessages)
{
    if (!IsStoreLogin() || !IsWelfareOrderClientLogin2() || (kind != "H" && kind != "I")) return true;
    if (showMessages)
        ShowMsg(QString("전표종류 %1 는(은) 선택할 수 없습니다.").arg(pick(orderKinds, kind).first().text));
    return false;
}

QString GetPriceColumnOfKind(const QString& kind, const QString& operateGubun, const QString& priceColumn)
{
    if (kind == "H") return "6";
    if (kind == "I") return operateGubun == "가맹" ? "7" : "8";
    return priceColumn;
}

Choices etcSaleTypeChoices(bool forEntry)
{
    return pick(saleTypes, forEntry ? "SCILRXD" : "SRCXIDL");
}
