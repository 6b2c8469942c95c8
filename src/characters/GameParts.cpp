#include "characters/GameParts.h"

#include "app/GameManager.h"
#include "characters/PlayerInventory.h"
#include "economy/XpLevels.h"
#include "progression/quests/QuestCallbackManager.h"
#include "save/PlayerData.h"

namespace GameParts {

QuestCallbackManager& Quests() {
    static QuestCallbackManager quiet;
    QuestCallbackManager* game = GameManager::Instance ? GameManager::Instance->QuestCallbackSystem() : nullptr;
    return game ? *game : quiet;
}

PlayerInventory* Inventory() { return PlayerData::Instance ? PlayerData::Instance->m_PlayerInventory.get() : nullptr; }

int AccountLevel() { return PlayerData::Instance ? PlayerData::Instance->m_XpLevels->GetCurrentXpLevel() : 0; }

bool SeasonPassOwned() { return Inventory() && Inventory()->GetSeasonPassOwned(); }

void UpdateProgression(eItemCategory item, int subType, float count) {
    if (GameManager::Instance && PlayerData::Instance) GameManager::Instance->UpdateProgression(item, subType, count);
}

}  // namespace GameParts
