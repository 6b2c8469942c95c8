#pragma once
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "online/clan/QV_AsyncClanData.h"
#include "player/items/RewardItem.h"
#include "progression/PvEProgressionData.h"
#include "progression/alliance/events/EventSetData.h"

class QV_Clan;
struct EventRewardInfo;
enum class eAllianceActivityCustomMessageState : int;
struct Currency;

ENUM(eEventSetRefusal, None, NotLeader, RunsAlready, TooPoor, TooLate, Busy /*another leader is at it*/,
     Fought /*somebody is still at it in the last one*/, Failed)
ENUM(eJoinRefusal, None, NoSet, JoinedTooLate /*the alliance, for this set*/, OtherGroup, Captured, Full, Failed)
ENUM(eNodeRefusal, None, Closed /*captured, or no way leads there yet*/, Taken /*another member is there*/, Failed)

// What a set gives to each of its fighters: by the share of its maps that was captured, for whole ones, and for their
// last places, again by that share.
struct SetRewards {
    std::vector<RewardItem> explored, completed, conquered;
    static SetRewards Of(const EventSetData& set, const EpisodeData& episode);  // as things stand
    static SetRewards AtMost(EventSetData set, const EpisodeData& episode);     // when all of its maps are taken
    std::vector<RewardItem> All() const;
};

// The player's part in an event of his alliance: its sets, the battle group that he has joined, and his way through
// that group's map. All of it follows the alliance's shared data, whoever changes them; so what is returned by pointer
// holds until the next change, which OnEventSetsChanged tells.
class AllianceEventProgressionData : public PvEProgressionData, public engine::Tracked {
public:
    explicit AllianceEventProgressionData(EventData& event);
    ~AllianceEventProgressionData();
    static AllianceEventProgressionData* Of(const Ptr<EventData>& event);  // null for other events, and without a map
    static inline Event<EventData&> OnEventSetsChanged;

    // --- sets
    const std::vector<EventSetData>& Sets() const { return sets_.sets; }   // the oldest first
    const EventSetData* ActiveEventSet() const;                            // that is played now; null between two
    const EventSetData* PlayedSet() const { return FindSet(playedSet_); }  // the last one of his; null without any
    bool HasScoredIn(const EventSetData& set) const;                       // so he is paid for it
    std::int64_t lastEndTold = 0;                                          // of a set that he was told about on its map
    int NextSetId() const { return sets_.sets.empty() ? 0 : sets_.sets.back().id + 1; }
    bool HadLastSet() const;         // no other one begins before the event is over
    bool HasTimeForNextSet() const;  // once the one that runs is over
    bool MayOpenSet() const;         // the player, now
    int MaxBattleGroups() const;
    double NextMultiplier(int map) const;  // of what a blow on that map brings in the next set
    // What the alliance pays for a set of groups with these maps. Its leaders open it: AllianceWallet::MaySpend.
    static std::vector<Currency> GetCosting(const std::vector<int>& maps);
    static std::vector<Currency> GetGroupCost(int group, int map);
    void ActivateNewEventSet(const std::vector<int>& maps, Callback<eEventSetRefusal> done);

    // --- his group
    const BattleGroupData* CurrentBattleGroup() const;  // null in none
    bool IsMapTaken() const;                            // by his group
    eJoinRefusal GetJoinRefusal(int group) const;
    bool MayJoinGroup() const;  // he is in none, and one would take him
    void JoinBattleGroup(int group, Callback<eJoinRefusal> done);

    // --- its map. A place is his alone from before the squad is chosen until the fight is over.
    // What members have done there: on the group's map, or to an opponent whom the whole alliance fights.
    const BattleGroupNodeData* GetNodeData(int node) const;
    std::string OtherAt(int node) const;  // the member who is there now; empty: nobody, or the player
    void AcquireLockForFight(int node, Callback<eNodeRefusal> done);
    void ReleaseLock();                               // he has turned back
    std::optional<std::int64_t> TimeToBegin() const;  // seconds, before others get his place; none holds none
    // It is his until the fight must be over. Refused when he took too long, and others were faster.
    void BeginFight(Callback<eNodeRefusal> done);
    void FreeDeserted() const;                            // places of members whose programs have ended there
    const UserStats* OwnStats() const;                    // what he has done in his group; null in none
    void CountItems(const std::string& item, int count);  // he has used them on its map
    bool TellOfCapture() const;                           // that his group's map is taken; true: he didn't know yet
    void TellTeam();                                      // that he has chosen, to the others of his group

    eGameMode Mode() const override { return eGameMode::ALLIANCE_EVENT; }
    void Load(std::string_view data) override;
    void EnterDifficulty(int difficulty) override;  // the group's map goes on where its members are
    void FollowOthers() override;                   // past whom they have beaten
    bool FinishNode() override;
    PartTaken PartLeft(const NodeFight& fight) const override;  // others may have hurt him before
    std::string EndPrizeText() const override;
    void ResetWinStreak() override;
    void ResetProgression() override;
    Streaks GetStreaks() override;
    float CalculateOpponentMultiplier(int difficulty) const override;
    using MapProgress::OpponentMultiplier;
    float OpponentMultiplier(int difficulty) override {
        return OpponentMultiplierNow(difficulty);
    }                                             // as for all members
    std::int64_t TimeRemaining() const override;  // of the set, for who plays in one
    void SaveDamageDuringFight(double left) override;

private:
    // What a fight has left of a place, and of the player's own record. It is shown at once, and written as soon as the
    // service takes it: whole values, so that it does not matter how often.
    struct Blow {
        std::string node, stats;  // the keys; an opponent of the whole alliance has no record of its members, and who
                                  // only uses something on the map fights at no place
        BattleGroupNodeData result;
        UserStats own;
        int set = -1, group = -1, place = 0;  // of an opponent of all: how often he had beaten it, and the difficulty
        double health = 0;                    // of whom he has struck, before anybody did
        FIELDS(node, stats, result, own, set, group, place, health)
    };
    void KeepBlows() const;  // also when the program ends
    void TellOfBeatenOpponent(const Blow& blow) const;

    static Ptr<QV_Clan> OwnClan();   // none without an alliance
    static const std::string& Me();  // as the alliance knows the player
    bool HasSets() const;
    const std::vector<BattleMap>& Maps() const;
    EventSets ReadSets(const QV_Clan& clan) const;
    const EventSetData* FindSet(int id) const;  // null when there is none
    BattleGroupData* Group(EventSets& sets, int set, int group) const;
    std::int64_t SetSeconds() const;  // that a set lasts
    void TellOfNewSet() const;
    eEventSetRefusal ResultOfOpening(ClanChange::Outcome outcome, const std::vector<Currency>& costs);
    // What he does in his group; `place` and what follows only for a fight.
    void PostNewsOfFighter(eAllianceActivityCustomMessageState what, int group,
                           std::vector<std::string> place = {}) const;
    void ChangeOwnStats(const std::function<void(UserStats&)>& change);
    void Follow();
    void FollowMap();
    void FollowTargets();
    void BeginMap();
    bool IsTarget(int node) const;
    bool PassBeatenTargets();
    int NextNode() const;  // where the player may go on; the current one when there is none
    void EndFight(bool isWon);
    void EndGroupFight(bool isWon);
    void PayForTarget(double share) const;  // of his health
    Blow TargetBlow();
    Blow GroupBlow(const EventSetData& set, int group);
    double HealthLeft(bool isWon);  // of the opponent, after the fight
    // Adds what the fight has taken from the opponent, and says how much that is.
    static double Hit(Blow& blow, const BattleGroupNodeData& before, double left);
    double PointsFor(const EventSetData& set, int group, double damage) const;
    void SendBlow();
    std::string ClaimKey(int set) const;           // of the player's part in a set of this alliance
    std::string MapKey(int set, int group) const;  // of the map on which he has fought there
    void CountTakenMaps();                         // as finished, once for each who has fought there
    const EventSetData* SetToPay(const EventRewardInfo& claim) const;  // null: none, or not yet
    void ClaimReward(const EventSetData& set);
    void GiveRewards();
    void GiveAllDue();
    bool IsForgotten(const EventRewardInfo& claim) const;  // its set, by the alliance: he was away for long
    void PayLastKnown(const EventRewardInfo& claim);
    void CountSets();
    void NoteClaims();
    void PayFormerAlliance(const std::string& clan);
    void PayAfterRemoval();
    void GiveReward(const EventSetData& set, const std::string& claim);

    EventSets sets_;
    int playedSet_ = -1, scoredSet_ = -1;
    bool isCounting_ = false;                   // what the sets are worth that are over
    std::vector<BattleGroupNodeData> targets_;  // the opponents of the whole alliance, by node of this difficulty
    std::vector<Blow> blows_;                   // not written yet
    bool isSending_ = false;
    std::string clanId_;   // whom all this belongs to
    std::string heldKey_;  // of the place that is his
    int heldNode_ = 0;
    std::int64_t heldUntil_ = 0;  // as the others read it, unless he begins
    mutable std::vector<BattleMap> maps_;
};
