#pragma once
#include <fmt/format.h>

#include <atomic>
#include <functional>
#include <string_view>

// One line an entry, with the part of the program that speaks. Safe from every thread. Its level is a word, not a
// colour: the same lines stand in a file in every player's folder, for whoever helps him.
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

// What only who looks for a fault wants to read. While it is off, such a line costs nothing.
inline std::atomic<bool> isDebugOn = false;
template <class... Args>
void Debug(std::string_view source, fmt::format_string<Args...> text, Args&&... args) {
    if (isDebugOn) Write(Level::Info, source, fmt::format(text, std::forward<Args>(args)...));
}

// Logs the exception being handled. Call it inside a catch block only.
void Exception(std::string_view source, std::string_view during);

// Lines below this level are dropped on the console; a listener hears them all.
void SetConsoleLevel(Level level);
void SetListener(std::function<void(Level, std::string_view source, std::string_view text)> listener);
void SetFile(std::string_view path);  // also written there; empty closes it

}  // namespace engine::Log

namespace Log = engine::Log;
