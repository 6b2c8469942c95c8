// Plays the game by a list of commands, and takes pictures:
//   walk wait=300 press=PanelMenuEula/OnButton_Accept wait=900 key=Right:60 shot=/tmp/fight.png
//
// size=WIDTHxHEIGHT    size of the window; only as the first command
// -                    reads further commands from the standard input, so that each can follow from the last picture
//
// Time
// wait=N               N game frames, as fast as possible; seconds=N for real time
// until=PANEL          waits until the panel is shown, at most a minute
// later=N              lets N hours pass at the service while the machine sleeps; the next start continues from there
//
// Input
// press=PANEL/HANDLER  presses a button
// key=NAME             presses a key, such as Return; key=NAME:FRAMES holds it; also down=NAME, up=NAME and type=TEXT
// click=X:Y            clicks at this pixel of the picture; also point=X:Y, drag=X:Y:X:Y and wheel=NOTCHES
// finger=ID:X:Y        puts or moves a finger, in units from the screen's centre; lift=ID takes it away
//
// Pictures
// shot=FILE            takes a picture; film=PREFIX:COUNT:FRAMES takes one every FRAMES frames: PREFIX00.png and so on
// clock=PREFIX:FRAMES  takes pictures at that interval during all further commands; clock= ends that
// texts                prints the texts on the screen
// cost=N               draws N pictures and prints their processor time, for all threads and for the main thread,
//                      and the time until a picture was shown
// quality=0, 3 or 6    sets the graphics quality for the next scenes
//
// Pages
// screen=NAME          opens a main page, such as screen=STORE
// errand=PANEL         leads from home to a page that is hard to reach (Errands.h)
// enter                presses the main buttons until a fight begins
// quiet                closes popups
//
// Fights
// fight=N              plays until the results, at most N seconds; beaten plays until the last hit
// step=NAME            plays until the guided fight reaches this step
// faint                leaves the opponents 1 point of health; lose does that to the player's robots
// match=NAME, arena=NAME, opponent=NAME, rating=N
//                      set the kind of match and the arena for all further fights, and the opponent or its
//                      strength for the next one
//
// The player
// give=CATEGORY:TYPE:SUBTYPE:COUNT  gives an item, such as GACHA:27:0:3
// hurt=N               leaves the player's robots N percent of their health
// episodes=N, nodes=N  wins the next N episodes of the story, or nodes of the present map
// level=N              gives the experience for this account level
// collect              opens all loot cases, and upgrades the best robots
// learnt               finishes all lessons; forget=NAME starts one again
//
// The program
// away                 leaves the window for a moment
// start                restarts the game
// offline, online      cut the connection, and restore it
#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <chrono>
#include <cstdio>
#include <ctime>
#include <iostream>
#include <memory>
#include <optional>
#include <string>
#include <thread>

#include "Collector.h"
#include "Errands.h"
#include "GameScenes.h"
#include "MovedClock.h"
#include "core/Arenas.h"
#include "core/GameClock.h"
#include "core/ItemCategory.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/net/Http.h"
#include "engine/render/Picture.h"
#include "engine/render/Renderer.h"
#include "engine/render/Window.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Time.h"
#include "engine/widgets/Widgets.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/MatchKinds.h"
#include "localservice/LocalService.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_AsyncNotices.h"
#include "platform/internet/Online.h"
#include "platform/manager/ProjectManager.h"
#include "player/PlayerData.h"
#include "player/TutorialProgressionData.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/XpLevels.h"
#include "progression/EpisodeData.h"
#include "progression/FightBase.h"
#include "progression/MapPosition.h"
#include "progression/MapProgress.h"
#include "progression/OpponentData.h"
#include "progression/PlayedMap.h"
#include "progression/PlayerProgressionData.h"
#include "progression/StoryModeProgressionData.h"
#include "robots/CharacterDetails.h"
#include "screens/frame/UIManager.h"
#include "tester/Walkthrough.h"
#include "ui/PopupManager.h"
#include "ui/events/FightEffectEvents.h"
#include "ui/events/TutorialEvents.h"
#include "ui/settings/GameSettingsData.h"
#include "ui/settings/QualityCheck.h"

namespace {

void Press(std::string_view target) {
    std::size_t slash = target.find('/');
    std::string reason = Walkthrough::Press(target.substr(0, slash), target.substr(slash + 1));
    if (!reason.empty()) fmt::print("{}\n", reason);
}

engine::Key KeyOf(std::string_view name) {
    auto key = ParseEnum<engine::Key>(name);
    if (key == engine::Key::None) fmt::print("no key is called {}\n", name);
    return key;
}

void Hold(std::string_view text) {
    std::size_t colon = text.find(':');
    int frames = 4;
    if (colon != text.npos) std::from_chars(text.data() + colon + 1, text.data() + text.size(), frames);
    Walkthrough::Hold(KeyOf(text.substr(0, colon)), frames);
}

void Draw(const std::string& file) {
    bool isPlain = engine::Renderer::GetQuality() == engine::Renderer::Quality::Low;
    for (int i = 0; i < 3 && isPlain; ++i)
        // Draws several times, because a low-quality floor reflects the previous picture.
        (void)engine::Window::Capture();
    (void)engine::Window::Capture().Write(file);
}

void Shoot(const std::string& file) {
    engine::Frame();  // doesn't show the frame, because a picture in high quality takes long
    Draw(file);
}

struct ByTheClock {
    std::string prefix;
    int every = 0, frames = 0, taken = 0;

    void Follow() {
        engine::Loop::AfterFrame([this] {
            if (every && ++frames % every == 0) Draw(fmt::format("{}{:03}.png", prefix, taken++));
            Follow();
        });
    }
} byTheClock;

void SetClock(std::string_view text) {
    auto parts = Split(text, ":");
    parts.resize(2);
    byTheClock = {.prefix = parts[0], .every = ParseInt(parts[1], 0)};
}

// The kind of match and the arena for all further fights. They have no effect on a fight whose squad is confirmed.
eMatchType asked = eMatchType::NONE;
std::optional<eArenaType> arena;
void SetMatch() {
    const auto& fight = MapPosition::Current().m_currentFight;
    if (fight && asked != eMatchType::NONE) fight->m_matchType = asked;
    const auto& episode = MapPosition::Current().m_currentEpisode;
    if (episode && arena) episode->m_arenaType = *arena;
}

eCharacterNames Robot(std::string_view name) {
    for (eCharacterNames robot : EnumValues<eCharacterNames>())
        if (engine::EqualsIgnoreCase(NameOf(robot), name)) return robot;
    fmt::print("no robot {}\n", name);
    return {};
}

void Film(std::string_view text) {
    auto parts = Split(text, ":");
    parts.resize(3);
    for (int i = 0; i < ParseInt(parts[1], 10); ++i) {
        Shoot(fmt::format("{}{:02}.png", parts[0], i));
        engine::RunFrames(ParseInt(parts[2], 30) - 1);
    }
}

void Give(std::string_view text) {
    auto parts = Split(text, ":");
    parts.resize(4);
    ItemInfo item(ParseEnum<eItemCategory>(parts[0]), ParseInt(parts[1], 0), ParseInt(parts[2], 0));
    RewardAnalyser::ProcessItem(item, ParseInt(parts[3], 1));
}

void Touch(std::string_view text) {
    auto parts = Split(text, ":");
    parts.resize(3);
    int id = ParseInt(parts[0], 1);
    Input::FeedFinger(id, Input::FindFinger(id) ? FingerPhase::Moved : FingerPhase::Began,
                      {ParseInt(parts[1], 0), ParseInt(parts[2], 0)});
    engine::RunFrames(2);
}

// Reads one or more positions, such as "X:Y:X:Y", in pixels from the picture's upper left corner. Returns units of the
// screen.
std::vector<glm::vec2> Places(std::string_view text) {
    std::vector<glm::vec2> places;
    auto parts = Split(text, ":");
    glm::vec2 picture = engine::Window::Pixels();
    for (std::size_t i = 0; i + 1 < parts.size(); i += 2) {
        glm::vec2 pixel(ParseInt(parts[i], 0), ParseInt(parts[i + 1], 0));
        places.push_back((pixel - picture / 2.f) * glm::vec2(1, -1) * (1080 / picture.y));
    }
    return places;
}

// Plays until the hit that decides the fight. A special move may still go on then.
void PlayToLastBlow() {
    struct : engine::Tracked {
        bool isOver = false;
    } fight;
    FightEffectEvents::OnLastBlow.Add(&fight, [&](AnimationController*, float) { fight.isOver = true; });
    for (int left = 3600; left-- && !fight.isOver;) Walkthrough::Fight(0.01f);
}

void Drag(const std::vector<glm::vec2>& places) {
    if (places.empty()) return;
    Input::FeedPointer(places[0]);
    engine::RunFrames(2);
    Input::FeedFinger(0, FingerPhase::Began, places[0]);
    engine::RunFrames(3);
    for (int i = 1; i <= 10 && places.size() > 1; ++i, engine::RunFrames(1)) {
        glm::vec2 place = glm::mix(places[0], places[1], float(i) / 10);
        Input::FeedPointer(place), Input::FeedFinger(0, FingerPhase::Moved, place);
    }
    Input::FeedFinger(0, FingerPhase::Ended, places.back());
    engine::RunFrames(2);
}

void Lift(int id) {
    if (const Finger* finger = Input::FindFinger(id)) Input::FeedFinger(id, FingerPhase::Ended, finger->position);
    engine::RunFrames(2);
}

// The time of this clock in milliseconds. Processor time is a good measure, because other programs hardly change it.
double Worked(clockid_t clock) {
    timespec time{};
    clock_gettime(clock, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

void PrintCost(int pictures) {
    // Not measured, because the first pictures also create shaders and textures.
    for (int i = 0; i < 3; ++i) engine::Window::Step();
    constexpr clockid_t clocks[] = {CLOCK_PROCESS_CPUTIME_ID, CLOCK_THREAD_CPUTIME_ID, CLOCK_MONOTONIC};
    std::vector<double> costs[3];
    for (int i = 0; i < pictures; ++i) {
        engine::Frame();
        double before[3];
        for (int c = 0; c < 3; ++c) before[c] = Worked(clocks[c]);
        engine::Window::ShowFrame();
        for (int c = 0; c < 3; ++c) costs[c].push_back(Worked(clocks[c]) - before[c]);
    }
    for (auto& each : costs) std::ranges::sort(each);
    auto middle = std::size_t(pictures) / 2;
    fmt::print(
        "a picture {:.0f} ms on all cores, {:.1f} of them on the first; shown after {:.1f}, the fastest {:.1f}\n",
        costs[0][middle], costs[1][middle], costs[2][middle], costs[2][0]);
    const engine::Renderer::Count& count = engine::Renderer::LastCount();
    fmt::print("its scene: {} draw calls in {} passes, {:.0f} MB of pictures, {:.0f} MB to draw into\n",
               count.drawCalls, count.passes, double(count.textureBytes) / 1e6, double(count.targetBytes) / 1e6);
}

// The local service's time. Null if another service is used.
std::unique_ptr<MovedClock> ownTime;
void StartServices() {
    std::string folder = engine::Files::DataFolder();
    ownTime = std::make_unique<MovedClock>(folder + "/clock");
    // The game finds this service by itself, without an address.
    LocalService::Shared({.file = folder + "/service.jsonl",
                          .gameName = ProjectManager::GetInstance().gameName,
                          .offered = folder + "/offered",
                          .clock = [] { return ownTime->Seconds(); }});
}

// Frames are faster than real time. The service's clock follows the game's, because its next answer would otherwise set
// the game's clock back.
void FollowFrames() {
    engine::Loop::AfterFrame([] {
        if (ownTime && QV_AsyncMultiplayer::IsTimerInitialized) ownTime->Reach(GameClock::Seconds());
        FollowFrames();
    });
}

// `stood`: real seconds that the game has waited for its next command.
void GoOn(double stood) {
    if (stood < 1 || !QV_AsyncMultiplayer::IsTimerInitialized) return;
    GameClock::SetServer(GameClock::Seconds() + std::int64_t(stood));
    QV_AsyncMultiplayer::Instance->GetCurrentTime();
}

bool Hear(std::string& word) {
    if (ownTime) ownTime->Keep();  // saves the service's time, because the program may be ended while it waits
    double since = Time::Wall();
    bool isTold = bool(std::cin >> word);
    GoOn(Time::Wall() - since);
    return isTold;
}

void PrintTexts() {
    for (auto* label : engine::FindAll<UILabel>())
        if (!label->Text().empty() && label->Alpha() > 0.1f)
            fmt::print("  {}: {}\n", label->Object().Path(), label->Text());
}

void Do(std::string_view text) {
    std::string_view name = text.substr(0, text.find('=')), value = text.substr(std::min(text.size(), name.size() + 1));
    int number = 0;
    std::from_chars(value.data(), value.data() + value.size(), number);
    if (name == "wait") engine::RunFrames(number);
    else if (name == "seconds") {
        for (int left = number * 60; left-- > 0; std::this_thread::sleep_for(std::chrono::milliseconds(16)))
            engine::Frame();
    } else if (name == "press") Press(value);
    else if (name == "key") Hold(value);
    else if (name == "type") Input::FeedText(value);
    else if (name == "down" || name == "up") Input::FeedKey(KeyOf(value), name == "down");
    else if (name == "click" || name == "drag") Drag(Places(value));
    else if (name == "point") {
        for (glm::vec2 place : Places(value)) Input::FeedPointer(place);
        engine::RunFrames(2);
    } else if (name == "wheel") Input::FeedWheel(float(number)), engine::RunFrames(2);
    else if (name == "finger") Touch(value);
    else if (name == "lift") Lift(number);
    else if (name == "fight") fmt::print("the fight {}\n", Walkthrough::Fight(float(number)) ? "has ended" : "goes on");
    else if (name == "beaten") PlayToLastBlow();
    else if (name == "enter") {
        bool isOn = false;
        // Presses once at a time, so that `SetMatch` can change the fight before it begins.
        for (int left = 120; left-- && !isOn; SetMatch()) isOn = Walkthrough::EnterFight(0.5f);
        if (!isOn) fmt::print("no fight has begun\n");
    } else if (name == "step")
        for (int left = 300; left-- && NameOf(TutorialEvents::TutorialControlState()) != value;)
            Walkthrough::Fight(0.01f);
    else if (name == "give") Give(value);
    else if (name == "hurt")
        for (auto& robot : PlayerData::Instance->AllCharacters())
            robot->SetCurrentHealth(robot->m_Health * float(number) / 100);
    else if (name == "faint" || name == "lose") {
        for (auto* robot : engine::FindAll<AnimationController>())
            if (robot->IsUserRobot() == (name == "lose")) robot->m_HealthManager->SetCurrentHealth(1);
    } else if (name == "episodes")
        // A game that hasn't begun has no current node.
        while (number > 0 && StoryModeProgressionData::Current()->GetCurrentNode())
            number -= !StoryModeProgressionData::Current()->HandleStoryModeProgression();
    else if (name == "nodes")
        while (number-- > 0) PlayedMap::Progress()->FinishNode();
    else if (name == "level") {
        XpLevels& levels = *PlayerData::Instance->m_XpLevels;
        levels.AddXp(int(levels.GetXpRequired(levels.m_CurrentXpLevel, number)));
    } else if (name == "collect") {
        Collector hands{*PlayerData::Instance, StoreDataManager::Instance};
        hands.OpenCases(), hands.Upgrade();
        RewardAnalyser::ClearQueues();  // skips the popups about what was won
    } else if (name == "learnt") PlayerProgressionData::Instance->m_tutorial->SetTutorialCompleteAll();
    else if (name == "forget")
        PlayerProgressionData::Instance->m_tutorial->ResetTutorial(TutorialProgressionData::GetTutorial(value));
    else if (name == "match") asked = ParseEnum<eMatchType>(value), SetMatch();
    else if (name == "arena") arena = ParseEnum<eArenaType>(value), SetMatch();
    else if (name == "rating")
        for (auto& opponent : MapPosition::Current().m_currentFight->m_oppList) opponent->MatchRating(float(number));
    else if (name == "opponent")
        MapPosition::Current().m_currentFight->m_oppList[0]->Replace(Robot(value), eRarity::STAR_4);
    else if (name == "quiet") {
        for (int left = 20; left--; engine::RunFrames(20))
            if (PopupManager::Instance->PopupActive()) PopupManager::Instance->DeactivatePopup();
    } else if (name == "screen") UIManager::Instance->OnMenuUITransition(ParseEnum<UIManagerEvents::MenuState>(value));
    else if (name == "quality") {
        GameSettingsData& settings = *GameSettingsData::Instance;
        settings.GraphicsLevel = number, settings.ResoultionFactor = -1;  // -1: the level's usual resolution
        QualityCheck::Init(settings.GraphicsLevel, settings.ResoultionFactor);
    } else if (name == "away") engine::Loop::Pause(true), engine::RunFrames(30), engine::Loop::Pause(false);
    else if (name == "start") {
        engine::Reset();
        if (ownTime) StartServices();  // the local service ends with the game and would forget the hours
        Scenes::Load("_Intro");
    } else if (name == "offline") SetOnlineForTests(false);
    else if (name == "online") SetOnlineForTests({});
    else if (name == "later") {
        if (!ownTime) return fmt::print("the time is moved where the services run\n");
        ownTime->Pass(number * 3600);
        engine::Window::OnWake();
        // The game hasn't asked the service for the time yet, and will do so when it starts.
        if (!QV_AsyncMultiplayer::IsTimerInitialized) return;
        QV_AsyncMultiplayer::Instance->GetCurrentTime(), engine::RunFrames(60);
        QV_AsyncNotices::Instance->PollNotificationsOnce(), engine::RunFrames(60);
    } else if (name == "errand") {
        auto errand = std::ranges::find(Errands, value, &Errand::panel);
        Guide guide;
        guide.onSleep = [](int hours) { Do(fmt::format("later={}", hours)); };
        if (errand != Errands.end() && !errand->lead(guide)) fmt::print("no way leads there: {}\n", guide.why);
    } else if (name == "cost") PrintCost(std::max(number, 1));
    else if (name == "texts") PrintTexts();
    else if (name == "until") {
        int left = 3600;
        while (!Walkthrough::Find(value) && --left > 0) engine::Frame();
        if (!left) fmt::print("{} was not shown\n", value);
    } else if (name == "shot") Shoot(std::string(value));
    else if (name == "film") Film(value);
    else if (name == "clock") SetClock(value);
    else if (name == "-")
        for (std::string word; Hear(word);) Do(word);
    std::fflush(stdout);
}

}  // namespace

int main(int count, char** texts) {
    int width = 1280, height = 720;
    if (count > 1) std::sscanf(texts[1], "size=%dx%d", &width, &height);
    engine::Window::Open({.title = "walk", .width = width, .height = height, .offscreen = true});
    // Lets each frame wait for the service, which answers in real time, while frames are faster.
    engine::Http::SetFrameWait(5);
    if (!std::getenv("GAME_SERVICE")) StartServices();
    GameScenes::Register();
    auto follow = [] { byTheClock.Follow(), FollowFrames(); };
    follow();
    engine::OnReset(follow);
    Scenes::Load("_Intro");
    for (int i = 1; i < count; ++i) Do(texts[i]);
    engine::Reset();
    engine::Window::Close();
}
