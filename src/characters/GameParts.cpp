#include "characters/GameParts.h"

#include "app/GameManager.h"
#include "characters/PlayerInventory.h"
#include "economy/XpLevels.h"
#include "progression/quests/QuestCallbackManager.h"
#include "save/PlayerData.h"
#include "save/PlayerProgressionData.h"

namespace GameParts {

eGameMode Mode() { return GameManager::Instance ? GameManager::Instance->m_gameMode : eGameMode::NONE; }

QuestCallbackManager& Quests() {
    static QuestCallbackManager quiet;
    bool game = GameManager::Instance && GameManager::Instance->m_QuestCallbackMgr;
    return game ? *GameManager::Instance->m_QuestCallbackMgr : quiet;
}

PlayerData* Player() { return PlayerData::Instance; }

PlayerInventory* Inventory() { return Player() ? Player()->m_PlayerInventory.get() : nullptr; }

PlayerProgressionData* Progression() { return PlayerProgressionData::Instance; }

PlayerSaveData* Save() { return GameManager::Instance ? GameManager::Instance->m_saveData.get() : nullptr; }

int AccountLevel() { return Player() ? Player()->m_XpLevels->GetCurrentXpLevel() : 0; }

bool SeasonPassOwned() { return Player() && Player()->m_PlayerInventory->GetSeasonPassOwned(); }

void UpdateProgression(eItemCategory item, int subType, float count) {
    if (GameManager::Instance && GameManager::Instance->m_playerData)
        GameManager::Instance->UpdateProgression(item, subType, count);
}

}  // namespace GameParts
