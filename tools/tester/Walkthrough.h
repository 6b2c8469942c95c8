#pragma once
#include <glm/vec2.hpp>
#include <string>
#include <string_view>

#include "engine/input/Input.h"

namespace engine {
class UIView;
}

// Plays the game as a person does, by touch and keys, for tests and tools: what is hidden, disabled or covered can't be
// pressed. Panels are named by their class or resource, buttons by their handler or node.
class Walkthrough {
public:
    static engine::UIView* Find(std::string_view panel);  // shown ones only; null when there is none
    // Where to press, or an empty point and the reason why it can't be done.
    static std::string Reach(std::string_view panel, std::string_view button, glm::vec2& place);
    static std::string Press(std::string_view panel, std::string_view button);  // empty when it was done
    static void Hold(engine::Key key, int frames = 4);

    // Presses the main button of each screen that comes, until a fight has begun.
    static bool EnterFight(float gameSeconds);
    // Fights like somebody who reads what the screen asks for; true once the results are shown.
    static bool Fight(float gameSeconds);
};
