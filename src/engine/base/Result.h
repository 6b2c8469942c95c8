/*
 * Lets a function return either a value or an error text. `Fail` formats a `Failure`, which
 * converts to any `Result`, and `TRY` unwraps the value or returns the error from the calling
 * function, whose own value type may differ.
 */
#pragma once
#include <fmt/format.h>

#include <optional>
#include <string>
#include <utility>

namespace engine {

// A type of its own, so that `Result<std::string>` can tell an error from a value.
struct Failure {
    std::string text;
};

template <class... Args>
Failure Fail(fmt::format_string<Args...> text, Args&&... args) {
    return {fmt::format(text, std::forward<Args>(args)...)};
}

// A value, or the reason why there is none.
template <class T>
class [[nodiscard]] Result {
public:
    Result(T value) : value_(std::move(value)) {}
    Result(Failure failure) : error_(std::move(failure.text)) {}

    explicit operator bool() const { return value_.has_value(); }
    // Throws `std::bad_optional_access` if there is no value, so test the result first.
    T& operator*() & { return value_.value(); }
    T&& operator*() && { return std::move(value_).value(); }
    const T& operator*() const& { return value_.value(); }
    T* operator->() { return &value_.value(); }
    const T* operator->() const { return &value_.value(); }
    T Or(T fallback) const { return value_ ? *value_ : std::move(fallback); }
    const std::string& Error() const { return error_; }

private:
    std::optional<T> value_;
    std::string error_;
};

// Without a value to look for, a flag records the failure, so one with an empty text still counts.
template <>
class [[nodiscard]] Result<void> {
public:
    Result() = default;
    Result(Failure failure) : error_(std::move(failure.text)), failed_(true) {}

    explicit operator bool() const { return !failed_; }
    // Does nothing, but lets `TRY` end in the same way for both kinds of result.
    void operator*() const {}
    const std::string& Error() const { return error_; }

private:
    std::string error_;
    bool failed_ = false;
};

}  // namespace engine

using engine::Fail;
using engine::Failure;
using engine::Result;

// Returns from the calling function if the expression failed: `Json json = TRY(Json::Parse(text));`
#define TRY(expression)                                          \
    __extension__({                                              \
        auto result_ = (expression);                             \
        if (!result_) return ::engine::Failure{result_.Error()}; \
        *std::move(result_);                                     \
    })
