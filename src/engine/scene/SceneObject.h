#pragma once
#include <concepts>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Ref.h"
#include "engine/scene/Transform.h"

namespace engine {

class Component;
enum class Keep { World, Local };  // which position stays the same when the parent changes

class SceneObject final : public Handled {
public:
    // Creates an object below `parent`, or as a root of the scene that is being built, or else of the first loaded
    // scene.
    static SceneObject* New(std::string name, SceneObject* parent = nullptr);
    static SceneObject* NewInactive(std::string name, SceneObject* parent = nullptr);
    ~SceneObject();

    std::string name, tag;
    int layer = 0;
    engine::Transform transform{*this};

    // `Add` calls Created() at once if the object is active in the scene, otherwise when it first becomes active.
    template <std::derived_from<Component> C, class... Args>
    C* Add(Args&&... args);
    template <class C>
    C* Get() const;  // the first of this type, or null
    template <class C>
    std::vector<C*> GetAll() const;
    template <class C>
    C* GetInChildren(bool withInactive = false) const;  // searches this object first, then depth first
    template <class C>
    std::vector<C*> GetAllInChildren(bool withInactive = false) const;
    template <class C>
    C* GetInParents() const;  // starts with this object
    template <class C>
    C* GetOrAdd() {
        C* found = Get<C>();
        return found ? found : Add<C>();
    }

    bool IsActive() const { return active_; }                // its own switch, whatever its parents' switches say
    bool IsActiveInScene() const { return activeInScene_; }  // true if all its parents are active, too
    void SetActive(bool active);

    SceneObject* Parent() const { return parent_; }
    void SetParent(SceneObject* parent, Keep keep = Keep::World);  // null makes it a root
    std::size_t ChildCount() const { return children_.size(); }
    SceneObject* Child(std::size_t index) const { return children_.at(index).get(); }
    std::vector<SceneObject*> Children() const;           // a copy, so that children may be destroyed during a loop
    bool IsBelow(const SceneObject* other) const;         // also true for the object itself
    SceneObject* FindChild(std::string_view name) const;  // depth first, also finds inactive ones
    std::string Path() const;                             // such as "Game/Player10"

    // Keeps this object, together with everything below the same root, when another scene is loaded.
    void KeepAcrossScenes();

private:
    friend class Scenes;
    friend class Component;
    friend class Transform;
    friend void Destroy(SceneObject* object);
    friend void Destroy(Component* component);

    explicit SceneObject(std::string name);
    static SceneObject* Place(std::unique_ptr<SceneObject> object, SceneObject* parent);
    std::unique_ptr<SceneObject> Detach();
    void Attach(std::unique_ptr<Component> component, unsigned steps);
    void RefreshActive();
    void End();

    SceneObject* parent_ = nullptr;
    std::vector<std::unique_ptr<SceneObject>> children_;
    std::vector<std::unique_ptr<Component>> components_;
    bool active_ = true, activeInScene_ = false, ending_ = false;
};

// Every `Ref` to the object or component reads as empty at once. Its memory is freed at the end of the frame.
void Destroy(SceneObject* object);
void Destroy(Component* component);
template <class T>
void Destroy(const Ref<T>& ref) {
    Destroy(ref.Get());
}

// Finds an active object in any scene by name or path. Returns null if there is none.
SceneObject* FindObject(std::string_view nameOrPath);
std::vector<SceneObject*> SceneRoots();

template <class C>
C* FindFirst(bool withInactive = false) {
    for (SceneObject* root : SceneRoots())
        if (C* found = root->GetInChildren<C>(withInactive)) return found;
    return nullptr;
}
template <class C>
std::vector<C*> FindAll(bool withInactive = false) {
    std::vector<C*> all;
    for (SceneObject* root : SceneRoots())
        for (C* found : root->GetAllInChildren<C>(withInactive)) all.push_back(found);
    return all;
}

}  // namespace engine

using engine::Destroy;
using engine::FindAll;
using engine::FindFirst;
using engine::FindObject;
using engine::Keep;
using engine::SceneObject;

#include "engine/scene/Component.h"
