#pragma once
#include <glm/vec2.hpp>
#include <optional>
#include <vector>

class AnimationController;
namespace engine {
class UILabel;
}

// Words and numbers about a fight make room for the robots' heads as long as they are shown.
namespace WordsOffHeads {

// A box on the screen.
struct Box {
    glm::vec2 middle{0}, half{0};
    bool Meets(const Box& other) const;
    float Bottom() const { return middle.y - half.y; }
    float Top() const { return middle.y + half.y; }
};

std::optional<Box> HeadOf(const AnimationController* robot);  // none if the robot isn't drawn
Box BoxOf(const engine::UILabel& label);

// Moves labels that cover the head up or down, and other labels that are then in the way. They stay above `lowest`, and
// move by at most `farthest` in one call.
void GiveWay(const std::vector<engine::UILabel*>& labels, const Box& head, float lowest, float farthest);

}  // namespace WordsOffHeads
