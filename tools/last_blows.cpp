// Measures what the picture shows of the hit that ends a fight:
//   last_blows all|COUNT|WINNER,BEATEN[;WINNER,BEATEN..] [SEED [FOLDER [QUALITY [ARENA]]]]
// COUNT is a number of random pairs. Prints how much can be seen of the fist, of the head that it hits, and of both
// faces, and the distance between fist and head; the worst hits come first. With a FOLDER there is a picture of each
// hit. "all" places each robot in front of each other one, without a fight.
// "hits:COUNT" lets COUNT pairs fight, and measures all hits: the volume in litres in which the robots overlap, and
// what can be seen of faces and fist.
// "clock:COUNT" lets COUNT pairs fight, and prints each second how much of both faces can be seen. With a FOLDER there
// is a picture of each hidden face.
#include <cstdio>

#include "core/Arenas.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/render/Camera.h"
#include "engine/render/Picture.h"
#include "engine/render/Renderer.h"
#include "engine/render/Window.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Time.h"
#include "engine/widgets/Layout.h"
#include "fight/body/RobotBody.h"
#include "fight/body/RobotLook.h"
#include "fight/camera/KnockOutShot.h"
#include "fight/fighter/AnimationController.h"
#include "fight/match/FightHands.h"
#include "fight/match/GameStateMachine.h"
#include "fight/match/HeadlessFight.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "ui/PanelBase.h"
#include "ui/events/FightEffectEvents.h"

namespace {

struct Pair {
    std::string winner, beaten;
    bool isPlayers = true;  // the winner is the player's robot
    eArenaType arena = eArenaType::STADIUM;
    unsigned seed = 1;
};

struct LastBlow {
    Pair pair;
    std::string blow;
    float fist = 0, struck = 0, faces[2] = {}, whole = 0, apart = 0, shared = 0;
    float Worst() const { return std::min({fist, struck, faces[0] * 1.6f, faces[1] * 1.6f, whole}); }
};

struct Watcher : engine::Tracked {
    Ref<AnimationController> beaten;
    Watcher() {
        FightEffectEvents::OnLastBlow.Add(this, [this](AnimationController* robot, float) { beaten = robot; });
    }
};

LastBlow Measure(const Pair& pair, const RobotBody& winner, const RobotBody& beaten, const BodiesSeen::Lens& lens) {
    BodiesSeen bodies(winner, &beaten, 0.04f);
    BodiesSeen::Shares seen = bodies.From(lens);
    float left = bodies.Apart(BodiesSeen::LeftHand, BodiesSeen::Head),
          right = bodies.Apart(BodiesSeen::RightHand, BodiesSeen::Head);
    return {pair,
            "",
            seen.free[0][left < right ? BodiesSeen::LeftHand : BodiesSeen::RightHand],
            seen.free[1][BodiesSeen::Head],
            {seen.face[0], seen.face[1]},
            std::min(seen.whole[0], seen.whole[1]),
            std::min(left, right)};
}

std::vector<LastBlow> MeetAll(const std::vector<std::string>& names) {
    std::vector<LastBlow> blows;
    double looked = 0;
    std::vector<RobotBody*> bodies[2];
    for (const std::string& name : names)
        for (auto& side : bodies) side.push_back(SceneObject::New(name)->Add<RobotBody>(name));
    for (std::size_t one = 0; one < names.size(); ++one)
        for (std::size_t two = 0; two < names.size(); ++two) {
            if (one == two) continue;
            RobotBody &winner = *bodies[0][one], &beaten = *bodies[1][two];
            winner.transform().SetPosition({-0.9f, 0, 0}), winner.transform().SetAngles({0, 90, 0});
            beaten.transform().SetPosition({0.9f, 0, 0}), beaten.transform().SetAngles({0, -90, 0});
            beaten.SetMirrored(true);
            const char* kind = std::array{"", "up", "hook", "leap"}[(one + two) % 4];
            double since = Time::Wall();
            BodiesSeen::Lens lens = KnockOutShot::Show(winner, beaten, kind, 1, 16.0f / 9);
            looked += Time::Wall() - since;
            blows.push_back(Measure({names[one], names[two]}, winner, beaten, lens));
            blows.back().blow = fmt::format("finish{}", kind);
        }
    fmt::print("the place for the camera is found in {:.1f} ms\n", looked * 1000 / double(blows.size()));
    return blows;
}

// Plays a fight up to its last hit, and measures that. False if nobody has won after 90 seconds.
bool Play(const Pair& pair, LastBlow& result, const std::string& file) {
    Random::Game.Seed(pair.seed), Random::Show.Seed(pair.seed);
    GameStateMachine::Reset();
    FightSetup setup;
    setup.arena = pair.arena, setup.aiSeed = pair.seed, setup.aiDifficulty = 25;
    auto robot = [](const std::string& name, bool wins) {
        return HeadlessFight::Team{HeadlessFight::RobotLike(name, wins ? 5000 : 1)};
    };
    HeadlessFight fight(robot(pair.isPlayers ? pair.winner : pair.beaten, pair.isPlayers),
                        robot(pair.isPlayers ? pair.beaten : pair.winner, !pair.isPlayers), setup,
                        pair.isPlayers ? FightHands::Human(pair.seed, 0.8f) : FightHands::Nothing());
    engine::Layout::Create<PanelBase>("03_UI_Assets/Prefabs/Game/PanelGameNotification", nullptr)->Initialize(true);
    Watcher watcher;
    for (int left = 60 * 90; !watcher.beaten && left > 0; --left)
        if (!fight.Step()) return false;
    if (!watcher.beaten) return false;
    for (int i = 0; i < 20; ++i) fight.Step();
    AnimationController& winner = *watcher.beaten->Opponent();
    auto* eye = engine::Camera::Main();
    result = Measure(pair, *winner.Get<RobotBody>(), *watcher.beaten->Get<RobotBody>(),
                     {eye->transform().Position(), eye->transform().Rotation(), eye->fieldOfView});
    result.blow = NameOf(winner.GetState());
    if (!file.empty()) {
        Window::DrawFrame(), Window::DrawFrame();
        if (auto written = Window::Capture().Write(file); !written) std::puts(written.Error().c_str());
    }
    return true;
}

// Plays twenty seconds of a fight and measures its hits. The picture shows the hit in which the robots overlap most.
void PlayHits(const Pair& pair, std::vector<LastBlow>& hits, const std::string& file) {
    Random::Game.Seed(pair.seed), Random::Show.Seed(pair.seed);
    GameStateMachine::Reset();
    FightSetup setup;
    setup.arena = pair.arena, setup.aiSeed = pair.seed, setup.aiDifficulty = 25;
    HeadlessFight fight({HeadlessFight::RobotLike(pair.winner, 9000)}, {HeadlessFight::RobotLike(pair.beaten, 9000)},
                        setup, FightHands::Human(pair.seed, 0.8f));
    float worst = 0;
    int stopped = 0;
    for (int left = 60 * 60; left > 0 && fight.Seconds() < 20 && fight.Step(); --left) {
        std::vector<AnimationController*> robots = engine::FindAll<AnimationController>();
        auto hit = std::ranges::find_if(robots, [](auto* robot) {
            return robot->blows.IsStoppedByBlow() && robot->IsInAttackReaction() && robot->Opponent();
        });
        stopped = hit == robots.end() ? 0 : stopped + 1;
        if (stopped != 3) continue;
        AnimationController &struck = **hit, &giver = *struck.Opponent();
        auto *one = giver.Get<RobotBody>(), *two = struck.Get<RobotBody>();
        auto* eye = engine::Camera::Main();
        hits.push_back(Measure({giver.IsUserRobot() ? pair.winner : pair.beaten,
                                giver.IsUserRobot() ? pair.beaten : pair.winner, giver.IsUserRobot()},
                               *one, *two,
                               {eye->transform().Position(), eye->transform().Rotation(), eye->fieldOfView}));
        hits.back().blow = NameOf(giver.GetState());
        BodiesSeen bodies(*one, two, 0.04f);
        hits.back().shared = bodies.Shared();
        for (auto part : {BodiesSeen::Trunk, BodiesSeen::Limb})
            for (auto hand : {BodiesSeen::LeftHand, BodiesSeen::RightHand})
                hits.back().apart = std::min(hits.back().apart, bodies.Apart(hand, part));
        if (file.empty() || hits.back().shared <= worst) continue;
        worst = hits.back().shared;
        Window::DrawFrame(), Window::DrawFrame();
        if (auto written = Window::Capture().Write(file); !written) std::puts(written.Error().c_str());
    }
}

constexpr float Hidden = 0.3f;  // a face counts as hidden if less of it can be seen

// Plays twenty seconds of a fight, and adds what can be seen of both faces each second.
void PlayByClock(const Pair& pair, std::vector<float>& faces, const std::string& folder) {
    Random::Game.Seed(pair.seed), Random::Show.Seed(pair.seed);
    GameStateMachine::Reset();
    FightSetup setup;
    setup.arena = pair.arena, setup.aiSeed = pair.seed, setup.aiDifficulty = 25;
    HeadlessFight fight({HeadlessFight::RobotLike(pair.winner, 9000)}, {HeadlessFight::RobotLike(pair.beaten, 9000)},
                        setup, FightHands::Human(pair.seed, 0.8f));
    for (int frame = 0; frame < 60 * 60 && fight.Seconds() < 20 && fight.Step(); ++frame) {
        std::vector<AnimationController*> robots = engine::FindAll<AnimationController>();
        if (frame % 60 || fight.Seconds() <= 0 || robots.size() < 2) continue;
        auto* eye = engine::Camera::Main();
        BodiesSeen bodies(*robots[0]->Get<RobotBody>(), robots[1]->Get<RobotBody>(), 0.04f);
        const auto seen = bodies.From({eye->transform().Position(), eye->transform().Rotation(), eye->fieldOfView});
        for (int i : {0, 1}) {
            faces.push_back(seen.face[i]);
            if (!folder.empty() && seen.face[i] < Hidden) {
                Window::DrawFrame(), Window::DrawFrame();
                (void)Window::Capture().Write(fmt::format("{}/{:04}_{}_{}.png", folder, faces.size(),
                                                          robots[i]->Get<RobotBody>()->Look().name,
                                                          NameOf(robots[i]->GetState())));
            }
            fmt::print("{:3.0f}% {} {} at {} s, {} to {}\n", seen.face[i] * 100,
                       robots[i]->Get<RobotBody>()->Look().name, NameOf(robots[i]->GetState()), int(fight.Seconds()),
                       pair.winner, pair.beaten);
        }
    }
}

std::vector<std::string> AllRobots() {
    std::vector<std::string> names;
    for (auto& robot : CharMasterCollection::Instance().m_CharCollection)
        if (robot->m_prefabName != "platzhalter") names.push_back(robot->m_prefabName);
    std::ranges::sort(names);
    names.erase(std::unique(names.begin(), names.end()), names.end());
    return names;
}

std::vector<Pair> Drawn(int count, unsigned seed) {
    Random lot(seed);
    std::vector<std::string> names = AllRobots();
    constexpr eArenaType arenas[] = {eArenaType::STADIUM, eArenaType::ROOFTOP, eArenaType::CITY,    eArenaType::HANGAR,
                                     eArenaType::CAVE,    eArenaType::THE_PIT, eArenaType::SHIPYARD};
    std::vector<Pair> pairs;
    while (int(pairs.size()) < count) {
        Pair pair{lot.Pick(names), lot.Pick(names), lot.Chance(0.5f), arenas[pairs.size() % std::size(arenas)],
                  seed * 1000 + unsigned(pairs.size())};
        if (pair.winner != pair.beaten) pairs.push_back(pair);
    }
    return pairs;
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 2) return std::puts("last_blows COUNT|WINNER,BEATEN;.. [SEED [FOLDER [QUALITY [ARENA]]]]"), 2;
    Window::Options options;
    options.offscreen = true;
    if (!Window::Open(options)) return 1;
    Renderer::SetQuality(Renderer::Quality(count > 4 ? ParseInt(arguments[4], 0) : 0));
    auto seed = unsigned(count > 2 ? ParseInt(arguments[2], 1) : 1);
    std::vector<Pair> pairs;
    std::vector<LastBlow> results;
    if (std::string_view(arguments[1]).starts_with("clock:")) {
        std::vector<float> faces;
        for (const Pair& pair : Drawn(ParseInt(arguments[1] + 6, 10), seed))
            PlayByClock(pair, faces, count > 3 ? arguments[3] : "");
        const auto hidden = std::ranges::count_if(faces, [](float face) { return face < Hidden; });
        fmt::print("{} faces, {:.0f}% of them hidden\n", faces.size(), 100.0 * double(hidden) / double(faces.size()));
        engine::Reset();
        return Window::Close(), 0;
    }
    if (std::string_view(arguments[1]) == "all") results = MeetAll(AllRobots());
    else if (std::string_view(arguments[1]).starts_with("hits:")) {
        std::string folder = count > 3 ? arguments[3] : "";
        for (const Pair& pair : Drawn(ParseInt(arguments[1] + 5, 10), seed))
            PlayHits(pair, results,
                     folder.empty() ? "" : fmt::format("{}/{}_{}.png", folder, pair.winner, pair.beaten));
    } else if (std::string_view(arguments[1]).find(',') == std::string_view::npos)
        pairs = Drawn(ParseInt(arguments[1], 10), seed);
    else
        for (const std::string& text : Split(arguments[1], ";")) {
            auto names = Split(text, ",");
            for (bool isPlayers : {true, false}) pairs.push_back({names[0], names.back(), isPlayers, {}, seed});
        }
    for (std::size_t i = 0; i < pairs.size(); ++i) {
        if (count > 5) pairs[i].arena = ParseEnum(arguments[5], eArenaType::STADIUM);
        LastBlow result;
        const Pair& pair = pairs[i];
        std::string file = count > 3 && *arguments[3]
                               ? fmt::format("{}/{:02}_{}_{}.png", arguments[3], i, pair.winner, pair.beaten)
                               : "";
        if (Play(pair, result, file)) results.push_back(result);
        else fmt::print("{} did not beat {}\n", pair.winner, pair.beaten);
    }
    std::ranges::sort(results, {}, &LastBlow::Worst);
    fmt::print("worst fist struck faces     whole apart\n");
    LastBlow mean;
    int bad = 0;
    for (const LastBlow& r : results) {
        fmt::print("{:4.0f}% {:4.0f} {:5.0f}  {:4.0f} {:4.0f} {:5.0f} {:3.0f} cm {:3.0f} l  {} beats {} with {}{}\n",
                   r.Worst() * 100, r.fist * 100, r.struck * 100, r.faces[0] * 100, r.faces[1] * 100, r.whole * 100,
                   r.apart * 100, r.shared, r.pair.winner, r.pair.beaten, r.blow,
                   r.pair.isPlayers ? "" : " (opponent)");
        float share = 1 / float(results.size());
        mean.fist += r.fist * share, mean.struck += r.struck * share, mean.whole += r.whole * share,
            mean.apart += r.apart * share;
        for (int i : {0, 1}) mean.faces[i] += r.faces[i] * share;
        bad += r.Worst() < 0.4f || r.apart > 0.2f, mean.shared += r.shared * share;
    }
    fmt::print(
        "{} last blows; seen on average: fist {:.0f}%, struck head {:.0f}%, faces {:.0f}% and {:.0f}%, whole "
        "{:.0f}%; fist and head {:.0f} cm apart; {:.1f} litres in one another; {} bad ones\n",
        results.size(), mean.fist * 100, mean.struck * 100, mean.faces[0] * 100, mean.faces[1] * 100, mean.whole * 100,
        mean.apart * 100, mean.shared, bad);
    engine::Reset();
    Window::Close();
    return 0;
}
