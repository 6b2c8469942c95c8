#include "robots/CharacterDetails.h"

#include "config/Localization.h"
#include "core/AbilityTypes.h"
#include "core/CharacterTypes.h"
#include "core/ItemCategory.h"
#include "core/ShowTypes.h"
#include "robots/DynamicAbility.h"
#include "robots/Outfits.h"

CharacterDefinition::CharacterDefinition()
    : StoreItem(eItemCategory::CHARACTERS),
      m_eNames(eCharacterNames::None),
      m_IsActualChar(eCharacterNames::None),
      m_ShowType(eShowType::FREE_AGENTS),
      m_eRobotSize(eRobotSize::MIDDLE_WEIGHT) {}

CharacterDetails::CharacterDetails() = default;
Ptr<CharacterDetails> CharacterDetails::Copy() const { return Make<CharacterDetails>(*this); }

const CharacterRank* CharacterDetails::RankAt(int rank) const {
    return rank >= 0 && rank <= MaxRank() ? &m_characterRankList[std::size_t(rank)] : nullptr;
}

void CharacterDetails::AddDynamicAbility(const Ptr<DynamicAbilityGroup>& group, bool isNodeAbility) {
    if (group && group->m_ability != eCharacterAbility::NONE) m_taughtAbilities.push_back({group, isNodeAbility});
}

std::string CharacterDefinition::GetLocalizedFirstName() const { return ToUpper(Localize(m_name)); }

std::string CharacterDefinition::GetLocalizedLastName() const {
    return Localization::Has(m_nameLast) ? ToUpper(Localize(m_nameLast)) : GetLocalizedFirstName();
}

std::string CharacterDefinition::GetNameDisplay() const {
    return m_longName ? GetLocalizedLastName() : GetLocalizedFirstName();
}

int CharacterDefinition::GetCharacterStars(eRarity rarity) {
    switch (rarity) {
        case eRarity::STAR_1:
            return 1;
        case eRarity::STAR_2:
            return 2;
        case eRarity::STAR_3:
            return 3;
        case eRarity::STAR_4:
            return 4;
        case eRarity::STAR_5:
            return 5;
        case eRarity::STAR_6:
            return 6;
        default:
            return -1;
    }
}

std::string CharacterDefinition::PictureIn(eCharOutFitIDs outfit) const {
    return m_iconName + Outfits::EndingOf(m_prefabName, outfit);
}

std::string CharacterDetails::Look() const { return Outfits::LookOf(m_prefabName, m_eAppliedOutFit); }

void CharacterDetails::TellApart(const Team& others, const Team& own) {
    for (const Ptr<CharacterDetails>& robot : others) {
        auto isAlike = [&](auto& mine) { return mine && mine != robot && mine->Look() == robot->Look(); };
        for (int tries = 0; tries < 2 && robot && std::ranges::any_of(own, isAlike); ++tries)
            robot->m_eAppliedOutFit = Outfits::OtherThan(robot->m_prefabName, robot->m_eAppliedOutFit);
    }
}

std::string CharacterDetails::GetCharacterIcon() const {
    return m_iconName.empty() ? "None" : PictureIn(m_eAppliedOutFit);
}
