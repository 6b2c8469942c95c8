#include "fight/arena/ArenaFile.h"

#include <algorithm>

#include "engine/resources/Resources.h"

static void AddArenaLines(const std::string& arena, int depth, std::vector<ArenaLine>& lines) {
    for (engine::TextLine& line : engine::ReadLines(Resources::Text("arenas/" + arena)))
        if (line.Word(0) == "like" && depth < 4) AddArenaLines(line.Word(1), depth + 1, lines);
        else lines.push_back({arena, std::move(line)});
}

std::vector<ArenaLine> ReadArena(const std::string& arena) {
    std::vector<ArenaLine> lines;
    AddArenaLines(arena, 0, lines);
    return lines;
}

using Named = std::pair<std::string_view, float*>;

static bool ReadValues(const engine::TextLine& line, std::initializer_list<Named> numbers, std::string& wrong) {
    for (const auto& [key, value] : line.values) {
        auto number = std::ranges::find(numbers, key, &Named::first);
        if (number == numbers.end() || !engine::ReadNumbers(value, number->second, 1))
            return wrong = key + "=" + value, false;
    }
    return true;
}

template <class T>
static T ReadAll(const std::string& arena, std::string_view word) {
    T all;
    std::string wrong;
    for (const ArenaLine& entry : ReadArena(arena))
        if (entry.line.Word(0) == word) all.Read(entry.line, wrong);
    return all;
}

bool ArenaSound::Read(const engine::TextLine& line, std::string& wrong) {
    return ReadValues(line, {{"volume", &volume}, {"muffle", &muffle}, {"crowd", &crowd}, {"music", &music}}, wrong);
}
ArenaSound ArenaSound::Of(const std::string& arena) { return ReadAll<ArenaSound>(arena, "sound"); }

bool ArenaDepth::Read(const engine::TextLine& line, std::string& wrong) {
    return ReadValues(line, {{"behind", &behind}, {"beside", &beside}}, wrong);
}
ArenaDepth ArenaDepth::Of(const std::string& arena) { return ReadAll<ArenaDepth>(arena, "far"); }

bool ArenaDrop::Read(const engine::TextLine& line, std::string& wrong) {
    return ReadValues(line, {{"behind", &behind}, {"deep", &deep}}, wrong);
}
ArenaDrop ArenaDrop::Of(const std::string& arena) { return ReadAll<ArenaDrop>(arena, "drop"); }
