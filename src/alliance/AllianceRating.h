#pragma once
#include <cstdint>

#include "engine/base/Event.h"

class QV_Clan;
class QV_User;

// Keeps three public numbers of an alliance up to date: the rating (sum of the members' ratings), the prestige (average
// strength of their best robots) and the multiplier that members have started. A member's game that finds an old number
// sends the new one.
class AllianceRating : public engine::Tracked {
public:
    AllianceRating();
    ~AllianceRating() { ExpireMark(); }
    struct Numbers {
        double rating = 0, prestige = 0;  // 0: unknown
    };
    static Numbers Of(const QV_Clan& clan);
    static std::int64_t LoyaltyOf(const QV_User& member);

private:
    void Update();
};
