#include "engine/render/Solids.h"

#include <epoxy/gl.h>
#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/render/Gl.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Noise.h"
#include "engine/render/SceneLook.h"
#include "engine/render/Shaders.h"
#include "engine/render/Texture.h"
#include "engine/scene/Time.h"

namespace engine {

struct MeshUpload {
    static void Bind(const Mesh& mesh) {
        bool fresh = mesh.epoch_ != gl::Epoch();
        if (fresh) glGenBuffers(2, mesh.buffers_), mesh.epoch_ = gl::Epoch();
        glBindBuffer(GL_ARRAY_BUFFER, mesh.buffers_[0]);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, mesh.buffers_[1]);
        if (fresh) {
            glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(mesh.vertices_.size() * sizeof(Mesh::Vertex)),
                         mesh.vertices_.data(), GL_STATIC_DRAW);
            glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(mesh.indices_.size() * 4), mesh.indices_.data(),
                         GL_STATIC_DRAW);
        }
        auto at = [](std::size_t offset) { return reinterpret_cast<void*>(offset); };
        glVertexAttribPointer(0, 3, GL_FLOAT, false, sizeof(Mesh::Vertex), at(offsetof(Mesh::Vertex, place)));
        glVertexAttribPointer(1, 3, GL_FLOAT, false, sizeof(Mesh::Vertex), at(offsetof(Mesh::Vertex, normal)));
        glVertexAttribPointer(2, 2, GL_FLOAT, false, sizeof(Mesh::Vertex), at(offsetof(Mesh::Vertex, uv)));
    }
};

namespace {

constexpr int NoiseSide = 32, WearSide = 256;

void BindTexture(int slot, GLenum kind, unsigned handle) {
    glActiveTexture(GL_TEXTURE0 + slot);
    glBindTexture(kind, handle);
}

glm::vec4 LinearWithAlpha(const Color& c) { return {glm::pow(glm::vec3(c.r, c.g, c.b), glm::vec3(2.2f)), c.a}; }

// Darkens bright paint, so that strong lamps don't hide its shading.
glm::vec4 PaintUnderLamps(const Color& color) {
    glm::vec4 paint = LinearWithAlpha(color);
    const float brightest = std::max({paint.r, paint.g, paint.b}), reflects = 1 / (1 + 0.8f * brightest * brightest);
    return paint * glm::vec4(reflects, reflects, reflects, 1);
}

}  // namespace

// Clears the picture to the background colour, converted to a screen colour as by the shader function `Shown`.
void ClearPlain(const SceneLook& look) {
    auto one = [&](float c) {
        c = std::pow(c, 2.2f) * look.exposure * 0.8f;
        return (0.975f * c + 0.081f * std::sqrt(c)) / (c - 0.068f * std::sqrt(c) + 0.232f);
    };
    const Color& ground = look.background;
    glDepthMask(true);
    glClearColor(one(ground.r), one(ground.g), one(ground.b), 0);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}

void BlendFor(const View& view) {
    // At the Low quality level the opacity stores the glow, so an object also covers the glow behind it.
    glBlendFuncSeparate(GL_ONE, GL_ONE_MINUS_SRC_ALPHA, view.isPlain ? GL_ZERO : GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

void Solids::Prepare() {
    if (epoch_ == gl::Epoch()) return;
    epoch_ = gl::Epoch();
    for (Program& program : programs_) program = {};
    plainSets_.clear();
    depthProgram_ =
        gl::Program("depth", fmt::format("{}{}", shaders::PartColor, shaders::SolidVertex), shaders::DepthFragment);
    glGenVertexArrays(1, &array_);
    glGenBuffers(1, &buffer_);
    glGenTextures(1, &noise_);
    glBindTexture(GL_TEXTURE_3D, noise_);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexImage3D(GL_TEXTURE_3D, 0, GL_RG8, NoiseSide, NoiseSide, NoiseSide, 0, GL_RG, GL_UNSIGNED_BYTE,
                 NoiseCube(NoiseSide).data());
    glTexParameteri(GL_TEXTURE_3D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
    glTexParameteri(GL_TEXTURE_3D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glGenerateMipmap(GL_TEXTURE_3D);
    glGenTextures(1, &wear_);
    glBindTexture(GL_TEXTURE_2D, wear_);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RG8, WearSide, WearSide, 0, GL_RG, GL_UNSIGNED_BYTE,
                 engine::Wear(WearSide).data());
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glGenTextures(1, &blank_);
    glBindTexture(GL_TEXTURE_2D, blank_);
    std::uint32_t white = 0xFFFFFFFF;
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, &white);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
}

Solids::Way Solids::WayOf(const Group& group, const View& view) {
    const Material& material = *group.material;
    if (view.isPlain && material.GetFloat("_Dyed") > 0) return Dyed;
    if (view.ground && material.GetFloat("_Seen") > 0) return Seen;
    if (view.isPlain && material.GetFloat("_Mark") > 0) return Mark;
    if (material.GetFloat("_Unlit") > 0.5f) return Unlit;
    if (group.fades || group.order || material.GetTexture("_MainTex") || material.GetFloat("_Soft") > 0) return Special;
    return material.GetFloat("_Pattern") > 0.5f ? Patterned : Simple;
}

namespace {

std::string SceneText(const std::vector<glm::vec4>& scene, std::size_t count) {
    if (scene.empty()) return fmt::format("uniform vec4 scene[{}];\n", count);
    std::string text;
    for (const glm::vec4& v : scene)
        text += fmt::format("{}vec4({:.8e}, {:.8e}, {:.8e}, {:.8e})", text.empty() ? "" : ", ", v.x, v.y, v.z, v.w);
    return fmt::format("const vec4 scene[{0}] = vec4[{0}]({1});\n", count, text);
}

}  // namespace

// Chooses the programs for the present sky and lamps, whose values they contain as constants. Compiling programs is
// slow, so if the light changes all the time, the values are passed as a uniform instead.
void Solids::ChoosePlainSet(std::vector<glm::vec4> now) {
    bool isChanged = now != scene_;
    scene_ = std::move(now);
    restless_ = isChanged ? std::min(restless_ + 60, 240) : std::max(restless_ - 1, 0);
    auto found = std::ranges::find(plainSets_, scene_, &PlainSet::scene);
    if (found == plainSets_.end()) {
        auto isFinite = [](const glm::vec4& v) { return std::isfinite(v.x + v.y + v.z + v.w); };
        std::vector<glm::vec4> scene;
        if (restless_ <= 180 && std::ranges::all_of(scene_, isFinite)) scene = scene_;
        found = std::ranges::find(plainSets_, scene, &PlainSet::scene);
        if (found == plainSets_.end()) {
            if (plainSets_.size() == 4) {
                for (auto& programs : plainSets_.back().programs)
                    for (Program& program : programs) glDeleteProgram(program.handle);
                plainSets_.pop_back();
            }
            found = plainSets_.insert(plainSets_.end(), PlainSet{scene, {}});
        }
    }
    std::rotate(plainSets_.begin(), found, found + 1);
    for (auto& programs : plainSets_[0].programs)
        for (Program& program : programs) program.isSet = false;
}

Solids::Program& Solids::Use(const Group& group, const View& view) {
    bool isPlain = view.isPlain;
    Way way = WayOf(group, view);
    int pattern =
        isPlain && way < Unlit ? std::clamp(int(group.material->GetFloat("_Pattern") + 0.5f), 0, Patterns / 4 - 1) : 0;
    auto has = [&](const char* property) { return group.material->GetFloat(property) > 0; };
    int wear = !isPlain || way >= Unlit ? 0 : has("_Seams") ? 3 : has("_Worn") ? 2 : has("_Wear") || has("_Dirt");
    Program& program = isPlain ? plainSets_[0].programs[way][pattern + wear * Patterns / 4] : programs_[way];
    if (!program.handle) {
        std::string scene = isPlain ? SceneText(plainSets_[0].scene, scene_.size()) : "";
        std::string text = gl::Constant("Special", way >= Special) + gl::Constant("Unlit", way == Unlit);
        if (way == Dyed || way == Mark)
            text = fmt::format("{}{}{}{}", shaders::PlainInputs, scene, shaders::Shown,
                               way == Dyed ? shaders::DyedFragment : shaders::MarkFragment);
        else if (way == Seen) text = shaders::SeenFragment;
        else if (isPlain)
            text += fmt::format("const int Pattern = {}, Wear = {}, Lamps = {};\n{}{}{}{}{}{}", pattern, wear,
                                (scene_.size() - 5) / 3, shaders::PlainInputs, scene, shaders::SolidCommon,
                                shaders::Shown, shaders::PlainBody, shaders::PlainFragment);
        else
            text += gl::Constant("Patterned", way >= Patterned) + shaders::SolidInputs + shaders::SolidCommon +
                    shaders::SolidFragment;
        program.handle = gl::Program(
            "solid", fmt::format("{}{}", shaders::PartColor, isPlain ? shaders::PlainVertex : shaders::SolidVertex),
            text);
        program.material = gl::Place(program.handle, isPlain ? "m0" : "m");
        glUseProgram(program.handle);
        int slot = 0;
        for (const char* name : {"picture", "noise", "shadows", "reflection", "wear", "ground"})
            glUniform1i(gl::Place(program.handle, name), slot++);
    }
    glUseProgram(program.handle);
    return program;
}

static glm::vec3 Middle(const DrawList::Item& item) {
    return item.at * glm::vec4((item.mesh->Low() + item.mesh->High()) * 0.5f, 1);
}

void Solids::Take(const DrawList& list) {
    groups_.clear(), placed_.clear();
    hasMirror_ = false, drawCalls_ = 0;
    struct Sorted {
        int order;
        float far;
        const DrawList::Item* item;
    };
    std::vector<Sorted> sorted;
    sorted.reserve(list.items.size());
    const Material* last = nullptr;
    bool mixes = false;
    float away = 0;
    // Objects that cast no shadows are sorted by the distance of the first one with the same material.
    std::map<const Material*, float> places;
    auto far = [&](const DrawList::Item& item) { return glm::distance(Middle(item), list.eye); };
    for (const DrawList::Item& item : list.items) {
        if (item.tint.a <= 0.01f || item.mesh->Indices().empty()) continue;
        if (std::exchange(last, item.material) != item.material) {
            mixes = item.material->GetFloat("_Additive") > 0 || item.material->GetFloat("_Blend") > 0;
            auto [place, isNew] = places.try_emplace(item.material, 0);
            if (isNew && !mixes && !item.shadow) place->second = far(item);
            away = place->second;
        }
        sorted.push_back({mixes, mixes ? -glm::distance(glm::vec3(item.at[3]), list.eye) : away, &item});
    }
    std::stable_sort(sorted.begin(), sorted.end(), [](const Sorted& a, const Sorted& b) {
        // Solid objects come first, and among them the near ones, because they hide some of the rest.
        return std::tuple(a.order, a.far, b.item->shadow, a.item->material, a.item->mesh) <
               std::tuple(b.order, b.far, a.item->shadow, b.item->material, b.item->mesh);
    });
    for (auto& [order, far, item] : sorted) {
        if (groups_.empty() || groups_.back().mesh != item->mesh || groups_.back().material != item->material ||
            groups_.back().shadow != item->shadow) {
            bool mirror = item->material->GetFloat("_Mirror") > 0;
            hasMirror_ |= mirror;
            groups_.push_back({item->mesh, item->material, int(placed_.size()), 0, order, item->shadow, mirror});
        }
        ++groups_.back().count;
        groups_.back().fades |= item->tint.a < 0.99f || item->material->GetOwnFloat("_Fade", 1) < 0.99f;
        placed_.push_back({item->at, {LinearWithAlpha(item->tint)}, LinearWithAlpha(item->glow)});
    }
    if (placed_.empty()) return;
    glBindBuffer(GL_ARRAY_BUFFER, buffer_);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(placed_.size() * sizeof(Placed)), placed_.data(), GL_STREAM_DRAW);
}

void Solids::DrawGroup(const Group& group) {
    MeshUpload::Bind(*group.mesh);
    glBindBuffer(GL_ARRAY_BUFFER, buffer_);
    std::size_t base = sizeof(Placed) * group.first;
    for (int i = 0; i < 6; ++i)
        glVertexAttribPointer(3 + i, 4, GL_FLOAT, false, sizeof(Placed), reinterpret_cast<void*>(base + i * 16));
    glDrawElementsInstanced(GL_TRIANGLES, GLsizei(group.mesh->Indices().size()), GL_UNSIGNED_INT, nullptr, group.count);
    ++drawCalls_;
}

void Solids::SetMaterial(const Material& material, int place) {
    auto number = [&](const char* name, float fallback = 0) { return material.GetFloat(name, fallback); };
    glm::vec4 scroll = material.GetVector("_Scroll");
    auto picture = material.GetTexture("_MainTex");
    float kind = number("_Additive") > 0 ? 1.0f : number("_Blend") > 0 ? 2.0f : 0.0f;
    const Color color = material.GetColor("_Color");
    glm::vec4 values[9] = {
        number("_Unlit") > 0 ? LinearWithAlpha(color) : PaintUnderLamps(color),
        LinearWithAlpha(material.GetColor("_SecondColor", Color::Black)),
        {glm::vec3(material.GetVector("_Emission")), number("_Unlit")},
        {number("_Metal"), number("_Rough", 0.6f), number("_Wear"), number("_Dirt")},
        {number("_Pattern"), number("_PatternScale", 4), picture ? 1.0f : 0.0f, material.GetOwnFloat("_Fade", 1)},
        LinearWithAlpha(material.GetColor("_RimColor", Color::Clear)),
        {scroll.x, scroll.y, number("_Soft"), kind},
        {number("_Mirror"), number("_Seams"), number("_Mark"), 0},
        material.GetVector("_MainTexScaleOffset", {1, 1, 0, 0}),
    };
    glUniform4fv(place, 9, &values[0].x);
    BindTexture(0, GL_TEXTURE_2D, picture ? picture->Handle() : blank_);
}

namespace {

void EnableAttributes() {
    for (unsigned i = 0; i < 9; ++i) {
        glEnableVertexAttribArray(i);
        glVertexAttribDivisor(i, i >= 3);
    }
}

}  // namespace

void Solids::DrawShadows(const glm::mat4& toShadow) {
    glBindVertexArray(array_);
    EnableAttributes();
    glUseProgram(depthProgram_);
    glUniformMatrix4fv(gl::Place(depthProgram_, "viewProjection"), 1, false, &toShadow[0][0]);
    glUniform1f(gl::Place(depthProgram_, "floorCut"), -1000);
    glEnable(GL_DEPTH_TEST), glDepthMask(true), glDisable(GL_CULL_FACE), glDepthFunc(GL_LESS);
    glEnable(GL_POLYGON_OFFSET_FILL);
    glPolygonOffset(2, 4);
    for (const Group& group : groups_)
        if (group.shadow && group.order == 0) DrawGroup(group);
    glDisable(GL_POLYGON_OFFSET_FILL);
}

// Draws only the depth, so that hidden surfaces needn't be lit later. Leaves out objects that fade or may have holes.
void Solids::DrawDepth(const View& view, bool withMirrors) {
    glUseProgram(depthProgram_);
    glUniformMatrix4fv(gl::Place(depthProgram_, "viewProjection"), 1, false, &view.viewProjection[0][0]);
    glUniform1f(gl::Place(depthProgram_, "floorCut"), view.floorCut);
    glColorMask(false, false, false, false);
    for (const Group& group : groups_)
        if (group.order == 0 && (withMirrors || !group.mirror) && !group.material->GetTexture("_MainTex") &&
            group.material->GetOwnFloat("_Fade", 1) >= 1)
            DrawGroup(group);
    glColorMask(true, true, true, true);
}

namespace {

void SetLamps(unsigned p, const Lamps& lamps) {
    auto count = GLsizei(lamps.places.size());
    glUniformMatrix4fv(gl::Place(p, "toShadow"), 1, false, &lamps.toShadow[0][0]);
    glUniform1i(gl::Place(p, "lightCount"), count);
    glUniform1i(gl::Place(p, "shadowLight"), lamps.shadow);
    if (!count) return;
    glUniform4fv(gl::Place(p, "lightPlace"), count, &lamps.places[0].x);
    glUniform4fv(gl::Place(p, "lightColor"), count, &lamps.colors[0].x);
    glUniform3fv(gl::Place(p, "lightAim"), count, &lamps.aims[0].x);
}

std::vector<glm::vec4> PlainScene(const SceneLook& look, const Lamps& lamps, std::size_t room) {
    constexpr float far = 1000;
    constexpr float air = 0.72f;  // makes the fog thicker than at the other quality levels
    float fogPart = look.fogEnd > look.fogStart ? 1 / (air * (look.fogEnd - look.fogStart)) : 0;
    auto tone = [&](float bright) {  // colour grading is applied to the light itself
        Color c = Lerp(look.darks, look.lights, bright);
        return glm::vec4(c.r, c.g, c.b, 0.5f) * 2.0f;
    };
    std::vector<glm::vec4> scene = {LinearWithAlpha(look.skyTop) * tone(0.2f) * 1.5f,
                                    LinearWithAlpha(look.skyBottom) * tone(0.1f) * 1.5f,
                                    LinearWithAlpha(look.studio) * tone(0.6f),
                                    LinearWithAlpha(look.fogColor) * tone(0.1f),
                                    {look.fogStart * air, fogPart, 0, 0}};
    scene.push_back(look.skySide.a > 0 ? LinearWithAlpha(look.skySide) * tone(0.15f) * 1.5f
                                       : (scene[0] + scene[1]) * 0.5f);
    scene.resize(6 + room * 3, glm::vec4(0));
    for (std::size_t i = 0; i < std::min(lamps.places.size(), room); ++i) {
        glm::vec4 place = lamps.places[i], color = lamps.colors[i];
        bool isSun = place.w <= 0, isSpot = color.a > -1;
        glm::vec3 at = isSun ? -lamps.aims[i] * far : glm::vec3(place);
        scene[i * 3 + 6] = {at, isSun ? 0 : 1 / (place.w * place.w)};
        scene[i * 3 + 7] = {look.plain * glm::vec3(color * tone(0.6f)) * (isSun ? 1 + far * far * 0.12f : 1),
                            isSpot ? color.a : -3};
        scene[i * 3 + 8] = {-lamps.aims[i], isSpot ? 1 / (0.35f * (1 - color.a)) : 1};
    }
    return scene;
}

void SetPlainView(unsigned p, const View& view, const SceneLook& look, const std::vector<glm::vec4>& scene) {
    glUniform2f(gl::Place(p, "shown0"), look.exposure, look.saturation);
    glUniformMatrix4fv(gl::Place(p, "viewProjection"), 1, false, &view.viewProjection[0][0]);
    glUniform3fv(gl::Place(p, "eye0"), 1, &view.eye.x);
    glUniform1f(gl::Place(p, "time0"), float(std::fmod(Time::Now(), 1000)));
    glUniformMatrix4fv(gl::Place(p, "groundFrom"), 1, false, &view.groundFrom[0][0]);
    if (int place = gl::Place(p, "scene"); place >= 0) glUniform4fv(place, GLsizei(scene.size()), &scene[0].x);
}

void SetView(unsigned p, const View& view, const SceneLook& look, const Lamps& lamps) {
    auto vector = [&](const char* name, const glm::vec4& v) { glUniform4fv(gl::Place(p, name), 1, &v.x); };
    glUniformMatrix4fv(gl::Place(p, "viewProjection"), 1, false, &view.viewProjection[0][0]);
    glUniform3fv(gl::Place(p, "eye"), 1, &view.eye.x);
    glm::vec4 top = LinearWithAlpha(look.skyTop), bottom = LinearWithAlpha(look.skyBottom);
    vector("skyTop", top), vector("skyBottom", bottom);
    vector("skySide", look.skySide.a > 0 ? LinearWithAlpha(look.skySide) : (top + bottom) * 0.5f);
    vector("studio", LinearWithAlpha(look.studio)), vector("fogColor", LinearWithAlpha(look.fogColor));
    glUniform2f(gl::Place(p, "fog"), look.fogStart, look.fogEnd);
    glUniform1f(gl::Place(p, "time"), float(std::fmod(Time::Now(), 1000)));
    glUniform2f(gl::Place(p, "screen"), float(view.size.x), float(view.size.y));
    glUniform1f(gl::Place(p, "floorCut"), view.floorCut);
    glUniform1f(gl::Place(p, "exposure"), look.exposure);
    SetLamps(p, lamps);
}

}  // namespace

void Solids::Draw(const View& view, const SceneLook& look, const Lamps& lamps, unsigned shadows, unsigned reflection,
                  bool withMirrors) {
    glBindVertexArray(array_);
    EnableAttributes();
    glEnable(GL_DEPTH_TEST), glDepthMask(true), glEnable(GL_CULL_FACE), glDepthFunc(GL_LEQUAL);
    glFrontFace(view.mirrored ? GL_CCW : GL_CW);  // the scene is left-handed, but meshes are right-handed
    // At the Low quality level, drawing the depth first would cost more than it saves.
    if (!view.isPlain) DrawDepth(view, withMirrors);
    BindTexture(1, GL_TEXTURE_3D, noise_);
    BindTexture(2, GL_TEXTURE_2D, shadows);
    BindTexture(3, GL_TEXTURE_2D, reflection || view.isPlain ? reflection : blank_);
    BindTexture(4, GL_TEXTURE_2D, wear_);
    if (view.ground) BindTexture(5, GL_TEXTURE_2D, view.ground);
    glActiveTexture(GL_TEXTURE0);  // new textures bind themselves to this slot
    const Material* current = nullptr;
    bool mixing = false;
    for (Program& each : programs_) each.isSet = false;
    if (view.isPlain) ChoosePlainSet(PlainScene(look, lamps, std::size_t(view.lamps)));
    Program* program = nullptr;
    auto drawSky = [&] {
        sky_.Draw(view, look, 1);
        glBindVertexArray(array_);
        program = nullptr;
    };
    for (const Group& group : groups_) {
        if (group.mirror && !withMirrors) continue;
        if (view.isPlain && group.order && group.material->GetOwnFloat("_Soft") > 0) continue;
        if (group.order && !mixing) {
            mixing = true;
            drawSky();
            glEnable(GL_BLEND), BlendFor(view), glDepthMask(false), glDisable(GL_CULL_FACE);
        }
        Program& wanted = Use(group, view);
        if (!std::exchange(wanted.isSet, true)) {
            if (view.isPlain) SetPlainView(wanted.handle, view, look, scene_);
            else SetView(wanted.handle, view, look, lamps);
        }
        if (std::exchange(program, &wanted) != &wanted || current != group.material)
            SetMaterial(*(current = group.material), wanted.material);
        DrawGroup(group);
        if (view.isPlain && drawCalls_ % 24 == 0) glFlush();
    }
    if (!mixing) drawSky();
    glDisable(GL_BLEND), glDisable(GL_CULL_FACE), glDepthMask(true), glFrontFace(GL_CCW);
}

}  // namespace engine
