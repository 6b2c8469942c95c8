#include "core/GameVersion.h"

#include "engine/base/Text.h"

static std::vector<std::int64_t> PartsOf(std::string_view version) {
    std::vector<std::int64_t> parts;
    for (const std::string& part : engine::SplitAny(Trim(version), ".,"))
        if (auto number = engine::ReadLong(part); number && *number >= 0) parts.push_back(*number);
        else return {};
    return parts;
}

std::optional<int> CompareVersions(std::string_view a, std::string_view b) {
    std::vector<std::int64_t> first = PartsOf(a), second = PartsOf(b);
    for (const auto& parts : {first, second})
        if (parts.size() < 2 || parts.size() > 4) return {};
    return first < second ? -1 : first > second ? 1 : 0;  // "1.2" comes before "1.2.0"
}
