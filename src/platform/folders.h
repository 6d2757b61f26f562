#pragma once
#include <QString>

class QSaveFile;

// "darevodu" among the user's own files.
QString usersFolder();

// Not installed, but started where it was built.
bool isInBuildFolder();

// Where the program was installed, or the user's folder. The environment variable DAREVODU_FOLDER names
// another place.
QString installedFolder();

// Where it keeps its files: there or, where it may not write there, in the user's folder.
QString programFolder();

// Where it keeps a file or folder of that name: there or, where an administrator or another user of the PC
// has made that one, in the user's folder.
QString placeFor(const QString& name);

// A folder such as "Excel" in its place; made when it is missing.
QString workFolder(const QString& name);

// Ends the writing of a file. False where the disk was full: then the earlier file is still there.
bool putInPlace(QSaveFile& file);
