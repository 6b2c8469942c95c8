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
    LoadedScene* target = nullptr;

    std::vector<Component*> starting, fixed, updating, late;
    std::vector<std::unique_ptr<SceneObject>> deadObjects;
    std::vector<std::unique_ptr<Component>> deadComponents;

    LoadedScene& Target();
    void Sweep();
};
World& TheWorld();

// Routines and delayed calls that wait for a time are sorted by that time, so that they cost nothing until then.
namespace scheduler {
void StopAll(const Component* owner);
void CancelAll(const Component* owner);
void RunFixedStep();
void RunFrame();
void RunEndOfFrame();
void Reset();
}  // namespace scheduler

}  // namespace engine
