#include <benchmark/benchmark.h>

#include <fstream>

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/scene/Time.h"
#include "fight/match/FightHands.h"

namespace {

double UsedMegabytes() {
    long pages = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> pages >> resident;
    return double(resident) * 4096 / 1e6;
}

// Plays whole fights on one core. Reports how many times faster than in the game they run, and by how many megabytes
// the memory in use has grown since the 20th fight.
void Fight(benchmark::State& state) {
    Log::SetConsoleLevel(Log::Level::Error);
    unsigned seed = 0;
    double shown = 0, spent = 0, before = 0;
    for (auto _ : state) {
        Random::Game.Seed(++seed);
        HeadlessFight fight({HeadlessFight::Robot()}, {HeadlessFight::Robot()}, {}, FightHands::Human(seed, 0.5f));
        while (!fight.IsFighting()) fight.Step();
        double began = Time::Unscaled(), clock = Time::Wall();
        fight.Run(600);
        shown += Time::Unscaled() - began;
        spent += Time::Wall() - clock;
        state.SetIterationTime(Time::Wall() - clock);
        if (seed == 20) before = UsedMegabytes();
    }
    state.counters["times faster than shown"] = shown / spent;
    if (before > 0) state.counters["MB more than after 20 fights"] = UsedMegabytes() - before;
}
BENCHMARK(Fight)->UseManualTime()->Iterations(200)->Unit(benchmark::kMillisecond);

}  // namespace
