#pragma once
#include "engine/base/Event.h"
#include "engine/widgets/UIWidget.h"

namespace engine {

class Canvas;

// Draws all widgets below its object, sorted by panel depth and then by the order of the objects.
class UIRoot : public UIWidget {
public:
    static UIRoot& Get();
    static glm::vec2 Screen();  // in units: 1080 high, and as wide as the window's shape makes it
    static bool IsNarrow() { return Screen().x <= 1500; }
    static void SetScreen(int pixelWidth, int pixelHeight);
    static float PixelsPerUnit();
    static glm::vec2 ToPixels(glm::vec2 point);
    static inline Event<> OnResize;
    static inline Event<UIRoot&> OnCreated;

    void DrawAll(Canvas& canvas);
    // A visible widget, with the part of the screen that its panels don't cut off.
    struct Item {
        int depth;
        SceneObject* object;
        UIWidget* widget;  // null for an object that can only be touched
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
