#pragma once
#include <QString>

// Tells the other programs of this machine where this one lies.
void RegisterProgramPlace();

// Prepares the working folders and, once, a shortcut on the desktop.
void InitMainFolders(const QString& title);

// Puts a shortcut on the desktop unless one leads to this program.
void EnsureDesktopShortcut(const QString& title);

// Starts the program that looks after the kiosks, logged in as the current user; fetches it the first time.
void OpenKioskManager();
