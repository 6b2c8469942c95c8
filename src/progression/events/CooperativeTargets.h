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
namespace engine {
class Json;
}

// An opponent whom all players of a group take down together. Everybody meets him as strong as fits himself; so what
// counts is his share: a hundred stands for the health of a usual robot there.
struct CooperativeTarget {
    std::string id;
    RwdCondition condition;  // of the damage that all have done together
    int fightIndex = -1;     // his place on the map; below 0: nowhere
    double yourScore = 0;    // all damage that the player has done to him, whether or not the service knows it
    SharedOpponent group;    // what all have done

    double Limit() const { return condition.limit; }
    // He falls when nothing is left of him, whichever sign the plan writes before his health.
    bool IsAchieved() const { return group.IsCaptured(); }
    static int Percent(float share) { return share > 0 ? std::clamp(int(std::lround(100 * share)), 1, 100) : 0; }
    float HealthLeft() const { return IsAchieved() ? 0 : float(1 - group.TotalScore() / Limit()); }  // 0 to 1
};

// The common opponents of a live event, one after the other. The service keeps what the players of the group have done;
// each game tells it all that its own player has, so that nothing is lost and nothing counts twice.
class CooperativeTargets : public engine::Tracked {
public:
    static inline Event<EventData&> OnChanged;  // somebody of the group has gone on

    CooperativeTargets(EventData& event, const engine::Json& plan);  // the list in the event's plan
    ~CooperativeTargets() { ExpireMark(); }
    void FindPlaces();  // on the map: the prize of each opponent names it

    // On the map that is played, at that place; null where nobody helps.
    static const CooperativeTarget* Played(int fightIndex);
    const std::vector<CooperativeTarget>& Targets() const { return targets_; }
    const CooperativeTarget* GetTarget(std::string_view id) const;  // null without such a one, here and below
    const CooperativeTarget* GetTargetByFightIndex(int fightIndex) const;
    bool IsAchieved(std::string_view id) const;
    bool IsKnown() const { return isKnown_; }                   // the service has told what the group has done
    std::string HowFar() const;                                 // "Fight 2 of 10", as the event's card counts them
    std::string NameOf(const CooperativeTarget& target) const;  // of the robot that waits there
    int toldAt = -1;  // the fight of which the player has read already that the others have won it
    const CooperativeTarget* CurrentTarget() const;  // whom the group fights now; null when all have fallen

    void UpdateScore(int fightIndex, double damage);          // the player has fought there
    void Refresh();                                           // tells the service, and asks about the others
    void Settle();                                            // the same, if the event still owes the player something
    std::vector<CoopPlayerStats> GetTotalPlayerList() const;  // whoever has done most first
    std::vector<std::string> GetPlayersAt(int fightIndex) const;         // by user name, without the player himself
    std::vector<CoopPlayerStats> GetPlayerListAt(int fightIndex) const;  // the same, with what they have done so far

    std::string Pack() const;  // "id:damage,": the player's own
    void Load(std::string_view text);

private:
    void Follow(const CoopGroup& now);
    std::vector<RewardItem> PrizeOfFight(const CooperativeTarget& target) const;
    void Pay(const CooperativeTarget& target);
    std::string ClaimKey(const CooperativeTarget& target) const;
    static const std::string& Me();  // as the service knows the player

    EventData& event_;
    std::vector<CooperativeTarget> targets_;
    std::vector<std::string> fallen_;              // for whom the plan names no health
    engine::OrderedMap<std::string, int> fights_;  // where each player of the group stands
    bool isKnown_ = false;
    bool isAsking_ = false, hasNews_ = false;  // there is more to tell than was told
};
