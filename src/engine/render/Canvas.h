#pragma once
#include <glm/mat3x2.hpp>
#include <glm/vec2.hpp>
#include <memory>
#include <string_view>

#include "engine/base/Color.h"
#include "engine/render/Atlas.h"
#include "engine/render/UIRect.h"

namespace engine {

class Font;
struct TextRun;

struct Corners {
    Color topLeft, topRight, bottomLeft, bottomRight;
    Corners(const Color& all = Color::White) : Corners(all, all) {}
    Corners(const Color& top, const Color& bottom) : Corners(top, top, bottom, bottom) {}
    Corners(const Color& tl, const Color& tr, const Color& bl, const Color& br)
        : topLeft(tl), topRight(tr), bottomLeft(bl), bottomRight(br) {}
};

enum class Look {
    Normal,
    Gray,
    Glow,   // adds its light to what is below
    Solid,  // uses only the sprite's shape, with the colours of the corners
    Sheen,  // a light runs over it now and then
    Round,  // cut to the ellipse that fits into the rectangle
};

struct TextStyle {
    Color color, bottomColor;  // gradient from the top of the capitals to the baseline
    float outline = 0;         // width in units
    Color outlineColor = Color::Black;
    glm::vec2 shadow{0, 0};  // offset of the shadow in units; y up
    Color shadowColor{0, 0, 0, 0.6f};
    float bold = 0;  // extra thickness relative to the letter size: 0.03 is a light bold
    bool face = true, effects = true;
    // Draws only the letters between these bytes of the text.
    std::size_t fromByte = 0, toByte = std::string_view::npos;

    TextStyle(const Color& c = Color::White) : color(c), bottomColor(c) {}
    TextStyle(const Color& top, const Color& bottom) : color(top), bottomColor(bottom) {}
};

// Draws sprites and text on top of the scene. The origin is the centre of the screen, y points up, the height is 1080,
// and the width depends on the window's shape. Later drawings lie on top of earlier ones.
class Canvas {
public:
    Canvas();
    Canvas(const Canvas&) = delete;
    ~Canvas();

    void Begin(int pixelWidth, int pixelHeight);
    enum class Layers { All, UnderCover, FromCover };
    // Draws into the current target; without a window, only counts the draw calls.
    void End(Layers layers = Layers::All);

    // A point that is drawn next becomes transform * (x, y, 1). Clip rectangles aren't affected.
    void SetTransform(const glm::mat3x2& transform);
    void ResetTransform();
    void SetAlpha(float alpha);           // multiplied with the opacity of everything drawn next
    void PushClip(const UIRect& screen);  // shows only what is inside this clip rectangle and the earlier ones
    void PopClip();

    void Fill(const UIRect& at, const Corners& colors);
    void Draw(const Sprite& sprite, const UIRect& at, const Corners& colors = {}, Look look = Look::Normal);
    void DrawSliced(const Sprite& sprite, const UIRect& at, const Corners& colors = {}, Look look = Look::Normal);
    void DrawTiled(const Sprite& sprite, const UIRect& at, const Corners& colors = {}, Look look = Look::Normal);
    // Leaves out the upper left and the lower right corner, cut off at `cut` units from each.
    void DrawCut(const Sprite& sprite, const UIRect& at, float cut, const Corners& colors = {},
                 Look look = Look::Normal);
    // Draws only a part of the sprite, where it would be in the whole. `part` is relative to the size, from 0 to 1.
    void DrawPart(const Sprite& sprite, const UIRect& at, const UIRect& part, const Corners& colors = {},
                  Look look = Look::Normal, bool sliced = false);
    // Draws a sector of the sprite that begins at the top, clockwise unless `inverted`. 1 shows all of it.
    void DrawRadial(const Sprite& sprite, const UIRect& at, float amount, bool inverted, const Corners& colors = {},
                    Look look = Look::Normal);

    // `baseline` is the position of the first letter.
    void Text(const Font& font, const TextRun& run, glm::vec2 baseline, float size, const TextStyle& style = {});
    // `side`: the text starts at `baseline` (-1), is centred there (0), or ends there (1).
    void Text(const Font& font, std::string_view utf8, glm::vec2 baseline, float size, const TextStyle& style = {},
              int side = -1);

    bool HidesScene() const;  // something opaque covers the whole window
    bool HasCover() const;  // something covers the whole window and hides more than 80 % of what is below, but not all
    int DrawCalls() const;  // made by the last End()
    int QuadCount() const;

private:
    struct Data;
    struct Letters;
    std::unique_ptr<Data> data_;
};

}  // namespace engine

using engine::Canvas;
using engine::Corners;
using engine::Look;
using engine::TextStyle;
