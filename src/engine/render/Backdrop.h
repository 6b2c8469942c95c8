#pragma once
#include "engine/render/Solids.h"
#include "engine/render/Target.h"

namespace engine {

// Houses, crowd and sky of a plain picture, and the floor below the fighters. The former are out of focus, so few
// points are enough; that pays for all their lamps. They are drawn for every second picture and softened for the other,
// unless the eye has leapt: each picture takes from them what has moved since.
class Backdrop {
public:
    static constexpr int MostLamps = 8;
    void Forget() { isForgotten_ = true; }  // another place is shown

    bool IsDue(const View& view, const SceneLook& look);  // the next two in this order, for each picture
    void Draw(const DrawList& far, const View& view, const SceneLook& look, const Lamps& lamps);
    void Show(View& view);  // behind and below what is drawn then
    int DrawCalls() const { return solids_.DrawCalls(); }

private:
    bool IsNew();  // the window, or the place
    void DrawSharp(View view, const SceneLook& look, const Lamps& lamps);
    void Soften();

    Solids solids_;
    Target sharp_{Target::Kind::Shown, true}, soft_[2]{Target(Target::Kind::Shown), Target(Target::Kind::Shown)};
    glm::mat4 sharpFrom_{0}, softFrom_{0};  // the views that they were drawn for
    bool isForgotten_ = false, isSoft_ = false, isDrawn_ = false, hasLeapt_ = false, isCut_ = false;
    unsigned soften_[2] = {0, 0}, array_ = 0, epoch_ = 0;
};

}  // namespace engine
