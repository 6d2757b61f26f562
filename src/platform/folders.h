#pragma once
#include <QString>

// Where the program was installed. The environment variable DAREVODU_FOLDER names another place.
QString installedFolder();

// Where it keeps its files: there or, where it may not write there, in the user's own folder.
QString programFolder();

// A folder in it, such as "Excel"; made when it is missing.
QString workFolder(const QString& name);
