#include "ui/widgets/PanelMenuEdgeObject.h"

LAYOUT_CLASS(PanelMenuEdgeObject);

void PanelMenuEdgeObject::InitEdge(float width) {
    half_ = width / 2;
    DisableEdge(0);
}

void PanelMenuEdgeObject::Move(float time, float outwards) {
    for (auto [piece, side] : {std::pair(&objLeft, -1.0f), {&objRight, 1.0f}})
        TweenPosition::Begin(piece->Get(), time, {side * (half_ + outwards), 0, 0})->With(Ease::InOut);
}
