#include "fight/match/FightRules.h"

#include <map>

static auto& Makers() {
    static std::map<eMatchType, std::unique_ptr<FightRules> (*)()> makers;
    return makers;
}

std::unique_ptr<FightRules> FightRules::Of(eMatchType match) {
    auto found = Makers().find(match);
    return found == Makers().end() ? std::make_unique<FightRules>() : found->second();
}

bool FightRules::Add(std::initializer_list<eMatchType> matches, Maker make) {
    for (eMatchType match : matches) Makers()[match] = make;
    return true;
}
