#pragma once
#include <QString>

// "자재 수정 이력 조회": the prices that a material has had.
void ShowMaterialCostHistory(const QString& material);
// "전표 자재 수정 이력 조회": what repricing has done to the lines of an order, or of all.
void ShowOrderCostHistory(const QString& voucher);
