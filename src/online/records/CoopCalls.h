#pragma once
#include <string>

#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "online/backend/ServiceCall.h"
#include "online/records/SharedOpponent.h"

// What the players of one group have achieved in a co-operative event.
struct CoopGroup {
    std::string id;  // "COOP_" and the id of the league's group
    engine::OrderedMap<std::string, SharedOpponent> targets;
    engine::OrderedMap<std::string, int> fights;  // for each player, the current node on the event's map
    FIELDS(id, targets, fights)

    // The id from the event's plan. A target without one gets its index in the list.
    static std::string TargetId(const engine::Json& target, std::size_t place) {
        const std::string id = engine::Trim(target["id"].Text());
        return id.empty() ? std::to_string(place) : id;
    }
};

// Sends the player's totals, so it doesn't matter if a call is lost or arrives twice. Fetches the progress of the
// others.
struct PlayTogether {
    static constexpr ServiceCall Way{POST, "leagues/{league}/together"};
    using Reply = CoopGroup;
    struct Damage : Amounts {
        static constexpr std::string_view Prefix = "target:";
        using Amounts::Amounts;
    };
    std::string league;
    UserId user;
    int fight = 0;
    Damage damage;
    FIELDS(league, user, fight, damage)
};
