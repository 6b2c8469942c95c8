#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Json.h"

// `read` throws if the value can't be read. `pack` returns nothing if the section's owner doesn't exist or has nothing
// to save, and then the saved value stays.
struct SaveSection {
    std::string key;
    int dirtyFlag;  // a flag of PlayerSaveData::eSave
    std::function<std::optional<engine::Json>()> pack;
    std::function<void(const engine::Json&)> read;
};

// In the order of reading: the player's items before the robots, the robots before the money, and the story's seasons
// before the progress in them.
const std::vector<SaveSection>& SaveSections();
