#include "Test.h"
#include "app/GameManager.h"
#include "config/GameVariables.h"
#include "core/GameClock.h"
#include "economy/TimedGachaManager.h"
#include "economy/Warehouse.h"
#include "integrations/ClosedReminders.h"
#include "integrations/LocalPushNotificationManager.h"
#include "progression/tutorial/TutorialProgressionData.h"
#include "save/PlayerData.h"
#include "save/PlayerModeEnergy.h"
#include "save/PlayerProgressionData.h"

using Type = LocalPushNotificationManager::LP_TYPE;

class Reminders : public testing::Test {
protected:
    Reminders() { PlayerProgressionData::Instance->m_tutorial->SetTutorialCompleteAll(); }
    ~Reminders() override {
        engine::Reset();
        GameClock::SetTest(0);
    }
    std::int64_t Delay(Type type) {  // 0: none
        auto& all = game->LpnManager().scheduled;
        return all.contains(type) ? all[type].time - GameClock::Seconds() : 0;
    }
    GameManager* game = SceneObject::New("GameManager")->Add<GameManager>();
};

TEST_F(Reminders, ComeWhenTheEnergyIsFullAndOnIdleDays) {
    GameClock::SetTest(1'800'000'000);
    ModeSpecificEnergy& energy = *PlayerData::Instance->m_PlayerModeEnergy->GetModeSpecificEnergy(eEnergyMode::DEFAULT);
    int each = GameVariables::Instance().EnergyFillingTimeInSec;
    struct Case {
        int level, most, wait;
        std::int64_t delay;
    };
    for (Case c : {Case{3, 10, 200, 200 + 6 * each}, {10, 10, 0, 0}, {12, 10, 50, 50}}) {
        energy.m_EnergyLevel = c.level, energy.m_MaxEnergyLevel = c.most, energy.m_waitSec = c.wait;
        game->LpnManager().scheduled.clear();
        game->SetPushNotifications();
        EXPECT_EQ(Delay(Type::ENERGY_REFILL), c.delay) << c.level;
        EXPECT_EQ(Delay(Type::PLAYER_IDLE_7_DAY), 604800);
        EXPECT_EQ(Delay(Type::UNCOLLECTED_REWARDS), 0);
    }
    GameClock::SetTest(1'800'000'000 + 50);
    game->LpnManager().Update();
    EXPECT_FALSE(game->LpnManager().scheduled.contains(Type::ENERGY_REFILL)) << "each is told once";
    EXPECT_EQ(Delay(Type::PLAYER_IDLE_7_DAY), 604750);
}

TEST_F(Reminders, ComeWhenAFreeCaseIsThereAgain) {
    GameClock::SetTest(1'800'000'000);
    Warehouse::Instance().Initialiaze();
    TimedGachaManager::Initialize();
    TimedGachaManager::SetTimedGacha();
    EXPECT_EQ(Delay(Type::GACHA_4HR), 4 * 3600);
    EXPECT_EQ(Delay(Type::GACHA_24HR), 24 * 3600);
}

TEST_F(Reminders, WaitForTheMorning) {
    setenv("TZ", "JST-9", 1);
    constexpr std::int64_t Hour = 3600, Midnight = 1'800'025'200;  // there
    for (auto [hour, called] : {std::pair(0, 9), {8, 9}, {9, 9}, {21, 21}, {22, 33}, {23, 33}})
        EXPECT_EQ(ClosedReminders::Awake(Midnight + hour * Hour), Midnight + called * Hour) << hour;
}
