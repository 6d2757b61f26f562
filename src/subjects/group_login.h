#pragma once
#include "screen/reports/report.h"

// Lets the user choose one of the accounts that are linked with the own one in the franchise group. Its key,
// for `ReLoginAndOpen`; empty when none was chosen.
QString ShowFranchiseAutoLogin();

// "로그인 변경" to a linked account of the franchise group, which then opens this item of the menu.
Action switchLoginButton(const QString& menuItem);
