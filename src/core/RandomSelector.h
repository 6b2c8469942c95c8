#pragma once
#include <string>
#include <utility>
#include <vector>

#include "engine/base/Random.h"

// Draws names in a random order. No name is repeated before all have been drawn.
class RandomSelector {
public:
    std::vector<std::string> names;

    const std::string& RandomizeControlSet() {  // `names` must not be empty
        if (indexes_.empty()) {
            for (std::size_t i = 0; i < names.size(); ++i) indexes_.push_back(i);
            engine::Random::Show.Shuffle(indexes_);
        }
        std::size_t index = indexes_.back();
        indexes_.pop_back();
        return names.at(index);
    }

private:
    std::vector<std::size_t> indexes_;
};
