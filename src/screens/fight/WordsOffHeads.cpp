#include "screens/fight/WordsOffHeads.h"

#include <algorithm>
#include <cmath>
#include <glm/glm.hpp>

#include "engine/render/Camera.h"
#include "engine/widgets/UITween.h"
#include "engine/widgets/Widgets.h"
#include "fight/body/RobotBody.h"
#include "fight/body/RobotLook.h"
#include "fight/fighter/AnimationController.h"

namespace {

constexpr float Highest = 260;  // below the health bars and the pictures of the team

void Shift(engine::UILabel& label, float up) {
    label.SetPlace(label.Place() + glm::vec2(0, up));
    if (auto* tween = label.Get<engine::TweenPosition>()) tween->from.y += up, tween->to.y += up;
}

}  // namespace

bool WordsOffHeads::Box::Meets(const Box& other) const {
    const glm::vec2 off = glm::abs(middle - other.middle), room = half + other.half;
    return off.x < room.x && off.y < room.y;
}

std::optional<WordsOffHeads::Box> WordsOffHeads::HeadOf(const AnimationController* robot) {
    const auto* body = robot ? robot->Get<RobotBody>() : nullptr;
    const engine::Camera* camera = engine::Camera::Main();
    if (!body || !camera) return {};
    const RobotLook::Bulk& head = body->Look().BulkOf(RobotSkeleton::Head);
    const float size = std::max({head.half.x, head.half.y, head.half.z, 0.07f * body->Look().height});
    const glm::vec3 middle = body->Joint(RobotSkeleton::Head)->transform.ToWorld(head.middle);
    const glm::vec3 seen = camera->ToScreen(middle);
    return Box{glm::vec2(seen),
               glm::vec2(glm::distance(camera->ToScreen(middle + camera->transform().Up() * size), seen))};
}

WordsOffHeads::Box WordsOffHeads::BoxOf(const engine::UILabel& label) {
    const glm::vec2 size = label.PrintedSize() * glm::vec2(label.transform().LocalScale());
    return {glm::vec2(label.transform().Position()), size / 2.0f};
}

void WordsOffHeads::GiveWay(const std::vector<engine::UILabel*>& labels, const Box& head, float lowest,
                            float farthest) {
    constexpr float Gap = 2;
    for (engine::UILabel* label : labels) {
        const Box word = BoxOf(*label);
        if (!word.Meets(head)) continue;
        const float up = head.Top() - word.Bottom() + Gap, down = word.Top() - head.Bottom() + Gap;
        const bool hasRoomAbove = word.Top() + up<Highest, hasRoomBelow = word.Bottom() - down> lowest;
        if (!hasRoomAbove && !hasRoomBelow) continue;
        const bool goesUp = hasRoomAbove && (up <= down || !hasRoomBelow);
        Shift(*label, goesUp ? std::min(up, farthest) : -std::min(down, farthest));
        const Box moved = BoxOf(*label);
        for (engine::UILabel* other : labels) {
            const Box there = BoxOf(*other);
            if (other == label || !there.Meets(moved)) continue;
            Shift(*other, goesUp ? moved.Top() - there.Bottom() + Gap : moved.Bottom() - there.Top() - Gap);
        }
    }
}
