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

    static const Color Red;
};
inline const Color RuleBadge::Red{201 / 255.0f, 40 / 255.0f, 54 / 255.0f, 1};

struct MatchKind {
    eMatchType type;
    const char* word;  // part of the text keys k_MATCH_..._TITLE and k_MATCH_..._INFO
    RuleBadge badge;

    static const MatchKind* Of(eMatchType type, eArenaType arena);  // null for a match without special rules
    static const MatchKind* Of(eNodeBadgeType type);  // null if the badge doesn't stand for a kind of match
    std::string Title() const;
    std::string Info() const;
};
