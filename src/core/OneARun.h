#pragma once
#include <stdexcept>

// Points to what a run of the game has one of. Using it while there is none throws, as an empty Ref does.
template <class T>
class TheOne {
public:
    TheOne& operator=(T* now) { return at_ = now, *this; }
    T& operator*() const { return at_ ? *at_ : throw std::logic_error("the game's hub hasn't made it, or is gone"); }
    T* operator->() const { return &**this; }
    T* Get() const { return at_; }  // null: there is none
    explicit operator bool() const { return at_; }

private:
    T* at_ = nullptr;
};

// Derive from it what the hub makes once: `EventManager::Instance->GetEvents()`. Tools and tests may make their own.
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
