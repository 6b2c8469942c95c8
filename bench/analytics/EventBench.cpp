#include <benchmark/benchmark.h>

#include "analytics/QVA.h"

// The time that one analytics report costs the main thread, including writing its line to the analytics file.
static void TellAnEvent(benchmark::State& state) {
    for (auto _ : state)
        QVA::Send("Events_Fight_Start", QVA::Places({{0, "PVE_EVENT|EV12_Rust_NODE5|EASY|FIGHT_REWARD|FIGHT_1v1"},
                                                     {1, "UNIT_K7R|STAR_1|50|0|0|MALE|PRECISION"},
                                                     {2, "Gourd_Helm|STAR_1|50|0|0|MALE|UNDERGROUND"},
                                                     {6, QVA::Bars(1, 24, 240)},
                                                     {22, QVA::YesNo(false)}},
                                                    QVA::Places::Record));
}
BENCHMARK(TellAnEvent)->Unit(benchmark::kMicrosecond);
