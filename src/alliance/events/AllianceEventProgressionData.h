#pragma once
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "alliance/events/EventSetData.h"
#include "engine/base/Event.h"
#include "online/clan/QV_AsyncClanData.h"
#include "player/items/EventSetItemsUsage.h"
#include "player/items/RewardItem.h"
#include "progression/PvEProgressionData.h"
#include "progression/events/EventPrizes.h"

class QV_Clan;
struct EventRewardInfo;
enum class eAllianceActivityCustomMessageState : int;
struct Currency;

ENUM(eEventSetRefusal, None, NotLeader, RunsAlready, TooPoor, TooLate, Busy /*another leader is opening one*/,
     Fought /*the last set still has a fight*/, Failed)
ENUM(eJoinRefusal, None, NoSet, JoinedTooLate /*the alliance, after the set began*/, OtherGroup, Captured, Full, Failed)
ENUM(eNodeRefusal, None, Closed /*captured, or not reachable yet*/, Taken /*another member is there*/, Failed)

// The rewards of a set for each member who has won points in it.
struct SetRewards {
    std::vector<RewardItem> explored, completed, conquered;
    static SetRewards Of(const EventSetData& set, const EpisodeData& episode);  // for the places that are captured now
    static SetRewards AtMost(EventSetData set, const EpisodeData& episode);     // if all maps were captured
    std::vector<RewardItem> All() const;
    // For the event's page: what the captured places of the current set will give.
    static EventPrizes List(const Ptr<EventData>& event);
};

// The player's part in an event of the alliance. Returned pointers are valid only until the next change of the
// alliance's shared data, which OnEventSetsChanged tells.
class AllianceEventProgressionData : public PvEProgressionData, public engine::Tracked {
public:
    explicit AllianceEventProgressionData(EventData& event);
    ~AllianceEventProgressionData();
    static AllianceEventProgressionData* Of(const Ptr<EventData>& event);  // null for other events, and without a map
    static inline Event<EventData&> OnEventSetsChanged;

    const std::vector<EventSetData>& Sets() const { return sets_.sets; }  // the oldest first
    const EventSetData* ActiveEventSet() const;                           // the current set; null between two sets
    // The latest set in which the player was in a battle group; or null.
    const EventSetData* PlayedSet() const { return FindSet(playedSet_); }
    bool HasScoredIn(const EventSetData& set) const;  // the player has won points in this set, and so gets its rewards
    std::int64_t lastEndTold = 0;  // end of the latest set of which the player has read on the map that it is over
    int NextSetId() const { return sets_.sets.empty() ? 0 : sets_.sets.back().id + 1; }
    bool HadLastSet() const;         // no set is running, and there is no time for another one
    bool HasTimeForNextSet() const;  // there is time for another set, after the current one if there is one
    bool MayOpenSet() const;
    int MaxBattleGroups() const;
    double NextMultiplier(int map) const;  // factor on the points for damage on that map, in the next set
    // What the alliance pays for a set with one battle group for each of these maps.
    static std::vector<Currency> GetCosting(const std::vector<int>& maps);
    static std::vector<Currency> GetGroupCost(int group, int map);
    void ActivateNewEventSet(const std::vector<int>& maps, Callback<eEventSetRefusal> done);

    const BattleGroupData* CurrentBattleGroup() const;  // null if the player is in none
    bool IsMapTaken() const;                            // the player's battle group has captured the whole map
    eJoinRefusal GetJoinRefusal(int group) const;
    bool MayJoinGroup() const;  // the player is in no battle group, and at least one is open
    void JoinBattleGroup(int group, Callback<eJoinRefusal> done);

    // What members have done at a node: on the battle group's map, or to an opponent that the whole alliance fights.
    const BattleGroupNodeData* GetNodeData(int node) const;
    std::string OtherAt(int node) const;  // another member who has taken that place for a fight; or empty
    void AcquireLockForFight(int node, Callback<eNodeRefusal> done);
    void ReleaseLock();
    // Seconds for which an opponent's place stays reserved for the player; none if no place is reserved.
    std::optional<std::int64_t> TimeToBegin() const;
    // Reserves the place until the latest end of the fight. This is refused if the player has waited too long, and
    // another member has taken or captured the place.
    void BeginFight(Callback<eNodeRefusal> done);
    void FreeDeserted() const;  // releases places of members whose games were closed during a fight
    const UserStats* OwnStats() const;
    // Once the battle group's map is captured, repairs the robots and shows the rewards, one time; false: nothing to
    // show.
    bool TellOfCapture() const;
    void TellTeam();

    eGameMode Mode() const override { return eGameMode::ALLIANCE_EVENT; }
    void Load(std::string_view data) override;
    void EnterDifficulty(int difficulty) override;  // on a battle group's map, goes to a place that isn't captured yet
    void FollowOthers() override;                   // moves past opponents that other members have beaten
    bool FinishNode() override;
    PartTaken PartLeft(const NodeFight& fight) const override;  // other members may have damaged the opponent before
    std::string EndPrizeText() const override;
    void ResetWinStreak() override;
    void ResetProgression() override;
    Streaks GetStreaks() override;
    float CalculateOpponentMultiplier(int difficulty) const override;
    using MapProgress::OpponentMultiplier;
    // Opponents in alliance events don't grow with the player's robots, so their strength can be calculated each time.
    float OpponentMultiplier(int difficulty) override { return OpponentMultiplierNow(difficulty); }
    std::int64_t TimeRemaining() const override;  // seconds left in the current set; between two sets, in the event
    void SaveDamageDuringFight(double left) override;
    bool IsOver() const override;  // in an event with sets: the player is in no battle group now
    const EventSetItemsUsage::Used* ItemsUsed() const override;
    void CountItems(const std::string& key, int count) override;
    std::vector<RewardItem> BestRewards() const override;

private:
    // What a fight has changed at a place, and in the player's record. It has totals and no differences, so it may be
    // written several times.
    struct Blow {
        // Keys of the opponent's record and of the member's own (`stats`). An opponent of the whole alliance has no
        // records of members, so `stats` is empty.
        std::string node, stats;
        BattleGroupNodeData result;
        UserStats own;
        // For an opponent of the whole alliance, `set` is how often the player had finished the map, and `group` is the
        // difficulty.
        int set = -1, group = -1, place = 0;
        double health = 0;  // the opponent's full health
        FIELDS(node, stats, result, own, set, group, place, health)
    };
    void KeepBlows() const;  // saves unsent results on this device, in case the game is closed
    void TellOfBeatenOpponent(const Blow& blow) const;

    static Ptr<QV_Clan> OwnClan();
    static const std::string& Me();
    bool HasSets() const;
    const std::vector<BattleMap>& Maps() const;
    EventSets ReadSets(const QV_Clan& clan) const;
    const EventSetData* FindSet(int id) const;
    BattleGroupData* Group(EventSets& sets, int set, int group) const;
    std::int64_t SetSeconds() const;
    void TellOfNewSet() const;
    eEventSetRefusal ResultOfOpening(ClanChange::Outcome outcome, const std::vector<Currency>& costs);
    // `place`: the further fields of news about a fight, beginning with the place.
    void PostNewsOfFighter(eAllianceActivityCustomMessageState what, int group,
                           std::vector<std::string> place = {}) const;
    void ChangeOwnStats(const std::function<void(UserStats&)>& change);
    void Follow();
    void FollowMap();
    void FollowTargets();
    void BeginMap();
    bool IsTarget(int node) const;
    bool PassBeatenTargets();
    int NextNode() const;  // where the player may go on; the current node if there is no other
    void EndFight(bool isWon);
    void EndGroupFight(bool isWon);
    void PayForTarget(double share) const;  // `share`: how much of the opponent's health the player has taken
    Blow TargetBlow();
    Blow GroupBlow(const EventSetData& set, int group);
    double HealthLeft(bool isWon);
    // Adds the damage of the fight to `blow`, and returns the damage.
    static double Hit(Blow& blow, const BattleGroupNodeData& before, double left);
    double PointsFor(const EventSetData& set, int group, double damage) const;
    void SendBlow();
    std::string ClaimKey(int set) const;
    // Key under which the save notes that the player has won points on this map.
    std::string MapKey(int set, int group) const;
    void CountTakenMaps();
    // The set whose reward this claim is about; null if no reward is due.
    const EventSetData* SetToPay(const EventRewardInfo& claim) const;
    void ClaimReward(const EventSetData& set);
    void GiveRewards();
    void GiveAllDue();
    bool IsForgotten(const EventRewardInfo& claim) const;
    void PayLastKnown(const EventRewardInfo& claim);
    void CountSets();
    void NoteClaims();
    void PayFormerAlliance(const std::string& clan);
    void PayAfterRemoval();
    void GiveReward(const EventSetData& set, const std::string& claim);

    EventSets sets_;
    int playedSet_ = -1, scoredSet_ = -1;
    bool isCounting_ = false;
    // The opponents that the whole alliance fights, by node of the current difficulty.
    std::vector<BattleGroupNodeData> targets_;
    std::vector<Blow> blows_;  // results that aren't sent yet
    bool isSending_ = false;
    std::string clanId_;
    std::string heldKey_;  // key of the place that is reserved for the player
    int heldNode_ = 0;
    std::int64_t heldUntil_ = 0;  // the place is reserved until then, unless the player begins the fight
    mutable std::vector<BattleMap> maps_;
};
