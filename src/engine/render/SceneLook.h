#pragma once
#include <array>
#include <glm/vec3.hpp>

#include "engine/base/Color.h"
#include "engine/base/Ptr.h"

namespace engine {

class Texture;

// Air, sky and the passes over the whole picture. One for the game; a scene sets it when it is built.
struct SceneLook {
    Color skyTop{0.10f, 0.12f, 0.18f}, skyBottom{0.04f, 0.04f, 0.06f};  // light from above and below, reflections
    Color skySide = Color::Clear;                                       // light from the sides; clear: between them
    Color background{0.02f, 0.02f, 0.03f};                              // where nothing stands
    Color horizon{0.1f, 0.1f, 0.15f}, zenith = Color::Clear;  // of the sky over an open place; clear: there is none
    float stars = 0, clouds = 0;                              // at night stars, and a moon that way
    glm::vec3 moon{-0.34f, 0.42f, 1};
    Color fogColor{0.05f, 0.06f, 0.09f};
    float fogStart = 20, fogEnd = 80;  // none when the end lies before the start
    float plain = 1;  // how much stronger lamps are in a plain picture, in which few of them count and nothing glows
    float exposure = 1, bloom = 0.6f, vignette = 0.25f, saturation = 1, contrast = 1;
    float glowFrom = 0.85f;           // how bright something must be to glow
    float blur = 0;                   // 0 to 1: behind menus and at heavy blows
    float focus = 0;                  // metres: what is further away than that grows soft; 0: nothing
    float aperture = 1;               // how soft
    bool hasFineFocus = true;         // else that is drawn with half as many looks
    float split = 0;                  // 0 to 1: colours drift apart towards the edges, as in a broken lens
    Color flash = Color::Clear;       // over the scene, under the widgets
    Color studio{1.0f, 0.97f, 0.9f};  // long lamps overhead that shine in smooth metal
    // The place's own colours, as a film has them: what is dark and what is bright takes these on. Half grey keeps it.
    Color darks{0.5f, 0.5f, 0.5f}, lights{0.5f, 0.5f, 0.5f};
    // What each colour becomes in the end, in a picture: 16 squares side by side, red to the right and green down in
    // each, blue from one to the next.
    Ptr<const Texture> table;
    float tablePart = 0;
    std::array<float, 4> glows{1, 1, 1, 1}, glowWidths{1, 1, 1, 1};  // from a narrow glow to a wide one
    float flares = 0.4f;                                             // what strong lamps leave in the lens
    float rays = 0;                                                  // light that is seen in the air, away from
    glm::vec3 raysFrom{0, 9, 14};                                    // this place
    Ptr<const Texture> dirt;                                         // on the lens; it shines where there is light
    float dirtPart = 0;
    glm::vec3 shadowCenter{0, 0, 0};
    float shadowSize = 12;  // width of the square that has shadows
    bool isCalm = false;    // little moves: at the low level it is drawn for every second picture
};

}  // namespace engine

using engine::SceneLook;
