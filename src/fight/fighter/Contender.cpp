#include "fight/fighter/Contender.h"

#include "core/GameTypes.h"
#include "engine/base/Log.h"
#include "fight/fighter/AbilityBase.h"
#include "fight/fighter/AbilityCollection.h"
#include "fight/fighter/AbilityKinds.h"
#include "player/items/Boosts.h"
#include "robots/CharacterDetails.h"
#include "robots/DynamicAbility.h"

namespace {

bool IsCharacterTypeTrigger(eAbilityTriggerType trigger) {
    return trigger >= eAbilityTriggerType::START_1STAR && trigger <= eAbilityTriggerType::START_UNDERGROUND;
}

Ptr<AbilityBase> Fresh(eCharacterAbility id) {
    Ptr<AbilityBase> ability = AbilityCollection::Instance().GetAbility(id, true);
    if (!ability) Log::Error("Abilities", "there is no {}", NameOf(id));
    return ability;
}

}  // namespace

Contender::Contender(Ptr<CharacterDetails> who) : Contender(who, StatsOf(*who)) {}

Contender::Contender(Ptr<CharacterDetails> who, const RobotStats& stats) : RobotStats(stats), robot(std::move(who)) {
    if (robot->m_hasAbilities) InitializeCharAbilities();
}

Ptr<Contender> Contender::Against(const Ptr<CharacterDetails>& who, const CharacterDetails& opponent) {
    return Make<Contender>(who, StatsOf(*who, {}, eGameMode::NONE, &opponent));
}

std::vector<Ptr<Contender>> Contender::Alone(const RobotTeam& robots) {
    std::vector<Ptr<Contender>> all;
    for (const auto& one : robots) all.push_back(Make<Contender>(one));
    return all;
}

void Contender::ApplyBoostsOnStat_RoundBased(const BoostBase& boost) {
    withoutBoost_ = *this;
    boost.Raise(*this, *robot);
}

void Contender::RemoveBoostsOnStat_RoundBased() {
    if (withoutBoost_) static_cast<RobotStats&>(*this) = *withoutBoost_;
    withoutBoost_.reset();
}

void Contender::InitializeCharAbilities() {
    m_MyAbilities.clear();
    m_MySigMoveAbilities.clear();
    const CharacterDetails& own = *robot;
    auto add = [](auto& list, eCharacterAbility id, auto setUp) {
        if (id == eCharacterAbility::NONE) return;
        if (Ptr<AbilityBase> ability = Fresh(id)) setUp(*ability), list[id] = ability;
    };

    add(m_MyAbilities, own.m_SignatureAbility.abilityName, [&](AbilityBase& ability) {
        ability.SetVariablesPowerAbility(own.m_SignatureAbility, own.m_PowerParam, own.m_PowerDuration,
                                         own.m_PowerCountMax);
    });
    if (own.m_OverDriveLevel > 0)
        add(m_MyAbilities, own.m_PassiveAbility.abilityName,
            [](AbilityBase& ability) { ability.SetVariablesPassiveAbility(); });
    for (const SharedAbility* slot : {&own.m_SharedAbility1, &own.m_SharedAbility2, &own.m_SharedAbility3,
                                      &own.m_SharedAbility4, &own.m_SharedAbility5})
        if (!m_MyAbilities.contains(slot->abilityName))
            add(m_MyAbilities, slot->abilityName, [&](AbilityBase& ability) { ability.SetVariables(*slot); });
    for (const SignatureMoveAbility* slot : {&own.m_SigMoveAbility1, &own.m_SigMoveAbility2, &own.m_SigMoveAbility3})
        add(m_MySigMoveAbilities, slot->abilityName, [&](AbilityBase& ability) { ability.SetVariablesSigMove(*slot); });

    m_StunAbility = Fresh(eCharacterAbility::STUN_LOW_HEALTH);
    m_TauntAbility = Fresh(eCharacterAbility::ENERGY_GAIN_TAUNT);
    ForEachAbility([this](AbilityBase& ability) {
        ability.Init(this);
        ability.ModifyAbilityParams();
        ability.SetProbabilities(robot->m_characterRarity);
    });
    for (const auto& [group, isNodeAbility] : own.m_taughtAbilities) AddDynamicAbility(*group, isNodeAbility);
}

void Contender::AdjustAbilitiesForSynergy() {
    ForEachAbility([this](AbilityBase& ability) {
        ability.ResetSynergyVariables();
        ability.AdjustSynergyDuration(m_AbilityDurationSynergy);
        ability.AdjustSynergyProbability(m_AbilityProbabilitySynergy * abilityChance);
        ability.AdjustSynergyParam(m_AbilityPowerSynergy);
        ability.AdjustSynergyAll(m_AbilityProficiencySynergy);
        if (ability.GetIsBuff()) {
            ability.AdjustSynergyDuration(m_BuffDurationSynergy);
            ability.AdjustSynergyProbability(m_BuffProbabilitySynergy);
            ability.AdjustSynergyParam(m_BuffPowerSynergy);
            ability.AdjustSynergyAll(m_BuffProficiencySynergy);
        } else if (ability.GetIsDeBuff()) {
            ability.AdjustSynergyDuration(m_DebuffDurationSynergy);
            ability.AdjustSynergyProbability(m_DebuffProbabilitySynergy);
            ability.AdjustSynergyParam(m_DebuffPowerSynergy);
            ability.AdjustSynergyAll(m_DebuffProficiencySynergy);
        }
        ability.AdjustSynergyAll(SynergyOfKind(ability.m_eAbilityType));
        ability.AdjustSynergyAll(SynergyOfTrigger(ability.m_eTriggerType));
    });
}

float Contender::SynergyOfKind(eAbilityCategoryType category) const {
    AbilityKind::Boost boost = AbilityKind::Of(category).strength;
    return boost ? this->*boost : 1;
}

float Contender::SynergyOfTrigger(eAbilityTriggerType trigger) const {
    AbilityKind::Boost boost = AbilityKind::BoostOf(trigger);
    return boost ? this->*boost : 1;
}

Ptr<AbilityBase> Contender::GetAbilityByKey(eCharacterAbility key) const {
    if (key == eCharacterAbility::STUN_LOW_HEALTH) return m_StunAbility;
    if (key == eCharacterAbility::ENERGY_GAIN_TAUNT) return m_TauntAbility;
    const Ptr<AbilityBase>* ability = m_MyAbilities.Find(key);
    return ability ? *ability : Ptr<AbilityBase>();
}

Ptr<AbilityBase> Contender::GetSigMoveAbilityByKey(eCharacterAbility key) const {
    const Ptr<AbilityBase>* ability = m_MySigMoveAbilities.Find(key);
    return ability ? *ability : Ptr<AbilityBase>();
}

Ptr<AbilityBase> Contender::GetAbilityByCategory(eAbilityCategoryType category) const {
    for (const auto* list : {&m_MyAbilities, &m_MySigMoveAbilities})
        for (const auto& [id, ability] : *list)
            if (ability->IsActive() && ability->m_eAbilityType == category) return ability;
    return {};
}

std::vector<Ptr<AbilityBase>> Contender::getActiveAbilities() const {
    std::vector<Ptr<AbilityBase>> active;
    for (const auto* list : {&m_MyAbilities, &m_MySigMoveAbilities})
        for (const auto& [id, ability] : *list)
            if (ability->IsActive()) active.push_back(ability);
    return active;
}

std::vector<Ptr<AbilityBase>> Contender::getActiveAbilities(eAbilityCategoryType category) const {
    auto active = getActiveAbilities();
    std::erase_if(active, [=](auto& ability) { return ability->m_eAbilityType != category; });
    return active;
}

float Contender::WithAbilities(eAbilityCategoryType category, float number) const {
    for (const auto& ability : getActiveAbilities(category)) number *= ability->Factor();
    return number;
}

bool Contender::GetAbilityActive(eCharacterAbility key) const {
    Ptr<AbilityBase> ability = GetAbilityByKey(key);
    return ability && ability->IsActive();
}

std::vector<Ptr<AbilityBase>> Contender::GetDynamicAbilities() const {
    std::vector<Ptr<AbilityBase>> dynamic;
    for (const auto& [id, ability] : m_MyAbilities)
        if (ability->m_nodeDynamicCount > 0 || ability->m_episodeDynamicCount > 0) dynamic.push_back(ability);
    return dynamic;
}

// An ability that a map or its node gives replaces the robot's own, except for passive and power abilities.
static bool GivesWay(const AbilityBase& own) {
    return !own.isPassive && !own.isPowerAbility && own.m_nodeDynamicCount + own.m_episodeDynamicCount == 0;
}

void Contender::AddDynamicAbility(const DynamicAbilityGroup& group, bool isNodeAbility) {
    const Ptr<AbilityBase>* own = m_MyAbilities.Find(group.m_ability);
    Ptr<AbilityBase> ability = own ? *own : Ptr<AbilityBase>();
    if (!ability || GivesWay(*ability)) {
        ability = Fresh(group.m_ability);
        if (!ability) return;
        ability->SetVariables({group.m_ability, group.m_abilityTrigger, group.m_onOppSuccess, {}, {}});
        if (IsCharacterTypeTrigger(group.m_abilityTrigger)) ability->SetVariablesCharTypeTrigger();
        ability->Init(this);
        ability->ModifyAbilityParams();
        ability->SetDynamicProbability();
        m_MyAbilities[group.m_ability] = ability;
    }
    ++(isNodeAbility ? ability->m_nodeDynamicCount : ability->m_episodeDynamicCount);
}
