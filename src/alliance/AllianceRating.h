#pragma once
#include <cstdint>

#include "engine/base/Event.h"

class QV_Clan;
class QV_User;

// Keeps three public numbers of an alliance up to date. The rating is the sum of the members' ratings, and the prestige
// is the average strength of their best robots. The third is the multiplier that members have started. A member's game
// that finds an old number sends the new one, one member at a time. The service counts the first two again itself.
// Pages and leaderboards show the rating as the alliance's strength.
class AllianceRating : public engine::Tracked {
public:
    AllianceRating();
    ~AllianceRating() { ExpireMark(); }
    struct Numbers {
        double rating = 0, prestige = 0;  // 0: unknown
    };
    static Numbers Of(const QV_Clan& clan);
    static std::int64_t LoyaltyOf(const QV_User& member);  // loyalty that the member has earned for this alliance

private:
    void Update();
};
