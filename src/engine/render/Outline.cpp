#include "engine/render/Outline.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cmath>

#include "engine/render/Drawable.h"
#include "engine/render/Gl.h"
#include "engine/render/Shaders.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"

namespace engine {

void Outline::Update() {
    left_ -= Time::UnscaledDelta();
    if (left_ <= 0) Destroy(this);
}

Color Outline::Shown() const { return color_.WithAlpha(color_.a * std::clamp(left_ / lasts_ * 2, 0.0f, 1.0f)); }

void Outline::AddTo(DrawList& list) const {
    for (Drawable* drawable : Object().GetAllInChildren<Drawable>())
        if (drawable->IsRunning()) drawable->AddTo(list);
}

void Outlines::Prepare() {
    if (epoch_ == gl::Epoch()) return;
    epoch_ = gl::Epoch();
    program_ = gl::Program("outline", shaders::WholeVertex, shaders::OutlineFragment);
    glGenVertexArrays(1, &array_);
}

void Outlines::Draw(Target& scene, const View& view) {
    for (Outline* outline : FindAll<Outline>()) {
        if (!outline->IsRunning()) continue;
        Prepare();
        DrawList list;
        list.eye = view.eye;
        outline->AddTo(list);
        solids_.Prepare();
        solids_.Take(list);
        mask_.Use(view.size.x, view.size.y);
        glDepthMask(true), glClear(GL_DEPTH_BUFFER_BIT);
        solids_.DrawShadows(view.viewProjection);
        scene.Use(scene.Size().x, scene.Size().y);
        glActiveTexture(GL_TEXTURE0), glBindTexture(GL_TEXTURE_2D, mask_.Texture());
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_NONE);
        glUseProgram(program_);
        Color color = outline->Shown();
        glUniform4f(gl::Place(program_, "color"), std::pow(color.r, 2.2f), std::pow(color.g, 2.2f),
                    std::pow(color.b, 2.2f), color.a);
        glBindVertexArray(array_);
        glDisable(GL_DEPTH_TEST), glDisable(GL_CULL_FACE), glDepthMask(false);
        glEnable(GL_BLEND), glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ZERO, GL_ONE);
        glDrawArrays(GL_TRIANGLES, 0, 3);
        glDisable(GL_BLEND), glDepthMask(true), glEnable(GL_DEPTH_TEST);
    }
}

}  // namespace engine
