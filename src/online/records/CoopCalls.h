#pragma once
#include <string>

#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "online/backend/ServiceCall.h"
#include "online/records/SharedOpponent.h"

// What the players of one group have done in a co-operative event. The service keeps it beside their alliances, for as
// long as the event lasts.
struct CoopGroup {
    std::string id;                                           // "COOP_" and that of the league's group
    engine::OrderedMap<std::string, SharedOpponent> targets;  // by the id of the common target
    engine::OrderedMap<std::string, int> fights;              // at which place of the map each player stands
    FIELDS(id, targets, fights)

    // As the event's plan names it; one without a name has the number of its place in the list, from 0 on.
    static std::string TargetId(const engine::Json& target, std::size_t place) {
        const std::string id = engine::Trim(target["id"].Text());
        return id.empty() ? std::to_string(place) : id;
    }
};

// The player tells how far he is, and hears how far the others are. He always tells all that he has done: so it doesn't
// matter when a call is lost, or arrives twice.
struct PlayTogether {
    static constexpr ServiceCall Way{POST, "leagues/{league}/together"};
    using Reply = CoopGroup;
    struct Damage : Amounts {  // that he has done, by target
        static constexpr std::string_view Prefix = "target:";
        using Amounts::Amounts;
    };
    std::string league;
    UserId user;
    int fight = 0;
    Damage damage;
    FIELDS(league, user, fight, damage)
};
