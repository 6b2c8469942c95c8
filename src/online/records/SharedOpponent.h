#pragma once
#include <string>
#include <vector>

#include "engine/base/Fields.h"
#include "engine/base/OrderedMap.h"

// An opponent whom many players take down: what one of them takes from him is missing for all. Progress only grows.
struct SharedOpponent {
    engine::OrderedMap<std::string, double> userContribution;  // damage by user
    std::string capturedBy;                                    // who has beaten him; nobody yet
    FIELDS(userContribution, capturedBy)

    double TotalScore() const;
    bool IsCaptured() const { return !capturedBy.empty(); }
    void Merge(const SharedOpponent& other);
    // `total`: all that this user has taken from him so far; so it may be told late, and twice. Two may fight him at
    // the same time: the blows of both count, also when one of them was faster.
    void Strike(const std::string& user, double total, double health);
    void FallTo(const std::string& user, double health);  // if nothing is left of him: his was the last blow
};

// Of what many do together, in whole percents that make a hundred, the largest part first. Whoever has done something
// has done a part of it.
std::vector<int> SharesOf(const std::vector<double>& parts);

// One player's part in what many do together.
struct CoopPlayerStats {
    std::string userName;
    double totalScore = 0;
    int share = 0;       // of what all have done, in percent
    int ugeDefeats = 0;  // opponents who fell by his hand

    static std::vector<CoopPlayerStats> Of(const std::vector<const SharedOpponent*>& opponents);  // the best first
};
