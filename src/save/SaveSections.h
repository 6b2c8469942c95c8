#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Json.h"

// One key of the save: who packs it and who reads it. Reading throws when the value can't be read. A section whose
// owner is not there packs nothing, and its saved value stays.
struct SaveSection {
    std::string key;
    int dirtyFlag;  // of PlayerSaveData::eSave
    std::function<std::optional<engine::Json>()> pack;
    std::function<void(const engine::Json&)> read;
};

// In the order of reading: the player's items before his robots, robots before money, the story's seasons before how
// far the player has come in them.
const std::vector<SaveSection>& SaveSections();
