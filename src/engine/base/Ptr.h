#pragma once
#include <memory>
#include <stdexcept>
#include <typeinfo>

namespace engine {

[[noreturn]] void ThrowEmpty(const std::type_info& type);  // defined in Ptr.cpp

// A record that several owners share and change in place. It never points back to an owner. Using an empty one throws.
template <class T>
class Ptr {
public:
    using element_type = T;

    Ptr() = default;
    Ptr(std::nullptr_t) {}
    explicit Ptr(std::shared_ptr<T> shared) : shared_(std::move(shared)) {}
    template <class U>
    requires std::convertible_to<U*, T*> Ptr(const Ptr<U>& other) : shared_(other.Shared()) {}

    T* operator->() const { return Checked(); }
    T& operator*() const { return *Checked(); }
    explicit operator bool() const { return bool(shared_); }
    T* Get() const { return shared_.get(); }
    const std::shared_ptr<T>& Shared() const { return shared_; }
    void Reset() { shared_.reset(); }
    template <class U>
    Ptr<U> As() const {
        return Ptr<U>(std::dynamic_pointer_cast<U>(shared_));
    }

    template <class U>
    bool operator==(const Ptr<U>& other) const {
        return shared_ == other.Shared();
    }
    bool operator==(std::nullptr_t) const { return !shared_; }

private:
    T* Checked() const {
        if (!shared_) ThrowEmpty(typeid(T));
        return shared_.get();
    }
    std::shared_ptr<T> shared_;
};

template <class T, class... Args>
Ptr<T> Make(Args&&... args) {
    return Ptr<T>(std::make_shared<T>(std::forward<Args>(args)...));
}

}  // namespace engine

template <class T>
struct std::hash<engine::Ptr<T>> {
    std::size_t operator()(const engine::Ptr<T>& p) const { return std::hash<const void*>{}(p.Get()); }
};

using engine::Make;
using engine::Ptr;
