#pragma once
#include <string>
#include <string_view>

#include "engine/render/Picture.h"

class RobotPortrait {
public:
    enum class Frame { Bust, Face, Whole };

    // `turn`: in degrees; at 0 the robot looks at the camera, at 90 to the left edge. The picture is empty if nothing
    // can be drawn.
    static Picture Take(const std::string& look, Frame frame, int width, int height, std::string_view clip = "Portrait",
                        float seconds = 0, float turn = -28);
};
