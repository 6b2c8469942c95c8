#include "Test.h"
#include "core/GameClock.h"
#include "engine/base/Files.h"
#include "engine/net/Http.h"
#include "engine/resources/Settings.h"
#include "localservice/LocalService.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_User.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_AsyncSavedData.h"
#include "platform/manager/ProjectManager.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/TeamSystem.h"
#include "player/TutorialProgressionData.h"
#include "player/items/PlayerWallet.h"
#include "player/items/XpLevels.h"
#include "progression/PlayerProgressionData.h"
#include "robots/CharMasterCollection.h"
#include "save/PlayerSaveData.h"
#include "save/SyncInfo.h"

using S = QV_AsyncMultiplayer;

namespace {

// A machine with the player's data, during one run of the game.
struct Machine {
    PlayerData player;
    PlayerProgressionData progress;
    PlayerSaveData save;
    explicit Machine(bool hasUpgraded = true) {
        player.InitialiazeTeamSystem();
        save.Load();
        player.Initialiaze();
        save.RegisterCallbacks();
        if (hasUpgraded) progress.m_tutorial->SetTutorialComplete(eTutorial::UPGRADE_1);
    }
};

class SavedOnTheService : public testing::Test, public engine::Tracked {
protected:
    void SetUp() override {
        Http::SetFrameWait(5);
        Files::Remove(TestFolder() + "/service.jsonl");
        service = std::make_unique<LocalService>(
            LocalService::Options{.file = TestFolder() + "/service.jsonl", .gameName = "GAME"});
        NewMachine();
    }
    void TearDown() override {
        ExpireMark();
        engine::Reset();
        service.reset();
    }
    // Begins on a new machine: deletes all settings and saves that the previous one had, and connects to the service.
    void NewMachine() {
        engine::Reset();
        Settings::DeleteAll();
        PlayerSaveData::Flush();
        for (const std::string& file : Files::List(Files::DataFolder()))
            if (file.starts_with("player.save")) Files::Remove(Files::DataFolder() + "/" + file);
        ProjectManager::SetServiceAddress(service->Address());
        S::Init();
        ASSERT_TRUE(RunUntil([] { return S::IsTimerInitialized; }, 5));
    }
    bool Send(Machine& machine) {
        return Comes(QV_AsyncSavedData::OnUpdatePlayerSavedDataSuccessEvent,
                     [&] { machine.save.Save(SaveTo::ServiceNow); });
    }
    bool SignIn(const std::string& name) {
        return Comes(QV_AsyncSavedData::OnGetUserSavedDataSuccessEvent,
                     [&] { S::Instance->Login(name, QV_Login_Type::UserName); });
    }
    bool SignUp(const std::string& name) {
        return Comes(S::OnLoginSuccessEvent, [&] { S::Instance->CreateLogin(name, QV_Login_Type::UserName, {}); }) &&
               RunUntil([] { return !S::IsBusy(); }, 10);
    }
    std::unique_ptr<LocalService> service;
};

}  // namespace

TEST_F(SavedOnTheService, ANewMachineContinuesWithTheServicesSave) {
    ASSERT_TRUE(SignUp("ana"));
    {
        Machine old;
        old.player.AddedCharactersToOwnedList(eCharacterNames::Hopsy, eRarity::STAR_4, 3);
        ASSERT_TRUE(Send(old));
    }
    NewMachine();
    Machine machine;
    EXPECT_TRUE(machine.player.m_ownedCharacters.empty());
    ASSERT_TRUE(SignIn("ana"));
    ASSERT_TRUE(machine.player.IsCharacterOwned(eCharacterNames::Hopsy, eRarity::STAR_4));
    EXPECT_EQ(machine.player.GetOwnedCharacter(eCharacterNames::Hopsy, eRarity::STAR_4)->Quantity(), 3);
    EXPECT_TRUE(machine.save.IsDataBelongsTo(S::Instance->player.Get()));
}

TEST_F(SavedOnTheService, SavesAreSentAfterTheClockWasSetBack) {
    ASSERT_TRUE(SignUp("ana"));
    Machine machine;
    const std::int64_t today = GameClock::Seconds();
    auto sends = [&](std::int64_t time) {
        GameClock::SetTest(time);
        machine.player.m_wallet->AttemptCredit(eCurrency::Gold, 5);
        return Comes(QV_AsyncSavedData::OnUpdatePlayerSavedDataSuccessEvent, [&] {
            machine.save.SetDirty(PlayerSaveData::MY_PLAYER);
            machine.save.Save(SaveTo::Service);
        });
    };
    EXPECT_TRUE(sends(today + 30 * 86400));
    EXPECT_TRUE(sends(today));
    GameClock::SetTest(0);
}

TEST_F(SavedOnTheService, APlayerOfLevelFiveIsSavedOnlineEvenWithoutAnUpgrade) {
    ASSERT_TRUE(SignUp("ana"));
    Machine machine(false);
    machine.player.m_XpLevels->m_CurrentXpLevel = 5;
    EXPECT_TRUE(Send(machine));
}

// The player has played without a connection. Saving before the sign-in must not make that save look older than the
// service's.
TEST_F(SavedOnTheService, ProgressWithoutAConnectionSurvivesASaveBeforeTheSignIn) {
    ASSERT_TRUE(SignUp("ana"));
    {
        Machine machine;
        ASSERT_TRUE(Send(machine));
        machine.player.AddedCharactersToOwnedList(eCharacterNames::Tavro, eRarity::STAR_1, 1);
        machine.save.Save(SaveTo::Disk);
    }
    S::Instance->Logout();
    Machine machine;
    machine.save.SetDirty(PlayerSaveData::ALL);
    machine.save.Save(SaveTo::Disk);
    ASSERT_TRUE(SignIn("ana"));
    EXPECT_TRUE(machine.player.IsCharacterOwned(eCharacterNames::Tavro, eRarity::STAR_1));
}

TEST_F(SavedOnTheService, AnotherPlayersSaveIsNeverOverwritten) {
    ASSERT_TRUE(SignUp("ana"));
    Machine machine;
    machine.player.AddedCharactersToOwnedList(eCharacterNames::Tavro, eRarity::STAR_1, 1);
    machine.save.Save(SaveTo::Disk);
    std::string anas = machine.save.GetLocalSyncInfo()->Pack();

    S::Instance->Logout();
    ASSERT_TRUE(SignUp("ben"));
    bool sent = false;
    QV_AsyncSavedData::OnUpdatePlayerSavedDataSuccessEvent.Add(this, [&](auto&&...) { sent = true; });
    machine.save.SetDirty(PlayerSaveData::NONE, false, true);
    EXPECT_FALSE(RunUntil([&] { return sent; }, 3)) << "ben's account got ana's robots";
    machine.save.Save(SaveTo::Disk);
    EXPECT_EQ(machine.save.GetLocalSyncInfo()->Pack(), anas);
    machine.save.ClearAll(false);  // ben starts a new game
    machine.save.Save(SaveTo::Disk);
    EXPECT_EQ(machine.save.GetLocalSyncInfo()->userName, "ben");
}

// The clock can't tell which save is later, and neither can the progress, because not every change counts as progress.
// So the game must know the order of the saves.
TEST_F(SavedOnTheService, SettingTheClockBackLosesNoProgress) {
    GameClock::SetTest(1'800'000'000);
    ASSERT_TRUE(SignUp("ana"));
    {
        Machine machine;
        ASSERT_TRUE(Send(machine));
        GameClock::SetTest(1'800'000'000 - 60);
        machine.player.AddedCharactersToOwnedList(eCharacterNames::Hopsy, eRarity::STAR_4, 1);
        machine.save.Save(SaveTo::Disk);
    }
    S::Instance->Logout();
    Machine next;
    ASSERT_TRUE(SignIn("ana"));
    EXPECT_TRUE(next.player.IsCharacterOwned(eCharacterNames::Hopsy, eRarity::STAR_4));
    GameClock::SetTest(0);
}

// The player plays one evening on a machine that he hasn't used for long, and then signs in. The service's newer save
// only lists the latest starts of the game, so it seems to include that evening. The game uses the service's save, and
// keeps that of the evening beside it.
TEST_F(SavedOnTheService, ProgressMadeOnALongUnusedMachineIsKept) {
    ASSERT_TRUE(SignUp("ana"));
    auto play = [](Machine& machine) {
        machine.player.m_wallet->AttemptCredit(eCurrency::Cash, 100);
        machine.save.Save(SaveTo::Disk);
    };
    std::string laptop;
    {
        Machine machine;
        play(machine);
        ASSERT_TRUE(Send(machine));
        PlayerSaveData::Flush();
        laptop = *Files::Read(Files::DataFolder() + "/player.save");
        for (int start = 0; start < 250; ++start) SyncInfo::Start = std::to_string(start), play(machine);
        ASSERT_TRUE(Send(machine));
    }
    NewMachine();
    ASSERT_TRUE(Files::WriteWhole(Files::DataFolder() + "/player.save", laptop));
    Machine machine;
    machine.player.AddedCharactersToOwnedList(eCharacterNames::Hopsy, eRarity::STAR_4, 1);
    play(machine);
    ASSERT_TRUE(SignIn("ana"));
    EXPECT_FALSE(machine.player.IsCharacterOwned(eCharacterNames::Hopsy, eRarity::STAR_4));
    EXPECT_EQ(machine.save.Others().size(), 1u);
}
