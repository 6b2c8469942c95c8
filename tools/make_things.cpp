// Takes pictures of three-dimensional things for the menus, and writes them into the content: make_things [NAME..]
// The models are in content/stage: the loot case, which screens colour later, and the speakers. Without names, it also
// writes the colour tables for fights.
#include <cstdio>
#include <glm/glm.hpp>
#include <set>

#include "engine/base/Files.h"
#include "engine/render/Camera.h"
#include "engine/render/Drawable.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/render/Window.h"
#include "engine/scene/Loop.h"
#include "fight/menu/StageModel.h"

namespace {

struct Thing {
    const char *name, *model, *mood;  // mood: shows this one of several alternative parts
    float turn, middle, high;  // degrees around the vertical axis; centre and height of the visible part in metres
    float above = 0.1f;        // height of the camera above the centre, as a fraction of its distance
};
constexpr Thing Things[]{
    {"LootCase", "LootCase", "", 26, 0.38f, 1.72f, 0.34f},   {"HostTalking", "Bolts", "Talking", 170, -0.03f, 1.16f},
    {"HostSmirk", "Bolts", "Smirk", 186, -0.03f, 1.16f},     {"HostAngry", "Bolts", "Angry", 180, -0.03f, 1.16f, 0},
    {"HostSerious", "Bolts", "Serious", 180, -0.03f, 1.16f}, {"HostVesper", "Vesper", "", 194, 0.01f, 1.36f},
    {"HostBruno", "Bruno", "", 168, -0.08f, 1.26f}};

engine::Picture Take(const Thing& thing, int side) {
    SceneObject* object = SceneObject::New(thing.model);
    auto* model = object->Add<StageModel>(thing.model);
    object->transform.SetLocalAngles({0, thing.turn, 0});
    for (const char* part : {"Talking", "Smirk", "Angry", "Serious", "Glow"})
        if (SceneObject* other = model->Part(part); other && part != std::string_view(thing.mood))
            other->SetActive(false);
    if (auto paint = *thing.mood ? nullptr : model->Paint("case")) paint->Set("_Color", Color{0.92f, 0.93f, 0.95f});
    SceneObject* eye = SceneObject::New("Eye");
    auto* camera = eye->Add<engine::Camera>();
    camera->fieldOfView = 20;
    float far = thing.high / 2 / std::tan(glm::radians(10.0f));
    eye->transform.SetPosition({0, thing.middle + thing.above * far, -far});
    eye->transform.LookAt({0, thing.middle, 0});
    engine::DrawList list;
    list.eye = eye->transform.Position();
    for (auto* solid : object->GetAllInChildren<engine::MeshRenderer>()) solid->AddTo(list);
    engine::Picture picture = Renderer::Portrait(list, *camera, side, side);
    Destroy(object), Destroy(eye);
    return picture;
}

// The table that changes the colours in the picture of a fight (SceneLook::table).
engine::Picture Film(float strength) {
    constexpr int Steps = 16;
    engine::Picture table(Steps * Steps, Steps);
    for (int blue = 0; blue < Steps; ++blue)
        for (int green = 0; green < Steps; ++green)
            for (int red = 0; red < Steps; ++red) {
                glm::vec3 color = glm::vec3(red, green, blue) / float(Steps - 1);
                float light = glm::dot(color, glm::vec3(0.3f, 0.59f, 0.11f));
                glm::vec3 curved = color * color * (3.0f - 2.0f * color);
                glm::vec3 shown = glm::mix(color, curved, 0.35f * strength);
                shown = glm::mix(glm::vec3(light), shown, 1 + 0.14f * strength);
                shown += glm::vec3(-0.025f, 0.008f, 0.035f) * strength * (1 - light) * std::min(light * 5, 1.0f);
                shown += glm::vec3(0.035f, 0.012f, -0.04f) * strength * light * (1 - light) * 2.0f;
                table.Set(blue * Steps + red, green, {shown.r, shown.g, shown.b, 1});
            }
    return table;
}

bool Write(const engine::Picture& picture, const std::string& name) {
    auto written = picture.Write(Files::ContentFolder() + "/" + name + ".png");
    if (!written) std::puts(written.Error().c_str());
    return bool(written);
}

}  // namespace

int main(int count, char** arguments) {
    if (!Window::Open({.offscreen = true})) return 1;
    Renderer::SetQuality(Renderer::Quality::High);
    std::set<std::string> wanted(arguments + 1, arguments + count);
    bool good = true;
    for (const Thing& thing : Things) {
        if (!wanted.empty() && !wanted.contains(thing.name)) continue;
        good &= Write(Take(thing, 480), std::string("03_UI_Assets/TexturesUI/Things/") + thing.name);
    }
    if (wanted.empty())
        good &= Write(Film(1), "PostProcessSettings/Table") && Write(Film(2), "PostProcessSettings/Table_Special");
    engine::Reset();
    Window::Close();
    return good ? 0 : 1;
}
