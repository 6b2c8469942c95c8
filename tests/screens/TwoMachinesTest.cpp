// A player uses two machines in turns, sometimes offline, and also plays as a guest on a friend's machine. No evening's
// progress is lost: it is either loaded again or offered as a choice.
#include <random>
#include <set>

#include "WithAccount.h"
#include "engine/scene/Scenes.h"
#include "platform/manager/PlayerKey.h"
#include "player/PlayerData.h"
#include "player/items/PlayerWallet.h"
#include "player/items/XpLevels.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "save/SaveFile.h"
#include "save/SyncInfo.h"

using Evenings = std::set<int>;

class TwoMachines : public WithAccount {
protected:
    ~TwoMachines() override {
        engine::Reset();
        PlayerKey::SetForTests("");
        setenv("XDG_DATA_HOME", home_.c_str(), 1);
        Settings::Reload(), QVPlayerPref::Reload();
    }
    void SitDownAt(const std::string& machine, bool isOnline = true) {
        engine::Reset();
        engine::Worker::Wait();
        engine::FileWriter::Flush();
        setenv("XDG_DATA_HOME", (TestFolder() + "/" + machine).c_str(), 1);
        setenv("GAME_SERVICE", isOnline ? service.Address().c_str() : "http://127.0.0.1:1", 1);
        PlayerKey::SetForTests(machine);
        Settings::Reload(), QVPlayerPref::Reload();
    }
    bool Begin(bool isOnline) {
        Scenes::Load("_Intro");
        return (isOnline || Press("PanelPopupYesNo", "OnButton_Right")) && ShownWithin("PanelMenuIntro", 60);
    }
    bool GoIn() { return Press("PanelMenuIntro", "OnButton_Skip") && ComesIn("PanelMenuHome"); }
    bool IsAsked() { return ShownWithin("PanelPopupSaveSelect", 3); }

    // The robot that the player gets on this evening, and on no other.
    static const CharacterDetails& RobotOf(int evening) {
        return *CharMasterCollection::Instance().m_CharCollection.at(std::size_t(evening) * 3);
    }
    static void Play(int evening) {
        const CharacterDetails& robot = RobotOf(evening);
        PlayerData::Instance->AddedCharactersToOwnedList(robot.m_eNames, robot.m_characterRarity, 1);
        PlayerData::Instance->m_wallet->AttemptCredit(eCurrency::Cash, 100);
        engine::RunFrames(5);
    }
    static Evenings Played() {
        Evenings found;
        for (int evening = 1; evening <= Last; ++evening)
            if (PlayerData::Instance->IsCharacterOwned(RobotOf(evening).m_eNames, RobotOf(evening).m_characterRarity))
                found.insert(evening);
        return found;
    }
    static void Close(bool isOnline) {
        PlayerSaveData::Instance->Save(isOnline ? SaveTo::ServiceNow : SaveTo::Disk);
        EXPECT_TRUE(RunUntil([] { return !PlayerSaveData::Instance->IsSending(); }, 20));
        engine::Reset();
    }
    static constexpr int Last = 20;

private:
    const std::string home_ = std::getenv("XDG_DATA_HOME");
};

// `played`: the evenings that a save contains. `settled`: these, and those that the player has given up by choosing
// this save. The game doesn't ask about settled evenings again.
struct Kept {
    Evenings played, settled;
    void Add(int evening) { played.insert(evening), settled.insert(evening); }
    bool Has(const Kept& other) const { return std::ranges::includes(settled, other.settled); }
};

TEST_F(TwoMachines, TheProgressOfEachEveningIsLoadedAgainOrOffered) {
    SitDownAt("friend");
    ASSERT_TRUE(Start());
    Reach(12);
    Play(Last);
    Close(false);
    SitDownAt("laptop");
    MakeAccount();
    Close(true);
    SitDownAt("desktop");
    ASSERT_TRUE(Start());
    SignIn("OnButton_Login");
    ASSERT_TRUE(Press("PanelPopupProfileSelect", "OnButton_Left") && ShownWithin("PanelMenuIntro", 60));
    Close(true);

    const char* given = std::getenv("EVENINGS_SEED");
    std::mt19937 chance(given ? std::uint32_t(std::atoi(given)) : 3);
    std::map<std::string, Kept> here;  // the save on each machine
    Kept there;                        // the save at the service
    int questions = 0;
    for (int evening = 1; evening <= 10; ++evening) {
        const std::string machine = chance() % 2 ? "laptop" : "desktop";
        const bool isOnline = chance() % 5 > 1, isLent = evening % 4 == 0;
        SCOPED_TRACE(testing::Message() << "evening " << evening << ", " << machine << (isOnline ? "" : ", alone"));
        if (isLent) {
            SitDownAt("friend");
            ASSERT_TRUE(Begin(true) && GoIn());
            EXPECT_EQ(Played(), Evenings{Last});
            SignIn("OnButton_Login");
            ASSERT_TRUE(Press("PanelPopupProfileSelect", "OnButton_Left") && ShownWithin("PanelMenuIntro", 60));
            EXPECT_EQ(Played(), there.played);
            ASSERT_TRUE(GoIn());
            Play(evening), there.Add(evening);
            PutAway(), engine::RunFrames(60), PutAway();
            AsyncGameManager::Instance->SocialLogin().Begin();
            ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right"));
            ASSERT_TRUE(ShownWithin("PanelMenuIntro", 60));
            EXPECT_EQ(Played(), Evenings{Last}) << "the friend's progress is back";
            EXPECT_EQ(PlayerData::Instance->m_XpLevels->m_CurrentXpLevel, 12);
            Close(false);
            continue;
        }
        Kept& mine = here[machine];
        SitDownAt(machine, isOnline);
        ASSERT_TRUE(Begin(isOnline));
        const bool hasBoth = isOnline && !mine.Has(there) && !there.Has(mine);
        ASSERT_EQ(IsAsked(), hasBoth);
        const bool takesTheirs = hasBoth ? chance() % 2 : isOnline && there.Has(mine);
        if (hasBoth) {
            ASSERT_TRUE(Press("PanelPopupSaveSelect", takesTheirs ? "OnButton_Right" : "OnButton_Left"));
        }
        questions += hasBoth;
        if (takesTheirs) mine = there;
        else if (hasBoth) mine.settled.insert(there.settled.begin(), there.settled.end());
        engine::RunFrames(60);
        EXPECT_EQ(Played(), mine.played);
        ASSERT_TRUE(GoIn());
        Play(evening), mine.Add(evening);
        if (isOnline) there = mine;
        Close(isOnline);
    }
    EXPECT_TRUE(questions > 0 || given);
}

// Saves of an older version don't say from which save they come.
TEST_F(TwoMachines, SavesWithTheSameContentNeedNoChoice) {
    SitDownAt("old laptop");
    MakeAccount();
    Close(true);
    SitDownAt("old desktop");
    ASSERT_TRUE(Start());
    SignIn("OnButton_Login");
    ASSERT_TRUE(Press("PanelPopupProfileSelect", "OnButton_Left") && ShownWithin("PanelMenuIntro", 60));
    Close(true);

    SitDownAt("old laptop");
    SaveFile file(Files::DataFolder() + "/player.save");
    Json old = *Json::Parse(*file.Read());
    SyncInfo info(old["syncInfo"].Text());
    info.played = {{"the laptop, then", info.saves}};
    old.Set("syncInfo", info.Pack());
    file.Write([&] { return old.Print(); });
    engine::FileWriter::Flush();
    ASSERT_TRUE(Begin(true));
    EXPECT_FALSE(IsAsked());
    engine::FileWriter::Flush();
    EXPECT_TRUE(Files::Exists(Files::DataFolder() + "/player.save.other-1")) << "the player can still go back to it";
    ASSERT_TRUE(GoIn());
    Play(1);
    Close(true);
    SitDownAt("old desktop");
    ASSERT_TRUE(Begin(true));
    EXPECT_FALSE(IsAsked()) << "the choice was made on the other machine";
    EXPECT_EQ(Played(), Evenings{1});
}
