#pragma once
#include <array>
#include <concepts>
#include <cstring>
#include <functional>
#include <memory>
#include <vector>

#include "engine/base/Tracked.h"

namespace engine {

void ReportHandlerError();  // logs the exception that is being handled

// The part of every event that doesn't depend on its arguments, so that it is compiled only once.
class Handlers {
public:
    ~Handlers();
    void RemoveAll(const Tracked* subscriber);
    void Clear() { list_.reset(); }
    bool HasHandlers() const;

protected:
    using Method = std::array<std::byte, 16>;  // a pointer to a function or to a class's method
    struct Function {
        virtual ~Function() = default;
    };
    struct Handler {
        void (*call)() = nullptr;
        void* object = nullptr;
        Method method{};
        const Tracked* subscriber = nullptr;  // null for a free function, which never expires
        std::weak_ptr<const void> alive;
        std::shared_ptr<Function> function;

        bool IsOver() const { return subscriber && alive.expired(); }
    };
    using List = std::vector<Handler>;

    template <class M>
    static Method Identity(M method) {
        static_assert(sizeof(method) <= sizeof(Method));
        Method bytes{};
        std::memcpy(bytes.data(), &method, sizeof(method));
        return bytes;
    }
    void Append(const Tracked* subscriber, void (*call)(), void* object, const Method& method);
    void Append(const Tracked* subscriber, void (*call)(), Function* function);
    void RemoveLast(const Tracked* subscriber, const Method& method);

    std::shared_ptr<const List> list_;

private:
    void Append(Handler handler);
};

// Handlers are called in the order in which they were added. One that is removed while the event is being raised still
// runs that time, unless its subscriber was destroyed. If a handler throws, the others still run.
template <class... Args>
class Event : public Handlers {
    using Call = void (*)(const Handler&, Args...);

public:
    template <std::derived_from<Tracked> T, class C>
    void Add(T* subscriber, void (C::*method)(Args...)) {
        Call call = [](const Handler& handler, Args... args) {
            void (C::*method)(Args...);
            std::memcpy(&method, handler.method.data(), sizeof(method));
            (static_cast<C*>(handler.object)->*method)(std::forward<Args>(args)...);
        };
        Append(subscriber, reinterpret_cast<void (*)()>(call), static_cast<C*>(subscriber), Identity(method));
    }
    // `Remove` can't find a lambda: it stays until its subscriber is destroyed or `RemoveAll` removes it.
    template <std::derived_from<Tracked> T, std::invocable<Args...> F>
    void Add(T* subscriber, F function) {
        struct Kept final : Function {
            explicit Kept(F&& function) : run(std::move(function)) {}
            F run;
        };
        Call call = [](const Handler& handler, Args... args) {
            std::invoke(static_cast<Kept&>(*handler.function).run, std::forward<Args>(args)...);
        };
        Append(subscriber, reinterpret_cast<void (*)()>(call), new Kept(std::move(function)));
    }
    void Add(void (*function)(Args...)) {
        Call call = [](const Handler& handler, Args... args) {
            void (*function)(Args...);
            std::memcpy(&function, handler.method.data(), sizeof(function));
            function(std::forward<Args>(args)...);
        };
        Append(nullptr, reinterpret_cast<void (*)()>(call), nullptr, Identity(function));
    }

    // If the same method was added several times, removes the latest one only.
    template <std::derived_from<Tracked> T, class C>
    void Remove(T* subscriber, void (C::*method)(Args...)) {
        RemoveLast(subscriber, Identity(method));
    }
    void Remove(void (*function)(Args...)) { RemoveLast(nullptr, Identity(function)); }

    void operator()(Args... args) const {
        if (!list_) return;
        std::shared_ptr<const List> now = list_;
        for (const Handler& handler : *now) {
            if (handler.IsOver()) continue;
            try {
                reinterpret_cast<Call>(handler.call)(handler, args...);
            } catch (...) {
                ReportHandlerError();
            }
        }
    }
    void Raise(Args... args) const { (*this)(args...); }
};

// One function to call back. Once its owner is destroyed, calling it does nothing.
template <class... Args>
class Callback {
public:
    Callback() = default;
    Callback(std::nullptr_t) {}
    template <std::derived_from<Tracked> T, class C>
    Callback(T* owner, void (C::*method)(Args...))
        : call_([owner, method](Args... args) { (owner->*method)(std::forward<Args>(args)...); }),
          alive_(owner->AliveMark()),
          owned_(true) {}
    template <std::derived_from<Tracked> T, std::invocable<Args...> F>
    Callback(T* owner, F function) : call_(std::move(function)), alive_(owner->AliveMark()), owned_(true) {}
    template <std::invocable<Args...> F>
    Callback(F function) requires(!std::same_as<std::remove_cvref_t<F>, Callback>) : call_(std::move(function)) {}

    explicit operator bool() const { return call_ && !(owned_ && alive_.expired()); }
    void operator()(Args... args) const {
        if (!*this) return;
        auto call = call_;  // the callee may replace this callback
        call(std::forward<Args>(args)...);
    }

private:
    std::function<void(Args...)> call_;
    std::weak_ptr<const void> alive_;
    bool owned_ = false;
};

}  // namespace engine

using engine::Callback;
using engine::Event;
