#include "fight/arena/ArenaFile.h"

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

bool ArenaSound::Read(const engine::TextLine& line, std::string& wrong) {
    for (const auto& [key, value] : line.values) {
        float* number = key == "volume"   ? &volume
                        : key == "muffle" ? &muffle
                        : key == "crowd"  ? &crowd
                        : key == "music"  ? &music
                                          : nullptr;
        if (!number || !engine::ReadNumbers(value, number, 1)) return wrong = key + "=" + value, false;
    }
    return true;
}

ArenaSound ArenaSound::Of(const std::string& arena) {
    ArenaSound sound;
    std::string wrong;  // the stage says so, when it is built
    for (const ArenaLine& entry : ReadArena(arena))
        if (entry.line.Word(0) == "sound") sound.Read(entry.line, wrong);
    return sound;
}
