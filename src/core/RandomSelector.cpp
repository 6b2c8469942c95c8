#include "core/RandomSelector.h"

#include <algorithm>

int RandomSelector::randomIndex() {
    if (indexes.empty())
        for (const std::string& name : names)
            indexes.push_back(int(std::find(names.begin(), names.end(), name) - names.begin()));
    if (indexes.empty()) return -1;
    auto drawn = indexes.begin() + Random::Game.Range(0, int(indexes.size()));
    int index = *drawn;
    indexes.erase(drawn);
    return index;
}
