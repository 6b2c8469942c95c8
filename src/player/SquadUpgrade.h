#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"

class CharacterDetails;
class LevelUpMaterial;

// A robot's next levels or next rank, bought with cash and materials. Payment and effect happen together or not at all,
// also when the wallet's answer comes late, after the player has changed gold into cash: what is paid for stands here.
struct SquadUpgrade {
    Ptr<CharacterDetails> robot;
    std::vector<Ptr<LevelUpMaterial>> materials;  // none: the next rank
    int cost = 0;

    static bool HasParts(const CharacterDetails& robot);  // for its next rank, which it may begin
    static bool NextRank(CharacterDetails& robot);        // takes them; the price in cash is the screen's to take
    static void NextLevels(CharacterDetails& robot, int xp);

    int Experience() const;
    void Pay(std::function<void()> done) const;  // calls back only when the robot has been upgraded

private:
    std::string Sink() const;
    engine::OrderedMap<std::string, std::int64_t> Spent() const;
    bool CanApply() const;
    void Apply() const;
};
