#pragma once

// From now on warnings are also written to Log/YYYY-MM-DD.log in the program's folder.
void startLogFile();
