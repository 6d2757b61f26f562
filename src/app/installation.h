#pragma once
#include <QString>

// Prepares what the program and its neighbours on this machine expect: working folders, the place of the
// program and, once, a shortcut on the desktop.
void InitMainFolders(const QString& title);

// Puts a shortcut on the desktop unless one leads to this program.
void EnsureDesktopShortcut(const QString& title);

// Starts the program that looks after the kiosks, logged in as the current user.
void OpenKioskManager();
