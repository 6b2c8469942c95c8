#pragma once
#include <string>
#include <vector>

#include "engine/base/Text.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_GameScores.h"
#include "online/records/QV_League.h"
#include "online/service/QV_AsyncMultiplayer.h"

// For the service's own sources.
struct QV_AsyncMultiplayer::Competition {
    List<QV_League> leaguesInfo;               // from answers about single leagues; the player's record may lack them
    std::vector<std::string> unknownLeagues;   // in the player's profile, but in no list: asked for one by one
    std::vector<std::string> checkingBoards;   // the player's place on them is being asked for
    List<QV_LeagueRewardData> rewards;         // found, and not yet marked as rewarded
    std::int64_t checkAt = 0, handOverAt = 0;  // server time; 0: nothing is due
    Ptr<QV_League> currentLeague;
    Ptr<QV_GameScores> gameScores;  // the last answers
    Ptr<QV_GameScore> gameScore;
};

// Requests of the reward check name what they are about, so that their answers need no caller.
struct QV_AsyncMultiplayer::RewardTag {
    static constexpr const char* Mark = "processRewards";
    std::string league, board;

    std::string Text() const { return std::string(Mark) + ";" + league + ";" + board; }
    static bool Is(const std::string& tag) { return tag.find(Mark) != tag.npos; }
    static RewardTag Read(const std::string& tag) {
        std::vector<std::string> parts = Split(tag, ';');
        parts.resize(3);
        return {parts[1], parts[2]};
    }
};
