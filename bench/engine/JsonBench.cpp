// Measures reading JSON into records, and printing it. LibraryParse shows what the JSON library alone needs to parse
// the same text.
#include <benchmark/benchmark.h>

#include <boost/json/parse.hpp>

#include "engine/base/Json.h"

namespace {

struct Move {
    std::string name;
    int damage = 0;
    float speed = 1;
    bool special = false;
    std::vector<int> frames;
    FIELDS(name, damage, speed, special, frames)
};
struct Fighter {
    std::string title, prefab;
    std::int64_t id = 0;
    double weight = 0;
    std::vector<Move> moves;
    FIELDS(title, prefab, id, weight, moves)
};

const std::string& Text() {
    static const std::string text = [] {
        std::vector<Fighter> fighters;
        for (int i = 0; i < 400; ++i) {
            Fighter f{
                "Fighter number " + std::to_string(i), "robots/model_" + std::to_string(i), i * 1000003ll, i / 7.0, {}};
            for (int m = 0; m < 12; ++m)
                f.moves.push_back({"move_" + std::to_string(m), m * 3, m / 3.0f, m % 2 == 0, {1, 2, m, i}});
            fighters.push_back(std::move(f));
        }
        return PrintJson(fighters);
    }();
    return text;
}

void LibraryParse(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(boost::json::parse(Text()));
    state.SetBytesProcessed(std::int64_t(state.iterations() * Text().size()));
}
BENCHMARK(LibraryParse);

void TypedRead(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(FromJson<std::vector<Fighter>>(Text()));
    state.SetBytesProcessed(std::int64_t(state.iterations() * Text().size()));
}
BENCHMARK(TypedRead);

void FreeFormRead(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(Json::Parse(Text()));
    state.SetBytesProcessed(std::int64_t(state.iterations() * Text().size()));
}
BENCHMARK(FreeFormRead);

void TypedPrint(benchmark::State& state) {
    auto fighters = *FromJson<std::vector<Fighter>>(Text());
    for (auto _ : state) benchmark::DoNotOptimize(PrintJson(fighters));
    state.SetBytesProcessed(std::int64_t(state.iterations() * Text().size()));
}
BENCHMARK(TypedPrint);

}  // namespace
