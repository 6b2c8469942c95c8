#pragma once
#include <array>
#include <glm/vec3.hpp>

#include "engine/base/Color.h"
#include "engine/base/Ptr.h"

namespace engine {

class Texture;

struct SceneLook {
    // Ambient light from above and below, also seen in reflections.
    Color skyTop{0.10f, 0.12f, 0.18f}, skyBottom{0.04f, 0.04f, 0.06f};
    // Light from the sides; if transparent, the average of the lights from above and below.
    Color skySide = Color::Clear;
    Color background{0.02f, 0.02f, 0.03f};
    // The sky's colours. With a transparent `zenith` there is no sky.
    Color horizon{0.1f, 0.1f, 0.15f}, zenith = Color::Clear;
    float stars = 0, clouds = 0;  // 0 to 1; stars come with a moon
    glm::vec3 moon{-0.34f, 0.42f, 1};
    Color fogColor{0.05f, 0.06f, 0.09f};
    float fogStart = 20, fogEnd = 80;  // no fog if the end isn't after the start
    // Factor on the strength of lamps at the Low quality level, which uses only a few of them.
    float plain = 1;
    float exposure = 1, bloom = 0.6f, vignette = 0.25f, saturation = 1, contrast = 1;
    float glowFrom = 0.85f;           // minimum brightness of what glows
    float blur = 0;                   // 0 to 1, for example behind the pause screen
    float focus = 0;                  // metres; what is far behind this is blurred; 0 switches this off
    float aperture = 1;               // strength of the blur behind `focus`
    bool hasFineFocus = true;         // false makes the blur behind `focus` coarser and faster
    float split = 0;                  // 0 to 1: shifts the colours apart towards the edges, as in a broken lens
    Color flash = Color::Clear;       // covers the scene, but not the widgets
    Color studio{1.0f, 0.97f, 0.9f};  // long lamps overhead that are reflected in smooth metal
    // Colour grading, as in films: the tints of dark and bright areas. Half grey changes nothing.
    Color darks{0.5f, 0.5f, 0.5f}, lights{0.5f, 0.5f, 0.5f};
    // A colour table (LUT) of 16 squares side by side. In each square red grows to the right and green downwards, and
    // blue grows from square to square.
    Ptr<const Texture> table;
    float tablePart = 0;
    // Strengths and widths of the glow, from narrow to wide.
    std::array<float, 4> glows{1, 1, 1, 1}, glowWidths{1, 1, 1, 1};
    float flares = 0.4f;
    float rays = 0;
    glm::vec3 raysFrom{0, 9, 14};
    Ptr<const Texture> dirt;  // dirt on the lens; visible where there is light
    float dirtPart = 0;
    glm::vec3 shadowCenter{0, 0, 0};
    float shadowSize = 12;  // width of the square in which shadows are drawn
    bool isCalm = false;    // little moves: the Low quality level draws only every second frame
};

}  // namespace engine

using engine::SceneLook;
