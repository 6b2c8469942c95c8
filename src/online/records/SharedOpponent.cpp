#include "online/records/SharedOpponent.h"

#include <algorithm>
#include <cmath>

double SharedOpponent::TotalScore() const {
    double total = 0;
    for (auto& [user, damage] : userContribution) total += damage;
    return total;
}

void SharedOpponent::Merge(const SharedOpponent& other) {
    for (auto& [user, damage] : other.userContribution)
        userContribution[user] = std::max(userContribution[user], damage);
    if (capturedBy.empty()) capturedBy = other.capturedBy;
}

void SharedOpponent::Strike(const std::string& user, double total, double health) {
    double& own = userContribution[user];
    own = std::max(own, total);
    FallTo(user, health);
}

void SharedOpponent::FallTo(const std::string& user, double health) {
    if (!IsCaptured() && TotalScore() >= health) capturedBy = user;
}

int ShareOf(double done, double byAll) { return std::max(1, int(std::lrint(100 * done / std::max(byAll, 1.0)))); }

std::vector<CoopPlayerStats> CoopPlayerStats::Of(const std::vector<const SharedOpponent*>& opponents) {
    engine::OrderedMap<std::string, CoopPlayerStats> players;
    for (const SharedOpponent* opponent : opponents)
        for (auto& [user, damage] : opponent->userContribution) {
            CoopPlayerStats& player = players[user];
            player.userName = user;
            player.totalScore += damage;
            player.ugeDefeats += opponent->capturedBy == user;
        }
    std::vector<CoopPlayerStats> all;
    for (auto& [user, player] : players) all.push_back(player);
    std::ranges::stable_sort(all, std::greater(), &CoopPlayerStats::totalScore);
    return all;
}
