// Co-operative events: the players of a group fight the same opponents.
#include "engine/base/Json.h"
#include "online/Asked.h"
#include "online/BackendFixture.h"
#include "online/BadLine.h"
#include "online/records/CoopCalls.h"
#include "online/records/LeagueCalls.h"
#include "online/records/ProfileCalls.h"

class CoopEvents : public BackendFixture {
protected:
    static constexpr std::int64_t Day = 86400;
    std::string Together() {  // moves the clock to the event's beginning, and returns its id
        const Json event = Running("All Together");
        now = event["start_time_timestamp"].Long() + 60;
        return event["league_id"].Text();
    }
};

// Each player always reports his total damage. Whatever is lost, late or repeated, all damage must count once in the
// end. If it is enough, the service must name one player as the one who has beaten the opponent.
TEST_F(CoopEvents, DamageOfTwoPlayersCountsOnceOverAFaultyConnection) {
    const std::string league = Together();
    const UserId players[]{NewUser("ana"), NewUser("ben")};
    for (const UserId& player : players) ASSERT_TRUE(Asked(PlayTogether{league, player}));
    BadLine bad(service->Address(), 5, 25);
    Point(bad.line.Address() + "/v1/app");
    OBManager::instance->connectionSettings = {10, 1};
    Http::SetFrameWait(0.05);

    const int count = 60, step = 7;
    int answered = 0;
    double damage[2]{};
    for (int sent = 0; sent < count; ++sent)
        for (int i : {0, 1}) {
            damage[i] += step;
            PlayTogether call{league, players[i], sent / 20};
            // Together, the players do less damage than the opponent's health.
            call.damage["1"] = std::min(damage[i], 140.0);
            call.damage["2"] = damage[i];  // together, the players do more damage than the opponent's health
            AskService(call, {this, [&](auto& answer) { answered += bool(answer); }});
        }
    ASSERT_TRUE(RunUntil([&] { return answered == 2 * count; }, 120));
    EXPECT_GT(bad.faults, 10);

    Http::Close();
    Point(service->BackendUrl());
    auto answer = Asked(PlayTogether{league, players[0], 3});
    ASSERT_TRUE(answer);
    CoopGroup group = *answer;
    const SharedOpponent &first = group.targets["1"], &second = group.targets["2"];
    EXPECT_EQ(first.TotalScore(), 280);
    EXPECT_FALSE(first.IsCaptured());
    EXPECT_EQ(second.TotalScore(), damage[0] + damage[1])
        << "may exceed the opponent's health, because both fought at the same time";
    EXPECT_TRUE(second.capturedBy == "ana" || second.capturedBy == "ben");
    EXPECT_EQ(group.fights["ana"], 3);
    EXPECT_TRUE(group.id.starts_with("COOP_"));
}

TEST_F(CoopEvents, DamageIsNotDoubledByAChangeOfName) {
    const std::string league = Together();
    PlayTogether call{league, NewUser("ana")};
    call.damage["1"] = 100;
    ASSERT_TRUE(Asked(call));
    ASSERT_TRUE(Asked(UpdateProfile{call.user, {{"username", "eva"}}}));
    call.user.id = "eva";
    auto answer = Asked(call);
    ASSERT_TRUE(answer);
    CoopGroup group = *answer;
    EXPECT_EQ(group.targets["1"].TotalScore(), 100);
    EXPECT_EQ(group.targets["1"].userContribution["eva"], 100);
    EXPECT_FALSE(group.fights.contains("ana"));
}

// Bots do their part, one opponent after the other. After the event's end, a player who never took part can't join any
// more.
TEST_F(CoopEvents, BotsFightWhileThePlayersAreAway) {
    const std::string league = Together();
    auto ana = NewUser("ana");
    PlayTogether call{league, ana};
    call.damage["1"] = 100;
    ASSERT_TRUE(Asked(call));
    double before = 100;
    int down = 0;
    for (int day = 0; day < 3; ++day) {  // the event ends during these days
        now += Day;
        auto group = Asked(call);
        ASSERT_TRUE(group);
        double total = 0;
        int fallen = 0;
        for (auto& [id, opponent] : group->targets) {
            total += opponent.TotalScore(), fallen += opponent.IsCaptured();
            EXPECT_EQ(opponent.userContribution.contains("ana"), id == "1");
        }
        EXPECT_GE(total, before);
        before = total, down = fallen;
    }
    EXPECT_GE(down, 3);
    EXPECT_EQ(Asked(PlayTogether{league, NewUser("eve")}).Error().err_str, "E_NO_TARGETS");  // the event is over
}
