#pragma once
#include "engine/widgets/Widgets.h"

// A frame of two pieces, one at each side of a screen, that slides in and out with it.
class PanelMenuEdgeObject : public engine::UIView {
public:
    void InitEdge(float width);  // width of the screen
    void EnableEdge(float time) { Move(time, 0); }
    void DisableEdge(float time) { Move(time, 1024); }

private:
    WIDGET(SceneObject, objLeft);
    WIDGET(SceneObject, objRight);

    void Move(float time, float outwards);
    float half_ = 0;
};
