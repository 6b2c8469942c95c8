#pragma once
#include <fmt/format.h>

#include <atomic>
#include <functional>
#include <string_view>

// These functions can be called on any thread.
namespace engine::Log {

enum class Level { Info, Warn, Error };

void Write(Level level, std::string_view source, std::string_view text);

template <class... Args>
void Info(std::string_view source, fmt::format_string<Args...> text, Args&&... args) {
    Write(Level::Info, source, fmt::format(text, std::forward<Args>(args)...));
}
template <class... Args>
void Warn(std::string_view source, fmt::format_string<Args...> text, Args&&... args) {
    Write(Level::Warn, source, fmt::format(text, std::forward<Args>(args)...));
}
template <class... Args>
void Error(std::string_view source, fmt::format_string<Args...> text, Args&&... args) {
    Write(Level::Error, source, fmt::format(text, std::forward<Args>(args)...));
}

// For details that only help in the search for a fault. Costs almost nothing while `isDebugOn` is false.
inline std::atomic<bool> isDebugOn = false;
template <class... Args>
void Debug(std::string_view source, fmt::format_string<Args...> text, Args&&... args) {
    if (isDebugOn) Write(Level::Info, source, fmt::format(text, std::forward<Args>(args)...));
}

// Logs the exception that is being handled. Call this only inside a catch block.
void Exception(std::string_view source, std::string_view during);

// The console shows no lines below this level. The listener gets all lines.
void SetConsoleLevel(Level level);
void SetListener(std::function<void(Level, std::string_view source, std::string_view text)> listener);
void SetFile(std::string_view path);  // also writes the log to this file; an empty path closes it

}  // namespace engine::Log

namespace Log = engine::Log;
