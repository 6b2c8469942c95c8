#include "Test.h"
#include "core/AbilityTypes.h"
#include "core/CardTypes.h"
#include "fight/fighter/AbilityBase.h"
#include "fight/fighter/AbilityTexts.h"
#include "fight/fighter/Contender.h"
#include "fight/fighter/EnhancementData.h"
#include "fight/match/HeadlessFight.h"
#include "robots/RobotStats.h"

namespace {

using A = eCharacterAbility;
using C = eAbilityCategoryType;

struct Shown : AbilityBase {
    Shown(A ability, C category, eAbilityTriggerType trigger = eAbilityTriggerType::HIT_SUCCESS) {
        m_eAbility = ability, m_eAbilityType = category, m_eTriggerType = trigger;
        m_AbilityParam1Lerped = 0.2f, m_durationLerped = 5, m_probabilityLerped = 30;
    }
};

TEST(AbilityTextsTest, TheNumbersInATextIncludeBonusesOfTheRobotItsTeamAndTheMapNode) {
    RobotStats robot;
    Shown damage(A::DAMAGE, C::DAMAGE);
    auto plain = [&](bool team, const EnhancementData* node = nullptr) {
        return AbilityTexts::GetGameplayAbilityDesc(team, robot, damage, false, node);
    };
    EXPECT_EQ(plain(false), "Damage +[FF9900]20%[-] for [FF9900]5 s[-]");
    for (auto [ability, text] : {std::pair(A::DAMAGE, "Damage +[FF9900]20%[-]"),
                                 {A::ENERGY_STEAL_P, "Steals [FF9900]20%[-] energy every 7.5 s"},
                                 {A::HOT_TAG, "The partner who tags in hits harder for [FF9900]the whole fight[-]"}}) {
        Shown lasting(ability, C::DAMAGE);
        lasting.m_durationLerped = -1;
        EXPECT_EQ(AbilityTexts::GetGameplayAbilityDesc(false, robot, lasting, false, nullptr), text);
    }
    EXPECT_EQ(plain(true), plain(false)) << "a team without synergies changes nothing";
    robot.m_DamageAbilityBoostSynergy = 2;
    EXPECT_EQ(plain(true), "Damage +[FF9900]40%[-] for [FF9900]10 s[-]");
    EnhancementData node;
    node.enhancementType = eEnhancementType::ENHANCE_ABIL_PARAM, node.value = 1.5f;
    EXPECT_EQ(plain(true, &node), "Damage +[FF9900]60%[-] for [FF9900]10 s[-]");
    EXPECT_EQ(plain(false, &node), "Damage +[FF9900]20%[-] for [FF9900]5 s[-]");
    Shown breaker(A::REDUCE_BLOCK, C::REDUCE_BLOCK);
    EXPECT_NE(AbilityTexts::GetGameplayAbilityDesc(false, robot, breaker, false, nullptr).find("20%"),
              std::string::npos);
    node.value = 1.125f;
    EXPECT_NE(AbilityTexts::GetGameplayAbilityDesc(true, robot, breaker, false, &node).find("10%"), std::string::npos)
        << "the text says how much of the guard is left";
}

TEST(AbilityTextsTest, NoTextOfAnAbilityHasUnfilledPlaceholders) {
    RobotStats robot;
    std::string wrong;
    for (A ability : EnumValues<A>()) {
        Shown shown(ability, C::DAMAGE);
        for (bool team : {false, true})
            for (const std::string& text : {AbilityTexts::GetGameplayAbilityDesc(team, robot, shown, false, nullptr),
                                            AbilityTexts::GetGameplayAbilityDesc(team, robot, shown, true, nullptr),
                                            AbilityTexts::GetGameplayAbilityPassiveDesc(team, robot, shown, nullptr)})
                if (text.find("_ABILITY_") != text.npos || text.find('{') != text.npos) wrong += "\n  " + text;
    }
    EXPECT_EQ(wrong, "");
    Shown weaken(A::REDUCE_DAMAGE, C::REDUCE_DAMAGE, eAbilityTriggerType::PASSIVE);
    EXPECT_NE(AbilityTexts::GetGameplayAbilityPassiveDesc(false, robot, weaken, nullptr).find("80%"),
              std::string::npos);
}

TEST(AbilityTextsTest, TheTextOfAnAbilityFitsItsTrigger) {
    RobotStats robot;
    using enum eAbilityTriggerType;
    for (auto [ability, trigger, text] :
         {std::tuple(A::DAMAGE, HIT_SUCCESS, "Damage +[FF9900]20%[-] for [FF9900]5 s[-]"),
          {A::DAMAGE, INIT_SUPER, "The move deals [FF9900]20%[-] more damage"},
          {A::ENERGY_BLEED, INIT_ALL, "The move drains [FF9900]20%[-] of the opponent's energy"},
          {A::DAMAGE, START_3STAR, "Damage +[FF9900]20%[-]"},
          {A::NO_STUN, PASSIVE, "Can't be stunned"}})
        EXPECT_EQ(AbilityTexts::GetAbilityEffect(false, robot, Shown(ability, C::DAMAGE, trigger), nullptr), text);
    for (auto trigger : {INIT_ALL, START_3STAR})
        EXPECT_EQ(AbilityTexts::GetAbilityEffect(false, robot, Shown(A::STUN, C::STUN, trigger), nullptr),
                  AbilityTexts::GetAbilityEffect(false, robot, Shown(A::STUN, C::STUN), nullptr));
}

TEST(AbilityTextsTest, TheTriggerSentenceNamesChanceAbilityAndTrigger) {
    RobotStats robot;
    using enum eAbilityTriggerType;
    for (auto [trigger, when] : {std::pair(CRITICAL_HIT_SUCCESS, "after [00FF00]A CRITICAL HIT[-]"),
                                 {FULL_ENERGY, "with [00FF00]A FULL BATTERY[-]"},
                                 {TIME_INTERVAL, "[00FF00]every 20 s[-]"}}) {
        Shown stun(A::STUN, C::STUN, trigger);
        EXPECT_EQ(AbilityTexts::GetGameplayAbilityTriggerDesc(false, robot, stun, nullptr),
                  std::string("30% chance of [FF4747]SHORT CIRCUIT[-] ") + when);
    }
    Shown leak(A::HEALTH_BLEED, C::HEALTH_BLEED, SPECIFIC_MOVE);
    for (auto [move, when] :
         {std::pair(eMyButton::NONE, "a [00FF00]SIGNATURE"), {eMyButton::Signature_Hitech, "[00FF00]OVERLOAD"}})
        for (bool during : {false, true})
            EXPECT_NE(AbilityTexts::GetSignatureMoveAbilityTriggerDesc(false, robot, leak, move, during, nullptr)
                          .find((during ? "[-] during " : "[-] after ") + std::string(when)),
                      std::string::npos);
    for (auto trigger : EnumValues<eAbilityTriggerType>()) {
        std::string name = AbilityTexts::GetGameplayAbilityTriggerName(trigger, true, eMyButton::NONE);
        EXPECT_EQ(name.find("k_"), std::string::npos) << name;
    }
    EXPECT_EQ(AbilityTexts::GetSignatureMoveAbilityName(eMyButton::Signature_Hitech), "OVERLOAD");
}

TEST(AbilityTextsTest, TeamBonusesRaiseTheChanceOfAbilitiesAndAreShownInTheirTexts) {
    Contender robot(HeadlessFight::Robot());
    robot.m_SignatureMoveAbilityBoostSynergy = 1.2f;
    auto stun = Make<Shown>(A::STUN, C::STUN, eAbilityTriggerType::SPECIFIC_MOVE);
    std::string text =
        AbilityTexts::GetSignatureMoveAbilityTriggerDesc(true, robot, *stun, eMyButton::NONE, false, nullptr);
    EXPECT_TRUE(text.starts_with("36% chance")) << text;
    robot.m_HeavyAttackBasedAbilityBoostSynergy = 1.5f;
    for (auto [trigger, share] : {std::pair(eAbilityTriggerType::HEAVY_ATTACK_SUCCESS, "45%"),
                                  {eAbilityTriggerType::HEAVY_COUNTER_HIT, "30%"}}) {
        text = AbilityTexts::GetGameplayAbilityTriggerDesc(true, robot, Shown(A::STUN, C::STUN, trigger), nullptr);
        EXPECT_TRUE(text.starts_with(share)) << text;
    }
    robot.m_MySigMoveAbilities[A::STUN] = stun;
    robot.AdjustAbilitiesForSynergy();
    EXPECT_FLOAT_EQ(stun->Probability(), 36);
}

}  // namespace
