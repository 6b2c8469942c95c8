#pragma once
#include <glm/vec2.hpp>
#include <string>
#include <string_view>

#include "engine/input/Input.h"

namespace engine {
class UIView;
}

// Plays the game like a person, by touch and keys, for tests and tools.
class Walkthrough {
public:
    static engine::UIView* Find(std::string_view panel);  // null if the panel isn't shown
    // Finds the place where a button can be pressed. Returns an empty text, or the reason why it can't be pressed.
    static std::string Reach(std::string_view panel, std::string_view button, glm::vec2& place);
    static std::string Press(std::string_view panel, std::string_view button);  // returns an empty text if it worked
    static void Hold(engine::Key key, int frames = 4);

    // Presses the main button of each screen until a fight has begun.
    static bool EnterFight(float gameSeconds);
    // Fights and follows the instructions on the screen. Returns true when the results are shown.
    static bool Fight(float gameSeconds);
};
