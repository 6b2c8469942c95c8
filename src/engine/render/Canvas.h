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

// Colours of a quad's corners.
struct Corners {
    Color topLeft, topRight, bottomLeft, bottomRight;
    Corners(const Color& all = Color::White) : Corners(all, all) {}
    Corners(const Color& top, const Color& bottom) : Corners(top, top, bottom, bottom) {}
    Corners(const Color& tl, const Color& tr, const Color& bl, const Color& br)
        : topLeft(tl), topRight(tr), bottomLeft(bl), bottomRight(br) {}
};

// How a quad's picture is turned into light. All of them can be mixed freely: none ends a batch.
enum class Look {
    Normal,
    Gray,   // without its colours
    Glow,   // added to what is below
    Solid,  // the picture gives the shape only, the colour comes from the corners
    Sheen,  // with a light that runs over it now and then
    Round,  // only what lies inside the ellipse that fits the quad
};

struct TextStyle {
    Color color, bottomColor;  // from the top of the capitals to the baseline
    float outline = 0;         // its width in units
    Color outlineColor = Color::Black;
    glm::vec2 shadow{0, 0};  // how far the shadow lies from the letters, in units; y up
    Color shadowColor{0, 0, 0, 0.6f};
    float bold = 0;                    // extra thickness, as a part of the letter size: 0.03 is a light bold
    bool face = true, effects = true;  // draw one alone: a line of several runs first draws the effects of all
    std::size_t fromByte = 0, toByte = std::string_view::npos;  // only these letters of the run

    TextStyle(const Color& c = Color::White) : color(c), bottomColor(c) {}
    TextStyle(const Color& top, const Color& bottom) : color(top), bottomColor(bottom) {}
};

// Draws quads and text over the picture, in units: origin at the centre of the screen, y up, 1080 high, as wide as the
// window's shape makes it. What comes later lies on top. Everything is gathered into few draw calls, whatever its
// order; letters and edges are sharp at every window size.
class Canvas {
public:
    Canvas();
    Canvas(const Canvas&) = delete;
    ~Canvas();

    void Begin(int pixelWidth, int pixelHeight);
    enum class Layers { All, UnderCover, FromCover };
    void End(Layers layers = Layers::All);  // draws them into the current target; headless it only counts
    glm::vec2 Size() const;
    float PixelsPerUnit() const;

    // Place, turn and size of what follows: `at` * point + offset, as columns. Clip rectangles stay in screen units.
    void SetTransform(const glm::mat3x2& transform);
    void ResetTransform();
    void SetAlpha(float alpha);           // of what follows, times its own
    void PushClip(const UIRect& screen);  // cut with the one before
    void PopClip();

    void Fill(const UIRect& at, const Corners& colors);  // without a picture
    void Draw(const Sprite& sprite, const UIRect& at, const Corners& colors = {}, Look look = Look::Normal);
    void DrawSliced(const Sprite& sprite, const UIRect& at, const Corners& colors = {}, Look look = Look::Normal);
    void DrawTiled(const Sprite& sprite, const UIRect& at, const Corners& colors = {}, Look look = Look::Normal);
    // Without its upper left and its lower right corner: `cut` units of both sides, as frames lose them.
    void DrawCut(const Sprite& sprite, const UIRect& at, float cut, const Corners& colors = {},
                 Look look = Look::Normal);
    // The part of a sprite in its place: `part` is 0 to 1 of both. For bars that fill in any direction.
    void DrawPart(const Sprite& sprite, const UIRect& at, const UIRect& part, const Corners& colors = {},
                  Look look = Look::Normal, bool sliced = false);
    // Clockwise from the top; 1 is all of it.
    void DrawRadial(const Sprite& sprite, const UIRect& at, float amount, bool inverted, const Corners& colors = {},
                    Look look = Look::Normal);

    // `baseline` is where the first letter stands.
    void Text(const Font& font, const TextRun& run, glm::vec2 baseline, float size, const TextStyle& style = {});
    // Short form, for tools and tests; side: -1 from `baseline` to the right, 0 centred, 1 to the left.
    void Text(const Font& font, std::string_view utf8, glm::vec2 baseline, float size, const TextStyle& style = {},
              int side = -1);

    bool HidesScene() const;  // something without holes lies over all of the window
    bool HasCover() const;    // something lies over all of the window and lets less than a fifth of the light through
    int DrawCalls() const;    // of the last End()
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
