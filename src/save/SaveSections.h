#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Json.h"

// A section of the save. `read` may throw. `pack` returns nothing if the section's owner doesn't exist or has nothing
// to save, and then the saved value stays.
struct SaveSection {
    std::string key;
    int dirtyFlag;  // flags of SaveChanges::eSave
    std::function<std::optional<engine::Json>()> pack;
    std::function<void(const engine::Json&)> read;
};

// All sections of the save, in the order in which they are read.
const std::vector<SaveSection>& SaveSections();
