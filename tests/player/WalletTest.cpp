#include <fmt/format.h>

#include "Test.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "config/inbox/Inbox.h"
#include "core/GameClock.h"
#include "core/GameTypes.h"
#include "core/ItemCategory.h"
#include "engine/base/Json.h"
#include "engine/base/Random.h"
#include "engine/widgets/Theme.h"
#include "player/items/BeltBonus.h"
#include "player/items/EconomyEvents.h"
#include "player/items/InboxMessage.h"
#include "player/items/ItemInfo.h"
#include "player/items/PlayerWallet.h"
#include "player/items/Reward.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/RwdData.h"
#include "player/items/SpecialCurrencyManager.h"
#include "player/items/XpLevels.h"
#include "screens/items/ItemLook.h"

namespace {

TEST(Wallet, CreditsRespectTheLimitAndNeverLowerTheBalance) {
    PlayerWallet wallet;
    std::int64_t limit = wallet.GetCurrencyLimit(eCurrency::Gold);
    struct {
        std::int64_t before;
        int amount;
        std::int64_t after;
        bool success;
    } cases[] = {{10, 5, 15, true},
                 {limit - 3, 10, limit, true},
                 {limit + 50, 10, limit + 50, true},
                 {10, 0, 10, false},
                 {10, -5, 10, false}};
    for (auto& c : cases) {
        wallet.m_Currencies[eCurrency::Gold] = c.before;
        EXPECT_EQ(wallet.AttemptCredit(eCurrency::Gold, c.amount), c.success);
        EXPECT_EQ(wallet.Gold(), c.after) << c.before << " + " << c.amount;
    }
    EXPECT_FALSE(wallet.AttemptCredit(eCurrency::InApp, 5));
}

struct Listener : engine::Tracked {};

TEST(Wallet, ADebitIsPaidInFullOrOffersAnExchange) {
    PlayerWallet wallet;
    wallet.m_Currencies[eCurrency::Gold] = 20;
    int answers = 0;
    std::int64_t missing = 0;
    PlayerWallet::WalletUpdateCallback answer = [&](bool paid) { answers += paid ? 1 : 100; };
    EXPECT_FALSE(wallet.AttemptDebit(eCurrency::Gold, 30, "Kit", answer));
    EXPECT_EQ(answers, 100) << "without an offer to exchange money, the payer must get the answer";

    Listener converter;
    PlayerWallet::OnLowCurrencyEvent.Add(&converter, [&](eCurrency, int, std::int64_t lack, const std::string&,
                                                         const auto&, const auto&) { missing = lack; });
    EXPECT_FALSE(wallet.AttemptDebit(eCurrency::Gold, 30, "Kit", answer));
    EXPECT_EQ(missing, 10);
    EXPECT_EQ(answers, 100);
    EXPECT_TRUE(wallet.AttemptDebit(eCurrency::Gold, 20, "Kit", answer));
    EXPECT_EQ(answers, 101);
    EXPECT_EQ(wallet.Gold(), 0);

    int told = 0;
    EconomyEvents::OnMoneyMoved.Add(&converter, [&](eCurrency, int change) { told += change; });
    EXPECT_TRUE(wallet.AttemptDebit(eCurrency::Reward, 1, "Gift", answer));
    EXPECT_EQ(told, -1) << "paying for a gift must be reported, too";
}

TEST(Wallet, EachCurrencyIsSavedAndHasItsTextsAndIcon) {
    PlayerWallet wallet, loaded;
    for (eCurrency currency : Currencies::All) {
        EXPECT_TRUE(wallet.AttemptCredit(currency, 100 + Number(currency)));
        const std::string name = ToUpper(NameOf(currency));
        for (const std::string& key :
             {"k_CURRENCY_" + name, "k_ITEM_CURRENCY_" + name, "k_ITEM_CURRENCY_" + name + "_desc", "k_SOURCE_" + name})
            EXPECT_TRUE(Localization::Has(key)) << "content/text/items.csv needs " << key;
        const bool canBeBought = currency == eCurrency::Gold || currency == eCurrency::Cash;
        EXPECT_TRUE(canBeBought || Localization::Has("k_SHORT_OF_" + name))
            << "content/text/store.csv needs k_SHORT_OF_" << name;
        for (bool isSmall : {false, true}) {
            const std::string icon = ItemLook::GetCurrencyIcon(currency, isSmall);
            EXPECT_TRUE(Theme::HasSprite(icon)) << "content/ui/theme/icons.theme needs " << icon;
        }
    }
    loaded.LoadData(wallet.Pack());
    for (eCurrency currency : Currencies::All)
        EXPECT_EQ(loaded.Balance(currency), 100 + Number(currency)) << NameOf(currency);
}

TEST(Wallet, BalancesSurviveTheSaveAndGoldPricesRoundUp) {
    PlayerWallet wallet;
    using enum eCurrency;
    for (auto [currency, amount] :
         {std::pair(Gold, 12), {Cash, 3400}, {MatchChips, 7}, {Respect, 55}, {Special, 1}, {Special2, 2}})
        wallet.m_Currencies[currency] = amount;
    EXPECT_TRUE(wallet.Pack().starts_with("12|3400|0|7|0|0|0|0|0|0|0|0|55|0|0|1|0|0|2|")) << wallet.Pack();
    wallet.LoadData("100|x");
    EXPECT_EQ(wallet.Gold(), 100);
    EXPECT_EQ(wallet.Cash(), 3400) << "a number that can't be read costs the player nothing";
    EXPECT_EQ(wallet.Respect(), 55);
    std::int64_t rate = GameVariables::Instance().PlayerWallet.GoldToCash;
    EXPECT_EQ(wallet.GetGoldAmount(2 * rate, eCurrency::Cash), 2);
    EXPECT_EQ(wallet.GetGoldAmount(2 * rate + 1, eCurrency::Cash), 3);
    EXPECT_EQ(wallet.GetGoldAmount(0, eCurrency::Cash), 1);
}

TEST(Belts, OnlyBeltsThatHaveNotExpiredMultiplyRewards) {
    GameClock::SetTest(1000000);
    BeltBonusList belts;
    belts.AddBeltBonus(BeltBonus(eBeltTypes::WC_Belt, 3, -10));
    EXPECT_FALSE(belts.HasValidBelt(eGameMode::STORY_MODE));
    belts.Win(eGameMode::STORY_MODE, 1.5f, 3600);
    belts.Win(eGameMode::STORY_MODE, 1.5f, 3600);
    EXPECT_FLOAT_EQ(belts.GetMultiplier(eGameMode::STORY_MODE), 1.5f)
        << "a second win must renew the belt, not add another one";
    EXPECT_TRUE(belts.JustEnded().empty()) << "the player would be told that the belt has ended";
    EXPECT_EQ(belts.Pack(), "1|1.5|1003600|;");
    belts.Win(eGameMode::PVE_EVENT, 2, 3600);
    for (eGameMode mode : {eGameMode::PVE_EVENT, eGameMode::ALLIANCE_EVENT, eGameMode::ALLIANCE_WAR})
        EXPECT_FLOAT_EQ(belts.GetMultiplier(mode), 2) << "the event belt must count in all events";
    GameClock::SetTest(1003600);
    EXPECT_FLOAT_EQ(belts.GetMultiplier(eGameMode::STORY_MODE), 1);
    EXPECT_EQ(belts.JustEnded().size(), 2u);
    EXPECT_TRUE(belts.JustEnded().empty()) << "the player is told once";
    GameClock::SetTest(0);
}

TEST(Experience, EachLevelNeedsItsOwnAmountOfExperience) {
    XpLevels levels;
    levels.Initialize();
    std::int64_t three = levels.GetXpRequired(1, 4);
    levels.CacheXpLevelUp();
    levels.AddXp(int(three) + 5);
    EXPECT_EQ(levels.m_CurrentXpLevel, 4);
    EXPECT_EQ(levels.m_CurrentXp, 5);
    EXPECT_EQ(levels.levelUpRewards.size(), 9u);
    EXPECT_TRUE(levels.GetXpLevelUp());
    EXPECT_EQ(levels.levelUpModes, (std::vector{eGameMode::PVP_EVENT, eGameMode::PVE_EVENT}))
        << "modes of skipped levels must be unlocked, too";
    EXPECT_EQ(levels.GetTotalXp(4, 5), levels.m_CurrentTotalXp);

    XpLevels first;  // without a call of `CacheXpLevelUp`, as at the start of a session
    first.LoadData("30|1");
    first.Initialize();
    first.AddXp(50);
    EXPECT_EQ(first.previousXp, 30) << "the popup needs the experience from before";

    XpLevels last;
    last.LoadData("7|999");
    last.Initialize();
    last.AddXp(100);
    EXPECT_EQ(last.Pack(), fmt::format("107|999|{}|", last.m_CurrentTotalXp));
    EXPECT_EQ(last.GetCurrentXpFactor(), 1);
}

RewardItem Of(eItemCategory category, int type, int quantity, float chance = 1) {
    return {category, type, -1, quantity, chance};
}

TEST(Rewards, RewardsCanBeMergedDrawnAndSaved) {
    using C = eItemCategory;
    Reward reward({Of(C::CURRENCY, 0, 100)}), more({Of(C::CURRENCY, 0, 100), Of(C::BOOSTS, 8, 1)});
    reward.AddRewardToReward(more);
    EXPECT_EQ(reward.m_ItemList.size(), 2u);
    EXPECT_EQ(reward.m_ItemList[0].m_quantity, 200);
    reward.RemoveReward(Reward({Of(C::BOOSTS, 8, 1)}));
    EXPECT_EQ(reward.m_ItemList.size(), 1u);

    // Each of two items comes as often as its chance says.
    Random::Game.Seed(5);
    int firstCame = 0;
    for (int i = 0; i < 1000; ++i) {
        Reward draw({Of(C::BOOSTS, 1, 1, 0.25f), Of(C::BOOSTS, 2, 1, 0.75f)});
        draw.ApplyProbabilityToReward();
        ASSERT_EQ(draw.CertainItems().size(), 1u);
        firstCame += draw.m_ItemList[0].m_subType1 == 1;
    }
    EXPECT_NEAR(firstCame, 250, 70);

    EXPECT_EQ(Of(C::CURRENCY, 1, 50).Pack(), "47;17;-17;507;17;");
    RewardItem item(C::NONE, 0, 9, 9, 0.5f);
    item.Load("47;177;");
    EXPECT_EQ(item.m_subType1, 17);
    EXPECT_EQ(item.m_subType2, 9);
    item.Load("47;177;-17;77;0.57;");
    EXPECT_EQ(item.Pack(), "47;177;-17;77;0.57;");
    EXPECT_EQ(RewardItem::FromItemName("CURRENCY`1`-1", 4).Pack(), "47;17;-17;47;17;");

    const std::string two = RwdData::PackRewards({item, Of(C::CURRENCY, 1, 50)});
    EXPECT_EQ(RwdData::UnPackRewards(two).size(), 2u);
    EXPECT_EQ(RwdData::PackRewards(RwdData::UnPackRewards(two)), two);
    EXPECT_TRUE(RwdData::UnPackRewards("#").empty());
}

TEST(Rewards, ItemsInRewardsOfLiveEventsMayBeGivenByNameOrByNumber) {
    auto read = [](const char* text) { return RwdData::ParseReward(*Json::Parse(text)); };
    for (const char* text :
         {R"({"rwItem": "SPONSORED_EV_ITEM", "subType1": "Brisko", "subType2": "BriskoItem2", "qty": 1})",
          R"({"rwItem": "SPONSORED_EV_ITEM", "subType1": "1", "subType2": "2", "qty": 1})"}) {
        RewardItem gift = read(text);
        EXPECT_EQ(ItemLook::GetTitle(ItemInfo(gift)), "RINGSIDE TICKET");
        EXPECT_EQ(InboxMessage::ReadRewards("YES,,,," + InboxMessage::PackRewards({gift})).at(0).Pack(), gift.Pack());
    }
    EXPECT_EQ(read(R"({"rwItem": "GACHA_SHARED_KEYS", "qty": 2})").m_subType1, 0);
    EXPECT_EQ(read(R"({"rwItem": "ALLIANCE_POINT_MULTIPLIER", "subType1": "X2", "qty": 1})").m_subType1, 0);
    for (const char* nobody : {"MAX", "68", "Nobody"})  // "MAX" only marks the end of the list of robots
        EXPECT_EQ(
            read(fmt::format(R"({{"rwItem": "characters", "subType1": "{}", "qty": 1}})", nobody).c_str()).m_subType1,
            -1);
    for (const char* refill : {R"({"rwItem": "ENERGY_REFILLS", "subType1": "1", "subType2": "7", "qty": 1})",
                               R"({"rwItem": "ENERGY_REFILLS", "subType1": "1", "subType2": "Sun", "qty": 1})"})
        EXPECT_EQ(ItemInfo(read(refill)).Subtype2, 0) << "must be normal energy: " << refill;
}

TEST(Rewards, TheInboxGetsRewardsOnceWithTheirNames) {
    std::vector<RewardItem> rewards{{eItemCategory::CURRENCY, 0, -1, 500}, {eItemCategory::CHARACTERS, 1, 3, 2}};
    for (int i = 0; i < 2; ++i) EXPECT_TRUE(RewardAnalyser::AddRewardToInbox(rewards, "Well done", "", "finals", 0));
    EXPECT_FALSE(RewardAnalyser::AddRewardToInbox({}, "Nothing", "", "", 0));
    Inbox::Rewards inbox = Inbox::GetAllRewardList();
    ASSERT_EQ(inbox.size(), 1u);
    EXPECT_EQ(inbox[0]->rewardData, "YES,,,,CURRENCY;Gold;;500~CHARACTERS;Gravecaller;STAR_4;2");
    auto read = InboxMessage::ReadRewards(inbox[0]->rewardData + "~NONSENSE;1;1;1~CURRENCY;Gold");
    ASSERT_EQ(read.size(), 2u);
    for (std::size_t i = 0; i < read.size(); ++i) EXPECT_EQ(read[i].Pack(), rewards[i].Pack());
    inbox[0]->rewardData = "YES,,,,CURRENCY;Gold;;5~INBOX_PROGRESSION;2026-12-24~CURRENCY;Cash;;5";
    EXPECT_EQ(InboxMessage(inbox[0]).version, "2026-12-24") << "the day must be found between gifts";
    // With blanks, as the developers may type the rewards.
    inbox[0]->rewardData = "YES,,,, CURRENCY; Cash; ; 5 ~ INBOX_PROGRESSION; 2026-12-24";
    const InboxMessage typed(inbox[0]);
    EXPECT_EQ(typed.version, "2026-12-24");
    ASSERT_EQ(typed.m_RewardItem.size(), 1u);
    EXPECT_EQ(typed.m_RewardItem[0].Pack(), RewardItem(eCurrency::Cash, 5).Pack());
}

TEST(Rewards, AGiftOfANewerVersionWaitsInTheInbox) {
    auto letter = engine::Make<InboxSystem::Reward>();
    for (const char* unknown : {"CHARACTERS;Newcomer;STAR_4;1", "CURRENCY;Stardust;;5", "HATS;Red;;1"}) {
        letter->rewardData = std::string("YES,,,,CURRENCY;Gold;;5~") + unknown;
        const InboxMessage message(letter);
        EXPECT_TRUE(message.RewardValid()) << unknown;
        EXPECT_FALSE(message.CanClaim()) << unknown;
        EXPECT_FALSE(message.IsClaimed()) << unknown;
    }
    letter->rewardData = "YES,,,,CURRENCY;Gold;;5~CHARACTERS;Gravecaller;STAR_4;1";
    EXPECT_TRUE(InboxMessage(letter).CanClaim());
}

TEST(Rewards, AnInvitationInTheInboxHasItsId) {
    auto letter = engine::Make<InboxSystem::Reward>();
    for (const char* data : {"NO,YES,,,ALLIANCE_INVITE_PREFIX,,k_ALLIANCE_INVITE_LOOK,i7",
                             "NO,YES,,,ALLIANCE_INVITE_PREFIX`9`Nuts, Bolts`NB`7`30`c4`03`i7`01/02/2026 10:00"}) {
        letter->rewardData = data;
        EXPECT_TRUE(InboxMessage(letter).m_isInvite);
        EXPECT_EQ(InboxMessage(letter).m_productId, "i7") << data;
    }
}

}  // namespace
