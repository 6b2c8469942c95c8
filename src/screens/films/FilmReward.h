#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "player/items/RewardItem.h"

class StoreDataItem;

struct FilmReward {
    // Thing: an item. Time: a shorter wait for something. Doubled: a daily reward, multiplied.
    enum class Kind { Thing, Time, Doubled };
    static inline Event<const RewardItem&, Kind> OnGiven;

    // Gives the rewards, saves, and shows them in front of everything else.
    static void Give(const std::vector<RewardItem>& rewards, Kind kind = Kind::Thing);
    // For a reward that the calling screen gives by itself: saves, and thanks the player with the text `won`.
    static void Given(const RewardItem& what, const std::string& won, Kind kind = Kind::Thing);
    static void GivenTime(const RewardItem& what, std::int64_t seconds);
    // Shows the film that pays for this product, and gives the product if the player has watched the film. `answered`
    // is called even if the player leaves early.
    static void Earn(const StoreDataItem& product, Callback<> answered);
};
