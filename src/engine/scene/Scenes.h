#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

namespace engine {

enum class LoadMode { Single, Additive };

// A scene being loaded; complete at the end of a later frame.
struct SceneLoad {
    bool done = false, failed = false;
    float progress = 0;
};

// Scenes are built by functions of ours, registered under the name that the game loads.
class Scenes {
public:
    using Builder = std::function<void()>;  // makes objects; they belong to the new scene

    static void Register(std::string name, Builder build);
    static bool Has(std::string_view name);

    // Single destroys every object that was not kept. An unknown scene is logged, gives false and changes nothing.
    static bool Load(std::string_view name, LoadMode mode = LoadMode::Single);
    static Ptr<SceneLoad> LoadAsync(std::string_view name, LoadMode mode = LoadMode::Single);
    static bool Unload(std::string_view name);
    static std::string_view Active();  // the scene last loaded singly
    static bool IsLoaded(std::string_view name);

    // After the new scene's creation callbacks.
    static Event<const std::string&, LoadMode> OnLoaded;
};

}  // namespace engine

using engine::LoadMode;
using engine::SceneLoad;
using engine::Scenes;
