#include <atomic>

#include "OnService.h"
#include "alliance/AllianceManager.h"
#include "alliance/AllianceMembership.h"
#include "alliance/AllianceTexts.h"
#include "alliance/economy/AllianceGifts.h"
#include "alliance/economy/DonationRequestData.h"
#include "config/Localization.h"
#include "core/GameClock.h"
#include "core/GameTypes.h"
#include "engine/base/Text.h"
#include "engine/widgets/UIInput.h"
#include "engine/widgets/UIRoot.h"
#include "fight/menu/MenuManagerEvents.h"
#include "online/Asked.h"
#include "online/Line.h"
#include "online/backend/OBManager.h"
#include "online/backend/QV_ServerLayer.h"
#include "online/clan/ClanActivityCalls.h"
#include "online/clan/ClanActivityManager.h"
#include "online/clan/ClanCalls.h"
#include "online/clan/ClanDataCalls.h"
#include "online/clan/ClanMemberCalls.h"
#include "online/clan/ClanMembership.h"
#include "online/clan/ClanStoreCalls.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanInvites.h"
#include "online/clan/QV_ClanJoinRequests.h"
#include "online/records/FriendCalls.h"
#include "online/records/ProfileCalls.h"
#include "online/records/QV_GlobalInventory.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/ScoreCalls.h"
#include "online/service/QV_AsyncChat.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_AsyncNotices.h"
#include "platform/internet/Online.h"
#include "player/PlayerData.h"
#include "player/items/InboxMessage.h"
#include "player/items/PlayerWallet.h"
#include "player/items/XpLevels.h"
#include "progression/PlayerProfileData.h"
#include "robots/SquadInfo.h"
#include "screens/alliance/AllianceActions.h"
#include "screens/alliance/AllianceBadges.h"
#include "screens/alliance/PanelMenuAllianceClanSearch.h"
#include "screens/alliance/PanelPopupAllianceClanInfo.h"
#include "screens/alliance/PanelPopupCountrySelect.h"
#include "screens/alliance/treasury/TreasuryNotice.h"
#include "screens/frame/MainButton.h"
#include "screens/frame/PanelNotification.h"
#include "screens/frame/UIManager.h"
#include "screens/home/PanelPopupPlayerProfile.h"
#include "screens/liveevents/PanelPopupLeaderboard.h"
#include "screens/menu/PanelMenuSubNavigation.h"
#include "screens/social/FriendActions.h"
#include "screens/social/PanelMenuSocial.h"
#include "tester/Walkthrough.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelMenuEventsEvents.h"
#include "ui/events/PanelMenuVersusEvents.h"

namespace {

class AllianceScreen : public OnService {
protected:
    void Enter() {
        ASSERT_TRUE(OpenEvents());  // the player also gets a name there
        ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_5"));
        ASSERT_TRUE(ComesIn("PanelMenuAllianceClanObject"));
    }
    void Answer(bool yes) {
        ASSERT_TRUE(ShownWithin("PanelPopupYesNo", 10));
        engine::RunFrames(30);
        ASSERT_TRUE(Press("PanelPopupYesNo", yes ? "OnButton_Right" : "OnButton_Left"));
    }
    void Acknowledge() {
        ASSERT_TRUE(ShownWithin("PanelPopupOk", 10));
        engine::RunFrames(30);
        ASSERT_TRUE(Press("PanelPopupOk", "OnButton_Center"));
        engine::RunFrames(60);
    }
    void Write(const char* field, const char* text) {
        ASSERT_TRUE(Press("AllianceForm", field));
        ASSERT_TRUE(UIInput::Selected());
        UIInput::Selected()->Type(text);
    }
    void Search(const char* text, const char* field = "inputTag") {
        ASSERT_TRUE(Press("PanelMenuAllianceClanSearch", "OnButton_OpenSearch"));
        ASSERT_TRUE(Press("PanelMenuAllianceClanSearch", field));
        UIInput::Selected()->Type(text);
        ASSERT_TRUE(Press("PanelMenuAllianceClanSearch", "OnButton_Search"));
    }
    Ptr<QV_Clan> FoundedByBen(const char* membership) {
        if (!Asked(CreateProfile{ben, {}})) return nullptr;
        Elsewhere<CreateClan> founds{
            CreateClan::Own({{"name", "Night Shift"}, {"tag", "NIGHT"}, {"membership", membership}})};
        founds.owner = ben;
        auto clan = Asked(founds);
        return clan ? *clan : nullptr;
    }
    Ptr<QV_Clan> JoinedToBen() {  // creates an alliance of Ben, joins it, and waits for its page
        Ptr<QV_Clan> clan = FoundedByBen("open");
        if (!clan || !Asked(JoinClan::Own(*clan)) || !ShownWithin("PanelMenuAllianceHome", 10)) return nullptr;
        engine::RunFrames(60);
        return clan;
    }

    const UserId ben{"username", "ben"};
};

TEST_F(AllianceScreen, FromTheListArrowKeysReachTheScreensButtonsBelowAndTheTabsAbove) {
    Enter();
    engine::RunFrames(60);
    auto rows = FindAll<engine::UICollider>();
    std::erase_if(rows, [](auto* touch) { return touch->handler != "OnButton_Join" || !touch->CanTouch(); });
    ASSERT_FALSE(rows.empty());
    auto [last, first] = std::ranges::minmax(rows, {}, [](auto* touch) { return touch->Center().y; });
    auto* below = MainButton::Next(last, last->Center(), {0, -1});
    ASSERT_TRUE(below);
    EXPECT_FALSE(below->Object().IsBelow(&ui.Find("PanelMenuNavigation")->Object())) << below->Object().Path();
    auto* above = MainButton::Next(first, first->Center(), {0, 1});
    ASSERT_TRUE(above);
    EXPECT_TRUE(above->Object().IsBelow(&ui.Find("PanelMenuSubNavigation")->Object())) << above->Object().Path();
}

TEST_F(AllianceScreen, APlayerCanJoinAnAllianceUseItsPagesAndLeaveIt) {
    Enter();
    ASSERT_TRUE(Press("PanelMenuAllianceClanObject", "OnButton_Select"));
    ASSERT_TRUE(ShownWithin("PanelMenuAllianceMemberObject", 10));
    engine::RunFrames(30);
    std::string name = ui.Text("PanelPopupAllianceClanInfo", "labelTitle");
    auto strengthOn = [this](const char* page) {
        return ParseDouble(engine::Replace(ui.Text(page, "labelRating"), ",", ""));
    };
    const double strength = strengthOn("PanelPopupAllianceClanInfo");
    auto isRanked = [&] { return ui.Text("PanelPopupAllianceClanInfo", "labelSeason").find("Place") != name.npos; };
    EXPECT_TRUE(RunUntil(isRanked, 10)) << "shows the alliance's season";
    ASSERT_TRUE(Press("PanelPopupAllianceClanInfo", "OnButton_Join"));
    bool hasCompany = false;
    MenuManagerEvents::OnUnitPlayerPreviewEvent.Add(
        &UIRoot::Get(),
        [&](const SquadInfo& robot, eMenuView view, auto&&) { hasCompany = view == eMenuView::PAGE && robot.Valid(); });
    Answer(true);
    ASSERT_TRUE(ShownWithin("PanelMenuAllianceHome", 10));
    EXPECT_TRUE(RunUntil([&] { return hasCompany; }, 5)) << "shows other members' robots";
    MenuManagerEvents::OnUnitPlayerPreviewEvent.RemoveAll(&UIRoot::Get());
    engine::RunFrames(60);
    ASSERT_TRUE(AllianceManager::IsInAlliance());
    auto members = Asked(GetClanMembers{QV_SignedIn::Clan()->id});
    ASSERT_TRUE(members);
    double all = 0;
    for (auto& member : *members) all += member->profileScores->hp;
    EXPECT_TRUE(RunUntil([&] { return strengthOn("PanelMenuAllianceHome") == all; }, 10))
        << "the strength of all members";
    EXPECT_GE(all, strength + PlayerData::Instance->GetTotalRating())
        << "other members may send stronger defenders to a war";
    EXPECT_NE(ui.Text("PanelMenuAllianceHome", "labelAllianceName").find(name), std::string::npos);
    // Opens other tabs of the alliance's page, also that of the events, and returns to the first one.
    for (const char* tab : {"Tab_3", "Tab_1", "Tab_4", "Tab_0"}) {
        ASSERT_TRUE(Press("PanelMenuSubNavigation", tab));
        engine::RunFrames(60);
    }
    ASSERT_TRUE(Press("PanelMenuAllianceHome", "OnButton_Leaderboard"));
    EXPECT_TRUE(IsTold("Alliance_Leaderboard"));
    ASSERT_TRUE(Press("PanelPopupAllianceLeaderboardObject", "OnButton_Profile"));
    ASSERT_TRUE(ComesIn("PanelPopupPlayerProfile")) << "the profile of the alliance's best member";
    ASSERT_TRUE(Press("PanelPopupPlayerProfile", "OnButton_Close"));
    ASSERT_TRUE(Press("PanelPopupAllianceLeaderboard", "OnButton_Global"));
    EXPECT_TRUE(ui.Find("PanelPopupAllianceLeaderboardObject")) << "the alliances have been asked for beforehand";
    engine::RunFrames(60);
    ASSERT_TRUE(Press("PanelPopupAllianceLeaderboardObject", "OnButton_Profile"));
    ASSERT_TRUE(ShownWithin("PanelMenuAllianceMemberObject", 10)) << "the members of the best alliance";
    EXPECT_FALSE(ui.CanPress("PanelPopupAllianceClanInfo", "OnButton_Join"));
    ASSERT_TRUE(Press("PanelPopupAllianceClanInfo", "OnButton_Close"));
    ASSERT_TRUE(Press("PanelPopupAllianceLeaderboard", "OnButton_Close"));
    engine::RunFrames(60);
    PanelPopupPlayerProfile::Open();
    EXPECT_NE(ui.Text("PanelPopupPlayerProfile", "labelAllianceName").find(name), std::string::npos)
        << "the player's own alliance";
    engine::RunFrames(60);
    ASSERT_TRUE(Press("PanelPopupPlayerProfile", "OnButton_Close"));
    engine::RunFrames(60);
    ASSERT_TRUE(Press("PanelMenuAllianceHome", "OnButton_Leave"));
    Answer(false);
    engine::RunFrames(60);
    EXPECT_TRUE(AllianceManager::IsInAlliance());
    ASSERT_TRUE(Press("PanelMenuAllianceHome", "OnButton_Leave"));
    Answer(true);
    Acknowledge();
    EXPECT_FALSE(AllianceManager::IsInAlliance());
    EXPECT_TRUE(ui.Find("PanelMenuAllianceClanSearch"));
    auto told = Asked(GetProfile::Own());
    ASSERT_TRUE(told);
    EXPECT_EQ(PlayerProfileData::Of(**told).allianceTag, "") << "leaderboards show this tag beside the player's name";
}

TEST_F(AllianceScreen, AFailedRequestToJoinIsExplainedAndAWrongMemberCountCorrected) {
    Enter();
    Ptr<QV_Clan> clan = FoundedByBen("closed");
    ASSERT_TRUE(clan);
    const std::string address = OBManager::BaseURL();
    std::atomic<bool> fails = true, isCounted = false;
    Line line(address, [&](auto& asked, auto& reply) {
        isCounted = isCounted || asked.url.ends_with("roles/reset_counts");
        if (!asked.url.ends_with("/join")) return;
        if (fails) reply.status = 500;
        else
            reply.set_content(R"({"status": "error", "error": {"code": -1, "code_str": "E_GROUP_MEMBERSHIP_FULL"}})",
                              "application/json");
    });
    OBManager::SetBaseUrl(OBManager::instance->env, line.Address());
    for (const char* why : {"k_POP_ERROR_MISC", "k_POP_ALLIANCE_AL_ERROR_FULL"}) {
        AllianceActions::Join(clan, "");
        Answer(true);
        ASSERT_TRUE(ShownWithin("PanelPopupOk", 60));
        EXPECT_EQ(ui.Text("PanelPopupOk", "labelInfo"), Localize(why));
        Acknowledge();
        fails = false;
    }
    EXPECT_TRUE(RunUntil([&] { return isCounted.load(); }, 10));
    OBManager::SetBaseUrl(OBManager::instance->env, address);
    EXPECT_TRUE(RunUntil([] { return !QV_AsyncMultiplayer::IsBusy(); }, 20));
}

// The player has opened another screen. The former one is still fading out when news for it arrives.
TEST_F(AllianceScreen, NewsForTheFormerScreenDoesNotChangeTheTabs) {
    Enter();
    const std::string first = ui.Text("Tab_0", "labelSelected");
    for (const char* other : {"Nav_3", "Nav_4", "Nav_6"}) {
        SCOPED_TRACE(other);
        ASSERT_TRUE(Press("PanelMenuNavigation", other));
        engine::RunFrames(120);
        ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_5"));
        PanelMenuVersusEvents::OnVersusEventRefreshEvent(false);
        PanelMenuEventsEvents::OnEventsRefreshEvent();
        engine::RunFrames(60);
        ASSERT_TRUE(ui.Find("Tab_0")) << "the tabs are gone";
        EXPECT_EQ(ui.Text("Tab_0", "labelSelected"), first);
    }
}

TEST_F(AllianceScreen, AfterASleepTheScreenShowsTheMembersNewPoints) {
    Enter();
    ASSERT_TRUE(Press("PanelMenuAllianceClanObject", "OnButton_Select"));
    ASSERT_TRUE(Press("PanelPopupAllianceClanInfo", "OnButton_Join"));
    Answer(true);
    ASSERT_TRUE(ShownWithin("PanelMenuAllianceHome", 10));
    auto goesOn = [&](const char* page, const char* label) {
        auto points = [&] { return ui.Text(page, label); };
        ASSERT_TRUE(RunUntil([&] { return points().find_first_of("123456789") != std::string::npos; }, 10)) << page;
        engine::RunFrames(300);
        const std::string before = points();
        now += 20 * 3600;
        QV_AsyncMultiplayer::Instance->GetCurrentTime();
        EXPECT_TRUE(RunUntil([&] { return points() != before; }, 10)) << before;
    };
    goesOn("PanelMenuAllianceHome", "labelSeasonLoyalty");
    const std::string before = ui.Text("PanelMenuAllianceHome", "labelSeasonLoyalty");
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_1"));
    engine::RunFrames(60);
    now += 3 * 3600;
    QV_AsyncMultiplayer::Instance->GetCurrentTime();
    engine::RunFrames(60);
    SetOnlineForTests(false);
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_5"));
    engine::RunFrames(600);
    SetOnlineForTests(true);
    auto isNew = [&] { return ui.Text("PanelMenuAllianceHome", "labelSeasonLoyalty") != before; };
    EXPECT_TRUE(RunUntil(isNew, 10)) << "the connection is back";
    PanelPopupAllianceClanInfo::Open(QV_SignedIn::Clan(), "");
    goesOn("PanelPopupAllianceClanInfo", "labelSeason");
}

TEST_F(AllianceScreen, MembersSeeChangesThatTheLeaderHasMade) {
    Enter();
    Ptr<QV_Clan> clan = FoundedByBen("open");
    ASSERT_TRUE(clan);
    ASSERT_TRUE(Asked(JoinClan::Own(*clan)));
    ASSERT_TRUE(ShownWithin("PanelMenuAllianceHome", 10));
    UpdateClan edits = UpdateClan::Own({{"description", "Day shift"}});
    edits.user = ben;
    now += 5;
    ASSERT_TRUE(Asked(edits));
    EXPECT_TRUE(RunUntil([&] { return ui.Text("PanelMenuAllianceHome", "labelDescription") == "Day shift"; }, 60));
}

TEST_F(AllianceScreen, NewsOfAnEventSetLoadsTheDataThatMembersShare) {
    Enter();
    Ptr<QV_Clan> clan = JoinedToBen();
    ASSERT_TRUE(clan);
    now += 5;
    Elsewhere<UpdateClanSavedData> opens{{clan->id, ben, {{"PERFRWD::new", "5"}}}};
    Elsewhere<PostClanActivity> tells{PostClanActivity::Own(ActivityType::CLAN_EVENT_START, "It has begun", "4711")};
    tells.user = ben;
    ASSERT_TRUE(Asked(opens) && Asked(tells));
    EXPECT_TRUE(RunUntil([] { return QV_SignedIn::Clan()->savedData.contains("PERFRWD::new"); }, 10));
}

TEST_F(AllianceScreen, ARemovedMemberIsToldAndSeesTheListOfAlliances) {
    Enter();
    Ptr<QV_Clan> clan = JoinedToBen();
    ASSERT_TRUE(clan);
    ASSERT_TRUE(Press("PanelMenuAllianceHome", "OnButton_Leaderboard") && ComesIn("PanelPopupAllianceLeaderboard"));
    now += 60;
    ASSERT_TRUE(Asked(Elsewhere<RemoveClanMember>{{{{clan->id, ben}, {{"username", QV_SignedIn::userName}}}}}));
    QV_AsyncNotices::Instance->PollNotificationsOnce();
    EXPECT_TRUE(ShownWithin("PanelMenuAllianceClanSearch", 10));
    EXPECT_FALSE(ui.Find("PanelPopupAllianceLeaderboard"));
    ASSERT_TRUE(ShownWithin("PanelNotification", 10));
    auto told = [this] { return ui.Text("PanelNotification", "labelMessageDefault"); };
    EXPECT_TRUE(RunUntil([&] { return told() == Localize("k_DD_KICKED_YOU_NO_USER", "ben", "Night Shift"); }, 10))
        << told();
}

TEST_F(AllianceScreen, ALateMessageAboutAFormerAllianceIsStillShown) {
    Enter();
    ASSERT_TRUE(JoinedToBen());
    ClanMembership::OnPlayerKickedEvent("Day Shift", "another", nullptr);
    ASSERT_TRUE(ShownWithin("PanelNotification", 10));
    auto told = [this] { return ui.Text("PanelNotification", "labelMessageDefault"); };
    EXPECT_TRUE(RunUntil([&] { return told() == Localize("k_DD_KICKED_YOU_NO_USER", "", "Day Shift"); }, 10)) << told();
}

TEST_F(AllianceScreen, AMemberWhoIsRemovedWhileGivingMoneyIsToldWhy) {
    Enter();
    Ptr<QV_Clan> clan = JoinedToBen();
    ASSERT_TRUE(clan);
    ASSERT_TRUE(Press("PanelMenuSubNavigation", "Tab_5") && ComesIn("PanelMenuAllianceTreasury"));
    PlayerData::Instance->m_wallet->AttemptCredit(eCurrency::Cash, 5000);
    ASSERT_TRUE(Press("TreasuryCurrencyObject", "OnButton_Donate") && ComesIn("PanelPopupAllianceDonate"));
    ASSERT_TRUE(Press("DonationAmountObject", "OnButton_Increment"));
    now += 60;
    ASSERT_TRUE(Asked(Elsewhere<RemoveClanMember>{{{{clan->id, ben}, {{"username", QV_SignedIn::userName}}}}}));
    ASSERT_TRUE(Press("PanelPopupAllianceDonate", "OnButton_Donate"));
    EXPECT_TRUE(ShownWithin("PanelMenuAllianceClanSearch", 10));
    auto told = [this] {
        return ui.Find("PanelNotification") && ui.Text("PanelNotification", "labelMessageDefault") ==
                                                   Localize("k_DD_KICKED_YOU_NO_USER", "ben", "Night Shift");
    };
    EXPECT_TRUE(RunUntil(told, 20));
}

TEST_F(AllianceScreen, AFormerLeaderIsToldWhoMayGiveItemsFromTheStoreRoom) {
    Enter();
    Ptr<QV_Clan> clan = JoinedToBen();
    ASSERT_TRUE(clan);
    const ClanMemberCall player{{clan->id, ben}, {{"username", QV_SignedIn::userName}}};
    ASSERT_TRUE(Asked(Elsewhere<PromoteClanMember>{{player, "co_leader"}}));
    ASSERT_TRUE(Asked(GetClanMembers{clan->id}));
    const auto stored = Asked(GetClanStore{ClanCall::Own()});
    ASSERT_TRUE(stored);
    for (const QV_Item& item : *stored) ASSERT_TRUE(Asked(CreditClanItem{{clan->id, ben}, item.id}));
    ASSERT_TRUE(Press("PanelMenuSubNavigation", "Tab_5") && ComesIn("PanelMenuAllianceTreasury"));
    ASSERT_TRUE(Press("PanelMenuAllianceTreasury", "OnButton_Store") && ComesIn("PanelPopupAllianceStore"));
    ASSERT_TRUE(Press("PanelPopupAllianceStore", "OnButton_Give"));
    UIManager::Instance->OnInput_Back();
    ASSERT_TRUE(ui.Find("PanelPopupAllianceStore")) << "only the choice of a member has closed";
    ASSERT_TRUE(Press("PanelPopupAllianceStore", "OnButton_Give"));
    ASSERT_TRUE(Asked(Elsewhere<DemoteClanMember>{{player, "member"}}));
    ASSERT_TRUE(Press("PanelPopupAllianceStoreMemberObject", "OnButton_Give") && ComesIn("PanelPopupOk"));
    EXPECT_EQ(ui.Text("PanelPopupOk", "labelInfo"), Localize("k_STORE_ROOM_INFO"));
}

TEST_F(AllianceScreen, PointsForAFormerAllianceAreNotCountedInTheNextOne) {
    Enter();
    Ptr<QV_Clan> clan = JoinedToBen();
    ASSERT_TRUE(clan);
    PlayerProfileData::Mine->EarnAllianceLoyalty(70);
    ASSERT_TRUE(Asked(Elsewhere<RemoveClanMember>{{{{clan->id, ben}, {{"username", QV_SignedIn::userName}}}}}));
    ASSERT_TRUE(StartAgain());
    ASSERT_TRUE(RunUntil([] { return QV_SignedIn::IsInitialized(); }, 60));
    ASSERT_FALSE(AllianceManager::IsInAlliance());
    auto open = Asked(SearchClans::Where({{"membership", "open"}}));
    auto isOther = [&](auto& other) { return other->id != clan->id && !other->IsFull(); };
    ASSERT_TRUE(Asked(JoinClan::Own(**std::ranges::find_if(open->clans, isOther))));
    ASSERT_TRUE(RunUntil([] { return AllianceManager::IsInAlliance(); }, 20));
    EXPECT_EQ(PlayerProfileData::Mine->allianceLoyaltyEarnedForAlliance, 0);
    EXPECT_EQ(PlayerProfileData::Mine->allianceLoyaltyEarned, 70);
}

TEST_F(AllianceScreen, AFirstScoreIsSentForAPlayerWhoWasLetIntoAnAllianceWhileAway) {
    Enter();
    Ptr<QV_Clan> clan = FoundedByBen("open");
    ASSERT_TRUE(clan && Asked(Elsewhere<JoinClan>{JoinClan::Own(*clan)}));
    std::atomic<bool> isSent = false;
    Line line(service.Address(), [&](auto& asked, auto&) {
        if (asked.body.find("x11=%2B0") != asked.body.npos) isSent = true;  // "+0", encoded for an address
    });
    setenv("GAME_SERVICE", line.Address().c_str(), 1);
    ASSERT_TRUE(StartAgain());
    EXPECT_TRUE(RunUntil([&] { return isSent.load(); }, 60));
    engine::Reset();  // the game must end before its connection to the service does
}

TEST_F(AllianceScreen, OthersCanChangeTheAllianceWhileALeaderConfirmsARemoval) {
    Enter();
    ASSERT_TRUE(Asked(CreateProfile{ben, {}}));
    auto clan = Asked(CreateClan::Own({{"name", "Night Shift"}, {"tag", "NIGHT"}, {"membership", "open"}}));
    ASSERT_TRUE(clan);
    const std::string id = (*clan)->id;
    Elsewhere<JoinClan> joins{JoinClan::Own(**clan)};
    joins.user = ben;
    ASSERT_TRUE(Asked(joins));
    ASSERT_TRUE(Asked(GetClanMembers{id}));
    auto askAboutBen = [] { AllianceActions::Kick(QV_SignedIn::Clan()->GetMember("ben")); };

    askAboutBen();
    ASSERT_TRUE(ShownWithin("PanelPopupYesNo", 10));
    EXPECT_TRUE(Asked(AcquireClanLock{id, ben, "|<RCA>|-", 60})) << "other members can make changes";
    ASSERT_TRUE(Asked(ReleaseClanLock{id, ben, "|<RCA>|-"}));
    ASSERT_TRUE(Asked(Elsewhere<PromoteClanMember>{{{ClanCall::Own(), {ben}}, "co_leader"}}));
    Answer(true);
    ASSERT_TRUE(ShownWithin("PanelPopupOk", 10));
    EXPECT_EQ(ui.Text("PanelPopupOk", "labelInfo"), Localize("k_ALLIANCE_CHANGED"));
    Acknowledge();
    ASSERT_TRUE(QV_SignedIn::Clan()->HasMember("ben"));

    askAboutBen(), Answer(true);
    ASSERT_TRUE(ShownWithin("PanelPopupOk", 10));
    EXPECT_EQ(ui.Text("PanelPopupOk", "labelInfo"), Localize("k_POP_ALLIANCE_AL_REMOVE_OTHER", "ben"));
    Acknowledge();
    EXPECT_FALSE(QV_SignedIn::Clan()->HasMember("ben"));
}

TEST_F(AllianceScreen, AMemberWithALockedProfileGetsNoGiftsAndThePlayerIsToldWhy) {
    Enter();
    Ptr<QV_Clan> clan = JoinedToBen();
    ASSERT_TRUE(clan && RunUntil([] { return !QV_GlobalInventory::IsEmpty(); }, 20));
    const std::string address = OBManager::BaseURL();
    Line line(address, [](auto& asked, auto& reply) {
        if (asked.url.find("/profile/username/ben") != std::string::npos ||
            asked.url.find("/gifts/") != std::string::npos)
            reply.set_content(
                R"({"status": "error", "error": {"code": -1, "code_str": "E_PROFILE_LOCKED", "message": "'username'='ben'"}})",
                "application/json");
    });
    OBManager::SetBaseUrl(OBManager::instance->env, line.Address());
    PanelPopupPlayerProfile::Open("ben");
    ASSERT_TRUE(ShownWithin("PanelPopupOk", 10));
    EXPECT_EQ(ui.Text("PanelPopupOk", "labelInfo"), Localize("k_PLAYER_PROFILE_LOCKED_ERROR", "ben"));
    Acknowledge();
    EXPECT_FALSE(PopupManager::Instance->PopupActive());
    AllianceGifts::Give(clan->owner, DonationRequestData::Get().ItemRequestData[0].ItemRequests[0], &TellOfGift);
    ASSERT_TRUE(ShownWithin("PanelPopupOk", 10));
    EXPECT_EQ(ui.Text("PanelPopupOk", "labelInfo"), Localize("k_PLAYER_PROFILE_LOCKED_ERROR", "ben"));
    Acknowledge();
    EXPECT_FALSE(PopupManager::Instance->PopupActive());
    OBManager::SetBaseUrl(OBManager::instance->env, address);
    EXPECT_TRUE(RunUntil([] { return !QV_AsyncMultiplayer::IsBusy(); }, 20));
}

TEST_F(AllianceScreen, TheBackKeyAndTheTabLeaveASearch) {
    Enter();
    auto isFirst = [this] { return ui.CanPress("PanelMenuAllianceClanSearch", "OnButton_OpenSearch"); };
    for (bool byKey : {true, false}) {
        Search("VHAM");
        engine::RunFrames(60);
        ASSERT_FALSE(isFirst());
        if (byKey) Walkthrough::Hold(engine::Key::Escape);
        else ASSERT_TRUE(Press("PanelMenuSubNavigation", "Tab_0"));
        EXPECT_TRUE(RunUntil(isFirst, 3)) << byKey;
    }
}

TEST_F(AllianceScreen, AnAllianceIsFoundByANameWithAnAmpersand) {
    Enter();
    Search("Sparks & Sons", "inputName");
    ASSERT_TRUE(ShownWithin("PanelMenuAllianceClanObject", 10));
    EXPECT_EQ(ui.Text("PanelMenuAllianceClanObject", "labelName"), "Sparks & Sons");
}

TEST_F(AllianceScreen, TheProfilesAllianceButtonOpensTheListOfAlliances) {
    Enter();
    ASSERT_TRUE(Press("PanelMenuSubNavigation", "Tab_1"));
    ASSERT_TRUE(ComesIn("PanelMenuAllianceCreate"));
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_PlayerProfile"));
    ASSERT_TRUE(Press("PanelPopupPlayerProfile", "OnButton_NavToAlliance"));
    EXPECT_TRUE(ComesIn("PanelMenuAllianceClanSearch"));
}

TEST_F(AllianceScreen, TheReturnKeyAloneLeadsThroughTheFormOfANewAlliance) {
    Enter();
    ASSERT_TRUE(Press("PanelMenuSubNavigation", "Tab_1"));
    ASSERT_TRUE(ComesIn("PanelMenuAllianceCreate"));
    engine::RunFrames(60);
    for (auto [field, text] :
         {std::pair("inputName", "Night Shift"), {"inputTag", "NSHFT"}, {"inputDescription", "Us"}}) {
        if (!UIInput::Selected()) Walkthrough::Hold(engine::Key::Return);
        ASSERT_TRUE(UIInput::Selected()) << field;
        EXPECT_EQ(UIInput::Selected()->Object().name, field);
        Input::FeedText(text);
        engine::RunFrames(4);
        Walkthrough::Hold(engine::Key::Return);
    }
    engine::RunFrames(60);
    EXPECT_FALSE(UIInput::Selected());
    Walkthrough::Hold(engine::Key::Return);
    EXPECT_FALSE(UIInput::Selected()) << "the main button was pressed";
}

TEST_F(AllianceScreen, AnAllianceByInvitationOnlyCannotBeAskedForMembership) {
    Enter();
    Search("VHAM");
    ASSERT_TRUE(ShownWithin("PanelMenuAllianceClanObject", 10));
    EXPECT_EQ(ui.Text("PanelMenuAllianceClanObject", "labelType"), "By invitation");
    ASSERT_TRUE(Press("PanelMenuAllianceClanObject", "OnButton_Select"));
    ASSERT_TRUE(ShownWithin("PanelMenuAllianceMemberObject", 10));
    EXPECT_EQ(ui.Text("PanelPopupAllianceClanInfo", "labelType"), "By invitation");
    EXPECT_FALSE(ui.CanPress("PanelPopupAllianceClanInfo", "OnButton_Join"));
    PopupManager::Instance->AttemptClosePopup();
    engine::RunFrames(60);
    AllianceActions::Join(Asked(SearchClans::Where({{"attributes.tag", "=VHAM"}}))->clans.at(0),
                          "");  // as from an old list of alliances, in which the player can still ask to join
    Answer(true);
    ASSERT_TRUE(ShownWithin("PanelPopupOk", 10));
    EXPECT_EQ(ui.Text("PanelPopupOk", "labelInfo"), Localize("k_ALLIANCE_ONLY_INVITED"));
}

TEST_F(AllianceScreen, TheListOfAlliancesIsUpdatedWhileItIsOpen) {
    Enter();
    Ptr<QV_Clan> clan = FoundedByBen("open");
    ASSERT_TRUE(clan);
    Search("NIGHT");
    ASSERT_TRUE(ShownWithin("PanelMenuAllianceClanObject", 10));
    auto members = [this] { return ui.Text("PanelMenuAllianceClanObject", "labelMembers"); };
    const std::string before = members();
    UserId cleo{"username", "cleo"};
    ASSERT_TRUE(Asked(CreateProfile{cleo, {}}));
    Elsewhere<JoinClan> joins{JoinClan::Own(*clan)};
    joins.user = cleo;
    ASSERT_TRUE(Asked(joins));
    EXPECT_TRUE(RunUntil([&] { return members() != before; }, 25));
}

// An evening with friends depends on it: their new alliance is much smaller than those of bots.
TEST_F(AllianceScreen, AnAllianceLedByAPlayerIsOfferedBeforeThoseOfBots) {
    Enter();
    ASSERT_TRUE(FoundedByBen("open"));
    EXPECT_TRUE(RunUntil([this] { return ui.Text("PanelMenuAllianceClanObject", "labelName") == "Night Shift"; }, 25));
    SearchClans search = SearchClans::Where({{"membership", "open"}});
    search.limit = 1;
    EXPECT_EQ(Asked(search)->clans.at(0)->name, "Night Shift");
}

TEST_F(AllianceScreen, BeforeTheyJoinPlayersReadThatADuelWouldHoldThem) {
    now += 3 * 86400 / 2;  // a duel begins
    Enter();
    ASSERT_TRUE(Press("PanelMenuAllianceClanObject", "OnButton_Join"));
    ASSERT_TRUE(ShownWithin("PanelPopupYesNo", 10));
    const std::string text = ui.Text("PanelPopupYesNo", "labelInfo");
    EXPECT_NE(text.find("can't leave until the alliance's duel ends"), std::string::npos) << text;
}

TEST_F(AllianceScreen, ThePageKeysAlsoLeaveTheChat) {
    Enter();
    ASSERT_TRUE(JoinedToBen());
    for (auto [key, next] : {std::pair(engine::Key::PageDown, 3), {engine::Key::PadShoulderLeft, 1}}) {
        ASSERT_TRUE(Press("PanelMenuSubNavigation", "Tab_2"));
        ASSERT_TRUE(RunUntil([] { return UIInput::Selected(); }, 5)) << "the player can write at once";
        engine::RunFrames(60);
        Walkthrough::Hold(key);
        EXPECT_EQ(ui.Find("PanelMenuSubNavigation")->Get<PanelMenuSubNavigation>()->Index(), next);
        engine::RunFrames(60);
    }
}

TEST_F(AllianceScreen, APlayerCanTypeANameAsSoonAsTheSearchOpens) {
    Enter();
    ASSERT_TRUE(Press("PanelMenuAllianceClanSearch", "OnButton_OpenSearch"));
    Input::FeedText("The Second");
    Walkthrough::Hold(engine::Key::Return);
    EXPECT_TRUE(
        RunUntil([this] { return ui.Text("PanelMenuAllianceClanObject", "labelName") == "The Second Bell"; }, 10));
}

TEST_F(AllianceScreen, TheListShowsNewDataFromAnAlliancesPage) {
    Enter();
    Ptr<QV_Clan> clan =
        Asked(SearchClans::Where({{"name", "=" + ui.Text("PanelMenuAllianceClanObject", "labelName")}}))->clans.at(0);
    clan->privacy = ::ClanPrivacy::invite;
    ui.Find("PanelMenuAllianceClanObject")->Object().Get<PanelMenuAllianceClanObject>()->EnableClan(clan);
    ASSERT_EQ(ui.Text("PanelMenuAllianceClanObject", "labelType"), "By invitation");
    ASSERT_TRUE(Press("PanelMenuAllianceClanObject", "OnButton_Select"));
    EXPECT_TRUE(RunUntil([this] { return ui.Text("PanelMenuAllianceClanObject", "labelType") == "Open"; }, 10));
}

TEST_F(AllianceScreen, ADissolvedAllianceInAnOldListCannotBeOpened) {
    Enter();
    auto gone = Make<QV_Clan>();
    gone->id = "gone";
    PanelPopupAllianceClanInfo::Open(gone, "");
    Acknowledge();
    EXPECT_FALSE(ui.Find("PanelPopupAllianceClanInfo"));
}

TEST_F(AllianceScreen, AlliancesAppearWhenTheServiceAnswersAgain) {
    ASSERT_TRUE(OpenEvents());
    SetOnlineForTests(false);
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_5"));
    ASSERT_TRUE(ComesIn("PanelMenuAllianceClanSearch"));
    engine::RunFrames(60);
    ASSERT_FALSE(ui.Find("PanelMenuAllianceClanObject"));
    SetOnlineForTests(true);
    EXPECT_TRUE(ShownWithin("PanelMenuAllianceClanObject", 25));
}

// Alliances from a leaderboard are known by name only.
TEST_F(AllianceScreen, AnAllianceKnownOnlyByNameShowsNoInventedData) {
    Enter();
    auto listed = Asked(SearchClans::Where({{"membership", "open"}}))->clans.at(0);
    auto named = Make<QV_Clan>();
    named->id = listed->id, named->name = listed->name;
    SetOnlineForTests(false);
    PanelPopupAllianceClanInfo::Open(named, "");
    engine::RunFrames(60);
    auto text = [this](const char* label) { return ui.Text("PanelPopupAllianceClanInfo", label); };
    EXPECT_EQ(text("labelDesc"), Localize("k_CONNECT_FETCH"));
    EXPECT_FALSE(ui.CanPress("PanelPopupAllianceClanInfo", "OnButton_Join"))
        << "a press would wrongly say that the alliance is full";
    SetOnlineForTests(true);
    EXPECT_TRUE(RunUntil([&] { return text("labelMembers") == AllianceTexts::Members(*listed); }, 10));
    EXPECT_TRUE(ui.CanPress("PanelPopupAllianceClanInfo", "OnButton_Join"));
}

TEST_F(AllianceScreen, CountriesAreSortedWithoutAccents) {
    Enter();
    PanelPopupCountrySelect::Open({}, false);
    std::vector<std::string> names;
    for (auto* row : FindAll<PanelMenuAllianceCountryObject>())
        names.push_back(row->Object().FindChild("labelCountry")->Get<engine::UILabel>()->Text());
    auto placeOf = [&](const char* name) { return std::ranges::find(names, name) - names.begin(); };
    EXPECT_EQ(placeOf("Åland Islands"), placeOf("Albania") - 1);
}

TEST_F(AllianceScreen, AnInvitationInTheInboxLeadsIntoTheAlliance) {
    Enter();
    QV_ClanInvites* invites = nullptr;
    for (int day = 0; day < 30 && !(invites && invites->PendingReplies()); ++day) {
        now += 86400 / 4;
        QV_AsyncNotices::Instance->PollNotificationsOnce();
        engine::RunFrames(60);
        invites = QV_AsyncMultiplayer::Instance->player->clanInvites.Get();
    }
    ASSERT_TRUE(invites && invites->PendingReplies());
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Inbox"));
    ASSERT_TRUE(ComesIn("PanelMenuSocial"));
    ASSERT_TRUE(Press("PanelMenuSubNavigation", "Tab_2"));
    engine::RunFrames(30);
    ASSERT_TRUE(Press("PanelMenuSocial", "OnButton_Navigate"));
    ASSERT_TRUE(ShownWithin("PanelMenuAllianceMemberObject", 10));
    engine::RunFrames(30);
    ASSERT_TRUE(Press("PanelPopupAllianceClanInfo", "OnButton_Join"));
    Answer(true);
    engine::RunFrames(120);
    EXPECT_TRUE(AllianceManager::IsInAlliance());
    EXPECT_FALSE(ui.Find("PanelMenuSocialInboxObject")) << "the invitation is answered";
}

TEST_F(AllianceScreen, APlayerCanSwitchInvitationsOff) {
    Enter();
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Inbox") && ComesIn("PanelMenuSocial"));
    ASSERT_TRUE(Press("PanelMenuSubNavigation", "Tab_2") && Press("PanelMenuSocial", "OnButton_ToggleInvites"));
    ASSERT_TRUE(RunUntil([] { return !AllianceManager::Instance->ReceiveInvites(); }, 10));
    for (int day = 0; day < 10; ++day) {
        now += 86400;
        QV_AsyncNotices::Instance->PollNotificationsOnce();
        engine::RunFrames(60);
        auto invites = Asked(GetPendingClanInvites{QV_SignedIn::Me()});
        ASSERT_TRUE(invites && invites->empty()) << "on day " << day;
    }
    // As if ben's game still had an old profile, in which the player accepts invitations.
    Ptr<QV_Clan> clan = FoundedByBen("invite");
    ASSERT_TRUE(clan && Asked(Elsewhere<SendClanInvites>{{{clan->id, ben}, {QV_SignedIn::Me()}}}));
    ASSERT_TRUE(Asked(GetPendingClanInvites{QV_SignedIn::Me()}));
    EXPECT_EQ(std::ranges::count_if(InboxMessage::All(), &InboxMessage::m_isInvite), 0);

    // The service still has the old value, as if the player had switched invitations off without a connection.
    ASSERT_TRUE(Asked(UpdateProfileScores::Own({{"x8", "0"}})));
    ASSERT_TRUE(Asked(GetPendingClanInvites{QV_SignedIn::Me()}));
    EXPECT_TRUE(RunUntil([] { return QV_SignedIn::Player()->profileScores->x8 >= 5; }, 10))
        << "other players' games can see it";
}

TEST_F(AllianceScreen, AnInvitingAllianceIsListedFirstAndCanBeJoined) {
    Enter();
    Ptr<QV_Clan> clan = FoundedByBen("invite");
    ASSERT_TRUE(clan);
    ASSERT_TRUE(Asked(Elsewhere<SendClanInvites>{{{clan->id, ben}, {QV_SignedIn::Me()}}}));
    ASSERT_TRUE(RunUntil([this] { return ui.Text("PanelMenuAllianceClanObject", "labelName") == "Night Shift"; }, 10));
    EXPECT_EQ(ui.Text("PanelMenuAllianceClanObject", "labelType"), Localize("k_ALLIANCE_INVITES_YOU"));
    ASSERT_TRUE(Press("PanelMenuAllianceClanObject", "OnButton_Select"));
    ASSERT_TRUE(ShownWithin("PanelMenuAllianceMemberObject", 10));
    engine::RunFrames(30);
    ASSERT_TRUE(Press("PanelPopupAllianceClanInfo", "OnButton_Join"));
    Answer(true);
    ASSERT_TRUE(RunUntil([] { return AllianceManager::IsInAlliance(); }, 10));

    engine::RunFrames(120);
    while (PopupManager::Instance->PopupActive()) PopupManager::Instance->DeactivatePopup(), engine::RunFrames(30);
    PanelPopupPlayerProfile::Open();
    auto role = [this] { return ui.Text("PanelPopupPlayerProfile", "labelPlayerAllianceRole"); };
    ASSERT_EQ(role(), AllianceTexts::Role(::ClanRole::member));
    EXPECT_EQ(role(), AllianceTexts::Role(::ClanRole::none)) << "without a role, a member counts as an ordinary member";
    ASSERT_TRUE(Asked(Elsewhere<PromoteClanMember>{{{{clan->id, ben}, {QV_SignedIn::Me()}}, "co_leader"}}));
    EXPECT_TRUE(RunUntil([&] { return role() == AllianceTexts::Role(::ClanRole::co_leader); }, 15))
        << "while the player looks at his own profile";
}

TEST_F(AllianceScreen, JoiningADissolvedAllianceIsExplained) {
    Enter();
    Ptr<QV_Clan> clan = FoundedByBen("open");
    ASSERT_TRUE(clan);
    Search("NIGHT");
    auto isListed = [this] {
        return ui.Find("PanelMenuAllianceClanObject") &&
               ui.Text("PanelMenuAllianceClanObject", "labelName") == "Night Shift";
    };
    ASSERT_TRUE(RunUntil(isListed, 10));
    PanelPopupAllianceClanInfo::Open(clan, "");
    engine::RunFrames(30);
    ASSERT_TRUE(Press("PanelPopupAllianceClanInfo", "OnButton_Join"));
    ASSERT_TRUE(ShownWithin("PanelPopupYesNo", 10));
    ASSERT_TRUE(Asked(Elsewhere<DeleteClan>{{{clan->id, ben}}}));
    Answer(true);
    ASSERT_TRUE(ShownWithin("PanelPopupOk", 10));
    EXPECT_EQ(ui.Text("PanelPopupOk", "labelInfo"), Localize("k_ALLIANCE_GONE"));
    EXPECT_FALSE(isListed());
}

TEST_F(AllianceScreen, ADissolvedAllianceOnALeaderboardIsExplained) {
    Enter();
    Ptr<QV_Clan> clan = FoundedByBen("open");
    ASSERT_TRUE(clan);
    PanelPopupLeaderboard::Open("Alliances", {{.Rank = 1, .Name = "Night Shift", .Score = "90", .ClanId = clan->id}});
    ASSERT_TRUE(Asked(Elsewhere<DeleteClan>{{{clan->id, ben}}}));
    ASSERT_TRUE(Press("PanelPopupLeaderboardObject", "OnButton_Profile"));
    ASSERT_TRUE(ShownWithin("PanelPopupOk", 10));
    EXPECT_EQ(ui.Text("PanelPopupOk", "labelInfo"), Localize("k_ALLIANCE_GONE"));
    ASSERT_TRUE(Press("PanelPopupOk", "OnButton_Center"));
    EXPECT_TRUE(ShownWithin("PanelPopupLeaderboard", 5));
}

TEST_F(AllianceScreen, AnInvitationCanBeAcceptedOnTheAlliancesOpenPage) {
    Enter();
    Ptr<QV_Clan> clan = FoundedByBen("closed");
    ASSERT_TRUE(clan);
    PanelPopupAllianceClanInfo::Open(clan, "");
    auto button = [this] { return ui.Text("PanelPopupAllianceClanInfo", "labelJoin"); };
    ASSERT_EQ(button(), Localize("k_ALLIANCE_BUTTON_REQUEST"));
    ASSERT_TRUE(Asked(Elsewhere<SendClanInvites>{{{clan->id, ben}, {QV_SignedIn::Me()}}}));
    EXPECT_TRUE(RunUntil([&] { return button() == Localize("k_ALLIANCE_INVITE_ACCEPT"); }, 6));
    EXPECT_EQ(PanelMenuSocial::Waiting()[eSocialState::INVITES], 0);
}

TEST_F(AllianceScreen, AnInvitationWaitsUntilAlliancesAreUnlocked) {
    Enter();
    Ptr<QV_Clan> clan = FoundedByBen("closed");
    ASSERT_TRUE(clan);
    PlayerData& player = *PlayerData::Instance;
    XpLevels& levels = *player.m_XpLevels;
    const int opens = XpLevels::UnlockLevel(eGameMode::ALLIANCE_EVENT);
    levels.ModesUnlocked.clear(), levels.levelUpModes.clear();
    levels.m_CurrentXpLevel = opens - 1, levels.m_CurrentXp = 0;
    ASSERT_TRUE(Asked(Elsewhere<SendClanInvites>{{{clan->id, ben}, {QV_SignedIn::Me()}}}));
    ASSERT_TRUE(Asked(GetPendingClanInvites{QV_SignedIn::Me()}));
    EXPECT_EQ(AllianceBadges::Invites(), 0);
    levels.AddXp(int(levels.GetNextXpLevel()));
    EXPECT_TRUE(RunUntil([] { return AllianceBadges::All() == 1; }, 10));
    EXPECT_EQ(PanelMenuSocial::Waiting()[eSocialState::INVITES], 1);
}

TEST_F(AllianceScreen, AGuestSeesNoCountOfInvitations) {
    Enter();
    Ptr<QV_Clan> clan = FoundedByBen("closed");
    ASSERT_TRUE(clan);
    ASSERT_TRUE(Asked(Elsewhere<SendClanInvites>{{{clan->id, ben}, {QV_SignedIn::Me()}}}));
    ASSERT_TRUE(RunUntil([] { return PanelMenuSocial::Waiting()[eSocialState::INVITES] == 1; }, 10));
    const int unread = InboxMessage::CountUnread();
    QV_SignedIn::Player()->bIsGuest = true;
    EXPECT_EQ(PanelMenuSocial::Waiting()[eSocialState::INVITES], 0);
    EXPECT_EQ(InboxMessage::CountUnread(), unread - 1);
}

TEST_F(AllianceScreen, APlayerCanLeaveHisAllianceOnItsInfoPage) {
    Enter();
    Ptr<QV_Clan> clan = JoinedToBen();
    ASSERT_TRUE(clan);
    PanelPopupAllianceClanInfo::Open(clan, "");
    engine::RunFrames(60);
    EXPECT_FALSE(ui.CanPress("PanelPopupAllianceClanInfo", "OnButton_Dissolve"))
        << "the alliance belongs to another member";
    ASSERT_TRUE(Press("PanelPopupAllianceClanInfo", "OnButton_Leave"));
    Answer(true);
    EXPECT_TRUE(RunUntil([] { return !AllianceManager::IsInAlliance(); }, 10));
    EXPECT_TRUE(RunUntil([this] { return !ui.Find("PanelPopupAllianceClanInfo"); }, 5));
}

TEST_F(AllianceScreen, AfterLeavingTheJoinButtonShowsTheWaitingTime) {
    Enter();
    Ptr<QV_Clan> clan = FoundedByBen("open");
    ASSERT_TRUE(clan);
    ASSERT_TRUE(Asked(JoinClan::Own(*clan)) && RunUntil([] { return AllianceManager::IsInAlliance(); }, 10));
    ASSERT_TRUE(Asked(LeaveClan{ClanCall::Own()}));
    ASSERT_TRUE(Asked(Elsewhere<SendClanInvites>{{{clan->id, ben}, {QV_SignedIn::Me()}}}));
    ASSERT_TRUE(RunUntil([&] { return !AllianceMembership::InvitationTo(*clan).empty(); }, 10));
    UIManager::Instance->ShowSocial(eSocialState::INVITES);
    ASSERT_TRUE(ComesIn("PanelMenuSocial"));
    EXPECT_NE(ui.Text("PanelMenuSocial", "labelClanMembers").find(" · Again in "), std::string::npos);
    ASSERT_TRUE(Press("PanelMenuSocial", "OnButton_Navigate"));
    ASSERT_TRUE(ShownWithin("PanelMenuAllianceMemberObject", 10));
    auto button = [this] { return ui.Text("PanelPopupAllianceClanInfo", "labelJoin"); };
    EXPECT_TRUE(button().starts_with("Again in ")) << button();
    engine::RunFrames(30);
    ASSERT_TRUE(Press("PanelPopupAllianceClanInfo", "OnButton_Join"));
    Acknowledge();
    now += 8 * 3600;
    QV_AsyncMultiplayer::Instance->GetCurrentTime();
    ASSERT_TRUE(RunUntil([&] { return button() == Localize("k_ALLIANCE_INVITE_ACCEPT"); }, 10)) << button();
    ASSERT_TRUE(Press("PanelPopupAllianceClanInfo", "OnButton_Join"));
    Answer(true);
    EXPECT_TRUE(RunUntil([] { return AllianceManager::IsInAlliance(); }, 10));
}

TEST_F(AllianceScreen, NewsThatTheAlliancesPageShowsIsNotAnnouncedAgain) {
    Enter();
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_0"));
    Ptr<QV_Clan> clan = FoundedByBen("open");
    ASSERT_TRUE(clan);
    NotificationPause busy;  // holds all notifications back
    auto waiting = [](const char* tag) {
        PanelNotificationEvents::ShowPendingNotifications();
        return PanelNotificationEvents::GetNotificationsWithTag(tag).size();
    };
    ASSERT_TRUE(Asked(JoinClan::Own(*clan)));
    EXPECT_TRUE(RunUntil([&] { return waiting("Joined") == 1; }, 10));
    GameClock::SetTest(now + 60);  // the player's clock may be ahead of the service's
    for (std::size_t told = 1; const char* name : {"ada", "carl"}) {
        now += 10;
        const UserId friendly{"username", name};
        ASSERT_TRUE(Asked(CreateProfile{friendly, {}}));
        Elsewhere<JoinClan> joins{JoinClan::Own(*clan)};
        joins.user = friendly;
        ASSERT_TRUE(Asked(joins));
        ClanActivityManager::Instance->FetchNextActivities();
        EXPECT_TRUE(RunUntil([&] { return waiting("Alliance") == told; }, 60)) << name;
        ++told;
    }
    GameClock::SetTest(0);
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_5"));
    ASSERT_TRUE(ShownWithin("PanelMenuAllianceHome", 10));
    EXPECT_EQ(waiting("Joined") + waiting("Alliance"), 0u);
}

TEST_F(AllianceScreen, AnInvitationDuringTheQuestionAboutJoiningLetsThePlayerInAtOnce) {
    Enter();
    Ptr<QV_Clan> clan = FoundedByBen("closed");
    ASSERT_TRUE(clan);
    AllianceActions::Join(clan, "");
    ASSERT_TRUE(ShownWithin("PanelPopupYesNo", 10));
    ASSERT_TRUE(Asked(Elsewhere<SendClanInvites>{{{clan->id, ben}, {QV_SignedIn::Me()}}}));
    ASSERT_TRUE(RunUntil([&] { return !AllianceMembership::InvitationTo(*clan).empty(); }, 10));
    Answer(true);
    EXPECT_TRUE(RunUntil([] { return AllianceManager::IsInAlliance(); }, 10));
}

TEST_F(AllianceScreen, TheQuestionAboutJoiningClosesWhenTheAllianceAcceptsThePlayer) {
    Enter();
    Ptr<QV_Clan> clan = FoundedByBen("closed");
    ASSERT_TRUE(clan);
    auto asks = Asked(JoinClan::Own(*clan));
    ASSERT_TRUE(asks && asks->membership_request_id);
    AllianceActions::Join(clan, "");
    ASSERT_TRUE(ShownWithin("PanelPopupYesNo", 10));
    ASSERT_TRUE(Asked(
        Elsewhere<RespondClanJoinRequests>{{{clan->id, ben}, {{true, {*asks->membership_request_id}}}, "member"}}));
    ASSERT_TRUE(Asked(GetProfile::Own()) && AllianceManager::IsInAlliance());
    EXPECT_TRUE(RunUntil([this] { return !ui.Find("PanelPopupYesNo"); }, 2));
}

TEST_F(AllianceScreen, TheListShowsTheStateOfARequestToJoin) {
    Enter();
    Ptr<QV_Clan> clan = FoundedByBen("open");
    ASSERT_TRUE(clan);
    auto row = [this] { return ui.Text("PanelMenuAllianceClanObject", "labelType"); };
    ui.Find("PanelMenuAllianceClanObject")->Object().Get<PanelMenuAllianceClanObject>()->EnableClan(clan);
    ASSERT_EQ(row(), "Open");
    AllianceManager::Instance->AttemptAddJoinRequest(clan->id);
    EXPECT_EQ(row(), "Open") << "an open alliance needs no request";
    UpdateClan closes{{clan->id, ben}};
    closes.fields = {{"membership", "closed"}};
    ASSERT_TRUE(Asked(Elsewhere<UpdateClan>{closes}));
    AllianceActions::Join(clan, "");  // the player's list still says that the alliance is open
    Answer(true);
    Acknowledge();
    EXPECT_EQ(row(), "Asked");

    now += 1800;  // half an hour in which ben doesn't answer the request
    ASSERT_TRUE(Asked(GetClanInfo{clan->id}));
    PanelPopupAllianceClanInfo::Open(clan, "");
    ASSERT_TRUE(RunUntil([&] { return row() != "Asked"; }, 10)) << "the player can ask again";
    ASSERT_TRUE(Press("PanelPopupAllianceClanInfo", "OnButton_Join"));
    Answer(true);
    ASSERT_TRUE(ShownWithin("PanelPopupOk", 10));
    EXPECT_EQ(ui.Text("PanelPopupOk", "labelInfo"), "You have asked already. The answer is still to come.");
    Acknowledge();
    EXPECT_EQ(row(), "Asked");
    PanelPopupAllianceClanInfo::Open(clan, "");
    engine::RunFrames(60);
    ASSERT_TRUE(Press("PanelPopupAllianceClanInfo", "OnButton_Join"));
    EXPECT_TRUE(ShownWithin("PanelPopupOk", 2)) << "the same text, without another call";
    Acknowledge();
    auto requests = Asked(Elsewhere<GetClanJoinRequests>{{{clan->id, ben}}});
    ASSERT_TRUE(requests);
    auto own = std::ranges::find(*requests, QV_SignedIn::userName, [](auto& request) { return request->userName(); });
    ASSERT_TRUE(own != requests->end());
    ASSERT_TRUE(Asked(Elsewhere<RespondClanJoinRequests>{{{clan->id, ben}, {{false, {(*own)->id}}}}}));
    QV_AsyncNotices::Instance->PollNotificationsOnce();
    EXPECT_TRUE(RunUntil([&] { return row() == "On request"; }, 10)) << row();
}

// Before the leader answers, the alliance may be full, or another leader may have answered the request or invited the
// player.
TEST_F(AllianceScreen, ALeaderIsToldWhatHasBecomeOfARequestThatHeAnswers) {
    Enter();
    ASSERT_TRUE(Asked(CreateProfile{ben, {}}));
    ASSERT_TRUE(Asked(CreateClan::Own({{"name", "Night Shift"}, {"tag", "NIGHT"}, {"membership", "closed"}})));
    ASSERT_TRUE(ShownWithin("PanelMenuAllianceHome", 10));
    Ptr<QV_Clan> clan = QV_SignedIn::Clan();
    Elsewhere<JoinClan> asks{JoinClan::Own(*clan)};
    asks.user = ben;
    auto letIn = [&](auto meanwhile, bool accepts = true) {
        EXPECT_TRUE(Asked(asks) && Asked(GetClanJoinRequests{ClanCall::Own()}));
        auto request = clan->requests->requestList.back();
        EXPECT_TRUE(request->IsOpen());
        meanwhile(*request);
        AllianceActions::Answer(request, accepts);
        EXPECT_TRUE(ShownWithin("PanelPopupOk", 10));
        std::string text = ui.Text("PanelPopupOk", "labelInfo");
        Acknowledge();
        return text;
    };
    auto resize = [](const char* members) { EXPECT_TRUE(Asked(UpdateClan::Own({{"max_member_count", members}}))); };

    EXPECT_EQ(letIn([&](auto&) { resize("1"); }), Localize("k_ALLIANCE_NO_ROOM"));
    EXPECT_TRUE(RunUntil([&] { return clan->requests->PendingReplies() == 1; }, 5)) << "the request still waits";
    resize("30");
    ASSERT_TRUE(Asked(RespondClanJoinRequests{ClanCall::Own(), {{false, {clan->requests->requestList.back()->id}}}}));

    auto turnDown = [&](const QV_ClanJoinRequest& request) {
        EXPECT_TRUE(Asked(Elsewhere<RespondClanJoinRequests>{{ClanCall::Own(), {{false, {request.id}}}}}));
    };
    EXPECT_EQ(letIn(turnDown), Localize("k_POP_ALLIANCE_AL_FAILED", "ben"));
    auto comeInvited = [&](auto&) { EXPECT_TRUE(Asked(SendClanInvites{ClanCall::Own(), {ben}})); };
    EXPECT_EQ(letIn(comeInvited), Localize("k_POP_ALLIANCE_AL_ACCEPT", "ben"));
    asks.user = {"username", "ida"};
    ASSERT_TRUE(Asked(CreateProfile{asks.user, {}}));
    auto takeIn = [&](const QV_ClanJoinRequest& request) {
        EXPECT_TRUE(Asked(Elsewhere<RespondClanJoinRequests>{{ClanCall::Own(), {{true, {request.id}}}, "member"}}));
    };
    EXPECT_EQ(letIn(takeIn, false), Localize("k_POP_ALLIANCE_AL_FAILED", "ida"))
        << "another leader has accepted the player";

    asks.user = {"username", "eve"};
    ASSERT_TRUE(Asked(CreateProfile{asks.user, {}}) && Asked(asks) && Asked(GetClanJoinRequests{ClanCall::Own()}));
    AllianceActions::Invite(clan->requests->requestList.back()->user);
    ASSERT_TRUE(ShownWithin("PanelPopupOk", 10));
    EXPECT_EQ(ui.Text("PanelPopupOk", "labelInfo"), Localize("k_POP_ALLIANCE_AL_ACCEPT", "eve"))
        << "the alliance invites the player, who has already asked";
    Acknowledge();

    resize("2");
    const UserId kim{"username", "kim"};
    ASSERT_TRUE(Asked(CreateProfile{kim, {{"extras", PlayerProfileData::Mine->Pack()}}}));
    ASSERT_TRUE(Asked(Elsewhere<UpdateProfileScores>{{kim, "", {{"level", "9"}}}}));
    PanelPopupPlayerProfile::Open("kim");
    ASSERT_TRUE(Press("PanelPopupPlayerProfile", "OnButton_Invite") && ShownWithin("PanelPopupOk", 10));
    EXPECT_EQ(ui.Text("PanelPopupOk", "labelInfo"),
              Localize("k_ALLIANCE_INVITE_SENT_SUCCESS") + " " + Localize("k_ALLIANCE_NO_ROOM"));
}

TEST_F(AllianceScreen, TooManyCoLeadersAreRefusedWithoutAQuestion) {
    Enter();
    ASSERT_TRUE(Asked(CreateClan::Own({{"name", "Night Shift"}, {"tag", "NIGHT"}, {"membership", "open"}})));
    ASSERT_TRUE(ShownWithin("PanelMenuAllianceHome", 10));
    Ptr<QV_Clan> clan = QV_SignedIn::Clan();
    for (const char* name : {"ada", "ben", "eve", "kim"}) {
        const UserId one{"username", name};
        Elsewhere<JoinClan> joins{JoinClan::Own(*clan)};
        joins.user = one;
        ASSERT_TRUE(Asked(CreateProfile{one, {}}) && Asked(joins) && Asked(GetClanMembers{clan->id}));
        AllianceActions::Promote(clan->GetMember(name));
        if (one.id == "kim") break;
        Answer(true), Acknowledge();
    }
    ASSERT_TRUE(ShownWithin("PanelPopupOk", 5));
    EXPECT_EQ(ui.Text("PanelPopupOk", "labelInfo"), Localize("k_POP_ALLIANCE_AL_ERROR_PROMOTE"));
}

// The leader isn't notified of what he has done himself.
TEST_F(AllianceScreen, ALeaderIsToldWhatOtherMembersDo) {
    Enter();
    const std::string page = PlayerProfileData::Mine->Pack();
    const UserId ada{"username", "ada"}, kim{"username", "kim"}, eve{"username", "eve"};
    for (const UserId& one : {ben, ada, kim, eve}) ASSERT_TRUE(Asked(CreateProfile{one, {{"extras", page}}}));
    ASSERT_TRUE(Asked(CreateClan::Own({{"name", "Night Shift"}, {"tag", "NIGHT"}, {"membership", "closed"}})));
    ASSERT_TRUE(ShownWithin("PanelMenuAllianceHome", 10));
    Ptr<QV_Clan> clan = QV_SignedIn::Clan();
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_0") && ComesIn("PanelMenuHome"));
    SceneObject* banner = PanelNotification::Instance->Object().FindChild("labelMessageDefault");
    auto isTold = [&](const std::string& text) {
        now += 5;
        return RunUntil([&] { return banner->Get<engine::UILabel>()->Text() == text; }, 30);
    };
    auto asks = [&](const UserId& who) {
        Elsewhere<JoinClan> call{JoinClan::Own(*clan)};
        call.user = who;
        return Asked(call) && Asked(GetClanJoinRequests{ClanCall::Own()});
    };
    AllianceManager::Instance->AttemptAddInvite("ben");  // ben was invited before, and has not accepted
    ASSERT_TRUE(asks(ben));
    EXPECT_TRUE(isTold(Localize("k_DD_ALLJOINREQUEST", "ben")));
    AllianceActions::Answer(clan->requests->requestList.back(), true);
    Acknowledge();
    EXPECT_FALSE(isTold(Localize("k_DD_JOINALLIANCE", "ben")));
    AllianceActions::Promote(clan->GetMember("ben"));
    Answer(true), Acknowledge();
    EXPECT_FALSE(isTold(Localize("k_DD_PROMOTED", "ben", AllianceTexts::Role(clan->GetMember("ben")->clanRole))));

    // The same state as if the clock had been ahead when the player last looked at the alliance's news.
    PlayerData::Instance->m_lastAllianceActivityViewed = std::uint64_t(now + 86400);
    PanelPopupPlayerProfile::Open("ada");
    ASSERT_TRUE(Press("PanelPopupPlayerProfile", "OnButton_Invite"));
    Acknowledge();
    PanelPopupPlayerProfile::Open("ada");
    ASSERT_TRUE(ComesIn("PanelPopupPlayerProfile"));
    EXPECT_EQ(ui.Text("PanelPopupPlayerProfile", "labelInvite"), Localize("k_PLAYER_INVITED"));
    ASSERT_TRUE(Press("PanelPopupPlayerProfile", "OnButton_Close"));
    now += 3600;  // ada answers the invitation an hour later
    ASSERT_TRUE(asks(ada));
    EXPECT_TRUE(isTold(Localize("k_DD_JOINALLIANCE", "ada"))) << "ada has accepted the invitation";

    ASSERT_TRUE(asks(kim));
    Elsewhere<CreateClan> founds{CreateClan::Own({{"name", "Early Birds"}, {"tag", "EARLY"}})};
    founds.owner = kim;
    ASSERT_TRUE(Asked(founds) && Asked(GetClanJoinRequests{ClanCall::Own()}));
    EXPECT_TRUE(isTold(Localize("k_DD_JOINED_ELSEWHERE", "kim", "Early Birds"))) << "kim's request is void";
    PanelPopupPlayerProfile::Open("kim");
    ASSERT_TRUE(Press("PanelPopupPlayerProfile", "OnButton_Invite")) << "kim can still be invited";
    Acknowledge();
    EXPECT_TRUE(AllianceMembership::HasInvited("kim"));

    {
        NotificationPause busy;
        const UserId max{"username", "max"}, ida{"username", "ida"};
        for (const UserId& one : {max, ida}) ASSERT_TRUE(Asked(CreateProfile{one, {}}) && asks(one));
        auto waits = [](const char* name) {
            PanelNotificationEvents::ShowPendingNotifications();
            return std::ranges::count(PanelNotificationEvents::GetNotificationsWithTag("JoinRequest"),
                                      Localize("k_DD_ALLJOINREQUEST", name), &NotificationMessage::Message);
        };
        ASSERT_TRUE(waits("max") && waits("ida"));
        const std::string id = clan->requests->OpenFrom("max")->id;
        ASSERT_TRUE(Asked(Elsewhere<RespondClanJoinRequests>{{ClanCall::Own(), {{false, {id}}}}}));
        ASSERT_TRUE(Asked(GetClanJoinRequests{ClanCall::Own()}));
        EXPECT_FALSE(waits("max")) << "another leader has answered";
        EXPECT_TRUE(waits("ida"));
    }

    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_5") && OpenTab(Localize("k_ALLIANCE_AL_MEMBERS")));
    NotificationPause busy;
    ASSERT_TRUE(asks(eve) && ShownWithin("PanelMenuAllianceRequestObject", 5));
    EXPECT_TRUE(PanelNotificationEvents::GetNotificationsWithTag("JoinRequest").empty())
        << "the leader sees the request on the page";
}

// The player is about to answer the first request when another leader does, and the next one takes its place.
TEST_F(AllianceScreen, AJoinRequestThatMovesUpInTheListCannotBeAnsweredAtOnce) {
    Enter();
    ASSERT_TRUE(Asked(CreateClan::Own({{"name", "Night Shift"}, {"tag", "NIGHT"}, {"membership", "closed"}})));
    ASSERT_TRUE(ShownWithin("PanelMenuAllianceHome", 10));
    Ptr<QV_Clan> clan = QV_SignedIn::Clan();
    for (const char* name : {"ada", "eve", "kim"}) {
        Elsewhere<JoinClan> asks{JoinClan::Own(*clan)};
        asks.user = {"username", name};
        ASSERT_TRUE(Asked(CreateProfile{asks.user, {}}) && Asked(asks));
    }
    ASSERT_TRUE(OpenTab(Localize("k_ALLIANCE_AL_MEMBERS")) && ComesIn("PanelMenuAllianceRequestObject"));
    auto first = [this] { return ui.Text("PanelMenuAllianceRequestObject", "labelName"); };
    auto mayAnswer = [this] { return ui.CanPress("PanelMenuAllianceRequestObject", "OnButton_Reject"); };
    ASSERT_TRUE(RunUntil(mayAnswer, 5));
    const std::string answered = first();
    const std::string id = clan->requests->OpenFrom(answered)->id;
    ASSERT_TRUE(Asked(Elsewhere<RespondClanJoinRequests>{{ClanCall::Own(), {{false, {id}}}}}));
    ASSERT_TRUE(RunUntil([&] { return first() != answered; }, 5));
    EXPECT_FALSE(mayAnswer());
    engine::RunFrames(90);
    EXPECT_TRUE(mayAnswer()) << "the player has had time to see the name";
}

TEST_F(AllianceScreen, AFormerMemberGetsNoMoreNewsOfTheAlliance) {
    Enter();
    Ptr<QV_Clan> clan = JoinedToBen();
    const UserId ada{"username", "ada"};
    ASSERT_TRUE(clan && Press("PanelMenuNavigation", "Nav_0") && ComesIn("PanelMenuHome"));
    PanelNotificationEvents::ForgetAll();
    NotificationPause busy;
    now += 5;
    ASSERT_TRUE(Asked(CreateProfile{ada, {}}) && Asked(Elsewhere<JoinClan>{{{clan->id, ada}}}));
    ClanActivityManager::Instance->FetchNextActivities();
    auto hasNews = [] {
        return std::ranges::any_of(PanelNotificationEvents::GetNotificationsWithTag("Alliance"),
                                   [](auto& message) { return !message.isNews || message.isNews(); });
    };
    ASSERT_TRUE(RunUntil(hasNews, 10));
    ASSERT_TRUE(Asked(LeaveClan{ClanCall::Own()}));
    EXPECT_FALSE(hasNews());
}

TEST_F(AllianceScreen, QuestionsAboutAPlayerWhoHasLeftClose) {
    Enter();
    ASSERT_TRUE(Asked(CreateProfile{ben, {}}));
    auto clan = Asked(CreateClan::Own({{"name", "Night Shift"}, {"tag", "NIGHT"}, {"membership", "open"}}));
    ASSERT_TRUE(clan);
    Elsewhere<JoinClan> joins{JoinClan::Own(**clan)};
    joins.user = ben;
    ASSERT_TRUE(Asked(joins) && Asked(GetClanMembers{(*clan)->id}));
    ASSERT_TRUE(Asked(Elsewhere<SendFriendRequests>{{ben, {QV_SignedIn::Me()}}}));
    ASSERT_TRUE(Asked(SendFriendRequests::To("ben")));
    ASSERT_TRUE(RunUntil([] { return QV_Friends::Own().IsFriend("ben"); }, 10));
    auto isAsked = [this] { return bool(ui.Find("PanelPopupYesNo")); };

    FriendActions::Part("ben", "Ben");
    ASSERT_TRUE(ShownWithin("PanelPopupYesNo", 10));
    ASSERT_TRUE(Asked(Elsewhere<Unfriend>{{ben, true, {QV_SignedIn::Me()}}}));
    GetFriendList::RefreshAll();
    EXPECT_TRUE(RunUntil([&] { return !isAsked(); }, 10)) << "the question about ending the friendship has closed";

    AllianceActions::Transfer(QV_SignedIn::Clan()->GetMember("ben"));
    ASSERT_TRUE(ShownWithin("PanelPopupYesNo", 10));
    ASSERT_TRUE(Asked(Elsewhere<LeaveClan>{{(*clan)->id, ben}}) && Asked(GetClanMembers{(*clan)->id}));
    EXPECT_TRUE(RunUntil([&] { return !isAsked(); }, 10)) << "the question about making ben the owner has closed";
}

// The list must be up to date even if the game isn't connected to the chat.
TEST_F(AllianceScreen, TheListOfMembersSoonShowsThatSomebodyHasLeft) {
    Enter();
    QV_ServerLayer::IsChatEnabled = false;
    QV_AsyncChat::Instance->DisconnectChatServer();
    ASSERT_TRUE(Asked(CreateProfile{ben, {}}));
    auto clan = Asked(CreateClan::Own({{"name", "Night Shift"}, {"tag", "NIGHT"}, {"membership", "open"}}));
    ASSERT_TRUE(clan);
    Elsewhere<JoinClan> joins{JoinClan::Own(**clan)};
    joins.user = ben;
    ASSERT_TRUE(Asked(joins));
    ASSERT_TRUE(ShownWithin("PanelMenuAllianceHome", 10));
    engine::RunFrames(60);
    ASSERT_TRUE(Press("PanelMenuSubNavigation", "Tab_1"));
    auto total = [this] { return ui.Text("PanelMenuAllianceMembers", "labelMembersTotal"); };
    ASSERT_TRUE(RunUntil([&] { return total() == "02/30"; }, 10));
    now += 5;
    ASSERT_TRUE(Asked(Elsewhere<LeaveClan>{{(*clan)->id, ben}}));
    EXPECT_TRUE(RunUntil([&] { return total() == "01/30"; }, 6)) << total();
}

TEST_F(AllianceScreen, AnAlliancesStrengthAndRankingAreUpdatedWhileTheirPagesAreOpen) {
    Enter();
    QV_ServerLayer::IsChatEnabled = false;
    QV_AsyncChat::Instance->DisconnectChatServer();
    Ptr<QV_Clan> clan = JoinedToBen();
    ASSERT_TRUE(clan);
    ASSERT_TRUE(Press("PanelMenuAllianceHome", "OnButton_Leaderboard"));
    ASSERT_TRUE(Press("PanelPopupAllianceLeaderboard", "OnButton_Local"));
    auto best = [this] { return ui.Text("PanelPopupAllianceLeaderboardObject", "labelScore"); };
    auto total = [this] { return ParseInt(ui.Text("PanelMenuAllianceHome", "labelRating").substr(0, 2)); };
    for (int strength : {70'000, 80'000}) {
        ASSERT_TRUE(Asked(UpdateProfileScores{ben, "", {{"hp", std::to_string(strength)}}}));
        EXPECT_TRUE(RunUntil([&] { return best() == FormatText("{0:N0}", strength); }, 6)) << best();
        EXPECT_TRUE(RunUntil([&] { return total() >= strength / 1000; }, 1)) << total();
    }
}

TEST_F(AllianceScreen, ANotificationOpensThePageThatItIsAbout) {
    Enter();
    ASSERT_TRUE(Asked(CreateClan::Own({{"name", "Night Shift"}, {"tag", "NIGHT"}, {"membership", "closed"}})));
    ASSERT_TRUE(ShownWithin("PanelMenuAllianceHome", 10));
    ASSERT_TRUE(Asked(CreateProfile{ben, {}}));
    Elsewhere<JoinClan> asks{JoinClan::Own(*QV_SignedIn::Clan())};
    asks.user = ben;
    ASSERT_TRUE(Asked(asks));
    ASSERT_TRUE(Asked(GetClanJoinRequests{ClanCall::Own()}));
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_0"));
    PanelNotificationEvents::ForgetAll();
    for (auto [tag, page] : {std::pair("JoinRequest", "PanelMenuAllianceRequestObject"),
                             {"AllianceWar", "PanelMenuAllianceWars"},
                             {"AllianceEvent", "PanelMenuAllianceEvents"},
                             {"Raid", "PanelMenuVersusRivals"},
                             {"Alliance", "PanelMenuAllianceHome"}}) {
        SCOPED_TRACE(tag);
        PanelNotificationEvents::AddMessage(tag, "News", 3, 100);
        ASSERT_TRUE(RunUntil([this] { return ui.CanPress("PanelNotification", "OnButton_Open"); }, 20));
        ASSERT_TRUE(Press("PanelNotification", "OnButton_Open"));
        EXPECT_TRUE(ShownWithin(page, 5));
        engine::RunFrames(120);
    }
}

TEST_F(AllianceScreen, AcceptingAnExpiredInvitationKeepsThePlayersAlliance) {
    Enter();
    auto invites = [] { return QV_AsyncMultiplayer::Instance->player->clanInvites; };
    for (int day = 0; day < 30 && !(invites() && invites()->PendingReplies()); ++day) {
        now += 86400 / 4;
        ASSERT_TRUE(Asked(GetPendingClanInvites{QV_SignedIn::Me()}));
    }
    ASSERT_TRUE(invites() && invites()->PendingReplies());
    ASSERT_TRUE(Asked(CreateClan::Own({{"name", "Night Shift"}, {"tag", "NIGHT"}, {"membership", "open"}})));
    auto invite = invites()->inviteList.front();
    AllianceActions::Join(invite->clan, invite->inviteID);
    ASSERT_TRUE(ShownWithin("PanelPopupYesNo", 10));
    now += 30 * 86400;  // until the invitation has expired
    Answer(true);
    Acknowledge();
    EXPECT_TRUE(AllianceManager::IsInAlliance());
    EXPECT_EQ(QV_AsyncMultiplayer::Instance->Clan()->name, "Night Shift");
}

TEST_F(AllianceScreen, AcceptingAnInvitationReplacesThePlayersAlliance) {
    Enter();
    Ptr<QV_Clan> clan = FoundedByBen("invite");
    ASSERT_TRUE(clan);
    ASSERT_TRUE(Asked(CreateClan::Own({{"name", "Day Shift"}, {"tag", "DAY"}, {"membership", "open"}})));
    ASSERT_TRUE(Asked(Elsewhere<SendClanInvites>{{{clan->id, ben}, {QV_SignedIn::Me()}}}));
    ASSERT_TRUE(Asked(GetPendingClanInvites{QV_SignedIn::Me()}));
    AllianceActions::Join(clan, AllianceMembership::InvitationTo(*clan));
    Answer(true);
    ASSERT_TRUE(RunUntil([&] { return QV_SignedIn::ClanId() == clan->id; }, 15));
    EXPECT_TRUE(IsTold("Alliance_Leave"));
}

TEST_F(AllianceScreen, AnAllianceThatOthersHaveJoinedMeanwhileIsNotDissolved) {
    Enter();
    ASSERT_TRUE(Asked(CreateProfile{ben, {}}));
    ASSERT_TRUE(Asked(CreateClan::Own({{"name", "Night Shift"}, {"tag", "NIGHT"}, {"membership", "open"}})));
    Ptr<QV_Clan> own = QV_AsyncMultiplayer::Instance->Clan();
    ASSERT_TRUE(own && own->CanBeDissolved());
    AllianceActions::Dissolve();
    ASSERT_TRUE(ShownWithin("PanelPopupYesNo", 10));
    Elsewhere<JoinClan> joins{JoinClan::Own(*own)};
    joins.user = ben;
    ASSERT_TRUE(Asked(joins));
    ASSERT_TRUE(RunUntil([&] { return own->memberCount == 2; }, 15));
    Answer(true);
    ASSERT_TRUE(ShownWithin("PanelPopupOk", 10));
    EXPECT_EQ(ui.Text("PanelPopupOk", "labelInfo"), Localize("k_ALLIANCE_AL_DISSOLVE_INVALID", 1));
    engine::RunFrames(60);
    EXPECT_TRUE(AllianceManager::IsInAlliance());
}

TEST_F(AllianceScreen, WhoeverDissolvesAnAllianceReadsWhoElseLosesIt) {
    Enter();
    ASSERT_TRUE(Asked(CreateProfile{ben, {}}));
    ASSERT_TRUE(Asked(CreateClan::Own(
        {{"name", "Night Shift"}, {"tag", "NIGHT"}, {"membership", "open"}, {"min_member_count", "5"}})));
    Ptr<QV_Clan> own = QV_AsyncMultiplayer::Instance->Clan();
    Elsewhere<JoinClan> joins{JoinClan::Own(*own)};
    joins.user = ben;
    ASSERT_TRUE(Asked(joins));
    ASSERT_TRUE(RunUntil([&] { return own->HasMember("ben"); }, 15));
    AllianceActions::Dissolve();
    ASSERT_TRUE(ShownWithin("PanelPopupYesNo", 10));
    const std::string text = ui.Text("PanelPopupYesNo", "labelInfo");
    EXPECT_NE(text.find("It is gone for ben, too."), std::string::npos) << text;
}

TEST_F(AllianceScreen, AFounderPaysOnceAndOwnsTheAlliance) {
    Enter();
    PlayerWallet& wallet = *PlayerData::Instance->m_wallet;
    wallet.AttemptCredit(eCurrency::Cash, 5000);
    std::int64_t before = wallet.Cash();
    ASSERT_TRUE(Press("PanelMenuSubNavigation", "Tab_1"));
    engine::RunFrames(60);
    EXPECT_EQ(ui.Text("PanelMenuAllianceCreate", "inputType"), Localize("k_ALLIANCE_AL_SORT_OPEN"));
    Write("inputName", "Night Shift");
    ASSERT_TRUE(Press("PanelMenuAllianceCreate", "OnButton_Create"));
    EXPECT_FALSE(UIInput::Selected()) << "the popup has the keyboard";
    Acknowledge();  // the popup says that the tag is missing
    EXPECT_FALSE(AllianceManager::IsInAlliance());
    for (const char* page : {"Tab_0", "Tab_1"}) {  // the form keeps its texts while the player looks at the list
        ASSERT_TRUE(Press("PanelMenuSubNavigation", page));
        engine::RunFrames(60);
    }
    Write("inputTag", "nshft");
    EXPECT_EQ(UIInput::Selected()->Text(), "NSHFT");
    Write("inputDescription", "We fight after dark");
    ASSERT_TRUE(Press("PanelMenuAllianceCreate", "OnButton_Create"));
    Acknowledge();
    ASSERT_TRUE(ui.Find("PanelMenuAllianceHome"));
    EXPECT_TRUE(QV_AsyncMultiplayer::Instance->player->bIsClanOwner);
    EXPECT_EQ(QV_AsyncMultiplayer::Instance->Clan()->description, "We fight after dark");
    EXPECT_EQ(QV_AsyncMultiplayer::Instance->Clan()->tag, "NSHFT");
    EXPECT_EQ(before - wallet.Cash(), 1000);
    EXPECT_TRUE(ui.CanPress("PanelMenuAllianceHome", "OnButton_Edit"));
    EXPECT_FALSE(ui.CanPress("PanelMenuAllianceHome", "OnButton_Leave"));

    ASSERT_TRUE(Press("PanelMenuAllianceHome", "OnButton_Edit"));
    Write("inputDescription", " and by day");
    ASSERT_TRUE(Press("PanelPopupAllianceEdit", "OnButton_Update"));
    EXPECT_TRUE(RunUntil([] { return IsTold("Alliance_Edit"); }, 10));
    EXPECT_EQ(QV_AsyncMultiplayer::Instance->Clan()->description, "We fight after dark and by day");
    AllianceActions::Dissolve();
    Answer(true);
    EXPECT_TRUE(IsTold("Alliance_Dissolve"));
    EXPECT_TRUE(RunUntil([] { return !AllianceManager::IsInAlliance(); }, 10));
}

TEST_F(AllianceScreen, AFounderCanExchangeGoldForTheMissingMoney) {
    Enter();
    PlayerWallet& wallet = *PlayerData::Instance->m_wallet;
    wallet.m_Currencies[eCurrency::Cash] = 999, wallet.m_Currencies[eCurrency::Gold] = 10;
    ASSERT_TRUE(Press("PanelMenuSubNavigation", "Tab_1"));
    engine::RunFrames(60);
    Write("inputName", "Night Shift");
    Write("inputTag", "nshft");
    Write("inputDescription", "We fight after dark");
    ASSERT_TRUE(Press("PanelMenuAllianceCreate", "OnButton_Create"));
    Answer(true);
    EXPECT_TRUE(RunUntil([] { return AllianceManager::IsInAlliance(); }, 10));
    EXPECT_EQ(wallet.Cash(), 0);
    EXPECT_EQ(wallet.Gold(), 9);
}

}  // namespace
