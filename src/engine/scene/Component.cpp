#include "engine/scene/Component.h"

#include "engine/base/Log.h"
#include "engine/scene/World.h"

namespace engine {

SceneObject* detail::nextOwner = nullptr;

Component::Component() : object_(std::exchange(detail::nextOwner, nullptr)) {
    if (!object_) throw std::logic_error("a component is made by SceneObject::Add");
}
Component::~Component() = default;

void Component::Call(const char* during, void (Component::*step)()) {
    try {
        (this->*step)();
    } catch (...) {
        Log::Exception(object_->Path() + " " + typeid(*this).name(), during);
    }
}

void Component::SetEnabled(bool enabled) {
    if (enabled_ == enabled || ending_) return;
    enabled_ = enabled;
    RefreshRunning();
}

void Component::RefreshRunning() {
    auto isInScene = [this] { return object_->IsActiveInScene() && !object_->ending_ && !ending_; };
    bool inScene = isInScene();
    if (inScene && !created_) {
        created_ = true;
        World& world = TheWorld();
        if (steps_ & detail::StepFixed) world.fixed.push_back(this);
        if (steps_ & detail::StepUpdate) world.updating.push_back(this);
        if (steps_ & detail::StepLate) world.late.push_back(this);
        Call("creation failed", &Component::Created);
        inScene = isInScene();  // Created() may have hidden or destroyed the object
    }
    bool now = inScene && enabled_;
    if (now != running_) {
        running_ = now;
        if (now && !started_) TheWorld().starting.push_back(this);
        if (now) Call("enabling failed", &Component::Enabled);
        else Call("disabling failed", &Component::Disabled);
    }
    if (!object_->IsActiveInScene()) scheduler::StopAll(this);
}

void Component::End() {
    if (ending_) return;
    ending_ = true;
    if (running_) {
        running_ = false;
        Call("disabling failed", &Component::Disabled);
    }
    if (created_) Call("destruction failed", &Component::Destroyed);
    scheduler::StopAll(this);
    scheduler::CancelAll(this);
    EndLife();
}

}  // namespace engine
