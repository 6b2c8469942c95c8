#include "config/GameVariables.h"
#include "config/Localization.h"
#include "fight/match/MatchKinds.h"
#include "player/items/ItemInfo.h"
#include "robots/CharMasterCollection.h"
#include "types/Arenas.h"
#include "types/CharacterTypes.h"
#include "types/GameTypes.h"
#include "types/ItemCategory.h"
#include "types/ItemTypes.h"
#include "types/MatchTypes.h"
#include "types/ProgressionTypes.h"
#include "types/ShowTypes.h"
#include "types/SynergyTypes.h"
#include "types/VersusMode.h"

namespace {

template <class E>
struct Key {
    E value;
    const char* key;
};

// Empty for a value that is not in the table.
template <class E, std::size_t N>
std::string NameIn(const Key<E> (&table)[N], E value) {
    for (const Key<E>& row : table)
        if (row.value == value) return Localize(row.key);
    return {};
}

template <class E>
std::string NameAll(const std::vector<E>& list, std::string (*name)(E)) {
    std::vector<std::string> names;
    for (E value : list) names.push_back(name(value));
    return Join(names, " / ");
}

Ptr<CharacterDetails> Lowest(eCharacterNames name, bool createNew, bool excludeDisabled) {
    return CharMasterCollection::Instance().GetCharacterOfLowestRarity(name, createNew, excludeDisabled);
}

}  // namespace

// ---- modes, fights and matches ----

std::string GameVariables::GetModeName(eGameMode mode) {
    static constexpr Key<eGameMode> keys[] = {
        {eGameMode::STORY_MODE, "k_MODE_STORY"},
        {eGameMode::PVE_EVENT, "k_MODE_PVE_EVENT"},
        {eGameMode::PVP_DEFENSE, "k_MODE_PVP_DEFENSE"},
        {eGameMode::PVP_EVENT, "k_MODE_PVP_EVENT"},
        {eGameMode::PVP_RIVAL, "k_MODE_PVP_RIVAL"},
        {eGameMode::QUEST, "k_MODE_QUEST"},
        {eGameMode::ALLIANCE_EVENT, "k_MODE_ALLIANCE_EVENTS"},
        {eGameMode::ALLIANCE_RIVAL, "k_MODE_ALLIANCE_RIVAL"},
        {eGameMode::ALLIANCE_SEASONS, "k_MDOE_ALLIANCE_SEASONS"},  // the text tables of the services spell it so
    };
    return NameIn(keys, mode);
}

std::string GameVariables::GetFightTypeOnly(eFightType type) {
    static constexpr Key<eFightType> keys[] = {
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

std::string GameVariables::GetMatchFightName(eFightType type) {
    static constexpr Key<eFightType> keys[] = {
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

std::string GameVariables::GetMatchFightInfo(eFightType type) {
    static constexpr Key<eFightType> keys[] = {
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

std::string GameVariables::GetMatchTypeName(eMatchType type) {
    const MatchKind* kind = MatchKind::Of(type, eArenaType::NONE);
    return kind ? kind->Title() : std::string();
}
std::string GameVariables::GetMatchTypeInfo(eMatchType type, eArenaType arena) {
    const MatchKind* kind = MatchKind::Of(type, arena);
    return kind ? kind->Info() : std::string();
}

std::string GameVariables::GetGameplayActionName(eGameplayAction action) {
    static constexpr Key<eGameplayAction> keys[] = {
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

// ---- robots ----

std::string GameVariables::GetRarityName(eRarity rarity) {
    bool named = rarity > eRarity::NONE && rarity < eRarity::MAX;
    return named ? Localize("k_RARITY_" + std::string(NameOf(rarity))) : std::string();
}
std::string GameVariables::GetClassName(eCharacterColors color) {
    if (color == eCharacterColors::TRANSPERENT) return Localize("k_CLASS_BASIC");
    bool named = color > eCharacterColors::TRANSPERENT && color < eCharacterColors::MAX;
    return named ? Localize("k_CLASS_" + std::string(NameOf(color))) : std::string();
}
// The shows of a season too: a place of the map may ask for them.
std::string GameVariables::GetShowTypeName(eShowType type) {
    bool named = type >= eShowType::ANNIVERSARY ? type < eShowType::MAX
                                                : type >= eShowType::DUVIZIRUD && type <= eShowType::LEGENDS;
    return named ? Localize("k_SHOW_" + std::string(NameOf(type))) : std::string();
}
std::string GameVariables::GetRarityNameMultiple(const std::vector<eRarity>& list) {
    return NameAll(list, GetRarityName);
}
std::string GameVariables::GetClassNameMutiple(const std::vector<eCharacterColors>& list) {
    return NameAll(list, GetClassName);
}
std::string GameVariables::GetShowTypeMutiple(const std::vector<eShowType>& list) {
    return NameAll(list, GetShowTypeName);
}

std::string GameVariables::GetGenderName(eMoveGender gender) {
    return Localize(gender == eMoveGender::FEMALE_ONLY ? "k_SQUAD_GENDER_FEMALE" : "k_SQUAD_GENDER_MALE");
}

std::string GameVariables::GetCharacterName(eCharacterNames name) {
    auto robot = Lowest(name, true, false);
    return robot ? robot->GetNameDisplay() : std::string(NameOf(name));
}
std::string GameVariables::GetCharacterNameWithClass(eCharacterNames name, bool matchExactCharacter) {
    auto robot = Lowest(name, false, true);
    if (!robot) return std::string(NameOf(name));
    return robot->GetNameDisplay() + (matchExactCharacter ? " " + GetClassNameByCharacter(name) : "");
}
std::string GameVariables::GetClassNameByCharacter(eCharacterNames name) {
    auto robot = Lowest(name, false, true);
    return robot ? GetClassName(robot->m_characterColors) : std::string();
}
std::string GameVariables::GetCharacterNameWithClassMultiple(const std::vector<eCharacterNames>& list,
                                                             bool matchExactCharacter) {
    std::vector<std::string> names;
    for (eCharacterNames name : list) names.push_back(GetCharacterNameWithClass(name, matchExactCharacter));
    return Join(names, " / ");
}

std::string GameVariables::GetSynergyName(eSynergyID id) {
    return id == eSynergyID::None ? std::string() : Localize("k_" + ToUpper(NameOf(id)) + "_SYNERGY_NAME");
}
std::string GameVariables::GetSynergyDesc(eCharStatTypeID stat) {
    bool named = stat != eCharStatTypeID::None && stat != eCharStatTypeID::Max;
    return named ? Localize("k_" + ToUpper(NameOf(stat)) + "_SYNERGY_DESC") : std::string();
}
std::string GameVariables::GetSynergyDescShort(eCharStatTypeID stat) {
    bool named = stat != eCharStatTypeID::None && stat != eCharStatTypeID::Max;
    return named ? Localize("k_" + ToUpper(NameOf(stat)) + "_SYNERGY_DESC_S") : std::string();
}

// ---- items ----

std::string GameVariables::GetItemCatName(eItemCategory category, int subtype1, int subtype2) {
    static constexpr Key<eItemCategory> keys[] = {
        {eItemCategory::CHAR_LEVELUP_MATERIAL, "k_QUEST_ITEMCAT_LVLUPMAT"},
        {eItemCategory::CHAR_RANKUP_MATERIAL, "k_QUEST_ITEMCAT_RANKUPMAT"},
        {eItemCategory::BOOSTS, "k_QUEST_ITEMCAT_BOOST"},
        {eItemCategory::GACHA_SHARDS, "k_ITEM_SHARD"},
        {eItemCategory::ENERGY_REFILLS, "k_QUEST_ITEMCAT_ENERGY_REFILL"},
        {eItemCategory::OVERDRIVE_MATERIAL, "k_QUEST_ITEMCAT_OVERDRIVE"},
        {eItemCategory::SKILL_MATERIAL_SMASH, "k_QUEST_ITEMCAT_SKILL"},
        {eItemCategory::SKILL_MATERIAL_STYLE, "k_QUEST_ITEMCAT_SKILL"},
        {eItemCategory::SKILL_MATERIAL_STEAL, "k_QUEST_ITEMCAT_SKILL"},
    };
    static constexpr Key<eCurrency> currencies[] = {
        {eCurrency::Gold, "k_ITEM_CURRENCY_GOLD"},
        {eCurrency::Mettle, "k_ITEM_CURRENCY_METTLE"},
        {eCurrency::MatchChips, "k_ITEM_CURRENCY_MATCHCHIPS"},
        {eCurrency::Respect, "k_ITEM_CURRENCY_RESPECT"},
        {eCurrency::Special, "k_ITEM_CURRENCY_SPECIAL"},
        {eCurrency::Special2, "k_ITEM_CURRENCY_SPECIAL2"},
    };
    if (category == eItemCategory::CHARACTERS)
        return subtype2 == -1 ? Localize("k_HEADLINER_GENERIC")
                              : Localize("k_HEADLINER_RARITY", GetRarityName(eRarity(subtype2)));
    if (category == eItemCategory::CURRENCY) {
        std::string name = NameIn(currencies, eCurrency(subtype1));
        return name.empty() ? Localize("k_ITEM_CURRENCY_CASH") : name;
    }
    if (std::string name = NameIn(keys, category); !name.empty()) return name;
    std::string name(NameOf(category)), key = "k_QUEST_ITEMCAT_" + name;  // "GACHA" is no word for a player
    return Localization::Has(key) ? Localize(key) : name;
}

// ---- what a place of the map asks for ----

namespace {
std::string Requirement(bool gate, const std::string& what) {
    return Localize(gate ? "k_NODE_REQ_GENERIC_GATE" : "k_NODE_REQ_GENERIC", what);
}
}  // namespace

std::string GameVariables::GetNodeRequirementRarity(const std::vector<eRarity>& list, bool gate) {
    return Requirement(gate, GetRarityNameMultiple(list));
}
std::string GameVariables::GetNodeRequirementOverdrive(const std::vector<eRarity>& list, bool gate) {
    return Localize(gate ? "k_NODE_REQ_HEADLINER_OD_GATE" : "k_NODE_REQ_HEADLINER_OD", GetRarityNameMultiple(list));
}
std::string GameVariables::GetNodeRequirementClass(const std::vector<eCharacterColors>& list, bool gate) {
    return Requirement(gate, GetClassNameMutiple(list));
}
std::string GameVariables::GetNodeRequirementShow(const std::vector<eShowType>& list, bool gate) {
    return Requirement(gate, GetShowTypeMutiple(list));
}
std::string GameVariables::GetNodeRequirementCharacter(const std::vector<eCharacterNames>& list, bool gate,
                                                       bool matchExactCharacter) {
    return Localize(gate ? "k_NODE_REQ_HEADLINER_GATE" : "k_NODE_REQ_HEADLINER",
                    GetCharacterNameWithClassMultiple(list, matchExactCharacter));
}
std::string GameVariables::GetNodeRequirementGender(eMoveGender gender, bool gate) {
    // Beside robots' names and classes, "Needs: Male" would read as one of them.
    if (!gate) return Localize(gender == eMoveGender::FEMALE_ONLY ? "k_NODE_REQ_FEMALE" : "k_NODE_REQ_MALE");
    return Requirement(gate, GetGenderName(gender));
}

namespace {
// In the player's language; a fight for both says nothing of it.
std::string OfGender(eFightGender gender, const std::string& what) {
    if (gender == eFightGender::MIX) return what;
    bool isFemale = gender == eFightGender::FEMALE;
    return GameVariables::GetGenderName(isFemale ? eMoveGender::FEMALE_ONLY : eMoveGender::MALE_ONLY) + " " + what;
}
}  // namespace

std::string GameVariables::GetFightNodeRequirementRarity(const std::vector<eRarity>& list, eFightGender gender) {
    return Requirement(false, OfGender(gender, GetRarityNameMultiple(list)));
}
std::string GameVariables::GetFightNodeRequirementOverdrive(const std::vector<eRarity>& list, eFightGender gender) {
    return Localize("k_NODE_REQ_HEADLINER_OD", OfGender(gender, GetRarityNameMultiple(list)));
}
std::string GameVariables::GetFightNodeRequirementClass(const std::vector<eCharacterColors>& list,
                                                        eFightGender gender) {
    return Requirement(false, OfGender(gender, GetClassNameMutiple(list)));
}
std::string GameVariables::GetFightNodeRequirementShow(const std::vector<eShowType>& list, eFightGender gender) {
    return Requirement(false, OfGender(gender, GetShowTypeMutiple(list)));
}

// ---- enhancements ----

std::string GameVariables::GetEnhancementPlayerTypeString(eEnhancementPlayer player) {
    return Localize(player == eEnhancementPlayer::PLAYER ? "k_ENHANCE_PLAYER_ONLY"
                    : player == eEnhancementPlayer::AI   ? "k_ENHANCE_OPPONENT_ONLY"
                                                         : "k_ENHANCE_BOTH");
}
std::string GameVariables::GetGameplayEnhancementValuePercent(float value) {
    return FormatText("{0:0.#}", (value < 1 ? 1 - value : value - 1) * 100);
}
std::string GameVariables::GetGameplayEnhancementTitle(eEnhancementType type, float value) {
    return Localize(fmt::format("k_{}{}_TITLE", NameOf(type), value < 1 ? "_R" : ""));
}
std::string GameVariables::GetGameplayEnhancementDesc(eEnhancementType type, float value, eEnhancementPlayer player) {
    return Localize(fmt::format("k_{}{}", NameOf(type), value < 1 ? "_R" : ""),
                    GetGameplayEnhancementValuePercent(value), GetEnhancementPlayerTypeString(player));
}
