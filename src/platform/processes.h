#pragma once
#include <functional>
#include <QList>
#include <QString>

// Programs are named by their file, with or without its folder, in any case of letters.
QList<int> processesOf(const QString& program); // their IDs
// Ends every running process of the program. False when there was none, or the last one could not be ended.
bool KillProcessByName(const QString& program);

// What the program does when Ctrl+C, a closed terminal or the system ends it, as soon as its event loop runs.
// A second such signal ends it at once.
void whenToldToEnd(const std::function<void()>& leave);
// For whoever lets it wait long outside of its event loop.
void endIfTold();
