#pragma once

namespace pos_goods {

void ShowGoodsRegisterForm();
void ShowGoodsKeySetupForm();
void ShowSetGoodsRegisterForm();
void ShowSeatKeySetupForm();
void ShowLabelPrintForm();
void ShowShowCardForm();
void ShowStorePIRecipeMngForm();

} // namespace pos_goods
