#include "core/ObjectPool.h"

#include <algorithm>

SceneObject* ObjectPool::GetObject(std::string_view name, const Maker& make) {
    ObjectPool* pool = sharedInstance();
    if (!pool) return nullptr;
    auto& idle = pool->passiveObjects;
    std::erase_if(idle, [](const Ref<SceneObject>& object) { return !object; });  // their scene ended
    auto found =
        std::find_if(idle.begin(), idle.end(), [&](const Ref<SceneObject>& object) { return object->name == name; });
    SceneObject* object = nullptr;
    if (found != idle.end()) {
        object = found->Get();
        idle.erase(found);
    } else if ((object = make())) {
        object->name = name;
    }
    if (!object) return nullptr;
    pool->activeObjects.emplace_back(object);
    object->SetActive(true);
    return object;
}

bool ObjectPool::Pool(SceneObject& object) {
    ObjectPool* pool = sharedInstance();
    if (!pool) return false;
    auto isIt = [&](const Ref<SceneObject>& other) { return !other || other.Get() == &object; };
    std::erase_if(pool->activeObjects, isIt);
    std::erase_if(pool->passiveObjects, isIt);
    object.SetActive(false);
    pool->passiveObjects.emplace_back(&object);
    return true;
}
