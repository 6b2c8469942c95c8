#pragma once
#include <string>
#include <vector>

#include "engine/base/Random.h"
#include "engine/scene/Component.h"

// Draws a name each time it is shown. None comes twice before all have come.
class RandomSelector : public engine::Component {
public:
    std::vector<std::string> names;
    std::string current;

    void SetCurrent(std::string value) { current = std::move(value); }
    void RandomizeControlSet() {
        if (!names.empty()) current = names[std::size_t(randomIndex())];
    }
    int randomIndex();
    void Enabled() override { RandomizeControlSet(); }

private:
    std::vector<int> indexes;  // those that are still to come
};

// One of the items, by weights that add up to `total`; the last one when they add up to less. Null for none.
template <class Items, class Weight>
auto PickByWeight(Items& items, Weight weight, float total) -> decltype(&*items.begin()) {
    float drawn = Random::Game.Value() * total, sum = 0;
    decltype(&*items.begin()) last = nullptr;
    for (auto& item : items) {
        last = &item;
        sum += float(weight(item));
        if (drawn < sum) break;
    }
    return last;
}
