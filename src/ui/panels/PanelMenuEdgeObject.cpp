#include "ui/panels/PanelMenuEdgeObject.h"

LAYOUT_CLASS(PanelMenuEdgeObject);

void PanelMenuEdgeObject::InitEdge(float width) { half = width / 2; }

void PanelMenuEdgeObject::Slide(float out, float time) {
    TweenPosition::Begin(objLeft.Get(), time, {-half - out, 0, 0});
    TweenPosition::Begin(objRight.Get(), time, {half + out, 0, 0});
}
