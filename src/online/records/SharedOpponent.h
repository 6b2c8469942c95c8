#pragma once
#include <string>
#include <vector>

#include "engine/base/Fields.h"
#include "engine/base/OrderedMap.h"

// An opponent that many players fight together: the damage of all players counts.
struct SharedOpponent {
    engine::OrderedMap<std::string, double> userContribution;  // damage, by user
    std::string capturedBy;                                    // the user who beat this opponent; empty: nobody yet
    FIELDS(userContribution, capturedBy)

    double TotalScore() const;
    bool IsCaptured() const { return !capturedBy.empty(); }
    void Merge(const SharedOpponent& other);
    // `total` is all the damage that this user has done so far, so a report may come late or twice.
    void Strike(const std::string& user, double total, double health);
    // This user has beaten the opponent, if it has no health left and nobody was faster.
    void FallTo(const std::string& user, double health);
};

// Turns parts of a common result into whole percents. These add up to 100, unless all parts are 0. `parts` begins with
// the largest one. Each part gets at least 1 %.
std::vector<int> SharesOf(const std::vector<double>& parts);

struct CoopPlayerStats {
    std::string userName;
    double totalScore = 0;
    int share = 0;  // of the total damage, in percent
    int ugeDefeats = 0;

    static std::vector<CoopPlayerStats> Of(const std::vector<const SharedOpponent*>& opponents);  // the best first
};
