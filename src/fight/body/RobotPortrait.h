#pragma once
#include <string>
#include <string_view>

#include "engine/render/Picture.h"

// Pictures of a single robot in a studio's light, on a transparent background.
class RobotPortrait {
public:
    enum class Frame { Bust, Face, Whole };

    // The robot stands at this moment of a clip. `turn`: in degrees; at 0 it looks at the camera, at 90 to the left
    // edge of the picture. Empty if nothing can be drawn.
    static Picture Take(const std::string& look, Frame frame, int width, int height, std::string_view clip = "Portrait",
                        float seconds = 0, float turn = -28);
};
