#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/JsonForward.h"
#include "online/records/QV_LeagueConfigs.h"

class QV_Clan;
class QV_User;

// The players or alliances that compete with the player, in a league that is divided into groups.
struct QV_LeagueGroup {
    std::string id, leagueId;
    bool bIsUserBased = false, bIsClanBased = false;
    List<QV_Clan> clanList;
    List<QV_User> userList;

    int Count() const { return int(bIsUserBased ? userList.size() : clanList.size()); }
    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);
};

struct LeagueDetails {
    std::string id, type_id, name, description, LeagueHashCode;
    bool bIsSessionBased = false, bIsLeagueBased = false, bIsProfileScoreBased = false;
    bool bIsGroupingBased = false, bIsUserGroupingBased = false, bIsClanGroupingBased = false, bIsClanBased = false;
    QV_LeagueCategory Category = QV_LeagueCategory::ob;
    std::int64_t startTimeStamp = -1, endTimeStamp = -1;  // seconds since 1970; an end of 0: never
    // Seconds until the next change of status; from the service also -1: over, -2: not begun.
    double timeRemaining = -1;
    std::vector<QV_EligiblityConfig> eligiblityConfigs;
    std::vector<QV_SkipProcessingConfig> skipProcessingConfig;
    std::vector<QV_RewardConfig> rewardConfigs;
    std::vector<QV_CustomConfig> customConfigs;
    std::vector<QV_ExtrasConfig> extrasConfigs;
    std::vector<Ptr<QV_LeaderboardConfig>> leaderboardConfigs;
    std::vector<QV_PlatformConfig> platformConfigs;
    std::vector<QV_GroupConfig> groupConfigs;
};

// A league: the service's side of a live event.
class QV_League : public LeagueDetails, public std::enable_shared_from_this<QV_League> {
public:
    static constexpr std::int64_t timeOffsetSec = 30;

    bool bIsEligible = false;
    Ptr<QV_LeagueGroup> groupInfo;

    bool IsEligible() const { return bIsEligible; }
    bool IsInHouse() const { return Category == QV_LeagueCategory::inhouse || id.starts_with("QV"); }
    bool IsGroupInfoAvailable() const { return bIsGroupingBased && groupInfo && !groupInfo->id.empty(); }
    bool IsEndless() const { return endTimeStamp == 0; }
    bool IsValidLeague() const;

    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);
    void CopyFrom(const QV_League& told);  // keeps the scores that were fetched
    QV_LeagueStatus GetStatus() const;     // according to the last answer and the clock
    void EmptyGameScores();  // forgets the leaderboards of alliances, for example after the player has left an alliance
    void UpdateStatus();
    bool IsProcessSkipped(QV_SkipProcessingConfig::eProcessing process) const;

    QV_LeagueStatus Status() const { return status_; }
    void SetStatus(QV_LeagueStatus status);  // announces every change except the first
    void RefreshTimeRemaining();             // call it after the clock was set
    void Update(double seconds);

private:
    void ReadConfig(const std::string& type, const engine::Json& blocks);
    void ReadBoards(const engine::Json& blocks);
    void ReadNames(const engine::Json& blocks);
    void JoinExisting();
    double Until(std::int64_t moment) const;

    QV_LeagueStatus status_ = QV_LeagueStatus::None;
};

// The player's rank on one leaderboard of a finished league.
struct QV_LeagueRewardData {
    QV_LeagueRewardData(Ptr<QV_League> league, Ptr<QV_LeaderboardConfig> board)
        : league(league), lbConfig(board), you(board->you), ID(league->id + "_" + board->id) {}
    Ptr<QV_League> league;
    Ptr<QV_LeaderboardConfig> lbConfig;
    Ptr<QV_GameScore> you;
    std::string ID;
    bool bIsRewarded = false;
};
