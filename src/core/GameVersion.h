#pragma once

// Told to the services; another one than at the last start makes the game fetch its content anew.
inline constexpr const char* GameVersion = "1.0.0";
