#include <cmath>
#include <map>
#include <set>

#include "Test.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/GameTypes.h"
#include "core/SynergyTypes.h"
#include "engine/base/Files.h"
#include "engine/base/Random.h"
#include "engine/resources/Resources.h"
#include "fight/audio/AudioGroup.h"
#include "player/SquadUpgrade.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharRankConfigCollection.h"
#include "robots/CharacterDataSummary.h"
#include "robots/Outfits.h"
#include "robots/SynergyCollection.h"

namespace {

CharMasterCollection& Catalogue() { return CharMasterCollection::Instance(); }
constexpr auto Placeholder = eCharacterNames::Platzhalter;

Ptr<CharacterDetails> New(eCharacterNames name, eRarity rarity) { return Catalogue().GetCharacter(name, rarity, true); }

}  // namespace

TEST(Robots, EveryRobotHasItsTextsPicturesAndSounds) {
    std::map<eCharacterColors, std::set<eCharacterNames>> byClass;
    std::set<std::string> looks, powers;
    for (const auto& robot : Catalogue().m_CharCollection) {
        SCOPED_TRACE(robot->GetCharacterKey());
        EXPECT_TRUE(Localization::Has(robot->m_name));
        EXPECT_FALSE(robot->m_characterRankList.empty());
        EXPECT_GT(robot->m_Health, 0);
        std::vector<std::string> pictures = {robot->GetCharacterTexture(), robot->m_logoName};
        for (eCharOutFitIDs outfit : Outfits::Of(robot->m_prefabName)) pictures.push_back(robot->PictureIn(outfit));
        for (const std::string& picture : pictures)
            EXPECT_TRUE(
                Files::Exists(Files::ContentFolder() + "/03_UI_Assets/TexturesUI/Characters/" + picture + ".png"))
                << picture << " is missing; build/make_portraits draws it";
        EXPECT_TRUE(Resources::Has<AudioManagerGroup>("14_AudioAssets/Characters/" + robot->m_soundAssetName))
            << robot->m_soundAssetName << " is missing; build/makesounds creates it";
        EXPECT_TRUE(Resources::Has<Resources::TextAsset>("robots/" + robot->m_prefabName));
        for (const SynergyConfig& synergy : robot->m_SynergyList) EXPECT_TRUE(synergy.m_SynergyData);
        if (robot->m_eNames != Placeholder) byClass[robot->m_characterColors].insert(robot->m_eNames);
    }
    EXPECT_EQ(byClass.size(), 6);
    for (const auto& [color, names] : byClass) EXPECT_GE(names.size(), 4) << NameOf(color);

    // The tutorial, the default rival and the surprise fight need these robots.
    EXPECT_TRUE(Catalogue().GetCharacterValid(eCharacterNames::UNIT_K7R, eRarity::STAR_1));
    EXPECT_TRUE(Catalogue().GetCharacterValid(eCharacterNames::Gourd_Helm, eRarity::STAR_1));
    EXPECT_TRUE(Catalogue().GetCharacterValid(eCharacterNames::Gravecaller, eRarity::STAR_4));
    for (const auto& robot : Catalogue().m_CharCollection)
        EXPECT_TRUE(Catalogue().GetCharacter(Placeholder, robot->m_characterRarity));
    for (bool male : {true, false}) EXPECT_EQ(Catalogue().GetMaxRarityForWhichCharEnabled(male), eRarity::STAR_5);
}

// The expected ratings are calculated by hand: the range of ratings for the robot's rarity, times the robot's own
// factor, at the point that its rank and level have reached.
TEST(Robots, RatingsGrowWithRankAndLevel) {
    struct Case {
        eCharacterNames name;
        eRarity rarity;
        int rank, level, overdrive;
        float multiplier, rating;
    };
    const Case cases[] = {
        {eCharacterNames::UNIT_K7R, eRarity::STAR_1, 0, 0, 0, 1, 50},
        {eCharacterNames::UNIT_K7R, eRarity::STAR_1, 1, 5, 0, 1, 250},
        {eCharacterNames::UNIT_K7R, eRarity::STAR_1, 0, 5, 0, 1, 150},      // halfway through the levels
        {eCharacterNames::UNIT_K7R, eRarity::STAR_1, 1, 5, 5, 2, 550},      // 250 x 2, and 10 % more for overdrive
        {eCharacterNames::Gravecaller, eRarity::STAR_4, 4, 9, 0, 1, 3180},  // 3000 x 1.06, the robot's own factor
        {eCharacterNames::Bulwark, eRarity::STAR_3, 1, 9, 0, 1, 850},       // halfway from 200 to 1500
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(CharacterKey(c.name, c.rarity));
        Ptr<CharacterDetails> robot = New(c.name, c.rarity);
        robot->InitCharacterDetailsForExactRankAndLevel(c.rank, c.level, c.multiplier, c.overdrive);
        EXPECT_NEAR(robot->m_CharRating, c.rating, 0.5f);
    }
}

TEST(Robots, AMultipliedStrengthIsShownAsRankAndLevel) {
    Ptr<CharacterDetails> robot = New(eCharacterNames::Tavro, eRarity::STAR_3);
    float least = robot->m_CharRating, leastHealth = robot->m_Health;
    robot->InitCharacterDetailsForRankAndLevel(0, 0, 3);
    EXPECT_GT(robot->m_currentRank, 0);
    EXPECT_NEAR(robot->m_CharRating, 3 * least, 1);
    EXPECT_GE(robot->m_statMultiplier, 1);
    EXPECT_GT(robot->m_Health, leastHealth);
    robot->InitCharacterDetailsForRankAndLevel(0, 0, 777, 0, eOpponentOverride::HEALTH, 1);
    EXPECT_EQ(robot->m_Health, 777);
}

TEST(Robots, EachClassBeatsTheNext) {
    using C = eCharacterColors;
    EXPECT_EQ(CharacterDetails::checkClassBonus(C::UNDERGROUND, C::ZADUZOD), 1);
    EXPECT_EQ(CharacterDetails::checkClassBonus(C::ZADUZOD, C::SCRAPYARD), 1);
    EXPECT_EQ(CharacterDetails::checkClassBonus(C::SCRAPYARD, C::ZADUZOD), -1);
    EXPECT_EQ(CharacterDetails::checkClassBonus(C::COMBAT, C::ZADUZOD), 0);
    EXPECT_EQ(CharacterDetails::checkClassBonus(C::TRANSPERENT, C::ZADUZOD), 0);
}

TEST(Robots, ATeamsRatingIsTheSumOfItsRoundedRatings) {
    auto a = New(eCharacterNames::Hopsy, eRarity::STAR_1), b = New(eCharacterNames::Krillo, eRarity::STAR_1);
    auto rating = [&] { return CharacterDetails::GetTeamRating({a, nullptr, b}, {}, eGameMode::STORY_MODE); };
    a->m_CharRating = 10.2f;
    b->m_CharRating = 20.1f;
    EXPECT_EQ(rating(), 32);
    b->m_CharRating = 1440.002f;  // 1440 with a rounding error, which must not add a point
    EXPECT_EQ(rating(), 11 + 1440);
}

TEST(Robots, SynergiesWithTeammatesRaiseARobotsHealth) {
    auto hopsy = New(eCharacterNames::Hopsy, eRarity::STAR_4), bulwark = New(eCharacterNames::Bulwark, eRarity::STAR_4);
    float health = hopsy->m_Health;
    auto healthIn = [&](const RobotTeam& team) { return StatsOf(*hopsy, team, eGameMode::STORY_MODE).health; };
    EXPECT_GT(healthIn({hopsy, bulwark}), health);
    EXPECT_EQ(healthIn({hopsy}), health);

    // All three robots have the synergy of their class, and each of them counts its two teammates.
    auto cudgel = New(eCharacterNames::Cudgel, eRarity::STAR_1), kolos = New(eCharacterNames::Kolos90, eRarity::STAR_2);
    Ptr<SynergyData> scrapyard = SynergyCollection::Instance().GetSynergy(eSynergyID::Scrapyard);
    float each = std::lerp(scrapyard->m_fStatBoost, scrapyard->m_fStatBoostMax, 0.7f);
    EXPECT_NEAR(healthIn({hopsy, cudgel, kolos}), health * (1 + 3 * 2 * each / 100), 0.01f * health);
}

TEST(Robots, CalculatingStatsDoesNotChangeRobots) {
    using enum eCharacterNames;
    RobotTeam all;
    for (auto name : {Hopsy, Bulwark, Cudgel, Zada}) all.push_back(New(name, eRarity::STAR_3));
    const std::vector<RobotTeam> teams = {{}, all, {all[0], nullptr, all[1]}, {all[3], all[2]}};
    std::vector<std::tuple<std::size_t, std::size_t, eGameMode, std::size_t>> questions;
    for (std::size_t robot = 0; robot < all.size(); ++robot)
        for (std::size_t team = 0; team < teams.size(); ++team)
            for (eGameMode mode : {eGameMode::STORY_MODE, eGameMode::PVP_EVENT, eGameMode::ALLIANCE_WAR})
                for (std::size_t other = 0; other < all.size(); ++other)
                    questions.emplace_back(robot, team, mode, other);
    auto answer = [&](auto& question) {
        auto [robot, team, mode, other] = question;
        return StatsOf(*all[robot], teams[team], mode, all[other].Get());
    };
    std::vector<RobotStats> answers;
    for (auto& question : questions) answers.push_back(answer(question));
    engine::Random draw(5);
    for (int i = 0; i < 1000; ++i) {
        const auto which = std::size_t(draw.Range(0, int(questions.size())));
        ASSERT_EQ(answer(questions[which]), answers[which]) << "question " << which;
    }
    EXPECT_NE(answers.front(), answers.back());
}

TEST(Robots, AnUnknownRobotIsReplacedByThePlaceholder) {
    auto unknown = eCharacterNames(60);
    EXPECT_FALSE(Catalogue().GetCharacter(unknown, eRarity::STAR_2));
    Ptr<CharacterDetails> standIn = New(unknown, eRarity::STAR_2);
    EXPECT_EQ(standIn->Info(), SquadInfo(Placeholder, eRarity::STAR_2));
}

TEST(Robots, ChangingACopyDoesNotChangeTheCatalogue) {
    Ptr<CharacterDetails> own = Catalogue().GetCharacter(eCharacterNames::Zada, eRarity::STAR_2);
    float rating = own->m_CharRating;
    Ptr<CharacterDetails> copy = New(eCharacterNames::Zada, eRarity::STAR_2);
    copy->InitCharacterDetailsForMaxRankAndLevel();
    EXPECT_GT(copy->m_CharRating, rating);
    EXPECT_EQ(own->m_CharRating, rating);
}

TEST(Robots, XpRaisesLevelsUpToTheLastOneOfTheRank) {
    Ptr<CharacterDetails> robot = New(eCharacterNames::Ace55, eRarity::STAR_1);
    int toSecond = robot->GetRequiredXPToLevelFromCurrent(2);
    SquadUpgrade::NextLevels(*robot, toSecond - 1);
    EXPECT_EQ(robot->m_currentLevel, 1);
    const CharacterDetails::Projected next = robot->ProjectedUpgradeLevel(1);
    EXPECT_EQ(next.level, 2);
    EXPECT_GT(next.rating, robot->m_CharRating);
    SquadUpgrade::NextLevels(*robot, 1000000);
    EXPECT_EQ(robot->m_currentLevel, robot->CurrentRank()->MaxLevel());
    EXPECT_EQ(robot->m_currentXp, 0);
    EXPECT_TRUE(robot->IsRankUpAvailable());
    EXPECT_FALSE(robot->IsMaxedOut());
}

TEST(Robots, RemainingHealthIsNotChangedByRounding) {
    CharacterDetails robot;
    for (float full : {526.0f, 5600.0f, 14100.0f, 250000.0f})
        for (int left = 0; left <= int(full); left += 1 + int(full) / 5000) {
            robot.m_Health = full;
            robot.SetCurrentHealth(float(left));
            ASSERT_EQ(robot.HealthLeft(full), left) << "of " << full;
        }
}

TEST(Robots, LevelsAreGeneratedInEqualSteps) {
    LevelUpConfig config{.m_levelCount = 3,
                         .m_upgradeXpStart = 10,
                         .m_upgradeXpIncrement = 5,
                         .m_upgradeRatingInterpMin = 0.2f,
                         .m_upgradeRatingInterpMax = 0.4f};
    config.AutoPopulateLevelsBasedOnMinMax();
    ASSERT_EQ(config.m_levelList.size(), 3);
    EXPECT_EQ(config.m_levelList[1].m_id, 2);
    EXPECT_EQ(config.m_levelList[1].m_upgradeXp, 15);
    EXPECT_EQ(config.m_levelList[2].m_upgradeXp, 0);
    EXPECT_NEAR(config.m_levelList[1].m_InterpMultiplier, 0.3f, 1e-6f);
}
