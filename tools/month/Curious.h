#pragma once
#include <map>
#include <string>

#include "engine/base/Random.h"

namespace engine {
class UICollider;
}

// Somebody who presses whatever he sees, to find out what it does: first what he has pressed least. He fights, too.
class Curious {
public:
    explicit Curious(unsigned seed) : chance_(seed) {}
    void Look(int presses);

private:
    engine::UICollider* Choose();
    void GoElsewhere();  // by the tabs below

    engine::Random chance_;
    std::map<std::string, int> pressed_;
};
