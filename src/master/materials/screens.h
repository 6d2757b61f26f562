#pragma once

// What the menu opens.
void ShowDistributionSubCenterForm();
void ShowMaterialMngForStoreForm();
