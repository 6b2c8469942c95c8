#pragma once
#include <algorithm>
#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/Sort.h"

// Which of these events, each after the moment until which it was kept, are forgotten. The latest ones stay: the clock
// may be ahead, and they go on when that is put right.
inline std::vector<std::string> EventsToForget(std::vector<std::pair<std::int64_t, std::string>> ended) {
    constexpr std::size_t Kept = 20;
    StableSort(ended, {}, &std::pair<std::int64_t, std::string>::first);
    std::vector<std::string> forgotten;
    for (std::size_t i = 0; i + Kept < ended.size(); ++i) forgotten.push_back(std::move(ended[i].second));
    return forgotten;
}
