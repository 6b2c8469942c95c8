/*
 * Keeps a table of builder functions by scene name and loads a scene by running its builder. While
 * the builder runs, the world's `target` points to the new, still empty scene. A single load
 * clears the old scenes first, and `OnLoaded` is raised last. `LoadAsync` runs the same `Load`
 * from a routine on a helper object and reports through the shared `SceneLoad`.
 */
#include "engine/scene/Scenes.h"

#include "engine/base/Log.h"
#include "engine/base/OrderedMap.h"
#include "engine/scene/Component.h"
#include "engine/scene/World.h"

namespace engine {
namespace {

OrderedMap<std::string, Scenes::Builder>& Builders() {
    // Created on first use, so static initialisers of other sources can register scenes, and never
    // deleted.
    static auto* builders = new OrderedMap<std::string, Scenes::Builder>;
    return *builders;
}

// `Destroy` ignores a root that is already being destroyed, so this frees the memory of the remaining ones itself.
void Clear(LoadedScene& scene) {
    // The pointers are copied first, so the loop doesn't depend on `roots` staying unchanged while
    // `Destroy` runs.
    std::vector<SceneObject*> roots;
    for (auto& root : scene.roots) roots.push_back(root.get());
    for (SceneObject* root : roots) Destroy(root);
    for (auto& root : scene.roots) TheWorld().deadObjects.push_back(std::move(root));
    scene.roots.clear();
}

// Loads a scene at the end of a frame, so that no object vanishes in the middle of one.
struct Loader : Component {
    Routine Load(std::string name, LoadMode mode, Ptr<SceneLoad> load) {
        co_await NextFrame();
        co_await EndOfFrame();
        load->failed = !Scenes::Load(name, mode);
        load->progress = 1;
        load->done = true;
        Destroy(&Object());
    }
};

}  // namespace

Event<const std::string&, LoadMode> Scenes::OnLoaded;

void Scenes::Register(std::string name, Builder build) { Builders()[name] = std::move(build); }

bool Scenes::Load(std::string_view name, LoadMode mode) {
    const Builder* build = Builders().Find(name);
    if (!build) {
        Log::Error("Scenes", "there is no scene \"{}\"", name);
        return false;
    }
    World& world = TheWorld();
    // Stays valid even if `name` views text that belongs to an object destroyed below.
    std::string loaded(name);
    if (mode == LoadMode::Single) {
        for (auto& scene : world.scenes) Clear(*scene);
        world.scenes.clear();
    }
    world.scenes.push_back(std::make_unique<LoadedScene>(LoadedScene{loaded, {}}));
    LoadedScene* before = world.target;
    world.target = world.scenes.back().get();
    try {
        (*build)();
    } catch (...) {
        // A scene whose builder throws stays loaded as far as it was built, and `Load` still
        // returns true.
        Log::Exception("Scenes", "building \"" + loaded + "\" failed");
    }
    // An additive load inside another builder hands the target back to that builder's scene. After
    // a single load, `before` may point to an erased scene.
    world.target = mode == LoadMode::Single ? nullptr : before;
    OnLoaded(loaded, mode);
    return true;
}

Ptr<SceneLoad> Scenes::LoadAsync(std::string_view name, LoadMode mode) {
    auto load = Make<SceneLoad>();
    SceneObject* object = SceneObject::New("SceneLoader");
    // Otherwise a single load would destroy the object whose routine is running it.
    object->KeepAcrossScenes();
    auto* loader = object->Add<Loader>();
    loader->StartRoutine("Load", loader->Load(std::string(name), mode, load));
    return load;
}

bool Scenes::Unload(std::string_view name) {
    auto& scenes = TheWorld().scenes;
    for (std::size_t i = 0; i < scenes.size(); ++i) {
        if (scenes[i]->name != name) continue;
        Clear(*scenes[i]);
        scenes.erase(scenes.begin() + std::ptrdiff_t(i));
        return true;
    }
    return false;
}

}  // namespace engine
