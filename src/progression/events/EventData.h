#pragma once
#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/GameTypes.h"
#include "engine/base/Event.h"
#include "engine/base/Ptr.h"
#include "online/records/QV_Types.h"

class AllianceRivalData;
class CooperativeTargets;
class EpisodeData;
class EventRewards;
class FeaturedCharacters;
class ModeData;
class PlayerTeamSystem;
class PvEProgressionData;
class QV_GameScore;
class QV_GameScores;
class QV_League;
class Quest;
class RewardEligibility;
class RewardItem;
class RwdData;
class Scores;
class ScoresCached;
struct GroupConfig;
struct MinScoresConfig;
struct PVP_TAG_MULTIPLIERS;
struct QV_LeaderboardConfig;
struct QV_ProfileScores;
struct RwdStanding;
struct VsThresholdData;
enum class GachaType : int;
enum class eCurrency : int;
enum class eDifficulty : int;
enum class ePvEEventMode : int;
enum class eQuestType : int;
enum class eVersusMode : int;
namespace engine {
class Json;
}

// What the boards of an event are for. Each has its own rewards; nothing pays those of the general one, which plans may
// name.
enum class EventBoard { Ranked, Alliance, Progress, General, Fight };

struct EventBoardRole {
    std::string lb_tag, lb_id;  // how the event's plan names the board, and the league's board of that name
    List<RwdData> rewards;
};

// The map that the players of one group get.
struct MissionDataSet {
    std::string missionData, group;
};

// One live event. A league of the online service carries it: who may come, when, and all its rules stand there. This
// record reads them, and keeps how far the player has come.
class EventData {
public:
    explicit EventData(Ptr<QV_League> league = {});
    ~EventData();

    // --- the plan
    Ptr<QV_League> league;
    eGameMode mode = eGameMode::NONE;
    eVersusMode objective{-1};                  // of a versus event
    eQuestType objQuestMode{0};                 // of a quest
    ePvEEventMode pveModeObjective{0};          // of an event on a map
    std::string category;                       // the tab that it stands under
    int priority = 0;                           // higher ones come first
    int minCR = 0;                              // the rating that it asks for
    std::shared_ptr<const engine::Json> extra;  // more settings, by mode; never null
    Ptr<ModeData> modeData;                     // price and rules of entry; none: free for all
    Ptr<RewardEligibility> rewardEligibility;
    Ptr<FeaturedCharacters> featuredCharacter;
    Ptr<CooperativeTargets> coopTargets;       // none in most events
    Ptr<AllianceRivalData> allianceRivalData;  // of a duel between two alliances
    std::string featuredHeadlinerOffer;
    bool m_isTeamSelect = false, m_isHealReviveDisabled = false, m_bSponsored = false;
    bool IsEndlessEvent = false;
    bool EnableDifficultyScaling = false, CanReplay = false, SequentialDifficulty = false;
    int ConfigSlotCount = -1;  // robots of a squad; below 0: as many as the player has places

    // --- its map, or its quest
    std::string missionData, nodeLinkData;
    std::string face;  // the robot of the map that stands on its card; none: the last one
    std::vector<MissionDataSet> missionDataCollection;  // other maps for other groups of players
    Ptr<EpisodeData> m_episodeData;
    Ptr<PvEProgressionData> m_PvEMode;  // where the player stands on it
    std::string savedMapProgress;       // the same as it was saved, until the map is read
    Ptr<Quest> m_ThisEventQuest;

    // --- versus
    int m_TagPlayerCount = 2;  // robots a side
    eCurrency m_findCostType{-1}, m_rematchCostType{-1};
    int m_findCostAmt = -1, m_rematchCostAmt = -1;
    Ptr<VsThresholdData> m_VsThresholdData;  // that counts for this player
    std::vector<VsThresholdData> m_VsThresholdsList;

    // --- boards and rewards
    std::array<EventBoardRole, 5> boards;
    EventBoardRole& Role(EventBoard board) { return boards[std::size_t(board)]; }
    const EventBoardRole& Role(EventBoard board) const { return boards[std::size_t(board)]; }
    const List<RwdData>& progressRewards() const { return Role(EventBoard::Progress).rewards; }
    const List<RwdData>& rankRewards() const { return Role(EventBoard::Ranked).rewards; }
    Ptr<EventRewards> CurrentRewards;              // still owed to the player
    Ptr<Scores> scoresData;                        // guards against leaps
    Ptr<ScoresCached> cachedScores;                // the last known place on each board
    int milestoneRewardsEventEnd = 0;              // above 0: they come when the event has ended
    double maxDeltaScore = 0;                      // the most that one fight may bring; 0: no limit
    double minScoreForLB = 0;                      // below it nobody stands on the board
    std::vector<MinScoresConfig> minScoreConfigs;  // the same by strength of the player

    // --- the player's group among those into which the event divides its players
    std::string missionGroups, group, selectedGroup;
    std::vector<GroupConfig> groupConfigs;

    // --- how far the player has come; -1: not yet
    bool bIsSelected = false, bIsPlayed = false, bIsNew = false;
    bool IsPaidOnce = false, Rewarded = false;
    int paidTables = 0;  // a bit for each; 0 when he was paid, or has heard that he gets nothing: all of them
    double score = -1, rank = -1;
    double localScore = -1;  // while it is too low for the board
    double scoreMin = -1, scoreMax = -1;
    float progress = 0, currentRewardProgress = 0;          // of all milestones, of the next one
    int progressRewardIndex = -1, currentRewardIndex = -1;  // the last milestone that was reached, and the next
    int paidRewardIndex = -1;                               // up to here milestones were given
    int firstPaidIndex = 0;                                 // and from here: those before he had missed
    std::string clanId;
    std::int64_t SaveTimestamp = 0;

    static Event<EventData&, const List<RwdData>&, int /*before*/, int /*now*/> OnProgressLimitCrossed;
    static Event<EventData&, const QV_GameScores&> OnScoreUpdatedEvent;  // one of its boards has come

    // --- what it is
    const std::string& LeagueID() const;  // empty without a league
    QV_LeagueStatus Status() const;       // None without a league
    bool IsLeagueEligible() const;
    int GetEventReplayMax(eDifficulty difficulty) const;  // how often a map may be played once more
    // What a streak brings in team fights. event: none for the others.
    static PVP_TAG_MULTIPLIERS GetMutiplierforTag(int winStreak, const EventData* event, int isDeathSquad);
    // An event between the shows asks for robots of the player's own, and its cases are those of that show. Its plan
    // and its map follow him as soon as they are read, so that nothing is changed twice.
    void OverrideRewardsForPvE_SelectEvent(const PlayerTeamSystem& teams, GachaType type);
    void OverrideRewardsOfMap(const PlayerTeamSystem& teams, GachaType type);
    bool LacksPass() const;            // it is for holders of the season pass, and this player has none
    bool IsHiddenWithoutPass() const;  // for that reason
    bool IsSponsored() const { return mode == eGameMode::PVP_EVENT && m_bSponsored; }
    bool IsHealReviveEnabled() const { return !m_isHealReviveDisabled; }
    bool IsCoopEventInEvents() const;
    bool IsCoopBased() const { return bool(coopTargets); }
    double SharedScore() const;  // what all players have won together, also while the player has won nothing
    bool IsAllianceEventSet() const;
    bool IsProgressBased() const;
    bool IsMilestoneRewardAtEventEnd() const { return milestoneRewardsEventEnd > 0; }
    bool HoldsMilestones() const {  // its milestones are paid when it is over
        return IsMilestoneRewardAtEventEnd() && (mode == eGameMode::ALLIANCE_SEASONS || IsAllianceEventSet());
    }
    bool AllProgressRewardsTaken() const { return progress == 1; }
    const Ptr<PvEProgressionData>& PvEModeData() const { return m_PvEMode; }  // none without a map

    // --- entry
    bool IsPlayerLevelEligible() const;
    bool LetsIn() const;                                // the player, as he and his robots are now
    bool IsEligibleForCostDebit(int difficulty) const;  // the way into it must be paid
    int EntryPrice(int difficulty) const;               // in money; without one it costs energy

    // --- the league's boards
    bool IsScoresOf(EventBoard board, const QV_GameScores& scores) const;
    bool HasLBRewards() const;
    bool IsPlaced() const;                   // the player, or his alliance, has points on the board that pays places
    std::int64_t Place() const;              // on that board; 0: none
    double ScoreOn(EventBoard table) const;  // by which it pays: the player's, or his alliance's; -1: not known
    bool HasLeaderboard(std::string_view lbID) const { return bool(GetLeaderboard(lbID)); }
    Ptr<QV_LeaderboardConfig> GetLeaderboard(std::string_view lbID) const;  // none without such a board
    Ptr<QV_LeaderboardConfig> GetLeaderboardWith_lb_tag(std::string_view lb_tag) const;
    std::string GetSessionBased_lb_id() const;

    // --- the player's score, and what it has brought
    double Score() const;
    double ScoreAfter(double sent) const;  // once the service has added those points to the board
    double ScoreMax() const;
    double MinScoreForLB() const { return bIsSelected ? minScoreForLB : GetConfigMinScoreLB(); }
    double GetConfigMinScoreLB() const;
    bool IsScoreLessMinScoreForLB(double value) const;
    void UpdateMinScoreLBFromMinScoreConfig(double value, bool save);
    void SetLocalScoreCompletedEvent(double value);
    void UpdateLocalAndMinScoreFromCacheData();  // of a versus event that has ended
    double ValidateDeltaScore(double delta) const;
    Ptr<RwdData> CurrentProgressReward() const;  // the next milestone
    double CurrentProgressScoreMax() const;
    bool UpdateProgress(double you_rank, double you_score);
    // Boosts for an alliance's points know where they come from: the same on each machine, so that none counts twice.
    std::vector<RewardItem> WithOrigin(std::vector<RewardItem> items, int milestone = -1) const;
    void SetPreviousScore(double you_rank, double you_score, int index, double loc_score);
    // The prize of a table that such a place brings; none, also when it has been given already.
    Ptr<RwdData> GetReward(EventBoard table, double score, double rank, std::int64_t totalEntries) const;
    bool AsksCommonOpponents() const;  // some prizes for places or points wait until one of them has fallen

    // --- answers of the service
    void CopyFrom(Ptr<QV_League> newer);            // the plan; what the player has done stays
    bool UpdateScores(const QV_GameScores& board);  // true when the player's progress has changed

    // --- groups
    std::string GetGroupForEvent() const;
    void SetGroup(const std::string& newGroup, bool save);
    void SplitRwdBasedOnGroup(const std::string& ownGroup);  // only that group's rewards and map stay

    // --- saved with the player
    engine::Json GetSaveProgressData() const;
    std::string ClanRecord() const;  // what its alliance keeps of it: "AEV_", its points and place; else empty
    void LoadSaved(const engine::Json& saved);
    // With the player's next save, or at once. With a tag the service is told apart from it, and answers.
    void SaveProgress(bool bForceLocal = false, const Callback<bool>& saved = {});
    // For his place: of the tables of prizes, each board's pays once. Without a table none pays any more.
    void SetRewarded(std::optional<EventBoard> table = {});
    bool HasPaid(EventBoard table) const { return Rewarded && (paidTables == 0 || paidTables >> Number(table) & 1); }

private:
    static const QV_ProfileScores* PlayerScores();
    void ReadPlan(const engine::Json& plan);
    void ReadRewards(const engine::Json& block);
    void ReadExtra();
    void ResolveBoards();
    void SetupProgress();
    void SetMilestone(int reached);
    bool SharesMilestones() const;
    bool IsEarned(const RwdData& reward, const RwdStanding& standing) const;
    int MilestoneAt(double atRank, double atScore) const;  // the last one that this reaches; -1 for none
};
