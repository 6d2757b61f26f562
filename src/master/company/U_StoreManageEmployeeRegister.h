#pragma once
#include <QString>

// Changes a user or, without a key, enters a new one: of the store, or of head office when there is none. The
// key of the user who was saved, or "".
QString ShowUserEditor(const QString& user, const QString& store);
