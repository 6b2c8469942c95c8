#pragma once
#include <stdexcept>

// Points to the only instance of a class. If there is none, using it throws an exception, as with an empty `Ref`.
template <class T>
class TheOne {
public:
    TheOne& operator=(T* now) { return at_ = now, *this; }
    T& operator*() const { return at_ ? *at_ : throw std::logic_error("the game's hub hasn't made it, or is gone"); }
    T* operator->() const { return &**this; }
    T* Get() const { return at_; }  // null if there is no instance
    explicit operator bool() const { return at_; }

private:
    T* at_ = nullptr;
};

// Base of classes of which the hub creates one instance for each run of the game:
// `EventManager::Instance->GetEvents()`.
template <class T>
class OneARun {
public:
    static inline TheOne<T> Instance;

protected:
    OneARun() { Instance = static_cast<T*>(this); }
    ~OneARun() {
        if (Instance && &*Instance == static_cast<T*>(this)) Instance = nullptr;
    }
    OneARun(const OneARun&) = delete;
};
