// Finds gaps between the parts of robots.
//   body_gaps [ROBOTS] [CENTIMETRES]   joints whose two sides are further apart than this at some moment of a clip
//   body_gaps floating [ROBOTS]        parts without contact to the robot, or that lose it when another part comes off
// ROBOTS are, for example, k7r,tavro+gala; all; or all+gala for all robots in this outfit.
#include <fmt/format.h>

#include <glm/glm.hpp>
#include <map>

#include "WhichRobots.h"
#include "engine/render/Mesh.h"
#include "engine/render/Window.h"
#include "engine/scene/Loop.h"
#include "fight/body/FloatingParts.h"
#include "fight/body/RobotBody.h"
#include "fight/body/RobotLook.h"
#include "fight/body/RobotPose.h"

namespace {

using S = RobotSkeleton;

struct Part {
    std::vector<glm::vec3> corners;  // three for each triangle

    explicit Part(const RobotBody& body, int joint) {
        for (auto* piece : body.Joint(joint)->GetAll<RobotPiece>())
            for (auto& solid : piece->solids)
                for (std::uint32_t index : solid.mesh->Indices())
                    corners.push_back(
                        glm::vec3(piece->transform().World() * glm::vec4(solid.mesh->Vertices()[index].place, 1)));
    }
};

float Distance(glm::vec3 p, glm::vec3 a, glm::vec3 b, glm::vec3 c) {
    glm::vec3 ab = b - a, ac = c - a, normal = glm::cross(ab, ac);
    float area = glm::dot(normal, normal);
    if (area > 1e-14f) {
        float v = glm::dot(glm::cross(p - a, ac), normal) / area, w = glm::dot(glm::cross(ab, p - a), normal) / area;
        if (v >= 0 && w >= 0 && v + w <= 1) return std::abs(glm::dot(p - a, normal)) / std::sqrt(area);
    }
    auto edge = [&](glm::vec3 from, glm::vec3 to) {
        glm::vec3 way = to - from;
        float share = glm::clamp(glm::dot(p - from, way) / std::max(glm::dot(way, way), 1e-12f), 0.0f, 1.0f);
        return glm::distance(p, from + way * share);
    };
    return std::min({edge(a, b), edge(b, c), edge(c, a)});
}

// The distance between a point and a part; 0 inside one of its solids.
float Distance(glm::vec3 p, const Part& part) {
    constexpr glm::vec3 ray(0.5773f, 0.5774f, 0.5772f);
    float least = 10;
    int crossed = 0;
    for (std::size_t i = 0; i + 2 < part.corners.size(); i += 3) {
        glm::vec3 a = part.corners[i], ab = part.corners[i + 1] - a, ac = part.corners[i + 2] - a;
        least = std::min(least, Distance(p, a, part.corners[i + 1], part.corners[i + 2]));
        glm::vec3 side = glm::cross(ray, ac);
        float det = glm::dot(ab, side);
        if (std::abs(det) < 1e-12f) continue;
        float u = glm::dot(p - a, side) / det, v = glm::dot(ray, glm::cross(p - a, ab)) / det;
        bool isCrossed = u >= 0 && v >= 0 && u + v <= 1 && glm::dot(ac, glm::cross(p - a, ab)) / det > 0;
        if (isCrossed) crossed += det > 0 ? 1 : -1;
    }
    return crossed != 0 ? 0 : least;
}

float Gap(const Part& one, const Part& other, float enough) {
    float least = 10;
    for (auto [from, to] : {std::pair{&one, &other}, {&other, &one}})
        for (std::size_t i = 0; i < from->corners.size() && least > enough; i += 7)
            least = std::min(least, Distance(from->corners[i], *to));
    return least;
}

int Above(const std::map<int, Part>& parts, int joint) {
    do joint = S::Parent(joint);
    while (joint != S::None && parts.at(joint).corners.empty());
    return joint;
}

int ShowOpenJoints(const std::string& name, float allowed) {
    auto* body = SceneObject::New(name)->Add<RobotBody>(name);
    std::map<int, std::pair<float, std::string>> worst;
    for (const std::string& clip : PoseBook::Get().TrackNames())
        for (float share : {0.2f, 0.5f, 0.8f}) {
            body->Show(clip, PoseBook::Get().Find(clip)->length * share);
            std::map<int, Part> parts;
            for (int joint = 0; joint < S::BoneCount; ++joint) parts.emplace(joint, Part(*body, joint));
            for (int joint : {S::Spine, S::Spine1, S::Spine2, S::Neck, S::Head, S::LUpperArm, S::RUpperArm, S::LForearm,
                              S::RForearm, S::LThigh, S::RThigh, S::LCalf, S::RCalf, S::LFoot, S::RFoot}) {
                int above = Above(parts, joint);
                if (above == S::None || parts.at(joint).corners.empty()) continue;
                float gap = Gap(parts.at(joint), parts.at(above), allowed);
                if (gap > worst[joint].first) worst[joint] = {gap, clip};
            }
        }
    Destroy(&body->Object());
    std::erase_if(worst, [&](auto& joint) { return joint.second.first <= allowed; });
    for (auto& [joint, gap] : worst)
        fmt::print("{:12} {:18} {:4.1f} cm in {}\n", name, S::Name(joint), gap.first * 100, gap.second);
    return int(worst.size());
}

int ShowFloating(const std::string& name) {
    auto text = [](glm::vec3 v) { return fmt::format("{:.3f},{:.3f},{:.3f}", v.x, v.y, v.z); };
    std::vector<FloatingPart> parts = FindFloatingParts(*RobotLook::Find(name));
    for (const FloatingPart& part : parts)
        fmt::print("{:12} {:18} at={} size={}{}\n", name, S::Name(part.bone), text(part.at), text(part.size),
                   part.loose ? " loose" : "");
    return int(parts.size());
}

}  // namespace

int main(int count, char** arguments) {
    Window::Options options;
    options.offscreen = true;
    if (!Window::Open(options)) return 1;
    bool isFloating = count > 1 && std::string_view(arguments[1]) == "floating";
    if (isFloating) ++arguments, --count;
    float allowed = count > 2 ? ParseFloat(arguments[2], 2) / 100 : 0.02f;
    int found = 0;
    for (const std::string& name : WhichRobots(count > 1 ? arguments[1] : "all"))
        found += isFloating ? ShowFloating(name) : ShowOpenJoints(name, allowed);
    fmt::print("{} {}\n", found, isFloating ? "parts float" : "joints stand open");
    engine::Reset();
    Window::Close();
    return found > 0;
}
