#pragma once
#include <string>

namespace engine::Window {

// What task bars show that don't find the program's own entry: a PNG. Does nothing where it can't be read.
void SetIcon(const std::string& file);

}  // namespace engine::Window
