#pragma once
#include <string>

// The key that a source of films needs for its own service, from the developers' rules or, if they lack it, from the
// shipped ones. The game's own sponsors need no key, so this is only for a new QVAdSDK.
std::string GetConfigKeyForSDK(const std::string& key, const std::string& otherwise);
