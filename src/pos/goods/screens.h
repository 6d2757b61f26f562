#pragma once

namespace pos::goods {

void ShowGoodsRegisterForm();
void ShowGoodsKeySetupForm();
void ShowSetGoodsRegisterForm();
void ShowSeatKeySetupForm();
void ShowLabelPrintForm();
void ShowShowCardForm();
void ShowStorePIRecipeMngForm();

} // namespace pos::goods
