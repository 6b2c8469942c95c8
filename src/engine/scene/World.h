#pragma once
#include <memory>
#include <vector>

#include "engine/scene/SceneObject.h"

// State that the sources of this folder share. Don't include it elsewhere.
namespace engine {

struct LoadedScene {
    std::string name;
    std::vector<std::unique_ptr<SceneObject>> roots;
};

struct World {
    std::vector<std::unique_ptr<LoadedScene>> scenes;
    LoadedScene kept{"", {}};
    LoadedScene* target = nullptr;  // the scene that new root objects go to
    std::string active;

    std::vector<Component*> starting, fixed, updating, late;
    std::vector<std::unique_ptr<SceneObject>> deadObjects;
    std::vector<std::unique_ptr<Component>> deadComponents;

    LoadedScene& Target();
    void Sweep();
};
World& TheWorld();

// Runs routines and delayed calls. They are sorted by due time, so that waiting ones cost nothing.
namespace scheduler {
void StopAll(const Component* owner);
void CancelAll(const Component* owner);
void RunFixedStep();
void RunFrame();
void RunEndOfFrame();
void Reset();
}  // namespace scheduler

}  // namespace engine
