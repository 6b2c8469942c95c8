#pragma once
#include <algorithm>
#include <cmath>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Event.h"
#include "online/records/CoopCalls.h"
#include "online/records/RwdCondition.h"

class EventData;
class RewardItem;

// An opponent that all players of a group take down together. Its strength is adapted to each player. So damage is
// counted as a part of its health, where Limit() stands for all of it.
struct CooperativeTarget {
    std::string id;
    RwdCondition condition;  // the total damage at which the opponent falls
    int fightIndex = -1;     // the opponent's node on the map; below 0: none
    double yourScore = 0;    // total damage by the player, even if the service doesn't know it yet
    SharedOpponent group;    // the damage by all players

    double Limit() const { return condition.limit; }
    bool IsAchieved() const { return group.IsCaptured(); }
    static int Percent(float share) { return share > 0 ? std::clamp(int(std::lround(100 * share)), 1, 100) : 0; }
    float HealthLeft() const { return IsAchieved() ? 0 : float(1 - group.TotalScore() / Limit()); }  // 0 to 1
};

// The shared opponents of a live event, one after the other. The service keeps the damage by all players of the group.
class CooperativeTargets : public engine::Tracked {
public:
    static inline Event<EventData&> OnChanged;     // the service has told what the group has done
    static inline Event<EventData&> OnTargetDown;  // an opponent has fallen, and the player has the reward for it

    CooperativeTargets(EventData& event, const engine::Json& plan);
    ~CooperativeTargets() { ExpireMark(); }
    void FindPlaces();

    static const CooperativeTarget* Played(int fightIndex);
    const std::vector<CooperativeTarget>& Targets() const { return targets_; }
    const CooperativeTarget* GetTarget(std::string_view id) const;  // null if there is no such opponent
    const CooperativeTarget* GetTargetByFightIndex(int fightIndex) const;
    bool IsAchieved(std::string_view id) const;
    bool IsKnown() const { return isKnown_; }  // the service has answered a request for the shared opponents
    std::string HowFar() const;                // "Fight 2 of 10"
    std::string NameOf(const CooperativeTarget& target) const;
    int toldAt = -1;                                 // node of an opponent whose fall the player has already read about
    const CooperativeTarget* CurrentTarget() const;  // the opponent that the group fights now; null if all have fallen

    void UpdateScore(int fightIndex, double damage);
    void Refresh();  // sends the player's damage, and asks for that of the other players
    void Settle();   // calls Refresh() if the event still owes the player a reward
    std::vector<CoopPlayerStats> GetTotalPlayerList() const;      // most damage first
    std::vector<std::string> GetPlayersAt(int fightIndex) const;  // user names, without the player's
    std::vector<CoopPlayerStats> GetPlayerListAt(int fightIndex) const;

    std::string Pack() const;  // the player's damage: "id:damage,"
    void Load(std::string_view text);

private:
    void Follow(const CoopGroup& now);
    std::vector<RewardItem> PrizeOfFight(const CooperativeTarget& target) const;
    void Pay(const CooperativeTarget& target);
    std::string ClaimKey(const CooperativeTarget& target) const;
    static const std::string& Me();  // the player's user name

    EventData& event_;
    std::vector<CooperativeTarget> targets_;
    std::vector<std::string> fallen_;  // opponents to whom the event gives no health, and who count as fallen
    engine::OrderedMap<std::string, int> fights_;
    bool isKnown_ = false;
    bool isAsking_ = false, hasNews_ = false;  // `hasNews_`: Refresh() was called while a request was under way
};
