#pragma once
#include <string>

// The key that a source of films needs for its own service.
std::string GetConfigKeyForSDK(const std::string& key, const std::string& otherwise);
