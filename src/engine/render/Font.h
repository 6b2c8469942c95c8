#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Ptr.h"

namespace engine {

class Picture;

// A text set in a font, ready to be measured, cut and drawn at any letter size: all lengths are for letters of size 1.
struct TextRun {
    struct Glyph {
        std::uint32_t index;  // in its face
        std::uint16_t face;   // 0 is the font's own, the others are its fallbacks
        std::uint32_t byte;   // where its letter begins in the text
        float x, y, advance;
    };
    std::vector<Glyph> glyphs;
    float width = 0;
    // Width of the part before a byte of the text: for cursors and line breaks.
    float WidthTo(std::size_t byte) const;
};

// A typeface with its fallbacks: letters that it lacks, and icons, come from other faces. Measuring needs no graphics.
class Font {
public:
    // By the name of its file without the ending, from content/fonts or the system's folders: "BebasNeue-Regular". A
    // missing one gives the default font and one line in the log. Each is read once and shared.
    static Ptr<const Font> Find(std::string_view name);
    static Ptr<const Font> Default();
    // A letter that shows an icon in every font: "sword", "cog", "wifi-off". Empty when there is none of that name.
    static std::string Icon(std::string_view name);

    explicit Font(const std::string& file);
    ~Font();

    TextRun Set(std::string_view utf8) const;  // one line; a line break counts as a space
    float Width(std::string_view utf8, float size) const;
    float Ascent(float size) const;   // above the baseline
    float Descent(float size) const;  // below it, as a positive number
    float LineHeight(float size) const { return Ascent(size) + Descent(size); }
    float CapHeight(float size) const;  // of an H: centres a line on a button

    // The letters in white on nothing, cut to their edges: for sprites made of icons.
    Picture Paint(std::string_view utf8, float pixels) const;

private:
    friend class GlyphCache;
    struct Data;
    std::unique_ptr<Data> data_;
};

}  // namespace engine

using engine::Font;
using engine::TextRun;
