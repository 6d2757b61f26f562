// What nearly every file of the program includes anyway.
#pragma once
#include <QtWidgets>

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>
