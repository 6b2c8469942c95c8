#include "engine/render/Atlas.h"

#include <algorithm>

#include "engine/render/Picture.h"
#include "engine/render/Texture.h"

namespace engine {
namespace {

constexpr int PageSize = 2048, Gap = 4;  // the gap keeps neighbouring sprites apart, also in the page's smaller copies

// Smooth drawing also reads the pixels just outside the picture, so these repeat the colours of its edges.
Picture WithRim(const Picture& picture) {
    int width = picture.Width(), height = picture.Height();
    Picture rimmed(width + 2 * Gap, height + 2 * Gap);
    for (int y = 0; y < rimmed.Height(); ++y)
        for (int x = 0; x < rimmed.Width(); ++x)
            std::copy_n(picture.At(std::clamp(x - Gap, 0, width - 1), std::clamp(y - Gap, 0, height - 1)), 4,
                        rimmed.At(x, y));
    return rimmed;
}

float LeastOpacity(const Picture& picture) {
    std::uint8_t least = 255;
    for (std::size_t i = 3; i < picture.Pixels().size(); i += 4) least = std::min(least, picture.Pixels()[i]);
    return float(least) / 255;
}

}  // namespace

Sprite::Sprite(Ptr<const Texture> whole) : texture(std::move(whole)) {
    if (texture) width = float(texture->Width()), height = float(texture->Height());
}

Atlas::Page& Atlas::Room(int width, int height) {
    if (!pages_.empty()) {
        Page& page = pages_.back();
        int side = page.texture->Width();
        if (page.x + width > side) page.x = 0, page.y += page.row, page.row = 0;
        if (page.x + width <= side && page.y + height <= side) return page;
    }
    int side = std::max({PageSize, width, height});
    pages_.push_back({Texture::Page(side)});
    return pages_.back();
}

const Sprite& Atlas::Add(std::string name, const Picture& picture, float unitsPerPixel) {
    Sprite sprite;
    if (!picture.IsEmpty()) {
        Picture rimmed = WithRim(picture);
        Page& page = Room(rimmed.Width(), rimmed.Height());
        page.texture->Fill(rimmed, page.x, page.y);
        float side = float(page.texture->Width());
        sprite.texture = page.texture;
        sprite.left = (page.x + Gap) / side, sprite.right = (page.x + Gap + picture.Width()) / side;
        sprite.top = 1 - (page.y + Gap) / side, sprite.bottom = 1 - (page.y + Gap + picture.Height()) / side;
        sprite.width = picture.Width() * unitsPerPixel, sprite.height = picture.Height() * unitsPerPixel;
        sprite.leastOpacity = LeastOpacity(picture);
        sprite.opacity = picture.Get(picture.Width() / 2, picture.Height() / 2).a;
        page.x += rimmed.Width(), page.row = std::max(page.row, rimmed.Height());
    }
    return sprites_.insert_or_assign(std::move(name), sprite).first->second;
}

}  // namespace engine
