#pragma once
#include "engine/widgets/Widgets.h"

// A pair of pieces that slide in at the sides of narrow screens.
class PanelMenuEdgeObject : public engine::UIView {
public:
    void InitEdge(float width);
    void EnableEdge(float time) { Slide(0, time); }
    void DisableEdge(float time) { Slide(1024, time); }

protected:
    WIDGET(SceneObject, objLeft);
    WIDGET(SceneObject, objRight);

private:
    void Slide(float out, float time);
    float half = 0;
};
