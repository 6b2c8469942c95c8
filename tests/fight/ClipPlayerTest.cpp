#include "Test.h"
#include "fight/fighter/ClipPlayer.h"

namespace {

struct Clips : testing::Test {
    void Add(const char* name, float length, WrapMode wrap) {
        auto clip = Make<AnimationClip>();
        clip->Length = length;
        clip->Keys = {{length, 2}};
        player.Register(clip, name, 1, wrap, length, true);
    }
    float Play(float seconds, float step) {
        float way = 0;
        for (int steps = int(seconds / step + 0.5f); steps > 0; --steps) way += player.Advance(step).forward;
        return way;
    }
    ClipPlayer player;
    std::string calls;
};

}  // namespace

TEST_F(Clips, StepsOfAnyLengthGiveTheSameEventsAndMovement) {
    for (float step : {1 / 60.0f, 0.25f, 1.0f}) {
        player = {};
        calls.clear();
        Add("walk", 1, WrapMode::Loop);
        for (float at : {0.0f, 0.5f, 1.0f})
            player.AddEvent("walk", at, [this, at] { calls += at == 0 ? "a" : at == 0.5f ? "b" : "c"; });
        player.Play("walk", 0);
        EXPECT_NEAR(Play(3, step), 6, 0.01f) << step;
        EXPECT_EQ(calls.substr(0, 8), "abcabcab") << step;
        EXPECT_TRUE(player.IsPlaying());
    }
}

TEST_F(Clips, AFinishedClipStandsStillAndAnEventCanStartAnother) {
    Add("punch", 0.5f, WrapMode::Once);
    Add("fall", 1, WrapMode::Once);
    player.AddEvent("punch", 0.1f, [this] { calls += "early"; });
    player.AddEvent("punch", 0.5f, [this] { player.Play("fall", 0.1f); });
    EXPECT_FALSE(player.Play("unknown", 0));
    player.Play("punch", 0, 0.5f);  // begins in the middle of the clip, so that earlier events are left out
    Play(0.3f, 0.1f);
    EXPECT_EQ(calls, "");
    EXPECT_TRUE(player.IsPlaying("fall"));
    Play(2, 0.1f);
    EXPECT_FALSE(player.IsPlaying());
    EXPECT_EQ(player.Current()->secondsPlayed, 1);
    EXPECT_EQ(player.Advance(0.1f).forward, 0);
}

TEST_F(Clips, TheDefaultClipLoopsUntilAnotherBegins) {
    Add("stance", 0.5f, WrapMode::Once);
    Add("punch", 1, WrapMode::Once);
    player.SetDefault("stance", true);
    Play(2, 0.1f);
    EXPECT_TRUE(player.IsPlaying() && player.IsMirrored());
    player.Play("punch", 0);
    player.SetDefault("stance", true);
    EXPECT_TRUE(player.IsPlaying("punch"));
}

TEST_F(Clips, SpeedZeroFreezesAClip) {
    Add("punch", 1, WrapMode::Once);
    player.Play("punch", 0);
    player.SetSpeed(0);
    EXPECT_EQ(Play(5, 0.1f), 0);
    EXPECT_TRUE(player.IsPlaying());
    player.RestoreSpeed();
    EXPECT_NEAR(Play(0.5f, 0.1f), 1, 0.001f);
}
