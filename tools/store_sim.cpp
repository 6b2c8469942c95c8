// Simulates a player's first thirty days with the store: store_sim [fights a day] [difficulty] [seed] [days]
// The player plays the story, buys what the three best robots need, and spends gold on loot cases with robots. A row
// has the day; cash and gold gained, and left at night; things bought, and things that the player wanted after the last
// fight but couldn't buy; rating of the best robot; account level; the number of robots by stars; and fights won.
#include <fmt/format.h>

#include "StoryPlayer.h"
#include "core/GameClock.h"
#include "engine/base/Text.h"
#include "player/TutorialProgressionData.h"
#include "player/pricing/PricingPlugin.h"

namespace {

struct Shopper {
    StoryPlayer player;
    StoreDataManager store;
    Collector& hands = player.hands;

    Shopper() {
        player.progress.m_tutorial->SetTutorialCompleteAll();
        player.data.m_intallDate = std::to_string(GameClock::Seconds());
        PricingPlugin::Instance().UseShipped();
        store.Initialize();
        hands.store = &store;
    }
    PlayerWallet& Purse() { return *player.data.m_wallet; }

    void SpendGold() {
        if (Purse().Gold() >= 200) hands.Buy(store.GetStoreDataItem("zelt2.item_bundle.supplies"));
        hands.BuyCases();
    }

    std::string Stars() const {
        std::string text;
        for (eRarity rarity : {eRarity::STAR_1, eRarity::STAR_2, eRarity::STAR_3, eRarity::STAR_4, eRarity::STAR_5})
            text += (text.empty() ? "" : "/") + std::to_string(player.data.GetCharCount(rarity));
        return text;
    }
};

}  // namespace

int main(int count, char** arguments) {
    auto argument = [&](int index, int fallback) { return index < count ? ParseInt(arguments[index]) : fallback; };
    constexpr std::int64_t day = 86400, begin = 20000 * day + day / 2;
    Random::Game.Seed(std::uint32_t(argument(3, 1)));
    GameClock::SetTest(begin);
    Shopper shopper;
    shopper.player.difficulty = argument(2, 0);
    fmt::print("day  earned cash  gold | left cash  gold | bought wishes | rating level robots won\n");
    for (int today = 1; today <= argument(4, 30); ++today) {
        GameClock::SetTest(begin + today * day);
        shopper.hands.bought = shopper.hands.wishes = 0;
        int won = 0;
        std::int64_t cash = 0, gold = 0;
        auto earn = [&](auto what) {
            std::int64_t cashBefore = shopper.Purse().Cash(), goldBefore = shopper.Purse().Gold();
            what();
            cash += shopper.Purse().Cash() - cashBefore, gold += shopper.Purse().Gold() - goldBefore;
        };
        earn([&] { shopper.hands.TakeGift(); });
        shopper.hands.Items().AddGacha(GachaType::DAILY, 1);
        for (int fight = 0; fight < argument(1, 30); ++fight) {
            earn([&] { won += shopper.player.PlayNextFight().won, shopper.hands.OpenCases(); });
            shopper.hands.Upgrade();
            shopper.hands.wishes = 0;
            shopper.hands.BuyForRobots();
        }
        shopper.SpendGold();
        fmt::print("{:3} {:12} {:5} | {:9} {:5} | {:6} {:6} | {:6.0f} {:5} {} {}\n", today, cash, gold,
                   shopper.Purse().Cash(), shopper.Purse().Gold(), shopper.hands.bought, shopper.hands.wishes,
                   shopper.player.Rating(), shopper.player.data.m_XpLevels->m_CurrentXpLevel, shopper.Stars(), won);
    }
}
