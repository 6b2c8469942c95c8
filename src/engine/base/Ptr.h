/*
 * Builds a shared owner on a `shared_ptr` to untyped memory, so one kind of owner serves records
 * of different types. `Make` creates a record, `As` casts it to another type, and `Checked` stands
 * behind both dereferencing operators. `Get` casts the stored address straight back to `T*`, so
 * whatever fills `shared_` must store the address of the `T` itself.
 */
#pragma once
#include <memory>
#include <stdexcept>
#include <typeinfo>

namespace engine {

[[noreturn]] void ThrowEmpty(const std::type_info& type);
std::shared_ptr<const void> Share(const void* object, void (*end)(const void* object));

// A record that several owners share and change in place. Dereferencing an empty `Ptr` throws. Records must not point
// back to their owners, because such a ring would never be freed.
template <class T>
class Ptr {
public:
    using element_type = T;

    Ptr() = default;
    Ptr(std::nullptr_t) {}
    template <class U>
    requires std::convertible_to<U*, T*>
    explicit Ptr(const std::shared_ptr<U>& shared) : shared_(shared, static_cast<T*>(shared.get())) {}
    // The cast matters with several base classes, where a base may lie at another address than the
    // whole object.
    template <class U>
    requires std::convertible_to<U*, T*> Ptr(const Ptr<U>& other)
        : shared_(other.Owner(), static_cast<T*>(other.Get())) {}

    // Takes ownership, so call it once for an object. The deleter remembers this `T`, so a `Ptr`
    // to a base class still deletes the full type, even without a virtual destructor.
    static Ptr Own(T* object) {
        Ptr owner;
        owner.shared_ = Share(object, [](const void* own) { delete static_cast<const T*>(own); });
        return owner;
    }

    T* operator->() const { return Checked(); }
    T& operator*() const { return *Checked(); }
    explicit operator bool() const { return bool(shared_); }
    T* Get() const { return static_cast<T*>(const_cast<void*>(shared_.get())); }
    const std::shared_ptr<const void>& Owner() const { return shared_; }
    void Reset() { shared_.reset(); }
    template <class U>
    Ptr<U> As() const {
        Ptr<U> other;
        // The new pointer shares the owner but stores the address of the `U`. The result is empty
        // if the cast fails.
        if (U* object = dynamic_cast<U*>(Get())) other.shared_ = {shared_, object};
        return other;
    }

    template <class U>
    bool operator==(const Ptr<U>& other) const {
        return Get() == other.Get();
    }
    bool operator==(std::nullptr_t) const { return !shared_; }

private:
    template <class U>
    friend class Ptr;
    T* Checked() const {
        if (!shared_) ThrowEmpty(typeid(T));
        return Get();
    }
    std::shared_ptr<const void> shared_;
};

template <class T, class... Args>
Ptr<T> Make(Args&&... args) {
    // `weak_from_this` works only if the `shared_ptr` was created with the real type. `Own` hides
    // that type behind a void pointer, so such records take the other way.
    if constexpr (requires(T & object) { object.weak_from_this(); })
        return Ptr<T>(std::make_shared<T>(std::forward<Args>(args)...));
    else return Ptr<T>::Own(new T(std::forward<Args>(args)...));
}

}  // namespace engine

template <class T>
struct std::hash<engine::Ptr<T>> {
    std::size_t operator()(const engine::Ptr<T>& p) const { return std::hash<const void*>{}(p.Get()); }
};

using engine::Make;
using engine::Ptr;
