#include "config/Localization.h"
#include "core/AbilityTypes.h"
#include "core/CharacterState.h"
#include "core/CharacterTypes.h"
#include "core/GameTypes.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/fighter/AbilityBase.h"
#include "fight/fighter/Contender.h"
#include "fight/fighter/EnhancementData.h"
#include "fight/fighter/RobotInRing.h"
#include "player/PlayerInventory.h"
#include "player/items/Boosts.h"
#include "robots/CharacterDetails.h"

namespace {

using Kind = eAbilityCategoryType;
using Power = eAbilityPowerTriggerType;
using Trigger = eAbilityTriggerType;

bool IsNoReverse(Kind category) { return category >= Kind::NO_REVERSE_ALL && category <= Kind::NO_REVERSE_SIGNATURE; }

// Some abilities keep the opponent from answering certain moves. Returns whether the start of a move of this `type` can
// trigger such an ability.
bool NoReverseAnswers(Kind category, Trigger type) {
    switch (type) {
        case Trigger::INIT_ALL:
            return true;
        case Trigger::INIT_CHARGE:
            return category == Kind::NO_REVERSE_ALL || category == Kind::NO_REVERSE_CHARGE;
        case Trigger::INIT_SHARED_SP:
            return category == Kind::NO_REVERSE_ALL || category == Kind::NO_REVERSE_SPECIAL;
        case Trigger::INIT_SIGNATURE:
            return category == Kind::NO_REVERSE_ALL || category == Kind::NO_REVERSE_SIGNATURE;
        default:
            return false;
    }
}

bool IsMoveStart(Trigger type) { return type >= Trigger::INIT_ALL && type <= Trigger::INIT_SIGNATURE; }

// In the list of powers that change during a fight, odd ones depend on the robot itself, and even ones on its opponent.
bool ReadsOpponent(Power power) { return Number(power) % 2 == 0; }

int CountActive(const Contender& robot, Power power) {
    int count = 0;
    for (const auto& ability : robot.getActiveAbilities())
        count += power == Power::ABILITIES_ACTIVE || power == Power::oppABILITIES_ACTIVE ||
                 ((power == Power::BUFFS_ACTIVE || power == Power::oppBUFFS_ACTIVE) && ability->GetIsBuff()) ||
                 ((power == Power::DEBUFFS_ACTIVE || power == Power::oppDEBUFFS_ACTIVE) && ability->GetIsDeBuff());
    return count;
}

void FeedPower(AbilityBase& ability, int playerNum) {
    Power power = ability.PowerTriggerType();
    if (power < Power::HEALTH_HIGH || power > Power::oppDEBUFFS_ACTIVE) return;
    const auto* robot = RobotInRing::Of(ReadsOpponent(power) ? 3 - playerNum : playerNum);
    if (!robot) return;
    if (power <= Power::oppHEALTH_LOW) ability.updatePowerHealth(robot->FactorHealth());
    else if (power <= Power::oppENERGY_LOW) ability.updatePowerEnergy(robot->Energy(), robot->MostEnergy());
    else if (power <= Power::oppCOMBO_LOW) ability.updatePowerCombo(float(robot->ComboCount()));
    else ability.updatePowerAbilityCount(float(CountActive(*robot->ContenderRef(), power)));
}

}  // namespace

void Contender::CheckForAbilityTriggers(int playerNum, Trigger type, bool oppSuccess, float duration,
                                        bool atReverseWindow) {
    if (type == Trigger::NONE || type == Trigger::SPECIFIC_MOVE || type == Trigger::MAX) return;
    auto abilities = m_MyAbilities;
    for (const auto& [id, ability] : abilities) {
        if (ability->GetIsPowerAbility() && ability->PowerSpecificTriggerType() == type &&
            ability->PowerTriggerType() == (oppSuccess ? Power::oppTRIGGER : Power::TRIGGER))
            ability->updatePowerTrigger();

        bool answers = ability->m_eTriggerType == type && ability->m_triggerOnOppSuccess == oppSuccess;
        if (IsNoReverse(ability->m_eAbilityType) && IsMoveStart(type))
            answers = answers && atReverseWindow && !oppSuccess && NoReverseAnswers(ability->m_eAbilityType, type);
        if (!answers) continue;
        if (duration != -1) ability->SetDuration(duration);
        ability->CheckForAbilityTrigger(playerNum);
    }
}

void Contender::StartSignatureMoveAbilities(int playerNum, bool atStart, bool atReverseWindow, float duration) {
    for (const SignatureMoveAbility* slot :
         {&robot->m_SigMoveAbility1, &robot->m_SigMoveAbility2, &robot->m_SigMoveAbility3}) {
        if (slot->triggerAtStart != atStart) continue;
        Ptr<AbilityBase> ability = GetSigMoveAbilityByKey(slot->abilityName);
        if (!ability || (IsNoReverse(ability->m_eAbilityType) && !atReverseWindow)) continue;
        if (duration != -1) ability->SetDuration(duration);
        ability->CheckForAbilityTrigger(playerNum);
    }
}

// SpecialMove3 is the signature move.
void Contender::CheckSignatureMoveAbilityTriggerZELT(int playerNum, CharacterState move, bool atStart,
                                                     bool atReverseWindow, float duration) {
    if (move == CharacterState::SpecialMove3)
        StartSignatureMoveAbilities(playerNum, atStart, atReverseWindow, duration);
}

void Contender::AbilitiesUpdate(int playerNum) {
    ForEachAbility([&](AbilityBase& ability) {
        if (ability.IsActive() && ability.GetIsPowerAbility()) FeedPower(ability, playerNum);
        ability.Update();
    });
}

void Contender::CheckForPowerTriggerTimeInterval() {
    for (const auto& [id, ability] : m_MyAbilities)
        if (ability->GetIsPowerAbility() && ability->PowerTriggerType() == Power::TIME_INTERVAL)
            ability->updatePowerTrigger();
}

bool Contender::getHasTimeIntervalAbility() const {
    return std::ranges::any_of(m_MyAbilities,
                               [](auto& entry) { return entry.second->m_eTriggerType == Trigger::TIME_INTERVAL; });
}

bool Contender::getHasTimeIntervalPowerAbility() const {
    return std::ranges::any_of(m_MyAbilities, [](auto& entry) {
        return entry.second->GetIsPowerAbility() && entry.second->PowerTriggerType() == Power::TIME_INTERVAL;
    });
}

// Powers that depend on the position on a map come in pairs (HIGH and LOW): for all modes, story, events, alliance
// modes.
static bool PowerConcerns(Power power, Power first, eGameMode mode) {
    int row = (Number(power) - Number(first)) / 2;
    if (power < first || row > 3) return false;
    switch (row) {
        case 0:
            return true;
        case 1:
            return mode == eGameMode::STORY_MODE;
        case 2:
            return mode == eGameMode::PVE_EVENT;
        default:
            return IsForAlliance(mode);
    }
}

void Contender::CheckForPowerEpisodeIndex(eGameMode mode, int index) {
    for (const auto& [id, ability] : m_MyAbilities)
        if (ability->GetIsPowerAbility() &&
            PowerConcerns(ability->PowerTriggerType(), Power::EPISODE_DIFFICULTY_HIGH, mode))
            ability->updatePowerDifficultyIndex(index);
}

void Contender::CheckForPowerFightIndex(eGameMode mode, int index) {
    for (const auto& [id, ability] : m_MyAbilities)
        if (ability->GetIsPowerAbility() && PowerConcerns(ability->PowerTriggerType(), Power::FIGHT_NUMBER_HIGH, mode))
            ability->updatePowerFights(index);
}

static const Contender* OpponentOf(const Contender& robot) {
    for (int side : {1, 2}) {
        const RobotInRing *own = RobotInRing::Of(side), *other = RobotInRing::Of(3 - side);
        if (own && other && own->ContenderRef().Get() == &robot) return other->ContenderRef().Get();
    }
    return nullptr;
}

// The enhancements against a show or a class have the same order as eShowType and eCharacterColors.
static bool IsAgainst(eEnhancementType type, const CharacterDetails& opponent) {
    using Type = eEnhancementType;
    constexpr eRarity rarities[] = {eRarity::STAR_1, eRarity::STAR_2, eRarity::STAR_3, eRarity::STAR_4,
                                    eRarity::HERO,   eRarity::STAR_5, eRarity::STAR_6, eRarity::RISING_STAR};
    if (type >= Type::ENHANCE_VS_STAR_1 && type <= Type::ENHANCE_VS_RISING_STAR)
        return rarities[Number(type) - Number(Type::ENHANCE_VS_STAR_1)] == opponent.m_characterRarity;
    if (type >= Type::ENHANCE_VS_DUVIZIRUD && type <= Type::ENHANCE_VS_LEGENDS)
        return Number(type) - Number(Type::ENHANCE_VS_DUVIZIRUD) == Number(opponent.m_ShowType);
    if (type >= Type::ENHANCE_VS_ZADUZOD && type <= Type::ENHANCE_VS_UNDERGROUND)
        return Number(type) - Number(Type::ENHANCE_VS_ZADUZOD) + 1 == Number(opponent.m_characterColors);
    return type == (opponent.m_IsMale ? Type::ENHANCE_VS_MALE : Type::ENHANCE_VS_FEMALE);
}

void Contender::EnhanceStats(const EnhancementData& enhancement) {
    using Type = eEnhancementType;
    const float value = enhancement.value;
    switch (enhancement.enhancementType) {
        case Type::ENHANCE_DAMAGE_ALL:
            m_enhanceDamageAll *= value;
            break;
        case Type::ENHANCE_DAMAGE_T2T:
            m_enhanceDamageT2T *= value;
            break;
        case Type::ENHANCE_DAMAGE_CHARGE:
            m_enhanceDamageCharge *= value;
            break;
        case Type::ENHANCE_DAMAGE_SPECIAL:
            m_enhanceDamageSpecial *= value;
            break;
        case Type::ENHANCE_DAMAGE_SIGNATURE:
            m_enhanceDamageSignature *= value, m_enhanceDamageSuper *= value;
            break;
        case Type::ENHANCE_FOCUS:
            m_enhanceDamageFocus = m_enhanceCriticalDamageFocus = true;
            m_enhanceCriticalDamage *= value;
            break;
        case Type::ENHANCE_BLOCK:
            m_enhanceBlock *= value;
            break;
        case Type::ENHANCE_ENERGY_GAIN:
            m_enhanceEnergy *= value;
            break;
        case Type::ENHANCE_ENERGY_COST:  // instead of a higher price, the gauge fills more slowly
            m_enhanceEnergy /= value;
            break;
        case Type::ENHANCE_CRITICAL_RATE:
            m_enhanceCriticalRate *= value;
            break;
        case Type::ENHANCE_CRITICAL_DAMAGE:
            m_enhanceCriticalDamage *= value;
            break;
        default:
            against_.emplace_back(enhancement.enhancementType, value);
    }
}

void Contender::Face(const CharacterDetails& opponent) {
    m_enhanceDamageCharType = 1;
    for (auto [type, factor] : against_)
        if (IsAgainst(type, opponent)) m_enhanceDamageCharType *= factor;
}

float Contender::EnhancementOfBlow(CharacterState blow) const {
    float factor = m_enhanceDamageAll * m_enhanceDamageCharType;
    if (blow == CharacterState::SpecialMove3) return factor * m_enhanceDamageSignature;
    if (States::IsSpecial(blow)) return factor * m_enhanceDamageSpecial;
    return factor * m_enhanceDamageT2T * (States::IsHeavyAttack(blow) ? m_enhanceDamageCharge : 1);
}

void Contender::EnhanceAbilities(const Ptr<EnhancementData>& ofPlace) {
    static_cast<CharacterEnhancements&>(*this) = {};
    against_.clear();
    std::vector<EnhancementData> all;
    if (ofPlace) all.push_back(*ofPlace);
    for (const auto& boost : PlayerInventory::BoostsFor(*robot))
        for (eEnhancementType type : boost->m_Enhancements) all.emplace_back(type, 1 + boost->m_Param1 / 100);

    ForEachAbility([&](AbilityBase& ability) {
        ability.ResetEnhanceVariables();
        if (all.empty()) return;
        float strength = 1, chance = 1, duration = 1;
        for (const EnhancementData& one : all) {
            strength *= one.GetAbilityParam(ability.m_eAbilityType);
            chance *= one.GetAbilityProbability(ability.m_eAbilityType);
            duration *= one.GetAbilityDuration(ability.m_eAbilityType);
        }
        if (duration != 1) ability.SetEnhanceDuration(duration);
        ability.SetEnhanceParam(strength * ability.enhanceParam1);  // SetEnhanceDuration may have changed enhanceParam1
        ability.SetEnhanceProbability(chance);
    });
    for (const EnhancementData& one : all) EnhanceStats(one);
    if (const Contender* opponent = OpponentOf(*this)) Face(*opponent->robot);
}

template <class Test>
bool Contender::StopAbilities(Test test) {
    bool stopped = false;
    for (const auto& ability : getActiveAbilities()) {
        if (ability->GetIsPowerAbility() || !test(*ability)) continue;
        ability->StopAbility(true);
        stopped = true;
    }
    return stopped;
}

void Contender::CancelSpecificAbility(int playerNum, Kind category) {
    if (StopAbilities([&](const AbilityBase& ability) { return ability.m_eAbilityType == category; }))
        PanelGameNotificationEvents::OnRemoveAbilityEvent(AbilityBase::GetAbilityPlayer(category, playerNum), category);
}

void Contender::CancelDebuffAbilities(int playerNum) {
    if (StopAbilities([](const AbilityBase& ability) { return ability.GetIsDeBuff(); }))
        PanelGameNotificationEvents::OnRemoveAbilityEvent(playerNum, Kind::NONE);
}

void Contender::CancelBuffAbilities(int playerNum) {
    if (StopAbilities([](const AbilityBase& ability) { return ability.GetIsBuff(); }))
        PanelGameNotificationEvents::OnRemoveAbilityEvent(playerNum, Kind::MAX);
}

void Contender::CancelAllAbilitiesOnTagOut() {
    ForEachAbility([](AbilityBase& ability) {
        if (ability.IsActive()) ability.StopAbility(true);
    });
}

void Contender::CancelDebuffAbilitiesOnTagOut() {
    for (const auto& ability : getActiveAbilities()) {
        bool isOnOther = AbilityBase::GetAbilityPlayer(ability->m_eAbilityType, 1) != 1;
        if (isOnOther && ability->m_eTriggerType != eAbilityTriggerType::PASSIVE) ability->StopAbility(true);
    }
}

// Whether an active ability of kind `own` prevents an opponent's ability of kind `category`.
static bool Resists(Kind own, Kind category) {
    bool drainsEnergy = category == Kind::ENERGY_BLEED || category == Kind::ENERGY_STEAL;
    bool drainsHealth = category == Kind::HEALTH_BLEED || category == Kind::HEALTH_STEAL;
    switch (own) {
        case Kind::NO_DEBUFFS:
            return drainsEnergy || drainsHealth ||
                   (category >= Kind::REDUCE_DAMAGE && category <= Kind::REDUCE_BLOCK) ||
                   category == Kind::RANDOM_DEBUFF || category == Kind::STUN || category == Kind::NO_oBUFFS ||
                   category == Kind::PIN_EARLY || IsNoReverse(category) || category == Kind::RANDOM_NO_REVERSE;
        case Kind::NO_ENERGY_BLEED:
            return drainsEnergy;
        case Kind::NO_HEALTH_BLEED:
            return drainsHealth;
        case Kind::NO_oBUFFS: {
            constexpr Kind buffs[] = {Kind::HEALTH_REGEN,   Kind::CRITICAL_RATE,      Kind::CRITICAL_DAMAGE,
                                      Kind::RANDOM_BUFF,    Kind::CHARGE_UNBLOCKABLE, Kind::AUTO_REVERSE_ALL,
                                      Kind::HOT_TAG,        Kind::RANDOM_DAMAGE,      Kind::RANDOM_CHARGE,
                                      Kind::RANDOM_SPECIAL, Kind::RANDOM_SIGNATURE,   Kind::RANDOM_CRITICAL_NEXT};
            return (category >= Kind::DAMAGE && category <= Kind::ENERGY_GAIN) || std::ranges::count(buffs, category);
        }
        case Kind::NO_REDUCE_DAMAGE:
            return category == Kind::REDUCE_DAMAGE;
        case Kind::NO_STUN:
            return category == Kind::STUN;
        default:
            return false;
    }
}

bool Contender::didAbilityResist(Kind category, int playerNum) {
    for (const auto& ability : getActiveAbilities()) {
        if (!Resists(ability->m_eAbilityType, category)) continue;
        PanelGameNotificationEvents::OnUpdateActionEvent(playerNum, Localize("k_GAMEPLAY_NOTIFICATION_ABILITY_RESIST"),
                                                         2);
        ability->displayResistAbility();
        return true;
    }
    return false;
}
