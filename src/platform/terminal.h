#pragma once
#include <QString>

// Asks on the terminal without showing what is typed; from a pipe it reads a line.
QString askSecret(const QString& question);
