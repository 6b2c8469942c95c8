#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Fields.h"
#include "engine/base/Json.h"

namespace localservice {

// What somebody has done for his alliances.
struct Merits {
    int gifts = 0, maps = 0;
    double loyalty = 0;
    FIELDS(gifts, maps, loyalty)
    bool operator==(const Merits&) const = default;
};

// What the service keeps of a player: his document "account/NUMBER".
struct PlayerRecord {
    std::int64_t joined = 0;
    bool is_bot = false;                   // one of the service's own
    Json attribs = Json::Object();         // of his profile, under the names that games give them
    Json profile_scores = Json::Object();  // likewise
    Json wallet = Json::Object();          // by currency
    std::optional<std::vector<std::string>>
        keys;                         // marks of the games that speak for him; none: he has had no game yet
    int counted = 0;                  // how strong those of his robots are that his page doesn't show
    std::optional<int> versus_skill;  // see VersusSkill
    std::int64_t versus_since = 0;    // since when he fights there, if somebody has seen him begin
    Merits merits;                    // in alliances that he has left; the service's own alone
    FIELDS(joined, is_bot, attribs, profile_scores, wallet, keys, counted, versus_skill, versus_since, merits)
    bool operator==(const PlayerRecord&) const = default;

    std::string UserName() const { return attribs["username"].Text(); }
    std::string FirstName() const { return attribs["first_name"].Text(); }
    int Level() const { return profile_scores["level"].Int(1); }
};

// The same as it is kept, for whoever searches among all.
struct KnownPlayer {
    std::string number;
    bool is_bot;
    const Json& attribs;
    std::string UserName() const { return attribs["username"].Text(); }
    std::string FirstName() const { return attribs["first_name"].Text(); }
};

}  // namespace localservice
