#pragma once
#include <cstdint>

#include "online/service/QV_AsyncTopic.h"

class QV_GameScore;
class QV_League;
struct QV_LeaderboardConfig;
struct QV_LeagueRewardData;

// What the player has reached in leagues that are over, until the rewards for it are granted. The check asks for the
// player's places by the calls of other topics, which hand their answers over after everybody else has heard of them.
class QV_AsyncRewards : public QV_AsyncTopic {
public:
    static inline Ref<QV_AsyncRewards> Instance;

    void ScheduleCheckForLeagueRewards();
    void CheckForLeagueRewards();
    // Again and again until they are marked as rewarded.
    static inline Event<const List<QV_LeagueRewardData>&> OnCanProcessLeagueRewards;
    static inline SuccessEvent<Ptr<QV_League>> OnLeagueScoreUpdatedEvent;

    void AskForLeague(Text leagueId);
    void OnPlace(Ptr<QV_GameScore> row, Tag tag);  // no row when the player is not on the board
    void OnFailure(int code, Tag tag);
    void RemoveRewardedLeagues();
    void CheckUnknownPastLeagues();

    void Update() override;

private:
    void SignedOut() override;
    void BrokenOff(const OBException& error, const QV_Route& route) override;
    void CheckRewards(const List<QV_League>& leagues);
    void CheckUnknownLeagues();
    void OnLeague(Ptr<QV_League> league);
    void AskForPlace(const QV_League& league, const QV_LeaderboardConfig& board);
    void AddRewardedLeague(Ptr<QV_League> league, Ptr<QV_GameScore> row);
    void HandOverRewards();

    std::vector<std::string> unknownLeagues_;    // in the player's profile, but in no list: asked for one by one
    std::vector<std::string> checkingBoards_;    // the player's place on them is being asked for
    List<QV_LeagueRewardData> rewards_;          // found, and not yet marked as rewarded
    std::int64_t checkAt_ = 0, handOverAt_ = 0;  // server time; 0: nothing is due
};
