#include "engine/render/Finish.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cmath>

#include "engine/render/Gl.h"
#include "engine/render/Renderer.h"
#include "engine/render/Shaders.h"
#include "engine/scene/Time.h"

namespace engine {

void Finish::Prepare() {
    if (epoch_ == gl::Epoch()) return;
    epoch_ = gl::Epoch();
    down_ = gl::Program("smaller", shaders::WholeVertex, shaders::DownFragment);
    up_ = gl::Program("larger", shaders::WholeVertex, shaders::UpFragment);
    for (unsigned i = 0; i < 4; ++i) {
        unsigned program = final_[i] =
            gl::Program("finish", shaders::WholeVertex,
                        gl::Constant("Rare", i & 1) + gl::Constant("Stepped", i & 2) + shaders::FinalFragment);
        glUseProgram(program);
        int slot = 0;
        for (const char* name : {"scene", "bloom", "soft"}) glUniform1i(gl::Place(program, name), slot++);
    }
    glGenVertexArrays(1, &array_);
}

void Finish::Whole(unsigned program, unsigned from) {
    glUseProgram(program);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, from);
    glDrawArrays(GL_TRIANGLES, 0, 3);
}

void Finish::Draw(const Target& scene, unsigned into, glm::ivec2 size, const SceneLook& look, bool clear,
                  bool stepped) {
    Prepare();
    glBindVertexArray(array_);
    glDisable(GL_DEPTH_TEST), glDisable(GL_BLEND), glDisable(GL_CULL_FACE);
    const Target* from = &scene;
    auto set = [](unsigned program, const char* name, float value) {
        glUseProgram(program);
        glUniform1f(gl::Place(program, name), value);
    };
    for (Target& level : levels_) {
        level.Use(std::max(from->Size().x / 2, 1), std::max(from->Size().y / 2, 1));
        set(down_, "first", from == &scene);
        Whole(down_, from->Texture());
        from = &level;
    }
    glEnable(GL_BLEND), glBlendFunc(GL_ONE, GL_ONE);
    set(up_, "part", 0.8f);
    for (int i = Levels - 1; i > 0; --i) {
        levels_[i - 1].Use(levels_[i - 1].Size().x, levels_[i - 1].Size().y);
        Whole(up_, levels_[i].Texture());
    }
    glDisable(GL_BLEND);
    if (look.blur > 0) {  // a small copy, read smoothly
        soft_.Use(std::max(size.x / 12, 1), std::max(size.y / 12, 1));
        set(down_, "first", 0);
        scene.MakeSmaller();
        Whole(down_, scene.Texture());
    }
    glBindFramebuffer(GL_FRAMEBUFFER, into);
    glViewport(0, 0, size.x, size.y);
    std::pair<const char*, float> values[] = {{"exposure", look.exposure},
                                              {"bloomPart", look.bloom * 0.35f},
                                              {"vignette", clear ? 0 : look.vignette},
                                              {"saturation", look.saturation},
                                              {"blur", look.blur},
                                              {"clear", clear},
                                              {"split", look.split * 0.02f},
                                              {"seed", clear ? 0 : float(std::fmod(Time::Unscaled() * 7.13, 1))}};
    unsigned program = final_[(clear || look.blur > 0 || look.split > 0) + 2 * stepped];
    for (auto& [name, value] : values) set(program, name, value);
    glUniform4f(gl::Place(program, "flash"), look.flash.r, look.flash.g, look.flash.b, clear ? 0 : look.flash.a);
    glActiveTexture(GL_TEXTURE1), glBindTexture(GL_TEXTURE_2D, levels_[0].Texture());
    glActiveTexture(GL_TEXTURE2), glBindTexture(GL_TEXTURE_2D, look.blur > 0 ? soft_.Texture() : scene.Texture());
    Whole(program, scene.Texture());
}

}  // namespace engine
