// Measures loading the balancing values and all texts, compared with only reading the same files.
#include <benchmark/benchmark.h>

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "config/iCDNZuvioJSON.h"
#include "core/AbilityTypes.h"
#include "core/Arenas.h"
#include "core/CharacterState.h"
#include "core/CharacterTypes.h"
#include "core/MatchTypes.h"
#include "engine/base/Files.h"

namespace {

const std::string balancing =
    Files::ContentFolder() + "/QuorvelGamesData/game_variable_api_files/cdn_files/GameBalancing/_GameVariables.json";

void PlainRead(benchmark::State& state) {
    std::string folder = Files::ContentFolder() + "/text/";
    for (auto _ : state) {
        benchmark::DoNotOptimize(Files::Read(balancing));
        for (const std::string& name : Files::List(folder)) benchmark::DoNotOptimize(Files::Read(folder + name));
    }
}
BENCHMARK(PlainRead)->Unit(benchmark::kMillisecond);

void Balancing(benchmark::State& state) {
    for (auto _ : state) {
        BalancingValues values;
        if (!ReadJson(*Files::Read(balancing), values)) state.SkipWithError("the balancing file can't be read");
    }
}
BENCHMARK(Balancing)->Unit(benchmark::kMillisecond);

void Texts(benchmark::State& state) {
    for (auto _ : state) {
        Localization::Reload();
        if (!Localization::Has("k_NAV_HOME")) state.SkipWithError("no texts");
    }
}
BENCHMARK(Texts)->Unit(benchmark::kMillisecond);

}  // namespace
