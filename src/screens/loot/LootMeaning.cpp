#include "screens/loot/LootMeaning.h"

#include <algorithm>

#include "characters/CharacterDetails.h"
#include "characters/PlayerInventory.h"
#include "config/Localization.h"
#include "economy/ItemCategory.h"
#include "economy/PlayerWallet.h"
#include "economy/UpgradeMaterials.h"
#include "save/PlayerData.h"
#include "screens/items/ItemLook.h"

namespace {

using Robots = std::vector<Ptr<CharacterDetails>>;

// The strongest first.
Robots BestRobots() {
    return PlayerData::Instance->GetTopCharacters(int(PlayerData::Instance->m_ownedCharacters.size()));
}

std::string OfRobot(const ItemInfo& item) {
    Robots robots = BestRobots();
    auto own = PlayerData::Instance->GetOwnedCharacterDetails(eCharacterNames(item.Subtype1), eRarity(item.Subtype2));
    auto place = std::ranges::find(robots, own);
    if (!own || place == robots.end()) return "";
    if (own->m_OverDriveLevel > 0) return Localize("k_LOOT_MEANS_OVERDRIVE", own->m_OverDriveLevel);
    auto isWeaker = [&](const auto& other) { return other->m_CharRating < own->m_CharRating; };
    auto weaker = std::size_t(std::ranges::count_if(robots, isWeaker));
    if (weaker == robots.size() - 1 && weaker > 1) return Localize("k_LOOT_MEANS_BEST");
    if (weaker <= robots.size() / 2) return Localize("k_LOOT_MEANS_NEW");  // a low rank is no news to be glad of
    return Localize("k_LOOT_MEANS_PLACE", robots.size() - weaker, robots.size());
}

std::string OfChip(const ItemInfo& item) {
    auto color = eCharacterColors(item.Subtype2);
    bool any = color < eCharacterColors::ZADUZOD || color >= eCharacterColors::MAX;
    for (auto& robot : BestRobots()) {
        const CharacterRank* rank = robot->CurrentRank();
        if ((any || robot->m_characterColors == color) && rank && rank->IsLevelUpAvailable(*robot))
            return Localize("k_LOOT_MEANS_LEVEL", robot->GetNameDisplay());
    }
    return "";
}

std::string OfGear(const ItemInfo& item) {
    auto kind = eRankUpMaterialTypes(item.Subtype2);
    int held = PlayerData::Instance->m_PlayerInventory->Count(item);
    for (auto& robot : BestRobots()) {
        const CharacterRank* rank = robot->m_currentRank < robot->MaxRank() ? robot->CurrentRank() : nullptr;
        if (!rank) continue;
        for (const CharacterRankUp& need : rank->m_rankUpReq)
            if (Number(need.m_tier) == item.Subtype1 && need.MaterialFor(robot->m_characterColors) == kind)
                return Localize("k_LOOT_MEANS_RANK", robot->GetNameDisplay(), std::min(held, need.m_quantity),
                                need.m_quantity);
    }
    return "";
}

}  // namespace

std::string LootMeaning::Of(const ItemInfo& item) {
    std::string text;
    if (item.IsRobot()) return OfRobot(item);
    if (item.Item == eItemCategory::CHAR_LEVELUP_MATERIAL) text = OfChip(item);
    if (item.Item == eItemCategory::CHAR_RANKUP_MATERIAL) text = OfGear(item);
    if (item.IsMoney())
        text = Localize("k_LOOT_MEANS_MONEY", PlayerData::Instance->m_wallet->Balance(eCurrency(item.Subtype1)),
                        ItemLook::GetTitle(item));
    if (!text.empty()) return text;
    std::string does = ItemLook::GetDesc(item);
    return does.substr(0, does.find('\n'));
}
