#pragma once
#include <string>

#include "engine/base/Ptr.h"
#include "engine/widgets/UIWidget.h"

namespace engine {

class Texture;

class UITexture : public UIWidget {
public:
    // `resource` is a web address, or a path such as "03_UI_Assets/TexturesUI/Characters/None". If there is no picture
    // at the path, nothing is shown.
    void SetPicture(std::string_view resource);
    void SetPicture(Ptr<const Texture> picture);
    const std::string& Picture() const { return resource_; }
    bool HasPicture() const { return bool(picture_); }
    void Clear();
    // With `cover`, the picture fills the widget and keeps its proportions. What doesn't fit is cut off.
    void SetCover(bool cover) { cover_ = cover; }
    void SetGray(bool gray) { gray_ = gray; }
    void SetFade(float share) { fade_ = share; }  // the left, right and lower edge fade out over this part of the size
    // Cuts off the upper left and the lower right corner.
    void SetCut(float units) { cut_ = units; }

    void Draw(Canvas& canvas) override;

private:
    std::string resource_;
    Ptr<const Texture> picture_;
    bool cover_ = false, gray_ = false;
    float fade_ = 0, cut_ = 0;
};

}  // namespace engine

using engine::UITexture;
