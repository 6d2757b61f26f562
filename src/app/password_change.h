#pragma once
#include <QString>

// Makes the user choose a password. True when it was changed.
bool ShowPasswordChange(const QString& user);
