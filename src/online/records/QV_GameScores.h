#pragma once
#include <cstdint>
#include <string>

#include "engine/base/Event.h"
#include "engine/base/JsonForward.h"
#include "online/records/QV_Types.h"

class QV_GameScore;

class QV_GameScores {
public:
    std::string id;  // id of the leaderboard; the service's answer lacks it
    // The player's row. In a leaderboard of alliances, the row of the alliance for which the player took part.
    Ptr<QV_GameScore> you;
    List<QV_GameScore> global, friends, nearBy;
    std::int64_t totalEntries = -1;
    double totalScore = -1;
    bool bIsClanBased = false;
    std::int64_t timestamp = 0;
    static inline Event<Ptr<QV_GameScores>> OnLoadedEvent;

    Ptr<QV_GameScore> Own() const;  // the player's row, or that of the player's present alliance
    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);
};
