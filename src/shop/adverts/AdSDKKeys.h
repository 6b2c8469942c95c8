#pragma once
#include <string>

// What a source of films needs to speak to a service of its own, by the name that the makers' rules have for it. The
// shipped rules know it where the sent ones don't. The game's own sponsors need none: this is for who adds a QVAdSDK.
std::string GetConfigKeyForSDK(const std::string& key, const std::string& otherwise);
