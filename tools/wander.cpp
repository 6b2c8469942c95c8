// Lets simulated players press random buttons, each in a process of its own, and prints the faults that they find:
//   wander [seeds=1-12] [steps=400] [jobs=3]
//          [out=FOLDER]: keeps the list of steps, a picture of each fault, and silent.txt with all buttons that never
//          reacted. For a page that was out of date, there is also a picture of its earlier state.
//          [film=640-660]: also takes a picture before each of these steps; the steps may differ from the first run,
//          because they depend on how fast the service answers
//          [errand=PANEL]: leads the player to this page, and to no other page that is hard to reach
//          [together]: two players share one service, are friends, and belong to the same alliance
// A seed decides the day, the player's progress and alliance, and the shape of the window. Every other player prefers
// buttons that earlier players haven't pressed. Each fault is printed with its seed, and with the steps from the home
// page as commands for tools/walk.
#include <fmt/format.h>
#include <sys/mman.h>
#include <sys/time.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <csignal>
#include <cstring>
#include <filesystem>
#include <map>
#include <new>
#include <optional>
#include <set>

#include "Collector.h"
#include "Errands.h"
#include "GameScenes.h"
#include "alliance/AllianceManager.h"
#include "alliance/economy/AllianceWallet.h"
#include "core/GameVersion.h"
#include "core/ItemCategory.h"
#include "core/MatchTypes.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/net/Http.h"
#include "engine/render/Picture.h"
#include "engine/render/Window.h"
#include "engine/resources/Resources.h"
#include "engine/resources/Settings.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Scenes.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/LayoutFile.h"
#include "engine/widgets/UIInput.h"
#include "engine/widgets/UIRoot.h"
#include "hub/AsyncGameManager.h"
#include "hub/GameManager.h"
#include "localservice/LocalService.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/ClanCalls.h"
#include "online/clan/ClanMemberCalls.h"
#include "online/clan/QV_Clan.h"
#include "online/records/FriendCalls.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_AsyncNotices.h"
#include "platform/manager/ProjectManager.h"
#include "player/TutorialProgressionData.h"
#include "player/items/RewardAnalyser.h"
#include "progression/EpisodeNode.h"
#include "progression/NodeFight.h"
#include "progression/PlayerProgressionData.h"
#include "progression/StoryModeProgressionData.h"
#include "screens/frame/UIManager.h"
#include "tester/Walkthrough.h"
#include "tester/Wanderer.h"
#include "ui/PopupManager.h"

namespace {

struct Options {
    std::set<std::string> known;  // buttons that earlier players have pressed
    std::set<std::string> seen;   // pages that earlier players have reached
    std::string errand;
    int first = 1, last = 12, steps = 400, jobs = 3;
    std::string out;
    int filmFrom = 0, filmTo = -1;
    bool isTogether = false;
};

// What two players and their common service share.
struct Meeting {
    std::atomic<std::int64_t> now = 1'800'000'000;
    std::atomic<bool> isOpen = false;
    char address[256]{}, userNames[2][64]{};
    std::atomic<int> here = 0, sleeps = 0;
    pid_t host = 0;
};

enum class Alliance { None, Member, Leader };
struct Player {
    int level;
    Alliance alliance = Alliance::None;
};
constexpr Player players[] = {
    {0}, {3}, {8, Alliance::Member}, {12}, {20, Alliance::Leader}, {40, Alliance::Member}, {5}, {26, Alliance::Leader}};
constexpr glm::ivec2 windows[] = {{1280, 720}, {1024, 768}, {2560, 1080}, {640, 360}};

template <class... Parts>
void Tell(const Parts&... parts) {
    std::string line;
    ((line += fmt::format("{}\t", parts)), ...);
    std::ranges::replace(line, '\n', ' ');
    fmt::print("{}\n", line);
    std::fflush(stdout);
}

bool RunUntil(const std::function<bool()>& condition, int frames) {
    while (!condition() && --frames > 0) engine::Frame();
    return frames > 0;
}

bool Press(std::string_view panel, std::string_view button) {
    return RunUntil([=] { return Walkthrough::Press(panel, button).empty(); }, 1800);
}

// Versus fights, events and alliances need an account.
void SignUp(const std::string& name) {
    Press("PanelMenuIntro", "OnButton_Skip");
    RunUntil([] { return Walkthrough::Find("PanelMenuHome"); }, 600);
    engine::RunFrames(120);
    while (PopupManager::Instance->PopupActive()) PopupManager::Instance->DeactivatePopup();
    AsyncGameManager::Instance->OpenLoginPopup(false);
    if (!RunUntil([] { return UIInput::Selected(); }, 600)) return;
    UIInput::Selected()->Type(name);
    Press("PanelPopupLogin", "OnButton_Create");
    RunUntil([] { return !GameManager::IsLocalProfile; }, 1200);
}

void JoinAlliance(bool leads) {
    struct Asker : engine::Tracked {
        ~Asker() { ExpireMark(); }
    } asker;
    if (leads)
        AskService(CreateClan::Own({{"name", "Night Shift"}, {"tag", "NIGHT"}, {"membership", "closed"}}),
                   {&asker, [](auto&) {}});  // the alliance is closed, so that others have to ask before they join
    else
        AskService(SearchClans::Where({{"membership", "open"}}),
                   {&asker, [&](auto& found) {
                        if (found && !found->clans.empty())
                            AskService(JoinClan::Own(*found->clans[0]), {&asker, [](auto&) {}});
                    }});
    RunUntil([] { return AllianceManager::IsInAlliance(); }, 1200);
}

// Whether the next node is of this rare kind. 0: it has reward boxes, 1: it lends the player a robot, 2: it is a choice
// between two fights. Also true if there is no next node.
bool IsRare(int kind) {
    const EpisodeNode* node = StoryModeProgressionData::Current()->GetCurrentNode();
    if (!node || kind == 0) return !node || node->m_nodeType == eNodeType::REWARD_BOX;
    const auto& fights = node->m_nodeFightList;
    return kind == 1 ? !fights.empty() && fights[0]->m_fightType == eFightType::FIGHT_SURPRISE : fights.size() > 1;
}

void Progress(const Player& player, int seed, const std::string& name) {
    PlayerData& data = *PlayerData::Instance;
    PlayerProgressionData::Instance->m_tutorial->SetTutorialCompleteAll();
    data.m_XpLevels->AddXp(int(data.m_XpLevels->GetXpRequired(data.m_XpLevels->m_CurrentXpLevel, player.level)));
    for (int left = player.level / 2; left > 0;)
        left -= !StoryModeProgressionData::Current()->HandleStoryModeProgression();
    for (int left = 100; seed % 3 == 0 && left > 0 && !IsRare(seed / 3 % 3); --left)
        StoryModeProgressionData::Current()->HandleStoryModeProgression();
    data.m_wallet->AttemptCredit(eCurrency::Gold, player.level * 100);
    data.m_wallet->AttemptCredit(eCurrency::Cash, player.level * 5000);
    RewardAnalyser::ProcessItem({eItemCategory::GACHA, 27, 0}, player.level / 2);
    if (player.level >= 12)
        for (auto category : {eItemCategory::SEASON_PASS, eItemCategory::GACHA_REROLL})
            RewardAnalyser::ProcessItem({category, 0, 0}, 1);
    Collector hands{data, StoreDataManager::Instance};
    hands.OpenCases(), hands.Upgrade();
    data.m_XpLevels->CacheXpLevelUp(), RewardAnalyser::ClearQueues();  // skips the popup about the new level
    if (player.level >= 5) SignUp(name);
    if (player.alliance != Alliance::None) JoinAlliance(player.alliance == Alliance::Leader);
}

// While the service's clock stands still, the time adds up and is added afterwards.
struct StandStill {
    bool isOn = false;
    int behind = 0;  // seconds
};

// Moves the service's clock with the game's: one second every sixty frames, however fast they are.
void KeepTime(std::atomic<std::int64_t>& now, StandStill& still) {
    auto tick = [&] {
        still.behind += engine::Time::FrameCount() % 60 == 0;
        if (!still.isOn) now += std::exchange(still.behind, 0);
    };
    Loop::AddLast(tick);
    engine::OnReset([=] { Loop::AddLast(tick); });
}

// A request that counts as another player's: this game ignores the answer, and hears of the change only by the
// service's news.
template <class Call>
struct Elsewhere : Call {
    void Keep(const auto&) const {}
};

void ChangeRole() {
    Ptr<QV_Clan> clan = AllianceManager::IsInAlliance() ? QV_SignedIn::Clan() : nullptr;
    if (!clan || !clan->owner || QV_SignedIn::Player()->bIsClanOwner) return;
    struct Asker : engine::Tracked {
        ~Asker() { ExpireMark(); }
    } asker;
    ClanMemberCall call{ClanCall::Own(), {{"username", QV_SignedIn::userName}}};
    call.user = {"username", clan->owner->userName};
    if (AllianceWallet::MaySpend()) AskService(Elsewhere<DemoteClanMember>{{call, "member"}}, {&asker, [](auto&) {}});
    else AskService(Elsewhere<PromoteClanMember>{{call, "co_leader"}}, {&asker, [](auto&) {}});
    engine::RunFrames(30);
}

// Both players ask each other, which makes them friends.
void Befriend(Meeting& meeting, int me) {
    std::snprintf(meeting.userNames[me], sizeof(meeting.userNames[me]), "%s", QV_SignedIn::userName.c_str());
    ++meeting.here;
    for (int waits = 0; meeting.here < 2 && waits < 600; ++waits) usleep(100'000), engine::Frame();
    struct Asker : engine::Tracked {
        ~Asker() { ExpireMark(); }
    } asker;
    if (meeting.here == 2)
        AskService(SendFriendRequests::To(meeting.userNames[1 - me]), {&asker, [](auto&) {}}), engine::RunFrames(60);
}

// Adds things that the developers can add to a shipped game: a sponsor, two shows to choose from, news about a version
// and about other games, and an offer with a choice of two products.
std::string AddAll(const std::string& folder) {
    auto write = [&](const char* name, std::string_view text) { (void)Files::WriteWhole(folder + "/" + name, text); };
    std::string events(Resources::Text("localservice/events"));
    events.insert(events.find("\"mode\": \"PVP_EVENT\""), "\"isSponsored\": true, ");
    write("events.json", events);
    write("variables.json", fmt::format(R"({{"ENABLE_HOMESCREEN_MORE_GAMES": "1",
                                "WHATSNEW_PROMO_PAYLOAD": "wander;{};9;1;-1;-1;k_WHATS_NEW;1"}})",
                                        GameVersion));
    write("PlayerTeamSystem/PlayerTeamConfig.txt", R"({"m_teamConfigs": [
        {"m_id": "wander", "m_endTime": 4000000000, "m_showTypeList": ["DUVIZIRUD", "VEDEZADUZ"]}]})");
    write("news.json", R"({"newsFeeds": [{"feedId": 1, "feedName": "race", "position": 1, "language": "en",
        "callOfAction": "{\"category\": \"MORE_GAMES\", \"text\": \"Tin Racers\"}"}]})");
    write("Offers/ingame_offer_data.txt", R"({"m_IngameOfferItemList": [
        {"m_OfferId": 0, "m_OfferPlacement": "HOME_SCREEN", "m_DurationHrs": 72, "m_maxLifeTimeCount": 9, "m_lstStoreDataItem": [
            {"m_ItemID": "zelt2.item_bundle.level_5", "m_ItemCategory": "ITEM_BUNDLE", "m_subType1": 115,
             "m_subType2": -1, "PackName": "k_BUNDLE_LEVEL", "m_Icon": "BundleLevel"},
            {"m_ItemID": "zelt2.item_bundle.level_10", "m_ItemCategory": "ITEM_BUNDLE", "m_subType1": 116,
             "m_subType2": -1, "PackName": "k_BUNDLE_LEVEL", "m_Icon": "BundleLevel"}]}]})");
    return folder;
}

// Ends the process after this much processor time; 0 means no limit. Real time would depend on other programs.
void EndAfter(unsigned seconds) {
    itimerval time{};
    time.it_value.tv_sec = seconds;
    setitimer(ITIMER_PROF, &time, nullptr);
    alarm(seconds * 10);  // also ends a process that only waits
}

void Live(int seed, const Options& options, Meeting* meeting) {
    constexpr unsigned Longest = 120;  // seconds for one step
    EndAfter(Longest);
    const Player& player = meeting ? players[2] : players[unsigned(seed) % std::size(players)];
    glm::ivec2 window = windows[unsigned(seed) % std::size(windows)];
    Wanderer wanderer{unsigned(seed)};
    // Every other player prefers buttons that earlier players haven't pressed. The rest don't, because a common button
    // may lead further in another game.
    if (seed % 2) wanderer.known = options.known;
    for (const std::string& button : wanderer.known) Tell("known", button);
    for (const std::string& panel : options.seen) Tell("seen", panel);
    Log::SetListener([&](Log::Level level, std::string_view source, std::string_view text) {
        if (level == Log::Level::Error) wanderer.Report(fmt::format("log, {}: {}", source, text));
    });
    auto openWindow = [=] {
        engine::Window::Open({.title = "wander", .width = window.x, .height = window.y, .offscreen = true});
    };
    // A filmed run repeats a run without pictures. So its window opens only at the first filmed step.
    const bool isFilmed = options.filmTo >= 0;
    if (!options.out.empty() && !isFilmed) openWindow();
    UIRoot::SetScreen(window.x, window.y);
    Meeting alone;
    constexpr int NextDay = 100'000;  // a day and some hours, so that each player meets other events
    alone.now += seed * NextDay;
    std::atomic<std::int64_t>& now = meeting ? meeting->now : alone.now;
    std::optional<LocalService> service;
    bool hasAll = seed % 4 == 2;
    if (!meeting)
        service.emplace(LocalService::Options{.gameName = ProjectManager::GetInstance().gameName,
                                              .offered = hasAll ? AddAll(Files::DataFolder() + "/all") : "",
                                              .clock = [&] { return now.load(); }});
    StandStill still;
    if (!meeting || seed % 2) KeepTime(now, still);  // only one of two players moves their common clock
    setenv("GAME_SERVICE", meeting ? meeting->address : service->Address().c_str(), 1);
    // Lets each frame wait for the service, which answers in real time, while frames are faster.
    engine::Http::SetFrameWait(5);
    Random::Game.Seed(unsigned(seed)), Random::Show.Seed(unsigned(seed));
    GameScenes::Register();
    if (player.level) Settings::SetInt("EulaAccepted", 1);
    Scenes::Load("_Intro");
    if (player.level &&
        RunUntil([&] { return wanderer.Watch(), UIManager::InitializationComplete && GameManager::Instance; }, 1800))
        Progress(player, seed, meeting ? fmt::format("Rusty{}", seed) : "Rusty");
    if (meeting) Befriend(*meeting, seed % 2);

    int pictures = 0, step = 0;
    auto shoot = [&](std::string file) {
        if (!engine::Window::IsOpen()) return std::string();
        file = fmt::format("{}/{}-{}.png", options.out, seed, file);
        engine::Window::DrawFrame();
        (void)engine::Window::Capture().Write(file);
        return file;
    };
    std::string left;
    wanderer.onLeave = [&] { left = shoot("left"); };
    wanderer.onStep = [&](const std::string& word) {
        EndAfter(Longest);
        if (++step == options.filmFrom && isFilmed) openWindow();
        if (step >= options.filmFrom && step <= options.filmTo) shoot(fmt::format("step{:04}", step));
        Tell("step", word);
    };
    // Two players share a clock, which must not stand still for the other player.
    wanderer.onStandStill = [&](bool isOn) { still.isOn = isOn && !meeting; };
    int sleeps = 0;
    auto sleep = [&](int hours) {
        now += hours * 3600;
        if (meeting) sleeps = ++meeting->sleeps;
        if (!QV_AsyncMultiplayer::Instance) return;  // the game is still starting
        QV_AsyncMultiplayer::Instance->GetCurrentTime(), engine::RunFrames(60);
        QV_AsyncNotices::Instance->PollNotificationsOnce(), engine::RunFrames(60);
    };
    wanderer.onSleep = [&](int hours) {
        if (!meeting && QV_AsyncMultiplayer::Instance) ChangeRole();
        sleep(hours);
    };
    wanderer.onFault = [&](const Wanderer::Fault& fault) {
        bool isOld = fault.text.find("out of date") != fault.text.npos;
        if (meeting && (fault.kind.starts_with("A countdown goes up") || (isOld && meeting->sleeps != sleeps)))
            return;  // the other player may have moved the common clock
        std::string file = shoot(std::to_string(++pictures));
        std::error_code isNone;
        if (isOld)
            std::filesystem::rename(left, fmt::format("{}/{}-{}-before.png", options.out, seed, pictures), isNone);
        Tell("fault", fault.kind, fault.text, fault.place, file, engine::Join(fault.way, " "));
    };
    // Leads to pages that neither this player nor an earlier one has seen.
    std::vector<Errand> errands = Errands;
    std::erase_if(errands, [&](auto& one) {
        return options.errand.empty() ? options.seen.contains(one.panel) : one.panel != options.errand;
    });
    Random::Show.Shuffle(errands);
    auto lead = [&](const Errand& errand) {
        Guide guide;
        guide.onStop = [&] { wanderer.LookAround(); };
        guide.onSleep = sleep;
        wanderer.Note(fmt::format("errand={}", errand.panel));
        // A touch outside of the screen, so that no button stays selected by the keys.
        for (auto phase : {engine::FingerPhase::Began, engine::FingerPhase::Ended})
            engine::Input::FeedFinger(0, phase, glm::vec2(-9999)), engine::RunFrames(2);
        bool isThere = errand.lead(guide) && guide.Sees(errand.panel);
        if (isThere) engine::RunFrames(90), shoot(errand.panel);
        if (isThere && !errand.isEnd && !PopupManager::Instance->PopupActive())
            wanderer.Sleep(1), wanderer.LookAround();
        if (isThere && errand.isEnd) engine::Reset(), Scenes::Load("_Intro");
        if (!isThere && guide.isPossible && !options.isTogether)
            wanderer.Report(fmt::format("No way leads to {}: {}", errand.panel, guide.why)), wanderer.LookAround();
        return guide.isPossible;
    };
    wanderer.onSetOut = [&] {
        while (!errands.empty() && PlayerData::Instance && !PlayerData::Instance->m_ownedCharacters.empty()) {
            Errand next = errands.back();
            errands.pop_back();
            if (wanderer.panels.contains(next.panel)) continue;
            if (lead(next)) return true;
            wanderer.GoHome();
        }
        return false;
    };
    if (!options.errand.empty()) wanderer.Wander(1), wanderer.onSetOut();
    wanderer.Wander(options.steps);
    for (auto& [name, button] : wanderer.buttons) Tell("button", name, button.presses, button.answers);
    for (auto& panel : wanderer.panels) Tell("panel", panel);
    if (!left.empty()) std::filesystem::remove(left);
    EndAfter(0);
    Log::SetListener({});
    engine::Reset();
    if (engine::Window::IsOpen()) engine::Window::Close();
}

std::string Told(int seed, const Options& options, const std::string& folder) {
    return fmt::format("{}/{}.txt", options.out.empty() ? folder : options.out, seed);
}

// For a film, restores which buttons and pages were known in the first run, so that the steps are the same.
void Remember(int seed, Options& options, const std::string& folder) {
    options.known.clear(), options.seen.clear();
    for (const std::string& line : engine::Split(engine::Files::Read(Told(seed, options, folder)).Or({}), '\n')) {
        if (line.starts_with("known\t")) options.known.insert(engine::Split(line, '\t')[1]);
        if (line.starts_with("seen\t")) options.seen.insert(engine::Split(line, '\t')[1]);
    }
}

// Starts the player in a process with folders of its own.
pid_t Begin(int seed, Options options, const std::string& folder, Meeting* meeting) {
    if (pid_t child = fork()) return child;
    if (options.filmTo >= 0) Remember(seed, options, folder);
    std::string home = fmt::format("{}/{}", folder, seed);
    std::filesystem::create_directory(home);
    for (const char* name : {"HOME", "XDG_DATA_HOME", "XDG_CONFIG_HOME", "XDG_CACHE_HOME"})
        setenv(name, home.c_str(), 1);
    for (const char* bus : {"DBUS_SESSION_BUS_ADDRESS", "DBUS_SYSTEM_BUS_ADDRESS"})
        setenv(bus, "unix:path=/nowhere", 1);  // keeps the player's reminders off this machine's desktop
    setenv("ALSOFT_DRIVERS", "null", 1);
    if (!std::freopen(Told(seed, options, folder).c_str(), "w", stdout)) _exit(1);
    Live(seed, options, meeting);
    std::fflush(stdout);
    _exit(0);
}

Meeting* Host() {
    void* shared = mmap(nullptr, sizeof(Meeting), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    auto* meeting = new (shared) Meeting;
    pid_t host = fork();  // the memory is shared with the child process
    if (!host) {
        LocalService service({.gameName = ProjectManager::GetInstance().gameName, .isShared = true, .clock = [=] {
                                  return meeting->now.load();
                              }});
        std::snprintf(meeting->address, sizeof(meeting->address), "%s", service.Address().c_str());
        meeting->isOpen = true;
        for (;;) pause();
    }
    meeting->host = host;
    while (!meeting->isOpen) usleep(10'000);
    return meeting;
}

struct Findings {
    struct Fault {
        int count = 0, seed = 0;
        std::string text, place, picture, way;
    };
    std::map<std::string, Fault> faults;
    std::map<std::string, Wanderer::Button> buttons;
    std::map<std::string, int> panels;
    int steps = 0;

    void Add(const std::string& kind, Fault fault) {
        Fault& known = faults[kind];
        fault.count = known.count + 1;
        if (!known.count || fault.way.size() < known.way.size()) known = fault;
        known.count = fault.count;
    }
    void Read(const std::string& file, int seed, int status) {
        std::vector<std::string> way;
        for (const std::string& line : engine::Split(engine::Files::Read(file).Or({}), '\n')) {
            auto parts = engine::Split(line, '\t');
            parts.resize(6);
            if (parts[0] == "step") ++steps, way.push_back(parts[1]);
            if (parts[0] == "fault") Add(parts[1], {0, seed, parts[2], parts[3], parts[4], parts[5]});
            if (parts[0] == "panel") ++panels[parts[1]];
            if (parts[0] != "button") continue;
            buttons[parts[1]].presses += engine::ParseInt(parts[2]);
            buttons[parts[1]].answers += engine::ParseInt(parts[3]);
        }
        if (!status) return;
        way.erase(way.begin(), way.end() - std::min<std::ptrdiff_t>(40, std::ssize(way)));
        const char* end = WIFSIGNALED(status) ? strsignal(WTERMSIG(status)) : "it ended";
        std::string text = fmt::format("The game is gone: {}", end);
        Add(text, {0, seed, text, "", "", engine::Join(way, " ")});
    }
    // Adds the files of a layout's parts, except for parts with a class of their own that nobody has seen.
    void AddParts(const engine::LayoutNode& node, std::set<std::string>& files) const {
        for (const engine::LayoutNode& child : node.children) {
            const std::string* own = child.Value("class");
            if (own && !panels.contains(*own)) continue;
            files.insert(child.file), AddParts(child, files);
        }
    }
    // After many players, returns a page that none of them has reached, so that the next player is led there.
    std::string Missed(const Options& options, std::map<std::string, int>& tries) const {
        constexpr int Many = 12, Tries = 24;
        if (!options.errand.empty() || options.isTogether || options.last - options.first + 1 < Many) return "";
        for (const Errand& errand : Errands)
            if (!panels.contains(errand.panel) && tries[errand.panel]++ < Tries) return errand.panel;
        return "";
    }
    static bool IsForMakers(const std::string& layout) {
        static const std::set<std::string> all{
            "Menu", "Game/PanelGameCheat", "Menu/PanelMenuAICheat", "Popup/PanelPopupSandboxStore",
            "Menu/PanelMenuAllianceLocked",  // for countries in which the developers switch alliances off
            // For loot cases that can be upgraded, which the catalogue doesn't have yet.
            "Popup/PanelPopupItemGachaEarly"};
        return all.contains(layout);
    }
    // A line for each button that never reacted, with its pages: "PanelPopupRepair/buttonLess: STORY 4, HOME 3".
    std::string Silent() const {
        constexpr int Enough = 3;
        std::map<std::string, std::string> pages;
        for (auto& [name, button] : buttons) {
            // The button for full screen only works in a real window.
            bool isWindows = name.ends_with("/toggleFullscreen");
            if (button.answers || button.presses < Enough || isWindows) continue;
            auto parts = engine::Split(name, '/');
            std::size_t end = parts[0].find(':');  // popups have no page name
            std::string page = end == parts[0].npos ? "anywhere" : parts[0].substr(0, end);
            std::string& line = pages[parts[0].substr(end + 1) + "/" + parts.back()];
            line += fmt::format("{} {} {}", line.empty() ? ":" : ",", page, button.presses);
        }
        std::string list;
        for (auto& [name, line] : pages) list += name + line + "\n";
        return list;
    }
    void Print() const {
        for (auto& [kind, fault] : faults)
            fmt::print("{}\n  {} players; seed {}, on {}{}\n  {}\n", fault.text, fault.count, fault.seed, fault.place,
                       fault.picture, fault.way);
        int presses = 0;
        for (auto& [name, button] : buttons) presses += button.presses;
        fmt::print("\nButtons that never answered:\n{}", Silent());
        fmt::print("\nPanels that nobody saw:");
        std::set<std::string> seen;
        std::vector<std::string> all = engine::Layout::All();
        std::vector<engine::LayoutFault> faults;
        for (const std::string& name : all)
            if (panels.contains(name.substr(name.rfind('/') + 1)))
                seen.insert(name), AddParts(*engine::LayoutFiles::Find(name, faults), seen);
        for (const std::string& name : all)
            if (!name.starts_with("Style/") && !seen.contains(name) && !IsForMakers(name)) fmt::print(" {}", name);
        fmt::print("\n\n{} steps, {} presses of {} buttons on {} panels\n", steps, presses, buttons.size(),
                   panels.size());
    }
};

}  // namespace

int main(int count, char** texts) {
    Log::SetConsoleLevel(Log::Level::Error);
    Options options;
    for (int i = 1; i < count; ++i) {
        std::string text = texts[i], value = text.substr(std::min(text.size(), text.find('=') + 1));
        int from = engine::ParseInt(value.substr(0, value.find('-'))),
            to = engine::ParseInt(value.substr(value.find('-') + 1));
        if (text.starts_with("seeds=")) options.first = from, options.last = to;
        if (text.starts_with("film=")) options.filmFrom = from, options.filmTo = to;
        if (text.starts_with("steps=")) options.steps = engine::ParseInt(value);
        if (text.starts_with("jobs=")) options.jobs = engine::ParseInt(value);
        if (text.starts_with("errand=")) options.errand = value;
        if (text == "together") options.isTogether = true;
        if (text.starts_with("out=")) options.out = std::filesystem::absolute(value).string();
    }
    if (!options.out.empty()) std::filesystem::create_directories(options.out);
    std::string folder = (std::filesystem::temp_directory_path() / "wander-XXXXXX").string();
    if (!mkdtemp(folder.data())) return 1;
    Findings findings;
    std::map<pid_t, int> running;
    std::map<int, Meeting*> meetings;  // by the number of the pair
    std::map<std::string, int> tries;
    int seed = options.first;
    auto begin = [&](const Options& his) {
        Meeting* meeting = nullptr;
        if (options.isTogether) {
            Meeting*& known = meetings[seed / 2];
            meeting = known = known ? known : Host();
        }
        running[Begin(seed, his, folder, meeting)] = seed;
        ++seed;
    };
    for (;;) {
        if (std::ssize(running) < options.jobs) {
            if (seed <= options.last) {
                begin(options);
                continue;
            }
            Options led = options;
            led.errand = findings.Missed(options, tries), led.steps = 1;
            if (!led.errand.empty()) {
                begin(led);
                continue;
            }
        }
        if (running.empty()) break;
        int status = 0;
        pid_t ended = wait(&status);
        if (!running.contains(ended)) continue;  // the process that has ended was a service
        findings.Read(Told(running[ended], options, folder), running[ended], status);
        for (auto& [name, button] : findings.buttons) options.known.insert(name);
        for (auto& [name, count] : findings.panels) options.seen.insert(name);
        running.erase(ended);
    }
    for (auto& [pair, meeting] : meetings) kill(meeting->host, SIGKILL);
    findings.Print();
    if (!options.out.empty()) (void)Files::WriteWhole(options.out + "/silent.txt", findings.Silent());
    std::filesystem::remove_all(folder);
}
