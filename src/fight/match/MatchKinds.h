#pragma once
#include <string>

#include "engine/base/Color.h"
#include "engine/base/Enum.h"

enum class eArenaType : int;

// SPECIAL_8 is the iron cage, SPECIAL_9 the scrap pit.
ENUM(eMatchType, NONE = -1, STANDARD, NoDQ, RANDOM, MELEE, CAGE, LADDER, ELIMINATION, SUBMISSION, SPECIAL_8, SPECIAL_9,
     RoundBaseFights = 100, BestOf3Rounds, BestOf5Rounds)

// Badges on map nodes. Each stands for a special rule of the fight there.
ENUM(eNodeBadgeType, NONE = -1, MATCH_COOP, MATCH_GIANT, MATCH_GIANT_HEALTH, MATCH_GIANT_DAMAGE, MATCH_HANDICAP_1v2,
     MATCH_HANDICAP_1v3, MATCH_HANDICAP_2v3, MATCH_LADDER, MATCH_SPECIAL_LADDER, MATCH_TAG, MATCH_ELIMINATION,
     MATCH_SUBMISSION, MATCH_OVER_THE_EDGE, MATCH_OUT_OF_THE_RING, MATCH_TAG_MIX, MOD_NODQ, MOD_MELEE, ENHANCE,
     ENHANCE_PLAYER, ENHANCE_AI, USER_ENHANCEMENT_CHOICES, MATCH_TIMEBASE = 22, MATCH_BEST_OF_3, MATCH_BEST_OF_5)

struct RuleBadge {
    eNodeBadgeType type;
    const char *icon, *key;  // names of the picture, and of the text that explains the rule (may be empty)
    Color background = Red, border = Color::White, picture = Color::White;

    static constexpr Color Bytes(int r, int g, int b) { return {float(r) / 255, float(g) / 255, float(b) / 255, 1}; }
    static const Color Red;
};
inline const Color RuleBadge::Red = Bytes(201, 40, 54);

struct MatchKind {
    eMatchType type;
    const char* word;  // part of the text keys k_MATCH_..._TITLE and k_MATCH_..._INFO
    RuleBadge badge;

    static const MatchKind All[];
    static const MatchKind* Of(eMatchType type, eArenaType arena);  // null for a match without special rules
    static const MatchKind* Of(eNodeBadgeType type);  // null if the badge doesn't stand for a kind of match
    std::string Title() const;
    std::string Info() const;
};

// clang-format off
inline const MatchKind MatchKind::All[] = {
    {eMatchType::NoDQ, "NODQ", {eNodeBadgeType::MOD_NODQ, "MatchDQ", ""}},
    {eMatchType::MELEE, "MELEE", {eNodeBadgeType::MOD_MELEE, "MatchMelee", "", Color::White, RuleBadge::Bytes(217, 53, 56), Color::Black}},
    {eMatchType::LADDER, "LADDER", {eNodeBadgeType::MATCH_LADDER, "MatchLadder", ""}},
    {eMatchType::ELIMINATION, "ELIMINATION", {eNodeBadgeType::MATCH_ELIMINATION, "MatchElimination", "", Color::White, RuleBadge::Bytes(0, 94, 255), Color::Black}},
    {eMatchType::SUBMISSION, "SUBMISSION", {eNodeBadgeType::MATCH_SUBMISSION, "MatchSubmission", ""}},
    // On rooftop arenas the loser falls over the edge, in others out of the ring.
    {eMatchType::SPECIAL_8, "IRON_CAGE", {eNodeBadgeType::MATCH_OUT_OF_THE_RING, "MatchCage", "k_MATCH_IRON_CAGE_INFO_2", Color::White, RuleBadge::Bytes(250, 142, 27), Color::Black}},
    {eMatchType::SPECIAL_8, "IRON_CAGE", {eNodeBadgeType::MATCH_OVER_THE_EDGE, "MatchCage", "k_MATCH_IRON_CAGE_INFO_1", Color::White, RuleBadge::Bytes(250, 142, 27), Color::Black}},
    {eMatchType::SPECIAL_9, "SCRAP_PIT", {eNodeBadgeType::MATCH_SPECIAL_LADDER, "MatchScrap", ""}},
    {eMatchType::RoundBaseFights, "ROUND_TIMEBASED", {eNodeBadgeType::MATCH_TIMEBASE, "icon_node_timeBase", "", RuleBadge::Bytes(0, 0, 168)}},
    {eMatchType::BestOf3Rounds, "ROUND_BEST3", {eNodeBadgeType::MATCH_BEST_OF_3, "icon_node_nMatch", "", RuleBadge::Bytes(158, 0, 0)}},
    {eMatchType::BestOf5Rounds, "ROUND_BEST5", {eNodeBadgeType::MATCH_BEST_OF_5, "icon_node_nMatch", "", RuleBadge::Bytes(158, 0, 0)}},
};
// clang-format on
