#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "core/OneARun.h"
#include "player/COwnedCharacter.h"
#include "robots/SquadInfo.h"

enum class eBadgeType : int;
class QV_User;

// The public profile of a player, one's own or another's.
class PlayerProfileData {
public:
    PlayerProfileData();
    static inline TheOne<PlayerProfileData> Mine;
    static PlayerProfileData Of(const QV_User& user);

    int playerLevel = 0, totalNumberOfHeroes = 0;
    std::int64_t totalBaseHeroRating = 0;
    std::int64_t totalVersusFightsWon = 0, totalVersus1V1FightsWon = 0, highestVersusWinStreak = 0;
    std::int64_t totalExtendedStoryFightsCompleted = 0;
    std::string allianceName, allianceTag, allianceIcon, playerRoleInAlliance;
    std::int64_t allianceRating = 0, allianceGiftsGiven = 0, allianceNormalEventsComplete = 0;
    std::int64_t allianceLoyaltyEarned = 0, allianceLoyaltyEarnedForAlliance = 0;
    std::int64_t seasonPassEndTime = 0;
    int achievementsDone = 0, achievements = 0;
    std::string bestAchievement;      // name of the completed achievement with the highest gold reward
    std::vector<int> robotsOfRarity;  // number of the player's robots, by eRarity
    int storyEpisodes = 0;

    static constexpr std::size_t MostBadges = 3;
    SquadInfo favourite;  // robot that represents the player; none: the best one
    std::vector<eBadgeType> badges;
    Ptr<COwnedCharacter> FirstRobot() const;
    void SetFavourite(const SquadInfo& robot);
    static SquadInfo Face();                   // the player's favourite robot, or else the best one
    void Wear(eBadgeType badge, bool isWorn);  // beyond MostBadges, the new badge replaces the oldest

    void SetSeasonPassEndTime(std::int64_t time);
    void SetAllianceNormalEventsComplete(std::int64_t count);
    void EarnAllianceLoyalty(std::int64_t points);
    void SetAllianceLoyaltyEarnedForAlliance(std::int64_t points);
    void SetAllianceGiftsGiven(std::int64_t count);

    std::string Pack() const;
    static std::string Pack(const std::vector<Ptr<CharacterDetails>>& robots);
    void Load(std::string_view text);
    static bool HasSeasonPass(std::string_view text);  // the owner of this packed profile has a season pass now
    void UpdateMyProfileData();
    // Exactly `count` entries, the best robots first, then empty ones.
    std::vector<Ptr<COwnedCharacter>> GetTopCharacters(int count) const;
    void Save(bool bForced = false);
    static void SendSoon();
    void Update();  // sends changes, but not too often

private:
    void UpdateAlliance();
    void UpdateAchievements();
    std::vector<Ptr<COwnedCharacter>> topCharacters_;
    std::string sentProfile_, sentSelectData_;
    std::int64_t saveTime_ = 0;
};
