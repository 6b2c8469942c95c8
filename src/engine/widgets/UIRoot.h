#pragma once
#include "engine/base/Event.h"
#include "engine/widgets/UIWidget.h"

namespace engine {

class Canvas;

// The screen on which all widgets stand. Everything below its object is drawn and touched, by panel depth and then in
// the order of the objects. It outlives scene changes.
class UIRoot : public UIWidget {
public:
    static UIRoot& Get();       // made on first use
    static glm::vec2 Screen();  // 1080 high, as wide as the window's shape makes it
    static bool IsNarrow() { return Screen().x <= 1500; }
    static void SetScreen(int pixelWidth, int pixelHeight);
    static float PixelsPerUnit();
    static glm::vec2 ToPixels(glm::vec2 point);
    static Event<> OnResize;

    void DrawAll(Canvas& canvas);
    // Every visible widget in the order of drawing, with the part of the screen that its panels leave it.
    struct Item {
        int depth;
        SceneObject* object;
        UIWidget* widget;  // none: only a place that can be touched
        float alpha;
        UIRect clip;
    };
    std::vector<Item> Visible(bool withTransparent = false) const;

    void Created() override;

private:
    mutable std::size_t lastCount_ = 0;
};

}  // namespace engine

using engine::UIRoot;
