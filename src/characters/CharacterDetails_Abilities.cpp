#include "characters/CharacterDetails.h"
#include "fight/fighter/AbilityBase.h"
#include "fight/moves/CardTypes.h"

// The abilities join when their catalogue is there; until then robots fight without any.

void CharacterDetails::InitializeCharAbilities() {}
void CharacterDetails::RefreshCharAbilities() {}
void CharacterDetails::ResetAbilities() {}
void CharacterDetails::CheckForAbilityTriggers(int, eAbilityTriggerType, bool, float, bool) {}
void CharacterDetails::CheckSignatureMoveAbilityTrigger(int, eMyButton, bool, bool, float) {}
void CharacterDetails::CheckSignatureMoveAbilityTriggerZELT(int, CharacterState, bool, bool, float) {}
void CharacterDetails::AbilitiesUpdate(int) {}
void CharacterDetails::CheckForPowerTriggerTimeInterval() {}
bool CharacterDetails::getHasTimeIntervalAbility() const { return false; }
bool CharacterDetails::getHasTimeIntervalPowerAbility() const { return false; }
void CharacterDetails::CheckForPowerEpisodeIndex(eGameMode, int) {}
void CharacterDetails::CheckForPowerFightIndex(eGameMode, int) {}
void CharacterDetails::EnhanceAbilities(const EnhancementData*) {}
void CharacterDetails::AdjustAbilitiesForSynergy() {}
Ptr<AbilityBase> CharacterDetails::GetAbilityByKey(eCharacterAbility) const { return {}; }
Ptr<AbilityBase> CharacterDetails::GetSigMoveAbilityByKey(eCharacterAbility) const { return {}; }
Ptr<AbilityBase> CharacterDetails::GetAbilityByCategory(eAbilityCategoryType) const { return {}; }
std::vector<Ptr<AbilityBase>> CharacterDetails::getActiveAbilities() const { return {}; }
bool CharacterDetails::GetAbilityActive(eCharacterAbility) const { return false; }
std::vector<Ptr<AbilityBase>> CharacterDetails::GetDynamicAbilities() const { return {}; }
eAbilityCategoryType CharacterDetails::getDeckAbility() const { return {}; }
eMoveType CharacterDetails::getMoveTriggerPref() const { return eMoveType::MAX; }
eMoveType CharacterDetails::getMoveTriggerPrefOpp() const { return eMoveType::MAX; }
void CharacterDetails::AddDynamicAbility(const Ptr<DynamicAbilityGroup>&, bool) {}
void CharacterDetails::RemoveDynamicAbility(const Ptr<DynamicAbilityGroup>&, bool) {}
void CharacterDetails::CancelSpecificAbility(int, eAbilityCategoryType) {}
void CharacterDetails::CancelDebuffAbilities(int) {}
void CharacterDetails::CancelBuffAbilities(int) {}
void CharacterDetails::CancelAllAbilitiesOnTagOut() {}
void CharacterDetails::CancelDebuffAbilitiesOnTagOut() {}
bool CharacterDetails::didAbilityResist(eAbilityCategoryType, int) { return false; }
bool CharacterDetails::attemptTriggerStunAbility(int) { return false; }
void CharacterDetails::TriggerTauntEnergyGainAbility(int) {}
void CharacterDetails::TriggerSignatureAbility(int) {}
void CharacterDetails::SetTimeForSignatureAbilityTrigger(int, float) {}
void CharacterDetails::ResetPityValueForAbilities(int) {}
Ptr<AbilityBase> CharacterDetails::GetSignatureAbilityByButton(eMyButton) const { return {}; }
void CharacterDetails::SetStealSignatureAbility(const SignatureMoveAbility&) {}
void CharacterDetails::ApplyCardAndCharDamage(float& damage, bool& applied) const {
    applied = true;
    damage *= m_DamageClassBonus;
}
void CharacterDetails::ApplyBoosts(bool) {}
void CharacterDetails::ApplyBoostsOnStat_RoundBased(const Ptr<OwnedBoostInfo>&) {}
void CharacterDetails::RemoveBoostsOnStat_RoundBased() {}
