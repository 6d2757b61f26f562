#pragma once
#include <QStringList>

// The serial ports of this machine, sorted.
QStringList serialPorts();
