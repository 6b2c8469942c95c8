// Draws text, sprites and a lit scene into a PNG: drawtest FILE.png [WIDTHxHEIGHT [QUALITY]]. With a QUALITY it draws
// only the scene.
#include <cstdio>
#include <cstdlib>

#include "engine/render/Atlas.h"
#include "engine/render/Camera.h"
#include "engine/render/Canvas.h"
#include "engine/render/Drawable.h"
#include "engine/render/Font.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Particles.h"
#include "engine/render/Picture.h"
#include "engine/render/Renderer.h"
#include "engine/render/Window.h"
#include "engine/scene/Loop.h"

namespace {

Picture Plate(int size, int round) {
    Picture picture(size, size);
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            auto beyond = [&](int at) { return std::max({0.0f, round - at - 0.5f, at + 0.5f - (size - round)}); };
            float edge = round - std::hypot(beyond(x), beyond(y));
            float rim = edge < 3 ? 1 : 0.55f + 0.2f * (1 - float(y) / size);
            picture.Set(x, y, Color{rim, rim, rim, std::clamp(edge, 0.0f, 1.0f)});
        }
    return picture;
}

void DrawWidgets(Canvas& canvas) {
    static Atlas atlas;
    static const Sprite& plate = atlas.Add("plate", Plate(64, 16));
    static const Sprite& sword = atlas.Add("sword", Font::Default()->Paint(Font::Icon("sword"), 96));
    auto head = Font::Find("BebasNeue-Regular"), text = Font::Find("Play-Bold");
    Sprite frame = plate;
    frame.borderLeft = frame.borderRight = frame.borderTop = frame.borderBottom = 18;
    canvas.DrawSliced(frame, {-500, -100, -60, 60}, {Color{1, 0.6f, 0.1f}, Color{0.7f, 0.2f, 0.0f}});
    canvas.DrawPart(frame, {-500, -180, -60, -140}, {0, 0, 0.6f, 1}, Color{0.3f, 0.9f, 0.4f}, Look::Normal, true);
    canvas.Draw(sword, {20, -100, 116, -4});
    canvas.Draw(sword, {140, -100, 236, -4}, Color{1, 0.8f, 0.2f}, Look::Glow);
    canvas.DrawRadial(frame, {260, -100, 360, 0}, 0.7f, false, Color{0.4f, 0.7f, 1});
    canvas.Draw(frame, {390, -100, 490, 0}, Color{1, 0.3f, 0.3f}, Look::Round);
    TextStyle title({1, 0.95f, 0.6f}, {1, 0.5f, 0.1f});
    title.outline = 4, title.shadow = {0, -7};
    canvas.Text(*head, "ROUND 1  FIGHT!", {0, 240}, 170, title, 0);
    TextStyle button;
    button.outline = 2;
    canvas.Text(*text, "Upgrade " + Font::Icon("arrow-up-bold"), {-280, -34}, 48, button, 0);
    for (int i = 0; i < 6; ++i)
        canvas.Text(*text, "The quick robot jumps over the lazy one: 0123456789 AVAWA", {-500, -240.0f - i * 40},
                    14.0f + i * 4);
    canvas.PushClip({560, -300, 760, 100});
    canvas.SetTransform({0.9f, 0.3f, -0.3f, 0.9f, 600, -200});
    canvas.DrawSliced(frame, {0, 0, 300, 200}, Color{0.5f, 0.4f, 1});
    canvas.Text(*head, "CLIPPED", {20, 80}, 70, button);
    canvas.ResetTransform();
    canvas.PopClip();
}

}  // namespace

void Place(const char* name, Ptr<Mesh> mesh, Ptr<Material> material, glm::vec3 at, glm::vec3 angles = {0, 0, 0}) {
    SceneObject* object = SceneObject::New(name);
    object->transform.SetLocalPosition(at);
    object->transform.SetLocalAngles(angles);
    object->Add<engine::MeshRenderer>(mesh, material);
}

void Lamp(engine::Light::Kind kind, glm::vec3 at, const Color& color, float intensity, bool shadows = false) {
    SceneObject* object = SceneObject::New("Lamp");
    object->transform.SetLocalPosition(at);
    object->transform.LookAt({0, 1, 0});
    auto* light = object->Add<engine::Light>(kind, color, intensity);
    light->range = 30, light->shadows = shadows, light->angle = 60;
}

void BuildScene() {
    auto floor = Material::Make("floor", {0.20f, 0.21f, 0.24f}, 0.1f, 0.3f);
    floor->Set("_Mirror", 0.8f).Set("_Pattern", 3).Set("_PatternScale", 0.8f).Set("_Dirt", 0.3f);
    Place("floor", Mesh::Plane({30, 30}), floor, {0, 0, 0});
    auto red = Material::Make("red", {0.75f, 0.1f, 0.08f}, 0.2f, 0.35f);
    red->Set("_Wear", 0.8f).Set("_Dirt", 0.4f).Set("_Pattern", 3);
    auto steel = Material::Make("steel", {0.6f, 0.62f, 0.66f}, 1, 0.25f);
    auto gold = Material::Make("gold", {0.95f, 0.7f, 0.3f}, 1, 0.3f);
    auto lamp = Material::Make("lamp", Color::Black);
    lamp->Set("_Emission", glm::vec4(0.5f, 3, 6, 1));
    auto warn = Material::Make("warn", {0.9f, 0.65f, 0.05f}, 0.1f, 0.5f);
    warn->Set("_Pattern", 2).Set("_PatternScale", 3).Set("_SecondColor", Color{0.03f, 0.03f, 0.03f}).Set("_Wear", 0.6f);
    Place("box", Mesh::RoundedBox({1.2f, 1.2f, 1.2f}, 0.12f), red, {-1.6f, 0.62f, 0}, {0, 30, 0});
    Place("ball", Mesh::Sphere(1.2f, 32), steel, {0, 0.6f, 0.5f});
    Place("capsule", Mesh::Capsule(0.5f, 1.6f, 24), gold, {1.3f, 0.8f, 0}, {0, 0, 15});
    Place("pillar", Mesh::Cylinder(0.8f, 2, 0.08f), warn, {2.7f, 1, 0.6f});
    Place("ring", Mesh::Torus(1.4f, 0.1f, 40), lamp, {0, 1.5f, 0.5f}, {20, 0, 10});
    glm::vec2 star[10];
    for (int i = 0; i < 10; ++i)
        star[i] = glm::vec2(std::cos(i * 0.6283f + 1.5708f), std::sin(i * 0.6283f + 1.5708f)) * (i % 2 ? 0.3f : 0.7f);
    Place("star", Mesh::Extrude(star, 0.3f, 0.05f), gold, {-3, 0.9f, 0.5f}, {0, 200, 0});
    Lamp(engine::Light::Kind::Spot, {-3, 7, -4}, {1, 0.9f, 0.75f}, 14, true);
    Lamp(engine::Light::Kind::Point, {4, 3, 4}, {0.3f, 0.5f, 1}, 14);
    Lamp(engine::Light::Kind::Point, {-4, 2, 4}, {1, 0.3f, 0.5f}, 8);
    SceneObject* eye = SceneObject::New("Camera");
    eye->transform.SetLocalPosition({0.5f, 2.2f, -6.5f});
    eye->transform.LookAt({0, 0.8f, 0});
    eye->Add<engine::Camera>();
    SceneObject* sparks = SceneObject::New("Sparks");
    sparks->transform.SetLocalPosition({1.2f, 1.7f, 0});
    sparks->transform.SetLocalAngles({-60, 0, 0});
    engine::ParticleLook look;
    look.burst = 80, look.speed = {2, 6}, look.gravity = 9, look.stretch = 0.03f, look.bounce = 0.4f;
    look.color = {1, 0.9f, 0.6f}, look.midColor = {1, 0.5f, 0.1f}, look.endColor = {0.8f, 0.1f, 0, 0};
    look.brightness = 8, look.size = {0.02f, 0.05f}, look.shape = engine::ParticleLook::Shape::Spark;
    sparks->Add<Particles>(look);
    SceneObject* smoke = SceneObject::New("Smoke");
    smoke->transform.SetLocalPosition({-1.6f, 1.4f, 0});
    smoke->transform.SetLocalAngles({-90, 0, 0});
    look = {};
    look.rate = 25, look.loops = true, look.additive = false, look.speed = {0.4f, 0.8f}, look.size = {0.4f, 0.7f};
    look.endSize = 2.5f, look.life = {1, 2}, look.angle = 15, look.shape = engine::ParticleLook::Shape::Smoke;
    look.color = {0.3f, 0.3f, 0.32f, 0.6f}, look.midColor = {0.2f, 0.2f, 0.22f, 0.4f},
    look.endColor = {0.1f, 0.1f, 0.1f, 0};
    smoke->Add<Particles>(look);
}

int main(int count, char** arguments) {
    if (count < 2) return std::puts("drawtest FILE.png [WIDTHxHEIGHT [QUALITY]]"), 2;
    Window::Options options;
    options.offscreen = true;
    if (count > 2) std::sscanf(arguments[2], "%dx%d", &options.width, &options.height);
    if (!Window::Open(options)) return 1;
    struct Listener : engine::Tracked {
    } listener;
    BuildScene();
    engine::RunFrames(20);
    if (count > 3) engine::Renderer::SetQuality(engine::Renderer::Quality(std::atoi(arguments[3])));
    else Window::OnDraw.Add(&listener, DrawWidgets);
    auto written = Window::Capture().Write(arguments[1]);
    if (!written) std::puts(written.Error().c_str());
    for (int i = 0; i < 3; ++i) Window::DrawFrame();
    std::printf("%d solids, %d calls, %.1f ms\n", Renderer::LastCount().solids, Renderer::LastCount().drawCalls,
                Window::DrawSeconds() * 1000);
    engine::Reset();
    Window::Close();
    return written ? 0 : 1;
}
