#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/render/Font.h"

struct FT_FaceRec_;
struct hb_font_t;

// Shared by the sources of this folder that set and paint letters.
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

struct Font::Data {
    std::vector<std::shared_ptr<Face>> faces;  // the font's own, then what others lend it
    float ascent = 0.8f, descent = 0.2f, capHeight = 0.7f;
};

// A letter's shape at a pixel size: how much light falls on each pixel.
struct Stamp {
    int left = 0, top = 0;  // of its upper left corner from the baseline's start, y up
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
