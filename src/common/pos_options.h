#pragma once
#include <QString>

// Hands a value to the tills of a store, which fetch it anew. False, without a message, when it wasn't saved.
bool SaveEtcOption(const QString& store, const QString& title, const QString& value);

// The set of function keys that a till has chosen: 1, also when it has chosen none, or 2.
int GetPosOptionSet(const QString& store, const QString& pos);

// The members of this store are those of its brand, as its first till has it.
bool IsIntegratedMemberStore(const QString& store);
