#pragma once
#include <cstdint>

#include "engine/base/Event.h"

class QV_Clan;
class QV_User;

// Three of an alliance's public numbers follow its members: the rating is the sum of theirs, the prestige the average
// strength of their best robots, and the third the multiplier that they have started. Whoever sees that they are out of
// date writes them, one member at a time. Pages and boards show the rating as strength; what an alliance has won stands
// on the boards of its season and events.
class AllianceRating : public engine::Tracked {
public:
    AllianceRating();
    ~AllianceRating() { ExpireMark(); }
    struct Numbers {
        double rating = 0, prestige = 0;  // 0: nothing is known
    };
    static Numbers Of(const QV_Clan& clan);
    static std::int64_t LoyaltyOf(const QV_User& member);  // what he has earned for this alliance

private:
    void Update();
};
