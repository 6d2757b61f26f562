#pragma once
#include <functional>
#include <QStringList>

// What a folder of screens adds to the program, in its room.cpp. It is known by nothing else.
namespace room {

struct Window {
    const char* item; // of the main menu
    std::function<void()> open;
};
struct Windows {
    Windows(std::initializer_list<Window> windows);
};

// Hands out the dialogs that other rooms may open (subjects/launchers.h).
struct Launchers {
    explicit Launchers(void (*fill)()) { fill(); }
};

QStringList items();                                 // of all rooms
std::function<void()> windowOf(const QString& item); // empty when no room has it

} // namespace room
