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
#include "engine/base/JsonForward.h"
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
class QV_GameScores;
class QV_League;
class Quest;
class RewardItem;
class RwdData;
class Scores;
class ScoresCached;
struct GroupConfig;
struct MinScoresConfig;
struct PVP_TAG_MULTIPLIERS;
struct QV_LeaderboardConfig;
struct QV_ProfileScores;
struct RewardEligibility;
struct RwdStanding;
struct VsThresholdData;
enum class GachaType : int;
enum class eCurrency : int;
enum class eDifficulty : int;
enum class ePvEEventMode : int;
enum class eQuestType : int;
enum class eVersusMode : int;

// What the leaderboards of an event are for. Rewards of the General one are never given.
enum class EventBoard { Ranked, Alliance, Progress, General, Fight };

struct EventBoardRole {
    std::string lb_tag, lb_id;
    List<RwdData> rewards;
};

struct MissionDataSet {
    std::string missionData, group;
};

// One live event. A league of the online service describes who may take part, when, and by which rules. This class
// reads that description, and keeps the player's progress.
class EventData {
public:
    explicit EventData(Ptr<QV_League> league = {});
    ~EventData();

    Ptr<QV_League> league;
    eGameMode mode = eGameMode::NONE;
    eVersusMode objective{-1};
    eQuestType objQuestMode{0};
    ePvEEventMode pveModeObjective{0};
    std::string category;                       // the tab on which the event is shown
    int priority = 0;                           // the higher, the earlier a running event is listed
    int minCR = 0;                              // EventManager keeps the events in the order of this number
    std::shared_ptr<const engine::Json> extra;  // more settings, by mode; never null
    Ptr<ModeData> modeData;                     // price and entry rules; null: no price and no rules
    Ptr<RewardEligibility> rewardEligibility;
    Ptr<FeaturedCharacters> featuredCharacter;
    Ptr<CooperativeTargets> coopTargets;
    Ptr<AllianceRivalData> allianceRivalData;
    std::string featuredHeadlinerOffer;
    bool m_isTeamSelect = false, m_isHealReviveDisabled = false, m_bSponsored = false;
    bool IsEndlessEvent = false;
    bool EnableDifficultyScaling = false, CanReplay = false, SequentialDifficulty = false;
    int ConfigSlotCount = -1;  // robots in a squad; below 1: as many as the player has slots

    std::string missionData, nodeLinkData;
    std::string face;  // robot shown for the event in the menu; empty: the boss of its hardest difficulty
    std::vector<MissionDataSet> missionDataCollection;  // other maps for other groups of players
    Ptr<EpisodeData> m_episodeData;
    Ptr<PvEProgressionData> m_PvEMode;
    std::string savedMapProgress;  // the saved progress, until the map is read
    Ptr<Quest> m_ThisEventQuest;

    int m_TagPlayerCount = 2;  // robots on each side
    eCurrency m_findCostType{-1}, m_rematchCostType{-1};
    int m_findCostAmt = -1, m_rematchCostAmt = -1;
    Ptr<VsThresholdData> m_VsThresholdData;  // the limits for versus squads that apply to this player
    std::vector<VsThresholdData> m_VsThresholdsList;

    std::array<EventBoardRole, 5> boards;
    EventBoardRole& Role(EventBoard board) { return boards[std::size_t(board)]; }
    const EventBoardRole& Role(EventBoard board) const { return boards[std::size_t(board)]; }
    const List<RwdData>& progressRewards() const { return Role(EventBoard::Progress).rewards; }
    const List<RwdData>& rankRewards() const { return Role(EventBoard::Ranked).rewards; }
    Ptr<EventRewards> CurrentRewards;  // rewards that the player is still owed
    Ptr<Scores> scoresData;            // notices a score that grows too fast
    Ptr<ScoresCached> cachedScores;    // the player's last known place on each leaderboard
    // Above 0: alliances' seasons and event sets reward milestones only after their end.
    int milestoneRewardsEventEnd = 0;
    double maxDeltaScore = 0;  // the most points that ValidateDeltaScore lets through at once; 0: no limit
    double minScoreForLB = 0;  // lowest score that gets onto the leaderboard
    std::vector<MinScoresConfig> minScoreConfigs;

    std::string missionGroups, group, selectedGroup;
    std::vector<GroupConfig> groupConfigs;

    bool bIsSelected = false, bIsPlayed = false, bIsNew = false;
    bool IsPaidOnce = false, Rewarded = false;
    // A bit for each leaderboard that has given its reward. If `Rewarded` is set, 0 means all of them.
    int paidTables = 0;
    double score = -1, rank = -1;
    double localScore = -1;  // a score that is still too low for the leaderboard
    double scoreMin = -1, scoreMax = -1;
    // 0 to 1: how far the player is on the way to the highest milestone, and to the next one.
    float progress = 0, currentRewardProgress = 0;
    int progressRewardIndex = -1, currentRewardIndex = -1;  // the last milestone that was reached, and the next one
    int paidRewardIndex = -1;                               // the last milestone whose reward was given
    int firstPaidIndex = 0;  // the first milestone whose reward was given; earlier ones were missed
    std::string clanId;
    std::int64_t SaveTimestamp = 0;

    static Event<EventData&, const List<RwdData>&, int /*before*/, int /*now*/> OnProgressLimitCrossed;
    static Event<EventData&, const QV_GameScores&> OnScoreUpdatedEvent;

    const std::string& LeagueID() const;  // empty without a league
    QV_LeagueStatus Status() const;       // None without a league
    bool IsLeagueEligible() const;
    int GetEventReplayMax(eDifficulty difficulty) const;  // how often a map may be played; below 2: once
    static PVP_TAG_MULTIPLIERS GetMutiplierforTag(int winStreak, const EventData* event, int isDeathSquad);
    // Some events adapt to the show that the player has chosen: they ask for robots of that show, and give its loot
    // cases.
    void OverrideRewardsForPvE_SelectEvent(const PlayerTeamSystem& teams, GachaType type);
    void OverrideRewardsOfMap(const PlayerTeamSystem& teams, GachaType type);
    bool LacksPass() const;            // the event needs a season pass, and the player has none
    bool IsHiddenWithoutPass() const;  // an event that needs a pass isn't even shown to this player
    bool IsSponsored() const { return mode == eGameMode::PVP_EVENT && m_bSponsored; }
    bool IsHealReviveEnabled() const { return !m_isHealReviveDisabled; }
    bool IsCoopEventInEvents() const;
    bool IsCoopBased() const { return bool(coopTargets); }
    double SharedScore() const;  // the player's points; in a cooperative event those of all players together
    bool IsAllianceEventSet() const;
    bool IsProgressBased() const;
    bool IsMilestoneRewardAtEventEnd() const { return milestoneRewardsEventEnd > 0; }
    bool HoldsMilestones() const {
        return IsMilestoneRewardAtEventEnd() && (mode == eGameMode::ALLIANCE_SEASONS || IsAllianceEventSet());
    }
    bool AllProgressRewardsTaken() const { return progress == 1; }
    const Ptr<PvEProgressionData>& PvEModeData() const { return m_PvEMode; }  // null without a map

    bool IsPlayerLevelEligible() const;
    bool LetsIn() const;  // the player's level, season pass and robots are enough to enter
    bool IsEligibleForCostDebit(int difficulty) const;  // entering this difficulty costs its price, if it has one
    int EntryPrice(int difficulty) const;               // price in money; 0: entering costs only energy

    bool IsScoresOf(EventBoard board, const QV_GameScores& scores) const;
    bool HasLBRewards() const;
    bool IsPlaced() const;       // the player, or the alliance, has points in the event
    std::int64_t Place() const;  // the player's or alliance's place on the ranked leaderboard; 0: none
    // The score that decides about this leaderboard's rewards, the player's or the alliance's; -1: unknown.
    double ScoreOn(EventBoard table) const;
    bool HasLeaderboard(std::string_view lbID) const { return bool(GetLeaderboard(lbID)); }
    Ptr<QV_LeaderboardConfig> GetLeaderboard(std::string_view lbID) const;  // null if there is none
    Ptr<QV_LeaderboardConfig> GetLeaderboardWith_lb_tag(std::string_view lb_tag) const;
    std::string GetSessionBased_lb_id() const;

    double Score() const;
    double ScoreAfter(double sent) const;  // the player's score after the service has added these points
    double ScoreMax() const;
    double MinScoreForLB() const { return bIsSelected ? minScoreForLB : GetConfigMinScoreLB(); }
    double GetConfigMinScoreLB() const;
    bool IsScoreLessMinScoreForLB(double value) const;
    void UpdateMinScoreLBFromMinScoreConfig(double value, bool save);
    void SetLocalScoreCompletedEvent(double value);
    void UpdateLocalAndMinScoreFromCacheData(double keptMinScore, double keptScore);
    double ValidateDeltaScore(double delta) const;
    Ptr<RwdData> CurrentProgressReward() const;  // the next milestone, or the last one if all are reached
    double CurrentProgressScoreMax() const;
    bool UpdateProgress(double you_rank, double you_score);
    // Gives each boost for an alliance's points an id that is the same on every device. So none is given twice.
    std::vector<RewardItem> WithOrigin(std::vector<RewardItem> items, int milestone = -1) const;
    void SetPreviousScore(double you_rank, double you_score, int index, double loc_score);
    // The reward for this place or score; null if there is none, or if it was given already.
    Ptr<RwdData> GetReward(EventBoard table, double score, double rank, std::int64_t totalEntries) const;
    // Some leaderboards give rewards only to players who stand well enough on another one.
    bool GivesRewardsOf(const std::string& lb_id) const;
    // Members who join later than this get no reward for the alliance's place in the event.
    std::int64_t LastArrival() const;
    bool AsksCommonOpponents() const;

    void CopyFrom(Ptr<QV_League> newer);  // reads the event's settings from the league; the player's progress stays
    bool UpdateScores(const QV_GameScores& board);  // returns whether the player's progress has changed

    std::string GetGroupForEvent() const;
    void SetGroup(const std::string& newGroup, bool save);
    void SplitRwdBasedOnGroup(const std::string& ownGroup);  // keeps only the rewards and the map of that group

    engine::Json GetSaveProgressData() const;
    // The event's record in the alliance's data, beginning with "AEV_". Empty for events without such a record.
    std::string ClanRecord() const;
    void LoadSaved(const engine::Json& saved);
    // Saves the player's progress in the event: at once with `bForceLocal`, otherwise with the next save.
    void SaveProgress(bool bForceLocal = false, const Callback<bool>& saved = {});
    // Notes that the player has got the reward of this leaderboard, or without `table` those of all leaderboards.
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
    int MilestoneAt(double atRank, double atScore) const;  // the last milestone that these values reach; -1: none
};
