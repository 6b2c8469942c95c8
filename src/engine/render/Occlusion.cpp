#include "engine/render/Occlusion.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <glm/gtc/matrix_inverse.hpp>

#include "engine/render/Gl.h"
#include "engine/render/SceneLook.h"
#include "engine/render/Shaders.h"
#include "engine/render/Solids.h"

namespace engine {

void Occlusion::Prepare() {
    if (epoch_ == gl::Epoch()) return;
    epoch_ = gl::Epoch();
    find_ = gl::Program("occlusion", shaders::WholeVertex, shaders::OcclusionFragment);
    lay_ = gl::Program("occlusion over the scene", shaders::WholeVertex, shaders::ShadeFragment);
    for (bool isQuick : {false, true}) {
        unsigned& soften = soften_[isQuick];
        soften = gl::Program("soft distance", shaders::WholeVertex,
                             gl::Constant("Quick", isQuick) + shaders::DistanceFragment);
        glUseProgram(soften);
        glUniform1i(gl::Place(soften, "scene"), 0), glUniform1i(gl::Place(soften, "depth"), 1);
    }
    glGenVertexArrays(1, &array_);
}

void Occlusion::TakeDepth(const Target& scene) {
    Prepare();
    scene.CopyTo(depth_, true);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, depth_.Texture());
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_NONE);
}

void Occlusion::Draw(Target& scene, const View& view) {
    glBindVertexArray(array_);
    glDisable(GL_DEPTH_TEST), glDisable(GL_CULL_FACE), glDepthMask(false);
    auto whole = [](unsigned program, unsigned from) {
        glUseProgram(program);
        glActiveTexture(GL_TEXTURE0);
        glBindTexture(GL_TEXTURE_2D, from);
        glDrawArrays(GL_TRIANGLES, 0, 3);
    };
    shade_.Use(std::max(view.size.x / 2, 1), std::max(view.size.y / 2, 1));
    glm::mat4 toWorld = glm::inverse(view.viewProjection);
    // The size of a metre on the screen at a distance of one metre: the length of the projection's row for y.
    glm::vec3 rowY(view.viewProjection[0][1], view.viewProjection[1][1], view.viewProjection[2][1]);
    glUseProgram(find_);
    glUniformMatrix4fv(gl::Place(find_, "toWorld"), 1, false, &toWorld[0][0]);
    glUniform3fv(gl::Place(find_, "eye"), 1, &view.eye.x);
    glUniform2f(gl::Place(find_, "metre"), glm::length(rowY) * 0.5f * float(view.size.y) / float(view.size.x),
                glm::length(rowY) * 0.5f);
    whole(find_, depth_.Texture());
    scene.Use(scene.Size().x, scene.Size().y);
    glEnable(GL_BLEND), glBlendFuncSeparate(GL_ZERO, GL_SRC_COLOR, GL_ZERO, GL_ONE);
    whole(lay_, shade_.Texture());
    glDisable(GL_BLEND), glDepthMask(true), glEnable(GL_DEPTH_TEST);
}

void Occlusion::SoftenFar(Target& scene, const View& view, const SceneLook& look, bool isQuick) {
    unsigned soften = soften_[isQuick];
    scene.CopyTo(sharp_);
    sharp_.MakeSmaller();
    glm::mat4 toWorld = glm::inverse(view.viewProjection);
    glUseProgram(soften);
    glUniformMatrix4fv(gl::Place(soften, "toWorld"), 1, false, &toWorld[0][0]);
    glUniform3fv(gl::Place(soften, "eye"), 1, &view.eye.x);
    glUniform1f(gl::Place(soften, "focus"), look.focus);
    glUniform1f(gl::Place(soften, "aperture"), look.aperture);
    glActiveTexture(GL_TEXTURE1), glBindTexture(GL_TEXTURE_2D, depth_.Texture());
    glActiveTexture(GL_TEXTURE0), glBindTexture(GL_TEXTURE_2D, sharp_.Texture());
    glBindVertexArray(array_);
    scene.Use(scene.Size().x, scene.Size().y);
    glDisable(GL_DEPTH_TEST), glDisable(GL_CULL_FACE), glDepthMask(false);
    glEnable(GL_BLEND), glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ZERO, GL_ONE);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    glDisable(GL_BLEND), glDepthMask(true), glEnable(GL_DEPTH_TEST);
}

}  // namespace engine
