#include "fight/match/FightNames.h"

#include <fmt/format.h>

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "fight/fighter/AbilityBase.h"
#include "types/AbilityTypes.h"
#include "types/CharacterTypes.h"
#include "types/MatchTypes.h"
#include "types/ProgressionTypes.h"

std::string FightNames::GetFightType(eFightType type) {
    using enum eFightType;
    switch (type) {
        case FIGHT_1v1:
            return Localize("k_FIGHT_TYPE_1v1");
        case FIGHT_1v1_TITLE:
            return Localize("k_FIGHT_TYPE_1v1_TITLE");
        case FIGHT_TAG:
        case FIGHT_HANDICAP:
        case FIGHT_2v2_MIX_TAG:
            return Localize("k_FIGHT_TYPE_TAG");
        case FIGHT_TAG_TITLE:
            return Localize("k_FIGHT_TYPE_TAG_TITLE");
        case FIGHT_3v3:
            return Localize("k_FIGHT_TYPE_3v3");
        case FIGHT_1v1_MODIFIED:
            return Localize("k_FIGHT_TYPE_1v1_MODIFIED");
        case FIGHT_TITLE_MODIFIED:
            return Localize("k_FIGHT_TYPE_TITLE_MODIFIED");
        case FIGHT_SURPRISE:
            return Localize("k_FIGHT_TYPE_SURPRISE");
        default:
            return {};
    }
}

std::string FightNames::GetNodeRequirementGender(eFightGender gender) {
    if (gender == eFightGender::MIX) return Localize("k_NODE_REQ_MIX");
    const bool isMale = gender == eFightGender::MALE;
    return GameVariables::GetNodeRequirementGender(isMale ? eMoveGender::MALE_ONLY : eMoveGender::FEMALE_ONLY, false);
}

std::string FightNames::GetGameplayEnhancementTip(eEnhancementType type, float value, eEnhancementPlayer player) {
    return FormatText(GetGameplayEnhancementTip(fmt::format("k_{}{}", NameOf(type), value < 1 ? "_R" : "")),
                      GameVariables::GetGameplayEnhancementValuePercent(value),
                      GameVariables::GetEnhancementPlayerTypeString(player));
}
std::string FightNames::GetGameplayEnhancementTip(const std::string& key) {
    return FormatText("{0}: {1}", Localize(key + "_TITLE"), Localize(key));
}

// What has no words for such a trigger is told as after any other.
std::string FightNames::GetAbilityEffect(bool useSynergy, const RobotStats& stats, const AbilityBase& ability,
                                         const EnhancementData* enhancement) {
    using enum eAbilityTriggerType;
    const eAbilityTriggerType trigger = ability.m_eTriggerType;
    const bool isPassive = trigger == PASSIVE || (trigger >= START_1STAR && trigger <= START_UNDERGROUND),
               isDuringMove = (trigger >= INIT_ALL && trigger <= INIT_SIGNATURE) || trigger == INIT_SUPER;
    std::string text;
    if (isPassive) text = GameVariables::GetGameplayAbilityPassiveDesc(useSynergy, stats, ability, enhancement);
    if (isDuringMove) text = GameVariables::GetGameplayAbilityDesc(useSynergy, stats, ability, true, enhancement);
    return text.empty() ? GameVariables::GetGameplayAbilityDesc(useSynergy, stats, ability, false, enhancement) : text;
}
