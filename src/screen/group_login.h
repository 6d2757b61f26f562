#pragma once
#include <QString>

// Lets the user choose one of the accounts that are linked with the own one in the franchise group. Its key,
// for `ReLoginAndOpen`; empty when none was chosen.
QString ShowFranchiseAutoLogin();
