#pragma once
#include <functional>
#include <QString>

// `inTransaction` for rows of a store or brand other than the login's: nobody else writes for this owner
// meanwhile. Without a text a failure is only logged.
bool writeFor(const QString& owner, const QString& failed, const std::function<void()>& work);
