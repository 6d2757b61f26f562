#pragma once
#include <QString>

// Edits a store of the own franchise or of a member of its group; `erp` is the key of its settings. Returns
// the store when it was saved, else "".
QString OpenStoreDetail(const QString& erp, const QString& store, const QString& franchise);
