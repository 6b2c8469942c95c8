#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

namespace engine {

enum class LoadMode { Single, Additive };

struct SceneLoad {
    bool done = false, failed = false;
    float progress = 0;
};

// Each scene is built by a function that was registered for its name.
class Scenes {
public:
    using Builder = std::function<void()>;

    static void Register(std::string name, Builder build);

    // `LoadMode::Single` destroys all objects that aren't kept by `KeepAcrossScenes`. Returns false for an unknown
    // name.
    static bool Load(std::string_view name, LoadMode mode = LoadMode::Single);
    static Ptr<SceneLoad> LoadAsync(std::string_view name, LoadMode mode = LoadMode::Single);
    static bool Unload(std::string_view name);

    // Raised when the scene's `Builder` has run.
    static Event<const std::string&, LoadMode> OnLoaded;
};

}  // namespace engine

using engine::LoadMode;
using engine::SceneLoad;
using engine::Scenes;
