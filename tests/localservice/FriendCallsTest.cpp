// Calls about friends and opponents, and about what others see of a player.
#include <algorithm>
#include <set>

#include "core/CharacterTypes.h"
#include "core/GameClock.h"
#include "localservice/PlayerPages.h"
#include "online/BackendFixture.h"
#include "online/records/ActivityCalls.h"
#include "online/records/BoardCalls.h"
#include "online/records/ChallengeCalls.h"
#include "online/records/FactionCalls.h"
#include "online/records/FriendCalls.h"
#include "online/records/GiftCalls.h"
#include "online/records/GoalCalls.h"
#include "online/records/ItemCalls.h"
#include "online/records/MatchCalls.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/SavedDataCalls.h"
#include "online/records/ScoreCalls.h"
#include "online/records/SearchCalls.h"
#include "online/records/SocialCalls.h"
#include "online/records/WalletCalls.h"
#include "platform/manager/PlayerKey.h"
#include "progression/PlayerProfileData.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"

class FriendCalls : public BackendFixture {
protected:
    static std::vector<std::string> FriendsOf(const UserId& user) {
        std::vector<std::string> names;
        auto page = Asked(GetFriendList{user, "all", 0, 100});
        EXPECT_TRUE(page) << page.Error().Message();
        for (auto& one : page->friends) names.push_back(one->userName);
        return names;
    }
    static List<QV_FriendRequest> RequestsFor(const UserId& user) {
        return Asked(GetPendingFriendRequests{user})->requests;
    }
    static int AskBy(const UserId& asker, const UserId& other) {
        return Asked(SendFriendRequests{asker, {other}})->found;
    }
    static auto Reply(const UserId& user, const QV_FriendRequest& request, const char* reply) {
        return Asked(ReplyFriendRequest{user, request.id, {{"username", request.userName}}, reply});
    }
    static bool HasNews(const UserId& user, OBMsgType type) {
        return std::ranges::any_of(Mail(user), [type](auto& message) {  // each notice names the user who caused it
            return message.type == type && engine::FromJson<Ptr<QV_User>>(message.from());
        });
    }
    // A service that several players' games share.
    void StartSharedService() {
        Http::Close();
        service = std::make_unique<LocalService>(
            LocalService::Options{.gameName = "GAME", .isShared = true, .clock = [this] { return now; }});
        Point(service->BackendUrl());
    }
    using Names = std::vector<std::string>;
};

TEST_F(FriendCalls, TwoPlayersWhoSearchAtOnceGetDifferentOpponents) {
    auto found = [](const UserId& user) {
        std::string names;
        auto answer = Asked(GetOpponents{.user = user, .query = {{"target_field", "x1"}}});
        for (auto& one : answer->data) names += one->userName + " ";
        return names;
    };
    EXPECT_NE(found(NewUser("ana")), found(NewUser("ben")));
}

TEST_F(FriendCalls, RivalsHaveReachedTheLevelThatOpensTheirMode) {
    constexpr int RivalsOpen = 5;
    auto ana = NewUser("ana");
    ASSERT_TRUE(Asked(UpdateProfileScores{.user = ana, .scores = {{"level", std::to_string(RivalsOpen)}}}));
    for (int times = 0; times < 10; ++times, now += 60) {
        auto answer = Asked(GetOpponents{.user = ana, .query = {{"rule_set", "rivals"}, {"target_field", "x7"}}});
        ASSERT_EQ(answer->data.size(), 5u);
        for (auto& one : answer->data) EXPECT_GE(one->profileScores->level, RivalsOpen) << one->userName;
    }
}

TEST_F(FriendCalls, OpponentsHaveThePlayersLevelAndSuitableRobots) {
    auto ana = NewUser("ana");
    std::set<std::string> met;
    for (int level : {6, 40, 70}) {
        ASSERT_TRUE(Asked(UpdateProfileScores{.user = ana, .scores = {{"level", std::to_string(level)}}}));
        for (int times = 0; times < 10; ++times) {
            now += 60;
            auto answer = Asked(GetOpponents{.user = ana, .query = {{"target_field", "x1"}}});
            ASSERT_EQ(answer->data.size(), 5u);
            for (auto& one : answer->data) {
                PlayerProfileData page;
                page.Load(one->extras);
                EXPECT_NEAR(one->profileScores->level, level, level == 6 ? 2 : 5) << one->userName;
                EXPECT_EQ(page.playerLevel, one->profileScores->level) << one->userName;
                ASSERT_TRUE(page.GetTopCharacters(1)[0]) << one->userName;
                float best = page.GetTopCharacters(1)[0]->CharacterRating();
                EXPECT_GT(best, level == 70 ? 3600 : level == 40 ? 3000 : 180) << one->userName << " at " << level;
                EXPECT_LT(best, level == 6 ? 1500 : 5000) << one->userName << " at " << level;
                met.insert(one->userName);
            }
        }
    }
    EXPECT_LT(met.size(), 40u) << "he must meet some opponents again";
}

TEST_F(FriendCalls, FriendRequestsCanBeAcceptedAndRefused) {
    auto ana = NewUser("ana"), ben = NewUser("ben"), eve = NewUser("eve");
    EXPECT_EQ(AskBy(ana, ben), 1);
    EXPECT_EQ(AskBy(ana, ben), 0) << "ben has a request already";
    EXPECT_EQ(AskBy(ana, ana), 0);
    List<QV_User> asked = Asked(GetPendingFriendRequests{ana})->asked;
    ASSERT_EQ(asked.size(), 1u);
    EXPECT_EQ(asked[0]->userName, "ben");
    EXPECT_TRUE(HasNews(ben, OBMsgType::MSG_TYPE_FRIEND_REQUEST));
    List<QV_FriendRequest> requests = RequestsFor(ben);
    ASSERT_EQ(requests.size(), 1u);
    EXPECT_EQ(requests[0]->userName, "ana");
    GameClock::SetServer(now + 6 * 86400);
    EXPECT_TRUE(requests[0]->IsOpen());
    GameClock::SetServer(now + 8 * 86400);
    EXPECT_FALSE(requests[0]->IsOpen());
    EXPECT_TRUE(Reply(eve, *requests[0], "accept").IsRefused()) << "the request isn't for eve";
    ASSERT_TRUE(Reply(ben, *requests[0], "accept"));
    EXPECT_EQ(FriendsOf(ana), Names{"ben"});
    EXPECT_EQ(FriendsOf(ben), Names{"ana"});
    EXPECT_TRUE(HasNews(ana, OBMsgType::MSG_TYPE_USER_ACTION)) << "ana must be notified";
    EXPECT_TRUE(RequestsFor(ben).empty());

    EXPECT_EQ(AskBy(eve, ana), 1);
    ASSERT_TRUE(Reply(ana, *RequestsFor(ana)[0], "deny"));
    EXPECT_TRUE(FriendsOf(eve).empty());
    EXPECT_FALSE(HasNews(eve, OBMsgType::MSG_TYPE_USER_ACTION)) << "a refusal must not be reported";

    EXPECT_EQ(AskBy(ben, eve) + AskBy(eve, ben), 2);  // two players who ask each other become friends
    EXPECT_EQ(FriendsOf(eve), Names{"ben"});
    ASSERT_TRUE(Asked(Unfriend{ana, true, {{"username", "ben"}}}));
    EXPECT_TRUE(FriendsOf(ana).empty());
    EXPECT_EQ(FriendsOf(ben), Names{"eve"});

    EXPECT_EQ(AskBy(ana, ben), 1);
    now += 8 * 86400;
    EXPECT_TRUE(RequestsFor(ben).empty()) << "a request must expire after a week";
    EXPECT_EQ(AskBy(ana, ben), 1);
}

TEST_F(FriendCalls, AnInvitationCodeMakesTwoPlayersFriends) {
    auto ana = NewUser("ana"), ben = NewUser("ben");
    std::string code = Asked(InviteUsers{ana})->code.value_or("");
    ASSERT_TRUE(TrackInvite::IsCode(code));
    EXPECT_EQ(Asked(InviteUsers{ana})->code, code);
    EXPECT_EQ(Asked(TrackInvite{code, ana}).Error().err_str, "E_OWN_INVITE");
    EXPECT_EQ(Asked(TrackInvite{"F-NOBODY", ben}).Error().err_str, "E_NO_INVITE");
    EXPECT_EQ(Asked(TrackInvite{code, ben})->username, "ana") << "the name of the player whose code it is";
    EXPECT_EQ(Asked(TrackInvite{code, ben}).Error().err_str, "E_FRIENDS_ALREADY");
    EXPECT_EQ(FriendsOf(ana), Names{"ben"});
}

TEST_F(FriendCalls, FriendsCanReadAPlayersActivities) {
    auto ana = NewUser("ana"), ben = NewUser("ben");
    AskBy(ana, ben), AskBy(ben, ana);
    ASSERT_TRUE(Asked(PostActivity{ana, "robot_won", {{"robot", "Tavro"}, {"rarity", "STAR_2"}}}));
    for (const char* level : {"9", "10"}) {
        now += 60;
        ASSERT_TRUE(Asked(PostActivity{ana, "level_reached", {{"level", level}}}));
    }
    ASSERT_TRUE(Asked(PostActivity{ana, "secret", {}, "user"}));
    auto news = Asked(GetActivityInbox{{ben}})->activities;
    ASSERT_EQ(news.size(), 2u) << "only the highest level must be listed";
    EXPECT_EQ(news[0]->type, "LEVEL_REACHED");
    EXPECT_EQ(news[0]->data["level"], "10") << "the newest must come first";
    EXPECT_EQ(news[0]->creator->userName, "ana");
    EXPECT_TRUE(Asked(GetActivityInbox{{ana}})->activities.empty());
}

// Bots that a player has fought sometimes ask to be friends. After some days he has a few friends, but not too many.
TEST_F(FriendCalls, BotsAnswerFriendRequestsAndSometimesSendThem) {
    auto ana = NewUser("ana");
    EXPECT_TRUE(RequestsFor(ana).empty());
    SearchProfiles search;
    search.query = {"username~=Bot_0"};
    auto bots = Asked(search)->profiles;
    ASSERT_GT(bots.size(), 8u);
    auto isOwn = [](const auto& users) {
        return std::ranges::all_of(users, [](auto& each) { return each->user->bIsBot; });
    };
    std::size_t most = 0;
    for (int day = 0; day < 12; ++day) {
        Elsewhere<SendSession> fight;
        fight.user = ana, fight.result = "win";
        fight.oppn.mode = "username", fight.oppn.id = bots[std::size_t(day % 8)]->userName;
        Asked(fight);
        for (int hour = 0; hour < 24; hour += 3, now += 3 * 3600) {
            Mail(ana);
            List<QV_FriendRequest> requests = RequestsFor(ana);
            EXPECT_LE(requests.size(), 1u);
            EXPECT_TRUE(isOwn(requests));
            EXPECT_TRUE(requests.empty() || day > 0) << "bots must not ask on the first day";
            for (auto& request : requests) Reply(ana, *request, "accept");
        }
        most = FriendsOf(ana).size();
        EXPECT_TRUE(most >= 2 || day < 7);
    }
    EXPECT_LE(most, 5u);
    for (auto& bot : bots) AskBy(ana, {"username", bot->userName});
    EXPECT_EQ(FriendsOf(ana).size(), most);
    now += 900;
    Mail(ana);
    EXPECT_GT(FriendsOf(ana).size(), most) << "some bots must have answered";
}

TEST_F(FriendCalls, AfterAnAbsenceThePlayerFindsHisFriendsGifts) {
    constexpr std::int64_t Day = 86400;
    auto ana = NewUser("ana");
    ASSERT_EQ(AskBy(ana, {"username", "Bot_03"}), 1);
    now += 9 * Day;
    Mail(ana);
    ASSERT_EQ(FriendsOf(ana), Names{"Bot_03"}) << "the first friend request must be accepted";
    Elsewhere<SendGiftRequests> wish;
    wish.user = ana, wish.items = {{.item = {(*Asked(GetCatalogue{}))[0].id, 3, ""}}};
    wish.expiry = 8 * 3600, wish.request_from = "friends";
    bool hasGot = false;
    for (int night = 0; night < 20 && !hasGot; ++night) {  // sometimes the bot gives nothing
        ASSERT_TRUE(Asked(wish));
        now += Day;
        Mail(ana);
        hasGot = !Asked(GetInventory{ana})->empty();
    }
    EXPECT_TRUE(hasGot);
}

// A gift lies in the player's inventory on the service until his game takes it.
TEST_F(FriendCalls, EachFriendGivesAnItemOnceEvenIfAnAnswerIsLost) {
    auto ana = NewUser("ana"), ben = NewUser("ben"), eve = NewUser("eve");
    AskBy(ana, ben), AskBy(ben, ana);
    auto kit = (*Asked(GetCatalogue{}))[0];
    auto held = [&] {
        auto items = Asked(GetInventory{ana});
        return items->empty() ? 0 : int((*items)[0].quantity);
    };
    Elsewhere<SendGiftRequests> wish;
    wish.user = ana, wish.items = {{.item = {kit.id, 2, ""}}}, wish.expiry = 3600, wish.request_from = "friends";
    ASSERT_TRUE(Asked(wish));
    EXPECT_TRUE(Asked(wish).IsRefused()) << "only one request at a time";
    EXPECT_TRUE(HasNews(ben, OBMsgType::MSG_TYPE_GIFT_REQUEST_RECEIVED));
    EXPECT_TRUE(Asked(GetPendingGiftRequests{eve})->requests.empty());
    auto wishes = Asked(GetPendingGiftRequests{ben})->requests;
    ASSERT_EQ(wishes.size(), 1u);
    EXPECT_EQ(wishes[0]->itemId, kit.id);

    auto giving = [&](const UserId& giver) {
        Elsewhere<ReplyItemRequest> gift;
        gift.user = giver, gift.request_id = wishes[0]->id;
        return gift;
    };
    EXPECT_TRUE(Asked(giving(eve)).IsRefused()) << "eve is no friend";
    now += 3600 + 20;  // a request can still be answered some seconds after its end
    for (int times = 0; times < 3; ++times) EXPECT_TRUE(Asked(giving(ben), "the same present"));
    EXPECT_TRUE(Asked(giving(ben), "another").IsRefused());
    EXPECT_EQ(held(), 1);
    EXPECT_TRUE(Asked(GetPendingGiftRequests{ben})->requests.empty());

    Elsewhere<SendGifts> present;
    present.user = eve, present.items = {{.item = {kit.id, 1, ""}}}, present.to = {ana};
    for (int times = 0; times < 2; ++times) EXPECT_TRUE(Asked(present, "from eve"));
    EXPECT_EQ(held(), 2);
    EXPECT_TRUE(HasNews(ana, OBMsgType::MSG_TYPE_GIFT_RECEIVED));
    auto givenBy = [&](const UserId& giver) {
        const int before = held();
        present.user = giver;
        while (Asked(present)) {
        }
        return held() - before;
    };
    EXPECT_EQ(givenBy(eve), 19);
    EXPECT_EQ(givenBy(NewUser("fay")), 0) << "all strangers together can only give so much a day";
    EXPECT_EQ(givenBy(ben), 50) << "a friend can give more";
    now += 86400;
    EXPECT_EQ(givenBy(ben), 28) << "only 99 of an item may wait for a player";
}

// The clock of a machine with an empty battery begins in 1970.
TEST_F(FriendCalls, AChallengeSurvivesAnEveningWithAWrongClock) {
    auto ana = NewUser("ana"), ben = NewUser("ben");
    Elsewhere<SendChallenge> challenge;
    challenge.user = ana, challenge.other = {{"username", "ben"}}, challenge.score = 500;
    ASSERT_TRUE(Asked(challenge));
    const std::int64_t today = std::exchange(now, 600);
    EXPECT_EQ(Asked(GetChallenges{ben})->sessions.size(), 1u);
    now = today + 3600;
    ASSERT_EQ(Asked(GetChallenges{ben})->sessions.size(), 1u);
    EXPECT_EQ(Asked(GetChallenges{ben})->sessions[0]->result, "");
}

TEST_F(FriendCalls, TheBetterScoreWinsAChallenge) {
    auto ana = NewUser("ana"), ben = NewUser("ben"), eve = NewUser("eve");
    auto challenge = [](const UserId& from, const UserId& to, double score) {
        Elsewhere<SendChallenge> call;
        call.user = from, call.score = score;
        call.other.mode = to.mode, call.other.id = to.id;
        return Asked(call);
    };
    auto answer = [](const UserId& from, const QV_Challenge& to, double score) {
        Elsewhere<ReplyChallenge> call;
        call.user = from, call.score = score, call.sess_id = to.id;
        call.other.mode = "username", call.other.id = to.userName;
        return Asked(call);
    };
    auto begin = [](const UserId& from, const QV_Challenge& to) {
        return Asked(Elsewhere<JoinSession>{{to.id, from}});
    };
    auto seenBy = [](const UserId& user) { return Asked(GetChallenges{user})->sessions; };
    ASSERT_TRUE(challenge(ana, ben, 1240));
    EXPECT_TRUE(challenge(ana, ben, 900).IsRefused()) << "only one challenge at a time";
    EXPECT_TRUE(HasNews(ben, OBMsgType::MSG_TYPE_NEW_CHALLENGE));
    ASSERT_EQ(seenBy(ben).size(), 1u);
    EXPECT_EQ(seenBy(ben)[0]->theirs, 1240);
    EXPECT_TRUE(answer(eve, *seenBy(ben)[0], 5000).IsRefused());
    EXPECT_TRUE(answer(ana, *seenBy(ben)[0], 5000).IsRefused());
    ASSERT_TRUE(answer(ben, *seenBy(ben)[0], 1385));
    EXPECT_TRUE(answer(ben, *seenBy(ben)[0], 2000).IsRefused()) << "the challenge is over";
    EXPECT_EQ(seenBy(ben)[0]->result, "win");
    EXPECT_EQ(seenBy(ana)[0]->result, "loss");
    EXPECT_EQ(seenBy(ana)[0]->theirs, 1385);
    auto duels = [](const UserId& user) { return (*Asked(GetProfile{user}))->profileScores; };
    EXPECT_EQ(duels(ben)->wins, 1);
    EXPECT_EQ(duels(ana)->losses, 1);
    EXPECT_TRUE(HasNews(ana, OBMsgType::MSG_TYPE_CHALLENGE_REPLY));
    ASSERT_TRUE(Asked(UpdateProfile{ana, {{"firstName", "Ana"}, {"username", "anna"}, {"display_name", "Default"}}}));
    ana.id = "anna";
    EXPECT_EQ(Asked(GetActivityOutbox{ben})->activities[0]->data.at("name"), "anna") << "must have her present name";
    Elsewhere<CloseSession> close;
    close.sess_id = seenBy(ana)[0]->id, close.user = ana;
    ASSERT_TRUE(Asked(close));
    EXPECT_TRUE(seenBy(ana).empty());
    EXPECT_EQ(seenBy(ben).size(), 1u);

    ASSERT_TRUE(challenge(eve, ben, 700));
    ASSERT_TRUE(challenge(ben, eve, 800)) << "two players may challenge each other at the same time";
    EXPECT_TRUE(challenge(ben, eve, 900).IsRefused());
    auto ofBoth = seenBy(eve);
    ASSERT_EQ(ofBoth.size(), 2u);
    auto &hers = *ofBoth[ofBoth[0]->isMine ? 0 : 1], &his = *ofBoth[ofBoth[0]->isMine ? 1 : 0];
    EXPECT_TRUE(hers.result.empty() && his.result.empty()) << "no points must be revealed";
    now = his.endsAt - 1;
    ASSERT_EQ(seenBy(eve).size(), 2u);
    ASSERT_TRUE(begin(eve, his) && begin(ben, hers));
    auto endOfHis = [&](const UserId& reader) {
        const auto all = seenBy(reader);
        return (*std::ranges::find(all, his.id, [](auto& one) { return one->id; }))->endsAt;
    };
    const std::int64_t end = endOfHis(eve);
    now += 200;
    EXPECT_TRUE(begin(eve, his)) << "he may begin again after an accident";
    EXPECT_EQ(endOfHis(eve), end + 1) << "beginning again must not give more time";
    EXPECT_EQ(endOfHis(ben), endOfHis(eve)) << "both must see the same end";
    ASSERT_TRUE(answer(eve, his, 801)) << "an answer that began in time must count";
    ASSERT_TRUE(answer(ben, hers, 699));
    for (auto& one : seenBy(eve)) EXPECT_EQ(one->result, "win") << one->isMine;

    ASSERT_TRUE(challenge(ana, ben, 600));
    close.sess_id = seenBy(ana)[0]->id, close.user = ben;
    ASSERT_TRUE(Asked(close));
    EXPECT_TRUE(HasNews(ana, OBMsgType::MSG_TYPE_SESSION_CLOSED));
    auto readsWhy = [&](const char* why) {  // ana sees the result of a challenge until she closes it
        auto hers = seenBy(ana);
        close.user = ana, close.sess_id = hers.size() == 1 ? hers[0]->id : "";
        return hers.size() == 1 && hers[0]->result == why && Asked(close) && seenBy(ana).empty();
    };
    EXPECT_TRUE(readsWhy("declined"));

    ASSERT_TRUE(challenge(ana, eve, 500));
    const QV_Challenge missed = *seenBy(ana).at(0);
    now += 86400;
    EXPECT_TRUE(begin(eve, missed).IsRefused()) << "it is too late";
    now += 20 * 86400;  // nobody was online
    EXPECT_TRUE(readsWhy("closed"));
    for (const UserId& one : {ana, eve}) EXPECT_TRUE(HasNews(one, OBMsgType::MSG_TYPE_SESSION_CLOSED)) << one.id;
    auto known = seenBy(eve);
    ASSERT_EQ(known.size(), 3u) << "results must wait until she has seen them";
    auto late = std::ranges::find(known, "late", [](auto& one) { return one->result; });
    ASSERT_NE(late, known.end()) << "she hasn't seen this one yet";
    EXPECT_EQ((*late)->theirs, 500);
    close.user = eve, close.sess_id = (*late)->id;
    EXPECT_TRUE(Asked(close) && seenBy(eve).size() == 2);

    ASSERT_TRUE(challenge(ana, {"username", "Bot_03"}, 1000));
    EXPECT_EQ(seenBy(ana)[0]->theirs, 0) << "must not be shown before its time";
    while (!Mail(ana).empty()) continue;
    now += 9 * 3600;
    EXPECT_GT(seenBy(ana)[0]->theirs, 0);
    EXPECT_FALSE(seenBy(ana)[0]->result.empty());
    auto told = Mail(ana);
    auto reply = std::ranges::find(told, OBMsgType::MSG_TYPE_CHALLENGE_REPLY, &OBNotificationMessage::type);
    ASSERT_NE(reply, told.end());
    EXPECT_LT(reply->custom()["timestamp"].Long(), now - 4 * 3600)
        << "the result must have the evening's time, whenever she looks";
}

TEST_F(FriendCalls, EveryRobotOfABotExistsInTheCatalogue) {
    const CharMasterCollection& all = CharMasterCollection::Instance();
    for (auto& robot : all.m_CharCollection)
        for (int stars = 1; stars <= 4; ++stars) {
            std::string extras = fmt::format("1`9`1`0`{}|STAR_{}|0|1|1|0`", NameOf(robot->m_eNames), stars);
            for (const SquadInfo& shown : localservice::RobotsOf({.attribs = Json::Object({{"extras", extras}})}))
                EXPECT_TRUE(all.GetCharacter(shown.ID, shown.Rarity)) << extras;
        }
}

TEST_F(FriendCalls, APlayersAchievementsAreVisibleToOthers) {
    auto ana = NewUser("ana");
    auto kinds = Asked(GetAchievements{});
    ASSERT_TRUE(kinds && kinds->size() > 3);
    const QV_Achievement& kind = kinds->front();
    ASSERT_GT(kind.total_goals, 2);
    ReportAchievements reached{ana, {kind.goals[0].description, kind.goals[1].description, "Nonsense9"}};
    for (int times = 0; times < 2; ++times) ASSERT_TRUE(Asked(reached));
    auto his = Asked(GetUserAchievements{ana});
    EXPECT_EQ(his->front().completed_goals.size(), 2u);
    EXPECT_DOUBLE_EQ(his->front().completion, 200.0 / kind.total_goals);
    EXPECT_EQ(his->front().next_goal->description, kind.goals[2].description);
    EXPECT_EQ(his->back().completion, 0);
}

TEST_F(FriendCalls, ARepeatedRequestDoesNotCountAQuestTwice) {
    auto ana = NewUser("ana");
    std::vector<QV_Quest> quests;
    for (int day = 0; day < 14 && quests.empty(); ++day, now += 86400) quests = *Asked(GetQuests{});
    ASSERT_FALSE(quests.empty());
    EXPECT_FALSE(quests[0].criteria.empty());
    const std::string& id = quests[0].id;
    for (double tasks : {2, 3, 2}) ASSERT_TRUE(Asked(ReportQuestProgress{id, ana, tasks}));
    for (int times = 0; times < 2; ++times) ASSERT_TRUE(Asked(UpdateQuestStatus{id, ana, "complete"}));
    EXPECT_TRUE(Asked(UpdateQuestStatus{id, ana, "Complete"}).IsRefused());
    EXPECT_TRUE(Asked(UpdateQuestStatus{"1", ana, "complete"}).IsRefused());
    auto his = Asked(GetUserQuests{ana, "complete"});
    ASSERT_EQ(his->size(), 1u);
    EXPECT_EQ(his->front().completion_count, 1);
    EXPECT_EQ(*his->front().progress.Find("tasks"), 3);
    EXPECT_TRUE(Asked(GetUserQuests{ana, "active"})->empty());
    auto doneByBot = [] { return *Asked(GetUserQuests{{"username", "Bot_07"}})->at(0).progress.Find("tasks"); };
    const double before = doneByBot();

    // The developers remove the quest from the calendar, which is empty now.
    const std::string offered = TestFolder() + "/offered";
    ASSERT_TRUE(Files::WriteWhole(offered + "/events.json", "[]"));
    StartService(offered);
    Point(service->BackendUrl());
    his = Asked(GetUserQuests{ana, "complete"});
    ASSERT_TRUE(his && his->size() == 1u);
    EXPECT_EQ(*his->front().progress.Find("tasks"), 3);
    EXPECT_EQ(doneByBot(), before) << "the pages of bots must not change";
}

TEST_F(FriendCalls, APlayerBelongsToOneFactionAtATime) {
    auto ana = NewUser("ana");
    auto members = [](std::size_t which) { return (*Asked(GetFactions{}))[which]->member_count; };
    auto factions = *Asked(GetFactions{});
    ASSERT_GE(factions.size(), 2u);
    int first = members(0), second = members(1);
    EXPECT_GT(first, 0) << "bots must belong to it";
    for (int times = 0; times < 2; ++times) ASSERT_TRUE(Asked(JoinFaction{factions[0]->id, ana}));
    EXPECT_EQ(members(0), first + 1);
    ASSERT_TRUE(Asked(JoinFaction{factions[1]->id, ana}));
    EXPECT_EQ(members(0), first);
    EXPECT_EQ(members(1), second + 1);
    ASSERT_TRUE(Asked(PostActivity{ana, "level_reached", {{"level", "5"}}}));
    auto news = Asked(GetFactionActivities{factions[1]->id})->activities;
    ASSERT_GT(news.size(), 3u) << "other members must be active, too";
    EXPECT_EQ(news[0]->creator->userName, "ana");
    for (std::size_t i = 1; i < news.size(); ++i) {
        PlayerProfileData page;
        page.Load(news[i]->creator->extras);
        EXPECT_TRUE(std::ranges::any_of(page.GetTopCharacters(page.totalNumberOfHeroes), [&](auto& robot) {
            return robot && NameOf(robot->m_character->m_eNames) == news[i]->data["robot"];
        })) << "the found robot must be on the bot's page";
        EXPECT_GT(news[i]->creationTimeStamp, now - 2 * 86400);
    }
    EXPECT_TRUE(Asked(LeaveFaction{factions[0]->id, ana}).IsRefused());
    ASSERT_TRUE(Asked(LeaveFaction{factions[1]->id, ana}));
    EXPECT_EQ(members(1), second);
}

TEST_F(FriendCalls, TheLobbyListsPlayersOfASimilarLevel) {
    auto ana = NewUser("ana"), ben = NewUser("ben");
    AskBy(ana, ben), AskBy(ben, ana);
    ASSERT_TRUE(Asked(UpdateProfileScores{.user = ana, .scores = {{"level", "12"}}}));
    auto near = Asked(FindOpponents{.user = ana, .delta = 2, .limit = 100});
    ASSERT_FALSE(near->all.data.empty());
    int last = 0;
    for (auto& other : near->all.data) {
        int distance = std::abs(other->profileScores->level - 12);
        EXPECT_LE(distance, 2);
        EXPECT_GE(distance, last);
        last = distance;
    }
    ASSERT_EQ(near->friends.data.size(), 1u);
    EXPECT_EQ(near->friends.data[0]->userName, "ben");
}

TEST_F(FriendCalls, NoGameCanActForAnotherPlayer) {
    StartSharedService();
    PlayerKey::SetForTests("ana's game");
    auto ana = NewUser("ana");
    PlayerKey::SetForTests("ben's game");
    auto ben = NewUser("ben");
    auto word = [](const auto& call) { return Asked(call).Error().err_str; };
    const std::string No = "E_NOT_YOURS";
    EXPECT_EQ(No, word(SendFriendRequests{ana, {ben}}));
    EXPECT_EQ(No, word(GetPendingFriendRequests{ana}));
    EXPECT_EQ(No, word(GetNotices{ana, 50})) << "reading her notices would delete them";
    EXPECT_EQ(No, word(InviteUsers{ana}));
    EXPECT_EQ(No, word(LoginProfile{ana}));
    EXPECT_EQ(No, word(Elsewhere<UpdateProfile>{{ana, {{"username", "ben's now"}}}}));
    EXPECT_EQ(No, word(SendFriendRequests{{"username", "Bot_03"}, {ben}}));
    EXPECT_EQ(No, word(GetSavedData{ana}));
    EXPECT_EQ(No, word(GetSavedData{ana, {"summary", "gameData"}}));
    EXPECT_NE(No, word(GetSavedData{ana, {"summary"}})) << "her robots are readable, for a fight against them";
    EXPECT_EQ(No, word(Elsewhere<UpdateSavedData>{{ana, TextMap{{"gameData", "nothing"}}}}));
    EXPECT_EQ(No, word(Elsewhere<UpdateSavedData>{
                      {ana, TextMap{{"#OLH#|#Private|0|ben|1|1", "hello"}, {"gameData", "nothing"}}}}));
    const std::string hello = fmt::format("0<ben<ben<ana<ana<hello<{}<ben|1|1<", now);
    EXPECT_EQ("", word(Elsewhere<UpdateSavedData>{{ana, TextMap{{"#OLH#|#Private|0|ben|1|1", hello}}}}))
        << "others may leave her a message";
    EXPECT_EQ(No, word(Elsewhere<UpdateSavedData>{{ana, TextMap{{"#OLH#|#Private|0|ben|1|1", ""}}}}))
        << "the message must stay until she reads it";
    EXPECT_EQ(No, word(TrackInvite{"F-ABCDEFGH", ana}));
    EXPECT_EQ(No, word(ClearBoard{}));
    auto account = Asked(CreateSocial{"Ben Volt", "a long one"});
    ASSERT_TRUE(account);
    PlayerKey::SetForTests("ana's game");
    EXPECT_EQ(No, word(CreateProfile{{"username", "trap"}, {{"fbid", account->id}}}))
        << "her machine would open that profile";
    PlayerKey::SetForTests("ben's game");
    EXPECT_EQ("", word(SendFriendRequests{ben, {ana}}));
    auto seen = Asked(GetProfile::Of("ana"));
    ASSERT_TRUE(seen) << "profiles are public";
    EXPECT_FALSE((*seen)->attributes.contains("device_id")) << "her device's id isn't public";
    PlayerKey::SetForTests("ana's game");
    EXPECT_EQ(RequestsFor(ana).size(), 1u);
    PlayerKey::SetForTests("");
}

// Ana's program may end before it gets the answer, and repeat the call later.
TEST_F(FriendCalls, ARepeatedPaymentIsCreditedOnceDespiteManyCallsByOthers) {
    StartSharedService();
    PlayerKey::SetForTests("ana's game");
    auto ana = NewUser("ana");
    auto credit = [&] { return Asked(Elsewhere<CreditWallet>{{ana, {{"currency_2", 10}}}}, "the same"); };
    ASSERT_TRUE(credit());
    PlayerKey::SetForTests("ben's game");
    auto ben = NewUser("ben");
    for (int i = 0; i < 2000; ++i) ASSERT_TRUE(Asked(Elsewhere<CreditWallet>{{ben, {{"currency_2", 1}}}}));
    PlayerKey::SetForTests("ana's game");
    ASSERT_TRUE(credit());
    EXPECT_EQ(Asked(GetWallet{ana})->GetValue("currency_2"), 10);
    PlayerKey::SetForTests("");
}

// After a player has signed in to a social account on a new machine, that machine can open the linked profile.
TEST_F(FriendCalls, ASocialAccountOpensTheProfileOnAnotherMachine) {
    StartSharedService();
    PlayerKey::SetForTests("at home");
    auto ana = NewUser("ana");
    auto account = Asked(CreateSocial{"Ana Volt", "a long one"});
    ASSERT_TRUE(account && Asked(UpdateToken{{"fb", account->id}, account->token}));
    EXPECT_TRUE(Asked(CreateSocial{"ana volt", "another one"}).IsRefused()) << "the name is taken";
    ASSERT_TRUE(Asked(Elsewhere<UpdateProfile>{{ana, {{"fbid", account->id}}}}));

    PlayerKey::SetForTests("on the road");
    auto thief = NewUser("thief");
    EXPECT_TRUE(Asked(LoginProfile{ana}).IsRefused());
    EXPECT_TRUE(Asked(Elsewhere<UpdateProfile>{{thief, {{"fbid", account->id}}}}).IsRefused());
    EXPECT_TRUE(Asked(SignInSocial{"Ana Volt", "a wrong one"}).IsRefused());
    auto again = Asked(SignInSocial{"Ana Volt", "a long one"});
    ASSERT_TRUE(again);
    EXPECT_EQ(again->id, account->id);
    ASSERT_TRUE(Asked(UpdateToken{{"fb", again->id}, again->token}));
    EXPECT_TRUE(Asked(LoginProfile{ana}));

    // Ana signs out, and this machine's key is removed.
    ASSERT_TRUE(Asked(LeaveSocial{{"fb", again->id}, again->token, true}));
    EXPECT_TRUE(Asked(LoginProfile{ana}).IsRefused());
    EXPECT_TRUE(Asked(Elsewhere<UpdateProfile>{{thief, {{"fbid", account->id}}}}).IsRefused());
    PlayerKey::SetForTests("at home");
    EXPECT_TRUE(Asked(LoginProfile{ana}));
    ASSERT_TRUE(Asked(LeaveSocial{{"fb", account->id}, account->token, true}));
    PlayerKey::SetForTests("somebody");
    EXPECT_TRUE(Asked(LoginProfile{ana}).IsRefused()) << "without a key, nobody may use the account";
    PlayerKey::SetForTests("");
}

TEST_F(FriendCalls, NewPlayersGetNoNumbersOfOthersIfADamagedFileHasLostTheCounters) {
    auto ana = NewUser("ana");
    const std::string number = (*Asked(GetProfile::Of("ana")))->ob_id;
    auto account = Asked(CreateSocial{"Ana Volt", "a long one"});
    ASSERT_TRUE(account && Asked(UpdateToken{{"fb", account->id}, account->token}));
    ASSERT_TRUE(Asked(UpdateProfile{ana, {{"fbid", account->id}}}));
    StartService();  // a restart writes the service's file anew, with each document on a line of its own
    Http::Close();
    service.reset();
    const std::string file = TestFolder() + "/service.jsonl";
    std::string left;
    for (const std::string& line : engine::Split(*Files::Read(file), '\n'))
        if (!line.starts_with("{\"next") && !line.starts_with("{\"#lines") && !line.starts_with("{\"network/"))
            left += line + "\n";
    ASSERT_TRUE(Files::WriteWhole(file, left));
    StartService();
    Point(service->BackendUrl());
    NewUser("ben");
    EXPECT_NE((*Asked(GetProfile::Of("ben")))->ob_id, number);
    EXPECT_EQ((*Asked(GetProfile::Of("ana")))->ob_id, number);
    auto bens = Asked(CreateSocial{"Ben Volt", "a long one"});
    ASSERT_TRUE(bens);
    EXPECT_TRUE(Asked(SearchProfiles::Where({{"fbid", bens->id}}))->profiles.empty()) << "it would open ana's profile";
}

// Names of profiles, social accounts and display names must differ between players.
TEST_F(FriendCalls, EachNameBelongsToOnePlayer) {
    StartSharedService();
    PlayerKey::SetForTests("timo's game");
    auto timo = NewUser("Timo");
    PlayerKey::SetForTests("olga's game");
    auto olga = NewUser("Olga");
    auto isFree = [&](const std::string& name) {
        std::string free;
        if (Asked(Elsewhere<UpdateProfile>{{olga, {{"display_name", "FirstName"}, {"first_name", name}}}}))
            free += "shown ";
        if (Asked(CreateProfile{{"username", name}, {}})) free += "profile ";
        if (Asked(Elsewhere<UpdateProfile>{{olga, {{"username", name}}}})) free += "renamed ";
        if (Asked(CreateSocial{name, "a long one"})) free += "account ";
        return free;
    };
    EXPECT_EQ(isFree("timo"), "");
    PlayerKey::SetForTests("timo's game");
    EXPECT_TRUE(Asked(CreateSocial{"Timo", "a long one"})) << "it is his own name";
    ASSERT_TRUE(Asked(CreateSocial{"Tim Volt", "a long one"}));
    ASSERT_TRUE(Asked(Elsewhere<UpdateProfile>{{timo, {{"display_name", "FirstName"}, {"first_name", "Tim Watt"}}}}));
    PlayerKey::SetForTests("olga's game");
    for (const char* name : {"TIMO", "tim volt", "tim watt"}) EXPECT_EQ(isFree(name), "") << name;
    EXPECT_EQ(isFree("Olga_Volt"), "shown renamed account ") << "everything except a second profile";
    PlayerKey::SetForTests("");
}

// A fight takes minutes. The opponent may have changed his name before he is notified.
TEST_F(FriendCalls, APlayerCanBeReachedUnderHisFormerName) {
    auto ana = NewUser("ana"), ben = NewUser("ben");
    ASSERT_TRUE(Asked(UpdateProfile{ben, {{"username", "Benno"}}}));
    const UserId now{"username", "Benno"};
    while (!Mail(now).empty()) continue;
    Elsewhere<SendChallenge> challenge;
    challenge.user = ana, challenge.score = 900;
    challenge.other.mode = "username", challenge.other.id = "ben";
    EXPECT_TRUE(Asked(challenge));
    EXPECT_EQ(Asked(GetChallenges{now})->sessions.size(), 1u);
    Elsewhere<SendSession> raid;
    raid.user = ana, raid.oppn = {{"username", "ben"}}, raid.result = "win";
    EXPECT_TRUE(Asked(raid));
    EXPECT_TRUE(HasNews(now, OBMsgType::MSG_TYPE_NEW_COMPLETED_SESSION));
    EXPECT_EQ(AskBy(ana, ben), 1);
}
