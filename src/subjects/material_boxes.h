#pragma once
#include "platform/db/rows.h"

// What the lines of all vouchers ask about a material of head office.

// "자재선택": the code of a material in use, of that centre or of none where one is given. A centre login
// always gives its own.
std::optional<QString> ShowMaterialSearch(const QString& name, const QString& center);

// For `CellEdit::resolve`: the only material of all centres whose name contains the text, else the one chosen
// in the search. That keeps to the row's `center_code`; for store vouchers only where the option says so.
std::optional<QString> findPurchaseMaterial(const db::Row& row, const QString& name);
std::optional<QString> findStoreMaterial(const db::Row& row, const QString& name);

// For `CellEdit::pick`, in rows with `jaje_code` and `unit_gubun`.
std::optional<QString> pickUnit(const db::Row& row);
std::optional<QString> pickReleasePrice(const db::Row& row);
std::optional<QString> pickBuyPrice(const db::Row& row);

// "입력 선택": quantity, price and unit ('R' or 'W') of a line at once. False, and nothing changed, when it
// was cancelled.
bool ShowStoreBaljuInputBox(bool isPriceEditable, db::Decimal& quantity, db::Decimal& price,
                            const QString& releaseUnit, const QString& weightUnit, QString& unit);
