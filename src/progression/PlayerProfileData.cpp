#include "progression/PlayerProfileData.h"

#include <algorithm>
#include <cmath>
#include <ranges>

#include "config/GameSwitches.h"
#include "config/GameVariables.h"
#include "core/CharacterTypes.h"
#include "core/GameClock.h"
#include "core/SaveChanges.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/AsyncAlliance.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanProfileScores.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/QV_User.h"
#include "player/AccountLevel.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/PlayerTeamSystem.h"
#include "player/ProfileSelectData.h"
#include "player/items/ItemInventory.h"
#include "player/items/PlayerWallet.h"
#include "player/items/TimedItems.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/quests/AchivementBase.h"
#include "progression/quests/AchivementManager.h"
#include "progression/versus/PvPProgressionData.h"
#include "progression/versus/PvPRecords.h"
#include "robots/CharMasterCollection.h"
#include "robots/OutfitIds.h"
#include "robots/WholeRating.h"
#include "ui/events/PanelMenuPlayerEvents.h"

namespace {

constexpr int FormatVersion = 1;
// The profile has the six best robots and the favourite. The prestige is the average rating of the best five.
constexpr int ShownRobots = 6, RatedRobots = 5;

std::string Clean(const std::string& name) { return engine::Replace(name, "`", ""); }

std::string PackBadges(const std::vector<eBadgeType>& badges) {
    std::vector<std::string> numbers;
    for (eBadgeType badge : badges) numbers.push_back(std::to_string(Number(badge)));
    return engine::Join(numbers, ",");
}
std::vector<eBadgeType> ReadBadges(const std::string& text) {
    std::vector<eBadgeType> badges;
    for (const std::string& number : Split(text, ','))
        if (int type = ParseInt(number, 0);
            type > 0 && type < Number(eBadgeType::Max) && badges.size() < PlayerProfileData::MostBadges)
            badges.push_back(eBadgeType(type));
    return badges;
}

std::vector<Ptr<COwnedCharacter>> ReadRobots(std::string_view text) {
    std::vector<Ptr<COwnedCharacter>> robots;
    for (const std::string& entry : Split(text, ';')) {
        std::vector<std::string> fields = Split(entry, '|');
        if (fields.size() < 5 || robots.size() == 100) continue;
        auto name = ParseEnum(fields[0], eCharacterNames::Platzhalter);
        auto rarity = ParseEnum(fields[1], eRarity::STAR_1);
        const CharMasterCollection& all = CharMasterCollection::Instance();
        // A robot that doesn't exist in this rarity gets the lowest rarity that it has.
        if (auto known = all.GetCharacterByCharacterName(name); known && !all.GetCharacter(name, rarity))
            rarity = all.GetCharacterOfLowestRarity(name, false, false)->m_characterRarity;
        Ptr<CharacterDetails> robot = all.GetCharacter(name, rarity, true);
        if (!robot) continue;
        int rank = ParseInt(fields[3]), level = ParseInt(fields[4]);
        int overdrive = fields.size() > 6 ? ParseInt(fields[6]) : 0;
        overdrive = std::clamp(overdrive, 0, GameVariables::Instance().CharData.MAX_OVERDRIVE_COUNT);
        robot->InitCharacterDetailsForExactRankAndLevel(rank, level, 1, overdrive);
        // Scales the robot to the rating that its owner's profile tells.
        if (float more = ParseFloat(fields[2]) / robot->m_CharRating; more > 0 && std::isfinite(more))
            robot->InitCharacterDetailsForExactRankAndLevel(rank, level, more, overdrive);
        if (fields.size() > 5) robot->m_eAppliedOutFit = ParseEnum(fields[5], eCharOutFitIDs::None);
        robots.push_back(Make<COwnedCharacter>(robot));
    }
    StableSort(robots, std::greater(), &COwnedCharacter::CharacterRating);
    return robots;
}

std::int64_t SumOf(const std::vector<Ptr<COwnedCharacter>>& robots) {
    std::int64_t sum = 0;
    for (const auto& robot : robots) sum += WholeRating(robot->m_character->m_CharRating);
    return sum;
}

// Generated seasons that are over don't keep their episodes, but the achievements have counted them.
int FinishedEpisodes() {
    int finished = 0;
    const StoryModeProgressionData* story = StoryModeProgressionData::Of(-1);
    for (int season = 0; story && season < int(story->m_seasonProgressionData.size()); ++season)
        for (int i = 0; i < int(story->m_seasonProgressionData[std::size_t(season)].m_episodes.size()); ++i)
            finished += story->GetEpisodeStatus(season, i) == eStatus::COMPLETED;
    if (story) finished = std::max(finished, story->m_totalEpisodesPlayed);
    if (AchivementManager::Instance)
        for (const AchivementBase& goal : AchivementManager::Instance->m_achListWithProgress)
            if (goal.Kind() && goal.Kind()->counts == eAchievementCounts::EPISODES)
                finished = std::max(finished, goal.Count);
    return finished;
}

}  // namespace

PlayerProfileData::PlayerProfileData() = default;

std::string PlayerProfileData::Pack(const std::vector<Ptr<CharacterDetails>>& robots) {
    std::vector<std::string> texts;
    for (const auto& robot : robots)
        texts.push_back(fmt::format("{}|{}|{}|{}|{}|{}|{}", NameOf(robot->m_eNames), NameOf(robot->m_characterRarity),
                                    NumberText(robot->m_CharRating), robot->m_currentRank, robot->m_currentLevel,
                                    Number(robot->m_eAppliedOutFit), robot->m_OverDriveLevel));
    return engine::Join(texts, ";");
}

std::string PlayerProfileData::Pack() const {
    std::string text;
    std::vector<Ptr<CharacterDetails>> robots;
    for (const auto& robot : topCharacters_) robots.push_back(robot->m_character);
    auto add = [&](const auto& field) { text += fmt::format("{}`", field); };
    add(FormatVersion), add(playerLevel), add(totalNumberOfHeroes), add(totalBaseHeroRating);
    add(totalVersusFightsWon), add(totalVersus1V1FightsWon), add(highestVersusWinStreak);
    add(totalExtendedStoryFightsCompleted), add(Pack(robots));
    add(Clean(allianceName)), add(Clean(allianceTag)), add(Clean(allianceIcon)), add(allianceRating);
    add(Clean(playerRoleInAlliance)), add(allianceGiftsGiven), add(allianceNormalEventsComplete);
    add(allianceLoyaltyEarned), add(allianceLoyaltyEarnedForAlliance), add(seasonPassEndTime);
    add(achievementsDone), add(achievements), add(Clean(bestAchievement));
    add(NameOf(favourite.ID)), add(NameOf(favourite.Rarity)), add(PackBadges(badges));
    add(fmt::format("{}", fmt::join(robotsOfRarity, ","))), add(storyEpisodes);
    return text;
}

bool PlayerProfileData::HasSeasonPass(std::string_view text) {
    PlayerProfileData profile;
    profile.Load(text);
    return GameClock::Seconds() < profile.seasonPassEndTime;
}

void PlayerProfileData::Load(std::string_view text) {
    if (text.empty()) return;
    std::vector<std::string> fields = Split(text, '`');
    std::size_t next = 1;  // field 0 is the version
    auto read = [&]<class T>(T& value) {
        if (next >= fields.size()) return;
        const std::string& field = fields[next++];
        if constexpr (std::is_same_v<T, std::string>) value = field;
        else value = T(ParseLong(field, value));
    };
    read(playerLevel), read(totalNumberOfHeroes), read(totalBaseHeroRating);
    read(totalVersusFightsWon), read(totalVersus1V1FightsWon), read(highestVersusWinStreak);
    read(totalExtendedStoryFightsCompleted);
    std::string robots;
    read(robots);
    topCharacters_ = ReadRobots(robots);
    if (totalBaseHeroRating == 0) totalBaseHeroRating = SumOf(topCharacters_);
    read(allianceName), read(allianceTag), read(allianceIcon), read(allianceRating);
    read(playerRoleInAlliance), read(allianceGiftsGiven), read(allianceNormalEventsComplete);
    read(allianceLoyaltyEarned), read(allianceLoyaltyEarnedForAlliance), read(seasonPassEndTime);
    std::string robot, rarity, worn, counts;
    read(achievementsDone), read(achievements), read(bestAchievement), read(robot), read(rarity), read(worn),
        read(counts), read(storyEpisodes);
    favourite = {ParseEnum(robot, eCharacterNames::None), ParseEnum(rarity, eRarity::NONE)};
    badges = ReadBadges(worn);
    robotsOfRarity.clear();
    for (const std::string& count : Split(counts, ',')) robotsOfRarity.push_back(ParseInt(count));
    if (!counts.empty()) return;
    robotsOfRarity.assign(std::size_t(Number(eRarity::MAX)), 0);
    for (const auto& one : topCharacters_) ++robotsOfRarity[std::size_t(one->m_character->m_characterRarity)];
}

// The player's scores on the service may have a newer level than the profile.
PlayerProfileData PlayerProfileData::Of(const QV_User& user) {
    PlayerProfileData page;
    page.Load(user.extras);
    if (user.profileScores) page.playerLevel = std::max(page.playerLevel, int(user.profileScores->level));
    return page;
}

Ptr<COwnedCharacter> PlayerProfileData::FirstRobot() const {
    for (const auto& robot : topCharacters_)
        if (robot->m_character->Info() == favourite) return robot;
    return GetTopCharacters(1)[0];
}

void PlayerProfileData::SetFavourite(const SquadInfo& robot) {
    favourite = robot, Save();
    PanelMenuPlayerEvents::OnFaceChangedEvent();
}

SquadInfo PlayerProfileData::Face() {
    const PlayerData& player = *PlayerData::Instance;
    auto chosen = Mine ? player.GetOwnedCharacterDetails(Mine->favourite.ID, Mine->favourite.Rarity) : nullptr;
    return chosen ? chosen->Info() : player.m_bestCharacter;
}

void PlayerProfileData::Wear(eBadgeType badge, bool isWorn) {
    std::erase(badges, badge);
    if (isWorn) badges.push_back(badge);
    if (badges.size() > MostBadges) badges.erase(badges.begin());
    Save();
}

void PlayerProfileData::UpdateMyProfileData() {
    const PlayerData* player = PlayerData::Instance;
    if (!player) return;
    playerLevel = AccountLevel::OfPlayer();
    totalNumberOfHeroes = int(player->m_ownedCharacters.size());
    totalBaseHeroRating = std::int64_t(player->GetTotalRating());
    robotsOfRarity.clear();
    for (int rarity = 0; rarity < Number(eRarity::MAX); ++rarity)
        robotsOfRarity.push_back(player->GetCharCount(eRarity(rarity)));
    topCharacters_.clear();
    for (const auto& robot : player->GetTopCharacters(ShownRobots))
        topCharacters_.push_back(player->GetOwnedCharacter(robot->m_eNames, robot->m_characterRarity));
    if (auto chosen = player->GetOwnedCharacter(favourite.ID, favourite.Rarity);
        chosen && !std::ranges::count(topCharacters_, chosen))
        topCharacters_.push_back(chosen);
    std::erase(topCharacters_, nullptr);
    UpdateAlliance();
    UpdateAchievements();
    std::erase_if(badges, [&](eBadgeType type) {
        auto badge = player->m_PlayerInventory->m_ItemsInventory->GetBadge(type);
        return !badge || !badge->IsValid();
    });
    ProfileSelectData& glance = *player->m_profileSelectData;
    glance.m_numCharactersUsedForPrestige = std::min(int(topCharacters_.size()), RatedRobots);
    glance.m_sumCharacterRatingForPrestige = 0;
    for (const auto& robot : topCharacters_ | std::views::take(RatedRobots))
        glance.m_sumCharacterRatingForPrestige += WholeRating(robot->CharacterRating());
    if (!topCharacters_.empty())
        glance.m_prestige = int(glance.m_sumCharacterRatingForPrestige) / glance.m_numCharactersUsedForPrestige;
    glance.m_playerLevel = playerLevel;
    glance.m_goldCurrency = player->m_wallet->Gold();
    glance.m_characterCount = totalNumberOfHeroes;
    const auto first = FirstRobot();
    glance.m_bestCharacter = first ? first->m_character->Info() : player->m_bestCharacter;
    glance.m_TeamSelectShowType = player->m_PlayerTeamSystem->GetMySelectedShowType();
    if (PvPRecords::Instance) {
        totalExtendedStoryFightsCompleted = StoryModeManager::Instance().GetExtendedStoryFightsWon();
        storyEpisodes = FinishedEpisodes();
        const PvPStatsData& versus = PvPProgressionData::Own().m_PvPStatsData;
        totalVersus1V1FightsWon = versus.WinCount_1v1;
        totalVersusFightsWon = versus.AllWins();
        highestVersusWinStreak = std::max<std::int64_t>({highestVersusWinStreak, versus.HighestWinstreak_1v1,
                                                         versus.HighestWinsteak_Tag, versus.HighestWinsteak_Rivals});
    }
}

void PlayerProfileData::UpdateAchievements() {
    if (!AchivementManager::Instance) return;
    const GameSwitches& switches = GameSwitches::Now();
    auto all =
        AchivementManager::Instance->GetAchievements(switches.m_EnableFiveStarRating, switches.m_EnableSixStarRating);
    achievements = int(all.size());
    achievementsDone = int(std::ranges::count_if(all, &AchivementBase::IsComplete));
    auto best = std::ranges::max_element(all, {}, [](auto* goal) { return goal->IsComplete ? goal->goldRwd : -1; });
    bestAchievement = achievementsDone ? (*best)->GetAchHeadingText() : "";
}

void PlayerProfileData::UpdateAlliance() {
    Ptr<QV_Player> player = QV_SignedIn::Player();
    bool isMember = player && player->HasJoinedClan();
    Ptr<QV_Clan> clan = isMember ? player->clan : Make<QV_Clan>();
    allianceName = clan->name, allianceTag = clan->tag;
    allianceIcon = isMember ? AsyncAlliance::ClanIcon(clan->customData) : "";
    allianceRating = std::int64_t(clan->profileScores->hp);
    playerRoleInAlliance = isMember ? std::string(engine::NameOf(player->clanRole)) : "";
}

std::vector<Ptr<COwnedCharacter>> PlayerProfileData::GetTopCharacters(int count) const {
    std::vector<Ptr<COwnedCharacter>> robots = topCharacters_;
    robots.resize(std::size_t(std::max(count, 0)));
    return robots;
}

void PlayerProfileData::SetSeasonPassEndTime(std::int64_t time) { seasonPassEndTime = time, Save(); }
void PlayerProfileData::SetAllianceNormalEventsComplete(std::int64_t count) {
    allianceNormalEventsComplete = count, Save();
}
void PlayerProfileData::EarnAllianceLoyalty(std::int64_t points) {
    allianceLoyaltyEarned += points;
    SetAllianceLoyaltyEarnedForAlliance(allianceLoyaltyEarnedForAlliance + points);
}
void PlayerProfileData::SetAllianceLoyaltyEarnedForAlliance(std::int64_t points) {
    allianceLoyaltyEarnedForAlliance = points, Save();
}
void PlayerProfileData::SetAllianceGiftsGiven(std::int64_t count) { allianceGiftsGiven = count, Save(); }
