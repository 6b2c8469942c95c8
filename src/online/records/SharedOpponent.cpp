#include "online/records/SharedOpponent.h"

#include <algorithm>
#include <numeric>

#include "engine/base/Sort.h"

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

std::vector<int> SharesOf(const std::vector<double>& parts) {
    const double all = std::max(std::accumulate(parts.begin(), parts.end(), 0.0), 1.0);
    std::vector<int> shares;
    std::vector<std::pair<double, std::size_t>> missing;
    int left = 100;
    for (double part : parts) {
        const double share = 100 * part / all;
        missing.emplace_back(int(share) - share, shares.size());
        left -= shares.emplace_back(std::max(1, int(share)));
    }
    StableSort(missing, {}, [](auto& one) { return one.first; });
    for (std::size_t i = 0; i < missing.size() && left > 0; ++i, --left) ++shares[missing[i].second];
    // Small parts may have been raised to 1 %. Then the largest part pays for them.
    if (!shares.empty()) shares[0] += std::min(left, 0);
    return shares;
}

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
    StableSort(all, std::greater(), &CoopPlayerStats::totalScore);
    std::vector<double> damage;
    for (const CoopPlayerStats& player : all) damage.push_back(player.totalScore);
    const std::vector<int> shares = SharesOf(damage);
    for (std::size_t i = 0; i < all.size(); ++i) all[i].share = shares[i];
    return all;
}
