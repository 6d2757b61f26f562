#pragma once

// What the menu opens.
void ShowOrderPresentConditionForm();
void ShowChulgoPresentConditionForm();
void ShowBanpumPresentConditionForm();
