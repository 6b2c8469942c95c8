#include "player/GameParts.h"

#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/QuestCallbackManager.h"
#include "player/items/EconomyEvents.h"

namespace GameParts {

QuestCallbackManager& Quests() {
    static QuestCallbackManager quests;
    return quests;
}

PlayerInventory* Inventory() { return PlayerData::Instance ? PlayerData::Instance->m_PlayerInventory.Get() : nullptr; }

void UpdateProgression(eItemCategory item, int subType, float count) {
    EconomyEvents::OnProgress(item, subType, count);
}

}  // namespace GameParts
