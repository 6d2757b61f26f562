#pragma once
#include <QString>

class QWidget;

namespace pos::goods {

enum Design { Box = 1, Round, FloorIcon };

// A table or a floor icon.
struct Seat {
    QString code = "자동생성", name = "신규";
    bool isUsed = true; // takes orders
    int design = Box, colour = 1;
};

// Changes the seat only when it returns true.
bool ShowSeatInfo(QWidget* parent, Seat& seat);

} // namespace pos::goods
