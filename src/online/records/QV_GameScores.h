#pragma once
#include <cstdint>
#include <string>

#include "engine/base/Event.h"
#include "online/records/QV_Types.h"

namespace engine {
class JsonReader;
struct JsonNode;
}  // namespace engine
class QV_GameScore;

// One board as one answer brought it.
class QV_GameScores {
public:
    std::string id;         // which the call adds: the service doesn't repeat it
    Ptr<QV_GameScore> you;  // where an event of alliances is over, that of the one for which he was in it
    List<QV_GameScore> global, friends, nearBy;
    std::int64_t totalEntries = -1;
    double totalScore = -1;
    bool bIsClanBased = false;
    std::int64_t timestamp = 0;
    static inline Event<Ptr<QV_GameScores>> OnLoadedEvent;

    Ptr<QV_GameScore> Own() const;  // his, or that of the alliance that he is in now
    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);
};
