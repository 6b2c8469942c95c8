#pragma once
#include <cstdint>
#include <memory>
#include <string>

#include "engine/base/JsonForward.h"
#include "online/records/QV_Types.h"

class QV_GameScore;
class QV_GameScores;

// Blocks of a league's configuration, as the service sent them, with trimmed keys.
struct QV_ConfigBlock {
    std::shared_ptr<const engine::Json> data;  // never null

    explicit QV_ConfigBlock(const engine::Json& block);
    const engine::Json& operator[](const char* key) const;
};
struct QV_EligiblityConfig : QV_ConfigBlock {
    using QV_ConfigBlock::QV_ConfigBlock;
};
struct QV_CustomConfig : QV_ConfigBlock {
    using QV_ConfigBlock::QV_ConfigBlock;
};
struct QV_RewardConfig : QV_ConfigBlock {
    using QV_ConfigBlock::QV_ConfigBlock;
};
struct QV_ExtrasConfig : QV_ConfigBlock {
    using QV_ConfigBlock::QV_ConfigBlock;
};
struct QV_SkipProcessingConfig : QV_ConfigBlock {
    using QV_ConfigBlock::QV_ConfigBlock;
    MEMBER_ENUM(eProcessing, none, upcoming, started, ending, completed, max)
};

struct QV_PlatformConfig : QV_ConfigBlock {
    explicit QV_PlatformConfig(const engine::Json& block);
    std::string game_id, device;
    bool IsCrossPlatform() const;
};

struct QV_GroupConfig : QV_ConfigBlock {
    explicit QV_GroupConfig(const engine::Json& block);
    int groupSize = -1;
    bool IsUserBased = false, IsClanBased = false;
};

// One leaderboard of a league: what it ranks, how, and for whom.
struct QV_LeaderboardConfig {
    explicit QV_LeaderboardConfig(const engine::Json& block);
    std::string league_id, id, name, description;
    std::string field;        // "scores['x5']", "league_scores['pts']", "session.data['a']"
    std::string extra_param;  // the attribute that divides the leaderboard
    Ptr<QV_GameScores> gameScores;
    Ptr<QV_GameScore> you;
    std::int64_t totalEntries = -1;
    double totalScore = -1;
    bool isDenied = false;  // the leaderboard is for alliances, and the service says that the player is in none
    bool bIsClanBased = false, bIsSessionBased = false, bIsProfileScoreBased = false, bIsLeagueBased = false;
    QV_Score_Save_Type scoreSaveType = QV_Score_Save_Type::None;

    bool IsUserAttribBased() const { return extra_param.find("user.attrib.") != std::string::npos; }
    bool IsBasedOn_event_group_id() const { return extra_param == "user.attrib.event_group_id"; }
    bool IsUserGroupBased() const { return extra_param == "user.segment.segment_id"; }
    bool IsClanGroupBased() const { return extra_param == "user.groups.clan.segment.segment_id"; }
    bool IsClanUserBased() const { return extra_param == "user.groups.clan.id" || IsClanGroupBased(); }
    bool IsClanBased() const { return bIsClanBased || IsClanUserBased(); }
    std::string scoreParam() const;  // "scores['x5']" -> "x5"
    void Follow(Ptr<QV_GameScores> told);
    void KeepFrom(const QV_LeaderboardConfig& before);

private:
    void ReadYou(const engine::Json& row);
};
