#pragma once
#include <optional>
#include <QDate>

class QWidget;

// Small windows that the entry of orders opens.

// "배송코스 정보": on which weekdays a store gets deliveries, and when it has to order for them. The centre
// counts only where courses are kept per centre.
void ShowDeliveryCourseInfo(const QString& store, const QString& center = {});

// "자재 히스토리": what has been shipped of a material, and what is left of it.
void ShowMaterialHistory(const QString& franchise, const QString& material);

// "반품사유 선택": the code of a reason for a return or disposal.
std::optional<QString> ShowBanpumReason(const QString& current);

// "달력", below a control: a day on which the franchise ships, from today on or, with a store and a kind of
// order, from the first that is possible for them.
std::optional<QDate> ShowFranchiseCalendar(QWidget* above, QDate day, const QString& store = {},
                                           const QString& kind = {});
