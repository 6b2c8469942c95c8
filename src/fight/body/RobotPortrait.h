#pragma once
#include <string>
#include <string_view>

#include "engine/render/Picture.h"

// Pictures of a robot alone, on a clear ground, taken in a studio's light.
class RobotPortrait {
public:
    enum class Frame { Bust, Face, Whole };

    // Standing in a clip at a moment, turned by so many degrees: 0 looks at the camera, 90 to the right. Empty where
    // nothing can be drawn.
    static Picture Take(const std::string& look, Frame frame, int width, int height, std::string_view clip = "Portrait",
                        float seconds = 0, float turn = -28);
};
