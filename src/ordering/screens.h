#pragma once

// What the main menu opens.
void ShowOrderPresentConditionForm();
void ShowChulgoPresentConditionForm();
void ShowBanpumPresentConditionForm();
void ShowStoreSujuForm();
