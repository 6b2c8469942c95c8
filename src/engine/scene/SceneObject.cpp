/*
 * Keeps the tree of scene objects and decides who owns them, which are active and how they end. An
 * object is owned by its parent, by the roots of a scene or of the kept objects, or after its end
 * by the World's list of the dead; Detach takes it out of the tree for such a move. Changes of the
 * own setting or the parent go through RefreshActive, which passes the result down. Destroy
 * deactivates the tree, ends it and leaves the memory to Sweep, so pointers held by running loops
 * stay valid.
 */
#include "engine/scene/SceneObject.h"

#include <algorithm>

#include "engine/scene/World.h"

namespace engine {

SceneObject::SceneObject(std::string n) : name(std::move(n)) {}
SceneObject::~SceneObject() = default;

SceneObject* SceneObject::Place(std::unique_ptr<SceneObject> object, SceneObject* parent) {
    SceneObject* raw = object.get();
    raw->parent_ = parent;
    (parent ? parent->children_ : TheWorld().Target().roots).push_back(std::move(object));
    raw->transform.stale_ = false;
    raw->transform.Change();
    // Comes after the object has joined the tree, because the result depends on its parent.
    raw->RefreshActive();
    return raw;
}

SceneObject* SceneObject::New(std::string name, SceneObject* parent) {
    return Place(std::unique_ptr<SceneObject>(new SceneObject(std::move(name))), parent);
}

SceneObject* SceneObject::NewInactive(std::string name, SceneObject* parent) {
    std::unique_ptr<SceneObject> object(new SceneObject(std::move(name)));
    // Set before Place, so that components added afterwards don't run until SetActive(true).
    object->active_ = false;
    return Place(std::move(object), parent);
}

void SceneObject::SetActive(bool active) {
    if (active_ == active || ending_) return;
    active_ = active;
    RefreshActive();
}

// Tells parents before their children, both when they appear and when they vanish.
void SceneObject::RefreshActive() {
    // `active_` is the object's own setting, `activeInScene_` the result with all its parents. An
    // active child of an inactive parent gets false, and true once the parent appears.
    bool now = active_ && (!parent_ || parent_->activeInScene_) && !ending_;
    if (now == activeInScene_) return;
    activeInScene_ = now;
    // Loops over copies, because a callback may destroy its own component or object.
    std::vector<Component*> components;
    for (auto& component : components_) components.push_back(component.get());
    // A callback may switch the object back. The nested call has then already passed on the new
    // state, so these loops stop telling the old one.
    for (Component* component : components)
        if (activeInScene_ == now) component->RefreshRunning();
    for (SceneObject* child : Children())
        if (activeInScene_ == now) child->RefreshActive();
}

void SceneObject::Attach(std::unique_ptr<Component> component, unsigned steps) {
    Component* raw = component.get();
    raw->steps_ = steps;
    components_.push_back(std::move(component));
    // Last, so that a callback already finds the component with Get, and its step flags are known.
    raw->RefreshRunning();
}

std::unique_ptr<SceneObject> SceneObject::Detach() {
    auto take = [&](std::vector<std::unique_ptr<SceneObject>>& list) -> std::unique_ptr<SceneObject> {
        auto at = std::find_if(list.begin(), list.end(), [&](auto& o) { return o.get() == this; });
        if (at == list.end()) return nullptr;
        // Moved out before the erase, which would otherwise destroy the object. `parent_` and the
        // active state are left to the caller.
        auto self = std::move(*at);
        list.erase(at);
        return self;
    };
    if (parent_) return take(parent_->children_);
    if (auto self = take(TheWorld().kept.roots)) return self;
    for (auto& scene : TheWorld().scenes)
        if (auto self = take(scene->roots)) return self;
    return nullptr;
}

void SceneObject::SetParent(SceneObject* parent, Keep keep) {
    if (parent == parent_ || ending_) return;
    // IsBelow is also true for the object itself, so it can't become its own parent either.
    if (parent && parent->IsBelow(this)) throw std::logic_error("an object can't be put below itself: " + Path());
    // Read before the move, because they depend on the old parent.
    glm::vec3 position = transform.Position(), scale = transform.Scale();
    glm::quat rotation = transform.Rotation();
    auto self = Detach();
    if (!self) return;
    parent_ = parent;
    (parent ? parent->children_ : TheWorld().Target().roots).push_back(std::move(self));
    transform.stale_ = false;
    transform.Change();
    if (keep == Keep::World) {
        transform.SetPosition(position);
        transform.SetRotation(rotation);
        // World scale 3 below a parent with scale 2 gives the local scale 1.5. The lower bound
        // prevents a division by 0.
        transform.SetLocalScale(parent ? scale / glm::max(parent->transform.Scale(), glm::vec3(1e-6f)) : scale);
    }
    // Last, so that callbacks see the object at its new place.
    RefreshActive();
}

std::vector<SceneObject*> SceneObject::Children() const {
    std::vector<SceneObject*> list;
    list.reserve(children_.size());
    for (auto& child : children_) list.push_back(child.get());
    return list;
}

bool SceneObject::IsBelow(const SceneObject* other) const {
    for (const SceneObject* at = this; at; at = at->parent_)
        if (at == other) return true;
    return false;
}

SceneObject* SceneObject::FindChild(std::string_view wanted) const {
    for (auto& child : children_) {
        if (child->name == wanted) return child.get();
        // Goes deep before it turns to the next child: a match below the first child wins over a
        // second child with this name. Inactive objects are found too.
        if (SceneObject* found = child->FindChild(wanted)) return found;
    }
    return nullptr;
}

std::string SceneObject::Path() const { return parent_ ? parent_->Path() + "/" + name : name; }

void SceneObject::KeepAcrossScenes() {
    SceneObject* root = this;
    while (root->parent_) root = root->parent_;
    if (auto self = root->Detach()) TheWorld().kept.roots.push_back(std::move(self));
}

void SceneObject::End() {
    if (ending_) return;
    // Set first, so that SetActive, SetParent and Destroy ignore this object from here on, even if
    // a callback tries them.
    ending_ = true;
    for (std::size_t i = 0; i < components_.size(); ++i) components_[i]->End();
    for (std::size_t i = 0; i < children_.size(); ++i) children_[i]->End();
    activeInScene_ = false;
    EndLife();
}

void Destroy(SceneObject* object) {
    if (!object || object->ending_ || !object->IsAlive()) return;
    object->SetActive(false);  // so Disabled() is called everywhere before Destroyed() is called anywhere
    object->End();
    if (auto self = object->Detach()) TheWorld().deadObjects.push_back(std::move(self));
}

void Destroy(Component* component) {
    if (!component || component->ending_ || !component->IsAlive()) return;
    component->End();
    auto& list = component->object_->components_;
    // Searched only after End, because a callback may have changed the list.
    auto at = std::find_if(list.begin(), list.end(), [&](auto& c) { return c.get() == component; });
    if (at == list.end()) return;
    TheWorld().deadComponents.push_back(std::move(*at));
    list.erase(at);
}

namespace {

SceneObject* FindPath(SceneObject* at, std::string_view path) {
    if (!at->IsActiveInScene()) return nullptr;
    std::size_t slash = path.find('/');
    // For "Menu/Play", this object must be Menu, and the children are then searched for Play. If
    // two siblings are called Menu, the second is tried when the first has no Play.
    if (at->name == path.substr(0, slash)) {
        if (slash == path.npos) return at;
        for (std::size_t i = 0; i < at->ChildCount(); ++i)
            if (SceneObject* found = FindPath(at->Child(i), path.substr(slash + 1))) return found;
    }
    return nullptr;
}
SceneObject* FindBelow(SceneObject* at, std::string_view path) {
    // The path may begin at any depth, so "Menu/Play" also finds Root/Menu/Play.
    if (SceneObject* found = FindPath(at, path)) return found;
    for (std::size_t i = 0; i < at->ChildCount(); ++i)
        if (SceneObject* found = FindBelow(at->Child(i), path)) return found;
    return nullptr;
}

}  // namespace

SceneObject* FindObject(std::string_view nameOrPath) {
    for (SceneObject* root : SceneRoots())
        if (SceneObject* found = FindBelow(root, nameOrPath)) return found;
    return nullptr;
}

std::vector<SceneObject*> SceneRoots() {
    std::vector<SceneObject*> roots;
    // Kept objects come first, so FindObject prefers them to those of the scenes. The result is a
    // copy, which lets Reset destroy the roots while it loops.
    for (auto& root : TheWorld().kept.roots) roots.push_back(root.get());
    for (auto& scene : TheWorld().scenes)
        for (auto& root : scene->roots) roots.push_back(root.get());
    return roots;
}

}  // namespace engine
