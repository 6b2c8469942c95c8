#include <cmath>

#include "app/BotNames.h"
#include "app/GameManager.h"
#include "config/GameVariables.h"
#include "economy/RewardItem.h"
#include "engine/base/Random.h"

// Opponents that nobody plays, and what a node without a fight gives.

std::string GameManager::DummyOpponent() {
    static BotNames names("MAX_BOT_NAME", 20, "Bot_{:02}");
    return names.Next();
}

RewardItem GameManager::GetEmptyNodeReward(eDifficulty difficulty) {
    eCurrency currency = eCurrency::Cash;
    int quantity = 10;
    for (const EmptyNodeReward& reward : GameVariables::Instance().m_EmptyNodeRewardCollection) {
        if (reward.m_difficulty != difficulty) continue;
        currency = reward.m_currecyType;
        quantity = (Random::Game.Range(reward.m_minCount, reward.m_maxCount + 1) + 4) / 5 * 5;  // in fives, rounded up
        break;
    }
    return {eItemCategory::CURRENCY, Number(currency), 0, quantity};
}
