#pragma once
#include <QString>

// Makes a text unreadable for everyone but the current user of this machine: the key is a file that only he
// can read.
QString protect(const QString& text);

// A text that was never protected comes back as it is; one that another user protected comes back empty.
QString unprotect(const QString& text);

// The same for all who know the key.
QString encrypt(const QString& text, const QString& key);
QString decrypt(const QString& text, const QString& key);
