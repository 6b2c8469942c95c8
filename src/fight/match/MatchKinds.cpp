#include "fight/match/MatchKinds.h"

#include <algorithm>

#include "config/Localization.h"
#include "core/Arenas.h"

const MatchKind* MatchKind::Of(eMatchType type, eArenaType arena) {
    auto kind = std::ranges::find(All, type, &MatchKind::type);
    if (kind == std::end(All)) return nullptr;
    bool isRoof = NameOf(arena).starts_with("ROOFTOP");
    return type == eMatchType::SPECIAL_8 && isRoof ? kind + 1 : kind;
}
const MatchKind* MatchKind::Of(eNodeBadgeType type) {
    auto kind = std::ranges::find(All, type, [](const MatchKind& each) { return each.badge.type; });
    return kind == std::end(All) ? nullptr : kind;
}

std::string MatchKind::Title() const { return Localize(std::string("k_MATCH_") + word + "_TITLE"); }
std::string MatchKind::Info() const {
    return Localize(type == eMatchType::SPECIAL_8 ? badge.key : std::string("k_MATCH_") + word + "_INFO");
}
