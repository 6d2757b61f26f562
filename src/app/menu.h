#pragma once
#include "common/main_menu.h"

// The main menu, and with it the one register of screens.
std::vector<MenuItem> mainMenuItems();
