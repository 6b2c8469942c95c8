// Calls about alliances: what members may do, what they share, and what bots do by themselves.
#include <algorithm>
#include <atomic>
#include <map>
#include <set>

#include "alliance/AllianceMessage.h"
#include "alliance/economy/AllianceBoostItem.h"
#include "alliance/events/EventSetData.h"
#include "core/BoostTypes.h"
#include "engine/base/Crypto.h"
#include "engine/base/Json.h"
#include "localservice/ClanGroups.h"
#include "localservice/ServiceRoutes.h"
#include "online/Asked.h"
#include "online/BackendFixture.h"
#include "online/backend/OBNotificationMessage.h"
#include "online/clan/ClanActivityCalls.h"
#include "online/clan/ClanDataCalls.h"
#include "online/clan/ClanMemberCalls.h"
#include "online/clan/ClanStoreCalls.h"
#include "online/clan/ClanWalletCalls.h"
#include "online/clan/QV_ClanActivityItemRequested.h"
#include "online/clan/QV_ClanProfileScores.h"
#include "online/records/BoardCalls.h"
#include "online/records/ChallengeCalls.h"
#include "online/records/FriendCalls.h"
#include "online/records/ItemCalls.h"
#include "online/records/LeagueCalls.h"
#include "online/records/ProfileText.h"
#include "online/records/QV_Friends.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_GameScores.h"
#include "online/records/QV_League.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/SavedDataCalls.h"
#include "online/records/ScoreCalls.h"
#include "online/records/SearchCalls.h"
#include "platform/manager/PlayerKey.h"
#include "progression/PlayerProfileData.h"

class AllianceCalls : public BackendFixture {
protected:
    // Reads all shared data of an alliance, as this user may see them. Returns the error code, or an empty text.
    static std::string Read(const std::string& clan, const UserId& user, TextMap& shared) {
        auto answer = Asked(GetClanSavedData{clan, user});
        shared.clear();
        if (answer)
            for (auto& entry : *answer) shared[entry.key] = entry.value;
        return answer.Error().err_str;
    }
    // The error code of the service's answer; empty if the call was accepted.
    template <class Call>
    static std::string Word(const Call& call) {
        return Asked(call).Error().err_str;
    }
    static Ptr<QV_Clan> NewClan(const UserId& owner, const std::string& name, const std::string& membership) {
        auto founded = Asked(CreateClan{owner,
                                        {{"tag", name.substr(0, 3)}},
                                        {{"name", name}, {"membership", membership}, {"max_member_count", "10"}}});
        EXPECT_TRUE(founded) << founded.Error().Message();
        return founded ? *founded : nullptr;
    }
    static JoinClan Joining(const QV_Clan& clan, const UserId& user, const std::string& inviteId = "") {
        return {{clan.id, user}, inviteId};
    }
    // Joins the largest open alliance with room, because its bots do the most.
    static Ptr<QV_Clan> JoinLargest(const UserId& user) {
        auto found = Asked(SearchClans::Where({{"membership", "open"}, {"member_count", "<30"}}));
        auto largest = *std::ranges::max_element(found->clans, {}, [](auto& clan) { return clan->memberCount; });
        EXPECT_EQ("", Word(Joining(*largest, user)));
        return largest;
    }
    static List<QV_User> MembersOf(const QV_Clan& clan) { return *Asked(GetClanMembers{clan.id}); }
    static std::string RoleOf(const QV_Clan& clan, const std::string& name) {
        for (auto& member : MembersOf(clan))
            if (member->userName == name) return std::string(engine::NameOf(member->clanRole));
        return "";
    }
    static int CountOf(const std::vector<OBNotificationMessage>& mail, OBMsgType type) {
        return int(std::ranges::count(mail, type, &OBNotificationMessage::type));
    }
};

static std::vector<std::string> BoardsOf(const Json& event) {
    std::vector<std::string> boards;
    for (const Json& block : event["config"].Items())
        if (block["config_type"].Text() == "leaderboards")
            for (const Json& board : block["config_data"].Items()) boards.push_back(board["lb_id"].Text());
    return boards;
}

TEST_F(AllianceCalls, EventsAndAlliancesGoOnAfterTheClockWasAhead) {
    constexpr std::int64_t Day = 86400;
    auto ana = NewUser("ana");
    std::string clan = Asked(SearchClans::Where({{"membership", "open"}}))->clans.at(0)->id;
    int events = 0, deeds = 0;
    auto hearOfToday = [&] {
        events = deeds = 0;
        for (auto& message : Mail(ana)) events += bool(message.league());
        for (auto& activity : *Asked(GetClanActivities{clan, now - Day, 0, 500})) {
            using enum ActivityType;
            bool isOfToday = activity->creationTimeStamp > now - Day && activity->creationTimeStamp <= now;
            for (auto type : {CLAN_JOINED, CLAN_LEFT, CLAN_MEMBER_PROMOTED, CLAN_MSG})  // what bots do by themselves
                deeds += isOfToday && activity->activityType == type;
        }
    };
    now += 30 * Day, hearOfToday();
    ASSERT_GT(events, 0);
    now -= 30 * Day, hearOfToday();
    int allEvents = 0, allDeeds = 0;
    for (int day = 0; day < 21 && (!allEvents || !allDeeds); ++day)  // on some days, nothing may happen
        now += Day, hearOfToday(), allEvents += events, allDeeds += deeds;
    EXPECT_GT(allEvents, 0);
    EXPECT_GT(allDeeds, 0);
}

TEST_F(AllianceCalls, AMemberWhoJoinedWhileTheClockWasAheadGetsGiftsAndFriendRequests) {
    constexpr std::int64_t Day = 86400, Year = 365 * Day;
    now += Year;
    auto ana = NewUser("ana");
    const std::string own = JoinLargest(ana)->id;
    now -= Year;
    int friends = 0;
    for (int day = 0; day < 21; ++day, now += Day) {
        Asked(GetClanInfo{own});
        friends += CountOf(Mail(ana), OBMsgType::MSG_TYPE_FRIEND_REQUEST);
    }
    EXPECT_FALSE(Asked(GetInventory{ana})->empty()) << "bots must send gifts";
    EXPECT_GT(friends, 0) << "a bot must ask for a friendship";
}

TEST_F(AllianceCalls, BoostsStartedWhileTheClockWasAheadLastNoLongerThanUsual) {
    constexpr std::int64_t Day = 86400;
    auto ana = NewUser("ana");
    const std::string own = JoinLargest(ana)->id;
    auto longest = [&] {  // remaining seconds of the longest boost
        Asked(GetClanWallet{own});
        TextMap shared;
        Read(own, ana, shared);
        std::int64_t last = now;
        for (auto& item : engine::FromJson<std::vector<AllianceBoostItem>>(shared["BoostItems"]).Or({}))
            last = std::max(last, item.m_EndTimeStamp);
        return last - now;
    };
    now += 40 * Day;
    for (int hours = 0; hours < 240 && longest() == 0; hours += 3) now += 3 * 3600;
    ASSERT_GT(longest(), 0);
    now -= 30 * Day;
    EXPECT_LE(longest(), 4 * 3600);
    EXPECT_GT(longest(), 0);
}

TEST_F(AllianceCalls, NewEventSetsBeginAfterTheClockWasAhead) {
    constexpr std::int64_t Hour = 3600;
    auto ana = NewUser("ana");
    const std::string own = JoinLargest(ana)->id, note = "ClearData_:";
    TextMap shared;
    auto lastSet = [&](std::int64_t time) {
        now = time;
        Read(own, ana, shared);
        auto end = std::ranges::find_if(shared, [&](auto& entry) { return entry.first.starts_with(note + "31"); });
        const std::string siege = end == shared.end() ? "" : end->first.substr(note.size());
        const auto sets = EventSets::Read(shared, siege.substr(0, siege.find(':')), {}).sets;
        return sets.empty() ? EventSetData() : sets.back();
    };
    const std::int64_t today = now;
    ASSERT_GT(lastSet(today).m_EndTimeStamp, 0);
    const int ahead = lastSet(today + 60 * Hour).id;
    lastSet(today + 6 * Hour);
    const EventSetData next = lastSet(today + 7 * Hour);
    EXPECT_GT(next.id, ahead);
    EXPECT_LE(next.m_EndTimeStamp, now + 4 * Hour);
}

TEST_F(AllianceCalls, RequestsMadeWhileTheClockWasAheadAreAnsweredSoon) {
    constexpr std::int64_t Day = 86400, Year = 365 * Day;
    auto ana = NewUser("ana");
    const UserId machine{"username", "Bot_03"}, another{"username", "Bot_04"};
    const std::string kit = (*Asked(GetCatalogue{}))[0].id;
    ASSERT_TRUE(Asked(Elsewhere<UpdateSavedData>{{ana, TextMap{{"summary", "93;091;091;091;091;20091;92;"}}}}));
    auto asks = [&](const char* whom) {
        Elsewhere<SendItemRequests> wish;
        wish.user = ana, wish.items = {{.item = {kit, 2, ""}}}, wish.expiry = 3600, wish.request_from = whom;
        return Word(wish);
    };
    auto challenges = [&] {
        Elsewhere<SendChallenge> call;
        call.user = ana, call.score = 500, call.other.mode = machine.mode, call.other.id = machine.id;
        return Word(call);
    };
    auto asksAnother = [&] { return Asked(SendFriendRequests{ana, {another}})->found; };

    Mail(ana);
    now += Year;
    Mail(ana);
    auto closed = Asked(SearchClans::Where({{"membership", "closed"}, {"member_count", "<28"}}))->clans.at(0);
    EXPECT_EQ("", asks("friends"));
    EXPECT_EQ("", challenges());
    EXPECT_EQ(asksAnother(), 1);
    EXPECT_EQ("", Word(Joining(*closed, ana)));
    now -= Year - Day;
    std::vector<OBNotificationMessage> mail;
    for (int hour = 0; hour < 4 * 24; hour += 3, now += 3 * 3600)
        for (auto& message : Mail(ana)) mail.push_back(message);
    EXPECT_EQ("", asks("friends"));
    EXPECT_EQ("", challenges());
    EXPECT_GT(CountOf(mail, OBMsgType::MSG_TYPE_CHALLENGE_REPLY), 0);
    EXPECT_GT(CountOf(mail, OBMsgType::MSG_TYPE_NEW_COMPLETED_SESSION), 0) << "bots must raid the defence team";
    EXPECT_GT(CountOf(mail, OBMsgType::MSG_TYPE_GROUP_MEMB_REQ_ACCEPTED) +
                  CountOf(mail, OBMsgType::MSG_TYPE_GROUP_MEMB_REQ_REJECTED),
              0);
    EXPECT_FALSE(Asked(GetFriendList{ana, "all", 0, 100})->friends.empty())
        << "the first friend request must be accepted";
}

TEST_F(AllianceCalls, BotsOnlyUseModesThatTheirLevelOpens) {
    constexpr int VersusOpens = 4, AlliancesOpen = 5;
    auto alliances = Asked(SearchClans::Where({}));
    for (auto& clan : alliances->clans)
        for (auto& member : MembersOf(*clan))
            EXPECT_GE(member->profileScores->level, AlliancesOpen) << member->userName;
    SearchProfiles beginners;
    for (int level = 1; level < VersusOpens; ++level) {
        beginners.query = {"level=" + std::to_string(level)};
        auto found = Asked(beginners);
        for (auto& user : found->profiles) {
            PlayerProfileData page;
            page.Load(user->extras);
            EXPECT_EQ(page.totalVersusFightsWon, 0) << user->userName;
        }
    }
}

TEST_F(AllianceCalls, AMembersPageAgreesWithTheMembersList) {
    now += 40 * 86400;
    auto alliances = Asked(SearchClans::Where({{"membership", "open"}}));
    int busy = 0;
    for (auto& member : MembersOf(*alliances->clans.at(0))) {
        PlayerProfileData listed, page;
        auto user = Asked(GetProfile::Of(member->userName));
        ASSERT_TRUE(user);
        listed.Load(member->extras), page.Load((*user)->extras);
        EXPECT_EQ(page.allianceLoyaltyEarnedForAlliance, listed.allianceLoyaltyEarnedForAlliance) << member->userName;
        EXPECT_GE(page.allianceLoyaltyEarned, page.allianceLoyaltyEarnedForAlliance)
            << "points from other alliances count, too";
        busy += page.allianceLoyaltyEarned > 0 && page.allianceGiftsGiven > 0 && page.allianceNormalEventsComplete > 0;
    }
    EXPECT_GT(busy, 0);
}

TEST_F(AllianceCalls, AMembersPageHasTheAlliancesPresentStrength) {
    auto alliances = Asked(SearchClans::Where({}));
    int grown = 0;
    for (auto& clan : alliances->clans) {
        const std::string owner = clan->owner->userName;
        now += 12 * 3600;
        const double told = (*Asked(GetProfile::Of(owner)))->clan->profileScores->hp;
        EXPECT_EQ(told, (*Asked(GetClanInfo{clan->id}))->profileScores->hp) << clan->name;
        grown += told != clan->profileScores->hp;
    }
    EXPECT_GT(grown, 0);
}

TEST_F(AllianceCalls, BotsJoinANewAllianceAndAnswerInvitations) {
    auto ana = NewUser("ana");
    auto owls = NewClan(ana, "Owls", "open");
    ASSERT_TRUE(owls);
    now += 3 * 3600;
    auto members = MembersOf(*owls);
    EXPECT_GT(members.size(), 1u);
    for (auto& member : members)
        EXPECT_EQ(member->clanRole, member->userName == "ana" ? ClanRole::owner : ClanRole::member);

    auto ben = NewUser("ben");
    auto moles = NewClan(ben, "Moles", "closed");  // players can only join if ben invites or accepts them
    std::vector<UserId> invited;
    for (int level = 1; level < 40 && invited.size() < 15; ++level) {
        SearchProfiles call;
        call.query = {"level=" + std::to_string(level)};
        auto found = Asked(call);
        for (auto& user : found->profiles)
            if (!user->attributes.contains("clanMiscData")) invited.push_back({"username", user->userName});
    }
    ASSERT_GT(invited.size(), 14u);
    ASSERT_EQ("", Word(SendClanInvites{{moles->id, ben}, invited}));
    now += 600;
    EXPECT_TRUE(std::ranges::any_of(MembersOf(*moles), [&](auto& member) {
        return std::ranges::count(invited, member->userName, &UserId::id) > 0;
    }));
}

TEST_F(AllianceCalls, RolesAreListedWithTheirPermissions) {
    auto roles = Asked(GetClanRoles{});
    ASSERT_TRUE(roles) << roles.Error().Message();
    std::vector<ClanRole> all, mayKick;
    for (auto& role : *roles) {
        all.push_back(engine::ParseEnum<ClanRole>(role.name, ClanRole::none));
        if (std::ranges::count(role.perms, "kick")) mayKick.push_back(all.back());
    }
    EXPECT_EQ(all, (std::vector{ClanRole::owner, ClanRole::co_leader, ClanRole::member, ClanRole::rookie}));
    EXPECT_EQ(mayKick, (std::vector{ClanRole::owner, ClanRole::co_leader}));
}

TEST_F(AllianceCalls, PlayersCanJoinBePromotedAndLeave) {
    auto ana = NewUser("ana"), ben = NewUser("ben"), eve = NewUser("eve");
    auto wolves = NewClan(ana, "Wolves", "closed");
    ASSERT_TRUE(wolves);
    EXPECT_EQ(wolves->memberCount, 1);
    EXPECT_EQ(wolves->tag, "WOL");
    const std::string Denied = "E_GROUP_CLAN_PERMISSION_DENIED";

    auto waiting = Asked(Joining(*wolves, ben));
    ASSERT_TRUE(waiting && waiting->membership_request_id);
    EXPECT_EQ("E_GROUP_CLAN_MEMBERSHIP_REQUEST_PENDING", Word(Joining(*wolves, ben)));
    EXPECT_EQ(Denied, Word(GetClanJoinRequests{{wolves->id, ben}}));
    auto requests = Asked(GetClanJoinRequests{{wolves->id, ana}});
    ASSERT_TRUE(requests);
    EXPECT_EQ(1, std::ranges::count(*requests, "ben", [](auto& request) { return request->userName(); }));
    auto accept = [&](const UserId& by) {
        return Word(RespondClanJoinRequests{{wolves->id, by}, {{true, {*waiting->membership_request_id}}}, "member"});
    };
    EXPECT_EQ(Denied, accept(eve));
    ASSERT_EQ("", accept(ana));
    EXPECT_EQ("member", RoleOf(*wolves, "ben"));
    EXPECT_EQ("owner", RoleOf(*wolves, "ana"));
    EXPECT_EQ(1, CountOf(Mail(ben), OBMsgType::MSG_TYPE_GROUP_MEMB_REQ_ACCEPTED));
    auto profile = Asked(GetProfile{ben});  // the profile names the alliance, too
    EXPECT_TRUE((*profile)->clanId == wolves->id && (*profile)->clanRole == ClanRole::member);

    auto about = [&](const UserId& by, const UserId& whom) { return ClanMemberCall{{wolves->id, by}, {whom}}; };
    EXPECT_EQ(Denied, Word(PromoteClanMember{about(ben, ben), "co_leader"}));
    ASSERT_EQ("", Word(PromoteClanMember{about(ana, ben), "co_leader"}));
    EXPECT_EQ("co_leader", RoleOf(*wolves, "ben"));
    EXPECT_EQ(Denied, Word(RemoveClanMember{about(ben, ana)}));
    EXPECT_EQ(Denied, Word(RemoveClanMember{about(eve, ben)}));

    ASSERT_EQ("", Word(LeaveClan{{wolves->id, ana}}));
    EXPECT_EQ("owner", RoleOf(*wolves, "ben"));
    std::string story;
    for (auto& activity : *Asked(GetClanActivities{wolves->id}))
        story = std::string(engine::NameOf(activity->activityType)) + " " + story;
    EXPECT_EQ("CLAN_JOINED CLAN_MEMBER_PROMOTED CLAN_LEFT CLAN_OWNERSHIP_TRANSFER ", story);
    ASSERT_EQ("", Word(LeaveClan{{wolves->id, ben}}));
    EXPECT_EQ("E_GROUP_NOT_FOUND", Word(GetClanInfo{wolves->id}));
    EXPECT_TRUE(NewClan(ben, "Wolves", "open"));  // ben is free again, and so is the name
}

TEST_F(AllianceCalls, ARemovedMemberHasNoOldInvitation) {
    auto ana = NewUser("ana"), ben = NewUser("ben");
    auto wolves = NewClan(ana, "Wolves", "open");
    ASSERT_EQ("", Word(SendClanInvites{{wolves->id, ana}, {ben}}));
    ASSERT_EQ(1u, Asked(GetPendingClanInvites{ben})->size());
    ASSERT_EQ("", Word(Joining(*wolves, ben)));  // without using the invitation
    ASSERT_EQ("", Word(RemoveClanMember{ClanMemberCall{{wolves->id, ana}, {ben}}}));
    EXPECT_TRUE(Asked(GetPendingClanInvites{ben})->empty());
}

TEST_F(AllianceCalls, ResettingAnOldMembershipKeepsTheNewOne) {
    auto ana = NewUser("ana"), ben = NewUser("ben"), eve = NewUser("eve");
    auto wolves = NewClan(ana, "Wolves", "open"), owls = NewClan(eve, "Owls", "open");
    ASSERT_EQ("", Word(Joining(*owls, ben)));
    ASSERT_EQ("", Word(ForceResetMembership{ben, wolves->id}));
    EXPECT_EQ("member", RoleOf(*owls, "ben"));
    ASSERT_EQ("", Word(ForceResetMembership{ben, owls->id}));
    EXPECT_EQ("", RoleOf(*owls, "ben"));
}

// A player's game publishes how many invitations it hasn't answered yet. For bots, the service does so.
TEST_F(AllianceCalls, BotsAnswerRepeatedInvitations) {
    auto ana = NewUser("ana");
    auto others = Asked(SearchClans::Where({{"membership", "open"}}));
    const UserId bot{"username", MembersOf(*others->clans.at(0)).at(0)->userName};
    auto wolves = NewClan(ana, "Wolves", "open");
    auto waiting = [&] { return (*Asked(GetProfile{bot}))->profileScores->x8; };
    for (int i = 0; i < 3; ++i) {
        ASSERT_EQ("", Word(SendClanInvites{{wolves->id, ana}, {bot}}));
        EXPECT_EQ(waiting(), 1);
        now += 600;
        ASSERT_TRUE(Asked(GetClanInfo{wolves->id}));
        EXPECT_EQ(waiting(), 0) << "the bot has answered";
    }
}

// A player's game writes his alliance into his profile. If he is offline, the service must correct it there.
TEST_F(AllianceCalls, FriendsSeeAPlayersPresentAlliance) {
    auto ana = NewUser("ana"), ben = NewUser("ben");
    auto wolves = NewClan(ana, "Wolves", "open");
    ASSERT_EQ("", Word(Joining(*wolves, ben)));
    ASSERT_TRUE(Asked(Elsewhere<SendFriendRequests>{{ana, {ben}}}) &&
                Asked(Elsewhere<SendFriendRequests>{{ben, {ana}}}));
    auto noted = [&](const char* what) {
        return profile::Text(Asked(GetFriendList{ana, "all", 0, 10})->friends.at(0)->user->clanMiscData, what);
    };
    ASSERT_TRUE(Asked(Elsewhere<UpdateProfile>{
        {ben,
         {{"clanMiscData",
           fmt::format(R"({{"clan_id":"{}","clan_tag":"WOL","clan_joined_timestamp":"7","currently_joined":"1"}})",
                       wolves->id)}}}}));
    ASSERT_TRUE(Asked(UpdateClan{{wolves->id, ana}, {{"tag", "WOW"}}, {}}));
    EXPECT_EQ(noted("clan_tag"), "WOW");
    EXPECT_EQ(noted("clan_joined_timestamp"), "7");
    ASSERT_EQ("", Word(RemoveClanMember{ClanMemberCall{{wolves->id, ana}, {ben}}}));
    EXPECT_EQ(noted("currently_joined"), "0");
}

TEST_F(AllianceCalls, APlayerWhoHasAskedAndIsInvitedJoinsAtOnce) {
    auto ana = NewUser("ana"), ben = NewUser("ben"), eve = NewUser("eve");
    auto wolves = NewClan(ana, "Wolves", "closed");
    ASSERT_EQ("", Word(Joining(*wolves, ben)));
    ASSERT_EQ(MembersOf(*wolves).size(), 1u);
    ASSERT_EQ("", Word(SendClanInvites{{wolves->id, ana}, {ben, eve}}));
    EXPECT_EQ(MembersOf(*wolves).size(), 2u) << "ben had asked before";
    ASSERT_EQ("", Word(Joining(*wolves, eve)));
    EXPECT_EQ(MembersOf(*wolves).size(), 3u) << "eve was invited";
    EXPECT_TRUE(Asked(GetPendingClanInvites{ben})->empty() && Asked(GetPendingClanInvites{eve})->empty());
}

TEST_F(AllianceCalls, JoinRequestsAreHandledInTheirOrder) {
    const std::vector<std::string> names{"ben", "eve", "ida", "kim", "leo", "mia"};
    auto ana = NewUser("ana");
    auto owls = Asked(
        CreateClan{ana, {{"tag", "OWL"}}, {{"name", "Owls"}, {"membership", "closed"}, {"max_member_count", "4"}}});
    ASSERT_TRUE(owls);
    for (const std::string& name : names) {
        now += 5;
        ASSERT_EQ("", Word(Joining(**owls, NewUser(name))));
    }
    std::vector<std::string> told;
    for (auto& request : *Asked(GetClanJoinRequests{{(*owls)->id, ana}})) told.push_back(request->userName());
    EXPECT_EQ(told, names);
    ASSERT_TRUE(Asked(UpdateClan{{(*owls)->id, ana}, {}, {{"membership", "open"}}}));
    for (std::size_t i = 0; i < names.size(); ++i) EXPECT_EQ(RoleOf(**owls, names[i]), i < 3 ? "member" : "");
}

TEST_F(AllianceCalls, InvitationsKeepTheirOrder) {
    auto ana = NewUser("ana");
    std::vector<std::string> names{"Owls", "Moles", "Bears", "Cats", "Hares"}, told;
    for (const std::string& name : names) {
        auto owner = NewUser("of" + name);
        auto clan = NewClan(owner, name, "closed");
        now += 5;
        ASSERT_EQ("", Word(SendClanInvites{{clan->id, owner}, {ana}}));
    }
    for (auto& invite : *Asked(GetPendingClanInvites{ana})) told.push_back(invite->clan->name);
    EXPECT_EQ(told, names);
}

TEST_F(AllianceCalls, AnExpiredJoinRequestIsNotRefusedLater) {
    auto ana = NewUser("ana"), ben = NewUser("ben"), eve = NewUser("eve");
    auto owls = NewClan(ana, "Owls", "closed");
    ASSERT_EQ("", Word(Joining(*owls, ben)));
    now += 4 * 86400;
    ASSERT_EQ("", Word(Joining(*owls, eve)));
    ASSERT_TRUE(Asked(UpdateClan{{owls->id, ana}, {}, {{"membership", "invite"}}}));
    EXPECT_EQ(0, CountOf(Mail(ben), OBMsgType::MSG_TYPE_GROUP_MEMB_REQ_REJECTED));
    EXPECT_EQ(1, CountOf(Mail(eve), OBMsgType::MSG_TYPE_GROUP_MEMB_REQ_REJECTED));
}

TEST_F(AllianceCalls, AnItemRequestStaysOpenWhenOneMemberRefuses) {
    auto ana = NewUser("ana"), ben = NewUser("ben");
    auto wolves = NewClan(ana, "Wolves", "open");
    ASSERT_EQ("", Word(Joining(*wolves, ben)));
    Elsewhere<SendItemRequests> wish;
    wish.user = ana, wish.items = {{.item = {(*Asked(GetCatalogue{}))[0].id, 1, ""}}}, wish.expiry = 3600;
    ASSERT_TRUE(Asked(wish));
    Elsewhere<ReplyItemRequest> reply;
    reply.user = ben, reply.request_id = Asked(GetClanActivities{wolves->id})->at(0)->request->id;
    reply.resp = "deny";
    EXPECT_EQ("", Word(reply));
    EXPECT_TRUE(Asked(GetInventory{ana})->empty());
    reply.resp = "accept";
    EXPECT_EQ("", Word(reply));
    EXPECT_EQ(1u, Asked(GetInventory{ana})->size());
}

TEST_F(AllianceCalls, JoiningAnAllianceWithdrawsOtherJoinRequests) {
    auto ana = NewUser("ana"), ben = NewUser("ben"), eve = NewUser("eve");
    auto owls = NewClan(ben, "Owls", "closed"), moles = NewClan(eve, "Moles", "open");
    ASSERT_EQ("", Word(Joining(*owls, ana)));
    ASSERT_EQ("", Word(Joining(*moles, ana)));
    ASSERT_EQ("", Word(LeaveClan{{moles->id, ana}}));
    EXPECT_TRUE(Asked(GetClanJoinRequests{{owls->id, ben}})->empty());
    ASSERT_TRUE(Asked(UpdateClan{{owls->id, ben}, {}, {{"membership", "open"}}}));
    EXPECT_EQ(RoleOf(*owls, "ana"), "") << "she would join without knowing it";
}

TEST_F(AllianceCalls, MembersShareATreasuryAndDataThatOneOfThemCanLock) {
    auto ana = NewUser("ana"), ben = NewUser("ben"), eve = NewUser("eve");
    auto wolves = NewClan(ana, "Wolves", "open");
    ASSERT_EQ("", Word(Joining(*wolves, ben)));

    std::shared_ptr<const Json> details;
    auto lock = [&](const UserId& user) {
        auto answer = Asked(AcquireClanLock{wolves->id, user, "Boosts/1", 60});
        details = answer.Error().extra_data;
        return answer.Error().err_str;
    };
    auto unlock = [&](const UserId& user) {
        return Asked(ReleaseClanLock{wolves->id, user, "Boosts/1"}).Error().err_str;
    };
    EXPECT_EQ("", lock(ana));
    EXPECT_EQ("", lock(ana));  // extends her own lock
    EXPECT_EQ("E_GROUP_STATE_LOCK_FAILED", lock(ben));
    ASSERT_TRUE(details);
    EXPECT_EQ("ana", (*details)["cur_owner"]["attribs"]["username"].Text());
    EXPECT_EQ(60, (*details)["lock_time"]["remaining_time"].Int());
    EXPECT_EQ("E_GROUP_STATE_UNLOCK_FAILED", unlock(ben));
    now += 61;
    EXPECT_EQ("", lock(ben));
    EXPECT_EQ("", unlock(ben));

    TextMap shared;
    auto write = [&](const UserId& user, const TextMap& data, const Amounts& cost = {}) {
        return Asked(UpdateClanSavedData(wolves->id, user, data, cost)).Error().err_str;
    };
    auto read = [&](const UserId& user) { return Read(wolves->id, user, shared); };
    EXPECT_EQ("", read(ana));
    EXPECT_TRUE(shared.empty());
    // Records that every member may write.
    const std::string a = EventPhases::Key, b = "|<WAR>|-Data-Unread", c = "PERFRWD::c", d = "PERFRWD::d";
    EXPECT_EQ("", write(ana, {{a, "1"}, {b, "\xC3\xA4|<|"}}));
    EXPECT_EQ("", write(ben, {{a, ""}, {c, "3"}}));
    EXPECT_EQ("", read(ana));
    EXPECT_EQ((TextMap{{c, "3"}, {b, "\xC3\xA4|<|"}}), shared);
    EXPECT_EQ("E_GROUP_CLAN_PERMISSION_DENIED", read(eve));
    EXPECT_EQ("E_GROUP_CLAN_PERMISSION_DENIED", write(eve, {{c, "4"}}));

    // All members can pay into the treasury, but only leaders can spend. A purchase is saved only if it is paid.
    auto credit = [&](const UserId& user, const char* id) {
        return Asked(CreditClanWallet{wolves->id, user, {{"currency_2", 500}}}, id).Error().err_str;
    };
    EXPECT_EQ("", credit(ben, "gift-1"));
    EXPECT_EQ("", credit(ben, "gift-1"));  // a repeated request, which must not count again
    EXPECT_EQ("E_GROUP_CLAN_PERMISSION_DENIED", credit(eve, "gift-2"));
    EXPECT_EQ("E_WALLET_AMOUNT", write(ana, {{d, "too dear"}}, {{"currency_2", 501}}));
    EXPECT_EQ("E_GROUP_CLAN_PERMISSION_DENIED", write(ben, {{d, "not his"}}, {{"currency_2", 1}}));
    EXPECT_EQ("", write(ana, {{b, "bought"}}, {{"currency_2", 100}}));
    StartService();
    Point(service->BackendUrl());
    auto wallet = Asked(GetClanWallet{wolves->id});
    EXPECT_EQ(400, wallet->GetValue("currency_2"));
    ASSERT_EQ(2u, wallet->bookings.size());
    EXPECT_EQ(engine::PrintJson(wallet->bookings[1]),
              fmt::format(R"({{"user":"ana","time":{},"currencies":{{"currency_2":-100.0}}}})", now));
    EXPECT_EQ("", read(ben));
    EXPECT_EQ((TextMap{{c, "3"}, {b, "bought"}}), shared);
}

TEST_F(AllianceCalls, MembersFillTheStoreRoomAndLeadersGiveItemsOut) {
    auto ana = NewUser("ana"), ben = NewUser("ben"), eve = NewUser("eve");
    auto wolves = NewClan(ana, "Wolves", "open");
    ASSERT_EQ("", Word(Joining(*wolves, ben)));
    const ClanCall asAna{wolves->id, ana}, asBen{wolves->id, ben}, asEve{wolves->id, eve};
    const std::string Denied = "E_GROUP_CLAN_PERMISSION_DENIED";
    auto shelves = Asked(GetClanStore{asBen});
    ASSERT_TRUE(shelves && !shelves->empty());
    const std::string kit = shelves->front().id;
    auto stored = [&] {
        for (const QV_Item& item : *Asked(GetClanStore{asBen}))
            if (item.id == kit) return item.quantity;
        return std::int64_t(-1);
    };
    for (int sent = 0; sent < 2; ++sent) ASSERT_TRUE(Asked(CreditClanItem{asBen, kit, 3}, "put-in-once"));
    EXPECT_EQ(stored(), 3);
    TransferClanItem gift{asBen, kit, 2};
    gift.target_id = "ben";
    EXPECT_EQ(Denied, Word(gift)) << "members can't take items themselves";
    EXPECT_EQ(Denied, Word(GetClanStore{asEve}));
    gift.clanId = asAna.clanId, gift.user = ana;
    ASSERT_EQ("", Word(gift));
    EXPECT_EQ("E_ITEM_UNITS", Word(gift)) << "there is only one unit left";
    EXPECT_EQ(stored(), 1);
    gift.units = 1, gift.target_id = "eve";
    EXPECT_EQ(Denied, Word(gift)) << "eve is no member";
    std::int64_t got = 0;
    for (const QV_Item& item : *Asked(GetInventory{ben})) got += item.id == kit ? item.quantity : 0;
    EXPECT_EQ(got, 2);
}

// Two alliances of similar strength are rivals, and each sees the other's points.
TEST_F(AllianceCalls, InADuelEachAllianceHasOneRival) {
    const Json duel = Running("The Alliance Duel");
    const std::string league = duel["league_id"].Text();
    ASSERT_FALSE(league.empty());
    const std::string board = BoardsOf(duel).at(0);
    auto ana = NewUser("ana"), ben = NewUser("ben"), eve = NewUser("eve");
    auto owls = NewClan(ana, "Owls", "closed"), moles = NewClan(ben, "Moles", "closed");
    auto rows = [&](const UserId& user) {
        OrderedMap<std::string, double> points;
        auto answer = Asked(Elsewhere<GetBoard>{{user, board, 0, 10}});
        EXPECT_TRUE(answer) << answer.Error().Message();
        if (answer)
            for (auto& row : (*answer)->global) points[row->clanId] = row->score;
        return points;
    };
    auto places = [&](const UserId& user) {
        std::vector<std::int64_t> told;
        auto answer = Asked(Elsewhere<GetBoard>{{user, board, 0, 10}});
        for (auto& row : (*answer)->global) told.push_back(row->rank);
        return told;
    };
    ASSERT_EQ(rows(ana).size(), 2u);
    const std::vector<std::int64_t> equal{1, 1}, parted{1, 2};
    EXPECT_EQ(places(ana), equal);
    EXPECT_EQ(places(ben), equal);
    const std::int64_t before = std::exchange(now, duel["end_time_timestamp"].Long() + 60);
    const std::vector<std::int64_t> drawn{2, 2};
    EXPECT_EQ(places(ana), drawn) << "no side may get the winner's reward";
    now = before;
    ASSERT_TRUE(Asked(UpdateProfileScores{ana, league, {{"x11", "+50"}}}));
    auto seen = rows(ben);
    EXPECT_EQ(seen.size(), 2u);
    EXPECT_EQ(seen[owls->id], 50);
    EXPECT_EQ(seen[moles->id], 0);
    EXPECT_EQ(places(ben), parted);
    EXPECT_TRUE(rows(eve).empty()) << "eve is in no alliance";
}

// The event's plan divides the alliances into groups of three. Alliances and players only compete within their group.
TEST_F(AllianceCalls, AlliancesCompeteInGroupsIfTheEventHasThem) {
    const std::string offered = TestFolder() + "/divided";
    ASSERT_TRUE(Files::WriteWhole(offered + "/events.json", R"({"events": [{
        "type_id": "20", "every_days": 28, "days": 27, "name": "Season of Groups", "config": [
        {"config_type": "custom", "config_data": [{"mode": "ALLIANCE_SEASONS"}]},
        {"config_type": "segmentation", "config_data": [{"groups:clan": {"segment_size": 3}}]},
        {"config_type": "leaderboards", "config_data": [
        {"lb_id": "1", "lb_target": "groups:clan", "lb_params": ["user.groups.clan.segment.segment_id"],
         "lb_field": "league_scores['x11']", "lb_save_order": "add", "bots": {"per_hour": 10}},
        {"lb_id": "2", "lb_params": ["user.groups.clan.segment.segment_id"],
         "lb_field": "league_scores['x11']", "lb_save_order": "add", "bots": {"per_hour": 10}}]}]}]})"));
    StartService(offered), Point(service->BackendUrl());
    now += 5 * 86400;
    const Json season = Running("Season of Groups");
    const std::string league = season["league_id"].Text();
    const std::vector<std::string> boards = BoardsOf(season);
    ASSERT_EQ(boards.size(), 2u);
    auto ana = NewUser("ana"), ben = NewUser("ben"), eve = NewUser("eve");
    auto owls = NewClan(ana, "Owls", "open"), moles = NewClan(eve, "Moles", "open");
    ASSERT_EQ("", Word(Joining(*owls, ben)));
    auto join = [&](const UserId& user, const std::string& clan) {
        return Asked(Elsewhere<JoinLeague>{{league, "groups:clan", clan, {{"mode", user.mode}, {"id", user.id}}}});
    };
    auto joined = join(ana, owls->id);
    ASSERT_TRUE(joined && joined->segment) << joined.Error().Message();
    const QV_LeagueGroup& group = **joined->segment;
    EXPECT_TRUE(group.bIsClanBased);
    ASSERT_EQ(group.Count(), 3);
    EXPECT_EQ(group.clanList[0]->id, owls->id);
    EXPECT_EQ((*join(ben, owls->id)->segment)->id, group.id) << "his alliance is in the group already";
    EXPECT_TRUE(join(ben, moles->id).IsRefused()) << "ben is no member of it";

    ASSERT_TRUE(Asked(UpdateProfileScores{ana, league, {{"x11", "+5000"}}}));
    ASSERT_TRUE(Asked(UpdateProfileScores{ben, league, {{"x11", "+7000"}}}));
    auto read = [&](std::size_t board) {
        return *Asked(Elsewhere<GetBoard>{{{ben, boards[board]}, 0, 100, {{localservice::ByClanGroup, group.id}}}});
    };
    const Ptr<QV_GameScores> alliances = read(0), members = read(1);
    EXPECT_EQ(alliances->you->score, 12000);
    EXPECT_LE(alliances->global.size(), 3u) << "only the group's alliances";
    for (auto& row : alliances->global)
        EXPECT_TRUE(std::ranges::count(group.clanList, row->clanId, [](auto& clan) { return clan->id; }));
    EXPECT_EQ(members->you->rank, 1);
    ASSERT_GE(members->global.size(), 2u);
    EXPECT_EQ(members->global[1]->userName, "ana");

    // After the event, ben leaves the alliance. He must still be in its group, to fetch the reward that he has won
    // there.
    now = season["end_time_timestamp"].Long() + 60;
    ASSERT_EQ("", Word(LeaveClan{{owls->id, ben}}));
    EXPECT_EQ((*join(ben, "")->segment)->id, group.id);
}

TEST_F(AllianceCalls, ItemsThatMembersCanGiveAreInTheCatalogue) {
    const std::string offered = TestFolder() + "/gifts";
    ASSERT_TRUE(Files::WriteWhole(offered + "/Alliance/DonationData.txt", R"({"ItemRequestData": [{"ItemRequests": [
        {"Item": {"m_ItemCategory": "GACHA", "m_subType1": 3, "m_subType2": 7}}]}]})"));
    StartService(offered), Point(service->BackendUrl());
    const std::vector<QV_Item> items = *Asked(Elsewhere<GetCatalogue>{});
    EXPECT_EQ(std::ranges::count(items, "GACHA`3`7", &QV_Item::name), 1);
}

TEST_F(AllianceCalls, MemberLimitsAndItemRequestsAreSavedAsTheGameSendsThem) {
    auto ana = NewUser("ana");
    auto owls = Asked(CreateClan{ana, {{"tag", "OWL"}}, {{"name", "Owls"}, {"max_member_count", "80"}}});
    ASSERT_TRUE(owls);
    EXPECT_EQ((*owls)->memberMax, 80);
    Elsewhere<SendItemRequests> wish;
    wish.user = ana, wish.items = {{.item = {(*Asked(GetCatalogue{}))[0].id, 8, ""}}}, wish.expiry = 3 * 86400;
    ASSERT_TRUE(Asked(wish));
    auto asked = Asked(GetClanActivities{(*owls)->id})->at(0)->request;
    ASSERT_TRUE(asked);
    EXPECT_EQ(asked->quantity, 8);
    EXPECT_EQ(asked->expiryTimeStamp, now + 3 * 86400);
}

TEST_F(AllianceCalls, ChangingHowToJoinSettlesOpenJoinRequests) {
    auto ana = NewUser("ana"), ben = NewUser("ben");
    for (const char* door : {"open", "invite"}) {
        auto wolves = NewClan(ana, "Wolves", "closed");
        ASSERT_TRUE(Asked(Joining(*wolves, ben)));
        ASSERT_TRUE(Asked(UpdateClan{{wolves->id, ana}, {}, {{"membership", door}}}));
        EXPECT_TRUE(Asked(GetClanJoinRequests{{wolves->id, ana}})->empty());
        EXPECT_EQ(RoleOf(*wolves, "ben"), std::string_view(door) == "open" ? "member" : "");
        ASSERT_TRUE(Asked(DeleteClan{{wolves->id, ana}}));
    }
}

TEST_F(AllianceCalls, ARepeatedRequestGetsTheSameAnswerAfterARestart) {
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
    StartService();  // the service restarts before the game has got the answer
    EXPECT_EQ(first, credit());
    Point(service->BackendUrl());
    EXPECT_EQ(10, Asked(GetClanWallet{wolves->id})->GetValue("currency_2"));
}

// The service remembers the last 2000 answers for each game. Its file has a fixed number of places for them, which are
// reused.
TEST_F(AllianceCalls, TheOldestAnswersAreForgottenFirstAfterARestart) {
    Http::Close(), service.reset();
    std::string file, mark = Crypto::Hex(Crypto::Sha256(PlayerKey::Get()));
    for (int i = 1; i <= 2000; ++i)
        file += fmt::format("{{\"request/{}/{}\": [\"id-{}\", \"answer {}\", {}]}}\n", mark, i % 2000, i, i, i);
    Files::Keep(TestFolder() + "/service.jsonl", file);
    StartService();
    Point(service->BackendUrl());
    NewUser("ana");
    auto repeat = [&](int number) {
        HttpRequest request = HttpRequest::PostForm(service->BackendUrl() + "/10001/profile/username/ana",
                                                    {{"secret_key", OBManager::instance->secret_key}});
        request.headers.emplace_back("X-Request-Id", fmt::format("id-{}", number));
        return Http::SendAndWait(request).body;
    };
    EXPECT_EQ(repeat(2000), "answer 2000");
    EXPECT_NE(repeat(1), "answer 1");
}

TEST_F(AllianceCalls, TakenNamesAndMissingRightsAreRefused) {
    auto ana = NewUser("ana"), ben = NewUser("ben");
    auto wolves = NewClan(ana, "Wolves", "open");
    ASSERT_EQ("", Word(Joining(*wolves, ben)));
    auto create = [&](const char* name, const char* tag) {
        return Word(CreateClan{NewUser(std::string("of_") + name), {{"tag", tag}}, {{"name", name}}});
    };
    EXPECT_EQ("E_GROUP_NAME_EXISTS", create("WOLVES", ""));
    EXPECT_EQ("E_GROUP_ATTR_VALIDATION_FAILED", create("Others", "wol"));
    EXPECT_EQ("E_GROUP_ATTR_VALIDATION_FAILED", create("x", ""));

    auto change = [&](const UserId& user, const TextMap& fields) {
        return Word(UpdateClan{{wolves->id, user}, {}, fields});
    };
    auto note = [&](const UserId& user) { return UpdateClan{{wolves->id, user}, {{"_custom_stats_ben", "1"}}, {}}; };
    EXPECT_EQ("", Word(note(ben)));  // any member may change fields that begin with `_custom_`
    EXPECT_EQ("E_GROUP_CLAN_PERMISSION_DENIED", change(ben, {{"name", "Lambs"}}));
    EXPECT_EQ("E_GROUP_CLAN_PERMISSION_DENIED", Word(note(NewUser("eve"))));
    EXPECT_EQ("", change(ana, {{"description", "We howl."}}));
    auto changed = Asked(GetClanInfo{wolves->id});
    EXPECT_EQ("We howl.", (*changed)->description);
    EXPECT_EQ("1", (*changed)->customAttributes.at("stats_ben"));
    EXPECT_EQ("", Word(DeleteClanAttributes{{wolves->id, ben}, {"_custom_stats_ben"}}));
    EXPECT_TRUE((*Asked(GetClanInfo{wolves->id}))->customAttributes.empty());
}

TEST_F(AllianceCalls, AlliancesOfBotsAcceptOrInviteAPlayer) {
    auto ana = NewUser("ana");
    auto search = [&](const TextMap& queries) {
        SearchClans call = SearchClans::Where(queries);
        call.limit = 100;
        return Asked(call)->clans;
    };
    EXPECT_GT(search({}).size(), 20u);
    auto found = search({{"membership", "closed"}, {"member_count", "<30"}});
    ASSERT_GT(found.size(), 3u);
    auto lowest = *std::ranges::min_element(found, {}, [](auto& clan) { return clan->profileScores->x13; });
    ASSERT_EQ("", Word(Joining(*lowest, ana)));
    int answers = 0;
    for (int minutes = 0; minutes < 30; minutes += 2, now += 120) {
        auto mail = Mail(ana);
        answers += CountOf(mail, OBMsgType::MSG_TYPE_GROUP_MEMB_REQ_ACCEPTED) +
                   CountOf(mail, OBMsgType::MSG_TYPE_GROUP_MEMB_REQ_REJECTED);
        EXPECT_FALSE(answers && minutes == 0);  // bots don't answer at once
    }
    EXPECT_EQ(1, answers);

    now += 86400;
    auto mail = Mail(ana);
    bool isIn = (*Asked(GetProfile{ana}))->HasJoinedClan();
    EXPECT_EQ(isIn ? 0 : 1, CountOf(mail, OBMsgType::MSG_TYPE_GROUP_INVITE));
    if (isIn) return;
    auto invites = Asked(GetPendingClanInvites{ana});
    ASSERT_EQ(1u, invites->size());
    const QV_ClanInvite& invite = *invites->at(0);
    EXPECT_EQ("", Word(Joining(*invite.clan, ana, invite.inviteID)));
    EXPECT_EQ("member", RoleOf(*invite.clan, "ana"));
}

TEST_F(AllianceCalls, AJoinRequestToBotsIsAnsweredWhileThePlayerIsAway) {
    auto ana = NewUser("ana");
    ASSERT_TRUE(Asked(Elsewhere<UpdateProfileScores>{{ana, "", {{"level", "30"}}}}));
    auto closed = Asked(SearchClans::Where({{"membership", "closed"}, {"member_count", "<20"}}))->clans.at(0);
    ASSERT_EQ("", Word(Joining(*closed, ana)));
    now += 5 * 86400;
    EXPECT_EQ(1, CountOf(Mail(ana), OBMsgType::MSG_TYPE_GROUP_MEMB_REQ_ACCEPTED));
    EXPECT_EQ("member", RoleOf(*closed, "ana"));
}

TEST_F(AllianceCalls, ALeaderWhoAnswersNobodyStillGetsJoinRequests) {
    auto ana = NewUser("ana");
    auto owls = NewClan(ana, "Owls", "closed");
    int late = 0;
    for (int day = 0; day < 16; ++day, now += 86400) {
        auto requests = Asked(GetClanJoinRequests{{owls->id, ana}});
        ASSERT_TRUE(requests);
        EXPECT_LE(requests->size(), 5u);
        if (day > 8) late += int(requests->size());
    }
    EXPECT_GT(late, 0);
}

TEST_F(AllianceCalls, ANewAllianceGrowsWithinTwoDays) {
    auto ana = NewUser("ana");
    auto wolves = NewClan(ana, "Wolves", "open");
    std::int64_t since = now, founded = now;
    std::set<std::string> heard;
    for (int hour = 0; hour < 48; ++hour) {
        now += 3600;
        for (auto& activity : *Asked(GetClanActivities{wolves->id, since})) {
            EXPECT_GE(activity->creationTimeStamp, founded) << NameOf(activity->activityType);
            EXPECT_LE(activity->creationTimeStamp, now);
            heard.insert(activity->id);
        }
        since = now;
    }
    std::size_t members = MembersOf(*wolves).size();
    EXPECT_GE(members, 2u) << "at least one bot joins; more is chance";
    EXPECT_LE(members, 15u);
    EXPECT_GE(heard.size(), members - 1);  // each joining was reported
}

// After a change of alliance, a player starts at 0, and his old points stay with the old alliance.
TEST_F(AllianceCalls, PointsStayWithTheAllianceForWhichTheyWereWon) {
    const Json season = Running("Season of ");
    const std::string league = season["league_id"].Text();
    const std::vector<std::string> boards = BoardsOf(season);
    ASSERT_EQ(boards.size(), 2u);
    auto ana = NewUser("ana"), ben = NewUser("ben");
    auto owls = NewClan(ana, "Owls", "open"), moles = NewClan(ben, "Moles", "open");
    auto own = [&](const UserId& user, std::size_t board) {
        auto answer = Asked(Elsewhere<GetBoard>{{{user, boards[board]}, 0, 100}});
        return answer && (*answer)->you ? (*answer)->you->score : 0;
    };
    auto win = [&](const UserId& user, const char* points) {
        ASSERT_TRUE(Asked(UpdateProfileScores{user, league, {{"x11", points}}}));
    };
    win(ana, "+50"), win(ben, "+10");
    auto eve = NewUser("eve");
    ASSERT_EQ("", Word(Joining(*owls, eve)));
    win(eve, "+7");
    ASSERT_EQ("", Word(LeaveClan{{owls->id, eve}}));
    ASSERT_EQ("", Word(Joining(*moles, eve)));
    EXPECT_EQ(own(eve, 1), 0);
    win(eve, "+3");
    EXPECT_EQ(own(eve, 1), 3);
    EXPECT_EQ(own(ana, 0), 57);
    EXPECT_EQ(own(ben, 0), 13);
}

// In this event, members win points only after the leader has opened a set of maps. The leader is a player here, so no
// bot opens one.
TEST_F(AllianceCalls, BotsWinNoPointsBeforeTheFirstSet) {
    Json siege = Running("The Siege");
    for (; siege["end_time_timestamp"].Long() < now + 6 * 86400; siege = Running("The Siege")) now += 86400;
    const std::string league = siege["league_id"].Text(), board = BoardsOf(siege)[0];
    auto ana = NewUser("ana");
    auto owls = NewClan(ana, "Owls", "open");
    auto score = [&] {
        TextMap shared;
        EXPECT_EQ("", Read(owls->id, ana, shared));
        return (*Asked(Elsewhere<GetBoard>{{{ana, board}, 0, 100}}))->you->score;
    };
    for (now += 3 * 86400; MembersOf(*owls).size() < 2;) now += 3600;
    EXPECT_EQ(score(), 0);
    EventSetData set{.m_StartTimeStamp = now, .m_EndTimeStamp = now + 4 * 3600, .openedBy = "ana"};
    TextMap data;
    EventSets().Open(league, set, 0, data);
    ASSERT_TRUE(Asked(UpdateClanSavedData(owls->id, ana, data, {})));
    now += 60;
    EXPECT_LT(score(), 50) << "the days before the first set must not count";
    now += 30 * 3600;
    EXPECT_GT(score(), 50);
}

// A duel between two alliances that lasts for at least two more days. It has a leaderboard for alliances and one for
// their members.
struct DuelCalls : AllianceCalls {
    void SetUp() override {
        AllianceCalls::SetUp();
        while ((end = (duel = Running("The Alliance Duel"))["end_time_timestamp"].Long()) < now + 2 * 86400)
            now += 86400;
        boards = BoardsOf(duel);
        ASSERT_EQ(boards.size(), 2u);
    }
    void Win(const UserId& user, const char* points) {
        ASSERT_TRUE(Asked(UpdateProfileScores{user, duel["league_id"].Text(), {{"x11", points}}}));
    }
    std::map<std::string, double> Members(const UserId& user) {
        auto answer = Asked(Elsewhere<GetBoard>{{{user, boards[1]}, 0, 100}});
        std::map<std::string, double> points;
        for (auto& row : (*answer)->global) points[row->userName] = row->score;
        return points;
    }
    // Returns the points of the user's alliance, which must be the sum of its members' points.
    double Together(const UserId& user) {
        double sum = 0;
        for (auto& [name, points] : Members(user)) sum += points;
        double score = (*Asked(Elsewhere<GetBoard>{{{user, boards[0]}, 0, 100}}))->you->score;
        EXPECT_EQ(sum, score);
        return score;
    }
    Json duel;
    std::int64_t end = 0;
    std::vector<std::string> boards;
};

TEST_F(DuelCalls, AnAlliancesPointsAreTheSumOfAllItsMembersPoints) {
    auto ana = NewUser("ana"), ben = NewUser("ben");
    Win(ben, "+5");  // ben is in no alliance yet, so these points count for none
    auto owls = NewClan(ana, "Owls", "open");
    ASSERT_EQ("", Word(Joining(*owls, ben)));
    Win(ana, "+7");
    EXPECT_EQ(Together(ana), 7);
    Win(ben, "+40");
    ASSERT_EQ("", Word(RemoveClanMember{{{owls->id, ana}, ben}}));
    Win(ben, "+80");  // as if ben had begun this fight before he was removed
    EXPECT_EQ(Together(ana), 47) << "his earlier points must stay with the alliance";
    EXPECT_EQ(Members(ana)["ben"], 40);
    ASSERT_EQ("", Word(SendClanInvites{{owls->id, ana}, {ben}}));
    ASSERT_EQ("", Word(Joining(*owls, ben)));
    Win(ben, "+20");
    EXPECT_EQ(Together(ana), 67);
    EXPECT_EQ(Members(ben)["ben"], 60);

    std::string machine;
    for (; machine.empty() && now < end; now += 3600)  // waits until a bot has joined and won points
        for (auto& [name, points] : Members(ana))
            if (name != "ana" && name != "ben") machine = name;
    ASSERT_NE(machine, "");
    double before = Together(ana), his = Members(ana)[machine];
    ASSERT_EQ("", Word(RemoveClanMember{{{owls->id, ana}, {"username", machine}}}));
    EXPECT_EQ(RoleOf(*owls, machine), "");
    EXPECT_EQ(Together(ana), before);
    EXPECT_EQ(Members(ana)[machine], his);
}

TEST_F(DuelCalls, AnAllianceGetsANewRivalIfTheOldOneIsDissolved) {
    auto ana = NewUser("ana"), ben = NewUser("ben");
    auto sides = [&](const UserId& user) {
        std::set<std::string> ids;
        auto board = Asked(Elsewhere<GetBoard>{{{user, boards[0]}, 0, 100}});
        EXPECT_TRUE(board && (*board)->you->rank == 1) << board.Error().Message();
        for (auto& row : board ? (*board)->global : List<QV_GameScore>()) ids.insert(row->clanId);
        return ids;
    };
    const std::string owls = NewClan(ana, "Owls", "open")->id, wolves = NewClan(ben, "Wolves", "open")->id;
    Win(ana, "+40");
    ASSERT_EQ(sides(ana), (std::set{owls, wolves})) << "both alliances have just begun";
    ASSERT_EQ("", Word(DeleteClan{{wolves, ben}}));
    const std::string bears = NewClan(ben, "Bears", "open")->id;
    ASSERT_EQ(sides(ana), (std::set{owls, bears}));
    now = end + 3600;
    ASSERT_EQ("", Word(DeleteClan{{bears, ben}}));
    EXPECT_EQ(sides(ana), std::set{owls});
}

TEST_F(DuelCalls, ADuelsResultIsReportedAfterTheClockWasAhead) {
    constexpr std::int64_t Year = 365 * 86400;
    auto ana = NewUser("ana");
    const std::string own = JoinLargest(ana)->id;
    auto isTold = [&] {
        auto news = Asked(GetClanActivities{own, end, 0, 500});
        return std::ranges::any_of(*news, [&](auto& activity) {
            AllianceMessage message = AllianceMessage::Read(activity->tag, "");
            return message.state == eAllianceActivityCustomMessageState::DUEL_OVER &&
                   message.league == duel["league_id"].Text();
        });
    };
    now += Year, isTold(), now -= Year;
    EXPECT_FALSE(isTold());
    now = end + 3600;
    EXPECT_TRUE(isTold());
}

TEST_F(DuelCalls, BotsWithPointsStayUntilTheDuelIsOver) {
    auto ana = NewUser("ana");
    auto largest = JoinLargest(ana);
    std::set<std::string> fighters;
    for (; now < end; now += 2 * 3600) {
        std::set<std::string> members;
        for (auto& member : MembersOf(*largest)) members.insert(member->userName);
        for (const std::string& name : fighters) EXPECT_TRUE(members.contains(name)) << name;
        for (auto& [name, points] : Members(ana))
            if (members.contains(name)) fighters.insert(name);
        Together(ana);
    }
    EXPECT_GT(Members(ana).size(), 10u);
}

TEST_F(DuelCalls, PointsCountTwiceForTheAllianceThatIsBehind) {
    auto ana = NewUser("ana");
    const std::string own = JoinLargest(ana)->id, season = BoardsOf(Running("Season of")).at(0);
    auto points = [&](const std::string& board) {
        std::map<std::string, double> all;
        auto answer = Asked(Elsewhere<GetBoard>{{{ana, board}, 0, 100}});
        for (auto& row : (*answer)->global) all[row->clanId] = row->score;
        return all;
    };
    auto isBehind = [&](std::map<std::string, double>& duel) {
        return std::ranges::any_of(duel, [&](auto& side) { return side.second > duel[own]; });
    };
    std::map<bool, int> wins;
    auto duelBefore = points(boards[0]), seasonBefore = points(season);
    for (now += 3600; now < end; now += 3600) {
        auto duelNow = points(boards[0]), seasonNow = points(season);
        const bool wasBehind = isBehind(duelBefore), isTurned = wasBehind != isBehind(duelNow);
        const double won = seasonNow[own] - seasonBefore[own], counted = duelNow[own] - duelBefore[own];
        if (isTurned) EXPECT_TRUE(counted >= won && counted <= 2 * won) << counted << " of " << won;
        else EXPECT_EQ(counted, wasBehind ? 2 * won : won);
        wins[wasBehind] += won > 0;
        duelBefore = duelNow, seasonBefore = seasonNow;
    }
    // One of the two may be 0, because sometimes one alliance leads from beginning to end.
    EXPECT_GT(wins[true] + wins[false], 0);
}

TEST_F(AllianceCalls, TheRankingOfAlliancesContainsThePlayersOwn) {
    auto ana = NewUser("ana");
    auto wolves = NewClan(ana, "Wolves", "open");
    EXPECT_TRUE(Asked(UpdateProfileScores{ana, "", {{"hp", "1e6"}}}));
    auto board = Asked(GetBoard{{ana, localservice::AllianceBoard}, 0, 20});
    const List<QV_GameScore>& rows = (*board)->global;
    ASSERT_EQ(20u, rows.size());
    EXPECT_EQ(wolves->id, rows[0]->clanId);
    EXPECT_GE(rows[1]->score, rows[2]->score);
    EXPECT_EQ(1, (*board)->you->rank);
}

TEST_F(AllianceCalls, BotsFinishTheLastSetEvenIfNobodyIsOnline) {
    auto ana = NewUser("ana");
    auto largest = JoinLargest(ana);
    TextMap shared;
    ASSERT_EQ("", Read(largest->id, ana, shared));
    const std::string note = "ClearData_:";
    auto end = std::ranges::find_if(shared, [&](auto& entry) { return entry.first.starts_with(note + "31"); });
    ASSERT_NE(end, shared.end());
    const std::string siege = end->first.substr(note.size(), end->first.size() - note.size() - 1);
    const std::int64_t over = std::stoll(end->second);
    const std::int64_t lastLook = over - 4 * 3600;
    for (std::int64_t look : {lastLook, over + 20 * 3600}) {
        now = look;
        ASSERT_EQ("", Read(largest->id, ana, shared));
    }
    int told = 0;
    for (int start = 0; start < 300; start += 100)
        told += int(std::ranges::count_if(*Asked(GetClanActivities{largest->id, 0, start, 100}), [&](auto& activity) {
            return activity->activityType == ActivityType::CLAN_EVENT_END && activity->tag == siege &&
                   activity->creationTimeStamp > lastLook;
        }));
    EXPECT_GT(told, 0);
}

TEST_F(AllianceCalls, ASetHasAMapForTheStrongestPlayerAndOneForTheOthers) {
    auto ana = NewUser("ana");
    auto largest = JoinLargest(ana);
    std::vector<int> first, others;
    for (int level : {12, 30, 45, 66}) {
        ASSERT_TRUE(Asked(UpdateProfileScores{.user = ana, .scores = {{"level", std::to_string(level)}}}));
        now += 5 * 3600;  // time for the bots to open the next set of maps
        TextMap shared;
        ASSERT_EQ("", Read(largest->id, ana, shared));
        auto siege = std::ranges::find_if(
            shared, [](auto& entry) { return entry.first.starts_with("31") && entry.first.ends_with(":"); });
        ASSERT_NE(siege, shared.end());
        auto groups = EventSets::Read(shared, siege->first.substr(0, siege->first.size() - 1), {}).sets.back();
        first.push_back(groups.m_BattleGroupList.at(0).m_mapIndex);
        others.push_back(groups.m_BattleGroupList.at(1).m_mapIndex);
    }
    EXPECT_LT(first[0], 4);
    EXPECT_EQ(std::vector(first.begin() + 1, first.end()), (std::vector{5, 6, 7}));
    EXPECT_EQ(others, std::vector(4, others[0]));
}

TEST_F(AllianceCalls, BotsFightInTheirAlliancesEvents) {
    auto ana = NewUser("ana");
    auto largest = JoinLargest(ana);
    TextMap shared;
    double explored = 0;
    int finished = 0, titans = 0;
    std::string siege;
    for (int visit = 0; visit < 4; ++visit, now += 5 * 3600)  // bots fight between the visits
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
    AllianceMessage begun{eAllianceActivityCustomMessageState::NORMAL_EVENT_START, siege, {}};
    std::int64_t told = 0;
    for (int start = 0; start < 300; start += 100)
        told += std::ranges::count(*Asked(GetClanActivities{largest->id, 0, start, 100}), begun.Tag(),
                                   [](auto& activity) { return activity->tag; });
    EXPECT_EQ(1, told) << "each event must be announced once";
    EXPECT_EQ("E_GROUP_CLAN_PERMISSION_DENIED",
              Asked(UpdateClanSavedData(largest->id, ana, {{siege + ":", "{}"}}, {})).Error().err_str)
        << "a new member doesn't open sets";
    ASSERT_GT(finished, 3);
    EXPECT_GT(explored / finished, 20);
    EXPECT_LT(explored / finished, 85) << "something must be left for the player";
}
