#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Ptr.h"

namespace engine {

struct FontData;
class Picture;

// A line of text as glyphs of a font. All lengths are for letter size 1.
struct TextRun {
    struct Glyph {
        std::uint32_t index;  // number of the glyph in its face
        std::uint16_t face;   // 0 is the font itself, higher numbers are its fallbacks
        std::uint32_t byte;   // where its letter starts in the text
        float x, y, advance;
    };
    std::vector<Glyph> glyphs;
    float width = 0;
};

// A font and its fallbacks, which supply missing letters and icons. Measuring works without a window.
class Font {
public:
    // Finds a font by its file name without the ending, such as "BebasNeue-Regular". Returns the default font if it is
    // missing.
    static Ptr<const Font> Find(std::string_view name);
    static Ptr<const Font> Default();
    // Returns the character that shows an icon, such as "sword", "cog" or "wifi-off". Empty if there is no such icon.
    static std::string Icon(std::string_view name);

    explicit Font(const std::string& file);
    ~Font();

    TextRun Set(std::string_view utf8) const;  // lays out one line; the text must have no line breaks
    float CapHeight(float size) const;         // height of an H

    // Paints white letters on a transparent background, without empty margins.
    Picture Paint(std::string_view utf8, float pixels) const;

private:
    friend class GlyphCache;
    std::unique_ptr<FontData> data_;
};

}  // namespace engine

using engine::Font;
using engine::TextRun;
