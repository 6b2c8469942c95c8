#pragma once
#include <cstdint>
#include <functional>
#include <type_traits>
#include <typeinfo>

#include "engine/base/Tracked.h"

namespace engine {

[[noreturn]] void ThrowEmpty(const std::type_info& type);

// After `EndLife`, every `Ref` to the object reads as empty, although its memory stays until the end of the frame.
class Handled : public Tracked {
public:
    Handled();
    Handled(const Handled&) = delete;
    Handled& operator=(const Handled&) = delete;

    bool IsAlive() const { return IsAlive(slot_, generation_); }
    std::uint32_t Slot() const { return slot_; }
    std::uint32_t Generation() const { return generation_; }
    static bool IsAlive(std::uint32_t slot, std::uint32_t generation) { return generations_[slot] == generation; }

protected:
    ~Handled();
    void EndLife();

private:
    static std::uint32_t* generations_;  // the present generation of each slot; slot 0 is never used
    std::uint32_t slot_, generation_;
};

// A reference to a scene object or component. It becomes empty when that object is destroyed.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) : object_(object) {
        if (object) slot_ = object->Slot(), generation_ = object->Generation();
    }
    template <class U>
    requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& other)
        : object_(other.Get()), slot_(object_ ? other.Slot() : 0), generation_(other.Generation()) {}

    T* Get() const { return object_ && Handled::IsAlive(slot_, generation_) ? object_ : nullptr; }
    explicit operator bool() const { return Get() != nullptr; }
    T* operator->() const { return Checked(); }
    T& operator*() const { return *Checked(); }
    std::uint32_t Slot() const { return slot_; }
    std::uint32_t Generation() const { return generation_; }

    template <class U>
    bool operator==(const Ref<U>& other) const {
        return Get() == other.Get();
    }
    bool operator==(const T* other) const { return Get() == other; }
    bool operator==(std::nullptr_t) const { return !Get(); }

private:
    T* Checked() const {
        T* object = Get();
        if (!object) ThrowEmpty(typeid(T*));
        return object;
    }

    T* object_ = nullptr;
    std::uint32_t slot_ = 0, generation_ = 0;
};

}  // namespace engine

template <class T>
struct std::hash<engine::Ref<T>> {
    std::size_t operator()(const engine::Ref<T>& ref) const { return std::hash<const void*>{}(ref.Get()); }
};

using engine::Ref;
