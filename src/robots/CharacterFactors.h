#pragma once

struct CharacterEnhancements {
    float m_enhanceBlock = 1;
    float m_enhanceCriticalRate = 1, m_enhanceCriticalDamage = 1, m_enhanceCriticalDamageMiss = 1;
    float m_enhanceEnergy = 1;
    float m_enhanceDamageCharType = 1, m_enhanceDamageAll = 1, m_enhanceDamageT2T = 1, m_enhanceDamageCharge = 1;
    float m_enhanceDamageSpecial = 1, m_enhanceDamageSignature = 1, m_enhanceDamageSuper = 1;
    bool m_enhanceDamageFocus = false, m_enhanceCriticalDamageFocus = false;
};

// How the team's synergies change a robot's abilities, and the AI that it fights.
struct CharacterSynergyFactors {
    float m_AbilityDurationSynergy = 1, m_AbilityProbabilitySynergy = 1;
    float m_AbilityPowerSynergy = 1, m_AbilityProficiencySynergy = 1;
    float m_BuffDurationSynergy = 1, m_BuffProbabilitySynergy = 1;
    float m_BuffPowerSynergy = 1, m_BuffProficiencySynergy = 1;
    float m_DebuffDurationSynergy = 1, m_DebuffProbabilitySynergy = 1;
    float m_DebuffPowerSynergy = 1, m_DebuffProficiencySynergy = 1;

    float m_HealthAbilityBoostSynergy = 1, m_EnergyAbilityBoostSynergy = 1;
    float m_CriticalAbilityBoostSynergy = 1, m_DamageAbilityBoostSynergy = 1;
    float m_StrikeAbilityBoostSynergy = 1, m_ChargeAbilityBoostSynergy = 1;
    float m_SpecialMoveAbilityBoostSynergy = 1, m_SignatureMoveAbilityBoostSynergy = 1;
    float m_BleedAbilityBoostSynergy = 1, m_NoReverseBoostSynergy = 1;
    float m_CriticalNextBoostSynergy = 1, m_RandomAbilityBoostSynergy = 1;
    float m_HeavyAttackBasedAbilityBoostSynergy = 1, m_LightAttackBasedAbilityBoostSynergy = 1;
    float m_CrossAttackBasedAbilityBoostSynergy = 1, m_JabAttackBasedAbilityBoostSynergy = 1;
    float m_ReduceOppStatAbilityBoostSynergy = 1;

    float m_AIBlockReduceSynergy = 0, m_AIDifficultyReduceSynergy = 0;  // 0.1 stands for 10 % less

    bool operator==(const CharacterSynergyFactors&) const = default;
};
