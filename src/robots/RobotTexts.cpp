#include "robots/RobotTexts.h"

#include "config/Localization.h"
#include "core/CharacterTypes.h"
#include "core/ShowTypes.h"
#include "core/SynergyTypes.h"
#include "robots/CharMasterCollection.h"

namespace {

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

std::string RobotTexts::GetRarityName(eRarity rarity) {
    bool named = rarity > eRarity::NONE && rarity < eRarity::MAX;
    return named ? Localize("k_RARITY_" + std::string(NameOf(rarity))) : std::string();
}
std::string RobotTexts::GetClassName(eCharacterColors color) {
    if (color == eCharacterColors::TRANSPERENT) return Localize("k_CLASS_BASIC");
    bool named = color > eCharacterColors::TRANSPERENT && color < eCharacterColors::MAX;
    return named ? Localize("k_CLASS_" + std::string(NameOf(color))) : std::string();
}
std::string RobotTexts::GetShowTypeName(eShowType type) {
    bool named = type >= eShowType::ANNIVERSARY ? type < eShowType::MAX
                                                : type >= eShowType::DUVIZIRUD && type <= eShowType::LEGENDS;
    return named ? Localize("k_SHOW_" + std::string(NameOf(type))) : std::string();
}
std::string RobotTexts::GetRarityNameMultiple(const std::vector<eRarity>& list) { return NameAll(list, GetRarityName); }
std::string RobotTexts::GetClassNameMutiple(const std::vector<eCharacterColors>& list) {
    return NameAll(list, GetClassName);
}
std::string RobotTexts::GetShowTypeMutiple(const std::vector<eShowType>& list) {
    return NameAll(list, GetShowTypeName);
}

std::string RobotTexts::GetGenderName(eMoveGender gender) {
    return Localize(gender == eMoveGender::FEMALE_ONLY ? "k_SQUAD_GENDER_FEMALE" : "k_SQUAD_GENDER_MALE");
}

std::string RobotTexts::GetCharacterName(eCharacterNames name) {
    auto robot = Lowest(name, true, false);
    return robot ? robot->GetNameDisplay() : std::string(NameOf(name));
}
std::string RobotTexts::GetCharacterNameWithClass(eCharacterNames name, bool matchExactCharacter) {
    auto robot = Lowest(name, false, true);
    if (!robot) return std::string(NameOf(name));
    return robot->GetNameDisplay() + (matchExactCharacter ? " " + GetClassNameByCharacter(name) : "");
}
std::string RobotTexts::GetClassNameByCharacter(eCharacterNames name) {
    auto robot = Lowest(name, false, true);
    return robot ? GetClassName(robot->m_characterColors) : std::string();
}
std::string RobotTexts::GetCharacterNameWithClassMultiple(const std::vector<eCharacterNames>& list,
                                                          bool matchExactCharacter) {
    std::vector<std::string> names;
    for (eCharacterNames name : list) names.push_back(GetCharacterNameWithClass(name, matchExactCharacter));
    return Join(names, " / ");
}

std::string RobotTexts::GetSynergyName(eSynergyID id) {
    return id == eSynergyID::None ? std::string() : Localize("k_" + ToUpper(NameOf(id)) + "_SYNERGY_NAME");
}
std::string RobotTexts::GetSynergyDesc(eCharStatTypeID stat) {
    bool named = stat != eCharStatTypeID::None && stat != eCharStatTypeID::Max;
    return named ? Localize("k_" + ToUpper(NameOf(stat)) + "_SYNERGY_DESC") : std::string();
}
std::string RobotTexts::GetSynergyDescShort(eCharStatTypeID stat) {
    bool named = stat != eCharStatTypeID::None && stat != eCharStatTypeID::Max;
    return named ? Localize("k_" + ToUpper(NameOf(stat)) + "_SYNERGY_DESC_S") : std::string();
}
