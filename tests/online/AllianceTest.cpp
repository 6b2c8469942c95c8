// Tests alliances of several accounts on one service. The game knows what its own player does, but what other members
// do, it must hear from the service.
#include "Asked.h"
#include "Line.h"
#include "OnlineFixture.h"
#include "alliance/AllianceManager.h"
#include "alliance/IngameAccess.h"
#include "core/GameClock.h"
#include "engine/base/Json.h"
#include "hub/GameManager.h"
#include "online/backend/OBNotificationMessage.h"
#include "online/clan/ClanActivityCalls.h"
#include "online/clan/ClanActivityManager.h"
#include "online/clan/ClanDataCalls.h"
#include "online/clan/ClanMemberCalls.h"
#include "online/clan/ClanMembership.h"
#include "online/clan/ClanWalletCalls.h"
#include "online/clan/QV_AsyncClanData.h"
#include "online/clan/QV_ClanLocks.h"
#include "online/clan/QV_ClanPerformanceRewards.h"
#include "online/clan/QV_ClanProfileScores.h"
#include "online/clan/QV_ClansLeft.h"
#include "online/records/BoardCalls.h"
#include "online/records/ItemCalls.h"
#include "online/records/ProfileCalls.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_GameScores.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Leagues.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/ScoreCalls.h"
#include "online/service/AsyncErrorHandler.h"
#include "online/service/QV_AsyncLeagues.h"
#include "online/service/QV_AsyncNotices.h"
#include "progression/PlayerProfileData.h"

namespace {

struct Alliances : OnlineService {
    void Arrive(const std::string& name) {
        Begin();
        bool isKnown = !accounts.insert(name).second;
        auto signIn = [&] { S::Instance->Login(name, QV_Login_Type::UserName); };
        ASSERT_TRUE(isKnown ? Comes(S::OnLoginSuccessEvent, signIn) : SignUp(name));
        Settle();
    }
    static void Settle() {
        EXPECT_TRUE(RunUntil([] { return !S::IsBusy(); }, 20));
    }
    static Ptr<QV_Clan> Own() { return S::Instance->Clan(); }
    void Found(const std::string& membership) {
        ASSERT_TRUE(Asked(CreateClan::Own({{"name", "Night Shift"}, {"tag", "NIGHT"}, {"membership", membership}})));
        Settle();
        ASSERT_TRUE(Own());
        clanId = Own()->id;
    }
    static Ptr<QV_Clan> Find() {
        auto found = Asked(SearchClans::Where({{"name", "~=night"}}));
        return found && !found->clans.empty() ? found->clans[0] : nullptr;
    }
    static void Join(Ptr<QV_Clan> clan, const std::string& inviteId = "") {
        ASSERT_TRUE(clan);
        ASSERT_TRUE(Asked(JoinClan::Own(*clan, inviteId)));
        Settle();
    }
    ClanMemberCall ByAna(const std::string& about) const {
        return {{clanId, {"username", "ana"}}, {{"username", about}}};
    }
    bool MayFight() {  // whether the service lets this device begin a fight, if the account has two devices
        S::Instance->player->devicesData = {{"desk", "1"}, {"lap", "2"}};
        int answer = -1;
        IngameAccess::Instance().GetAccess({this, [&](bool granted) { answer = granted; }});
        EXPECT_TRUE(RunUntil([&] { return answer >= 0; }, 60));
        return answer == 1;
    }
    static void ReadMail() {
        ASSERT_TRUE(
            Comes(QV_AsyncNotices::OnNoticeEvent, [] { QV_AsyncNotices::Instance->StartPollingNotifications(); }));
        Settle();
    }
    std::set<std::string> accounts;
    std::string clanId;
    std::vector<ClanChange::Outcome> outcomes;
};

TEST_F(Alliances, AFounderOwnsHisAllianceOnAllHisDevicesUntilHeLeaves) {
    Arrive("ana");
    int joined = 0;
    ClanMembership::OnPlayerJoinedClanEvent.Add(this, [&](auto&&...) { ++joined; });
    Found("invite");  // founds an alliance that players can only join by invitation
    EXPECT_EQ(joined, 1);
    EXPECT_EQ(Own()->tag, "NIGHT");
    EXPECT_TRUE(S::Instance->player->bIsClanOwner);
    ASSERT_EQ(Own()->members.size(), 1u);
    std::int64_t since = S::Instance->player->clanJoinedTimeStamp;

    now += 5000;
    Arrive("ana");
    ClanMembership::OnPlayerJoinedClanEvent.Add(this, [&](auto&&...) { ++joined; });
    ASSERT_TRUE(Own());
    EXPECT_EQ(S::Instance->player->clanRole, ClanRole::owner);
    EXPECT_EQ(S::Instance->player->clanJoinedTimeStamp, since);
    EXPECT_EQ(joined, 1) << "signing in again is no joining";

    std::string left;
    ClanMembership::OnPlayerLeftClanEvent.Add(this, [&](const std::string& name) { left = name; });
    ASSERT_TRUE(Asked(LeaveClan{ClanCall::Own()}));
    Settle();
    EXPECT_EQ(left, "Night Shift");
    EXPECT_FALSE(Own());
    EXPECT_FALSE(Find());  // the alliance is gone, because its last member has left it

    Arrive("ana");
    EXPECT_FALSE(Own());
    EXPECT_TRUE(S::Instance->player->clansLeftData->HasLeftClan(clanId)) << "he can't rejoin at once";
}

TEST_F(Alliances, NoAllianceCallsAreSentWhileAlliancesAreSwitchedOff) {
    Arrive("ana");
    QV_ServerLayer::IsClanEnabled = false;
    EXPECT_TRUE(Asked(SearchClans::Where({})).IsLost());
    EXPECT_TRUE(Asked(CreateClan::Own({{"name", "Night Shift"}, {"membership", "open"}})).IsLost());
    QV_ServerLayer::IsClanEnabled = true;
    EXPECT_TRUE(Asked(SearchClans::Where({{"name", "Night Shift"}}))->clans.empty());
}

TEST_F(Alliances, AMembersNewScoreShowsInTheMembersList) {
    Arrive("ana");
    Found("open");
    ASSERT_TRUE(Asked(UpdateProfileScores::Own({{"hp", "500"}})));
    EXPECT_EQ(Own()->GetMember("ana")->profileScores->hp, 500);
    // When the player's own score is sent, the game also fetches the alliance's scores, which another device has
    // changed here.
    ASSERT_TRUE(Asked(Elsewhere<UpdateClanProfileScores>{{clanId, {"username", "ana"}, "", {{"x5", "7"}}}}));
    ASSERT_TRUE(Asked(UpdateProfileScores::Own({{"hp", "600"}})));
    EXPECT_TRUE(RunUntil([] { return Own()->profileScores->x5 == 7; }, 5));
}

TEST_F(Alliances, OnlyInvitedPlayersCanJoinAnInviteOnlyAlliance) {
    Arrive("ana");
    Found("invite");
    Arrive("ben");
    EXPECT_TRUE(Asked(JoinClan::Own(*Find())).IsRefused()) << "an uninvited player has joined";
    Arrive("ana");
    ASSERT_TRUE(Asked(SendClanInvites{ClanCall::Own(), {{"username", "ben"}}}));

    Arrive("ben");
    ASSERT_TRUE(Asked(GetPendingClanInvites{S::Me()}));
    ASSERT_EQ(S::Instance->player->clanInvites->PendingReplies(), 1);
    Ptr<QV_ClanInvite> invite = S::Instance->player->clanInvites->inviteList[0];
    EXPECT_EQ(invite->sender, "ana");
    Join(invite->clan, invite->inviteID);
    ASSERT_TRUE(Own());
    EXPECT_EQ(Own()->members.size(), 2u);
    EXPECT_EQ(S::Instance->player->clanRole, ClanRole::member);
    EXPECT_EQ(S::Instance->player->clanInvites->PendingReplies(), 0);
}

TEST_F(Alliances, DissolvingAnAllianceRemovesItsInvitations) {
    Arrive("ben");
    Arrive("ana");
    Found("invite");
    ASSERT_TRUE(Asked(SendClanInvites{ClanCall::Own(), {{"username", "ben"}}}));
    const std::string wolves = S::ClanId();
    Arrive("ben");
    ASSERT_TRUE(Asked(GetPendingClanInvites{S::Me()}));
    ASSERT_EQ(S::Instance->player->clanInvites->PendingReplies(), 1);
    Elsewhere<DeleteClan> end;
    end.clanId = wolves, end.user = {"username", "ana"};
    ASSERT_TRUE(Asked(end));
    ASSERT_TRUE(Asked(GetPendingClanInvites{S::Me()}));
    EXPECT_EQ(S::Instance->player->clanInvites->PendingReplies(), 0);
}

TEST_F(Alliances, APlayerHearsWhetherHisJoinRequestWasAccepted) {
    Arrive("ben");
    Arrive("ana");
    Found("closed");
    auto answer = [&](bool accepts) {
        Arrive("ana");
        ASSERT_TRUE(Asked(GetClanJoinRequests{ClanCall::Own()}));
        List<QV_ClanJoinRequest> asked = Own()->requests->requestList;
        ASSERT_EQ(asked.size(), 1u);
        ASSERT_TRUE(Asked(RespondClanJoinRequests{ClanCall::Own(), {{accepts, {asked[0]->id}}}}));
        EXPECT_EQ(Own()->requests->PendingReplies(), 0);
        EXPECT_EQ(Own()->HasMember("ben"), accepts) << "before the members' list is fetched again";
        Settle();
    };
    Arrive("ben");
    Join(Find());
    EXPECT_FALSE(Own());
    answer(false);
    Arrive("ben");
    std::string refusedBy;
    ClanMembership::OnClanJoinRequestRejected.Add(this, [&](Ptr<QV_Clan> clan) { refusedBy = clan->name; });
    ReadMail();
    EXPECT_EQ(refusedBy, "Night Shift");
    EXPECT_FALSE(Own());

    Join(Find());
    answer(true);
    Arrive("ben");
    ReadMail();
    ASSERT_TRUE(Own());
    EXPECT_EQ(S::Instance->player->clanRole, ClanRole::member);
}

TEST_F(Alliances, AnUnansweredJoinRequestExpires) {
    Arrive("ben");
    Arrive("ana");
    Found("closed");
    Arrive("ben");
    Join(Find());
    Arrive("ana");
    ASSERT_TRUE(Asked(GetClanJoinRequests{ClanCall::Own()}));
    ASSERT_EQ(Own()->requests->PendingReplies(), 1);
    auto& request = Own()->requests->requestList[0];
    EXPECT_GT(request->expiresAt, now);
    request->expiresAt = now;
    EXPECT_EQ(Own()->requests->PendingReplies(), 0);
    request->expiresAt = now + 60;
    Own()->requests->Follow({});
    EXPECT_EQ(Own()->requests->PendingReplies(), 0) << "the player has found another alliance";
}

TEST_F(Alliances, AMemberHearsOfHisPromotionAndRemoval) {
    Arrive("ana");
    Found("open");
    Arrive("ben");
    Join(Find());
    ASSERT_TRUE(Own());
    ASSERT_TRUE(Asked(Elsewhere<PromoteClanMember>{{ByAna("ben"), "co_leader"}}));
    ASSERT_TRUE(Asked(GetClanMembers{clanId}));
    EXPECT_EQ(S::Instance->player->clanRole, ClanRole::co_leader);

    now += 60;
    ASSERT_TRUE(Comes(S::OnCurrentTimeSuccessEvent, [] { S::Instance->GetCurrentTime(); }));
    ASSERT_TRUE(Asked(Elsewhere<RemoveClanMember>{{ByAna("ben")}}));
    std::string by, left;
    ClanMembership::OnPlayerKickedEvent.Add(this, [&](auto&&, auto&&, Ptr<QV_User> who) { by = who->userName; });
    ClanMembership::OnPlayerLeftClanEvent.Add(this, [&](const std::string& name) { left = name; });
    ReadMail();
    EXPECT_EQ(left, "Night Shift");
    EXPECT_EQ(by, "ana");
    EXPECT_FALSE(Own());
    Arrive("ben");
    EXPECT_FALSE(Own());
}

// The game reads the service's notices as soon as the player is signed in. So it may hear that he was removed from an
// alliance before it has loaded his save.
TEST_F(Alliances, ARemovalIsRememberedEvenIfItsNoticeComesBeforeTheSave) {
    Arrive("ana");
    Found("open");
    Arrive("ben");
    QV_AsyncSavedData::Instance->UpdatePlayerSavedData({{QV_ClansLeft::SaveKey, R"({"an older one":"77"})"}});
    Settle();
    Join(Find());
    ASSERT_TRUE(Own());
    now += 60;
    ASSERT_TRUE(Asked(Elsewhere<RemoveClanMember>{{ByAna("ben")}}));
    for (int start = 0; start < 2; ++start) {
        Begin();
        S::OnLoginSuccessEvent.Add(this, [](auto&&) { QV_AsyncNotices::Instance->StartPollingNotifications(); });
        ASSERT_TRUE(SignIn("ben"));
        Settle();
        const QV_ClansLeft& left = *S::Instance->player->clansLeftData;
        EXPECT_TRUE(left.HasLeftClan(clanId)) << start;
        EXPECT_TRUE(left.HasLeftClan("an older one")) << start;
    }
}

TEST_F(Alliances, ARefusedLeaderboardShowsThatThePlayerWasRemoved) {
    Arrive("ana");
    Found("open");
    Arrive("ben");
    Join(Find());
    ASSERT_TRUE(Comes(QV_AsyncLeagues::OnLeaguesEvent, [] { QV_AsyncLeagues::Instance->Refresh(); }));
    std::string board;
    for (auto& league : S::Instance->player->leagues->RunningLeagues())
        for (auto& one : league->leaderboardConfigs)
            if (one->IsClanUserBased()) board = one->id;
    ASSERT_TRUE(Asked(GetBoard::Own(board, 10)));
    ASSERT_TRUE(Asked(Elsewhere<RemoveClanMember>{{ByAna("ben")}}));
    EXPECT_TRUE(Own()) << "the player hasn't heard of his removal yet";
    EXPECT_EQ(Asked(GetBoard::Own(board, 10)).Error().err_code, BoardCall::NoMember);
    EXPECT_TRUE(RunUntil([] { return !Own(); }, 10));
}

TEST_F(Alliances, NewsByAMemberHaveTheMembersNewName) {
    Arrive("ana");
    Found("open");
    ASSERT_TRUE(SignUp("ben"));
    Join(Find());
    auto isHers = [](const std::string& name) {
        using Manager = ClanActivityManager;
        EXPECT_TRUE(Comes(Manager::OnClanActivitiesReceived, [] { Manager::Instance->FetchNextActivities(); }));
        auto raised = Own()->activities->GetActivities(ActivityType::CLAN_MEMBER_PROMOTED);
        return raised.size() == 1 && raised[0]->IsCreatedByMe() && raised[0]->by->IsMatched(name);
    };
    Arrive("ana");
    ASSERT_TRUE(Asked(PromoteClanMember{ByAna("ben"), "co_leader"}));
    ASSERT_TRUE(isHers("ana"));
    ASSERT_TRUE(Asked(UpdateUserName("anna")));
    EXPECT_TRUE(isHers("anna"));
    accounts.insert("anna");
    Arrive("anna");
    EXPECT_TRUE(isHers("anna")) << "after the next answer of the service";
}

TEST_F(Alliances, ALeaderStaysTheOwnerAfterChangingHisName) {
    Arrive("ana");
    Found("open");
    ASSERT_TRUE(Asked(UpdateUserName("anna")) && Asked(GetClanMembers{clanId}));
    accounts.insert("anna");
    EXPECT_TRUE(S::Instance->player->bIsClanOwner);
    EXPECT_EQ(S::Instance->player->clanRole, ClanRole::owner);
}

TEST_F(Alliances, ANewNameFromAnotherDeviceKeepsTheMembership) {
    Arrive("ana");
    Found("open");
    ASSERT_TRUE(Asked(Elsewhere<UpdateUserName>{UpdateUserName("anna")}));
    ASSERT_TRUE(Asked(GetClanMembers{clanId}));
    Settle();
    EXPECT_EQ(S::userName, "anna");
    ASSERT_TRUE(Own());
    EXPECT_TRUE(Own()->HasMember("anna"));
    EXPECT_TRUE(Asked(GetClanInfo{clanId})) << "the alliance still exists";
}

TEST_F(Alliances, JoiningOrLeavingInTheSecondInWhichTheMembersListWasFetchedIsNoticed) {
    Arrive("ana");
    Found("open");
    ASSERT_TRUE(Asked(CreateProfile{{"username", "ben"}}));
    ASSERT_TRUE(Asked(GetClanMembers{clanId}));
    ASSERT_TRUE(Asked(Elsewhere<JoinClan>{{{clanId, {"username", "ben"}}}}));
    ASSERT_FALSE(Own()->HasMember("ben"));
    ClanActivityManager::Instance->FetchNextActivities();
    EXPECT_TRUE(RunUntil([] { return Own()->HasMember("ben"); }, 5));
    ASSERT_TRUE(Asked(Elsewhere<LeaveClan>{{{clanId, {"username", "ben"}}}}));
    ASSERT_TRUE(Own()->HasMember("ben"));
    ClanActivityManager::Instance->FetchNextActivities();
    EXPECT_TRUE(RunUntil([] { return !Own()->HasMember("ben"); }, 5));
}

// The game hears of a new member and of his item request in the same answer of the service.
TEST_F(Alliances, AnItemRequestIsShownEvenIfItsSenderIsMissingInTheMembersList) {
    Arrive("ana");
    Found("open");
    ASSERT_TRUE(Asked(CreateProfile{{"username", "ben"}}));
    const ClanCall byBen{clanId, {"username", "ben"}};
    ASSERT_TRUE(Asked(Elsewhere<JoinClan>{{byBen}}));
    Elsewhere<SendItemRequests> wish;
    wish.user = byBen.user, wish.items = {{.item = {(*Asked(GetCatalogue{}))[0].id, 1, ""}}}, wish.expiry = 3600;
    ASSERT_TRUE(Asked(wish));
    now += 5;
    ASSERT_TRUE(Asked(Elsewhere<PostClanActivity>{{byBen, "CLAN_MSG"}}));
    ASSERT_FALSE(Own()->HasMember("ben"));
    ClanActivityManager::Instance->FetchNextActivities();
    EXPECT_TRUE(RunUntil([] { return Own()->HasMember("ben"); }, 5));
    EXPECT_EQ(Own()->activities->GetActivities(ActivityType::GIFT_REQUESTED, "ben").size(), 1u);
}

TEST_F(Alliances, LeavingAnAllianceOnOneDeviceCountsOnAll) {
    Arrive("ana");
    Found("open");
    Arrive("ben");
    Join(Find());
    ASSERT_TRUE(Own());
    now += 60;
    ASSERT_TRUE(Comes(S::OnCurrentTimeSuccessEvent, [] { S::Instance->GetCurrentTime(); }));
    auto leaves = [] {
        ASSERT_TRUE(Asked(Elsewhere<LeaveClan>{{ClanCall::Own()}}));
        QV_AsyncNotices::Instance->StartPollingNotifications();
        EXPECT_TRUE(RunUntil([] { return !Own(); }, 5));
    };
    leaves();
    Arrive("ana");
    leaves();
}

TEST_F(Alliances, AnOldProfileDoesNotBringBackAnAllianceThatThePlayerHasLeft) {
    Arrive("ana");
    Found("open");
    auto call = GetProfile::Own();
    auto answer = Asked(call);
    ASSERT_TRUE(answer && (*answer)->clan);
    ASSERT_TRUE(Asked(LeaveClan{ClanCall::Own()}));
    Settle();
    call.Keep(*answer);
    EXPECT_FALSE(Own());
    Settle();
    EXPECT_FALSE(Own());
}

TEST_F(Alliances, AnOldMembersListDoesNotRemoveANewMember) {
    Arrive("ana");
    Found("open");
    Arrive("ben");
    const GetClanMembers call{clanId};
    auto answer = Asked(call);
    ASSERT_TRUE(answer);
    Join(Find());
    call.Keep(*answer);
    Settle();
    ASSERT_TRUE(Own());
    EXPECT_TRUE(Own()->HasMember("ben"));
}

TEST_F(Alliances, JoiningAgainShowsTheAllianceOfAPlayerWhoIsAlreadyAMember) {
    Arrive("ana");
    Found("open");
    Arrive("ben");
    Ptr<QV_Clan> found = Find();
    ASSERT_TRUE(Asked(Elsewhere<JoinClan>{JoinClan::Own(*found)}));
    ASSERT_FALSE(Own());
    JoinClan::Own(*found).Keep({.existing_member = true, .membership_request_id = "1"});
    EXPECT_TRUE(RunUntil([] { return bool(Own()); }, 5));
}

TEST_F(Alliances, AMembershipThatTheGameHasMissedIsFoundByTheNextJoinOrReconnect) {
    Arrive("ana");
    Found("open");
    Arrive("ben");
    ASSERT_TRUE(Asked(Elsewhere<JoinClan>{JoinClan::Own(*Find())}));
    Ptr<QV_Clan> other;
    const auto open = Asked(SearchClans::Where({{"membership", "open"}, {"member_count", "<25"}}));
    for (auto& clan : open->clans)
        if (clan->id != clanId) other = clan;
    ASSERT_TRUE(other);
    ASSERT_FALSE(Own());
    EXPECT_TRUE(Asked(JoinClan::Own(*other)).IsRefused());
    EXPECT_TRUE(RunUntil([] { return bool(Own()); }, 5));

    Arrive("ben");
    ASSERT_TRUE(Asked(LeaveClan{ClanCall::Own()}));
    Settle();
    ASSERT_TRUE(Asked(Elsewhere<JoinClan>{JoinClan::Own(*other)}));
    ASSERT_FALSE(Own());
    AsyncErrorHandler::OnAsyncNetworkErrorEvent(AsyncErrorHandler::AsyncErrorTypes::Online, "");
    EXPECT_TRUE(RunUntil([] { return bool(Own()); }, 5));
}

TEST_F(Alliances, ATransferOfOwnershipIsNoticedEvenIfTheMembersListCameInTheSameSecond) {
    Arrive("ana");
    Found("open");
    Arrive("ben");
    Join(Find());
    now += 60;
    ASSERT_TRUE(Comes(S::OnCurrentTimeSuccessEvent, [] { S::Instance->GetCurrentTime(); }));
    ASSERT_TRUE(Asked(Elsewhere<TransferClanOwnership>{{ByAna("ben")}}));
    ASSERT_TRUE(Asked(GetClanMembers{clanId}));
    ClanActivityManager::Instance->FetchNextActivities();
    EXPECT_TRUE(RunUntil([] { return S::Instance->player->bIsClanOwner; }, 5));
    EXPECT_TRUE(Own()->owner->IsMatched("ben"));
    EXPECT_EQ(Own()->GetCount(ClanRole::owner), 1);
}

TEST_F(Alliances, AFormerOwnerHasHisNewRoleAtOnce) {
    Arrive("ana");
    Found("open");
    ASSERT_TRUE(Asked(CreateProfile{{"username", "ben"}}));
    ASSERT_TRUE(Asked(Elsewhere<JoinClan>{{{clanId, {"username", "ben"}}}}));
    ASSERT_TRUE(Asked(TransferClanOwnership{ByAna("ben"), "member"}));
    EXPECT_EQ(S::Instance->player->clanRole, ClanRole::member);
}

TEST_F(Alliances, ALostMembersListIsFetchedAgain) {
    Arrive("ana");
    Found("open");
    Own()->members.clear();
    ClanActivityManager::Instance->FetchNextActivities();
    EXPECT_TRUE(RunUntil([] { return Own()->HasMember("ana"); }, 5));
}

TEST_F(Alliances, TheMembersOfAnAllianceThatIsWronglyCalledFullAreLoadedAgain) {
    Arrive("ana");
    Found("open");
    for (bool hasRoom : {false, true}) {
        Own()->members.clear();
        ResetClanRolesCounts::AskAfter({.err_code = -130003}, clanId, hasRoom);
        EXPECT_EQ(RunUntil([] { return Own()->HasMember("ana"); }, 5), hasRoom);
    }
}

TEST_F(Alliances, TwoMembersCanChangeTheSameSharedData) {
    Arrive("ana");
    Found("open");
    Arrive("ben");
    Join(Find());
    ASSERT_TRUE(Asked(AcquireClanLock{clanId, {"username", "ana"}, "boosts", 60}));
    EXPECT_TRUE(AcquireClanLock::IsTaken(Asked(AcquireClanLock::Own("boosts", 60)).Error()));
    EXPECT_EQ(Own()->GetLock("boosts")->userName(), "ana");

    ASSERT_TRUE(Asked(UpdateClanSavedData(clanId, {"username", "ana"},
                                          {{"|<EVENTS>|-Told", "ana's"}, {"|<WAR>|-Data-Unread", "ana's"}})));
    ASSERT_TRUE(Asked(UpdateClanSavedData::Own({{"|<WAR>|-Data-Unread", "ben's"}, {"PERFRWD::c", "ben's"}})));
    ASSERT_TRUE(Asked(GetClanSavedData::Own()));
    EXPECT_EQ(engine::PrintJson(Own()->savedData),
              R"({"PERFRWD::c":"ben's","|<EVENTS>|-Told":"ana's","|<WAR>|-Data-Unread":"ben's"})");
    ASSERT_TRUE(Asked(UpdateClanSavedData::Own({{"|<EVENTS>|-Told", ""}})));
    EXPECT_FALSE(Own()->savedData.contains("|<EVENTS>|-Told"));

    ASSERT_TRUE(Comes(QV_ClanWallet::OnClanWalletUpdatedEvent, [&] {
        AskService(CreditClanWallet{Own()->id, S::Me(), {{"currency_1", 500}}});
    }));
    EXPECT_EQ(Own()->wallet->GetValue("currency_1"), 500);
    ASSERT_TRUE(Asked(UpdateClanProfileScores::Own({{"x3", "++7"}})));
    EXPECT_EQ(Own()->profileScores->x3, 7);
}

TEST_F(Alliances, AnAcceptedChangeIsKeptEvenIfTheServicesAnswerLeavesItOut) {
    Arrive("ana");
    Found("open");
    ASSERT_TRUE(Asked(UpdateClanSavedData::Own({{"PERFRWD::a", "1"}, {"PERFRWD::b", "1"}, {"PERFRWD::c", "1"}})));
    UpdateClanSavedData::Own({{"PERFRWD::a", ""}, {"PERFRWD::b", "2"}})
        .Keep({.updated_states = {{"PERFRWD::b", "2", ""}}});
    EXPECT_EQ(engine::PrintJson(Own()->savedData), R"({"PERFRWD::b":"2","PERFRWD::c":"1"})");
    UpdateClanSavedData::Own({{"PERFRWD::b", "3"}})
        .Keep({.updated_states = {{"PERFRWD::b", "3", ""}}, .deleted_keys = {"PERFRWD::b"}});
    EXPECT_EQ(engine::PrintJson(Own()->savedData), R"({"PERFRWD::c":"1"})")
        << "a key that was set and then deleted must be gone";

    ASSERT_TRUE(Asked(UpdateClanProfileScores::Own({{"x3", "5"}})));
    UpdateClanProfileScores::Own({{"x3", "++2"}}).Keep({});
    EXPECT_EQ(Own()->profileScores->x3, 7);
}

TEST_F(Alliances, AnAlliancesCountryCanBeRemoved) {
    Arrive("ana");
    Found("open");
    for (const char* country : {"DE", ""}) {
        ASSERT_TRUE(Asked(UpdateClan::Own({{"country", country}})));
        EXPECT_EQ(Own()->country, country);
    }
}

TEST_F(Alliances, SharedDataIsChangedByOneMemberAtATime) {
    Arrive("ana");
    Found("open");
    auto add = [&](const std::string& key, int amount, bool keeps = false) {
        return ClanChange{.lock = "tally",
                          .keys = {key},
                          .change =
                              [=](const QV_Clan& clan, TextMap& data) {
                                  const std::string* had = clan.savedData.Find(key);
                                  if (amount) data[key] = std::to_string((had ? std::stoi(*had) : 0) + amount);
                              },
                          .done = {this, [this](ClanChange::Outcome outcome) { outcomes.push_back(outcome); }},
                          .seconds = 600,
                          .keeps = keeps};
    };
    auto change = [](ClanChange what) { QV_AsyncClanData::Instance->Change(std::move(what)); };
    auto ended = [&](std::size_t count) { return RunUntil([&] { return outcomes.size() == count; }, 20); };
    change(add("PERFRWD::wins", 1)), change(add("PERFRWD::wins", 2)), change(add("PERFRWD::wins", 0));
    ASSERT_TRUE(ended(3));
    Settle();
    EXPECT_EQ(Own()->savedData["PERFRWD::wins"], "3");
    EXPECT_FALSE(Own()->IsLockedByYou("tally"));

    // Another device has changed the alliance's shared data, and this device still has the old value.
    ASSERT_TRUE(Asked(UpdateClanSavedData(clanId, {"username", "ana"}, {{"PERFRWD::wins", "10"}})));
    Own()->savedData["PERFRWD::wins"] = "3";
    change(add("PERFRWD::wins", 1, true));
    ASSERT_TRUE(ended(4));
    Settle();
    EXPECT_EQ(Own()->savedData["PERFRWD::wins"], "11");
    EXPECT_TRUE(Own()->IsLockedByYou("tally")) << "the lock is kept until it is released";
    const Ptr<QV_ClanLock> held = Own()->GetLock("tally");
    EXPECT_LE(held->expiryTimeStamp, GameClock::Seconds() + 30) << "the lock must end soon if this program dies";
    for (int shorter : {20, 20}) {
        now += shorter;
        ASSERT_TRUE(Comes(S::OnCurrentTimeSuccessEvent, [] { S::Instance->GetCurrentTime(); }));
        EXPECT_TRUE(RunUntil([&] { return held->expiryTimeStamp >= GameClock::Seconds() + 29; }, 15));
    }

    Arrive("ben");
    Join(Find());
    change(add("PERFRWD::wins", 5));
    ASSERT_TRUE(ended(5));
    EXPECT_EQ(Own()->GetLock("tally")->userName(), "ana");
    S::Instance->Logout();
    change(add("PERFRWD::wins", 5));
    ASSERT_TRUE(ended(6));
    using enum ClanChange::Outcome;
    EXPECT_EQ(outcomes, (std::vector{Written, Written, Unneeded, Written, Taken, Failed}));
}

TEST_F(Alliances, AWaitingChangeIsNotWrittenIntoTheNextAlliance) {
    Arrive("ana");
    Found("open");
    Arrive("ben");
    Join(Find());
    ASSERT_TRUE(Asked(AcquireClanLock{clanId, {"username", "ana"}, "tally", 60}));
    QV_AsyncClanData::Instance->Change(
        {.lock = "tally",
         .change = [](const QV_Clan&, TextMap& data) { data["wins"] = "1"; },
         .done = {this, [this](ClanChange::Outcome outcome) { outcomes.push_back(outcome); }}});
    ASSERT_TRUE(RunUntil([] { return bool(Own()->GetLock("tally")); }, 20));
    ASSERT_TRUE(Asked(LeaveClan{ClanCall::Own()}));
    ASSERT_TRUE(Asked(CreateClan::Own({{"name", "Day Shift"}, {"tag", "DAY"}, {"membership", "invite"}})));
    ASSERT_TRUE(RunUntil([&] { return !outcomes.empty(); }, 20));
    Settle();
    EXPECT_EQ(outcomes, std::vector{ClanChange::Failed});
    EXPECT_FALSE(Own()->savedData.contains("PERFRWD::wins"));
}

TEST_F(Alliances, APurchaseWithALostAnswerIsNotReportedAsFailed) {
    Arrive("ana");
    Found("open");
    ASSERT_TRUE(Asked(CreditClanWallet{clanId, S::Me(), {{"currency_3", 300}}}));
    const std::string address = OBManager::BaseURL();
    Line line(address, [](const HttpRequest& asked, httplib::Response& reply) {
        if (asked.method == HttpRequest::Method::Post && asked.url.ends_with("/latest"))
            reply.set_content("{", "application/json");
    });
    OBManager::SetBaseUrl(OBManager::instance->env, line.Address());
    QV_AsyncClanData::Instance->Change(
        {.lock = "boosts",
         .keys = {"boosts"},
         .change = [](const QV_Clan&, TextMap& data) { data["PERFRWD::one"] = "one"; },
         .done = {this, [this](ClanChange::Outcome outcome) { outcomes.push_back(outcome); }},
         .cost = {{"currency_3", 200}}});
    EXPECT_TRUE(RunUntil([&] { return !outcomes.empty(); }, 120));
    EXPECT_NE(outcomes, std::vector{ClanChange::Failed});
    Settle();
    EXPECT_EQ(Own()->wallet->GetValue("currency_3"), 100);
    OBManager::SetBaseUrl(OBManager::instance->env, address);
}

TEST_F(Alliances, AnAlliancesRewardIsSharedUntilItExpires) {
    Arrive("ana");
    Found("open");
    Arrive("ben");
    Join(Find());
    ASSERT_TRUE(Own());
    const std::string key = QV_ClanPerformanceRewards::GetKey("double");
    const QV_ClanReward reward("double", "x2", "multiplier", now + 600);
    ASSERT_TRUE(Asked(UpdateClanSavedData::Own({{key, reward.Pack()}})));

    Arrive("ana");
    ASSERT_TRUE(Asked(GetClanSavedData::Own()));
    auto known = [] { return Own()->rewards->GetRewards("multiplier"); };
    ASSERT_EQ(known().size(), 1u);
    EXPECT_EQ(known()[0]->customData, "x2");

    auto later = [&](int seconds) {
        now += seconds;
        ASSERT_TRUE(Comes(S::OnCurrentTimeSuccessEvent, [] { S::Instance->GetCurrentTime(); }));
    };
    later(500);
    // Another member is writing when the reward expires, so the deletion must wait.
    ASSERT_TRUE(Asked(AcquireClanLock{clanId, {"username", "ben"}, "PERFRWD::Expired::", 130}));
    later(101);
    engine::RunFrames(120);
    EXPECT_EQ(known().size(), 1u);
    later(31);
    EXPECT_TRUE(RunUntil([&] { return known().empty(); }, 30));
    EXPECT_FALSE(Own()->savedData.contains(key));
}

TEST_F(Alliances, AnAccountFightsOnOneDeviceAtATime) {
    Arrive("ana");
    Found("open");
    EXPECT_TRUE(MayFight());
    now += 15;
    IngameAccess::Instance().GetAccess([](bool) {});
    EXPECT_TRUE(MayFight()) << "a device knows its own lock, also if the player asks twice at once";
    Arrive("ana");  // continues on another device, which doesn't know of the first one's lock
    for (int tries = 0; tries < 3; ++tries, now += 200) EXPECT_FALSE(MayFight()) << "asking must not extend the lock";
    EXPECT_TRUE(MayFight()) << "the lock of a device that has gone ends after ten minutes";
    IngameAccess::Instance().ReleaseAccess();
    Settle();
    Arrive("ana");
    EXPECT_TRUE(MayFight());
}

TEST_F(Alliances, ADeviceKeepsItsFightLockAfterALostAnswer) {
    Arrive("ana");
    Found("open");
    const std::string address = OBManager::BaseURL();
    auto over = [&](const std::string& way, const std::function<void()>& act) {
        OBManager::SetBaseUrl(OBManager::instance->env, way);
        act(), Settle();
        OBManager::SetBaseUrl(OBManager::instance->env, address);
    };
    Line line(address, [](const HttpRequest& asked, httplib::Response& reply) {
        if (asked.url.ends_with("/lock")) reply.set_content("{", "application/json");
    });
    over(line.Address(), [this] { EXPECT_TRUE(MayFight()) << "the player may fight although the answer was lost"; });
    now += 15;
    EXPECT_TRUE(MayFight()) << "the service has given the lock";
    over("http://127.0.0.1:1", [] { IngameAccess::Instance().ReleaseAccess(); });
    now += 15;
    EXPECT_TRUE(MayFight()) << "the service doesn't know yet that the lock was released";
}

TEST_F(Alliances, OnlyOneLeaderActsAtATimeAndTheAlliancesStrengthIsAddedUp) {
    Arrive("ana");
    Found("open");
    Arrive("ben");
    Join(Find());
    auto* game = SceneObject::New("GameManager")->Add<GameManager>();
    game->SetEnabled(false);  // so that this test doesn't start the whole game
    AllianceManager& hub = *AllianceManager::Instance;
    constexpr auto Kick = AllianceManager::RestrictedClanAction::Kick;
    ASSERT_TRUE(Asked(AcquireClanLock{clanId, {"username", "ana"}, "|<RCA>|-", 60}));
    int acts = 0;
    std::function<void()> press = [&] {
        if (hub.AcquireActionLock(Kick, press)) ++acts;
    };
    press(), Settle();
    EXPECT_EQ(acts, 0) << "another leader holds the lock";
    ASSERT_TRUE(Asked(ReleaseClanLock{clanId, {"username", "ana"}, "|<RCA>|-"}));
    auto hasActed = [&] { return hub.Update(GameClock::Seconds()), acts == 1; };
    EXPECT_TRUE(RunUntil(hasActed, 3)) << "the action must continue by itself";
    EXPECT_TRUE(hub.IsActionLockAcquired());
    hub.ReleaseActionLock(), Settle();

    ASSERT_TRUE(Asked(UpdateProfileScores::Own({{"hp", "1200.7"}})));
    Settle();
    Own()->profileScores->hp = 0;  // like a service that doesn't add up the members' strength
    ASSERT_TRUE(Comes(QV_ClanProfileScores::OnUpdatedEvent, [&] { AskService(GetClanMembers{clanId}); }));
    EXPECT_EQ(Own()->profileScores->hp, 1200);

    PlayerProfileData::Mine->UpdateMyProfileData();
    EXPECT_EQ(PlayerProfileData::Mine->allianceTag, "NIGHT");
    EXPECT_EQ(PlayerProfileData::Mine->allianceRating, 1200);

    hub.AttemptAddJoinRequest("wolves");
    hub.AttemptAddInvite("cleo");
    AllianceManager after;
    after.Load(hub.Pack());
    EXPECT_TRUE(after.GetJoinRequestValid("wolves"));
    EXPECT_FALSE(after.GetJoinRequestExpired("wolves"));
    EXPECT_FALSE(after.GetAddInviteValid("cleo")) << "cleo has an invitation already";
    EXPECT_TRUE(after.GetAddInviteValid("dan"));

    press(), Settle();
    ASSERT_TRUE(Asked(LeaveClan{ClanCall::Own()}));
    EXPECT_FALSE(hub.IsActionLockAcquired());
    ASSERT_TRUE(Asked(AcquireClanLock{clanId, {"username", "ana"}, "|<RCA>|-", 60}));
}

}  // namespace
