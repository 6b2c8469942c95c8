#pragma once
#include <string>
#include <string_view>

// Saved records join their fields with signs such as ^ # ~ ; and |. A text that may hold one of them is written with
// each as a percent sign and two digits.
namespace SaveText {

std::string Escape(std::string_view text);
std::string Unescape(std::string_view text);

}  // namespace SaveText
