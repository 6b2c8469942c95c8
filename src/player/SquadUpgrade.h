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
    std::vector<Ptr<LevelUpMaterial>> materials;  // for the next levels; empty if the upgrade is the next rank
    int cost = 0;

    static bool HasParts(const CharacterDetails& robot);
    static bool NextRank(CharacterDetails& robot);  // uses up the materials, but not the cash: the caller takes that
    static void NextLevels(CharacterDetails& robot, int xp);

    int Experience() const;
    void Pay(std::function<void()> done) const;

private:
    std::string Sink() const;
    engine::OrderedMap<std::string, std::int64_t> Spent() const;
    bool CanApply() const;
    void Apply() const;
};
