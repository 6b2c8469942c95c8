#include "player/items/Wardrobe.h"

#include "config/Localization.h"
#include "engine/base/Text.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/ItemFamily.h"
#include "player/items/UpgradeMaterials.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "robots/Outfits.h"

Ptr<CharOutfit> Wardrobe::Find(eCharOutFitIDs outfit) { return ItemFamily::Find(ItemOf(outfit)).As<CharOutfit>(); }

bool Wardrobe::IsOwned(eCharOutFitIDs outfit) {
    return !Find(outfit) ||
           (PlayerData::Instance && PlayerData::Instance->m_PlayerInventory->Count(ItemOf(outfit)) > 0);
}

std::string Wardrobe::NameKey(eCharOutFitIDs outfit) {
    auto known = Find(outfit);
    return known ? known->m_strOutfitName : "k_SQUAD_OUTFITS_DEFAULT";
}

std::string Wardrobe::WhoWears(eCharOutFitIDs outfit) {
    std::vector<std::string> names, prefabs = Outfits::WhoHas(outfit);
    // Names each robot only once, although the collection has it once for each rarity.
    for (auto& robot : CharMasterCollection::Instance().m_CharCollection)
        if (std::erase(prefabs, robot->m_prefabName))
            names.push_back(Localize(robot->m_longName ? robot->m_nameLast : robot->m_name));
    return engine::Join(names, ", ");
}
