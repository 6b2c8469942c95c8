#pragma once
#include <optional>
#include <string_view>

// Told to the services; another one than at the last start makes the game fetch its content anew.
inline constexpr const char* GameVersion = "1.0.0";

// -1, 0 or 1. Nothing when one of them is no version: two to four whole numbers, "1.10.2".
std::optional<int> CompareVersions(std::string_view a, std::string_view b);
