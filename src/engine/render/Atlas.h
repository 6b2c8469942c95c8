#pragma once
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Ptr.h"

namespace engine {

class Picture;
class Texture;

// A rectangle of a texture, and how it may be stretched.
struct Sprite {
    Ptr<const Texture> texture;
    float left = 0, bottom = 0, right = 1, top = 1;  // parts of the texture's size, from its lower left corner
    float width = 0, height = 0;                     // natural size in units
    // When the sprite is drawn sliced, its edges have at most these widths, in units.
    float borderLeft = 0, borderBottom = 0, borderRight = 0, borderTop = 0;
    float leastOpacity = 0;  // for a sprite of an `Atlas`: opacity of its most transparent pixel
    float opacity = 0;       // for a sprite of an `Atlas`: opacity at its centre

    Sprite() = default;
    explicit Sprite(Ptr<const Texture> whole);
    bool HasBorder() const { return borderLeft > 0 || borderBottom > 0 || borderRight > 0 || borderTop > 0; }
};

class Atlas {
public:
    // A picture painted at twice its size, to stay sharp, has `unitsPerPixel` 0.5.
    const Sprite& Add(std::string name, const Picture& picture, float unitsPerPixel = 1);
    std::size_t PageCount() const { return pages_.size(); }

private:
    struct Page {
        Ptr<Texture> texture;
        int x = 0, y = 0, row = 0;
    };
    Page& Room(int width, int height);
    std::vector<Page> pages_;
    std::map<std::string, Sprite, std::less<>> sprites_;
};

}  // namespace engine

using engine::Atlas;
using engine::Sprite;
