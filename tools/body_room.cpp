// Measures the stances of robots in a fight: body_room [ROBOT[,ROBOT..]] [OPPONENT]
// Prints the attacks and stances in which more than 15% of a hand is inside the robot's own trunk, or both feet are
// more than 5 cm above the floor.
#include <fmt/format.h>

#include <cstdio>
#include <glm/glm.hpp>

#include "FaceToFace.h"
#include "WhichRobots.h"
#include "engine/base/Random.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/render/Window.h"
#include "engine/scene/Loop.h"
#include "fight/body/RobotBody.h"
#include "fight/body/RobotLook.h"
#include "fight/fighter/AnimationController.h"
#include "fight/match/Fight.h"
#include "fight/match/GameStateMachine.h"
#include "fight/match/HeadlessFight.h"
#include "robots/CharacterDetails.h"

namespace {

using S = RobotSkeleton;
using enum CharacterState;
constexpr CharacterState Shown[] = {
    Stance,       Forward,       Backward,     UpperBlock,     LeftPunch,         RightPunch,          RightHook,
    LeftLowercut, RightLowercut, LeftUppercut, DoubleUppercut, PowerfulRightHook, AggressiveRightPunch};

std::vector<glm::vec3> Corners(const RobotBody& body, int joint, bool isOfTriangles) {
    std::vector<glm::vec3> corners;
    for (auto* piece : body.Joint(joint)->GetAll<RobotPiece>())
        for (auto& solid : piece->solids) {
            auto add = [&](const Mesh::Vertex& v) {
                corners.push_back(glm::vec3(piece->transform().World() * glm::vec4(v.place, 1)));
            };
            if (isOfTriangles)
                for (std::uint32_t index : solid.mesh->Indices()) add(solid.mesh->Vertices()[index]);
            else
                for (auto& v : solid.mesh->Vertices()) add(v);
        }
    return corners;
}

bool IsInside(glm::vec3 p, const std::vector<glm::vec3>& triangles) {
    int count = 0;
    for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
        glm::vec3 a = triangles[i] - p, b = triangles[i + 1] - p, c = triangles[i + 2] - p;
        auto side = [](glm::vec3 u, glm::vec3 v) { return u.x * v.y - u.y * v.x; };
        float ab = side(a, b), bc = side(b, c), ca = side(c, a), sum = ab + bc + ca;
        bool isHit = (ab > 0 && bc > 0 && ca > 0) || (ab < 0 && bc < 0 && ca < 0);
        if (isHit && (a.z * bc + b.z * ca + c.z * ab) / sum > 0) count += sum > 0 ? 1 : -1;
    }
    return count != 0;
}

struct Worst {
    float hands[2] = {}, feet = 0;
    int at[3] = {};
};

Worst Play(const std::string& name, const std::string& opponent, CharacterState state) {
    Random::Game.Seed(1);
    GameStateMachine::Reset();
    HeadlessFight fight({HeadlessFight::RobotLike(name)}, {HeadlessFight::RobotLike(opponent)}, FightSetup{},
                        [&](AnimationController&) { return FightControls{}; });
    AnimationController& robot = FaceToFace(fight).first;
    if (state != Stance) robot.SetState(state, 0.1f);
    auto& body = *robot.Get<RobotBody>();
    Worst worst;
    for (int frame = 0; frame < 45; ++frame) {
        fight.Step();
        if (frame % 3) continue;
        std::vector<glm::vec3> trunk;
        for (int joint : {S::Pelvis, S::Spine1, S::Spine2, S::Head}) {
            auto part = Corners(body, joint, true);
            trunk.insert(trunk.end(), part.begin(), part.end());
        }
        for (bool right : {false, true}) {
            auto hand = Corners(body, right ? S::RHand : S::LHand, false);
            int in = 0, all = 0;
            for (std::size_t i = 0; i < hand.size(); i += 7) ++all, in += IsInside(hand[i], trunk);
            float share = float(in) / float(std::max(all, 1));
            if (share > worst.hands[right]) worst.hands[right] = share, worst.at[right] = frame;
        }
        float low = 9;
        for (int foot : {S::LFoot, S::RFoot})
            for (glm::vec3 corner : Corners(body, foot, false)) low = std::min(low, corner.y);
        if (low > worst.feet) worst.feet = low, worst.at[2] = frame;
    }
    return worst;
}

}  // namespace

int main(int count, char** arguments) {
    Window::Options options;
    options.offscreen = true;
    if (!Window::Open(options)) return 1;
    Renderer::SetQuality(Renderer::Quality::Low);
    float sums[3] = {};
    for (const std::string& name : WhichRobots(count > 1 ? arguments[1] : "all"))
        for (CharacterState state : Shown) {
            Worst worst = Play(name, count > 2 ? arguments[2] : "tavro", state);
            for (int i : {0, 1, 2}) sums[i] += i < 2 ? worst.hands[i] : worst.feet;
            if (worst.hands[0] > 0.15f || worst.hands[1] > 0.15f || worst.feet > 0.05f)
                fmt::print("{:12} {:22} left {:3.0f}% ({:2}) right {:3.0f}% ({:2}) feet {:3.0f} cm ({:2})\n", name,
                           NameOf(state), worst.hands[0] * 100, worst.at[0], worst.hands[1] * 100, worst.at[1],
                           worst.feet * 100, worst.at[2]);
        }
    fmt::print("sums: hands {:.1f} and {:.1f}, feet {:.2f} m\n", sums[0], sums[1], sums[2]);
    engine::Reset();
    Window::Close();
}
