#include "Test.h"
#include "engine/render/Camera.h"
#include "engine/render/Drawable.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/render/Window.h"
#include "engine/scene/Loop.h"

// The backdrop is usually drawn only in every second frame. In the frames between, its last picture must be moved with
// the camera.
TEST(Backdrop, TheBackdropMovesWithTheCamera) {
    constexpr int Width = 540, Height = 270;
    if (!Window::Open({.width = Width, .height = Height, .offscreen = true})) GTEST_SKIP() << "no OpenGL here";
    Renderer::SetQuality(Renderer::Quality::Low);
    Renderer::Look() = {.focus = 6};
    SceneObject* eye = SceneObject::New("Camera");
    auto* camera = eye->Add<engine::Camera>();
    SceneObject* wall = SceneObject::New("Wall");
    wall->transform.SetPosition({5, 0, 13});  // its left edge is in the centre of the picture
    auto paint = engine::Material::Make("red", {1, 0, 0});
    paint->Set("_Unlit", 1);
    wall->Add<engine::MeshRenderer>(Mesh::Box({10, 10, 0.1f}), paint)->isFar = true;
    float softness = 0;
    for (float degrees : {0.0f, 0.4f, 0.8f, 1.2f, 1.6f, 2.0f, 40.0f, 0.0f, -0.4f, -0.8f}) {
        eye->transform.SetAngles({0, degrees, 0});
        Picture seen = Window::Capture();
        float edge = camera->ToScreen({0, 0, 13}).x / 1080 * Height + Width / 2.0f;
        int first = 0;
        while (first < Width && seen.Get(first, Height / 2).r < 0.4f) ++first;
        // Pixels by which the blurred edge begins further left than a sharp one.
        if (degrees == 0) softness = edge - float(first);
        if (edge > softness) EXPECT_NEAR(float(first), edge - softness, 2) << degrees;
        else EXPECT_EQ(first, 0) << degrees;
    }
    engine::Reset();
    Window::Close();
}

TEST(Backdrop, AnotherObjectsTextureIsNotDrawnOnTheFloor) {
    if (!Window::Open({.width = 540, .height = 270, .offscreen = true})) GTEST_SKIP() << "no OpenGL here";
    Renderer::SetQuality(Renderer::Quality::Low);
    Renderer::Look() = {.focus = 6};
    SceneObject::New("Camera")->Add<engine::Camera>();
    auto floor = [](bool isFar) {
        SceneObject* object = SceneObject::New("Floor");
        object->transform.SetPosition({0, 0, 8});
        auto paint = engine::Material::Make("green", {0, 1, 0});
        paint->Set("_Unlit", 1).Set("_Seen", !isFar);
        auto* drawn = object->Add<engine::MeshRenderer>(Mesh::Box({4, 4, 0.1f}), paint);
        drawn->castsShadow = false, drawn->isFar = isFar;
    };
    floor(true), floor(false);
    SceneObject* sign = SceneObject::New("Sign");
    // The sign is beside the centre of the picture, and is drawn earlier than the floor.
    sign->transform.SetPosition({3, 0, 7});
    auto paint = engine::Material::Make("sign", Color::White);
    paint->Set("_Unlit", 1).SetTexture("_MainTex", Make<engine::Texture>(Picture(8, 8, Color{1, 0, 0, 1})));
    sign->Add<engine::MeshRenderer>(Mesh::Box({1, 1, 0.1f}), paint);
    Color seen = Window::Capture().Get(270, 135);
    EXPECT_GT(seen.g, 0.4f);
    EXPECT_LT(seen.r, 0.2f);
    engine::Reset();
    Window::Close();
}
