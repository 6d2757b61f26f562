#pragma once

// What the menu opens.
enum class UsersOf { HeadOffice, Stores };
void ShowStoreManageEmployeeForm(UsersOf whose);
void ShowDistributionCenterForm();
