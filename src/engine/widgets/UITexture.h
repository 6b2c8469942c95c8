#pragma once
#include <string>

#include "engine/base/Ptr.h"
#include "engine/widgets/UIWidget.h"

namespace engine {

class Texture;

// A picture by its resource path, or one made while the game runs.
class UITexture : public UIWidget {
public:
    void SetPicture(std::string_view resource);  // "03_UI_Assets/TexturesUI/Characters/None"; a missing one shows none
    void SetPicture(Ptr<const Texture> picture);
    const std::string& Picture() const { return resource_; }
    bool HasPicture() const { return bool(picture_); }
    void Clear();
    void SetCover(bool cover) { cover_ = cover; }  // keeps the picture's shape and cuts off what is too much
    void SetGray(bool gray) { gray_ = gray; }      // as for a robot that is not owned
    void SetFade(float share) { fade_ = share; }   // sides and foot run out over this part of the size
    void SetCut(float units) { cut_ = units; }     // without the two corners that a frame loses

    void Draw(Canvas& canvas) override;

private:
    std::string resource_;
    Ptr<const Texture> picture_;
    bool cover_ = false, gray_ = false;
    float fade_ = 0, cut_ = 0;
};

}  // namespace engine

using engine::UITexture;
