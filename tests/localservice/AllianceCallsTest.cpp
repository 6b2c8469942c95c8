// Alliances over the wire: what members may do, what they share, and what the service's own players do meanwhile.
#include <algorithm>
#include <atomic>
#include <set>

#include "alliance/events/EventSetData.h"
#include "engine/base/Json.h"
#include "localservice/ServiceRoutes.h"
#include "online/Asked.h"
#include "online/BackendFixture.h"
#include "online/backend/OBClan.h"
#include "online/backend/OBLeaderboard.h"
#include "online/backend/OBNotificationMessage.h"
#include "online/backend/OBNotifications.h"
#include "online/clan/ClanDataCalls.h"
#include "online/clan/ClanWalletCalls.h"
#include "online/records/QV_User.h"
#include "online/records/SearchCalls.h"

using Events::Clan;

class AllianceCalls : public BackendFixture {
protected:
    void SetUp() override {
        BackendFixture::SetUp();
        Clan::OnClanCreated.Add(this, [this](Ptr<OBUser>, Ptr<OBClan> clan, const std::string&) { founded = clan; });
        Clan::OnClanJoined.Add(this, [this](Ptr<OBUser>, Ptr<OBClan>, const std::string& request, bool,
                                            const std::string&) { waiting = request; });
        Clan::OnClanMemberListRetrieved.Add(
            this, [this](Ptr<OBClan>, const std::vector<OBClanMember>& list, const std::string&) { members = list; });
        Clan::OnClanActivityFeedRetrieved.Add(this, [this](Ptr<OBClan>, const std::vector<OBActivityRecord>& list,
                                                           const std::string&) { activities = list; });
        Clan::OnClanSearchCompleted.Add(
            this, [this](const std::vector<Ptr<OBClan>>& list, std::int64_t, const std::string&) { found = list; });
    }
    // All that the members share, as one of them reads it.
    static std::string Read(const std::string& clan, const Ptr<OBUser>& user, TextMap& shared) {
        auto answer = Asked(GetClanSavedData{clan, {user->mode, user->id}});
        shared.clear();
        if (answer)
            for (auto& entry : *answer) shared[entry.key] = entry.value;
        return answer.Error().err_str;
    }
    Ptr<OBUser> NewUser(const std::string& name) {
        EXPECT_FALSE(Do(Events::UserProfile::OnProfileCreated, Events::UserProfile::OnProfileCreationFailed,
                        [&] { OBUser::Create("username", name, {}, ""); }));
        return Make<OBUser>("username", name);
    }
    void SignIn(const Ptr<OBUser>& user) {
        EXPECT_FALSE(Do(Events::UserProfile::OnLoginSucceeded, Events::UserProfile::OnLoginFailed,
                        [&] { user->Login("", ""); }));
    }
    // What the service says to it: nothing, or the word of its refusal.
    template <class Start, class... Args>
    std::string Ask(Event<Args...>& done, const Event<const OBException&, const std::string&>& failed, Start start) {
        auto error = Do(done, failed, start);
        return error ? error->err_str : "";
    }
    Ptr<OBClan> NewClan(const Ptr<OBUser>& owner, const std::string& name, const std::string& membership) {
        founded = nullptr;
        EXPECT_EQ("", Ask(Clan::OnClanCreated, Clan::OnClanCreationFailed, [&] {
                      OBClan::Create(owner,
                                     Json::Object({{"name", name},
                                                   {"membership", membership},
                                                   {"max_member_count", 10},
                                                   {"attributes", Json::Object({{"tag", name.substr(0, 3)}})}}),
                                     "");
                  }));
        return founded;
    }
    std::string Join(const Ptr<OBClan>& clan, const Ptr<OBUser>& user) {
        waiting.clear();
        return Ask(Clan::OnClanJoined, Clan::OnClanJoinFailed, [&] { clan->Join(user, "", "", ""); });
    }
    std::string RoleOf(const Ptr<OBClan>& clan, const std::string& name) {
        Ask(Clan::OnClanMemberListRetrieved, Clan::OnClanMemberListFailed, [&] { clan->ListMembers(""); });
        for (auto& member : members)
            if (member.user->UserName() == name) return member.role;
        return "";
    }
    std::vector<Ptr<OBNotificationMessage>> Mail(const Ptr<OBUser>& user) {
        std::vector<Ptr<OBNotificationMessage>> mail;
        SignIn(user);
        Events::Notifications::OnNotificationMsgsReceived.Add(
            this, [&](const std::vector<Ptr<OBNotificationMessage>>& all, const std::string&) { mail = all; });
        Ask(Events::Notifications::OnNotificationMsgsReceived, Events::Notifications::OnNotificationReqFailed,
            [] { OBNotifications::StartNotificationLoop(true, ""); });
        Events::Notifications::OnNotificationMsgsReceived.RemoveAll(this);
        return mail;
    }
    static int CountOf(const std::vector<Ptr<OBNotificationMessage>>& mail, OBMsgType type) {
        return int(std::ranges::count(mail, type, [](auto& message) { return message->type; }));
    }

    Ptr<OBClan> founded;
    std::string waiting;
    std::vector<OBClanMember> members;
    std::vector<OBActivityRecord> activities;
    std::vector<Ptr<OBClan>> found;
};

// The service's own players notice a new alliance on its first evening, and answer who invites them.
TEST_F(AllianceCalls, AFounderIsNotAloneForLong) {
    auto ana = NewUser("ana");
    auto owls = NewClan(ana, "Owls", "open");
    ASSERT_TRUE(owls);
    now += 3 * 3600;
    RoleOf(owls, "ana");
    EXPECT_GT(members.size(), 1u);

    auto ben = NewUser("ben");
    auto moles = NewClan(ben, "Moles", "closed");  // nobody comes unasked
    OBClan::Users invited;
    for (int level = 1; level < 40 && invited.size() < 6; ++level) {
        auto found = Asked(SearchProfiles{.query = {"level=" + std::to_string(level)}});
        for (auto& user : found->profiles)
            if (user->clanMiscData.empty()) invited.push_back(Make<OBUser>("username", user->userName));
    }
    ASSERT_GT(invited.size(), 5u);
    ASSERT_EQ("",
              Ask(Clan::OnClanInvitesSent, Clan::OnClanInvitesFailed, [&] { moles->SendInvites(ben, invited, ""); }));
    now += 600;
    RoleOf(moles, "ben");
    EXPECT_TRUE(std::ranges::any_of(invited, [&](auto& user) {
        return std::ranges::count(members, user->id, [](auto& member) { return member.user->UserName(); }) > 0;
    }));
}

TEST_F(AllianceCalls, TwoPlayersFindTogetherRiseAndPart) {
    auto ana = NewUser("ana"), ben = NewUser("ben"), eve = NewUser("eve");
    auto wolves = NewClan(ana, "Wolves", "closed");
    ASSERT_TRUE(wolves);
    EXPECT_EQ(wolves->member_count, 1);
    EXPECT_EQ(wolves->attributes.at("tag"), "Wol");

    ASSERT_EQ("", Join(wolves, ben));
    EXPECT_NE(waiting, "");
    EXPECT_EQ("E_GROUP_CLAN_MEMBERSHIP_REQUEST_PENDING", Join(wolves, ben));
    std::vector<OBClanMembershipRequest> requests;
    Clan::OnClanMembershipRequestsRetrieved.Add(this, [&](Ptr<OBClan>, const std::vector<OBClanMembershipRequest>& list,
                                                          const std::string&) { requests = list; });
    auto list = [&](const Ptr<OBUser>& by) {
        return Ask(Clan::OnClanMembershipRequestsRetrieved, Clan::OnClanMembershipReqListingFailed,
                   [&] { wolves->ListMembershipRequests(by, ""); });
    };
    EXPECT_EQ("E_GROUP_CLAN_PERMISSION_DENIED", list(ben));
    ASSERT_EQ("", list(ana));
    std::erase_if(requests, [](auto& request) { return request.user->UserName() != "ben"; });
    ASSERT_EQ(1u, requests.size());
    auto accept = [&](const Ptr<OBUser>& by) {
        return Ask(Clan::OnClanMembershipsUpdated, Clan::OnClanMembershipUpdateFailed,
                   [&] { wolves->UpdateMemberships(by, "member", requests, {}, ""); });
    };
    EXPECT_EQ("E_GROUP_CLAN_PERMISSION_DENIED", accept(eve));
    ASSERT_EQ("", accept(ana));
    EXPECT_EQ("member", RoleOf(wolves, "ben"));
    EXPECT_EQ("owner", RoleOf(wolves, "ana"));
    EXPECT_EQ(1, CountOf(Mail(ben), OBMsgType::MSG_TYPE_GROUP_MEMB_REQ_ACCEPTED));
    ASSERT_TRUE(ben->clan || (SignIn(ben), ben->clan));  // his profile tells of it
    EXPECT_EQ("member", ben->clan->member_role.name);

    auto promote = [&](const Ptr<OBUser>& by, const Ptr<OBUser>& whom) {
        SignIn(by);
        return Ask(Clan::OnClanPromotionSucceeded, Clan::OnClanPromotionFailed,
                   [&] { wolves->PromoteMember(whom, "co_leader", ""); });
    };
    auto remove = [&](const Ptr<OBUser>& by, const Ptr<OBUser>& whom) {
        SignIn(by);
        return Ask(Clan::OnClanMemberRemoved, Clan::OnClanMemberRemovalFailed, [&] { wolves->RemoveMember(whom, ""); });
    };
    EXPECT_EQ("E_GROUP_CLAN_PERMISSION_DENIED", promote(ben, ben));
    ASSERT_EQ("", promote(ana, ben));
    EXPECT_EQ("co_leader", RoleOf(wolves, "ben"));
    EXPECT_EQ("E_GROUP_CLAN_PERMISSION_DENIED", remove(ben, ana));
    EXPECT_EQ("E_GROUP_CLAN_PERMISSION_DENIED", remove(eve, ben));

    auto leave = [&](const Ptr<OBUser>& user) {
        return Ask(Clan::OnClanLeft, Clan::OnClanLeaveFailed, [&] { wolves->Leave(user, ""); });
    };
    ASSERT_EQ("", leave(ana));
    EXPECT_EQ("owner", RoleOf(wolves, "ben"));
    Ask(Clan::OnClanActivityFeedRetrieved, Clan::OnClanActivityFeedFailed,
        [&] { wolves->FetchActivities(0, 0, 50, ""); });
    std::string story;
    for (auto& activity : activities) story = activity.activity_type + " " + story;
    EXPECT_EQ("CLAN_JOINED CLAN_MEMBER_PROMOTED CLAN_LEFT CLAN_OWNERSHIP_TRANSFER ", story);
    ASSERT_EQ("", leave(ben));
    EXPECT_EQ("E_GROUP_NOT_FOUND",
              Ask(Clan::OnClanDetailsRetrieved, Clan::OnClanDetailsFailed, [&] { wolves->GetDetails(""); }));
    EXPECT_TRUE(NewClan(ben, "Wolves", "open"));  // both are free again, and so is the name
}

TEST_F(AllianceCalls, WhatMembersShareIsWrittenByOneAtATime) {
    auto ana = NewUser("ana"), ben = NewUser("ben"), eve = NewUser("eve");
    auto wolves = NewClan(ana, "Wolves", "open");
    ASSERT_EQ("", Join(wolves, ben));

    std::shared_ptr<const Json> details;
    auto lock = [&](const Ptr<OBUser>& user) {
        auto answer = Asked(AcquireClanLock{wolves->id, {user->mode, user->id}, "Boosts/1", 60});
        details = answer.Error().extra_data;
        return answer.Error().err_str;
    };
    auto unlock = [&](const Ptr<OBUser>& user) {
        return Asked(ReleaseClanLock{wolves->id, {user->mode, user->id}, "Boosts/1"}).Error().err_str;
    };
    EXPECT_EQ("", lock(ana));
    EXPECT_EQ("", lock(ana));  // his own, for longer
    EXPECT_EQ("E_GROUP_STATE_LOCK_FAILED", lock(ben));
    ASSERT_TRUE(details);
    EXPECT_EQ("ana", (*details)["cur_owner"]["attribs"]["username"].Text());
    EXPECT_EQ(60, (*details)["lock_time"]["remaining_time"].Int());
    EXPECT_EQ("E_GROUP_STATE_UNLOCK_FAILED", unlock(ben));
    now += 61;
    EXPECT_EQ("", lock(ben));
    EXPECT_EQ("", unlock(ben));

    TextMap shared;
    auto write = [&](const Ptr<OBUser>& user, const TextMap& data, const Amounts& cost = {}) {
        return Asked(UpdateClanSavedData(wolves->id, {user->mode, user->id}, data, cost)).Error().err_str;
    };
    auto read = [&](const Ptr<OBUser>& user) { return Read(wolves->id, user, shared); };
    EXPECT_EQ("", read(ana));
    EXPECT_TRUE(shared.empty());
    EXPECT_EQ("", write(ana, {{"a", "1"}, {"b", "\xC3\xA4|<|"}}));
    EXPECT_EQ("", write(ben, {{"a", ""}, {"c", "3"}}));
    EXPECT_EQ("", read(ana));
    EXPECT_EQ((TextMap{{"b", "\xC3\xA4|<|"}, {"c", "3"}}), shared);
    EXPECT_EQ("E_GROUP_CLAN_PERMISSION_DENIED", read(eve));
    EXPECT_EQ("E_GROUP_CLAN_PERMISSION_DENIED", write(eve, {{"c", "4"}}));

    // The treasury: all give, leaders spend; what they buy is there exactly when it is paid for.
    auto credit = [&](const Ptr<OBUser>& user, const char* id) {
        return Asked(CreditClanWallet{wolves->id, {user->mode, user->id}, {{"currency_2", 500}}}, id).Error().err_str;
    };
    EXPECT_EQ("", credit(ben, "gift-1"));
    EXPECT_EQ("", credit(ben, "gift-1"));  // the same one again
    EXPECT_EQ("E_GROUP_CLAN_PERMISSION_DENIED", credit(eve, "gift-2"));
    EXPECT_EQ("E_WALLET_AMOUNT", write(ana, {{"d", "too dear"}}, {{"currency_2", 501}}));
    EXPECT_EQ("E_GROUP_CLAN_PERMISSION_DENIED", write(ben, {{"d", "not his"}}, {{"currency_2", 1}}));
    EXPECT_EQ("", write(ana, {{"b", "bought"}}, {{"currency_2", 100}}));
    StartService();
    Point(service->BackendUrl());
    auto wallet = Asked(GetClanWallet{wolves->id});
    EXPECT_EQ(400, wallet->GetValue("currency_2"));
    ASSERT_EQ(2u, wallet->bookings.size());
    EXPECT_EQ(engine::PrintJson(wallet->bookings[1]),
              fmt::format(R"({{"user":"ana","time":{},"currencies":{{"currency_2":-100.0}}}})", now));
    EXPECT_EQ("", read(ben));
    EXPECT_EQ((TextMap{{"b", "bought"}, {"c", "3"}}), shared);
}

TEST_F(AllianceCalls, AnAnswerThatWasLostIsGivenAgainAfterARestart) {
    auto ana = NewUser("ana");
    auto wolves = NewClan(ana, "Wolves", "open");
    auto credit = [&] {
        HttpRequest request =
            HttpRequest::PostForm(service->BackendUrl() + "/10001/wallet/groups/clan/" + wolves->id + "/credit",
                                  {{"secret_key", OBManager::instance->secret_key},
                                   {"mode", "username"},
                                   {"id", "ana"},
                                   {"currency_2", "10"}});
        request.headers.emplace_back("X-Request-Id", "0123");
        return Http::SendAndWait(request).body;
    };
    std::string first = credit();
    StartService();  // killed before the answer was heard
    EXPECT_EQ(first, credit());
    Point(service->BackendUrl());
    EXPECT_EQ(10, Asked(GetClanWallet{wolves->id})->GetValue("currency_2"));
}

TEST_F(AllianceCalls, OthersNamesAndRightsAreRespected) {
    auto ana = NewUser("ana"), ben = NewUser("ben");
    auto wolves = NewClan(ana, "Wolves", "open");
    ASSERT_EQ("", Join(wolves, ben));
    auto create = [&](const char* name, Json attributes) {
        return Ask(Clan::OnClanCreated, Clan::OnClanCreationFailed, [&] {
            OBClan::Create(NewUser(std::string("owner of ") + name),
                           Json::Object({{"name", name}, {"attributes", attributes}}), "");
        });
    };
    EXPECT_EQ("E_GROUP_NAME_EXISTS", create("WOLVES", Json::Object()));
    EXPECT_EQ("E_GROUP_ATTR_VALIDATION_FAILED", create("Others", Json::Object({{"tag", "wol"}})));
    EXPECT_EQ("E_GROUP_ATTR_VALIDATION_FAILED", create("x", Json::Object()));

    auto change = [&](const Ptr<OBUser>& user, const Json& changed) {
        return Ask(Clan::OnClanUpdated, Clan::OnClanUpdateFailed,
                   [&] { wolves->UpdateAttributes(user, changed, false, ""); });
    };
    Json note = Json::Object({{"attributes", Json::Object({{"_custom_stats_ben", "1"}})}});
    EXPECT_EQ("", change(ben, note));  // what members note for a feature
    EXPECT_EQ("E_GROUP_CLAN_PERMISSION_DENIED", change(ben, Json::Object({{"name", "Lambs"}})));
    EXPECT_EQ("E_GROUP_CLAN_PERMISSION_DENIED", change(NewUser("eve"), note));
    EXPECT_EQ("", change(ana, Json::Object({{"description", "We howl."}})));
    EXPECT_EQ("We howl.", wolves->description);
    EXPECT_EQ("1", wolves->attributes.at("_custom_stats_ben"));
}

// ---- The service's own players ----

TEST_F(AllianceCalls, AllianceOfTheServicesPlayersTakeOneIn) {
    auto ana = NewUser("ana");
    auto search = [&](const OBClan::Texts& queries) {
        Ask(Clan::OnClanSearchCompleted, Clan::OnClanSearchFailed, [&] { OBClan::Search(queries, 0, 100, ""); });
        return found.size();
    };
    EXPECT_GT(search({{"npc", "False"}, {"deleted", "False"}}), 20u);
    ASSERT_GT(search({{"membership", "closed"}, {"member_count", "<30"}}), 3u);
    auto lowest = *std::ranges::min_element(found, {}, [](auto& clan) { return clan->scores.at("x13"); });
    ASSERT_EQ("", Join(lowest, ana));
    int answers = 0;
    for (int minutes = 0; minutes < 30; minutes += 2, now += 120) {
        auto mail = Mail(ana);
        answers += CountOf(mail, OBMsgType::MSG_TYPE_GROUP_MEMB_REQ_ACCEPTED) +
                   CountOf(mail, OBMsgType::MSG_TYPE_GROUP_MEMB_REQ_REJECTED);
        EXPECT_FALSE(answers && minutes == 0);  // nobody reads that fast
    }
    EXPECT_EQ(1, answers);

    now += 86400;
    auto mail = Mail(ana);
    SignIn(ana);
    EXPECT_EQ(ana->clan ? 0 : 1, CountOf(mail, OBMsgType::MSG_TYPE_GROUP_INVITE));
    if (ana->clan) return;
    std::vector<OBGroupInvite> invites;
    Clan::OnClanInvitesRetrieved.Add(
        this, [&](Ptr<OBUser>, const std::vector<OBGroupInvite>& list, const std::string&) { invites = list; });
    Ask(Clan::OnClanInvitesRetrieved, Clan::OnClanInviteListFailed, [&] { OBClan::ListClanInvites(ana, ""); });
    ASSERT_EQ(1u, invites.size());
    EXPECT_EQ("", Ask(Clan::OnClanJoined, Clan::OnClanJoinFailed,
                      [&] { invites[0].clan->Join(ana, invites[0].id, "", ""); }));
    EXPECT_EQ("member", RoleOf(invites[0].clan, "ana"));
}

TEST_F(AllianceCalls, AFounderDoesNotStayAlone) {
    auto ana = NewUser("ana");
    auto wolves = NewClan(ana, "Wolves", "open");
    std::int64_t since = now, founded = now;
    std::set<std::string> heard;
    for (int hour = 0; hour < 48; ++hour) {
        now += 3600;
        Ask(Clan::OnClanActivityFeedRetrieved, Clan::OnClanActivityFeedFailed,
            [&] { wolves->FetchActivities(since, 0, 50, ""); });
        for (auto& activity : activities) {
            EXPECT_GE(activity.creation_ts, founded) << activity.activity_type;
            EXPECT_LE(activity.creation_ts, now);
            heard.insert(activity.id);
        }
        since = now;
    }
    RoleOf(wolves, "ana");
    EXPECT_GE(members.size(), 4u);
    EXPECT_LE(members.size(), 10u);
    EXPECT_GE(heard.size(), members.size() - 1);  // each arrival was told
}

TEST_F(AllianceCalls, TheRankingOfAlliancesShowsOnesOwn) {
    auto ana = NewUser("ana");
    auto wolves = NewClan(ana, "Wolves", "open");
    EXPECT_TRUE(Asked(UpdateClanProfileScores{wolves->id, {ana->mode, ana->id}, "", {{"hp", "1e6"}}}));
    LBEntry own;
    std::vector<LBEntry> rows;
    Events::Leaderboards::OnUserLBRetrieved.Add(
        this, [&](const LBEntry& you, const OBLeaderboard& all, const OBLeaderboard&, const std::string&) {
            own = you, rows = all.entries;
        });
    Ask(Events::Leaderboards::OnUserLBRetrieved, Events::Leaderboards::OnUserLBFailed,
        [&] { OBLeaderboard::FetchWithOwn(ana, localservice::AllianceBoard, 20, {}, ""); });
    ASSERT_EQ(20u, rows.size());
    EXPECT_EQ(wolves->id, *rows[0].user->Attribute("id"));
    EXPECT_GE(rows[1].score, rows[2].score);
    EXPECT_EQ(1, own.rank);
}

TEST_F(AllianceCalls, AllianceOfTheServicesPlayersFightsInItsEvents) {
    auto ana = NewUser("ana");
    Ask(Clan::OnClanSearchCompleted, Clan::OnClanSearchFailed, [&] {
        OBClan::Search({{"membership", "open"}, {"member_count", "<30"}}, 0, 100, "");
    });
    auto largest = *std::ranges::max_element(found, {}, [](auto& clan) { return clan->member_count; });
    ASSERT_EQ("", Join(largest, ana));
    TextMap shared;
    double explored = 0;
    int finished = 0, titans = 0;
    std::string siege;
    for (int visit = 0; visit < 4; ++visit, now += 5 * 3600)  // much happens while nobody looks
        ASSERT_EQ("", Read(largest->id, ana, shared));
    for (auto& [key, value] : shared) {
        if (key.starts_with("31") && key.ends_with(":")) siege = key.substr(0, key.size() - 1);
        titans += key.find(":target:") != key.npos;
    }
    for (const EventSetData& set : EventSets::Read(shared, siege, {}).sets) {
        if (!set.isSettled) continue;
        ++finished, explored += double(set.m_BattleGroupList[0].PercentageCompletion);
        for (auto& [key, value] : shared) EXPECT_FALSE(key.starts_with(EventSets::NodeKey(siege, set.id, 0, 0)));
    }
    EXPECT_GT(titans, 0);
    EXPECT_EQ("E_GROUP_CLAN_PERMISSION_DENIED",
              Asked(UpdateClanSavedData(largest->id, {ana->mode, ana->id}, {{siege + ":", "{}"}}, {})).Error().err_str)
        << "a newcomer opens no sets";
    ASSERT_GT(finished, 3);
    EXPECT_GT(explored / finished, 20);
    EXPECT_LT(explored / finished, 70) << "there is something left for the player";
}
