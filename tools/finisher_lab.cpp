// Measures whether both faces are visible while a beaten robot is seized and torn apart:
//   finisher_lab [all|ROBOT[,ROBOT..] [OPPONENT[,OPPONENT..] [FOLDER]]]
// For each pair it prints the visible share of the winner's and of the victim's face, ten times a second for the first
// 1.1 seconds, and a | where the camera jumps. With a FOLDER there are also pictures of the whole finisher.
#include <fmt/format.h>

#include <cstdio>

#include "FaceToFace.h"
#include "WhichRobots.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/render/Camera.h"
#include "engine/render/Picture.h"
#include "engine/render/Renderer.h"
#include "engine/render/Window.h"
#include "engine/scene/Loop.h"
#include "fight/body/RobotBody.h"
#include "fight/camera/BodiesSeen.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/FightSetup.h"
#include "fight/match/GameStateMachine.h"
#include "robots/CharacterDetails.h"

namespace {

// One frame in `Every` is examined, `Measured` times in all. If pictures are wanted, the finisher plays for `Film`
// frames.
constexpr int Every = 6, Measured = 11, Film = 216;

// Plays a finisher. Returns how much can be seen of the face that is less visible, on average, from 0 to 1.
float Play(const std::string& winner, const std::string& victim, const std::string& folder) {
    Random::Game.Seed(1), Random::Show.Seed(1);
    GameStateMachine::Reset();
    HeadlessFight fight({HeadlessFight::RobotLike(winner)}, {HeadlessFight::RobotLike(victim)}, FightSetup{},
                        [](AnimationController&) { return FightControls{}; });
    auto [robot, beaten] = FaceToFace(fight);
    beaten.m_HealthManager->SetCurrentHealth(0.1f);
    robot.ending.PerformRipOffOnQTESuccess(false);
    float least = 0;
    std::string seen;
    glm::vec3 before{0};
    for (int frame = 1; frame <= (folder.empty() ? Measured * Every : Film); ++frame) {
        fight.Step();
        const auto* eye = engine::Camera::Main();
        const glm::vec3 place = eye->transform().Position();
        if (frame > 1 && glm::distance(std::exchange(before, place), place) > 0.5f) seen += " |";
        if (!folder.empty() && frame % (2 * Every) == 0) {
            Window::DrawFrame(), Window::DrawFrame();
            auto written = Window::Capture().Write(fmt::format("{}/{}_{}_{:03}.png", folder, winner, victim, frame));
            if (!written) std::puts(written.Error().c_str());
        }
        if (frame % Every != 0 || frame > Measured * Every) continue;
        BodiesSeen bodies(*robot.Get<RobotBody>(), beaten.Get<RobotBody>(), 0.08f);
        const auto faces = bodies.From({place, eye->transform().Rotation(), eye->fieldOfView}).face;
        least += std::min(faces[0], faces[1]) / Measured;
        seen += fmt::format(" {:.0f}/{:.0f}", faces[0] * 100, faces[1] * 100);
    }
    fmt::print("{:3.0f}%  {:12} {:12}{}\n", least * 100, winner, victim, seen);
    return least;
}

}  // namespace

int main(int count, char** arguments) {
    Window::Options options;
    options.offscreen = true;
    if (!Window::Open(options)) return 1;
    Renderer::SetQuality(Renderer::Quality::Low);
    float sum = 0, pairs = 0;
    for (const std::string& winner : WhichRobots(count > 1 ? arguments[1] : "all"))
        for (const std::string& victim : Split(count > 2 ? arguments[2] : "tavro,k7r", ","))
            if (winner != victim) sum += Play(winner, victim, count > 3 ? arguments[3] : ""), ++pairs;
    fmt::print("{:.1f}% of the less visible face, on average\n", 100 * sum / std::max(pairs, 1.0f));
    engine::Reset();
    Window::Close();
    return 0;
}
