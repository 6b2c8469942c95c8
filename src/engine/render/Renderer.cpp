#include "engine/render/Renderer.h"

#include <epoxy/gl.h>

#include <chrono>
#include <cstring>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/base/Log.h"
#include "engine/render/Backdrop.h"
#include "engine/render/Camera.h"
#include "engine/render/Finish.h"
#include "engine/render/Gl.h"
#include "engine/render/Light.h"
#include "engine/render/Mesh.h"
#include "engine/render/Occlusion.h"
#include "engine/render/Outline.h"
#include "engine/render/Solids.h"
#include "engine/render/Sparks.h"
#include "engine/render/Texture.h"
#include "engine/scene/Loop.h"

namespace engine {
namespace {

constexpr std::size_t MostLamps = 10;

struct Feed {
    static constexpr int Width = 512, Height = 288;
    Ptr<Texture> texture;
    unsigned frame = 0, epoch = 0;
    int wanted = 0;  // in how many more frames the texture may be updated
    int turn = 0;
};

struct Machine {
    Feed feed;
    Solids solids;
    Sparks sparks;
    Finish finish;
    Occlusion occlusion;
    Outlines outline;
    Target smooth{Target::Kind::Smooth, true}, stepped{Target::Kind::Light, true}, joined{Target::Kind::Light};
    Target plain{Target::Kind::Shown, true};
    Backdrop backdrop;
    Target mirror{Target::Kind::Light, true}, shadows{Target::Kind::Depth};
    std::optional<Renderer::Quality> quality;
    Renderer::Count count;
};
Machine& TheMachine() {
    static Machine machine;
    return machine;
}

glm::vec3 Linear(const Color& c) { return glm::pow(glm::vec3(c.r, c.g, c.b), glm::vec3(2.2f)); }

void AddLamp(Lamps& lamps, Light::Kind kind, glm::vec3 place, glm::vec3 aim, const Color& color, float intensity,
             float range, float angle) {
    float cone = kind == Light::Kind::Spot ? std::cos(glm::radians(angle / 2)) : -1;
    lamps.places.push_back({place, kind == Light::Kind::Sun ? 0 : range});
    lamps.colors.push_back({Linear(color) * intensity, cone});
    lamps.aims.push_back(glm::normalize(aim));
}

Lamps SceneLamps(const Camera& camera, glm::vec3 middle, std::size_t most) {
    std::vector<std::pair<float, const Light*>> ranked;
    for (const Light* light : Light::All()) {
        if (!light->IsRunning() || light->intensity <= 0 || !camera.Sees(light->Object())) continue;
        float far = glm::distance(light->transform().Position(), middle);
        float weight = light->kind == Light::Kind::Sun ? 1e6f : light->intensity / (1 + far * far * 0.12f);
        ranked.emplace_back(light->shadows ? weight + 1e6f : weight, light);
    }
    std::stable_sort(ranked.begin(), ranked.end(), [](auto& a, auto& b) { return a.first > b.first; });
    if (ranked.size() > most) ranked.resize(most);
    Lamps lamps;
    for (auto& [weight, light] : ranked) {
        if (light->shadows && lamps.shadow < 0) lamps.shadow = int(lamps.places.size());
        AddLamp(lamps, light->kind, light->transform().Position(), light->transform().Forward(), light->color,
                light->intensity, light->range, light->angle);
    }
    return lamps;
}

Lamps StudioLamps(glm::vec3 center, glm::vec3 eye, float size) {
    glm::vec3 front = glm::normalize(eye - center), side = glm::normalize(glm::cross(glm::vec3(0, 1, 0), front));
    Lamps lamps;
    auto sun = [&](glm::vec3 from, const Color& color, float intensity) {
        AddLamp(lamps, Light::Kind::Sun, center + from * size, -from, color, intensity, 0, 0);
    };
    sun(front * 0.8f + side * 0.9f + glm::vec3(0, 1.0f, 0), {1, 0.95f, 0.88f}, 1.9f);
    sun(front * 0.5f - side * 1.0f + glm::vec3(0, 0.2f, 0), {0.6f, 0.75f, 1}, 0.5f);
    sun(-front * 1.0f - side * 0.7f + glm::vec3(0, 0.7f, 0), {0.75f, 0.85f, 1}, 2.2f);
    sun(-front * 0.9f + side * 1.0f + glm::vec3(0, 0.3f, 0), {1, 0.8f, 0.55f}, 1.3f);
    lamps.shadow = 0;
    return lamps;
}

glm::mat4 ShadowView(const Lamps& lamps, glm::vec3 center, float size) {
    glm::vec3 aim = lamps.aims[lamps.shadow], place = lamps.places[lamps.shadow];
    if (lamps.places[lamps.shadow].w > 0) aim = glm::normalize(center - place);
    glm::vec3 up = std::abs(aim.y) > 0.98f ? glm::vec3(0, 0, 1) : glm::vec3(0, 1, 0);
    glm::mat4 view = glm::lookAtLH(center - aim * size * 1.5f, center, up);
    return glm::orthoLH_NO(-size / 2, size / 2, -size / 2, size / 2, 0.0f, size * 3) * view;
}

void DrawShadows(Machine& m, Lamps& lamps, glm::vec3 center, float size, int side) {
    m.shadows.Use(side, side);
    glDepthMask(true);
    glClear(GL_DEPTH_BUFFER_BIT);
    if (lamps.shadow < 0) return;
    glm::mat4 view = ShadowView(lamps, center, size);
    m.solids.DrawShadows(view);
    lamps.toShadow = glm::translate(glm::mat4(1), glm::vec3(0.5f)) * glm::scale(glm::mat4(1), glm::vec3(0.5f)) * view;
}

void Clear(const Color& color, float alpha) {
    glm::vec3 ground = Linear(color) * alpha;
    glDepthMask(true);
    glClearColor(ground.r, ground.g, ground.b, alpha);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}

void DrawMirror(Machine& m, const View& view, const SceneLook& look, const Lamps& lamps) {
    View below = view;
    below.viewProjection = view.viewProjection * glm::scale(glm::mat4(1), glm::vec3(1, -1, 1));
    below.eye.y = -below.eye.y;
    below.floorCut = 0.005f, below.mirrored = true;
    m.mirror.Use(std::max(view.size.x / 2, 1), std::max(view.size.y / 2, 1));
    below.size = m.mirror.Size();
    Clear(look.background, 1);
    m.solids.Draw(below, look, lamps, m.shadows.Texture(), 0, false);
    m.mirror.MakeSmaller();
}

Renderer::Quality Best() {
    auto* chip = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    bool slow = chip && (std::strstr(chip, "llvmpipe") || std::strstr(chip, "softpipe"));
    return slow ? Renderer::Quality::Low : Renderer::Quality::High;
}

enum class Part { All, Near, Far };

bool IsSeen(const Drawable& drawable, const Camera& camera, Part part) {
    bool isOfPart = part == Part::All || drawable.isFar == (part == Part::Far);
    return isOfPart && drawable.IsRunning() && camera.Sees(drawable.Object());
}

DrawList SceneList(const Camera& camera, Part part = Part::All) {
    DrawList list;
    list.eye = camera.transform().Position();
    for (Drawable* drawable : Drawable::All()) try {
            if (IsSeen(*drawable, camera, part)) drawable->AddTo(list);
        } catch (...) {
            Log::Exception(drawable->Object().Path() + " " + typeid(*drawable).name(),
                           "its part of the picture failed");
        }
    return list;
}

bool HasFar(const Camera& camera) {
    return std::ranges::any_of(Drawable::All(), [&](auto* drawable) { return IsSeen(*drawable, camera, Part::Far); });
}

const Target& DrawLight(Machine& m, const DrawList& list, const View& view, const SceneLook& look, Lamps lamps,
                        const Camera* sparksFor, bool clear, bool smooth, int shadowSide) {
    m.solids.Prepare();
    m.solids.Take(list);
    DrawShadows(m, lamps, look.shadowCenter, look.shadowSize, shadowSide);
    bool mirrors = m.solids.HasMirror();
    if (mirrors) DrawMirror(m, view, look, lamps);
    Target& target = smooth ? m.smooth : m.stepped;
    target.Use(view.size.x, view.size.y);
    Clear(look.background, clear ? 0 : 1);
    m.solids.Draw(view, look, lamps, m.shadows.Texture(), mirrors ? m.mirror.Texture() : 0, true);
    if (sparksFor) m.outline.Draw(target, view);
    m.occlusion.TakeDepth(target);
    if (smooth) m.occlusion.Draw(target, view);
    if (look.focus > 0 && look.aperture > 0) m.occlusion.SoftenFar(target, view, look, !smooth || !look.hasFineFocus);
    if (sparksFor)
        m.count.particles = m.sparks.Draw(view, sparksFor->transform().Right(), sparksFor->transform().Up(),
                                          m.solids.Noise(), Renderer::Look().exposure);
    if (!smooth) return m.stepped;
    target.CopyTo(m.joined);
    return m.joined;
}

DrawList Inside(const DrawList& list, const glm::mat4& viewProjection) {
    DrawList inside;
    inside.eye = list.eye;
    glm::mat4 rows = glm::transpose(viewProjection);
    glm::vec4 sides[] = {rows[3] + rows[0], rows[3] - rows[0], rows[3] + rows[1], rows[3] - rows[1]};
    for (glm::vec4& side : sides) side /= glm::length(glm::vec3(side));
    for (const DrawList::Item& item : list.items) {
        glm::vec3 half = (item.mesh->High() - item.mesh->Low()) * 0.5f, reach(0);
        glm::vec4 middle = item.at * glm::vec4(item.mesh->Low() + half, 1);
        for (int i = 0; i < 3; ++i) reach += glm::abs(glm::vec3(item.at[i])) * half[i];
        if (std::ranges::all_of(sides, [&](const glm::vec4& side) {
                return glm::dot(side, middle) >= -glm::dot(glm::abs(glm::vec3(side)), reach);
            }))
            inside.items.push_back(item);
    }
    return inside;
}

// The part of the window's size at which the Low quality level draws. Small windows get their full size if possible,
// because scaling then needs no extra pass.
float PlainPart(float part, float height) {
    return height > 800 ? std::min(850 / height, 1.0f) * part : std::min(part * 1.25f, 1.0f);
}

void DrawPlain(Machine& m, View view, const SceneLook& look, const Camera& camera, glm::ivec2 window, bool again) {
    if (again && m.plain.Size() == view.size) return m.finish.DrawPlain(m.plain, window, look, true);
    auto take = [&](Part part) {
        DrawList list = SceneList(camera, part);
        m.count.solids += int(list.items.size());
        return Inside(list, view.viewProjection);
    };
    if (HasFar(camera)) {
        constexpr glm::vec3 behind(0, 3, 8);
        if (m.backdrop.IsDue(view, look))
            m.backdrop.Draw(take(Part::Far), view, look, SceneLamps(camera, behind, Backdrop::MostLamps));
        m.backdrop.Show(view);
    }
    m.solids.Prepare();
    m.solids.Take(take(Part::Near));
    m.plain.Use(view.size.x, view.size.y);
    ClearPlain(look);
    m.solids.Draw(view, look, SceneLamps(camera, look.shadowCenter, std::size_t(view.lamps)), 0, 0, true);
    m.count.drawCalls = m.solids.DrawCalls() + (view.backdrop ? m.backdrop.DrawCalls() : 0);
    m.count.particles = m.sparks.Draw(view, camera.transform().Right(), camera.transform().Up(), m.solids.Wear(),
                                      Renderer::Look().exposure);
    m.finish.DrawPlain(m.plain, window, look, false);
}

}  // namespace

void Renderer::KeepLast(int pixelWidth, int pixelHeight) {
    Feed& feed = TheMachine().feed;
    if (feed.wanted <= 0) return;
    --feed.wanted;
    if (feed.epoch == gl::Epoch() && ++feed.turn % 3) return;
    if (feed.epoch != gl::Epoch()) {
        feed.epoch = gl::Epoch();
        Target target(Target::Kind::Shown);
        target.Use(Feed::Width, Feed::Height);
        feed.texture = Ptr<Texture>::Own(new Texture(target.Take(), Feed::Width, Feed::Height));
        glGenFramebuffers(1, &feed.frame);
        glBindFramebuffer(GL_FRAMEBUFFER, feed.frame);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, feed.texture->Handle(), 0);
    }
    glBindFramebuffer(GL_READ_FRAMEBUFFER, 0);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, feed.frame);
    glBlitFramebuffer(0, 0, pixelWidth, pixelHeight, 0, Feed::Height, Feed::Width, 0, GL_COLOR_BUFFER_BIT, GL_LINEAR);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

Ptr<const Texture> Renderer::LastPicture() {
    Feed& feed = TheMachine().feed;
    feed.wanted = 2;
    return feed.epoch && feed.epoch == gl::Epoch() ? feed.texture : nullptr;
}

void Renderer::ForgetPlace() { TheMachine().backdrop.Forget(); }

SceneLook& Renderer::Look() {
    static SceneLook look;
    [[maybe_unused]] static const bool once = (OnReset([] { Look() = {}; }), true);
    return look;
}

void Renderer::SetQuality(Quality quality) { TheMachine().quality = quality; }
Renderer::Quality Renderer::GetQuality() {
    auto& quality = TheMachine().quality;
    if (!quality && gl::Epoch()) quality = Best();
    return quality.value_or(Quality::High);
}
namespace {
float pictureScale = 0;
}
void Renderer::SetScale(float part) { pictureScale = std::clamp(part, 0.0f, 1.0f); }
std::string Renderer::ChipName() {
    auto* name = gl::Epoch() ? reinterpret_cast<const char*>(glGetString(GL_RENDERER)) : nullptr;
    return name ? name : "";
}
const Renderer::Count& Renderer::LastCount() { return TheMachine().count; }

void Renderer::Draw(int pixelWidth, int pixelHeight, bool again) {
    Machine& m = TheMachine();
    Camera* camera = Camera::Main();
    m.count = {};
    if (!camera) {
        glViewport(0, 0, pixelWidth, pixelHeight);
        glClearColor(0, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
        return;
    }
    auto began = std::chrono::steady_clock::now();
    int passesBefore = gl::TheTally().passes;
    const SceneLook& look = Look();
    Quality quality = GetQuality();
    bool plain = quality == Quality::Low;
    float part = pictureScale > 0 ? pictureScale : plain ? 0.8f : 1;
    if (plain) part = PlainPart(part, float(pixelHeight));
    View view;
    view.isPlain = plain;
    view.size = {std::max(int(pixelWidth * part), 1), std::max(int(pixelHeight * part), 1)};
    view.eye = camera->transform().Position();
    view.viewProjection = camera->Projection(float(pixelWidth) / pixelHeight) * camera->View();
    bool smooth = quality == Quality::High;
    if (plain) {
        DrawPlain(m, view, look, *camera, {pixelWidth, pixelHeight}, again);
    } else {
        DrawList list = SceneList(*camera);
        Lamps lamps = SceneLamps(*camera, look.shadowCenter, MostLamps);
        // If no lamp asks for shadows, the first one casts them.
        if (lamps.shadow < 0 && !lamps.places.empty()) lamps.shadow = 0;
        m.finish.Draw(DrawLight(m, list, view, look, lamps, camera, false, smooth, 2048), 0, {pixelWidth, pixelHeight},
                      look, view, false, !smooth);
        m.count.solids = int(list.items.size()), m.count.drawCalls = m.solids.DrawCalls();
    }
    KeepLast(pixelWidth, pixelHeight);
    const gl::Tally& tally = gl::TheTally();
    m.count.passes = tally.passes - passesBefore + 1;  // 1 for the window itself
    m.count.targetBytes = tally.targetBytes, m.count.textureBytes = tally.textureBytes;
    m.count.seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - began).count();
}

namespace {

// Draws on a transparent background, top row first.
void DrawAlone(const DrawList& list, const Camera& camera, int width, int height, Target& into) {
    Machine& m = TheMachine();
    glm::vec3 low(1e9f), high(-1e9f);
    for (const DrawList::Item& item : list.items) {
        glm::vec3 at = item.at[3];
        low = glm::min(low, at), high = glm::max(high, at);
    }
    SceneLook look;
    look.fogEnd = 0, look.bloom = 0.5f, look.flares = 0;
    look.skyTop = {0.40f, 0.44f, 0.52f}, look.skyBottom = {0.16f, 0.14f, 0.14f}, look.exposure = 0.95f;
    look.shadowCenter = (low + high) * 0.5f, look.shadowSize = glm::length(high - low) + 1.5f;
    View view;
    view.size = {width, height}, view.eye = camera.transform().Position();
    view.viewProjection = camera.Projection(float(width) / height) * camera.View();
    const Target& light =
        DrawLight(m, list, view, look, StudioLamps(look.shadowCenter, view.eye, 4), nullptr, true, true, 1024);
    into.Use(width, height);
    m.finish.Draw(light, into.Framebuffer(), {width, height}, look, view, true, false);
}

}  // namespace

Picture Renderer::Portrait(const DrawList& list, const Camera& camera, int width, int height) {
    if (!gl::Epoch()) return {};
    Target target(Target::Kind::Shown);
    DrawAlone(list, camera, width, height, target);
    Picture picture(width, height);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, picture.At(0, 0));
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            std::uint8_t* p = picture.At(x, y);
            if (p[3])
                for (int c = 0; c < 3; ++c) p[c] = std::uint8_t(std::min(p[c] * 255 / p[3], 255));
        }
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    return picture;
}

}  // namespace engine
