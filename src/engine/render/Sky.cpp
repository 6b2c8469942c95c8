#include "engine/render/Sky.h"

#include <epoxy/gl.h>
#include <fmt/format.h>

#include <glm/gtc/matrix_inverse.hpp>

#include "engine/render/Gl.h"
#include "engine/render/SceneLook.h"
#include "engine/render/Shaders.h"
#include "engine/render/View.h"

namespace engine {

void Sky::Draw(const View& view, const SceneLook& look, int noise) {
    if (look.zenith.a <= 0 && !view.backdrop) return;
    if (epoch_ != gl::Epoch()) {
        epoch_ = gl::Epoch();
        for (bool isPlain : {false, true})
            programs_[isPlain] = gl::Program("sky", shaders::FarVertex,
                                             fmt::format("{}{}{}{}", gl::Constant("Plain", isPlain),
                                                         shaders::ShownInputs, shaders::Shown, shaders::SkyFragment));
        backdrop_ = gl::Program("backdrop", shaders::BackdropVertex, shaders::BackdropFragment);
        glGenVertexArrays(1, &array_);
    }
    glBindVertexArray(array_);
    glEnable(GL_DEPTH_TEST), glDepthFunc(GL_LEQUAL), glDepthMask(false), glDisable(GL_CULL_FACE), glDisable(GL_BLEND);
    view.backdrop ? DrawBackdrop(view) : DrawSky(view, look, noise);
    glDepthMask(true);
}

void Sky::DrawBackdrop(const View& view) {
    glm::vec3 corners[3];
    for (int i = 0; i < 3; ++i) {
        glm::vec4 seen = view.backdropFrom * view.Behind({i == 1 ? 3 : -1, i == 2 ? 3 : -1});
        corners[i] = {seen.x, seen.y, seen.w};
    }
    glUseProgram(backdrop_);
    glUniform3fv(gl::Place(backdrop_, "corners"), 3, &corners[0].x);
    glActiveTexture(GL_TEXTURE0), glBindTexture(GL_TEXTURE_2D, view.backdrop);
    glDrawArrays(GL_TRIANGLES, 0, 3);
}

void Sky::DrawSky(const View& view, const SceneLook& look, int noise) {
    unsigned program = programs_[view.isPlain];
    glUseProgram(program);
    auto place = [program](const char* name) { return gl::Place(program, name); };
    auto color = [&](const char* name, const Color& c) {
        glm::vec3 linear = glm::pow(glm::vec3(c.r, c.g, c.b), glm::vec3(2.2f));
        glUniform3f(place(name), linear.r, linear.g, linear.b);
    };
    glm::mat4 toWorld = glm::inverse(view.viewProjection);
    glUniformMatrix4fv(place("toWorld"), 1, false, &toWorld[0][0]);
    glUniform3fv(place("eye"), 1, &view.eye.x);
    glUniform3fv(place("moon"), 1, &look.moon.x);
    color("horizon", look.horizon), color("zenith", look.zenith);
    glUniform1f(place("stars"), look.stars), glUniform1f(place("clouds"), look.clouds);
    glUniform1f(place("exposure"), look.exposure), glUniform1f(place("saturation"), look.saturation);
    glUniform1i(place("noise"), noise);
    glDrawArrays(GL_TRIANGLES, 0, 3);
}

}  // namespace engine
