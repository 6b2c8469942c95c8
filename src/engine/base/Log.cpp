/*
 * Formats a log line once and sends it to stderr, an optional file and an optional listener. Only
 * stderr obeys the console level. `Write` does the output, and `Exception` turns a caught
 * exception into a call of it. One mutex guards both the settings and the writing, so lines from
 * several threads don't mix.
 */
#include "engine/base/Log.h"

#include <cstdio>
#include <exception>
#include <filesystem>
#include <mutex>
#include <string>

namespace engine::Log {
namespace {

struct Output {
    std::mutex mutex;
    Level consoleLevel = Level::Info;
    std::function<void(Level, std::string_view, std::string_view)> listener;
    std::FILE* file = nullptr;
};

Output& TheOutput() {
    static Output* output = new Output;  // never destroyed, because other statics may log until the end
    return *output;
}

constexpr const char* levelNames[] = {"info", "warn", "error"};

}  // namespace

void Write(Level level, std::string_view source, std::string_view text) {
    Output& output = TheOutput();
    std::function<void(Level, std::string_view, std::string_view)> listener;
    {
        std::lock_guard lock(output.mutex);
        // The level is the index into `levelNames`, so the names must follow the order of the
        // enum.
        std::string line = fmt::format("{:5} {}: {}\n", levelNames[int(level)], source, text);
        if (level >= output.consoleLevel) std::fwrite(line.data(), 1, line.size(), stderr);
        if (output.file) {
            std::fwrite(line.data(), 1, line.size(), output.file);
            std::fflush(output.file);
        }
        listener = output.listener;
    }
    // Runs on a copy after the lock is released, because a listener that logs or calls
    // `SetListener` would otherwise lock the same mutex twice.
    if (listener) listener(level, source, text);
}

void Exception(std::string_view source, std::string_view during) {
    try {
        // Rethrows the exception being handled to find its type. With none in flight, this ends
        // the program.
        throw;
    } catch (const std::exception& error) {
        Write(Level::Error, source, fmt::format("{}: {}", during, error.what()));
    } catch (...) {
        Write(Level::Error, source, fmt::format("{}: unknown error", during));
    }
}

void SetConsoleLevel(Level level) {
    std::lock_guard lock(TheOutput().mutex);
    TheOutput().consoleLevel = level;
}

void SetListener(std::function<void(Level, std::string_view, std::string_view)> listener) {
    std::lock_guard lock(TheOutput().mutex);
    TheOutput().listener = std::move(listener);
}

void SetFile(std::string_view path) {
    constexpr std::uintmax_t largest = 4 << 20;
    std::error_code error;
    // Checked only when a file is set, so a log can still grow past 4 MiB during a run. A missing
    // file sets `error` and skips the renaming, which replaces an earlier ".old" file.
    if (std::uintmax_t size = std::filesystem::file_size(path, error); !error && size > largest)
        // Keeps the log from filling the disk over the years.
        std::filesystem::rename(path, std::string(path) + ".old", error);
    std::lock_guard lock(TheOutput().mutex);
    if (TheOutput().file) std::fclose(TheOutput().file);
    TheOutput().file = path.empty() ? nullptr : std::fopen(std::string(path).c_str(), "a");
}

}  // namespace engine::Log
