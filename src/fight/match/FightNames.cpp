#include "fight/match/FightNames.h"

#include <fmt/format.h>

#include "config/Localization.h"
#include "core/Arenas.h"
#include "core/CharacterTypes.h"
#include "core/GameTypes.h"
#include "core/MatchTypes.h"
#include "core/ProgressionTypes.h"
#include "fight/match/MatchKinds.h"
#include "robots/RobotTexts.h"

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
    return FightNames::GetNodeRequirementGender(isMale ? eMoveGender::MALE_ONLY : eMoveGender::FEMALE_ONLY, false);
}

std::string FightNames::GetGameplayEnhancementTip(eEnhancementType type, float value, eEnhancementPlayer player) {
    return FormatText(GetGameplayEnhancementTip(fmt::format("k_{}{}", NameOf(type), value < 1 ? "_R" : "")),
                      FightNames::GetGameplayEnhancementValuePercent(value),
                      FightNames::GetEnhancementPlayerTypeString(player));
}
std::string FightNames::GetGameplayEnhancementTip(const std::string& key) {
    return FormatText("{0}: {1}", Localize(key + "_TITLE"), Localize(key));
}

std::string FightNames::GetModeName(eGameMode mode) {
    static constexpr NameKey<eGameMode> keys[] = {
        {eGameMode::STORY_MODE, "k_MODE_STORY"},
        {eGameMode::PVE_EVENT, "k_MODE_PVE_EVENT"},
        {eGameMode::PVP_DEFENSE, "k_MODE_PVP_DEFENSE"},
        {eGameMode::PVP_EVENT, "k_MODE_PVP_EVENT"},
        {eGameMode::PVP_RIVAL, "k_MODE_PVP_RIVAL"},
        {eGameMode::QUEST, "k_MODE_QUEST"},
        {eGameMode::ALLIANCE_EVENT, "k_MODE_ALLIANCE_EVENTS"},
        {eGameMode::ALLIANCE_RIVAL, "k_MODE_ALLIANCE_RIVAL"},
        {eGameMode::ALLIANCE_WAR, "k_MODE_ALLIANCE_WAR"},
        // The key is misspelt in the texts, too.
        {eGameMode::ALLIANCE_SEASONS, "k_MDOE_ALLIANCE_SEASONS"},
    };
    return NameIn(keys, mode);
}

std::string FightNames::GetFightTypeOnly(eFightType type) {
    static constexpr NameKey<eFightType> keys[] = {
        {eFightType::FIGHT_1v1, "k_FIGHT_TYPE_1v1_ONLY"},
        {eFightType::FIGHT_1v1_TITLE, "k_FIGHT_TYPE_1v1_TITLE_ONLY"},
        {eFightType::FIGHT_TAG, "k_FIGHT_TYPE_TAG_ONLY"},
        {eFightType::FIGHT_TAG_TITLE, "k_FIGHT_TYPE_TAG_TITLE_ONLY"},
        {eFightType::FIGHT_3v3, "k_FIGHT_TYPE_3v3_ONLY"},
        {eFightType::FIGHT_1v1_MODIFIED, "k_FIGHT_TYPE_1v1_MODIFIED_ONLY"},
        {eFightType::FIGHT_TITLE_MODIFIED, "k_FIGHT_TYPE_TITLE_MODIFIED_ONLY"},
        {eFightType::FIGHT_SURPRISE, "k_FIGHT_TYPE_SURPRISE_ONLY"},
        {eFightType::FIGHT_HANDICAP, "k_FIGHT_TYPE_TAG_HANDICAP_ONLY"},
        {eFightType::FIGHT_2v2_MIX_TAG, "k_FIGHT_TYPE_MIXED_TAG_ONLY"},
    };
    return NameIn(keys, type);
}

std::string FightNames::GetMatchFightName(eFightType type) {
    static constexpr NameKey<eFightType> keys[] = {
        {eFightType::FIGHT_TAG, "k_MATCH_TAG_2V2_TITLE"},
        {eFightType::FIGHT_TAG_TITLE, "k_MATCH_TAG_2V2_TITLE"},
        {eFightType::FIGHT_3v3_TAG, "k_MATCH_TAG_3V3_TITLE"},
        {eFightType::FIGHT_3v3_TAG_TITLE, "k_MATCH_TAG_3V3_TITLE"},
        {eFightType::FIGHT_HANDICAP, "k_MATCH_HANDICAP_TITLE"},
        {eFightType::FIGHT_1v3_HANDICAP, "k_MATCH_HANDICAP_TITLE"},
        {eFightType::FIGHT_2v3_HANDICAP, "k_MATCH_HANDICAP_TITLE"},
        {eFightType::FIGHT_2v2_MIX_TAG, "k_MATCH_TAG_MIX_TITLE"},
    };
    return NameIn(keys, type);
}

std::string FightNames::GetMatchFightInfo(eFightType type) {
    static constexpr NameKey<eFightType> keys[] = {
        {eFightType::FIGHT_TAG, "k_MATCH_TAG_INFO"},
        {eFightType::FIGHT_TAG_TITLE, "k_MATCH_TAG_INFO"},
        {eFightType::FIGHT_3v3_TAG, "k_MATCH_TAG_INFO"},
        {eFightType::FIGHT_3v3_TAG_TITLE, "k_MATCH_TAG_INFO"},
        {eFightType::FIGHT_HANDICAP, "k_MATCH_HANDICAP_1V2_INFO"},
        {eFightType::FIGHT_1v3_HANDICAP, "k_MATCH_HANDICAP_1V3_INFO"},
        {eFightType::FIGHT_2v3_HANDICAP, "k_MATCH_HANDICAP_2V3_INFO"},
        {eFightType::FIGHT_2v2_MIX_TAG, "k_MATCH_TAG_MIX_INFO"},
    };
    return NameIn(keys, type);
}

std::string FightNames::GetMatchTypeName(eMatchType type) {
    const MatchKind* kind = MatchKind::Of(type, eArenaType::NONE);
    return kind ? kind->Title() : std::string();
}
std::string FightNames::GetMatchTypeInfo(eMatchType type, eArenaType arena) {
    const MatchKind* kind = MatchKind::Of(type, arena);
    return kind ? kind->Info() : std::string();
}

std::string FightNames::GetGameplayActionName(eGameplayAction action) {
    static constexpr NameKey<eGameplayAction> keys[] = {
        {eGameplayAction::CHARGE_BLOCKED, "k_GAMEPLAY_NOTIFICATION_CH_BLOCKED"},
        {eGameplayAction::CHARGE_INTERRUPT, "k_GAMEPLAY_NOTIFICATION_CH_INTERRUPT"},
        {eGameplayAction::SPECIAL_BLOCKED, "k_GAMEPLAY_NOTIFICATION_SP_BLOCKED"},
        {eGameplayAction::SPECIAL_INTERRUPT, "k_GAMEPLAY_NOTIFICATION_SP_INTERRUPT"},
        {eGameplayAction::TAUNT_INIT, "k_GAMEPLAY_NOTIFICATION_TAUNT_START"},
        {eGameplayAction::TAUNT_INTERRUPT, "k_GAMEPLAY_NOTIFICATION_TAUNT_INTERRUPT"},
        {eGameplayAction::PARRY, "k_PARRY"},
        {eGameplayAction::REVERSAL, "k_REVERSAL"},
        {eGameplayAction::DODGE, "k_DODGE"},
        {eGameplayAction::ABILITY_RESIST, "k_GAMEPLAY_NOTIFICATION_ABILITY_RESIST"},
    };
    return NameIn(keys, action);
}

namespace {
std::string Requirement(bool gate, const std::string& what) {
    return Localize(gate ? "k_NODE_REQ_GENERIC_GATE" : "k_NODE_REQ_GENERIC", what);
}
}  // namespace

std::string FightNames::GetNodeRequirementRarity(const std::vector<eRarity>& list, bool gate) {
    return Requirement(gate, RobotTexts::GetRarityNameMultiple(list));
}
std::string FightNames::GetNodeRequirementOverdrive(const std::vector<eRarity>& list, bool gate) {
    return Localize(gate ? "k_NODE_REQ_HEADLINER_OD_GATE" : "k_NODE_REQ_HEADLINER_OD",
                    RobotTexts::GetRarityNameMultiple(list));
}
std::string FightNames::GetNodeRequirementClass(const std::vector<eCharacterColors>& list, bool gate) {
    return Requirement(gate, RobotTexts::GetClassNameMutiple(list));
}
std::string FightNames::GetNodeRequirementShow(const std::vector<eShowType>& list, bool gate) {
    return Requirement(gate, RobotTexts::GetShowTypeMutiple(list));
}
std::string FightNames::GetNodeRequirementCharacter(const std::vector<eCharacterNames>& list, bool gate,
                                                    bool matchExactCharacter) {
    return Localize(gate ? "k_NODE_REQ_HEADLINER_GATE" : "k_NODE_REQ_HEADLINER",
                    RobotTexts::GetCharacterNameWithClassMultiple(list, matchExactCharacter));
}
std::string FightNames::GetNodeRequirementGender(eMoveGender gender, bool gate) {
    // A text of its own, because the general text would say "Needs: Male".
    if (!gate) return Localize(gender == eMoveGender::FEMALE_ONLY ? "k_NODE_REQ_FEMALE" : "k_NODE_REQ_MALE");
    return Requirement(gate, RobotTexts::GetGenderName(gender));
}

namespace {
std::string OfGender(eFightGender gender, const std::string& what) {
    if (gender == eFightGender::MIX) return what;
    bool isFemale = gender == eFightGender::FEMALE;
    return RobotTexts::GetGenderName(isFemale ? eMoveGender::FEMALE_ONLY : eMoveGender::MALE_ONLY) + " " + what;
}
}  // namespace

std::string FightNames::GetFightNodeRequirementRarity(const std::vector<eRarity>& list, eFightGender gender) {
    return Requirement(false, OfGender(gender, RobotTexts::GetRarityNameMultiple(list)));
}
std::string FightNames::GetFightNodeRequirementOverdrive(const std::vector<eRarity>& list, eFightGender gender) {
    return Localize("k_NODE_REQ_HEADLINER_OD", OfGender(gender, RobotTexts::GetRarityNameMultiple(list)));
}
std::string FightNames::GetFightNodeRequirementClass(const std::vector<eCharacterColors>& list, eFightGender gender) {
    return Requirement(false, OfGender(gender, RobotTexts::GetClassNameMutiple(list)));
}
std::string FightNames::GetFightNodeRequirementShow(const std::vector<eShowType>& list, eFightGender gender) {
    return Requirement(false, OfGender(gender, RobotTexts::GetShowTypeMutiple(list)));
}

std::string FightNames::GetEnhancementPlayerTypeString(eEnhancementPlayer player) {
    return Localize(player == eEnhancementPlayer::PLAYER ? "k_ENHANCE_PLAYER_ONLY"
                    : player == eEnhancementPlayer::AI   ? "k_ENHANCE_OPPONENT_ONLY"
                                                         : "k_ENHANCE_BOTH");
}
std::string FightNames::GetGameplayEnhancementValuePercent(float value) {
    return FormatText("{0:0.#}", (value < 1 ? 1 - value : value - 1) * 100);
}
std::string FightNames::GetGameplayEnhancementTitle(eEnhancementType type, float value) {
    return Localize(fmt::format("k_{}{}_TITLE", NameOf(type), value < 1 ? "_R" : ""));
}
std::string FightNames::GetGameplayEnhancementDesc(eEnhancementType type, float value, eEnhancementPlayer player) {
    return Localize(fmt::format("k_{}{}", NameOf(type), value < 1 ? "_R" : ""),
                    GetGameplayEnhancementValuePercent(value), GetEnhancementPlayerTypeString(player));
}
