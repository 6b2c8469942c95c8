#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

struct FT_FaceRec_;
struct hb_font_t;

namespace engine {

struct Face {
    FT_FaceRec_* outlines = nullptr;
    hb_font_t* shapes = nullptr;
    float unitsPerEm = 1000;

    explicit Face(const std::string& file);
    Face(const Face&) = delete;
    ~Face();
    bool IsGood() const { return outlines && shapes; }
};

struct FontData {
    std::vector<std::shared_ptr<Face>> faces;  // the font itself, then its fallbacks
    float capHeight = 0.7f;
};

struct Stamp {
    // Position of the painted glyph's upper left corner relative to the glyph's origin on the baseline; y up.
    int left = 0, top = 0;
    int width = 0, height = 0;
    std::vector<std::uint8_t> light;
};
struct StampKey {
    const Face* face;
    std::uint32_t index;
    std::uint16_t size;     // in quarters of a pixel
    std::uint16_t outline;  // in quarters of a pixel
    std::uint8_t bold;      // in eighths of a pixel
    std::uint8_t shift;     // to the right, in quarters of a pixel
    bool operator==(const StampKey&) const = default;
};
Stamp PaintGlyph(const StampKey& key);

}  // namespace engine
