#pragma once
#include <coroutine>
#include <cstdint>
#include <exception>
#include <functional>
#include <type_traits>
#include <utility>

namespace engine {

class Component;
struct RoutineTask;

struct RoutineId {
    std::uint64_t number = 0;
    bool IsRunning() const;
};

// A coroutine that runs over several frames. Write it as a member function of a component, with arguments by value:
//   Routine Intro() { co_await Seconds(0.2f); co_await Fade(); }
// `co_await` must stand alone. Don't create objects with a destructor inside its expression, because the compiler would
// destroy them twice.
class [[nodiscard]] Routine {
public:
    struct promise_type {
        RoutineTask* task = nullptr;
        std::coroutine_handle<promise_type> parent;
        std::exception_ptr error;

        Routine get_return_object() { return Routine(std::coroutine_handle<promise_type>::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        struct Final {
            bool await_ready() noexcept { return false; }
            std::coroutine_handle<> await_suspend(std::coroutine_handle<promise_type> self) noexcept;
            void await_resume() noexcept {}
        };
        Final final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() { error = std::current_exception(); }
    };
    using Handle = std::coroutine_handle<promise_type>;

    Routine(Routine&& other) noexcept : handle_(std::exchange(other.handle_, {})) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(handle_, other.handle_);
        return *this;
    }
    ~Routine() {
        if (handle_) handle_.destroy();
    }

    // These functions let a routine wait for another one with `co_await`. The inner routine runs as a part of the outer
    // one, which also gets its exceptions.
    bool await_ready() const noexcept { return false; }
    std::coroutine_handle<> await_suspend(Handle parent) noexcept;
    void await_resume() const {
        if (handle_.promise().error) std::rethrow_exception(handle_.promise().error);
    }

private:
    friend struct RoutineTask;
    explicit Routine(Handle handle) : handle_(handle) {}
    Handle handle_;
};

namespace detail {
enum class WaitKind { Frame, FrameEnd, Fixed, Scaled, Real, Condition };
void Suspend(Routine::Handle handle, WaitKind kind, double seconds, std::function<bool()> test);
struct Wait {
    WaitKind kind;
    double seconds = 0;
    explicit Wait(WaitKind k, double s = 0) : kind(k), seconds(s) {}
    bool await_ready() const noexcept { return false; }
    void await_suspend(Routine::Handle handle) const { Suspend(handle, kind, seconds, {}); }
    void await_resume() const noexcept {}
};
}  // namespace detail

struct NextFrame : detail::Wait {
    NextFrame() : Wait(detail::WaitKind::Frame) {}
};
struct EndOfFrame : detail::Wait {
    EndOfFrame() : Wait(detail::WaitKind::FrameEnd) {}
};
struct NextFixedStep : detail::Wait {
    NextFixedStep() : Wait(detail::WaitKind::Fixed) {}
};
struct Seconds : detail::Wait {
    explicit Seconds(double s) : Wait(detail::WaitKind::Scaled, s) {}
};
struct RealSeconds : detail::Wait {
    explicit RealSeconds(double s) : Wait(detail::WaitKind::Real, s) {}
    bool await_ready() const noexcept { return seconds <= 0; }
};

// Waits until the test is true. Doesn't wait at all if it is true already.
class Until {
public:
    template <class F>
    explicit Until(F&& f) : test_(std::forward<F>(f)) {
        static_assert(std::is_lvalue_reference_v<F> || std::is_trivially_destructible_v<std::remove_cvref_t<F>>,
                      "name this lambda before the co_await");
    }
    bool await_ready() const { return test_(); }
    void await_suspend(Routine::Handle handle) const { detail::Suspend(handle, detail::WaitKind::Condition, 0, test_); }
    void await_resume() const noexcept {}

private:
    std::function<bool()> test_;
};
class While : public Until {
public:
    template <class F>
    explicit While(F f) : Until([f] { return !f(); }) {}
};
class Ended : public Until {
public:
    explicit Ended(RoutineId id) : Until([id] { return !id.IsRunning(); }) {}
};

}  // namespace engine

// Makes the compiler refuse a member function that takes references or doesn't belong to a component.
template <class C, class... A>
struct std::coroutine_traits<engine::Routine, C&, A...> {
    static_assert(std::is_base_of_v<engine::Component, std::remove_const_t<C>> && (!std::is_reference_v<A> && ...),
                  "member of a component, arguments by value");
    using promise_type = engine::Routine::promise_type;
};

using engine::Ended;
using engine::EndOfFrame;
using engine::NextFixedStep;
using engine::NextFrame;
using engine::RealSeconds;
using engine::Routine;
using engine::RoutineId;
using engine::Seconds;
using engine::Until;
using engine::While;
