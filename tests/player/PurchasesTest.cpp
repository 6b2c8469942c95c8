// Purchases with real money in the service's sandbox store. The program may be killed at any step.
#include <map>
#include <optional>

#include "Test.h"
#include "core/GameClock.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Random.h"
#include "localservice/ServiceRoutes.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/items/PlayerWallet.h"
#include "player/pricing/PricingPlugin.h"
#include "player/store/StoreDataManager.h"
#include "player/store/StoreSubscriptionSaveData.h"
#include "progression/PlayerProgressionData.h"
#include "save/PlayerSaveData.h"
#include "shop/IAPManager.h"
#include "shop/StorePurchase.h"

namespace {

constexpr std::int64_t OneDay = 86400;
constexpr const char *Gold = "zelt2.money.gold_500", *Robot = "zelt2.money.robot", *Supplies = "zelt2.money.supplies",
                     *Plenty = "zelt2.money.supplies_plus";

// The current and the previous save, as they are on the disk.
using Saved = std::map<std::string, std::string>;
Saved ReadSaves() {
    Saved saved;
    for (const std::string& file : Files::List(Files::DataFolder()))
        if (file == "player.save" || file == "player.save.previous")
            saved[file] = Files::Read(Files::DataFolder() + "/" + file).Or({});
    return saved;
}
void PutBack(const Saved& saved) {
    for (const char* file : {"player.save", "player.save.previous"}) Files::Remove(Files::DataFolder() + "/" + file);
    for (auto& [file, text] : saved) (void)Files::WriteWhole(Files::DataFolder() + "/" + file, text);
}

// The purchases that the sandbox store knows. They outlive the program.
struct Ledger {
    localservice::State state{""};
    Ledger() { state.now = &GameClock::Seconds; }
    Json Ask(std::string_view path, HttpFields fields = {}) {
        for (const localservice::Route& route : localservice::SandboxRoutes())
            if (route.path == path) try {
                    Json answer = route.handler(state, {{}, std::move(fields), {}, {}});
                    state.store.Commit();
                    return answer;
                } catch (const localservice::Refusal&) {
                    state.store.Discard();
                }
        return {};
    }
    std::vector<PurchaseDetails> Owned() {
        return FromJson<std::vector<PurchaseDetails>>(Ask("sandbox/purchases")["purchases"]).Or({});
    }
    bool Owns(const char* product) {
        return std::ranges::any_of(Owned(), [=](auto& it) { return it.productId == product && it.isPurchased; });
    }
};

// Connects the program with the sandbox store. After a number of steps the program counts as killed, and nothing that
// it does afterwards has an effect.
struct Door : QVBillingClient {
    Ledger& ledger;
    int stepsToLive;
    int secondsLate = 0;
    std::optional<Saved> left;  // the saves at the moment of the kill

    Door(Ledger& store, int steps) : ledger(store), stepsToLive(steps) { Instance = this; }
    ~Door() { Instance = nullptr; }
    bool Lives() {
        if (stepsToLive-- == 0) left = ReadSaves();
        return !left;
    }
    void Buy(const std::string& product, const std::string& old, QVProrationType rule) {
        if (!Lives()) return;
        const Json answer = ledger.Ask("sandbox/buy", {{"product_id", product},
                                                       {"instead_of", old},
                                                       {"rule", std::string(NameOf(rule))},
                                                       {"seconds_late", std::to_string(secondsLate)}});
        if (Lives()) onPurchaseComplete(FromJson<PurchaseDetails>(answer["purchase"]).Or({.productId = product}));
    }
    void QuerySKUDetails(const Products&) override {}
    void PurchaseItem(const std::string& product, QVPurchaseType) override { Buy(product, "", {}); }
    void UpgradeOrDowngradeSubscription(const std::string& product, const std::string& old,
                                        QVProrationType rule) override {
        Buy(product, old, rule);
    }
    void ConsumeItem(const std::string&, const std::string& token) override {
        if (Lives()) ledger.Ask("sandbox/consume", {{"token", token}});
        Lives();
    }
    void RestoreAlreadyPurchasedItems() override {
        if (Lives()) onRestoreComplete(ledger.Owned());
    }
    void ShowSubscription(const std::string& product) override { ledger.Ask("sandbox/end", {{"product_id", product}}); }
};

// One run of the program.
struct Program {
    PlayerData player;
    PlayerProgressionData progress;
    PlayerSaveData save;
    StoreDataManager store;
    Door door;

    explicit Program(Ledger& ledger, int steps = -1) : door(ledger, steps) {
        player.InitialiazeTeamSystem();
        player.m_wallet->Initialize();
        save.Load();
        player.Initialiaze();
        store.Initialize();
        IAPManager::Instance().Init(store);
    }
    ~Program() {
        PlayerSaveData::Flush();
        if (door.left) PutBack(*door.left);
    }
    std::int64_t Purse(eCurrency money) { return player.m_wallet->Balance(money); }
    int Robots() {
        auto owned = player.GetOwnedCharacter(eCharacterNames::Kolos90, eRarity::STAR_3);
        return owned ? owned->Quantity() : 0;
    }
    void SaveAll() {
        save.Save(SaveTo::Disk);
        PlayerSaveData::Flush();
    }
};

}  // namespace

// If the save can't be written, the purchase must stay open with the store and be delivered at the next start.
TEST(Purchases, AFailedSaveLosesNoPurchase) {
    PricingPlugin::Instance().UseShipped();
    GameClock::SetTest(20000 * OneDay);
    Ledger ledger;
    std::int64_t gold = 0;
    Saved before;
    {
        Program run(ledger);
        gold = run.Purse(eCurrency::Gold);
        run.SaveAll();
        before = ReadSaves();
        PutBack({});
        ASSERT_TRUE(Files::MakeFolder(Files::DataFolder() + "/player.save/in the way"));
        ExpectError("can't write");
        StorePurchase::Attempt({run.store.GetStoreDataItem(Gold)}, {});
        EXPECT_EQ(run.Purse(eCurrency::Gold), gold + 500);
        EXPECT_TRUE(ledger.Owns(Gold)) << "the purchase must stay open with the store";
    }
    PutBack(before);
    for (int start = 0; start < 2; ++start) {
        Program run(ledger);
        EXPECT_EQ(run.Purse(eCurrency::Gold), gold + 500) << "at start " << start;
        EXPECT_FALSE(ledger.Owns(Gold));
    }
    PutBack({});
    GameClock::SetTest(0);
}

TEST(Purchases, APurchaseIsDeliveredOnceEvenIfTheProgramIsKilled) {
    PricingPlugin::Instance().UseShipped();
    Random chance(7);
    GameClock::SetTest(20000 * OneDay);
    Ledger ledger;
    int killed = 0, bought = 0;
    for (int course = std::getenv("TEST_LONG") ? 10000 : 100; course > 0; --course) {
        const char* product = std::array{Gold, Robot, Supplies, Plenty}[std::size_t(chance.Range(0, 4))];
        int steps = chance.Range(0, 12);
        std::int64_t gold = 0, cash = 0;
        bool hadSupplies = ledger.Owns(Supplies) || ledger.Owns(Plenty);
        int before = ledger.state.store.Get("sandbox.next").Int(1);
        {
            Program run(ledger);
            gold = run.Purse(eCurrency::Gold), cash = run.Purse(eCurrency::Cash);
            run.SaveAll();
        }
        {
            Program run(ledger, steps);
            run.door.secondsLate = chance.Chance(0.3f) ? 60 : 0;
            bool cancels = chance.Chance(0.2f);
            if (!cancels) StorePurchase::Attempt({run.store.GetStoreDataItem(product)}, {});
            if (chance.Chance(0.2f)) run.door.ShowSubscription(product);
            killed += bool(run.door.left);
        }
        GameClock::SetTest(GameClock::Seconds() + 61);  // late payments have arrived by now
        bool isSold = ledger.state.store.Get("sandbox.next").Int(1) > before;
        bought += isSold;
        for (int again = 0; again < 2; ++again) {
            Program run(ledger);
            std::string what =
                fmt::format("{} killed after {} steps, sold: {}, start {}", product, steps, isSold, again);
            ASSERT_EQ(run.Purse(eCurrency::Gold), gold + (isSold && product == Gold ? 500 : 0)) << what;
            int share = product == Supplies ? 500 : product == Plenty ? 1000 : 0;
            ASSERT_EQ(run.Purse(eCurrency::Cash), cash + (isSold && !hadSupplies ? share : 0)) << what;
            ASSERT_EQ(run.Robots(), ledger.Owns(Robot)) << what;
            for (const char* subscription : {Supplies, Plenty})
                ASSERT_EQ(bool(run.progress.m_SubscriptionData->GetSubscription(subscription)),
                          ledger.Owns(subscription))
                    << what;
            run.player.m_wallet->AttemptDebit(eCurrency::Gold, int(run.Purse(eCurrency::Gold)), "");
            run.player.m_wallet->AttemptDebit(eCurrency::Cash, int(run.Purse(eCurrency::Cash)), "");
            if (again == 0) gold = cash = 0, isSold = false;
            run.SaveAll();
        }
        GameClock::SetTest(GameClock::Seconds() + chance.Range(0, 3) * OneDay);
    }
    EXPECT_GT(killed, 10);
    EXPECT_GT(bought, 10);
    GameClock::SetTest(0);
}
