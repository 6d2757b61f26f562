#pragma once
#include "pos/goods/class_tree.h"

// What the windows of this room open.
namespace pos::goods {

// Changes these goods or, without a code, enters new ones into the classes. Returns the last code saved.
QString ShowGoodsDetailDialog(const QString& owner, const QString& code, const ClassPath& classes = {});
void ShowGoodsHistory(QWidget* parent, const QString& owner, const QString& code);
// The owner's vendors: to choose one, which is returned, or else to change them.
std::optional<Choice> ShowClientCodePicker(QWidget* parent, const QString& owner, bool isPicker = true);

void ShowGoodsImport(QWidget* parent, const QString& owner);
void ShowGoodsExport(QWidget* parent, const QString& owner, const QString& ownerName, bool isBrand);

void ShowSelectionImages(QWidget* parent, const QString& brand);

} // namespace pos::goods
