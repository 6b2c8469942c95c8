// The treasury of an alliance, its multipliers, and gifts among its members, as the player sees them.
#include <algorithm>
#include <optional>
#include <thread>

#include "OnService.h"
#include "alliance/AllianceManager.h"
#include "alliance/AllianceMembership.h"
#include "alliance/AllianceRating.h"
#include "alliance/economy/AllianceBoostManager.h"
#include "alliance/economy/AllianceGifts.h"
#include "alliance/economy/AllianceWallet.h"
#include "alliance/economy/DonationRequestData.h"
#include "alliance/economy/MemberDonationStats.h"
#include "config/ClanRulesData.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "config/inbox/Reward.h"
#include "core/BoostTypes.h"
#include "core/GameClock.h"
#include "core/GameTypes.h"
#include "core/ItemCategory.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "engine/render/Font.h"
#include "engine/widgets/UILabel.h"
#include "hub/GameManager.h"
#include "localservice/ServiceRoutes.h"
#include "online/Asked.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/ClanActivityManager.h"
#include "online/clan/ClanCalls.h"
#include "online/clan/ClanDataCalls.h"
#include "online/clan/ClanWalletCalls.h"
#include "online/clan/QV_AsyncClanData.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanActivities.h"
#include "online/clan/QV_ClanActivityItemRequested.h"
#include "online/clan/QV_ClanWallet.h"
#include "online/records/ProfileCalls.h"
#include "online/records/QV_GlobalInventory.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_User.h"
#include "online/service/QV_AsyncInventory.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/Boosts.h"
#include "player/items/InboxMessage.h"
#include "player/items/ItemInventory.h"
#include "player/items/PlayerWallet.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/ServerWallet.h"
#include "player/items/Warehouse.h"
#include "progression/MapPosition.h"
#include "progression/PlayerProfileData.h"
#include "robots/CharacterDetails.h"
#include "save/PlayerSaveData.h"
#include "screens/alliance/treasury/PanelPopupAllianceBoosts.h"
#include "screens/alliance/treasury/PanelPopupAllianceDonateSelect.h"
#include "screens/alliance/treasury/TreasuryNotice.h"
#include "screens/home/PanelPopupPlayerProfile.h"
#include "screens/items/ItemLook.h"
#include "shop/ItemShop.h"
#include "tester/Walkthrough.h"
#include "ui/PopupManager.h"

namespace {

class Treasury : public OnService {
protected:
    static PlayerWallet& Purse() { return *PlayerData::Instance->m_wallet; }
    static AllianceParcels& Post() { return AllianceWallet::Instance->parcels; }
    static Ptr<QV_Clan> Alliance() { return QV_SignedIn::Clan(); }
    static std::int64_t Loyalty() { return PlayerProfileData::Mine->allianceLoyaltyEarned; }

    void Join() {
        ASSERT_TRUE(OpenEvents());  // on the way, the player chooses a user name
        ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_5"));
        ASSERT_TRUE(ComesIn("PanelMenuAllianceClanObject"));
        ASSERT_TRUE(Press("PanelMenuAllianceClanObject", "OnButton_Select"));
        ASSERT_TRUE(ShownWithin("PanelMenuAllianceMemberObject", 10));
        engine::RunFrames(30);
        ASSERT_TRUE(Press("PanelPopupAllianceClanInfo", "OnButton_Join"));
        ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right"));
        ASSERT_TRUE(ShownWithin("PanelMenuAllianceHome", 10));
        ASSERT_TRUE(RunUntil([] { return Alliance() && Alliance()->members.size() > 1; }, 10));
        Purse().AttemptCredit(eCurrency::Cash, 10000);
        Look();
    }
    void Found() {
        ASSERT_TRUE(OpenEvents());
        ASSERT_TRUE(Asked(CreateClan::Own({{"name", "Night Shift"}, {"tag", "NSHFT"}, {"membership", "open"}})));
        ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_5"));
        ASSERT_TRUE(ShownWithin("PanelMenuAllianceHome", 10));
    }
    void FoundWithMettle(int mettle) {
        Found();
        Purse().AttemptCredit(eCurrency::Mettle, mettle);
        ASSERT_TRUE(AllianceGifts::Donate(eCurrency::Mettle, mettle, 0, {}));
        ASSERT_TRUE(RunUntil([=] { return AllianceWallet::Balance(eCurrency::Mettle) == mettle; }, 20));
    }
    // As if another leader had bought this boost, and no other one were running.
    static bool IsBoughtElsewhere(const std::string& id, eAllianceBoostID boost) {
        const AllianceBoostItem others{.m_ID = id, .m_Boost = boost, .m_EndTimeStamp = GameClock::Seconds() + 1800};
        return bool(Asked(Elsewhere<UpdateClanSavedData>{
            UpdateClanSavedData::Own({{"BoostItems", engine::PrintJson(AllianceBoostManager::Items{others})}})}));
    }
    void Look() {  // gets the treasury's present amounts from the service
        ASSERT_TRUE(Asked(GetClanWallet{QV_SignedIn::ClanId()}));
    }
    bool OpenPage(std::string_view title, std::string_view page) {
        engine::RunFrames(60);
        bool isShown = OpenTab(title) && ShownWithin(page, 5);
        engine::RunFrames(60);
        return isShown;
    }
};

TEST_F(Treasury, ADonationArrivesAndBringsLoyalty) {
    Join();
    EXPECT_GT(AllianceWallet::Balance(eCurrency::Cash), 1000) << "the service's members donate, too";
    const std::vector<Currency> prices = {{eCurrency::Special, 500}, {eCurrency::Cash, 1e9}, {eCurrency::Gold, 1e9}};
    EXPECT_EQ(AllianceWallet::GetInsufficientCurrency({prices[0]}), eCurrency::None)
        << "this currency can't be donated";
    EXPECT_EQ(AllianceWallet::GetInsufficientCurrency(prices), eCurrency::Cash);
    EXPECT_GT(MemberDonationStats::Of(*Alliance()).m_MemberDonationList.front().m_donationCredit, 0);
    std::int64_t purse = Purse().Cash(), treasury = AllianceWallet::Balance(eCurrency::Cash), loyalty = Loyalty();
    ASSERT_TRUE(OpenPage("Treasury", "PanelMenuAllianceTreasury"));
    ASSERT_TRUE(Press("TreasuryCurrencyObject", "OnButton_Donate"));
    engine::RunFrames(30);
    Purse().AttemptCredit(eCurrency::Cash, 5), purse += 5;
    EXPECT_EQ(ui.Text("DonationAmountObject", "labelOwned"),
              FormatText("You have {0:N0} (up to 10,000 at once)", purse))
        << "including what the player has won meanwhile";
    ASSERT_TRUE(Press("DonationAmountObject", "OnButton_Increment"));
    EXPECT_EQ(ui.Text("DonationAmountObject", "labelValue"), "1") << "any amount can be donated";
    for (int quick = 0; quick < 10; ++quick) ASSERT_TRUE(Press("DonationAmountObject", "OnButton_Increment"));
    EXPECT_EQ(ui.Text("DonationAmountObject", "labelValue"), "11") << "each press is one step, however fast they come";
    glm::vec2 more;
    ASSERT_EQ(Walkthrough::Reach("DonationAmountObject", "OnButton_Increment", more), "");
    UITouch::Down(0, more);
    engine::RunFrames(240);
    UITouch::Up(0, more);
    std::string held = ui.Text("DonationAmountObject", "labelValue");
    EXPECT_GT(ParseInt(held), 40) << "a held button counts faster and faster";
    engine::RunFrames(60);
    EXPECT_EQ(ui.Text("DonationAmountObject", "labelValue"), held);
    std::string total = ui.Text("PanelPopupAllianceDonate", "labelTotal");
    std::string gain = ui.Text("PanelPopupAllianceDonate", "labelLoyalty");
    ASSERT_TRUE(Press("PanelPopupAllianceDonate", "OnButton_Donate"));
    ASSERT_TRUE(RunUntil([] { return Post().IsEmpty(); }, 20));
    std::int64_t given = purse - Purse().Cash();
    EXPECT_EQ(FormatText("{0:N0}", given), total);
    EXPECT_GT(given, 0);
    EXPECT_EQ(AllianceWallet::Balance(eCurrency::Cash), treasury + given);
    EXPECT_GT(Loyalty(), loyalty);
    EXPECT_EQ(FormatText("+{0:N0}", Loyalty() - loyalty), gain) << "the announced amount";
    ASSERT_TRUE(ComesIn("PanelPopupOk") && !ui.Find("PanelPopupAllianceDonate"));
    EXPECT_EQ(ui.Text("PanelPopupOk", "labelInfo"),
              Localize("k_TREASURY_THANKS", total + " " + ItemLook::GetTitle(eCurrency::Cash),
                       FormatText("{0:N0}", treasury + given)));
    ASSERT_TRUE(Press("PanelPopupOk", "OnButton_Center"));
    engine::RunFrames(60);
    PlayerProfileData::Mine->allianceLoyaltyEarned += 50;  // earned in another alliance
    ASSERT_TRUE(OpenPage("Members", "PanelMenuAllianceMembers"));
    EXPECT_EQ(AllianceRating::LoyaltyOf(*Alliance()->GetMember(QV_SignedIn::userName)), Loyalty() - 50);
    ASSERT_TRUE(OpenPage("Treasury", "PanelMenuAllianceTreasury"));
    EXPECT_EQ(ui.Text("PanelMenuAllianceTreasury", "labelOwnLoyalty"), FormatText("{0:N0}", Loyalty() - 50));
    Alliance()->wallet->bookings.push_back({"gone", GameClock::Seconds(), {{ServerWallet::KeyOf(eCurrency::Cash), 7}}});
    const MemberDonationStats week = MemberDonationStats::Of(*Alliance());
    const auto& donors = week.m_MemberDonationList;
    std::int64_t sum = 0;
    for (const WalletDonation& donor : donors) sum += donor.m_Credit[eCurrency::Cash];
    EXPECT_EQ(sum, week.given[eCurrency::Cash]) << "the sum includes donations of former members";
    auto own = std::ranges::find(donors, QV_SignedIn::userName, &WalletDonation::userName);
    ASSERT_NE(own, donors.end());
    EXPECT_EQ(own->m_Credit[eCurrency::Cash], given);
}

TEST_F(Treasury, SmallDonationsBringAsMuchLoyaltyAsOneLargeOne) {
    Join();
    int step = int(Purse().BoughtWith(1, eCurrency::Cash));
    struct {
        int cash, loyalty, missing;  // missing: cash until the next point of loyalty
    } gifts[] = {{1, 0, step - 1}, {1, 0, step - 2}, {step - 2, 1, step}, {step - 1, 0, 1}, {3 * step + 1, 4, step}};
    for (auto [cash, gained, missing] : gifts) {
        std::int64_t loyalty = Loyalty();
        EXPECT_EQ(AllianceGifts::Loyalty(eCurrency::Cash, cash, 0), gained) << "announced before " << cash;
        EXPECT_EQ(AllianceGifts::MissingForMore(eCurrency::Cash, cash, 0), missing);
        ASSERT_TRUE(AllianceGifts::Donate(eCurrency::Cash, cash, 0, {}));
        ASSERT_TRUE(RunUntil([] { return Post().IsEmpty(); }, 20));
        EXPECT_EQ(Loyalty(), loyalty + gained) << cash;
    }

    std::int64_t loyalty = Loyalty();
    // The service refuses this donation, because there is no such alliance.
    Post().Send({.clanId = std::string(32, 'a'), .money = {eCurrency::Cash, double(step - 1)}}, {});
    for (int half : {step / 2, step - step / 2}) ASSERT_TRUE(AllianceGifts::Donate(eCurrency::Cash, half, 0, {}));
    ASSERT_TRUE(RunUntil([] { return Post().IsEmpty(); }, 20));
    EXPECT_EQ(Loyalty(), loyalty + 1) << "only donations that have arrived count, even if several are on their way";
    ASSERT_TRUE(AllianceGifts::Donate(eCurrency::Cash, step - 1, 0, {}));
    ASSERT_TRUE(RunUntil([] { return Post().IsEmpty(); }, 20));
    ASSERT_TRUE(StartAgain());
    EXPECT_EQ(AllianceGifts::Loyalty(eCurrency::Cash, 1, 0), 1) << "the donated amount is kept";
}

TEST_F(Treasury, ItsOpenPageShowsDonationsOfOthers) {
    Join();
    ASSERT_TRUE(OpenPage("Treasury", "PanelMenuAllianceTreasury"));
    auto balance = [this] { return ui.Text("TreasuryCurrencyObject", "labelBalance"); };
    auto given = [this] { return ui.Text("TreasuryCurrencyObject", "labelWeek"); };
    std::string before = balance(), givenBefore = given();
    now += 20 * 3600;
    EXPECT_TRUE(RunUntil([&] { return balance() != before && given() != givenBefore; }, 5));
    now = MemberDonationStats::WeekEndTimeStamp() + 1;
    QV_AsyncMultiplayer::Instance->GetCurrentTime();
    std::string nothing = Localize("k_TREASURY_GIVEN", "0");
    EXPECT_TRUE(RunUntil([&] { return given() == nothing; }, 5)) << given();
}

TEST_F(Treasury, DonationWeeksAreCountedFromTheConfiguredStart) {
    TREASURY& rules = const_cast<GameVariables&>(GameVariables::Instance()).Treasury;
    const TREASURY before = rules;
    const std::int64_t time = GameClock::Seconds();
    struct {
        std::int64_t first, length, start;
    } cases[] = {{time - 250, 100, time - 50}, {time + 30, 100, time + 30}, {time - 250, 0, time - 250}};
    for (auto [first, length, start] : cases) {
        rules.AllianceDonationStartTime = first, rules.AllianceDonationEndDurationInSecs = length;
        EXPECT_NEAR(double(MemberDonationStats::WeekStartTimeStamp() - start), 0, 2) << first - time;
        EXPECT_NEAR(double(MemberDonationStats::WeekEndTimeStamp() - start), double(length), 2);
    }
    rules = before;
}

// The program ends while the money is on its way: before it was sent, and after it has arrived.
TEST_F(Treasury, DonatedMoneyArrivesOnceWheneverTheProgramEnds) {
    Join();
    std::int64_t purse = Purse().Cash(), treasury = AllianceWallet::Balance(eCurrency::Cash);
    ASSERT_TRUE(AllianceGifts::Donate(eCurrency::Cash, 700, 0, {}));
    // Meanwhile the service answers, but the game doesn't hear it, as if it had ended.
    std::this_thread::sleep_for(std::chrono::milliseconds(300));
    ASSERT_TRUE(StartAgain());
    EXPECT_EQ(Purse().Cash(), purse - 700);
    ASSERT_TRUE(RunUntil([] { return Alliance() && Post().IsEmpty(); }, 60));
    Look();
    EXPECT_EQ(AllianceWallet::Balance(eCurrency::Cash), treasury + 700);
    EXPECT_EQ(Purse().Cash(), purse - 700);

    Post().Load(
        FormatText(R"({{"parcels":[{{"id":"not-sent-yet","clanId":"{0}","money":{{"Type":"Cash","Amount":50}}}}]}})",
                   Alliance()->id));
    now += 60;  // after this time the game sends the donation again
    ASSERT_TRUE(RunUntil([] { return Post().IsEmpty(); }, 60));
    EXPECT_EQ(AllianceWallet::Balance(eCurrency::Cash), treasury + 750);
}

TEST_F(Treasury, MoneyForAMissingAllianceComesBack) {
    Join();
    std::int64_t purse = Purse().Cash();
    ASSERT_TRUE(Purse().AttemptDebit(eCurrency::Cash, 300, "test"));
    AllianceParcels::Outcome outcome = AllianceParcels::Arrived;
    Post().Send({.clanId = std::string(32, 'a'), .money = {eCurrency::Cash, 300}, .paid = {{eCurrency::Cash, 300}}},
                [&](AllianceParcels::Outcome told) { outcome = told; });
    ASSERT_TRUE(RunUntil([] { return Post().IsEmpty(); }, 20));
    EXPECT_EQ(outcome, AllianceParcels::Refused);
    EXPECT_EQ(Purse().Cash(), purse);
    EXPECT_FALSE(AllianceGifts::Donate(eCurrency::Cash, int(purse) + 1, 0, {})) << "more than the player has";
    EXPECT_FALSE(AllianceGifts::Donate(eCurrency::Cash, 0, 0, {}));
}

TEST_F(Treasury, ASurplusPointMultiplierBecomesMoney) {
    Found();
    const auto& held = PlayerData::Instance->m_PlayerInventory->m_ItemsInventory->m_OwnedAlliancePointMultiplierItem;
    const ItemInfo multiplier(eItemCategory::ALLIANCE_POINT_MULTIPLIER, 0);
    std::size_t before = 0;
    const auto purse = Purse().Cash();
    do {  // all within one frame, so that no multiplier reaches the alliance meanwhile
        before = held.size();
        ASSERT_LT(before, 100u);
        RewardAnalyser::ProcessItem(multiplier, 1);
    } while (held.size() > before);
    EXPECT_GT(before, 1u);
    EXPECT_GT(Purse().Cash(), purse);
}

TEST_F(Treasury, AnEarnedPointMultiplierWaitsForItsStartAndThenRaisesThePoints) {
    Found();
    EXPECT_EQ(AllianceBoostManager::AllianceMultiplier(), 1);
    RewardAnalyser::ProcessItem(ItemInfo(eItemCategory::ALLIANCE_POINT_MULTIPLIER, 0), 1);
    // The game hands the multiplier over to the alliance. If that fails because another change comes first, it tries
    // again after half a minute.
    ASSERT_TRUE(RunUntil([] { return AllianceBoostManager::Waiting().size() == 1; }, 60));
    ASSERT_TRUE(RunUntil(
        [] {
            return PlayerData::Instance->m_PlayerInventory->m_ItemsInventory->m_OwnedAlliancePointMultiplierItem
                .empty();
        },
        20));
    EXPECT_EQ(AllianceBoostManager::AllianceMultiplier(), 1);
    ASSERT_TRUE(OpenPage("Treasury", "PanelMenuAllianceTreasury"));
    ASSERT_TRUE(Press("PanelMenuAllianceTreasury", "OnButton_Multipliers"));
    engine::RunFrames(60);
    ASSERT_TRUE(ui.Press("PanelPopupMultiplierObject", "OnButton_Select"));
    ASSERT_TRUE(RunUntil([] { return AllianceBoostManager::AllianceMultiplier() == 1.1; }, 20));
    EXPECT_TRUE(AllianceBoostManager::Waiting().empty());
    auto& config = const_cast<GameVariables&>(GameVariables::Instance()).m_AllianceEvtScoreConfig;
    const double usual = std::exchange(config.AllianceMultiplierIncrease, 0.25);
    EXPECT_EQ(AllianceBoostManager::ShownMultiplier(), "x1.25");
    config.AllianceMultiplierIncrease = usual;
    EXPECT_EQ(AllianceBoostManager::ShownMultiplier(), "x1.1");
    engine::RunFrames(60);
    EXPECT_FALSE(ui.CanPress("PanelPopupMultiplierObject", "OnButton_Select"));
    struct : engine::Tracked {
        int changes = 0;
    } listener;
    AllianceBoostManager::OnMultiplierChanged.Add(&listener, [&] { ++listener.changes; });
    QV_Clan::OnSavedDataEvent(*Alliance());
    EXPECT_EQ(listener.changes, 0) << "the change concerned something else";
    now += 5 * 3600;
    QV_AsyncMultiplayer::Instance->GetCurrentTime();
    EXPECT_TRUE(RunUntil([] { return AllianceBoostManager::AllianceMultiplier() == 1; }, 20));
}

TEST_F(Treasury, MembersSendEachOtherGifts) {
    Join();
    for (const ItemRequestData& group : DonationRequestData::Get().ItemRequestData)
        for (const ItemRequest& request : group.ItemRequests) {
            const std::string name = AllianceGifts::NameOf(request.Item);
            EXPECT_TRUE(QV_GlobalInventory::CreateItem(name, 1)) << name << " is missing in the service's catalogue";
            Currency price = ItemShop::Price(AllianceParcel::ItemOf(name));
            EXPECT_TRUE(!price.Valid() || price.Amount == request.Price.Amount) << name << " costs more as a present";
        }
    int left = AllianceGifts::LeftToday();
    std::int64_t purse = Purse().Cash();
    PanelPopupPlayerProfile::Open(Alliance()->owner->userName);
    ASSERT_TRUE(RunUntil([this] { return ui.CanPress("PanelPopupPlayerProfile", "OnButton_Gift"); }, 20));
    engine::RunFrames(60);
    ASSERT_TRUE(Press("PanelPopupPlayerProfile", "OnButton_Gift"));
    engine::RunFrames(30);
    ASSERT_TRUE(Press("PanelPopupAllianceDonateSelectItemObject", "OnButton_Select_Req"));
    engine::RunFrames(30);
    Walkthrough::Hold(engine::Key::Return), engine::RunFrames(30);
    ASSERT_TRUE(ui.Find("PanelPopupAllianceDonateSelect")) << "the first key press only selects the button";
    EXPECT_EQ(Purse().Cash(), purse);
    Walkthrough::Hold(engine::Key::Return);
    ASSERT_TRUE(ShownWithin("PanelPopupOk", 20));
    EXPECT_TRUE(Post().IsEmpty());
    EXPECT_LT(Purse().Cash(), purse);
    EXPECT_EQ(AllianceGifts::LeftToday(), left - 1);
    const ItemRequest& gift = DonationRequestData::Get().ItemRequestData[0].ItemRequests[0];
    // The limit for gifts ends 16 hours after the last gift, so that a player who sends one a day is never stopped.
    for (int hours : {10, 20}) {
        now += hours * 3600;
        ASSERT_TRUE(Comes(QV_AsyncMultiplayer::OnCurrentTimeSuccessEvent,
                          [] { QV_AsyncMultiplayer::Instance->GetCurrentTime(); }));
        std::int64_t timeLeft = AllianceGifts::DayLeft();
        EXPECT_EQ(timeLeft > 0, hours == 10);
        bool isSent = false;
        AllianceGifts::Give(Alliance()->owner, gift, [&](AllianceParcels::Outcome) { isSent = true; });
        ASSERT_TRUE(RunUntil([&] { return isSent; }, 20));
        EXPECT_EQ(AllianceGifts::LeftToday(), left - (hours == 10 ? 2 : 1));
    }

    // Within some days other members send gifts to the player.
    std::size_t messages = InboxMessage::All().size();
    now += 7 * 86400;
    Look();
    QV_AsyncInventory::Instance->LoadUserInventory();
    ASSERT_TRUE(RunUntil([&] { return InboxMessage::All().size() > messages; }, 20));
    const auto& letter = *InboxMessage::All().front().m_RefRewardMsg;
    const std::string told = letter.RewardName() + letter.Description();
    EXPECT_NE(told.find(engine::Font::Icon("chip")), std::string::npos)
        << told << ": a sign tells them apart from people";
    EXPECT_EQ(engine::UILabel::Plain(told), told) << "the inbox shows the text without formatting";
}

TEST_F(Treasury, AGiftOfSeveralUnitsIsPaidAndCountedOnce) {
    Join();
    ClanRulesData::Instance().oneClickdonatecount = 3;
    const ItemRequest& gift = DonationRequestData::Get().ItemRequestData[0].ItemRequests[0];
    Purse().AttemptCredit(gift.Price.Type, 100000);
    const std::int64_t purse = Purse().Balance(gift.Price.Type);
    const int left = AllianceGifts::LeftToday();
    AllianceGifts::Give(Alliance()->owner, gift, [](auto) {});
    EXPECT_TRUE(RunUntil([] { return Post().IsEmpty(); }, 20));
    EXPECT_EQ(purse - Purse().Balance(gift.Price.Type), std::int64_t(gift.Price.Amount));
    EXPECT_EQ(AllianceGifts::LeftToday(), left - 1) << "it counts as one gift";
    ClanRulesData::Instance() = ClanRulesData::Load();
}

TEST_F(Treasury, APlayerWithoutMoneyForAGiftIsOfferedMoneyAndKeepsTheSelectedGift) {
    Join();
    Purse().AttemptDebit(eCurrency::Cash, int(Purse().Cash()), "");
    PanelPopupAllianceDonateSelect::Open(Alliance()->owner);
    engine::RunFrames(30);
    ASSERT_TRUE(Press("PanelPopupAllianceDonateSelectItemObject", "OnButton_Select_Req"));
    ASSERT_TRUE(Press("PanelPopupAllianceDonateSelect", "OnButton_Donate"));
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Left"));
    engine::RunFrames(30);
    EXPECT_TRUE(ui.CanPress("PanelPopupAllianceDonateSelect", "OnButton_Donate"));
    Purse().AttemptCredit(eCurrency::Cash, 10000);
    ASSERT_TRUE(Press("PanelPopupAllianceDonateSelect", "OnButton_Donate"));
    EXPECT_TRUE(ShownWithin("PanelPopupOk", 20));
    EXPECT_FALSE(ui.Find("PanelPopupAllianceDonateSelect"));
    EXPECT_LT(Purse().Cash(), 10000);
}

TEST_F(Treasury, FeaturesThatAreSwitchedOffAreNotOfferedAnywhere) {
    Found();
    ASSERT_TRUE(Asked(CreateProfile{{"username", "kim"}, {{"extras", PlayerProfileData::Mine->Pack()}}}));
    auto& rules = const_cast<GameVariables&>(GameVariables::Instance()).m_allianceData;
    auto& gifts = const_cast<DonationRequestData&>(DonationRequestData::Get()).DonorConfig;
    // Asks for invitations now, so that the game doesn't ask again during the test. The service doesn't know the
    // invitation below, which would then disappear.
    ASSERT_TRUE(Asked(GetPendingClanInvites{QV_SignedIn::Me()}));
    ASSERT_TRUE(InboxMessage::PushInvite("Copper Saints", "", 0, "1"));
    struct Case {
        const char* name;
        std::function<void(bool /*isOff*/)> turn;
        const char* offers;
    };
    const Case cases[] = {
        {"nothing", [](bool) {}, "invite gift own inbox"},
        {"invitations", [&](bool isOff) { rules.EnableInvites = !isOff; }, "gift own"},
        {"presents", [&, most = gifts.MaxGifts](bool isOff) { gifts.MaxGifts = isOff ? 0 : most; }, "invite own inbox"},
        {"alliances", [](bool isOff) { GameManager::Instance->m_blockAllianceMode = isOff; }, "gift"},
    };
    for (const Case& one : cases) {
        one.turn(true);
        PanelPopupPlayerProfile::Open("kim");
        ASSERT_TRUE(RunUntil([this] { return ui.CanPress("PanelPopupPlayerProfile", "OnButton_Friend"); }, 20));
        engine::RunFrames(60);
        std::vector<std::string> offered;
        if (ui.CanPress("PanelPopupPlayerProfile", "OnButton_Invite")) offered.push_back("invite");
        if (ui.CanPress("PanelPopupPlayerProfile", "OnButton_Gift")) offered.push_back("gift");
        PopupManager::Instance->AttemptClosePopup();
        engine::RunFrames(60);
        PanelPopupPlayerProfile::Open();
        engine::RunFrames(60);
        if (ui.CanPress("PanelPopupPlayerProfile", "OnButton_Alliance")) offered.push_back("own");
        PopupManager::Instance->AttemptClosePopup();
        engine::RunFrames(60);
        if (std::ranges::count(InboxMessage::All(), true, &InboxMessage::m_isInvite)) offered.push_back("inbox");
        EXPECT_EQ(engine::Join(offered, " "), one.offers) << one.name << " switched off";
        one.turn(false);
    }
}

TEST_F(Treasury, TheDailyLimitForGiftsDependsOnTheRoleInTheAlliance) {
    DonorConfig& rules = const_cast<DonationRequestData&>(DonationRequestData::Get()).DonorConfig;
    const DonorConfig usual = rules;
    rules.DonorFilter = {2, 1, 3}, rules.MaxGifts = 5;
    Found();
    EXPECT_EQ(AllianceGifts::MostADay(), 2);
    QV_SignedIn::Player()->clanRole = ::ClanRole::rookie;
    EXPECT_EQ(AllianceGifts::MostADay(), 3) << "as a member";
    ASSERT_TRUE(Asked(LeaveClan{ClanCall::Own()}));
    EXPECT_EQ(AllianceGifts::MostADay(), 5) << "without an alliance";
    rules = usual;
}

TEST_F(Treasury, NoWaitingTimeIsShownWhileTheLastGiftIsOnItsWay) {
    Join();
    Purse().AttemptCredit(eCurrency::Cash, 100000);
    const ItemRequest& gift = DonationRequestData::Get().ItemRequestData[0].ItemRequests[0];
    for (int left = AllianceGifts::LeftToday(); left > 0; --left)
        AllianceGifts::Give(Alliance()->owner, gift, [](auto) {});
    EXPECT_FALSE(MayGive());
    EXPECT_EQ(ui.Text("PanelPopupOk", "labelInfo"), Localize("k_ALLIANCE_GIFT_SENT_LATER"));
    engine::RunFrames(30);
    ASSERT_TRUE(Press("PanelPopupOk", "OnButton_Center"));
    engine::RunFrames(60);
    ASSERT_TRUE(RunUntil([] { return Post().IsEmpty(); }, 20));
    EXPECT_FALSE(MayGive());
    EXPECT_EQ(ui.Text("PanelPopupOk", "labelInfo"),
              Localize("k_ALLIANCE_GIFT_LIMIT_EXCEED", QVAsyncTimer::ToldTime(AllianceGifts::DayLeft())));
}

TEST_F(Treasury, AClockThatWasAheadMakesNobodyWaitLonger) {
    Join();
    const int left = AllianceGifts::LeftToday();
    GameClock::SetTest(now + 365 * 86400);
    bool isSent = false;
    AllianceGifts::Give(Alliance()->owner, DonationRequestData::Get().ItemRequestData[0].ItemRequests[0],
                        [&](AllianceParcels::Outcome) { isSent = true; });
    ASSERT_TRUE(RunUntil([&] { return isSent; }, 20));
    AllianceManager::Instance->AttemptAddInvite("ben");
    AllianceManager::Instance->SetReceiveInvites(false);
    EXPECT_FALSE(AllianceManager::Instance->CanToggleReceiveInvites());
    EXPECT_EQ(AllianceGifts::LeftToday(), left - 1);
    EXPECT_FALSE(AllianceManager::Instance->GetAddInviteValid("ben"));
    const Ptr<QV_Clan> alliance = *Asked(GetClanInfo{Alliance()->id});
    ASSERT_TRUE(Asked(LeaveClan{ClanCall::Own()}));
    EXPECT_FALSE(AllianceMembership::MayReturnTo(*alliance));
    GameClock::SetTest(0);
    EXPECT_TRUE(AllianceMembership::MayReturnTo(*alliance));
    EXPECT_EQ(AllianceGifts::LeftToday(), left);
    EXPECT_EQ(AllianceGifts::DayLeft(), 0);
    EXPECT_TRUE(AllianceManager::Instance->GetAddInviteValid("ben"));
    EXPECT_TRUE(AllianceManager::Instance->CanToggleReceiveInvites());
}

TEST_F(Treasury, APromotedPlayerReadsAtOnceWhatALeaderCanDo) {
    Found();
    ASSERT_TRUE(OpenPage("Treasury", "PanelMenuAllianceTreasury"));
    ASSERT_TRUE(Press("PanelMenuAllianceTreasury", "OnButton_Boosts") && ComesIn("PanelPopupAllianceBoosts"));
    for (auto [role, text] : {std::pair(ClanRole::member, "k_ALLIANCE_BOOST_LEADERS"),
                              std::pair(ClanRole::co_leader, "k_ALLIANCE_BOOST_WHAT")}) {
        QV_SignedIn::Player()->clanRole = role;
        EXPECT_TRUE(RunUntil([&] { return ui.Text("PanelPopupAllianceBoosts", "labelWho") == Localize(text); }, 3));
    }
}

TEST_F(Treasury, ATooLargeDonationSaysHowMuchFits) {
    Found();
    Purse().AttemptCredit(eCurrency::Cash, 100);
    ASSERT_TRUE(OpenPage("Treasury", "PanelMenuAllianceTreasury"));
    ASSERT_TRUE(Press("TreasuryCurrencyObject", "OnButton_Donate") && ComesIn("PanelPopupAllianceDonate"));
    for (int presses = 0; presses < 5; ++presses) ASSERT_TRUE(Press("DonationAmountObject", "OnButton_Increment"));
    double& held = Alliance()->wallet->currencies[ServerWallet::KeyOf(eCurrency::Cash)];
    held += double(AllianceWallet::Room(eCurrency::Cash) - 3);
    ui.Press("PanelPopupAllianceDonate", "OnButton_Donate");
    ASSERT_TRUE(ComesIn("PanelPopupOk"));
    EXPECT_EQ(ui.Text("PanelPopupOk", "labelInfo"), Localize("k_TREASURY_ROOM", "3"));
}

TEST_F(Treasury, ALeaderBuysABoostForAllMembers) {
    Found();
    Purse().AttemptCredit(eCurrency::Mettle, 300);
    const AllianceBoostCollection& boosts = *Warehouse::Instance().AllianceBoostMasterCollection;
    auto attack = boosts.GetBoostByKey(eAllianceBoostID::ALLIANCE_ATK_BOOST_1);
    auto outcome = ClanChange::Written;
    auto buy = [&] {
        AllianceBoostManager::BuyBoost(*attack, AllianceBoostManager::EndedBy(*attack),
                                       [&](ClanChange::Outcome told) { outcome = told; });
    };
    buy();
    EXPECT_EQ(outcome, ClanChange::Failed) << "the treasury is empty";
    ASSERT_TRUE(AllianceGifts::Donate(eCurrency::Mettle, 300, 0, {}));
    ASSERT_TRUE(RunUntil([] { return AllianceWallet::Balance(eCurrency::Mettle) == 300; }, 20));
    buy();
    ASSERT_TRUE(RunUntil([] { return AllianceBoostManager::Boosts().size() == 1; }, 20));
    EXPECT_EQ(AllianceWallet::Balance(eCurrency::Mettle), 100);
    EXPECT_EQ(AllianceBoostManager::AllianceMultiplier(), 1) << "it isn't a multiplier";
    QV_SignedIn::Clan()->wallet->currencies[ServerWallet::KeyOf(eCurrency::Mettle)] = 300;
    outcome = ClanChange::Written;
    buy();
    ASSERT_TRUE(RunUntil([&] { return outcome == ClanChange::Failed; }, 20)) << "another leader has spent the money";
    EXPECT_EQ(AllianceWallet::Balance(eCurrency::Mettle), 100) << "so that the message can say why";

    Ptr<CharacterDetails> robot = PlayerData::Instance->GetTopCharacters(1)[0];
    auto damage = [&](eGameMode mode) {
        MapPosition::Current().m_gameMode = mode;
        return StatsOf(*robot).damage;
    };
    float before = damage(eGameMode::STORY_MODE);
    EXPECT_NEAR(damage(eGameMode::ALLIANCE_EVENT), before * 1.15f, before * 0.001f);
    EXPECT_EQ(damage(eGameMode::STORY_MODE), before);

    const engine::Json catalogue = localservice::OwnContent("boosts");
    for (const engine::Json& sold : catalogue.Items()) {
        auto boost = boosts.GetBoostByKey(engine::ParseEnum(sold["id"].Text(), eAllianceBoostID::NONE));
        ASSERT_TRUE(boost) << sold["id"].Text();
        EXPECT_EQ(sold["mettle"].Int(), boost->m_CostAmount) << "all leaders pay the same";
        EXPECT_EQ(sold["seconds"].Int(), int(boost->m_ActiveDuration));
    }
}

TEST_F(Treasury, IfTwoLeadersBuyTheSameBoostOnlyOnePays) {
    FoundWithMettle(900);
    const AllianceBoostCollection& boosts = *Warehouse::Instance().AllianceBoostMasterCollection;
    ASSERT_TRUE(IsBoughtElsewhere("ben's", eAllianceBoostID::ALLIANCE_ATK_BOOST_1));
    ASSERT_TRUE(AllianceBoostManager::Boosts().empty()) << "the player doesn't know about it yet";
    std::optional<ClanChange::Outcome> outcome;
    auto buy = [&] {
        outcome.reset();
        const AllianceBoostBase& boost = *boosts.GetBoostByKey(eAllianceBoostID::ALLIANCE_ATK_BOOST_1);
        AllianceBoostManager::BuyBoost(boost, AllianceBoostManager::EndedBy(boost),
                                       [&](ClanChange::Outcome told) { outcome = told; });
        return RunUntil([&] { return outcome.has_value(); }, 20);
    };
    ASSERT_TRUE(buy());
    EXPECT_EQ(*outcome, ClanChange::Unneeded);
    ASSERT_TRUE(AllianceBoostManager::Boosts().size() == 1);
    EXPECT_EQ(AllianceBoostManager::Boosts()[0].m_ID, "ben's") << "it is still running";
    Look();
    EXPECT_EQ(AllianceWallet::Balance(eCurrency::Mettle), 900);
    ASSERT_TRUE(buy());
    EXPECT_EQ(*outcome, ClanChange::Written) << "a leader who knows about it can replace it";
}

TEST_F(Treasury, ABoostIsBoughtOnlyAtThePriceThatWasShown) {
    FoundWithMettle(900);
    ASSERT_TRUE(OpenPage("Treasury", "PanelMenuAllianceTreasury"));
    ASSERT_TRUE(Press("PanelMenuAllianceTreasury", "OnButton_Boosts") && ComesIn("PanelPopupAllianceBoosts"));
    const std::string price = ui.Text("PanelPopupAllianceBoostObject", "labelCost");
    for (bool isMeant : {false, true}) {
        ASSERT_TRUE(Press("PanelPopupAllianceBoostObject", "OnButton_Buy") && ComesIn("PanelPopupYesNo"));
        EXPECT_NE(ui.Text("PanelPopupYesNo", "labelInfo").find(price), std::string::npos);
        ASSERT_TRUE(Press("PanelPopupYesNo", isMeant ? "OnButton_Right" : "OnButton_Left"));
        EXPECT_EQ(RunUntil([] { return !AllianceBoostManager::Boosts().empty(); }, 5), isMeant);
    }
    EXPECT_EQ(AllianceWallet::Balance(eCurrency::Mettle), 900 - ParseInt(price));
}

TEST_F(Treasury, ReplacingABoostEndsNoOtherThatWasBoughtMeanwhile) {
    constexpr auto Attack = eAllianceBoostID::ALLIANCE_ATK_BOOST_1;
    FoundWithMettle(900);
    ASSERT_TRUE(IsBoughtElsewhere("old", eAllianceBoostID::ALLIANCE_ATK_BOOST_XL_1));
    ASSERT_TRUE(Asked(GetClanSavedData::Own()));
    ASSERT_TRUE(OpenPage("Treasury", "PanelMenuAllianceTreasury"));
    ASSERT_TRUE(Press("PanelMenuAllianceTreasury", "OnButton_Boosts") && ComesIn("PanelPopupAllianceBoosts"));
    dynamic_cast<PanelPopupAllianceBoostObject&>(*ui.Find("PanelPopupAllianceBoostObject"))
        .EnableBoost(Warehouse::Instance().AllianceBoostMasterCollection->GetBoostByKey(Attack));
    ASSERT_TRUE(Press("PanelPopupAllianceBoostObject", "OnButton_Buy") && ComesIn("PanelPopupYesNo"));
    ASSERT_TRUE(IsBoughtElsewhere("ben's", Attack));
    ASSERT_TRUE(Asked(GetClanSavedData::Own()));
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right") && ComesIn("PanelPopupOk"));
    EXPECT_EQ(ui.Text("PanelPopupOk", "labelInfo"), Localize("k_ALLIANCE_BOOST_QUICKER"));
    ASSERT_EQ(AllianceBoostManager::Boosts().size(), 1u);
    EXPECT_EQ(AllianceBoostManager::Boosts()[0].m_ID, "ben's");
    Look();
    EXPECT_EQ(AllianceWallet::Balance(eCurrency::Mettle), 900);
}

TEST_F(Treasury, MembersAskForItemsAndGetThem) {
    Join();
    ASSERT_TRUE(OpenPage("Chat", "PanelMenuAllianceChat"));
    ASSERT_TRUE(Press("PanelMenuAllianceChat", "OnButton_Ask"));
    engine::RunFrames(60);
    ASSERT_TRUE(Press("PanelPopupAllianceDonateSelectItemObject", "OnButton_Select_Req"));
    now += 60;
    ASSERT_TRUE(Press("PanelPopupAllianceDonateSelect", "OnButton_Donate"));
    ASSERT_TRUE(Press("PanelPopupOk", "OnButton_Center"));
    // Finds the player's own request for an item, or one of another member that nobody has answered yet and that stays
    // open for more than an hour.
    auto asked = [this](bool byPlayer) -> Ptr<QV_ClanActivity> {
        auto isFresh = [this](auto& request) {
            return request.itemsReceived == 0 && request.expiryTimeStamp > now + 3600;
        };
        for (auto& activity : Alliance()->activities->Activities())
            if (activity->request && activity->request->IsMine() == byPlayer &&
                (byPlayer || isFresh(*activity->request)))
                return activity;
        return nullptr;
    };
    ASSERT_TRUE(RunUntil([&] { return bool(asked(true)); }, 20));
    std::int64_t since = asked(true)->creationTimeStamp;
    std::size_t messages = InboxMessage::All().size();
    for (int i = 0; i < 8; ++i) {  // two hours pass, and the player looks now and then
        now += 900;
        QV_AsyncMultiplayer::Instance->GetCurrentTime();
        ClanActivityManager::Instance->FetchNextActivities();
        engine::RunFrames(60);
    }
    EXPECT_TRUE(RunUntil([&] { return asked(true)->request->AllItemsReceived(); }, 60))
        << "the other members help soon";
    EXPECT_EQ(asked(true)->creationTimeStamp, since) << "an answer doesn't make the request newer";
    EXPECT_TRUE(RunUntil([&] { return InboxMessage::All().size() > messages; }, 30));

    for (int i = 0; i < 200 && !asked(false); ++i) {
        now += 3600;
        QV_AsyncMultiplayer::Instance->GetCurrentTime();
        ClanActivityManager::Instance->FetchNextActivities();
        engine::RunFrames(60);
    }
    ASSERT_TRUE(asked(false));
    auto justJoined = Make<QV_Clan>();
    justJoined->activities->Follow({asked(false)});
    EXPECT_EQ(justJoined->activities->Activities().size(), 1u) << "before the members are known";
    Ptr<QV_ClanActivityItemRequested> request = asked(false)->request;
    now += 60;
    const ItemRequest& gift = *AllianceGifts::OfferFor(*request);
    ASSERT_TRUE(PlayerData::Instance->m_PlayerInventory->Add(AllianceParcel::ItemOf(AllianceGifts::NameOf(gift.Item))));
    std::int64_t purse = Purse().Cash(), received = request->itemsReceived;
    int owned = AllianceGifts::Owned(gift);
    auto outcome = AllianceParcels::OnItsWay;
    AllianceGifts::Answer(*request, [&](AllianceParcels::Outcome told) { outcome = told; });
    ASSERT_TRUE(RunUntil([] { return Post().IsEmpty(); }, 20));
    EXPECT_EQ(outcome, AllianceParcels::Arrived);
    EXPECT_EQ(Purse().Cash(), purse);
    EXPECT_EQ(AllianceGifts::Owned(gift), owned - 1) << "an item that the player owns is given first";
    EXPECT_TRUE(RunUntil([&] { return request->itemsReceived > received; }, 20));
}

}  // namespace
