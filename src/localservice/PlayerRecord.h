#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Fields.h"
#include "engine/base/Json.h"

namespace localservice {

// What a bot has done for alliances.
struct Merits {
    int gifts = 0, maps = 0;
    double loyalty = 0;
    FIELDS(gifts, maps, loyalty)
    bool operator==(const Merits&) const = default;
};

std::string ShownName(const Json& attribs, bool isBot);

// What the service knows about a player: the document "account/NUMBER".
struct PlayerRecord {
    std::int64_t joined = 0;
    bool is_bot = false;
    Json attribs = Json::Object();  // attributes of the player's profile, under the names that games use
    Json profile_scores = Json::Object();
    Json wallet = Json::Object();                  // the amount of each currency
    std::optional<std::vector<std::string>> keys;  // hashes of keys that may act for the player; null: none yet
    std::string maker;  // hash of the key of the game that created the profile; empty: made by an older version
    int counted = 0;    // strength of robots that the bot's total (`hp`) included before its profile page showed them
    // The bot's level before it first rose, but at least `VersusOpens`; null: it hasn't risen yet.
    std::optional<int> versus_skill;
    std::int64_t versus_since = 0;  // when the bot began to play versus; 0: before players met it
    Merits merits;                  // bots only: merits in alliances that it has left
    FIELDS(joined, is_bot, attribs, profile_scores, wallet, keys, maker, counted, versus_skill, versus_since, merits)
    bool operator==(const PlayerRecord&) const = default;

    std::string UserName() const { return attribs["username"].Text(); }
    std::string ShownName() const { return localservice::ShownName(attribs, is_bot); }
    int Level() const { return profile_scores["level"].Int(1); }
};

// An account's data without a copy, for searching all players.
struct KnownPlayer {
    std::string number;
    bool is_bot;
    const Json& attribs;
    std::string UserName() const { return attribs["username"].Text(); }
    std::string ShownName() const { return localservice::ShownName(attribs, is_bot); }
};

}  // namespace localservice
