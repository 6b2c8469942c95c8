#include "screens/loot/LootMeaning.h"

#include <algorithm>

#include "config/Localization.h"
#include "core/ItemCategory.h"
#include "player/MaterialNeed.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/PlayerWallet.h"
#include "robots/CharacterDetails.h"
#include "screens/items/ItemLook.h"

namespace {

using Robots = std::vector<Ptr<CharacterDetails>>;

std::string OfRobot(const ItemInfo& item) {
    Robots robots = PlayerData::Instance->AllCharacters();
    auto own = PlayerData::Instance->GetOwnedCharacterDetails(eCharacterNames(item.Subtype1), eRarity(item.Subtype2));
    auto place = std::ranges::find(robots, own);
    if (!own || place == robots.end()) return "";
    if (own->m_OverDriveLevel > 0) return Localize("k_LOOT_MEANS_OVERDRIVE", own->m_OverDriveLevel);
    auto isWeaker = [&](const auto& other) { return other->m_CharRating < own->m_CharRating; };
    auto weaker = std::size_t(std::ranges::count_if(robots, isWeaker));
    if (weaker == robots.size() - 1 && weaker > 1) return Localize("k_LOOT_MEANS_BEST");
    if (weaker <= robots.size() / 2) return Localize("k_LOOT_MEANS_NEW");
    return Localize("k_LOOT_MEANS_PLACE", robots.size() - weaker, robots.size());
}

std::string OfMaterial(const ItemInfo& item) {
    MaterialNeed need = MaterialNeed::Of(item);
    if (!need.robot) return "";
    if (!need.quantity) return Localize("k_LOOT_MEANS_LEVEL", need.robot->GetNameDisplay());
    int held = PlayerData::Instance->m_PlayerInventory->Count(item);
    if (held > need.quantity) return "";
    return Localize("k_LOOT_MEANS_RANK", need.robot->GetNameDisplay(), held, need.quantity);
}

}  // namespace

std::string LootMeaning::Of(const ItemInfo& item) {
    if (item.IsRobot()) return OfRobot(item);
    std::string text = OfMaterial(item);
    if (item.IsMoney())
        text = Localize("k_LOOT_MEANS_MONEY", PlayerData::Instance->m_wallet->Balance(eCurrency(item.Subtype1)),
                        ItemLook::GetTitle(item));
    if (!text.empty()) return text;
    std::string does = ItemLook::GetDesc(item);
    return does.substr(0, does.find('\n'));
}
