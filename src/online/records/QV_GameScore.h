#pragma once
#include <cstdint>
#include <optional>
#include <string>

#include "online/records/QV_Person.h"

// One row of a leaderboard: a user's or an alliance's. For an alliance, all names are the alliance's.
class QV_GameScore : public QV_Person {
public:
    QV_GameScore() = default;
    explicit QV_GameScore(const QV_Person& whose);

    double score = 0;
    std::int64_t rank = 0;
    std::optional<std::int64_t> delta;  // number of ranks won or lost; null if the user didn't take part
    std::int64_t timestamp = 0;
    bool IsClanBased = false;

    bool DidPlayed() const { return delta.has_value(); }
    void CopyFromClan(const std::string& id, const std::string& name, const std::string& sign);
};
