#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "engine/scene/Routine.h"
#include "engine/scene/SceneObject.h"

namespace engine {

// A part of a scene object. As long as it isn't disabled, its callbacks come in this order: Created, Enabled, Start,
// then in each frame FixedUpdate (unless the time scale is 0), Update and LateUpdate, at the end Disabled and
// Destroyed.
class Component : public Handled {
public:
    Component();  // Object() can already be used in the constructor
    virtual ~Component();

    virtual void Created() {}
    virtual void Enabled() {}
    virtual void Start() {}
    virtual void FixedUpdate() {}
    virtual void Update() {}
    virtual void LateUpdate() {}
    virtual void Disabled() {}
    virtual void Destroyed() {}
    virtual void Paused(bool) {}  // true: the window was minimised; false: it is back
    virtual void Focused(bool) {}
    virtual void Quitting() {}

    SceneObject& Object() const { return *object_; }
    engine::Transform& transform() const { return object_->transform; }
    bool IsEnabled() const { return enabled_; }
    void SetEnabled(bool enabled);
    bool IsRunning() const { return running_; }  // enabled, and its object is active in the scene
    template <class C>
    C* Get() const {
        return object_->Get<C>();
    }

    // Runs the routine until it first waits. The routine is stopped when this component is destroyed or its object
    // becomes inactive. On an inactive object it doesn't start. Several routines may have the same name.
    RoutineId StartRoutine(std::string_view name, Routine routine);
    RoutineId StartRoutine(Routine routine) { return StartRoutine({}, std::move(routine)); }
    RoutineId RestartRoutine(std::string_view name, Routine routine);
    void StopRoutine(std::string_view name);
    void StopAllRoutines();
    bool IsRoutineRunning(std::string_view name) const;

    // Calls `call` after this time. Unlike a routine, it is still called if the object has become inactive, and after
    // `StopAllRoutines`.
    void CallLater(std::string_view name, float scaledSeconds, std::function<void()> call);
    void CancelCall(std::string_view name);
    bool IsCallPending(std::string_view name) const;

private:
    friend class SceneObject;
    friend class Scenes;
    friend struct Steps;
    friend void Destroy(Component* component);
    void RefreshRunning();
    void Call(const char* during, void (Component::*step)());
    void End();

    SceneObject* object_;
    unsigned steps_ = 0;  // flags such as `StepUpdate`, for the callbacks that its class overrides
    bool enabled_ = true, created_ = false, started_ = false, running_ = false, ending_ = false;
};

namespace detail {

inline constexpr unsigned StepStart = 1, StepFixed = 2, StepUpdate = 4, StepLate = 8;

// True if the class overrides this callback: otherwise &C::Step still has the type of `Component`'s own method.
#define ENGINE_OVERRIDES_(Step)                                                                                  \
    template <class C>                                                                                           \
    constexpr bool Overrides##Step() {                                                                           \
        if constexpr (requires { &C::Step; }) return !std::is_same_v<decltype(&C::Step), void (Component::*)()>; \
        else return true;                                                                                        \
    }
ENGINE_OVERRIDES_(Start)
ENGINE_OVERRIDES_(FixedUpdate)
ENGINE_OVERRIDES_(Update)
ENGINE_OVERRIDES_(LateUpdate)
#undef ENGINE_OVERRIDES_

template <class C>
constexpr unsigned StepsOf() {
    return OverridesStart<C>() * StepStart | OverridesFixedUpdate<C>() * StepFixed | OverridesUpdate<C>() * StepUpdate |
           OverridesLateUpdate<C>() * StepLate;
}

extern SceneObject* nextOwner;  // the object of the component that is constructed next

}  // namespace detail

template <std::derived_from<Component> C, class... Args>
C* SceneObject::Add(Args&&... args) {
    detail::nextOwner = this;
    C* component = new C(std::forward<Args>(args)...);
    Attach(std::unique_ptr<Component>(component), detail::StepsOf<C>());
    return component;
}
template <class C>
C* SceneObject::Get() const {
    for (auto& component : components_)
        if (component->IsAlive())
            if (C* found = dynamic_cast<C*>(component.get())) return found;
    return nullptr;
}
template <class C>
std::vector<C*> SceneObject::GetAll() const {
    std::vector<C*> all;
    for (auto& component : components_)
        if (component->IsAlive())
            if (C* found = dynamic_cast<C*>(component.get())) all.push_back(found);
    return all;
}
template <class C>
C* SceneObject::GetInChildren(bool withInactive) const {
    if (!withInactive && !activeInScene_) return nullptr;
    if (C* found = Get<C>()) return found;
    for (auto& child : children_)
        if (C* found = child->GetInChildren<C>(withInactive)) return found;
    return nullptr;
}
template <class C>
std::vector<C*> SceneObject::GetAllInChildren(bool withInactive) const {
    if (!withInactive && !activeInScene_) return {};
    std::vector<C*> all = GetAll<C>();
    for (auto& child : children_)
        for (C* found : child->GetAllInChildren<C>(withInactive)) all.push_back(found);
    return all;
}
template <class C>
C* SceneObject::GetInParents() const {
    for (const SceneObject* at = this; at; at = at->parent_)
        if (C* found = at->Get<C>()) return found;
    return nullptr;
}

}  // namespace engine

using engine::Component;
