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
enum class Keep { World, Local };  // what a new parent leaves as it was

// A named thing in a scene: it has a place, children, and components that make it do something.
class SceneObject final : public Handled {
public:
    // Made in the scene being built, or below a parent. It lives until it, its parent or its scene is destroyed.
    static SceneObject* New(std::string name, SceneObject* parent = nullptr);
    static SceneObject* NewInactive(std::string name, SceneObject* parent = nullptr);  // to be filled first, then shown
    ~SceneObject();

    std::string name, tag;
    int layer = 0;
    engine::Transform transform{*this};

    // Components. Created() runs inside Add when the object is active in the scene, else when it first becomes so.
    template <std::derived_from<Component> C, class... Args>
    C* Add(Args&&... args);
    template <class C>
    C* Get() const;  // the first of that type, or null
    template <class C>
    std::vector<C*> GetAll() const;
    template <class C>
    C* GetInChildren(bool withInactive = false) const;  // this object first, depth first
    template <class C>
    std::vector<C*> GetAllInChildren(bool withInactive = false) const;
    template <class C>
    C* GetInParents() const;  // this object first
    template <class C>
    C* GetOrAdd() {
        C* found = Get<C>();
        return found ? found : Add<C>();
    }

    bool IsActive() const { return active_; }                // its own switch
    bool IsActiveInScene() const { return activeInScene_; }  // and that of all above
    void SetActive(bool active);

    SceneObject* Parent() const { return parent_; }
    void SetParent(SceneObject* parent, Keep keep = Keep::World);  // null: a root of the active scene
    std::size_t ChildCount() const { return children_.size(); }
    SceneObject* Child(std::size_t index) const { return children_.at(index).get(); }
    std::vector<SceneObject*> Children() const;           // a copy: children may be destroyed while it is walked
    bool IsBelow(const SceneObject* other) const;         // or is it itself
    SceneObject* FindChild(std::string_view name) const;  // depth first, inactive ones too
    std::string Path() const;                             // "Game/Player10"

    // Survives scene changes, with the root above it.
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
    void End();  // disabled and destroyed callbacks, then every Ref to it reads as empty

    SceneObject* parent_ = nullptr;
    std::vector<std::unique_ptr<SceneObject>> children_;
    std::vector<std::unique_ptr<Component>> components_;
    bool active_ = true, activeInScene_ = false, ending_ = false;
};

// The object or component reads as absent at once; its memory goes at the end of the frame. Null is ignored.
void Destroy(SceneObject* object);
void Destroy(Component* component);
template <class T>
void Destroy(const Ref<T>& ref) {
    Destroy(ref.Get());
}

// By name or path over the active objects of all scenes, or null.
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
