#include "Test.h"
#include "engine/render/Camera.h"
#include "engine/render/Drawable.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/render/Window.h"
#include "engine/scene/Loop.h"

// A wall gets the light from the sides. If the scene doesn't define that light, the wall gets the average of the light
// from above and below.
TEST(Lighting, WallsShowTheAmbientLightFromTheSides) {
    if (!Window::Open({.width = 64, .height = 64, .offscreen = true})) GTEST_SKIP() << "no OpenGL here";
    for (auto quality : {Renderer::Quality::Low, Renderer::Quality::High}) {
        Renderer::SetQuality(quality);
        SceneObject::New("Camera")->Add<engine::Camera>();
        SceneObject* wall = SceneObject::New("Wall");
        wall->transform.SetPosition({0, 1, 4});
        wall->Add<engine::MeshRenderer>(Mesh::Box({9, 9, 0.1f}), engine::Material::Make("white", Color::White));
        auto seen = [](Color side) {
            Renderer::Look() = {.skyTop = {1, 0, 0}, .skyBottom = {0.5f, 0, 0}, .skySide = side, .fogEnd = 0};
            return Window::Capture().Get(32, 32);
        };
        Color green = seen({0, 1, 0}), between = seen(Color::Clear);
        EXPECT_GT(green.g, 2 * green.r);
        EXPECT_GT(between.r, 2 * between.g);
        engine::Reset();
    }
    Window::Close();
}

TEST(Drawables, AnErrorInOneObjectLeavesTheRestOfThePictureIntact) {
    if (!Window::Open({.width = 64, .height = 64, .offscreen = true})) GTEST_SKIP() << "no OpenGL here";
    struct Broken : engine::Drawable {
        void AddTo(engine::DrawList&) override { (void)*Ptr<Mesh>(); }
    };
    ExpectError("Statue");
    SceneObject::New("Camera")->Add<engine::Camera>();
    SceneObject::New("Statue")->Add<Broken>();
    SceneObject* wall = SceneObject::New("Wall");
    wall->transform.SetPosition({0, 1, 4});
    wall->Add<engine::MeshRenderer>(Mesh::Box({9, 9, 0.1f}), engine::Material::Make("white", Color::White));
    Renderer::Look() = {.skyTop = {1, 0, 0}, .skyBottom = {1, 0, 0}, .fogEnd = 0};
    EXPECT_GT(Window::Capture().Get(32, 32).r, 0.2f);
    engine::Reset();
    Window::Close();
}
