#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"

class CharacterDetails;
class LevelUpMaterial;

// An upgrade that buys a robot's next levels or its next rank with cash and materials. Payment and effect happen
// together or not at all.
struct SquadUpgrade {
    Ptr<CharacterDetails> robot;
    std::vector<Ptr<LevelUpMaterial>> materials;  // materials for the next levels; empty for the next rank
    int cost = 0;

    // The robot may begin its next rank, and the player has the parts for it.
    static bool HasParts(const CharacterDetails& robot);
    static bool NextRank(CharacterDetails& robot);  // uses up the parts; the caller takes the cash
    static void NextLevels(CharacterDetails& robot, int xp);

    int Experience() const;
    void Pay(std::function<void()> done) const;  // calls `done` only after the upgrade

private:
    std::string Sink() const;
    engine::OrderedMap<std::string, std::int64_t> Spent() const;
    bool CanApply() const;
    void Apply() const;
};
