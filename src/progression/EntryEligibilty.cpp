#include "progression/EntryEligibilty.h"

#include <algorithm>

#include "config/Localization.h"
#include "core/CharacterTypes.h"
#include "core/TextRecord.h"
#include "fight/match/FightNames.h"
#include "player/Team.h"
#include "robots/CharacterDetails.h"

namespace {

template <class List, class T>
bool Holds(const List& list, const T& value) {
    return std::ranges::count(list, value) > 0;
}

template <class Test>
bool AnyOf(const EntryEligibilty::Squad& squad, Test test) {
    return std::ranges::any_of(squad, [&](const Ptr<CharacterDetails>& robot) { return robot && test(*robot); });
}

}  // namespace

bool EntryEligibilty::GetValid() const {
    return !(rarityList.empty() && overDriveList.empty() && colorList.empty() && showTypeList.empty() &&
             characterList.empty() && moveGender.empty());
}

// A robot in the list fits. Its variants fit too, unless the rule asks for an exact match.
bool EntryEligibilty::Listed(const CharacterDetails& robot) const {
    return Holds(characterList, robot.m_eNames) ||
           (!bMatchExactCharacter && Holds(characterList, robot.m_IsActualChar));
}

bool EntryEligibilty::GetEligible(const Ptr<CharacterDetails>& robot) const {
    if (!robot) return false;
    return (rarityList.empty() || Holds(rarityList, robot->m_characterRarity)) &&
           (overDriveList.empty() || (robot->m_OverDriveLevel > 0 && Holds(overDriveList, robot->m_characterRarity))) &&
           (colorList.empty() || Holds(colorList, robot->m_characterColors)) &&
           (showTypeList.empty() || Holds(showTypeList, robot->m_ShowType)) &&
           (characterList.empty() || Listed(*robot)) &&
           (moveGender.empty() || robot->GetCharacterGender(moveGender.front()));
}

bool EntryEligibilty::SendHome(Team& team) const {
    bool hasLeft = false;
    for (int i = 0; i < team.Count(); ++i)
        if (auto robot = team.GetCharacterForSlot(i); robot && !GetEligible(robot))
            team.SetCharacterForSlot(nullptr, i), hasLeft = true;
    return hasLeft;
}

bool EntryEligibilty::GetEligible(const Squad& squad, bool gate, std::string& info) const {
    using V = FightNames;
    auto missing = [&](std::string text) { return info = std::move(text), false; };
    auto has = [&](auto test) { return AnyOf(squad, test); };
    info.clear();
    if (!rarityList.empty() && !has([&](auto& r) { return Holds(rarityList, r.m_characterRarity); }))
        return missing(V::GetNodeRequirementRarity(rarityList, gate));
    if (!overDriveList.empty() &&
        !has([&](auto& r) { return r.m_OverDriveLevel > 0 && Holds(overDriveList, r.m_characterRarity); }))
        return missing(V::GetNodeRequirementOverdrive(overDriveList, gate));
    if (!colorList.empty() && !has([&](auto& r) { return Holds(colorList, r.m_characterColors); }))
        return missing(V::GetNodeRequirementClass(colorList, gate));
    if (!showTypeList.empty())  // a rule about shows replaces the rules checked below
        return has([&](auto& r) { return Holds(showTypeList, r.m_ShowType); }) ||
               missing(V::GetNodeRequirementShow(showTypeList, gate));
    if (!characterList.empty() && !has([&](auto& r) { return Listed(r); }))
        return missing(V::GetNodeRequirementCharacter(characterList, gate, bMatchExactCharacter));
    if (!moveGender.empty() && !has([&](auto& r) { return r.GetCharacterGender(moveGender.front()); }))
        return missing(V::GetNodeRequirementGender(moveGender.front(), gate));
    return true;
}

std::string EntryEligibilty::GetFightInfo(const Squad& squad, eFightGender gender) const {
    using V = FightNames;
    auto lacks = [&](const auto& rule, auto test) { return !rule.empty() && !AnyOf(squad, test); };
    if (lacks(rarityList, [&](auto& r) { return Holds(rarityList, r.m_characterRarity); }))
        return V::GetFightNodeRequirementRarity(rarityList, gender);
    if (lacks(overDriveList,
              [&](auto& r) { return r.m_OverDriveLevel > 0 && Holds(overDriveList, r.m_characterRarity); }))
        return V::GetFightNodeRequirementOverdrive(overDriveList, gender);
    if (lacks(colorList, [&](auto& r) { return Holds(colorList, r.m_characterColors); }))
        return V::GetFightNodeRequirementClass(colorList, gender);
    if (lacks(showTypeList, [&](auto& r) { return Holds(showTypeList, r.m_ShowType); }))
        return V::GetFightNodeRequirementShow(showTypeList, gender);
    if (lacks(characterList, [&](auto& r) { return Listed(r); }))
        return V::GetNodeRequirementCharacter(characterList, false, bMatchExactCharacter);
    if (lacks(moveGender, [&](auto& r) { return r.GetCharacterGender(moveGender.front()); }))
        return V::GetNodeRequirementGender(moveGender.front(), false);
    return Localize("k_EVENT_ELIGIBILITY_AT_ONCE") + "\n" + engine::Join(GetRules(false, bMatchExactCharacter), "\n");
}

bool EntryEligibilty::GetEligibleForFight(const Squad& squad, eFightGender gender, std::string& info) const {
    bool fits = std::ranges::any_of(squad, [&](const Ptr<CharacterDetails>& robot) {
        bool isOfGender = gender == eFightGender::MIX || (robot && robot->m_IsMale == (gender == eFightGender::MALE));
        return isOfGender && GetEligible(robot);
    });
    info = fits ? "" : GetFightInfo(squad, gender);
    return fits;
}

std::vector<std::string> EntryEligibilty::GetRules(bool gate, bool matchExactCharacter) const {
    using V = FightNames;
    std::vector<std::string> rules;
    if (!rarityList.empty()) rules.push_back(V::GetNodeRequirementRarity(rarityList, gate));
    if (!overDriveList.empty()) rules.push_back(V::GetNodeRequirementOverdrive(overDriveList, gate));
    if (!colorList.empty()) rules.push_back(V::GetNodeRequirementClass(colorList, gate));
    if (!showTypeList.empty()) rules.push_back(V::GetNodeRequirementShow(showTypeList, gate));
    if (!characterList.empty())
        rules.push_back(V::GetNodeRequirementCharacter(characterList, gate, matchExactCharacter));
    if (!moveGender.empty()) rules.push_back(V::GetNodeRequirementGender(moveGender.front(), gate));
    return rules;
}

std::string EntryEligibilty::GetEligibilityInfo(bool gate, bool matchExactCharacter) const {
    const std::vector<std::string> rules = GetRules(gate, matchExactCharacter);
    return rules.empty() ? "" : rules.front();
}

// The numbers of a rule are separated by "5^", and each rule is followed by "6^".

template <class List>
static void Numbers(TextRecord::Fields& text, List& list) {
    TextRecord::Part numbers;
    for (const auto& item : list) numbers += (numbers.empty() ? "" : "5^") + TextRecord::ToText(item);
    text(numbers);
    if (!text.reads) return;
    TextRecord::ForEachPiece(numbers, "5^", [&](std::string_view number) {
        if (!number.empty()) TextRecord::FromText(number, list.emplace_back());
    });
}

void EntryEligibilty::Saved(TextRecord::Fields& text) {
    Numbers(text, rarityList), Numbers(text, overDriveList), Numbers(text, colorList);
    Numbers(text, showTypeList), Numbers(text, characterList), Numbers(text, moveGender);
    if (!characterList.empty()) text(bMatchExactCharacter);
}
std::string EntryEligibilty::PackEntryData() const { return TextRecord::Pack(*this, "6^"); }
void EntryEligibilty::LoadEntryData(std::string_view data) { TextRecord::Load(data, *this, "6^"); }
