#pragma once
#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/Sort.h"

// Returns the events that are to be forgotten. `ended` has the time until which each of them was kept. The latest ones
// stay, because the clock may be wrong.
inline std::vector<std::string> EventsToForget(std::vector<std::pair<std::int64_t, std::string>> ended) {
    constexpr std::size_t Kept = 20;
    StableSort(ended, {}, &std::pair<std::int64_t, std::string>::first);
    std::vector<std::string> forgotten;
    for (std::size_t i = 0; i + Kept < ended.size(); ++i) forgotten.push_back(std::move(ended[i].second));
    return forgotten;
}
