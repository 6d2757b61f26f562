#pragma once
#include <QString>

// Small windows that the entry of orders opens; they only show.

// "배송코스 정보": on which weekdays a store gets deliveries, and when it has to order for them. The centre
// counts only where courses are kept per centre.
void ShowDeliveryCourseInfo(const QString& store, const QString& center = {});

// "자재 히스토리": what has been shipped of a material, and what is left of it.
void ShowMaterialHistory(const QString& franchise, const QString& voucher, const QString& material);
