#include "engine/render/Backdrop.h"

#include <epoxy/gl.h>

#include <utility>

#include "engine/render/Gl.h"
#include "engine/render/SceneLook.h"
#include "engine/render/Shaders.h"

namespace engine {
namespace {

// How far the backdrop has moved on the screen since it was drawn with the camera matrix `before`. 2 is the size of the
// whole screen.
float Moved(const View& view, const glm::mat4& before) {
    float most = 0;
    for (glm::vec2 corner : {glm::vec2(-1), {1, 1}}) {
        glm::vec4 seen = before * view.Behind(corner);
        most = std::max(most, seen.w > 0 ? glm::distance(glm::vec2(seen) / seen.w, corner) : 2);
    }
    return most;
}

}  // namespace

bool Backdrop::IsNew() {
    bool isOther = std::exchange(isForgotten_, false);
    if (epoch_ == gl::Epoch()) return isOther;
    epoch_ = gl::Epoch();
    for (bool isSecond : {false, true})
        soften_[isSecond] =
            gl::Program("backdrop", shaders::WholeVertex, gl::Constant("Second", isSecond) + shaders::LensBlurFragment);
    glGenVertexArrays(1, &array_);
    return true;
}

bool Backdrop::IsDue(const View& view, const SceneLook& look) {
    constexpr float leap = 0.03f, cut = 0.3f;
    bool isSoft = look.focus > 0;
    float moved = std::max(Moved(view, sharpFrom_), Moved(view, softFrom_));
    isCut_ = IsNew() || isSoft != isSoft_ || moved > cut;
    hasLeapt_ = isCut_ || moved > leap;
    isSoft_ = isSoft;
    return isDrawn_ = hasLeapt_ || !isDrawn_ || !isSoft;
}

void Backdrop::Draw(const DrawList& far, const View& view, const SceneLook& look, const Lamps& lamps) {
    solids_.Prepare();
    solids_.Take(far);
    if (isCut_) DrawSharp(view, look, lamps), Soften();
    DrawSharp(view, look, lamps);
}

void Backdrop::DrawSharp(View view, const SceneLook& look, const Lamps& lamps) {
    view.size = glm::max(glm::ivec2(glm::vec2(view.size) * (!isSoft_ ? 0.7f : look.isCalm ? 0.5f : 0.4f)), 1);
    view.lamps = MostLamps;
    view.groundFrom = softFrom_;
    sharp_.Use(view.size.x, view.size.y);
    ClearPlain(look);
    solids_.Draw(view, look, lamps, 0, soft_[1].Texture(), true);
    sharpFrom_ = view.viewProjection;
}

void Backdrop::Show(View& view) {
    if (hasLeapt_ || !isDrawn_ || !isSoft_) Soften();
    view.ground = sharp_.Texture(), view.groundFrom = sharpFrom_;
    view.backdrop = isSoft_ ? soft_[1].Texture() : view.ground, view.backdropFrom = isSoft_ ? softFrom_ : sharpFrom_;
}

void Backdrop::Soften() {
    glDisable(GL_DEPTH_TEST);
    glBindVertexArray(array_);
    glActiveTexture(GL_TEXTURE0);
    const Target* from = &sharp_;
    for (int i = 0; i < 2; ++i) {
        soft_[i].Use(sharp_.Size().x, sharp_.Size().y);
        glUseProgram(soften_[i]);
        glBindTexture(GL_TEXTURE_2D, from->Texture());
        glDrawArrays(GL_TRIANGLES, 0, 3);
        from = &soft_[i];
    }
    softFrom_ = sharpFrom_;
}

}  // namespace engine
