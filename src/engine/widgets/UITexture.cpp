/*
 * Shows a picture that is loaded from a path, fetched from an address or handed over. resource_
 * names the picture wanted now, and picture_ is what Draw uses, which may lag behind while a fetch
 * runs. Draw first chooses the part of the picture to show, then one of three ways: cut corners,
 * plain, or faded edges.
 */
#include "engine/widgets/UITexture.h"

#include "engine/render/Canvas.h"
#include "engine/render/Texture.h"
#include "engine/resources/Resources.h"
#include "engine/widgets/RemotePictures.h"

namespace engine {

void UITexture::SetPicture(std::string_view resource) {
    // Without a picture, the same name is tried again.
    if (resource == resource_ && picture_) return;
    resource_ = resource;
    if (RemotePictures::IsAddress(resource))
        return RemotePictures::Fetch(resource_, {this, [this, address = resource_](const Ptr<Texture>& picture) {
                                                     // The answer may come after another picture was
                                                     // chosen. Comparing the address drops such a late
                                                     // one.
                                                     if (picture && resource_ == address) picture_ = picture;
                                                 }});
    picture_ = resource.empty() ? Ptr<const Texture>() : Resources::Load<Texture>(resource);
}
void UITexture::SetPicture(Ptr<const Texture> picture) {
    // Clearing the name also makes the answer of a running fetch fail its comparison.
    resource_.clear();
    picture_ = std::move(picture);
}
void UITexture::Clear() { SetPicture(Ptr<const Texture>()); }

void UITexture::Draw(Canvas& canvas) {
    if (!picture_ || size_.x <= 0 || size_.y <= 0) return;
    Sprite sprite(picture_);
    if (cover_) {
        // A square picture in a widget of 200 by 100 has shape 2 and own 1, so x is 0.5 and y
        // 0.25: the full width and the middle half of the height are shown.
        float shape = size_.x / size_.y, own = float(picture_->Width()) / float(picture_->Height());
        float x = std::min(shape / own, 1.0f) / 2, y = std::min(own / shape, 1.0f) / 2;
        sprite.left = 0.5f - x, sprite.right = 0.5f + x, sprite.bottom = 0.5f - y, sprite.top = 0.5f + y;
    }
    Look look = gray_ ? Look::Gray : Look::Normal;
    if (cut_ > 0) return canvas.DrawCut(sprite, LocalRect(), cut_, color_.WithAlpha(1), look);
    if (fade_ <= 0) return canvas.Draw(sprite, LocalRect(), color_.WithAlpha(1), look);
    // Draws the picture in six parts. The corners at its left, right and lower edge are transparent, so it fades out
    // there.
    const UIRect all = LocalRect();
    // Shares of the widget's size, with y counted from the lower edge. A fade_ of 0.2 gives
    // columns at 0, 0.2, 0.8 and 1.
    const float x[] = {0, fade_, 1 - fade_, 1}, y[] = {0, fade_, 1};
    auto color = [&](int column, int row) { return color_.WithAlpha(column == 0 || column == 3 || row == 0 ? 0 : 1); };
    for (int row = 0; row < 2; ++row)
        for (int column = 0; column < 3; ++column) {
            UIRect part{x[column], y[row], x[column + 1], y[row + 1]};
            Sprite piece = sprite;
            piece.left = glm::mix(sprite.left, sprite.right, part.left);
            piece.right = glm::mix(sprite.left, sprite.right, part.right);
            piece.bottom = glm::mix(sprite.bottom, sprite.top, part.bottom);
            piece.top = glm::mix(sprite.bottom, sprite.top, part.top);
            UIRect at{glm::mix(all.left, all.right, part.left), glm::mix(all.bottom, all.top, part.bottom),
                      glm::mix(all.left, all.right, part.right), glm::mix(all.bottom, all.top, part.top)};
            // The corners go upper left, upper right, lower left, lower right.
            canvas.Draw(
                piece, at,
                Corners{color(column, row + 1), color(column + 1, row + 1), color(column, row), color(column + 1, row)},
                look);
        }
}

}  // namespace engine
