#pragma once
#include <functional>
#include <type_traits>
#include <utility>

namespace engine {
void OnReset(std::function<void()> reset);
}

// A static variable that gets its initial value back when the game restarts within the process.
template <class T>
class PerRun {
public:
    PerRun(T first = T()) : now_(first) {
        engine::OnReset([this, first] { now_ = first; });
    }
    PerRun(const PerRun&) = delete;
    PerRun& operator=(T now) { return now_ = now, *this; }
    operator T&() { return now_; }

private:
    T now_;
};

template <class T>
requires std::is_class_v<T>
class PerRun<T> : public T {
public:
    PerRun() {
        engine::OnReset([this] { Put(T()); });
    }
    template <class First>
    PerRun(const First& first) : T(first) {
        engine::OnReset([this, first] { Put(T(first)); });
    }
    PerRun(const PerRun&) = delete;
    template <class Now>
    PerRun& operator=(Now&& now) {
        T::operator=(std::forward<Now>(now));
        return *this;
    }

private:
    void Put(T first) { T::operator=(std::move(first)); }
};
