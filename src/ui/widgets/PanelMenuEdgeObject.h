#pragma once
#include "engine/widgets/Widgets.h"

// What frames a screen: a piece at each side, which comes and goes with it.
class PanelMenuEdgeObject : public engine::UIView {
public:
    void InitEdge(float width);  // of the screen
    void EnableEdge(float time) { Move(time, 0); }
    void DisableEdge(float time) { Move(time, 1024); }

private:
    WIDGET(SceneObject, objLeft);
    WIDGET(SceneObject, objRight);

    void Move(float time, float outwards);
    float half_ = 0;
};
