#pragma once
#include <optional>
#include <string_view>

// Sent to the services. After an update, the game downloads the developers' settings and files again.
inline constexpr const char* GameVersion = "1.0.0";

// Returns -1, 0 or 1, or null if one of them isn't a version. Versions have two to four numbers, such as "1.10.2".
std::optional<int> CompareVersions(std::string_view a, std::string_view b);
