#pragma once
#include <QList>
#include <QString>

// Programs are named by their file, with or without its folder, in any case of letters.
QList<int> processesOf(const QString& program); // their IDs
// Ends every running process of the program. False when there was none, or the last one could not be ended.
bool KillProcessByName(const QString& program);
