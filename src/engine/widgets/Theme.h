#pragma once
#include <glm/vec2.hpp>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Color.h"
#include "engine/base/Ptr.h"

namespace engine {

class Font;
struct Sprite;

struct ThemeFont {
    std::string name = "text";
    Ptr<const Font> face;
    float size = 28, bold = 0;
    float lineHeight = 1.15f;
    bool upper = false;
    float outline = 0;
    Color outlineColor = Color::Black;
    float shadow = 0;  // distance of the shadow below the letters
    Color shadowColor{0, 0, 0, 0.6f};
    Color color;
};

// An effect of small flying pictures, such as the sparks of a button. Lengths are in units and times in seconds. Pairs
// are the minimum and maximum of a random value.
struct ThemeEffect {
    std::string sprite = "Spark";
    int burst = 0;   // number of pictures at the start
    float rate = 0;  // further pictures a second
    float time = 1;  // duration; 0 plays until it is stopped
    glm::vec2 life{0.4f, 0.8f}, speed{100, 300}, size{8, 20}, spin{0, 0};
    float direction = 90, spread = 360;  // degrees
    float radius = 0, gravity = 0, drag = 0, endSize = 0.2f;
    Color color, endColor{1, 1, 1, 0};
    bool glow = true;
};

// The colours, fonts and sprites that all layouts use, defined in content/ui/theme/*.theme. See docs/look.md.
class Theme {
public:
    // Takes a name ("gold"), a name with an opacity ("gold*0.5") or a hexadecimal colour ("FFC21A80").
    static bool FindColor(std::string_view nameOrHex, Color& color);
    static Color GetColor(std::string_view nameOrHex);  // unknown colours give white
    static bool HasFont(std::string_view name);
    static const ThemeFont& GetFont(std::string_view name);  // an unknown name gives the font "text"
    static bool HasSprite(std::string_view name);
    // Null if there is no such sprite, or if a picture from the web hasn't arrived yet.
    static const Sprite* FindSprite(std::string_view name);
    static std::vector<std::string> SpriteNames();
    static const ThemeEffect* FindEffect(std::string_view name);  // null if there is none

    static void Reload();  // call this after a theme file was saved
    static int Version();  // grows when sprites have changed
    static std::vector<std::string> Faults();
};

}  // namespace engine

using engine::Theme;
