/*
 * Checks how records are read from a server's JSON, merged with later answers, and used once they
 * are in memory. Most tests pass a text to engine::FromJson, assert that something came out, and
 * then look at single fields. Others fill records by hand and call their methods in a fixed order,
 * because each call depends on what the one before left behind. The catalogue of items and the
 * test time of GameClock outlive a single test, so a test that sets one of them resets it before
 * its checks.
 */
#include "Test.h"
#include "core/GameClock.h"
#include "engine/base/Json.h"
#include "online/backend/WireText.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanActivityItemRequested.h"
#include "online/clan/QV_ClanProfileScores.h"
#include "online/records/FriendCalls.h"
#include "online/records/GroupConfig.h"
#include "online/records/QV_Friends.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_GameScores.h"
#include "online/records/QV_GlobalInventory.h"
#include "online/records/QV_League.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/QV_Rewards.h"
#include "online/records/QV_User.h"
#include "online/records/ScoreValues.h"

// Conditions are joined by "!" and must all hold, so level 20 passes "at least 10" but fails
// "below 20". A condition that can't be read or tested counts as not met, and an empty text admits
// nobody, even at level 99 with rank 1. Spaces around an operator don't matter, and with "<>" the
// last value, 20, is itself accepted. For "per" the rank is set against the number of entries:
// rank 20 of 200 is 10 percent and just passes.
TEST(GroupConfig, AcceptsPlayersWhoMeetEveryCondition) {
    struct {
        const char* conditions;
        int level;
        double rank;
        std::int64_t entries;
        bool belongs;
    } cases[] = {
        {"ps.level;>=;10!ps.level;<;20", 10, -1, 0, true},
        {"ps.level;>=;10!ps.level;<;20", 20, -1, 0, false},
        {"ps.level; <> ;10|20", 20, -1, 0, true},
        {"ps.level;=>;10", 99, -1, 0, false},    // no such operator
        {"ps.level;>=;many", 99, -1, 0, false},  // no number
        {"ps.unheard;<;10", 1, -1, 0, false},
        {"top;<=;10", 1, -1, 0, false},  // without a rank, the condition can't be tested
        {"top;<=;10!ps.level;>;5", 9, 10, 0, true},
        {"per;<=;10", 1, 20, 200, true},
        {"per;<=;10", 1, 21, 200, false},  // 10.5 percent count as 11
        {"", 99, 1, 10, false},
    };
    for (auto& [conditions, level, rank, entries, belongs] : cases) {
        QV_ProfileScores scores;
        scores.level = level;
        GroupConfig group(Json::Object({{"id", "2"}, {"cond", conditions}}));
        EXPECT_EQ(group.IsEligible({&scores, rank, -1, entries}), belongs) << conditions << " " << level << " " << rank;
    }
}

TEST(Ids, CanBeReadInSeveralForms) {
    const std::string id = "0a1b2c3d4e5f60718293a4b5c6d7e8f9";
    // Case, hyphens and brackets make no difference to the result. In the last form the first
    // number has only seven digits, since a leading zero was dropped; it must be filled up to
    // eight again to give 0a1b2c3d.
    for (const char* text : {"0A1B2C3D4E5F60718293A4B5C6D7E8F9", "0a1b2c3d-4e5f-6071-8293-a4b5c6d7e8f9",
                             "{0a1b2c3d-4e5f-6071-8293-a4b5c6d7e8f9}", "(0a1b2c3d-4e5f-6071-8293-a4b5c6d7e8f9)",
                             "{0xa1b2c3d,0x4e5f,0x6071,{0x82,0x93,0xa4,0xb5,0xc6,0xd7,0xe8,0xf9}}"})
        EXPECT_EQ(GuidDigits(text), id) << text;
    // A bad id gives an empty text, not the digits that could be read. In the fourth text the
    // second number has five digits where four fit, and the inner list has one byte instead of
    // eight.
    for (const char* text : {"", "0a1b", "{0x1,0x2}", "{0xa1b2c3d,0x4e5f6,0x071,{0x8}}", "../../etc/passwd"})
        EXPECT_EQ(GuidDigits(text), "") << text;
}

TEST(Items, GetTheirNameFromTheCatalogueIfAnAnswerHasNone) {
    const std::string id = "0a1b2c3d4e5f60718293a4b5c6d7e8f9";
    // The catalogue must be filled before the item is read, because the name is looked up during
    // reading.
    QV_GlobalInventory::Add({QV_Item{id, "Kit"}});
    auto item = engine::FromJson<QV_Item>(Json::Object({{"id", id}, {"units", 2}}));
    // Clearing comes before the assertion, which would leave the test on failure and pass the
    // entry on to later tests. It also shows that the item keeps its name without the catalogue.
    QV_GlobalInventory::Clear();
    ASSERT_TRUE(item);
    EXPECT_EQ(item->name, "Kit");
}

// Another server may answer in place of the service.
TEST(Boards, AnAnswerWithoutALeaderboardIsRejected) {
    for (const char* answer :
         {"[5]", "[{}]", "{}", "7", R"({"x1": {}, "x2": {}})", R"({"x1": {"you": {"user": {"id": "nobody"}}}})"})
        EXPECT_FALSE(engine::FromJson<Ptr<QV_GameScores>>(answer)) << answer;
    // The leaderboard is the value under the answer's single key. An answer with two keys was
    // refused above, while missing fields inside the board, such as the player's own score, do no
    // harm.
    auto board = engine::FromJson<Ptr<QV_GameScores>>(R"({"x1": {"total_entries": 3}})");
    ASSERT_TRUE(board);
    EXPECT_EQ((*board)->totalEntries, 3);
}

// Updates of a league don't contain the scores of its leaderboards. The game must keep them: with a reward for the best
// ten percent, for example, it needs to know how many players there are.
TEST(Boards, KeepTheirScoresWhenTheLeagueIsUpdated) {
    // Each call reads the text anew, so the update is a separate object that shares no leaderboard
    // with the league it is copied into.
    auto told = [] {
        return *engine::FromJson<Ptr<QV_League>>(
            R"({"league_id": "7", "start_time": "2026-01-01 00:00:00 +00:00", "start_time_timestamp": 1767225600,
                "config": [{"config_type": "leaderboards", "config_data": [{"lb_id": "b1"}, {"lb_id": "b2"}]}]})");
    };
    Ptr<QV_League> league = told();
    auto page = Make<QV_GameScores>();
    page->you = Make<QV_GameScore>(), page->totalEntries = 40, page->totalScore = 900;
    league->leaderboardConfigs.at(1)->Follow(page);
    league->CopyFrom(*told());
    // The reference is taken after CopyFrom, so it names the board the league holds now, whether
    // the update kept or replaced the old one.
    const QV_LeaderboardConfig& board = *league->leaderboardConfigs.at(1);
    EXPECT_EQ(board.you, page->you);
    EXPECT_EQ(std::pair(board.totalEntries, board.totalScore), std::pair(std::int64_t(40), 900.0));
    // The first board never followed a page, so its count is still -1, which stands for unknown
    // and differs from a board with 0 entries.
    EXPECT_EQ(league->leaderboardConfigs.at(0)->totalEntries, -1);
}

TEST(FriendRequests, StayOpenWithoutAnExpiryDate) {
    // The year 1 has long passed, so taken literally it would close the request; it has to be read
    // as no date at all. Only the real date in 2001 closes one.
    const std::pair<const char*, bool> cases[] = {{"null", true},
                                                  {R"("0001-01-01 00:00:00 +00:00")", true},
                                                  {R"("9999-12-31 23:59:59 +00:00")", true},
                                                  {R"("2001-01-01 00:00:00 +00:00")", false}};
    for (auto& [expiry, isOpen] : cases) {
        auto request = engine::FromJson<Ptr<QV_FriendRequest>>(
            fmt::format(R"({{"id": "1", "sender": {{"mode": "username", "id": "x"}}, "expiry": {}}})", expiry));
        ASSERT_TRUE(request) << expiry;
        EXPECT_EQ((*request)->IsOpen(), isOpen) << expiry;
    }
}

// The name and the id for the reply are chosen separately. In the second case the request shows
// "ana", but the reply must go to the guest id d1, because a device id comes before a username.
// Empty and null attributes are passed over as if they were missing.
TEST(FriendRequests, KnowASenderWithoutANameByTheFirstOfHisIds) {
    struct {
        const char *attributes, *name, *mode, *id;
    } cases[] = {{R"("googleid": "g1", "deviceid": "d1", "fbid": "")", "g1", "google", "g1"},
                 {R"("deviceid": "d1", "username": "ana")", "ana", "guest", "d1"},
                 {R"("twitterid": "t1", "username": null)", "t1", "twitter", "t1"},
                 {R"("username": "ana")", "ana", "username", "ana"}};
    for (auto& [attributes, name, mode, id] : cases) {
        // In a format text a doubled brace gives a single one. Of the three opening braces after
        // "attribs", two make the object's brace and the third begins the placeholder.
        auto request = engine::FromJson<Ptr<QV_FriendRequest>>(
            fmt::format(R"({{"id": "1", "sender": {{"attribs": {{{}}}}}}})", attributes));
        ASSERT_TRUE(request) << attributes;
        EXPECT_EQ((*request)->userName, name);
        const UserId& asked = ReplyFriendRequest::Own(**request, true).sender;
        EXPECT_EQ(asked.mode + " " + asked.id, fmt::format("{} {}", mode, id));
    }
}

TEST(Leagues, AGroupLeavesOutAMemberWithoutAName) {
    auto group = engine::FromJson<Ptr<QV_LeagueGroup>>(
        R"({"segment_id": "0a1b2c3d4e5f60718293a4b5c6d7e8f9", "evt_id": "7", "member_type": "user", "members":
            [{"mode": "username", "id": "ana"}, {"mode": "username", "id": ""}, {"mode": "username", "id": "ben"}]})");
    ASSERT_TRUE(group);
    // Three members arrive. The one with an empty id is dropped without making the whole group
    // unreadable.
    EXPECT_EQ((*group)->Count(), 2);
}

// The game's pages hide leagues that have no time left. So a league without an end must always have some.
TEST(Leagues, WithoutAnEndKeepRunning) {
    for (const char* left : {"-1", "0"}) {
        auto league = engine::FromJson<Ptr<QV_League>>(fmt::format(
            R"({{"league_id": "7", "start_time": "2026-01-01 00:00:00 +00:00", "start_time_timestamp": 1767225600,
                 "end_time_timestamp": 0, "time_remaining": {{"total_seconds": {}}}}})",
            left));
        ASSERT_TRUE(league);
        // The time is one day after the start, so the league has begun. It is set after the
        // assertion, so that a failure there can't leave the test time in place.
        GameClock::SetTest(1'767'225'600 + 86400);
        (*league)->UpdateStatus();
        (*league)->Update(3600);
        GameClock::SetTest(0);
        EXPECT_EQ((*league)->Status(), QV_LeagueStatus::Started);
        // Neither -1 nor 0 may be taken as the seconds left, and the update with 3600 must not use
        // them up: more than a day has to remain.
        EXPECT_GT((*league)->timeRemaining, 86400);
    }
}

TEST(Rewards, CanBeCollectedOnceIfTheyHavePoints) {
    QV_Rewards rewards;
    for (double points : {5, 0}) {
        auto reward = Make<QV_Reward>();
        reward->points = points;
        reward->rewardData = Make<QV_RewardData>();
        reward->rewardData->expireOn = 100;
        rewards.AddReward(reward);
    }
    EXPECT_FALSE(rewards.IsExpired(0, 100)) << "in its last second";
    EXPECT_TRUE(rewards.IsExpired(0, 101));
    // CollectReward is given no time, so it can't refuse an expired reward; a caller who cares
    // must ask IsExpired first. The first call marks the reward, which is why the same call fails
    // next. Index 2 is one past the end and gives false.
    EXPECT_TRUE(rewards.CollectReward(0)) << "an expired reward can still be collected";
    EXPECT_FALSE(rewards.CollectReward(0)) << "it is collected already";
    EXPECT_FALSE(rewards.CollectReward(1)) << "it has no points";
    EXPECT_FALSE(rewards.CollectReward(2)) << "there is none";
}

TEST(Users, CanHaveTheirNamesInEitherOfTwoFields) {
    for (const char* told : {R"({"mode": "username", "id": "x", "attribs": {"first_name": "Ana", "last_name": "Li"}})",
                             R"({"mode": "username", "id": "x", "attribs": {"fname": "Ana", "lname": "Li"}})"}) {
        auto user = engine::FromJson<Ptr<QV_User>>(told);
        ASSERT_TRUE(user) << told;
        EXPECT_EQ((*user)->firstName + " " + (*user)->lastName, "Ana Li");
    }
}

TEST(Users, CanHaveTheirFlagsInUpperOrLowerCase) {
    auto user = engine::FromJson<Ptr<QV_User>>(
        R"({"mode": "username", "id": "x", "IS_BOT": "True", "deleted": "yes", "Locked": true, "Mode": "y",
            "attribs": {"locked": "false"}})");
    ASSERT_TRUE(user);
    // The text "True" counts like the value true, and the lock on the user itself wins over the
    // "false" among the attributes. "yes" is not taken as true.
    EXPECT_TRUE((*user)->bIsBot && (*user)->bLocked);
    EXPECT_FALSE((*user)->bDeleted);
    // "Mode" differs from a known field only in case, so it must not turn up as an extra
    // attribute.
    EXPECT_FALSE((*user)->attributes.Find("Mode"));
}

TEST(Users, LeaveOutScoresThatAreNoNumbers) {
    // A number written as text is converted, and 0 is a real score that stays; only the null is
    // left out, so three of four remain.
    auto scores = engine::FromJson<ScoreValues>(R"({"x1": 1500, "x2": null, "x3": "12.5", "x4": 0})");
    ASSERT_TRUE(scores);
    EXPECT_EQ(scores->size(), 3u);
    EXPECT_FALSE(scores->contains("x2"));
    EXPECT_EQ((*scores)["x3"], 12.5);
    EXPECT_EQ(engine::FromJson<ScoreValues>(R"({"x1": "many", "x2": 3})")->size(), 1u);
}

TEST(Users, CanHaveARoleWithoutDetailsOfTheirAlliance) {
    auto user = engine::FromJson<Ptr<QV_User>>(R"({"mode": "username", "id": "x", "role": "co_leader"})");
    ASSERT_TRUE(user);
    EXPECT_EQ((*user)->clanRole, ClanRole::co_leader);
    EXPECT_FALSE((*user)->bIsClanOwner);
}

// The text is put after a comma, so it must hold at least one field. Every record gets the same
// id, which makes a second one an update of the first.
static Ptr<QV_Clan> Told(const std::string& more) {
    auto clan = engine::FromJson<Ptr<QV_Clan>>(R"({"id": "0123456789abcdef0123456789abcdef", )" + more + "}");
    return clan ? *clan : nullptr;
}

TEST(AllianceRecords, KeepWhatAnAnswerLeavesOut) {
    Ptr<QV_Clan> clan = Told(R"("name": "Wolves", "description": "We bite", "membership": "open",
                                "attributes": {"tag": "WOLF", "existingEventsData": "{\"E1\": \"half way\"}"},
                                "profile_scores": {"hp": 7})"),
                 partly = Told(R"("name": "\"Hounds\" ", "member_count": 5)");
    ASSERT_TRUE(clan && partly);
    // The second answer has no tag, description, scores or progress, so those stay, while its name
    // replaces the old one without its quotes and trailing space.
    clan->CopyFrom(*partly);
    EXPECT_EQ(clan->name + clan->tag + clan->description, "HoundsWOLFWe bite");
    EXPECT_TRUE(clan->IsValid());
    EXPECT_EQ(clan->memberCount, 5);
    EXPECT_EQ(clan->profileScores->hp, 7);
    EXPECT_TRUE(clan->existingEventsData.contains("E1"));
    clan->CopyFrom(*Told(R"("attributes": {"existingEventsData": "{\"E1"})"));
    EXPECT_TRUE(clan->existingEventsData.contains("E1")) << "an unreadable text must not change anything";
    clan->CopyFrom(*Told(R"("attributes": {"existingEventsData": "{}"})"));
    EXPECT_TRUE(clan->existingEventsData.empty()) << "an empty text must delete the progress";
}

TEST(AllianceRecords, TakeAMissingRoleFromTheMembersProfile) {
    Ptr<QV_Clan> clan = Told(R"("name": "Wolves")");
    auto members = engine::FromJson<List<QV_User>>(
        R"([{"attribs": {"username": "ana", "clanMiscData": "{\"clan_role\": \"co_leader\"}"}},
            {"attribs": {"username": "ben", "clanMiscData": "{\"clan_role\": \"owner\"}"}}, {"attribs": {"username": "eve"}}])");
    ASSERT_TRUE(clan && members);
    // Ana's role is taken from the text in her profile. Ben claims to be the owner and Eve has no
    // role at all, so both are left out and one member remains.
    clan->CopyMembersFrom(*members);
    ASSERT_EQ(clan->members.size(), 1u) << "nobody can make himself the owner";
    EXPECT_EQ(clan->members[0]->clanRole, ClanRole::co_leader);
}

TEST(AllianceRecords, AnExpiredItemRequestStaysOpenBrieflyIfItWasSeenBefore) {
    for (bool hasSeen : {true, false}) {
        QV_ClanActivityItemRequested wish;
        wish.quantity = 1, wish.expiryTimeStamp = GameClock::Seconds() + 60;
        // Only an Update made while the request is still running counts as having seen it, so this
        // must come before the expiry is moved into the past.
        if (hasSeen) wish.Update();
        wish.expiryTimeStamp = GameClock::Seconds() - 10;
        wish.Update();
        EXPECT_EQ(wish.IsValid(), hasSeen);
        // The extra time ends somewhere between 10 and 31 seconds after the expiry, even for a
        // request that was seen.
        wish.expiryTimeStamp = GameClock::Seconds() - 31;
        wish.Update();
        EXPECT_FALSE(wish.IsValid());
    }
}
