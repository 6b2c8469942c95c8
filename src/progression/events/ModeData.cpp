#include "progression/events/ModeData.h"

#include <algorithm>

#include "config/Localization.h"
#include "core/CharacterTypes.h"
#include "core/ShowTypes.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "fight/match/FightNames.h"
#include "player/PlayerData.h"
#include "player/PlayerTeamSystem.h"
#include "robots/CharacterDetails.h"
#include "robots/RobotTexts.h"

namespace {

template <class E>
std::vector<E> NamedMembers(const Json& names) {
    std::vector<E> members;
    for (const Json& name : names.Items())
        if (auto* member = name.IsText() ? EnumTableOf(E{}).Find(name.Text()) : nullptr)
            members.push_back(E(member->value));
    return members;
}

// The enum member with this name, in upper or lower case, or with this number.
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
    using enum eCurrency;
    // An event is free if its price is in a currency that the player's wallet doesn't hold.
    if (costType == InApp || costType == Reward || costType == Max) costType = None;
    cost = data["cost"]["qty"].Int();
    disc_cost = data["cost"]["disc_qty"].Int(-1);
    iconName = data["res"]["icon"].Text();
    bgName = data["res"]["bg"].Text();
    ReadRules(data["eligibility"]);
}

void ModeData::ReadRules(const Json& rules) {
    for (const Json& name : rules["starRating"].Items())
        if (auto rarity = MemberOf(name, eRarity::NONE); rarity != eRarity::NONE) rarityList.push_back(rarity);
    overDriveList = NamedMembers<eRarity>(rules["overDrive"]);
    // A class that this game doesn't know still counts as a rule. Otherwise the event would be open to all robots.
    for (const Json& name : rules["class"].Items())
        if (std::string text = name.Text(); !text.empty())
            colorList.push_back(ParseEnum(text, eCharacterColors::TRANSPERENT));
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
    using V = RobotTexts;
    const PlayerData& player = *PlayerData::Instance;
    const auto robots = player.AllCharacters();
    auto mayCome = [this](auto& robot) { return GetEligible(robot); };
    if (!GetValid() || std::ranges::any_of(robots, mayCome)) return {};
    std::string unmet;
    std::vector<std::string> rules;
    auto add = [&](bool isMet, std::string rule) {
        if (!isMet && unmet.empty()) unmet = rule;
        rules.push_back(std::move(rule));
    };
    auto ask = [&](const auto& list, bool isMet, const char* key, auto nameOf) {
        std::vector<std::string> names;
        for (auto value : list) names.push_back(nameOf(value));
        if (!list.empty()) add(isMet, Localize(key, engine::Join(names, "/")));
    };
    ask(rarityList, player.DoesContainCharacterWithRarities(rarityList), "k_EVENT_ELIGIBILITY_RARITY",
        V::GetRarityName);
    ask(characterList, player.DoesContainCharacterWithNames(characterList), "k_EVENT_ELIGIBILITY_CHARACTER",
        [](auto name) { return V::GetCharacterName(name); });
    ask(colorList, player.DoesContainCharacterWithClasses(colorList), "k_EVENT_ELIGIBILITY_CLASS", V::GetClassName);
    ask(showTypeList, player.DoesContainCharacterWithShowTypes(showTypeList), "k_EVENT_ELIGIBILITY_SHOW",
        V::GetShowTypeName);
    ask(overDriveList, player.DoesContainCharacterWithOverdrives(overDriveList), "k_EVENT_ELIGIBILITY_OVERDRIVE",
        V::GetRarityName);
    auto isOfGender = [this](auto& robot) { return robot->GetCharacterGender(moveGender.front()); };
    if (!moveGender.empty())
        add(std::ranges::any_of(robots, isOfGender), FightNames::GetNodeRequirementGender(moveGender.front(), false));
    return unmet.empty() ? Localize("k_EVENT_ELIGIBILITY_AT_ONCE") + "\n" + engine::Join(rules, "\n") : unmet;
}

void ModeData::ConvertEventTo(const PlayerTeamSystem& teams) {
    for (eShowType& show : showTypeList) show = teams.GetMySelectedShowType(show);
}
