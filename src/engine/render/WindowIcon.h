#pragma once
#include <string>

namespace engine::Window {

void SetIcon(const std::string& file);

}  // namespace engine::Window
