#pragma once
#include <glm/vec2.hpp>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Color.h"
#include "engine/base/Ptr.h"

namespace engine {

class Font;
class Picture;
struct Sprite;

// How letters of one kind look, everywhere.
struct ThemeFont {
    std::string name = "text";
    Ptr<const Font> face;
    float size = 28, bold = 0;
    float lineHeight = 1.15f;
    bool upper = false;  // written in capitals
    float outline = 0;
    Color outlineColor = Color::Black;
    float shadow = 0;  // how far below the letters
    Color shadowColor{0, 0, 0, 0.6f};
    Color color;
};

// Small pictures that fly and fade: sparks of a button, a burst of energy. Lengths in units, times in seconds; pairs
// are the least and the most of a random choice.
struct ThemeEffect {
    std::string sprite = "Spark";
    int burst = 0;   // at once
    float rate = 0;  // a second, while it plays
    float time = 1;  // how long it plays; 0: until stopped
    glm::vec2 life{0.4f, 0.8f}, speed{100, 300}, size{8, 20}, spin{0, 0};
    float direction = 90, spread = 360;  // degrees
    float radius = 0, gravity = 0, drag = 0, endSize = 0.2f;
    Color color, endColor{1, 1, 1, 0};
    bool glow = true;
};

// What every layout draws with: named colours, fonts, and sprites painted from shapes, letters and icons. It is read
// from the files content/ui/theme/*.theme; docs/look.md tells how to use and extend it.
class Theme {
public:
    static bool FindColor(std::string_view nameOrHex, Color& color);  // "gold", "gold*0.5" (opacity), "FFC21A80"
    static Color GetColor(std::string_view nameOrHex);                // white, and a line in the log, when unknown
    static bool HasFont(std::string_view name);
    static const ThemeFont& GetFont(std::string_view name);  // an unknown one gives "text"
    static bool HasSprite(std::string_view name);
    static const Sprite* FindSprite(std::string_view name);  // painted when first asked for; null when unknown
    static std::vector<std::string> SpriteNames();
    static const ThemeEffect* FindEffect(std::string_view name);  // null when unknown

    static void Reload();  // after its files were saved
    static int Version();  // grows with each reload
    static std::vector<std::string> Faults();
};

}  // namespace engine

using engine::Theme;
