#include "player/items/ItemInventory.h"

#include "core/BoostTypes.h"
#include "core/ItemCategory.h"
#include "engine/resources/Settings.h"
#include "player/QuestCallbackManager.h"
#include "player/items/Boosts.h"
#include "player/items/ItemFamily.h"
#include "player/items/OwnedGacha.h"
#include "robots/CharacterDetails.h"

ItemInventory::ItemInventory()
    : m_ActiveBoostCollection(std::size_t(eBoostType::MAX) + 1), m_GachaPityCount(Settings::GetInt(PitySetting)) {}
ItemInventory::~ItemInventory() = default;

void ItemInventory::Clear() { *this = ItemInventory(); }

void ItemInventory::Changed(const Thing& thing, int before, int now) {
    OwnedItem::TellChange(before, now, [&] { return ItemFamily::Unit(thing); });
}

bool ItemInventory::Use(const Thing& thing, int count) {
    if (count < 1 || Count(thing) < count) return false;
    Take(thing, count);
    QuestCallbackManager::Instance().m_OnUseItem(thing.category, count);
    return true;
}

// The overdrive cores that the robot can use: those for all classes, and those for its own class. The placeholder for
// an unknown robot has no class.
std::vector<Thing> ItemInventory::CoresFor(const CharacterDetails& robot) {
    using enum eCharacterColors;
    std::vector<Thing> cores{{eItemCategory::OVERDRIVE_MATERIAL, robot.m_characterRarity, TRANSPERENT}};
    if (robot.m_characterColors != TRANSPERENT)
        cores.emplace_back(eItemCategory::OVERDRIVE_MATERIAL, robot.m_characterRarity, robot.m_characterColors);
    return cores;
}

int ItemInventory::GetValidCharacterItems(const Ptr<CharacterDetails>& robot) const {
    if (!robot) return 0;
    int held = 0;
    for (const Thing& core : CoresFor(*robot)) held += Count(core);
    return std::min(held, robot->RoomForCores());
}
