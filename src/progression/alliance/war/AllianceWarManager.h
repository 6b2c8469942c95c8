#pragma once
#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "core/OneARun.h"
#include "engine/base/Event.h"
#include "engine/base/Ptr.h"
#include "online/records/QV_Types.h"
#include "progression/alliance/war/AllianceWarProgressionData.h"
#include "progression/alliance/war/AllianceWarRules.h"
#include "progression/alliance/war/WarMapData.h"
#include "progression/alliance/war/WarRecords.h"

class EventData;
class QV_Clan;
struct RivalTold;
namespace engine {
class Json;
}

// The player's side of an alliance's wars. A war is a live event: the alliance enlists, the service finds it a rival,
// members set their robots up on a map, then both sides attack the other's map at the same time. Who has more points in
// the end wins. What the members share stands in the alliance's saved data.
class AllianceWarManager : public engine::Tracked, public OneARun<AllianceWarManager> {
public:
    using Text = const std::string&;
    AllianceWarManager();
    ~AllianceWarManager();
    void Update(std::int64_t timeInSeconds);  // each frame in the menus: asks for what may have changed
    void LookAgain();                         // at once: what others have done on the open maps meanwhile

    // --- what happens, whoever did it
    static inline Event<eAllianceWarStates /*now*/, eAllianceWarStates /*before*/> OnWarStatusChanged;
    static inline Event<> OnRivalFound;
    static inline Event<> OnRefreshMemsInfoEvent;          // who takes part, where he stands, or what was taken
    static inline Event<bool> OnRefreshEnlistStatusEvent;  // whether the alliance takes part
    static inline Event<const PastWar&> OnWarOverEvent;    // the alliance's last war has been counted
    using Done = Callback<bool>;                           // how something ended that the player did

    // --- the war: of those that run the one he looks at, or else the last that was seen; none before the calendar has
    // told of one. The others go on meanwhile, each with a rival and maps of its own.
    Ptr<EventData> CurrentEventData() const { return _eventData; }
    static List<EventData> Running();
    static void LookAt(const EventData& other);
    static bool HasEnlisted(Text leagueId);  // his alliance
    const AllianceWarProgressionData& WarProgressionData() const { return times_; }
    eAllianceWarStates WarStatus() const { return status_; }  // NONE without a war
    std::int64_t TimeRemaining() const;                       // of this phase, in seconds
    const RivalInfo* Rival() const { return rival_ ? &*rival_ : nullptr; }
    bool IsKnown() const;        // else the service hasn't told yet whether the alliance takes part, and against whom
    int Points() const;          // of our alliance so far
    int RivalPoints() const;     // 0 before the battle
    int DefenderPoints() const;  // of ours, that no member has taken: for guards of many kinds
    struct MemberScore {
        std::string userName;
        int points = 0, places = 0;  // places of the rival's that he has taken
    };
    std::vector<MemberScore> MemberScores() const;      // of all who take part, the best first
    std::vector<RewardItem> Rewards(bool isWon) const;  // for a member who has fought
    const std::vector<PastWar>& History() const { return data_.History; }

    // --- what the player may do now
    bool IsEnlisted() const { return isEnlisted_; }
    std::string CalledOffBy() const;  // a member, or nobody
    bool CanParticipate() const;      // enlist his alliance, or take it back
    bool CanPerformDefence() const;   // set up robots
    bool TakesGuards() const;         // also before the rival is known: he may not come by again in time
    bool CanAttack() const;
    // Another alliance, for which he has won places in this war. Then he attacks for no second one.
    const std::string& OtherSide() const { return otherSide_; }
    bool IsBattleOver() const;
    bool HasEnded() const;  // by now: also while he fights, when nothing follows the phases

    // --- enlisting: every member may do it for the whole alliance
    void AttemptEnlist(bool enlists, Done done);

    // --- who takes part, with which robots
    const std::vector<ActiveMemberInfo>& Members() const { return m_ActiveMemberInfoList; }
    const ActiveMemberInfo* GetActiveMemberInfo(Text userName) const;  // null: he doesn't yet
    bool IsInReserve() const;  // he has sent robots, and no place was left for them
    // Makes the player's squads for ALLIANCE_DEFENSE and ALLIANCE_WAR known. Defenders who stand nowhere yet are given
    // free places, the strongest the last ones.
    void UpdateActiveMemberData(Done done);
    void SendAttackers();    // MapData calls it: a fight begins
    void SendGrownGuards();  // the player's robots on the map are as strong, and dressed, as they are now

    // --- the alliance's own map. One member at a time moves robots on it, whoever they belong to.
    WarMapData DefenseMap{eGameMode::ALLIANCE_DEFENSE};
    void TryGetEditAccessLock(Done done);  // for 5 minutes
    bool HasEditLock() const;
    std::string MoverOfDefenders() const;  // who held the map when the player asked for it; empty: nobody
    std::int64_t EditTimeRemaining() const;
    bool HasMovedDefenders() const { return isMoving_; }
    void PlaceDefender(int defender, int node);  // one of the player's own; who stood there goes into reserve
    void SwapDefenders(int node, int otherNode);
    void SaveDefence(Done done);  // makes the places known and gives the lock back

    // --- the rival's map. One member at a time fights for a place.
    WarMapData MapData{eGameMode::ALLIANCE_WAR};
    void TryGetFightAccessLock(int node, Done done);  // for 5 minutes
    bool HasFightLock(int node) const;
    std::int64_t TimeToFight(int node) const;  // until others may; 0: they may now
    WarFighter FighterAt(int node) const;      // the other member who is fighting there; without a name: nobody
    std::string HolderOf(int node) const;      // who had the place when the player asked for it
    void ReleaseFightLock();
    void SaveAttempt(int node);  // MapData calls it: a fight begins there
    void SaveFight(int points);  // and this: the other members learn of it, and of what the player has won

private:
    // the war and its phases
    void Listen();
    void Clear();
    Ptr<EventData> WarOfToday() const;
    void Bind(Ptr<EventData> war);
    void RefreshStatus(std::int64_t now);
    void FreeFighters() const;  // there is nobody left whom they could fight
    void AskWhatIsDue(const QV_Clan& clan, std::int64_t now);

    // what the members share: by the war's id and one of the words below
    std::string Key(Text word) const;
    void LoadShared(const QV_Clan& clan);
    void Enlist(bool enlists);
    void OnEnlisted(const engine::Json& told);
    void AskForRival(const QV_Clan& clan, const std::string& leagueId);
    void OnRivalTold(const RivalTold& rival, Text leagueId);
    void OnNoRival(Text leagueId);
    void SavePlaces();
    void TellOfPlace() const;  // that the player has taken it
    void RememberFight();
    void LeaveLastFight(const QV_Clan& clan);
    void SendGuards();
    void WatchGuards();
    void SendKitsUsed();
    std::string FightKey(int node) const;    // of the lock
    std::string FighterKey(int node) const;  // of what the others read

    // what a war leaves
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
    bool isRead_ = false;  // what the members share has been heard of
    bool isEnlisted_ = false, hasNoRival_ = false;
    std::optional<RivalInfo> rival_;
    std::string otherSide_;
    bool isRivalFinal_ = false;  // as the war has left him
    std::vector<ActiveMemberInfo> m_ActiveMemberInfoList;
    WarPersistentData data_;
    std::string removedFrom_;  // an alliance that may still owe him the prize of a war
    Done enlistDone_;
    int fightAccessNodeIndex = -1;
    bool isFightOver_ = false;  // there: else he is on his way to it
    bool isMoving_ = false;     // the player has moved robots, and hasn't saved it yet
    bool hasSentGuards_ = false;
    std::string clanId_;             // whose war it is
    std::string uncounted_;          // an older war that nobody was there to end
    std::set<std::string> refused_;  // of these, those of whose end the service knows nothing
    double lookedAt_ = 0;            // running time
    bool isUnsaved_ = false;         // the others don't know yet what was taken
    bool isSaving_ = false;  // they are being told: when they know, the player gives back the place of his fight
    int unsentPoints_ = 0;   // for places; they count once the others know: who was removed meanwhile has won nothing
    int kitsUsed_ = 0;       // by the player in this war
    bool areKitsUntold_ = false;
    std::int64_t nextShared_ = 0, nextRival_ = 0, nextSave_ = 0;
    std::vector<DefendingCharacterData> guards_;  // the player's, as they were a moment ago
    double nextGuards_ = 0;                       // running time
};
