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
    static inline TheOne<PlayerProfileData> Mine;  // this player's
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
    std::string bestAchievement;      // what the one is called that brought most gold
    std::vector<int> robotsOfRarity;  // how many, in the order of eRarity
    int storyEpisodes = 0;            // that he has finished

    // --- what the player has chosen for others to see
    static constexpr std::size_t MostBadges = 3;
    SquadInfo favourite;                      // a robot of his; none: the best
    std::vector<eBadgeType> badges;           // that he wears
    Ptr<COwnedCharacter> FirstRobot() const;  // the favourite
    void SetFavourite(const SquadInfo& robot);
    static SquadInfo Face();                   // the player's own, as others see him in lists
    void Wear(eBadgeType badge, bool isWorn);  // one too many takes the place of the first

    void SetSeasonPassEndTime(std::int64_t time);
    void SetAllianceNormalEventsComplete(std::int64_t count);
    void EarnAllianceLoyalty(std::int64_t points);
    void SetAllianceLoyaltyEarnedForAlliance(std::int64_t points);
    void SetAllianceGiftsGiven(std::int64_t count);

    std::string Pack() const;                                                   // each field followed by a grave accent
    static std::string Pack(const std::vector<Ptr<CharacterDetails>>& robots);  // as they stand there
    void Load(std::string_view text);
    static bool HasSeasonPass(std::string_view text);  // whose profile it is, at this moment
    void Clear();
    void UpdateMyProfileData();
    // Exactly `count` entries, the best robots first, then empty ones.
    std::vector<Ptr<COwnedCharacter>> GetTopCharacters(int count) const;
    void Save(bool bForced = false);
    static void SendSoon();  // in the next second
    void Update();           // each frame: sends what has changed, not too often

private:
    void UpdateAlliance();
    void UpdateAchievements();
    std::vector<Ptr<COwnedCharacter>> topCharacters_;
    std::string sentProfile_, sentSelectData_;
    std::int64_t saveTime_ = 0;
};
