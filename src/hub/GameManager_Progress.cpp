#include "config/GameVariables.h"
#include "core/GachaTypes.h"
#include "core/ItemCategory.h"
#include "hub/GameManager.h"
#include "online/backend/QV_SignedIn.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_ProfileScores.h"
#include "player/PlayerData.h"
#include "player/items/ItemFamily.h"
#include "player/items/XpLevels.h"
#include "save/PlayerSaveData.h"

namespace {

float WeightOfMoney(eCurrency currency) {
    if (currency == eCurrency::Cash) return 0.0005f;
    return Currencies::Has(currency) ? 0.005f : 0;
}

// Loot cases from STAR3_SHARDS to PREMIUM_SUPER_SHARDS count double.
bool IsRareCase(int type) {
    return type >= Number(GachaType::STAR3_SHARDS) && type <= Number(GachaType::PREMIUM_SUPER_SHARDS);
}

float WeightOf(eItemCategory item, int subType) {
    switch (item) {
        case eItemCategory::CHARACTERS:
            return float(subType + 1) * 0.4f;
        case eItemCategory::ITEM_BUNDLE:
        case eItemCategory::BADGE:
        case eItemCategory::ALLIANCE_POINT_MULTIPLIER:
            return 0.2f;
        case eItemCategory::CURRENCY:
            return WeightOfMoney(eCurrency(subType));
        case eItemCategory::GACHA:
            return IsRareCase(subType) ? 0.2f : 0.1f;
        case eItemCategory::GACHA_SHARDS:
            return IsRareCase(subType) ? 0.0002f : 0.0001f;
        case eItemCategory::ICONIC_POINT:
            return 0.002f;
        case eItemCategory::XP:
            return 0.0001f;
        case eItemCategory::MAX:
            return 1;
        default:
            const ItemFamily* family = ItemFamily::Of(item);
            return family ? family->worth : 0;
    }
}

}  // namespace

void GameManager::UpdateProgression(eItemCategory item, int subType, float count) {
    bool signedIn = QV_SignedIn::IsInitialized() && QV_SignedIn::Player()->profileScores;
    // If the account is far ahead of this machine, progress that is made here must not replace it.
    if (signedIn && !m_saveData->HasMetService() &&
        QV_SignedIn::Player()->profileScores->level >= m_playerData->m_XpLevels->m_CurrentXpLevel + 3) {
        m_saveData->m_fOverAllGameProgressionCount = 0;
        m_saveData->Save(SaveTo::Service);
    } else if (count > 0) {
        m_saveData->m_fOverAllGameProgressionCount += double(WeightOf(item, subType) * count);
    }
}
