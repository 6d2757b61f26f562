#pragma once
#include "common/choice.h"
#include "platform/db/value.h"

#include <optional>

class QComboBox;

// What the combos of the program offer. `first`, such as "전체", comes before the rows with an empty code.

inline const Choices inUseOrNot{{"Y", "사용"}, {"N", "미사용"}};

// The first two columns of a statement: code and text.
Choices choicesOf(const QByteArray& sql, const db::Params& params = {}, const QString& first = {});
// What a typed name means: that very name, else all that contain it.
QStringList namesMeant(const QString& typed, const Choices& all);

Choices brandChoices(const QString& first = {}, bool allBrands = false); // stores: their own brand alone
// These three of the own franchise, or of a member of its group.
Choices centerChoices(const QString& first = {}, bool allCenters = false, // centres: themselves alone
                      const QString& member = {});
Choices deliveryCourseChoices(const QString& first = {}, const QString& member = {});
enum class ZoneType { Region = 1, TradeArea };
Choices zoneChoices(ZoneType type, const QString& member = {});
Choices userChoices(const QString& first = {}); // of head office and its centres
Choices purchaseCompanyChoices();
Choices clientCompanyChoices(const QString& store, const QString& first = {}, bool withUndefined = false);
// Classes of materials: the large ones of a brand or of all, then those below a class.
Choices materialClassChoices(int level, const QString& above);
// Classes of the goods that a store or a brand sells: the large ones, then those below a class.
Choices goodsClassChoices(int level, const QString& owner, const QString& above);
Choices posChoices(const QString& store);
Choices bankChoices(); // of virtual accounts
enum class SystemList { Units, TaxKinds, GoodsKinds };
Choices systemChoices(SystemList list);
Choices smsYearChoices();
Choices yearChoices(int from, bool newestFirst = false); // until this year

// Brands of the franchise group behind those of the own franchise; of one `franchise` alone when it is given.
Choices groupBrandChoices(const QString& franchise, bool withOwn, const QString& first = {});

// Text and code of each entry; nobody is told. Returns the entry with the code `selected`, or -1.
int FillCombo(QComboBox* combo, const Choices& choices, const QString& selected = {});
