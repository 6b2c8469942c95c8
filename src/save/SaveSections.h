#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Json.h"

// `read` may throw. `pack` returns nothing if the section's owner doesn't exist or has nothing to save, and then the
// saved value stays.
struct SaveSection {
    std::string key;
    int dirtyFlag;  // flags of SaveChanges::eSave
    std::function<std::optional<engine::Json>()> pack;
    std::function<void(const engine::Json&)> read;
};

// In the order of reading.
const std::vector<SaveSection>& SaveSections();
