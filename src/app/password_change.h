#pragma once
#include <optional>
#include <QString>

// Makes the user choose a password. True when it was changed.
bool ShowPasswordChange(const QString& user);

// The password of new users, or one that was given in place of a forgotten one. Nobody may keep it.
bool IsTemporaryPassword(const QString& password);

// Nothing when the user cancels.
std::optional<QString> AskForPassword(const QString& title, const QString& request);
