#pragma once
#include <string>

namespace engine::Window {

// Sets the window's icon from a picture file.
void SetIcon(const std::string& file);

}  // namespace engine::Window
