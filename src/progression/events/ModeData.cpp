#include "progression/events/ModeData.h"

#include <algorithm>

#include "characters/CharacterDetails.h"
#include "characters/CharacterTypes.h"
#include "characters/PlayerTeamSystem.h"
#include "characters/ShowTypes.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "save/PlayerData.h"

namespace {

// The members that a list names; other texts are left out.
template <class E>
std::vector<E> NamedMembers(const Json& names) {
    std::vector<E> members;
    for (const Json& name : names.Items())
        if (auto* member = name.IsText() ? EnumTableOf(E{}).Find(name.Text()) : nullptr)
            members.push_back(E(member->value));
    return members;
}

// The member of that name, in any case of letters, or of that number.
template <class E>
E MemberOf(const Json& name, E fallback) {
    for (auto& member : EnumTableOf(fallback).Members())
        if (engine::EqualsIgnoreCase(member.name, Trim(name.Text()))) return E(member.value);
    const E numbered = ParseEnum(Trim(name.Text()), fallback);
    return IsDefined(numbered) ? numbered : fallback;
}

}  // namespace

ModeData::ModeData(const Json& data) {
    costType = MemberOf(data["cost"]["curr"], eCurrency::None);
    cost = data["cost"]["qty"].Int();
    disc_cost = data["cost"]["disc_qty"].Int(-1);
    iconName = data["res"]["icon"].Text();
    bgName = data["res"]["bg"].Text();
    location = data["location"].Text();
    ReadRules(data["eligibility"]);
}

void ModeData::ReadRules(const Json& rules) {
    for (const Json& name : rules["starRating"].Items())
        if (auto rarity = MemberOf(name, eRarity::NONE); rarity != eRarity::NONE) rarityList.push_back(rarity);
    overDriveList = NamedMembers<eRarity>(rules["overDrive"]);
    for (const Json& name : rules["class"].Items())  // an unknown one lets nobody else in
        colorList.push_back(ParseEnum(name.Text(), eCharacterColors::TRANSPERENT));
    showTypeList = NamedMembers<eShowType>(rules["showType"]);
    characterList = NamedMembers<eCharacterNames>(rules["character"]);
    auto gender = MemberOf(rules["gender"], eMoveGender::COMMON);
    if (gender == eMoveGender::MALE_ONLY || gender == eMoveGender::FEMALE_ONLY) moveGender = {gender};
    unlockLevel = rules["level"].Int();
    season_pass = rules["season_pass"].Int() > 0;
    if (const Json& place = rules["location"]; place.Size() == 4) {
        latitude = place[0].Double(), longitude = place[1].Double(), radius = place[2].Double();
        locationStr = place[3].Text();
    }
}

std::string ModeData::GetUnmetRule() const {
    using V = GameVariables;
    const PlayerData& player = *PlayerData::Instance;
    auto unmet = [](const char* key, const auto& list, auto nameOf) {
        std::vector<std::string> names;
        for (auto value : list) names.push_back(nameOf(value));
        return Localize(key, engine::Join(names, "/"));
    };
    if (!rarityList.empty() && !player.DoesContainCharacterWithRarities(rarityList))
        return unmet("k_EVENT_ELIGIBILITY_RARITY", rarityList, V::GetRarityName);
    if (!characterList.empty() && !player.DoesContainCharacterWithNames(characterList))
        return unmet("k_EVENT_ELIGIBILITY_CHARACTER", characterList,
                     [](auto name) { return V::GetCharacterName(name); });
    if (!colorList.empty() && !player.DoesContainCharacterWithClasses(colorList))
        return unmet("k_EVENT_ELIGIBILITY_CLASS", colorList, V::GetClassName);
    if (!showTypeList.empty() && !player.DoesContainCharacterWithShowTypes(showTypeList))
        return unmet("k_EVENT_ELIGIBILITY_SHOW", showTypeList, V::GetShowTypeName);
    if (!overDriveList.empty() && !player.DoesContainCharacterWithOverdrives(overDriveList))
        return unmet("k_EVENT_ELIGIBILITY_OVERDRIVE", overDriveList, V::GetRarityName);
    auto isOfGender = [this](auto& robot) { return robot->GetCharacterGender(moveGender.front()); };
    if (!moveGender.empty() && std::ranges::none_of(player.AllCharacters(), isOfGender))
        return V::GetNodeRequirementGender(moveGender.front(), false);
    return {};
}

void ModeData::ConvertEventTo(const PlayerTeamSystem& teams) {
    for (eShowType& show : showTypeList) show = teams.GetMySelectedShowType(show);
}
