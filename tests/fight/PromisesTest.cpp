// What the game promises a player before a fight, such as an ability or a bonus, must have an effect in the fight. So
// each test strikes the same blows with and without it, and compares the results.
#include <numeric>

#include "Test.h"
#include "core/AbilityTypes.h"
#include "core/CharacterTypes.h"
#include "core/SynergyTypes.h"
#include "engine/base/Random.h"
#include "fight/ai/NewAIController.h"
#include "fight/ai/NewAISettings.h"
#include "fight/fighter/AbilityBase.h"
#include "fight/fighter/AbilityCollection.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/BattleGaugeSystem.h"
#include "fight/fighter/Blow.h"
#include "fight/fighter/Contender.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/HeadlessFight.h"
#include "fight/tag/ZELTTagManager.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"

using enum CharacterState;

namespace {

using Effects = std::vector<float>;

struct Promises : testing::Test {
    void Begin(const Ptr<Contender>& mine, const FightSetup& setup = {},
               const Ptr<Contender>& other = Make<Contender>(HeadlessFight::Robot(1000, 100))) {
        fight.reset();
        Random::Game.Seed(1);
        fight = std::make_unique<HeadlessFight>(HeadlessFight::Contenders{mine}, HeadlessFight::Contenders{other},
                                                setup, [](AnimationController&) { return FightControls{}; });
        while (!fight->IsFighting()) ASSERT_TRUE(fight->Step());
        one = Fight::Current().teams.GetCurrentPlayer(), two = Fight::Current().teams.GetCurrentOpponent();
        two->m_objAIComponent->SetEnabled(false);
        two->observer = one->observer = nullptr;
    }
    // A robot that lands critical hits and regains health.
    static Ptr<CharacterDetails> Plain() {
        auto robot = HeadlessFight::Robot(1000, 100);
        robot->m_CritPercent = robot->m_CritDamage = 0.5f, robot->m_HealthRegen = 10;
        return robot;
    }
    static Ptr<Contender> Robot() { return WithAll(Make<Contender>(Plain())); }
    static Ptr<Contender> WithAll(const Ptr<Contender>& robot) {  // adds every ability, but starts none
        using Trigger = eAbilityTriggerType;
        constexpr Trigger triggers[] = {Trigger::HEAVY_ATTACK_SUCCESS, Trigger::LIGHT_ATTACK_SUCCESS,
                                        Trigger::CROSS_SUCCESS, Trigger::JAB_SUCCESS};
        for (auto& [name, ability] : AbilityCollection::Instance().m_AbilitiesCollection) {
            auto own = AbilityCollection::Instance().GetAbility(name, true);
            own->Init(robot.Get());
            own->m_eTriggerType = triggers[robot->m_MyAbilities.size() % std::size(triggers)];
            own->m_durationLerped = 5, own->m_probabilityLerped = 10, own->m_AbilityParam1Lerped = 0.3f;
            robot->m_MyAbilities[name] = own;
        }
        return robot;
    }
    Effects TellAbilities(Effects all) const {
        for (auto& [name, ability] : one->m_ContenderRef->m_MyAbilities)
            all.insert(all.end(), {ability->Duration(), ability->Probability(), ability->Param1()});
        return all;
    }
    static void Strike(AnimationController& attacker, AnimationController& victim, Effects& effects) {
        for (CharacterState blow : {LeftPunch, DoubleUppercut, SpecialMove1, SpecialMove3})
            for (unsigned chance = 1; chance <= 100; ++chance)
                for (bool isBlocked : {false, true}) {
                    Random::Game.Seed(chance);
                    attacker.state = blow;
                    victim.m_HealthManager->m_CurrentHealth = victim.m_HealthManager->FullHealth();
                    Blow guarded(attacker, 0.1f);
                    guarded.isGuarded = true;
                    if (isBlocked) victim.m_HealthManager->DamageMe(guarded);
                    else victim.specials.UpdateHealthOnSPDamageEvent(0.1f);
                    effects.push_back(victim.m_HealthManager->FullHealth() - victim.m_HealthManager->m_CurrentHealth);
                }
        attacker.state = Stance;
        attacker.battleGauge->SetBattleGaugePoints(20);
        attacker.battleGauge->IncreamentBattleGaugeOnAttack(10);
        effects.push_back(attacker.battleGauge->BattleGaugePoints());
    }
    std::unique_ptr<HeadlessFight> fight;
    AnimationController *one = nullptr, *two = nullptr;
};

TEST_F(Promises, EveryEnhancementOfANodeHasAnEffect) {
    auto effects = [&](eEnhancementType type) {
        FightSetup setup;
        setup.enhancement = Make<EnhancementData>();
        *setup.enhancement = {type, 1.5f, eEnhancementPlayer::PLAYER};
        Begin(Robot(), setup);
        Effects all{one->m_HealthManager->FullHealth()};
        // Tries opponents of each rarity, class and gender, and of five shows.
        for (int kind = 0; kind < Number(eRarity::MAX); ++kind) {
            CharacterDetails& opponent = *two->m_CharacterDetailsRef;
            opponent.m_characterRarity = eRarity(kind), opponent.m_IsMale = kind % 2;
            opponent.m_ShowType = eShowType(kind % 5), opponent.m_characterColors = eCharacterColors(kind % 6 + 1);
            one->m_ContenderRef->Face(opponent);
            Strike(*one, *two, all);
        }
        Strike(*two, *one, all);
        return TellAbilities(all);
    };
    Effects without = effects(eEnhancementType::NONE);
    for (eEnhancementType type : EnumValues<eEnhancementType>()) {
        bool isFelt = without != effects(type);
        EXPECT_EQ(isFelt, type != eEnhancementType::NONE) << NameOf(type);
    }
}

// The player's team has two robots. The second one gives the first one a bonus (a synergy).
TEST_F(Promises, EverySynergyOfATeamHasAnEffect) {
    auto effects = [&](eCharStatTypeID stat) {
        auto robot = Plain(), mate = HeadlessFight::Robot();
        robot->m_IsActualChar = robot->m_eNames, mate->m_IsActualChar = mate->m_eNames = eCharacterNames::Zada;
        auto data = Make<SynergyData>();
        data->m_eStatType = stat, data->m_fStatBoost = data->m_fStatBoostMax = 20;
        SynergyConfig& synergy = robot->m_SynergyList.emplace_back();
        synergy.m_Requirements.m_eEnablingCharName = {mate->m_eNames}, synergy.m_SynergyData = data;
        Begin(WithAll(Make<Contender>(robot, StatsOf(*robot, {robot, mate}, eGameMode::STORY_MODE))));
        Effects all{one->m_HealthManager->FullHealth(), two->m_objAIComponent->CurrentDifficulty};
        for (const Decision& row : two->m_objAIComponent->settingsArray[0]->AggressiveDecisions)
            for (const Choice& choice : row.ChoicesList()) all.push_back(choice.Probability());
        Strike(*one, *two, all), Strike(*two, *one, all);
        float health = one->m_HealthManager->m_CurrentHealth = 100;
        for (int frame = 0; frame < 30; ++frame) fight->Step();
        all.push_back(one->m_HealthManager->m_CurrentHealth - health);
        return TellAbilities(all);
    };
    Effects without = effects(eCharStatTypeID::None);
    for (eCharStatTypeID stat : EnumValues<eCharStatTypeID>()) {
        bool isNone = stat == eCharStatTypeID::None || stat == eCharStatTypeID::Max;
        EXPECT_EQ(without != effects(stat), !isNone) << NameOf(stat);
    }
}

// Tries each ability of the catalogue's three-star robots, while the robot's abilities that are always on run as well.
// Then the opponent tries its own abilities, because some abilities only prevent those.
TEST_F(Promises, EveryAbilityOfARobotHasAnEffect) {
    auto effects = [&](const Ptr<CharacterDetails>& catalogued, eCharacterAbility name, bool starts) {
        auto known = catalogued->Copy();
        known->m_OverDriveLevel = 1;
        known->InitCharacterDetailsForRankAndLevel(3, 5, 1);
        auto robot = Make<Contender>(known);
        Begin(robot, {}, Robot());
        robot->CancelAllAbilitiesOnTagOut();
        for (auto& [own, ability] : robot->m_MyAbilities) {
            ability->m_eTriggerType = eAbilityTriggerType::NONE;
            if (own != name && ability->Duration() < 0) ability->StartAbilityForced(1);
        }
        if (starts) robot->m_MyAbilities[name]->StartAbilityForced(1);
        Effects all{float(one->state), float(two->state)};
        Strike(*one, *two, all), Strike(*two, *one, all);
        one->battleGauge->SetBattleGaugePoints(50), two->battleGauge->SetBattleGaugePoints(50);
        one->m_HealthManager->m_CurrentHealth = two->m_HealthManager->m_CurrentHealth = 200;
        for (int frame = 0; frame < 20; ++frame) fight->Step();
        for (AnimationController* fighter : {one, two})
            all.insert(all.end(),
                       {fighter->battleGauge->BattleGaugePoints(), fighter->m_HealthManager->m_CurrentHealth});
        for (auto& [other, ability] : two->m_ContenderRef->m_MyAbilities) {
            if (!ability->GetIsDeBuff() && !ability->GetIsBuff()) continue;
            ability->StartAbilityForced(2);
            all.push_back(ability->IsActive());
            ability->StopAbility(true);
        }
        return all;
    };
    int tried = 0;
    for (auto& robot : CharMasterCollection::Instance().m_CharCollection) {
        if (robot->m_characterRarity != eRarity::STAR_3) continue;
        for (auto& [name, ability] : Contender(robot).m_MyAbilities) {
            ++tried;
            EXPECT_NE(effects(robot, name, true), effects(robot, name, false))
                << NameOf(name) << " of " << robot->GetCharacterKey();
        }
    }
    EXPECT_GT(tried, 100);
}

// Tries three abilities. No robot of the catalogue has the first two, but the developers may add one that does.
TEST_F(Promises, WeakenedCriticalHitsCostLessHealth) {
    using enum eCharacterAbility;
    auto lost = [&](eCharacterAbility name) {
        Begin(Robot(), {}, Make<Contender>(Plain()));
        if (name != NONE) one->m_ContenderRef->m_MyAbilities[name]->StartAbilityForced(1);
        Effects all;
        Strike(*two, *one, all);
        return std::accumulate(all.begin(), all.end(), 0.0f);
    };
    for (eCharacterAbility name : {REDUCE_CRITICAL_RATE, REDUCE_CRITICAL_DAMAGE, REDUCE_CRITICAL_ALL})
        EXPECT_LT(lost(name), lost(NONE) - 10) << NameOf(name);
}

}  // namespace
