#pragma once
#include <memory>
#include <vector>

#include "engine/scene/SceneObject.h"

// Shared by the sources of this folder only.
namespace engine {

struct LoadedScene {
    std::string name;
    std::vector<std::unique_ptr<SceneObject>> roots;
};

struct World {
    std::vector<std::unique_ptr<LoadedScene>> scenes;
    LoadedScene kept{"", {}};
    LoadedScene* target = nullptr;  // new roots go here
    std::string active;

    std::vector<Component*> starting, fixed, updating, late;
    std::vector<std::unique_ptr<SceneObject>> deadObjects;
    std::vector<std::unique_ptr<Component>> deadComponents;

    LoadedScene& Target();
    void Sweep();
};
World& TheWorld();

// Routines and delayed calls, by due time where they have one, so that those not due cost nothing.
namespace scheduler {
void StopAll(const Component* owner);
void CancelAll(const Component* owner);
void RunFixedStep();
void RunFrame();
void RunEndOfFrame();
void Reset();
}  // namespace scheduler

}  // namespace engine
