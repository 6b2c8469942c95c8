#include "Test.h"
#include "config/GameVariableAPI.h"
#include "config/GameVariables.h"
#include "core/BoostTypes.h"
#include "core/GameClock.h"
#include "core/ItemCategory.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "hub/ClosedReminders.h"
#include "hub/GameManager.h"
#include "hub/LocalPushNotificationManager.h"
#include "hub/Permission.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/PlayerModeEnergy.h"
#include "player/TutorialProgressionData.h"
#include "player/items/InboxMessage.h"
#include "player/items/ItemInventory.h"
#include "player/items/OwnedGacha.h"
#include "player/items/OwnedItem.h"
#include "player/items/StashInventory.h"
#include "player/items/TimedGachaManager.h"
#include "player/items/Warehouse.h"
#include "player/offers/OfferSaveData.h"
#include "progression/PlayerProgressionData.h"
#include "progression/daily/QV_DailyReward.h"
#include "progression/versus/PvPRivalProgressionData.h"
#include "ui/events/PanelMenuStoreEvents.h"

using Type = LocalPushNotificationManager::LP_TYPE;

class Reminders : public testing::Test {
protected:
    Reminders() {
        PlayerProgressionData::Instance->m_tutorial->SetTutorialCompleteAll();
        SetZone("UTC");
    }
    ~Reminders() override {
        engine::Reset();
        GameClock::SetTest(0);
    }
    static void SetZone(const char* zone) {
        setenv("TZ", zone, 1);
        tzset();
    }
    std::int64_t Delay(Type type) {  // seconds until the reminder; 0: there is none
        auto& all = LocalPushNotificationManager::Instance->scheduled;
        return all.contains(type) ? all[type].time - GameClock::Seconds() : 0;
    }
    static constexpr std::int64_t Noon = 1'800'014'400;
    GameManager* game = SceneObject::New("GameManager")->Add<GameManager>();
};

TEST_F(Reminders, AppearWhenTheEnergyIsFullAndOnIdleDays) {
    GameClock::SetTest(Noon);
    ModeSpecificEnergy& energy = *PlayerData::Instance->m_PlayerModeEnergy->GetModeSpecificEnergy(eEnergyMode::DEFAULT);
    int each = GameVariables::Instance().EnergyFillingTimeInSec;
    struct Case {
        int level, most, wait;
        std::int64_t delay;
    };
    for (Case c : {Case{3, 10, 200, 200 + 6 * each}, {10, 10, 0, 0}, {12, 10, 50, 50}}) {
        energy.m_EnergyLevel = c.level, energy.m_MaxEnergyLevel = c.most, energy.m_waitSec = c.wait;
        LocalPushNotificationManager::Instance->scheduled.clear();
        game->SetPushNotifications();
        EXPECT_EQ(Delay(Type::ENERGY_REFILL), c.delay) << c.level;
        EXPECT_EQ(Delay(Type::PLAYER_IDLE_7_DAY), 604800);
        EXPECT_EQ(Delay(Type::UNCOLLECTED_REWARDS), 0);
    }
    GameClock::SetTest(Noon + 50);
    LocalPushNotificationManager::Instance->Update();
    EXPECT_FALSE(LocalPushNotificationManager::Instance->scheduled.contains(Type::ENERGY_REFILL))
        << "each reminder must exist once";
    EXPECT_EQ(Delay(Type::PLAYER_IDLE_7_DAY), 604750);
}

TEST_F(Reminders, AppearWhenAFreeLootCaseIsAvailable) {
    GameClock::SetTest(Noon);
    Warehouse::Instance().Initialiaze();
    TimedGachaManager::Initialize();
    for (auto& [type, entry] : PlayerData::Instance->m_PlayerInventory->m_ItemsInventory->m_TimedGachaInventory)
        entry->StartClock();
    EXPECT_EQ(Delay(Type::GACHA_4HR), 4 * 3600);
    EXPECT_EQ(Delay(Type::GACHA_24HR), 24 * 3600);
}

// At night, reminders wait until the morning. By then, the items may have expired.
TEST_F(Reminders, MentionTheStashOnlyIfItemsAreAboutToExpire) {
    auto& stash = *PlayerData::Instance->m_PlayerInventory->m_StashInventory;
    struct Case {
        std::int64_t hour, left, delay;
    };
    constexpr std::int64_t Hour = 3600;
    for (Case c : {Case{12, 6, 4}, {12, 3, 0}, {12, 25, 0}, {21, 6, 0}, {21, 14, 4}}) {
        const std::int64_t now = Noon + (c.hour - 12) * Hour;
        GameClock::SetTest(now);
        stash.Clear();
        // This item expires only in a month, so it needs no reminder.
        stash.AddItemsToStash({Thing{eItemCategory::BOOSTS, eBoostID::XP_BOOST_1}});
        stash.AddItemsToStash(Make<OwnedItem>(Thing{eItemCategory::BOOSTS, eBoostID::XP_BOOST_1}), now + c.left * Hour);
        stash.UpdateStashItems();
        game->SetPushNotifications();
        EXPECT_EQ(Delay(Type::STASH_ITEMS_EXPIRED), c.delay * Hour) << c.hour << " " << c.left;
    }
}

TEST_F(Reminders, AppearWhenTheDefenceTeamsRewardIsReady) {
    GameClock::SetTest(Noon);
    SquadIncome& income = PvPRivalProgressionData::Current().Income;
    income.Intiate(5);
    std::string saved = income.Pack();
    GameClock::SetTest(Noon + 3600);
    income.Clear();
    income.Load(saved);
    game->SetPushNotifications();
    EXPECT_EQ(Delay(Type::RIVAL_REWARD_READY), GameVariables::Instance().VersusSquad.ClaimCoinsTimeSec - 3600);
    income.Clear();
    game->SetPushNotifications();
    EXPECT_EQ(Delay(Type::RIVAL_REWARD_READY), 0) << "there is no defence team any more";
}

TEST_F(Reminders, MentionGiftsOnlyWhileTheyCanBeClaimed) {
    constexpr std::int64_t Hour = 3600;
    struct Case {
        // Hour of the day, hours until the gift expires (0: never), hours until the reminder (0: none).
        std::int64_t hour, left, delay;
    };
    for (Case c : {Case{12, 3, 0}, {12, 6, 4}, {21, 8, 0}, {21, 0, 4}}) {
        const std::int64_t now = Noon + (c.hour - 12) * Hour;
        GameClock::SetTest(now);
        InboxMessage::Push("A gift", "", {RewardItem(eCurrency::Gold, 5)}, c.left ? (now + c.left * Hour) * 1000 : 0);
        game->SetPushNotifications();
        EXPECT_EQ(Delay(Type::UNCOLLECTED_REWARDS), c.delay * Hour) << c.hour << " " << c.left;
    }
}

TEST_F(Reminders, PromiseADailyRewardOnlyIfThereIsANextOne) {
    auto data = FromJson<daily::QV_RewardData>(R"({"Configuration": {"IsCalendarBased": true, "RewardTitle": "k_MONTH"},
        "DailyRewardSetDataCollection": [{"StartDate": "2027-01-14", "SetDataCollection": [
            {"RewardsList": [{"RewardItem": {"m_quantity": 1}}, {"RewardItem": {"m_quantity": 2}}]}]}]})")
                    .Or({});
    GameClock::SetTest(Noon);  // noon on 15 January 2027
    for (auto [end, delay] : {std::pair("2027-01-17", 12 * 3600), {"2027-01-16", 0}}) {
        data.DailyRewardSetDataCollection[0].EndDate = end;
        auto calendar = Make<QV_DailyRewardManager>("RewardData_Month", data, "");
        QV_DailyReward::Instance().DailyRewardManager = {calendar};
        ASSERT_TRUE(calendar->ClaimReward());
        game->SetPushNotifications();
        EXPECT_EQ(Delay(Type::DAILY_REWARD_MONTHLY), delay) << end;
    }
}

TEST_F(Reminders, MentionTheStarterPackOnlyWhileItIsOffered) {
    constexpr std::int64_t Hour = 3600, Begin = Noon;
    bool ready = false;
    GameVariableAPI::Initialize(
        "English", false, [&] { ready = true; }, false);
    ASSERT_TRUE(RunUntil([&] { return ready; }, 20));
    static_cast<GameSwitches&>(*game) = GameSwitches();
    auto pack = Make<IngameOfferItem>();
    pack->m_OfferPlacement = eIngameOfferPlacement::FTUE_END;
    ActiveIngameOfferItem& offer = StoreRecords::Instance->m_OfferData->AddActiveIngameOffers(pack);
    struct Case {
        float lasts;  // hours
        std::int64_t passed, half, last;
        bool isBought = false;
    };
    for (const Case& c :
         {Case{72, 10, 26, 38}, {48, 10, 14, 0}, {72, 40, 0, 8}, {72, 10, 0, 0, true}, {72, -5, 0, 0}}) {
        pack->m_DurationHrs = c.lasts;
        offer.isOfferActive = true, offer.isPuchased = c.isBought, offer.triggeredTimeInSecs = Begin;
        GameClock::SetTest(Begin + c.passed * Hour);
        game->AttemptSetStarterPackPushNotification();
        EXPECT_EQ(Delay(Type::STARTER_PACK_HALF_TIME), c.half * Hour) << c.lasts << " " << c.passed;
        EXPECT_EQ(Delay(Type::STARTER_PACK_LAST_DAY), c.last * Hour) << c.lasts << " " << c.passed;
    }
    GameClock::SetTest(Begin);
    game->AttemptSetStarterPackPushNotification();
    EXPECT_GT(Delay(Type::STARTER_PACK_HALF_TIME), 0);
    offer.isPuchased = true;
    PanelMenuStoreEvents::OnStoreItemPurchaseSuccessEvent(Make<StoreDataItem>(), 1, 0);
    EXPECT_EQ(Delay(Type::STARTER_PACK_HALF_TIME), 0) << "the player has just bought the pack";
}

TEST_F(Reminders, AppearOnTheDesktopOnlyWithPermission) {
    std::string list = Files::DataFolder() + "/reminders.json";
    LocalPushNotificationManager& reminders = *LocalPushNotificationManager::Instance;
    GameClock::SetTest(Noon);
    reminders.SetNotification(Type::ENERGY_REFILL, 3600, "Fully charged", "Come back");
    reminders.LeaveToDesktop();
    EXPECT_FALSE(Files::Exists(list)) << "the player wasn't asked for permission";
    Permission::Set(Permission::Kind::Reminders, true);
    reminders.LeaveToDesktop();
    const Json left = Json::Parse(Files::Read(list).Or("")).Or({})["reminders"];
    ASSERT_EQ(left.Items().size(), 1u);
    EXPECT_EQ(left.Items()[0]["wish"].Text(), "ENERGY_REFILL");
    EXPECT_NEAR(double(left.Items()[0]["time"].Long() - std::time(nullptr)), 3600, 5) << "on the machine's clock";

    static std::vector<Type> opened;
    LocalPushNotificationManager::OnNotificationOpened.Add([](Type type) { opened.push_back(type); });
    EXPECT_EQ(LocalPushNotificationManager::Open("ENERGY_REFILL"), UIFeedNavigation::STORY);
    EXPECT_EQ(LocalPushNotificationManager::Open("STORY"), UIFeedNavigation::NONE) << "isn't the name of a reminder";
    EXPECT_EQ(opened, std::vector{Type::ENERGY_REFILL});
}

TEST_F(Reminders, WaitForTheMorningAtNight) {
    SetZone("JST-9");
    constexpr std::int64_t Hour = 3600, Midnight = 1'800'025'200;  // `Midnight`: in Japan's time zone
    for (auto [hour, called] : {std::pair(0, 9), {8, 9}, {9, 9}, {21, 21}, {22, 33}, {23, 33}})
        EXPECT_EQ(ClosedReminders::Awake(Midnight + hour * Hour), Midnight + called * Hour) << hour;
    for (auto [night, hour, called] : {std::tuple("1-7", 0, 0),
                                       {"1-7", 3, 7},
                                       {"1-7", 7, 7},
                                       {"0-0", 3, 3},
                                       {"soon", 3, 3},
                                       {"23-6", 23, 30},
                                       {"23-6", 5, 6}}) {
        ClosedReminders::SetNight(night);
        EXPECT_EQ(ClosedReminders::Awake(Midnight + hour * Hour), Midnight + called * Hour) << night << " " << hour;
    }
}
