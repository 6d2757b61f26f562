#pragma once
#include <QString>

namespace finance {

// The form of the operation analysis in the folder `Excel`. Ours is put there when the installation has none
// of its own; throws office::Error when that fails.
QString analysisTemplate();

} // namespace finance
