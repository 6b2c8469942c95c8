#pragma once
#include <cstdint>
#include <cstring>
#include <unordered_map>

#include "engine/render/Font.h"
#include "engine/render/FontData.h"

namespace engine {

struct StampKeyHash {
    std::size_t operator()(const StampKey& k) const {
        std::uint64_t sizes = std::uint64_t(k.size) << 40 | std::uint64_t(k.outline) << 24 | k.bold << 8 | k.shift;
        return (reinterpret_cast<std::uintptr_t>(k.face) ^ sizes * 0x9E3779B97F4A7C15ull) * 31 + k.index * 2654435761u;
    }
};

// Glyphs painted at about the sizes at which they are shown.
class GlyphCache {
public:
    static constexpr int Side = 1024;

    struct Glyph {
        int page = -1;  // -1 if the glyph isn't drawn, such as a space
        int x = 0, y = 0;
        int left = 0, top = 0, width = 0, height = 0;  // same meaning as in `Stamp`
    };
    const Glyph& Find(const StampKey& key);
    static const Face* FaceOf(const Font& font, int face) { return font.data_->faces[face].get(); }
    static float CapHeight(const Font& font) { return font.data_->capHeight; }

    void BeginPicture();  // clears the cache once it has grown large
    unsigned Handle(int page);

private:
    struct Page {
        std::vector<std::uint8_t> light;
        int x = 0, y = 0, row = 0;
        int changedFrom = 0, changedTo = 0;
        unsigned handle = 0, epoch = 0;
    };
    std::unordered_map<StampKey, Glyph, StampKeyHash> glyphs_;
    std::vector<Page> pages_;
};

}  // namespace engine
