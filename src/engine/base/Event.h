#pragma once
#include <array>
#include <concepts>
#include <cstring>
#include <functional>
#include <memory>
#include <vector>

#include "engine/base/Tracked.h"

namespace engine {

void ReportHandlerError();  // logs the exception being handled; defined in Event.cpp

// A list of handlers, called in the order of adding over the list as it was when the raise began: one removed during a
// raise still runs in that raise, one whose subscriber was destroyed does not. A handler that throws costs only itself.
template <class... Args>
class Event {
    struct Handler {
        std::function<void(Args...)> call;
        std::weak_ptr<const void> alive;
        const void* subscriber = nullptr;  // none: a free function, which never ends
        std::array<std::byte, 16> method{};
    };
    using List = std::vector<Handler>;

public:
    template <std::derived_from<Tracked> T, class C>
    void Add(T* subscriber, void (C::*method)(Args...)) {
        Append({[subscriber, method](Args... args) { (subscriber->*method)(std::forward<Args>(args)...); },
                subscriber->AliveMark(), Identity(subscriber), Identity(method)});
    }
    // A lambda can't be compared: it ends with its subscriber or with RemoveAll(subscriber).
    template <std::derived_from<Tracked> T, std::invocable<Args...> F>
    void Add(T* subscriber, F function) {
        Append({std::move(function), subscriber->AliveMark(), Identity(subscriber), {}});
    }
    void Add(void (*function)(Args...)) { Append({function, {}, nullptr, Identity(function)}); }

    // Takes away the latest equal one.
    template <std::derived_from<Tracked> T, class C>
    void Remove(T* subscriber, void (C::*method)(Args...)) {
        RemoveLast(Identity(subscriber), Identity(method));
    }
    void Remove(void (*function)(Args...)) { RemoveLast(nullptr, Identity(function)); }
    void RemoveAll(const Tracked* subscriber) {
        Change([&](List& list) { std::erase_if(list, [&](const Handler& h) { return h.subscriber == subscriber; }); });
    }
    void Clear() { handlers_.reset(); }

    void operator()(Args... args) const {
        if (!handlers_) return;
        std::shared_ptr<const List> now = handlers_;
        for (const Handler& handler : *now) {
            if (handler.subscriber && handler.alive.expired()) continue;
            try {
                handler.call(args...);
            } catch (...) {
                ReportHandlerError();
            }
        }
    }
    void Raise(Args... args) const { (*this)(args...); }
    bool HasHandlers() const {
        if (!handlers_) return false;
        for (const Handler& h : *handlers_)
            if (!h.subscriber || !h.alive.expired()) return true;
        return false;
    }

private:
    static const void* Identity(const Tracked* subscriber) { return subscriber; }
    template <class M>
    static std::array<std::byte, 16> Identity(M method) requires(!std::convertible_to<M, const Tracked*>) {
        static_assert(sizeof(method) <= 16);
        std::array<std::byte, 16> bytes{};
        std::memcpy(bytes.data(), &method, sizeof(method));
        return bytes;
    }
    template <class F>
    void Change(F change) {
        auto next = handlers_ ? std::make_shared<List>(*handlers_) : std::make_shared<List>();
        change(*next);
        handlers_ = std::move(next);
    }
    void Append(Handler handler) {
        Change([&](List& list) {
            std::erase_if(list, [](const Handler& h) { return h.subscriber && h.alive.expired(); });
            list.push_back(std::move(handler));
        });
    }
    void RemoveLast(const void* subscriber, const std::array<std::byte, 16>& method) {
        if (!handlers_) return;
        Change([&](List& list) {
            for (std::size_t i = list.size(); i-- > 0;) {
                if (list[i].subscriber != subscriber || list[i].method != method) continue;
                list.erase(list.begin() + std::ptrdiff_t(i));
                return;
            }
        });
    }

    std::shared_ptr<const List> handlers_;
};

// One function to call back, which goes dead with its owner.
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
