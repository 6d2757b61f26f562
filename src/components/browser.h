#pragma once
#include <QList>
#include <QString>

// Web pages open in the user's own browser.

// False when it is no web address or no browser starts.
bool OpenUrlInExplorer(const QString& address);

// Sends a form to a page and shows it. The values, such as a password, are neither in an address nor in a
// file.
bool PostInBrowser(const QString& address, const QList<std::pair<QString, QString>>& fields);
