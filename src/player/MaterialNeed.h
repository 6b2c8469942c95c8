#pragma once
#include <vector>

#include "engine/base/Ptr.h"

class CharacterDetails;
class ItemInfo;

// The strongest of the player's robots that a chip or a part takes further now. None: it has to wait.
struct MaterialNeed {
    Ptr<CharacterDetails> robot;
    int quantity = 0;  // of parts, for its next rank

    static MaterialNeed Of(const ItemInfo& material);
    // The first of these for whose very next step it is: parts only help who has reached the last level of his rank.
    static MaterialNeed ForNextStep(const ItemInfo& material, const std::vector<Ptr<CharacterDetails>>& robots);
};
