// The time that the program needs to start, show one frame, and close. It should be less than a second.
#include <benchmark/benchmark.h>

#include <cstdlib>
#include <filesystem>

#include "engine/base/Log.h"
#include "engine/render/Window.h"
#include "engine/scene/Loop.h"

namespace {

void GameToFirstPicture(benchmark::State& state) {
    auto folder = std::filesystem::temp_directory_path() / "game-start-bench";
    std::string command = "XDG_DATA_HOME='" + folder.string() +
                          "' SDL_VIDEODRIVER=offscreen SDL_AUDIODRIVER=dummy ALSOFT_DRIVERS=null '" GAME_PROGRAM
                          "' --frames=1 >/dev/null 2>&1";
    for (auto _ : state)
        if (std::system(command.c_str()) != 0) return state.SkipWithError("the game did not start and close by itself");
    std::filesystem::remove_all(folder);
}
BENCHMARK(GameToFirstPicture)->Unit(benchmark::kMillisecond)->UseRealTime();

// Measures an empty window, to compare it with the time that the game needs to start.
void EmptyWindowToFirstPicture(benchmark::State& state) {
    Log::SetConsoleLevel(Log::Level::Error);
    for (auto _ : state) {
        if (!Window::Open({.offscreen = true})) return state.SkipWithError("no OpenGL on this machine");
        Window::Step();
        engine::Reset();
        Window::Close();
    }
}
BENCHMARK(EmptyWindowToFirstPicture)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
