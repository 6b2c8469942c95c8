#include <algorithm>
#include <set>

#include "Test.h"
#include "core/AbilityTypes.h"
#include "core/CharacterTypes.h"
#include "engine/base/Random.h"
#include "fight/events/PanelGamePlayerEvents.h"
#include "fight/fighter/AbilityBase.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/Contender.h"
#include "fight/match/Fight.h"
#include "fight/match/FightHands.h"
#include "fight/match/HeadlessFight.h"
#include "fight/tag/ZELTTagManager.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"

namespace {

Ptr<CharacterDetails> Ready(const Ptr<CharacterDetails>& robot, int rank) {
    auto copy = robot->Copy();
    copy->m_OverDriveLevel = 1;  // so that its passive ability counts
    copy->InitCharacterDetailsForRankAndLevel(rank, 5, 1);
    return copy;
}

}  // namespace

// Each three-star robot of the catalogue fights the next one, with its own moves and abilities.
TEST(Roster, EveryRobotFightsWithItsAbilities) {
    struct : engine::Tracked {
    } listener;
    std::set<eAbilityCategoryType> seen;
    PanelGamePlayerEvents::OnAbilityInitEvent.Add(
        &listener, [&](int, AbilityBase* ability) { seen.insert(ability->m_eAbilityType); });
    std::vector<Ptr<CharacterDetails>> robots;
    for (auto& robot : CharMasterCollection::Instance().m_CharCollection)
        if (robot->m_characterRarity == eRarity::STAR_3) robots.push_back(robot);
    ASSERT_GE(robots.size(), 25u);

    std::vector<float> lengths;
    for (std::size_t i = 0; i < robots.size(); ++i) {
        auto &one = robots[i], &two = robots[(i + 1) % robots.size()];
        Random::Game.Seed(unsigned(i + 1));
        HeadlessFight fight({Ready(one, 2)}, {Ready(two, 2)}, {}, {});
        ASSERT_TRUE(fight.Run(400)) << one->GetCharacterKey() << " against " << two->GetCharacterKey();
        lengths.push_back(fight.Seconds());
    }
    EXPECT_GT(seen.size(), 12u);
    std::ranges::sort(lengths);
    float median = lengths[lengths.size() / 2];
    EXPECT_TRUE(median > 40 && median < 90) << median;
}

// What a robot's page promises must also happen to a player, who can't do everything that the AI does.
TEST(Roster, EveryTriggerOfAnAbilityHappensToThePlayer) {
    struct : engine::Tracked {
    } listener;
    std::set<eAbilityTriggerType> promised, seen;
    PanelGamePlayerEvents::OnAbilityInitEvent.Add(&listener, [&](int side, AbilityBase* ability) {
        if (side == 1) seen.insert(ability->m_eTriggerType);
    });
    std::vector<Ptr<CharacterDetails>> robots;
    for (auto& robot : CharMasterCollection::Instance().m_CharCollection)
        if (robot->m_characterRarity == eRarity::STAR_3) robots.push_back(robot);
    for (std::size_t i = 0; i < 16 * robots.size(); ++i) {
        auto mine = Ready(robots[i % robots.size()], 3), other = Ready(robots[(i * 7 + 3) % robots.size()], 3);
        for (auto& [id, ability] : Contender(mine).m_MyAbilities) promised.insert(ability->m_eTriggerType);
        Random::Game.Seed(unsigned(i));
        HeadlessFight({mine}, {other}, {}, FightHands::Human(unsigned(i), 0.6f)).Run(400);
    }
    // This trigger would need a player who saves energy up instead of using special moves.
    promised.erase(eAbilityTriggerType::FULL_ENERGY);
    for (auto trigger : promised) EXPECT_TRUE(seen.contains(trigger)) << NameOf(trigger);
}

// One robot of the player's team protects the whole team from losing energy. The opponent's ability prevents most
// abilities that would strengthen the player's robots.
TEST(Roster, LastingAbilitiesOfBothTeamsAffectATeamMateWhoComesIn) {
    auto robot = [](std::string_view name) {
        auto& known = CharMasterCollection::Instance().m_CharCollection;
        auto one = (*std::ranges::find(known, name, &CharacterDetails::m_prefabName))->Copy();
        one->InitCharacterDetailsForRankAndLevel(3, 5, 1, 1);  // overdriven, so that its passive ability counts
        return one;
    };
    HeadlessFight fight({robot("krillo"), robot("convulsor")}, {robot("dazuvaz")}, {}, FightHands::Nothing());
    ZELTTagManager& teams = Fight::Current().teams;
    ASSERT_TRUE(RunUntil([&] { return teams.CanTagNow(eRobotType::USER_ROBOT, 1); }, 60));
    auto isOn = [](const AnimationController* fighter, eAbilityCategoryType kind) {
        return bool(fighter->ContenderRef()->GetAbilityByCategory(kind));
    };
    ASSERT_TRUE(isOn(teams.GetCurrentOpponent(), eAbilityCategoryType::NO_oBUFFS));
    teams.SwapRobot(eRobotType::USER_ROBOT, 1, CharacterState::GetOut);
    EXPECT_TRUE(isOn(teams.GetCurrentPlayer(), eAbilityCategoryType::NO_ENERGY_BLEED));
    EXPECT_TRUE(isOn(teams.GetCurrentPlayer(), eAbilityCategoryType::DAMAGE)) << "its signature ability";
    EXPECT_TRUE(isOn(teams.GetCurrentOpponent(), eAbilityCategoryType::NO_oBUFFS));
}
