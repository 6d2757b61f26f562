#pragma once
#include <QString>

namespace finance {

// What form and figures must agree on. `rankColumns` are those of the merged cell that takes the store's
// rank.
struct DayPart {
    const char *firstHour, *lastHour, *rankColumns;
};
inline constexpr DayPart dayParts[]{{"09", "13", "GI"}, {"14", "17", "JL"}, {"18", "23", "MO"}};
inline constexpr int dayPartRanksRow = 174;

struct MenuClass {
    const char* code;
    const char* rankColumns = nullptr; // only the main classes are ranked, and compared with the brand's
};
inline constexpr MenuClass menuClasses[]{{"4000", "DE"}, {"4004", "FG"}, {"4002", "HI"}, {"4003", "JK"},
                                         {"4005", "LM"}, {"4006"},       {"4001"},       {"4007"}};
inline constexpr int classRanksRow = 205;

// The form of the operation analysis in the folder `Excel`. Ours is put there when the installation has none
// of its own; throws office::Error when that fails.
QString analysisTemplate();

} // namespace finance
