#pragma once
#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "alliance/war/AllianceWarProgressionData.h"
#include "alliance/war/AllianceWarRules.h"
#include "alliance/war/WarMapData.h"
#include "alliance/war/WarRecords.h"
#include "core/OneARun.h"
#include "engine/base/Event.h"
#include "engine/base/JsonForward.h"
#include "engine/base/Ptr.h"
#include "online/records/QV_Types.h"

class EventData;
class QV_Clan;
struct RivalTold;

// The player's side of the alliance's wars. The alliance enlists, the service finds a rival, and members place their
// robots on a map. Then both sides attack the other's map at the same time, and the side with more points wins.
class AllianceWarManager : public engine::Tracked, public OneARun<AllianceWarManager> {
public:
    using Text = const std::string&;
    AllianceWarManager();
    ~AllianceWarManager();
    void Update(std::int64_t timeInSeconds);  // called each frame in the menus; asks for what may have changed
    void LookAgain();                         // makes the next `Update` ask for news of the defence or battle

    static inline Event<eAllianceWarStates /*now*/, eAllianceWarStates /*before*/> OnWarStatusChanged;
    static inline Event<> OnRivalFound;
    static inline Event<> OnRefreshMemsInfoEvent;
    static inline Event<bool> OnRefreshEnlistStatusEvent;
    static inline Event<const PastWar&> OnWarOverEvent;  // the player has got the rewards of this past war
    using Done = Callback<bool>;                         // gets whether an action of the player has worked

    // The war that the player looks at: a running one, or else the previous one. Null until the calendar has had a
    // running war.
    Ptr<EventData> CurrentEventData() const { return _eventData; }
    static List<EventData> Running();
    static void LookAt(const EventData& other);
    static bool HasEnlisted(Text leagueId);  // the player's alliance takes part in that war
    const AllianceWarProgressionData& WarProgressionData() const { return times_; }
    eAllianceWarStates WarStatus() const { return status_; }
    std::int64_t TimeRemaining() const;  // seconds until the end of the war's phase
    const RivalInfo* Rival() const { return rival_ ? &*rival_ : nullptr; }
    bool IsKnown() const;  // false: the service hasn't told yet whether the alliance takes part, and against whom
    int Points() const;
    int RivalPoints() const;     // 0 without a rival
    int DefenderPoints() const;  // the part of `Points` for having defenders of different kinds
    using MemberScore = WarMemberScore;
    std::vector<MemberScore> MemberScores() const;
    std::vector<RewardItem> Rewards(bool isWon) const;  // what a member gets who has fought
    const std::vector<PastWar>& History() const { return data_.History; }

    bool IsEnlisted() const { return isEnlisted_; }
    std::string CalledOffBy() const;  // the member who has withdrawn the alliance; or empty
    bool CanParticipate() const;
    bool CanPerformDefence() const;
    // Whether the player can send defenders to the alliance. That is so even before the alliance has enlisted or knows
    // its rival.
    bool TakesGuards() const;
    bool CanAttack() const;
    // Another alliance for which the player has won places in this war, or empty. The player can't attack for two
    // alliances.
    const std::string& OtherSide() const { return otherSide_; }
    bool IsBattleOver() const;
    bool HasEnded() const;  // the war has ended by the clock; the status isn't updated during a fight

    // Every member may enlist the whole alliance, or withdraw it.
    void AttemptEnlist(bool enlists, Done done);

    const std::vector<ActiveMemberInfo>& Members() const { return m_ActiveMemberInfoList; }
    const ActiveMemberInfo* GetActiveMemberInfo(Text userName) const;  // null if that member doesn't take part yet
    bool IsInReserve() const;  // the player has sent defenders, but none of them holds a node
    // Sends the player's attackers to the other members. Before the battle, sends the defenders too, and gives them
    // free places.
    void UpdateActiveMemberData(Done done);
    void SendAttackers();    // sends the robots with which the player attacks; called at the first blow of a fight
    void SendGrownGuards();  // while defenders are placed: sends changes of the player's defenders

    // The alliance's own map. One member at a time may move robots on it, even those of other members.
    WarMapData DefenseMap{eGameMode::ALLIANCE_DEFENSE};
    void TryGetEditAccessLock(Done done);  // asks for 5 minutes in which only the player may move robots
    bool HasEditLock() const;
    std::string MoverOfDefenders() const;
    std::int64_t EditTimeRemaining() const;
    bool HasMovedDefenders() const { return isMoving_; }
    // Puts one of the player's robots on this place. The robot that stood there goes into reserve.
    void PlaceDefender(int defender, int node);
    void SwapDefenders(int node, int otherNode);
    void SaveDefence(Done done);

    WarMapData MapData{eGameMode::ALLIANCE_WAR};
    void TryGetFightAccessLock(int node, Done done);  // reserves the place for the player's fight, for 5 minutes
    bool HasFightLock(int node) const;
    // Seconds for which the place stays reserved for the player's fight; 0: it isn't.
    std::int64_t TimeToFight(int node) const;
    WarFighter FighterAt(int node) const;  // another member who is fighting there; without a name: nobody
    std::string HolderOf(int node) const;  // another member who has reserved this place for a fight; or empty
    void ReleaseFightLock();
    // Tells the other members of the player's attempt to take this place; called at the first blow of the fight.
    void SaveAttempt(int node);
    // Tells the other members about the fight, and sends the player's points.
    void SaveFight(int points);

private:
    void Listen();
    void Clear();
    Ptr<EventData> WarOfToday() const;
    void Bind(Ptr<EventData> war);
    void RefreshStatus(std::int64_t now);
    void FreeFighters() const;
    void AskWhatIsDue(const QV_Clan& clan, std::int64_t now);

    std::string Key(Text word) const;
    void LoadShared(const QV_Clan& clan);
    void Enlist(bool enlists);
    void OnEnlisted(const engine::Json& told);
    void AskForRival(const QV_Clan& clan, const std::string& leagueId);
    void OnRivalTold(const RivalTold& rival, Text leagueId);
    void OnNoRival(Text leagueId);
    void SavePlaces();
    void TellOfPlace() const;
    void RememberFight();
    void LeaveLastFight(const QV_Clan& clan);
    void SendGuards();
    void WatchGuards();
    void SendKitsUsed();
    std::string FightKey(int node) const;
    std::string FighterKey(int node) const;  // key of the record that tells other members who is fighting there

    // Whether a member's game has already counted the result of this war for the whole alliance.
    bool IsCounted(Text leagueId) const;
    bool IsUncounted(const QV_Clan& clan, const WarPersistentData& wars, Text leagueId) const;
    void FindUncounted(const QV_Clan& clan);
    void Count(const RivalInfo& rival, std::int64_t endedAt);
    void TellResult(Text leagueId) const;
    void GiveRewards(const WarPersistentData& wars);
    void PayAfterRemoval();

    Ptr<EventData> _eventData;
    AllianceWarProgressionData times_;
    eAllianceWarStates status_ = eAllianceWarStates::NONE;
    bool isRead_ = false;
    bool isEnlisted_ = false, hasNoRival_ = false;
    std::optional<RivalInfo> rival_;
    std::string otherSide_;
    bool isRivalFinal_ = false;  // the news about the rival won't change any more, because the war is over
    std::vector<ActiveMemberInfo> m_ActiveMemberInfoList;
    WarPersistentData data_;
    std::string removedFrom_;  // an alliance that has removed the player, and may still owe a war's reward
    Done enlistDone_;
    int fightAccessNodeIndex = -1;
    bool isFightOver_ = false;  // the fight at `fightAccessNodeIndex` is over
    bool isMoving_ = false;     // the player has moved robots, and not saved that yet
    bool hasSentGuards_ = false;
    std::string clanId_;
    std::string uncounted_;
    std::set<std::string> refused_;  // older wars of whose end the service knows nothing
    double lookedAt_ = 0;
    bool isUnsaved_ = false;  // the other members don't know all results of the player's fights yet
    bool isSaving_ = false;   // results of fights are being sent; the lock for the fight is given back after that
    int unsentPoints_ = 0;    // points for captured nodes; sent once the other members know these nodes
    int kitsUsed_ = 0;        // repair kits that the player has used in this war
    bool areKitsUntold_ = false;
    std::int64_t nextShared_ = 0, nextRival_ = 0, nextSave_ = 0;
    std::vector<DefendingCharacterData> guards_;
    double nextGuards_ = 0;
};
