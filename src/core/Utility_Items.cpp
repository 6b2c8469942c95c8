#include "characters/CharacterTypes.h"
#include "core/Utility.h"
#include "economy/BoostTypes.h"
#include "economy/GachaTypes.h"
#include "economy/ItemInfo.h"
#include "economy/RewardItem.h"
#include "progression/MatchTypes.h"

namespace {

template <class E>
std::string Name(int number) {
    std::string_view name = NameOf(E(number));
    return name.empty() ? std::to_string(number) : std::string(name);
}
template <class First>
std::string Names(int first, int) {
    return Name<First>(first);
}
template <class First, class Second>
std::string Names(int first, int second) {
    return Name<First>(first) + "." + Name<Second>(second);
}

// What the two numbers of a category's items are called; empty for what has no product.
std::string SubtypeNames(eItemCategory category, int first, int second) {
    using I = eItemCategory;
    switch (category) {
        case I::CHARACTERS:
            return Names<eCharacterNames, eRarity>(first, second);
        case I::CHAR_LEVELUP_MATERIAL:
            return Names<eTierType, eCharacterColors>(first, second);
        case I::CHAR_RANKUP_MATERIAL:
            return Names<eTierType, eRankUpMaterialTypes>(first, second);
        case I::HEAL_REVIVE_KIT:
            return Names<eHealKitType>(first, second);
        case I::BOOSTS:
            return Names<eBoostID>(first, second);
        case I::GACHA:
        case I::GACHA_SHARDS:
            return Names<GachaType>(first, second);
        case I::ENERGY_REFILLS:
            return Names<eEnergyRefillsTypes>(first, second);
        case I::ITEM_BUNDLE:
            return std::to_string(first);
        case I::OVERDRIVE_MATERIAL:
        case I::SKILL_MATERIAL_SMASH:
        case I::SKILL_MATERIAL_STYLE:
        case I::SKILL_MATERIAL_STEAL:
            return Names<eRarity, eCharacterColors>(first, second);
        case I::ALLIANCE_HEAL_REVIVE_KIT:
            return Names<eAllianceHealKitType>(first, second);
        case I::AUTO_WIN_TICKET:
            return Names<eDifficulty>(first, second);
        case I::CHAR_OUTFIT:
            return Names<eCharOutFitIDs>(first, second);
        case I::VERSUS_BOOST:
            return Names<eVSBoostID>(first, second);
        default:
            return {};
    }
}

}  // namespace

std::string Utility::GetProductId(eItemCategory category, int subtype1, int subtype2) {
    std::string names = SubtypeNames(category, subtype1, subtype2);
    std::string name = Name<eItemCategory>(Number(category));
    return names.empty() ? "Invalid " + name : ToLower("zelt2." + name + "." + names);
}
std::string Utility::GetProductId(const ItemInfo& info) {
    return GetProductId(info.Item, info.Subtype1, info.Subtype2);
}

std::vector<RewardItem> Utility::GenerateValidRewardList(const std::vector<RewardItem>& rewards, float multiplier) {
    std::vector<RewardItem> certain;
    for (const RewardItem& reward : rewards) {
        if (!reward.IsCertain()) continue;
        certain.push_back(reward);
        if (multiplier != 1) certain.back().m_quantity = int(float(reward.m_quantity) * multiplier);
    }
    return certain;
}
