#pragma once

// What the menu opens.
void ShowStoreSujuForm();
