#include "Test.h"
#include "core/AbilityTypes.h"
#include "core/CharacterTypes.h"
#include "fight/fighter/AbilityBase.h"
#include "fight/fighter/AbilityCollection.h"
#include "fight/fighter/Contender.h"
#include "fight/match/HeadlessFight.h"
#include "robots/CharacterDetails.h"
#include "robots/DynamicAbility.h"

using Power = eAbilityPowerTriggerType;

namespace {

// An ability as a robot gets it: the copy of a template.
AbilityBase AbilityOf(eAbilityCategoryType category) {
    AbilityBase ability;
    ability.m_eAbility = eCharacterAbility::DAMAGE;
    ability.m_eAbilityType = category;
    ability.m_duration = ability.m_durationMax = 5;
    ability.m_AbilityParam1 = ability.m_AbilityParam1Max = 0.2f;
    ability.m_probability = 60;
    AbilityBase copy(ability);
    return copy;
}

}  // namespace

TEST(AbilityValues, EnhancementsAndSynergiesStrengthenAbilities) {
    AbilityBase ability = AbilityOf(eAbilityCategoryType::DAMAGE);
    EXPECT_FLOAT_EQ(ability.Duration(), 5);
    ability.SetEnhanceProbability(2);
    EXPECT_FLOAT_EQ(ability.Probability(), 100);
    ability.AdjustSynergyDuration(1.1f);
    ability.AdjustSynergyDuration(1.1f);
    EXPECT_NEAR(ability.Duration(), 5 * 1.21f, 0.001f);
    EXPECT_FLOAT_EQ(ability.Param1(), 0.2f);

    AbilityBase bleed = AbilityOf(eAbilityCategoryType::HEALTH_BLEED);
    bleed.SetEnhanceDuration(2);  // the ability lasts twice as long, and takes as much health each second as before
    EXPECT_FLOAT_EQ(bleed.Param1() / bleed.Duration(), 0.2f / 5);

    AbilityBase endless = AbilityOf(eAbilityCategoryType::DAMAGE);
    endless.SetDuration(-1);
    endless.SetEnhanceDuration(3);
    EXPECT_FLOAT_EQ(endless.Duration(), -1);

    AbilityBase shield = AbilityOf(eAbilityCategoryType::REDUCE_DAMAGE);
    shield.m_AbilityParam1Lerped = 0.5f;
    shield.AdjustSynergyParam(2);
    EXPECT_FLOAT_EQ(shield.Param1(), 0.95f);

    AbilityBase breaker = AbilityOf(eAbilityCategoryType::REDUCE_BLOCK);
    breaker.m_AbilityParam1Lerped = 0.75f;  // share of the opponent's guard that is left
    breaker.AdjustSynergyParam(1.2f);
    EXPECT_FLOAT_EQ(breaker.Param1(), 0.7f) << "a stronger ability leaves less of the guard";
}

TEST(AbilityValues, SomeAbilitiesGetStrongerWithHealthEnergyOrCombos) {
    struct Case {
        Power kind;
        void (*feed)(AbilityBase&);
        int max, count;
    };
    const Case cases[] = {
        {Power::HEALTH_LOW, [](AbilityBase& a) { a.updatePowerHealth(0.5f); }, 5, 3},
        // In this case, the ability's strength is 2.5, which is rounded to the even number 2.
        {Power::HEALTH_LOW, [](AbilityBase& a) { a.updatePowerHealth(0.625f); }, 5, 2},
        {Power::oppHEALTH_HIGH, [](AbilityBase& a) { a.updatePowerHealth(1); }, 5, 5},
        // This kind depends on energy, so the robot's health must not change it.
        {Power::ENERGY_HIGH, [](AbilityBase& a) { a.updatePowerHealth(1); }, 5, 1},
        {Power::ENERGY_LOW, [](AbilityBase& a) { a.updatePowerEnergy(0, 300); }, 4, 4},
        {Power::COMBO_HIGH, [](AbilityBase& a) { a.updatePowerCombo(99); }, 4, 4},
        {Power::EPISODE_DIFFICULTY_STORY_HIGH, [](AbilityBase& a) { a.updatePowerDifficultyIndex(0); }, 4, 1},
        {Power::FIGHT_NUMBER_EVENT_LOW, [](AbilityBase& a) { a.updatePowerFights(0); }, 4, 4},
        {Power::oppDEBUFFS_ACTIVE, [](AbilityBase& a) { a.updatePowerAbilityCount(2); }, 4, 2},
    };
    for (const Case& test : cases) {
        AbilityBase ability = AbilityOf(eAbilityCategoryType::DAMAGE);
        ability.SetVariablesPowerAbility({.abilityPowerTrigger = test.kind}, 0.1f, -1, test.max);
        test.feed(ability);
        EXPECT_EQ(ability.PowerCount(), test.count) << NameOf(test.kind) << " of " << test.max;
    }
}

TEST(AbilityValues, ChancesDependOnTriggerRarityAndRank) {
    Contender fighter(HeadlessFight::Robot());
    CharacterDetails& robot = *fighter.robot;
    robot.m_AbilityProb = 0.5f;
    robot.m_characterRankList.resize(3);
    AbilityBase charge = AbilityOf(eAbilityCategoryType::DAMAGE);
    charge.SetVariables({.abilityTrigger = eAbilityTriggerType::CHARGE_SUCESS, .onOppSuccess = true});
    charge.Init(&fighter);
    charge.SetProbabilities(eRarity::STAR_4);
    EXPECT_NEAR(charge.Probability(), 66, 0.01f);

    robot.m_currentRank = 1;
    AbilityBase block = AbilityOf(eAbilityCategoryType::DAMAGE);
    block.SetVariables({.abilityTrigger = eAbilityTriggerType::BLOCK_SUCCESS});
    block.Init(&fighter);
    block.SetProbabilities(eRarity::STAR_1);
    EXPECT_NEAR(block.Probability(), 3.75f, 0.01f);
}

// If the opponent's class beats its own, a robot's abilities start less often, except those that need no chance.
TEST(AbilityValues, AbilitiesThatNeedNoChanceIgnoreTheOpponentsClass) {
    struct Case {
        const char* name;
        void (*setUp)(AbilityBase&);
        float chance;
    };
    const Case cases[] = {
        {"passive", [](AbilityBase& a) { a.SetVariablesPassiveAbility(); }, 100},
        {"signature", [](AbilityBase& a) { a.SetVariablesPowerAbility({}, 0.1f, -1, 5); }, 100},
        {"taught by the place", [](AbilityBase& a) { a.SetDynamicProbability(); }, 100},
        {"by chance", [](AbilityBase& a) { a.SetVariables({.abilityTrigger = eAbilityTriggerType::LOW_HEALTH}); }, 95},
    };
    for (const Case& test : cases) {
        Contender fighter(HeadlessFight::Robot());
        fighter.abilityChance = 0.95f;
        auto ability = AbilityCollection::Instance().GetAbility(eCharacterAbility::DAMAGE, true);
        test.setUp(*ability);
        ability->Init(&fighter);
        ability->SetProbabilities(eRarity::STAR_4);
        fighter.m_MyAbilities[ability->m_eAbility] = ability;
        fighter.AdjustAbilitiesForSynergy();
        EXPECT_NEAR(ability->Probability(), test.chance, 0.01f) << test.name;
    }
}

TEST(AbilityValues, GrantedAbilitiesAreReadFromText) {
    const std::string text = "12^322^02^11^132^182^02^0";
    DynamicAbility granted;
    granted.LoadData(text);
    ASSERT_EQ(granted.m_abilityGroupList.size(), 2u);
    EXPECT_EQ(*granted.m_abilityGroupList[0],
              (DynamicAbilityGroup{eCharacterAbility::DAMAGE, eAbilityTriggerType::START_MATCH, false, true}));
    EXPECT_EQ(granted.m_abilityGroupList[1]->m_ability, eCharacterAbility::HEALTH_REGEN);
    EXPECT_EQ(granted.PackData(), text);

    granted.Clear();
    granted.LoadData("1^");
    granted.LoadData("");
    // The first ability group in this text is broken, and only this one is left out.
    granted.LoadData("12^322^0" + std::string("1^") + text);
    EXPECT_EQ(granted.m_abilityGroupList.size(), 2u);
}
