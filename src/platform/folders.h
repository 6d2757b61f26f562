#pragma once
#include <QString>

// Where the program keeps its files: beside itself or, where it may not write there, in the user's own
// folder. The environment variable DAREVODU_FOLDER names another place.
QString programFolder();

// A folder in it, such as "Excel"; made when it is missing.
QString workFolder(const QString& name);
