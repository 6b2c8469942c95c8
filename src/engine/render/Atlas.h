#pragma once
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Ptr.h"

namespace engine {

class Picture;
class Texture;

// A part of a texture, and how it may be stretched. Sprites of one atlas are drawn together.
struct Sprite {
    Ptr<const Texture> texture;
    float left = 0, bottom = 0, right = 1, top = 1;  // of the texture, from its lower left corner
    float width = 0, height = 0;                     // its natural size in units
    // Widths of the edges that keep their size when it is drawn sliced, in units.
    float borderLeft = 0, borderBottom = 0, borderRight = 0, borderTop = 0;
    float leastOpacity = 0;  // no point of it is clearer
    float opacity = 0;       // in its middle

    Sprite() = default;
    explicit Sprite(Ptr<const Texture> whole);
    bool HasBorder() const { return borderLeft > 0 || borderBottom > 0 || borderRight > 0 || borderTop > 0; }
};

// Packs pictures into few textures while the game runs.
class Atlas {
public:
    // `unitsPerPixel`: a picture painted at twice its size for sharpness has 0.5.
    const Sprite& Add(std::string name, const Picture& picture, float unitsPerPixel = 1);
    const Sprite* Find(std::string_view name) const;  // stays valid while the atlas lives
    std::size_t PageCount() const { return pages_.size(); }

private:
    struct Page {
        Ptr<Texture> texture;
        int x = 0, y = 0, row = 0;  // the next free place, and how high its row is so far
    };
    Page& Room(int width, int height);
    std::vector<Page> pages_;
    std::map<std::string, Sprite, std::less<>> sprites_;
};

}  // namespace engine

using engine::Atlas;
using engine::Sprite;
