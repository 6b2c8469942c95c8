#pragma once
#include <string>

namespace engine::Window {

// Sets the icon from a PNG file, for task bars that don't find the installed game's icon.
void SetIcon(const std::string& file);

}  // namespace engine::Window
