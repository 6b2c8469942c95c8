#pragma once
#include <string>
#include <vector>

#include "engine/base/Enum.h"
#include "engine/base/OrderedMap.h"

// Kinds of news that the game and the service post to an alliance. The numbers are stored.
ENUM(eAllianceActivityCustomMessageState, NONE, JOINED_BATTLE_GROUP, FIGHT_START, FIGHT_END, NORMAL_EVENT_START,
     NORMAL_EVENT_HALF, NORMAL_EVENT_END_SOON, SEASON_EVENT_START, SEASON_EVENT_HALF, SEASON_EVENT_END_SOON, RANK_UP,
     HEADLINER_LOOTCASE_DROP, LINK_NODE_REMOVED, WAR_ENLISTED, WAR_CALLED_OFF, WAR_RIVAL, WAR_BATTLE, WAR_OVER,
     TARGET_BEATEN, BOOST_STARTED, MULTIPLIER_STARTED, DUEL_OVER, EVENT_JOINED, WAR_PLACE, WAR_MAP, RENAMED, MAX)

// News that the game or the service posts to an alliance (CLAN_CUSTOM_MSG).
struct AllianceMessage {
    static bool IsOfOne(eAllianceActivityCustomMessageState state) {
        using enum eAllianceActivityCustomMessageState;
        return state <= FIGHT_END || state == RANK_UP || state == HEADLINER_LOOTCASE_DROP || state == EVENT_JOINED ||
               state == WAR_PLACE || state == RENAMED;
    }
    eAllianceActivityCustomMessageState state{};
    std::string league{};  // id of the event that the news is about; or empty
    std::vector<std::string> fields{};

    void Post() const;

    std::string Tag() const;   // such as "6~4711": the kind, and the event's id if there is one
    std::string Text() const;  // the fields, such as "first^second"
    static AllianceMessage Read(const std::string& tag, const std::string& text);
    const std::string& operator[](std::size_t field) const;  // empty if the message lacks this field
};

namespace EventPhases {
using Told = OrderedMap<std::string, int>;  // last announced phase of each event, by league id
inline constexpr const char* Key = "|<EVENTS>|-Told";
// The phase of an event or a season, such as its last quarter; NONE between two phases. `left`: share of its time that
// is left.
eAllianceActivityCustomMessageState Of(bool isSeason, double left);
Told Read(const std::string* shared);
}  // namespace EventPhases
