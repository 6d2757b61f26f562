#pragma once
#include <QDate>

class QWidget;

// What a store produced and discarded of all its goods on a day. True when it was saved.
bool OpenRecipeProductionEditor(QWidget* owner, const QString& brand, const QString& store, QDate day);
