#pragma once
#include "common/files.h"

class QWidget;

void ShowUpgradeInfoBox(QWidget* owner, const QString& version, const QString& title, const QString& note);

// Offers the files of a new version; the user who takes them is logged out. True when all are installed.
bool ShowUpgrade(QWidget* owner, const QList<Download>& files);
