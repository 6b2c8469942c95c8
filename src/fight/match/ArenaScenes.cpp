#include "fight/match/ArenaScenes.h"

#include <cctype>

#include "core/Arenas.h"

std::vector<std::string> ArenaScenes::Names() {
    std::vector<std::string> names;
    for (int arena = 0; arena < Number(eArenaType::MAX); arena++) names.push_back(NameOf(eArenaType(arena)));
    return names;
}

std::string ArenaScenes::NameOf(eArenaType arena) {
    bool known = arena > eArenaType::NONE && arena < eArenaType::MAX, capital = true;
    std::string name;
    for (char letter : engine::NameOf(known ? arena : eArenaType::CAVE)) {
        if (letter != '_') name += capital ? letter : char(std::tolower(letter));
        capital = letter == '_';
    }
    return name;
}
