#include "fight/match/MatchKinds.h"

#include <algorithm>

#include "config/Localization.h"
#include "core/Arenas.h"

namespace {

constexpr Color Bytes(int r, int g, int b) { return {float(r) / 255, float(g) / 255, float(b) / 255, 1}; }
const Color White = Color::White, Black = Color::Black, Orange = Bytes(250, 142, 27);

// clang-format off
const MatchKind kinds[] = {
    {eMatchType::NoDQ, "NODQ", {eNodeBadgeType::MOD_NODQ, "MatchDQ", ""}},
    {eMatchType::MELEE, "MELEE", {eNodeBadgeType::MOD_MELEE, "MatchMelee", "", White, Bytes(217, 53, 56), Black}},
    {eMatchType::LADDER, "LADDER", {eNodeBadgeType::MATCH_LADDER, "MatchLadder", ""}},
    {eMatchType::ELIMINATION, "ELIMINATION", {eNodeBadgeType::MATCH_ELIMINATION, "MatchElimination", "", White, Bytes(0, 94, 255), Black}},
    {eMatchType::SUBMISSION, "SUBMISSION", {eNodeBadgeType::MATCH_SUBMISSION, "MatchSubmission", ""}},
    // On rooftop arenas the loser falls over the edge, in others out of the ring.
    {eMatchType::SPECIAL_8, "IRON_CAGE", {eNodeBadgeType::MATCH_OUT_OF_THE_RING, "MatchCage", "k_MATCH_IRON_CAGE_INFO_2", White, Orange, Black}},
    {eMatchType::SPECIAL_8, "IRON_CAGE", {eNodeBadgeType::MATCH_OVER_THE_EDGE, "MatchCage", "k_MATCH_IRON_CAGE_INFO_1", White, Orange, Black}},
    {eMatchType::SPECIAL_9, "SCRAP_PIT", {eNodeBadgeType::MATCH_SPECIAL_LADDER, "MatchScrap", ""}},
    {eMatchType::RoundBaseFights, "ROUND_TIMEBASED", {eNodeBadgeType::MATCH_TIMEBASE, "icon_node_timeBase", "", Bytes(0, 0, 168)}},
    {eMatchType::BestOf3Rounds, "ROUND_BEST3", {eNodeBadgeType::MATCH_BEST_OF_3, "icon_node_nMatch", "", Bytes(158, 0, 0)}},
    {eMatchType::BestOf5Rounds, "ROUND_BEST5", {eNodeBadgeType::MATCH_BEST_OF_5, "icon_node_nMatch", "", Bytes(158, 0, 0)}},
};
// clang-format on

}  // namespace

const MatchKind* MatchKind::Of(eMatchType type, eArenaType arena) {
    auto kind = std::ranges::find(kinds, type, &MatchKind::type);
    if (kind == std::end(kinds)) return nullptr;
    bool isRoof = NameOf(arena).starts_with("ROOFTOP");
    return type == eMatchType::SPECIAL_8 && isRoof ? kind + 1 : kind;
}
const MatchKind* MatchKind::Of(eNodeBadgeType type) {
    auto kind = std::ranges::find(kinds, type, [](const MatchKind& each) { return each.badge.type; });
    return kind == std::end(kinds) ? nullptr : kind;
}

std::string MatchKind::Title() const { return Localize(std::string("k_MATCH_") + word + "_TITLE"); }
std::string MatchKind::Info() const {
    return Localize(type == eMatchType::SPECIAL_8 ? badge.key : std::string("k_MATCH_") + word + "_INFO");
}
