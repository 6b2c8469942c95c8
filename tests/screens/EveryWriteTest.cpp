// A guest, who plays without an account, lends the machine to a visitor, who signs in with an account and signs out
// again. This is repeated: each time the program is killed at another file operation, or the disk is full from there
// on. Afterwards the guest's progress must always be there again. A short run tries only the operations that let the
// visitor in or out. Other tests repeat a player's evening in the same way.
#include <dlfcn.h>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdarg>
#include <filesystem>
#include <mutex>
#include <thread>

#include "GameScenes.h"
#include "WithAccount.h"
#include "core/GachaTypes.h"
#include "core/ItemCategory.h"
#include "core/ItemTypes.h"
#include "engine/base/Text.h"
#include "engine/net/Http.h"
#include "engine/scene/Scenes.h"
#include "fight/match/Fight.h"
#include "fight/match/GameStateMachine.h"
#include "hub/GameManager.h"
#include "online/Asked.h"
#include "online/frontend/SocialBridge.h"
#include "platform/manager/PlayerKey.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/ItemFamily.h"
#include "player/items/ItemInventory.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/XpLevels.h"
#include "progression/StoryModeProgressionData.h"
#include "screens/frame/UIManager.h"
#include "screens/story/NextStoryFight.h"
#include "shop/ItemShop.h"
#include "ui/PopUpBase.h"
#include "ui/PopupManager.h"

namespace fs = std::filesystem;

// These functions replace those of the system. They report each file operation before it happens, and refuse it if the
// test says that the disk is full.

namespace {

struct Disk {
    std::string folder;  // only file operations in this folder are reported; none if it is empty
    std::function<bool(const std::string& step)> take;
    bool isFrozen = false;  // true: a full disk refuses even to remove or rename files
    std::recursive_mutex mutex;
} disk;
thread_local bool isTold = false;

// One file operation. Asks `disk.take` whether it may happen, and lets those of other threads wait until it is done.
class Step {
public:
    Step(const char* what, const std::string& path, bool needsRoom) {
        if (isTold || disk.folder.empty()) return;
        lock_ = std::unique_lock(disk.mutex);
        if (disk.folder.empty() || !path.starts_with(disk.folder)) return;
        if (path.ends_with("analytics.txt") || path.ends_with("log.txt")) return;  // these files hold no progress
        isTold = true;
        isTaken = disk.take(what + path.substr(disk.folder.size())) || (!needsRoom && !disk.isFrozen);
        isTold = false;
        if (!isTaken) errno = ENOSPC;
    }
    bool isTaken = true;

private:
    std::unique_lock<std::recursive_mutex> lock_;
};
std::string PathOf(int file) {
    char name[4096];
    ssize_t size = readlink(("/proc/self/fd/" + std::to_string(file)).c_str(), name, sizeof name);
    return size > 0 ? std::string(name, std::size_t(size)) : "";
}
template <class F>
F Real(F, const char* name) {
    return reinterpret_cast<F>(dlsym(RTLD_NEXT, name));
}

}  // namespace

extern "C" {
ssize_t write(int file, const void* text, size_t size) {
    static auto real = Real(&write, "write");
    struct stat info {};
    bool isWatched = !disk.folder.empty() && !isTold && fstat(file, &info) == 0 && S_ISREG(info.st_mode);
    if (!isWatched) return real(file, text, size);
    const Step step("write ", PathOf(file), true);
    return step.isTaken ? real(file, text, size) : -1;
}
int rename(const char* from, const char* to) noexcept {
    static auto real = Real(&rename, "rename");
    const Step step("rename ", to, false);
    return step.isTaken ? real(from, to) : -1;
}
int unlink(const char* path) noexcept {
    static auto real = Real(&unlink, "unlink");
    const Step step("unlink ", path, false);
    return step.isTaken ? real(path) : -1;
}
int unlinkat(int folder, const char* path, int flags) noexcept {
    static auto real = Real(&unlinkat, "unlinkat");
    const Step step("unlink ", path[0] == '/' ? path : PathOf(folder) + "/" + path, false);
    return step.isTaken ? real(folder, path, flags) : -1;
}
int remove(const char* path) noexcept {
    static auto real = Real(&remove, "remove");
    const Step step("remove ", path, false);
    return step.isTaken ? real(path) : -1;
}
int link(const char* from, const char* to) noexcept {
    static auto real = Real(&link, "link");
    const Step step("link ", to, true);
    return step.isTaken ? real(from, to) : -1;
}
int fsync(int) { return 0; }  // does nothing: these tests kill the program, but never cut the power
int mkdir(const char* path, mode_t mode) noexcept {
    static auto real = Real(&mkdir, "mkdir");
    const Step step("mkdir ", path, true);
    return step.isTaken ? real(path, mode) : -1;
}
}

class Machines : public WithAccount {
protected:
    static constexpr int Guests = 12, Visitors = 8;  // levels of the guest and of the visitor

    ~Machines() override {
        disk.folder.clear(), disk.isFrozen = false;
        engine::Reset();
        PlayerKey::SetForTests("");
        kept_.reset();
        setenv("XDG_DATA_HOME", home_.c_str(), 1);
        Settings::Reload(), QVPlayerPref::Reload();
    }
    std::string Machine(const std::string& name) { return TestFolder() + "/machines/" + name; }
    // Tries for some seconds, because another thread may still be writing there, for example the last save of a game
    // that was just closed.
    static void Remove(const std::string& folder) {
        std::error_code error;
        for (int i = 0; i < 500 && (fs::remove_all(folder, error), fs::exists(folder)); ++i)
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    void SitDownAt(const std::string& machine, const char* key) {
        engine::Reset();
        engine::Worker::Wait();
        engine::FileWriter::Flush();
        setenv("XDG_DATA_HOME", Machine(machine).c_str(), 1);
        PlayerKey::SetForTests(key);
        Settings::Reload(), QVPlayerPref::Reload();
    }
    void Copy(const std::string& from, const std::string& to) {
        Remove(Machine(to));
        fs::copy(Machine(from), Machine(to), fs::copy_options::recursive);
        fs::copy_file(ServiceFile(), Machine(to) + "/service then", fs::copy_options::overwrite_existing);
    }
    std::string ServiceFile() { return Machine("service.jsonl"); }
    // Starts the service as it was when `machine` was copied. Without a name, deletes all machines and starts an empty
    // service.
    void Serve(const std::string& machine = "") {
        SitDownAt("nobody's", "guest");
        engine::FileWriter::Flush();
        kept_.reset();
        if (machine.empty()) Remove(Machine("")), fs::create_directories(Machine(""));
        else fs::copy_file(Machine(machine) + "/service then", ServiceFile(), fs::copy_options::overwrite_existing);
        kept_ = std::make_unique<LocalService>(LocalService::Options{.file = ServiceFile(),
                                                                     .gameName = ProjectManager::GetInstance().gameName,
                                                                     .isShared = true,
                                                                     .offered = offered,
                                                                     .clock = [this] { return now.load(); }});
        setenv("GAME_SERVICE", kept_->Address().c_str(), 1);
    }
    static bool IsLong() { return std::getenv("TEST_LONG"); }
    static int Stride() { return IsLong() ? 1 : 30; }  // a short run skips most file operations
    // Whether this file operation lets a visitor in or out.
    static bool IsTurn(const std::string& step) { return !step.starts_with("write") && step.ends_with("/here"); }
    // Calls `play` only for the first test of the process. Later tests get copies of the machines that it left, and the
    // service as it was when the machine `last` was copied.
    void PlayOnce(const std::string& name, const std::string& last, const std::function<void()>& play) {
        const std::string played = TestFolder() + "/" + name;
        if (!fs::exists(played)) return play(), fs::copy(Machine(""), played, fs::copy_options::recursive);
        SitDownAt("nobody's", "guest");
        Remove(Machine(""));
        fs::copy(played, Machine(""), fs::copy_options::recursive);
        Serve(last);
    }
    void Prepare() {
        PlayOnce("played", "before", [this] { PlayBefore(); });
    }
    void PlayBefore() {
        Serve();
        SitDownAt("visitor's", "visitor");
        MakeAccount();
        ASSERT_TRUE(Send());
        SitDownAt("guest's", "guest");
        ASSERT_TRUE(Start());
        Reach(Guests);
        PlayerSaveData::Instance->Save(SaveTo::Disk);
        engine::Reset();
        engine::FileWriter::Flush();
        Copy("guest's", "before");
    }
    bool Begin() {
        Scenes::Load("_Intro");
        return Stands();
    }
    bool Stands() {  // waits for the title or the home page; if the settings are lost, the terms come first
        return RunUntil(
            [this] {
                for (auto [page, button] :
                     {std::pair("PanelMenuEula", "OnButton_Accept"), {"PanelPopupOk", "OnButton_Center"}})
                    if (ui.CanPress(page, button)) ui.Press(page, button);
                return ui.Find("PanelMenuIntro") || ui.Find("PanelMenuHome");
            },
            60);
    }
    bool GoHome() {
        return RunUntil(
            [this] {
                if (ui.CanPress("PanelMenuIntro", "OnButton_Skip")) ui.Press("PanelMenuIntro", "OnButton_Skip");
                return ui.Find("PanelMenuHome") != nullptr;
            },
            60);
    }
    static int Level() { return PlayerData::Instance ? PlayerData::Instance->m_XpLevels->m_CurrentXpLevel : 0; }
    // Presses a button as soon as it can be pressed. Until then, closes messages such as the one about a full disk.
    bool PressAtLast(const char* panel, const char* button, float seconds) {
        return RunUntil(
            [=, this] {
                if (ui.CanPress(panel, button)) return ui.Press(panel, button);
                if (ui.CanPress("PanelPopupOk", "OnButton_Center")) ui.Press("PanelPopupOk", "OnButton_Center");
                return false;
            },
            seconds);
    }
    bool StartsAnew(const Ref<GameManager>& before) {
        return RunUntil([&] { return !before; }, 30) && Stands();
    }
    bool SignIn() {  // signs in as the visitor
        if (!GoHome()) return false;
        std::optional<SocialBridge::Outcome> outcome;
        struct : engine::Tracked {
        } here;
        SocialBridge::Login("AnaVolt", "a long one", false, {&here, [&](auto told) { outcome = told; }});
        if (!RunUntil([&] { return outcome.has_value(); }, 10)) return false;
        while (PutAway()) engine::RunFrames(30);
        AsyncGameManager::Instance->SocialLogin().Begin();
        const Ref<GameManager> before = GameManager::Instance;
        return PressAtLast("PanelPopupProfileSelect", "OnButton_Left", 20) && StartsAnew(before);
    }
    bool SignOut() {
        if (!GoHome()) return false;
        const Ref<GameManager> before = GameManager::Instance;
        AsyncGameManager::Instance->SocialLogin().SignOut();
        return StartsAnew(before);
    }
    // Checks that the guest can play with his own progress again, at the latest after the visitor has signed out.
    testing::AssertionResult GuestIsBack(const std::string& machine) {
        SitDownAt(machine, "guest");
        if (!Begin()) return testing::AssertionFailure() << "no start";
        RunUntil([] { return Level() == Guests; }, 5);
        if (Level() == Guests) return testing::AssertionSuccess();
        const int before = Level();
        if (!SignOut()) return testing::AssertionFailure() << "level " << before << " can't sign out";
        if (Level() == Guests) return testing::AssertionSuccess() << "after signing out";
        return testing::AssertionFailure() << "level " << before << ", then " << Level();
    }

private:
    const std::string home_ = std::getenv("XDG_DATA_HOME");
    std::unique_ptr<LocalService> kept_;
};

// A player restores an older backup of his files, and goes on from there without a connection.
class BackupPutBack : public Machines {
protected:
    // Player's levels: in the progress that the backup lacks, and in that made after it was restored.
    static constexpr int Lost = 14, Since = 11;
    void GrowApart() {
        PlayOnce("apart", "apart", [this] { PlayApart(); });
    }
    void PlayApart() {
        Serve();
        SitDownAt("laptop", "visitor");
        MakeAccount();
        ASSERT_TRUE(Send());
        SitDownAt("nobody's", "visitor");
        Copy("laptop", "backup");
        SitDownAt("laptop", "visitor");
        ASSERT_TRUE(Begin());
        Reach(Lost);
        ASSERT_TRUE(Send());

        SitDownAt("nobody's", "visitor");
        Copy("backup", "laptop");
        SitDownAt("laptop", "visitor");
        const std::string service = std::getenv("GAME_SERVICE");
        setenv("GAME_SERVICE", "http://127.0.0.1:1", 1);
        Scenes::Load("_Intro");
        ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right") && ShownWithin("PanelMenuIntro", 60));
        Reach(Since);
        for (int more = 0; more < 20; ++more)  // so that the new progress consists of more saves than the lost one
            PlayerData::Instance->m_wallet->AttemptCredit(eCurrency::Cash, 100), engine::RunFrames(5);
        PlayerSaveData::Instance->Save(SaveTo::Disk);
        SitDownAt("nobody's", "visitor");
        setenv("GAME_SERVICE", service.c_str(), 1);
        Copy("laptop", "apart");
    }
    bool IsAsked(const std::string& machine) {
        SitDownAt(machine, "visitor");
        auto isDecided = [this] {
            return ui.Find("PanelPopupSaveSelect") || PlayerSaveData::Instance->HasMetService();
        };
        return Begin() && RunUntil(isDecided, 60) && ui.Find("PanelPopupSaveSelect");
    }
};

// A player's evening with several actions, without visitors.
class AnEvening : public BackupPutBack {
protected:
    using Deed = std::pair<const char*, std::function<bool()>>;

    // What the player has and has reached, as a text that can be compared.
    static std::string Progress() {
        const PlayerData& player = *PlayerData::Instance;
        const auto& story = *StoryModeProgressionData::Current();
        const ItemInventory& items = *player.m_PlayerInventory->m_ItemsInventory;
        std::string all = fmt::format("version {}, {} cash, {} gold, {} xp, {} cases, node {} of episode {}, robots {}",
                                      player.m_buildVersion, player.m_wallet->Cash(), player.m_wallet->Gold(),
                                      player.m_XpLevels->m_CurrentTotalXp, items.GetGachaQuantity(GachaType::ITEMS),
                                      story.m_currentNodeIndex, story.m_currentEpisodeIndex, player.PackCharacters());
        for (const ItemFamily& family : ItemFamily::All())
            for (const ItemInfo& item : items.Of(family.category))
                all += fmt::format(", {} {}", item.Quantity, item.ToString());
        return all;
    }
    void PrepareEvening() {
        PlayOnce("evening", "before", [this] { PlayLastEvening(); });
    }
    void PlayLastEvening() {  // as if with an older version of the game
        Prepare();
        SitDownAt("guest's", "guest");
        ASSERT_TRUE(Begin() && GoHome());
        RewardAnalyser::ProcessItem(ItemInfo(eItemCategory::GACHA, Number(GachaType::ITEMS), 0), 1);
        PlayerData::Instance->m_buildVersion = "0.1";
        PlayerSaveData::Instance->Save(SaveTo::Disk);
        saved_ = Progress();
        SitDownAt("nobody's", "guest");
        Copy("guest's", "before");
    }
    bool WinFight() {
        if (NextStoryFight().Prepare() != NextStoryFight::Outcome::Ready) return false;
        GameManager::Instance->AttemptChangeState(eGameState::GAME);
        if (!RunUntil([] { return GameStateMachine::State == ZELTGameState::Fight_With_AI; }, 60)) return false;
        Fight::Current().End(true);
        GameManager::Instance->AttemptChangeState(eGameState::MENU);
        return RunUntil([] { return UIManager::State() == UIManager::UIState::MENU; }, 30);
    }
    static bool BuyKit() {
        bool isBought = false;
        struct : engine::Tracked {
        } here;
        ItemShop::Buy(ItemInfo(eItemCategory::HEAL_REVIVE_KIT, 0, 0), {&here, [&] { isBought = true; }});
        return isBought;
    }
    bool OpenCase() {
        engine::RunFrames(120);
        while (PutAway()) engine::RunFrames(30);
        UIManager::Instance->ShowLootClaim(GachaType::ITEMS);
        if (!PressAtLast("PanelMenuLoot", "OnButton_GachaOpen", 20)) return false;
        engine::RunFrames(150);
        return PressAtLast("PanelMenuLootOpen", "OnButton_Skip", 20);
    }
    // Plays the evening. Returns the player's progress before it and after each action, with the number of file
    // operations so far.
    std::vector<std::pair<int, std::string>> Play(const std::string& machine, const int& steps) {
        const Deed deeds[] = {{"starts a new version", [this] { return Begin() && GoHome(); }},
                              {"wins a fight", [this] { return WinFight(); }},
                              {"buys a kit", &BuyKit},
                              {"opens a case", [this] { return OpenCase(); }},
                              {"earns money and closes the game", [] {
                                   return PlayerData::Instance->m_wallet->AttemptCredit(eCurrency::Cash, 100), true;
                               }}};
        std::vector<std::pair<int, std::string>> progress{{0, saved_}};
        SitDownAt(machine, "guest");
        disk.folder = Machine(machine);
        for (auto& [name, act] : deeds) {
            EXPECT_TRUE(act()) << name;
            std::string now = Progress();
            if (&name == &std::end(deeds)[-1].first) SitDownAt("nobody's", "guest");
            else engine::RunFrames(30), PlayerSaveData::Flush();
            EXPECT_NE(now, progress.back().second) << name;
            progress.emplace_back(steps, std::move(now));
        }
        disk.folder.clear();
        return progress;
    }
    std::string ProgressAt(const std::string& machine) {
        SitDownAt(machine, "guest");
        return Begin() ? Progress() : "no start";
    }

private:
    static inline std::string saved_;
};

// All tests are of one suite. So they run in one process, and share what `PlayOnce` has played.
class EveryWrite : public AnEvening {};

TEST_F(EveryWrite, AKilledProgramLosesNoProgress) {
    Prepare();
    std::vector<std::string> steps;
    // A short run kills the program only right before and right after a visitor is let in or out.
    auto isTried = [&](std::size_t step) {
        return IsLong() || IsTurn(steps[step]) || (step > 0 && IsTurn(steps[step - 1]));
    };
    SitDownAt("guest's", "guest");
    disk.take = [&](const std::string& step) {
        steps.push_back(step);
        if (isTried(steps.size() - 1)) Copy("guest's", "kill-" + std::to_string(steps.size() - 1));
        return true;
    };
    disk.folder = Machine("guest's");
    ASSERT_TRUE(Begin() && Level() == Guests);
    const std::size_t begun = steps.size();
    ASSERT_TRUE(SignIn());
    EXPECT_EQ(Level(), Visitors);
    ASSERT_TRUE(SignOut());
    EXPECT_EQ(Level(), Guests);
    disk.folder.clear();
    EXPECT_EQ(std::ranges::count_if(steps, &EveryWrite::IsTurn), 2);
    AllowErrors("");
    for (std::size_t step = begun; step < steps.size(); ++step) {
        if (!isTried(step)) continue;
        const std::string machine = "kill-" + std::to_string(step);
        Serve(machine);
        testing::AssertionResult isBack = GuestIsBack(machine);
        EXPECT_TRUE(isBack) << "killed before step " << step << ", " << steps[step];
    }
}

// What goes wrong from a certain file operation on. `Full`: there is no room, but files can be removed and renamed.
// `Frozen`: nothing works. `Once`: only this operation finds no room. A short run begins where the visitor is let in;
// for `Full` also at the first operation, and for the others where the visitor is let out.
enum class Trouble { Full, Frozen, Once };
TEST_F(EveryWrite, AFullOrFailingDiskLosesNoProgress) {
    for (Trouble trouble : {Trouble::Full, Trouble::Frozen, Trouble::Once}) {
        Prepare();
        AllowErrors("");
        disk.isFrozen = trouble != Trouble::Full;
        const int turns = trouble == Trouble::Full ? 1 : 2;
        for (int from = trouble == Trouble::Full ? 0 : 1; IsLong() || from <= turns; ++from) {
            if (IsLong()) Serve("before");
            Copy("before", "trial");
            SitDownAt("trial", "guest");
            ASSERT_TRUE(Begin());
            int step = 0, turn = 0;
            std::string first;
            disk.take = [&](const std::string& what) {
                turn += IsTurn(what);
                const bool begins = first.empty() && (IsLong() ? step == from : turn == from);
                ++step;
                if (begins) first = what;
                return first.empty() || (trouble == Trouble::Once && !begins);
            };
            disk.folder = Machine("trial");
            const bool isIn = SignIn(), isOut = isIn && SignOut();
            disk.folder.clear();
            if (first.empty()) break;  // all steps have been tested
            testing::AssertionResult isBack = GuestIsBack("trial");
            EXPECT_TRUE(isBack) << "trouble " << int(trouble) << " from " << first << " on"
                                << (isIn ? ", signed in" : "") << (isOut ? ", signed out" : "");
        }
    }
}

TEST_F(EveryWrite, APlayerWhoPutsABackupBackIsAskedAndKeepsBothSavesOnAFullDisk) {
    GrowApart();
    ASSERT_TRUE(IsAsked("laptop"));
    AllowErrors("");
    disk.take = [](const std::string&) { return false; };
    disk.folder = Machine("laptop");
    ASSERT_TRUE(Press("PanelPopupSaveSelect", "OnButton_Right"));
    engine::RunFrames(60);
    EXPECT_EQ(Level(), Since) << "the disk has no room to keep both saves";
    EXPECT_TRUE(ui.Find("PanelPopupSaveSelect"));
    disk.folder.clear();
    ASSERT_TRUE(Press("PanelPopupSaveSelect", "OnButton_Right"));
    engine::RunFrames(60);
    EXPECT_EQ(Level(), Lost);
    EXPECT_EQ(PlayerSaveData::Instance->Others().size(), 1u);
}

TEST_F(EveryWrite, AProgramKilledWhileThePlayerChoosesLosesNeitherSave) {
    GrowApart();
    AllowErrors("");
    for (const char* button : {"OnButton_Left", "OnButton_Right"}) {
        Serve("apart");
        Copy("apart", "laptop");
        ASSERT_TRUE(IsAsked("laptop"));
        std::vector<std::string> steps;
        disk.take = [&](const std::string& step) {
            Copy("laptop", "kill-" + std::to_string(steps.size()));
            steps.push_back(step);
            return true;
        };
        disk.folder = Machine("laptop");
        ASSERT_TRUE(Press("PanelPopupSaveSelect", button));
        engine::RunFrames(120), PlayerSaveData::Flush();
        disk.folder.clear();
        EXPECT_GT(steps.size(), 3u);
        for (std::size_t step = 0; step < steps.size(); step += (Stride() + 2) / 3) {
            SCOPED_TRACE(std::string(button) + " killed before " + steps[step]);
            const std::string machine = "kill-" + std::to_string(step);
            Serve(machine);
            if (IsAsked(machine)) continue;
            EXPECT_TRUE(Level() == Lost || Level() == Since) << Level();
            EXPECT_GT(PlayerSaveData::Instance->Others().size(), 0u);
        }
    }
}

TEST_F(EveryWrite, TheOwnersProgressReturnsWhateverFileIsLostDuringAVisit) {
    Prepare();
    Serve("before");
    SitDownAt("guest's", "guest");
    ASSERT_TRUE(Begin() && SignIn());
    SitDownAt("nobody's", "guest");
    Copy("guest's", "visited");
    AllowErrors("");
    for (std::string lost : {"settings.json", "player.visitor-1/settings.json", "player.visitor-1/player.save",
                             "player.visitor-1/here", "player.visitor-1", "player.visitor-1 but here", "player.save"}) {
        Copy("visited", "trial");
        const std::string folder = Machine("trial") + "/robot-fighting/", path = folder + lost;
        // Damages the save; the one before it still exists.
        if (lost == "player.save") (void)Files::WriteWhole(path, "rubbish");
        else if (lost.ends_with("but here"))
            for (const char* file : {"settings.json", "player.save", "player.save.previous"})
                EXPECT_TRUE(Files::Remove(folder + "player.visitor-1/" + file));
        else EXPECT_TRUE(Files::Exists(path) && Files::Remove(path)) << lost;
        EXPECT_TRUE(GuestIsBack("trial")) << lost;
        EXPECT_TRUE(SignIn()) << lost;
        EXPECT_EQ(Level(), Visitors) << lost;
    }
}

TEST_F(EveryWrite, TheOwnerCanPlayEvenIfTheServiceEndedBeforeTheVisitorsSaveCame) {
    Prepare();
    Serve("before");
    SitDownAt("guest's", "guest");
    ASSERT_TRUE(Begin() && SignIn());
    SitDownAt("nobody's", "guest");
    for (const char* file : {"player.save", "player.save.previous"})
        ASSERT_TRUE(Files::Remove(Machine("guest's") + "/robot-fighting/player.visitor-1/" + file));
    AllowErrors("");
    setenv("GAME_SERVICE", "http://127.0.0.1:1", 1);
    SitDownAt("guest's", "guest");
    Scenes::Load("_Intro");
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right") && Stands());
    EXPECT_EQ(Level(), Guests);
}

// In older versions, the visitor's save replaced the owner's, which was kept beside it.
TEST_F(EveryWrite, AFolderOfAnOlderVersionGivesTheOwnerHisProgressBack) {
    Prepare();
    SitDownAt("guest's", "guest");
    ASSERT_TRUE(Begin() && SignIn());
    SitDownAt("nobody's", "guest");
    Copy("guest's", "visited");
    AllowErrors("");
    auto open = [this](const std::string& machine) {
        SitDownAt(machine, "guest");
        if (PlayerSaveData::GiveBackPlace()) engine::Reset();
    };
    for (const char* waits : {"/player.save.of-", "/player.save.before-sync"}) {
        SitDownAt("nobody's", "guest");
        Copy("visited", "older");
        const std::string folder = Machine("older") + "/robot-fighting", visitor = folder + "/player.visitor-1";
        fs::rename(folder + "/player.save", folder + waits);
        for (const char* file : {"/player.save", "/settings.json"}) fs::rename(visitor + file, folder + file);
        fs::remove_all(visitor);
        Copy("older", "now");
        std::vector<std::string> steps;
        disk.take = [&](const std::string& step) {
            Copy("now", "kill-" + std::to_string(steps.size()));
            steps.push_back(step);
            return true;
        };
        disk.folder = Machine("now");
        open("now");
        disk.folder.clear();
        EXPECT_GT(steps.size(), 5u);
        for (std::size_t step = 0; step < steps.size(); step += (Stride() + 2) / 3)
            for (bool isFull : {false, true}) {
                if (!IsLong() && isFull != (step == 0)) continue;
                SCOPED_TRACE(std::string(waits) + (isFull ? " full from " : " killed before ") + steps[step]);
                const std::string machine = "kill-" + std::to_string(step);
                Serve("visited");
                if (isFull) {
                    Copy("older", machine);
                    disk.take = [step, taken = std::size_t(0)](auto&) mutable { return taken++ < step; };
                    disk.folder = Machine(machine);
                    open(machine);
                    disk.folder.clear();
                }
                open(machine);
                ASSERT_TRUE(Begin());
                EXPECT_EQ(Level(), Visitors);
                EXPECT_TRUE(SignOut());
                EXPECT_EQ(Level(), Guests);
            }
    }
}

TEST_F(EveryWrite, AProgramKilledDuringAnActionContinuesFromBeforeOrAfterIt) {
    PrepareEvening();
    std::vector<std::string> steps;
    int count = 0;
    // A short run kills the program only when a new save is about to replace the one before it.
    auto isTried = [](const std::string& step) {
        return IsLong() || (step.starts_with("rename") && step.ends_with("/player.save"));
    };
    disk.take = [&](const std::string& step) {
        if (isTried(step)) Copy("guest's", "kill-" + std::to_string(count));
        ++count;
        steps.push_back(step);
        return true;
    };
    const auto progress = Play("guest's", count);
    for (std::size_t deed = 1; deed < progress.size(); ++deed)
        for (int step = progress[deed - 1].first; step < progress[deed].first; ++step) {
            if (!isTried(steps[std::size_t(step)])) continue;
            const std::string machine = "kill-" + std::to_string(step);
            if (IsLong()) Serve(machine);
            const std::string now = ProgressAt(machine);
            EXPECT_TRUE(now == progress[deed - 1].second || now == progress[deed].second)
                << "deed " << deed << ", killed before " << steps[std::size_t(step)] << ": " << now;
        }
}

TEST_F(EveryWrite, AFullDiskLeavesTheProgressFromBeforeOrAfterAnAction) {
    PrepareEvening();
    AllowErrors("");
    int steps = 0;
    for (int from = Stride() / 2, all = from + 1; from < all; from += Stride()) {
        Serve("before");
        Copy("before", "trial");
        steps = 0;
        disk.take = [&](const std::string&) { return steps++ < from; };
        const auto progress = Play("trial", steps);
        all = steps;
        const std::string now = ProgressAt("trial");
        EXPECT_TRUE(std::ranges::count(progress, now, [](auto& one) { return one.second; }))
            << "full from step " << from << ": " << now;
    }
}
