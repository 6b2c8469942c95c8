#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "player/items/RewardItem.h"

class StoreDataItem;

// What somebody gets who has seen a film.
struct FilmReward {
    // A thing; so many seconds less to wait for one; what a day brings, several times.
    enum class Kind { Thing, Time, Doubled };
    static inline Event<const RewardItem&, Kind> OnGiven;

    // Gives it, saves, and shows it in front of all else.
    static void Give(const std::vector<RewardItem>& rewards, Kind kind = Kind::Thing);
    // Of what the screen gives itself: thanks him with these words for it, and saves.
    static void Given(const RewardItem& what, const std::string& won, Kind kind = Kind::Thing);
    static void GivenTime(const RewardItem& what, std::int64_t seconds);  // so many less to wait for it
    // Shows the film that brings this product. The answer comes in any case.
    static void Earn(const StoreDataItem& product, Callback<> answered);
};
