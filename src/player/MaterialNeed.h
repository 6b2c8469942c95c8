#pragma once
#include <vector>

#include "engine/base/Ptr.h"

class CharacterDetails;
class ItemInfo;

// The strongest of the player's robots that can use a level-up chip, or that needs a rank-up part for its next rank.
// Null if there is none.
struct MaterialNeed {
    Ptr<CharacterDetails> robot;
    int quantity = 0;  // number of rank-up parts that the robot's next rank costs

    static MaterialNeed Of(const ItemInfo& material);
    // The first of `robots` whose next upgrade needs the material.
    static MaterialNeed ForNextStep(const ItemInfo& material, const std::vector<Ptr<CharacterDetails>>& robots);
};
