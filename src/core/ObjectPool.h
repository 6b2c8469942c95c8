#pragma once
#include <functional>
#include <string_view>
#include <vector>

#include "core/SingletonBehaviour.h"

// Keeps scene objects that have done their work, such as effects, and hands them out again by name. It stands in a
// scene; without one nothing is kept.
class ObjectPool : public SingletonBehaviour<ObjectPool> {
public:
    using Maker = std::function<SceneObject*()>;

    // An active object of that name: an idle one, or a new one. Null without a pool.
    static SceneObject* GetObject(std::string_view name, const Maker& make);
    // Takes the object out of the game until it is asked for again. False without a pool: destroy it then.
    static bool Pool(SceneObject& object);

    std::size_t ActiveCount() const { return activeObjects.size(); }
    std::size_t IdleCount() const { return passiveObjects.size(); }

private:
    std::vector<Ref<SceneObject>> activeObjects, passiveObjects;  // in the order in which they came
};
