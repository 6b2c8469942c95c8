#include "engine/render/Finish.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cmath>

#include "engine/render/Gl.h"
#include "engine/render/SceneLook.h"
#include "engine/render/Shaders.h"
#include "engine/render/Solids.h"
#include "engine/render/Texture.h"
#include "engine/scene/Time.h"

namespace engine {

namespace {

void SetSlots(unsigned program, std::initializer_list<const char*> names) {
    glUseProgram(program);
    int slot = 0;
    for (const char* name : names) glUniform1i(gl::Place(program, name), slot++);
}

void Set(unsigned program, const char* name, float value) {
    glUseProgram(program);
    glUniform1f(gl::Place(program, name), value);
}

void Bind(int slot, const Target& target) {
    glActiveTexture(GL_TEXTURE0 + slot), glBindTexture(GL_TEXTURE_2D, target.Texture());
}

}  // namespace

void Finish::Prepare() {
    if (epoch_ == gl::Epoch()) return;
    epoch_ = gl::Epoch();
    down_ = gl::Program("smaller", shaders::WholeVertex, shaders::DownFragment);
    up_ = gl::Program("larger", shaders::WholeVertex, shaders::UpFragment);
    for (unsigned i = 0; i < 4; ++i) {
        final_[i] = gl::Program("finish", shaders::WholeVertex,
                                gl::Constant("Rare", i & 1) + gl::Constant("Stepped", i & 2) + shaders::FinalFragment);
        SetSlots(final_[i], {"scene", "bloom", "soft", "lens", "table"});
    }
    flare_ = gl::Program("lens", shaders::WholeVertex, shaders::FlareFragment);
    SetSlots(flare_, {"bright", "wide", "dirt"});
    glGenTextures(1, &blank_);
    glBindTexture(GL_TEXTURE_2D, blank_);
    constexpr std::uint32_t black = 0;
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, &black);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    plainGlow_ = gl::Program("plain glow", shaders::WholeVertex, shaders::GlowFragment);
    plainCopy_ = gl::Program("plain copy", shaders::WholeVertex, shaders::CopyFragment);
    plainLens_ = gl::Program("plain lens", shaders::WholeVertex,
                             fmt::format("{}{}{}", shaders::ShownInputs, shaders::Shown, shaders::LensFragment));
    SetSlots(plainLens_, {"near", "far"});
    for (bool withLens : {false, true}) {
        plainEven_[withLens] =
            gl::Program("plain edges", shaders::WholeVertex, gl::Constant("Lens", withLens) + shaders::EvenFragment);
        SetSlots(plainEven_[withLens], {"from", "lens"});
    }
    for (bool isRare : {false, true}) {
        plainFinal_[isRare] = gl::Program("plain finish", shaders::WholeVertex,
                                          gl::Constant("Rare", isRare) + shaders::PlainFinalFragment);
        SetSlots(plainFinal_[isRare], {"scene", "lens", "soft"});
    }
    glGenVertexArrays(1, &array_);
}

void Finish::Whole(unsigned program, unsigned from) {
    glUseProgram(program);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, from);
    glDrawArrays(GL_TRIANGLES, 0, 3);
}

void Finish::DrawFlares(const SceneLook& look, const View& view) {
    glm::vec4 from = view.viewProjection * glm::vec4(look.raysFrom, 1);
    Set(flare_, "flares", look.flares * 0.35f);
    Set(flare_, "rays", from.w > 0 ? look.rays : 0);
    Set(flare_, "dirtPart", look.dirt ? look.dirtPart : 0);
    glUniform2f(gl::Place(flare_, "raysFrom"), from.x / from.w * 0.5f + 0.5f, from.y / from.w * 0.5f + 0.5f);
    flares_.Use(levels_[1].Size().x, levels_[1].Size().y);
    Bind(1, levels_[4]);
    glActiveTexture(GL_TEXTURE2), glBindTexture(GL_TEXTURE_2D, look.dirt ? look.dirt->Handle() : blank_);
    Whole(flare_, levels_[2].Texture());
}

void Finish::Draw(const Target& scene, unsigned into, glm::ivec2 size, const SceneLook& look, const View& view,
                  bool clear, bool stepped) {
    Prepare();
    glBindVertexArray(array_);
    glDisable(GL_DEPTH_TEST), glDisable(GL_BLEND), glDisable(GL_CULL_FACE);
    const Target* from = &scene;
    Set(down_, "threshold", look.glowFrom);
    for (Target& level : levels_) {
        level.Use(std::max(from->Size().x / 2, 1), std::max(from->Size().y / 2, 1));
        Set(down_, "first", from == &scene);
        Whole(down_, from->Texture());
        from = &level;
    }
    bool hasFlares = look.flares > 0 || look.rays > 0 || look.dirtPart > 0;
    if (hasFlares) DrawFlares(look, view);
    glEnable(GL_BLEND), glBlendFunc(GL_ONE, GL_CONSTANT_COLOR);
    for (int i = Levels - 1; i > 0; --i) {
        float own = look.glows[i - 1];
        glBlendColor(own, own, own, 1);
        Set(up_, "part", i == Levels - 1 ? 0.8f * look.glows.back() : 0.8f);
        Set(up_, "wide", look.glowWidths[std::min(i, 3)]);
        levels_[i - 1].Use(levels_[i - 1].Size().x, levels_[i - 1].Size().y);
        Whole(up_, levels_[i].Texture());
    }
    glDisable(GL_BLEND);
    if (look.blur > 0) Soften(scene, size);
    glBindFramebuffer(GL_FRAMEBUFFER, into);
    glViewport(0, 0, size.x, size.y);
    std::pair<const char*, float> values[] = {{"exposure", look.exposure},
                                              {"bloomPart", look.bloom * 0.35f},
                                              {"vignette", clear ? 0 : look.vignette},
                                              {"saturation", look.saturation},
                                              {"contrast", look.contrast},
                                              {"blur", look.blur},
                                              {"clear", clear},
                                              {"split", look.split * 0.02f},
                                              {"tablePart", look.table ? look.tablePart : 0},
                                              {"seed", clear ? 0 : float(std::fmod(Time::Unscaled() * 7.13, 1))}};
    unsigned program = final_[(clear || look.blur > 0 || look.split > 0) + 2 * stepped];
    for (auto& [name, value] : values) Set(program, name, value);
    glUniform4f(gl::Place(program, "flash"), look.flash.r, look.flash.g, look.flash.b, clear ? 0 : look.flash.a);
    for (auto& [name, color] : {std::pair("darks", look.darks), std::pair("lights", look.lights)})
        glUniform3f(gl::Place(program, name), color.r * 2, color.g * 2, color.b * 2);
    Bind(1, levels_[0]);
    Bind(2, look.blur > 0 ? soft_ : scene);
    glActiveTexture(GL_TEXTURE3), glBindTexture(GL_TEXTURE_2D, hasFlares ? flares_.Texture() : blank_);
    glActiveTexture(GL_TEXTURE4), glBindTexture(GL_TEXTURE_2D, look.table ? look.table->Handle() : blank_);
    Whole(program, scene.Texture());
}

void Finish::Soften(const Target& scene, glm::ivec2 size) {
    soft_.Use(std::max(size.x / 12, 1), std::max(size.y / 12, 1));
    Set(down_, "first", 0);
    scene.MakeSmaller();
    Whole(down_, scene.Texture());
    scene.ForgetSmaller();
}

void Finish::LightPlain(const Target& scene, const SceneLook& look, bool isUsual, bool isLast) {
    auto use = [&](Target& target, int part) {
        target.Use(std::max(scene.Size().x / part, 1), std::max(scene.Size().y / part, 1));
    };
    use(glow_, 4);
    Whole(plainGlow_, scene.Texture());
    use(halo_, 16);
    Set(down_, "first", 0);
    Whole(down_, glow_.Texture());
    use(lens_, 8);
    Set(plainLens_, "bloomPart", look.bloom * 0.12f);
    Set(plainLens_, "exposure", look.exposure);
    Set(plainLens_, "saturation", 1);
    Set(plainLens_, "vignette", look.vignette);
    Bind(1, halo_);
    Whole(plainLens_, glow_.Texture());
    if (isLast) glBindFramebuffer(GL_FRAMEBUFFER, 0), glViewport(0, 0, scene.Size().x, scene.Size().y);
    else use(even_, 1);
    Bind(1, lens_);
    Whole(plainEven_[isUsual], scene.Texture());
}

void Finish::DrawPlain(const Target& scene, glm::ivec2 size, const SceneLook& look, bool again) {
    Prepare();
    glBindVertexArray(array_);
    glDisable(GL_DEPTH_TEST), glDisable(GL_BLEND), glDisable(GL_CULL_FACE);
    bool isRare = look.blur > 0 || look.split > 0, isUsual = !isRare && look.flash.a <= 0;
    // Draws straight into the window if possible. In a calm scene it isn't, because each picture is needed a second
    // time.
    bool isLast = isUsual && scene.Size() == size && !look.isCalm;
    if (!again || !isUsual) LightPlain(scene, look, isUsual, isLast);
    if (isLast) return;
    if (look.blur > 0) Soften(scene, size);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glViewport(0, 0, size.x, size.y);
    if (isUsual && even_.Size() == size) return even_.CopyToWindow();
    if (isUsual) return Whole(plainCopy_, even_.Texture());
    unsigned program = plainFinal_[isRare];
    Set(program, "blur", look.blur);
    Set(program, "split", look.split * 0.02f);
    glUniform4f(gl::Place(program, "flash"), look.flash.r, look.flash.g, look.flash.b, look.flash.a);
    Bind(1, lens_);
    Bind(2, look.blur > 0 ? soft_ : even_);
    Whole(program, even_.Texture());
}

}  // namespace engine
