#include "characters/GameParts.h"

#include "characters/PlayerInventory.h"
#include "economy/EconomyEvents.h"
#include "economy/XpLevels.h"
#include "progression/quests/QuestCallbackManager.h"
#include "save/PlayerData.h"

namespace GameParts {

QuestCallbackManager& Quests() {
    static QuestCallbackManager quests;
    return quests;
}

PlayerInventory* Inventory() { return PlayerData::Instance ? PlayerData::Instance->m_PlayerInventory.Get() : nullptr; }

int AccountLevel() { return PlayerData::Instance ? PlayerData::Instance->m_XpLevels->GetCurrentXpLevel() : 0; }

bool SeasonPassOwned() { return Inventory() && Inventory()->GetSeasonPassOwned(); }

void UpdateProgression(eItemCategory item, int subType, float count) {
    EconomyEvents::OnProgress(item, subType, count);
}

}  // namespace GameParts
