#include "Test.h"
#include "app/GameManager.h"
#include "config/GameVariables.h"
#include "economy/TimedGachaManager.h"
#include "economy/Warehouse.h"
#include "integrations/LocalPushNotificationManager.h"
#include "save/PlayerData.h"
#include "save/PlayerModeEnergy.h"

using Type = LocalPushNotificationManager::LP_TYPE;

TEST(Reminders, ComeWhenTheEnergyIsFullAndOnIdleDays) {
    auto* game = SceneObject::New("GameManager")->Add<GameManager>();
    ModeSpecificEnergy& energy = *PlayerData::Instance->m_PlayerModeEnergy->GetModeSpecificEnergy(eEnergyMode::DEFAULT);
    int each = GameVariables::Instance().EnergyFillingTimeInSec;
    struct Case {
        int level, most, wait;
        std::int64_t delay;  // 0: none
    };
    for (Case c : {Case{3, 10, 200, 200 + 6 * each}, {10, 10, 0, 0}, {12, 10, 50, 50}}) {
        energy.m_EnergyLevel = c.level, energy.m_MaxEnergyLevel = c.most, energy.m_waitSec = c.wait;
        game->LpnManager().scheduled.clear();
        game->SetPushNotifications();
        auto& all = game->LpnManager().scheduled;
        EXPECT_EQ(all.contains(Type::ENERGY_REFILL) ? all[Type::ENERGY_REFILL].seconds : 0, c.delay) << c.level;
        EXPECT_EQ(all[Type::PLAYER_IDLE_7_DAY].seconds, 604800);
        EXPECT_FALSE(all.contains(Type::UNCOLLECTED_REWARDS));
    }
    engine::Reset();
}

TEST(Reminders, ComeWhenAFreeCaseIsThereAgain) {
    auto* game = SceneObject::New("GameManager")->Add<GameManager>();
    Warehouse::Instance().Initialiaze();
    TimedGachaManager::Initialize();
    TimedGachaManager::SetTimedGacha();
    EXPECT_EQ(game->LpnManager().scheduled[Type::LP_TYPE_GACHA_4HR].seconds, 4 * 3600);
    EXPECT_EQ(game->LpnManager().scheduled[Type::LP_TYPE_GACHA_24HR].seconds, 24 * 3600);
    engine::Reset();
}
