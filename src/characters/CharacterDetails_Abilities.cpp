#include "characters/CharacterDetails.h"
#include "fight/fighter/AbilityBase.h"
#include "fight/fighter/AbilityCollection.h"
#include "fight/fighter/AbilityKinds.h"
#include "fight/fighter/DynamicAbility.h"
#include "fight/moves/CardTypes.h"

// Which abilities a robot brings into a fight, and their numbers.

namespace {

bool IsCharacterTypeTrigger(eAbilityTriggerType trigger) {
    return trigger >= eAbilityTriggerType::START_1STAR && trigger <= eAbilityTriggerType::START_UNDERGROUND;
}

Ptr<AbilityBase> Fresh(eCharacterAbility id) { return AbilityCollection::Instance().GetAbility(id, true); }

}  // namespace

void CharacterDetails::InitializeCharAbilities() {
    m_MyAbilities.clear();
    m_MySigMoveAbilities.clear();
    auto add = [](auto& list, eCharacterAbility id, auto setUp) {
        if (id == eCharacterAbility::NONE) return;
        if (Ptr<AbilityBase> ability = Fresh(id)) setUp(*ability), list[id] = ability;
    };

    add(m_MyAbilities, m_SignatureAbility.abilityName, [&](AbilityBase& ability) {
        ability.SetVariablesPowerAbility(m_SignatureAbility, m_PowerParam, m_PowerDuration, m_PowerCountMax);
    });
    if (m_OverDriveLevel > 0)
        add(m_MyAbilities, m_PassiveAbility.abilityName,
            [](AbilityBase& ability) { ability.SetVariablesPassiveAbility(); });
    for (const SharedAbility* slot :
         {&m_SharedAbility1, &m_SharedAbility2, &m_SharedAbility3, &m_SharedAbility4, &m_SharedAbility5})
        if (!m_MyAbilities.contains(slot->abilityName))
            add(m_MyAbilities, slot->abilityName, [&](AbilityBase& ability) { ability.SetVariables(*slot); });
    for (const SignatureMoveAbility* slot : {&m_SigMoveAbility1, &m_SigMoveAbility2, &m_SigMoveAbility3})
        add(m_MySigMoveAbilities, slot->abilityName, [&](AbilityBase& ability) { ability.SetVariablesSigMove(*slot); });

    m_StunAbility = Fresh(eCharacterAbility::STUN_LOW_HEALTH);
    m_TauntAbility = Fresh(eCharacterAbility::ENERGY_GAIN_TAUNT);
    RefreshCharAbilities();
}

void CharacterDetails::RefreshCharAbilities() {
    ForEachAbility([this](AbilityBase& ability) {
        ability.Init(this);
        ability.ModifyAbilityParams();
        ability.SetProbabilities(m_characterRarity);
    });
}

void CharacterDetails::ResetAbilities() {
    ForEachAbility([](AbilityBase& ability) { ability.ResetAbility(); });
}

void CharacterDetails::AdjustAbilitiesForSynergy() {
    ForEachAbility([this](AbilityBase& ability) {
        ability.ResetSynergyVariables();
        ability.AdjustSynergyDuration(m_AbilityDurationSynergy);
        ability.AdjustSynergyProbability(m_AbilityProbabilitySynergy * ClassBonusOnAbilities());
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

float CharacterDetails::SynergyOfKind(eAbilityCategoryType category) const {
    AbilityKind::Boost boost = AbilityKind::Of(category).strength;
    return boost ? this->*boost : 1;
}

float CharacterDetails::SynergyOfTrigger(eAbilityTriggerType trigger) const {
    AbilityKind::Boost boost = AbilityKind::BoostOf(trigger);
    return boost ? this->*boost : 1;
}

Ptr<AbilityBase> CharacterDetails::GetAbilityByKey(eCharacterAbility key) const {
    if (key == eCharacterAbility::STUN_LOW_HEALTH) return m_StunAbility;
    if (key == eCharacterAbility::ENERGY_GAIN_TAUNT) return m_TauntAbility;
    const Ptr<AbilityBase>* ability = m_MyAbilities.Find(key);
    return ability ? *ability : Ptr<AbilityBase>();
}

Ptr<AbilityBase> CharacterDetails::GetSigMoveAbilityByKey(eCharacterAbility key) const {
    const Ptr<AbilityBase>* ability = m_MySigMoveAbilities.Find(key);
    return ability ? *ability : Ptr<AbilityBase>();
}

Ptr<AbilityBase> CharacterDetails::GetAbilityByCategory(eAbilityCategoryType category) const {
    for (const auto* list : {&m_MyAbilities, &m_MySigMoveAbilities})
        for (const auto& [id, ability] : *list)
            if (ability->IsActive() && ability->m_eAbilityType == category) return ability;
    return {};
}

std::vector<Ptr<AbilityBase>> CharacterDetails::getActiveAbilities() const {
    std::vector<Ptr<AbilityBase>> active;
    for (const auto* list : {&m_MyAbilities, &m_MySigMoveAbilities})
        for (const auto& [id, ability] : *list)
            if (ability->IsActive()) active.push_back(ability);
    return active;
}

std::vector<Ptr<AbilityBase>> CharacterDetails::getActiveAbilities(eAbilityCategoryType category) const {
    auto active = getActiveAbilities();
    std::erase_if(active, [=](auto& ability) { return ability->m_eAbilityType != category; });
    return active;
}

float CharacterDetails::WithAbilities(eAbilityCategoryType category, float number) const {
    for (const auto& ability : getActiveAbilities(category)) number *= ability->Factor();
    return number;
}

bool CharacterDetails::GetAbilityActive(eCharacterAbility key) const {
    Ptr<AbilityBase> ability = GetAbilityByKey(key);
    return ability && ability->IsActive();
}

std::vector<Ptr<AbilityBase>> CharacterDetails::GetDynamicAbilities() const {
    std::vector<Ptr<AbilityBase>> dynamic;
    for (const auto& [id, ability] : m_MyAbilities)
        if (ability->m_nodeDynamicCount > 0 || ability->m_episodeDynamicCount > 0) dynamic.push_back(ability);
    return dynamic;
}

void CharacterDetails::AddDynamicAbility(const Ptr<DynamicAbilityGroup>& group, bool isNodeAbility) {
    if (!group || group->m_ability == eCharacterAbility::NONE) return;
    Ptr<AbilityBase> ability = GetAbilityByKey(group->m_ability);
    if (!ability) {
        ability = Fresh(group->m_ability);
        if (!ability) return;
        ability->SetVariables({group->m_ability, group->m_abilityTrigger, group->m_onOppSuccess, {}, {}});
        if (IsCharacterTypeTrigger(group->m_abilityTrigger)) ability->SetVariablesCharTypeTrigger();
        ability->Init(this);
        ability->ModifyAbilityParams();
        ability->SetDynamicProbability();
        m_MyAbilities[group->m_ability] = ability;
    }
    ++(isNodeAbility ? ability->m_nodeDynamicCount : ability->m_episodeDynamicCount);
}
